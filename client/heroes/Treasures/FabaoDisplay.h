#pragma once

#include <optional>
#include <string>
#include <vector>

// Returns a line of text for each star of a treasure, with the bonus of the star. If `reached` is given, the lines up
// to this star get another colour than the rest.
std::vector<std::string> getStarLines(int itemId, std::optional<int> reached = {});
