/*
 * Simulates a fight between two armies round by round and records it as a protobuf report. fight()
 * builds a Fight from both sides, which turns the heroes it accepts into Troops objects with
 * figures worked out in advance; run() then lets them act in order of speed until a side has
 * fallen or the rounds are used up. Damage and healing change Troops::hp, and the report entry has
 * to be written after that change, because courseOf() later rebuilds the losses from the soldier
 * counts in the report alone. Chance plays a part, so equal input can give different reports.
 */
#include "battle/Fight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <memory>

#include "Server.h"
#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "proto/Fight.pb.h"
#include "shared/battle/SearchTargetHelper.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/BeastWorth.h"
#include "shared/heroes/FightPower.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/HeroWorth.h"

namespace {

constexpr int kWall = 1000;  // row of HeroConfig
// This place is what makes a card a beast: Troops::isBeast() looks at the place and not at the
// hero id.
constexpr int kBeastPos = 8;
// An ordinary attack gives no more anger to a hero who has this much.
constexpr int kMaxAnger = 4;
constexpr int64_t kPause = 2000, kAftermath = 2000;  // milliseconds for a usual turn, and for the last one
// Factor for the damage of attacks. A larger factor makes fights shorter.
constexpr double kPace = 1.8;
using namespace AttrType;
// Role id in the report for an attacker without an owner. A defender without an owner gets the next number.
constexpr int64_t kNobody = 900000000;

// Returns the id of an effect type in the report.
constexpr int idOf(EffectType type) { return static_cast<int>(type); }
enum Buff {
    kCombo = 1001,
    kSecondLife = 1002,
    kImmune = 1004,
    kBleeding = 1006,
    kHealing = 1007,
    kStunned = 10001,
    kSilenced = 10002
};  // rows of BuffConfig

// Skills of treasures (法宝) that have rules of their own in fights. The id in SkillConfig consists of this number and
// one more digit from 1 to 6, which rises with the treasure's stars.
enum class Charm {
    kLastStand = 835,  // 玄甲: the hero takes less damage while he has fewer than half of his soldiers
    kPurity = 845,     // 返照: a smaller chance to get a harmful buff
    kSpring = 854      // 回春: heals the hero at the beginning of his turns
};

// Lower limit for the damage factor from a hero's own reductions, and a second time for the factor
// of a blocked hit. Without it, reductions that add up to 1 or more would give zero or negative
// factors.
constexpr double kMinTaken = 0.1;
// Factor for the additional damage and for its reduction.
constexpr double kExtra = 0.25;
constexpr double kAnger = 50;  // amount of the attribute for one point of anger
// Basic values. The heroes' attributes raise or lower them.
constexpr double kCritChance = 0.15, kAvoidChance = 0.1, kBlockChance = 0.1;
// The first is a factor for the damage of a critical hit, the second the share that a block takes
// away: a plain block leaves 1 - 0.2 = 0.8 of the damage.
constexpr double kCritDamage = 1.6, kBlocked = 0.2;

// A buff that the table lacks lasts one turn, and the client doesn't show it.
const BuffConfig& buffOf(int id) {
    static const BuffConfig unknown;
    const auto row = BuffConfig::find(id);
    if (!row) logError(row.getFault());
    return row ? *row : unknown;
}

// Chances are rounded to whole percents: 0.15 succeeds for the numbers 1 to 15, and 0.004 becomes
// 0 and can't succeed. Sums of attributes may leave the range from 0 to 1, since a negative chance
// fails and one above 1 succeeds.
bool happens(double chance) { return randomBetween(1, 100) <= std::lround(100 * chance); }

// Returns the troop type against which this type is stronger, or -1. Infantry beats archers, archers beat cavalry,
// cavalry beats infantry, and siege cars beat siege cars.
int beatenBy(int soilderType) {
    switch (soilderType) {
        case SoilderType::kShield: return SoilderType::kArcher;
        case SoilderType::kCavalry: return SoilderType::kShield;
        case SoilderType::kArcher: return SoilderType::kCavalry;
        case SoilderType::kSapperCar: return SoilderType::kSapperCar;
        // The soldiers on the wall and the beasts end up here, so they have no advantage over a
        // troop type.
        default: return -1;
    }
}

// The attributes that count for one kind of attack. kMeans has an entry for physical attacks and one for stratagems.
struct Means {
    // attack and extra are amounts that grow with the hero's strength; more and moreExtra are
    // shares by which those two amounts are raised.
    int attack, more, extra, moreExtra;
    // defence and lessExtra are amounts to subtract from an attack, while less is a share that
    // lowers the factor for the damage taken.
    int defence, less, lessExtra;
    int avoid, reach;  // attributes that raise and lower the chance to avoid the attack
    // Divisor that brings the defence attribute to the scale of the attack, from which damageOf()
    // subtracts it.
    double defenceRatio;
};
// Indexed with isMagic, so false must find the physical entry first and true the one for
// stratagems. The arrays attack, defence and taken of Troops use the same order.
constexpr Means kMeans[] = {
    {kPhyAttack, kPhyDamageAddRatio, kAdditionalPhyDamage, kAdditionalPhyDamageAddRatio, kPhyDefence,
     kPhyDamageReduceRatio, kAdditionalPhyDamageReduce, kDodge, kDefenceDodge, AttributeHelper::kDfsToDefenceRatio},
    {kMagicAttack, kMagicDamageAddRatio, kAdditionalPlanDamage, kAdditionalPlanDamageAddRatio, kMagicDefence,
     kMagicDamageReduceRatio, kAdditionalPlanDamageReduce, kPenetrate, kDefencePenetrate,
     AttributeHelper::kIntelligenceToDefenceRatio}};

// State of one hero, beast or wall during a fight. It works on its own copy of the card, so the
// caller's FightHero stays as it was. The constructor derives attack, defence and taken from the
// attributes once; a later change of values wouldn't reach them.
class Troops {
public:
    Troops(const FightHero& hero, bool isDefender, int64_t owner)
        : card(hero), isEnemy(isDefender), ownerId(owner), values(hero.worth()) {
        const auto row = HeroConfig::find(hero.heroId);
        // This first entry keeps the list from being empty, which turn(), volley() and roar() rely
        // on when they take the front.
        skills.push_back(hero.skill > 0 ? hero.skill : row->skill_id);
        for (const int id : hero.skills) {
            const auto skill = SkillConfig::find(id);
            if (!skill) continue;
            // Passive skills aren't cast, so they stay out of the list, but their attributes count
            // like those of the other skills. This has to happen before the figures below are
            // computed from values.
            if (skill->skill_type != SkillConfig::Type::kPassive) skills.push_back(id);
            for (const auto& [attrId, amount] : skill->attribute) values.addAttr(attrId, amount);
        }
        const double both = values.getAttr(kBothDamageAddRatio), spared = values.getAttr(kBothDamageReduceRatio);
        for (size_t i = 0; i < std::size(kMeans); ++i) {
            const Means& by = kMeans[i];
            const auto stat = [&](int attrId) { return values.getAttr(attrId) * hero.strength; };
            // For example, an attack of 500 with bonuses of 0.1 for both kinds and 0.2 for this
            // kind, and an additional damage of 100 without a bonus, gives 500 * 1.3 + 100 * 0.25
            // = 675 at a strength of 1.
            attack[i] = stat(by.attack) * (1 + both + values.getAttr(by.more)) +
                        stat(by.extra) * (1 + values.getAttr(by.moreExtra)) * kExtra;
            defence[i] = stat(by.defence) / by.defenceRatio + stat(by.lessExtra) * kExtra;
            // Both reductions are added before they are subtracted: 0.1 for both kinds and 0.2 for
            // this kind leave a factor of 0.7.
            taken[i] = std::max(kMinTaken, 1 - spared - values.getAttr(by.less));
        }
        const double marks = values.getAttr(kAngerValue) / kAnger;
        anger = std::min(kMaxAnger, static_cast<int>(marks));
        if (marks > anger && happens(marks - anger)) ++anger;
        // From here on card.hp is the full strength, whatever the caller gave, while the member hp
        // holds the soldiers who are present. Healing, bleeding and the wall's arrows are measured
        // by the full strength.
        card.hp = hero.maxSoldiers();
        // The troop type must be set before the fight, because edgeOf(), armGift() and
        // arrowsTakenBy() compare it. A hero without one gets a type from 1 to kSapperCar that
        // follows from his id, so it is the same in each fight.
        if (isWall())
            card.forceType = SoilderType::kWallSoilder;
        else if (isBeast())
            card.forceType = SoilderType::kGodMonster;
        else if (card.forceType <= 0)
            card.forceType = hero.heroId % SoilderType::kSapperCar + 1;
        country = row ? row->country : 0;
        if (card.quality <= 0) card.quality = row ? row->quality : Quality::kGreen;
        // A share above 1 counts as 1, so a hero can't start with more than his full strength.
        hp = std::llround(static_cast<double>(card.hp) * std::min(hero.share, 1.0));
        // A tiny share may round to zero soldiers. A hero who still has some share left takes part
        // with one soldier instead of starting dead.
        if (hp <= 0 && hero.share > 0) hp = 1;
        // A worn hero can't be healed above the number he starts with: with 300 of 1000 soldiers
        // his limit is 300, and for others it is 1000.
        max = hero.isWorn ? hp : card.hp;
    }

