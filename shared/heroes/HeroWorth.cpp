/*
 * Calculates attribute bonuses from table rows and the levels passed in, without storing anything
 * between calls. ofGrowth() combines the base attributes, the value for the order of action and
 * the star bonuses, and valuesOf() loads them into a helper. Many functions for other sources
 * return maps, which add() can merge into such a helper, scaling growth values by the hero's
 * level. ofBond() reads the helper's current attributes, so its result depends on what was added
 * before.
 */
#include "shared/heroes/HeroWorth.h"

#include <algorithm>
#include <climits>
#include <numeric>

#include "LogError.h"
#include "Metadatas/ArgConfig.h"
#include "Util/TableAdd.h"
#include "shared/battle/AttributeHelper.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/legion/FamilyTables.h"
#include "shared/legion/ScienceTables.h"
#include "shared/territory/TerrTechnConfig.h"

using namespace AttrType;

// ---------------------------------------------------------------- growth

double HeroWorth::growthOf(const HeroConfig& hero, int attrId, int level, double factor) {
    // The factor scales only the growth: base 80, growth 2, level 10 and factor 1.5 give 80 + 30 =
    // 110.
    const auto grown = [&](double base, double growth) {
        return base * HeroUtil::QualityFactor + growth * level * factor;
    };
    switch (attrId) {
        case kPower: return grown(hero.power, hero.power_growth);
        case kChiefValue: return grown(hero.chief, hero.chief_growth);
        case kIntelligence: return grown(hero.Intelligence, hero.Intelligence_growth);
        case kDfs: return grown(hero.resist, hero.resist_growth);
        default: return 0;
    }
}

double HeroWorth::growFactorOf(int quality, int star) {
    const auto row = QualityStarConfig::of(quality, star);
    return row ? row->grow_factor : 0;
}

// The integer division drops a star that is only begun: star value 12 is two full stars and two
// phases, so first_star_growth counts twice.
double HeroWorth::firstOf(const HeroConfig& hero, int level, int star) {
    return hero.first + hero.first_growth * level + star / HeroUtil::kPhases * hero.first_star_growth;
}

AttributeMap HeroWorth::ofGrowth(const HeroConfig& hero, int level, int quality, int star) {
    const auto row = QualityStarConfig::of(quality, star);
    // A hero without this row doesn't grow. He still needs soldiers, because many formulas divide by their number.
    if (!row)
        logError("QualityStarConfig has no row for quality " + std::to_string(quality) + " and star value " +
                 std::to_string(star));
    const double factor = row ? row->grow_factor : 0, extraRatio = row ? row->extra_ratio : 0;
    AttributeMap attr;
    for (size_t i = 0; i < kBaseStats.size(); ++i) {
        const double extra = i < hero.extra_attribute.size() ? hero.extra_attribute[i] : 0;
        attr[kBaseStats[i]] = growthOf(hero, kBaseStats[i], level, factor) + extra * extraRatio;
    }
    attr[kFirst] = firstOf(hero, level, star);
    attr[kAngerValue] = hero.anger;
    // Each full star unlocks one more up_star entry, so star value 4 gives none and 5 gives the
    // first. The amounts are added because an entry may name an attribute that is already set
    // above.
    for (size_t i = 0; i < hero.up_star.size() && i < static_cast<size_t>(star / HeroUtil::kPhases); ++i) {
        if (const auto given = StarUpConfig::find(hero.up_star[i]))
            attr[given->attri_id] += given->value;
        else
            logError(given.getFault());
    }
    return attr;
}

AttributeHelper HeroWorth::valuesOf(const HeroConfig& hero, int level, int quality, int star) {
    AttributeHelper values;
    for (const auto& [id, amount] : ofGrowth(hero, level, quality, star)) values.addAttr(id, amount);
    return values;
}

void HeroWorth::add(AttributeHelper& hero, const AttributeMap& given, int level) {
    for (const auto& [id, amount] : given) hero.addAttr(id, isGrowthValue(id) ? amount * level : amount);
}

