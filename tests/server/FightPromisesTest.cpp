/*
 * Finds out by playing fights whether the configured attributes and skills do anything. The broad
 * tests turn ten fights into one string of remaining soldiers and compare the strings: equal
 * strings mean that a change had no effect. This works only because the random numbers are fixed
 * for each fight. The other tests read single actions or totals from a report to check targets,
 * order, immunity and healing.
 */
#include <fmt/format.h>

#include <map>
#include <set>

#include "ServerTest.h"
#include "battle/Fight.h"
#include "platform/Random.h"
#include "proto/Fight.pb.h"
#include "shared/battle/AttrInfo.h"
#include "shared/battle/AttributeHelper.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

// The texts of attributes and skills must be true in fights. If two texts contain different numbers, their fights must
// differ, too.

namespace {

constexpr int kLevel = 60;

// Takes the attributes from the hero's table row, so the fights run with realistic values. The row
// is dereferenced without a check, so each id must exist in the table.
FightSide lineUp(int64_t id, std::initializer_list<int> heroes) {
    FightSide side{.id = id, .name = "lord", .level = kLevel};
    for (const int heroId : heroes) {
        const HeroConfig& row = *HeroConfig::find(heroId);
        const int pos = static_cast<int>(side.heroes.size()) + 1;
        side.heroes.push_back({.heroId = heroId,
                               .pos = pos,
                               .level = kLevel,
                               .values = HeroWorth::valuesOf(row, kLevel, row.quality, 0),
                               .men = 4});  // longer fights, so that effects with a small chance happen
        // Some attributes only raise these two, so they must not be 0.
        side.heroes.back().add({{AttrType::kAdditionalPhyDamage, 200}, {AttrType::kAdditionalPlanDamage, 200}});
    }
    return side;
}

// Plays ten fights with fixed random numbers. Returns the remaining soldiers after each effect.
std::string courseWith(const std::function<void(FightHero&)>& change) {
    std::string course;
    for (unsigned seed = 1; seed <= 10; ++seed) {
        // Each call has to meet the same random numbers. Otherwise two courses could differ by
        // chance, and an attribute without effect would go unnoticed.
        randomSource().seed(seed);
        FightSide own = lineUp(1, {10001, 10003, 10004, 10152}), others = lineUp(2, {10151, 10052, 10154, 10102});
        // Without this value on the other side, an attribute that merely counters it would leave
        // the course unchanged.
        for (FightHero& hero : others.heroes) hero.add({{AttrType::kPenetrate, 0.3}});
        for (FightHero& hero : own.heroes) change(hero);
        const msg::MSGReport report = fight(own, others);
        for (const auto& round : report.fight()) {
            for (const auto& action : round.action_list()) {
                for (const auto& effect : action.effect_list()) {
                    // An entry looks like "10151:1200 ". An effect that isn't about soldiers
                    // becomes visible only when it later changes these numbers.
                    for (const auto& target : effect.target())
                        course += std::to_string(target.target_card_type()) + ":" +
                                  std::to_string(target.target_card_force_num()) + " ";
                }
            }
        }
    }
    return course;
}

// Collects the numbers in front of percent signs as text: "12.5% and 30%" gives "12.5" and "30".
// As the result is a set, order and repetition don't matter.
std::set<std::string> percentagesIn(const std::string& text) {
    std::set<std::string> found;
    for (size_t end = text.find('%'); end != std::string::npos; end = text.find('%', end + 1)) {
        // Goes back from the sign to the last character that can't belong to a number. If the text
        // begins with the number, the search returns npos, and adding 1 gives 0, the correct
        // start.
        const size_t begin = text.find_last_not_of("0123456789.", end - 1) + 1;
        found.insert(text.substr(begin, end - begin));
    }
    return found;
}

}  // namespace

TEST_F(ServerTest, EachAttributeChangesFights) {
    const std::map<int, const char*> exceptions = {
        {AttrType::kHp, "the current soldiers; bonuses raise the maximum instead"},
        {AttrType::kIsImmuneDebuff, "a state"},
        {AttrType::kIsImmuneDamage, "a state"},
        {AttrType::kIsCanCommonAttack, "a state"},
        {AttrType::kIsCanCastSkill, "a state"},
        {AttrType::kIsCanRecoverAnger, "a state"},
        {AttrType::kPhyDamageValue, "a state"},
        {AttrType::kMagicDamageValue, "a state"},
    };
    const std::string plain = courseWith([](FightHero&) {});
    for (const AttrInfo& row : AttrInfo::rows()) {
        // Fights don't use the attributes against single troop types. ArmEffectConfig contains such advantages.
        if (exceptions.contains(row.id) || row.id >= AttrType::kToArmy1DamegeRatio) continue;
        // A ratio of 40 would be 4000 %, and 0.2 added to an absolute value could disappear in
        // rounding, so each kind gets its own amount.
        const double amount = row.valueType == ValueType::kPercent ? 0.2 : 40;
        EXPECT_NE(courseWith([&](FightHero& hero) { hero.add({{row.id, amount}}); }), plain) << row.id << row.name;
    }
}

TEST_F(ServerTest, SkillsWithDifferentTextsHaveDifferentEffects) {
    const std::map<int, const char*> exceptions = {
        {3003, "not a hero's skill: the emperor grants it to a lord for a match"},
    };
    std::map<std::string, const SkillConfig*> known;
    for (const SkillConfig& row : SkillConfig::rows()) {
        if (exceptions.contains(row.id)) continue;
        // A passive skill is added to the learned ones, while any other replaces the skill that
        // the hero casts. All four heroes of the side get it.
        const std::string course = courseWith([&](FightHero& hero) {
            if (row.skill_type == SkillConfig::Type::kPassive)
                hero.skills = {row.id};
            else
                hero.skill = row.id;
        });
        // If the course is already known, emplace keeps the earlier skill and returns it. For a
        // new course the row is compared with itself, which always succeeds.
        const SkillConfig& same = *known.emplace(course, &row).first->second;
        EXPECT_EQ(percentagesIn(row.desp), percentagesIn(same.desp)) << row.id << " and " << same.id;
    }
}

