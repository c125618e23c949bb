#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/Canvas.h"
#include "platform/Theme.h"

// Returns a texture that `drawing` draws when the texture is first shown. Calls with the same key share one texture
// while it is in use.
std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, Texture::Layers layers);
std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, std::function<void(Canvas&)> draw);
// The same for a picture that takes a few milliseconds to draw, for example a face. Some of these pictures can appear a
// few frames later. The latest few hundred can be shared even if no node uses them any more.
std::shared_ptr<Texture> slowPicture(const std::string& key, Size size, float margin, Texture::Layers layers);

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

std::vector<std::string_view> charactersOf(std::string_view word);
