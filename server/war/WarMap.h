#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/Fight.pb.h"
#include "proto/legiontype.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/war/LegionMapUtil.h"
#include "shared/war/MarchWay.h"
#include "war/WarPlayer.h"
#include "war/WarRandom.h"

// WarMap is the base of the wars between legions: the legion war (军团战) and the rescue war (勤王战). It contains
// the legions with their cities and troops, the marches and the sieges. All players of a war meet on its map, and the
// computer controls the other members of the legions. The derived classes add their own rules and messages.

struct WarMember {
    Lord lord;
    int post = 5;  // a LegionPost; 1 is the leader
};
struct WarLegion {
    int64_t id = 0;
    std::string name;
    std::vector<WarMember> members;
};

// A player in a legion war or rescue war. The record can exist before he has entered the war, but messages to all
// players or to a legion reach only those who have entered.
struct WarFighter : WarPlayer {
    bool hasEntered = false;
    int64_t lastSeen = 0;  // server time of his last request in this war; not saved
    msg::legiongeren own;  // his formations, and what he owns in this war
    int64_t legion() const { return own.group_id(); }
    MORE_FIELDS(WarPlayer, hasEntered, own);
};

// Error codes of refused requests. The client has a text for each.
enum WarError {
    kNotInWar = 13079,
    kOutOfWar = 13080,
    kTroopBusy = 13081,
    kNotOurCity = 13082,
    kNoSoldiers = 13083,
    kNoOre = 13084,
    kNoWay = 13085,
    kBeforeFight = 13086,
    kUsedUp = 13087,
    kNoPower = 13088,
    kNotReached = 13089,
    kNoBags = 13090,
    kProtectedCity = 13091,
    kDeputy = 13092,
    kImprisoned = 13093,
    kEmptyCity = 13094,
    kWrongCity = 13095,
    kEnoughHelp = 13096,
    kHoldsStill = 13097,
    kNotTired = 13098,
    kHasBuilding = 13099,
};

class WarMap {
public:
    using Troop = msg::legiontroop;
    using City = msg::legioncity;
    using March = msg::legionmarch;

    WarMap() = default;  // for loading a saved war
    // The war begins `peace` seconds before `fightTime`. At `fightTime`, the protection of cities ends.
    WarMap(int64_t fightTime, int64_t peace)
        : m_id(fightTime - peace), m_plannedStart(fightTime), m_fightTime(fightTime) {
        // Other random numbers for wars at other times.
        m_random.last += static_cast<WarRandom::result_type>(fightTime);
        m_random();
    }
    virtual ~WarMap() = default;
    int64_t plannedStart() const { return m_plannedStart; }  // of the fighting; WarsOfWeek finds the current wars by it
    // Returns when the war needs its next tick, or kNever if it is over. If no player has entered it, four seconds pass
    // between two ticks.
    int64_t next(int64_t after) const;
    // The player enters the war. He may have joined the legion after the war was made.
    WarFighter& admit(int64_t legionId, const WarMember& member);
    // Called when the player's heroes or his name may have changed. Does nothing if he isn't in this war.
    void updatePlayer(const Lord& lord);

    // --- looking things up
    static int64_t now() { return ::now(); }
    int64_t fightTime() const { return m_fightTime; }
    bool isFighting() const { return now() >= m_fightTime; }
    bool isOver() const { return m_legions.empty(); }
    const std::map<int, City>& cities() const { return m_cities; }
    const City& city(int64_t id) const { return m_cities.at(static_cast<int>(id)); }
    const std::vector<int>& citiesBeside(int64_t id) const { return m_roads.at(static_cast<int>(id)); }
    int64_t ownerOf(int64_t cityId) const;  // id of the legion; 0 for a neutral or unknown city
    bool isOurs(const WarFighter& self, int64_t cityId) const { return ownerOf(cityId) == self.legion(); }
    bool isMainCity(int64_t cityId) const;  // of a legion that isn't out
    std::vector<int64_t> guardsOf(const City& city) const;
    virtual const std::string& cityName(int64_t id) const = 0;

    const std::map<int64_t, msg::legiongroup>& legions() const { return m_legions; }  // without those that are out
    const std::vector<msg::legionquitgroup>& legionsOut() const { return m_quit; }    // the best legion comes last
    bool hasLegion(int64_t id) const { return !legionName(id).empty(); }
    std::string legionName(int64_t id) const;  // also if the legion is out; empty for an unknown id
    std::string armyName(int64_t legion) const;
    int64_t legionsPoints(int64_t legionId) const;  // also if the legion is out
    // The state of the war for this legion, and the number of legions that are out.
    WarResultFlag resultFor(int64_t legionId) const;
    int exits() const { return static_cast<int>(m_quit.size()); }
    const msg::legionrole* roleOf(int64_t id) const;  // null if he isn't a member, or if his legion is out
    std::vector<msg::legionrole> allRoles() const;    // also of legions that are out
    std::vector<int64_t> computerMembersOf(int64_t legionId) const;

