#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/Fight.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/war/MarchWay.h"
#include "war/WarRandom.h"
#include "war/WarSides.h"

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

// WarMap is the base of the wars between legions: the legion war (军团战) and the rescue war (勤王战). All players of a
// war meet on its map, and the computer controls the other members of the legions. The derived classes add their own
// rules and messages.
//
// The legions and their members are in WarSides. This class has the cities and the course of the war (WarMap.cpp), the
// troops and their marches (WarMap.Troops.cpp), the sieges (WarMap.Sieges.cpp), and the troops and moves of the
// computer (WarMap.Computer.cpp).
class WarMap : public WarSides {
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
    int64_t plannedStart() const { return m_plannedStart; }  // of the fighting; WarsOfWeek finds the current wars by it
    // Returns when the war needs its next tick, or kNever if it is over. If no player has entered it, four seconds pass
    // between two ticks.
    int64_t next(int64_t after) const;
    // The player enters the war. He may have joined the legion after the war was made.
    WarFighter& admit(int64_t legionId, const WarMember& member);
    // Called when the player's heroes or his name may have changed. Does nothing if he isn't in this war.
    void updatePlayer(const Lord& lord);

    // --- looking things up
    int64_t fightTime() const { return m_fightTime; }
    const std::map<int, City>& cities() const { return m_cities; }
    const City& city(int64_t id) const { return m_cities.at(static_cast<int>(id)); }
    const std::vector<int>& citiesBeside(int64_t id) const { return m_roads.at(static_cast<int>(id)); }
    int64_t ownerOf(int64_t cityId) const;  // id of the legion; 0 for a neutral or unknown city
    bool isOurs(const WarFighter& self, int64_t cityId) const { return ownerOf(cityId) == self.legion(); }
    std::vector<int64_t> guardsOf(const City& city) const;
    virtual const std::string& cityName(int64_t id) const = 0;

    const std::map<int64_t, March>& marches() const { return m_marches; }
    const Troop& troop(int64_t id) const { return m_troops.at(id); }
    const Troop* team(const WarFighter& self, int64_t index) const;  // the troop of a formation; null if it is empty
    static int64_t soldiersOf(const Troop& troop);
    static bool isIn(const Troop& troop, LegionTroopState state) { return troop.state() == static_cast<int>(state); }
    // Returns the length of the way that a march takes, or nothing if there is no way, see findMarchWay().
    std::optional<double> distance(int from, int to, int64_t legion, MarchSteps steps, bool anyRoad = false) const;

    // --- changes. The next sendChanges() sends these records to all players.
    Troop& change(const Troop& troop);
    City& change(const City& city);
    City& changeCity(int64_t id) { return change(city(id)); }
    March& changeMarch(int64_t id);
    // Sends what has changed since the last call. Called for most requests before their reply is sent, and by tick().
    virtual void sendChanges() = 0;
    int64_t nextId() { return ++m_lastId; }
    WarRandom& random() { return m_random; }

    // --- troops
    // Makes a troop with the heroes of armyOf() and all their soldiers. If armyOf() returns nothing, the heroes have
    // standard stars and levels and share `soldiers`.
    int64_t makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers = 0);
    static void setState(Troop& troop, LegionTroopState state) { troop.set_state(static_cast<int>(state)); }
    // Returns the troop with the present values of its heroes. A hero with more soldiers than he can lead now keeps his
    // old values, because he is often weaker only for a moment, for example while the player changes his equipment.
    Troop grown(const Troop& troop);
    void station(const Troop& troop, int64_t cityId);
    void leaveCity(const Troop& troop);
    void disband(const Troop& troop);  // a player's troop goes home without soldiers; others are deleted

    // --- for developers and roads
    void beginFight() { m_fightTime = std::min(m_fightTime, now()); }
    // Stations a formation in a city, with all its soldiers.
    void placeFormation(WarFighter& self, int index, int cityId);
    void giveCity(int cityId, int64_t legionId);
    void attack(const WarFighter& self, int cityId);  // an enemy sends a march to the city
    // Removes a legion from the war. The rules do this, too, for example when it loses its main city. Its cities become
    // neutral unless `keepsLand` is true.
    void eliminate(int64_t legionId, bool keepsLand = false);

