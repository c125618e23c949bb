#pragma once

#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "Fight.h"
#include "Items.h"
#include "LegionEntrant/LegionWarData.h"
#include "Map/LegionMapTables.h"
#include "proto/Fight.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"

// A legion war as one player meets it: his legion and three others fight for 153 cities, everybody else is played by
// the computer. The class knows neither sockets nor players' records: it answers requests and is told the time, and all
// that it needs of the game stands in WarOffice.
//
//   War war(office);
//   war.enter(request, reply);   // fills in the reply, or refuses
//   war.tick();                  // every second: marches arrive, refills end, fights are decided
//
// What a request changes is told by tellChanges(), before its reply goes out. A refill answers by itself, as it is told
// after it.

enum class Deed;  // see Missions.h

struct WarMember {
    Lord lord;
    int post = 5;  // 1 leads the legion
};
struct WarLegion {
    int64_t id = 0;
    std::string name;
    std::vector<WarMember> members;
};
struct WarHero {
    msg::legioncard card;  // without soldiers
    FightHero fighter;
    int soldierPrice = 1;  // coins for each
};

class WarOffice {
public:
    virtual ~WarOffice() = default;
    virtual int64_t now() const = 0;        // server seconds
    virtual int64_t fightTime() const = 0;  // when the fighting begins
    virtual void send(const google::protobuf::Message& message) = 0;
    virtual int64_t playerId() const = 0;
    virtual std::vector<WarLegion> legions() const = 0;  // the player's first
    virtual std::optional<WarHero> hero(int64_t uid) const = 0;
    virtual int pay(int itemId, int64_t count) = 0;  // 0, or the code of what is lacking
    virtual void give(const ItemCounts& items) = 0;
    virtual void count(Deed deed, int64_t key, int64_t amount) = 0;  // for the player's missions
    virtual msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, int cityId) = 0;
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
    kNoRoom = 13092,
    kNoFood = 11102,
    kNoCoins = 11103
};

class War {
public:
    explicit War(WarOffice& office);
    int64_t fightTime() const { return m_fightTime; }
    // Who has come how far, for the wars' hub. Legions' servers and the player's level are left out.
    void addStandings(msg::msgs13519& out) const;

    // --- the map and its troops (War.Troops.cpp)
    void enter(const msg::msgc13000&, msg::msgs13000& reply);
    void form(const msg::msgc13004& request, msg::msgs13004& reply);
    void refill(const msg::msgc13005& request);
    void cancelRefill(const msg::msgc13006& request, msg::msgs13006& reply);
    void speedUpRefill(const msg::msgc13007& request, msg::msgs13007& reply);
    void dismiss(const msg::msgc13012& request, msg::msgs13012& reply);
    void march(const msg::msgc13009& request, msg::msgs13009& reply);
    void speedUpMarch(const msg::msgc13016& request, msg::msgs13016& reply);
    // --- cities (War.Cities.cpp)
    void trainGuard(const msg::msgc13013& request, msg::msgs13013& reply);
    void hireGuard(const msg::msgc13014& request, msg::msgs13014& reply);
    void trainGuards(const msg::msgc13015& request, msg::msgs13015& reply);
    void convertCity(const msg::msgc13017& request, msg::msgs13017& reply);
    void clearCity(const msg::msgc13018& request, msg::msgs13018& reply);
    void helpUpgrade(const msg::msgc13019& request, msg::msgs13019& reply);
    void upgradeCity(const msg::msgc13020& request, msg::msgs13020& reply);
    // --- fights (War.Battles.cpp)
    void watchSiege(const msg::msgc13022& request, msg::msgs13022& reply);
    void listBattles(const msg::msgc13026&, msg::msgs13026& reply);
    void watchFight(const msg::msgc10305& request, msg::msgs10305& reply);
    // --- stratagems, shop, boxes (War.Extras.cpp)
    void usePlan(const msg::msgc13028& request, msg::msgs13028& reply);
    void endPlanPause(const msg::msgc13029& request, msg::msgs13029& reply);
    void showShop(const msg::msgc13060&, msg::msgs13060& reply);
    void buyForSelf(const msg::msgc13061& request, msg::msgs13061& reply);
    void buyForAll(const msg::msgc13062& request, msg::msgs13062& reply);
    void takeShopReward(const msg::msgc13063& request, msg::msgs13063& reply);
    void showBox(const msg::msgc13064&, msg::msgs13064& reply);
    void takePointsReward(const msg::msgc13065& request, msg::msgs13065& reply);
    void takeLegionReward(const msg::msgc13066&, msg::msgs13066& reply);

    void tellChanges();
    void tick();

    // --- for developers and roads
    void beginFight();
    void muster(int cityId);  // the first formation stands there with all its soldiers
    void giveCity(int cityId, int64_t legionId);
    void attack(int cityId);  // an enemy is half a minute away
    void addPoints(int64_t points);
    void putOut(int64_t legionId);
    int64_t playersLegion() const { return m_own.group_id(); }

private:
    using Troop = msg::legiontroop;
    using City = msg::legioncity;
    using March = msg::legionmarch;

    // --- what is told. Whoever changes a record takes it from here.
    Troop& change(Troop& troop);
    City& change(City& city);
    City& city(int64_t id) { return change(m_cities.at(static_cast<int>(id))); }
    void removeTroop(int64_t id);
    void tellOwn();  // the player's formations, stores, points
    void tellPoints();

