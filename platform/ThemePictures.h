#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/Canvas.h"
#include "platform/Theme.h"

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

// A name as a painter writes it, downwards, with his seal in the colour of its quality.
std::shared_ptr<Texture> inscription(const std::string& name, int quality, float scale);

// The frame and ground of a card in the colours of a quality; its ground is the path then, to clip by.
void drawCardFrame(Canvas& canvas, float width, float height, const Theme::QualityColors& colors, float corner = 12,
                   float border = 4);

std::vector<std::string_view> charactersOf(std::string_view word);
const char* letterOf(Theme::Country country);  // on its seal; "" for none
// A name that runs down a strip of paper, its country's seal below it; `scale` 1 suits a large card.
void drawNameSlip(Canvas& canvas, float x, float y, const std::vector<std::string_view>& letters, float scale,
                  std::string_view country = {});
