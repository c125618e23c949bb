#pragma once

#include <cstdint>
#include <string>
#include <utility>

struct MatchingConfig;
class Badge;
class Node;

// How a tier of the ranked match is shown. What a server says is taken as the nearest tier that there is: 0, which
// lords have before their first match, is the lowest.
namespace MatchTier {

const MatchingConfig& rowOf(int64_t tier);
// A place on the ladder: tier and stars. Between two of them lie as many as there are stars to win or to lose.
using Place = std::pair<int, int>;
Place placeOf(int64_t tier, int64_t stars);
Place nextOf(Place from, Place to);

const std::string& nameOf(int64_t tier);
void showBadge(Badge& badge, int64_t tier);
// Both where most views have them: in the Label `marquis` and the Badge `marquisicon`.
void show(const Node& view, int64_t tier);
// The same for a tier that was just reached: its badge falls onto the other one.
void land(const Node& view, int64_t tier);

}  // namespace MatchTier

// A badge that was just earned falls onto the old one.
void landBadge(Badge& badge, int quality, const std::string& character);
