/*
 * Turns achievements into points and keeps three totals in step: what a lord has earned by kind,
 * his score, and the points of his legion. A gain goes through add, which applies the rate and the
 * maximum of its kind and then tells the clients; tick sends the totals and the ranking again at
 * intervals. Those totals open two sorts of boxes, one by stage and one for the whole legion. The
 * test that lets a player open a box also decides what unopened returns for him, so a collected
 * box is not counted again.
 */
#include "war/LegionWarPoints.h"

#include <algorithm>

#include "Tables.h"
#include "Util/FindIn.h"
#include "items/Pool.h"
#include "war/LegionWarRules.h"

namespace {

// Sends the whole score and all its details, not the latest gain, so it has to run after both have
// been updated.
void sendPoints(const WarFighter& self) {
    msg::msgs13068 push;
    push.set_score(self.own.score());
    *push.mutable_score_detail_list() = self.own.score_detail_list();
    self.send(push);
}

}  // namespace

void LegionWarPoints::add(int64_t roleId, LegionIntegralType source, int64_t amount) {
    const msg::legionrole* known = m_war.roleOf(roleId);
    if (!known) return;
    const auto row = LegionWarPrestigeIntegralConfig::of(LegionWar::roomConfig(), source);
    const auto type = static_cast<int>(source);
    int64_t& earned = m_earned[{roleId, type}];
    // The division drops the remainder, and the rest up to the maximum limits the result. With a
    // ratio of 100, a maximum of 500 and 480 points earned, an amount of 2550 is worth 25 points,
    // but 20 are added.
    const int64_t points = std::min(amount / row->ratio, row->integral_max - earned);
    if (points <= 0) return;
    earned += points;
    msg::legiongroup& legion = m_war.legion(known->group_id());
    legion.set_group_jifen(legion.group_jifen() + points);
    // The role in the legion's list is the one that rankings and boxes count, so it has to be
    // changed in place and not in a copy.
    msg::legionrole& role = *std::ranges::find(*legion.mutable_role_list(), roleId,
                                               [](const msg::legionrole& one) { return one.base().id(); });
    role.set_score(role.score() + points);
    WarFighter* player = findIn(m_war.players(), roleId);
    if (!player) return;  // the points of computer-controlled lords are sent with the ranking
    auto& details = *player->own.mutable_score_detail_list();
    const auto detail = std::ranges::find(details, type, &msg::score_detail::type);
    msg::score_detail& entry = detail == details.end() ? *details.Add() : *detail;
    entry.set_type(type);
    // The detail holds the total for this kind. It is set, not added to, so it can't drift away
    // from m_earned.
    entry.set_score(earned);
    player->own.set_score(role.score());
    sendPoints(*player);
    m_war.sendRole(role);
    sendPointsOf(legion);
}

void LegionWarPoints::sendPointsOf(const msg::legiongroup& legion) {
    msg::msgs13030 push;
    push.set_group_id(legion.group_id());
    push.set_jifen(legion.group_jifen());
    m_war.sendToAll(push);
}

void LegionWarPoints::addToLegion(int64_t legionId, int64_t points) {
    if (!m_war.legions().contains(legionId)) return;
    msg::legiongroup& legion = m_war.legion(legionId);
    legion.set_group_jifen(legion.group_jifen() + points);
    sendPointsOf(legion);
}

// Reads without creating an entry, unlike the lookup in add.
int64_t LegionWarPoints::of(const msg::legionrole& role, LegionIntegralType source) const {
    return valueIn(m_earned, std::pair(role.base().id(), static_cast<int>(source)));
}

