#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Match/MatchRoom.h"
#include "People.h"
#include "Player/PlayerAttr.h"
#include "World/WorldCity.h"
#include "proto/Fight.pb.h"
#include "proto/Map.pb.h"
#include "proto/Map1.pb.h"
#include "war/WarField.h"

// The open world as one player meets it: his match against other lords, or the war for the throne. Everybody but him is
// played by the computer. The class knows neither sockets nor players' records: it answers requests and is told the
// time, and all that it needs of the game stands in WarOffice.
//
//   Realm realm(office, {.id = 7, .lords = {own, others...}});
//   realm.march(request, reply);   // fills in the reply, or refuses
//   realm.tick();                  // every second: marches arrive, buildings rise, fights are decided
//   if (realm.end()) ...           // it is over
//
// What a request changes is told by tellChanges(), before its reply goes out.

// Codes of what is refused; the client has a text for each.
enum RealmError {
    kNotOwnTown = 11151,
    kTownFights = 11152,
    kPlotTaken = 11153,
    kTopLevel = 11154,
    kTownBuilds = 11155,
    kNoMen = 11156,
    kHeroBusy = 11157,
    kTownFull = 11158,
    kNotBeside = 11159,
    kPeace = 11160,
    kShielded = 11161,
    kScoutRests = 11162,
    kPlanRests = 11163,
    kPlanMisses = 11164,
    kNoTie = 11165,
    kNoRealm = 11166,
    kNoBoxes = 11167,
    kTroopsChanged = 11168,
};

class Realm {
public:
    struct Setup {
        int64_t id = 0;
        int mapType = 0;          // a match's, or that of the war for the throne
        std::vector<Lord> lords;  // the player first
        std::vector<int> towns;   // where they begin, in this order; further ones begin anywhere
        std::vector<std::pair<int64_t, MatchRelationType>> ties = {};  // what others are to the player from the start
        std::vector<std::pair<int64_t, int64_t>> vassals = {};         // who serves which other lord from the start
        int64_t startTime = 0, endTime = 0;  // of the war for the throne; a match begins now and lasts as long as any
        std::vector<int64_t> heroes = {};    // the player's, the best first
        double yield = 1;                    // of his buildings, by his tier
        int citySkin = 1, marchSkin = 1;     // how his towns and marches look
        int64_t food = 0, copper = 0;        // that he brings
        int64_t peace = 0;                   // seconds of the fighting in which nobody comes for the player
        uint32_t seed = 7;                   // of all that happens by chance
        FIELDS(id, mapType, lords, towns, ties, vassals, startTime, endTime, heroes, yield, citySkin, marchSkin, food,
               copper, peace);
    };
    Realm(WarOffice& office, Setup setup);
    Realm(WarOffice& office, WarField::Saved) : m_office(office) {}
    bool isOnTodaysMap() const;  // tables may have changed since it was saved

    void enter(const msg::msgc11100&, msg::msgs11100& reply);
    // Of the player's heroes, all those who are out.
    void heroStates(msg::msgs11116& out) const;
    // Who is out can't lead others, and each hero leads another type only once a match. Refuses.
    void changeTroops(int64_t hero, bool isOtherType);
    // --- towns (Realm.Towns.cpp)
    void scout(const msg::msgc11101& request, msg::msgs11101& reply);
    void raise(const msg::msgc11102& request, msg::msgs11102& reply);
    void build(const msg::msgc11103& request, msg::msgs11103& reply);
    void raiseTown(const msg::msgc11104& request, msg::msgs11104& reply);
    void raiseBySelf(const msg::msgc11111& request, msg::msgs11111& reply);
    void fillBySelf(const msg::msgc11120& request, msg::msgs11120& reply);
    void setSoldiers(const msg::msgc11106& request, msg::msgs11106& reply);
    void station(const msg::msgc11108& request, msg::msgs11108& reply);
    void dismiss(const msg::msgc11109& request, msg::msgs11109& reply);
    void openBoxes(const msg::msgc11126&, msg::msgs11126& reply);
    // --- marches (Realm.Marches.cpp)
    void march(const msg::msgc11107& request, msg::msgs11107& reply);
    // --- lords (Realm.Lords.cpp)
    void apply(const msg::msgc11112& request, msg::msgs11112&);
    void answer(const msg::msgc11113& request, msg::msgs11113&);
    void surrender(const msg::msgc11119&, msg::msgs11119&);
    // --- stratagems (Realm.Plans.cpp). It can't be used there now: refused, before anybody pays.
    void checkPlan(JiCeType plan, int64_t target) const;
    void usePlan(JiCeType plan, int count, int64_t target);
    int64_t planPause(JiCeType plan) const;  // seconds until its next use
    void endPlanPause(JiCeType plan);