    bool isAlive() const { return hp > 0; }
    bool isWall() const { return card.heroId == kWall; }
    bool isBeast() const { return card.pos == kBeastPos; }
    // Rows count away from the middle, with negative numbers for the attacker and positive ones
    // for the defender. Place 1 is row 1 and column 1 of its side, so x is -1 for an attacker and
    // 1 for a defender.
    int getX() const { return ((card.pos - 1) / TroopsFormate::COLUMN + 1) * (isEnemy ? 1 : -1); }
    int getY() const { return (card.pos - 1) % TroopsFormate::COLUMN + 1; }
    // The attribute kHp stands for the current soldiers, since losses change hp and leave values
    // alone.
    double getAttr(int attrId) const {
        return attrId == AttrType::kHp ? static_cast<double>(hp) : values.getAttr(attrId);
    }
    bool has(int buff) const { return buffs.contains(buff); }
    // Returns the strength of a treasure's skill, or 0 if the hero lacks it, so callers can use
    // the result in a formula without a check. The last digit of the id is cut off for the search:
    // 8353 / 10 is 835, which is kLastStand. The row of the full id then supplies the share.
    double shareOf(Charm charm) const {
        constexpr int kLevels = 10;
        const auto found = std::ranges::find(card.skills, static_cast<int>(charm), [](int id) { return id / kLevels; });
        const auto skill = found == card.skills.end() ? nullptr : SkillConfig::find(*found);
        return skill ? skill->share : 0;
    }

    FightHero card;
    bool isEnemy;
    int64_t ownerId;
    int country = 0;
    int64_t hp = 0, max = 0;  // current soldiers, and the limit for healing
    int anger = 0;
    std::vector<int> skills;  // skill ids; the first one is cast next
    AttributeHelper values;
    // [0]: physical attacks, [1]: stratagems; taken: factor for the damage that the hero takes.
    std::array<double, 2> attack{}, defence{}, taken{};
    std::map<int, int> buffs;  // remaining turns by buff
};

class Fight {
public:
    // The attacker is added first. That puts his troops in front in m_troops, which decides who
    // acts first at equal speed.
    Fight(const FightSide& attacker, const FightSide& defender, int64_t time, int rounds)
        : m_rounds(rounds), m_time(time) {
        const int64_t attackerId = attacker.id ? attacker.id : kNobody;
        // The report tells the two sides apart by the owner's id, so the ids must differ.
        const int64_t defenderId = defender.id && defender.id != attackerId ? defender.id : kNobody + 1;
        addSide(*m_report.mutable_attack(), attacker, attackerId, false);
        addSide(*m_report.mutable_defence(), defender, defenderId, true);
        m_report.set_start_time(time / 1000);
        // Drums count only in fights between two lords.
        if (attacker.id && defender.id) m_drums = {attacker.drumLevel, defender.drumLevel};
    }

