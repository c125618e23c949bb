#pragma once

#include <string>
#include <string_view>

// Functions for UTF-8 texts. They never cut a character in the middle. Positions are in bytes.
namespace Utf8 {
inline bool isInside(char c) { return (c & 0xC0) == 0x80; }
// Returns the position after the character at `at`. A byte that belongs to no character counts as a character.
inline size_t next(std::string_view text, size_t at) {
    if (at >= text.size()) return at;
    const auto first = static_cast<unsigned char>(text[at]);
    const size_t end = at + (first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1);
    for (++at; at < end && at < text.size() && isInside(text[at]);) ++at;
    return at;
}
inline int count(std::string_view text) {
    int characters = 0;
    for (const char c : text) characters += !isInside(c);
    return characters;
}
// Returns the first characters of a text.
inline std::string_view head(std::string_view text, int characters) {
    size_t end = 0;
    while (characters-- > 0 && end < text.size()) end = next(text, end);
    return text.substr(0, end);
}
}  // namespace Utf8
