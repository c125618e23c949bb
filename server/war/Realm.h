#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "People.h"
#include "proto/Fight.pb.h"
#include "proto/Map.pb.h"
#include "proto/Map1.pb.h"
#include "shared/contests/MatchTables.h"
#include "shared/items/PlanTables.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/war/WorldTables.h"
#include "war/WarPlayer.h"
#include "war/WarRandom.h"

// The world map on which lords fight for towns: a match (争霸赛) or the emperor war (皇帝战). All its players share
// one Realm. The computer controls the other lords.
//
//   Realm realm({.lords = {own, ally, others...}, .players = {{{own.id}}, {{ally.id}}}});
//   RealmPlayer& self = *realm.player(own.id);
//   realm.come(self);                    // he enters the map; before, the computer usually spares him
//   realm.march(self, request, reply);   // fills in the reply, or refuses the request
//   realm.tick();                        // every second: moves marches, finishes buildings, decides fights
//   if (realm.end(self)) ...             // he has won or lost, or the match is a draw
//
// Call sendChanges() after a request that changes the map. It sends the changes to the players on the map, before the
// reply is sent.

// Error codes of refused requests. The client has a text for each.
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
    std::vector<int64_t> heroes = {};  // ids of his heroes without deputies, the strongest first
    double yield = 1;                  // factor for the income of his buildings; depends on his highest tier
    int citySkin = 1, marchSkin = 1;   // how his towns and marches look
    int64_t peace = 0;                 // seconds of fighting before the computer attacks him
    bool hasComrades = false;          // in a match: members of his legion are in his team

    bool isHere = false;  // he has entered the map and is still in the match or war
    double food = 20000, copper = 12000;
    int64_t searchTime = 0, nextApproach = 0;
    std::set<int> searched = {};
    std::map<JiCeType, int64_t> planUses = {};
    std::set<int64_t> changed = {};  // heroes whose troop type he has changed in this match
    size_t boxesGot = 0, boxesOpened = 0;
    bool hasMarched = false, hasWon = false;
    bool hasResourcesChanged = false;
    MORE_FIELDS(WarPlayer, heroes, yield, citySkin, marchSkin, peace, hasComrades, isHere, food, copper, searchTime,
                nextApproach, searched, planUses, changed, boxesGot, boxesOpened, hasMarched, hasWon);
};

class Realm {
public:
    using Ties = std::vector<std::pair<int64_t, int64_t>>;
    struct Setup {
        int64_t id = World::instance().now();  // the map's id for the clients
        int mapType = 0;  // PlayerMapType::kKing for the emperor war; any other value means a match
        std::vector<Lord> lords = {};
        // Main towns of the first lords, in the order of `lords`; the others get random towns.
        std::vector<int> towns = {};
        std::vector<RealmPlayer> players = {};  // the lords that players control
        Ties vassals = {}, allies = {};         // initial alliances; of vassals: (vassal, master)
        int64_t startTime = 0;                  // start of the emperor war; 0 for a match, which starts at once
        uint32_t seed = 7;                      // for the random numbers
        FIELDS(id, mapType, lords);
    };
    explicit Realm(Setup setup);
    // --- mostly functions that Wars<Realm> needs (see Wars.h)
    static std::string savedName() { return "Realms"; }
    Realm() = default;
    bool isValid() const;
    bool has(int64_t role) const { return player(role) && player(role)->isHere; }
    // True for a player who is on the map, and for a computer-controlled lord until he is defeated.
    bool isFoughtBy(int64_t role) const;
    bool isOver() const;  // true if no player is on the map of a match; always false in the emperor war
    int64_t next(int64_t after) const { return isOver() ? kNever : after + 1; }
    void tick();

    RealmPlayer* player(int64_t id);  // null for computer-controlled lords and for players who aren't in this match
    const RealmPlayer* player(int64_t id) const { return const_cast<Realm*>(this)->player(id); }
    const std::map<int64_t, RealmPlayer>& players() const { return m_players; }
    // He enters the map; the parameters are added to his initial stores.
    void come(RealmPlayer& self, int64_t food = 0, int64_t copper = 0);
    static ItemCounts takeBoxes(RealmPlayer& self);  // empties his unopened boxes and returns their contents