    msg::MSGReport run() {
        // Fills round 0 with the buffs that are there from the start, before somebody can act.
        prepare();
        for (int round = 1; round <= m_rounds && !isOver(); ++round) {
            m_round = m_report.add_fight();
            m_round->set_round(round);
            // The list also contains the fallen, and a hero can fall after it was made. That's why
            // both life and the end of the fight are checked again right before each turn.
            for (Troops* troops : turns()) {
                if (troops->isAlive() && !isOver()) turn(*troops, round);
            }
        }
        // If both sides still stand when the rounds are used up, the defender wins; the attacker
        // has to clear the field. A defender whose heroes have all fallen loses even if he has a
        // wall, because isStanding() doesn't count it.
        const bool attackers = isStanding(false), defenders = isStanding(true);
        m_report.set_state(static_cast<int>(!attackers && !defenders ? BattleResult::kPerishTogether
                                            : defenders              ? BattleResult::kDefenderVictory
                                                                     : BattleResult::kAttackerVictory));
        // The last turn has already added kPause, which is replaced by kAftermath here. Adding 999
        // rounds up to full seconds: a start at 10500 ms and one turn of 2000 ms give 13499 / 1000
        // = 13.
        m_report.set_end_time((m_time - kPause + kAftermath + 999) / 1000);
        m_report.mutable_attack()->set_force_num_result(forceOf(false));
        m_report.mutable_defence()->set_force_num_result(forceOf(true));
        return m_report;
    }

    // Called by SearchTargetHelper. The wall and the beasts are not included.
    const std::map<int, Troops*>& getAllTroops(bool isEnemy) const { return m_sides[isEnemy]; }

private:
    void addSide(msg::msgfightplayer& side, const FightSide& info, int64_t id, bool isEnemy) {
        side.set_id(id);
        side.set_name(info.name);
        side.set_level(info.level);
        side.set_icon(info.icon);
        side.set_object_id(info.armyId);
        side.add_drum_data()->set_level(info.drumLevel);
        for (const auto& [name, value] : info.notes) {
            side.add_reserve_key(name);
            side.add_reserve_value(value);
        }
        for (const FightHero& hero : info.heroes) addTroops(side, hero, id, isEnemy);
        // Just the defender gets a wall. It comes after the heroes, so a hero with the same speed
        // acts before it.
        if (isEnemy && info.wallHp > 0)
            addTroops(side, {.heroId = kWall, .pos = kWallSoilderIndex, .level = info.level, .hp = info.wallHp}, id,
                      true);
        // A beast whose rows are missing doesn't fight.
        if (info.beastId > 0) runGuarded([&] { addTroops(side, beastOf(info), id, isEnemy); });
        // Must follow the calls of addTroops(), as it sums up the troops present now. The wall
        // counts, the beast doesn't.
        side.set_force_num_init(forceOf(isEnemy));
        double speed = 0;
        // m_sides holds neither the wall nor the beast, so they add nothing to the speed of the
        // side.
        for (const auto& [pos, troops] : m_sides[isEnemy]) speed += troops->values.getAttr(kFirst);
        side.set_speed(static_cast<int64_t>(speed));
    }

    // Builds a card for the beast so that it can go through addTroops() like a hero. Its
    // attributes come from its own tables for level and star.
    static FightHero beastOf(const FightSide& side) {
        const auto& row = *MythicalAnimalsAttributeConfig::find(side.beastId);
        const int skill = MythicalAnimalsStarConfig::of(row.id, side.beastStar)->skill_id;
        FightHero beast{.heroId = row.id,
                        .pos = kBeastPos,
                        .level = side.beastLevel,
                        .star = side.beastStar,
                        .skill = SkillConfig::find(skill)->id};
        for (const auto& [id, amount] : BeastWorth::ofBeast(row, side.beastLevel, side.beastStar))
            beast.values.addAttr(id, amount);
        return beast;
    }

    void addTroops(msg::msgfightplayer& side, const FightHero& hero, int64_t owner, bool isEnemy) {
        const auto isTaken = [&](const auto& other) {
            return other->isEnemy == isEnemy && (other->card.heroId == hero.heroId || other->card.pos == hero.pos);
        };
        // Hero ids and places must be unique within a side: targets in the report are named by
        // hero id and owner, and m_sides is keyed by place. Of two cards that clash the first one
        // stays, and the second is dropped silently. Heroes with no soldiers left are skipped as
        // well.
        if (hero.heroId <= 0 || hero.pos < 1 || hero.share <= 0 || std::ranges::any_of(m_troops, isTaken)) return;
        // The objects live behind unique_ptr, so the pointers in m_sides stay valid when the
        // vector grows.
        Troops& troops = *m_troops.emplace_back(std::make_unique<Troops>(hero, isEnemy, owner));
        // Being in m_sides makes a card a possible target and lets it keep its side standing. The
        // wall and the beasts stay out, so they can act but not be attacked.
        if (hero.pos < kWallSoilderIndex) m_sides[isEnemy][hero.pos] = &troops;
        auto& card = *side.add_card_list();
        card.set_card_type(hero.heroId);
        card.set_card_id(static_cast<int64_t>(m_troops.size()));
        card.set_owner_id(owner);
        card.set_level(hero.level);
        card.set_init_pos(hero.pos);
        card.set_star_level(hero.star);
        // courseOf() starts from this number, so it must be the soldiers who are present and not
        // the full strength.
        card.set_force_num(troops.hp);
        card.set_init_anger(troops.anger);
        card.set_quality(troops.card.quality);
        card.set_force_type(troops.card.forceType);
        card.set_force_type_level(hero.forceLv);
        card.set_fight_card_type(troops.isBeast());
    }

