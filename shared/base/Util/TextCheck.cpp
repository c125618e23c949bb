/*
 * Checks names and descriptions and filters characters. The text is cut into characters with
 * Utf8::next(), codeOf() turns each into its code point, and isPlain() or isChinese() decides
 * whether it may stay. The checks for names and countries run this filter and see whether it
 * removed anything.
 */
#include "Util/TextCheck.h"

#include <cctype>
#include <cstdint>
#include <nlohmann/json.hpp>

#include "platform/Utf8.h"

namespace {

// Needs at least one byte. The mask keeps the payload bits of the first byte, and each further
// byte adds six: for 一 (E4 B8 80), 4 becomes 312 and then 0x4E00.
uint32_t codeOf(std::string_view c) {
    const auto first = static_cast<unsigned char>(c[0]);
    if (c.size() == 1) return first;
    if (c.size() > 4) return 0;  // no character is that long
    uint32_t code = first & (0x7F >> c.size());
    for (const char next : c.substr(1)) code = code << 6 | (static_cast<unsigned char>(next) & 0x3F);
    return code;
}

// Chinese punctuation such as ， lies outside these ranges.
bool isChinese(uint32_t code) { return (code >= 0x4E00 && code <= 0x9FFF) || (code >= 0x3400 && code <= 0x4DBF); }

bool isPlain(std::string_view c) {
    const uint32_t code = codeOf(c);
    // isalnum() is asked only about ASCII, as larger codes could be outside its range.
    return code < 128 ? std::isalnum(static_cast<int>(code)) != 0 : isChinese(code);
}

// True if the text contains only spaces and line breaks. The wide Chinese space counts, too.
bool isBlank(std::string_view text) {
    for (size_t i = 0; i < text.size();) {
        const size_t end = Utf8::next(text, i);
        const std::string_view c = text.substr(i, end - i);
        if (c != " " && c != "\n" && c != "\u3000") return false;
        i = end;
    }
    return true;
}

}  // namespace

std::string filterSpecChars(std::string_view text, bool onlyChinese) {
    std::string kept;
    for (size_t i = 0; i < text.size();) {
        const size_t end = Utf8::next(text, i);
        const std::string_view c = text.substr(i, end - i);
        if (onlyChinese ? isChinese(codeOf(c)) : isPlain(c)) kept += c;
        i = end;
    }
    return kept;
}

bool checkInvalidAscill(std::string_view text, bool isDescription) {
    // A name can contain only letters, digits and Chinese characters. A description can also contain punctuation and
    // line breaks, but no "<", ">" or backslash.
    if (!isDescription) return filterSpecChars(text).size() != text.size();
    // Single bytes are enough here, since all bytes of longer characters are 128 or more. The cast
    // keeps them from counting as negative and thus as control characters.
    for (const char c : text) {
        if ((static_cast<unsigned char>(c) < ' ' && c != '\n') || c == '<' || c == '>' || c == '\\') return true;
    }
    return false;
}

TextFault findNameFault(std::string_view name) {
    constexpr int kShortest = 2, kLongest = 7;
    const int length = Utf8::count(name);
    // Comes before the test for short names, which would otherwise also catch an empty one.
    // Lengths count characters, not bytes.
    if (name.empty()) return TextFault::kEmpty;
    if (length < kShortest) return TextFault::kShort;
    if (length > kLongest) return TextFault::kLong;
    return checkInvalidAscill(name) ? TextFault::kInvalid : TextFault::kNone;
}

TextFault findDescriptionFault(std::string_view text) {
    constexpr int kLongest = 50;
    if (isBlank(text)) return TextFault::kEmpty;
    if (Utf8::count(text) > kLongest) return TextFault::kLong;
    return checkInvalidAscill(text, true) ? TextFault::kInvalid : TextFault::kNone;
}

bool isUtf8(std::string_view text) {
    try {
        // dump() throws an exception if a text isn't valid UTF-8. Its result isn't needed.
        static_cast<void>(nlohmann::json(text).dump());
        return true;
    } catch (const nlohmann::json::exception&) {
        return false;
    }
}

bool isCountryName(std::string_view name) {
    constexpr int kLongest = 2;
    return !name.empty() && Utf8::count(name) <= kLongest && filterSpecChars(name, true) == name;
}
