#pragma once

#include <string>
#include <vector>

// What a lord may be called, and the codes of why not.
inline constexpr int kNameTaken = 10013, kNameRefused = 10014;
bool isNameTaken(const std::string& name);
std::vector<std::string> forbiddenWordsIn(const std::string& name);