    int64_t forceOf(bool isEnemy) const {
        int64_t force = 0;
        for (const auto& troops : m_troops) force += troops->isEnemy == isEnemy && !troops->isBeast() ? troops->hp : 0;
        return force;
    }
    // Looks at heroes alone: a side whose heroes have all fallen is beaten, even if its wall or
    // beast could still act.
    bool isStanding(bool isEnemy) const {
        return std::ranges::any_of(m_sides[isEnemy], [](const auto& entry) { return entry.second->isAlive(); });
    }
    bool isOver() const { return !isStanding(false) || !isStanding(true); }

    std::vector<Troops*> turns() const {
        std::vector<Troops*> order;
        for (const auto& troops : m_troops) order.push_back(troops.get());
        // The sort is stable, so troops with equal speed act in the order in which they were
        // added, with the attacker's before the defender's.
        std::ranges::stable_sort(order, std::greater(),
                                 [](const Troops* troops) { return troops->values.getAttr(kFirst); });
        return order;
    }

    // --- building the report

    msg::MSGFightAction& addAction(const Troops& troops, int skillId, int buffId = 0,
                                   ActionResult result = ActionResult::kTakeEffect) {
        // The action goes to the round that m_round points to, so prepare() or run() must have set
        // it before.
        auto& action = *m_round->add_action_list();
        action.set_card_type(troops.card.heroId);
        action.set_owner_id(troops.ownerId);
        action.set_skill_id(skillId);
        action.set_buff_id(buffId);
        action.set_action_result(static_cast<int>(result));
        action.set_time(m_time);
        return action;
    }
    static msg::MSGActionEffect& addEffect(msg::MSGFightAction& action, int effectId) {
        auto& effect = *action.add_effect_list();
        effect.set_effect_id(effectId);
        effect.set_effect_result(0);
        return effect;
    }
    static msg::MSGActionTarget& addTarget(msg::MSGActionEffect& effect, const Troops& troops, int64_t value,
                                           int64_t final) {
        auto& target = *effect.add_target();
        target.set_target_card_type(troops.card.heroId);
        target.set_target_owner_id(troops.ownerId);
        // Takes the soldiers at the time of this call. Call it after hurt() or heal(); otherwise
        // courseOf() would see the old number and miss the loss.
        target.set_target_card_force_num(troops.hp);
        target.set_effect_value(value);
        target.set_effect_value_final(final);
        target.set_effect_result(0);
        return target;
    }
    // Adds a consequence of a hit to the entry of its target. `troops` is the one affected and
    // `source` the one who caused it. As with addTarget(), the soldiers are read now, so the
    // change must come first.
    static void addReaction(msg::MSGActionTarget& target, EffectType type, const Troops& troops, const Troops& source,
                            int64_t value) {
        auto& anti = *target.add_anti();
        anti.set_target_card_type(troops.card.heroId);
        anti.set_target_owner_id(troops.ownerId);
        anti.set_effect_id(idOf(type));
        anti.set_effect_result(0);
        anti.set_effect_value(value);
        anti.set_target_card_force_num(troops.hp);
        anti.set_source_card_type(source.card.heroId);
        anti.set_source_owner_id(source.ownerId);
    }

    // --- the rules

    // Returns how much the awakened troops of a hero add to an attribute while he fights against `other`.
    static double armGift(const Troops& troops, const Troops& other, int attrId) {
        double sum = 0;
        for (const int id : troops.card.arm) {
            const ArmEffectConfig& effect = *ArmEffectConfig::find(id);
            // Both lists must match: the gift counts if the opponent's troop type and his country
            // are named in the row.
            const bool applies = std::ranges::count(effect.arm_type, other.card.forceType) > 0 &&
                                 std::ranges::count(effect.country, other.country) > 0;
            for (const auto& [given, amount] : effect.num) sum += applies && given == attrId ? amount : 0;
        }
        return sum;
    }
    // Returns a factor for the damage that `troops` does to `other`.
    double edgeOf(const Troops& troops, const Troops& other) const {
        constexpr double kEdge = 0.15, kDrumEdge = 0.005;  // kDrumEdge: for each level above the enemy's drum
        const bool isStronger = beatenBy(troops.card.forceType) == other.card.forceType;
        // A lower drum brings no disadvantage, since the difference is cut off at 0.
        const int drum = std::max(0, m_drums[troops.isEnemy] - m_drums[other.isEnemy]);
        // The bonuses of one kind are added and the kinds multiplied. A better troop type and a
        // drum that is 10 levels higher, without gifts, give 1.15 * 1.05 = 1.2075.
        return (1 + (isStronger ? kEdge : 0) + armGift(troops, other, kBothDamageAddRatio)) *
               (1 - armGift(other, troops, kBothDamageReduceRatio)) * (1 + drum * kDrumEdge);
    }

