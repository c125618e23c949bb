#pragma once

#include <cstdint>
#include <vector>

inline constexpr int kPalace = 21;  // where OpenLevelConfig says from which level lords enter

// Who has won the throne. With his reign all begins anew that an emperor may do: appoint, give, name the country.
void crownEmperor(int64_t role);
// The legion war names the princes: its winner's leader, and the second's. Who reigns already is passed over.
void appointPrinces(std::vector<int64_t> leaders);
