/*
 * Plays ten fights with fixed seeds, writes down the men left after each blow, and compares such
 * courses. An attribute counts if giving it to the own heroes changes the course. For skills it
 * works the other way round: two that lead to the same course must name the same percentages in
 * their texts.
 */
#include <map>
#include <set>

#include "Battle/AttrInfo.h"
#include "Battle/AttributeHelper.h"
#include "Hero/HeroTables.h"
#include "Hero/HeroWorth.h"
#include "Skill/SkillConfig.h"
#include "StandinTest.h"
#include "battle/Fight.h"
#include "platform/Random.h"
#include "proto/Fight.pb.h"

// What tables promise of fights counts there: two promises with different numbers don't come to the same fights.

namespace {

constexpr int kLevel = 60;

// Places follow the order of the ids, from 1 on. The row is read without a check, so an id has to
// exist in HeroConfig.
FightSide lineUp(int64_t id, std::initializer_list<int> heroes) {
    FightSide side{.id = id, .name = "lord", .level = kLevel};
    for (const int heroId : heroes) {
        const HeroConfig& row = *HeroConfig::find(heroId);
        const int pos = static_cast<int>(side.heroes.size()) + 1;
        side.heroes.push_back({.heroId = heroId,
                               .pos = pos,
                               .level = kLevel,
                               .values = HeroWorth::valuesOf(row, kLevel, row.quality, 0)});
        // What only raises other attributes finds some.
        side.heroes.back().add({{AttrType::kAdditionalPhyDamage, 200}, {AttrType::kAdditionalPlanDamage, 200}});
    }
    return side;
}

// Ten fights with the same luck: who had how many men left after each blow.
std::string courseWith(const std::function<void(FightHero&)>& change) {
    std::string course;
    for (unsigned seed = 1; seed <= 10; ++seed) {
        // Seeded anew before each fight, so that a change which uses up more or less luck in one
        // fight doesn't shift the next, and equal settings give equal courses.
        randomSource().seed(seed);
        FightSide own = lineUp(1, {10001, 10003, 10004, 10152}), others = lineUp(2, {10151, 10051, 10102, 10103});
        for (FightHero& hero : own.heroes) change(hero);
        const msg::MSGReport report = fight(own, others);
        for (const auto& round : report.fight()) {
            for (const auto& action : round.action_list()) {
                for (const auto& effect : action.effect_list()) {
                    for (const auto& target : effect.target())
                        course += std::to_string(target.target_card_type()) + ":" +
                                  std::to_string(target.target_card_force_num()) + " ";
                }
            }
        }
    }
    return course;
}

// Takes the digits and dots right before each percent sign: "12.5% more, 8% less" gives 12.5 and
// 8. Being a set, it ignores order and repeats, and a sign without a number adds an empty text.
std::set<std::string> percentagesIn(const std::string& text) {
    std::set<std::string> found;
    for (size_t end = text.find('%'); end != std::string::npos; end = text.find('%', end + 1)) {
        const size_t begin = text.find_last_not_of("0123456789.", end - 1) + 1;
        found.insert(text.substr(begin, end - begin));
    }
    return found;
}

}  // namespace

TEST_F(StandinTest, EachAttributeCountsInFights) {
    const std::map<int, const char*> exceptions = {
        {AttrType::kHp, "the men that are there now; what is given goes to the most"},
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
        // No table gives those against single arms: ArmEffectConfig says what an arm has over others.
        if (exceptions.contains(row.id) || row.id >= AttrType::kToArmy1DamegeRatio) continue;
        // Percentages are kept as fractions, so 0.2 is a fifth; other attributes get 40 points.
        const double amount = row.valueType == ValueType::kPercent ? 0.2 : 40;
        EXPECT_NE(courseWith([&](FightHero& hero) { hero.add({{row.id, amount}}); }), plain) << row.id << row.name;
    }
}

TEST_F(StandinTest, EachSkillDoesWhatItsTextSays) {
    const std::map<int, const char*> exceptions = {
        {3003, "the emperor grants it to a lord, for a match"},
    };
    std::map<std::string, const SkillConfig*> known;
    for (const SkillConfig& row : SkillConfig::rows()) {
        if (exceptions.contains(row.id)) continue;
        const std::string course = courseWith([&](FightHero& hero) {
            if (row.skill_type == SkillConfig::Type::kPassive)
                hero.skills = {row.id};
            else
                hero.skill = row.id;
        });
        // emplace keeps the first skill with a course. For a new course, same is the row itself
        // and the comparison holds of itself; for a known one it is the earlier skill, whose text
        // must then promise the same numbers.
        const SkillConfig& same = *known.emplace(course, &row).first->second;
        EXPECT_EQ(percentagesIn(row.desp), percentagesIn(same.desp)) << row.id << " and " << same.id;
    }
}
