/*
 * Registers the equipment tables and answers lookups that take more than an id. Washing levels and
 * slots are searched by column, while the best washing result is reached by walking up
 * neighbouring ids. Where a row is missing, the lookups for slots and colours fall back to 0 or 1.
 */
#include "shared/heroes/EquipTables.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Util/FindIn.h"

REGISTER_TABLE(EquipConfig);
REGISTER_TABLE(EquipUpConfig);
REGISTER_TABLE(EquipLevelUpConfig);
REGISTER_TABLE(EquipmentQualityConfig);
REGISTER_TABLE(AffinationMasterConfig);
REGISTER_TABLE(FoundationAttributeConfig);
REGISTER_TABLE(AffinationFactorConfig);
REGISTER_TABLE(AffinationStoreConfig);
REGISTER_TABLE(StarColorConfig);

Found<AffinationMasterConfig> AffinationMasterConfig::findLevel(int level) {
    return findIn(rows(), level, &AffinationMasterConfig::level);
}

int AffinationMasterConfig::getTotalExp(int level, int exp) {
    for (const AffinationMasterConfig& row : rows()) {
        // Needs rows sorted by level: the first one at or above `level` ends the sum.
        if (row.level >= level) break;
        exp += row.exp;
    }
    return exp;
}

const FoundationAttributeConfig& FoundationAttributeConfig::getBest() const {
    const FoundationAttributeConfig* best = this;
    // Ends at a gap in the ids or at the next group, so the last row of a group returns itself.
    while (const auto next = find(best->id + 1)) {
        if (next->equip_type != equip_type || next->attribute_type != attribute_type) break;
        best = next;
    }
    return *best;
}

int AffinationFactorConfig::getOpenSlots(int strengthLv) {
    const auto row = find(strengthLv);
    return row ? row->fator : 0;
}

int AffinationFactorConfig::getStrengthFor(int slot) {
    const auto row = std::ranges::find(rows(), slot, &AffinationFactorConfig::fator);
    // Takes the first row with exactly this number of slots.
    return row == rows().end() ? 1 : row->id;
}

int StarColorConfig::getColor(int star) {
    const auto row = find(star);
    return row ? row->star_color : 1;
}
