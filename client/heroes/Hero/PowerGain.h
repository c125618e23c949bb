#pragma once

#include <functional>

#include "Hero/AttributeMap.h"

class Hero;

// What a hero would gain in power, or lose. Nothing changes by asking.
namespace PowerGain {

inline constexpr double kMin = 1;  // less isn't seen

// By something of his own, done to a copy of him.
double of(const Hero& hero, const std::function<void(Hero& copy)>& step);
// By what all heroes are given. This is quick enough to try many.
double of(const Hero& hero, const AttributeMap& now, const AttributeMap& next);

}  // namespace PowerGain
