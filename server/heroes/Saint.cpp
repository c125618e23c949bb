/*
 * Keeps one level and the claimed boxes per lord in Saint. raiseSaint compares the summed power of
 * his strongest heroes with the config and raises the level; the level in turn strengthens the
 * army and decides which boxes claimBox gives. Other code reads the level through saintLevelOf, or
 * works out with saintLevelBy which one a given power would reach.
 */
#include "heroes/Saint.h"

#include <ranges>
#include <set>

#include "Storage.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/heroes/SaintHeroes.h"

// The saint level (武圣), which makes all heroes of the lord stronger, and its reward boxes.

namespace {

constexpr int kBoxClosed = 10422;

struct Saint {
    int level = 0;
    std::set<int> boxes;  // ids of the claimed boxes
    SAVED_AS("Saint", level, boxes);
};

// In older saved data, the saint level is part of the heroes.
const Migration ownRecord("2026-12-24 the saint level", [](Migration::States& saved) {
    const auto heroes = saved.find("Heroes");
    // A record that already exists is left alone, so the old level can't overwrite a newer one.
    if (heroes == saved.end() || !heroes->second.contains("saintLevel") || saved.contains("Saint")) return;
    saved["Saint"] = {{"level", heroes->second["saintLevel"]},
                      {"boxes", heroes->second.value("boxes", nlohmann::json::array())}};
});

template <class Reply>
void addBoxes(Peer& peer, Reply& reply) {
    for (const int id : peer.role().state<Saint>().boxes) reply.add_reward_list(id);
}

const Rule saint([](Peer& peer, const msg::msgc10420&, msg::msgs10420& reply) {
    reply.set_saint_level(saintLevelOf(peer));
    addBoxes(peer, reply);
});
// Returns the fight power of the strongest heroes. The lord's level decides how many of them count.
int64_t saintPowerOf(Peer& peer) {
    const auto heroes = strongestHeroes(peer);
    int64_t sum = 0;
    // This relies on strongestHeroes returning the strongest first. If the lord has fewer heroes
    // than allowed, all count.
    for (const auto& [power, uid] : heroes | std::views::take(saintHeroesAt(attrOf(peer, PlayerAttr::level))))
        sum += power;
    return sum;
}
const Rule raiseSaint([](Peer& peer, const msg::msgc10421& request, msg::msgs10421& reply) {
    int& level = peer.role().state<Saint>().level;
    const int more = request.up_saint_level();
    // The upper bound also keeps `level + more` from overflowing on a huge request.
    const bool isMeant = more > 0 && more <= std::ssize(SaintLevelConfig::rows());
    const auto next = isMeant ? SaintLevelConfig::find(level + more) : nullptr;
    // Only the target row is checked: from level 3 with 2 more, the power must suffice for level
    // 5.
    if (!next || saintPowerOf(peer) < next->militarypower) refuse(kConditionNotMet);
    reply.set_saint_level(level = next->id);
});
const ArmyBonus strength([](Peer& peer, ArmyBonusSum& all) { all.add(HeroWorth::ofSaint(saintLevelOf(peer))); });
const Rule claimBox([](Peer& peer, const msg::msgc10422& request, msg::msgs10422& reply) {
    Saint& saint = peer.role().state<Saint>();
    const auto box = SaintBoxConfig::find(request.saint_level_id());
    // The insert comes last, so a box is marked as claimed only when the other checks have passed.
    if (!box || box->level > saint.level || !saint.boxes.insert(box->id).second) refuse(kBoxClosed);
    giveItems(peer, box->reward);
    addBoxes(peer, reply);
});

}  // namespace

int saintLevelOf(Peer& peer) { return peer.role().state<Saint>().level; }

// Looks at every row, so their order doesn't matter. If levels 1, 2 and 3 need 100, 300 and 700, a
// power of 500 gives 2, and one of 50 gives 0.
int saintLevelBy(int64_t power) {
    int level = 0;
    for (const SaintLevelConfig& row : SaintLevelConfig::rows()) {
        if (row.militarypower <= power) level = std::max(level, row.id);
    }
    return level;
}
