/*
 * Draws four pictures for slots with canvas calls and wraps each in a DrawnGround with a key and a
 * size. Code gets them through the functions of Stone; layouts get the same ones through the
 * element table, whose makers read the colour or the lit flag and call those functions. Where a
 * picture depends on a value, the value is part of its key, so variants differ in key as well as
 * in looks.
 */
#include "Elements/Stone.h"

#include "platform/Grounds.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"

using namespace Palette;

namespace {

LayoutWidget makeStone(std::shared_ptr<DrawnGround> stone) {
    return {.node = std::move(stone), .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makeHollow(LayoutElement&) { return makeStone(Stone::hollow()); }
LayoutWidget makeRim(LayoutElement& e) { return makeStone(Stone::rim(colorOf(e.color("color", "A2")))); }
LayoutWidget makeGleam(LayoutElement&) { return makeStone(Stone::gleam()); }
LayoutWidget makeVein(LayoutElement& e) { return {Stone::vein(e.flag("lit"))}; }

const Layout::NewElement stoneElements[] = {
    {"Hollow", makeHollow}, {"Rim", makeRim}, {"Gleam", makeGleam}, {"Vein", makeVein}};

constexpr Color kStone = rgb(0xA9B6A8), kJade = rgb(0x96E1CD);

void drawHollow(Canvas& c, Size size) {
    constexpr float kRim = 4;
    const auto [w, h] = size;
    c.roundBox(0, 0, w, h, 8);
    c.fillVerticalGradient(0, h, {rgb(0x1A2220), rgb(0x33403B)});
    // Half a unit inwards, so that the line of width 1 lies within the edge instead of straddling
    // it.
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 8);
    c.stroke({kStone, 0.6f}, 1);
    // The dark fill starts 4 units in and leaves the gradient visible as a rim: of 76 units, 68
    // are dark.
    c.roundBox(kRim, kRim, w - 2 * kRim, h - 2 * kRim, 5);
    c.fill({ink, 0.62f});
}

void drawVein(Canvas& c, Size size, bool isLit) {
    const float w = size.width, y = size.height / 2;
    c.line(0, y, w, y, ink, 6);
    // Two units narrower than the ink below, which stays visible as an edge of 1 on both sides.
    c.line(0, y, w, y, isLit ? Ink(kJade, 0.3f) : Ink(rgb(0x33403B)), 4);
    if (!isLit) return;
    c.line(0, y, w, y, kJade, 2);
    c.line(0, y, w, y, rgb(0xF0FFF9), 0.8f);
}

void drawGleam(Canvas& c, Size size) {
    // Five boxes overlap, reaching out by 10, 8, 6, 4 and 2. The outermost band gets one layer of
    // 7%, the middle all five, about 30% together. The radius grows with the reach to keep the
    // corners concentric.
    for (float reach = 10; reach > 0; reach -= 2) {
        c.roundBox(-reach, -reach, size.width + 2 * reach, size.height + 2 * reach, 8 + reach);
        c.fill({kJade, 0.07f});
    }
}

}  // namespace

std::shared_ptr<DrawnGround> Stone::hollow() {
    return std::make_shared<DrawnGround>("hollow", drawHollow, Size{76, 76});
}

std::shared_ptr<DrawnGround> Stone::vein(bool isLit) {
    return std::make_shared<DrawnGround>(
        keyOf("vein", isLit), [isLit](Canvas& c, Size size) { drawVein(c, size, isLit); }, Size{12, 6});
}

std::shared_ptr<DrawnGround> Stone::rim(Color color) {
    // The colour is captured by value, because the drawing can run after this function has
    // returned.
    return std::make_shared<DrawnGround>(
        keyOf("rim", color.r, color.g, color.b),
        [color](Canvas& c, Size size) {
            c.notchedBox(0, 0, size.width, size.height, 6);
            c.stroke(color, 2.4f);
        },
        Size{76, 76}, 2.f);
}

std::shared_ptr<DrawnGround> Stone::gleam() {
    return std::make_shared<DrawnGround>("gleam", drawGleam, Size{76, 76}, 10.f);
}
