#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>

#include "shared/heroes/HeroTables.h"

// Checks the conditions of fates (宿命), for the client and for the development server.
namespace FateWorth {

// The progress of a hero, a troop type or an item. It contains all values that a condition can require, in the order of
// FateHeroType, FateEquipType and so on.
using Growth = std::array<int64_t, 3>;

// The progress of everything that fates can require. The functions return nothing if the hero or the item is missing. A
// locked troop type has the phase 0.
class Holdings {
public:
    virtual std::optional<Growth> ofHero(int heroId) const = 0;
    // These two functions are about the owner of the fate: the troop types that he can lead, and the items that he
    // wears.
    virtual std::optional<Growth> ofTroop(int type) const = 0;
    virtual std::optional<Growth> ofItem(int itemId) const = 0;

protected:
    ~Holdings() = default;
};

// Returns the value that the condition is about, or -1 if the hero or the item is missing.
inline int64_t valueOf(const ConditionNewConfig& condition, const Holdings& holdings) {
    const int id = condition.type_id;
    const std::optional<Growth> growth = condition.type == FateCondType::kHero      ? holdings.ofHero(id)
                                         : condition.type == FateCondType::kSoilder ? holdings.ofTroop(id)
                                                                                    : holdings.ofItem(id);
    const auto way = static_cast<size_t>(condition.arg_type - 1);
    return growth && way < growth->size() ? (*growth)[way] : -1;
}

// Returns the value that is necessary to raise the fate from `level` to the next one. Returns nothing if the condition
// doesn't apply to this step.
inline std::optional<int> needOf(const ConditionNewConfig& condition, int level) {
    const bool isAsked = level >= 0 && level < static_cast<int>(condition.arg_value.size());
    return isAsked ? std::optional(condition.arg_value[static_cast<size_t>(level)]) : std::nullopt;
}

inline bool canRise(const FatalismNewConfig& fate, int level, const Holdings& holdings) {
    return level < static_cast<int>(fate.numeral.size()) &&
           std::ranges::all_of(
               fate.condition_set,
               [&](int id) {
                   const auto condition = ConditionNewConfig::find(id);
                   const std::optional<int> need = condition ? needOf(*condition, level) : std::nullopt;
                   return !need || valueOf(*condition, holdings) >= *need;
               });
}

}  // namespace FateWorth
