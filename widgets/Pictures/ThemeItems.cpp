/*
 * Draws the content and the frames of item cells from plain shapes, characters and emblems.
 * tokenShape() only sets a path, which drawToken() and the picture functions fill, stroke or clip.
 * Pictures with a ground and a subject work in two steps: the ground paints the background and
 * ends with a clip, which then keeps the subject inside the rim. The key of a picture lists the
 * arguments that change it, so a new argument that affects the drawing must be added there too.
 */
#include "Pictures/ThemeItems.h"

#include <algorithm>
#include <cmath>

#include "Pictures/ThemeCards.h"
#include "Pictures/ThemePeople.h"
#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"
#include "platform/Utf8.h"

using namespace Palette;

namespace {

// Sets the outline of a token around the middle (x, y). Calling it again with a smaller r gives
// the outline further inside, which is how the rims and inner lines are made. A value without a
// case here leaves the path unchanged.
void tokenShape(Canvas& c, Theme::ItemShape shape, float x, float y, float r) {
    const auto around = [&](std::initializer_list<Vec> points, float k) {
        std::vector<Vec> placed;
        for (const Vec& p : points) placed.push_back({x + p.x * k, y + p.y * k});
        c.polygon(placed);
    };
    switch (shape) {
        case Theme::ItemShape::Goods:
        case Theme::ItemShape::Money: return c.circle(x, y, r);
        case Theme::ItemShape::Equipment:
            c.newPath();
            c.moveTo(x - r * 0.9f, y - r * 0.94f);
            c.lineTo(x + r * 0.9f, y - r * 0.94f);
            c.lineTo(x + r * 0.9f, y + r * 0.28f);
            // The arc starts at 0.915 * cos(0.2) = 0.897 and 0.1 + 0.915 * sin(0.2) = 0.282 of r,
            // where the right side ends, so no step is visible. closePath() adds the left side.
            c.arc(x, y + r * 0.1f, r * 0.915f, 0.2f, kPi - 0.2f);
            return c.closePath();
        case Theme::ItemShape::Fragment:
            return around({{-1, -1}, {0.25f, -1}, {0.08f, -0.64f}, {0.56f, -0.72f}, {1, -0.2f}, {1, 1}, {-1, 1}},
                          r * 0.95f);
        case Theme::ItemShape::Treasure: {
            std::vector<Vec> points;
            for (int i = 0; i < 8; ++i) {
                // Half a step of offset puts the corners at 22.5 degrees, 67.5 degrees and so on,
                // so the octagon has flat sides at the top, bottom, left and right.
                const float a = (static_cast<float>(i) + 0.5f) * kPi / 4;
                points.push_back({x + std::cos(a) * r * 1.06f, y + std::sin(a) * r * 1.06f});
            }
            return c.polygon(points);
        }
        case Theme::ItemShape::Pack: return c.roundBox(x - r, y - r * 0.85f, 2 * r, r * 1.75f, 4);
    }
}

// The token isn't centred vertically, because its shadow lies 2.5 lower: a circle covers 3.5 to
// 55.5, and its shadow reaches 58.
constexpr Size kToken{58, 62};
constexpr Vec kTokenMiddle{29, 29.5f};
constexpr float kTokenRadius = 26, kTokenRim = 1.6f;

// Draws the paper for the picture of an item, with a rim in the colour of its quality.
void drawToken(Canvas& c, Theme::ItemShape shape, const Theme::QualityColors& q) {
    const auto [x, y] = kTokenMiddle;
    tokenShape(c, shape, x, y + 2.5f, kTokenRadius);
    c.fill({ink, 0.55f});
    tokenShape(c, shape, x, y, kTokenRadius);
    c.fill(mix(q.frame, q.deep, 0.45f));
    // This covers the shape below except for a rim of 1.6. The order of the three fills matters,
    // since each hides part of the one before.
    tokenShape(c, shape, x, y, kTokenRadius - kTokenRim);
    c.fillVerticalGradient(y - kTokenRadius, y + kTokenRadius,
                           {mix(paper0, q.light, 0.35f), mix(paper1, q.frame, 0.28f)});
}

const Theme::NewPicture goodsPicture(
    "item",
    [](const Theme::PictureText& text) {
        return Theme::itemPicture(Theme::ItemShape::Goods, text.number(2, 1), Utf8::head(text.part(1), 1));
    },
    true);

const Theme::NewPicture staminaPicture("stamina", [](const Theme::PictureText&) {
    return picture("stamina", {30, 30}, 0, [](Canvas& c) {
        c.circle(15, 15, 14);
        c.fillVerticalGradient(1, 29, {jade1, jade0});
        c.stroke(jade0, 1);
        c.text("令", 15, 15, 16, lit, Canvas::kCentered);
    });
});

}  // namespace

