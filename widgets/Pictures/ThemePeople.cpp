/*
 * Draws people as portraits, item cells and cards. The Theme functions describe layers and pass
 * them to picture(): the ground, which sets a clip; the subject, which is the painted face or, if
 * face.art is empty, large characters of the name; and the overlay with the name on top.
 * faceOfHero() decides between face and characters, and paintFace() brings heads of different
 * sizes to one scale. Where a place is given with the layers, it must agree with the position at
 * which the subject is drawn.
 */
#include "Pictures/ThemePeople.h"

#include <algorithm>
#include <vector>

#include "Pictures/ThemeCards.h"
#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/ThemeElements.h"
#include "platform/ThemePictures.h"
#include "platform/Utf8.h"
#include "shared/heroes/HeroTables.h"

using namespace Palette;

namespace {

constexpr float kHeroHead = 120;    // size of the head in the picture of a hero; other heads are scaled to it
constexpr float kFaceHeight = 112;  // height of the face in the picture of a hero, see Theme::Face

const Theme::NewPicture heroPicture(
    "hero",
    [](const Theme::PictureText& text) {
        const int id = text.number(1, 0);  // 0 if the text contains a name instead of an id
        // With an id, the name stays empty and the face comes from the id. With a name, the id is
        // 0 and only the first character is kept. Quality and size fall back to 1 and 58.
        const Theme::Person hero{id > 0 ? "" : std::string(Utf8::head(text.part(1), 1)), text.number(2, 1),
                                 Theme::Country::None, faceOfHero(id)};
        return Theme::portrait(hero, static_cast<float>(text.number(3, 58)));
    },
    true);

const Theme::NewPicture cardPicture(
    "card",
    [](const Theme::PictureText& text) {
        const int country = std::clamp(text.number(3, 0), 0, static_cast<int>(Theme::Country::Qun));
        return Theme::heroCard({text.part(1), text.number(2, 1), static_cast<Theme::Country>(country)},
                               {static_cast<float>(text.number(4, 230)), static_cast<float>(text.number(5, 358))});
    },
    true);

}  // namespace

std::shared_ptr<Texture> picture(const char* kind, const Theme::Person& person, std::string_view form, Size size,
                                 float margin, Texture::Layers layers) {
    // The key must distinguish pictures that look different. `form` separates variants of one
    // kind, such as a face with and without a name. The margin and the height, side and isOutdoors
    // of the face are not in the key, so they must follow from the parts that are.
    const std::string key = keyOf(kind, person.name, person.quality, letterOf(person.country), person.face.art, form,
                                  size.width, size.height);
    return person.face.art.empty() ? picture(key, size, margin, std::move(layers))
                                   : slowPicture(key, size, margin, std::move(layers));
}

Theme::Face faceOfHero(int heroId) {
    const std::string art = "people/hero-" + std::to_string(heroId);
    // An empty Face is a valid result: the drawing functions test face.art and then show
    // characters instead.
    return Art::exists(art) ? Theme::Face{art, kFaceHeight, kHeroHead} : Theme::Face{};
}

Theme::Person personOf(const HeroConfig& row, int quality) {
    return {row.name, quality > 0 ? quality : row.quality, static_cast<Theme::Country>(std::clamp(row.country, 0, 4)),
            faceOfHero(row.id)};
}

void paintFace(Canvas& c, const Theme::Face& face, float x, float y, float scale) {
    // A head with the side 60 gets twice the scale of one with 120, so both come out equally
    // large. (x, y) is the middle of the face, while Art::paint() gets the point that lies
    // face.height below it.
    scale *= kHeroHead / face.side;
    Art::paint(c, {face.art, "", scale}, x, y + face.height * scale);
}

namespace {

void drawSun(Canvas& c, float x, float y, float r, Color light) {
    c.circle(x, y, r);
    c.fill({light, 0.1f});
    c.stroke({light, 0.36f}, 1.2f);
    c.circle(x, y, r * 0.91f);
    c.stroke({light, 0.19f}, 1);
}

// Adds the box inside the frame of a portrait to the path.
void innerBox(Canvas& c, float size) { c.notchedBox(0, 0, size, size, 5, std::max(2.f, size * 0.043f)); }

// The strip of paper with the name, at the left of a portrait.
void drawPortraitName(Canvas& c, float size, const Theme::Person& person) {
    drawNameSlip(c, size * 0.07f, -2, charactersOf(person.name), size / 145);
}

void drawPortraitFrame(Canvas& c, float size, const Theme::QualityColors& q, const Theme::Face& face) {
    c.notchedBox(0, 2, size, size, 5);
    c.fill({ink, 0.5f});
    c.notchedBox(0, 0, size, size, 5);
    c.fillVerticalGradient(0, size, {q.light, q.frame, mix(q.frame, q.deep, 0.5f)});
    innerBox(c, size);
    if (face.isOutdoors)
        c.fillVerticalGradient(0, size, {rgb(0xF1E2B8), rgb(0xBFCB9E), rgb(0x4C8C84)});
    else if (!face.art.empty())
        c.fillVerticalGradient(0, size,
                               {mix(q.frame, q.deep, 0.25f), mix(q.frame, q.deep, 0.55f), mix(q.deep, ink, 0.3f)});
    else
        c.fillVerticalGradient(0, size,
                               {mix(q.frame, q.deep, 0.45f), mix(q.deep, ink, 0.05f), mix(q.deep, ink, 0.45f)});
}

}  // namespace

