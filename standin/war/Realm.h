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
#include "war/WarPlayer.h"

// The open world: a match against other lords, or the war for the throne. All players who fight in it meet there, and
// the computer leads everybody else. The class knows neither sockets nor players' records: it answers requests and is
// told the time, and what it needs of a player gives RealmPlayer.
//
//   Realm realm({.lords = {own, friend, others...}, .players = {{{own.id}}, {{friend.id}}}});
//   RealmPlayer& self = *realm.player(own.id);
//   realm.come(self);                    // until then nobody of the computer's comes for him
//   realm.march(self, request, reply);   // fills in the reply, or refuses
//   realm.tick();                        // every second: marches arrive, buildings rise, fights are decided
//   if (realm.end(self)) ...             // it is over for him
//
// What a request changes is told by sendChanges(), before its reply goes out.

// Codes of what is refused; the client has a text for each.
enum RealmError {
    kNotOwnTown = 11151,
    kTownFights = 11152,
    kPlotTaken = 11153,
    kTopLevel = 11154,
    kTownBuilds = 11155,
    kSoldiersMissing = 11156,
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

struct RealmPlayer : WarPlayer {
    std::vector<int64_t> heroes = {};  // his, the best first
    double yield = 1;                  // of his buildings, by his tier
    int citySkin = 1, marchSkin = 1;   // how his towns and marches look
    int64_t peace = 0;                 // seconds of the fighting in which the computer doesn't come for him
    bool hasComrades = false;          // of his legion, who came with him

    bool isHere = false;  // he has come, and it isn't over for him
    double food = 20000, copper = 12000;
    int64_t searchTime = 0, nextApproach = 0;
    std::set<int> searched = {};
    std::map<JiCeType, int64_t> planUses = {};
    std::set<int64_t> changed = {};  // heroes who lead other troops since it began
    size_t boxesGot = 0, boxesOpened = 0;
    bool hasMarched = false, hasWon = false;
    bool isStoreNew = false;
    MORE_FIELDS(WarPlayer, heroes, yield, citySkin, marchSkin, peace, hasComrades, isHere, food, copper, searchTime,
                nextApproach, searched, planUses, changed, boxesGot, boxesOpened, hasMarched, hasWon);
};

class Realm {
public:
    using Ties = std::vector<std::pair<int64_t, int64_t>>;
    struct Setup {
        int64_t id = World::instance().now();  // that clients know
        int mapType = 0;                       // a match's, or that of the war for the throne
        std::vector<Lord> lords = {};
        std::vector<int> towns = {};            // where they begin, in this order; further ones begin anywhere
        std::vector<RealmPlayer> players = {};  // who leads some of them; the computer leads the others
        Ties vassals = {}, allies = {};         // who serves whom from the start, and who stands together
        int64_t startTime = 0;                  // of the war for the throne; a match begins now
        uint32_t seed = 7;                      // of all that happens by chance
        FIELDS(id, mapType, lords);
    };
    explicit Realm(Setup setup);
    // As one of the world's (Wars.h)
    static std::string savedName() { return "Realms"; }
    Realm() = default;
    bool isValid() const;
    bool has(int64_t role) const { return player(role) && player(role)->isHere; }
    bool isFoughtBy(int64_t role) const;  // also by a lord of the computer's
    bool isOver() const;                  // nobody is there any more
    int64_t next(int64_t after) const { return isOver() ? kNever : after + 1; }
    void tick();

    RealmPlayer* player(int64_t id);  // null for who plays elsewhere, and for the computer's lords
    const RealmPlayer* player(int64_t id) const { return const_cast<Realm*>(this)->player(id); }
    const std::map<int64_t, RealmPlayer>& players() const { return m_players; }
    void come(RealmPlayer& self, int64_t food = 0, int64_t copper = 0);  // with that
    static ItemCounts takeBoxes(RealmPlayer& self);                      // what is in those that he hasn't opened

