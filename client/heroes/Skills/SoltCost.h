#pragma once

#include "Hero/HeroTables.h"
#include "Hero/HeroUtil.h"

// What the slots of heroes cost. The game server for development reckons with the same.
namespace SoltCost {

// Two items stand in place of the hero's own pieces.
inline ItemPairs ofOpening(const SoltRow& row, int heroId) {
    ItemPairs cost = row.need_item;
    if (cost.size() != 2) cost.emplace(cost.begin(), HeroUtil::pieceOf(heroId), row.need_card);
    return cost;
}

// What comes back when it closes again: for his pieces such as fit every hero.
inline ItemPairs ofClosing(const SoltRow& row, int heroId) {
    const UniversalConfig* universal = UniversalConfig::of(row.id / 100);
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