    void enter(const RealmPlayer& self, const msg::msgc11100&, msg::msgs11100& reply);
    void updatePlayer(const Lord& lord);  // called when his name may have changed
    // Adds the states of those heroes of the player who are in a town or on a march.
    void heroStates(const RealmPlayer& self, msg::msgs11116& out) const;
    // Called when a player chooses the troop type (兵种) of a hero. Refuses if the hero is in a town or on a march, or
    // if his troop type changes for the second time in this match.
    void changeTroops(RealmPlayer& self, int64_t hero, bool isOtherType);
    // --- towns (Realm.Towns.cpp)
    void scout(RealmPlayer& self, const msg::msgc11101& request, msg::msgs11101& reply);
    void raise(RealmPlayer& self, const msg::msgc11102& request, msg::msgs11102& reply);
    void build(RealmPlayer& self, const msg::msgc11103& request, msg::msgs11103& reply);
    void raiseTown(RealmPlayer& self, const msg::msgc11104& request, msg::msgs11104& reply);
    void setAutoUpgrades(RealmPlayer& self, const msg::msgc11111& request, msg::msgs11111& reply);
    void setAutoFill(RealmPlayer& self, const msg::msgc11120& request, msg::msgs11120& reply);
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
    // --- stratagems (Realm.Plans.cpp)
    // Refuses a stratagem that can't be used on this target now. Call it before the player pays.
    void checkPlan(const RealmPlayer& self, JiCeType plan, int64_t target) const;
    void usePlan(RealmPlayer& self, JiCeType plan, int count, int64_t target);
    static int64_t planPause(const RealmPlayer& self, JiCeType plan);  // seconds until he can use it again
    static void endPlanPause(RealmPlayer& self, JiCeType plan);

    void sendChanges();

    // How the match has ended for a player. In a draw, both values are false.
    struct End {
        bool isWon = false, isLost = false;
    };
    std::optional<End> end(const RealmPlayer& self) const;  // nothing while the match goes on for him
    bool isEmperorWar() const { return m_setup.mapType == static_cast<int>(PlayerMapType::kKing); }
    int mapType() const { return m_setup.mapType; }
    int64_t id() const { return m_setup.id; }
    // Returns the player's place by number of towns. Lords on the same side (allies, master, vassals) share the place
    // of the one with the most towns.
    int place(const RealmPlayer& self) const;
    int64_t startTime() const { return m_startTime; }
    struct LordResult {
        msg::msgmaprole lord;
        // `kills` and `assists`: the lords defeated by him, and by the others of his side. `maxTowns`: the most towns
        // that he has owned at the same time.
        int kills = 0, assists = 0, maxTowns = 0;
        int64_t fallen = 0;  // server time of his own defeat, or 0
    };
    std::vector<LordResult> lordResults(int64_t first = 0) const;  // the lord with the id `first` comes first

    // --- for developers and roads
    int mainTownOf(int64_t role) const { return lord(role)->main_city(); }
    void beginFight();
    void giveTown(int town, int64_t owner);
    void giveTowns(int count, int64_t owner);
    void defeat(int64_t loser, int64_t victor);
    void attack(int town);  // a computer-controlled lord marches to the town
    // A computer-controlled lord offers the player this relation. During a match, tickApproaches() calls this, too.
    void approach(RealmPlayer& self, MatchRelationType relation);

private:
    using Town = msg::msgcity;
    using Army = msg::msgarmy;
    using Armies = google::protobuf::RepeatedPtrField<msg::msgarmy>;
    using March = msg::msgmapobject;
    using LordOnMap = msg::msgmaprole;

    static constexpr int kEmperorsTown = 2;

    // --- the beginning, and the garrisons of the towns
    void makeTown(int id, int level);
    void settle(const Lord& lord, int town);
    void garrison(Town& town, int64_t owner, const std::vector<FightHero>& heroes, double share);
    void garrisonPlayer(const RealmPlayer& who, Town& town);
    // Adds a player's hero to the town.
    static void addHero(Town& town, int pos, int64_t owner, const WarHero& hero, int soldiers);
    static void setWorth(Army& army, const WarHero& hero);
    // Updates the values of the players' heroes, because players may have strengthened them. Don't call it during a
    // fight: its result has been computed with the old values. Returns true if the fight power of a hero has changed.
    bool renewHeroes(Armies& armies);

    // --- looking things up
    int levelOfGuards() const;  // level of the heroes who guard neutral towns
    // Returns a town for a change. The next sendChanges() sends it to the clients. Refuses an unknown id.
    Town& town(int64_t id);
    Town& ownTown(const RealmPlayer& self, int64_t id);
    LordOnMap* lord(int64_t id);
    const LordOnMap* lord(int64_t id) const { return const_cast<Realm*>(this)->lord(id); }
    bool areBound(int64_t a, int64_t b) const;
    int towns(const RealmPlayer& self) const;
    bool isFighting() const { return now() >= m_fightTime; }
    static bool holds(const Town& town, JiCeState state);
    Town seenBy(const RealmPlayer& self, const Town& town) const;  // without the data that this player may not see
    LordOnMap seenBy(const RealmPlayer& self, const LordOnMap& role) const;
    bool isBusy(const RealmPlayer& self, int64_t hero) const;
    // Heroes of two players may have the same id, so the owner is compared, too.
    static bool isHis(const Army& army, const RealmPlayer& self, int64_t hero) {
        return army.id() == hero && army.owner_id() == self.id;
    }
    static int64_t countSoldiers(const Armies& armies);
    void sendToAll(const google::protobuf::Message& news) const;  // to all players on the map

