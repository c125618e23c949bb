#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

// Texts for the screen, from data/texts/*.json. Their keys are names or error codes of the server.
namespace Serialize {

// Returns null if there is no such text.
const std::string* find(std::string_view key);
const std::string* find(int code);

// Returns the text. If it is missing, returns the key and reports this once.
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

// Fills in the placeholders of a text, such as %s and %d. %s accepts numbers, too, and %d cuts off decimals. If the
// values don't fit, this is reported and the text is returned unchanged.
template <class... A>
std::string fill(std::string_view pattern, const A&... values) {
    return fillValues(pattern, {valueOf(values)...});
}
// Fills in the %s and %d of the text with this key, like fill(). %d shows numbers from 10,000 on with commas: 12,480.
template <class... A>
std::string format(std::string_view key, const A&... values) {
    return fillValues(text(key), {valueOf(values)...}, true);
}

}  // namespace Serialize
