#pragma once

#include <cstdio>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

// Converts a number, a bool, a text or an optional to text. Whole numbers have no decimal point, and an empty optional
// is "nil".
template <class T>
std::string toText(const T& value) {
    if constexpr (std::is_same_v<T, std::nullptr_t> || std::is_same_v<T, std::nullopt_t>) {
        return "nil";
    } else if constexpr (std::is_same_v<T, bool>) {
        return value ? "true" : "false";
    } else if constexpr (std::is_floating_point_v<T>) {
        char buffer[32];
        std::snprintf(buffer, sizeof buffer, "%.14g", static_cast<double>(value));
        return buffer;
    } else if constexpr (std::is_arithmetic_v<T>) {
        return std::to_string(value);
    } else if constexpr (requires { value.has_value(); }) {
        return value ? toText(*value) : "nil";
    } else {
        return std::string(std::string_view(value));
    }
}
