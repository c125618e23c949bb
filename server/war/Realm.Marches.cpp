#include <fmt/printf.h>

#include <algorithm>
#include <cmath>

#include "RepeatedFields.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "shared/battle/BattleUtil.h"
#include "shared/battle/SkillConfig.h"
#include "shared/war/CityConfig.h"
#include "war/Realm.h"

// Marches between towns, and the fights when they arrive. If several marches attack a town, they fight one after the
// other.

namespace {

constexpr int kFirstCapital = 2, kLastCapital = 7;

std::vector<int> roadsOf(int town) { return knownIds<CityConfig>(CityConfig::find(town)->neighborhood); }
bool isCapital(int town) { return town >= kFirstCapital && town <= kLastCapital; }

}  // namespace

// ---------------------------------------------------------------- marches of players

void Realm::march(RealmPlayer& self, const msg::msgc11107& request, msg::msgs11107& reply) {
    Town &from = town(request.from_city_id()), &to = town(request.to_city_id());
    if (!areBound(from.owner_id(), self.id)) refuse(kNotOwnTown);
    const bool isToOurs = areBound(to.owner_id(), self.id);
    if (from.fighting_state() > 0) refuse(kTownFights);
    if (std::ranges::count(roadsOf(from.city_id()), to.city_id()) == 0) refuse(kNotBeside);
    if (!isToOurs && !isFighting()) refuse(kPeace);
    if (!isToOurs && (holds(to, JiCeState::kKCJ) || holds(to, JiCeState::kHDSY))) refuse(kShielded);

    Armies armies;
    for (int i = 0; i < std::min(request.army_id_list_size(), request.pos_list_size()); ++i) {
        const auto isMeant = [&](const Army& army) { return isHis(army, self, request.army_id_list(i)); };
        const auto army = std::ranges::find_if(from.army_list(), isMeant);
        if (army == from.army_list().end() || army->cur_hp() <= 0) refuse(kSoldiersMissing);
        if (std::ranges::count(armies, army->id(), &Army::id) > 0) refuse(kSoldiersMissing);
        const bool isPlace = request.pos_list(i) >= 1 && request.pos_list(i) <= WorldRules::kTroops;
        if (!isPlace || std::ranges::count(armies, request.pos_list(i), &Army::pos) > 0) refuse(kTownFull);
        *armies.Add() = *army;
        armies.rbegin()->set_pos(request.pos_list(i));
    }
    const int reserve = request.reserve_force_num();
    const bool isMove = reserve > 0;  // sends reserve soldiers from one own town to another
    if (reserve < 0 || reserve > valueIn(m_reserves, from.city_id())) refuse(kSoldiersMissing);
    if (isMove ? from.owner_id() != self.id || to.owner_id() != self.id : armies.empty()) refuse(kSoldiersMissing);
    if (isToOurs && to.army_list_size() + armies.size() > WorldRules::kTroops) refuse(kTownFull);
    const auto food = static_cast<double>(WorldRules::marchFood(countSoldiers(armies) + reserve));
    if (self.food < food) refuse(kNoFood);

    self.food -= food;
    if (isMove) m_reserves.at(from.city_id()) -= reserve;
    self.hasResourcesChanged = true;
    eraseIf(*from.mutable_army_list(), [&](const Army& army) {
        return army.owner_id() == self.id && std::ranges::count(armies, army.id(), &Army::id) > 0;
    });
    *reply.mutable_object() =
        sendMarch(self.id, std::move(armies), from.city_id(), to.city_id(), reserve, WorldRules::marchTime(isToOurs));
    if (!isToOurs) self.count(ProgressType::kCityAttacked, to.city_id(), 1);
    // The match counts for the player's missions with his first march, even if he loses the match later.
    if (!std::exchange(self.hasMarched, true) && !isEmperorWar())
        self.count(ProgressType::kMatchFought, self.hasComrades, 1);
}

const Realm::March& Realm::sendMarch(int64_t owner, Armies armies, int from, int to, int64_t reserve, int64_t seconds) {
    const int64_t id = ++m_lastId;
    March& march = m_marches[id];
    march.set_id(id);
    march.set_owner_id(owner);
    *march.mutable_army_list() = std::move(armies);
    march.set_force_num(static_cast<int>(reserve));
    march.set_from_city(from);
    march.set_to_city(to);
    march.set_start_time(now());
    march.set_end_time(now() + seconds);
    m_newMarches.insert(id);
    if (!areBound(owner, m_towns.at(to).owner_id())) announceHome(m_towns.at(to), owner, "已向主城%s进发");
    return march;
}

