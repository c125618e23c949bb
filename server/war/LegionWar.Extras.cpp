#include <algorithm>
#include <cmath>
#include <ranges>

#include "Tables.h"
#include "shared/war/LegionWarCosts.h"
#include "shared/war/StrategyRules.h"
#include "war/LegionWar.h"

// Stores, points, legion strategies (军策) and the war box of the legion war.

// --- stores

// --- points

void LegionWar::credit(int64_t roleId, LegionIntegralType source, int64_t amount) {
    const msg::legionrole* known = roleOf(roleId);
    if (!known) return;
    const auto* row = LegionWarPrestigeIntegralConfig::of(roomConfig(), source);
    const auto type = static_cast<int>(source);
    int64_t& earned = m_earned[{roleId, type}];
    const int64_t points = std::min(amount / row->ratio, row->integral_max - earned);
    if (points <= 0) return;
    earned += points;
    msg::legiongroup& legion = m_legions.at(known->group_id());
    legion.set_group_jifen(legion.group_jifen() + points);
    msg::legionrole& role = *std::ranges::find(*legion.mutable_role_list(), roleId,
                                               [](const msg::legionrole& one) { return one.base().id(); });
    role.set_score(role.score() + points);
    WarFighter* player = findIn(m_players, roleId);
    if (!player) return;  // the points of computer-controlled lords are sent with the ranking
    auto& details = *player->own.mutable_score_detail_list();
    const auto detail = std::ranges::find(details, type, &msg::score_detail::type);
    msg::score_detail& entry = detail == details.end() ? *details.Add() : *detail;
    entry.set_type(type);
    entry.set_score(earned);
    player->own.set_score(role.score());
    sendPoints(*player);
    sendRole(role);
    sendPointsOf(legion);
}

void LegionWar::countFor(const Troop& troop, ProgressType progressType, int64_t amount) {
    if (const WarFighter* player = playerOf(troop)) return player->count(progressType, 0, amount);
    for (const WarFighter* player : membersOf(legionOf(troop))) player->countFromMember(progressType, amount);
}

void LegionWar::sendPointsOf(const msg::legiongroup& legion) {
    msg::msgs13030 push;
    push.set_group_id(legion.group_id());
    push.set_jifen(legion.group_jifen());
    sendToAll(push);
}

bool LegionWar::isReady(const WarFighter& self, const LegionWarLegionIntegralConfig& stage) const {
    return stage.type == roomConfig().type && stage.level == roomConfig().map_level &&
           std::ranges::count(self.own.scorereward_list(), stage.id) == 0 &&
           self.own.score() >= stage.need_prestige_integral &&
           legionsPoints(self.legion()) >= stage.need_group_integral;
}

void LegionWar::takePointsReward(WarFighter& self, const msg::msgc13065& request, msg::msgs13065&) {
    const LegionWarLegionIntegralConfig* row = LegionWarLegionIntegralConfig::find(request.reward_id());
    if (!row || !isReady(self, *row)) refuse(kNotReached);
    self.own.add_scorereward_list(request.reward_id());
    strategies.addBags(self.legion(), row->silkbag_add);
    self.give(row->reward_list);
}

bool LegionWar::isLegionRewardReady(const WarFighter& self) const {
    const auto [points, roles] = ArgConfig::getPairs("legion_war_special_task_arg").front();
    const auto done = std::ranges::count_if(allRoles(), [&self, goal = points](const msg::legionrole& role) {
        return role.group_id() == self.legion() && role.score() >= goal;
    });
    return !self.own.group_scorereward() && done >= roles;
}

void LegionWar::takeLegionReward(WarFighter& self, const msg::msgc13066&, msg::msgs13066&) {
    if (!isLegionRewardReady(self)) refuse(kNotReached);
    self.own.set_group_scorereward(true);
    self.give(ArgConfig::getPairs("legion_war_special_task_reward"));
}

// --- legion strategies (军策)

// --- the war box

void LegionWar::showBox(WarFighter&, const msg::msgc13064&, msg::msgs13064& reply) {
    reply.set_box_id(m_box);
    reply.mutable_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
}

// The war box (战场宝匣) is first announced and then appears in several cities. When it disappears, each player who has
// entered the war gets its contents for each of these cities that his legion owns.
void LegionWar::tickBox() {
    const LegionWarBoxConfig* row = LegionWarBoxConfig::of(roomConfig(), 1);
    const int64_t past = now() - startTime();
    const bool isOn = past >= row->notice_time && past < row->settling_time;
    const bool isThere = isOn && past >= row->appear_time;
    if (m_box == (isOn ? row->id : 0) && m_boxCities.empty() == !isThere) return;
    if (!isThere) {
        for (const int64_t id : m_boxCities) {
            for (const auto& [legion, group] : m_legions)
                announce(legion, "战场宝匣消失，" + cityName(id) + "由" + armyName(ownerOf(id)) + "据守");
            for (const WarFighter* player : playersOf(ownerOf(id)))
                player->mail("战场宝匣", "宝匣消失之时，我军据有" + cityName(id) + "，匣中之物随信送达。",
                             row->reward_item);
        }
    }
    m_box = isOn ? row->id : 0;
    m_boxCities.clear();
    if (isThere) std::ranges::sample(row->city_id, std::back_inserter(m_boxCities), row->num, m_random);
    sendChanges();
    msg::msgs13064 push;
    push.set_box_id(m_box);
    push.mutable_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
    sendToAll(push);
}

// --- changes over time

void LegionWar::tickRanking() {
    constexpr int kEvery = 30;
    if (now() < m_nextRanking) return;
    m_nextRanking = now() + kEvery;
    std::vector<msg::legionrankrole> roles;
    for (auto& [id, legion] : m_legions) {
        for (msg::legionrole& role : *legion.mutable_role_list()) {
            role.set_group_office(postOf(role));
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
        tell(id, members);
    }
    std::ranges::stable_sort(roles, std::greater(), &msg::legionrankrole::value);
    msg::msgs13069 push;
    push.mutable_rank_info()->mutable_list()->Assign(roles.begin(), roles.end());
    sendToAll(push);
}

void LegionWar::tickExtras() {
    tickBox();
    stores.tick();
    shop.tick();
    tickMembers();
    strategies.tick();
    tickRanking();
    rest();
}
