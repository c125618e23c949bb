#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Reports an error with the call stack: on the console, to the running scene, and with player, server and versions to
// the crash reporter. Any number of values of any kind; absent ones read "nil".
void logErrorParts(const std::vector<std::string>& parts);

namespace logError_ {
template <class T>
std::string text(const T& value) {
    if constexpr (std::is_same_v<T, std::nullptr_t> || std::is_same_v<T, std::nullopt_t>)
        return "nil";
    else if constexpr (std::is_same_v<T, bool>)
        return value ? "true" : "false";
    else if constexpr (std::is_floating_point_v<T>) {
        char buffer[32];
        std::snprintf(buffer, sizeof buffer, "%.14g", static_cast<double>(value));
        return buffer;
    } else if constexpr (std::is_arithmetic_v<T>)
        return std::to_string(value);
    else if constexpr (requires { value.has_value(); })
        return value ? text(*value) : "nil";
    else
        return std::string(std::string_view(value));
}
}  // namespace logError_

template <class... A>
void logError(const A&... values) {
    logErrorParts({logError_::text(values)...});
}