// ---------------------------------------------------------------- the hero's other sources

AttributeMap HeroWorth::ofMasters(int strength, int clear) {
    AttributeMap all;
    // A row has four attribute slots, and an id of 0 or less marks an unused one. Both rows may
    // raise the same attribute, so the amounts are summed.
    const auto addRow = [&all](const auto& row) {
        if (!row) return;
        for (const auto& [id, amount] : {row->Attribute1, row->Attribute2, row->Attribute3, row->Attribute4}) {
            if (id > 0) all[id] += amount;
        }
    };
    if (strength > 0) addRow(ReinforcementImpactConfig::findBand(strength));
    if (clear > 0) addRow(AffinationImpactConfig::findBand(clear));
    return all;
}

// The recommended rate comes on top of the general rate: 0.2 and 0.1 would give 0.3. It is added
// once even if the legion list repeats the deputy.
double HeroWorth::deputyShareOf(const HeroConfig& primary, int deputyId) {
    const bool isRecommended = std::ranges::count(primary.legion, deputyId) > 0;
    return ArgConfig::getNumber("subordinate_inherit_rate") +
           (isRecommended ? ArgConfig::getNumber("subordinate_recommend_rate") : 0);
}

AttributeMap HeroWorth::ofTroop(const ArmConfig& troop, const std::array<int, 4>& points) {
    AttributeMap attr;
    for (const int feature : troop.arms_change) {
        if (const auto row = StarUpConfig::find(feature)) attr[row->attri_id] += row->value + row->value2;
    }
    for (size_t i = 0; i < points.size(); ++i) {
        if (points[i] > 0) attr[kBaseStats[i]] += points[i];
    }
    return attr;
}

std::map<int, int64_t> HeroWorth::costOfTroop(int type, int phase, int points) {
    std::map<int, int64_t> cost;
    int before = 0;  // points of the previous phase
    for (int i = 1; i <= phase; ++i) {
        const auto row = ArmConfig::of(type, i);
        if (!row) continue;
        // The sum of arms_progress is the total at the end of a phase, counted from the first
        // phase, and `points` is counted the same way. If phases 1 and 2 end at 40 and 100, then
        // phase 3 with 130 points charges 40, 60 and 30 points, each at the price of its own
        // phase.
        const int reached =
            i == phase ? points : std::accumulate(row->arms_progress.begin(), row->arms_progress.end(), 0);
        tableAdd(cost, row->train_cost, reached - before);
        before = reached;
        // The step to the next phase is paid only for phases that are already completed, not for
        // the current one.
        if (i < phase) tableAdd(cost, row->progress_cost);
    }
    return cost;
}

HeroWorth::Skills HeroWorth::ofSkills(const std::vector<int>& skillIds, int level) {
    constexpr int kBestQuality = 3;
    // Only the quality is kept for a type, so neither the order of the ids nor duplicates change
    // the result.
    std::map<int, int> best;  // the best quality of each skill type
    for (const int id : skillIds) {
        const auto row = PassiveSkillTakeConfig::find(id);
        if (row && row->quality >= 1 && row->quality <= kBestQuality)
            best[row->type] = std::max(best[row->type], row->quality);
    }
    Skills sum;
    for (const PassiveSkillTakeConfig& row : PassiveSkillTakeConfig::rows()) {
        const auto family = best.find(row.type);
        if (family == best.end() || family->second != row.quality) continue;
        sum.power += row.coefficient;
        for (size_t i = 0; i < std::min(row.arg.size(), row.num.size()); ++i)
            sum.attributes[row.arg[i]] += row.num[i] * (row.if_level ? level : 1);
        // Erasing the type ensures that a further row with the same type and quality isn't
        // counted. The first such row in the table wins.
        best.erase(family);
    }
    return sum;
}

double HeroWorth::ofBond(const FetterConfig& bond, const AttributeHelper& hero) {
    return hero.getAttr(bond.attr_id) * (1 + bond.percent) + bond.value;
}

