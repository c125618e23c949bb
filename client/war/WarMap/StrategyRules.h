#pragma once

#include "WarMap/LegionMapUtil.h"

// What a stratagem asks of the city on which it is used, whoever uses it: the player, or the computer.
struct StrategyTarget {
    bool isOwn = false;  // of the legion that uses it
    bool isFighting = false, isProtected = false;
    bool isImprisoned = false;  // by kBaGua
    bool isUsed = false;        // it holds there already
    int ownNear = 0;            // own cities within its reach
    int othersBeside = 0;       // cities of others one step away or less, so that it may count itself
};

// The text that says why not; null where it can be used.
inline const char* getStrategyRefusal(const StrategyTarget& city, LegionStrategyType strategy) {
    const auto unless = [](bool fits, const char* reason) { return fits ? nullptr : reason; };
    switch (strategy) {
        case LegionStrategyType::kTuCheng: return unless(city.isFighting, "legion_junce_fighting");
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
