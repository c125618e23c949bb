/*
 * Keeps two levels for each science: the legion's, bought from its funds by a member whose post is
 * on a configured list, and the player's own, bought with items. The legion's level is the ceiling
 * for raising one's own. In battle the lower of the two counts, so own levels above those of the
 * present legion give nothing extra. Both purchases check their conditions, then pay, and raise
 * the level last.
 */
#include <algorithm>

#include "Tables.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "proto/herotype.pb.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/ScienceTables.h"

namespace {

using namespace LegionError;

struct OwnSciences {
    std::map<int, int> levels;
    SAVED_AS("OwnSciences", levels);
};
std::map<int, int>& ownOf(Peer& peer) { return peer.role().state<OwnSciences>().levels; }

const Rule all([](Peer& peer, const msg::msgc12154&, msg::msgs12154& reply) {
    LegionState& legion = ownLegion(peer);
    for (const auto& troops : TechnologyStructureConfig::rows()) {
        for (const int id : troops.subordinate) {
            const auto describe = [&](msg::msggrouptechnology& out, int level) {
                out.set_id(id);
                out.set_main_type(troops.id);
                out.set_level(level);
            };
            describe(*reply.add_group_technology(), legion.sciences[id]);
            describe(*reply.add_role_group_technology(), ownOf(peer)[id]);
        }
    }
});

const HeroBonus known([](Peer& peer, const msg::msghero&, FightHero& hero) {
    LegionState* legion = legionOf(peer);
    if (!legion || hero.forceType == 0) return;
    // With 3 in the legion and 5 of his own, the player fights with level 3.
    hero.add(
        HeroWorth::ofSciences(hero.forceType, [&](int id) { return std::min(legion->sciences[id], ownOf(peer)[id]); }));
});

const Rule researching([](Peer& peer, const msg::msgc12155& request) {
    LegionState& legion = ownLegion(peer);
    const auto& posts = LegionWarPowerConfig::find("legion_technology_level_up")->power_list;
    if (std::count(posts.begin(), posts.end(), legion.members.at(peer.role().id).post) == 0) refuse(kNoPower);
    const auto row = TechnologyResearchConfig::find(request.id());
    if (!row) refuse(kConditionNotMet);
    int& level = legion.sciences[request.id()];
    const auto& costs = row->Research_cost;
    constexpr int kOffice = 4, kScience = 1009;
    const int limit = static_cast<int>(legion.prerogativeOf(kOffice, kScience));
    // costs[level] is the price of the step to level + 1. With 10 prices and a limit of 7, level 6
    // can still pay costs[6] to reach 7, but level 7 is refused.
    if (level >= std::min(limit, static_cast<int>(costs.size()))) refuse(kConditionNotMet);
    const int64_t cost = std::get<2>(costs[static_cast<size_t>(level)]);
    if (legion.funds < cost) refuse(kNoFunds);
    legion.funds -= cost;
    msg::msgs12155 reply;
    reply.set_id(request.id());
    reply.set_level(++level);
    // The level is shared, so the members are told, not just the one who asked.
    sendToMembers(legion, reply);
});

const Rule raising([](Peer& peer, const msg::msgc12156& request, msg::msgs12156& reply) {
    LegionState& legion = ownLegion(peer);
    const auto row = TechnologyUpgradeConfig::find(request.id());
    if (!row) refuse(kConditionNotMet);
    // A science not yet raised starts here at 0. The row check above keeps unknown ids out of the
    // saved map.
    int& level = ownOf(peer)[request.id()];
    const auto next = static_cast<size_t>(level);
    if (next >= row->upgrade_cost.size() || level >= legion.sciences[request.id()] ||
        attrOf(peer, PlayerAttr::level) < row->level[next].second)
        refuse(kConditionNotMet);
    const auto [kind, item, count] = row->upgrade_cost[next];
    refuseIf(spend(peer, {{item, count}}));
    reply.set_level(++level);
});

}  // namespace