// ---------------------------------------------------------------- arrivals

void Realm::tickMarches() {
    std::vector<March> arrived;
    for (const auto& [id, march] : m_marches) {
        if (march.end_time() <= now()) arrived.push_back(march);
    }
    std::ranges::sort(arrived, {}, &March::end_time);
    for (March& march : arrived) {
        m_marches.erase(march.id());
        m_newMarches.erase(march.id());
        m_goneMarches.insert(march.id());
        arrive(std::move(march));
    }
}

void Realm::sendHome(int64_t owner, int64_t soldiers) {
    RealmPlayer* one = player(owner);
    const int home = one ? lord(owner)->main_city() : 0;
    if (!one || m_towns.at(home).owner_id() != owner) return;
    m_reserves.at(home) += static_cast<double>(soldiers);
    one->hasResourcesChanged = true;
}

void Realm::arrive(March march) {
    if (m_fallen.contains(march.owner_id())) return;  // the owner is defeated, and the march disappears
    Town& to = town(march.to_city());
    RealmPlayer* one = player(march.owner_id());
    if (one && to.owner_id() == one->id)
        m_reserves.at(to.city_id()) += march.force_num();
    else
        sendHome(march.owner_id(), march.force_num());
    march.clear_force_num();
    if (one) one->hasResourcesChanged = true;
    if (march.army_list().empty()) return;
    if (!areBound(to.owner_id(), march.owner_id())) {
        *to.add_attack_list() = std::move(march);
        if (!m_sieges.contains(to.city_id())) beginFight(to);
        return;
    }
    if (!one && player(to.owner_id())) return;  // a computer-controlled ally takes no places in a player's garrison
    // A player's heroes march back if there is no free place for them. If the town from which they came is full, too,
    // their soldiers go to the main town.
    const Town& from = m_towns.at(march.from_city());
    const int room = areBound(from.owner_id(), march.owner_id()) ? WorldRules::kTroops - from.army_list_size() : 0;
    Armies back;
    const int before = to.army_list_size();
    for (Army& army : *march.mutable_army_list()) {
        // The hero keeps his place, or gets the first free one.
        const auto isTaken = [&to](int pos) { return std::ranges::count(to.army_list(), pos, &Army::pos) > 0; };
        int pos = army.pos();
        for (int other = 1; isTaken(pos) && other <= WorldRules::kTroops; ++other) pos = other;
        if (!isTaken(pos)) {
            army.set_pos(pos);
            *to.add_army_list() = std::move(army);
        } else if (one && back.size() < room) {
            *back.Add() = std::move(army);
        } else {
            sendHome(march.owner_id(), army.cur_hp());
        }
    }
    if (to.owner_id() != march.owner_id() && to.army_list_size() > before) {
        if (one)
            one->announce("我方援军已进驻" + lord(to.owner_id())->name() + "的" + CityConfig::find(to.city_id())->name);
        announceHome(to, march.owner_id(), "的援军已进驻主城%s");
    }
    if (back.empty()) return;
    msg::msgs11117 push;  // a push, because the player hasn't requested this march
    *push.mutable_object() =
        sendMarch(one->id, std::move(back), to.city_id(), from.city_id(), 0, WorldRules::marchTime(true));
    one->send(push);
}

// ---------------------------------------------------------------- fights

