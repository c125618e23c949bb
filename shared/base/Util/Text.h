#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Functions for UTF-8 texts. Only ASCII characters count as white space.
namespace Text {

std::string_view trim(std::string_view text);
std::string_view trimLeft(std::string_view text);
std::string_view trimRight(std::string_view text);
std::string trimAllSpace(std::string_view text);
std::string trimAllNewline(std::string_view text);

// Splits a text at each of the characters in `separators`. Empty parts are left out.
std::vector<std::string> split(std::string_view text, std::string_view separators = "|");
// Splits a text at each `separator`. Empty parts are kept, except for the last one.
std::vector<std::string> split_char(std::string_view text, char separator);

// Positions count characters, not bytes, and begin at 1. `last` is included.
int utf8Len(std::string_view text);
std::string getChar(std::string_view text, int position);
std::string getSubString(std::string_view text, int first, int last);

// Returns the surname and the given name of a person. Some surnames have two characters.
std::pair<std::string, std::string> splitName(std::string_view name);

std::string firstCharUpper(std::string text);
// Replaces "{name}" by the value with this key, "{1}" by the first value of a list, and "{rate%}" by the value of
// `rate` as a percentage.
std::string formatTable(std::string_view text, const nlohmann::json& record);
// Splits "#Q5#content" into the colour and the content. Returns nothing if the text has another form.
std::optional<std::pair<std::string, std::string>> colorIdAndContent(std::string_view text);

// Shortens numbers above 1000: 9900 becomes 9.9千, 125000 becomes 12.5万.
std::string formatCount(int64_t count);

}  // namespace Text
