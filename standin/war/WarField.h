#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "LegionWar/LegionWarData.h"
#include "Report/Report.h"
#include "WarMap/LegionMapUtil.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/Fight.pb.h"
#include "proto/legiontype.pb.h"
#include "war/WarPlayer.h"

// What the wars on a map have in common: legions, their cities and squads, marches, and sieges in which one squad after
// the other fights. All who fight for one of the legions meet there; whom no player has, the computer plays. A war adds
// its own rules, and tells of it in its own messages.

struct WarMember {
    Lord lord;
    int post = 5;  // 1 leads the legion
};
struct WarLegion {
    int64_t id = 0;
    std::string name;
    std::vector<WarMember> members;
};

// A player in such a war. Whoever is on a legion's list has a record; he is told of the war once he has entered it.
struct WarFighter : WarPlayer {
    bool hasEntered = false;
    int64_t lastSeen = 0;  // when he last asked or ordered something; not kept
    msg::legiongeren own;  // his formations, and what he has in this war
    int64_t legion() const { return own.group_id(); }
    MORE_FIELDS(WarPlayer, hasEntered, own);
};

// Codes of what is refused; the client has a text for each.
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
    kNoFood = 11102,
    kNoCoins = 11103
};

// Lists of messages, which std::erase_if doesn't take.
template <class List, class Test>
void eraseIf(List& list, Test test) {
    list.erase(std::remove_if(list.begin(), list.end(), test), list.end());
}
template <class List>
void eraseFrom(List& list, int64_t id) {
    eraseIf(list, [id](int64_t entry) { return entry == id; });
}

// Chance that goes on where it stood when the server has been started anew.
struct WarRandom {
    using result_type = std::minstd_rand::result_type;
    result_type last = 7;
    static constexpr result_type min() { return std::minstd_rand::min(); }
    static constexpr result_type max() { return std::minstd_rand::max(); }
    result_type operator()() { return last = std::minstd_rand(last)(); }
    FIELDS(last);
};

class WarField {
public:
    WarField() = default;  // its FIELDS are read then
    // It begins so many seconds before the fighting.
    WarField(int64_t fightTime, int64_t peace) : m_id(fightTime - peace), m_run(fightTime), m_fightTime(fightTime) {
        m_random.last += static_cast<WarRandom::result_type>(fightTime);  // no war goes like the one before
        m_random();
    }
    virtual ~WarField() = default;
    int64_t run() const { return m_run; }  // when its fighting was to begin
    int64_t fightTime() const { return m_fightTime; }
    bool isOver() const { return m_legions.empty(); }
    bool has(int64_t role) const { return m_players.contains(role); }
    bool hasLegion(int64_t id) const { return !legionName(id).empty(); }
    bool hasEntered(int64_t role) const { return has(role) && m_players.at(role).hasEntered; }
    WarFighter& player(int64_t role) { return m_players.at(role); }
    const WarFighter& player(int64_t role) const { return m_players.at(role); }
    // Also who has joined the legion since the war was made.
    WarFighter& admit(int64_t legionId, const WarMember& member);
    bool isOut(const WarFighter& self) const { return !m_legions.contains(self.legion()); }  // or the war is over
    // How it stands for one of them, and how many are out already.
    WarResultFlag resultFor(int64_t legionId) const;
    int exits() const { return static_cast<int>(m_quit.size()); }
    // When it lives on. Where no player is, nobody sees that it takes larger steps.
    int64_t next(int64_t after) const;
    // What a request has changed, told before its reply goes out.
    virtual void sendChanges() = 0;

    // --- for developers and roads
    virtual void beginFight() { m_fightTime = std::min(m_fightTime, now()); }
    void placeFormation(WarFighter& self, int index, int cityId);  // the formation stands there with all its soldiers
    void giveCity(int cityId, int64_t legionId);
    void attack(const WarFighter& self, int cityId);  // an enemy is a minute away
    void eliminate(int64_t legionId, bool keepsLand = false);

protected:
    using Troop = msg::legiontroop;
    using City = msg::legioncity;
    using March = msg::legionmarch;

    // --- what is told. Whoever changes a record takes it from here.
    Troop& change(Troop& troop);
    City& change(City& city);
    City& changeCity(int64_t id) { return change(m_cities.at(static_cast<int>(id))); }
    void removeTroop(int64_t id);
    // Who has entered; unless he is out, or hears that, too.
    void sendToAll(const google::protobuf::Message& message, bool alsoWhoIsOut = false) const;
    void tell(int64_t legionId, const google::protobuf::Message& message) const;
    void announce(int64_t legionId, const std::string& news) const;
    template <class Troops, class Marches, class Cities>
    void sendChangesIn();
    template <class Reply>
    void addLegions(Reply& out, int64_t legionId) const;  // how the war stands for one of them, for the wars' hub
    void fillMap(msg::legionmap& map, const WarFighter& self) const;  // cities, legions, troops and marches