FightSide Realm::sideOf(int64_t owner, const Armies& armies) const {
    FightSide side{.id = owner, .name = "守军", .level = levelOfGuards(), .icon = 1};
    const LordOnMap* who = lord(owner);
    if (who) {
        side.name = who->name();
        side.level = who->level();
        side.icon = who->icon();
        if (!who->group_name().empty()) side.notes["group_name"] = who->group_name();
    }
    for (const Army& army : armies) {
        if (army.cur_hp() <= 0) continue;
        const RealmPlayer* leader = player(army.owner_id());  // may be an ally of the town's lord
        const auto known = leader ? leader->hero(army.id()) : std::nullopt;
        FightHero hero = known ? known->fighter : FightHero{.heroId = army.card_type(), .level = army.level()};
        if (!known) hero.strength = army.max_hp() / static_cast<double>(hero.maxSoldiers());
        hero.pos = army.pos();
        hero.share = static_cast<double>(army.cur_hp()) / army.max_hp();
        if (who && who->is_kill_hanxiandi()) hero.strength *= 1 + SkillConfig::find(argOf("zb_hxd_skill_id"))->share;
        side.heroes.push_back(hero);
    }
    if (const RealmPlayer* one = player(owner)) one->addTeamBonuses(side);
    return side;
}

void Realm::announceHome(const Town& at, int64_t by, const std::string& format) const {
    const RealmPlayer* one = player(at.owner_id());
    if (!one || m_fallen.contains(one->id) || lord(one->id)->main_city() != at.city_id()) return;
    const LordOnMap* who = lord(by);
    one->announce((who ? who->name() : "守军") + fmt::sprintf(format, CityConfig::find(at.city_id())->name));
}

// The first march that has arrived fights the whole garrison. If neither the attacker nor the town's owner is a player,
// the fight isn't simulated: the side with more soldiers wins.
void Realm::beginFight(Town& at) {
    constexpr int64_t kUnseen = 20;
    renewHeroes(*at.mutable_attack_list(0)->mutable_army_list());
    renewHeroes(*at.mutable_army_list());
    const March& attacker = at.attack_list(0);
    const int id = at.city_id();
    m_newTowns.insert(id);
    if (countSoldiers(at.army_list()) == 0) return capture(at, March(attacker));
    Siege siege{.end = now() + kUnseen};
    at.clear_guard_list();
    March& guard = *at.add_guard_list();
    guard.set_id(id);
    guard.set_owner_id(at.owner_id());
    *guard.mutable_army_list() = at.army_list();
    const RealmPlayer *comes = player(attacker.owner_id()), *owns = player(at.owner_id());
    if (comes || owns) {
        FightSide own = sideOf(attacker.owner_id(), attacker.army_list());
        FightSide others = sideOf(at.owner_id(), at.army_list());
        for (FightHero& hero : others.heroes) hero.strength *= holds(at, JiCeState::kQMBG) ? 0.5 : 1;
        own.armyId = attacker.id();
        others.armyId = id;
        const msg::MSGReport report = fight(own, others, {.cityId = id, .type = static_cast<int>(ReportType::kWorld)});
        siege.isWon = report.state() == 1;
        siege.end = now() + std::max<int64_t>(1, report.end_time() - now());
        const auto keep = [&](const Armies& armies, const FightSide& side) {
            auto shares = sharesLeft(report, side);
            // Two allies can have the same hero; only the first of the two then loses soldiers.
            for (const Army& army : armies) {
                if (const auto share = shares.extract(army.card_type()))
                    siege.left[army.owner_id()][army.id()] = std::min(1.0, share.mapped());
            }
        };
        keep(attacker.army_list(), own);
        keep(at.army_list(), others);
        at.set_report_id(report.id());
        msg::msgs10303 push;
        *push.add_report_list() = summaryOf(report);
        for (const RealmPlayer* one : {comes, owns}) {
            if (one) one->send(push);
        }
    } else {
        const auto attackers = static_cast<double>(countSoldiers(attacker.army_list()));
        const auto defenders = static_cast<double>(countSoldiers(at.army_list()));
        siege.isWon = attackers > defenders;
        const double left = 1 - std::min(attackers, defenders) / std::max(attackers, defenders);
        for (const auto& [armies, hasWon] :
             {std::pair(&attacker.army_list(), siege.isWon), std::pair(&at.army_list(), !siege.isWon)}) {
            for (const Army& army : *armies)
                siege.left[army.owner_id()][army.id()] = hasWon ? left * army.cur_hp() / army.max_hp() : 0;
        }
    }
    at.set_fighting_state(static_cast<int>(CityState::kInFighting));
    m_sieges[id] = std::move(siege);
}

void Realm::endFight(Town& at) {
    m_sieges.erase(at.city_id());
    m_newTowns.insert(at.city_id());
    at.clear_fighting_state();
    at.clear_report_id();
    at.clear_guard_list();
}

