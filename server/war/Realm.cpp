/*
 * Builds the map of a war, decides what each player may see of it, and works out when a match is
 * won, lost or drawn. The constructor gives every configured town neutral guards and then settles
 * the lords in some of them. Later changes are noted as ids in shared sets; sendChanges() empties
 * these sets and sends each player on the map his own view, which seenBy() cuts down to what he
 * may know. tick() drives everything that happens with time, pushes the changes after that, and
 * finally ends the match for players for whom end() gives a result. Owner 0 means a neutral town
 * throughout.
 */
#include "war/Realm.h"

#include <algorithm>
#include <numeric>

#include "Careers.h"
#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "contests/MatchTeam.h"
#include "legion/Legions.h"
#include "lord/Looks.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/war/CityConfig.h"
#include "war/EmperorWar.h"
#include "war/OwnRealm.h"

namespace {

// Lowest level of a lord's main town. settle() raises weaker towns to it, while a town that starts
// higher keeps its level.
constexpr int kMainTownLevel = 3;

}  // namespace

// ---------------------------------------------------------------- the beginning

Realm::Realm(Setup setup) : m_setup(std::move(setup)) {
    m_lastIncome = now();
    m_startTime = m_setup.startTime > 0 ? m_setup.startTime : now();
    m_fightTime = m_startTime + argOf("match_protect_time");
    // The players must be known before makeTown() runs: levelOfGuards() looks them up, and without
    // them it would fall back to the level of the first lord.
    for (const RealmPlayer& one : m_setup.players) m_players.emplace(one.id, one);
    for (const CityConfig& row : CityConfig::rows()) makeTown(row.id, row.begin_level);
    std::vector<int> others;
    for (const auto& [id, town] : m_towns) {
        if (std::ranges::count(m_setup.towns, id) == 0) others.push_back(id);
    }
    std::ranges::shuffle(others, m_random);
    // In the emperor war, no lord gets this town by chance. It can still be assigned through
    // m_setup.towns.
    if (isEmperorWar()) std::erase(others, kEmperorsTown);
    // Both lists are read with the same index. With two fixed towns, the third lord gets
    // others[2], and the first two shuffled entries stay unused. at() throws if there are too few
    // towns.
    for (size_t i = 0; i < m_setup.lords.size(); ++i)
        settle(m_setup.lords[i], i < m_setup.towns.size() ? m_setup.towns[i] : others.at(i));
    // The pairs are stored as (vassal, master), but bind() expects the lord first and then what
    // the other becomes for him, so the order is turned round here.
    for (const auto& [vassal, master] : m_setup.vassals) bind(master, vassal, MatchRelationType::kChen);
    for (const auto& [one, other] : m_setup.allies) bind(one, other, MatchRelationType::kAlly);
    // Clients receive the whole map from enter(), so nothing that was marked during the setup has
    // to be pushed.
    m_newTowns.clear();
    m_newLords.clear();
}

bool Realm::isValid() const {
    const auto isTown = [this](const CityConfig& row) { return m_towns.contains(row.id); };
    const auto fits = [](const auto& entry) { return areKnown(entry.second.army_list()); };  // a town or a march
    // Equal sizes together with every configured id being present mean that there are no surplus
    // towns either. A default-constructed realm fails this check.
    return m_towns.size() == CityConfig::rows().size() && std::ranges::all_of(CityConfig::rows(), isTown) &&
           !m_lords.empty() && std::ranges::all_of(m_towns, fits) && std::ranges::all_of(m_marches, fits);
}

