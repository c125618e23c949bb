/*
 * Translates the faults of entered names and descriptions into text keys, and reads whole numbers
 * up to a limit.
 */
#include "Legion/FamilyUtil.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "Util/TextCheck.h"

static const char* keyOf(TextFault fault, const char* empty, const char* tooLong) {
    switch (fault) {
        case TextFault::kNone: return nullptr;
        case TextFault::kEmpty: return empty;
        case TextFault::kShort: return "tip_1_c";
        case TextFault::kLong: return tooLong;
        // Leaves the switch for the general key below.
        case TextFault::kInvalid: break;
    }
    return "tip_3_c";
}

const char* FamilyUtil::checkName(const std::string& text, const char* empty) {
    return keyOf(findNameFault(text), empty, "tip_2_c");
}
const char* FamilyUtil::checkDescription(const std::string& text, const char* empty) {
    return keyOf(findDescriptionFault(text), empty, "tip_4_c");
}

std::optional<int64_t> FamilyUtil::checkIsNum(const std::string& text, int64_t highest) {
    int64_t number = 0;
    // from_chars alone would accept "-5" and would read "12a" as 12.
    const bool isDigits = !text.empty() && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    // With a highest of 100, "100" gives 100 and "101" gives nothing. Digits too many for int64_t
    // set read.ec and give nothing either.
    if (!isDigits || read.ec != std::errc() || number > highest) return std::nullopt;
    return number;
}
