/*
 * Looks up a piece's table rows by its id and type and turns them into a list of attributes or a
 * sum of returned items. ofPiece() joins the lists from strengthening, washing and level without
 * merging equal attributes, so an id can occur more than once. Missing rows contribute nothing. No
 * state is kept between calls.
 */
#include "shared/heroes/EquipWorth.h"

#include <algorithm>

#include "Util/TableAdd.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/items/ItemConfig.h"

EquipAttributes EquipWorth::ofStrength(int equipId, int strengthLv) {
    EquipAttributes list;
    const auto row = EquipConfig::find(equipId);
    if (!row) return list;
    // A negative level would become a huge index in the cast, so it counts as 0.
    const auto level = static_cast<size_t>(std::max(strengthLv, 0));
    for (const auto& [attrId, values] :
         {std::pair(row->attrId1, &row->value1), std::pair(row->attrId2, &row->value2),
          std::pair(row->attrId3, &row->value3), std::pair(row->attrId4, &row->value4)}) {
        // Beyond the last value the attribute stays in the list with 0, so the list keeps its
        // length and order.
        if (attrId > 0) list.push_back({attrId, level < values->size() ? (*values)[level] : 0});
    }
    return list;
}

EquipAttributes EquipWorth::ofLevel(int equipId, int level) {
    EquipAttributes list;
    const auto piece = EquipConfig::find(equipId);
    // Level 0 borrows the row of level 1 to learn which attributes to list with value 0.
    const auto row = piece ? EquipLevelUpConfig::of(piece->type, std::max(level, 1)) : nullptr;
    if (!row || level > kMaxLevel) return list;
    for (const auto& [attrId, value] : row->num) list.push_back({attrId, level < 1 ? 0 : value * piece->coefficient});
    return list;
}

EquipAttributes EquipWorth::ofPiece(int equipId, int strengthLv, int level, const WashList& washed) {
    EquipAttributes list = ofStrength(equipId, strengthLv);
    // Without this check, an unknown piece would still get the attributes of its washing.
    if (!EquipConfig::find(equipId)) return list;
    for (const auto& [slot, washId] : washed) {
        const auto row = FoundationAttributeConfig::find(washId);
        if (row && row->attribute_type > 0) list.push_back({row->attribute_type, row->attribute_value});
    }
    std::ranges::copy(ofLevel(equipId, level), std::back_inserter(list));
    return list;
}

int EquipWorth::starsOf(const WashList& washed) {
    int stars = 0;
    for (const auto& [slot, washId] : washed) {
        if (const auto row = FoundationAttributeConfig::find(washId)) stars += row->star_level;
    }
    return stars;
}

std::map<int, int64_t> EquipWorth::getRebornReturn(int equipId, int strengthLv, int level, int washExp) {
    std::map<int, int64_t> sum;
    const auto piece = EquipConfig::find(equipId);
    if (!piece) return sum;
    const auto add = [&sum](const auto& row, int64_t times = 1) {
        if (row) tableAdd(sum, row->returns, times);
    };
    // One row is enough, because its returns include all earlier steps. Levels above the maximum
    // count as the maximum.
    if (strengthLv > 0) add(EquipUpConfig::of(piece->type, std::min(strengthLv, HeroUtil::kMaxStrengthLv)));
    if (level > 0) add(EquipLevelUpConfig::of(piece->type, level));
    // The items are returned for each `exp` of experience, rounded up.
    const auto item = ItemConfig::find(equipId);
    const auto washing = item ? EquipmentQualityConfig::find(item->quality) : nullptr;
    // Integer division that rounds up: with 25 experience and `exp` 10, (25 + 9) / 10 gives 3
    // returns. The check of `exp` prevents a division by zero.
    if (washExp > 0 && washing && washing->exp > 0) add(washing, (washExp + washing->exp - 1) / washing->exp);
    return sum;
}