    // --- the beginning
    void joinLegions(const std::vector<WarLegion>& legions);
    WarFighter& join(int64_t legionId, const WarMember& member);
    virtual void equip(WarFighter& self) = 0;                // what each begins with
    virtual void sendRole(const msg::legionrole& role) = 0;  // who is new, or has changed
    int64_t makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers = 0);
    void makeGarrison(int64_t cityId, int64_t soldiers = 0);  // of a comrade; of nobody in nobody's city
    int64_t nextId() { return ++m_lastId; }
    int64_t menOf(const FightHero& hero) const {
        return std::llround(static_cast<double>(hero.maxSoldiers()) * getSoldierFactor());
    }

    // --- looking things up
    static int64_t now() { return ::now(); }
    bool isFighting() const { return now() >= m_fightTime; }
    int64_t legionsPoints(int64_t legionId) const;  // also once it is out
    int64_t ownerOf(int64_t cityId) const;          // 0 for nobody
    bool isOurs(const WarFighter& self, int64_t cityId) const { return ownerOf(cityId) == self.legion(); }
    bool isMainCity(int64_t cityId) const;  // of a legion that still fights
    // A player's legion is spared at first, and decides for itself.
    bool hasPlayer(int64_t legionId) const;
    std::vector<WarFighter*> playersOf(int64_t legionId);            // who have entered
    std::vector<WarFighter*> membersOf(int64_t legionId);            // also who hasn't, or not yet
    WarFighter* playerOf(const Troop& troop);                        // null for one of the computer's
    std::vector<int64_t> computerMembersOf(int64_t legionId) const;  // whom the computer plays
    Troop* team(const WarFighter& self, int64_t index);              // of a formation, null for an empty one
    const msg::legionrole* roleOf(int64_t id) const;                 // null for who is in none of the legions
    std::vector<msg::legionrole> allRoles() const;                   // also of legions that are out
    int64_t legionOf(const Troop& troop) const;
    std::string legionName(int64_t id) const;  // also of one that is out; empty for none
    std::string armyName(int64_t legion) const;
    virtual const std::string& cityName(int64_t id) const = 0;
    static int64_t soldiersOf(const Troop& troop);
    static bool isIn(const Troop& troop, LegionTroopState state) { return troop.state() == static_cast<int>(state); }
    static void setState(Troop& troop, LegionTroopState state) { troop.set_state(static_cast<int>(state)); }
    void describeTroop(int64_t id, msg::fight_troop_info& out) const;
    const msg::MSGReport& needReport(int64_t id) const;  // refuses one that there isn't

    // --- formations and marches
    const msg::biandui& saveTeam(WarFighter& self, int64_t index,
                                 const google::protobuf::RepeatedField<int64_t>& heroes, const std::string& name);
    struct Steps {
        double own = 1, other = 1;  // lengths
    };
    // The length of the shortest way. Through own cities only, unless any road will do.
    std::optional<double> distance(int from, int to, int64_t legion, Steps steps, bool anyRoad = false) const;
    int64_t sendMarch(Troop& troop, int from, int to, LegionTransType type, int64_t amount, int64_t seconds);
    virtual void arrive(const March& march);
    void tickMarches();
    void station(Troop& troop, int64_t cityId);
    void leaveCity(Troop& troop);
    // To its player.
    void announceTeam(const Troop& troop, const std::string& action, ChatType type = ChatType::kText);
    void announceFall(const Troop& troop, int64_t cityId) {
        announceTeam(troop, "在" + cityName(cityId) + "全军覆没", ChatType::kBroadcast);
    }
    // The one who does it, or any. Not too often: a war has many marches.
    void postAsMember(int64_t legionId, const std::string& occasion, int cityId, int64_t speaker = 0);
    void disband(Troop& troop);               // a player's goes home, the computer's is gone
    virtual void sendHome(Troop& troop) = 0;  // a player's, which has left its city

    // --- sieges
    struct Battle {
        int64_t start = 0, next = 0, end = 0;  // `next`: of its duels
        int64_t attackers = 0;                 // their legion, also when they have burnt or left
        msg::legionbattle report = {};
        FIELDS(start, next, end, attackers);
    };
    struct Duel {
        int64_t reportId = 0;
        int64_t lost = 0, killed = 0;  // soldiers of the attacker, and of the guard
        bool hasWon = false;           // the attacker
        Troop attacker, guard;         // as they came
    };
    void besiege(Troop& troop, City& city);
    virtual void onSiege(const City&) {}                // a new one begins
    Troop* nextOf(const std::vector<int64_t>& troops);  // null: none stands any more
    bool fightOn(const City& city, Battle& battle);     // false: a side has nobody left
    void decide(City& city);
    void duel(Troop& attacker, Troop& guard, const City& city);
    virtual ReportType reportType() const = 0;
    virtual double vigourOf(const Troop&) { return 1; }
    virtual double getSoldierFactor() const { return 1; }  // soldiers, for one whom a hero leads elsewhere
    // The army whose heroes the computer's troop has; nothing where all troops are alike.
    virtual std::optional<FightSide> armyOf(const Troop&) const { return {}; }
    virtual int64_t maxSoldiersOfHero() const { return std::numeric_limits<int64_t>::max(); }
    virtual void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) = 0;
    void capture(City& city, int64_t legionId);
    virtual void onCapture(City&, int64_t /*loser*/) {}  // before a legion leaves that has lost its main city
    std::vector<int64_t> guardsOf(const City& city) const;

    // --- the computer
    void tickComputer();
    // Seconds between two marches: a multiple of four, since a war that nobody watches lives in such steps.
    virtual int64_t marchInterval() const = 0;
    virtual size_t appealOf(const City&) const { return 1; }    // as a goal, beside others
    virtual double slownessTo(const City&) const { return 1; }  // of such a march
    // Seconds between the computer's attacks on a player's legion. On a small map a long peace wins it the war.
    virtual int64_t attackInterval() const { return 150; }
    virtual bool mayMarch(const City& from, const City& to) = 0;  // a legion's comrades, now
    void marchOfComputer(int from, int to);

    // --- the end
    void finish();  // all leave, who is worth the least first
    virtual int64_t worthOf(const msg::legiongroup& legion) const { return legion.group_jifen(); }
    virtual void sendExit(const msg::legionquitgroup& legion) = 0;

    WarRandom m_random;
    int64_t m_id = 0, m_run = 0, m_fightTime = 0, m_lastId = 10000;
    std::map<int, std::vector<int>> m_roads;

    std::map<int64_t, msg::legiongroup> m_legions;
    std::vector<msg::legionquitgroup> m_quit;
    std::vector<msg::legionrole> m_fallen;  // who was in the legions that have quit
    std::map<int64_t, WarFighter> m_players;
    std::map<int, City> m_cities;
    std::map<int64_t, Troop> m_troops;
    std::map<int64_t, March> m_marches;

    std::map<int, Battle> m_battles;  // by city
    std::vector<msg::legionbattle> m_reports;
    std::map<int64_t, msg::MSGReport> m_fights;
    int64_t m_nextMove = 0;
    std::map<int64_t, int64_t> m_nextAttack, m_nextTalk;  // by legion: on it, and in it

    std::set<int64_t> m_newTroops, m_newMarches;
    std::set<int> m_newCities;
    std::vector<int64_t> m_goneTroops, m_arrived;

