/*
 * Draws flags from shapes: a banner above three soldiers that stands in for a person's picture,
 * and the bare flag of a troop. Both take the colour of their cloth from tonesOf(), so a country
 * looks alike on either. The banner is requested as text, which bannerPicture splits into the
 * values for drawBanner(); troopFlag() gets its values directly.
 */
#include "Pictures/ThemeFlags.h"

#include <algorithm>

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"

using namespace Palette;

namespace {

// People without a country have the colours of the country 群.
std::string tonesOf(Theme::Country country) {
    const auto worn = country == Theme::Country::None ? Theme::Country::Qun : country;
    return "country" + std::to_string(static_cast<int>(worn));
}

// Returns a war banner with a name above three soldiers.
std::shared_ptr<Texture> drawBanner(std::string_view name, Theme::Country country, float h, bool mirrored) {
    const Size size{h * 0.9f, h * 1.15f};
    return picture(
        keyOf("banner", name, static_cast<int>(country), h, mirrored), size, 0,
        [=, title = std::string(name)](Canvas& c) {
            const std::string tones = tonesOf(country);
            const Color color = Art::colorOf(tones);
            // x and y are the foot of the pole. With h = 120, the picture is 108 x 138, the foot
            // is at 126 and the pole ends at 6, which leaves space for the knob.
            const float s = mirrored ? -1 : 1, x = size.width / 2, y = size.height - h * 0.1f;
            c.ellipse(x, y, h * 0.36f, h * 0.09f);
            c.fill({rgb(0x2E2A25), 0.28f});
            c.line(x, y, x, y - h, rgb(0x4A3525), h * 0.035f);
            c.circle(x, y - h, h * 0.035f);
            c.fill(bronze2);
            // Only s turns the cloth to the other side. The canvas is not mirrored until the
            // soldiers are drawn, so the characters stay readable.
            const float near = x + s * h * 0.02f, far = near + s * h * 0.36f, top = y - h * 0.95f, tall = h * 0.5f;
            c.polygon({{near, top},
                       {far, top},
                       {far, top + tall},
                       {(near + far) / 2, top + tall * 0.86f},
                       {near, top + tall}});
            c.fillVerticalGradient(y - h, y - h * 0.4f, {mix(color, kWhite, 0.14f), mix(color, ink, 0.25f)});
            c.stroke({bronze2, 0.9f}, 1.2f);
            // The name is written downwards.
            const auto letters = charactersOf(title);
            const auto count = static_cast<float>(letters.size());
            // One or two characters are h * 0.2 apart; three get tall * 0.8 / 3, which is 16 with
            // h = 120. An empty name counts as 1 here to avoid a division by zero.
            const float step = std::min(tall * 0.8f / std::max(1.f, count), h * 0.2f);
            // The notch in the cloth is at 0.86 of its height, so the name is centred at half of
            // that.
            float middle = top + tall * 0.43f - step * (count - 1) / 2;
            for (const std::string_view letter : letters) {
                c.text(letter, (near + far) / 2, middle, count > 1 ? step * 0.98f : h * 0.266f, lit, Canvas::kCentered);
                middle += step;
            }
            c.translate(x, y);
            if (mirrored) c.mirror();
            for (const Vec& place : {Vec{-0.2f, -0.03f}, Vec{0.17f, -0.02f}, Vec{0, 0.04f}})
                Art::paint(c, {"soldier-foot", tones, h * 0.0072f}, place.x * h, place.y * h);
        });
}

// Replaces the picture of a figure, see Skeleton: country, height, 1 if it is mirrored, name.
const Theme::NewPicture bannerPicture("war-banner", [](const Theme::PictureText& text) {
    // Numbers outside the enum must not reach the cast: 9 becomes Country::Qun.
    const int country = std::clamp(text.number(1, 0), 0, static_cast<int>(Theme::Country::Qun));
    return drawBanner(text.part(4), static_cast<Theme::Country>(country), static_cast<float>(text.number(2, 120)),
                      text.number(3, 0) == 1);
});

}  // namespace

std::shared_ptr<Texture> Theme::troopFlag(int letters, Country country, float scale) {
    constexpr float kPole = 6, kTop = 15, kCloth = 32, kStep = 27;
    const float tall = kStep * static_cast<float>(std::max(1, letters)) + 14;
    // Up to three characters, the pole decides the height: 15 + 110 = 125. Four give tall = 122,
    // and the picture grows to 140.
    const Size size{44, kTop + std::max(110.f, tall + 3)};
    return picture(
        keyOf("troop flag", letters, static_cast<int>(country), scale), {size.width * scale, size.height * scale}, 0,
        [=](Canvas& c) {
            c.scale(scale);
            const Color outline = rgb(0x2A211B);
            const Color color = Art::colorOf(tonesOf(country));
            c.line(kPole, kTop - 8, kPole, kTop + 106, outline, 5);
            c.line(kPole, kTop - 8, kPole, kTop + 106, rgb(0x8A6238), 2.6f);
            c.circle(kPole, kTop - 9, 4);
            c.fill(bronze2);
            c.stroke(outline, 1.4f);
            const float left = kPole + 1, right = left + kCloth, foot = kTop + tall;
            c.polygon({{left, kTop}, {right, kTop}, {right, foot}, {left + kCloth / 2, foot - 8}, {left, foot}});
            c.fillVerticalGradient(kTop, foot, {mix(color, ink, 0.2f), mix(color, ink, 0.55f)});
            // Both strokes follow the path of the filled cloth. The wide one must come first, or
            // it would hide the bronze.
            c.stroke(outline, 3.4f);
            c.stroke(bronze2, 1.6f);
        });
}
