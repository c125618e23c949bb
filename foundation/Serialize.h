#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

// The texts that players see: data/texts/*.json, by text key or by a server's error code.
namespace Serialize {

// Null when there is no such text.
const std::string* find(std::string_view key);
const std::string* find(int code);

// The text, or the key itself, which is then reported once.
const std::string& text(std::string_view key);

using Value = std::variant<int64_t, double, std::string_view>;
template <class T>
Value valueOf(const T& value) {
    if constexpr (std::is_floating_point_v<T>)
        return static_cast<double>(value);
    else if constexpr (std::is_convertible_v<T, int64_t>)
        return static_cast<int64_t>(value);
    else
        return std::string_view(value);
}
std::string fillValues(std::string_view pattern, std::vector<Value> values, bool groups = false);

// Fills the %s and %d of a text from a table. Any number fits %s; %d drops its fraction. A text that does not fit its
// values is reported and shown unfilled.
template <class... A>
std::string fill(std::string_view pattern, const A&... values) {
    return fillValues(pattern, {valueOf(values)...});
}
// The same for the text of a key, which the player reads: large amounts of %d are grouped, 12,480.
template <class... A>
std::string format(std::string_view key, const A&... values) {
    return fillValues(text(key), {valueOf(values)...}, true);
}

}  // namespace Serialize
