#pragma once

#include <cstdint>
#include <string>
#include <utility>

struct MatchingConfig;
class Badge;
class Node;

// Functions for the tiers of the match (官职). They accept any number as a tier and use the nearest existing one. For
// example, 0 (no data from the server yet) counts as the lowest tier.
namespace MatchTier {

const MatchingConfig& rowOf(int64_t tier);
// A tier, and the number of stars in this tier.
using Place = std::pair<int, int>;
Place placeOf(int64_t tier, int64_t stars);
Place nextOf(Place from, Place to);  // the next step on the way to `to`: one star more or less

const std::string& nameOf(int64_t tier);
void showBadge(Badge& badge, int64_t tier);
// Shows name and badge of the tier in the Label `marquis` and in the Badge `marquisicon`.
void show(const Node& view, int64_t tier);
// Shows a new tier in the same nodes as show(), with an animation of the badge.
void land(const Node& view, int64_t tier);

}  // namespace MatchTier

// Lets a copy of the badge fall onto it and fade out.
void landBadge(const Badge& badge);
