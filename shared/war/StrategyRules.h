#pragma once

#include "shared/war/LegionMapUtil.h"

// The state of a city that decides whether a legion strategy (军策) can be used there. The client and the development
// server use the same rules.
struct StrategyTarget {
    bool isOwn = false;      // belongs to the legion that uses the strategy
    bool isNeutral = false;  // belongs to no legion
    bool isFighting = false, isProtected = false;
    bool isImprisoned = false;  // by the legion strategy 奇门八卦 (kBaGua)
    bool isUsed = false;        // the strategy is already active in this city
    int ownNear = 0;            // used for kQiangXi: above 0 if one of the legion's cities is near enough
    // Number of cities that the legion doesn't own, at most one step away, including the city itself.
    int othersBeside = 0;
};

// Returns the key of a text that says why the state of the city rules out this strategy, or null if it doesn't.
inline const char* getStrategyRefusal(const StrategyTarget& city, LegionStrategyType strategy) {
    const auto unless = [](bool fits, const char* reason) { return fits ? nullptr : reason; };
    switch (strategy) {
        case LegionStrategyType::kTuCheng:
            if (!city.isFighting) return "legion_junce_fighting";
            // The fire destroys only troops of lords. A neutral city has none.
            return unless(!city.isNeutral, "legion_junce_wrongCity");
        case LegionStrategyType::kQiangXi:
            if (city.isOwn) return "legion_junce_notOurs";
            if (city.isProtected) return "legion_junce_protected";
            return unless(city.ownNear > 0, "legion_junce_near");
        case LegionStrategyType::kKongChengJi:
            if (city.isFighting) return "legion_junce_peace";
            if (city.isProtected) return "legion_junce_protected";
            return unless(city.isOwn || city.isUsed, "legion_junce_wrongCity");
        case LegionStrategyType::kPoZhen:
            if (city.isProtected) return "legion_junce_protected";
            if (!city.isOwn || !city.isImprisoned) return "legion_junce_wrongCity";
            return unless(city.othersBeside > 1, "legion_junce_surrounded");
        case LegionStrategyType::kBaGua:
            if (city.isProtected) return "legion_junce_protected";
            if (city.isOwn) return "legion_junce_wrongCity";
            return unless(city.othersBeside <= 1, "legion_junce_notSurrounded");
        default: return unless(city.isOwn, "legion_junce_ours");
    }
}
