#pragma once

#include <map>

#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "shared/heroes/AttributeMap.h"
#include "shared/lord/KingWayTables.h"

// The rules of the king way that need only the tables. The client and the development server use them.
namespace KingWayWorth {

inline constexpr int kVirtues = 6;
using Levels = std::map<int, int>;  // levels of the virtues 1 to 6; 0: not activated

inline int topOf(int stage, int virtue) {
    int level = 0;
    while (MoralityLevelConfig::of(stage, virtue, level + 1)) ++level;
    return level;
}
inline bool isComplete(int stage, const Levels& levels) {
    for (int virtue = 1; virtue <= kVirtues; ++virtue) {
        if (valueIn(levels, virtue) < topOf(stage, virtue)) return false;
    }
    return true;
}
// The level of a virtue can't be higher than that of the previous virtue.
inline bool canRise(int stage, const Levels& levels, int virtue) {
    const int level = valueIn(levels, virtue);
    return MoralityLevelConfig::of(stage, virtue, level + 1) && (virtue == 1 || level < valueIn(levels, virtue - 1));
}

inline AttributeMap ofVirtue(int stage, int virtue, int level) {
    AttributeMap sum;
    for (int reached = 1; reached <= level; ++reached)
        tableAdd(sum, MoralityLevelConfig::of(stage, virtue, reached)->arg);
    return sum;
}
inline AttributeMap ofVirtues(int stage, const Levels& levels) {
    AttributeMap sum;
    for (const auto& [virtue, level] : levels) tableAdd(sum, ofVirtue(stage, virtue, level));
    return sum;
}
// Returns all attributes of a stage that is broken through.
inline AttributeMap ofStage(const KinglyWayConfig& stage) {
    AttributeMap sum;
    for (int virtue = 1; virtue <= kVirtues; ++virtue)
        tableAdd(sum, ofVirtue(stage.id, virtue, topOf(stage.id, virtue)));
    tableAdd(sum, stage.arg);
    tableAdd(sum, stage.talent_arg);
    return sum;
}

}  // namespace KingWayWorth