protected:
    // --- the course of the war
    void joinLegions(const std::vector<WarLegion>& legions);
    virtual void equip(WarFighter& self) = 0;  // sets what a player has at the beginning
    // False for a saved war that isn't over and has heroes who are no longer in the tables.
    bool hasKnownHeroes() const;
    bool isFighting() const { return now() >= m_fightTime; }
    template <class Troops, class Marches, class Cities>
    void sendChangesIn();
    // Fills in the cities, legions, troops and marches, and the player's own data. Updates his formations before,
    // because not every bonus for his heroes calls updatePlayer().
    void fillMap(msg::legionmap& map, const WarFighter& self);
    void finish();  // ends the war; the weakest legions leave first
    virtual void sendExit(const msg::legionquitgroup& legion) = 0;

    // --- troops
    const msg::biandui& saveTeam(WarFighter& self, int64_t index,
                                 const google::protobuf::RepeatedField<int64_t>& heroes, const std::string& name);
    // Returns the troop with the present values of all heroes, and without soldiers whom they can't lead any more. Such
    // soldiers are lost when the formation sets off or is attacked.
    Troop renewed(const Troop& troop);
    void fill(const Troop& troop);                         // gives the heroes all soldiers whom they can lead
    virtual double getSoldierFactor() const { return 1; }  // soldiers in this war for each soldier in other fights
    virtual int64_t maxSoldiersOfHero() const { return std::numeric_limits<int64_t>::max(); }
    int64_t sendMarch(const Troop& troop, int from, int to, LegionTransType type, int64_t amount, int64_t seconds);
    void tickMarches();
    virtual void arrive(const March& march);
    void announceFall(const Troop& troop, int64_t cityId) {
        announceTeam(troop, "在" + cityName(cityId) + "全军覆没", ChatType::kBroadcast);
    }
    virtual void sendHome(Troop& troop) = 0;  // called by disband() for a player's troop

    // --- sieges
    struct Duel {
        int64_t reportId = 0;
        int64_t lost = 0, killed = 0;  // soldiers that the attacker and the guard have lost
        bool hasWon = false;           // true if the attacker has won
        Troop attacker, guard;         // as they were before the duel
    };
    void tickSieges();
    void duel(Troop& attacker, Troop& guard, const City& city);
    virtual void onSiege(const City&) {}  // called when a siege begins
    virtual void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) = 0;
    // Called after each capture, before the loser of a main city is eliminated.
    virtual void onCapture(City&, int64_t /*loser*/) {}
    virtual double vigourOf(const Troop&) { return 1; }
    virtual ReportType reportType() const = 0;
    const msg::MSGReport& needReport(int64_t id) const;  // refuses an unknown id
    void describeTroop(int64_t id, msg::fight_troop_info& out) const;

    // --- the computer
    // The guards belong to a computer-controlled member. Neutral cities have neutral guards.
    void makeGarrison(int64_t cityId, int64_t soldiers = 0);
    // Returns the army of a computer-controlled lord or of a neutral city, or nothing for standard heroes, see
    // makeTroop().
    virtual std::optional<FightSide> armyOf(const Troop&) const { return {}; }
    void tickComputer();
    // Seconds between two attacks of the computer, for all legions together. The number is a multiple of four, because
    // a war that no player has entered ticks only every four seconds.
    virtual int64_t marchInterval() const = 0;
    // At least this number of seconds passes between two attacks of the computer on a legion with players. On a small
    // map, the attacks must follow quickly, or the player's legion wins too easily.
    virtual int64_t attackInterval() const { return 150; }
    virtual bool mayMarch(const City& from, const City& to) = 0;  // true if the computer may march there now
    // How often the computer attacks this city, compared with other cities.
    virtual size_t appealOf(const City&) const { return 1; }
    // Factor for the time of a computer's march to this city.
    virtual double slownessTo(const City&) const { return 1; }

    WarRandom m_random;
    int64_t m_id = 0, m_plannedStart = 0, m_fightTime = 0, m_lastId = 10000;
    std::map<int, std::vector<int>> m_roads;
    std::map<int, City> m_cities;
    std::map<int64_t, Troop> m_troops;
    std::map<int64_t, March> m_marches;
    std::vector<msg::legionbattle> m_reports;

    std::set<int64_t> m_newTroops, m_newMarches;
    std::set<int> m_newCities;

private:
    WarFighter& join(int64_t legionId, const WarMember& member);

    // --- troops
    void removeTroop(int64_t id);
    int64_t menOf(const FightHero& hero) const {
        return std::llround(static_cast<double>(hero.maxSoldiers()) * getSoldierFactor());
    }
    msg::legioncard cardOf(const WarHero& hero) const;  // without the position and the current number of soldiers
    // Updates the values of the heroes in the formations of m_outdated, see grown(). Formations that march or fight
    // remain in m_outdated until they are idle or defend a city. Those in which a hero keeps his old values remain,
    // too.
    void renewHeroes();

    // --- sieges
    struct Battle {
        int64_t start = 0, next = 0, end = 0;  // `next`: time of the next duel
        int64_t attackers = 0;                 // legion of the first attacker, also when its troops are gone
        msg::legionbattle report = {};
        FIELDS(start, next, end, attackers);
    };
    void besiege(Troop& troop, City& city);
    Troop* nextOf(const std::vector<int64_t>& troops);     // the troop that fights next; null if none has soldiers
    bool fightNextDuel(const City& city, Battle& battle);  // one duel; false if a side has no soldiers
    void decide(City& city);
    void capture(City& city, int64_t legionId);

    // --- the computer
    void marchOfComputer(int from, int to);
    // A member writes in the chat of his legion: `speaker`, or any computer-controlled member. This happens at most
    // once in three minutes for each legion.
    void postAsMember(int64_t legionId, const std::string& occasion, int cityId, int64_t speaker = 0);

    std::map<int, Battle> m_battles;  // by city
    std::map<int64_t, msg::MSGReport> m_fights;
    int64_t m_nextMove = 0;
    // By legion: the earliest time for the computer's next attack on it, and for the next message that postAsMember()
    // writes in its chat.
    std::map<int64_t, int64_t> m_nextAttack, m_nextTalk;
    std::set<int64_t> m_outdated;  // formations whose heroes may have changed
    std::vector<int64_t> m_goneTroops, m_arrived;

public:
    // Reports aren't saved, so fights from before a restart of the server can't be watched.
    MORE_FIELDS(WarSides, m_id, named("m_run", m_plannedStart), m_fightTime, m_lastId, m_roads, m_cities, m_troops,
                m_marches, m_battles, m_nextMove, m_nextAttack, m_random);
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