void Realm::makeTown(int id, int level) {
    Town& made = m_towns[id];
    made.set_city_id(id);
    made.set_level(level);
    // The government building must be added first, because settle() finds it at index 0 of the
    // list.
    msg::msgbuilding& mansion = *made.add_building_list();
    mansion.set_pos(kMainBuild);
    mansion.set_level(level);
    mansion.set_building_type(static_cast<int>(BuildType::kGovernment));
    // Neutral towns have fewer and weaker heroes than a lord of the same level, who has six.
    const int usual = levelOfGuards();
    std::vector<FightHero> guards =
        armiesOf({.level = usual, .power = careerAfter(daysTo(usual)).power}).front().heroes;
    // A town of level 2 keeps three heroes, each with 3/6 of the usual strength; from level 5 on,
    // the strength is no longer reduced. The minimum ensures that resize() never adds empty
    // heroes.
    guards.resize(std::min<size_t>(guards.size(), static_cast<size_t>(level) + 1));
    const std::vector<int> heroes = neutralGuards();
    for (size_t i = 0; i < guards.size(); ++i) {
        // Only the identity of the hero is replaced; his level and strength stay as computed.
        // neutralGuards() must return at least as many ids as there are guards.
        guards[i].heroId = heroes[i];
        guards[i].strength *= (level + 1) / 6.0;
    }
    garrison(made, 0, guards, 1);
}

void Realm::settle(const Lord& who, int at) {
    // The reference points into a vector, so it is valid only until the next lord is added.
    LordOnMap& role = m_lords.emplace_back();
    role.set_id(who.id);
    role.set_name(who.name);
    role.set_icon(who.icon);
    role.set_role_effect(frameOf(who.id));
    role.set_level(who.level);
    // The size is read after the lord has been added, so the indexes start at 1.
    role.set_index(static_cast<int>(m_lords.size()));
    role.set_main_city(at);
    role.set_cur_rank_level(who.tier);
    role.set_server_id(1);
    const RealmPlayer* leader = player(who.id);
    role.set_city_skin(leader ? leader->citySkin : 1);
    role.set_mount_skin(leader ? leader->marchSkin : 1);
    if (const LegionState* legion = legionOf(who.id)) {
        role.set_group_id(legion->id);
        role.set_group_name(legion->name);
    }
    Town& home = m_towns.at(at);
    home.set_level(std::max(home.level(), kMainTownLevel));
    // The government building always has the level of its town, so it must follow when the town is
    // raised.
    home.mutable_building_list(0)->set_level(home.level());
    // For these starting buildings, the number of the plot equals the number of the building type.
    for (const BuildType type : {BuildType::kDwelling, BuildType::kFarmland, BuildType::kMarket}) {
        msg::msgbuilding& building = *home.add_building_list();
        building.set_pos(static_cast<int>(type));
        building.set_level(1);
        building.set_building_type(static_cast<int>(type));
    }
    // The neutral guards must go first. They would otherwise use up places, since both garrison
    // functions stop at WorldRules::kTroops.
    home.clear_army_list();
    changeOwner(home, who.id);
    leader ? garrisonPlayer(*leader, home) : garrison(home, who.id, armiesOf(who).front().heroes, 1);
}

void Realm::garrison(Town& at, int64_t owner, const std::vector<FightHero>& heroes, double share) {
    for (const FightHero& hero : heroes) {
        // The limit counts all heroes in the town, also those who were there before this call. Any
        // further heroes are dropped without an error.
        if (at.army_list_size() >= WorldRules::kTroops) return;
        Army& army = *at.add_army_list();
        // These heroes have no card whose id could be used, so they get running numbers. Heroes of
        // players keep their card id, see addHero().
        army.set_id(++m_lastId);
        army.set_owner_id(owner);
        army.set_card_type(hero.heroId);
        army.set_level(hero.level);
        // The hero is already in the list, so positions start at 1.
        army.set_pos(at.army_list_size());
        army.set_max_hp(static_cast<int>(hero.maxSoldiers()));
        // The share is applied to the whole number of soldiers and rounded down: 1001 soldiers
        // with a share of 0.5 give 500.
        army.set_cur_hp(static_cast<int>(army.max_hp() * share));
    }
}

// At first, the garrison of a player's main town consists of his six strongest heroes with all their soldiers. The
// reserve gets the same number of soldiers.
void Realm::garrisonPlayer(const RealmPlayer& who, Town& at) {
    for (const int64_t uid : who.heroes) {
        if (at.army_list_size() >= WorldRules::kTroops) break;
        // An id without a hero is skipped and leaves no gap, because the position comes from the
        // number of heroes already added.
        if (const auto hero = who.hero(uid))
            addHero(at, at.army_list_size() + 1, who.id, *hero, static_cast<int>(hero->card.max_hp()));
    }
    m_reserves[at.city_id()] = static_cast<double>(countSoldiers(at.army_list()));
}

