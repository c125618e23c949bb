/*
 * Draws framed landscapes, backgrounds with rays, tall cards and free seats, and offers them to
 * layouts as elements. Each class gives DrawnGround a drawing function and a key from keyOf(). The
 * key contains all values that the drawing depends on besides its size, so a new parameter belongs
 * in both; otherwise, different drawings would have the same key. A change of quality sets a new
 * pair of key and function.
 */
#include "Elements/Backgrounds.h"

#include <algorithm>

#include "Pictures/ThemeCards.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "platform/ThemeElements.h"
#include "platform/ThemePictures.h"

namespace {

LayoutWidget makeShine(LayoutElement& e) {
    return {.node = std::make_shared<Shine>(e.integer("quality", 5), e.number("from", 0.5f)),
            .fillsWidth = true,
            .fillsHeight = true};
}

// A free place for the card of a player, with a dashed outline on the landscape.
LayoutWidget makeSeat(LayoutElement&) {
    // The drawing depends on nothing but the size, so a fixed key is enough.
    const auto draw = [](Canvas& c, Size size) {
        constexpr Color kPencil = Palette::bronze0;
        const auto [w, h] = size;
        c.notchedBox(0, 0, w, h, 10);
        c.fill({Palette::lit, 0.28f});
        c.notchedBox(0, 0, w, h, 10, 1);
        c.strokeDashed({kPencil, 0.8f}, 1.6f, 6, 5);
    };
    return {.node = std::make_shared<DrawnGround>("seat", draw), .fillsWidth = true, .fillsHeight = true};
}

LayoutWidget makeCrest(LayoutElement& e) {
    // The name of the art has an effect only together with a `land` above 0, because a crest
    // without a landscape doesn't paint it.
    const Crest::Style style{
        .from = e.number("from", 0.33f), .art = e.text("art", "field"), .land = e.number("land", 0)};
    return {.node = std::make_shared<Crest>(e.integer("quality", 5), style), .fillsWidth = true, .fillsHeight = true};
}

LayoutWidget makePainting(LayoutElement& e) {
    return {std::make_shared<Painting>(e.text("art", "field-tall"), e.number("plate", 0), e.flag("dark"))};
}

const Layout::NewElement backgroundElements[] = {
    {"Painting", makePainting}, {"Shine", makeShine}, {"Crest", makeCrest}, {"Seat", makeSeat}};

void drawFramed(Canvas& c, Size size, const std::string& art, float plate, bool isDark) {
    using namespace Palette;
    const auto [w, h] = size;
    // A shadow: the same shape 3 units lower, of which only the lower edge remains visible.
    c.notchedBox(0, 3, w, h, 8);
    c.fill({ink, 0.55f});
    c.notchedBox(0, 0, w, h, 8);
    c.fillVerticalGradient(0, h, {bronze2, bronze1, bronze0});
    // The last argument moves the outline inwards. The bronze edge is therefore 2 units wide, and
    // a dark line follows up to 4, where the picture begins.
    c.notchedBox(0, 0, w, h, 8, 2);
    c.fill(lacquer0);
    c.save();
    c.notchedBox(0, 0, w, h, 8, 4);
    c.clip();
    Art::paint(c, {art, ""}, 0, 0);
    c.restore();
    if (isDark) {
        c.notchedBox(0, 0, w, h, 8, 3);  // reaches below the frame, so that no light line remains at the edges
        c.fill({lacquer1, 0.8f});
    }
    // The plate is a plain box, so it needs the clip again to keep its lower corners inside the
    // notches. With a height of 318 and a plate of 60, it begins at 258, with a bronze line on its
    // upper edge.
    if (plate > 0) {
        c.save();
        c.notchedBox(0, 0, w, h, 8, 4);
        c.clip();
        c.box(0, h - plate, w, plate);
        c.fillVerticalGradient(h - plate, h, {{lacquer2, 0.93f}, {lacquer0, 0.97f}});
        c.box(0, h - plate, w, 1.5f);
        c.fill(bronze1);
        c.restore();
    }
    c.notchedBox(0, 0, w, h, 8, 7);
    c.stroke({bronze0, 0.55f}, 1);
}

}  // namespace