    // --- towns
    static msg::msgbuilding* buildingAt(Town& town, int pos);
    static bool isWorkedOn(const msg::msgbuilding& building) { return building.level_up_state() > 0; }
    static Found<MapBuildingConfig> nextOf(const msg::msgbuilding& building) {  // null at the highest level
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
    void sendHome(int64_t owner, int64_t soldiers);  // adds soldiers to the reserve of a player's main town
    FightSide sideOf(int64_t owner, const Armies& armies) const;
    // If the town is a player's main town, tells him in the chat what happens to it. The text consists of the name of
    // the lord `by` and of `format`, in which %s is the town's name.
    void announceHome(const Town& town, int64_t by, const std::string& format) const;
    void beginFight(Town& town);
    void endFight(Town& town);  // ends the fight without subtracting losses
    void decide(Town& town);
    void capture(Town& town, March march);
    void arriveAgain(Town& town);
    void meetEmperor(LordOnMap& lord);
    bool isLeftAlone(const RealmPlayer& who) const;  // the computer doesn't attack him now
    void tickComputer();
    void marchOfComputer(int from, int to);

    // --- lords
    void bind(int64_t own, int64_t other, MatchRelationType relation);  // `relation`: what `other` becomes for `own`
    // Answers a request of one lord to another, see endLetter(). `relation` is what `asked` becomes for `asker`, or
    // kSingle for a refusal.
    void respond(int64_t asker, int64_t asked, MatchRelationType relation);
    void untie(LordOnMap& loser);
    void beat(LordOnMap& loser, int64_t by, const Town& last);
    void changeOwner(Town& town, int64_t owner);
    void leave(Town& town, int64_t owner);  // dismisses all heroes and changes the owner
    void countHeld(const Town& town) const;
    // Deletes a letter: the request of one lord to another for an alliance, or to become his vassal or master.
    void endLetter(int64_t from, int64_t to);
    void endVainLetters();  // deletes the letters whose relation isn't possible any more
    // Updates the stratagem's waiting time in the client.
    static void sendPlanUse(const RealmPlayer& self, JiCeType plan, int count = 0);
    void tickAnswers();
    void tickApproaches(RealmPlayer& self);
    void withdrawOffers(const RealmPlayer& self);
    void endFinishedMatches();  // for the players whose match is over

    Setup m_setup;
    WarRandom m_random{m_setup.seed};
    int64_t m_startTime = 0, m_fightTime = 0, m_lastId = 0, m_lastIncome = 0, m_nextMove = 0;
    std::map<int64_t, int> m_kills, m_mostTowns;  // by lord
    std::map<int64_t, int64_t> m_fallen;          // server time of the defeat, by lord
    bool m_hasMetEmperor = false;

    std::map<int64_t, RealmPlayer> m_players;
    std::map<int, Town> m_towns;
    std::map<int, double> m_reserves;  // soldiers in the reserves of players' towns, with fractions
    std::vector<LordOnMap> m_lords;
    std::map<int64_t, March> m_marches;

    struct Siege {
        int64_t end = 0;
        bool isWon = false;  // by the attacker
        // The soldiers that each hero has left, as a share of his maximum, by owner and hero.
        std::map<int64_t, std::map<int64_t, double>> left;
        FIELDS(end, isWon, left);
    };
    std::map<int, Siege> m_sieges;
    struct Answer {
        int64_t time = 0, asker = 0, lord = 0;
        MatchRelationType relation{};
        FIELDS(time, asker, lord, relation);
    };
    std::vector<Answer> m_answers;  // of computer-controlled lords, due at `time`

    std::set<int> m_newTowns;
    std::set<int64_t> m_newLords, m_newMarches, m_goneMarches;

public:
    FIELDS(m_setup, m_startTime, m_fightTime, m_lastId, m_lastIncome, m_nextMove, m_kills, m_mostTowns, m_fallen,
           m_hasMetEmperor, m_players, m_towns, m_reserves, m_lords, m_marches, m_sieges, m_answers, m_random);
};
