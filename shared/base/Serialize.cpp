/*
 * Loads the texts into one map and fills values into their placeholders. format() gets its pattern
 * from text(), then fillValues() walks through the placeholders, lets fitted() convert each value
 * to the type that its placeholder needs, and gives the result to fmt's printf functions. Missing
 * texts and values that don't fit are reported once, and the caller still gets a text to show.
 */
#include "Serialize.h"

#include <fmt/args.h>
#include <fmt/printf.h>

#include <charconv>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "Util/FindIn.h"
#include "Util/ToText.h"
#include "platform/Files.h"
#include "platform/Log.h"

namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

const Texts& texts() {
    static FileCache<Texts> all([] {
        Texts merged;
        for (const std::string& file : Files::list("texts")) {
            const auto content = Files::parse(Files::read(file).value_or(""));
            if (!content.is_object()) {
                reportError(file + " is no object of texts");
                continue;
            }
            for (const auto& [key, value] : content.items()) {
                // emplace() doesn't overwrite, so if two files have the same key, the text from
                // the file listed first stays.
                if (!value.is_string())
                    reportError(file + ": \"" + key + "\" is no text");
                else if (!merged.emplace(key, value.get<std::string>()).second)
                    reportError(file + ": \"" + key + "\" exists in another file, too");
            }
        }
        return merged;
    });
    return *all;
}

void reportOnce(const std::string& line) {
    static std::set<std::string> logged;
    if (logged.insert(line).second) reportError(line);
}

// Converts a value for its placeholder: to a text for %s, to a whole number for %d, and to a decimal number for others
// such as %f. `memory` stores the text.
Serialize::Value fitted(const Serialize::Value& value, char place, std::string& memory) {
    if (place == 's') {
        if (std::holds_alternative<std::string_view>(value)) return value;
        // The returned Value is only a view of `memory`, so `memory` must live until the text is
        // formatted.
        memory = std::visit([](const auto& number) { return toText(number); }, value);
        return memory;
    }
    double number = 0;
    if (const auto* text = std::get_if<std::string_view>(&value)) {
        const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), number);
        // A text counts as a number only if all of it can be read: "12" does, but "12a" stays a
        // text.
        if (error != std::errc() || end != text->data() + text->size()) return value;
    } else if (const auto* whole = std::get_if<int64_t>(&value)) {
        if (place == 'd') return value;
        number = static_cast<double>(*whole);
    } else {
        number = std::get<double>(value);
    }
    constexpr double kLargest = 9e18;
    // int64_t ends at about 9.22e18, and casting a larger number would be undefined. Such numbers,
    // and NaN, stay decimal.
    if (place == 'd' && std::abs(number) < kLargest) return static_cast<int64_t>(number);
    return number;
}

constexpr int64_t kGroupsFrom = 10000;

std::string grouped(int64_t number) {
    std::string digits = std::to_string(number);
    // The minus sign takes up one more place, so that -123456 becomes -123,456 and not -,123,456.
    for (size_t at = digits.size(); at > 3 + (number < 0);) digits.insert(at -= 3, ",");
    return digits;
}

}  // namespace

const std::string* Serialize::find(std::string_view key) { return findIn(texts(), key); }

const std::string* Serialize::find(int code) { return find(std::to_string(code)); }

const std::string& Serialize::text(std::string_view key) {
    if (const std::string* found = find(key)) return *found;
    reportOnce("no text for " + std::string(key));
    // The caller gets a reference, so the key is kept here for good. Adding more keys doesn't move
    // the elements of a set.
    static std::set<std::string, std::less<>> missing;
    return *missing.emplace(key).first;
}

std::string Serialize::fillValues(std::string_view wanted, std::vector<Value> values, bool groups) {
    std::string pattern(wanted);
    // Has its full size from the start, because the arguments can point into these strings, and
    // growing the vector could move them.
    std::vector<std::string> memory(values.size());
    fmt::dynamic_format_arg_store<fmt::printf_context> store;
    size_t next = 0;
    for (size_t at = pattern.find('%'); at < pattern.size() && next < values.size(); at = pattern.find('%', at + 1)) {
        // Skips flags, width and precision: in %-5.2f, this finds the f.
        at = pattern.find_first_not_of("+-#0123456789. ", at + 1);
        if (at == std::string::npos) break;
        if (pattern[at] == '%') continue;
        Value value = fitted(values[next], pattern[at], memory[next]);
        const auto* whole = std::get_if<int64_t>(&value);
        // A %d with flags or a width, such as %05d, gets no commas. A grouped number is a text, so
        // its %d becomes %s: 12480 is passed as "12,480".
        if (groups && whole && pattern[at] == 'd' && pattern[at - 1] == '%' && std::abs(*whole) >= kGroupsFrom) {
            value = memory[next] = grouped(*whole);
            pattern[at] = 's';
        }
        std::visit([&store](const auto& argument) { store.push_back(argument); }, value);
        ++next;
    }
    try {
        return fmt::vsprintf(fmt::string_view(pattern), fmt::basic_format_args<fmt::printf_context>(store));
    } catch (const fmt::format_error& error) {
        reportOnce("\"" + std::string(wanted) + "\" does not fit its values: " + error.what());
        return std::string(wanted);
    }
}
