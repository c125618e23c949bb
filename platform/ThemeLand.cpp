#include <algorithm>
#include <cmath>

#include "platform/Palette.h"
#include "platform/Theme.h"
#include "platform/ThemePicture.h"

using namespace Palette;

// Buildings, and the ground that they stand on.

namespace {

constexpr Color kLine = rgb(0x2E2A25), kRed = rgb(0xA23A28), kWood = rgb(0x4A3327);
constexpr float kGroundShadow = 6;  // how far shadows on the ground may leave a picture's box

// `y`: the eave line; `w`: its width.
struct RoofColors {
    Color middle, light, dark;
};
void drawRoof(Canvas& c, float x, float y, float w, float h, const RoofColors& colors, float top) {
    const float e = w / 2, t = w * top, up = h * 0.3f;
    const auto shape = [&] {
        c.newPath();
        c.moveTo(x - e, y - up);
        c.quadTo(x - e * 0.72f, y - h * 0.28f, x - t, y - h);
        c.lineTo(x + t, y - h);
        c.quadTo(x + e * 0.72f, y - h * 0.28f, x + e, y - up);
        c.quadTo(x + e * 0.78f, y + h * 0.03f, x + e * 0.5f, y);
        c.lineTo(x - e * 0.5f, y);
        c.quadTo(x - e * 0.78f, y + h * 0.03f, x - e, y - up);
        c.closePath();
    };
    shape();
    c.fillDown(y - h, y, {colors.light, colors.middle, colors.dark});
    c.save();
    c.clip();
    const int tiles = static_cast<int>(std::lround(w / 9));
    for (int i = 1; i < tiles; ++i) {
        const float q = static_cast<float>(i) / static_cast<float>(tiles) * 2 - 1;
        c.newPath();
        c.moveTo(x + q * t, y - h);
        c.quadTo(x + q * e * 0.74f, y - h * 0.35f, x + q * e, y + 2);
        c.stroke({rgb(0x2E2A25), 0.22f}, 1);
    }
    c.restore();
    c.newPath();
    c.moveTo(x - e, y - up);
    c.quadTo(x - e * 0.78f, y + h * 0.03f, x - e * 0.5f, y);
    c.lineTo(x + e * 0.5f, y);
    c.quadTo(x + e * 0.78f, y + h * 0.03f, x + e, y - up);
    const float k = std::min(1.f, w / 90);  // small roofs have a finer ridge
    c.stroke(colors.dark, 2.2f * k);
    c.roundBox(x - t - 2 * k, y - h - 3 * k, t * 2 + 4 * k, 4 * k, k);
    c.fill(colors.dark);
    for (const float side : {-1.f, 1.f}) {
        const auto at = [&](float dx, float dy) { return Vec{x + side * (t + dx * k), y - h + dy * k}; };
        c.polygon({at(2, 1), at(4, -8), at(-3, -3)});
        c.fill(colors.dark);
    }
}

void drawStorey(Canvas& c, float x, float foot, float w, float h, int posts) {
    const float step = w / static_cast<float>(posts), left = x - w / 2, k = std::min(1.f, step / 14);
    c.box(left, foot - h, w, h);
    c.fillDown(foot - h, foot, {rgb(0xB5A585), rgb(0xEDE2C8)});
    for (int i = 0; i <= posts; ++i) {
        c.box(left + static_cast<float>(i) * step - 1.6f * k, foot - h, 3.2f * k, h);
        c.fill(rgb(0xA23A28));
    }
    for (int i = 0; i < posts; ++i) {
        const float bay = left + static_cast<float>(i) * step;
        const bool isDoor = std::abs(static_cast<float>(i) - static_cast<float>(posts - 1) / 2) < 1;
        if (isDoor)
            c.box(bay + 2.4f * k, foot - h * 0.74f, step - 4.8f * k, h * 0.74f);
        else
            c.box(bay + 3.4f * k, foot - h * 0.66f, step - 6.8f * k, h * 0.36f);
        c.fill(isDoor ? rgb(0x4A3327) : rgb(0x6E553F));
    }
    c.box(left, foot - h, w, h * 0.2f);
    c.fill({rgb(0x1E1814), 0.45f});
}

void drawHill(Canvas& c, float x, float y, float w, float h, Color color, float alpha) {
    const Vec p[] = {{x - w / 2, y},
                     {x - w * 0.3f, y - h * 0.45f},
                     {x - w * 0.16f, y - h * 0.62f},
                     {x - w * 0.04f, y - h},
                     {x + w * 0.08f, y - h * 0.72f},
                     {x + w * 0.2f, y - h * 0.6f},
                     {x + w * 0.33f, y - h * 0.28f},
                     {x + w / 2, y}};
    c.newPath();
    c.moveTo(p[0].x, p[0].y);
    for (int i = 1; i < 7; ++i) c.quadTo(p[i].x, p[i].y, (p[i].x + p[i + 1].x) / 2, (p[i].y + p[i + 1].y) / 2);
    c.lineTo(p[7].x, p[7].y);
    c.closePath();
    c.fillDown(y - h, y, {{color, alpha}, {color, alpha * 0.55f}, {color, 0}});
    for (int k = -1; k <= 1; ++k) {
        const float dx = static_cast<float>(k) * w * 0.1f;
        c.newPath();
        c.moveTo(x + dx, y - h * (0.74f - std::abs(static_cast<float>(k)) * 0.16f));
        c.quadTo(x + dx + w * 0.03f, y - h * 0.45f, x + dx + w * 0.09f, y - h * 0.25f);
        c.stroke({rgb(0x2E2A25), 0.256f * alpha}, 1);
    }
}

constexpr RoofColors kTeal{rgb(0x4C6664), rgb(0x86A19C), rgb(0x2C3F3E)};
constexpr RoofColors kGreen{rgb(0x5B7A6C), rgb(0x8FAE9A), rgb(0x3A5247)};
constexpr RoofColors kGrey{rgb(0x5C5A55), rgb(0x8E8A80), rgb(0x3B3934)};
constexpr RoofColors kBrown{rgb(0x7A5844), rgb(0xB08A6C), rgb(0x4C3527)};

void drawShadow(Canvas& c, float x, float y, float rx, float ry) {
    c.ellipse(x, y, rx, ry);
    c.fill({kLine, 0.22f});
}

void drawTrunk(Canvas& c, float x, float y, float h) {
    drawShadow(c, x, y + 1, h * 0.6f, h * 0.2f);
    c.line(x, y, x, y - h * 0.8f, rgb(0x5B4632), h * 0.13f);
}

void drawTree(Canvas& c, float x, float y, float h, Color leaf) {
    drawTrunk(c, x, y, h);
    for (const auto& [dx, dy, r] : {std::tuple{-0.38f, 0.9f, 0.4f}, {0.38f, 0.95f, 0.38f}, {0.f, 1.28f, 0.46f}}) {
        c.circle(x + dx * h, y - dy * h, r * h);
        c.fill(mix(leaf, rgb(0x2E3B31), 0.22f));
        c.circle(x + (dx - r * 0.15f) * h, y - (dy + r * 0.2f) * h, r * h * 0.78f);
        c.fill(leaf);
    }
}

void drawPine(Canvas& c, float x, float y, float h) {
    drawTrunk(c, x, y, h);
    for (int i = 0; i < 3; ++i) {
        const auto tier = static_cast<float>(i);
        const float half = h * (0.6f - tier * 0.16f), foot = y - h * (0.3f + tier * 0.4f);
        c.polygon({{x - half, foot}, {x, foot - h * 0.6f}, {x + half, foot}});
        c.fill(mix(rgb(0x4C6A5A), rgb(0x7C9A80), tier * 0.22f));
    }
}

// The stone that a building of this width stands on. Gives the height of its floor.
float drawStep(Canvas& c, float x, float y, float w) {
    const float floor = y - w * 0.07f;
    const auto stone = [&](float half, float inner, std::initializer_list<Ink> inks, float line) {
        c.polygon({{x - w * half, y}, {x - w * inner, floor}, {x + w * inner, floor}, {x + w * half, y}});
        c.fillDown(floor, y, inks);
        c.stroke({kLine, line}, 1);
    };
    drawShadow(c, x + 4, y + 3, w * 0.62f, w * 0.09f);
    stone(0.5f, 0.46f, {rgb(0xD8CDB2), rgb(0xA99C80)}, 0.5f);
    stone(0.1f, 0.08f, {rgb(0xE6DCC4), rgb(0xE6DCC4)}, 0.35f);
    return floor;
}

void drawHouse(Canvas& c, float x, float y, float w, const RoofColors& roof, int posts) {
    const float floor = drawStep(c, x, y, w);
    drawStorey(c, x, floor, w * 0.78f, w * 0.2f, posts);
    drawRoof(c, x, floor - w * 0.184f, w * 1.06f, w * 0.24f, roof, 0.3f);
}

void drawMainHall(Canvas& c, float x, float y, float w) {
    const float floor = drawStep(c, x, y, w), upper = floor - w * 0.39f;
    drawStorey(c, x, floor, w * 0.78f, w * 0.2f, 8);
    drawRoof(c, x, floor - w * 0.184f, w * 1.06f, w * 0.24f, kTeal, 0.36f);
    drawStorey(c, x, upper, w * 0.5f, w * 0.14f, 8);
    drawRoof(c, x, upper - w * 0.12f, w * 0.78f, w * 0.216f, kTeal, 0.3f);
}

void drawTower(Canvas& c, float x, float y, float w) {
    float floor = drawStep(c, x, y, w * 0.8f), width = w * 0.56f;
    for (int storey = 0; storey < 3; ++storey) {
        drawStorey(c, x, floor, width, w * 0.17f, 4);
        drawRoof(c, x, floor - w * 0.15f, width * 1.5f, w * 0.15f, kTeal, 0.34f);
        floor -= w * 0.28f;
        width *= 0.78f;
    }
    c.line(x, floor + w * 0.02f, x, floor - w * 0.08f, bro2, 2);
}

void drawSmithy(Canvas& c, float x, float y, float w) {
    const float k = w / 96;
    for (int i = 0; i < 4; ++i) {
        const auto puff = static_cast<float>(i);
        c.circle(x + (29 + 5 * puff) * k, y - (56 + 9 * puff) * k, (4.5f + 2 * puff) * k);
        c.fill({rgb(0xFAF6EC), 0.85f - puff * 0.18f});
    }
    c.box(x + 22 * k, y - 56 * k, 10 * k, 26 * k);
    c.fillDown(y - 56 * k, y - 30 * k, {rgb(0x8A6E58), rgb(0x5C4636)});
    drawHouse(c, x, y, w, kBrown, 4);
}

void drawFarm(Canvas& c, float x, float y, float w) {
    constexpr Color kCrops[] = {rgb(0xC7B66C), rgb(0xA9B478), rgb(0xBFA75C)};
    constexpr Ink kFurrow{rgb(0x463C23), 0.3f};
    const float k = w / 169;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const float left = x + (-49.5f + static_cast<float>(column) * 46 - static_cast<float>(row) * 12) * k;
            const float top = y + (-68 + static_cast<float>(row) * 24) * k;
            const auto at = [&](float dx, float dy) { return Vec{left + dx * k, top + dy * k}; };
            c.polygon({at(0, 0), at(42, 0), at(31, 20), at(-11, 20)});
            c.fill(kCrops[(row + column) % 3]);
            c.stroke(kFurrow, 1);
            for (float furrow = 8.4f; furrow < 40; furrow += 8.4f) {
                const Vec from = at(furrow, 1), to = at(furrow - 10, 19);
                c.line(from.x, from.y, to.x, to.y, kFurrow, 1);
            }
        }
    }
}

