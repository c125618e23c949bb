/*
 * Trims, splits, cuts and formats UTF-8 texts. Trimming and splitting work on bytes, which is
 * enough for ASCII separators, because their bytes don't occur inside longer characters. Functions
 * with positions step from character to character with Utf8::next(). formatTable() takes its
 * values from Record, so its names follow the rules of Record::find().
 */
#include "Util/Text.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "Util/Record.h"
#include "Util/ToText.h"
#include "platform/Utf8.h"

namespace {

constexpr std::string_view kSpace = " \t\n\v\f\r";

std::string without(std::string_view text, std::string_view characters) {
    std::string rest;
    for (const char c : text) {
        if (characters.find(c) == std::string_view::npos) rest += c;
    }
    return rest;
}

}  // namespace

std::string_view Text::trimLeft(std::string_view text) {
    // If there is only white space, the search returns npos, and min() turns this into the size,
    // so the result is empty.
    return text.substr(std::min(text.size(), text.find_first_not_of(kSpace)));
}
// If nothing is found, npos + 1 wraps around to 0, which gives an empty text.
std::string_view Text::trimRight(std::string_view text) { return text.substr(0, text.find_last_not_of(kSpace) + 1); }
std::string_view Text::trim(std::string_view text) { return trimLeft(trimRight(text)); }
std::string Text::trimAllSpace(std::string_view text) { return without(text, kSpace); }
std::string Text::trimAllNewline(std::string_view text) { return without(text, "\n\r"); }

std::vector<std::string> Text::split(std::string_view text, std::string_view separators) {
    std::vector<std::string> fields;
    for (size_t at = text.find_first_not_of(separators); at != std::string_view::npos;) {
        const size_t end = std::min(text.size(), text.find_first_of(separators, at));
        fields.emplace_back(text.substr(at, end - at));
        at = text.find_first_not_of(separators, end);
    }
    return fields;
}

std::vector<std::string> Text::split_char(std::string_view text, char separator) {
    std::vector<std::string> fields;
    // The loop ends once the text is used up, so "a##b" gives three parts, but "a#" only one.
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.size(), text.find(separator, at));
        fields.emplace_back(text.substr(at, end - at));
        at = end + 1;
    }
    return fields;
}

int Text::utf8Len(std::string_view text) {
    int characters = 0;
    for (size_t i = 0; i < text.size(); i = Utf8::next(text, i)) ++characters;
    return characters;
}

std::string Text::getChar(std::string_view text, int position) { return getSubString(text, position, position); }

// Until `first` is reached, `begin` follows `end`, so a range that starts after the text or ends
// before it starts is empty. For 2 to 3 of "abcd", `begin` stops at 1 and `end` at 3, which gives
// "bc".
std::string Text::getSubString(std::string_view text, int first, int last) {
    size_t begin = 0, end = 0;
    for (int position = 1; end < text.size() && position <= last; ++position) {
        if (position == first) begin = end;
        end = Utf8::next(text, end);
        if (position < first) begin = end;
    }
    return std::string(text.substr(begin, end - begin));
}

std::pair<std::string, std::string> Text::splitName(std::string_view name) {
    constexpr std::string_view kDouble[] = {"诸葛", "夏侯", "司马", "公孙", "太史", "皇甫", "欧阳", "上官", "淳于"};
    const bool isDouble = std::ranges::any_of(kDouble, [name](std::string_view one) { return name.starts_with(one); });
    // A name that consists only of such a surname is split after its first character, so that the
    // given name isn't empty.
    const int length = isDouble && utf8Len(name) > 2 ? 2 : 1;
    return {getSubString(name, 1, length), getSubString(name, length + 1, utf8Len(name))};
}

std::string Text::firstCharUpper(std::string text) {
    if (!text.empty()) text[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(text[0])));
    return text;
}

std::string Text::formatTable(std::string_view text, const nlohmann::json& record) {
    std::string result;
    while (true) {
        const size_t close = text.find('}');
        // Takes the last "{" before the first "}", so in "{a{b}" the name is "b", and "{a" stays
        // as text.
        const size_t open = text.substr(0, close).rfind('{');
        if (close == std::string_view::npos) return result + std::string(text);
        if (open == std::string_view::npos) {
            result += text.substr(0, close + 1);
        } else {
            std::string name(text.substr(open + 1, close - open - 1));
            const bool isShare = name.ends_with('%');
            if (isShare) name.pop_back();
            const nlohmann::json* value = Record::find(record, name);
            result += text.substr(0, open);
            // A missing value leaves nothing in place of the braces. With "%", 0.25 becomes "25%",
            // but a value that isn't a number is inserted unchanged. Inserted text isn't searched
            // for braces again.
            if (value && isShare && value->is_number())
                result += toText(value->get<double>() * 100) + "%";
            else if (value)
                result += value->is_string() ? value->get<std::string>() : Record::tostring(*value);
        }
        text.remove_prefix(close + 1);
    }
}

std::optional<std::pair<std::string, std::string>> Text::colorIdAndContent(std::string_view text) {
    const auto fields = split_char(text, '#');
    // split_char() leaves out an empty last part, so "#Q5#a#" also has three fields. The check of
    // the last character rejects it.
    if (fields.size() != 3 || !fields[0].empty() || fields[1].empty() || text.back() == '#') return std::nullopt;
    return std::pair(fields[1], fields[2]);
}

std::string Text::formatCount(int64_t count) {
    const auto tenths = [](int64_t number, const char* unit) {
        return std::to_string(number / 10) + (number % 10 ? "." + std::to_string(number % 10) : "") + unit;
    };
    // Digits are cut off, not rounded: 12999 / 1000 is 12 tenths, which gives 1.2万. Exactly 1000
    // stays "1000", and so do negative numbers stay as they are.
    if (count >= 10000) return tenths(count / 1000, "万");
    return count > 1000 ? tenths(count / 100, "千") : std::to_string(count);
}
