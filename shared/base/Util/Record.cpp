/*
 * Converts nested maps and lists, held as Json, to text and back, and looks up, changes and merges
 * them by text keys. tostring() writes the one-line form that Reader parses, and dumpRecord()
 * writes a form with line breaks. find(), set() and copy() share one rule: a list is addressed by
 * positions from 1, while Json counts from 0. set() turns a list into a map when a change would
 * leave a gap, and readRecord() turns a map without gaps into a list. Failures are returned as an
 * empty optional, null or false.
 */
#include "Util/Record.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Util/TextCheck.h"
#include "Util/ToText.h"

namespace {

using Json = nlohmann::json;

// The number must fill the whole text, so "5a", " 5" and "" give nothing. Negative numbers pass,
// so callers that need a position check the range themselves.
std::optional<int64_t> wholeNumber(std::string_view text) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

// A line break has to be escaped because readText() rejects a raw one. Other control characters
// get exactly three digits, so that a digit after them isn't read as part of the code: a tab and
// "5" become \0095.
std::string inQuotes(std::string_view text) {
    std::string result = "\"";
    for (const char c : text) {
        if (c == '"' || c == '\\') {
            result += '\\';
            result += c;
        } else if (c == '\n') {
            result += "\\n";
        } else if (static_cast<unsigned char>(c) < 32) {
            char code[8];
            std::snprintf(code, sizeof code, "\\%03d", c);
            result += code;
        } else {
            result += c;
        }
    }
    return result + "\"";
}

// Whole numbers don't go through double, which would change large ones. Other numbers keep 14
// significant digits, and 2.0 becomes "2", so it is read back as a whole number and as a key
// equals 2.
std::string scalarText(const Json& value) {
    if (value.is_boolean()) return value.get<bool>() ? "true" : "false";
    if (value.is_number_integer()) return value.dump();
    return value.is_number() ? toText(value.get<double>()) : "nil";
}

// Reads texts that Record::tostring() has written, for example {["id"]=5}. all() returns nothing if the text contains
// an error.
class Reader {
public:
    explicit Reader(std::string_view text) : m_text(text) {}

    // An empty optional means an error, while nil is a Json null. Only white space may follow the
    // value.
    std::optional<Json> all() {
        auto value = readValue(0);
        skipSpace();
        return m_at == m_text.size() ? value : std::nullopt;
    }

private:
    // The outermost record has depth 0, so 32 records can be nested. This bounds the recursion of
    // readValue() and readRecord().
    static constexpr int kDeepest = 32;

    void skipSpace() {
        while (m_at < m_text.size() && std::isspace(static_cast<unsigned char>(m_text[m_at]))) ++m_at;
    }
    // Skips white space and returns the next character without consuming it, or '\0' at the end of
    // the text. The methods that then use m_at directly rely on this skipping.
    char next() {
        skipSpace();
        return m_at < m_text.size() ? m_text[m_at] : '\0';
    }
    // Consumes the character only if it matches. White space before it is skipped in both cases.
    bool take(char c) {
        if (next() != c) return false;
        ++m_at;
        return true;
    }

    // The first character decides the kind of value. Words other than true, false and nil are
    // errors, and whatever is left, even the end of the text, goes to readNumber(), which rejects
    // it if it isn't a number.
    std::optional<Json> readValue(int depth) {
        const char c = next();
        if (c == '{') return readRecord(depth);
        if (c == '"' || c == '\'') return readText();
        if (std::isalpha(static_cast<unsigned char>(c))) {
            const std::string word = readName();
            if (word == "true" || word == "false") return Json(word == "true");
            return word == "nil" ? std::optional(Json()) : std::nullopt;
        }
        return readNumber();
    }

    std::string readName() {
        const size_t begin = m_at;
        while (m_at < m_text.size() && (std::isalnum(static_cast<unsigned char>(m_text[m_at])) || m_text[m_at] == '_'))
            ++m_at;
        return std::string(m_text.substr(begin, m_at - begin));
    }

    std::optional<Json> readNumber() {
        // The sign is read here because from_chars() doesn't know the prefix "0x", which has to be
        // skipped between the sign and the digits: -0x10 is -16.
        const bool isNegative = take('-');
        next();
        const char* digits = m_text.data() + m_at;
        const char* const end = m_text.data() + m_text.size();
        const bool isHex = end - digits > 2 && digits[0] == '0' && (digits[1] == 'x' || digits[1] == 'X');
        if (isHex) digits += 2;
        int64_t whole = 0;
        double number = 0;
        const auto asWhole = std::from_chars(digits, end, whole, isHex ? 16 : 10);
        // Parses the same digits twice. The whole number counts only if both parsers stop at the
        // same place: "12" stays whole, but for "1e3" the first one stops at the "e", so the
        // result is the double 1000. Whole numbers too large for int64_t become doubles, too.
        const auto asNumber =
            std::from_chars(digits, end, number, isHex ? std::chars_format::hex : std::chars_format::general);
        // from_chars() accepts a minus itself, so a second one, as in "--5", is rejected here.
        // This also means that `whole` isn't negative and can be negated without overflow. The
        // last condition rejects "-inf" and "-nan".
        if (asNumber.ec != std::errc() || *digits == '-' || !std::isfinite(number)) return std::nullopt;
        m_at = static_cast<size_t>(asNumber.ptr - m_text.data());
        if (asWhole.ec == std::errc() && asWhole.ptr == asNumber.ptr) return Json(isNegative ? -whole : whole);
        return Json(isNegative ? -number : number);
    }

