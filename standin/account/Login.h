#pragma once

#include <cstdint>
#include <string>
#include <vector>

// An account that is there from the start, and its password.
inline constexpr const char* kDevelopers = "dev";

// When the server was merged with others; 0: never.
int64_t mergerTime();

// What a lord may be called, and the codes of why not.
inline constexpr int kNameTaken = 10013, kNameRefused = 10014;
void checkName(const std::string& name);     // refuses what no lord may be called, and a name that is taken
void checkOwnName(const std::string& name);  // the same for what he calls his line-ups; none is fine
bool isNameTaken(const std::string& name);
std::vector<std::string> forbiddenWordsIn(const std::string& name);