    std::map<int64_t, WarFighter>& players() { return m_players; }
    bool has(int64_t role) const { return m_players.contains(role); }
    bool hasEntered(int64_t role) const { return has(role) && m_players.at(role).hasEntered; }
    WarFighter& player(int64_t role) { return m_players.at(role); }
    const WarFighter& player(int64_t role) const { return m_players.at(role); }
    // True if his legion is out or the war is over.
    bool isOut(const WarFighter& self) const { return !m_legions.contains(self.legion()); }
    // True if m_players contains a player of this legion, even one who hasn't entered the war.
    bool hasPlayer(int64_t legionId) const;
    std::vector<WarFighter*> playersOf(int64_t legionId);  // players who have entered the war
    std::vector<WarFighter*> membersOf(int64_t legionId);  // also players who haven't entered the war
    WarFighter* playerOf(const Troop& troop);              // null for a computer-controlled troop

    const std::map<int64_t, March>& marches() const { return m_marches; }
    const Troop& troop(int64_t id) const { return m_troops.at(id); }
    const Troop* team(const WarFighter& self, int64_t index) const;  // the troop of a formation; null if it is empty
    int64_t legionOf(const Troop& troop) const;
    static int64_t soldiersOf(const Troop& troop);
    static bool isIn(const Troop& troop, LegionTroopState state) { return troop.state() == static_cast<int>(state); }
    // Returns the length of the way that a march takes, or nothing if there is no way, see findMarchWay().
    std::optional<double> distance(int from, int to, int64_t legion, MarchSteps steps, bool anyRoad = false) const;

    // --- changes. The next sendChanges() sends these records to all players.
    Troop& change(const Troop& troop);
    City& change(const City& city);
    City& changeCity(int64_t id) { return change(city(id)); }
    March& changeMarch(int64_t id);
    // Returns a legion for a change. There is no common message for legions: each value has its own, such as msgs13030
    // for the points.
    msg::legiongroup& legion(int64_t id) { return m_legions.at(id); }
    // Sends what has changed since the last call. Called for most requests before their reply is sent, and by tick().
    virtual void sendChanges() = 0;
    int64_t nextId() { return ++m_lastId; }
    WarRandom& random() { return m_random; }

    // --- messages to players
    // Sends a message to all players who have entered the war. Players whose legion is out get it only with
    // `alsoWhoIsOut`.
    void sendToAll(const google::protobuf::Message& message, bool alsoWhoIsOut = false) const;
    void tell(int64_t legionId, const google::protobuf::Message& message) const;
    void announce(int64_t legionId, const std::string& news) const;
    virtual void sendRole(const msg::legionrole& role) = 0;  // a member who is new or has changed

    // --- troops
    int64_t makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers = 0);
    static void setState(Troop& troop, LegionTroopState state) { troop.set_state(static_cast<int>(state)); }
    // Returns the troop with the present values of its heroes. A hero with more soldiers than he can lead now keeps his
    // old values, because he is often weaker only for a moment, for example while the player changes his equipment.
    Troop grown(const Troop& troop);
    void station(const Troop& troop, int64_t cityId);
    void leaveCity(const Troop& troop);
    void disband(const Troop& troop);  // a player's troop goes home without soldiers; others are deleted

    // --- for developers and roads
    virtual void beginFight() { m_fightTime = std::min(m_fightTime, now()); }
    // Stations a formation in a city, with all its soldiers.
    void placeFormation(WarFighter& self, int index, int cityId);
    void giveCity(int cityId, int64_t legionId);
    void attack(const WarFighter& self, int cityId);  // an enemy sends a march to the city
    // Removes a legion from the war. The rules do this, too, for example when it loses its main city. Its cities become
    // neutral unless `keepsLand` is true.
    void eliminate(int64_t legionId, bool keepsLand = false);

