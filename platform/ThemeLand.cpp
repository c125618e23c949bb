/*
 * Draws the game's buildings, a walled city, a hilly landscape and the map of a home territory,
 * and passes each drawing to picture() with a key naming what its look depends on. Small helpers
 * build on each other: roofs and storeys make halls, halls make several of the buildings, and the
 * same roof also tops the city gate and the wall towers. Buildings are drawn 100 wide with their
 * foot at the origin, and Theme::building() moves and scales the canvas to fit. Later shapes cover
 * earlier ones, so the order of calls is the depth: what stands behind must be drawn first.
 */
#include <algorithm>
#include <cmath>

#include "platform/Theme.h"
#include "platform/ThemePictures.h"

// Buildings and the ground that they stand on.

namespace {
constexpr float kGroundShadow = 6;  // how far shadows on the ground may leave a picture's box

// `y`: the eave line; `w`: its width.
struct RoofColors {
    // The order matters for the brace lists of the constants below: the middle color comes first,
    // although the gradient in drawRoof() runs light, middle, dark.
    Color middle, light, dark;
};
// `x` is the middle and `top` is half the length of the ridge as a share of `w`. With w = 106 and
// top = 0.3 the ridge reaches 31.8 to each side and the eaves 53. The corners of the eaves are
// lifted by 0.3 of `h`, which gives the curved outline.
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
    // The path survives the fill, so the clip that follows uses the same outline. The tile lines
    // need it, since they run to 2 below the eave line.
    shape();
    c.fillDown(y - h, y, {colors.light, colors.middle, colors.dark});
    c.save();
    c.clip();
    // One tile per 9 of width: 106 gives 12 tiles and so 11 lines, while a wall tower's roof of 22
    // gives a single line in the middle. Below 13.5 no line is drawn.
    const int tiles = static_cast<int>(std::lround(w / 9));
    for (int i = 1; i < tiles; ++i) {
        // The position across the roof, between -1 at the left edge and 1 at the right. Multiplied
        // by `t` at the ridge and by `e` at the eaves, it makes the lines fan out downwards.
        const float q = static_cast<float>(i) / static_cast<float>(tiles) * 2 - 1;
        c.newPath();
        c.moveTo(x + q * t, y - h);
        c.quadTo(x + q * e * 0.74f, y - h * 0.35f, x + q * e, y + 2);
        c.stroke({rgb(0x2E2A25), 0.22f}, 1);
    }
    // The clip has to end here: the edge of the eaves and the ridge with its horns lie partly
    // outside of the outline and would be cut.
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
        // Offsets count outwards from the end of the ridge, so that one set of points gives both
        // horns, mirrored by `side`.
        const auto at = [&](float dx, float dy) { return Vec{x + side * (t + dx * k), y - h + dy * k}; };
        c.polygon({at(2, 1), at(4, -8), at(-3, -3)});
        c.fill(colors.dark);
    }
}

// `foot` is the lower edge of the wall. `posts` counts the bays, so one post more than that is
// drawn; it must be at least 1, because the width is divided by it. Posts and frames get thinner
// once a bay is narrower than 14, so that small walls don't fill up with red.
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
        // The doors are the bays less than 1 from the middle: two for an even count (with 4 bays
        // the middle is 1.5, so bays 1 and 2), one for an odd count.
        const bool isDoor = std::abs(static_cast<float>(i) - static_cast<float>(posts - 1) / 2) < 1;
        if (isDoor)
            c.box(bay + 2.4f * k, foot - h * 0.74f, step - 4.8f * k, h * 0.74f);
        else
            c.box(bay + 3.4f * k, foot - h * 0.66f, step - 6.8f * k, h * 0.36f);
        c.fill(isDoor ? rgb(0x4A3327) : rgb(0x6E553F));
    }
    // The shadow under the eaves comes last, so that it darkens the posts as well as the wall.
    c.box(left, foot - h, w, h * 0.2f);
    c.fill({rgb(0x1E1814), 0.45f});
}

