/*
 * Registers the smithy's tables and finds rows by a range or a quality instead of by id.
 */
#include "shared/territory/TerrSmithTables.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Util/FindIn.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemIds.h"

REGISTER_TABLE(LuckyConfig);
REGISTER_TABLE(LuckyItemConfig);
REGISTER_TABLE(DrugPriceConfig);
REGISTER_TABLE(HelpConfig);
REGISTER_TABLE(InosculateSkillConfig);
REGISTER_TABLE(PreviewRewardConfig);
REGISTER_TABLE(InscriptionQualityConfig);
REGISTER_TABLE(InscriptionCreatorConfig);
REGISTER_TABLE(WorkerFrequencyPriceConfig);
REGISTER_TABLE(WorkerPriceConfig);

// A fortune above the last row belongs to the last row.
const LuckyConfig& LuckyConfig::of(int fortune) {
    // The first row that reaches the fortune wins, so max_num must ascend: with limits 10 and 20,
    // a fortune of 11 gets the second row.
    const auto row = std::ranges::find_if(rows(), [fortune](const LuckyConfig& one) { return fortune <= one.max_num; });
    // back() requires a table with at least one row.
    return row == rows().end() ? rows().back() : *row;
}

Found<InosculateSkillConfig> InosculateSkillConfig::of(int quality) {
    return findIn(rows(), quality, &InosculateSkillConfig::skill_quality);
}

bool InosculateSkillConfig::takes(int itemId) {
    // Null stands for both an item that isn't a passive skill and one without a row.
    const auto book = ItemUtil::isPassiveSkill(itemId) ? ItemConfig::find(itemId) : nullptr;
    return book && book->quality <= Quality::kOrange;
}

Found<InscriptionQualityConfig> InscriptionQualityConfig::of(int quality) {
    // The projection turns each row into a bool, so the search is for true. Both limits are
    // inclusive.
    return findIn(rows(), true, [quality](const InscriptionQualityConfig& row) {
        return row.min_quality <= quality && quality <= row.max_quality;
    });
}
