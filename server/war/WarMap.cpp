/*
 * Sets up the legions and players of a war, records what has changed and takes legions out until
 * none is left. joinLegions() fills the map from the sign-up, and admit() settles the legion of a
 * player who enters. change() and removeTroop() collect ids that tell sendChanges() what is new or
 * gone. eliminate() clears away a legion, its troops and marches; finish() repeats this for those
 * that remain.
 */
#include "war/WarMap.h"

#include <algorithm>

#include "RepeatedFields.h"

// The beginning and the end of a war, its cities, and the records that have changed.

// --- the beginning

static void describe(int64_t legionId, const WarMember& member, msg::legionrole& out) {
    describe(member.lord, *out.mutable_base());
    out.set_group_id(legionId);
    out.set_group_office(member.post);
}

void WarMap::joinLegions(const std::vector<WarLegion>& legions) {
    for (const WarLegion& legion : legions) {
        // The legion must exist before join() is called, which looks it up to add the player's
        // role.
        msg::legiongroup& group = m_legions[legion.id];
        group.set_group_id(legion.id);
        group.set_group_name(legion.name);
        for (const WarMember& member : legion.members) {
            if (findComputerLord(member.lord.id))
                describe(legion.id, member, *group.add_role_list());
            else
                join(legion.id, member);
        }
    }
}

WarFighter& WarMap::admit(int64_t legionId, const WarMember& member) {
    const auto known = m_players.find(member.lord.id);
    const bool hasMoved = known != m_players.end() && known->second.legion() != legionId;
    // A player who has already entered keeps his first legion, even if he has changed it since.
    // Otherwise his old role and record are removed, and join() below starts afresh.
    if (hasMoved && !known->second.hasEntered) {  // he has joined another legion before he entered the war
        if (const auto old = m_legions.find(known->second.legion()); old != m_legions.end())
            eraseIf(*old->second.mutable_role_list(),
                    [&](const auto& role) { return role.base().id() == known->first; });
        m_players.erase(known);
    }
    WarFighter& self = has(member.lord.id) ? player(member.lord.id) : join(legionId, member);
    self.hasEntered = true;
    return self;
}

WarFighter& WarMap::join(int64_t legionId, const WarMember& member) {
    WarFighter& self = m_players[member.lord.id];
    self.id = member.lord.id;
    self.own.set_group_id(legionId);
    // Spares a legion with players for the first minute of the fighting. try_emplace() keeps the
    // existing time when more of its players join.
    m_nextAttack.try_emplace(legionId, m_fightTime + 60);
    equip(self);
    if (const auto legion = m_legions.find(legionId); legion != m_legions.end()) {
        msg::legionrole& role = *legion->second.add_role_list();
        describe(legionId, member, role);
        sendRole(role);
    }
    return self;
}

bool WarMap::hasKnownHeroes() const {
    const auto fits = [](const auto& troop) { return areKnown(troop.second.card_list()); };
    return isOver() || std::ranges::all_of(m_troops, fits);
}

// --- looking things up

int64_t WarMap::next(int64_t after) const {
    constexpr int64_t kStep = 4;
    if (isOver()) return kNever;
    const bool isWatched = std::ranges::any_of(m_players, [](const auto& one) { return one.second.hasEntered; });
    // Each second while a player has entered, otherwise at multiples of 4 s: 10 gives 12, and 12
    // gives 16. The result is at least m_id.
    return std::max(isWatched ? after + 1 : after - after % kStep + kStep, m_id);
}
// Returns 0 both for a neutral city and for an id that the map lacks.
int64_t WarMap::ownerOf(int64_t cityId) const {
    const auto city = m_cities.find(static_cast<int>(cityId));
    return city == m_cities.end() ? 0 : city->second.group_id();
}

// --- changes

WarMap::Troop& WarMap::change(const Troop& troop) {
    // Notes the id and returns the stored troop, so a caller that holds only a const reference can
    // edit it. The troop must be in m_troops, or at() throws.
    m_newTroops.insert(troop.id());
    return m_troops.at(troop.id());
}
WarMap::City& WarMap::change(const City& city) {
    const auto id = static_cast<int>(city.city_id());
    m_newCities.insert(id);
    return m_cities.at(id);
}
WarMap::March& WarMap::changeMarch(int64_t id) {
    m_newMarches.insert(id);
    return m_marches.at(id);
}

