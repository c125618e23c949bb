#pragma once

#include <functional>

#include "shared/heroes/AttributeMap.h"

class Hero;

// Computes how much fight power a hero would gain or lose, without changing him.
namespace PowerGain {

inline constexpr double kMin = 1;  // smaller gains by equipment don't count

// The gain by a change of the hero himself. `step` makes this change to a copy of him.
double of(const Hero& hero, const std::function<void(Hero& copy)>& step);
// The gain when his bonuses change from `now` to `next`. This version is faster.
double of(const Hero& hero, const AttributeMap& now, const AttributeMap& next);

}  // namespace PowerGain
