#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "People.h"
#include "proto/herotype.names.h"
#include "shared/battle/AttributeHelper.h"

// Simulates fights: fight() gets two sides and returns the report that the client replays.
//
//   const auto report = fight(sideOf(peer, request.card_list()), foe(peer, 1000 + stageId));
//   *reply.mutable_report() = report;
//   if (report.state() == 1) ...                    // the attacker won
//
// The fight begins two seconds from now. The server stores the report, so the client can request it by its id.
//
// A fight against a boss can have fewer rounds than others. What counts is the number of soldiers that the boss loses:
//
//   const auto report = fight(sideOf(peer, cards), boss, {.rounds = 6});
//   left -= report.defence().force_num_init() - report.defence().force_num_result();
//
// If heroes fight several times, store their losses after each fight:
//
//   for (FightHero& hero : side.heroes) hero.share = valueIn(shares, hero.heroId, 1.0);
//   for (const auto& [heroId, share] : sharesLeft(fight(side, foe), side)) shares[heroId] = share;

// The JSON conversion that is needed to save a FightSide.
inline void to_json(nlohmann::json& json, const AttributeHelper& values) { json = values.getAllAttr(); }
inline void from_json(const nlohmann::json& json, AttributeHelper& values) {
    values.setAllAttr(json.get<std::map<int, double>>());
}

struct FightHero {
    int heroId = 0, pos = 0;  // position 1 to 6; a second hero with the same id or position doesn't fight
    int level = 1, star = 0, quality = 0;
    int forceType = 0, forceLv = 1;  // type and level of his troops; type 0: chosen automatically
    // His attributes. If they don't contain kMaxHp, worth() calculates all attributes from the tables instead.
    AttributeHelper values;
    std::vector<int> arm;                 // ids in ArmEffectConfig: the advantages that his awakened troops give
    void add(const AttributeMap& given);  // adds the attributes of a bonus

    int64_t hp = 0;           // soldiers without any losses; 0: calculated from his attributes
    double share = 1;         // share of these soldiers with which he begins; a hero with 0 doesn't fight
    bool isWorn = false;      // healing can't restore soldiers whom he lost in earlier fights
    double strength = 1;      // factor for his attack and defence, and for his soldiers if `hp` is 0
    double men = 1;           // another factor for his soldiers if `hp` is 0, for example for bosses
    std::vector<int> buffs;   // ids in BuffConfig of the buffs with which he begins, for example 1002, a second life
    int skill = 0;            // id in SkillConfig; 0: the skill in HeroConfig
    std::vector<int> skills;  // more skills, for example of his treasure; he casts active ones and `skill` in turn

    AttributeHelper worth() const;  // his attributes, from `values` or from the tables
    int64_t maxSoldiers() const;
    int64_t power() const;  // fight power, calculated as in the client
    FIELDS(heroId, pos, level, star, quality, forceType, forceLv, values, arm, hp, share, isWorn, strength, men, buffs,
           skill, skills);
};

struct FightSide {
    int64_t id = 0;  // role id; 0: the side has no owner
    std::string name;
    int level = 1, icon = 10001;
    std::vector<FightHero> heroes;
    int64_t wallHp = 0;  // soldiers of the city wall, for defenders only; 0: no wall
    int beastId = 0, beastLevel = 1, beastStar = 0;
    int drumLevel = 0;
    int64_t armyId = 0;
    std::map<std::string, std::string> notes;  // additional fields for the report: {"group_name", "桃园"} is the legion
    FIELDS(id, name, level, icon, heroes, wallHp, beastId, beastLevel, beastStar, drumLevel, armyId, notes);
};

// Returns the player's side of a fight. `cards` contains the ids of his heroes by position, and 0 for an empty
// position.
FightSide sideOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards);
FightSide sideOf(const Lord& lord, int lineUp = 1);  // a line-up of a computer-controlled lord
double craftAt(int level);  // strength of a computer-controlled lord's line-up in a fight, relative to its fight power
// Adds the bonds, the beast and the drum. Needed for a side that was put together with heroOf().
void addTeamBonuses(Peer& peer, FightSide& side);
// Returns one of the player's heroes with his attributes and skills, but without bonds and without a position.
FightHero heroOf(Peer& peer, const msg::msghero& card);
// Creates several heroes faster than heroOf(), because it adds up the bonuses from ArmyBonus only once. Don't keep the
// factory while these bonuses can change.
//
//   const FightHeroFactory factory(peer);
//   for (const msg::msghero& card : heroesOf(peer)) sum += factory.heroOf(card).power();
class FightHeroFactory {
public:
    explicit FightHeroFactory(Peer& peer);
    FightHero heroOf(const msg::msghero& card) const;

private:
    Peer& m_peer;
    AttributeMap m_alike;
};
// Returns the fight power and the id of each hero who can fight, the strongest first. Deputies can't fight.
std::vector<std::pair<int64_t, int64_t>> strongestHeroes(Peer& peer);

// Registers a bonus that a feature gives to the player's heroes. The client has a HeroSource for the same bonus. Both
// calculate it with the same functions, for example those in Hero/HeroWorth.h:
//
//   const HeroBonus academy([](Peer& peer, const msg::msghero& card, FightHero& hero) {
//       hero.add(HeroWorth::ofTechn(row, level, hero.forceType));
//   });
struct HeroBonus {
    using Give = std::function<void(Peer&, const msg::msghero& card, FightHero& hero)>;
    explicit HeroBonus(Give give);
};
struct ArmyBonusSum {
    AttributeMap sum;
    void add(const AttributeMap& given) {
        for (const auto& [id, amount] : given) sum[id] += amount;
    }
};
// Registers a bonus that is the same for all heroes of the player:
//
//   const ArmyBonus saint([](Peer& peer, ArmyBonusSum& all) { all.add(HeroWorth::ofSaint(saintLevelOf(peer))); });
struct ArmyBonus {
    using Give = std::function<void(Peer&, ArmyBonusSum& all)>;
    explicit ArmyBonus(Give give);
};
// Registers something that belongs to the player's side and not to a hero, such as the drum or the beast:
//
//   const SideBonus drum([](Peer& peer, FightSide& side) { side.drumLevel = drumOf(peer).level; });
struct SideBonus {
    using Give = std::function<void(Peer&, FightSide& side)>;
    explicit SideBonus(Give give);
};

// Returns which share of the damage by a city's arrows the hero takes. It is smaller for siege cars and for some
// awakened troops.
double arrowsTakenBy(const FightHero& hero);

// The circumstances of a fight.
struct FightPlace {
    int64_t cityId = 0;
    int64_t delay = 2000;  // milliseconds until the fight begins
    int type = 0;          // ReportType; 0: the fight doesn't appear in the player's lists
    int rounds = 15;       // maximum; if both sides have heroes left after the last round, the defender wins
    int gain = 0;          // places in a ranking that the attacker gains by a victory, and the defender loses
};

msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, const FightPlace& place = {});
// Returns the share of soldiers that each hero of a side has left; 0 for fallen heroes.
std::map<int, double> sharesLeft(const msg::MSGReport& report, const FightSide& side);
// Stores in the heroes of a side how many of their soldiers are left after this fight. Then the side can fight again.
void takeLosses(FightSide& side, const msg::MSGReport& report);
// Returns how many soldiers the defender lost, including those who were healed later.
int64_t damageOf(const msg::MSGReport& report);
// Returns the report without its rounds.
msg::MSGReportSimple summaryOf(const msg::MSGReport& report);
const std::map<int64_t, msg::MSGReport>& fightReports();  // all stored reports by id
