#include "Legion/FamilyUtil.h"

#include <algorithm>
#include <charconv>

#include "Util/Text.h"
#include "Util/TextCheck.h"

const char* FamilyUtil::checkName(const std::string& text, const char* empty) {
    constexpr int kShortest = 2, kLongest = 7;
    const int length = Text::utf8Len(text);
    if (length == 0) return empty;
    if (length < kShortest) return "tip_1_c";
    if (length > kLongest) return "tip_2_c";
    return checkInvalidAscill(text) ? "tip_3_c" : nullptr;
}

const char* FamilyUtil::checkDescription(const std::string& text, const char* empty) {
    constexpr int kLongest = 50;
    if (text.empty()) return empty;
    if (Text::utf8Len(text) > kLongest) return "tip_4_c";
    return checkInvalidAscill(text, true) ? "tip_3_c" : nullptr;
}

std::optional<int64_t> FamilyUtil::checkIsNum(const std::string& text, int64_t highest) {
    int64_t number = 0;
    const bool isDigits = !text.empty() && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    if (!isDigits || read.ec != std::errc() || number > highest) return std::nullopt;
    return number;
}
