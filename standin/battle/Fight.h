#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Battle/AttributeHelper.h"
#include "People.h"

// Fights: two line-ups in, a report out. Every feature whose fights are watched takes them from here.
//
//   const auto report = fight(sideOf(peer, request.card_list()), foe(peer, 1000 + stageId));
//   *reply.mutable_report() = report;
//   if (report.state() == 1) ...                    // the attacker won
//
// It begins two seconds from now, and can be asked for by its id from then on.
//
// A boss is fought for so many rounds, and loses men rather than the fight:
//
//   const auto report = fight(sideOf(peer, cards), boss, {.rounds = 6});
//   left -= report.defence().force_num_init() - report.defence().force_num_result();
//
// Who goes from one fight into the next takes along what he has left:
//
//   for (FightHero& hero : side.heroes) hero.share = valueIn(shares, hero.heroId, 1.0);
//   for (const auto& [heroId, share] : sharesLeft(fight(side, foe), side)) shares[heroId] = share;

// So that a side of them can be kept.
inline void to_json(nlohmann::json& json, const AttributeHelper& values) { json = values.getAllAttr(); }
inline void from_json(const nlohmann::json& json, AttributeHelper& values) {
    values.setAllAttr(json.get<std::map<int, double>>());
}

struct FightHero {
    int heroId = 0, pos = 0;  // positions 1 to 6; of two heroes of a kind the first fights
    int level = 1, star = 0, quality = 0;
    int forceType = 0, forceLv = 1;  // his soldiers; 0: those that suit him
    // What he is worth, where more is known of him than the above; empty: by the tables.
    AttributeHelper values;
    std::vector<int> arm;                 // ArmEffectConfig: what his awakened arm has over other troops
    void add(const AttributeMap& given);  // what somebody or something gives him

    int64_t hp = 0;           // his men when none is missing; 0: what he is worth
    double share = 1;         // of them with which he begins; who has none stays away
    bool isWorn = false;      // nobody heals those whom he lost before
    double strength = 1;      // a factor on what he is worth, for bosses and weaklings
    double men = 1;           // and on his men alone, for those who are worn down in many fights
    std::vector<int> buffs;   // that he begins with: 1001 combos, 1002 a second life
    int skill = 0;            // that he casts, of SkillConfig; 0: his own
    std::vector<int> skills;  // learned ones: he casts them in turn with it; passive ones work from the beginning

    AttributeHelper worth() const;  // by his own values, or by the tables
    int64_t maxSoldiers() const;
    int64_t power() const;  // as the client reckons it
    FIELDS(heroId, pos, level, star, quality, forceType, forceLv, values, arm, hp, share, isWorn, strength, men, buffs,
           skill, skills);
};

struct FightSide {
    int64_t id = 0;  // of the role; 0 for one that no player owns
    std::string name;
    int level = 1, icon = 10001;
    std::vector<FightHero> heroes;
    int64_t wallHp = 0;  // defenders only: above 0 there is a city wall
    int beastId = 0, beastLevel = 1, beastStar = 0;
    int drumLevel = 0;
    int64_t armyId = 0;
    std::map<std::string, std::string> notes;  // what reports say of it besides: {"group_name", "桃园"} is its legion
    FIELDS(id, name, level, icon, heroes, wallHp, beastId, beastLevel, beastStar, drumLevel, armyId, notes);
};

// The player's line-up: uids of his heroes by position, 0 for none. They fight with all that his client counts.
FightSide sideOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards);
FightSide sideOf(const Lord& lord, int lineUp = 1);  // another lord with his best heroes
double craftAt(int level);  // what a line-up of the computer's does in a fight, measured by its power
// For a side that was put together from heroOf(): the bonds of who stands there, the lord's beast and drum.
void addTeamBonuses(Peer& peer, FightSide& side);
// One of the player's heroes by himself: he has his values and skills, but no bonds and no position.
FightHero heroOf(Peer& peer, const msg::msghero& card);
// Several of them, while nothing changes: what all get alike is added up once.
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
// The power and the uid of each who may fight, the strongest first; not of deputies.
std::vector<std::pair<int64_t, int64_t>> strongestHeroes(Peer& peer);

// What a feature gives to the player's heroes in every fight. It is the other half of the client's HeroSource, and both
// take their sums from Hero/HeroWorth.h:
//
//   const HeroBonus academy([](Peer& peer, const msg::msghero& card, FightHero& hero) {
//       hero.add(HeroWorth::ofTechn(row, level, hero.forceType));
//       hero.skills.push_back(3001);
//   });
struct HeroBonus {
    using Give = std::function<void(Peer&, const msg::msghero& card, FightHero& hero)>;
    explicit HeroBonus(Give give);
};
// What it gives to all of them alike, whoever they are.
//
//   const ArmyBonus drum([](Peer& peer, ArmyBonusSum& all) { all.add(drumAttr(drumOf(peer).level)); });
struct ArmyBonusSum {
    AttributeMap sum;
    void add(const AttributeMap& given) {
        for (const auto& [id, amount] : given) sum[id] += amount;
    }
};
struct ArmyBonus {
    using Give = std::function<void(Peer&, ArmyBonusSum& all)>;
    explicit ArmyBonus(Give give);
};
// And what it gives to his side: the level of his drum, the beast that goes with him.
//
//   const SideBonus drum([](Peer& peer, FightSide& side) { side.drumLevel = drumOf(peer).level; });
struct SideBonus {
    using Give = std::function<void(Peer&, FightSide& side)>;
    explicit SideBonus(Give give);
};

// Of the arrows that a city shoots, the share that hits him: chariots fear them less, and some arms even less.
double arrowsTakenBy(const FightHero& hero);

struct FightPlace {
    int64_t cityId = 0;
    int64_t delay = 2000;  // milliseconds from now
    int type = 0;          // as the client's reports number them; 0: nobody lists it
    int rounds = 15;       // if both sides stand after the last one, the defender has won
    int gain = 0;          // places on a ladder that a victory brings the attacker and costs the defender
};

msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, const FightPlace& place = {});
// What each hero of one of its sides has left, as a share of all his men; 0 for the fallen.
std::map<int, double> sharesLeft(const msg::MSGReport& report, const FightSide& side);
// The side goes into its next fight with that.
void takeLosses(FightSide& side, const msg::MSGReport& report);
int64_t damageOf(const msg::MSGReport& report);  // all that the attacker dealt, for rankings
// Without its course.
msg::MSGReportSimple summaryOf(const msg::MSGReport& report);
const std::map<int64_t, msg::MSGReport>& fightReports();  // of all fights so far