// The base class starts without a key and a drawing, because setQuality() sets both. It reads
// m_from, which is ready by then.
Shine::Shine(int quality, float from) : DrawnGround({}, {}), m_from(from) {
    setQuality(quality);
    setContentSize({300, 180});
}

void Shine::setQuality(int quality) {
    // The function holds copies of its values instead of `this`, so it doesn't depend on how long
    // the widget lives.
    setPaint(keyOf("shine", quality, m_from), [from = m_from, q = Theme::quality(quality)](Canvas& c, Size size) {
        constexpr float kRays = 250;  // radius of the rays in the picture
        const auto [w, h] = size;
        c.save();
        c.roundBox(0, 0, w, h, 6);
        c.clip();
        c.fillVerticalGradient(
            0, h,
            {mix(q.deep, Palette::ink, 0.45f), mix(q.deep, Palette::ink, 0.2f), mix(q.deep, Palette::ink, 0.55f)});
        // The rays get a radius of 0.6 times the width: for 300 units, the scale is 180 / 250 =
        // 0.72. They reach beyond the left and right edges, where the clip cuts them off.
        Art::paint(c, {"rays", Art::tonesOf(mix(q.deep, q.frame, 0.35f), q.light, q.deep), 0.6f * w / kRays}, w / 2,
                   h * from);
        c.restore();
        // Half a unit inwards, so that the line with a width of 1 isn't cut off at the edges.
        c.roundBox(0.5f, 0.5f, w - 1, h - 1, 6);
        c.stroke({Palette::bronze1, 0.9f}, 1);
    });
}

Crest::Crest(int quality, Style style) : DrawnGround({}, {}, {}, 5), m_style(std::move(style)) { setQuality(quality); }

// A call without `isShining` also removes rays that an earlier call has added.
void Crest::setQuality(int quality, bool isShining) {
    const auto paint = [style = m_style, isShining, q = Theme::quality(quality)](Canvas& c, Size size) {
        constexpr float kRays = 250;  // radius of the rays in the picture
        const auto [w, h] = size;
        drawCardFrame(c, w, h, q);
        c.save();
        // Uses the shape that drawCardFrame() has left as the current path, so no other path may
        // be started before this.
        c.clip();
        if (isShining) {
            const Color faint = mix(q.deep, q.frame, 0.6f);
            Art::paint(c, {"rays", Art::tonesOf(faint, faint, faint), 0.75f * w / kRays}, w / 2, h * style.from);
        }
        // Without a landscape, the clouds begin at 146, but at least 60 above the bottom: at 120
        // on a card with a height of 180. With one, they move down to 96 above the bottom.
        const float clouds = style.land > 0 ? h - 96 : std::min(h - 60, 146.f);
        for (const float row : {0.f, 1.f})
            drawCloudScroll(c, 0, clouds + row * 17, w, {q.light, 0.15f - row * 0.05f}, 1.2f);
        if (style.land > 0) {
            c.box(0, 0, w, style.land);
            // Narrows the clip of the card further, to the strip at the top. The one restore()
            // below ends both.
            c.clip();
            // Distance from the top of the landscape to the part that is shown in the middle.
            constexpr float kHorizon = 180;
            // With a `land` of 120, the picture begins at 60 - 180 = -120, so its upper part is
            // cut off.
            Art::paint(c, {style.art, ""}, 0, style.land / 2 - kHorizon);
            c.box(0, style.land - 1.5f, w, 1.5f);
            c.fill(q.frame);
        }
        c.restore();
        c.notchedBox(0, 0, w, h, 12, 8);
        c.stroke({q.light, 0.45f}, 1);
    };
    setPaint(keyOf("crest", quality, isShining, m_style.from, m_style.art, m_style.land), paint);
}

// These values can't change later, so the key and the drawing go directly to the base class.
Painting::Painting(const std::string& art, float plate, bool isDark)
    : DrawnGround(
          keyOf("painting", art, plate, isDark),
          [art, plate, isDark](Canvas& c, Size size) { drawFramed(c, size, art, plate, isDark); }, {252, 318}, 4) {}