void drawTent(Canvas& c, float x, float y, float s) {
    drawShadow(c, x + 3, y + 1, s * 0.75f, s * 0.14f);
    c.polygon({{x - s * 0.7f, y}, {x, y - s * 0.95f}, {x + s * 0.7f, y}});
    c.fillDown(y - s, y, {rgb(0xE9DCBC), rgb(0xC4AE82)});
    c.stroke({kLine, 0.55f}, 1);
    c.polygon({{x - s * 0.18f, y}, {x, y - s * 0.6f}, {x + s * 0.18f, y}});
    c.fill(kWood);
    c.line(x, y - s * 0.95f, x, y - s * 1.35f, kLine, 1.4f);
    c.polygon({{x, y - s * 1.35f}, {x + s * 0.4f, y - s * 1.22f}, {x, y - s * 1.08f}});
    c.fill(kRed);
}

void drawCamp(Canvas& c, float x, float y, float w) {
    drawTent(c, x - w * 0.32f, y - w * 0.14f, w * 0.25f);
    drawTent(c, x + w * 0.31f, y - w * 0.15f, w * 0.25f);
    drawTent(c, x, y, w * 0.32f);
}

void drawFlag(Canvas& c, float x, float y, float h) {
    c.line(x, y, x, y - h, rgb(0x4A3525), 2.2f);
    c.roundBox(x + 1, y - h + 3, h * 0.34f, h * 0.52f, 1);
    c.fillDown(y - h, y - h * 0.4f, {mix(kRed, kWhite, 0.12f), kRed});
    c.text("武", x + 1 + h * 0.17f, y - h * 0.74f + 3, h * 0.28f, rgb(0xF6E8CC), kCentered);
}

