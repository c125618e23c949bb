#pragma once

#include <algorithm>
#include <map>

#include "Hero/AttributeMap.h"
#include "LordEquip/LordEquipTables.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"

// What the lord's equipment is worth, by the tables alone: for the client's models and for the game server for
// development.
namespace LordEquipWorth {

struct Position {
    int level = 0, breach = 0;
    int equipId = 0;  // the item that is worn, 0 for none
};
using Positions = std::map<int, Position>;

inline AttributeMap ofLevels(int pos, int level, int breach) {
    AttributeMap sum;
    const auto* row = LordEquipSlotStrengthenConfig::of(pos, level);
    const auto* raised = LordEquipSlotBreachConfig::of(pos, breach);
    if (row) tableAdd(sum, row->attribute, 1 + (raised ? raised->coefficient : 0));
    return sum;
}

inline AttributeMap ofPiece(int equipId) {
    AttributeMap sum;
    if (const LordEquipConfig* row = LordEquipConfig::find(equipId)) tableAdd(sum, row->attribute);
    return sum;
}

// What so many of its pieces give.
inline AttributeMap ofSuit(int suitId, int pieces) {
    AttributeMap sum;
    for (const auto& row : LordEquipResonanceConfig::rows()) {
        if (row.suit_id == suitId && row.num <= pieces) tableAdd(sum, row.attribute);
    }
    return sum;
}

// The last level of an unbroken run whose positions are all strong enough.
inline int resonanceOf(const Positions& positions) {
    int level = 0;
    while (const auto* next = SlotStrengthenResonanceConfig::find(level + 1)) {
        const bool holds = std::ranges::all_of(next->condition, [&positions](const auto& condition) {
            return valueIn(positions, condition.first).level >= condition.second;
        });
        if (!holds) break;
        ++level;
    }
    return level;
}

// What all of it gives to every hero, but for the inscriptions.
inline AttributeMap ofAll(const Positions& positions) {
    AttributeMap sum;
    std::map<int, int> suits;
    for (const auto& [pos, position] : positions) {
        tableAdd(sum, ofLevels(pos, position.level, position.breach));
        tableAdd(sum, ofPiece(position.equipId));
        if (const LordEquipConfig* worn = LordEquipConfig::find(position.equipId)) ++suits[worn->suit_id];
    }
    for (const auto& [suitId, pieces] : suits) tableAdd(sum, ofSuit(suitId, pieces));
    if (const auto* resonance = SlotStrengthenResonanceConfig::find(resonanceOf(positions)))
        tableAdd(sum, resonance->attribute);
    return sum;
}

}  // namespace LordEquipWorth