public:
    // But for the fights: reports don't outlast the server.
    FIELDS(m_id, m_run, m_fightTime, m_lastId, m_roads, m_legions, m_quit, m_fallen, m_players, m_cities, m_troops,
           m_marches, m_battles, m_nextMove, m_nextAttack, m_random);
};

// Troops first: a march whose troop isn't known looks like an enemy's.
template <class Troops, class Marches, class Cities>
void WarField::sendChangesIn() {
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
void WarField::addLegions(Reply& out, int64_t legionId) const {
    out.set_can_fight(static_cast<int>(resultFor(legionId)));
    const auto add = [&out](const auto& legion, int64_t rank) {
        auto& entry = *out.add_group_list();
        entry.set_group_id(legion.group_id());
        entry.set_group_name(legion.group_name());
        entry.set_rank(static_cast<int>(rank));
    };
    // As they stand: the client numbers those that still fight by their order.
    std::vector<const msg::legiongroup*> fighting;
    for (const auto& [id, legion] : m_legions) fighting.push_back(&legion);
    std::ranges::stable_sort(fighting, std::greater(), [this](const auto* legion) { return worthOf(*legion); });
    for (const msg::legiongroup* legion : fighting) add(*legion, 0);
    for (auto legion = m_quit.rbegin(); legion != m_quit.rend(); ++legion) add(*legion, legion->rank());
}