void drawDrillGround(Canvas& c, float x, float y, float w) {
    const float k = w / 126;
    const auto at = [&](float dx, float dy) { return Vec{x + dx * k, y + dy * k}; };
    c.polygon({at(-63, -2), at(41, -2), at(63, -42), at(-41, -42)});
    c.fill(rgb(0xD9C79C));
    c.stroke({kLine, 0.4f}, 1.2f);
    drawFlag(c, x - 47 * k, y - 38 * k, 44 * k);
    for (int i = 0; i < 8; ++i) {
        const auto row = static_cast<float>(i / 4), column = static_cast<float>(i % 4);
        const Vec soldier = at(-31 + column * 20 - row * 8, -26 + row * 14);
        c.box(soldier.x - 2.5f * k, soldier.y - 4 * k, 5 * k, 7 * k);
        c.fill(kRed);
        c.circle(soldier.x, soldier.y - 6 * k, 3 * k);
        c.fill(rgb(0x3A322B));
    }
    drawFlag(c, x + 53 * k, y, 44 * k);
}

void drawAltar(Canvas& c, float x, float y, float w) {
    constexpr Color kStones[] = {rgb(0xA99C80), rgb(0xC4B899), rgb(0xE0D6BC)};
    const float k = w / 88;
    for (int i = 0; i < 3; ++i) {
        const float r = (44 - static_cast<float>(i) * 11) * k;
        c.ellipse(x, y - (15 + static_cast<float>(i) * 8) * k, r, r * 0.34f);
        c.fill(kStones[i]);
        c.stroke({kLine, 0.45f}, 1);
    }
    c.box(x - 8 * k, y - 55 * k, 16 * k, 22 * k);
    c.fill(rgb(0x5E4A33));
    c.box(x - 12 * k, y - 57 * k, 24 * k, 5 * k);
    c.fill(rgb(0x8A6A40));
    c.circle(x, y - 63 * k, 5 * k);
    c.fill(rgb(0xE08A45));
    c.circle(x, y - 65 * k, 2.6f * k);
    c.fill(rgb(0xFFE2A0));
}

}  // namespace