void LegionWarPoints::tick() {
    constexpr int kEvery = 30;
    if (now() < m_nextRanking) return;
    // Counted from now, so a late tick delays the next ranking and doesn't cause several in a row.
    m_nextRanking = now() + kEvery;
    std::vector<msg::legionrankrole> roles;
    for (const auto& [id, known] : m_war.legions()) {
        msg::legiongroup& legion = m_war.legion(id);
        for (msg::legionrole& role : *legion.mutable_role_list()) {
            // Done before lords without points are skipped, because the list of members sent below
            // contains them, too.
            role.set_group_office(m_war.postOf(role));
            if (role.score() == 0) continue;
            msg::legionrankrole& entry = roles.emplace_back();
            entry.set_roleid(role.base().id());
            entry.set_role_name(role.base().name());
            entry.set_group_name(legion.group_name());
            entry.set_value(role.score());
        }
        sendPointsOf(legion);
        msg::msgs13003 members;
        *members.mutable_role_list() = legion.role_list();
        m_war.tell(id, members);
    }
    // Lords with equal points keep the order in which the loop has collected them.
    std::ranges::stable_sort(roles, std::greater(), &msg::legionrankrole::value);
    msg::msgs13069 push;
    push.mutable_rank_info()->mutable_list()->Assign(roles.begin(), roles.end());
    m_war.sendToAll(push);
}

// --- boxes

bool LegionWarPoints::isReady(const WarFighter& self, const LegionWarLegionIntegralConfig& stage) const {
    return stage.type == LegionWar::roomConfig().type && stage.level == LegionWar::roomConfig().map_level &&
           std::ranges::count(self.own.scorereward_list(), stage.id) == 0 &&
           self.own.score() >= stage.need_prestige_integral &&
           m_war.legionsPoints(self.legion()) >= stage.need_group_integral;
}

void LegionWarPoints::takeReward(WarFighter& self, const msg::msgc13065& request, msg::msgs13065&) {
    const auto row = LegionWarLegionIntegralConfig::find(request.reward_id());
    if (!row || !isReady(self, *row)) refuse(kNotReached);
    self.own.add_scorereward_list(request.reward_id());
    // The bags go to the legion, once for each member who collects this stage. They aren't part of
    // what unopened returns.
    m_war.strategies.addBags(self.legion(), row->silkbag_add);
    self.give(row->reward_list);
}

bool LegionWarPoints::isLegionRewardReady(const WarFighter& self) const {
    // The first pair is the goal and the number of lords who must reach it: {1000, 5} asks for
    // five lords of the legion with at least 1000 points each.
    const auto [points, roles] = ArgConfig::getPairs("legion_war_special_task_arg").at(0);
    const auto done = std::ranges::count_if(m_war.allRoles(), [&self, goal = points](const msg::legionrole& role) {
        return role.group_id() == self.legion() && role.score() >= goal;
    });
    return !self.own.group_scorereward() && done >= roles;
}

void LegionWarPoints::takeLegionReward(WarFighter& self, const msg::msgc13066&, msg::msgs13066&) {
    if (!isLegionRewardReady(self)) refuse(kNotReached);
    self.own.set_group_scorereward(true);
    self.give(ArgConfig::getPairs("legion_war_special_task_reward"));
}

ItemCounts LegionWarPoints::unopened(const WarFighter& self) const {
    ItemCounts items;
    for (const LegionWarLegionIntegralConfig& stage : LegionWarLegionIntegralConfig::rows()) {
        if (isReady(self, stage)) addItems(items, stage.reward_list);
    }
    if (isLegionRewardReady(self)) addItems(items, ArgConfig::getPairs("legion_war_special_task_reward"));
    return items;
}

void LegionWarPoints::addPoints(int64_t roleId, int64_t points) {
    constexpr int64_t kSoldiersEach = 660;
    // The product is an amount, which add divides by the ratio of its kind again: 5 points become
    // 3300, and with a ratio of 660 they are 5 points again. The maximum still applies.
    add(roleId, LegionIntegralType::kLegionKill, points * kSoldiersEach);
}

namespace {

const LegionWarAct acts[]{{&LegionWar::points, &LegionWarPoints::takeReward},
                          {&LegionWar::points, &LegionWarPoints::takeLegionReward}};

}  // namespace