AttributeMap HeroWorth::ofFates(const std::map<int, int>& levels) {
    AttributeMap attr;
    for (const auto& [fateId, level] : levels) {
        const auto row = FatalismNewConfig::find(fateId);
        if (!row || row->attr_id <= 0) continue;
        // An entry is the total for its level, so earlier ones aren't added. With entries 10, 25
        // and 45, level 2 gives 25, and level 9 is capped to give 45.
        const int last = std::min(level, static_cast<int>(row->numeral.size()));
        attr[row->attr_id] += last > 0 ? row->numeral[static_cast<size_t>(last - 1)] : 0;
    }
    return attr;
}

// Unlike in ofFates(), the rewards of all rows up to the level add up. The zeros come first so
// that the base attributes are present even at level 0.
AttributeMap HeroWorth::ofSaint(int level) {
    AttributeMap attr;
    for (const int stat : kBaseStats) attr[stat] = 0;
    for (const SaintLevelConfig& row : SaintLevelConfig::rows()) {
        if (row.id < 1 || row.id > level) continue;
        for (const auto& [stat, value] : row.reward) {
            if (stat >= 1 && stat <= 4) attr[kBaseStats[static_cast<size_t>(stat - 1)]] += value;
        }
    }
    return attr;
}

// ---------------------------------------------------------------- buildings and sciences

AttributeMap HeroWorth::ofBuilding(const TerrBuildConfig& level) {
    AttributeMap attr;
    for (size_t i = 0; i < std::min(level.atrr_id.size(), level.atrr_num.size()); ++i)
        attr[level.atrr_id[i]] += level.atrr_num[i];
    return attr;
}

// Gives nothing unless the technology is military, isn't about range and affects this troop type
// or all types (0). The level itself is the index, so entry 0 is never read, and a level past the
// end gives an empty map.
AttributeMap HeroWorth::ofTechn(const TerrTechnsConfig& techn, int level, int soilderType) {
    const bool isMeant = techn.affect_type == 0 || techn.affect_type == soilderType;
    if (techn.type != TerrTechnType::kMilitary || techn.attr_type == TerrTechnAttrType::kRange || !isMeant ||
        level <= 0 || level >= std::ssize(techn.attr))
        return {};
    return {{techn.affect_id, techn.attr[static_cast<size_t>(level)]}};
}

// Here level 1 is entry 0, and a level past the end gets the value of the last entry.
double HeroWorth::ofScience(const TechnologyUpgradeConfig& science, int level) {
    level = std::min(level, static_cast<int>(science.attribute.size()));
    return level > 0 ? std::get<2>(science.attribute[static_cast<size_t>(level - 1)]) : 0;
}

AttributeMap HeroWorth::ofSciences(int soilderType, const std::function<int(int id)>& levelOf) {
    AttributeMap attr;
    const auto troops = TechnologyStructureConfig::find(soilderType);
    if (!troops) return attr;
    for (const int id : troops->subordinate) {
        const auto science = TechnologyUpgradeConfig::find(id);
        if (!science)
            logError(science.getFault());
        else if (!science->attribute.empty())
            attr[std::get<1>(science->attribute.front())] = ofScience(*science, levelOf(id));
    }
    if (const auto layer = TechnologyAdditionConfig::find(scienceLayerOf(levelOf))) tableAdd(attr, layer->attribute);
    return attr;
}

// The lowest science over all troop types decides the layer. The last row whose condition is met
// wins, which relies on rows in ascending order: with conditions 5, 10 and 15 and a lowest level
// of 12, the second row is chosen.
int HeroWorth::scienceLayerOf(const std::function<int(int id)>& levelOf) {
    int lowest = INT_MAX, layer = 0;
    for (const TechnologyStructureConfig& troops : TechnologyStructureConfig::rows()) {
        for (const int id : troops.subordinate) lowest = std::min(lowest, levelOf(id));
    }
    for (const TechnologyAdditionConfig& row : TechnologyAdditionConfig::rows()) {
        if (row.condition.at(0).second <= lowest) layer = row.id;
    }
    return layer;
}
