/*
 * Computes a treasure's attributes, skill, highest steps and returned items from the tables for
 * level, refinement and stars. The star row supplies the factor that raises the attributes of the
 * other two tables, and getAllAttributes() then adds the stars' own attributes. The only state is
 * the cache of highest steps.
 */
#include "shared/heroes/FabaoUtil.h"

#include <algorithm>
#include <cmath>

#include "Metadatas/Table.h"
#include "Util/TableAdd.h"
#include "platform/Files.h"

REGISTER_TABLE(MagicWeaponLevelConfig);
REGISTER_TABLE(MagicWeaponRefineConfig);
REGISTER_TABLE(MagicWeaponStartConfig);
REGISTER_TABLE(MagicWeaponShowConfig);

namespace {

// Raises a value by a share. Integers are rounded to integers, other values to two decimals.
double raise(double value, double factor) {
    // For a share of 0.25, 15 becomes 18.75 and is rounded to 19, while 0.15 becomes 0.1875 and is
    // rounded to 0.19.
    const double unit = value == std::ceil(value) ? 1 : 100;
    return std::floor(value * (1 + factor) * unit + 0.5) / unit;
}

// Returns the highest step of a treasure in a table. The steps are consecutive. The results are cached until an update
// replaces the tables.
template <class Config>
int lastStepOf(int itemId) {
    // Each table type has its own cache, because a static variable in a template exists once per
    // instance.
    static FileCache<std::map<int, int>> known;
    // Only the first request for a treasure runs the loop below; later ones find the stored step.
    // If there is no step 1, the result is 0.
    const auto [found, isNew] = known->try_emplace(itemId, 0);
    while (isNew && Config::of(itemId, found->second + 1)) ++found->second;
    return found->second;
}

// Works on a copy of the row's attributes, so the table itself keeps the values without the stars'
// share.
template <class Config>
AttributePairs raisedAttributes(int itemId, int step, int star) {
    const auto row = Config::of(itemId, step);
    AttributePairs list = row ? row->attributes : AttributePairs();
    for (auto& [attrId, value] : list)
        value = raise(value, FabaoUtil::getStarLevelAttributesEnhanciveFactor(itemId, star));
    return list;
}

}  // namespace

AttributePairs FabaoUtil::getLevelAttributeList(int itemId, int level, int star) {
    return raisedAttributes<MagicWeaponLevelConfig>(itemId, level, star);
}
AttributePairs FabaoUtil::getJinglianAttributeList(int itemId, int degree, int star) {
    return raisedAttributes<MagicWeaponRefineConfig>(itemId, degree, star);
}
// Each list is rounded before it is added. With a factor of 0.25, 10 from the level and 10 from
// refinement give 13 + 13 = 26, not 25.
AttributeMap FabaoUtil::getAllAttributes(int itemId, int level, int degree, int star) {
    AttributeMap sum;
    for (const AttributePairs& list :
         {getLevelAttributeList(itemId, level, star), getJinglianAttributeList(itemId, degree, star),
          getStarLevelAttributeList(itemId, star)}) {
        tableAdd(sum, list);
    }
    return sum;
}
// With the fallback of 0, raise() leaves integers as they are but still rounds other values to two
// decimals.
double FabaoUtil::getStarLevelAttributesEnhanciveFactor(int itemId, int star) {
    const auto row = MagicWeaponStartConfig::of(itemId, star);
    return row ? row->factor : 0;
}

AttributePairs FabaoUtil::getStarLevelAttributeList(int itemId, int star) {
    const auto row = MagicWeaponStartConfig::of(itemId, star);
    return row ? row->attributes : AttributePairs();
}
int FabaoUtil::getFabaoSkillId(int itemId, int star) {
    const auto row = MagicWeaponStartConfig::of(itemId, star);
    return row ? row->skill : 0;
}
int FabaoUtil::getFabaoSkillIconId(int itemId, int star) {
    const auto row = MagicWeaponStartConfig::of(itemId, star);
    return row ? row->skill_icon : 0;
}

int FabaoUtil::getFabaoMaxLevel(int itemId) { return lastStepOf<MagicWeaponLevelConfig>(itemId); }
int FabaoUtil::getFabaoMaxRefineDegree(int itemId) { return lastStepOf<MagicWeaponRefineConfig>(itemId); }
int FabaoUtil::getFabaoMaxStarLevel(int itemId) { return lastStepOf<MagicWeaponStartConfig>(itemId); }

// Reports one gain at most: the first attribute id that `star` lacks, otherwise a changed skill. A
// higher value of an attribute that was already there doesn't count. The result is empty if either
// row is missing.
std::optional<FabaoUtil::StarGain> FabaoUtil::getDifferentBetweenStarLevel(int itemId, int star, int nextStar) {
    const auto row = MagicWeaponStartConfig::of(itemId, star);
    const auto next = MagicWeaponStartConfig::of(itemId, nextStar);
    if (!row || !next) return std::nullopt;
    for (const auto& attribute : next->attributes) {
        if (std::ranges::find(row->attributes, attribute.first, &std::pair<int, double>::first) ==
            row->attributes.end())
            return StarGain{.attribute = attribute};
    }
    if (next->skill > 0 && next->skill != row->skill) return StarGain{.skill = next->skill};
    return std::nullopt;
}

// Reads only the row of the reached step in each table and doesn't add up the lower steps. Step 0
// is skipped, even if its row lists returns.
std::map<int, int64_t> FabaoUtil::getRebornReturn(int itemId, int level, int degree, int star) {
    std::map<int, int64_t> sum;
    const auto add = [&sum](const auto& row) {
        if (row) tableAdd(sum, row->returns);
    };
    if (level > 0) add(MagicWeaponLevelConfig::of(itemId, level));
    if (degree > 0) add(MagicWeaponRefineConfig::of(itemId, degree));
    if (star > 0) add(MagicWeaponStartConfig::of(itemId, star));
    return sum;
}