void WarMap::removeTroop(int64_t id) {
    // A deleted troop must not stay among the changed ones, since its id can no longer be looked
    // up.
    m_newTroops.erase(id);
    if (m_troops.erase(id) > 0) m_goneTroops.push_back(id);
}

void WarMap::fillMap(msg::legionmap& map, const WarFighter& self) {
    // Both calls come before the copying below, so that the map shows the player's present heroes.
    updatePlayer(findLord(self.id).value());
    renewHeroes();
    map.set_id(m_id);
    map.set_fight_time(m_fightTime);
    for (const auto& [id, city] : m_cities) *map.add_city_list() = city;
    for (const auto& [id, legion] : m_legions) *map.add_group_list() = legion;
    for (const auto& [id, troop] : m_troops) *map.add_troop_list() = troop;
    for (const auto& [id, march] : m_marches) *map.add_march_list() = march;
    for (const auto& legion : m_quit) *map.add_quit_group_list() = legion;
    *map.mutable_geren() = self.own;
}

// --- the end

void WarMap::finish() {
    // The weakest legion goes first, because eliminate() takes the rank from the number of legions
    // left: three legions get the ranks 3, 2 and 1.
    while (!m_legions.empty()) {
        const auto last =
            std::ranges::min_element(m_legions, {}, [this](const auto& entry) { return worthOf(entry.second); });
        eliminate(last->first, true);  // the map still shows what each legion owned
    }
}

void WarMap::eliminate(int64_t legionId, bool keepsLand) {
    const auto legion = m_legions.find(legionId);
    if (legion == m_legions.end()) return;
    // Ids are collected first, since removeTroop() erases from the map that this loop reads.
    std::vector<int64_t> troops;
    for (const auto& [id, troop] : m_troops) {
        if (legionOf(troop) == legionId) troops.push_back(id);
    }
    for (const int64_t id : troops) {
        std::erase_if(m_marches, [&](const auto& march) {
            if (march.second.troop_id() != id) return false;
            // An erased march must not be sent as changed; it is reported as ended instead.
            m_newMarches.erase(march.first);
            m_arrived.push_back(march.first);
            return true;
        });
        leaveCity(m_troops.at(id));
        removeTroop(id);
    }
    for (auto& [id, city] : m_cities) {
        if (city.group_id() == legionId && !keepsLand) change(city).set_group_id(0);
    }
    msg::legionquitgroup& entry = m_quit.emplace_back();
    entry.set_group_id(legionId);
    entry.set_group_name(legion->second.group_name());
    // Counted while the legion itself is still in the map, so the last one gets rank 1.
    entry.set_rank(static_cast<int64_t>(m_legions.size()));
    entry.set_score(legion->second.group_jifen());
    m_fallen.insert(m_fallen.end(), legion->second.role_list().begin(), legion->second.role_list().end());
    // The legion is erased only after both messages and after its roles have been copied to
    // m_fallen.
    sendChanges();
    sendExit(entry);
    m_legions.erase(legion);
}

// --- for developers and roads

void WarMap::placeFormation(WarFighter& self, int index, int cityId) {
    const Troop* troop = team(self, index);
    if (!troop || !m_cities.contains(cityId)) return;
    // Taken out of its old city first, because station() only adds.
    leaveCity(*troop);
    fill(*troop);
    station(*troop, cityId);
    sendChanges();
}

void WarMap::giveCity(int cityId, int64_t legionId) {
    if (!m_cities.contains(cityId)) return;
    // The former guards are disbanded even if the legion already owns the city. After this,
    // capture() needs no siege.
    for (const int64_t guard : guardsOf(m_cities.at(cityId))) disband(m_troops.at(guard));
    capture(changeCity(cityId), legionId);
    sendChanges();
}

void WarMap::attack(const WarFighter& self, int cityId) {
    for (const int from : m_roads.at(cityId)) {
        const int64_t enemy = m_cities.at(from).group_id();
        // Neutral neighbours are skipped. The first hostile one is used, and marchOfComputer()
        // sends nothing if its legion has no computer-controlled members.
        if (enemy == 0 || enemy == self.legion()) continue;
        marchOfComputer(from, cityId);
        return sendChanges();
    }
    // If no neighbour is an enemy, the march starts in an enemy's main city.
    const auto enemy = std::ranges::find_if(m_legions, [&](const auto& entry) { return entry.first != self.legion(); });
    if (enemy == m_legions.end()) return;
    marchOfComputer(static_cast<int>(enemy->second.main_city()), cityId);
    sendChanges();
}
