/*
 * Draws the paper and metal parts from which hero cards and item cells are built. inscription()
 * makes a texture of its own, while drawNameSlip(), drawCardFrame() and clipToCell() work on the
 * caller's canvas. The latter two leave something behind for the drawing that follows: a path or a
 * clip. letterOf() supplies the character for the seal.
 */
#include "Pictures/ThemeCards.h"

#include "platform/Palette.h"
#include "platform/ThemePictures.h"

using namespace Palette;

std::shared_ptr<Texture> inscription(const std::string& name, int quality, float scale) {
    constexpr float kStep = 27, kSeal = 16, kMiddle = 17;
    const auto letters = static_cast<float>(charactersOf(name).size());
    // Two characters give a height of 2 * 27 + 16 + 12 = 82: the loop leaves y at 69, the seal
    // covers 63 to 79, and 3 remain for its stroke.
    const Size size{2 * kMiddle, letters * kStep + kSeal + 12};
    const auto draw = [=, colors = Theme::quality(quality)](Canvas& c) {
        c.scale(scale);
        float y = 15;
        for (const std::string_view letter : charactersOf(name)) {
            c.text(letter, kMiddle, y, 26, paperInk,
                   {.font = Font::K, .align = 0.5f, .outline = 1.6f, .outlineInk = {lit, 0.75f}});
            y += kStep;
        }
        y -= 6;
        c.roundBox(kMiddle - kSeal / 2, y, kSeal, kSeal, 2.5f);
        c.fill(colors.frame);
        c.stroke(colors.deep, 1);
        c.roundBox(kMiddle - 5, y + 3, 10, 10, 1.5f);
        c.stroke({Palette::lit, 0.85f}, 1.2f);
        c.line(kMiddle, y + 3, kMiddle, y + 13, {Palette::lit, 0.85f}, 1.2f);
    };
    return picture(keyOf("inscription", name, quality, scale), {size.width * scale, size.height * scale}, 2, draw);
}

void drawNameSlip(Canvas& c, float x, float y, const std::vector<std::string_view>& letters, float scale,
                  std::string_view country) {
    const float width = 32 * scale, step = 24 * scale;
    // With the scale 1, two characters and a country give 48 + 34 = 82. The characters are centred
    // at 17 and 41, and the seal covers 56 to 76.
    const float height = static_cast<float>(letters.size()) * step + (country.empty() ? 10 : 34) * scale;
    c.roundBox(x + 1.5f, y + 3, width, height, 0, 0, 3, 3);
    c.fill({ink, 0.45f});
    c.roundBox(x, y, width, height, 0, 0, 3, 3);
    c.fillVerticalGradient(y, y + height, {paper0, paper1});
    for (const float edge : {3.f, width - 3}) c.line(x + edge, y + 2, x + edge, y + height - 4, {bronze0, 0.45f}, 1);
    float middle = y + 5 * scale + step / 2;
    for (const std::string_view letter : letters) {
        c.text(letter, x + width / 2, middle, 22 * scale, paperInk, Canvas::kCentered);
        middle += step;
    }
    if (country.empty()) return;
    c.roundBox(x + width / 2 - 10 * scale, y + height - 26 * scale, 20 * scale, 20 * scale, 3);
    c.stroke(cinnabar2, 1.7f);
    c.text(country, x + width / 2, y + height - 16 * scale, 15 * scale, paperInk, Canvas::kCentered);
}

void drawCardFrame(Canvas& c, float w, float h, const Theme::QualityColors& q, float corner, float border) {
    c.notchedBox(0, 4, w, h, corner);
    c.fill({ink, 0.6f});
    c.notchedBox(0, 0, w, h, corner);
    c.fillVerticalGradient(0, h, {q.light, q.frame, mix(q.frame, q.deep, 0.45f)});
    // The path of this last box must survive, because callers clip to it. A shape added after it
    // would change what they clip.
    c.notchedBox(0, 0, w, h, corner, border);
    c.fillVerticalGradient(0, h, {mix(q.frame, q.deep, 0.4f), mix(q.deep, ink, 0.02f), mix(q.deep, ink, 0.55f)});
}

void clipToCell(Canvas& c, int quality) {
    constexpr float low = 4, high = 83;
    // From quality 4, itemFrame() puts metal on the corners, up to 17 along each edge. A cut of 10
    // from (4, 4) runs along x + y = 18 and so leaves the metal uncovered.
    const float cut = quality >= 4 ? 10 : 2.5f;
    c.polygon({{low, low + cut},
               {low + cut, low},
               {high - cut, low},
               {high, low + cut},
               {high, high - cut},
               {high - cut, high},
               {low + cut, high},
               {low, high - cut}});
    c.clip();
}

const char* letterOf(Theme::Country country) {
    constexpr const char* kLetters[] = {"", "蜀", "魏", "吴", "群"};
    const auto place = static_cast<size_t>(country);
    // A negative value becomes a huge size_t, so this one comparison covers both ends.
    return place < std::size(kLetters) ? kLetters[place] : "";
}
