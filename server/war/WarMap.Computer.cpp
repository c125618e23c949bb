/*
 * Builds troops for lords without a player, lets them march and posts chat lines in their names.
 * tickComputer() picks a road from one legion's city to another's, marchOfComputer() creates a
 * troop for it, and sendMarch() puts that troop on its way. makeTroop() only fills in the record;
 * the troop stands in no city's lists until station() or a siege adds it.
 */
#include <cmath>

#include "Util/FindIn.h"
#include "social/Talk.h"
#include "war/WarMap.h"

// The troops and marches of computer-controlled lords, and what they write in the chats of their legions.

int64_t WarMap::makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers) {
    const int64_t id = nextId();
    Troop& troop = m_troops[id];
    troop.set_id(id);
    troop.set_role_id(role);
    troop.set_city_id(cityId);
    troop.set_type(static_cast<int>(type));
    setState(troop, LegionTroopState::kDefensive);
    // If armyOf() knows an army for this troop, the heroes bring their own numbers and `soldiers`
    // is ignored.
    if (const std::optional<FightSide> army = armyOf(troop)) {
        for (const FightHero& hero : army->heroes) {
            msg::legioncard& card = *troop.add_card_list();
            card.set_id(nextId());
            card.set_card_type(hero.heroId);
            card.set_star(hero.star);
            card.set_level(hero.level);
            card.set_pos(hero.pos);
            card.set_hp(menOf(hero));
            card.set_max_hp(card.hp());
            card.set_fight_power(hero.power());
        }
        return id;
    }
    const auto lord = findComputerLord(role);
    const std::vector<int> heroes = lord ? lord->heroes() : neutralGuards();
    for (const int hero : heroes) {
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(nextId());
        card.set_card_type(hero);
        card.set_star(5);
        card.set_level(10);
        // The card has already been added, so positions start at 1.
        card.set_pos(troop.card_list_size());
        // The division rounds down: 3000 soldiers for 7 heroes make 428 each, and the remaining 4
        // are dropped.
        card.set_hp(soldiers / static_cast<int64_t>(heroes.size()));
        card.set_max_hp(card.hp());
        card.set_fight_power(card.hp() * 2);
    }
    return id;
}

// Makes no guards if the legion has no computer-controlled members.
void WarMap::makeGarrison(int64_t cityId, int64_t soldiers) {
    const int64_t legion = ownerOf(cityId);
    const std::vector<int64_t> members = computerMembersOf(legion);
    if (legion != 0 && members.empty()) return;
    const LegionTroopType type = legion == 0 ? LegionTroopType::kNpc : LegionTroopType::kRoleTroop;
    station(m_troops[makeTroop(type, legion == 0 ? 0 : members.back(), cityId, soldiers)], cityId);
}

void WarMap::marchOfComputer(int from, int to) {
    const std::vector<int64_t> roles = computerMembersOf(ownerOf(from));
    if (roles.empty()) return;
    // From 2000 to 4999 soldiers. The troop may ignore this number, so the march below records
    // soldiersOf() instead.
    const int64_t soldiers = 2000 + static_cast<int64_t>(m_random() % 3000);
    const int64_t id = makeTroop(LegionTroopType::kRoleTroop, roles[m_random() % roles.size()], from, soldiers);
    constexpr double kOnTheWay = 60;
    sendMarch(m_troops.at(id), from, to, LegionTransType::kHp, soldiersOf(m_troops.at(id)),
              std::lround(kOnTheWay * slownessTo(m_cities.at(to))));
}

// Sends out a march of a random legion when the next one is due. The computer doesn't attack a legion with players
// again before attackInterval() has passed.
void WarMap::tickComputer() {
    if (now() < m_nextMove) return;
    // Set before the search, so that a turn without a possible move also waits for the full
    // interval.
    m_nextMove = now() + marchInterval();
    // By legion, so that large legions don't march more often.
    std::map<int64_t, std::vector<std::pair<int, int>>> moves;
    for (const auto& [id, city] : m_cities) {
        if (!m_legions.contains(city.group_id())) continue;
        for (const int next : m_roads.at(id)) {
            const City& goal = m_cities.at(next);
            const bool isSpared = now() < valueIn(m_nextAttack, goal.group_id());
            if (goal.group_id() == city.group_id() || isSpared || !mayMarch(city, goal)) continue;
            auto& ways = moves[city.group_id()];
            // A road is entered as many times as its goal's appeal. With appeals of 3 and 1, the
            // first road is drawn in three of four cases.
            ways.insert(ways.end(), appealOf(goal), {id, next});
        }
    }
    if (moves.empty()) return;
    const auto& ways = std::next(moves.begin(), static_cast<std::ptrdiff_t>(m_random() % moves.size()))->second;
    const auto [from, to] = ways[m_random() % ways.size()];
    // join() makes these entries, so a legion that no player has joined has none and gets no
    // pause.
    if (const auto attack = m_nextAttack.find(ownerOf(to)); attack != m_nextAttack.end())
        attack->second = now() + attackInterval();
    marchOfComputer(from, to);
}

void WarMap::postAsMember(int64_t legionId, const std::string& occasion, int cityId, int64_t speaker) {
    constexpr int kPause = 180;
    const std::vector<WarFighter*> players = playersOf(legionId);
    if (players.empty() || now() < m_nextTalk[legionId]) return;
    const std::vector<int64_t> members = speaker == 0 ? computerMembersOf(legionId) : std::vector<int64_t>{speaker};
    if (members.empty()) return;
    // The pause begins only when something is really said. A legion without an entry starts at 0
    // and may speak at once.
    m_nextTalk[legionId] = now() + kPause;
    // The city picks the speaker, so the same city gets the same member while the list is
    // unchanged: city 7 with 3 members gives index 1.
    const msg::legionrole& member = *roleOf(members[static_cast<size_t>(cityId) % members.size()]);
    const std::string words = wordsFor(occasion, {}, cityName(cityId));
    for (const WarFighter* player : players) player->say(member.base(), words);
}