void Realm::addHero(Town& at, int pos, int64_t owner, const WarHero& hero, int soldiers) {
    Army& army = *at.add_army_list();
    // isHis() and renewHeroes() find the player's hero again by this id, together with the owner.
    army.set_id(hero.card.id());
    army.set_owner_id(owner);
    army.set_card_type(static_cast<int>(hero.card.card_type()));
    army.set_pos(pos);
    army.set_cur_hp(soldiers);
    setWorth(army, hero);
}

// Leaves the current soldiers alone, so they may exceed the new maximum afterwards. renewHeroes()
// corrects that.
void Realm::setWorth(Army& army, const WarHero& hero) {
    army.set_level(static_cast<int>(hero.card.level()));
    army.set_star(static_cast<int>(hero.card.star()));
    army.set_fight_power(hero.card.fight_power());
    army.set_max_hp(static_cast<int>(hero.card.max_hp()));
}

bool Realm::renewHeroes(Armies& armies) {
    bool isNew = false;
    for (Army& army : armies) {
        const RealmPlayer* leader = player(army.owner_id());
        const auto hero = leader ? leader->hero(army.id()) : std::nullopt;
        // Heroes of computer-controlled lords, and heroes that the player doesn't have any more,
        // keep their old values.
        if (!hero) continue;
        const int64_t before = army.fight_power();
        setWorth(army, *hero);
        // If the maximum falls from 1000 to 900 while the hero has 950 soldiers, he keeps 900 and
        // the other 50 go to the reserve of the main town.
        if (const int tooMany = army.cur_hp() - army.max_hp(); tooMany > 0) {
            army.set_cur_hp(army.max_hp());
            sendHome(leader->id, tooMany);
        }
        isNew = isNew || army.fight_power() != before;
    }
    return isNew;
}

// From now on has() is true for him, so he gets pushes and takes part in tick(). The stores are
// added, not set, so a second call would add them again.
void Realm::come(RealmPlayer& self, int64_t food, int64_t copper) {
    self.isHere = true;
    self.food += static_cast<double>(food);
    self.copper += static_cast<double>(copper);
}

// ---------------------------------------------------------------- looking things up

bool Realm::isFoughtBy(int64_t role) const { return player(role) ? has(role) : lord(role) && !m_fallen.contains(role); }

RealmPlayer* Realm::player(int64_t id) {
    const auto found = m_players.find(id);
    // The pointer stays valid when other players are added, because m_players is a std::map.
    return found == m_players.end() ? nullptr : &found->second;
}

// The level of the weakest player, so that every player can conquer neutral towns.
int Realm::levelOfGuards() const {
    int level = 0;
    for (const Lord& lord : m_setup.lords) {
        // 0 means that no player has been found yet. Players of levels 40 and 55 give 40.
        if (player(lord.id) && (level == 0 || lord.level < level)) level = lord.level;
    }
    // Without players, the first lord counts, so the setup needs at least one lord.
    return level > 0 ? level : m_setup.lords.front().level;
}

Realm::Town& Realm::town(int64_t id) {
    const auto found = m_towns.find(static_cast<int>(id));
    if (found == m_towns.end()) refuse(kNotOwnTown);
    // Marked before the caller changes anything. If the request is refused later, the town is
    // merely sent once more without a change.
    m_newTowns.insert(found->first);
    return found->second;
}
Realm::Town& Realm::ownTown(const RealmPlayer& self, int64_t id) {
    Town& found = town(id);
    // An unknown town and a town of another lord are refused with the same code.
    if (found.owner_id() != self.id) refuse(kNotOwnTown);
    return found;
}

Realm::LordOnMap* Realm::lord(int64_t id) { return findIn(m_lords, id, &LordOnMap::id); }

bool Realm::areBound(int64_t a, int64_t b) const {
    // Nobody is bound to owner 0, not even owner 0 itself; otherwise neutral towns would count as
    // being on one side.
    if (a == b) return a != 0;
    const LordOnMap *one = lord(a), *other = lord(b);
    if (!one || !other) return false;
    // The alliance is read from one lord only, so both entries must name each other. Ties don't
    // pass on further: two vassals of one master are bound, but a vassal isn't bound to his
    // master's ally. The check for 0 keeps two lords without masters apart.
    return one->ally() == b || one->master() == b || other->master() == a ||
           (one->master() != 0 && one->master() == other->master());
}