    // --- the beginning
    void makeLegions();
    void makeCity(const LegionCityConfig& row);
    void setBuilding(City& city, int type, int level);
    int64_t makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers);
    int64_t nextId() { return ++m_lastId; }

    // --- looking things up
    int64_t now() const { return m_office.now(); }
    int64_t startTime() const;
    bool isFighting() const { return now() >= m_fightTime; }
    bool isDecisive() const;
    bool isOurs(int64_t cityId) const;
    Troop* team(int64_t index);                       // of a formation, null for an empty one
    const msg::legionrole* roleOf(int64_t id) const;  // null for who is in none of the legions
    int64_t legionOf(const Troop& troop) const;
    static int64_t soldiersOf(const Troop& troop);
    double techOf(const City& city, LegionTechType tech, LegionTechAttrType attr) const;
    bool holds(LegionStrategyType type, int64_t cityId) const;
    bool holdsFor(LegionStrategyType type, int64_t legionId) const;
    int checkPost(const std::vector<int>& allowed) const;
    static double planArg(LegionStrategyType type, size_t index = 0);

    // --- marches
    std::optional<double> distance(int from, int to, int64_t legion, bool anyRoad) const;
    int checkMarch(const msg::msgc13009& request, const Troop& troop);
    int64_t sendMarch(Troop& troop, int from, int to, LegionTransType type, int64_t amount, int64_t seconds);
    void arrive(const March& march);
    void station(Troop& troop, int64_t cityId);
    void leaveCity(Troop& troop);
    void disband(Troop& troop);  // it goes home without soldiers; the computer's is gone
    void endRefill(Troop& troop, bool isDone);
    void tickTroops();

    // --- battles
    void besiege(Troop& troop, City& city);
    struct Battle {
        int64_t start = 0, next = 0, end = 0;  // `next`: of its duels
        msg::legionbattle report;
    };
    bool fightOn(const City& city, Battle& battle);  // false: a side has nobody left
    void decide(City& city);
    void duel(Troop& attacker, Troop& guard, const City& city);
    void capture(City& city, int64_t legionId);
    std::vector<int64_t> guardsOf(const City& city) const;
    void tickComputer();
    void marchOfComputer(int from, int to);

    // --- cities and extras
    void addGarrison(City& city);
    msg::chengfang* garrison(City& city, int64_t pos);
    void trainTo(msg::chengfang& unit, int quality);
    void raiseCity(City& city);
    void tickCities();
    void tickExtras();
    void tickBox();
    void tickPlans();
    void tickStores();
    void tickRanking();
    void tire(const Troop& troop, int stacks);  // the player's heroes; below 0 they rest
    double vigourOf(const Troop& troop) const;
    void credit(LegionIntegralType source, int64_t amount);
    void addStore(LegionMapResType type, int64_t amount);
    int64_t storeOf(LegionMapResType type) const;
    int64_t mostOf(LegionMapResType type) const;
    int takeStore(LegionMapResType type, int64_t amount);
    const LegionWarShopTypeConfig* shopPeriod() const;
    int64_t shopOverTime() const;
    template <class Goods>
    void buy(const auto& request, auto& reply, std::map<int, int>& bought);
    void addSlots(google::protobuf::RepeatedPtrField<msg::msgkingwarshopsoltinfo>& list,
                  const std::map<int, int>& bought) const;
    void addScoreRewards(google::protobuf::RepeatedPtrField<msg::msgkingwarshopjifenrewardinfo>& list) const;
    ItemCounts giveGoods(const ItemCounts& items);
    void finish();

    WarOffice& m_office;
    std::minstd_rand m_random{7};
    int64_t m_id = 0, m_fightTime = 0, m_lastId = 10000, m_overTime = 0;
    const LegionMapRoomConfig& m_room;
    std::map<int, std::vector<int>> m_roads;

    std::map<int64_t, msg::legiongroup> m_legions;
    std::vector<msg::legionquitgroup> m_quit;
    std::vector<msg::legionrole> m_fallen;  // who was in the legions that have quit
    std::map<int, City> m_cities;
    std::map<int64_t, Troop> m_troops;
    std::map<int64_t, March> m_marches;
    std::vector<msg::legionjunce> m_effects;
    msg::legiongeren m_own;
    int64_t m_capitalOwner = 0;

    struct Refill {
        int64_t coins = 0, soldiers = 0;
        int cityId = 0;
    };
    std::map<int64_t, Refill> m_refills;  // by troop
    std::map<int, Battle> m_battles;      // by city
    std::vector<msg::legionbattle> m_reports;
    std::map<int64_t, msg::MSGReport> m_fights;

    std::map<int, int> m_personalBought, m_shareBought;  // by slot
    int m_shopPeriod = 0;                                // whose purchases these are
    int64_t m_shopPoints = 0;
    std::set<int> m_scoreRewards;  // claimed ones
    std::vector<int64_t> m_boxCities;
    int m_box = 0;
    int64_t m_nextMove = 0, m_nextRanking = 0, m_nextBags = 0, m_nextYield = 0, m_nextAttack = 0, m_nextHunger = 0;

    std::set<int64_t> m_newTroops, m_newMarches;
    std::set<int> m_newCities;
    std::vector<int64_t> m_goneTroops, m_arrived;
};
