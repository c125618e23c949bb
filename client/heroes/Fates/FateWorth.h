#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>

#include "Hero/HeroTables.h"

// What fates ask for: for the client's models and for the game server for development.
namespace FateWorth {

// How far a thing has come, in each of the ways in which a condition can measure its kind: in the order of
// FateHeroType, FateEquipType and so on.
using Growth = std::array<int64_t, 3>;

// What the lord has of what a fate hangs on. Nothing for what he doesn't have.
class Holdings {
public:
    virtual std::optional<Growth> ofHero(int heroId) const = 0;
    // Of the hero whose fate it is: the troops that he can lead, and what he wears.
    virtual std::optional<Growth> ofTroop(int type) const = 0;
    virtual std::optional<Growth> ofItem(int itemId) const = 0;

protected:
    ~Holdings() = default;
};

// -1 for what is missing.
inline int64_t valueOf(const ConditionNewConfig& condition, const Holdings& holdings) {
    const int id = condition.type_id;
    const std::optional<Growth> growth = condition.type == FateCondType::kHero      ? holdings.ofHero(id)
                                         : condition.type == FateCondType::kSoilder ? holdings.ofTroop(id)
                                                                                    : holdings.ofItem(id);
    const auto way = static_cast<size_t>(condition.arg_type - 1);
    return growth && way < growth->size() ? (*growth)[way] : -1;
}

// What the step from a level of the fate to the next one takes; nothing where it needs nothing of it.
inline std::optional<int> needOf(const ConditionNewConfig& condition, int level) {
    const bool isAsked = level >= 0 && level < static_cast<int>(condition.arg_value.size());
    return isAsked ? std::optional(condition.arg_value[static_cast<size_t>(level)]) : std::nullopt;
}

inline bool canRise(const FatalismNewConfig& fate, int level, const Holdings& holdings) {
    return level < static_cast<int>(fate.numeral.size()) &&
           std::ranges::all_of(
               fate.condition_set,
               [&](int id) {
                   const ConditionNewConfig* condition = ConditionNewConfig::find(id);
                   const std::optional<int> need = condition ? needOf(*condition, level) : std::nullopt;
                   return !need || valueOf(*condition, holdings) >= *need;
               });
}

}  // namespace FateWorth
