#pragma once

#include <cstdint>
#include <vector>

inline constexpr int kPalace = 21;  // row of OpenLevelConfig with the level that the court requires

// Makes the winner of the war for the throne emperor. The numbers of offices, gifts and country names that he can give
// start again.
void crownEmperor(int64_t role);
// Makes the leaders of the two best legions in the legion war princes. The emperor is skipped.
void appointPrinces(std::vector<int64_t> leaders);
