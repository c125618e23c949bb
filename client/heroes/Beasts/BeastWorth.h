#pragma once

#include "Beasts/BeastTables.h"
#include "Hero/AttributeMap.h"
#include "Util/TableAdd.h"

// What a beast is worth, by the tables alone: for the client's models and for the game server for development.
namespace BeastWorth {

// Empty where the stars have no row.
inline AttributeMap ofBeast(const MythicalAnimalsAttributeConfig& beast, int level, int star) {
    AttributeMap sum;
    const MythicalAnimalsStarConfig* stars = MythicalAnimalsStarConfig::of(beast.id, star);
    if (!stars) return sum;
    for (const auto& [attrId, base, growth] : beast.attribute)
        sum[attrId] += (base + level * growth) * (1 + stars->attribute);
    return sum;
}

// The share that every hero has of it while it stands at a position.
inline AttributeMap forHeroes(const MythicalAnimalsAttributeConfig& beast, int level, int star) {
    AttributeMap sum;
    tableAdd(sum, ofBeast(beast, level, star), beast.ratio);
    return sum;
}

}  // namespace BeastWorth