bool Realm::holds(const Town& at, JiCeState state) {
    return std::ranges::any_of(at.state_list(), [state](const msg::msgcitystate& one) {
        // States whose time is over may still be in the list; they no longer count.
        return one.state() == static_cast<int>(state) && one.end_time() > now();
    });
}

int64_t Realm::countSoldiers(const Armies& armies) {
    // The start value must have 64 bits, because std::accumulate keeps the sum in its type.
    return std::accumulate(armies.begin(), armies.end(), int64_t{0},
                           [](int64_t sum, const Army& army) { return sum + army.cur_hp(); });
}

// A hero can be in three places: in the garrison of a town, among the attackers before a town, or
// on the way.
bool Realm::isBusy(const RealmPlayer& self, int64_t hero) const {
    const auto isIn = [&](const Armies& armies) {
        return std::ranges::any_of(armies, [&](const Army& army) { return isHis(army, self, hero); });
    };
    const auto marches = [&](const auto& list) {
        return std::ranges::any_of(list, [&](const March& march) { return isIn(march.army_list()); });
    };
    return std::ranges::any_of(m_towns,
                               [&](const auto& entry) {
                                   return isIn(entry.second.army_list()) || marches(entry.second.attack_list());
                               }) ||
           std::ranges::any_of(m_marches, [&](const auto& entry) { return isIn(entry.second.army_list()); });
}

// A player sees the garrisons of his own and his allies' towns, and of the towns that he has scouted.
Realm::Town Realm::seenBy(const RealmPlayer& self, const Town& at) const {
    // Works on a copy, so what is removed for one player stays in the realm.
    Town known = at;
    // Only the owner learns the size of the reserve, not his allies.
    if (at.owner_id() == self.id) known.set_reserve_force_num(static_cast<int>(valueIn(m_reserves, at.city_id())));
    known.set_force_num(static_cast<int>(countSoldiers(at.army_list())));
    if (areBound(at.owner_id(), self.id) || self.searched.contains(at.city_id())) return known;
    // The number of soldiers must go as well as the heroes, or it would give the garrison away.
    known.clear_army_list();
    known.clear_force_num();
    return known;
}

// A lord's allies see which of his towns is the main town, and so do players who have used the stratagem 洞若观火 on
// it. The lists of his requests for alliance or vassalage are sent only to himself.
Realm::LordOnMap Realm::seenBy(const RealmPlayer& self, const LordOnMap& role) const {
    LordOnMap known = role;
    asPlayer(self.id, [&](Peer& peer) {
        // settle() stores 1 for every lord; the number that the client shows is worked out here
        // for the player who looks.
        known.set_server_id(isEmperorWar() ? serverOfFighter(peer, known.id()) : serverOf(peer, known.id()));
    });
    if (role.id() == self.id) return known;
    known.clear_send_list();
    known.clear_request_list();
    const auto main = m_towns.find(role.main_city());
    const bool isRevealed =
        main != m_towns.end() && std::ranges::any_of(main->second.state_list(), [&self](const auto& state) {
            return state.state() == static_cast<int>(JiCeState::kDRGH) && state.end_time() > now() &&
                   std::ranges::count(state.user_list(), self.id) > 0;
        });
    if (!isRevealed && !areBound(role.id(), self.id)) known.clear_main_city();
    return known;
}

// ---------------------------------------------------------------- messages to players

void Realm::enter(const RealmPlayer& self, const msg::msgc11100&, msg::msgs11100& reply) {
    for (const auto& [plan, time] : self.planUses) sendPlanUse(self, plan);
    reply.set_start_time(m_startTime);
    reply.set_fight_time(m_fightTime);
    reply.set_map_type(m_setup.mapType);
    reply.set_search_time(self.searchTime);
    reply.set_coin(static_cast<int64_t>(self.copper));
    reply.set_food(static_cast<int64_t>(self.food));
    reply.set_main_city(lord(self.id)->main_city());
    for (const int id : self.searched) reply.add_search_city_list(id);
    for (const auto& [id, at] : m_towns) *reply.add_city_list() = seenBy(self, at);
    for (const auto& [id, march] : m_marches) *reply.add_object_list() = march;
    for (const LordOnMap& role : m_lords) *reply.add_role_list() = seenBy(self, role);
    // Boxes are numbered from 1 and opened in order. With two opened out of four, the ids 3 and 4
    // are sent.
    for (size_t box = self.boxesOpened; box < self.boxesGot; ++box)
        reply.add_box_info()->set_box_id(static_cast<int>(box + 1));
}