std::shared_ptr<Texture> Theme::portrait(const Person& person, float size) {
    const bool hasSlip = size >= 100 && charactersOf(person.name).size() > 1;
    const float aside = hasSlip ? size * 0.07f : 0;  // makes space for the name
    const auto drawFrame = [=, q = quality(person.quality)](Canvas& c) {
        drawPortraitFrame(c, size, q, person.face);
        c.clip();
    };
    const auto drawFace = [=, q = quality(person.quality)](Canvas& c) {
        const auto letters = charactersOf(person.name);
        if (!person.face.art.empty()) {
            // This scale makes the head as large as the portrait. The shift by `aside` returns in
            // the place below, and the two must stay equal.
            paintFace(c, person.face, size / 2 + aside, size / 2, size / kHeroHead);
        } else if (!letters.empty()) {
            Canvas::TextStyle style = Canvas::kCentered;
            style.shadow = 2;
            style.shadowInk = {ink, 0.6f};
            c.text(letters.front(), size * (hasSlip ? 0.6f : 0.5f), size / 2, size * 0.62f, q.light, style);
        }
    };
    const auto drawName = [=](Canvas& c) {
        if (!person.face.art.empty()) {
            innerBox(c, size);
            c.stroke({ink, 0.45f}, 1);
        }
        if (hasSlip) drawPortraitName(c, size, person);
    };
    return picture("portrait", person, "", {size, size}, 3,
                   {.subject = drawFace, .ground = drawFrame, .overlay = drawName, .place = {aside, 0, size, size}});
}

std::shared_ptr<Texture> Theme::risingPortrait(const Person& person, float size) {
    if (person.face.art.empty()) return portrait(person, size);
    constexpr float kRim = 3;
    const float scale = size / 118, above = 90 * scale;
    const auto drawFrame = [=, q = quality(person.quality)](Canvas& c) {
        drawPortraitFrame(c, size, q, person.face);
        drawSun(c, size * 0.57f, size * 0.52f, size * 0.36f, q.light);
        // This box is the clip instead of the inner box, so that the hero can rise above the
        // frame. With a size of 118, it reaches from -90 to 115 and spares the rim at the sides
        // and at the foot. The margin of the picture is also `above`, to have room for him.
        c.box(kRim, -above, size - 2 * kRim, size + above - kRim);
        c.clip();
    };
    const auto drawBust = [=](Canvas& c) {
        const float bust = 0.8f * scale;
        // Takes off what paintFace() adds, so that the art stands on the lower rim. With a size of
        // 118, a hero's face is at 118 - 3 - 112 * 0.8 = 25.4, and paintFace() adds the 89.6
        // again.
        paintFace(c, person.face, size * 0.57f, size - kRim - person.face.height * bust * kHeroHead / person.face.side,
                  bust);
    };
    const auto drawName = [=, q = quality(person.quality)](Canvas& c) {
        c.save();
        // Only the lower 40 percent of the rim is drawn again, so the body stands behind the frame
        // while the head stays in front of it. restore() must come before the name, which hangs at
        // the top.
        c.box(0, size * 0.6f, size, size);
        c.clip();
        c.notchedBox(0, 0, size, size, 5, 1.5f);
        c.stroke(mix(q.frame, q.deep, 0.25f), kRim);
        c.restore();
        drawPortraitName(c, size, person);
    };
    return picture("rising", person, "", {size, size}, above,
                   {.subject = drawBust, .ground = drawFrame, .overlay = drawName, .isTemplate = false});
}

