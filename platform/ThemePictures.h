#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/Canvas.h"
#include "platform/Theme.h"

// Returns a texture that `draw` draws when the texture is first shown. Calls with the same key share one texture while
// it is in use.
std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, std::function<void(Canvas&)> draw);

// Returns a shared texture with a picture of a person. Drawing a face takes a few milliseconds. Therefore some of these
// pictures can appear a few frames later, and the latest few hundred stay in memory until Theme::removeUnused(). `form`
// distinguishes pictures of the same kind.
std::shared_ptr<Texture> picture(const char* kind, const Theme::Person& person, std::string_view form, Size size,
                                 float margin, std::function<void(Canvas&)> draw);
// Returns the position of a hero's face. Its `art` is empty if data/art has no picture of this hero.
Theme::Face faceOfHero(int heroId);
// Draws a face whose middle is at (x, y). With the scale 1, it is as large as in the picture of a hero.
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

// Returns a name in a painter's handwriting, written downwards, with a seal in the colour of the quality.
std::shared_ptr<Texture> inscription(const std::string& name, int quality, float scale);

// Draws the frame and the background of a card in the colours of a quality. Afterwards the background is the canvas's
// current path, so the caller can clip to it.
void drawCardFrame(Canvas& canvas, float width, float height, const Theme::QualityColors& colors, float corner = 12,
                   float border = 4);

std::vector<std::string_view> charactersOf(std::string_view word);
const char* letterOf(Theme::Country country);  // the character on the country's seal; "" for Country::None
// Draws a strip of paper with a name, written downwards. Below the name is the seal of the country, unless `country` is
// empty. With the scale 1, the strip is 32 wide.
void drawNameSlip(Canvas& canvas, float x, float y, const std::vector<std::string_view>& letters, float scale,
                  std::string_view country = {});
