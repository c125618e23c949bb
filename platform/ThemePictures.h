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

// The same with somebody's face, which takes a few milliseconds: a screen full of them comes over some frames, and only
// once. `form` tells apart what is of one kind.
std::shared_ptr<Texture> picture(const char* kind, const Theme::Person& person, std::string_view form, Size size,
                                 float margin, std::function<void(Canvas&)> draw);
// That of a hero, by his id; empty while nobody has painted him.
Theme::Face faceOfHero(int heroId);
// The middle of the face lies at (x, y). `scale`: 1 is the size of a hero's file.
void paintFace(Canvas& canvas, const Theme::Face& face, float x, float y, float scale);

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