    void tellChanges();
    void tick();

    // How it went for the player; nothing while it goes on.
    struct End {
        bool isWon = false, isLost = false;
    };
    std::optional<End> end() const;
    bool isOver() const { return end().has_value(); }
    bool isForThrone() const { return m_setup.mapType == static_cast<int>(PlayerMapType::kKing); }
    int towns() const;  // that he holds
    int place() const;  // by them, among those who aren't bound to him
    void announcePlace() const { m_office.announce("争霸赛结束，城池第" + std::to_string(place()) + "名"); }
    void announceVictory() const { m_office.announce("天下诸侯皆已败退，请静候战事结束"); }
    int64_t startTime() const { return m_startTime; }
    // How it went for each lord, the player first.
    struct Deeds {
        msg::msgmaprole lord;
        int kills = 0, assists = 0, mostTowns = 0;  // whom he has beaten, and whom those did who are bound to him
        int64_t fallen = 0;                         // when he was beaten himself
    };
    std::vector<Deeds> deeds() const;
    bool hasMarched() const { return m_hasMarched; }
    bool hasComrades() const;  // of his legion, who came with him
    int64_t foodLeft() const { return std::min(m_setup.food, static_cast<int64_t>(m_food)); }  // of what he has brought
    int64_t copperLeft() const { return std::min(m_setup.copper, static_cast<int64_t>(m_copper)); }

    // --- for developers and roads
    void beginFight();
    void giveTown(int town, int64_t owner);  // 0: to the player
    void letFall(int64_t loser, int64_t victor);
    void attack(int town);                      // somebody marches on it, the player's main town if 0
    void approach(MatchRelationType relation);  // a lord wants to be that to the player

private:
    using Town = msg::msgcity;
    using Army = msg::msgarmy;
    using Armies = google::protobuf::RepeatedPtrField<msg::msgarmy>;
    using March = msg::msgmapobject;
    using LordOnMap = msg::msgmaprole;

    // --- the beginning
    void makeTown(int id, int level);
    void settle(const Lord& lord, int town);
    void garrison(Town& town, int64_t owner, const std::vector<int>& heroes, int level, double share);
    void garrisonPlayer(Town& town);
    void addHero(Town& town, int pos, int64_t uid, const WarHero& hero, int men);  // of the player's

    // --- looking things up
    int64_t now() const { return m_office.now(); }
    int64_t player() const { return m_office.playerId(); }
    Town& town(int64_t id);  // to change it: clients are told of it then. Refuses one that there isn't
    Town& ownTown(int64_t id);
    LordOnMap* lord(int64_t id);
    const LordOnMap* lord(int64_t id) const { return const_cast<Realm*>(this)->lord(id); }
    bool areBound(int64_t a, int64_t b) const;
    bool isFighting() const { return now() >= m_fightTime; }
    bool holds(const Town& town, JiCeState state) const;
    Town seen(const Town& town) const;  // what the player knows of it
    LordOnMap seen(const LordOnMap& role) const;
    bool isBusy(int64_t hero) const;
    static int64_t menIn(const Armies& armies);