void Realm::updatePlayer(const Lord& who) {
    LordOnMap* role = lord(who.id);
    if (!role || role->name() == who.name) return;
    role->set_name(who.name);
    m_newLords.insert(who.id);
}

void Realm::changeTroops(RealmPlayer& self, int64_t hero, bool isOtherType) {
    if (isBusy(self, hero)) refuse(kHeroBusy);
    // insert() reports false if the hero is already in the set. The check for busy heroes comes
    // first, so that a refusal there doesn't use up the only change.
    if (isOtherType && !self.changed.insert(hero).second) refuse(kTroopsChanged);
}

void Realm::heroStates(const RealmPlayer& self, msg::msgs11116& out) const {
    const auto add = [&](const Armies& armies, HeroState state, int at) {
        for (const Army& army : armies) {
            // Towns and attacks can contain heroes of several owners.
            if (army.owner_id() != self.id) continue;
            msg::msgcardstate& entry = *out.add_chagne_list();
            entry.set_id(army.id());
            entry.set_state(static_cast<int>(state));
            entry.set_city_id(at);
        }
    };
    for (const auto& [id, at] : m_towns) {
        add(at.army_list(), at.fighting_state() > 0 ? HeroState::kFighting : HeroState::kInGarrison, id);
        for (const March& march : at.attack_list()) add(march.army_list(), HeroState::kFighting, id);
    }
    // Heroes on the way are reported with the town that they are heading for.
    for (const auto& [id, march] : m_marches) add(march.army_list(), HeroState::kInMarch, march.to_city());
}

void Realm::sendToAll(const google::protobuf::Message& news) const {
    for (const auto& [id, one] : m_players) {
        if (one.isHere) one.send(news);
    }
}

void Realm::sendChanges() {
    // The sets are emptied before anything is sent, so changes that are marked meanwhile wait for
    // the next call instead of disturbing these loops.
    const auto lords = std::exchange(m_newLords, {}), marches = std::exchange(m_newMarches, {}),
               gone = std::exchange(m_goneMarches, {});
    const auto towns = std::exchange(m_newTowns, {});
    for (auto& [self, one] : m_players) {
        // A player who is skipped here keeps his hasResourcesChanged flag, so his stores are sent
        // later.
        if (!one.isHere || !playerOf(self)) continue;
        for (const int64_t id : lords) {
            msg::msgs11124 push;
            *push.mutable_role() = seenBy(one, *lord(id));
            one.send(push);
        }
        for (const int id : towns) {
            msg::msgs11118 push;
            *push.mutable_city() = seenBy(one, m_towns.at(id));
            one.send(push);
        }
        for (const int64_t id : marches) {
            const auto march = m_marches.find(id);
            // The player already has his own marches, see march() and arrive().
            if (march == m_marches.end() || march->second.owner_id() == self) continue;
            msg::msgs11117 push;
            *push.mutable_object() = march->second;
            one.send(push);
        }
        for (const int64_t id : gone) {
            msg::msgs11127 push;
            push.set_id(id);
            one.send(push);
        }
        // Reads and clears the flag in one step. The continue skips all that follows, so other
        // pushes belong above this line.
        if (!std::exchange(one.hasResourcesChanged, false)) continue;
        msg::msgs11110 push;
        push.set_food(static_cast<int64_t>(one.food));
        push.set_coin(static_cast<int64_t>(one.copper));
        // The three lists run in parallel: entries at the same index describe the same town.
        for (const auto& [id, soldiers] : m_reserves) {
            if (m_towns.at(id).owner_id() != self) continue;
            push.add_city_id(id);
            push.add_force_num(static_cast<int>(countSoldiers(m_towns.at(id).army_list())));
            push.add_reserve_force_num(static_cast<int>(soldiers));
        }
        one.send(push);
    }
}

