/*
 * Starts the marches of the legion war, shortens them and settles their arrival. march checks a
 * player's order, works out route and price, takes the supplies and hands the troop to sendMarch.
 * On arrival, arrive either books the ore or lets fighters meet the city's defences before
 * WarMap::arrive takes over. Computer-controlled members skip the checks and prices: tickMembers
 * picks one and carryOre sends ore directly, but the arrival takes the same path.
 */
#include <algorithm>

#include "Tables.h"
#include "activities/Missions.h"
#include "shared/war/LegionWarCosts.h"
#include "war/LegionWarRules.h"

// Formations and marches in the legion war.

void LegionWar::sendHome(Troop& troop) {
    refills.forget(troop.id());
    setState(troop, LegionTroopState::kIdle);
    troop.set_endtime(0);
}

void LegionWar::form(WarFighter& self, const msg::msgc13004& request, msg::msgs13004& reply) {
    *reply.mutable_biandui_info() = saveTeam(self, request.index(), request.card_list(), request.name());
}

// Returns 0 when the march may start, otherwise the first reason against it. The target city must
// be known, since m_cities.at throws for a missing one; march makes sure of that beforehand.
int LegionWar::checkMarch(const WarFighter& self, const msg::msgc13009& request, const Troop& troop) {
    const City& to = m_cities.at(static_cast<int>(request.to_city()));
    if (!isOurs(self, request.from_city())) return kNotOurCity;
    if (request.res_type() == static_cast<int>(LegionTransType::kMineral)) {
        const bool isStore =
            isOurs(self, request.to_city()) && to.build_type() == static_cast<int>(LegionBuildType::kWarehouse);
        if (!isIn(troop, LegionTroopState::kIdle)) return kTroopBusy;
        return isStore ? 0 : kNotOurCity;
    }
    if (!isIn(troop, LegionTroopState::kDefensive) || troop.city_id() != request.from_city()) return kTroopBusy;
    if (soldiersOf(troop) == 0) return kNoSoldiers;
    if (strategies.holds(LegionStrategyType::kBaGua, request.from_city())) return kImprisoned;
    if (isOurs(self, request.to_city())) return 0;
    if (strategies.holds(LegionStrategyType::kKongChengJi, request.to_city())) return kEmptyCity;
    return isAtPeace(to) ? kProtectedCity : 0;
}

void LegionWar::march(WarFighter& self, const msg::msgc13009& request, msg::msgs13009& reply) {
    const Troop* known = team(self, request.index());
    const int from = static_cast<int>(request.from_city()), to = static_cast<int>(request.to_city());
    // The last comparison catches an id too large for int: 4294967301 would otherwise turn into
    // city 5.
    if (!known || !m_cities.contains(from) || !m_cities.contains(to) || request.to_city() != to) refuse(kTroopBusy);
    refuseIf(checkMarch(self, request, *known));

    const bool isOre = request.res_type() == static_cast<int>(LegionTransType::kMineral);
    const bool isPlan = !isOurs(self, to) && strategies.holds(LegionStrategyType::kQiangXi, to);
    const MarchCosts costs = LegionWarCosts::marchCosts(
        {.isOre = isOre,
         .isOpened = isPlan,
         .isDelayed = !isOurs(self, to) && strategies.holds(LegionStrategyType::kHuanBing, to),
         .isHurried = strategies.holdsFor(LegionStrategyType::kQuanJunChuJi, self.legion()),
         .isFrugal = strategies.holdsFor(LegionStrategyType::kPoFu, self.legion()),
         .isDecisive = isDecisive()});
    const auto way = distance(from, to, self.legion(), costs.steps, isPlan);
    if (!way) refuse(kNoWay);
    // The work is done on a copy until nothing can refuse the march any more. The stored team is
    // overwritten further down.
    const Troop next = renewed(*known);
    std::vector<int64_t> loads;
    int64_t amount = 0;
    for (const msg::legioncard& card : next.card_list()) {
        // Positions count from 1 and res_list from 0, so the card at position 3 gets res_list(2),
        // or no ore if the list is shorter. loads follows the order of the cards, not their
        // positions, and the loop that fills in the troop relies on this.
        const int place = static_cast<int>(card.pos()) - 1;
        const int64_t asked = place < request.res_list_size() ? request.res_list(place) : 0;
        loads.push_back(isOre ? std::clamp<int64_t>(asked, 0, LegionWarCosts::maxOre(card.max_hp())) : card.hp());
        amount += loads.back();
    }
    const City& start = city(from);
    if (isOre && (amount == 0 || start.ore_num() < amount)) refuse(kNoOre);

    const int64_t coins = LegionWarCosts::orePrice(amount);
    // Coins are tested before food is taken, because taking food is the last step that can refuse.
    // Otherwise a player short of coins would lose the food for a march that never starts.
    if (isOre && self.own.coin() < coins) refuse(kNoCoins);
    refuseIf(stores.take(self, LegionMapResType::kFood, costs.foodFor(*way, amount)));
    if (isOre) {
        stores.take(self, LegionMapResType::kCopper, coins);
        change(start).set_ore_num(start.ore_num() - amount);
    }
    Troop& troop = change(*known);
    troop = next;
    for (int i = 0; i < troop.card_list_size(); ++i) {
        troop.mutable_card_list(i)->set_res_type(request.res_type());
        troop.mutable_card_list(i)->set_res_num(loads[static_cast<size_t>(i)]);
    }
    reply.set_march_id(
        sendMarch(troop, from, to, static_cast<LegionTransType>(request.res_type()), amount, costs.timeFor(*way)));
}

