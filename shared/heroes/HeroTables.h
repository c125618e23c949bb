#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "shared/items/ItemIds.h"
#include "shared/items/ItemTables.h"

using AttrPairs = std::vector<std::pair<int, double>>;  // attribute ids and values

// The hero types (武将).
struct HeroConfig : Table<HeroConfig> {
    int id = 0;
    std::string name;
    int hero_type = 0, icon = 0, card = 0, awaken_card_id = 0, country = 0;
    std::vector<int> up_star;  // a StarUpConfig id for each star
    std::vector<int> fetter;   // bonds
    double anger = 0;
    int quality = 1;
    // Initial attributes and their growth per level. `first_star_growth` is the growth per star.
    double power = 0, power_growth = 0, chief = 0, chief_growth = 0;
    double Intelligence = 0, Intelligence_growth = 0, resist = 0, resist_growth = 0;
    double first = 0, first_growth = 0, first_star_growth = 0;
    std::vector<int> legion;              // types of the recommended deputies
    std::vector<double> extra_attribute;  // strength, intelligence, command, defence
    std::vector<int> passive_skill;
    int skill_id = 0;
    bool is_awaken = false;
    int awaken_skill_id = 0, max_solt = 0;
    double fight_coefficient = 0;
    std::vector<int> recommend_skill, fatalism;
    std::string sound;
    int maxquality = 8;  // the highest quality that the hero can reach

    FIELDS(named("hero_id", id), name, hero_type, icon, card, awaken_card_id, country, up_star, fetter, anger, quality,
           power, power_growth, chief, chief_growth, Intelligence, Intelligence_growth, resist, resist_growth, first,
           first_growth, first_star_growth, legion, extra_attribute, passive_skill, skill_id, is_awaken,
           awaken_skill_id, max_solt, fight_coefficient, recommend_skill, fatalism, sound, maxquality);
};

// The experience that each hero level costs.
struct HeroLevelExpConfig : Table<HeroLevelExpConfig> {
    int id = 0;
    int64_t exp = 0;
    FIELDS(named("level", id), exp);
};

// The growth of heroes at a quality and star value, and the price of this star value.
struct QualityStarConfig : Table<QualityStarConfig> {
    // `star` counts phases, five for each star.
    static Found<QualityStarConfig> of(int64_t quality, int64_t star) { return find(keyOf(quality, 1000, star)); }

    int id = 0;  // quality * 1000 + star value
    double grow_factor = 0, extra_ratio = 0;
    int stone_cost = 0, debris_cost = 0, level_limit = 0;
    FIELDS(id, grow_factor, extra_ratio, stone_cost, debris_cost, level_limit);
};

// The bonuses of a hero's stars and of a troop's phases.
struct StarUpConfig : Table<StarUpConfig> {
    int id = 0;
    int attri_id = 0;
    double value = 0, value2 = 0;
    std::string name, desc;
    int icon = 0, level = 1;
    FIELDS(id, attri_id, value, value2, name, desc, icon, level);
};

// How the recommended distribution (推荐加点) spreads four attribute points.
struct RecommendedValuesConfig : Table<RecommendedValuesConfig> {
    int id = 0;  // the hero
    int power = 0, Intelligence = 0, chief = 0, resist = 0;
    FIELDS(id, power, Intelligence, chief, resist);
};

// The exchange rates of universal fragments (万能碎片) for heroes of one quality.
struct UniversalConfig : Table<UniversalConfig> {
    static Found<UniversalConfig> of(int quality) { return find(keyOf(ItemId::kAnyPiece, 100, quality)); }

    int id = 0;  // universal item * 100 + quality
    int quality = 0, award_ID = 0, exchange_count = 0, conversion_count = 0;
    FIELDS(id, quality, award_ID, exchange_count, conversion_count);
};

// The requirements and the price for opening a slot of a hero.
struct SoltRow {
    int id = 0;                                  // quality * 100 + slot
    std::vector<std::pair<int, int>> condition;  // 1: hero level, 2: star value
    int need_card = 0;                           // fragments of this hero; not charged if `need_item` has two entries
    ItemPairs need_item;
    FIELDS(id, condition, need_card, need_item);
};
template <class Row>
struct SoltTable : Table<Row>, SoltRow {
    // `quality` is the initial quality of the hero type.
    static Found<Row> of(int quality, int64_t solt) { return Row::find(keyOf(quality, 100, solt)); }
};
struct PassiveSoltConfig : SoltTable<PassiveSoltConfig> {};
struct RuneSoltConfig : SoltTable<RuneSoltConfig> {
    int slot_id = 0;
    MORE_FIELDS(SoltRow, slot_id);
};