std::shared_ptr<Texture> Theme::itemPicture(ItemShape shape, int quality, std::string_view character,
                                            const std::string& emblem) {
    constexpr float kEmblem = 52;
    const bool isTorn = shape == ItemShape::Fragment;
    const float size = isTorn ? 0.85f : 1;
    // The torn corner is at the upper right, so the emblem of a fragment is smaller and moves to
    // the lower left. With 0.85 * 52 = 44.2, its place begins at (5.4, 9.4). The shield is narrow
    // at its foot, so its emblem moves up.
    const Vec middle = kTokenMiddle + (isTorn ? Vec{-1.5f, 2} : shape == ItemShape::Equipment ? Vec{0, -2} : Vec{});
    const auto drawGround = [=, q = Theme::quality(quality)](Canvas& c) {
        const auto [x, y] = kTokenMiddle;
        const float r = kTokenRadius;
        const Color dark = mix(q.deep, ink, 0.25f);
        drawToken(c, shape, q);
        tokenShape(c, shape, x, y, r - 4.5f);
        c.stroke({dark, 0.35f}, 1);
        if (shape == ItemShape::Pack && emblem.empty())
            c.line(x - r + 2, y - r * 0.3f, x + r - 2, y - r * 0.3f, {dark, 0.35f}, 1.2f);
        // The clip comes last: the shadow and the rim lie outside it and would be cut off.
        tokenShape(c, shape, x, y, r - kTokenRim);
        c.clip();
    };
    const auto drawSign = [=, sign = std::string(character), q = Theme::quality(quality)](Canvas& c) {
        const auto [x, y] = kTokenMiddle;
        const Color dark = mix(q.deep, ink, 0.25f);
        // Money is tested first, so a coin gets its hole even if the caller passes an emblem.
        if (shape == ItemShape::Money) {
            c.roundBox(x - 7, y - 7, 14, 14, 1);
            c.fill(mix(q.deep, ink, 0.5f));
            c.stroke(mix(q.frame, q.deep, 0.45f), 1.4f);
        } else if (!emblem.empty()) {
            Art::paint(c, {"emblem-" + emblem, Art::tonesOf(dark, dark, dark), size}, middle.x, middle.y);
        } else {
            c.text(sign, x, y - (shape == ItemShape::Equipment ? 2.f : 0.f), kTokenRadius * 1.16f, dark,
                   Canvas::kCentered);
        }
    };
    return picture(
        keyOf("item", static_cast<int>(shape), quality, character, emblem), kToken, 0,
        {.subject = drawSign,
         .ground = drawGround,
         .place = {middle.x - size * kEmblem / 2, middle.y - size * kEmblem / 2, size * kEmblem, size * kEmblem}});
}

std::shared_ptr<Texture> Theme::heroPiece(const Person& person) {
    if (person.face.art.empty()) return itemPicture(ItemShape::Fragment, person.quality, Utf8::head(person.name, 1));
    constexpr float kHead = 0.46f, kX = kTokenMiddle.x, kY = kTokenMiddle.y + 2;
    const auto drawGround = [q = Theme::quality(person.quality)](Canvas& c) {
        drawToken(c, ItemShape::Fragment, q);
        tokenShape(c, ItemShape::Fragment, kTokenMiddle.x, kTokenMiddle.y, kTokenRadius - kTokenRim);
        c.clip();
    };
    // The final picture is that of the hero. In heroFace(), it is kCell wide.
    constexpr float kCell = 87, kCellHead = (kCell - 6) / 124, kWidth = kCell * kHead / kCellHead;
    // heroFace() paints the head with the scale 81 / 124 = 0.653, 3 above the middle of the cell.
    // For a head with the scale 0.46, its picture must be 87 * 0.46 / 0.653 = 61.3 wide, and its
    // middle must lie 2.1 below kY.
    return picture("piece", person, "", kToken, 0,
                   {.subject = [=](Canvas& c) { paintFace(c, person.face, kX, kY, kHead); },
                    .ground = drawGround,
                    .place = {kX - kWidth / 2, kY - kWidth / 2 + 3 * kHead / kCellHead, kWidth, kWidth}});
}

