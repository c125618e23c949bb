#pragma once

#include <optional>
#include <string>
#include <vector>

// What each star of a treasure brings, a line each from the first one on. With the stars that one has, those lines are
// in another colour than the rest.
std::vector<std::string> getStarLines(int itemId, std::optional<int> reached = {});