constexpr RoofColors kTeal{rgb(0x4C6664), rgb(0x86A19C), rgb(0x2C3F3E)};
constexpr RoofColors kGreen{rgb(0x5B7A6C), rgb(0x8FAE9A), rgb(0x3A5247)};
constexpr RoofColors kGray{rgb(0x5C5A55), rgb(0x8E8A80), rgb(0x3B3934)};
constexpr RoofColors kBrown{rgb(0x7A5844), rgb(0xB08A6C), rgb(0x4C3527)};
constexpr Color kLine = rgb(0x2E2A25);

// A hall on its stone step; `foot`: the step's lower edge.
void drawHall(Canvas& c, float x, float foot, float w, const RoofColors& roof, int posts, int upperStoreys = 0) {
    // Draws a block whose sides lean inwards; `half` and `inner` are its half widths at the bottom
    // and top, as shares of `w`. It is used for the wide step and then for the narrow stairs in
    // front of it, which have the same height and so must come second.
    const auto step = [&](float half, float inner, std::initializer_list<Ink> inks, float line) {
        const float top = foot - w * 0.07f;
        c.polygon({{x - w * half, foot}, {x - w * inner, top}, {x + w * inner, top}, {x + w * half, foot}});
        c.fillDown(top, foot, inks);
        c.stroke({kLine, line}, 1);
    };
    c.ellipse(x + 4, foot + 3, w * 0.62f, w * 0.09f);
    c.fill({kLine, 0.22f});
    step(0.5f, 0.46f, {rgb(0xD8CDB2), rgb(0xA99C80)}, 0.5f);
    step(0.1f, 0.08f, {rgb(0xE6DCC4), rgb(0xE6DCC4)}, 0.35f);
    // For w = 100 and foot = 0 the wall stands at -7 and is 20 high, the eaves lie at -25.4 and
    // the ridge at -49.4. The heights in kBuildings have to follow when these shares change.
    float wall = w * 0.2f, height = w * 0.24f, width = w, base = foot - w * 0.07f;
    drawStorey(c, x, base, w * 0.78f, wall, posts);
    // Less than the full height of the wall, so that the roof overlaps its top and leaves no gap.
    // The upper storeys do the same with 0.86.
    base -= wall * 0.92f;
    drawRoof(c, x, base, w * 1.06f, height, roof, upperStoreys > 0 ? 0.36f : 0.3f);
    wall *= 0.7f;
    for (int storey = 0; storey < upperStoreys; ++storey) {
        // An upper storey starts a little below the ridge under it and is painted over that roof,
        // so it seems to rise out of it. `height` and `width` then shrink from storey to storey,
        // while the wall height stays at 0.7 of the ground floor's.
        base -= height * 0.86f;
        drawStorey(c, x, base, width * 0.5f, wall, posts);
        base -= wall * 0.86f;
        height *= 0.9f;
        drawRoof(c, x, base, width * 0.78f, height, roof, 0.3f);
        width *= 0.8f;
    }
}

// `x` is the middle and `y` the foot. The last color is fully transparent, so the hill has no
// lower edge and melts into whatever was painted before.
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
    // The inner points are controls and the curve passes through the midpoints between them, which
    // keeps the joints smooth. The top is therefore rounded off at about 0.92 of `h`. The loop
    // stops at 6 because it reads the point after the current one.
    for (int i = 1; i < 7; ++i) c.quadTo(p[i].x, p[i].y, (p[i].x + p[i + 1].x) / 2, (p[i].y + p[i + 1].y) / 2);
    c.lineTo(p[7].x, p[7].y);
    c.closePath();
    c.fillDown(y - h, y, {{color, alpha}, {color, alpha * 0.55f}, {color, 0}});
    for (int k = -1; k <= 1; ++k) {
        const float dx = static_cast<float>(k) * w * 0.1f;
        c.newPath();
        // The middle crease starts at 0.74 of the height and the outer two at 0.58, since the
        // slope is lower there.
        c.moveTo(x + dx, y - h * (0.74f - std::abs(static_cast<float>(k)) * 0.16f));
        c.quadTo(x + dx + w * 0.03f, y - h * 0.45f, x + dx + w * 0.09f, y - h * 0.25f);
        c.stroke({rgb(0x2E2A25), 0.256f * alpha}, 1);
    }
}

