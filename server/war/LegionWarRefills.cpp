/*
 * Refills formations with soldiers in a barracks of their legion. A refill takes silver and
 * recruits at the start, and notes on each card how many soldiers it will get; they count as
 * soldiers when tick finds that the time is over. Cancelling goes through the same end function,
 * which then returns a share of the price instead. m_refills remembers by troop what was paid and
 * where, from begin until end or forget.
 */
#include "war/LegionWarRefills.h"

#include <algorithm>

#include "Tables.h"
#include "shared/war/LegionWarCosts.h"
#include "war/LegionWarRules.h"

void LegionWarRefills::tick() {
    for (auto& [id, player] : m_war.players()) {
        for (int64_t index = 1; index <= player.own.max_count(); ++index) {
            const msg::legiontroop* troop = m_war.team(player, index);
            // Formations whose refill has not ended yet are passed over, so a refill ends at the
            // first tick at or after its end time.
            if (!troop || !WarMap::isIn(*troop, LegionTroopState::kAddHp) || troop->endtime() > now()) continue;
            end(player, *troop, true);
            m_war.sendChanges();
            msg::msgs13008 push;
            push.set_index(index);
            player.send(push);
        }
    }
}

void LegionWarRefills::begin(WarFighter& self, const msg::msgc13005& request) {
    const msg::legiontroop* known = m_war.team(self, request.index());
    if (m_war.isOut(self)) refuse(kOutOfWar);
    const bool isHere = known && known->city_id() == request.city_id();
    // A formation that defends a city can refill in that same city; one from another city has to
    // be idle first.
    if (!known || !(WarMap::isIn(*known, LegionTroopState::kIdle) ||
                    (WarMap::isIn(*known, LegionTroopState::kDefensive) && isHere)))
        refuse(kTroopBusy);
    const auto barracks = m_war.cities().find(static_cast<int>(request.city_id()));
    // isOurs is tested first, so the building is looked at only when the city belongs to the
    // player's side.
    if (!m_war.isOurs(self, request.city_id()) ||
        barracks->second.build_type() != static_cast<int>(LegionBuildType::kBarracks))
        refuse(kNotOurCity);

    // Prices are worked out on a copy. If the request is refused further down, the formation
    // itself is unchanged.
    const msg::legiontroop next = m_war.grown(*known);
    Refill refill{.cityId = barracks->first};
    std::vector<int64_t> added;
    int64_t soldiers = 0;
    for (const msg::legioncard& card : next.card_list()) {
        const auto place = std::ranges::find(request.card_list(), card.id()) - request.card_list().begin();
        // The two lists of the request belong together by position. A hero whom the request
        // doesn't name gets no soldiers.
        const int64_t asked = place < request.hp_list_size() ? request.hp_list(static_cast<int>(place)) : 0;
        // Limits the wish to the free places: a hero with 300 of 1000 soldiers who asks for 900
        // gets 700.
        added.push_back(std::clamp<int64_t>(asked, 0, card.max_hp() - card.hp()));
        const auto hero = self.hero(card.id());
        soldiers += added.back();
        refill.coins += LegionWarCosts::refillPrice(added.back(), hero ? hero->soldierPrice : 1);
    }
    refill.soldiers = LegionWarCosts::refillRecruits(soldiers);
    if (soldiers == 0 || barracks->second.force_num() < refill.soldiers) refuse(kNoSoldiers);
    // Taking the silver is the last step that can refuse, so a refused request costs nothing.
    refuseIf(m_war.stores.take(self, LegionMapResType::kCopper, refill.coins));

    const double speed =
        techOf(barracks->second, LegionTechType::kSuppleHpSpeed, LegionTechAttrType::kBarracksSuppleHpSpeed);
    msg::legiontroop& troop = m_war.change(*known);
    troop = next;
    // Has to come before the new city is set, while the formation still carries its old one.
    m_war.leaveCity(troop);
    WarMap::setState(troop, LegionTroopState::kAddHp);
    troop.set_city_id(request.city_id());
    troop.set_endtime(now() + LegionWarCosts::refillTime(soldiers, speed, m_war.isDecisive()));
    troop.set_add_speed_time(0);
    for (int i = 0; i < troop.card_list_size(); ++i) {
        troop.mutable_card_list(i)->set_res_type(static_cast<int>(LegionTransType::kHp));
        // The soldiers wait in res_num until end adds them to hp. The positions match because
        // `added` was filled from the same list of cards.
        troop.mutable_card_list(i)->set_res_num(added[static_cast<size_t>(i)]);
    }
    msg::legioncity& city = m_war.changeCity(request.city_id());
    city.set_force_num(city.force_num() - refill.soldiers);
    city.add_fill_force_troop_list(troop.id());
    m_refills[troop.id()] = refill;
    msg::msgs13005 reply;
    reply.set_index(request.index());
    self.send(reply);
    m_war.sendChanges();  // sent after the reply
}