    // Expects m_at at the opening quote, which can be single or double. The same quote must close
    // the text.
    std::optional<Json> readText() {
        const char quote = m_text[m_at++];
        std::string text;
        while (m_at < m_text.size() && m_text[m_at] != quote) {
            const char c = m_text[m_at++];
            if (c == '\n') return std::nullopt;
            if (c != '\\') {
                text += c;
                continue;
            }
            if (m_at == m_text.size()) return std::nullopt;
            // A decimal code has one to three digits and stands for one byte, not one character.
            // Codes above 255 are errors.
            if (std::isdigit(static_cast<unsigned char>(m_text[m_at]))) {
                int code = 0;
                for (int i = 0; i < 3 && m_at < m_text.size() && std::isdigit(static_cast<unsigned char>(m_text[m_at]));
                     ++i)
                    code = code * 10 + (m_text[m_at++] - '0');
                if (code > 255) return std::nullopt;
                text += static_cast<char>(code);
                continue;
            }
            // Both texts must keep the same order, because the index in the first one selects the
            // result in the second one. A backslash before a line break stands for this line
            // break.
            constexpr std::string_view kLetters = "abfnrtv\\\"'\n", kMeant = "\a\b\f\n\r\t\v\\\"'\n";
            const size_t meant = kLetters.find(m_text[m_at++]);
            if (meant == std::string_view::npos) return std::nullopt;
            text += kMeant[meant];
        }
        if (m_at == m_text.size()) return std::nullopt;
        ++m_at;
        // The check has to wait for the whole text, since several escapes can form one character:
        // "\228\189\160" is 你.
        return isUtf8(text) ? std::optional(Json(text)) : std::nullopt;
    }

    std::optional<Json> readRecord(int depth) {
        if (depth == kDeepest) return std::nullopt;
        take('{');
        // Entries are collected first and applied in order below, so that a later entry replaces
        // an earlier one with the same key, and a later nil removes it.
        std::vector<std::pair<std::string, Json>> entries;
        int64_t position = 0;
        while (!take('}')) {
            std::optional<std::string> key;
            const size_t start = m_at;
            if (take('[')) {
                const auto value = readValue(depth + 1);
                if (!value || !take(']') || !take('=') || !(value->is_string() || value->is_number()))
                    return std::nullopt;
                // Keys are stored as text, so [7] and ["7"] are the same key.
                key = value->is_string() ? value->get<std::string>() : scalarText(*value);
            } else if (std::isalpha(static_cast<unsigned char>(next())) || next() == '_') {
                // A word can be a key, as in name = 1, or a value, as in {true}. Only the "="
                // tells them apart, so without it the reader goes back and reads the word again as
                // a value.
                key = readName();
                if (!take('=')) {
                    key.reset();
                    m_at = start;
                }
            }
            auto value = readValue(depth + 1);
            if (!value) return std::nullopt;
            // Only values without a key advance the position, and a nil does so, too: {nil, 2}
            // becomes a map with the key 2.
            if (!key) key = std::to_string(++position);
            entries.emplace_back(*key, std::move(*value));
            // A separator may also stand before the closing brace, as in {1, 2,}.
            if (!take(',') && !take(';') && next() != '}') return std::nullopt;
        }
        Json record = Json::object();
        for (auto& [key, value] : entries) {
            if (value.is_null())
                record.erase(key);
            else
                record[key] = std::move(value);
        }
        // A record with the keys 1 to n becomes a list.
        Json list = Json::array();
        // If each number from 1 to the size is a key, there can't be any other keys.
        for (size_t i = 1; i <= record.size(); ++i) {
            if (!record.contains(std::to_string(i))) return record;
        }
        // An empty record stays a map, so an empty list that was written as {} comes back as a
        // map.
        if (record.empty()) return record;
        // Goes by number because Json sorts keys as text, where "10" comes before "2".
        for (size_t i = 1; i <= record.size(); ++i) list.push_back(std::move(record[std::to_string(i)]));
        return list;
    }

