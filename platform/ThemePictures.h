#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/Canvas.h"

// Equal pictures are one texture while somebody shows them.
std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, std::function<void(Canvas&)> draw);

template <class... A>
std::string keyOf(const char* kind, const A&... parts) {
    std::string key = kind;
    const auto add = [&key](const auto& part) {
        key += '|';
        if constexpr (std::is_convertible_v<decltype(part), std::string_view>)
            key += std::string_view(part);
        else
            key += std::to_string(part);
    };
    (add(parts), ...);
    return key;
}