void LegionWar::speedUpMarch(WarFighter& self, const msg::msgc13016& request, msg::msgs13016&) {
    const auto march = m_marches.find(request.march_id());
    if (march == m_marches.end() || m_troops.at(march->second.troop_id()).role_id() != self.id) refuse(kTroopBusy);
    if (march->second.addspeedtime() >= argOf("legion_war_march_speedup_max_times")) refuse(kUsedUp);
    refuseIf(self.pay(Item::diamond, argOf("legion_war_march_speedup_cost")));
    March& faster = changeMarch(march->first);
    // Halves the time that is left, rounded down: at 1000 with the end at 1061, the new end is
    // 1030. A second use halves the rest again.
    faster.set_endtime(now() + (faster.endtime() - now()) / 2);
    faster.set_addspeedtime(faster.addspeedtime() + 1);
}

void LegionWar::arrive(const March& march) {
    Troop& troop = m_troops.at(march.troop_id());
    WarFighter* player = playerOf(troop);
    if (march.res_type() == static_cast<int>(LegionTransType::kMineral)) {
        // The owner at arrival counts, not the one at departure. If the city has been lost on the
        // way, the ore is gone and a player is told so. The troop is disbanded in both cases.
        if (m_cities.at(static_cast<int>(march.to_city())).group_id() == march.group_id()) {
            if (player) stores.add(*player, LegionMapResType::kOre, march.res_num());
            points.add(troop.role_id(), LegionIntegralType::kLegionTransport, march.res_num());
            countFor(troop, ProgressType::kOreBrought, march.res_num());
        } else if (player) {
            player->announce(cityName(march.to_city()) + "已失守，运去的" + std::to_string(march.res_num()) +
                             "矿石落入敌手");
        }
        return disband(troop);
    }
    const City& goal = m_cities.at(static_cast<int>(march.to_city()));
    // The city may have changed hands or come under kKongChengJi since checkMarch, so both are
    // looked at again. The strategy is tested first, because a troop that turns back must not lose
    // soldiers to the ambush or the wall.
    if (goal.group_id() != march.group_id()) {
        if (strategies.holds(LegionStrategyType::kKongChengJi, march.to_city())) return turnBack(march);
        strategies.ambush(troop, march.to_city());
        defences.meetWall(troop, goal);
    }
    if (soldiersOf(troop) == 0) {  // towers, an ambush or the wall have killed all
        announceFall(troop, march.to_city());
        return disband(troop);
    }
    WarMap::arrive(march);
}

void LegionWar::turnBack(const March& march) {
    announceTeam(m_troops.at(march.troop_id()), "在" + cityName(march.to_city()) + "遇空城之计，已经折返");
    // The way back takes as long as the way here really took. A march from 1000 to 1120 that was
    // sped up at 1040 ended at 1080, so it needs 80 seconds to return.
    sendMarch(m_troops.at(march.troop_id()), static_cast<int>(march.to_city()), static_cast<int>(march.from_city()),
              LegionTransType::kHp, march.res_num(), march.endtime() - march.starttime());
}

// --- computer-controlled members

// Once a minute, computer-controlled members carry ore, and in legions without players they also build. During the
// fighting, each legion also gets points every minute.
void LegionWar::tickMembers() {
    constexpr int kMinute = 60;
    if (now() < m_nextWork) return;
    // Counts from now, not from the missed time: work due at 600 but done at 607 is next due at
    // 667.
    m_nextWork = now() + kMinute;
    for (auto& [id, legion] : m_legions) {
        // Stands before the check for members, so a legion without computer-controlled ones gets
        // its points too.
        if (isFighting()) legion.set_group_jifen(legion.group_jifen() + LegionPoints::kEachMinute);
        const std::vector<int64_t> members = computerMembersOf(id);
        if (members.empty()) continue;
        carryOre(legion, members[m_random() % members.size()]);
        if (!hasPlayer(id)) buildings.buildWithoutPlayers(legion, members[m_random() % members.size()]);
    }
}

// Sends a march with ore from the legion's mine to its warehouse. The arrival counts for points and missions, but the
// march doesn't change the amount of ore in the two cities.
void LegionWar::carryOre(const msg::legiongroup& legion, int64_t member) {
    constexpr int64_t kLoad = 1600;
    const auto held = [&](LegionBuildType type) {
        const auto found = std::ranges::find_if(m_cities, [&](const auto& entry) {
            return entry.second.group_id() == legion.group_id() && entry.second.build_type() == static_cast<int>(type);
        });
        return found == m_cities.end() ? 0 : found->first;
    };
    const int mint = held(LegionBuildType::kMintage), store = held(LegionBuildType::kWarehouse);
    if (mint == 0 || store == 0) return;
    const MarchCosts costs = LegionWarCosts::marchCosts({.isOre = true});
    const auto way = distance(mint, store, legion.group_id(), costs.steps);
    if (!way) return;
    // The troop is made after the last check, so none is left standing in the mine without a
    // march.
    Troop& troop = m_troops.at(makeTroop(LegionTroopType::kRoleTroop, member, mint));
    sendMarch(troop, mint, store, LegionTransType::kMineral, kLoad, costs.timeFor(*way));
}

namespace {

const LegionWarAct acts[]{&LegionWar::form, &LegionWar::march, &LegionWar::speedUpMarch};

}  // namespace