void Realm::decide(Town& at) {
    const Siege siege = m_sieges.at(at.city_id());
    endFight(at);
    // Heroes who came to help during the fight keep all their soldiers. If the other defenders have lost, they fight
    // next.
    const auto settle = [&siege](Armies& armies) {
        for (Army& army : armies) {
            const auto* his = findIn(siege.left, army.owner_id());
            if (const double* left = his ? findIn(*his, army.id()) : nullptr)
                army.set_cur_hp(static_cast<int>(std::floor(army.max_hp() * *left)));
        }
        eraseIf(armies, [](const Army& army) { return army.cur_hp() <= 0; });
    };
    March& attacker = *at.mutable_attack_list(0);
    settle(*attacker.mutable_army_list());
    const auto helpers = [&at] {
        std::set<int64_t> all;
        for (const Army& army : at.army_list()) all.insert(army.owner_id());
        all.erase(at.owner_id());
        return all;
    };
    const std::set<int64_t> before = helpers();
    settle(*at.mutable_army_list());
    const std::set<int64_t> left = helpers();
    for (const int64_t id : before) {
        const RealmPlayer* one = left.contains(id) ? nullptr : player(id);
        if (one) one->announce("我方援军在" + CityConfig::find(at.city_id())->name + "全军覆没");
    }
    if (siege.isWon && !m_fallen.contains(attacker.owner_id())) {
        if (at.army_list().empty()) return capture(at, March(attacker));
        if (!attacker.army_list().empty()) return beginFight(at);
    }
    announceHome(at, attacker.owner_id(), "在主城%s被击退");
    sendHome(attacker.owner_id(), countSoldiers(attacker.army_list()));
    at.mutable_attack_list()->erase(at.attack_list().begin());
    eraseIf(*at.mutable_attack_list(), [this](const March& next) { return m_fallen.contains(next.owner_id()); });
    if (at.attack_list_size() > 0) return beginFight(at);
    if (m_fallen.contains(at.owner_id())) leave(at, 0);  // the owner was defeated during the fight
}

// Counts a town for the missions of its new owner. Towns that he gets from a defeated lord count, too.
void Realm::countHeld(const Town& at) const {
    const RealmPlayer* one = player(at.owner_id());
    if (!one) return;
    one->count(ProgressType::kCityHeld, at.city_id(), 1);
    if (isCapital(at.city_id())) one->count(ProgressType::kCapitalTaken, at.city_id(), 1);
}

void Realm::capture(Town& at, March march) {
    at.mutable_attack_list()->erase(at.attack_list().begin());
    const int64_t loser = at.owner_id(), winner = march.owner_id();
    announceHome(at, winner, "攻占了主城%s");
    LordOnMap* beaten = lord(loser);
    const RealmPlayer* robbed = player(loser);
    if (robbed && beaten->main_city() != at.city_id())
        robbed->announce(CityConfig::find(at.city_id())->name + "失守，被" + lord(winner)->name() + "攻占");
    *at.mutable_army_list() = march.army_list();
    changeOwner(at, winner);
    if (const RealmPlayer* one = player(winner)) one->count(ProgressType::kCityTaken, at.city_id(), 1);
    countHeld(at);
    const bool hasGivenUp = m_fallen.contains(loser);
    if (beaten && !hasGivenUp && beaten->main_city() == at.city_id()) beat(*beaten, winner, at);
    arriveAgain(at);
}

// The waiting marches arrive again, because the town may belong to an ally of theirs now. The march that is fighting
// stays.
void Realm::arriveAgain(Town& at) {
    auto& attackers = *at.mutable_attack_list();
    const auto next = attackers.begin() + (m_sieges.contains(at.city_id()) ? 1 : 0);
    std::vector<March> waiting(next, attackers.end());
    attackers.erase(next, attackers.end());
    for (March& march : waiting) arrive(std::move(march));
}

// In the emperor war, the first lord who owns the emperor's town gets the emperor's skill, and so do all lords who are
// on his side at that time.
void Realm::meetEmperor(LordOnMap& first) {
    if (std::exchange(m_hasMetEmperor, true)) return;
    msg::msgs11136 push;
    push.set_killer_name(first.name());
    for (LordOnMap& role : m_lords) {
        if (!areBound(role.id(), first.id())) continue;
        role.set_is_kill_hanxiandi(true);
        push.add_killer_list(role.id());
    }
    sendToAll(push);
}

