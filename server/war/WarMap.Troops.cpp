/*
 * Keeps troops, the cities' lists and the marches in step. saveTeam() builds a player's formation
 * from heroes, sendMarch() takes a troop out of its city, and tickMarches() later hands it to
 * arrive(), which stations it or starts a siege. Changes go through change() and its relatives,
 * which note the id of what has to be sent. Improved heroes reach existing troops in two steps:
 * updatePlayer() marks the formations, and renewHeroes() applies what the state of each troop
 * allows.
 */
#include <algorithm>

#include "RepeatedFields.h"
#include "Util/FindIn.h"
#include "account/Login.h"
#include "war/WarMap.h"

// Troops in cities, the formations (编队) of players, and their marches.

// --- troops in cities

int64_t WarMap::soldiersOf(const Troop& troop) {
    int64_t sum = 0;
    for (const msg::legioncard& card : troop.card_list()) sum += card.hp();
    return sum;
}

void WarMap::leaveCity(const Troop& troop) {
    for (auto& [id, city] : m_cities) {
        const auto has = [&](const auto& list) { return std::ranges::count(list, troop.id()) > 0; };
        const auto isHelper = [&](const msg::techspeedtroop& helper) { return helper.troop_id() == troop.id(); };
        auto& helpers = *city.mutable_troop_list();
        const auto isUnit = [&](const msg::chengfang& unit) { return unit.troop_id() == troop.id(); };
        auto& units = *city.mutable_cf_list();
        // Only cities that list the troop are marked as changed, so the others aren't sent for
        // nothing.
        if (!has(city.guard_troop_list()) && !has(city.fill_force_troop_list()) && !has(city.attack_troop_list()) &&
            std::ranges::none_of(helpers, isHelper) && std::ranges::none_of(units, isUnit))
            continue;
        change(city);
        eraseIf(helpers, isHelper);
        eraseIf(units, isUnit);
        eraseFrom(*city.mutable_guard_troop_list(), troop.id());
        eraseFrom(*city.mutable_fill_force_troop_list(), troop.id());
        eraseFrom(*city.mutable_attack_troop_list(), troop.id());
    }
    change(troop).set_city_id(0);
}

// Doesn't remove the troop from other lists. Call leaveCity() first if it may still be in one, or
// it would stand in two places.
void WarMap::station(const Troop& troop, int64_t cityId) {
    change(troop).set_city_id(cityId);
    setState(change(troop), LegionTroopState::kDefensive);
    changeCity(cityId).add_guard_troop_list(troop.id());
}

void WarMap::disband(const Troop& troop) {
    leaveCity(troop);
    // The troop of a computer-controlled lord or neutral guard is deleted, so `troop` must not be
    // used after this. A player's formation survives with no soldiers and no cargo and goes home.
    if (!playerOf(troop)) return removeTroop(troop.id());
    for (msg::legioncard& card : *change(troop).mutable_card_list()) {
        card.set_hp(0);
        card.set_res_type(0);
        card.set_res_num(0);
    }
    sendHome(change(troop));
}

// --- formations

const WarMap::Troop* WarMap::team(const WarFighter& self, int64_t index) const {
    const auto& teams = self.own.biandui_list();
    const auto entry = std::ranges::find(teams, index, &msg::biandui::pos);
    const auto troop = entry == teams.end() ? m_troops.end() : m_troops.find(entry->troop_id());
    return troop == m_troops.end() ? nullptr : &troop->second;
}

const msg::biandui& WarMap::saveTeam(WarFighter& self, int64_t index,
                                     const google::protobuf::RepeatedField<int64_t>& heroes, const std::string& name) {
    // The checks come before the first change, so a refused request leaves the formation as it
    // was.
    if (isOut(self)) refuse(kOutOfWar);
    checkOwnName(name);
    constexpr int kHeroes = 6;
    const Troop* old = team(self, index);
    if (old && !isIn(*old, LegionTroopState::kIdle)) refuse(kTroopBusy);
    std::vector<msg::legioncard> cards;
    for (const int64_t uid : heroes) {
        // A hero can serve in one formation at a time. The formation being saved is left out, so
        // that its own heroes can be kept or rearranged.
        for (int64_t other = 1; other <= self.own.max_count(); ++other) {
            const Troop* troop = other == index ? nullptr : team(self, other);
            if (troop && std::ranges::count(troop->card_list(), uid, &msg::legioncard::id) > 0) refuse(kTroopBusy);
        }
        const auto hero = self.hero(uid);
        if (!hero) refuse(kDeputy);
        // Repeated heroes are dropped before the count is checked: six entries with one repeated
        // leave five cards and are refused.
        if (std::ranges::count(cards, uid, &msg::legioncard::id) > 0) continue;
        cards.push_back(cardOf(*hero));
        cards.back().set_pos(std::ssize(cards));
    }
    if (index < 1 || index > self.own.max_count() || (!cards.empty() && cards.size() != kHeroes)) refuse(kNoSoldiers);

    auto& teams = *self.own.mutable_biandui_list();
    const auto entry = std::ranges::find(teams, index, &msg::biandui::pos);
    msg::biandui& saved = entry == teams.end() ? *teams.Add() : *entry;
    saved.set_pos(index);
    saved.set_name(name);
    // An empty list dissolves the troop, but the entry with its position and name remains.
    if (old && cards.empty()) removeTroop(old->id());
    if (cards.empty()) {
        saved.set_troop_id(0);
    } else {
        // A formation that is saved again keeps its troop id.
        const int64_t id = old ? old->id() : nextId();
        Troop& troop = m_troops[id];
        // Has to be set before change(), which finds the troop by this id.
        troop.set_id(id);
        troop.set_role_id(self.id);
        troop.set_type(static_cast<int>(LegionTroopType::kRoleTroop));
        setState(change(troop), LegionTroopState::kIdle);
        troop.mutable_card_list()->Assign(cards.begin(), cards.end());
        saved.set_troop_id(id);
    }
    return saved;
}

