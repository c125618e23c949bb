#pragma once

#include "Util/TableAdd.h"
#include "shared/heroes/AttributeMap.h"
#include "shared/heroes/BeastTables.h"

// Calculates the attributes of mythical beasts (神兽) from the tables, for the client and for the development server.
namespace BeastWorth {

// Returns nothing if MythicalAnimalsStarConfig has no row for these stars.
inline AttributeMap ofBeast(const MythicalAnimalsAttributeConfig& beast, int level, int star) {
    AttributeMap sum;
    const auto stars = MythicalAnimalsStarConfig::of(beast.id, star);
    if (!stars) return sum;
    for (const auto& [attrId, base, growth] : beast.attribute)
        sum[attrId] += (base + level * growth) * (1 + stars->attribute);
    return sum;
}

// The share of the beast's attributes that each hero gets while the beast is deployed.
inline AttributeMap forHeroes(const MythicalAnimalsAttributeConfig& beast, int level, int star) {
    AttributeMap sum;
    tableAdd(sum, ofBeast(beast, level, star), beast.ratio);
    return sum;
}

}  // namespace BeastWorth
