#pragma once

#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

// The prices of the slots for passive skills and runes. The development server uses the same functions.
namespace SoltCost {

// Returns the items for opening a slot. If the row doesn't contain two items, the slot also costs fragments of the
// hero.
inline ItemPairs ofOpening(const SoltRow& row, int heroId) {
    ItemPairs cost = row.need_item;
    if (cost.size() != 2) cost.emplace(cost.begin(), HeroUtil::pieceOf(heroId), row.need_card);
    return cost;
}

// Returns the items that the player gets when the slot is closed again. Universal fragments replace the hero's own.
inline ItemPairs ofClosing(const SoltRow& row, int heroId) {
    const auto universal = UniversalConfig::of(row.id / 100);
    if (!universal) return {};
    ItemPairs returns = ofOpening(row, heroId);
    for (auto& [id, count] : returns) {
        if (id != HeroUtil::pieceOf(heroId)) continue;
        id = universal->award_ID;
        count *= universal->exchange_count;
    }
    return returns;
}

}  // namespace SoltCost
