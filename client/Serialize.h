#pragma once

#include <fmt/printf.h>

#include <string>
#include <string_view>

// The texts that players see: data/texts/*.json, by text key or by a server's error code.
namespace Serialize {

// Null when there is no such text.
const std::string* find(std::string_view key);
const std::string* find(int code);

// The text, or the key itself, which is then logged once.
const std::string& text(std::string_view key);

std::string reportUnfit(std::string_view key, std::string_view reason);

// Fills the %s and %d of a text. One that does not fit its values is logged and shown unfilled.
template <class... A>
std::string format(std::string_view key, const A&... values) {
    const std::string& pattern = text(key);
    try {
        return fmt::sprintf(pattern, values...);
    } catch (const fmt::format_error& error) {
        return reportUnfit(key, error.what());
    }
}

}  // namespace Serialize
