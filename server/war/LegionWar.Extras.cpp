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
    addBags(self.legion(), row->silkbag_add);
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

// If the legion already has more silk bags (锦囊) than the limit, it keeps them, but gets no more.
void LegionWar::addBags(int64_t legionId, int64_t bags) {
    msg::legiongroup& legion = m_legions.at(legionId);
    const int64_t max = ArgConfig::getPairs("legion_war_silkbag_initial_max").front().second;
    legion.set_trick_value(std::max(legion.trick_value(), std::min(legion.trick_value() + bags, max)));
    msg::msgs13067 push;
    push.set_trick_value(legion.trick_value());
    tell(legionId, push);
}

double LegionWar::planArg(LegionStrategyType type, size_t index) {
    return LegionWarPlanConfig::find(static_cast<int>(type))->arg[index];
}
bool LegionWar::holds(LegionStrategyType type, int64_t cityId) const {
    return std::ranges::any_of(m_effects, [&](const msg::legionjunce& effect) {
        return effect.type() == static_cast<int>(type) && effect.city_id() == cityId && effect.hold_endtime() > now();
    });
}
bool LegionWar::holdsFor(LegionStrategyType type, int64_t legionId) const {
    return std::ranges::any_of(m_effects, [&](const msg::legionjunce& effect) {
        return effect.type() == static_cast<int>(type) && effect.group_id() == legionId &&
               effect.hold_endtime() > now();
    });
}

bool LegionWar::fits(LegionStrategyType plan, int64_t legionId, const City& target) const {
    const auto id = static_cast<int>(target.city_id());
    const auto isOwn = [&](int city) { return m_cities.at(city).group_id() == legionId; };
    const auto isNear = [&](const auto& city) {
        return isOwn(city.first) &&
               distance(city.first, id, legionId, {}, true) <= planArg(LegionStrategyType::kQiangXi);
    };
    const bool reaches = plan == LegionStrategyType::kQiangXi && std::ranges::any_of(m_cities, isNear);
    const auto ownBeside = std::ranges::count_if(m_roads.at(id), isOwn);
    return !getStrategyRefusal({.isOwn = isOwn(id),
                                .isNeutral = target.group_id() == 0,
                                .isFighting = m_battles.contains(id),
                                .isProtected = isAtPeace(target),
                                .isImprisoned = holds(LegionStrategyType::kBaGua, id),
                                .isUsed = holds(plan, id),
                                .ownNear = reaches,
                                .othersBeside = static_cast<int>(std::ssize(m_roads.at(id)) - ownBeside + !isOwn(id))},
                               plan);
}

// Delays the marches of enemies that are already on their way to the city. While the strategy 缓兵之计 is active there,
// new marches of enemies are slower from the beginning.
void LegionWar::delayMarches(int64_t cityId) {
    for (auto& [id, march] : m_marches) {
        if (march.to_city() != cityId || march.group_id() == m_cities.at(static_cast<int>(cityId)).group_id()) continue;
        const auto left = static_cast<double>(march.endtime() - now());
        march.set_endtime(march.endtime() + std::llround(left * planArg(LegionStrategyType::kHuanBing)));
        m_newMarches.insert(id);
    }
}

void LegionWar::usePlan(WarFighter& self, const msg::msgc13028& request, msg::msgs13028&) {
    const LegionWarPlanConfig* row = LegionWarPlanConfig::find(request.type());
    const auto plan = std::ranges::find(*self.own.mutable_junce_list(), request.type(), &msg::legionjuncetype::type);
    if (!row || plan == self.own.mutable_junce_list()->end() || !m_cities.contains(static_cast<int>(request.city_id())))
        refuse(kNoWay);
    refuseIf(checkPost(self, row->use_power));
    if (now() < startTime() + row->can_use_time) refuse(kBeforeFight);
    if (plan->count() <= 0 || plan->cd_endtime() > now()) refuse(kUsedUp);
    const City& target = m_cities.at(static_cast<int>(request.city_id()));
    const auto type = static_cast<LegionStrategyType>(request.type());
    if (!fits(type, self.legion(), target)) refuse(kWrongCity);
    // The strategies 全军出击 and 破釜沉舟 affect the whole legion, whatever the city is. Marches to a city can't be
    // delayed twice at the same time.
    const bool isForAll = type == LegionStrategyType::kQuanJunChuJi || type == LegionStrategyType::kPoFu;
    const bool isDelay = type == LegionStrategyType::kHuanBing;
    if ((isForAll && holdsFor(type, self.legion())) || (isDelay && holds(type, request.city_id()))) refuse(kHoldsStill);
    const auto isTired = [&](int64_t index) {
        const Troop* troop = team(self, index);
        return troop && tirednessOf(self, *troop) > 0;
    };
    if (type == LegionStrategyType::kYiGuZuoQi &&
        std::ranges::none_of(std::views::iota(int64_t{1}, self.own.max_count() + 1), isTired))
        refuse(kNotTired);
    msg::legiongroup& legion = m_legions.at(self.legion());
    if (legion.trick_value() < row->cost) refuse(kNoBags);

    legion.set_trick_value(legion.trick_value() - row->cost);
    plan->set_count(plan->count() - 1);
    plan->set_use_count(plan->use_count() + 1);
    plan->set_cd_endtime(now() + row->cd_time);
    msg::msgs13067 bags;
    bags.set_trick_value(legion.trick_value());
    tell(self.legion(), bags);
    msg::msgs13032 stock;
    *stock.mutable_junce() = *plan;
    self.send(stock);

    if (isDelay) delayMarches(request.city_id());

    endEffects([&](const msg::legionjunce& effect) {
        const bool isBroken = request.type() == static_cast<int>(LegionStrategyType::kPoZhen) &&
                              effect.type() == static_cast<int>(LegionStrategyType::kBaGua);
        return effect.city_id() == request.city_id() && (effect.type() == request.type() || isBroken);
    });
    if (request.type() == static_cast<int>(LegionStrategyType::kYiGuZuoQi)) {
        for (int64_t index = 1; index <= self.own.max_count(); ++index) {
            if (const Troop* troop = team(self, index)) tire(self, *troop, -static_cast<int>(row->arg[0]));
        }
    }
    if (row->hold_time > 0)
        addEffect(static_cast<LegionStrategyType>(request.type()), self.legion(), request.city_id());
}