    // Computes the damage without applying it; hurt() does that. `ratio` carries the share of the
    // skill and the factor of a critical hit. The other factors are luck from 0.9 to 1.1, the
    // pace, the edge over the opponent, his reductions and a possible block.
    int64_t damageOf(const Troops& attacker, const Troops& target, bool isMagic, double ratio) const {
        const double attack = attacker.attack[isMagic];
        double luck = randomBetween(90, 110) / 100.0 * kPace * edgeOf(attacker, target) * target.taken[isMagic];
        if (happens(kBlockChance + target.values.getAttr(kDamageBlockRatio)))
            luck *= std::max(kMinTaken, 1 - kBlocked - target.values.getAttr(kDamageBlockPercent));
        // The comparison uses the full strength, so a hero who came wounded can have this
        // protection from the start.
        if (target.hp < target.card.hp / 2) luck *= 1 - target.shareOf(Charm::kLastStand);
        // At least a fifth of the attack gets through, however high the defence is: 1000 against
        // 900 counts as 200 and not 100. The next line makes sure that an attack costs at least
        // one soldier.
        const double damage = std::max(attack - target.defence[isMagic], attack * 0.2);
        return std::max<int64_t>(1, static_cast<int64_t>(damage * ratio * luck));
    }
    // Decides by chance whether an attack is a critical hit. Returns the factor for its damage, which is 1 for a normal
    // hit.
    static double drawCrit(const Troops& troops, const std::vector<Troops*>& targets) {
        const AttributeHelper &own = troops.values, &other = targets.front()->values;
        // An attack on several targets draws once, and the first target's defence decides for the
        // rest. The list must not be empty.
        const double chance = kCritChance + own.getAttr(kCritRatio) - other.getAttr(kDefenceCritRatio);
        return happens(chance) ? std::max(1.0, kCritDamage + own.getAttr(kBurstBonus) - other.getAttr(kBurstRelief))
                               : 1;
    }
    // Applies an attack to one of its targets, which can be immune or avoid the damage.
    msg::MSGActionTarget& hit(msg::MSGActionEffect& effect, const Troops& troops, Troops& target, bool isMagic,
                              double ratio) const {
        if (target.has(kImmune)) {
            auto& entry = addTarget(effect, target, 0, target.hp);
            entry.set_effect_result(static_cast<int>(ActionResult::kTargetWuDi));
            return entry;
        }
        const Means& by = kMeans[isMagic];
        const bool isAvoided =
            happens(kAvoidChance + target.values.getAttr(by.avoid) - troops.values.getAttr(by.reach));
        const int64_t damage = isAvoided ? 0 : hurt(target, damageOf(troops, target, isMagic, ratio));
        auto& entry = addTarget(effect, target, damage, target.hp);
        if (isAvoided) addReaction(entry, isMagic ? EffectType::kPenetrate : EffectType::kDodge, target, troops, 0);
        return entry;
    }
    // Returns the soldiers really lost, which can't be more than the target has: a damage of 500
    // against 120 soldiers returns 120. So hp doesn't fall below 0.
    static int64_t hurt(Troops& troops, int64_t damage) {
        if (troops.has(kImmune)) return 0;
        damage = std::min(damage, troops.hp);
        troops.hp -= damage;
        return damage;
    }
    // The healer's bonus raises the amount, and the target's limit cuts off hp. The returned
    // amount is the one before that cut; the count of soldiers in the report entry shows what
    // became of it.
    static int64_t heal(Troops& troops, double amount, const Troops& healer) {
        const auto healed = static_cast<int64_t>(amount * (1 + healer.values.getAttr(kHpAddRatio)));
        troops.hp = std::min(troops.max, troops.hp + healed);
        return healed;
    }

    void prepare() {
        m_round = m_report.add_prepare();
        m_round->set_round(0);
        for (const auto& troops : m_troops) {
            for (const int buff : troops->card.buffs) {
                // These buffs come with the card and not from one of the hero's skills, so they
                // share a fixed skill id.
                auto& action = addAction(*troops, kPassiveSkill);
                putBuff(addEffect(action, idOf(EffectType::kAddBuff)), *troops, buff);
            }
            for (const int id : troops->card.skills) {
                const auto skill = SkillConfig::find(id);
                if (!skill || skill->skill_type != SkillConfig::Type::kPassive || skill->buffId.empty()) continue;
                auto& action = addAction(*troops, id);
                for (const int buff : skill->buffId)
                    putBuff(addEffect(action, idOf(EffectType::kAddBuff)), *troops, buff);
            }
        }
        // Without buffs there is no round 0 in the report. m_round isn't used again until run()
        // points it to the next round.
        if (m_round->action_list().empty()) m_report.clear_prepare();
    }

    // A fallen hero gets no buff. One who already has the buff keeps its remaining turns, because
    // emplace doesn't replace an entry.
    static void putBuff(msg::MSGActionEffect& effect, Troops& troops, int buff) {
        if (!troops.isAlive()) return;
        addTarget(effect, troops, buff, buff);
        // The minimum of one turn matters for rows without a duration; tickBuffs() removes such a
        // buff on the hero's next turn.
        troops.buffs.emplace(buff, std::max(1, buffOf(buff).last_round_num));
    }

    void turn(Troops& troops, int round) {
        if (troops.isWall()) return volley(troops);
        // A beast acts in the rounds 2, 5, 8 and so on.
        if (troops.isBeast()) return round % 3 == 2 ? roar(troops) : void();
        // Must be read before tickBuffs(), which may remove these buffs. Otherwise a stun of one
        // turn would end before it cost the hero a turn.
        const bool isStunned = troops.has(kStunned), isSilenced = troops.has(kSilenced);
        tickBuffs(troops);
        // A hero who bled to death but had a second life is alive again here and goes on with his
        // turn.
        if (!troops.isAlive()) return;
        const double spring = troops.shareOf(Charm::kSpring);
        if (spring > 0 && troops.hp < troops.max) recover(troops, spring);
        const auto skill = SkillConfig::find(troops.skills.front());
        // If the table lacks the skill at the front, the hero makes an ordinary attack instead.
        const bool wantsSkill = skill && troops.anger >= skill->anger_cost;
        // A stunned hero loses his turn. A silenced one loses just the skill: the failure is
        // recorded, and then he strikes. If he lacks the anger for a skill, silence makes no
        // difference.
        if (isStunned || (isSilenced && wantsSkill)) {
            addAction(troops, wantsSkill ? troops.skills.front() : 1, 0,
                      wantsSkill ? ActionResult::kFailSkillAttack : ActionResult::kFailCommonAttack);
            if (isStunned) return;
        }
        if (wantsSkill && !isSilenced)
            castSkill(troops, *skill);
        else
            strike(troops);
        m_time += kPause;
        // Has to happen before the turn ends, because run() then asks whether a side has fallen. A
        // last hero with a second life would otherwise lose the fight too early.
        reviveFallen();
    }