void Realm::tick() {
    const auto endAllWorks = [this] {
        for (auto& [id, at] : m_towns) endWorks(at);
    };
    const auto endSieges = [this] {
        // The ids are collected first, because decide() may remove sieges, which would break a
        // loop over m_sieges.
        std::vector<int> decided;
        for (const auto& [id, siege] : m_sieges) {
            if (siege.end <= now()) decided.push_back(id);
        }
        for (const int id : decided) decide(m_towns.at(id));
    };
    const auto approachPlayers = [this] {
        for (auto& [id, one] : m_players) {
            if (one.isHere) tickApproaches(one);
        }
    };
    // sendChanges() comes last, so that players see the effects of all the steps in the same tick.
    // Each step is guarded separately.
    runGuarded([this] { tickIncome(); }, endAllWorks, [this] { tickMarches(); }, endSieges, [this] { tickComputer(); },
               [this] { tickAnswers(); }, approachPlayers, [this] { sendChanges(); });
    // Comes after the pushes, so players still receive the state of the map that decided their
    // match.
    endFinishedMatches();
}

// ---------------------------------------------------------------- the end

// A match ends when all players have left. The emperor war continues until its time is over (EmperorWar.cpp).
bool Realm::isOver() const {
    return !isEmperorWar() && std::ranges::none_of(m_players, [](const auto& entry) { return entry.second.isHere; });
}

// Ends a match for the players whose result is decided, also if they are offline. For the emperor war, see
// leaveEmperorWar().
void Realm::endFinishedMatches() {
    for (const auto& entry : m_players) {
        // Guarded for each player, so that a failure with one doesn't keep the others from getting
        // their results.
        runGuarded([this, &one = entry.second] {
            const std::optional<End> how = one.isHere ? end(one) : std::nullopt;
            if (!how) return;
            asPlayer(one.id, [&](Peer& peer) {
                if (isEmperorWar()) return leaveEmperorWar(peer, *how);
                runGuarded([&] { endMatch(peer, *how); });
                // isHere is read again, because endMatch() may have changed it.
                if (one.isHere) endRealm(peer);  // without this, a match whose result fails would never end
            });
        });
    }
}

// Returns the highest number of towns that the player or one of his allies holds, because allies share their place.
int Realm::towns(const RealmPlayer& self) const {
    int max = 0;
    for (const LordOnMap& role : m_lords) {
        // A lord is bound to himself, so the player's own towns are included.
        if (areBound(role.id(), self.id)) max = std::max(max, role.city_list_size());
    }
    return max;
}

int Realm::place(const RealmPlayer& self) const {
    const int own = towns(self);
    return 1 + static_cast<int>(std::ranges::count_if(m_lords, [&](const LordOnMap& role) {
               // Only lords with strictly more towns push him back, and each counts singly, even
               // if they are allies. If his side's best has 5 and rivals have 7, 6 and 5, his
               // place is 3.
               return !areBound(role.id(), self.id) && role.city_list_size() > own;
           }));
}

std::optional<Realm::End> Realm::end(const RealmPlayer& self) const {
    // Defeat is checked first: a fallen player has lost, even if only his own side still holds
    // towns.
    if (m_fallen.contains(self.id)) return End{.isLost = true};
    const auto isRival = [&](const LordOnMap& role) {
        return role.city_list_size() > 0 && !areBound(role.id(), self.id);
    };
    // A match can be won before its time is over, as soon as no lord of another side holds a town.
    if (std::ranges::none_of(m_lords, isRival)) return End{.isWon = true};
    if (isEmperorWar() || now() < m_startTime + WorldRules::matchTime()) return std::nullopt;
    const auto isEven = [&, own = towns(self)](const LordOnMap& role) {
        return isRival(role) && role.city_list_size() == own;
    };
    // When time is up, a tie for first place is a draw. With 5 towns, he wins if the best rival
    // has 4, draws if he has 5, and loses if he has 6.
    return End{.isWon = place(self) == 1 && std::ranges::none_of(m_lords, isEven), .isLost = place(self) > 1};
}