    void enter(const RealmPlayer& self, const msg::msgc11100&, msg::msgs11100& reply);
    // Of his heroes, all those who are out.
    void heroStates(const RealmPlayer& self, msg::msgs11116& out) const;
    // Who is out can't lead others, and each hero leads another type only once a match. Refuses.
    void changeTroops(RealmPlayer& self, int64_t hero, bool isOtherType);
    // --- towns (Realm.Towns.cpp)
    void scout(RealmPlayer& self, const msg::msgc11101& request, msg::msgs11101& reply);
    void raise(RealmPlayer& self, const msg::msgc11102& request, msg::msgs11102& reply);
    void build(RealmPlayer& self, const msg::msgc11103& request, msg::msgs11103& reply);
    void raiseTown(RealmPlayer& self, const msg::msgc11104& request, msg::msgs11104& reply);
    void raiseBySelf(RealmPlayer& self, const msg::msgc11111& request, msg::msgs11111& reply);
    void fillBySelf(RealmPlayer& self, const msg::msgc11120& request, msg::msgs11120& reply);
    void setSoldiers(RealmPlayer& self, const msg::msgc11106& request, msg::msgs11106& reply);
    void station(RealmPlayer& self, const msg::msgc11108& request, msg::msgs11108& reply);
    void dismiss(RealmPlayer& self, const msg::msgc11109& request, msg::msgs11109& reply);
    void openBoxes(RealmPlayer& self, const msg::msgc11126&, msg::msgs11126& reply);
    // --- marches (Realm.Marches.cpp)
    void march(RealmPlayer& self, const msg::msgc11107& request, msg::msgs11107& reply);
    // --- lords (Realm.Lords.cpp)
    void apply(RealmPlayer& self, const msg::msgc11112& request, msg::msgs11112&);
    void answer(RealmPlayer& self, const msg::msgc11113& request, msg::msgs11113&);
    void surrender(RealmPlayer& self, const msg::msgc11119&, msg::msgs11119&);
    // --- stratagems (Realm.Plans.cpp). It can't be used there now: refused, before anybody pays.
    void checkPlan(const RealmPlayer& self, JiCeType plan, int64_t target) const;
    void usePlan(RealmPlayer& self, JiCeType plan, int count, int64_t target);
    static int64_t planPause(const RealmPlayer& self, JiCeType plan);  // seconds until its next use
    static void endPlanPause(RealmPlayer& self, JiCeType plan);

    void sendChanges();

    // How it went for him; nothing while it goes on.
    struct End {
        bool isWon = false, isLost = false;
    };
    std::optional<End> end(const RealmPlayer& self) const;
    bool isForThrone() const { return m_setup.mapType == static_cast<int>(PlayerMapType::kKing); }
    int mapType() const { return m_setup.mapType; }
    int64_t id() const { return m_setup.id; }
    int place(const RealmPlayer& self) const;  // by towns, among those who aren't bound to him
    int64_t startTime() const { return m_startTime; }
    // How it went for each lord.
    struct LordResult {
        msg::msgmaprole lord;
        int kills = 0, assists = 0, maxTowns = 0;  // whom he has beaten, and whom those did who are bound to him
        int64_t fallen = 0;                        // when he was beaten himself
    };
    std::vector<LordResult> lordResults(int64_t first = 0) const;  // this lord first

    // --- for developers and roads
    int mainTownOf(int64_t role) const { return lord(role)->main_city(); }
    void beginFight();
    void giveTown(int town, int64_t owner);
    void giveTowns(int count, int64_t owner);
    void defeat(int64_t loser, int64_t victor);
    void attack(int town);                                         // somebody marches on it
    void approach(RealmPlayer& self, MatchRelationType relation);  // a lord wants to be that to him

private:
    using Town = msg::msgcity;
    using Army = msg::msgarmy;
    using Armies = google::protobuf::RepeatedPtrField<msg::msgarmy>;
    using March = msg::msgmapobject;
    using LordOnMap = msg::msgmaprole;

    // --- the beginning
    void makeTown(int id, int level);
    void settle(const Lord& lord, int town);
    void garrison(Town& town, int64_t owner, const std::vector<FightHero>& heroes, double share);
    void garrisonPlayer(const RealmPlayer& who, Town& town);
    static void addHero(Town& town, int pos, int64_t owner, const WarHero& hero, int soldiers);  // of a player's
    static void setWorth(Army& army, const WarHero& hero);
    // Players may have raised theirs. Not while they fight: it would be decided by other numbers. False for no change.
    bool renewHeroes(Armies& armies);

    // --- looking things up
    int levelOfGuards() const;  // those of the towns that are nobody's
    Town& town(int64_t id);     // to change it: clients are told of it then. Refuses one that there isn't
    Town& ownTown(const RealmPlayer& self, int64_t id);
    LordOnMap* lord(int64_t id);
    const LordOnMap* lord(int64_t id) const { return const_cast<Realm*>(this)->lord(id); }
    bool areBound(int64_t a, int64_t b) const;
    int towns(const RealmPlayer& self) const;
    bool isFighting() const { return now() >= m_fightTime; }
    static bool holds(const Town& town, JiCeState state);
    Town seenBy(const RealmPlayer& self, const Town& town) const;  // what he knows of it
    LordOnMap seenBy(const RealmPlayer& self, const LordOnMap& role) const;
    bool isBusy(const RealmPlayer& self, int64_t hero) const;
    // Heroes of two players may have the same number.
    static bool isHis(const Army& army, const RealmPlayer& self, int64_t hero) {
        return army.id() == hero && army.owner_id() == self.id;
    }
    static int64_t countSoldiers(const Armies& armies);
    void sendToAll(const google::protobuf::Message& news) const;  // who are here

