#pragma once

#include <cstdint>
#include <vector>

inline constexpr int kPalace = 21;  // row of OpenLevelConfig with the level that the court requires

// Makes a lord emperor. The numbers of offices, gifts and country names that he can give start again. Called after the
// emperor war with the leader of the best team.
void crownEmperor(int64_t role);
// Makes the first two leaders princes. The emperor is skipped. Called after the legion war with the leaders of the best
// legions, the best first.
void appointPrinces(std::vector<int64_t> leaders);
