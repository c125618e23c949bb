/*
 * Paints stone slots, the veins between them and slabs with code instead of finished pictures.
 * Each ground is a DrawnGround with a key, a function that paints it for a given size, and in most
 * cases a default size. Where the look has parameters, the key is built from them with keyOf(), so
 * a new parameter of a painter belongs in its key too. The make functions offer the same grounds
 * to layouts.
 */
#include "Elements/Stone.h"

#include <cmath>
#include <random>

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "platform/ThemeElements.h"
#include "platform/ThemePictures.h"

using namespace Palette;

namespace {

LayoutWidget makeSlab(LayoutElement& e) {
    // The index of the chosen word is also the number of cloud rows, 0 to 2, that drawSlab()
    // compares with.
    const auto scrolls = e.choice<int>("scrolls", {"none", "top", "both"});
    auto slab = std::make_shared<Slab>(
        Slab::Style{.crack = e.number("crack", 0), .scrolls = scrolls, .light = e.number("light", 0.5f)});
    slab->setChosen(e.flag("chosen"));
    return {.node = slab, .fillsWidth = true, .fillsHeight = true};
}

LayoutWidget makeStone(std::shared_ptr<DrawnGround> stone) {
    return {.node = std::move(stone), .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makeHollow(LayoutElement&) { return makeStone(Stone::hollow()); }
LayoutWidget makeRim(LayoutElement& e) { return makeStone(Stone::rim(colorOf(e.color("color", "A2")))); }
LayoutWidget makeGleam(LayoutElement&) { return makeStone(Stone::gleam()); }
LayoutWidget makeVein(LayoutElement& e) { return {Stone::vein(e.flag("lit"))}; }

const Layout::NewElement stoneElements[] = {
    {"Slab", makeSlab}, {"Hollow", makeHollow}, {"Rim", makeRim}, {"Gleam", makeGleam}, {"Vein", makeVein}};

constexpr Color kStone = rgb(0xA9B6A8), kStoneLight = rgb(0xD9DCCD), kJade = rgb(0x96E1CD);

void drawHollow(Canvas& c, Size size) {
    constexpr float kRim = 4;
    const auto [w, h] = size;
    c.roundBox(0, 0, w, h, 8);
    c.fillVerticalGradient(0, h, {rgb(0x1A2220), rgb(0x33403B)});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 8);
    c.stroke({kStone, 0.6f}, 1);
    c.roundBox(kRim, kRim, w - 2 * kRim, h - 2 * kRim, 5);
    c.fill({ink, 0.62f});
}

// The lines lie on top of each other and get thinner, 6, 4, 2 and 0.8, so each leaves an edge of
// the one before. An unlit vein ends after the second.
void drawVein(Canvas& c, Size size, bool isLit) {
    const float w = size.width, y = size.height / 2;
    c.line(0, y, w, y, ink, 6);
    c.line(0, y, w, y, isLit ? Ink(kJade, 0.3f) : Ink(rgb(0x33403B)), 4);
    if (!isLit) return;
    c.line(0, y, w, y, kJade, 2);
    c.line(0, y, w, y, rgb(0xF0FFF9), 0.8f);
}

void drawGleam(Canvas& c, Size size) {
    // Five boxes reach 10, 8, 6, 4 and 2 beyond the edge. Their faint fills add up towards the
    // hollow: 0.07 at the outside, and about 0.3 where all five overlap.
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
    return std::make_shared<DrawnGround>(
        keyOf("rim", color.r, color.g, color.b),
        [color](Canvas& c, Size size) {
            c.notchedBox(0, 0, size.width, size.height, 6);
            c.stroke(color, 2.4f);
        },
        Size{76, 76}, 2.f);
}

std::shared_ptr<DrawnGround> Stone::gleam() {
    // The 10 matches the largest reach in drawGleam(), which paints that far outside the size.
    return std::make_shared<DrawnGround>("gleam", drawGleam, Size{76, 76}, 10.f);
}

// ---------------------------------------------------------------- stone slabs

namespace {

// Draws a path of five pieces, each 7 to 18 long and turned by at most 0.65 radians from the one
// before. The same path is stroked three times, from wide to thin: a faint glow, a dark gap and a
// bright vein in it.
void drawCrack(Canvas& c, Vec from, float direction, std::minstd_rand& random) {
    const auto chance = [&random] { return static_cast<float>(random()) / static_cast<float>(random.max()); };
    c.newPath();
    c.moveTo(from.x, from.y);
    for (int i = 0; i < 5; ++i) {
        direction += (chance() - 0.5f) * 1.3f;
        const float length = 7 + chance() * 11;
        from = from + Vec{std::cos(direction) * length, std::sin(direction) * length};
        c.lineTo(from.x, from.y);
    }
    c.stroke({kJade, 0.1f}, 5);
    c.stroke({ink, 0.5f}, 2.6f);
    c.stroke({kJade, 0.75f}, 1.1f);
}

void drawSlab(Canvas& c, Size size, const Slab::Style& style, bool isChosen) {
    const auto [w, h] = size;
    c.roundBox(0, 2, w, h, 6);
    c.fill({ink, 0.5f});
    c.roundBox(0, 0, w, h, 6);
    c.fillVerticalGradient(0, h, {rgb(0x46534D), rgb(0x2F3A36), rgb(0x1F2825)});
    // The rays, the clouds, which start 8 outside the slab, and the cracks are cut off at the
    // rounded edge. The borders follow after restore(), so that the clip doesn't halve their
    // strokes.
    c.save();
    c.roundBox(0, 0, w, h, 6);
    c.clip();
    if (isChosen) {
        constexpr float kRays = 250;  // radius of the rays in the picture
        const Color faint = mix(rgb(0x2F3A36), gold, 0.3f);
        // Scales the rays to a radius of 0.9 times the height: a slab 100 high gets the scale 0.36
        // and a radius of 90.
        Art::paint(c, {"rays", Art::tonesOf(faint, faint, faint), 0.9f * h / kRays}, w * style.light, h * 0.46f);
    }
    if (style.scrolls > 0) drawCloudScroll(c, -8, 15, w + 16, {kStoneLight, 0.13f}, 1.3f);
    if (style.scrolls > 1) drawCloudScroll(c, -8, h - 14, w + 16, {kStoneLight, 0.13f}, 1.3f);
    if (style.crack > 0) {
        // The fixed seed gives the same cracks whenever the slab is painted again. Both cracks
        // share the generator, so the second has another shape than the first.
        std::minstd_rand random(3);
        drawCrack(c, {w * style.crack, 0}, kPi / 2, random);
        drawCrack(c, {w * (1 - style.crack), h}, -kPi / 2, random);
    }
    c.restore();
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 6);
    c.stroke(isChosen ? Ink(bronze2) : Ink(kStone, 0.55f), isChosen ? 1.5f : 1);
    c.roundBox(4, 4, w - 8, h - 8, 4);
    c.stroke({ink, 0.45f}, 1);
}

}  // namespace

// The base starts with an empty key and no painter; setChosen() supplies both.
Slab::Slab(Style style) : DrawnGround({}, {}, {}, 3), m_style(style) { setChosen(false); }

void Slab::setChosen(bool chosen) {
    // The painter holds a copy of the style, so it doesn't depend on the lifetime of the slab.
    setPaint(keyOf("slab", m_style.crack, m_style.scrolls, m_style.light, chosen),
             [style = m_style, chosen](Canvas& c, Size size) { drawSlab(c, size, style, chosen); });
}