std::shared_ptr<Texture> Theme::heroFace(const Person& person, bool isNamed) {
    static constexpr float s = 87;
    // This clip is the entire ground; no background is painted. drawName() uses it again for the
    // shade at the bottom.
    const auto clip = [quality = person.quality](Canvas& c) { clipToCell(c, quality); };
    const auto drawFace = [=, q = quality(person.quality)](Canvas& c) {
        // heroPiece() derives its place from this position and scale, so they must change
        // together.
        if (!person.face.art.empty()) return paintFace(c, person.face, s / 2, s / 2 - 3, (s - 6) / 124);
        // The first character or, without a name at the bottom, the whole name in one line.
        const std::string text(isNamed ? Utf8::head(person.name, 1) : person.name);
        const int letters = Utf8::count(text);
        Canvas::TextStyle style = Canvas::kCentered;
        style.shadowInk = {ink, 0.6f};
        style.shadow = 2;
        c.text(text, s / 2, s * 0.42f, s * (letters > 3 ? 0.225f : letters > 2 ? 0.29f : 0.37f), q.light, style);
    };
    const auto drawName = [=](Canvas& c) {
        if (!isNamed) return;
        c.save();
        clip(c);
        c.box(0, s - 32, s, 32);
        c.fillVerticalGradient(s - 32, s, {{ink, 0}, {ink, 0.82f}});
        c.restore();
        const auto letters = static_cast<float>(Utf8::count(person.name));
        // Up to three characters have the size 20; five have 77 / 5 = 15.4. An empty name counts
        // as 1 to avoid a division by zero.
        c.text(person.name, s / 2, s - 15, std::min(20.f, (s - 10) / std::max(1.f, letters)), kWhite,
               {.font = Font::SB, .align = 0.5f, .outline = 1.5f});
    };
    return picture("face", person, isNamed ? "named" : "", {s, s}, 0,
                   {.subject = drawFace, .ground = clip, .overlay = drawName});
}

// The large card of a hero. Its final picture also belongs to cards of other shapes: the hero's face is then in the
// same place as in the drawing.
static constexpr Size kCard{230, 358};
// Follows from heroCard() for a card of exactly this size: 358 - 28 - 112 * 1.28 = 186.64.
// smallCard() uses this point to find its place, so kFoot, kBustOnCard and the 0.52 must not
// change alone.
static constexpr Vec kFaceOnCard{0.52f * kCard.width, 186.64f};
static constexpr float kBustOnCard = 1.28f;

std::shared_ptr<Texture> Theme::heroCard(const Person& person, Size size) {
    constexpr float w = kCard.width, kFoot = 28;
    // The layers work in units in which the card is 230 wide, and only h varies. A size of 115 x
    // 200 gives the scale 0.5, h = 400 and below = 42 * 0.4 = 16.8.
    const float scale = size.width / w, h = size.height / scale;
    const bool hasFace = !person.face.art.empty();
    const float sunX = w * (hasFace ? 0.52f : 0.54f), sunY = h * (hasFace ? 0.46f : 0.4f);
    const float below = std::max(0.f, h - kCard.height) * 0.4f;  // a tall card has more space below the hero
    const auto drawGround = [=, q = quality(person.quality)](Canvas& c) {
        c.scale(scale);
        drawCardFrame(c, w, h, q);
        c.clip();
        drawSun(c, sunX, sunY, w * (hasFace ? 0.39f : 0.36f), q.light);
        for (int i = 0; i < 3; ++i) {
            const float row = static_cast<float>(i);
            drawCloudScroll(c, 0, h * 0.7f + row * 17, w, {q.light, 0.2f - row * 0.05f}, 1.2f);
        }
        // The scale is undone by hand, because the next layer applies it itself. save() and
        // restore() would also remove the clip, which the next layer needs.
        c.scale(1 / scale);
    };
    const auto drawBust = [=, q = quality(person.quality)](Canvas& c) {
        c.scale(scale);
        const auto letters = charactersOf(person.name);
        Canvas::TextStyle big = Canvas::kCentered;
        big.shadow = 4;
        big.shadowInk = {ink, 0.55f};
        if (hasFace)
            paintFace(c, person.face, sunX, h - below - kFoot - kFaceHeight * kBustOnCard, kBustOnCard);
        else if (!letters.empty())
            c.text(letters.front(), sunX, sunY, w * 0.5f, q.light, big);
    };
    const auto drawName = [=, q = quality(person.quality)](Canvas& c) {
        constexpr float kShade = 110;
        c.scale(scale);
        c.save();
        c.notchedBox(0, 0, w, h, 12, 4);
        c.clip();
        if (hasFace) {
            const Color shade = mix(q.deep, ink, 0.6f);
            // The shade begins at 248 on a card 358 high and becomes solid towards the bottom, so
            // the art, which stands at 330, ends without a visible edge.
            const float dusk = h - below - kShade;
            c.box(0, dusk, w, h - dusk);
            c.fillVerticalGradient(dusk, h, {{shade, 0}, {shade, 0.5f}, {shade, 0.85f}, shade, shade});
        } else {
            c.box(0, h - 92, w, 92);
            c.fillVerticalGradient(h - 92, h, {{ink, 0}, {ink, 0.75f}});
        }
        c.restore();
        c.notchedBox(0, 0, w, h, 12, 8);
        c.stroke({q.light, 0.45f}, 1);
        const auto letters = charactersOf(person.name);
        if (!letters.empty()) drawNameSlip(c, 16, -3, letters, 38.f / 32, letterOf(person.country));
    };
    // The final picture of a lord shows his whole figure. That of a hero has the shape of the large card.
    const bool isLord = person.face.isOutdoors;
    // The large card's drawing keeps its shape and is moved until the faces meet. With 230 x 458,
    // `below` is 40 and the top is 60; 60 + 186.64 is where drawBust() paints the face. On a card
    // lower than 358, the top is negative.
    const Rect card{0, (h - below - kCard.height) * scale, size.width, kCard.height * scale};
    return picture("card", person, "", size, 5,
                   {.subject = drawBust,
                    .ground = drawGround,
                    .overlay = drawName,
                    .place = isLord ? Rect{} : card,
                    .isTemplate = !isLord});
}