protected:
    template <class Troops, class Marches, class Cities>
    void sendChangesIn();
    void removeTroop(int64_t id);
    template <class Reply>
    void addLegions(Reply& out, int64_t legionId) const;  // the standings, and the state of this legion
    // Fills in the cities, legions, troops and marches, and the player's own data. Updates his formations before,
    // because not every bonus for his heroes calls updatePlayer().
    void fillMap(msg::legionmap& map, const WarFighter& self);
    void describeTroop(int64_t id, msg::fight_troop_info& out) const;
    const msg::MSGReport& needReport(int64_t id) const;  // refuses an unknown id

    // --- the beginning
    void joinLegions(const std::vector<WarLegion>& legions);
    WarFighter& join(int64_t legionId, const WarMember& member);
    virtual void equip(WarFighter& self) = 0;  // sets what a player has at the beginning
    // The guards belong to a computer-controlled member. Neutral cities have neutral guards.
    void makeGarrison(int64_t cityId, int64_t soldiers = 0);
    int64_t menOf(const FightHero& hero) const {
        return std::llround(static_cast<double>(hero.maxSoldiers()) * getSoldierFactor());
    }
    // False for a saved war that isn't over and has heroes who are no longer in the tables.
    bool hasKnownHeroes() const;

    // --- formations and marches
    const msg::biandui& saveTeam(WarFighter& self, int64_t index,
                                 const google::protobuf::RepeatedField<int64_t>& heroes, const std::string& name);
    // Updates the values of the heroes in the formations of m_outdated, see grown(). Formations that march or fight
    // remain in m_outdated until they are idle or defend a city. Those in which a hero keeps his old values remain,
    // too.
    void renewHeroes();
    // Returns the troop with the present values of all heroes, and without soldiers whom they can't lead any more. Such
    // soldiers are lost when the formation sets off or is attacked.
    Troop renewed(const Troop& troop);
    void fill(const Troop& troop);                      // gives the heroes all soldiers whom they can lead
    msg::legioncard cardOf(const WarHero& hero) const;  // without the position and the current number of soldiers
    int64_t sendMarch(const Troop& troop, int from, int to, LegionTransType type, int64_t amount, int64_t seconds);
    virtual void arrive(const March& march);
    void tickMarches();
    // Tells the player of this troop in the chat what has happened to it.
    void announceTeam(const Troop& troop, const std::string& action, ChatType type = ChatType::kText);
    void announceFall(const Troop& troop, int64_t cityId) {
        announceTeam(troop, "在" + cityName(cityId) + "全军覆没", ChatType::kBroadcast);
    }
    // A member writes in the chat of his legion: `speaker`, or any computer-controlled member. This happens at most
    // once in three minutes for each legion.
    void postAsMember(int64_t legionId, const std::string& occasion, int cityId, int64_t speaker = 0);
    virtual void sendHome(Troop& troop) = 0;  // called by disband() for a player's troop

    // --- sieges
    struct Battle {
        int64_t start = 0, next = 0, end = 0;  // `next`: time of the next duel
        int64_t attackers = 0;                 // legion of the first attacker, also when its troops are gone
        msg::legionbattle report = {};
        FIELDS(start, next, end, attackers);
    };
    struct Duel {
        int64_t reportId = 0;
        int64_t lost = 0, killed = 0;  // soldiers that the attacker and the guard have lost
        bool hasWon = false;           // true if the attacker has won
        Troop attacker, guard;         // as they were before the duel
    };
    void besiege(Troop& troop, City& city);
    virtual void onSiege(const City&) {}                   // called when a siege begins
    Troop* nextOf(const std::vector<int64_t>& troops);     // the troop that fights next; null if none has soldiers
    bool fightNextDuel(const City& city, Battle& battle);  // one duel; false if a side has no soldiers
    void tickSieges();
    void decide(City& city);
    void duel(Troop& attacker, Troop& guard, const City& city);
    virtual ReportType reportType() const = 0;
    virtual double vigourOf(const Troop&) { return 1; }
    virtual double getSoldierFactor() const { return 1; }  // soldiers in this war for each soldier in other fights
    // Returns the army of a computer-controlled lord or of a neutral city. If it returns nothing, makeTroop() gives the
    // heroes standard stars and levels.
    virtual std::optional<FightSide> armyOf(const Troop&) const { return {}; }
    virtual int64_t maxSoldiersOfHero() const { return std::numeric_limits<int64_t>::max(); }
    virtual void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) = 0;
    void capture(City& city, int64_t legionId);
    // Called after each capture, before the loser of a main city is eliminated.
    virtual void onCapture(City&, int64_t /*loser*/) {}

    // --- the computer
    void tickComputer();
    // Seconds between two attacks of the computer, for all legions together. The number is a multiple of four, because
    // a war that no player has entered ticks only every four seconds.
    virtual int64_t marchInterval() const = 0;
    // How often the computer attacks this city, compared with other cities.
    virtual size_t appealOf(const City&) const { return 1; }
    // Factor for the time of a computer's march to this city.
    virtual double slownessTo(const City&) const { return 1; }
    // At least this number of seconds passes between two attacks of the computer on a legion with players. On a small
    // map, the attacks must follow quickly, or the player's legion wins too easily.
    virtual int64_t attackInterval() const { return 150; }
    virtual bool mayMarch(const City& from, const City& to) = 0;  // true if the computer may march there now
    void marchOfComputer(int from, int to);

    // --- the end
    void finish();  // ends the war; the weakest legions leave first
    virtual int64_t worthOf(const msg::legiongroup& legion) const { return legion.group_jifen(); }
    virtual void sendExit(const msg::legionquitgroup& legion) = 0;

    WarRandom m_random;
    int64_t m_id = 0, m_plannedStart = 0, m_fightTime = 0, m_lastId = 10000;
    std::map<int, std::vector<int>> m_roads;

    std::map<int64_t, msg::legiongroup> m_legions;
    std::vector<msg::legionquitgroup> m_quit;
    std::vector<msg::legionrole> m_fallen;  // members of the legions that are out
    std::map<int64_t, WarFighter> m_players;
    std::map<int, City> m_cities;
    std::map<int64_t, Troop> m_troops;
    std::map<int64_t, March> m_marches;

    std::map<int, Battle> m_battles;  // by city
    std::vector<msg::legionbattle> m_reports;
    std::map<int64_t, msg::MSGReport> m_fights;
    int64_t m_nextMove = 0;
    // By legion: the earliest time for the computer's next attack on it, and for the next message that postAsMember()
    // writes in its chat.
    std::map<int64_t, int64_t> m_nextAttack, m_nextTalk;

    std::set<int64_t> m_outdated;  // formations whose heroes may have changed
    std::set<int64_t> m_newTroops, m_newMarches;
    std::set<int> m_newCities;
    std::vector<int64_t> m_goneTroops, m_arrived;