// ---------------------------------------------------------------- buildings, 100 wide, their foot at (0, 0)

void drawTent(Canvas& c, float x, float y, float r) {
    // `y` is the foot. The cloth is 1.4 `r` wide and 0.95 `r` high; the pole and its pennant reach
    // up to 1.35 `r`.
    const float peak = y - r * 0.95f;
    c.ellipse(x + 3, y + 1, r * 0.75f, r * 0.14f);
    c.fill({kLine, 0.22f});
    c.polygon({{x - r * 0.7f, y}, {x, peak}, {x + r * 0.7f, y}});
    c.fillDown(peak, y, {rgb(0xE9DCBC), rgb(0xC4AE82)});
    c.stroke({kLine, 0.55f}, 1);
    c.polygon({{x - r * 0.18f, y}, {x, y - r * 0.6f}, {x + r * 0.18f, y}});
    c.fill(rgb(0x4A3327));
    c.line(x, peak, x, y - r * 1.35f, kLine, 1.2f);
    c.polygon({{x, y - r * 1.35f}, {x + r * 0.4f, y - r * 1.22f}, {x, y - r * 1.08f}});
    c.fill(rgb(0xA23A28));
}

// `x` and `y` are the foot of the pole and `h` its height. The cloth hangs to the right, and the
// word is placed at its middle: for h = 36 the cloth's center is 24.6 above the foot and the text
// is set at 24.8.
void drawFlag(Canvas& c, float x, float y, float h, std::string_view word) {
    c.line(x, y, x, y - h, rgb(0x4A3525), 1.8f);
    c.box(x + 1, y - h + 2, h * 0.36f, h * 0.52f);
    c.fillDown(y - h, y - h * 0.4f, {rgb(0xAD5242), rgb(0xA23A28)});
    c.text(word, x + 1 + h * 0.18f, y - h * 0.69f, h * 0.28f, rgb(0xF6E8CC), {.font = Font::K, .align = 0.5f});
}

void drawBarracks(Canvas& c) {
    drawTent(c, -30, -14, 25);
    drawTent(c, 28, -16, 25);
    // The front tent overlaps both of the others, so it has to be the last.
    drawTent(c, -2, 0, 31);
}

void drawHouses(Canvas& c) {
    drawHall(c, -20, -14, 52, kGray, 4);
    drawHall(c, 20, 0, 60, kBrown, 4);
}

// Each row is shifted 7 to the left, like the slant of a single field, so that the borders between
// columns line up. The group spans -61 to 50 across and ends just above the origin. territory()
// uses it too, and keeps its trees away by a distance that depends on this extent.
void drawFields(Canvas& c) {
    constexpr uint32_t kCrops[] = {0xC7B66C, 0xA9B478, 0xBFA75C};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const float x = -40 + 31 * static_cast<float>(column) - 7 * static_cast<float>(row);
            const float y = -46 + 16 * static_cast<float>(row);
            c.polygon({{x, y}, {x + 28, y}, {x + 21, y + 13.5f}, {x - 7, y + 13.5f}});
            // Adding row and column gives neighbors different crops, both sideways and downwards.
            c.fill(rgb(kCrops[(row + column) % 3]));
            c.stroke({rgb(0x463C23), 0.35f}, 0.8f);
            for (int furrow = 1; furrow < 5; ++furrow) {
                const float at = x + 5.6f * static_cast<float>(furrow);
                c.line(at, y + 0.7f, at - 6.7f, y + 12.8f, {rgb(0x463C23), 0.25f}, 0.7f);
            }
        }
    }
}