    // --- towns
    static msg::msgbuilding* buildingAt(Town& town, int pos);
    static bool isWorkedOn(const msg::msgbuilding& building) { return building.level_up_state() > 0; }
    static const MapBuildingConfig* nextOf(const msg::msgbuilding& building) {  // null above the highest level
        return MapBuildingConfig::of(static_cast<BuildType>(building.building_type()), building.level() + 1);
    }
    static void beginWork(RealmPlayer& self, Town& town, msg::msgbuilding& building);
    void endWorks(Town& town);
    void goOnBuilding(RealmPlayer& self, Town& town);
    void fill(Town& town);
    void tickIncome();
    void tickBoxes(RealmPlayer& self) const;
    static void payCopper(RealmPlayer& self, int64_t amount);
    static void countBuilding(const RealmPlayer& self, const msg::msgbuilding& building, int townLevel);

    // --- marches and fights
    const March& sendMarch(int64_t owner, Armies armies, int from, int to, int64_t reserve, int64_t seconds);
    void tickMarches();
    void arrive(March march);
    void sendHome(int64_t owner, int64_t soldiers);  // a player's, into his main town's reserve
    FightSide sideOf(int64_t owner, const Armies& armies) const;
    // What becomes of his main town a player reads wherever he is: the lord's name, and what he does to it.
    void announceHome(const Town& town, int64_t by, const std::string& format) const;
    void beginFight(Town& town);
    void endFight(Town& town);  // nobody has lost anything
    void decide(Town& town);
    void capture(Town& town, March march);
    void arriveAgain(Town& town);
    void meetEmperor(LordOnMap& lord);
    bool isLeftAlone(const RealmPlayer& who) const;  // by the computer
    void tickComputer();
    void marchOfComputer(int from, int to);

    // --- lords
    void bind(int64_t own, int64_t other, MatchRelationType relation);  // what the other is to him from now on
    // The asker hears what the other is to him from now on; kSingle: he doesn't want to.
    void respond(int64_t asker, int64_t asked, MatchRelationType relation);
    void untie(LordOnMap& loser);
    void beat(LordOnMap& loser, int64_t by, const Town& last);
    void changeOwner(Town& town, int64_t owner);
    void leave(Town& town, int64_t owner);  // all who are there go home
    void countHeld(const Town& town) const;
    // One lord wants to be bound to another. It ends when it is answered, taken back, or no use any more.
    void endLetter(int64_t from, int64_t to);
    void endVainLetters();                                                           // that can't come true any more
    static void sendPlanUse(const RealmPlayer& self, JiCeType plan, int count = 0);  // and when it was last used
    void tickAnswers();
    void tickApproaches(RealmPlayer& self);
    void withdrawOffers(const RealmPlayer& self);
    void endFinishedMatches();  // those for whom it is over (OwnRealm.cpp)

    Setup m_setup;
    WarRandom m_random{m_setup.seed};
    int64_t m_startTime = 0, m_fightTime = 0, m_lastId = 0, m_lastIncome = 0, m_nextMove = 0;
    std::map<int64_t, int> m_kills, m_mostTowns;  // by lord
    std::map<int64_t, int64_t> m_fallen;          // when, by lord
    bool m_hasMetEmperor = false;

    std::map<int64_t, RealmPlayer> m_players;
    std::map<int, Town> m_towns;
    std::map<int, double> m_reserves;  // of the players' towns, with what is still to become a soldier
    std::vector<LordOnMap> m_lords;
    std::map<int64_t, March> m_marches;

    struct Siege {
        int64_t end = 0;
        bool isWon = false;                                 // by who attacks
        std::map<int64_t, std::map<int64_t, double>> left;  // of each army's men, by its owner
        FIELDS(end, isWon, left);
    };
    std::map<int, Siege> m_sieges;
    struct Answer {
        int64_t time = 0, asker = 0, lord = 0;
        MatchRelationType relation{};
        FIELDS(time, asker, lord, relation);
    };
    std::vector<Answer> m_answers;  // that lords of the computer's still think about

    std::set<int> m_newTowns;
    std::set<int64_t> m_newLords, m_newMarches, m_goneMarches;

public:
    FIELDS(m_setup, m_startTime, m_fightTime, m_lastId, m_lastIncome, m_nextMove, m_kills, m_mostTowns, m_fallen,
           m_hasMetEmperor, m_players, m_towns, m_reserves, m_lords, m_marches, m_sieges, m_answers, m_random);
};
