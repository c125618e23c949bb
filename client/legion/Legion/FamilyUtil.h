#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What players type about legions.
namespace FamilyUtil {

// The key of what is wrong with it; null when nothing is. `empty`: the key for no text at all.
const char* checkName(const std::string& text, const char* empty);
const char* checkDescription(const std::string& text, const char* empty);
// A number that is written in digits alone, up to the highest one.
std::optional<int64_t> checkIsNum(const std::string& text, int64_t highest);

}  // namespace FamilyUtil