msg::legioncard WarMap::cardOf(const WarHero& hero) const {
    msg::legioncard card = hero.card;
    card.set_max_hp(std::min(menOf(hero.fighter), maxSoldiersOfHero()));
    return card;
}

void WarMap::updatePlayer(const Lord& lord) {
    if (!has(lord.id)) return;
    // Only marks the troops; their cards change in renewHeroes().
    for (const msg::biandui& formation : player(lord.id).own.biandui_list()) m_outdated.insert(formation.troop_id());
    renameMember(lord);
}

void WarMap::renewHeroes() {
    // Returning true means that the troop is up to date or gone. One that is marching or fighting
    // stays marked and is tried again at the next call.
    std::erase_if(m_outdated, [this](int64_t id) {
        Troop* troop = findIn(m_troops, id);
        if (!troop) return true;
        if (!isIn(*troop, LegionTroopState::kIdle) && !isIn(*troop, LegionTroopState::kDefensive)) return false;
        const Troop next = grown(*troop);
        // Compared as bytes, so that a troop without real changes isn't sent again.
        if (next.SerializeAsString() != troop->SerializeAsString()) change(*troop) = next;
        // Stays marked while a card still holds more soldiers than its hero may now lead.
        return soldiersOf(renewed(next)) == soldiersOf(next);
    });
}

WarMap::Troop WarMap::grown(const Troop& troop) {
    Troop next = renewed(troop);
    for (int i = 0; i < next.card_list_size(); ++i) {
        // Renewal must not cost soldiers here. A card with 900 soldiers whose new maximum is 800
        // would end with at most 800, so the old card is kept whole.
        if (next.card_list(i).hp() != troop.card_list(i).hp()) *next.mutable_card_list(i) = troop.card_list(i);
    }
    return next;
}

WarMap::Troop WarMap::renewed(const Troop& troop) {
    Troop next = troop;
    const WarFighter* self = playerOf(troop);
    if (!self) return next;
    for (msg::legioncard& card : *next.mutable_card_list()) {
        // MergeFrom() overwrites with the fields that the hero's card has set and leaves the
        // others. If the player no longer has the hero, the card keeps its values.
        if (const auto hero = self->hero(card.id())) card.MergeFrom(cardOf(*hero));
        card.set_hp(std::min(card.hp(), card.max_hp()));
    }
    return next;
}

void WarMap::fill(const Troop& troop) {
    change(troop) = renewed(troop);
    for (msg::legioncard& card : *change(troop).mutable_card_list()) card.set_hp(card.max_hp());
}

// --- marches

std::optional<double> WarMap::distance(int from, int to, int64_t legion, MarchSteps steps, bool anyRoad) const {
    const auto way = findMarchWay(from, to, steps, anyRoad, [this, legion](int id) {
        const std::vector<int>* roads = findIn(m_roads, id);
        // A city that isn't in m_roads is passed on with null roads and as not owned.
        return MarchCity{roads, roads && ownerOf(id) == legion};
    });
    return way ? std::optional(way->length) : std::nullopt;
}

int64_t WarMap::sendMarch(const Troop& troop, int from, int to, LegionTransType type, int64_t amount, int64_t seconds) {
    // A marching troop stands in no city, so it can't be drawn into a siege at its starting point.
    leaveCity(troop);
    setState(change(troop),
             type == LegionTransType::kMineral ? LegionTroopState::kTransport : LegionTroopState::kMarch);
    const int64_t id = nextId();
    March& march = m_marches[id];
    march.set_id(id);
    march.set_troop_id(troop.id());
    march.set_from_city(from);
    march.set_to_city(to);
    march.set_res_type(static_cast<int>(type));
    march.set_res_num(amount);
    march.set_starttime(now());
    march.set_endtime(now() + seconds);
    // The legion is fixed at departure; arrive() compares it with whoever owns the goal by then.
    march.set_group_id(legionOf(troop));
    m_newMarches.insert(id);
    if (const int64_t owner = ownerOf(to); owner != march.group_id()) {
        if (!playerOf(troop)) postAsMember(march.group_id(), "march", to, troop.role_id());
        announce(owner, armyName(march.group_id()) + "已向" + cityName(to) + "进发");
        postAsMember(owner, "help", to);
    }
    return id;
}

void WarMap::arrive(const March& march) {
    Troop& troop = change(m_troops.at(march.troop_id()));
    City& to = changeCity(march.to_city());
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        card.set_res_type(0);
        card.set_res_num(0);
    }
    // The owner at arrival counts: a city that was captured on the way gets a guard, and one that
    // was lost is besieged.
    if (to.group_id() == march.group_id()) return station(troop, march.to_city());
    besiege(troop, to);
}

void WarMap::tickMarches() {
    // Copies, because arrive() can eliminate a legion and so erase further marches.
    std::vector<March> arrived;
    for (const auto& [id, march] : m_marches) {
        if (march.endtime() <= now()) arrived.push_back(march);
    }
    // m_marches is ordered by id, but the troop that arrives first has to fight first.
    std::ranges::sort(arrived, {}, &March::endtime);
    for (const March& march : arrived) {
        if (m_marches.erase(march.id()) == 0) continue;  // an earlier march has eliminated its legion
        m_newMarches.erase(march.id());
        m_arrived.push_back(march.id());
        arrive(march);
    }
}
