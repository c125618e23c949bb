/*
 * Draws the stone surfaces of a slab and what lies on it as vector shapes. The public functions
 * draw nothing themselves: they wrap a painting function in a DrawnGround, which calls it with a
 * canvas and a size. Because this happens after they have returned, the lambdas capture their
 * parameters by value. Shapes are painted from back to front, so the order of the calls matters.
 */
#include "platform/Stone.h"

#include <array>
#include <cmath>
#include <random>
#include <vector>

#include "platform/Grounds.h"
#include "platform/Palette.h"
#include "platform/ThemeElements.h"
#include "platform/ThemePictures.h"

using namespace Palette;

namespace {

constexpr Color kLight = rgb(0xD9DCCD), kStone = rgb(0xA9B6A8), kJade = rgb(0x96E1CD);
constexpr float kRound = 6;

void drawCrack(Canvas& c, Vec from, float direction, std::minstd_rand& chance) {
    std::uniform_real_distribution<float> share(0, 1);
    std::vector<Vec> way{from};
    for (int i = 0; i < 5; ++i) {
        // Turns by up to 0.65 radians either way, so the crack wanders but mostly keeps its
        // direction. Each of the five pieces is 7 to 18 units long.
        direction += (share(chance) - 0.5f) * 1.3f;
        const float length = 7 + share(chance) * 11;
        way.push_back(way.back() + Vec{std::cos(direction) * length, std::sin(direction) * length});
    }
    c.newPath();
    for (const Vec& point : way) c.lineTo(point.x, point.y);
    // The same path is stroked three times, from wide to narrow: a faint glow, a dark gap and a
    // thin jade core. In another order, the wide strokes would cover the thin one.
    c.stroke({kJade, 0.1f}, 5);
    c.stroke({ink, 0.5f}, 2.6f);
    c.stroke({kJade, 0.75f}, 1.1f);
}

void drawSlab(Canvas& c, Size size, int cracks, bool hasClouds) {
    // Starting points are shares of the slab's size, and directions are in radians. Each crack
    // starts on an edge and heads inwards: the first at the right edge, a fifth of the way down,
    // going left.
    constexpr struct {
        float x, y, direction;
    } kCracks[] = {{1, 0.2f, kPi}, {0.3f, 0, kPi / 2}, {0.68f, 1, -kPi / 2}, {0, 0.5f, 0}};
    const auto [w, h] = size;
    c.roundBox(0, 2, w, h, kRound);
    c.fill({rgb(0x060403), 0.5f});
    c.roundBox(0, 0, w, h, kRound);
    c.fillDown(0, h, {rgb(0x46534D), rgb(0x2F3A36), rgb(0x1F2825)});
    // The clouds begin 8 units outside the slab and end 8 units beyond it, so they need the clip.
    // It ends before the borders are drawn.
    c.save();
    c.roundBox(0, 0, w, h, kRound);
    c.clip();
    if (hasClouds) {
        for (const float y : {15.f, h - 14}) drawCloudScroll(c, -8, y, w + 16, {kLight, 0.13f}, 1.3f);
    }
    // The fixed seed gives the same cracks at every redraw. As the cracks share one generator in
    // order, a higher count adds cracks without changing the earlier ones.
    std::minstd_rand chance(3);
    for (int i = 0; i < cracks && i < static_cast<int>(std::size(kCracks)); ++i)
        drawCrack(c, {kCracks[i].x * w, kCracks[i].y * h}, kCracks[i].direction, chance);
    c.restore();
    // A stroke is centred on its path, so this inset of half a unit keeps the line of 1 unit
    // inside the box.
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, kRound);
    c.stroke({kStone, 0.55f}, 1);
    c.roundBox(4, 4, w - 8, h - 8, 4);
    c.stroke({ink, 0.45f}, 1);
}

void drawHollow(Canvas& c, Size size) {
    constexpr float kRim = 4;
    const auto [w, h] = size;
    c.roundBox(0, 0, w, h, 8);
    c.fillDown(0, h, {rgb(0x1A2220), rgb(0x33403B)});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 8);
    c.stroke({kStone, 0.6f}, 1);
    c.roundBox(kRim, kRim, w - 2 * kRim, h - 2 * kRim, 5);
    c.fill({ink, 0.62f});
}

void drawVein(Canvas& c, Size size, bool isLit) {
    const float w = size.width, y = size.height / 2;
    c.line(0, y, w, y, ink, 6);
    c.line(0, y, w, y, isLit ? Ink(kJade, 0.3f) : Ink(rgb(0x33403B)), 4);
    if (!isLit) return;
    c.line(0, y, w, y, kJade, 2);
    c.line(0, y, w, y, rgb(0xF0FFF9), 0.8f);
}

void drawGleam(Canvas& c, Size size) {
    // The five boxes shrink from a reach of 10 to 2 and overlap, so the light grows towards the
    // middle: 0.07 opaque at the outside, about 0.3 where all five lie on each other.
    for (float reach = 10; reach > 0; reach -= 2) {
        c.roundBox(-reach, -reach, size.width + 2 * reach, size.height + 2 * reach, 8 + reach);
        c.fill({kJade, 0.07f});
    }
}

}  // namespace

std::shared_ptr<DrawnGround> Stone::slab(int cracks, bool hasClouds) {
    return std::make_shared<DrawnGround>(
        keyOf("slab", cracks, hasClouds),
        [cracks, hasClouds](Canvas& c, Size size) { drawSlab(c, size, cracks, hasClouds); }, Size{}, 3.f);
}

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
    return std::make_shared<DrawnGround>("gleam", drawGleam, Size{76, 76}, 10.f);
}
