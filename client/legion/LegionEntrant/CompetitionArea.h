#pragma once

#include <string>

// The game servers that fight each other, as the player's own server belongs to them.
namespace CompetitionArea {
int getMergeServerId();             // the player's server, which a merger doesn't change; 0 before the login
std::string getMyAreaRegionText();  // its area by the first and the last server; "" without one
}  // namespace CompetitionArea