void LegionWar::addEffect(LegionStrategyType type, int64_t legionId, int64_t cityId) {
    msg::legionjunce& effect = m_effects.emplace_back();
    effect.set_id(nextId());
    effect.set_type(static_cast<int>(type));
    effect.set_group_id(legionId);
    effect.set_city_id(cityId);
    effect.set_hold_endtime(now() + LegionWarPlanConfig::find(static_cast<int>(type))->hold_time);
    msg::msgs13027 push;
    *push.add_update_entry_list() = effect;
    sendToAll(push);
}

void LegionWar::endEffects(const std::function<bool(const msg::legionjunce&)>& test) {
    msg::msgs13027 push;
    std::erase_if(m_effects, [&](const msg::legionjunce& effect) {
        if (!test(effect)) return false;
        *push.add_del_entry_list() = effect;
        return true;
    });
    if (push.del_entry_list_size() > 0) sendToAll(push);
}

void LegionWar::endPlanPause(WarFighter& self, const msg::msgc13029& request, msg::msgs13029&) {
    const auto plan = std::ranges::find(*self.own.mutable_junce_list(), request.type(), &msg::legionjuncetype::type);
    if (plan == self.own.mutable_junce_list()->end() || plan->cd_endtime() <= now()) refuse(kUsedUp);
    refuseIf(self.pay(Item::diamond, LegionWarCosts::strategyPrice(plan->cd_endtime() - now())));
    plan->set_cd_endtime(0);
    msg::msgs13032 stock;
    *stock.mutable_junce() = *plan;
    self.send(stock);
}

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

// The strategy 天火屠城 destroys troops of enemy lords: the besiegers of an own city, or the guards of an enemy's city.
// The table limits their number. The units of a city's garrison (城防军) and neutral guards survive.
void LegionWar::burn(const msg::legionjunce& fire) {
    const City& city = m_cities.at(static_cast<int>(fire.city_id()));
    const auto& besiegers = city.attack_troop_list();
    std::vector<int64_t> enemies =
        city.group_id() == fire.group_id() ? std::vector<int64_t>(besiegers.begin(), besiegers.end()) : guardsOf(city);
    std::erase_if(enemies, [this](int64_t troop) {
        return m_troops.at(troop).type() != static_cast<int>(LegionTroopType::kRoleTroop);
    });
    const auto max = static_cast<size_t>(planArg(LegionStrategyType::kTuCheng));
    if (enemies.size() > max) enemies.resize(max);
    for (const int64_t troop : enemies) disband(m_troops.at(troop));
}

void LegionWar::tickPlans() {
    constexpr int kHungerEvery = 60;
    for (msg::legionjunce& effect : m_effects) {
        if (effect.type() != static_cast<int>(LegionStrategyType::kTuCheng) || effect.effect_times() > 0) continue;
        const LegionWarPlanConfig& row = *LegionWarPlanConfig::find(static_cast<int>(effect.type()));
        const auto burnsFor = static_cast<int64_t>(planArg(LegionStrategyType::kTuCheng, 1));
        if (now() < effect.hold_endtime() - row.hold_time + burnsFor) continue;
        effect.set_effect_times(1);
        burn(effect);
    }
    endEffects([](const msg::legionjunce& effect) { return effect.hold_endtime() <= now(); });

    if (now() < m_nextHunger) return;
    m_nextHunger = now() + kHungerEvery;
    for (const msg::legionjunce& effect : m_effects) {
        if (effect.type() != static_cast<int>(LegionStrategyType::kBaGua)) continue;
        const double left = 1 - planArg(LegionStrategyType::kBaGua);
        for (const int64_t guard : guardsOf(m_cities.at(static_cast<int>(effect.city_id()))))
            thin(m_troops.at(guard), left);
    }
}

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
    tickPlans();
    stores.tick();
    shop.tick();
    tickMembers();
    tickPlansOfOthers();
    tickRanking();
    rest();
    if (now() < m_nextBags) return;
    m_nextBags = nextBags();
    const int64_t bags = ArgConfig::getPairs("legion_war_silkbag_add").front().second;
    for (const auto& [id, legion] : m_legions) addBags(id, bags);
}

int64_t LegionWar::nextBags() const {
    const int64_t start = m_fightTime - argOf("legion_city_propect_time"), seconds = argOf("legion_war_silkbag_add");
    const int64_t passed = (now() - start) % seconds;
    return now() + seconds - (passed < 0 ? passed + seconds : passed);
}