// The passive skills. Heroes learn them from skill books (技能书) or get them from runes.
struct PassiveSkillTakeConfig : Table<PassiveSkillTakeConfig> {
    int id = 0;  // also the item id of its book
    int type = 0, quality = 0;
    double coefficient = 0;
    std::vector<int> arg;
    std::vector<double> num;
    bool if_level = false;  // the values are multiplied by the hero's level
    FIELDS(id, type, quality, coefficient, arg, num, if_level);
};

// Prices in diamonds that rise with each use.
template <class Row>
struct PriceTable : Table<Row> {
    int id = 0;
    int price = 0;
    FIELDS(id, price);
    // The first use is free. After the last row, the price doesn't rise any more.
    static int priceAfter(int times) {
        const auto& rows = Row::rows();
        if (times <= 0 || rows.empty()) return 0;
        const auto row = Row::find(times);
        return (row ? *row : rows.back()).price;
    }
};
struct ResetHeroConfig : PriceTable<ResetHeroConfig> {};
struct ChangeSkillConfig : PriceTable<ChangeSkillConfig> {};

// The phases of the troop types (兵种).
struct ArmConfig : Table<ArmConfig> {
    static Found<ArmConfig> of(int type, int phase) { return find(keyOf(type, 1000, phase)); }

    int id = 0;  // troop type * 1000 + phase
    std::string arms_name, arms_des, arms_model;
    int arms_pahase = 0, arms_cost = 0;
    ItemPairs train_cost, progress_cost;
    std::vector<int> arms_progress;  // maximum points for strength, intelligence, command, defence
    std::vector<int> arms_change;    // the troop's features, as ids in StarUpConfig
    int build_id = 0, barracks_level = 0;
    FIELDS(named("arms_id", id), arms_name, arms_des, arms_model, arms_pahase, arms_cost, train_cost, progress_cost,
           arms_progress, arms_change, build_id, barracks_level);
};

struct HeroNpcConfig : Table<HeroNpcConfig> {
    int id = 0, level = 0;
    double kPhyAttack = 0, kPhyDefence = 0, kMagicAttack = 0, kMagicDefence = 0, kMaxHp = 0;
    double kPhyDamageAddRatio = 0, kPhyDamageReduceRatio = 0, kMagicDamageAddRatio = 0, kMagicDamageReduceRatio = 0;
    double kCritRatio = 0, kDefenceCritRatio = 0, kDodge = 0, kDefenceDodge = 0, kPenetrate = 0, kDefencePenetrate = 0;
    double kFirst = 0, kAngerValue = 0;
    FIELDS(id, level, kPhyAttack, kPhyDefence, kMagicAttack, kMagicDefence, kMaxHp, kPhyDamageAddRatio,
           kPhyDamageReduceRatio, kMagicDamageAddRatio, kMagicDamageReduceRatio, kCritRatio, kDefenceCritRatio, kDodge,
           kDefenceDodge, kPenetrate, kDefencePenetrate, kFirst, kAngerValue);
};

// Bonuses for the equipment that a hero wears, all pieces together. Each row is for a range of strengthening levels or
// washed stars.
template <class Row>
struct MasterTable : Table<Row> {
    int id = 0;
    int level_min = 0, level_max = 0, number = 0;
    std::pair<int, double> Attribute1, Attribute2, Attribute3, Attribute4;
    FIELDS(id, level_min, level_max, number, Attribute1, Attribute2, Attribute3, Attribute4);
    static const Row* findBand(int level) {
        for (const Row& row : Row::rows()) {
            if (row.level_min <= level && level <= row.level_max) return &row;
        }
        return nullptr;
    }
};
struct ReinforcementImpactConfig : MasterTable<ReinforcementImpactConfig> {};
struct AffinationImpactConfig : MasterTable<AffinationImpactConfig> {};