std::shared_ptr<Texture> Theme::building(float w, std::string_view kind) {
    const struct {
        std::string_view name;
        float height;  // of the picture, as a share of the width
        std::function<void(Canvas&, float x, float y)> draw;
    } kinds[] = {
        {"", 0.65f, [w](Canvas& c, float x, float y) { drawHouse(c, x, y, w, kTeal, w < 110 ? 4 : 6); }},
        {"academy", 0.65f, [w](Canvas& c, float x, float y) { drawHouse(c, x, y, w, kGreen, 6); }},
        {"mansion", 0.65f, [w](Canvas& c, float x, float y) { drawHouse(c, x, y, w, kGrey, 6); }},
        {"hall", 0.95f, [w](Canvas& c, float x, float y) { drawMainHall(c, x, y, w); }},
        {"smithy", 1.1f, [w](Canvas& c, float x, float y) { drawSmithy(c, x, y, w); }},
        {"farm", 0.55f, [w](Canvas& c, float x, float y) { drawFarm(c, x, y, w); }},
        {"camp", 0.65f, [w](Canvas& c, float x, float y) { drawCamp(c, x, y, w); }},
        {"drill", 0.8f, [w](Canvas& c, float x, float y) { drawDrillGround(c, x, y, w); }},
        {"altar", 0.9f, [w](Canvas& c, float x, float y) { drawAltar(c, x, y, w); }},
        {"tower", 1.15f, [w](Canvas& c, float x, float y) { drawTower(c, x, y, w); }},
    };
    for (const auto& known : kinds) {
        if (known.name != kind) continue;
        const Size size{w * 1.3f, w * known.height};
        return picture(keyOf("building", w, kind), size, kGroundShadow,
                       [size, w, draw = known.draw](Canvas& c) { draw(c, size.width / 2, size.height - w * 0.1f); });
    }
    return nullptr;
}