    // Heals the hero at the beginning of his turn.
    void recover(Troops& troops, double share) {
        auto& effect = addEffect(addAction(troops, 0, kHealing), buffOf(kHealing).effect_id);
        const int64_t healed = heal(troops, static_cast<double>(troops.card.hp) * share, troops);
        addTarget(effect, troops, healed, troops.hp);
    }

    // The map is sorted by buff id, which fixes the order: immunity (1004) runs out before
    // bleeding (1006) takes soldiers, and bleeding comes before healing (1007), so a hero can die
    // before the healing would help him.
    void tickBuffs(Troops& troops) {
        for (auto buff = troops.buffs.begin(); buff != troops.buffs.end();) {
            const int id = buff->first;
            constexpr double kShare = 1.0 / 12;
            if (id == kHealing) recover(troops, kShare);
            if (id == kBleeding) {
                auto& effect = addEffect(addAction(troops, 0, id), buffOf(id).effect_id);
                const int64_t lost = hurt(troops, static_cast<int64_t>(static_cast<double>(troops.card.hp) * kShare));
                addTarget(effect, troops, lost, troops.hp);
            }
            // After a death the remaining buffs aren't handled in this turn, even if the hero
            // comes back.
            if (!troops.isAlive()) return reviveFallen();
            if (--buff->second > 0) {
                ++buff;
                continue;
            }
            addAction(troops, 0, id, ActionResult::kBuffDisappear);
            // erase returns the next entry; the old iterator is no longer valid.
            buff = troops.buffs.erase(buff);
        }
    }

    // One ordinary attack and its consequences, in a fixed order: anger, then at most one
    // reaction, then a possible second blow.
    void strike(Troops& troops) {
        const auto targets =
            SearchTargetHelper::search(TargetSearchType::kOtherSideSingle, troops.getX(), troops.getY(), *this);
        if (targets.empty()) return;
        Troops& target = *targets.front();
        const double crit = drawCrit(troops, targets);
        auto& effect = addEffect(addAction(troops, 1), idOf(crit > 1 ? EffectType::kCrit : EffectType::kCommonAttack));
        auto& entry = hit(effect, troops, target, false, crit);
        // Against an immune target the attacker gains no anger, and there is neither a reaction
        // nor a second blow.
        if (entry.effect_result() != 0) return;
        const int64_t damage = entry.effect_value();
        if (troops.anger < kMaxAnger) {
            ++troops.anger;
            addReaction(entry, EffectType::kEffectAttackAddAnger, troops, troops, 1);
        }
        // At most one of the three happens, since the later chances are drawn if the earlier ones
        // fail. With damage done and the target alive, that is 10% for the first, 0.9 * 10% = 9%
        // for the second and 0.81 * 15%, about 12%, for the third.
        if (damage > 0 && happens(0.1)) {
            const int64_t thrown = hurt(troops, damage / 4);
            addReaction(entry, EffectType::kReboundDamage, troops, target, thrown);
        } else if (damage > 0 && happens(0.1)) {
            const int64_t drunk = heal(troops, static_cast<double>(damage) / 4, troops);
            addReaction(entry, EffectType::kPuGongXiXue, troops, target, drunk);
        } else if (target.isAlive() && happens(0.15)) {
            const int64_t countered = hurt(troops, damageOf(target, troops, false, 0.7));
            addReaction(entry, EffectType::kFightBack, troops, target, countered);
        }
        // The attacker may have died from thrown back damage or a counterattack, so both are
        // checked again. The second blow calls damageOf() directly: it can be blocked but not
        // avoided, and it brings no anger.
        if (troops.isAlive() && target.isAlive() && troops.has(kCombo) && happens(0.5)) {
            m_time += kPause;
            auto& combo = addEffect(addAction(troops, 0, kCombo), buffOf(kCombo).effect_id);
            const int64_t again = hurt(target, damageOf(troops, target, false, 0.8));
            addTarget(combo, target, again, target.hp);
        }
    }

    // Casts the skill at the front of the hero's list. turn() has made sure that he has enough
    // anger for it.
    void castSkill(Troops& troops, const SkillConfig& skill) {
        const auto rule = skill.damage_target_id;
        const bool isMagic = skill.herooo == DamageType::kMagicDamage;
        // Relies on the order of the enum: the rules for the caster's own side must lie between
        // these two values, and those for enemies outside.
        const bool isOwn = rule >= TargetSearchType::kSelfSideMyself && rule <= TargetSearchType::kSelfSideFrontRow;
        const auto targets = SearchTargetHelper::search(rule, troops.getX(), troops.getY(), *this);
        const double crit = isOwn || targets.empty() ? 1 : drawCrit(troops, targets);
        const auto type = isOwn      ? EffectType::kMagTreat
                          : crit > 1 ? EffectType::kCrit
                          : isMagic  ? EffectType::kMagAttack
                                     : EffectType::kPhyAttack;

        auto& action = addAction(troops, skill.id);
        auto& effect = addEffect(action, idOf(type));
        // Targets who were healed or lost soldiers. Those who avoided the attack or were immune
        // are left out and so don't get the buffs below.
        std::vector<Troops*> reached;
        for (Troops* target : targets) {
            if (isOwn) {
                // Healing grows with the caster's attack for stratagems, even if the skill is a
                // physical one.
                const int64_t healed = heal(*target, troops.attack[true] * skill.share, troops);
                addTarget(effect, *target, healed, target->hp);
                reached.push_back(target);
            } else if (hit(effect, troops, *target, isMagic, skill.share * crit).effect_value() > 0) {
                reached.push_back(target);
            }
        }
        for (const int id : skill.buffId) {
            const BuffConfig& buff = buffOf(id);
            const bool isHelp = buff.buff_or_debuff == 1;
            auto& added = addEffect(action, idOf(EffectType::kAddBuff));
            // A helpful buff of an attack goes to the attacker himself.
            if (isHelp && !isOwn) {
                putBuff(added, troops, id);
                continue;
            }
            for (Troops* target : reached) {
                // The treasure lowers the chance for harmful buffs alone: a chance of 0.5 and a
                // share of 0.4 give 0.5 * 0.6 = 0.3.
                const double chance = buff.trigger_ratio * (isHelp ? 1 : 1 - target->shareOf(Charm::kPurity));
                if (!target->has(id) && happens(chance)) putBuff(added, *target, id);
            }
        }
        troops.anger -= skill.anger_cost;
        // The skill goes to the end of the list, so the hero's skills take turns: 1, 2, 3 becomes
        // 2, 3, 1. After a failed or unaffordable cast the order stays.
        std::ranges::rotate(troops.skills, troops.skills.begin() + 1);
        addTarget(addEffect(action, idOf(EffectType::kReduceAnger)), troops, skill.anger_cost, troops.anger);
    }