void drawAltar(Canvas& c) {
    constexpr uint32_t kSteps[] = {0xA99C80, 0xC4B899, 0xE0D6BC};
    // From the largest disc at the bottom to the smallest, since each one covers the middle of the
    // one below.
    for (int step = 0; step < 3; ++step) {
        const float r = 46 - 12 * static_cast<float>(step);
        c.ellipse(0, -15 - 8 * static_cast<float>(step), r, r * 0.34f);
        c.fill(rgb(kSteps[step]));
        c.stroke({kLine, 0.45f}, 1);
    }
    c.box(-8, -55, 16, 22);
    c.fill(rgb(0x5E4A33));
    c.box(-12, -57, 24, 5);
    c.fill(rgb(0x8A6A40));
    c.circle(0, -63, 5.5f);
    c.fill(rgb(0xE08A45));
    c.circle(0, -61, 2.8f);
    c.fill(rgb(0xFFE2A0));
}

void drawDrillGround(Canvas& c) {
    c.polygon({{-50, 0}, {36, 0}, {54, -34}, {-32, -34}});
    c.fill(rgb(0xD9C79C));
    c.stroke({kLine, 0.4f}, 1);
    for (int i = 0; i < 8; ++i) {
        // The integer division puts figures 0 to 3 in the back row and 4 to 7 in the front one,
        // which is 11 lower and 6 further left to follow the slant of the ground.
        const float row = static_cast<float>(i / 4), x = -24 + 16 * static_cast<float>(i % 4) - 6 * row;
        const float y = -20 + 11 * row;
        c.box(x - 2.2f, y - 3, 4.4f, 6);
        c.fill(rgb(0xA23A28));
        c.circle(x, y - 5, 2.6f);
        c.fill(rgb(0x3A322B));
    }
    drawFlag(c, -38, -28, 36, "武");
    drawFlag(c, 44, 0, 36, "武");
}

void drawForge(Canvas& c) {
    // The chimney and its smoke come before the hall, whose roof then hides the chimney's lower
    // part.
    c.box(22, -56, 10, 26);
    c.fillDown(-56, -30, {rgb(0x8A6E58), rgb(0x5C4636)});
    for (int i = 0; i < 4; ++i) {
        const float puff = static_cast<float>(i);
        c.circle(28 + 5 * puff, -59 - 5 * puff, 4 + 1.5f * puff);
        c.fill({rgb(0xFAF6EC), 0.85f - 0.18f * puff});
    }
    drawHall(c, 0, 0, 100, kBrown, 4);
}

void drawMarket(Canvas& c) {
    drawHall(c, 0, 0, 100, kBrown, 6);
    drawFlag(c, 40, -4, 44, "市");
}

struct BuildingKind {
    std::string_view name;
    float height;  // for a width of 100
    // Draws with the foot at the origin and y pointing down, so most of a building has negative y.
    // The height includes the 10 that building() leaves below the foot.
    void (*draw)(Canvas& c);
};
// The first entry also stands in for unknown names, so a plain building should stay there.
constexpr BuildingKind kBuildings[] = {{"hall", 65, [](Canvas& c) { drawHall(c, 0, 0, 100, kTeal, 6); }},
                                       {"main", 95, [](Canvas& c) { drawHall(c, 0, 0, 100, kTeal, 8, 1); }},
                                       {"academy", 65, [](Canvas& c) { drawHall(c, 0, 0, 100, kGreen, 6); }},
                                       {"mansion", 65, [](Canvas& c) { drawHall(c, 0, 0, 100, kGray, 6); }},
                                       {"tower", 125, [](Canvas& c) { drawHall(c, 0, 0, 84, kTeal, 4, 2); }},
                                       {"barracks", 62, drawBarracks},
                                       {"houses", 58, drawHouses},
                                       {"fields", 56, drawFields},
                                       {"altar", 80, drawAltar},
                                       {"drill", 74, drawDrillGround},
                                       {"forge", 92, drawForge},
                                       {"market", 65, drawMarket}};

}  // namespace

