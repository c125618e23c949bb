/*
 * Lets a player fill army arrays with heroes and raise each array's stage and level. A stage costs
 * items, while a level costs nothing but needs enough fight power from the heroes placed in the
 * array. Requests reach an array through arrayOf, which refuses those the player can't open yet.
 * Stage and level feed the army bonus, which doesn't look at the heroes, so emptying an array
 * keeps what it has gained.
 */
#include <algorithm>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Armytactical.pb.h"
#include "shared/lord/ArmyTables.h"

// The army arrays (军阵): their heroes, levels and stages.

namespace {

constexpr int kLocked = 14400, kWrongHero = 14401, kTooWeak = 14402, kTooEarly = 14403;
constexpr size_t kPlaces = 6;

struct ArmyArrays {
    struct Array {
        std::vector<int64_t> heroes;
        int level = 0, stage = 0;
        FIELDS(heroes, level, stage);
    };
    std::map<int, Array> arrays;
    int64_t power = 0;  // fight power of every array with heroes, set by a developer's command; 0: the real one
    SAVED_AS("ArmyArrays", arrays, power);
};
ArmyArrays& arraysOf(Peer& peer) { return peer.role().state<ArmyArrays>(); }

// Adds an empty array on first use. The reference stays valid while other arrays are added,
// because std::map doesn't move its entries.
ArmyArrays::Array& arrayOf(Peer& peer, int id) {
    const auto row = ArmyTacticalConfig::find(id);
    if (!row || attrOf(peer, PlayerAttr::level) < row->open_level) refuse(kLocked);
    return arraysOf(peer).arrays[id];
}

// The fixed power replaces the sum only for arrays with heroes; an empty array has 0 either way.
int powerOf(Peer& peer, const ArmyArrays::Array& array) {
    const int64_t fixed = arraysOf(peer).power;
    if (fixed > 0 && !array.heroes.empty()) return static_cast<int>(fixed);
    int64_t power = 0;
    const FightHeroFactory factory(peer);
    for (const int64_t uid : array.heroes) {
        // A uid whose hero isn't found adds nothing, so the saved list may name heroes the player
        // no longer has.
        if (const msg::msghero* card = findHero(peer, uid)) power += factory.heroOf(*card).power();
    }
    return static_cast<int>(power);
}

void sendToAll(Peer& peer, msg::msgs14400& out) {
    for (const auto& row : ArmyTacticalConfig::rows()) {
        // Arrays that aren't open yet are listed too, with level and stage 0, since this doesn't
        // go through arrayOf.
        const ArmyArrays::Array& array = arraysOf(peer).arrays[row.id];
        auto& info = *out.add_armytactical_list();
        info.set_armytactical_id(row.id);
        info.mutable_card_id_list()->Add(array.heroes.begin(), array.heroes.end());
        info.set_fight_power(powerOf(peer, array));
        info.set_level(array.level);
        info.set_stage(array.stage);
    }
}
const Rule all([](Peer& peer, const msg::msgc14400&, msg::msgs14400& reply) { sendToAll(peer, reply); });

const Rule fill([](Peer& peer, const msg::msgc14401& request, msg::msgs14401& reply) {
    ArmyArrays::Array& array = arrayOf(peer, request.armytactical_id());
    const std::set<int64_t> heroes(request.card_id_list().begin(), request.card_id_list().end());
    // The set drops duplicates, so the sizes differ if a hero is named twice: 5, 5, 7 gives 2
    // against 3 and is refused. An empty list passes and clears the array.
    if (heroes.size() > kPlaces || static_cast<int>(heroes.size()) != request.card_id_list_size()) refuse(kWrongHero);
    for (const int64_t uid : heroes) {
        needHero(peer, uid);
        for (const auto& [id, other] : arraysOf(peer).arrays) {
            // Heroes already in this array may stay or change places; only those in another array
            // are refused.
            if (&other != &array && std::ranges::count(other.heroes, uid) > 0) refuse(kWrongHero);
        }
    }
    // Copied from the request because the set is sorted by uid and would lose the player's order.
    // Nothing changes before all heroes have passed the checks.
    array.heroes.assign(request.card_id_list().begin(), request.card_id_list().end());
    if (!heroes.empty()) countMission(peer, ProgressType::kArmyArrayFilled);
    reply.set_fight_power(powerOf(peer, array));
    reply.set_level(array.level);
});

const Rule raiseStage([](Peer& peer, const msg::msgc14402& request, msg::msgs14402& reply) {
    ArmyArrays::Array& array = arrayOf(peer, request.armytactical_id());
    // The row of the next stage holds the conditions and the price of reaching it. At the last
    // stage there is no such row, and the request is refused.
    const auto next = ArmyTacticalStageConfig::of(request.armytactical_id(), array.stage + 1);
    if (!next || attrOf(peer, PlayerAttr::level) < next->stageup_level) refuse(kTooEarly);
    refuseIf(spend(peer, next->stageup_cost));
    reply.set_stage(++array.stage);
    reply.set_level(array.level);
    reply.set_fight_power(powerOf(peer, array));
});

const Rule raiseLevel([](Peer& peer, const msg::msgc14403& request, msg::msgs14403& reply) {
    ArmyArrays::Array& array = arrayOf(peer, request.armytactical_id());
    const auto next = ArmyTacticalLevelConfig::of(request.armytactical_id(), array.level + 1);
    // The power is compared, not used up, so the same heroes can carry several levels in turn. A
    // power fixed by the command counts here as well.
    if (!next || powerOf(peer, array) < next->levelup_fightpower_min) refuse(kTooWeak);
    reply.set_level(++array.level);
    reply.set_fight_power(powerOf(peer, array));
});

// Sets the fight power of every array with heroes. 0 restores the real values.
const Command power("array_power", [](Peer& peer, int wanted) {
    if (wanted < 0) refuse(kNoCommand);
    arraysOf(peer).power = wanted;
    msg::msgs14400 news;
    sendToAll(peer, news);
    peer.send(news);
});

const ArmyBonus strength([](Peer& peer, ArmyBonusSum& all) {
    for (const auto& [id, array] : arraysOf(peer).arrays) all.add(armyArrayAttr(id, array.level, array.stage));
});

}  // namespace
