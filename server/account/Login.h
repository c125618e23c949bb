#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Server time of the last merger with other servers; 0: never merged.
int64_t mergerTime();

// Error codes for names that are already used or not allowed.
inline constexpr int kNameTaken = 10013, kNameRefused = 10014;
void checkName(const std::string& name);  // refuses invalid names and names that are taken
// Refuses invalid names for the player's hero lists and formations. An empty name is valid.
void checkOwnName(const std::string& name);
std::vector<std::string> forbiddenWordsIn(const std::string& name);