std::shared_ptr<Texture> Theme::itemFrame(int quality) {
    // The margin of 6 holds what lies outside the 87 x 87: the shadow, 2.5 below, and the
    // ornaments of quality 7, which reach 5 beyond the edge.
    return picture(keyOf("frame", quality), {87, 87}, 6, [quality, q = Theme::quality(quality)](Canvas& c) {
        const float s = 87;
        c.roundBox(0, 2.5f, s, s, 6);
        c.fill({ink, 0.55f});
        c.roundBox(0, 0, s, s, 6);
        c.fillVerticalGradient(0, s, {mix(q.frame, q.light, 0.25f), q.frame, mix(q.frame, q.deep, 0.45f)});
        c.roundBox(3, 3, s - 6, s - 6, 4);
        c.fill(lacquer0);
        c.roundBox(4, 4, s - 8, s - 8, 3.5f);
        c.fillVerticalGradient(0, s,
                               {mix(q.deep, lacquer0, 0.5f), mix(q.deep, lacquer0, 0.15f), mix(q.deep, q.frame, 0.3f)});
        // The decorations add up: 5 has short metal corners, 6 has longer ones and an inner line,
        // 7 also has the two ornaments.
        if (quality >= 4) {
            const float leg = quality >= 6 ? 17 : 13;
            for (const float x : {0.f, s}) {
                for (const float y : {0.f, s}) {
                    // sx and sy point into the frame. At the corner (87, 87) both are -1, and with
                    // the leg 17 the metal runs from 83 to 70 along each edge.
                    const float sx = x == 0 ? 1 : -1, sy = y == 0 ? 1 : -1;
                    c.polygon({{x, y + sy * 4}, {x + sx * 4, y}, {x + sx * leg, y}, {x, y + sy * leg}});
                    // At the lower corners sy is negative; min and max keep the light end of the
                    // gradient at the top.
                    c.fillVerticalGradient(std::min(y, y + sy * leg), std::max(y, y + sy * leg), {q.light, q.frame});
                }
            }
        }
        if (quality >= 6) {
            c.roundBox(6.5f, 6.5f, s - 13, s - 13, 3);
            c.stroke({q.light, 0.55f}, 1);
        }
        if (quality >= 7) {
            for (const float y : {0.f, s}) {
                c.polygon({{s / 2 - 8, y}, {s / 2, y - 5}, {s / 2 + 8, y}, {s / 2, y + 5}});
                c.fillVerticalGradient(y - 5, y + 5, {q.light, q.frame});
                c.stroke({q.deep, 0.8f}, 1);
            }
        }
    });
}

std::shared_ptr<Texture> Theme::cornerMark(std::string_view character) {
    return picture(keyOf("cornerMark", character), {21, 21}, 0, [sign = std::string(character)](Canvas& c) {
        c.roundBox(0, 0, 21, 21, 0, 3, 0, 5);
        c.fillVerticalGradient(0, 21, {paper0, paper1});
        c.text(sign, 10.5f, 10.5f, 17, cinnabar1, Canvas::kCentered);
    });
}

std::shared_ptr<Texture> Theme::drawnItem(const std::string& art, int quality) {
    constexpr float kCell = 87, kLight = 39;
    Texture::Layers item = Art::subject({art}, kCell / 2, kCell / 2);
    item.ground = [=, q = Theme::quality(quality)](Canvas& c) {
        c.wash(kCell / 2, kCell / 2, kLight, kLight, {mix(q.frame, q.light, 0.3f), 0.42f});
        // The clip is for the item, which is drawn after the ground. The light ends 39 from the
        // middle, at 4.5, and so stays inside the box of the clip, which begins at 4.
        clipToCell(c, quality);
    };
    return picture(keyOf("drawn item", art, quality), {kCell, kCell}, 0, std::move(item));
}

std::shared_ptr<Texture> Theme::skillPicture(int quality, std::string_view character, const std::string& emblem) {
    constexpr float kCell = 87, kMiddle = kCell / 2, kStone = 0.9f, kEmblem = 1.1f, kText = 34, kShadow = 1.5f;
    const auto drawStone = [quality](Canvas& c) {
        Art::paint(c, {"skill-stone", "quality" + std::to_string(quality), kStone}, kMiddle, kMiddle);
        clipToCell(c, quality);
    };
    const auto drawSign = [=, letter = std::string(character)](Canvas& c) {
        const Color light = mix(Theme::quality(quality).light, lit, 0.6f);
        // The first pass is the shadow, 1.5 lower; the second puts the sign itself over it.
        for (const auto& [color, y] : {std::pair{ink, kMiddle + kShadow}, std::pair{light, kMiddle}}) {
            if (emblem.empty())
                c.text(letter, kMiddle, y, kText, color, Canvas::kCentered);
            else
                Art::paint(c, {"emblem-" + emblem, Art::tonesOf(color, color, color), kEmblem}, kMiddle, y);
        }
    };
    constexpr float kSign = 52 * kEmblem;
    return picture(
        keyOf("skill", quality, character, emblem), {kCell, kCell}, 0,
        {.subject = drawSign, .ground = drawStone, .place = {kMiddle - kSign / 2, kMiddle - kSign / 2, kSign, kSign}});
}

std::shared_ptr<Texture> Theme::equipmentChip(std::string_view character, int quality) {
    // Static, so that the function below can read it without capturing it.
    static constexpr Size kSize{36, 22};
    const auto draw = [letter = std::string(character), q = Theme::quality(quality)](Canvas& c) {
        const auto [w, h] = kSize;
        c.roundBox(0, 0, w, h, 3);
        c.fillVerticalGradient(0, h, {q.frame, mix(q.frame, q.deep, 0.5f)});
        c.roundBox(1.5f, 1.5f, w - 3, h - 3, 2);
        c.fillVerticalGradient(0, h, {mix(q.deep, ink, 0.2f), q.deep});
        c.text(letter, 10, h / 2, 15, q.light, Canvas::kCentered);
    };
    return picture(keyOf("equipmentChip", character, quality), kSize, 0, draw);
}