std::shared_ptr<Texture> Theme::smallCard(const Person& person, Size size, bool hasRows) {
    const auto [w, h] = size;
    const bool hasFace = !person.face.art.empty();
    // Unlike in heroCard(), the canvas isn't scaled; `scale` serves the face, its sun and its
    // shade. It is 1 for a width of 108, or of 122 with rows. The middle of the face is then at 51
    // or, with rows, higher up at 42.
    const float scale = w / (hasRows ? 122 : 108), faceX = w * 0.58f, faceY = (hasRows ? 42 : 51) * scale;
    const float letterSize = w * (hasRows ? 0.21f : 0.275f);
    const Vec letter{w * (hasRows ? 0.565f : 0.61f), letterSize + (hasRows ? 12 : 14)};
    const auto drawGround = [=, q = quality(person.quality)](Canvas& c) {
        drawCardFrame(c, w, h, q, 8, 3.5f);
        c.clip();
        if (hasFace)
            drawSun(c, faceX, faceY, 34 * scale, q.light);
        else
            drawSun(c, letter.x, letter.y, letterSize, q.light);
    };
    constexpr float kBust = 0.57f;
    const auto drawBust = [=, q = quality(person.quality)](Canvas& c) {
        const auto letters = charactersOf(person.name);
        Canvas::TextStyle surname = Canvas::kCentered;
        surname.shadow = 3;
        surname.shadowInk = {ink, 0.6f};
        if (hasFace)
            paintFace(c, person.face, faceX, faceY, kBust * scale);
        else if (!letters.empty())
            c.text(letters.front(), letter.x, letter.y, letterSize * 1.42f, q.light, surname);
    };
    const auto drawName = [=, q = quality(person.quality)](Canvas& c) {
        c.save();
        c.notchedBox(0, 0, w, h, 8, 3.5f);
        c.clip();
        if (hasFace) {
            const float top = faceY + 20 * scale;
            const Color shade = mix(q.deep, ink, 0.6f);
            c.box(0, top, w, h - top);
            c.fillVerticalGradient(top, h,
                                   {{shade, 0},
                                    {shade, 0.63f},
                                    {shade, 0.91f},
                                    {shade, 0.94f},
                                    {shade, 0.96f},
                                    {shade, 0.97f},
                                    {shade, 0.98f}});
        } else {
            c.box(0, h * 0.6f, w, h * 0.4f);
            c.fillVerticalGradient(h * 0.6f, h, {{ink, 0}, {ink, 0.8f}});
        }
        c.restore();
        const auto letters = charactersOf(person.name);
        // Longer names get a smaller strip: three characters and a country take (72 + 34) * 0.7 =
        // 74 of the height, two take (48 + 34) * 0.78 = 64.
        if (!letters.empty())
            drawNameSlip(c, 6, -2, letters, letters.size() > 2 ? 0.7f : 0.78f, letterOf(person.country));
    };
    // Shrinks the large card's drawing until its bust is as large as the one here. With a width of
    // 108 and no rows, the factor is 0.57 / 1.28 = 0.445, and the place begins at (9.4, -32.1),
    // which puts kFaceOnCard on (62.6, 51).
    const float card = scale * kBust / kBustOnCard;
    return picture("smallCard", person, hasRows ? "rows" : "", size, 5,
                   {.subject = drawBust,
                    .ground = drawGround,
                    .overlay = drawName,
                    .place = {faceX - kFaceOnCard.x * card, faceY - kFaceOnCard.y * card, kCard.width * card,
                              kCard.height * card}});
}