    // --- towns
    static msg::msgbuilding* buildingAt(Town& town, int pos);
    static bool isWorkedOn(const msg::msgbuilding& building) { return building.level_up_state() > 0; }
    static const MapBuildingConfig* nextOf(const msg::msgbuilding& building) {  // null above the highest level
        return MapBuildingConfig::of(static_cast<BuildType>(building.building_type()), building.level() + 1);
    }
    void beginWork(Town& town, msg::msgbuilding& building);
    void endWorks(Town& town);
    void goOnBuilding(Town& town);
    void fill(Town& town);
    void tickIncome();
    void payCopper(int64_t amount);
    void countBuilding(const msg::msgbuilding& building, int townLevel);

    // --- marches and fights
    const March& sendMarch(int64_t owner, Armies armies, int from, int to, int64_t reserve, int64_t seconds);
    void tickMarches();
    void arrive(March march);
    void sendHome(int64_t owner, int64_t men);  // the player's, into his main town's reserve
    FightSide sideOf(int64_t owner, const Armies& armies) const;
    // What becomes of his main town the player reads wherever he is: the lord's name, and what he does to it.
    void announceHome(const Town& town, int64_t by, const std::string& deed);
    void beginFight(Town& town);
    void decide(Town& town);
    void capture(Town& town, March march);
    void meetEmperor(LordOnMap& lord);
    void tickComputer();
    void marchOfComputer(int from, int to);

    // --- lords
    void bind(int64_t other, MatchRelationType relation);  // what he is to the player from now on
    static void bind(LordOnMap& master, LordOnMap& vassal);
    void untie(LordOnMap& loser);
    void beat(LordOnMap& loser, int64_t by, const Town& last);
    void changeOwner(Town& town, int64_t owner);
    void leave(Town& town, int64_t owner);  // all who are there go home
    void endLetters(int64_t other);
    void tellRequests(const msg::msgs11114& push) { m_office.send(push); }
    void tellPlanUse(JiCeType plan, int count = 0);  // and when it was last used
    void tickAnswers();
    void tickApproaches();
    void withdrawOffers();

    WarOffice& m_office;
    Setup m_setup;
    WarLuck m_random{m_setup.seed};
    int64_t m_startTime = 0, m_fightTime = 0, m_lastId = 0, m_lastIncome = 0, m_nextMove = 0, m_searchTime = 0,
            m_nextApproach = 0;
    double m_food = 0, m_copper = 0;
    std::map<int64_t, int> m_kills, m_mostTowns;  // by lord
    std::map<int64_t, int64_t> m_fallen;          // when, by lord
    std::set<int64_t> m_changed;                  // heroes who lead other troops since it began
    size_t m_boxesGot = 0, m_boxesOpened = 0;
    bool m_isLost = false, m_hasMetEmperor = false, m_hasMarched = false;

    std::map<int, Town> m_towns;
    std::map<int, double> m_reserves;  // of the player's towns, with what is still to become a soldier
    std::vector<LordOnMap> m_lords;
    std::map<int64_t, March> m_marches;
    std::set<int> m_searched;
    std::map<JiCeType, int64_t> m_planUses;

    struct Siege {
        int64_t end = 0;
        bool isWon = false;              // by who attacks
        std::map<int64_t, double> left;  // of each army's men
        FIELDS(end, isWon, left);
    };
    std::map<int, Siege> m_sieges;
    struct Answer {
        int64_t time = 0, lord = 0;
        MatchRelationType relation{};
        FIELDS(time, lord, relation);
    };
    std::vector<Answer> m_answers;  // that lords still think about

    std::set<int> m_newTowns;
    std::set<int64_t> m_newLords, m_newMarches, m_goneMarches;
    bool m_isStoreNew = false;

public:
    FIELDS(m_setup, m_startTime, m_fightTime, m_lastId, m_lastIncome, m_nextMove, m_searchTime, m_nextApproach, m_food,
           m_copper, m_kills, m_mostTowns, m_fallen, m_changed, m_boxesGot, m_boxesOpened, m_isLost, m_hasMetEmperor,
           m_hasMarched, m_towns, m_reserves, m_lords, m_marches, m_searched, m_planUses, m_sieges, m_answers,
           m_random);
};
