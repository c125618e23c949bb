#pragma once

#include <algorithm>
#include <map>

#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "shared/heroes/AttributeMap.h"
#include "shared/lord/LordEquipTables.h"

// Calculates the attributes from the lord's equipment. Uses only tables, because the client and the development server
// share these functions.
namespace LordEquipWorth {

struct Position {
    int level = 0, breach = 0;
    int equipId = 0;  // item id of the worn piece; 0 if nothing is worn
};
using Positions = std::map<int, Position>;

inline AttributeMap ofLevels(int pos, int level, int breach) {
    AttributeMap sum;
    const auto row = LordEquipSlotStrengthenConfig::of(pos, level);
    const auto raised = LordEquipSlotBreachConfig::of(pos, breach);
    if (row) tableAdd(sum, row->attribute, 1 + (raised ? raised->coefficient : 0));
    return sum;
}

inline AttributeMap ofPiece(int equipId) {
    AttributeMap sum;
    if (const auto row = LordEquipConfig::find(equipId)) tableAdd(sum, row->attribute);
    return sum;
}

// Returns the sum of the bonuses for wearing `pieces` pieces of a suit.
inline AttributeMap ofSuit(int suitId, int pieces) {
    AttributeMap sum;
    for (const auto& row : LordEquipResonanceConfig::rows()) {
        if (row.suit_id == suitId && row.num <= pieces) tableAdd(sum, row.attribute);
    }
    return sum;
}

// Returns the highest level of the bonus for strengthening all positions that these positions reach.
inline int resonanceOf(const Positions& positions) {
    int level = 0;
    while (const auto next = SlotStrengthenResonanceConfig::find(level + 1)) {
        const bool holds = std::ranges::all_of(next->condition, [&positions](const auto& condition) {
            return valueIn(positions, condition.first).level >= condition.second;
        });
        if (!holds) break;
        ++level;
    }
    return level;
}

// Returns what every hero gets from the equipment, without the inscriptions.
inline AttributeMap ofAll(const Positions& positions) {
    AttributeMap sum;
    std::map<int, int> suits;
    for (const auto& [pos, position] : positions) {
        tableAdd(sum, ofLevels(pos, position.level, position.breach));
        tableAdd(sum, ofPiece(position.equipId));
        if (const auto worn = LordEquipConfig::find(position.equipId)) ++suits[worn->suit_id];
    }
    for (const auto& [suitId, pieces] : suits) tableAdd(sum, ofSuit(suitId, pieces));
    if (const auto resonance = SlotStrengthenResonanceConfig::find(resonanceOf(positions)))
        tableAdd(sum, resonance->attribute);
    return sum;
}

}  // namespace LordEquipWorth
