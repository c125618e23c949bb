#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Texts are UTF-8; white space is that of ASCII.
namespace Text {

std::string_view trim(std::string_view text);
std::string_view trimLeft(std::string_view text);
std::string_view trimRight(std::string_view text);
std::string trimAllSpace(std::string_view text);
std::string trimAllNewline(std::string_view text);

// Each character of `separators` separates; empty fields are left out.
std::vector<std::string> split(std::string_view text, std::string_view separators = "|");
// Keeps empty fields, but for a last one.
std::vector<std::string> split_char(std::string_view text, char separator);

// In characters, counted from 1, both ends included.
int utf8Len(std::string_view text);
std::string getChar(std::string_view text, int position);
std::string getSubString(std::string_view text, int first, int last);

// A person's surname, which some have in two characters, and given name.
std::pair<std::string, std::string> splitName(std::string_view name);

std::string firstCharUpper(std::string text);
// "{1}" by the record's item at 1, "{name}" by its value, "{rate%}" by its value in per cent.
std::string formatTable(std::string_view text, const nlohmann::json& record);
// "#Q5#content" as its colour and its content.
std::optional<std::pair<std::string, std::string>> colorIdAndContent(std::string_view text);

// A large amount in few characters: 1000, 9.9千, 12.5万.
std::string formatCount(int64_t count);

}  // namespace Text