    // Doesn't own the text, which must outlive the reader.
    std::string_view m_text;
    // Index of the next byte to read.
    size_t m_at = 0;
};

// Levels 0 and 1 put each value on its own line, indented by 4 and 8 spaces. Deeper records stay
// on one line. Texts are written without escapes, so read() can't restore one that contains a
// quote, for example.
std::string dumpRecord(const Json& record, int level) {
    if (record.is_string()) return "\"" + record.get<std::string>() + "\"";
    if (!record.is_structured()) return scalarText(record);
    const std::string indent = level < 2 ? "\n" + std::string(size_t(level + 1) * 4, ' ') : "";
    std::string text = "{" + indent;
    bool isFirst = true;
    for (const auto& [key, value] : record.items()) {
        if (!std::exchange(isFirst, false)) text += level < 2 ? "," + indent : ", ";
        if (record.is_object()) text += (wholeNumber(key) ? "[" + key + "]" : key) + "=";
        text += dumpRecord(value, level + 1);
    }
    return text + (level == 0 ? "\n}\n" : level == 1 ? "\n    }" : "}");
}

}  // namespace

// The pointer leads into `record` and can become invalid when `record` changes. A stored null
// gives a pointer to this null, not a null pointer.
Json* Record::find(Json& record, std::string_view key) {
    if (record.is_array()) {
        const auto position = wholeNumber(key);
        return position && *position >= 1 && *position <= static_cast<int64_t>(record.size())
                   ? &record[static_cast<size_t>(*position - 1)]
                   : nullptr;
    }
    if (!record.is_object()) return nullptr;
    const auto found = record.find(key);
    return found == record.end() ? nullptr : &*found;
}

const Json* Record::find(const Json& record, std::string_view key) { return find(const_cast<Json&>(record), key); }

// Looks only at maps: for a list or a single value, Json's find() returns end(), so the result is
// `otherwise`. A bool becomes "true" or "false".
std::string Record::textOr(const Json& record, const std::string& key, std::string otherwise) {
    const auto value = record.find(key);
    if (value == record.end() || value->is_null()) return otherwise;
    if (value->is_string()) return value->get<std::string>();
    return value->is_structured() ? otherwise : value->dump();
}

bool Record::set(Json& record, std::string_view key, Json value) {
    if (record.is_array()) {
        const auto position = wholeNumber(key);
        const auto size = static_cast<int64_t>(record.size());
        // A value may also go to the place just after the end, which makes the list longer. Null
        // can only remove something that exists.
        if (position && *position >= 1 && *position <= size + (value.is_null() ? 0 : 1)) {
            if (!value.is_null()) {
                if (*position > size) record.push_back(nullptr);
                record[static_cast<size_t>(*position - 1)] = std::move(value);
                return true;
            }
            // Removing the last value leaves no gap, so the list stays a list. Removing the second
            // of three values continues below and gives a map with the keys 1 and 3.
            if (*position == size) return record.erase(record.size() - 1), true;
        }
        // There is nothing to remove, so the list needn't become a map.
        if (value.is_null() && (!position || *position < 1 || *position > size)) return true;
        // A list can't have gaps or names as keys, so the list becomes a map.
        Json map = Json::object();
        for (size_t i = 0; i < record.size(); ++i) map[std::to_string(i + 1)] = std::move(record[i]);
        record = std::move(map);
    }
    if (!record.is_object()) return false;
    if (value.is_null())
        record.erase(std::string(key));
    else
        record[std::string(key)] = std::move(value);
    return true;
}

// A null in `source` removes the key from the target. Lists are merged by position: copying {9} to
// {1, 2} gives {9, 2}. An empty record changes nothing where the target already has a record.
void Record::copy(Json& target, const Json& source) {
    for (const auto& [name, value] : source.items()) {
        // For a list, items() names the values from "0", but find() and set() count from 1.
        const std::string key = source.is_array() ? std::to_string(std::stoll(name) + 1) : name;
        Json* old = find(target, key);
        if (!value.is_structured()) {
            set(target, key, value);
        } else if (old && old->is_structured()) {
            copy(*old, value);
        } else {
            set(target, key, value);
        }
    }
}

std::string Record::tostring(const Json& record) {
    if (record.is_string()) return inQuotes(record.get_ref<const std::string&>());
    if (!record.is_structured()) return scalarText(record);
    std::string text = "{";
    bool isFirst = true;
    for (const auto& [key, value] : record.items()) {
        if (!std::exchange(isFirst, false)) text += record.is_array() ? ", " : ",";
        // Brackets around each key let read() accept names with spaces or punctuation. Whole
        // numbers have no quotes.
        if (record.is_object()) text += "[" + (wholeNumber(key) ? key : inQuotes(key)) + "]=";
        text += tostring(value);
    }
    return text + "}";
}

std::string Record::dump(const Json& record) { return dumpRecord(record, 0); }

std::optional<Json> Record::read(std::string_view text) {
    // In bytes. A longer text is rejected before any of it is parsed.
    constexpr size_t kLongest = 64 * 1024;
    return text.size() > kLongest ? std::nullopt : Reader(text).all();
}