TEST_F(ServerTest, SkillTextContainsItsPercentage) {
    for (const SkillConfig& row : SkillConfig::rows()) {
        // The format drops trailing zeros and rounding errors, so 0.3 becomes "30" and 0.125
        // becomes "12.5", as in the text.
        if (row.share > 0)
            EXPECT_TRUE(percentagesIn(row.desp).contains(fmt::format("{:g}", 100 * row.share))) << row.id;
    }
}

// These skills compare the base stats. A high attack from equipment doesn't count.
TEST_F(ServerTest, SkillsTargetHighestBaseStatNotHighestAttack) {
    constexpr int kArmed = 10151, kGifted = 10154;
    // One opponent gets a huge attack and another a high base stat. The skill has to choose the
    // second one.
    for (const auto& [skill, stat, attack] : {std::tuple{1054, AttrType::kPower, AttrType::kPhyAttack},
                                              {1011, AttrType::kIntelligence, AttrType::kMagicAttack}}) {
        FightSide own = lineUp(1, {10001}), others = lineUp(2, {kArmed, 10052, kGifted});
        own.heroes.front().skill = skill;
        own.heroes.front().men = 1000000;
        for (FightHero& hero : others.heroes) {
            hero.men = 100;
            if (hero.heroId == kArmed) hero.add({{attack, 100000}});
            if (hero.heroId == kGifted) hero.add({{stat, 1000}});
        }
        std::set<int64_t> struck;
        const msg::MSGReport report = fight(own, others);
        for (const auto& round : report.fight()) {
            for (const auto& action : round.action_list()) {
                // Skips other skills, and turns in which the hero couldn't cast this one.
                if (action.skill_id() != skill || action.effect_list().empty()) continue;
                struck.insert(action.effect_list(0).target(0).target_card_type());
            }
        }
        // The set must contain exactly this hero. It would be empty if the skill were never cast,
        // and larger if one cast had begun with somebody else.
        EXPECT_EQ(struck, std::set<int64_t>{kGifted}) << skill;
    }
}

// An immune hero loses no soldiers by hits, by reactions to his own hits, or by bleeding.
TEST_F(ServerTest, ImmuneHeroLosesNoSoldiers) {
    constexpr int kImmune = 1004, kBleeding = 1006;
    for (unsigned seed = 1; seed <= 20; ++seed) {
        randomSource().seed(seed);
        FightSide own = lineUp(1, {10001, 10003, 10004, 10152}), others = lineUp(2, {10151, 10052, 10154, 10102});
        // Both buffs are active together, so the bleeding has to be stopped by the immunity as
        // well.
        for (FightHero& hero : own.heroes) hero.buffs = {kImmune, kBleeding};
        others.wallHp = 5000;
        const msg::MSGReport report = fight(own, others, {.rounds = 1});
        EXPECT_EQ(report.attack().force_num_result(), report.attack().force_num_init()) << seed;
        // Shows that hits really happened. Without it, the check above would also pass in a fight
        // without any damage.
        EXPECT_LT(report.defence().force_num_result(), report.defence().force_num_init()) << seed;
    }
}

TEST_F(ServerTest, HeroesActInOrderOfTheirSpeed) {
    FightSide own = lineUp(1, {10001, 10003}), others = lineUp(2, {10151, 10052});
    double speed = 1000;
    // The speeds are 999, 998, 997 and 996 in this order. It switches between the sides and starts
    // with a second position, so neither side nor position can explain the result.
    for (FightHero* hero : {&others.heroes[1], &own.heroes[0], &others.heroes[0], &own.heroes[1]})
        hero->values.setAttr(AttrType::kFirst, --speed);
    std::vector<int64_t> order;
    // The report is declared in the loop header to keep it alive, because the list of actions is a
    // reference into it.
    for (const msg::MSGReport report = fight(own, others); const auto& action : report.fight(0).action_list()) {
        // Several actions in a row by the same hero count as one turn.
        if (order.empty() || order.back() != action.card_type()) order.push_back(action.card_type());
    }
    EXPECT_EQ(order, (std::vector<int64_t>{10052, 10001, 10151, 10003}));
}

// The text of this skill promises 6 % of the soldiers in each turn.
TEST_F(ServerTest, HealingSkillRestoresShareOfAllSoldiers) {
    constexpr int kSpring = 8546, kHealing = 1007;
    FightSide own = lineUp(1, {10001}), others = lineUp(2, {10151});
    own.heroes[0].skills = {kSpring};
    own.heroes[0].hp = 100'000;
    own.heroes[0].share = 0.5;
    // Makes the hero act first, so the first action is his healing and he hasn't lost any soldiers
    // yet.
    own.heroes[0].values.setAttr(AttrType::kFirst, 1000);
    const msg::MSGReport report = fight(own, others);
    const auto& healed = report.fight(0).action_list(0);
    EXPECT_EQ(std::pair(healed.card_type(), healed.buff_id()), std::pair(int64_t{10001}, int64_t{kHealing}));
    // He has 50,000 of 100,000 soldiers. The 6 % refer to the maximum, which gives 6000 and a new
    // total of 56,000. Based on the current soldiers it would be 3000.
    EXPECT_EQ(healed.effect_list(0).target(0).effect_value(), 6000);
    EXPECT_EQ(healed.effect_list(0).target(0).target_card_force_num(), 56'000);
}
