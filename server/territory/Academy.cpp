/*
 * Keeps the level of each technology for a player, charges for upgrades and adds the bonuses to
 * fighting heroes. A timed study passes payLevel and then gets an end time; later the studies rule
 * or a paid request hands it to finish, which raises the level. An immediate study goes from
 * payLevel straight to finish. A positive end_time marks a running study, so payLevel must come
 * before it is set.
 */
#include <algorithm>
#include <map>

#include "Tables.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/Building.pb.h"
#include "proto/herotype.pb.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/territory/TerrTechnConfig.h"
#include "territory/Buildings.h"

// The academy (太学院) studies one technology at a time. The changed technology is sent after the reply.

namespace {

constexpr int kBusy = 11511, kNotMet = 11512;

struct Academy {
    std::map<int, msg::msgtech> techns;
    SAVED_AS("Academy", techns);
    // Gives each table row an entry, which starts at level 0 if it is new. Other code dereferences
    // the row of a stored id without a check, so each stored id needs one.
    void fitTables() {
        for (const auto& row : TerrTechnsConfig::rows()) techns[row.id].set_id(row.id);
        techns = knownIds<TerrTechnsConfig>(techns);
    }
};
Academy& academyOf(Peer& peer) { return peer.role().state<Academy>(); }

// Layer 0 stands for the level of the academy building, another number for the sum of the levels
// in that layer. If layer 2 needs 5, two of its technologies at levels 3 and 2 are enough.
bool isMet(Peer& peer, const TerrTechnQueueConfig& row) {
    const auto [condition, needed] = row.upcondition.at(0);
    const int layer = static_cast<int>(condition);
    if (layer == 0) return buildingLevel(peer, TerrBuildType::kTaiXueYuan) >= needed;
    int sum = 0;
    for (const auto& [id, techn] : academyOf(peer).techns) {
        if (TerrTechnsConfig::find(id)->layer == layer) sum += techn.level();
    }
    return sum >= needed;
}

msg::msgtech& technOf(Peer& peer, int id) {
    const auto found = academyOf(peer).techns.find(id);
    if (found == academyOf(peer).techns.end()) refuse(kNotMet);
    return found->second;
}

// Takes the price of the next level and, with `isAtOnce`, the diamonds for finishing it immediately.
void payLevel(Peer& peer, const msg::msgtech& techn, bool isAtOnce) {
    const auto next = TerrTechnQueueConfig::of(techn.id(), techn.level() + 1);
    if (!next || techn.end_time() > 0 || !isMet(peer, *TerrTechnQueueConfig::of(techn.id(), 0)) || !isMet(peer, *next))
        refuse(kNotMet);
    ItemCounts costs = next->upcost;
    if (isAtOnce) costs.emplace_back(Item::diamond, TerrFormula::kTechnAccSkipCost(next->uptime));
    refuseIf(spend(peer, costs));
}

void tell(Peer& peer, const msg::msgtech& techn) {
    msg::msgs11513 push;
    *push.add_tech_list() = techn;
    peer.send(push);
}

void finish(Peer& peer, msg::msgtech& techn) {
    techn.set_level(techn.level() + 1);
    techn.set_state(0);
    techn.set_start_time(0);
    techn.set_end_time(0);
    tell(peer, techn);
}

void sendToAll(Peer& peer) {
    msg::msgs11512 list;
    for (const auto& [id, techn] : academyOf(peer).techns) *list.add_tech_list() = techn;
    peer.send(list);
}

const RoleRule studies(nullptr, [](Peer& peer) {
    for (auto& [id, techn] : academyOf(peer).techns) {
        if (techn.end_time() > 0 && techn.end_time() <= now()) finish(peer, techn);
    }
});
const Rule asked([](Peer& peer, const msg::msgc11512&) { sendToAll(peer); });

template <class Reply>
void answer(Peer& peer, const msg::msgtech& techn) {
    Reply reply;
    reply.set_tech_id(techn.id());
    peer.send(reply);
}

const Rule study([](Peer& peer, const msg::msgc11511& request) {
    const auto isStudied = [](const auto& entry) { return entry.second.end_time() > 0; };
    // A study whose time is up still blocks a new one until finish clears its end_time.
    if (std::ranges::any_of(academyOf(peer).techns, isStudied)) refuse(kBusy);
    msg::msgtech& techn = technOf(peer, request.tech_id());
    payLevel(peer, techn, false);
    answer<msg::msgs11511>(peer, techn);
    techn.set_state(static_cast<int>(TerrObjectState::kUpdating));
    techn.set_start_time(now());
    // The level rises only in finish, so this is the row that payLevel has just charged for: at
    // level 2, both price and duration come from row 3.
    techn.set_end_time(now() + TerrTechnQueueConfig::of(techn.id(), techn.level() + 1)->uptime);
    tell(peer, techn);
    countMission(peer, ProgressType::kStudied);
});

const HeroBonus known([](Peer& peer, const msg::msghero&, FightHero& hero) {
    for (const auto& [id, techn] : academyOf(peer).techns) {
        if (hero.forceType > 0)
            hero.add(HeroWorth::ofTechn(*TerrTechnsConfig::find(id), techn.level(), hero.forceType));
    }
});

// The mission isn't counted here, because study already counted it at the start.
const Rule finishNow([](Peer& peer, const msg::msgc11514& request) {
    msg::msgtech& techn = technOf(peer, request.tech_id());
    if (techn.end_time() == 0) refuse(kNotMet);
    refuseIf(spend(peer, {{Item::diamond, TerrFormula::kTechnAccSkipCost(techn.end_time() - now())}}));
    answer<msg::msgs11514>(peer, techn);
    finish(peer, techn);
});

// Unlike study, this doesn't look for other running studies, so it works beside one. payLevel
// refuses only if this technology itself is being studied.
const Rule studyNow([](Peer& peer, const msg::msgc11525& request) {
    msg::msgtech& techn = technOf(peer, request.tech_id());
    payLevel(peer, techn, true);
    answer<msg::msgs11525>(peer, techn);
    finish(peer, techn);
    countMission(peer, ProgressType::kStudied);
});

}  // namespace