public:
    // Reports aren't saved, so fights from before a restart of the server can't be watched.
    FIELDS(m_id, named("m_run", m_plannedStart), m_fightTime, m_lastId, m_roads, m_legions, m_quit, m_fallen, m_players,
           m_cities, m_troops, m_marches, m_battles, m_nextMove, m_nextAttack, m_random);
};

// Troops are sent before marches, because the client looks up the troop of a march to find out whether the march
// belongs to the player's legion.
template <class Troops, class Marches, class Cities>
void WarMap::sendChangesIn() {
    renewHeroes();
    if (!m_newTroops.empty() || !m_goneTroops.empty()) {
        Troops push;
        for (const int64_t id : std::exchange(m_newTroops, {})) *push.add_update_troop_list() = m_troops.at(id);
        for (const int64_t id : std::exchange(m_goneTroops, {})) push.add_delete_troop_list(id);
        sendToAll(push);
    }
    if (!m_newMarches.empty() || !m_arrived.empty()) {
        Marches push;
        for (const int64_t id : std::exchange(m_newMarches, {})) *push.add_update_march_list() = m_marches.at(id);
        for (const int64_t id : std::exchange(m_arrived, {})) push.add_arrive_march_list(id);
        sendToAll(push);
    }
    if (!m_newCities.empty()) {
        Cities push;
        for (const int id : std::exchange(m_newCities, {})) *push.add_city_list() = m_cities.at(id);
        sendToAll(push);
    }
}

template <class Reply>
void WarMap::addLegions(Reply& out, int64_t legionId) const {
    out.set_can_fight(static_cast<int>(resultFor(legionId)));
    const auto add = [&out](const auto& legion, int64_t rank) {
        auto& entry = *out.add_group_list();
        entry.set_group_id(legion.group_id());
        entry.set_group_name(legion.group_name());
        entry.set_rank(static_cast<int>(rank));
    };
    // The legions that still fight are sorted by their worth, because the client numbers them in this order.
    std::vector<const msg::legiongroup*> fighting;
    for (const auto& [id, legion] : m_legions) fighting.push_back(&legion);
    std::ranges::stable_sort(fighting, std::greater(), [this](const auto* legion) { return worthOf(*legion); });
    for (const msg::legiongroup* legion : fighting) add(*legion, 0);
    for (auto legion = m_quit.rbegin(); legion != m_quit.rend(); ++legion) add(*legion, legion->rank());
}
