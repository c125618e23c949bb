#include "war/WarMap.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "RepeatedFields.h"
#include "Util/FindIn.h"
#include "account/Login.h"
#include "proto/Chat.pb.h"
#include "proto/LegionMap.pb.h"
#include "shared/social/ChatTypes.h"
#include "social/Talk.h"

namespace {

constexpr int kBattleTime = 60, kDuelTime = 20;

// `role` is null for neutral guards and for the units of a city's garrison (城防军).
FightSide sideOf(const msg::legiontroop& troop, const msg::legionrole* role, const std::string& legion,
                 double strength) {
    const std::optional<Lord> lord = findLord(troop.role_id());
    FightSide side{.id = troop.role_id(), .name = "城防军", .level = lord ? lord->level : 30, .icon = 1};
    if (role) {
        side.name = role->base().name();
        side.icon = static_cast<int>(role->base().icon());
        side.notes["group_name"] = legion;
    }
    for (const msg::legioncard& card : troop.card_list()) {
        if (card.hp() <= 0) continue;
        side.heroes.push_back({.heroId = static_cast<int>(card.card_type()),
                               .pos = static_cast<int>(card.pos()),
                               .level = static_cast<int>(card.level()),
                               .star = static_cast<int>(card.star()),
                               .hp = card.hp(),
                               .strength = strength});
    }
    return side;
}

// Removes the soldiers that a troop has lost in a fight.
void keep(msg::legiontroop& troop, const msg::msgfightplayer& side, bool hasWon) {
    const double share = hasWon && side.force_num_init() > 0
                             ? static_cast<double>(side.force_num_result()) / static_cast<double>(side.force_num_init())
                             : 0;
    double soldiers = 0;
    int64_t given = 0;  // the sum so far, so that the total isn't rounded differently from the report
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        soldiers += static_cast<double>(card.hp()) * share;
        card.set_hp(std::llround(soldiers) - given);
        given += card.hp();
    }
}

void describe(int64_t legionId, const WarMember& member, msg::legionrole& out) {
    describe(member.lord, *out.mutable_base());
    out.set_group_id(legionId);
    out.set_group_office(member.post);
}

}  // namespace

// --- messages to players

WarMap::Troop& WarMap::change(const Troop& troop) {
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
    m_newTroops.erase(id);
    if (m_troops.erase(id) > 0) m_goneTroops.push_back(id);
}

void WarMap::sendToAll(const google::protobuf::Message& message, bool alsoWhoIsOut) const {
    for (const auto& [id, player] : m_players) {
        if (player.hasEntered && (alsoWhoIsOut || !isOut(player))) player.send(message);
    }
}
void WarMap::tell(int64_t legionId, const google::protobuf::Message& message) const {
    for (const auto& [id, player] : m_players) {
        if (player.hasEntered && player.legion() == legionId) player.send(message);
    }
}
void WarMap::announce(int64_t legionId, const std::string& news) const {
    for (const auto& [id, player] : m_players) {
        if (player.hasEntered && player.legion() == legionId) player.announce(news);
    }
}

