#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Checks of texts that players enter about their legion.
namespace FamilyUtil {

// Return the text key of the error, or null if the text is valid. `empty` is the key for an empty text.
const char* checkName(const std::string& text, const char* empty);
const char* checkDescription(const std::string& text, const char* empty);
// Returns the number if the text consists only of digits and the number isn't above `highest`.
std::optional<int64_t> checkIsNum(const std::string& text, int64_t highest);

}  // namespace FamilyUtil