std::shared_ptr<Texture> Theme::wall(float w) {
    const Size size{w, 50};
    return picture(keyOf("wall", w), size, kGroundShadow, [=](Canvas& c) {
        constexpr Color kStone = rgb(0xB9AA89);
        constexpr float kFoot = 48, kTop = kFoot - 20, kTower = 13;
        c.box(kTower, kTop, w - 2 * kTower, kFoot - kTop);
        c.fillDown(kTop, kFoot, {kStone, rgb(0x93856A)});
        for (const float course : {7.f, 14.f})
            c.line(kTower, kTop + course, w - kTower, kTop + course, {kLine, 0.18f}, 0.8f);
        for (float x = 2 * kTower + 4; x < w - 2 * kTower - 8; x += 11) {
            c.box(x, kTop - 7, 7, 8);
            c.fill(kStone);
            c.line(x, kTop - 7, x + 7, kTop - 7, {kLine, 0.5f}, 1);
        }
        c.line(kTower, kFoot, w - kTower, kFoot, {kLine, 0.5f}, 1.4f);
        for (const float x : {kTower + 7, w - kTower - 7}) {
            c.box(x - kTower, kFoot - 36, 2 * kTower, 37);
            c.fillDown(kFoot - 36, kFoot, {kStone, rgb(0x8A7C62)});
            drawRoof(c, x, kFoot - 34, 40, 14, kTeal, 0.28f);
        }
    });
}

std::shared_ptr<Texture> Theme::tree(float h, bool isPine) {
    const Size size{h * 1.3f, h * 2};
    return picture(keyOf("tree", h, isPine), size, 2, [=](Canvas& c) {
        const float x = size.width / 2, y = size.height - h * 0.3f;
        if (isPine)
            drawPine(c, x, y, h);
        else
            drawTree(c, x, y, h, rgb(0x6F8B62));
    });
}

std::shared_ptr<Texture> Theme::city(float w) {
    const Size size{w * 1.25f, w * 0.8f};
    return picture(keyOf("city", w), size, kGroundShadow, [=](Canvas& c) {
        const float x = size.width / 2, y = size.height - w * 0.1f;
        const Color stone = rgb(0xB9AA89), line = rgb(0x2E2A25);
        c.ellipse(x, y, w * 0.6f, w * 0.09f);
        c.fill({rgb(0x2E2A25), 0.2f});
        c.box(x - w / 2, y - w * 0.3f, w, w * 0.3f);
        c.fillDown(y - w * 0.3f, y, {stone, rgb(0x8A7C62)});
        for (const float course : {0.06f, 0.12f, 0.18f, 0.24f})
            c.line(x - w / 2, y - w * course, x + w / 2, y - w * course, {line, 0.16f}, 0.8f);
        for (int i = 0; i < 10; ++i) {
            const float merlon = x - w / 2 + static_cast<float>(i) * w * 0.94f / 9;
            c.box(merlon, y - w * 0.35f, w * 0.06f, w * 0.06f);
            c.fill(stone);
            c.line(merlon, y - w * 0.35f, merlon + w * 0.06f, y - w * 0.35f, {line, 0.5f}, 1);
        }
        c.line(x - w / 2, y - w * 0.3f, x + w / 2, y - w * 0.3f, {line, 0.4f}, 1);
        c.line(x - w / 2, y, x + w / 2, y, {line, 0.5f}, 1.4f);
        c.newPath();
        c.arc(x, y - w * 0.1f, w * 0.09f, kPi, 2 * kPi);
        c.lineTo(x + w * 0.09f, y);
        c.lineTo(x - w * 0.09f, y);
        c.closePath();
        c.fill(rgb(0x3A2C22));
        drawStorey(c, x, y - w * 0.3f, w * 0.42f, w * 0.13f, 4);
        drawRoof(c, x, y - w * 0.41f, w * 0.6f, w * 0.18f, kTeal, 0.3f);
    });
}

std::shared_ptr<Texture> Theme::landscape(Size size) {
    return picture(keyOf("landscape", size.width, size.height), size, 0, [size](Canvas& c) {
        const float sx = size.width / 960, sy = size.height / 540;
        c.box(0, 0, size.width, size.height);
        c.fillDown(0, size.height, {rgb(0xE3D7B8), rgb(0xDCCDA6), rgb(0xCEBB8E)});
        // Washes of grass.
        constexpr Rect kGrass[] = {{180, 330, 420, 150},
                                   {730, 420, 520, 170},
                                   {520, 200, 520, 120},
                                   {300, 480, 520, 120},
                                   {860, 230, 300, 130}};
        for (const Rect& wash : kGrass)
            c.wash(wash.x * sx, wash.y * sy, wash.width * sx * 0.6f, wash.height * sy * 0.6f, {rgb(0x86A074), 0.32f});
        const struct {
            float x, y, w, h, alpha;
        } hills[] = {{90, 230, 330, 150, 0.42f},
                     {310, 205, 300, 120, 0.32f},
                     {540, 210, 340, 150, 0.3f},
                     {760, 215, 320, 140, 0.38f},
                     {930, 240, 300, 170, 0.46f}};
        for (const auto& hill : hills)
            drawHill(c, hill.x * sx, hill.y * sy, hill.w * sx, hill.h * sy, rgb(0x5B7A78), hill.alpha);
    });
}