    // The soldiers on the city wall shoot at up to two heroes.
    void volley(Troops& wall) {
        auto& effect = addEffect(addAction(wall, wall.skills.front()), idOf(EffectType::kCommonAttack));
        // The search starts from row 1, column 2 of the defender's side, as the wall has no place
        // of its own in the formation.
        for (Troops* target : SearchTargetHelper::search(TargetSearchType::kOtherSideRandomTwo, 1, 2, *this)) {
            const double share = arrowsTakenBy(target->card) / 15;
            // The arrows ignore defence, blocks and dodging; immunity still helps through hurt().
            // A hero with a full strength of 3000 and siege cars, without gifts, loses 3000 * 0.85
            // / 15 + 1 = 171 soldiers. The 1 keeps the loss above zero for tiny troops.
            const int64_t damage = hurt(*target, std::llround(static_cast<double>(target->card.hp) * share) + 1);
            addTarget(effect, *target, damage, target->hp);
        }
        m_time += kPause;
        reviveFallen();
    }

    // Hits the living heroes of the other side, without critical hits. The beast's skill costs no
    // anger and isn't rotated, so it stays the same.
    void roar(Troops& beast) {
        const SkillConfig& skill = *SkillConfig::find(beast.skills.front());
        auto& effect = addEffect(addAction(beast, skill.id), idOf(EffectType::kMonsterDamage));
        for (const auto& [pos, target] : m_sides[!beast.isEnemy]) {
            if (!target->isAlive()) continue;
            const bool isMagic = skill.herooo == DamageType::kMagicDamage;
            hit(effect, beast, *target, isMagic, skill.share);
        }
        m_time += 2 * kPause;
        reviveFallen();
    }

    // Goes through both sides, since an attacker can fall in his own turn as well. The buff is
    // removed after use, so it brings a hero back once.
    void reviveFallen() {
        for (const auto& troops : m_troops) {
            if (troops->isAlive() || !troops->has(kSecondLife)) continue;
            auto& effect = addEffect(addAction(*troops, 0, kSecondLife), buffOf(kSecondLife).effect_id);
            // With a full strength of 1000 and no bonus, 301 soldiers return. The 1 lets even the
            // smallest troops come back with a soldier. For worn heroes the limit in heal() can
            // make it fewer.
            const int64_t hp = heal(*troops, static_cast<double>(troops->card.hp) * 0.3 + 1, *troops);
            addTarget(effect, *troops, hp, troops->hp);
            addAction(*troops, 0, kSecondLife, ActionResult::kBuffDisappear);
            troops->buffs.erase(kSecondLife);
            m_time += kPause;
        }
    }

    // Skill id in the report for buffs that a card brings along.
    static constexpr int kPassiveSkill = 60012;

    msg::MSGReport m_report;
    // Points into m_report to the round being written.
    msg::MSGFightRound* m_round = nullptr;
    std::vector<std::unique_ptr<Troops>> m_troops;
    // Heroes by place, indexed with isEnemy: [0] is the attacker. m_troops owns the objects.
    std::map<int, Troops*> m_sides[2];
    std::array<int, 2> m_drums{};  // levels of the drums, of the attacker and the defender
    const int m_rounds;
    int64_t m_time;  // time of the next action in milliseconds
};

// The map is sorted by id and ids rise, so its first entry is the oldest report.
std::map<int64_t, msg::MSGReport>& reports() {
    static std::map<int64_t, msg::MSGReport> kept;
    return kept;
}
// The id of the last report. Ids are never reused, because the clients store which reports the player has read.
struct ReportNumbers {
    int64_t last = 0;
    SAVED_AS("ReportNumbers", last);
};

}  // namespace

void FightHero::add(const AttributeMap& given) { HeroWorth::add(values, given, level); }

AttributeHelper FightHero::worth() const {
    // A card that brings its own maximum of soldiers is complete, and its values are taken as they
    // are. Otherwise they come from the tables, and a hero unknown there gets 100 for each basic
    // value.
    if (values.getStored(kMaxHp) > 0) return values;
    if (const auto row = HeroConfig::find(heroId)) {
        constexpr int kMaxStars = HeroUtil::kMaxStarLv * HeroUtil::kPhases;
        return HeroWorth::valuesOf(*row, level, quality > 0 ? quality : row->quality, std::clamp(star, 0, kMaxStars));
    }
    AttributeHelper plain;
    for (const int stat : kBaseStats) plain.addAttr(stat, 100);
    return plain;
}

