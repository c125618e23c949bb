#pragma once

#include <string>
#include <vector>

// What a lord may be called.
bool isNameTaken(const std::string& name);
std::vector<std::string> forbiddenWordsIn(const std::string& name);