std::shared_ptr<Texture> Theme::building(float width, std::string_view name) {
    const auto* known = std::ranges::find(kBuildings, name, &BuildingKind::name);
    // An unknown name becomes the hall. The key below uses the name of the kind found, so such a
    // request shares the hall's key. `kind` refers into the constant table, which makes it fine
    // for the drawing function to capture it by reference.
    const BuildingKind& kind = known == std::end(kBuildings) ? kBuildings[0] : *known;
    const float scale = width / 100;
    return picture(keyOf("building", width, kind.name), {width * 1.3f, kind.height * scale}, kGroundShadow,
                   [scale, &kind](Canvas& c) {
                       // The origin goes to the middle of the 130 wide picture, 10 above its lower
                       // edge. The move comes before the scaling and is therefore scaled by hand:
                       // a hall of width 50 has a picture of 65 by 32.5 and its foot at (32.5,
                       // 27.5).
                       c.translate(65 * scale, (kind.height - 10) * scale);
                       c.scale(scale);
                       kind.draw(c);
                   });
}

// `w` is the length of the wall; the picture is larger to leave room for the ground shadow and the
// gatehouse. All measures are shares of `w` except for the line widths.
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
            // Ten merlons, each 0.06 `w` wide, are spread so that the first starts at the left end
            // of the wall and the last one, starting at 0.94 `w`, ends exactly at the right end.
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
        // The eaves lie at 0.41 `w`, slightly below the top of the gatehouse wall at 0.43 `w`, so
        // that the roof covers its edge.
        drawRoof(c, x, y - w * 0.41f, w * 0.6f, w * 0.18f, kTeal, 0.3f);
    });
}

