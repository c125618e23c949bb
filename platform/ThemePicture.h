/*
 * Caches drawn textures by a text key. keyOf joins a kind and its parameters into that key, and
 * picture returns the living texture for it or makes a new one from a function that draws at a
 * given scale.
 */
#pragma once

#include <map>
#include <string>

#include "platform/Canvas.h"

// What the files that draw the theme's pictures share.

constexpr float kPi = 3.14159265f;
constexpr Canvas::TextStyle kCentered{.font = Font::K, .align = 0.5f};

// Equal pictures are one texture while somebody shows them.
template <class Draw>
std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, Draw draw) {
    // The map is static in a template, so each Draw type, and with it each lambda, has its own
    // keys.
    static std::map<std::string, std::weak_ptr<Texture>> known;
    if (auto texture = known[key].lock()) return texture;
    if (known.size() > 1000) std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    auto texture = std::make_shared<Texture>(
        [size, margin, draw](float scale) {
            Canvas canvas(size, scale, margin);
            draw(canvas);
            return canvas.take();
        },
        size, margin);
    known[key] = texture;
    return texture;
}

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