void WarMap::fillMap(msg::legionmap& map, const WarFighter& self) {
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

// --- the beginning

void WarMap::joinLegions(const std::vector<WarLegion>& legions) {
    for (const WarLegion& legion : legions) {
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
    m_nextAttack.try_emplace(legionId, m_fightTime + 60);
    equip(self);
    if (const auto legion = m_legions.find(legionId); legion != m_legions.end()) {
        msg::legionrole& role = *legion->second.add_role_list();
        describe(legionId, member, role);
        sendRole(role);
    }
    return self;
}

// Makes a troop with the heroes of armyOf() and all their soldiers. If armyOf() returns nothing, the heroes have
// standard stars and levels and share `soldiers`.
int64_t WarMap::makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers) {
    const int64_t id = nextId();
    Troop& troop = m_troops[id];
    troop.set_id(id);
    troop.set_role_id(role);
    troop.set_city_id(cityId);
    troop.set_type(static_cast<int>(type));
    setState(troop, LegionTroopState::kDefensive);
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
        card.set_pos(troop.card_list_size());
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

// --- looking things up

bool WarMap::hasKnownHeroes() const {
    const auto fits = [](const auto& troop) { return areKnown(troop.second.card_list()); };
    return isOver() || std::ranges::all_of(m_troops, fits);
}
WarResultFlag WarMap::resultFor(int64_t legionId) const {
    if (isOver()) return WarResultFlag::kOver;
    return m_legions.contains(legionId) ? WarResultFlag::kGrouped : WarResultFlag::kOut;
}
int64_t WarMap::next(int64_t after) const {
    constexpr int64_t kStep = 4;
    if (isOver()) return kNever;
    const bool isWatched = std::ranges::any_of(m_players, [](const auto& one) { return one.second.hasEntered; });
    return std::max(isWatched ? after + 1 : after - after % kStep + kStep, m_id);
}
int64_t WarMap::ownerOf(int64_t cityId) const {
    const auto city = m_cities.find(static_cast<int>(cityId));
    return city == m_cities.end() ? 0 : city->second.group_id();
}
bool WarMap::hasPlayer(int64_t legionId) const {
    return std::ranges::any_of(m_players, [=](const auto& one) { return one.second.legion() == legionId; });
}
std::vector<WarFighter*> WarMap::membersOf(int64_t legionId) {
    std::vector<WarFighter*> all;
    for (auto& [id, player] : m_players) {
        if (player.legion() == legionId) all.push_back(&player);
    }
    return all;
}
std::vector<WarFighter*> WarMap::playersOf(int64_t legionId) {
    std::vector<WarFighter*> all = membersOf(legionId);
    std::erase_if(all, std::not_fn(&WarFighter::hasEntered));
    return all;
}
WarFighter* WarMap::playerOf(const Troop& troop) { return findIn(m_players, troop.role_id()); }
std::vector<int64_t> WarMap::computerMembersOf(int64_t legionId) const {
    std::vector<int64_t> all;
    const auto legion = m_legions.find(legionId);
    if (legion == m_legions.end()) return all;
    for (const msg::legionrole& role : legion->second.role_list()) {
        if (!has(role.base().id())) all.push_back(role.base().id());
    }
    return all;
}
bool WarMap::isMainCity(int64_t cityId) const {
    return std::ranges::any_of(m_legions, [cityId](const auto& entry) { return entry.second.main_city() == cityId; });
}

const WarMap::Troop* WarMap::team(const WarFighter& self, int64_t index) const {
    const auto& teams = self.own.biandui_list();
    const auto entry = std::ranges::find(teams, index, &msg::biandui::pos);
    const auto troop = entry == teams.end() ? m_troops.end() : m_troops.find(entry->troop_id());
    return troop == m_troops.end() ? nullptr : &troop->second;
}

const msg::legionrole* WarMap::roleOf(int64_t id) const {
    for (const auto& [legionId, legion] : m_legions) {
        for (const msg::legionrole& role : legion.role_list()) {
            if (role.base().id() == id) return &role;
        }
    }
    return nullptr;
}
std::vector<msg::legionrole> WarMap::allRoles() const {
    std::vector<msg::legionrole> roles = m_fallen;
    for (const auto& [id, legion] : m_legions)
        roles.insert(roles.end(), legion.role_list().begin(), legion.role_list().end());
    return roles;
}
int64_t WarMap::legionOf(const Troop& troop) const {
    const msg::legionrole* role = roleOf(troop.role_id());
    return role ? role->group_id() : 0;
}
std::string WarMap::legionName(int64_t id) const {
    const auto legion = m_legions.find(id);
    if (legion != m_legions.end()) return legion->second.group_name();
    const auto quit = std::ranges::find(m_quit, id, &msg::legionquitgroup::group_id);
    return quit == m_quit.end() ? "" : quit->group_name();
}
std::string WarMap::armyName(int64_t legion) const {
    const std::string name = legion > 0 ? legionName(legion) : "守";
    return name.ends_with("军") ? name : name + "军";
}

int64_t WarMap::soldiersOf(const Troop& troop) {
    int64_t sum = 0;
    for (const msg::legioncard& card : troop.card_list()) sum += card.hp();
    return sum;
}

void WarMap::describeTroop(int64_t id, msg::fight_troop_info& out) const {
    const Troop& troop = m_troops.at(id);
    *out.mutable_troop() = troop;
    out.mutable_role_info()->set_name("城防军");
    out.mutable_role_info()->set_icon(1);
    if (const msg::legionrole* role = roleOf(troop.role_id())) {
        *out.mutable_role_info() = role->base();
        out.set_group_name(legionName(role->group_id()));
    }
}

const msg::MSGReport& WarMap::needReport(int64_t id) const {
    constexpr int kNoReport = 10301;
    const auto report = m_fights.find(id);
    if (report == m_fights.end()) refuse(kNoReport);
    return report->second;
}

// --- troops in cities

void WarMap::leaveCity(const Troop& troop) {
    for (auto& [id, city] : m_cities) {
        const auto has = [&](const auto& list) { return std::ranges::count(list, troop.id()) > 0; };
        const auto isHelper = [&](const msg::techspeedtroop& helper) { return helper.troop_id() == troop.id(); };
        auto& helpers = *city.mutable_troop_list();
        const auto isUnit = [&](const msg::chengfang& unit) { return unit.troop_id() == troop.id(); };
        auto& units = *city.mutable_cf_list();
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

void WarMap::station(const Troop& troop, int64_t cityId) {
    change(troop).set_city_id(cityId);
    setState(change(troop), LegionTroopState::kDefensive);
    changeCity(cityId).add_guard_troop_list(troop.id());
}

void WarMap::announceTeam(const Troop& troop, const std::string& action, ChatType type) {
    const WarFighter* player = playerOf(troop);
    const auto* team = player ? findIn(player->own.biandui_list(), troop.id(), &msg::biandui::troop_id) : nullptr;
    if (team) player->announce("我方" + team->name() + action, type);
}

void WarMap::disband(const Troop& troop) {
    leaveCity(troop);
    if (!playerOf(troop)) return removeTroop(troop.id());
    for (msg::legioncard& card : *change(troop).mutable_card_list()) {
        card.set_hp(0);
        card.set_res_type(0);
        card.set_res_num(0);
    }
    sendHome(change(troop));
}

// --- formations

const msg::biandui& WarMap::saveTeam(WarFighter& self, int64_t index,
                                     const google::protobuf::RepeatedField<int64_t>& heroes, const std::string& name) {
    if (isOut(self)) refuse(kOutOfWar);
    checkOwnName(name);
    constexpr int kHeroes = 6;
    const Troop* old = team(self, index);
    if (old && !isIn(*old, LegionTroopState::kIdle)) refuse(kTroopBusy);
    std::vector<msg::legioncard> cards;
    for (const int64_t uid : heroes) {
        for (int64_t other = 1; other <= self.own.max_count(); ++other) {
            const Troop* troop = other == index ? nullptr : team(self, other);
            if (troop && std::ranges::count(troop->card_list(), uid, &msg::legioncard::id) > 0) refuse(kTroopBusy);
        }
        const auto hero = self.hero(uid);
        if (!hero) refuse(kDeputy);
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
    if (old && cards.empty()) removeTroop(old->id());
    if (cards.empty()) {
        saved.set_troop_id(0);
    } else {
        const int64_t id = old ? old->id() : nextId();
        Troop& troop = m_troops[id];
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
    for (const msg::biandui& formation : player(lord.id).own.biandui_list()) m_outdated.insert(formation.troop_id());
    const auto rename = [&](msg::legionrole& role) {
        if (role.base().id() != lord.id || role.base().name() == lord.name) return;
        role.mutable_base()->set_name(lord.name);
        sendRole(role);
    };
    for (auto& [id, legion] : m_legions) std::ranges::for_each(*legion.mutable_role_list(), rename);
    std::ranges::for_each(m_fallen, rename);
}

void WarMap::renewHeroes() {
    std::erase_if(m_outdated, [this](int64_t id) {
        Troop* troop = findIn(m_troops, id);
        if (!troop) return true;
        if (!isIn(*troop, LegionTroopState::kIdle) && !isIn(*troop, LegionTroopState::kDefensive)) return false;
        const Troop next = grown(*troop);
        if (next.SerializeAsString() != troop->SerializeAsString()) change(*troop) = next;
        return soldiersOf(renewed(next)) == soldiersOf(next);
    });
}

WarMap::Troop WarMap::grown(const Troop& troop) {
    Troop next = renewed(troop);
    for (int i = 0; i < next.card_list_size(); ++i) {
        if (next.card_list(i).hp() != troop.card_list(i).hp()) *next.mutable_card_list(i) = troop.card_list(i);
    }
    return next;
}

WarMap::Troop WarMap::renewed(const Troop& troop) {
    Troop next = troop;
    const WarFighter* self = playerOf(troop);
    if (!self) return next;
    for (msg::legioncard& card : *next.mutable_card_list()) {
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
        return MarchCity{roads, roads && ownerOf(id) == legion};
    });
    return way ? std::optional(way->length) : std::nullopt;
}

int64_t WarMap::sendMarch(const Troop& troop, int from, int to, LegionTransType type, int64_t amount, int64_t seconds) {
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
    march.set_group_id(legionOf(troop));
    m_newMarches.insert(id);
    if (const int64_t owner = ownerOf(to); owner != march.group_id()) {
        if (!playerOf(troop)) postAsMember(march.group_id(), "march", to, troop.role_id());
        announce(owner, armyName(march.group_id()) + "已向" + cityName(to) + "进发");
        postAsMember(owner, "help", to);
    }
    return id;
}

void WarMap::postAsMember(int64_t legionId, const std::string& occasion, int cityId, int64_t speaker) {
    constexpr int kPause = 180;
    const std::vector<WarFighter*> players = playersOf(legionId);
    if (players.empty() || now() < m_nextTalk[legionId]) return;
    const std::vector<int64_t> members = speaker == 0 ? computerMembersOf(legionId) : std::vector<int64_t>{speaker};
    if (members.empty()) return;
    m_nextTalk[legionId] = now() + kPause;
    const msg::legionrole& member = *roleOf(members[static_cast<size_t>(cityId) % members.size()]);
    const std::string words = wordsFor(occasion, {}, cityName(cityId));
    for (const WarFighter* player : players) player->say(member.base(), words);
}

void WarMap::arrive(const March& march) {
    Troop& troop = change(m_troops.at(march.troop_id()));
    City& to = changeCity(march.to_city());
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        card.set_res_type(0);
        card.set_res_num(0);
    }
    if (to.group_id() == march.group_id()) return station(troop, march.to_city());
    besiege(troop, to);
}

void WarMap::tickMarches() {
    std::vector<March> arrived;
    for (const auto& [id, march] : m_marches) {
        if (march.endtime() <= now()) arrived.push_back(march);
    }
    std::ranges::sort(arrived, {}, &March::endtime);
    for (const March& march : arrived) {
        if (m_marches.erase(march.id()) == 0) continue;  // an earlier march has eliminated its legion
        m_newMarches.erase(march.id());
        m_arrived.push_back(march.id());
        arrive(march);
    }
}

// --- sieges

std::vector<int64_t> WarMap::guardsOf(const City& city) const {
    std::vector<int64_t> guards(city.guard_troop_list().begin(), city.guard_troop_list().end());
    for (const msg::chengfang& unit : city.cf_list()) guards.push_back(unit.troop_id());
    return guards;
}

void WarMap::besiege(Troop& troop, City& city) {
    change(troop).set_city_id(city.city_id());
    setState(troop, LegionTroopState::kBattle);
    city.add_attack_troop_list(troop.id());
    if (guardsOf(city).empty()) return decide(city);
    const int id = static_cast<int>(city.city_id());
    const Battle battle{
        .start = now(), .next = now() + kDuelTime, .end = now() + kBattleTime, .attackers = legionOf(troop)};
    if (!m_battles.try_emplace(id, battle).second) return;
    onSiege(city);
    city.set_state(static_cast<int>(LegionCityState::kFighting));
    for (const int64_t guardId : guardsOf(city)) {
        Troop& guard = m_troops.at(guardId);
        change(guard) = renewed(guard);
        setState(guard, LegionTroopState::kBattle);
    }
}

// Troops fight in the order of their arrival, and the units of a city's garrison (城防军) fight last. But the troops of
// players in the same legion take turns: the one with the largest share of its soldiers left fights next.
WarMap::Troop* WarMap::nextOf(const std::vector<int64_t>& troops) {
    const auto left = [](const Troop& troop) {
        int64_t max = 0;
        for (const msg::legioncard& card : troop.card_list()) max += card.max_hp();
        return static_cast<double>(soldiersOf(troop)) / static_cast<double>(max);
    };
    Troop* next = nullptr;
    for (const int64_t id : troops) {
        Troop& troop = m_troops.at(id);
        if (soldiersOf(troop) == 0) continue;
        const bool takesTurns = next && playerOf(*next) && playerOf(troop) && legionOf(*next) == legionOf(troop);
        if (!next || (takesTurns && left(troop) > left(*next))) next = &troop;
    }
    return next;
}

// One troop of each side fights. Defeated troops remain in the city's lists until the siege is over.
bool WarMap::fightNextDuel(const City& city, Battle& battle) {
    Troop *attacker = nextOf({city.attack_troop_list().begin(), city.attack_troop_list().end()}),
          *guard = nextOf(guardsOf(city));
    if (!attacker || !guard) return false;
    duel(*attacker, *guard, city);
    *battle.report.add_report_list() = summaryOf(m_fights.rbegin()->second);
    return true;
}

void WarMap::tickSieges() {
    std::vector<int> due;
    for (auto& [id, battle] : m_battles) {
        if (battle.end <= now()) {
            due.push_back(id);
        } else if (battle.next <= now()) {
            battle.next += kDuelTime;
            fightNextDuel(m_cities.at(id), battle);
        }
    }
    for (const int id : due) decide(m_cities.at(id));
}

void WarMap::decide(City& city) {
    const auto found = m_battles.extract(static_cast<int>(city.city_id()));
    Battle battle = found.empty() ? Battle{.start = now()} : found.mapped();
    if (battle.attackers == 0 && city.attack_troop_list_size() > 0)
        battle.attackers = legionOf(m_troops.at(city.attack_troop_list(0)));
    msg::legionbattle& report = battle.report;
    change(city).set_state(static_cast<int>(LegionCityState::kNormal));
    const int64_t owner = city.group_id();
    while (fightNextDuel(city, battle)) {
    }
    std::vector<int64_t> troops = guardsOf(city);
    troops.insert(troops.end(), city.attack_troop_list().begin(), city.attack_troop_list().end());
    for (const int64_t id : troops) {
        if (soldiersOf(m_troops.at(id)) > 0) continue;
        announceFall(m_troops.at(id), city.city_id());
        disband(m_troops.at(id));
    }
    if (city.attack_troop_list_size() > 0) {
        capture(city, legionOf(m_troops.at(city.attack_troop_list(0))));
    } else {
        announce(owner, cityName(city.city_id()) + "击退了" + armyName(battle.attackers));
        for (const int64_t guard : guardsOf(city)) {
            Troop& troop = m_troops.at(guard);
            if (isIn(troop, LegionTroopState::kBattle)) setState(change(troop), LegionTroopState::kDefensive);
        }
    }
    if (report.report_list_size() == 0) return;
    const auto nameOf = [this](int64_t legion) { return legion > 0 ? legionName(legion) : "守军"; };
    report.set_city_id(static_cast<int>(city.city_id()));
    report.set_start_time(static_cast<int>(battle.start));
    report.set_origin_group(nameOf(battle.attackers));
    report.set_now_group(nameOf(owner));
    report.set_count(report.report_list_size());
    m_reports.insert(m_reports.begin(), report);
}

void WarMap::duel(Troop& attacker, Troop& guard, const City& city) {
    const int64_t attackers = soldiersOf(attacker), guards = soldiersOf(guard);
    // The strength of each side depends on its share of all soldiers in this duel.
    const double share = static_cast<double>(attackers) / static_cast<double>(std::max<int64_t>(attackers + guards, 1));
    const auto side = [this](const Troop& troop, double part) {
        const msg::legionrole* role = roleOf(troop.role_id());
        FightSide made = sideOf(troop, role, role ? m_legions.at(role->group_id()).group_name() : "",
                                4 * part * vigourOf(troop) * getSoldierFactor());
        const WarFighter* player = playerOf(troop);
        const std::optional<FightSide> army = player ? std::nullopt : armyOf(troop);
        for (FightHero& hero : made.heroes) {
            const FightHero* known = army ? findIn(army->heroes, hero.heroId, &FightHero::heroId) : nullptr;
            std::optional<WarHero> own;
            if (player)
                own = player->hero(mustExist(findIn(troop.card_list(), hero.heroId, &msg::legioncard::card_type)).id());
            if (own) known = &own->fighter;
            if (!known) continue;
            FightHero fighter = *known;
            fighter.pos = hero.pos;
            fighter.hp = hero.hp;
            fighter.strength *= hero.strength;
            hero = fighter;
        }
        if (player) player->addTeamBonuses(made);
        if (army) made.drumLevel = army->drumLevel;
        return made;
    };
    msg::MSGReport report = fight(side(attacker, share), side(guard, 1 - share),
                                  {.cityId = static_cast<int>(city.city_id()), .type = static_cast<int>(reportType())});
    const bool hasWon = report.state() == 1;
    Duel result{.reportId = report.id(), .hasWon = hasWon, .attacker = attacker, .guard = guard};
    keep(change(attacker), report.attack(), hasWon);
    keep(change(guard), report.defence(), !hasWon);
    m_fights[report.id()] = report;
    result.lost = attackers - soldiersOf(attacker);
    result.killed = guards - soldiersOf(guard);
    onDuel(attacker, guard, city, result);
}

void WarMap::capture(City& city, int64_t legionId) {
    const int64_t loser = city.group_id();
    std::vector<int64_t> winners(city.attack_troop_list().begin(), city.attack_troop_list().end());
    // Disbands the troops that are being refilled here, and those that help with construction.
    std::vector<int64_t> busy(city.fill_force_troop_list().begin(), city.fill_force_troop_list().end());
    for (const msg::techspeedtroop& helper : city.troop_list()) busy.push_back(helper.troop_id());
    for (const int64_t id : city.fill_force_troop_list()) announceFall(m_troops.at(id), city.city_id());
    for (const int64_t id : busy) disband(m_troops.at(id));
    change(city).set_group_id(legionId);
    city.clear_attack_troop_list();
    const auto others =
        std::ranges::stable_partition(winners, [&](int64_t id) { return legionOf(m_troops.at(id)) == legionId; });
    if (loser != legionId) {
        for (const int64_t legion : {loser, legionId})
            announce(legion, armyName(legionId) + "攻占了" + cityName(city.city_id()));
    }
    for (auto id = winners.begin(); id != others.begin(); ++id) {
        station(m_troops.at(*id), city.city_id());
        if (loser != legionId) announceTeam(m_troops.at(*id), "攻占" + cityName(city.city_id()));
    }
    onCapture(city, loser);
    const auto beaten = m_legions.find(loser);
    if (loser != legionId && beaten != m_legions.end() && beaten->second.main_city() == city.city_id())
        eliminate(loser);
    // Troops of other legions that attacked the same city go on fighting, now against its new owner.
    for (const int64_t id : others) besiege(m_troops.at(id), city);
}

// --- the computer

void WarMap::marchOfComputer(int from, int to) {
    const std::vector<int64_t> roles = computerMembersOf(ownerOf(from));
    if (roles.empty()) return;
    const int64_t soldiers = 2000 + static_cast<int64_t>(m_random() % 3000);
    const int64_t id = makeTroop(LegionTroopType::kRoleTroop, roles[m_random() % roles.size()], from, soldiers);
    constexpr double kOnTheWay = 60;
    sendMarch(m_troops.at(id), from, to, LegionTransType::kHp, soldiersOf(m_troops.at(id)),
              std::lround(kOnTheWay * slownessTo(m_cities.at(to))));
}

void WarMap::attack(const WarFighter& self, int cityId) {
    for (const int from : m_roads.at(cityId)) {
        const int64_t enemy = m_cities.at(from).group_id();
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

// Sends out a march of a random legion when the next one is due. The computer doesn't attack a legion with players
// again before attackInterval() has passed.
void WarMap::tickComputer() {
    if (now() < m_nextMove) return;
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
            ways.insert(ways.end(), appealOf(goal), {id, next});
        }
    }
    if (moves.empty()) return;
    const auto& ways = std::next(moves.begin(), static_cast<std::ptrdiff_t>(m_random() % moves.size()))->second;
    const auto [from, to] = ways[m_random() % ways.size()];
    if (const auto attack = m_nextAttack.find(ownerOf(to)); attack != m_nextAttack.end())
        attack->second = now() + attackInterval();
    marchOfComputer(from, to);
}

// --- the end

int64_t WarMap::legionsPoints(int64_t legionId) const {
    const auto* out = findIn(m_quit, legionId, &msg::legionquitgroup::group_id);
    return out ? out->score() : m_legions.at(legionId).group_jifen();
}

void WarMap::finish() {
    while (!m_legions.empty()) {
        const auto last =
            std::ranges::min_element(m_legions, {}, [this](const auto& entry) { return worthOf(entry.second); });
        eliminate(last->first, true);  // the map still shows what each legion owned
    }
}

void WarMap::eliminate(int64_t legionId, bool keepsLand) {
    const auto legion = m_legions.find(legionId);
    if (legion == m_legions.end()) return;
    std::vector<int64_t> troops;
    for (const auto& [id, troop] : m_troops) {
        if (legionOf(troop) == legionId) troops.push_back(id);
    }
    for (const int64_t id : troops) {
        std::erase_if(m_marches, [&](const auto& march) {
            if (march.second.troop_id() != id) return false;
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
    entry.set_rank(static_cast<int64_t>(m_legions.size()));
    entry.set_score(legion->second.group_jifen());
    m_fallen.insert(m_fallen.end(), legion->second.role_list().begin(), legion->second.role_list().end());
    sendChanges();
    sendExit(entry);
    m_legions.erase(legion);
}

// --- for developers and roads

void WarMap::placeFormation(WarFighter& self, int index, int cityId) {
    const Troop* troop = team(self, index);
    if (!troop || !m_cities.contains(cityId)) return;
    leaveCity(*troop);
    fill(*troop);
    station(*troop, cityId);
    sendChanges();
}

void WarMap::giveCity(int cityId, int64_t legionId) {
    if (!m_cities.contains(cityId)) return;
    for (const int64_t guard : guardsOf(m_cities.at(cityId))) disband(m_troops.at(guard));
    capture(changeCity(cityId), legionId);
    sendChanges();
}