void LegionWarRefills::end(WarFighter& self, const msg::legiontroop& filled, bool isDone) {
    msg::legiontroop& troop = m_war.change(filled);
    // Copied, because the entry is erased at once while the refund below still needs its numbers.
    const Refill refill = m_refills[troop.id()];
    m_refills.erase(troop.id());
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        // After a cancelled refill the waiting soldiers are dropped, and the cards keep what they
        // had before.
        if (isDone) card.set_hp(card.hp() + card.res_num());
        card.set_res_type(0);
        card.set_res_num(0);
    }
    troop.set_endtime(0);
    troop.set_add_speed_time(0);
    m_war.leaveCity(troop);
    if (!isDone) {
        // The share applies to silver and recruits alike and is rounded down: with 0.5, a price of
        // 1001 silver returns 500.
        const double share = numberOf("legion_war_mending_cancel_coefficient");
        m_war.stores.add(self, LegionMapResType::kCopper,
                         static_cast<int64_t>(static_cast<double>(refill.coins) * share));
        msg::legioncity& barracks = m_war.changeCity(refill.cityId);
        barracks.set_force_num(barracks.force_num() +
                               static_cast<int64_t>(static_cast<double>(refill.soldiers) * share));
    }
    // A formation with soldiers, even after cancelling, stays in the city of the barracks and
    // doesn't go back to where it came from. An empty one becomes idle.
    if (WarMap::soldiersOf(troop) > 0) return m_war.station(troop, refill.cityId);
    WarMap::setState(troop, LegionTroopState::kIdle);
}

void LegionWarRefills::cancel(WarFighter& self, const msg::msgc13006& request, msg::msgs13006&) {
    const msg::legiontroop* troop = m_war.team(self, request.index());
    if (!troop || !WarMap::isIn(*troop, LegionTroopState::kAddHp)) refuse(kTroopBusy);
    end(self, *troop, false);
}

void LegionWarRefills::speedUp(WarFighter& self, const msg::msgc13007& request, msg::msgs13007&) {
    const msg::legiontroop* troop = m_war.team(self, request.index());
    if (!troop || !WarMap::isIn(*troop, LegionTroopState::kAddHp)) refuse(kTroopBusy);
    // The limit is checked before the payment. The counter starts at 0 with each refill.
    if (troop->add_speed_time() >= argOf("legion_war_mending_speedup_max_times")) refuse(kUsedUp);
    refuseIf(self.pay(Item::diamond, argOf("legion_war_mending_speedup_cost")));
    msg::legiontroop& faster = m_war.change(*troop);
    // Halves the time that is left, not the whole time: with 600 seconds to go, 300 remain, and
    // after another use 150.
    faster.set_endtime(now() + (faster.endtime() - now()) / 2);
    faster.set_add_speed_time(faster.add_speed_time() + 1);
}

void LegionWarRefills::dismiss(WarFighter& self, const msg::msgc13012& request, msg::msgs13012&) {
    const msg::legiontroop* troop = m_war.team(self, request.index());
    if (!troop || !WarMap::isIn(*troop, LegionTroopState::kDefensive)) refuse(kTroopBusy);
    msg::legioncity& city = m_war.changeCity(troop->city_id());
    // Soldiers return to a barracks only, converted to recruits by the same function as the price
    // of a refill. In other buildings they are lost.
    if (city.build_type() == static_cast<int>(LegionBuildType::kBarracks))
        city.set_force_num(city.force_num() + LegionWarCosts::refillRecruits(WarMap::soldiersOf(*troop)));
    m_war.disband(*troop);
}

namespace {

// Registered as a plain Rule because begin sends its own reply. It therefore doesn't pass through
// changeLegionWar, and begin has to check isOut and send the changes itself.
const Rule begin([](Peer& peer, const msg::msgc13005& request) {
    const auto [war, self] = legionWars().need(peer);
    war.refills.begin(self, request);
});
const LegionWarAct acts[]{{&LegionWar::refills, &LegionWarRefills::cancel},
                          {&LegionWar::refills, &LegionWarRefills::speedUp},
                          {&LegionWar::refills, &LegionWarRefills::dismiss}};

}  // namespace