// Half as large as the map that it is stretched over.
std::shared_ptr<Texture> Theme::territory() {
    constexpr Size kSize{1307, 807};
    return picture("territory", kSize, 0, [kSize](Canvas& c) {
        uint32_t seed = 7;
        const auto random = [&seed](float from, float to) {
            seed = seed * 1664525u + 1013904223u;
            return from + (to - from) * static_cast<float>(seed >> 8) / static_cast<float>(1 << 24);
        };
        c.box(0, 0, kSize.width, kSize.height);
        c.fillDown(0, kSize.height, {rgb(0xE3D7B8), rgb(0xDCCDA6), rgb(0xCEBB8E)});
        for (int i = 0; i < 26; ++i)
            c.wash(random(0, kSize.width), random(230, kSize.height), random(70, 150), random(25, 50),
                   {rgb(0x86A074), 0.3f});
        for (int row = 0; row < 3; ++row) {
            const float foot = 165 + 28 * static_cast<float>(row);
            for (float x = random(-40, 40); x < kSize.width + 60; x += random(80, 130))
                drawHill(c, x, foot + random(-8, 8), random(130, 200), random(50, 85), rgb(0x5B7A78), 0.4f);
        }

        const auto path = [&c](const std::vector<Vec>& points, Ink ink, float width) {
            c.newPath();
            c.moveTo(points.front().x, points.front().y);
            for (size_t i = 1; i + 1 < points.size(); ++i) {
                const Vec end = i + 2 == points.size() ? points[i + 1] : (points[i] + points[i + 1]) * 0.5f;
                c.quadTo(points[i].x, points[i].y, end.x, end.y);
            }
            c.stroke(ink, width);
        };
        const std::vector<Vec> river{{1320, 250}, {1210, 330}, {1130, 470}, {960, 480},
                                     {800, 560},  {560, 540},  {330, 640},  {250, 820}};
        path(river, rgb(0xC9D6C6), 36);
        path(river, rgb(0xA4C0B8), 30);
        path(river, rgb(0xB5CDC4), 16);
        const std::vector<std::vector<Vec>> roads{
            {{483, 345}, {470, 420}, {520, 520}, {500, 640}, {540, 820}},
            {{483, 350}, {390, 350}, {330, 320}, {180, 340}, {-10, 300}},
            {{483, 350}, {600, 360}, {740, 330}, {900, 350}, {1040, 290}, {1320, 300}},
            {{483, 350}, {450, 335}, {420, 310}, {400, 288}},
            {{483, 350}, {520, 335}, {550, 312}, {564, 288}},
            {{640, 352}, {650, 335}, {648, 318}},
            {{440, 352}, {425, 368}, {400, 378}},
            {{510, 352}, {530, 368}, {548, 378}},
            {{350, 330}, {325, 322}, {314, 308}}};
        for (const auto& road : roads) path(road, {rgb(0x78623E), 0.35f}, 11);
        for (const auto& road : roads) path(road, rgb(0xEDE2C6), 9);

        // None in the river, and none in the town: it has trees of its own.
        constexpr Rect kTown{230, 200, 500, 240};
        const auto isInRiver = [&river](Vec place) {
            return std::ranges::any_of(river, [&](const Vec& bend) {
                const Vec& next = &bend == &river.back() ? bend : *(&bend + 1);
                const Vec way = next - bend;
                const float length = std::max(1.f, way.x * way.x + way.y * way.y);
                const float share = ((place.x - bend.x) * way.x + (place.y - bend.y) * way.y) / length;
                return Vec::getDistance(place, bend + way * std::clamp(share, 0.f, 1.f)) < 40;
            });
        };
        for (int i = 0; i < 130; ++i) {
            const Vec place{random(0, kSize.width), random(250, kSize.height)};
            const Color leaf = mix(rgb(0x5E7A5C), rgb(0x7F9A6A), random(0, 1));
            const float height = random(5, 8);
            if (!kTown.isContainsPoint(place) && !isInRiver(place)) drawTree(c, place.x, place.y, height, leaf);
        }
    });
}