// ---------------------------------------------------------------- the computer

// The computer doesn't attack players at the beginning of their first match (`peace`), and players whom an enemy's
// march is already approaching. It also spares players who haven't entered the map. In the emperor war, this ends after
// half an hour, so that nobody wins a prize with the help of his team without playing.
bool Realm::isLeftAlone(const RealmPlayer& who) const {
    constexpr int64_t kForLateComers = 1800;
    const bool isAwaited = !who.isHere && (!isEmperorWar() || now() < m_fightTime + kForLateComers);
    return isAwaited || now() < m_fightTime + who.peace ||
           std::ranges::any_of(
               m_marches,
               [&](const auto& entry) {
                   return !areBound(entry.second.owner_id(), who.id) &&
                          m_towns.at(entry.second.to_city()).owner_id() == who.id;
               });
}

void Realm::tickComputer() {
    constexpr int64_t kInMatch = 50, kInEmperorWar = 30;  // seconds between two marches, for all lords together
    if (!isFighting() || now() < m_nextMove) return;
    m_nextMove = now() + (isEmperorWar() ? kInEmperorWar : kInMatch);
    std::vector<std::pair<int, int>> ways;
    std::set<int64_t> leftAlone;
    for (const auto& [id, one] : m_players) {
        if (isLeftAlone(one)) leftAlone.insert(id);
    }
    for (const auto& [id, at] : m_towns) {
        if (at.owner_id() == 0 || player(at.owner_id()) || at.fighting_state() > 0) continue;
        for (const int next : roadsOf(id)) {
            const Town& other = m_towns.at(next);
            const bool isAllowed = !areBound(other.owner_id(), at.owner_id()) && !holds(other, JiCeState::kKCJ) &&
                                   !holds(other, JiCeState::kHDSY) && !leftAlone.contains(other.owner_id());
            // In a match, a town is attacked more often if its owner has many towns. Main towns are an exception.
            const LordOnMap* owner = isEmperorWar() ? nullptr : lord(other.owner_id());
            const int times = owner && owner->main_city() != next ? (owner->city_list_size() + 1) / 2 : 1;
            if (isAllowed) ways.insert(ways.end(), static_cast<size_t>(times), {id, next});
        }
    }
    if (ways.empty()) return;
    const auto [from, to] = ways[std::uniform_int_distribution<size_t>(0, ways.size() - 1)(m_random)];
    marchOfComputer(from, to);
}

void Realm::marchOfComputer(int from, int to) {
    constexpr int kHeroes = 4;
    constexpr double kShare = 0.7;
    const int64_t who = m_towns.at(from).owner_id();
    Town camp;
    std::vector<FightHero> heroes = armiesOf(mustExist(findIn(m_setup.lords, who, &Lord::id))).front().heroes;
    heroes.resize(std::min<size_t>(heroes.size(), kHeroes));
    garrison(camp, who, heroes, kShare);
    sendMarch(who, camp.army_list(), from, to, 0, WorldRules::marchTime(false));
}

// The march starts in an enemy's town beside the target. If there is none, an enemy first gets a neutral town there.
void Realm::attack(int id) {
    Town& at = town(id);
    beginFight();
    const auto isEnemy = [&](int64_t role) { return role != 0 && !player(role) && !areBound(role, at.owner_id()); };
    const std::vector<int> roads = roadsOf(at.city_id());
    auto from = std::ranges::find_if(roads, [&](int next) { return isEnemy(m_towns.at(next).owner_id()); });
    if (from == roads.end()) {
        from = std::ranges::find_if(roads, [this](int next) { return m_towns.at(next).owner_id() == 0; });
        const auto enemy = std::ranges::find_if(
            m_lords, [&](const LordOnMap& role) { return role.city_list_size() > 0 && isEnemy(role.id()); });
        if (from == roads.end() || enemy == m_lords.end()) refuse(kNotBeside);
        town(*from).clear_army_list();
        changeOwner(town(*from), enemy->id());
    }
    marchOfComputer(*from, at.city_id());
    sendChanges();
}
