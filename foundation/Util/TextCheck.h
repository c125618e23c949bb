#pragma once

#include <string>
#include <string_view>

// True when the text holds a character that a name, or with the flag a description, may not have.
bool checkInvalidAscill(std::string_view text, bool isDescription = false);
// The text without its special characters; with the flag only its Chinese ones.
std::string filterSpecChars(std::string_view text, bool onlyChinese = false);