// Bonds (羁绊) with certain heroes.
struct FetterConfig : Table<FetterConfig> {
    int id = 0;
    std::string name, desc;
    int attr_id = 0;
    double percent = 0, value = 0;
    std::vector<int> heros;
    FIELDS(id, name, desc, attr_id, percent, value, heros);
};
// Bonds with any heroes of certain countries and qualities.
struct RedFetterConfig : Table<RedFetterConfig> {
    int id = 0;
    std::string name, desc;
    std::vector<int> country, quality;
    int num = 0;
    AttrPairs attribute;
    FIELDS(id, name, desc, country, quality, num, attribute);
};

// The saint levels (武圣).
struct SaintLevelConfig : Table<SaintLevelConfig> {
    int id = 0;
    int64_t militarypower = 0;  // fight power that the level requires
    AttrPairs reward;           // 1 strength, 2 intelligence, 3 command, 4 defence
    FIELDS(named("level", id), militarypower, reward);
};
// The number of heroes that count for the saint power, by lord level.
struct SaintHeroConfig : Table<SaintHeroConfig> {
    int id = 0, min_level = 0, max_level = 0, hero_num = 0;
    FIELDS(id, min_level, max_level, hero_num);
};
// The reward boxes of the saint levels (武圣宝箱).
struct SaintBoxConfig : Table<SaintBoxConfig> {
    int id = 0, level = 0;
    ItemPairs reward;
    FIELDS(id, level, reward);
};

// The fates (宿命). Each fate raises one attribute of its hero.
struct FatalismNewConfig : Table<FatalismNewConfig> {
    int id = 0;
    std::string name, desc;
    int attr_id = 0;
    std::vector<double> numeral;  // by level
    std::vector<int> condition_set, card_set;
    int note = 0;
    FIELDS(id, name, desc, attr_id, numeral, condition_set, card_set, note);
};
enum class FateCondType {
    kHero = 1,
    kEquip = 2,
    kFabao = 3,   // a treasure
    kSoilder = 4  // a troop type
};
// The values of ConditionNewConfig::arg_type, by type of the condition.
namespace FateHeroType {
enum : int {
    kPhase = 1,  // stars and phases in one number
    kLv = 2,
    kAwakeLv = 3
};
}  // namespace FateHeroType
namespace FateEquipType {
enum : int {
    kLv = 1,
    kStrengthen = 2
};
}  // namespace FateEquipType
namespace FateFabaoType {
enum : int {
    kLv = 1,
    kRefineLv = 2,
    kStarlv = 3
};
}  // namespace FateFabaoType
namespace FateSoilderType {
enum : int {
    kPhase = 1,
    kAwakeLv = 2
};
}  // namespace FateSoilderType
// The conditions of the fates.
struct ConditionNewConfig : Table<ConditionNewConfig> {
    int id = 0;
    FateCondType type = FateCondType::kHero;
    int type_id = 0;   // the hero, the piece of equipment, the treasure or the troop type
    int arg_type = 0;  // the value that counts, for example FateHeroType
    // The required value for each level of the fate; no requirement for levels beyond the end.
    std::vector<int> arg_value;
    FIELDS(id, type, type_id, arg_type, arg_value);
};

// --- country arrays (阵法)
struct DeploymentAchievementConfig : Table<DeploymentAchievementConfig> {
    int id = 0;
    int type = 0;  // 1 level, 2 star value, 3 awakening
    int deployment_id = 0, deployment_soul = 0;
    // parameter: number of heroes, and the value that each of them needs.
    std::pair<int, int> parameter, compound_condition;
    AttrPairs arg;
    int country = 0, display_level = 0;
    FIELDS(id, type, deployment_id, deployment_soul, parameter, compound_condition, arg, country, display_level);
};
struct DeploymentDetailsConfig : Table<DeploymentDetailsConfig> {
    int id = 0, deployment_id = 0;
    std::string name, desc;
    int country = 0, stage = 0;
    AttrPairs stage_arg;
    FIELDS(id, deployment_id, name, desc, country, stage, stage_arg);
};
struct DeploymentResonanceConfig : Table<DeploymentResonanceConfig> {
    int id = 0;
    std::vector<int> resonance_requirement;  // required souls by country
    AttrPairs resonance_arg;
    FIELDS(id, resonance_requirement, resonance_arg);
};