int64_t FightHero::maxSoldiers() const {
    // A number given directly wins over the one computed from the attributes; the latter is
    // rounded down.
    return hp > 0 ? hp : static_cast<int64_t>(worth().getAttr(kMaxHp) * strength * men);
}

// Returns the factor for the arrows of the wall. Gifts multiply instead of adding up: siege cars
// and a gift of 0.2 leave 0.85 * 0.8 = 0.68. volley() passes the card from Troops, whose troop
// type is already filled in.
double arrowsTakenBy(const FightHero& hero) {
    double taken = hero.forceType == SoilderType::kSapperCar ? 0.85 : 1;
    for (const int id : hero.arm) {
        const ArmEffectConfig& effect = *ArmEffectConfig::find(id);
        for (const auto& [attrId, amount] : effect.num) taken *= effect.if_wall_take ? 1 - amount : 1;
    }
    return taken;
}

// Runs the whole fight at once, gives the report its id, stores it and returns a copy. Later
// changes to the returned report don't reach the stored one.
msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, const FightPlace& place) {
    msg::MSGReport report = Fight(attacker, defender, World::instance().now() + place.delay, place.rounds).run();
    // A reference, so that raising the number changes the state itself and not a local copy.
    int64_t& last = World::instance().states.get<ReportNumbers>().last;
    // The number must not fall behind a stored report. Otherwise an id could appear twice and
    // overwrite that report.
    if (!reports().empty()) last = std::max(last, reports().rbegin()->first);
    report.set_id(++last);
    report.set_city_id(place.cityId);
    report.set_type(place.type);
    // Places change hands just when the attacker wins. The same number is noted for both sides,
    // positive for the attacker and negative for the defender.
    if (place.gain > 0 && report.state() == static_cast<int>(BattleResult::kAttackerVictory)) {
        const auto note = [](msg::msgfightplayer& side, int places) {
            side.add_reserve_key("uprankid");
            side.add_reserve_value(std::to_string(places));
        };
        note(*report.mutable_attack(), place.gain);
        note(*report.mutable_defence(), -place.gain);
    }
    constexpr size_t kMax = 2000;
    // Makes room before the new report is inserted, so the map doesn't grow beyond kMax.
    if (reports().size() >= kMax) reports().erase(reports().begin());
    return reports()[report.id()] = report;
}

// The skills raise the sum by a share, and the result is rounded down. A hero without a row counts
// with a coefficient of 1.
int64_t FightHero::power() const {
    const auto row = HeroConfig::find(heroId);
    const AttributeHelper known = worth();
    const double sum = fightPowerOf([&](int id) { return known.getAttr(id); }, row ? row->fight_coefficient : 1);
    return std::llround(std::floor(sum * (1 + HeroWorth::ofSkills(skills, level).power)));
}

namespace {
struct Course {
    std::map<int64_t, int64_t> men;  // remaining soldiers by hero
    int64_t lost = 0;                // all losses, including soldiers who were healed later
};
// Follows the losses of one side through all actions of the report.
Course courseOf(const msg::MSGReport& report, const msg::msgfightplayer& side) {
    Course course;
    for (const auto& card : side.card_list()) course.men[card.card_type()] = card.force_num();
    const auto follow = [&](const auto& target) {
        if (target.target_owner_id() != side.id()) return;
        int64_t& men = course.men[target.target_card_type()];
        // A rise through healing counts as 0 here, so it doesn't make up for earlier losses.
        course.lost += std::max<int64_t>(0, men - target.target_card_force_num());
        men = target.target_card_force_num();
    };
    for (const auto& round : report.fight()) {
        for (const auto& action : round.action_list()) {
            for (const auto& effect : action.effect_list()) {
                for (const auto& target : effect.target()) {
                    follow(target);
                    for (const auto& anti : target.anti()) follow(anti);
                }
            }
        }
    }
    return course;
}
}  // namespace

// Can be more than the soldiers the defender started with, because healed soldiers can be lost
// again.
int64_t damageOf(const msg::MSGReport& report) { return courseOf(report, report.defence()).lost; }

std::map<int, double> sharesLeft(const msg::MSGReport& report, const FightSide& side) {
    const bool isAttacker = report.attack().id() == (side.id ? side.id : kNobody);
    const auto men = courseOf(report, isAttacker ? report.attack() : report.defence()).men;
    std::map<int, double> shares;
    // The shares refer to the full strength and not to the start of this fight: a hero who came
    // with 500 of 1000 and has 200 left gets 0.2. That's the scale in which Troops reads
    // FightHero::share.
    for (const FightHero& hero : side.heroes)
        shares[hero.heroId] = static_cast<double>(valueIn(men, hero.heroId)) / static_cast<double>(hero.maxSoldiers());
    return shares;
}

// Replaces the shares instead of multiplying them, so a second call with the same report changes
// nothing more. A hero left with a share of 0 is skipped by addTroops() in his next fight.
void takeLosses(FightSide& side, const msg::MSGReport& report) {
    const std::map<int, double> left = sharesLeft(report, side);
    for (FightHero& hero : side.heroes) hero.share = valueIn(left, hero.heroId);
}

// Leaves out the rounds with their actions and gives just their number, which keeps the message
// small.
msg::MSGReportSimple summaryOf(const msg::MSGReport& report) {
    msg::MSGReportSimple summary;
    summary.set_id(report.id());
    summary.set_state(report.state());
    *summary.mutable_attack() = report.attack();
    *summary.mutable_defence() = report.defence();
    summary.set_city_id(report.city_id());
    summary.set_type(report.type());
    summary.set_start_time(report.start_time());
    summary.set_end_time(report.end_time());
    summary.set_roundcount(report.fight_size());
    return summary;
}

// Refers to the live map: fight() adds to it and drops the oldest report when it is full, so copy
// a report that you need for longer.
const std::map<int64_t, msg::MSGReport>& fightReports() { return reports(); }