std::shared_ptr<Texture> Theme::landscape(Size size) {
    return picture(keyOf("landscape", size.width, size.height), size, 0, [size](Canvas& c) {
        // The positions below are for a picture of 960 by 540. Both directions are scaled
        // separately, so other proportions stretch the hills instead of cutting them off.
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

// ---------------------------------------------------------------- the ground of the player's home

namespace {
constexpr Size kLand{1307, 807};  // half as large as the map that it is stretched over
// Used both for placing the wall and for keeping the random trees in front of it, so the two move
// together.
constexpr float kWallFoot = 271;

using Path = std::vector<Vec>;
// The paths end outside of kLand so that no end of a stroke shows at the edge of the map. They are
// vectors filled at program start, so territory() must not be called while globals of other files
// are still being initialized.
const Path kRiver{{1320, 250}, {1210, 330}, {1130, 470}, {960, 480}, {800, 560}, {560, 540}, {330, 640}, {250, 820}};
const std::vector<Path> kRoads{{{483, 345}, {470, 420}, {520, 520}, {500, 640}, {540, 820}},
                               {{483, 350}, {390, 350}, {330, 320}, {180, 340}, {-10, 300}},
                               {{483, 350}, {600, 360}, {740, 330}, {900, 350}, {1040, 290}, {1320, 300}},
                               // To the doors of the town.
                               {{483, 350}, {450, 335}, {420, 310}, {400, 288}},
                               {{483, 350}, {520, 335}, {550, 312}, {564, 288}},
                               {{640, 352}, {650, 335}, {648, 318}},
                               {{440, 352}, {425, 368}, {400, 378}},
                               {{510, 352}, {530, 368}, {548, 378}},
                               {{350, 330}, {325, 322}, {314, 308}}};

constexpr Vec kTownTrees[] = {{356, 330}, {362, 300}, {374, 296}, {520, 290}, {608, 296}, {620, 301}, {690, 336},
                              {702, 330}, {433, 354}, {522, 352}, {262, 290}, {252, 294}, {272, 372}, {352, 410}};
constexpr Vec kFarmland[] = {{190, 455}, {330, 470}, {640, 455}, {770, 440}, {640, 700}, {820, 690}, {1010, 640}};

// The curve touches the first and last points and the midpoints between the inner ones; the inner
// points only pull it. It needs at least three points: with two the loop adds nothing, and an
// empty path has no front().
void drawPath(Canvas& c, const Path& points, Ink ink, float width) {
    c.newPath();
    c.moveTo(points.front().x, points.front().y);
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        const Vec end = i + 2 == points.size() ? points[i + 1] : (points[i] + points[i + 1]) * 0.5f;
        c.quadTo(points[i].x, points[i].y, end.x, end.y);
    }
    c.stroke(ink, width);
}

// Measures to the straight lines between the points, not to the curve that drawPath() makes of
// them, so distances are approximate. Neighboring points must differ, because the squared length
// of the piece is a divisor.
bool isNear(const Path& path, Vec place, float distance) {
    for (size_t i = 1; i < path.size(); ++i) {
        const Vec from = path[i - 1], way = path[i] - from, there = place - from;
        // How far along the piece its nearest point lies, held between the two ends. For a piece
        // from (0, 0) to (10, 0) and a place at (13, 4) the share is 1.3, cut to 1, and the
        // distance becomes 5.
        const float share = std::clamp((there.x * way.x + there.y * way.y) / (way.length() * way.length()), 0.f, 1.f);
        if ((there - way * share).length() < distance) return true;
    }
    return false;
}

void drawTree(Canvas& c, Vec foot, float size, Color leaf) {
    c.ellipse(foot.x, foot.y, size, size * 0.3f);
    c.fill({kLine, 0.16f});
    c.line(foot.x, foot.y, foot.x, foot.y - size, rgb(0x5B4632), 1);
    for (const Vec top : {Vec{-0.45f, -1}, Vec{0.45f, -1.05f}, Vec{0, -1.45f}}) {
        c.circle(foot.x + top.x * size, foot.y + top.y * size, size * 0.5f);
        c.fill(leaf);
    }
}

void drawPine(Canvas& c, Vec foot, float size) {
    c.line(foot.x, foot.y, foot.x, foot.y - size * 0.5f, rgb(0x5B4632), size * 0.12f);
    for (int tier = 0; tier < 3; ++tier) {
        // Tiers are 0.42 of the size apart but 0.62 high, so each one overlaps the tip of the tier
        // below. The top of the tree lies at 1.81 times `size`.
        const float t = static_cast<float>(tier), w = size * (0.62f - t * 0.16f),
                    y = foot.y - size * (0.35f + t * 0.42f);
        c.polygon({{foot.x - w, y}, {foot.x, y - size * 0.62f}, {foot.x + w, y}});
        c.fill(mix(rgb(0x4C6A5A), rgb(0x7C9A80), t * 0.22f));
    }
}

void drawWall(Canvas& c, float from, float to, float foot) {
    const Color stone = rgb(0xB9AA89);
    c.box(from, foot - 10, to - from, 10);
    c.fillDown(foot - 10, foot, {stone, rgb(0x93856A)});
    // The last merlon may stick out past `to` by less than 1, which the tower at that end hides.
    // The towers are centered on the ends and reach 7 beyond them.
    for (float x = from; x < to - 3; x += 6) {
        c.box(x, foot - 13.5f, 3.8f, 4);
        c.fill(stone);
    }
    c.line(from, foot, to, foot, {kLine, 0.5f}, 0.8f);
    c.line(from, foot - 9.7f, to, foot - 9.7f, {kLine, 0.35f}, 0.6f);
    for (const float x : {from, to}) {
        c.box(x - 7, foot - 18, 14, 19);
        c.fillDown(foot - 18, foot, {stone, rgb(0x8A7C62)});
        drawRoof(c, x, foot - 17, 22, 8, kTeal, 0.28f);
    }
}
}  // namespace

std::shared_ptr<Texture> Theme::territory() {
    return picture("territory", kLand, 0, [](Canvas& c) {
        // The fixed seed gives the same sequence for each drawing. All random details share it, so
        // one call more or less changes everything that is placed afterwards.
        uint32_t seed = 7;
        const auto random = [&seed](float from, float to) {
            seed = seed * 1664525u + 1013904223u;
            // The upper 24 bits fit a float exactly and are better mixed than the low ones;
            // divided by 2^24 they give a share from 0 to just below 1. After the first step the
            // seed is 1025555898, so the share is about 0.239. The overflow of the unsigned
            // multiplication is part of the method.
            return from + (to - from) * static_cast<float>(seed >> 8) / static_cast<float>(1 << 24);
        };
        c.box(0, 0, kLand.width, kLand.height);
        c.fillDown(0, kLand.height, {rgb(0xE3D7B8), rgb(0xDCCDA6), rgb(0xCEBB8E)});
        for (int i = 0; i < 26; ++i)
            c.wash(random(0, kLand.width), random(230, kLand.height), random(70, 150), random(25, 50),
                   {rgb(0x86A074), 0.3f});
        for (int row = 0; row < 3; ++row) {
            const float foot = 165 + 28 * static_cast<float>(row);
            // The steps are at most 130 and the hills at least 130 wide, so a row has hardly any
            // gaps. It runs 60 past the right edge, because hills centered there still reach into
            // the picture.
            for (float x = random(-40, 40); x < kLand.width + 60; x += random(80, 130))
                drawHill(c, x, foot + random(-8, 8), random(130, 200), random(50, 85), rgb(0x5B7A78), 0.4f);
        }
        for (const auto& [from, to] : {std::pair{120.f, 438.f}, {519.f, 1190.f}}) drawWall(c, from, to, kWallFoot);

        // Wide to narrow, each stroke leaving a rim of the one before: a dark edge, a pale bank,
        // then the water with a lighter middle.
        drawPath(c, kRiver, {rgb(0x3C483E), 0.3f}, 38);
        drawPath(c, kRiver, rgb(0xC9D6C6), 36);
        drawPath(c, kRiver, rgb(0xA4C0B8), 30);
        drawPath(c, kRiver, rgb(0xB5CDC4), 16);
        // All edges are drawn before all surfaces. Drawing road by road would put the edge of one
        // road across another where they meet. Roads follow the river so that they cross over it.
        for (const Path& road : kRoads) drawPath(c, road, {rgb(0x78623E), 0.35f}, 11);
        for (const Path& road : kRoads) drawPath(c, road, rgb(0xEDE2C6), 9);

        for (const Vec fields : kFarmland) {
            c.save();
            c.translate(fields.x, fields.y);
            c.scale(0.8f);
            drawFields(c);
            c.restore();
        }
        for (const Vec foot : kTownTrees) drawTree(c, foot, 7, rgb(0x6F8B62));
        for (int i = 0; i < 60; ++i) {
            const Vec middle{random(0, kLand.width), random(kWallFoot + 20, kLand.height)};
            const bool isPine = random(0, 1) < 0.3f;
            // Counts down from a fraction, so 2.6 gives three trees and the range gives one to
            // four.
            for (float grove = random(1, 4); grove > 0; --grove) {
                const Vec foot = middle + Vec{random(-16, 16), random(-6, 6)};
                // Both values are taken before the place is checked, so a skipped tree uses up as
                // many random numbers as a drawn one. Moving a road or a field therefore affects
                // the trees near it and leaves the other groves where they are.
                const float size = random(4, 7), shade = random(0, 1);
                // The distances count from the middle line, so 34 leaves 15 beside the river and
                // 22 leaves 16.5 beside a road. Scaled by 0.8, the fields reach about 54 from
                // their origin, which 60 just covers.
                const bool isTaken =
                    isNear(kRiver, foot, 34) ||
                    std::ranges::any_of(kRoads, [&](const Path& road) { return isNear(road, foot, 22); }) ||
                    std::ranges::any_of(kFarmland, [&](Vec fields) { return (fields - foot).length() < 60; });
                if (isTaken) continue;
                if (isPine)
                    drawPine(c, foot, size * 1.2f);
                else
                    drawTree(c, foot, size, mix(rgb(0x5E7A5C), rgb(0x7F9A6A), shade));
            }
        }
    });
}
