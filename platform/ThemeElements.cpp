/*
 * Draws the elements of the theme as vector shapes and describes each one by its usual size,
 * margin, ends and drawing function. elementStyle() builds the table from styleOf() at its first
 * call; after that, callers take a style from it and run its drawing function on a Canvas when
 * they need a texture. The functions work from the top left corner of the node's box, with y
 * growing downwards, and paint from back to front: shadow, body, then rim and signs. A path stays
 * current after a fill or stroke, and several functions use it a second time. What they draw
 * outside of the box must fit into the margin of the style.
 */
#include "platform/ThemeElements.h"

#include <cmath>
#include <tuple>

#include "platform/Palette.h"

using namespace Palette;

namespace {

void drawPanel(Canvas& c, float w, float h) {
    // The shadow is a pile of faint boxes, the largest first. Near its outer edge only one of them
    // counts, with 4.5 percent; where all 12 overlap, they add up to about 1 - 0.955^12 = 42
    // percent. The largest is grown by 12 * 1.6 = 19.2 and moved down by 5, so it ends 24.2 below
    // the box, just inside the panel's margin of 25.
    for (int i = 12; i > 0; --i) {
        const float grown = static_cast<float>(i) * 1.6f;
        // The radius grows with the box, which keeps the rounded corners of all layers around the
        // same centres.
        c.roundBox(-grown, -grown + 5, w + 2 * grown, h + 2 * grown, 8 + grown);
        c.fill({ink, 0.045f});
    }
    c.notchedBox(0, 0, w, h, 12);
    c.fillVerticalGradient(0, h, {lacquer3, lacquer1, lacquer0});
    c.stroke(bronze0, 2);
    c.notchedBox(0, 0, w, h, 12, 0.5f);
    c.stroke(bronze1, 1);
    c.notchedBox(0, 0, w, h, 12, 5);
    c.stroke({cinnabar2, 0.55f}, 1);
    // A stud in each corner, with a smaller and slightly raised light spot. The studs lie within
    // the outer 20 units that aren't stretched.
    for (const float x : {4.f, w - 4}) {
        for (const float y : {4.f, h - 4}) {
            c.circle(x, y, 3);
            c.fill(bronze1);
            c.circle(x, y - 0.6f, 1.6f);
            c.fill(bronze2);
        }
    }
}

void drawTitleBar(Canvas& c, float w, float h) {
    c.save();
    // The clip shape is 14 higher than the bar. Its lower notches of 12 therefore fall below the
    // bar, which gets notches only at the top, of the same size as those of drawPanel().
    c.notchedBox(0, 0, w, h + 14, 12);
    c.clip();
    c.box(0, 0, w, h);
    c.fillVerticalGradient(0, h, {cinnabar1, cinnabar0});
    // The scroll covers 9 above and below its middle line, here h - 19 to h - 1, and so ends where
    // the dark line begins.
    drawCloudScroll(c, 0, h - 10, w, {rgb(0xFFD6AA), 0.13f}, 1.2f);
    c.box(0, h - 1, w, 1);
    c.fill(ink);
    c.restore();
    // This line lies below the box, from h to h + 1.5, and needs the margin of the title bar.
    c.box(1, h, w - 2, 1.5f);
    c.fill(bronze1);
}

void drawTray(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, 6);
    c.fill({ink, 0.42f});
    // A line is centred on its path. Half a unit inwards, a line of width 1 covers exactly the
    // outermost unit of the box and doesn't stick out. Many rims below use the same offset.
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 6);
    c.stroke({bronze0, 0.85f}, 1);
}

// The path of the rim must stay the last one, because drawListRow() strokes it again.
void drawCard(Canvas& c, float w, float h, float r) {
    c.roundBox(0, 0, w, h, r);
    c.fillVerticalGradient(0, h, {lacquer3, lacquer2});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, r);
    c.stroke({bronze0, 0.9f}, 1);
}

void drawListRow(Canvas& c, float w, float h, bool isSelected) {
    drawCard(c, w, h, 4);
    if (isSelected) c.stroke(bronze2, 1.5f);  // over the card's own rim
    // The bar covers x from 4 to 7, inside the end of 10 that the row's style keeps unstretched.
    // In a row 44 high it is 30 high.
    c.box(4, 7, 3, h - 14);
    c.fill(isSelected ? cinnabar3 : bronze1);
}

// Draws the row of one of the first three places. Its metallic light and its clouds fade towards the right.
void drawRankFirst(Canvas& c, float w, float h, Color metal) {
    c.save();
    c.roundBox(0, 0, w, h, 4);
    c.clip();
    // The gradient runs along the width, so this row can't be stretched from a narrow texture and
    // is drawn for its real width.
    c.fillHorizontalGradient(0, w, {{0, {metal, 0.34f}}, {0.5f, {metal, 0.1f}}, {1, {metal, 0}}});
    // Must be the length of one wave in drawCloudScroll(). Each call clips its own piece, and only
    // pieces of whole waves join without a break.
    constexpr float kCloud = 28;
    // Each piece has one constant alpha, so the clouds fade in steps. In a row 748 wide they end
    // at 411.4: the first piece has 0.22, the second about 0.205, and the last, at x = 392, about
    // 0.01.
    for (float x = 0; x < w * 0.55f; x += kCloud)
        drawCloudScroll(c, x, h - 9, kCloud, {metal, 0.22f * (1 - x / (w * 0.55f))}, 1.2f);
    c.restore();
}

void drawRankMine(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, 6);
    c.fillVerticalGradient(0, h, {mix(lacquer4, bronze1, 0.3f), lacquer3});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 6);
    c.stroke(bronze2, 1.5f);
    c.box(4, 9, 3, h - 18);
    c.fill(cinnabar3);
}

void drawSegmentTrack(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, 5);
    c.fill({ink, 0.72f});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 5);
    c.stroke({bronze1, 0.7f}, 1);
}

// Like the other round elements, it takes its radius from the width and ignores the height, so it
// expects a square box. The shadow reaches 1.5 below that box.
void drawTakeOff(Canvas& c, float w, float) {
    const float r = w / 2;
    c.circle(r, r + 1.5f, r);
    c.fill({ink, 0.6f});
    c.circle(r, r, r);
    c.fillVerticalGradient(0, w, {paper0, paper1});
    c.line(r - 5, r, r + 5, r, cinnabar1, 2.8f);
}

void drawSeal(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, 4);
    // The line is centred on the edge of the box, so 1.1 of it lies outside, within the margin of
    // 3.
    c.stroke({cinnabar3, 0.9f}, 2.2f);
    c.roundBox(4, 4, w - 8, h - 8, 2);
    c.stroke({cinnabar3, 0.45f}, 1);
}

void drawMedal(Canvas& c, float w, float) {
    const float r = w / 2;
    c.circle(r, r, r);
    c.fillVerticalGradient(0, w, {cinnabar3, cinnabar1});
    // With this radius, the ring of width 1 ends 0.1 inside the edge of the disc.
    c.circle(r, r, r - 0.6f);
    c.stroke(rgb(0xF0B79A), 1);
}

void drawPlaque(Canvas& c, float w, float h) {
    c.roundBox(0, 1, w, h, 5);
    c.fill({ink, 0.6f});
    c.roundBox(0, 0, w, h, 5);
    c.fillVerticalGradient(0, h, {rgb(0xF9E7B8), rgb(0xBE9148)});
    c.roundBox(2.5f, 2.5f, w - 5, h - 5, 3);
    c.stroke({rgb(0x50320E), 0.45f}, 1);
}

// Draws a button in three layers that are as wide as the box: the shadow, the lip, and the face,
// which is 3 lower than the box. The lip is covered except for its lowest 3 units and looks like
// the thickness of the button. At a height of 52, the face ends at 49, the lip at 52 and the
// shadow at 55, which is why the buttons have a margin of 4.
void drawButton(Canvas& c, float w, float h, Color top, Color foot, Color lip, Ink line) {
    c.notchedBox(0, 3, w, h, 7);
    c.fill({ink, 0.55f});
    c.notchedBox(0, 0, w, h, 7);
    c.fill(lip);
    c.notchedBox(0, 0, w, h - 3, 7);
    c.fillVerticalGradient(0, h - 3, {top, foot});
    c.notchedBox(0, 0, w, h - 3, 7, 3.5f);
    c.stroke(line, 1);
}

void drawTabLight(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, 4, 4, 0, 0);
    c.fillVerticalGradient(0, h, {paper0, paper1});
    c.line(6, 5, w - 6, 5, {cinnabar1, 0.7f}, 1.5f);
}

void drawTabNormal(Canvas& c, float w, float h) {
    // Begins 4 lower than the selected tab but ends at the same height, so the selected one stands
    // out at the top.
    c.roundBox(0, 4, w, h - 4, 4, 4, 0, 0);
    c.fill({ink, 0.42f});
}

void drawSideTabLight(Canvas& c, float w, float h) {
    c.roundBox(2, 2, w, h, 4, 0, 0, 4);
    c.fill({ink, 0.5f});
    // The selected tab reaches 6 beyond the right side of its box, over what lies beside it. Its
    // style has a margin of 8 for this.
    c.roundBox(0, 0, w + 6, h, 4, 0, 0, 4);
    c.fillHorizontalGradient(0, w + 6, {{0, paper1}, {1, paper0}});
    c.box(5, 7, 2, h - 14);
    c.fill(cinnabar2);
}

void drawSideTabNormal(Canvas& c, float w, float h) {
    // Begins 4 further right than the selected tab, which therefore sticks out on both sides.
    c.roundBox(4, 0, w - 4, h, 4, 0, 0, 4);
    c.fillHorizontalGradient(0, w, {{0, lacquer4}, {1, lacquer2}});
    c.roundBox(4.5f, 0.5f, w - 5, h - 1, 4, 0, 0, 4);
    c.stroke({bronze0, 0.8f}, 1);
}

void drawInput(Canvas& c, float w, float h, Ink line, float width) {
    c.roundBox(0, 0, w, h, 4);
    c.fill(ink);
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 4);
    c.stroke(line, width);
}

void drawBarGround(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, h / 2);
    c.fill(ink);
    // The rim's box is 1 lower than the ground, so its radius is half a unit smaller. At a height
    // of 14, the radii are 7 and 6.5, and both curves have the same centres.
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, (h - 1) / 2);
    c.stroke({bronze1, 0.7f}, 1);
}

void drawBarFill(Canvas& c, float w, float h, Color top, Color middle, Color foot) {
    c.roundBox(0, 0, w, h, h / 2);
    c.fillVerticalGradient(0, h, {top, middle, foot});
}

void drawDivider(Canvas& c, float w, float h) {
    const float y = h / 2;
    c.box(0, y - 0.5f, w, 1);
    // The line fades in over the first 12 percent and out over the last 12. At a width of 450 it
    // has its full strength from 54 to 396.
    c.fillHorizontalGradient(
        0, w, {{0, {bronze1, 0}}, {0.12f, {bronze1, 0.75f}}, {0.88f, {bronze1, 0.75f}}, {1, {bronze1, 0}}});
    c.polygon({{w / 2 - 5, y}, {w / 2, y - 3.5f}, {w / 2 + 5, y}, {w / 2, y + 3.5f}});
    c.fill(bronze1);
}

void drawCheckBox(Canvas& c, float w, float h, bool isOn) {
    c.notchedBox(0, 0, w, h, 4);
    c.fill(ink);
    c.notchedBox(0, 0, w, h, 4, 0.5f);
    c.stroke(bronze1, 1.3f);
    if (!isOn) return;
    // The tick has fixed coordinates for a box of 24 by 24 and doesn't grow with a larger one. Its
    // two lines meet at (10.5, 17.5).
    c.line(5.5f, 12.5f, 10.5f, 17.5f, cinnabar3, 3.4f, true);
    c.line(10.5f, 17.5f, 19, 6.5f, cinnabar3, 3.4f, true);
}

void drawTip(Canvas& c, float w, float h) {
    // The sides fade over 25 units, which is a share of 0.083 at a width of 300. The limit of 0.5
    // keeps the gradient's stops in order in tips narrower than 50, where `fade` would otherwise
    // be larger than 1 - `fade`.
    const float fade = std::min(0.5f, 25 / w);
    const auto band = [&](float y, float height, float alpha) {
        c.box(0, y, w, height);
        c.fillHorizontalGradient(0, w, {{0, {ink, 0}}, {fade, {ink, alpha}}, {1 - fade, {ink, alpha}}, {1, {ink, 0}}});
    };
    for (int i = 0; i < 6; ++i) {  // a soft edge above and below
        // Six strips of height 2 on each side, from an alpha of 0.62 beside the tip to 0.12 at the
        // outside. The last ones end 12 away from the box, inside the margin of 13.
        const float step = static_cast<float>(2 * i), alpha = 0.62f - 0.1f * static_cast<float>(i);
        band(-step - 2, 2, alpha);
        band(h + step, 2, alpha);
    }
    band(0, h, 0.96f);
    for (const float y : {0.f, h - 1.5f}) {
        c.box(0, y, w, 1.5f);
        c.fillHorizontalGradient(0, w, {{0, {bronze2, 0}}, {fade, bronze2}, {1 - fade, bronze2}, {1, {bronze2, 0}}});
    }
}

void drawCloud(Canvas& c, float w, float h) {
    // Unlike a panel, the cloud has no body: these layers are all of it. In the middle they add up
    // to about 1 - 0.88^8 = 64 percent, and the largest reaches 16 beyond the box, just within the
    // margin of 17.
    for (int i = 8; i > 0; --i) {
        const float grown = static_cast<float>(i) * 2;
        c.roundBox(-grown, -grown, w + 2 * grown, h + 2 * grown, 8 + grown);
        c.fill({ink, 0.12f});
    }
}

void drawPowerStrip(Canvas& c, float w, float h) {
    for (int i = 6; i > 0; --i) {
        const float grown = static_cast<float>(i);
        // The glow is moved down by 1, so its largest layer ends 7 below the box. The style's
        // margin is 8.
        c.roundBox(-grown, 1 - grown, w + 2 * grown, h + 2 * grown, 6 + grown);
        c.fill({ink, 0.13f});
    }
    // Two gold outlines, 2 and 4 outside of the strip; the outer one is weaker.
    for (const auto& [away, r, alpha] : {std::tuple{2.f, 7.f, 0.5f}, std::tuple{4.f, 8.f, 0.2f}}) {
        c.notchedBox(-away, -away, w + 2 * away, h + 2 * away, r);
        c.stroke({gold, alpha}, 1.5f);
    }
    c.notchedBox(0, 0, w, h, 6);
    c.fillVerticalGradient(0, h, {lacquer4, lacquer1});
    c.notchedBox(0, 0, w, h, 6, 1);
    c.stroke(bronze2, 1.5f);
}

void drawStrip(Canvas& c, float w, float h, float r) {
    c.notchedBox(0, 2, w, h, r);
    c.fill({ink, 0.28f});
    c.notchedBox(0, 0, w, h, r);
    // The body isn't opaque, so its shadow and what lies behind the strip show through a little.
    c.fillVerticalGradient(0, h, {{lacquer3, 0.88f}, {lacquer1, 0.88f}});
    c.notchedBox(0, 0, w, h, r, 1);
    c.stroke({bronze1, 0.75f}, 1);
}

void drawShelf(Canvas& c, float w, float h) {
    // A soft shadow above the shelf, at negative y. It fills the margin of 6 exactly, so a higher
    // one needs a larger margin too.
    c.box(0, -6, w, 6);
    c.fillVerticalGradient(-6, 0, {{ink, 0}, {ink, 0.35f}});
    c.box(0, 0, w, h);
    c.fillVerticalGradient(0, h, {lacquer3, lacquer0});
    c.box(0, 0, w, 1.5f);
    c.fill(bronze1);
    c.box(0, 3.5f, w, 1);
    c.fill({cinnabar2, 0.6f});
}

void drawPlate(Canvas& c, float w, float h) {
    c.notchedBox(0, 2, w, h, 4);
    c.fill({ink, 0.25f});
    c.notchedBox(0, 0, w, h, 4);
    c.fillVerticalGradient(0, h, {lacquer3, lacquer1});
    c.notchedBox(0, 0, w, h, 4, 1);
    c.stroke({bronze1, 0.9f}, 1);
}

// Draws a drop whose tip points down to its building.
void drawBubble(Canvas& c, float w, float h, std::initializer_list<Ink> face, Ink rim) {
    const float r = w / 2;
    // Only builds the path, moved down by `down`; the caller fills or strokes it. The shadow uses
    // 2 and the bubble itself 0.
    const auto shape = [&](float down) {
        c.newPath();
        // Angles grow clockwise because y points down, and 0.5 * kPi is straight below. The arc
        // leaves out about 43 degrees there, and the two lines to the tip close this gap. In a box
        // of 44 by 54, the circle would end at 43 and the tip is at 53. The radius is 1 smaller
        // than r to leave room for half of the rim.
        c.arc(r, r + down, r - 1, 0.62f * kPi, 2.38f * kPi);
        c.lineTo(r, h - 1 + down);
        c.closePath();
    };
    shape(2);
    c.fill({ink, 0.3f});
    shape(0);
    c.fillVerticalGradient(0, w, face);
    // Strokes the path of shape(0) again, so no other shape may come between.
    c.stroke(rim, 1.6f);
}

// Draws a speech bubble. In the chat, the less round corner is beside the speaker's portrait.
void drawSpeech(Canvas& c, float w, float h, bool isOwn, bool isLink) {
    // The first two radii are those of the upper corners: 2 at the left for others, and 2 at the
    // right for the player's own messages.
    const float left = isOwn ? 8 : 2, right = isOwn ? 2 : 8;
    c.roundBox(0, 2, w, h, 8);
    c.fill({ink, 0.45f});
    c.roundBox(0, 0, w, h, left, right, 8, 8);
    if (isOwn)
        c.fillVerticalGradient(0, h, {rgb(0x2C5448), rgb(0x1E3F36)});
    else
        c.fillVerticalGradient(0, h, {lacquer4, lacquer3});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, left, right, 8, 8);
    const Ink rim = isOwn ? Ink(jade2, 0.35f) : Ink(bronze0, 0.9f);
    // A link's bright and wider rim replaces the usual one for both kinds of speakers.
    c.stroke(isLink ? Ink(bronze2) : rim, isLink ? 1.5f : 1);
}

void drawPaper(Canvas& c, float w, float h) {
    c.roundBox(2, 2, w, h, 3);
    c.fill({ink, 0.5f});
    c.roundBox(0, 0, w, h, 3);
    c.fillVerticalGradient(0, h, {paper0, paper1});
}

void drawLetter(Canvas& c, float w, float h) {
    constexpr float kFirst = 112, kLine = 30, kFoot = 20, kSide = 22;
    c.roundBox(3, 4, w, h, 2);
    c.fill({ink, 0.5f});
    c.roundBox(0, 0, w, h, 2);
    c.fillVerticalGradient(0, h, {rgb(0xF5ECD6), paper0, paper1});
    c.roundBox(7, 7, w - 14, h - 14, 1);
    c.stroke({cinnabar1, 0.5f}, 1.2f);
    // Stops 20 above the foot. A letter 316 high gets seven lines, from 112 to 292, and one of 132
    // or less gets none. Text on the letter has to keep the same distance of 30 between its lines.
    for (float y = kFirst; y < h - kFoot; y += kLine) c.line(kSide, y, w - kSide, y, {cinnabar2, 0.22f}, 1);
}

void drawRaiseMark(Canvas& c, float w, float) {
    const float r = w / 2;
    c.circle(r, r, r);
    c.fill(paper0);
    // The smaller green disc leaves a ring of paper around it, 1.76 wide in the usual size of 22.
    c.circle(r, r, r * 0.84f);
    c.fill(jade1);
    // The arrow is one polygon, from the left corner of its head over the tip to the shaft. Its
    // points are multiples of r, so it grows with the mark.
    c.polygon({{r * 0.55f, r * 1.06f},
               {r, r * 0.5f},
               {r * 1.45f, r * 1.06f},
               {r * 1.18f, r * 1.06f},
               {r * 1.18f, r * 1.45f},
               {r * 0.82f, r * 1.45f},
               {r * 0.82f, r * 1.06f}});
    c.fill(kWhite);
}

void drawCurrencyBox(Canvas& c, float w, float h) {
    c.roundBox(0, 2, w, h, h / 2);
    c.fill({ink, 0.25f});
    c.roundBox(0, 0, w, h, h / 2);
    c.fillVerticalGradient(0, h, {{lacquer3, 0.92f}, {lacquer1, 0.92f}});
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, (h - 1) / 2);
    c.stroke({bronze1, 0.75f}, 1);
}

void drawEmptySlot(Canvas& c, float w, float h) {
    c.roundBox(0, 0, w, h, 6);
    c.fill({ink, 0.6f});
    c.roundBox(1.5f, 1.5f, w - 3, h - 3, 5);
    c.strokeDashed({bronze1, 0.9f}, 1.4f, 5, 4);
    // The plus grows with the slot: at a width of 84, each arm is 12 long.
    const float arm = w / 7;
    c.line(w / 2, h / 2 - arm, w / 2, h / 2 + arm, bronze2, 3);
    c.line(w / 2 - arm, h / 2, w / 2 + arm, h / 2, bronze2, 3);
}

void drawGapCard(Canvas& c, float w, float h) {
    c.notchedBox(0, 0, w, h, 8);
    c.fill({ink, 0.6f});
    c.notchedBox(0, 0, w, h, 8, 1.5f);
    c.strokeDashed({bronze1, 0.9f}, 1.4f, 6, 5);
}

void drawMinus(Canvas& c, float w, float h) { c.line(0, h / 2, w, h / 2, cinnabar1, 3); }
void drawPlus(Canvas& c, float w, float h) {
    // The horizontal line is the minus sign, so both signs match when they stand side by side.
    drawMinus(c, w, h);
    c.line(w / 2, 0, w / 2, h, cinnabar1, 3);
}

// Draws an arrow that points to the right. Nodes rotate it for other directions.
void drawArrow(Canvas& c, float w, float h) {
    // The offsets from the centre are fixed. A larger box moves the arrow but doesn't enlarge it.
    c.line(w / 2 - 3, h / 2 - 7, w / 2 + 4, h / 2, cinnabar1, 3, true);
    c.line(w / 2 + 4, h / 2, w / 2 - 3, h / 2 + 7, cinnabar1, 3, true);
}

void drawCloseDisc(Canvas& c, float w, float) {
    const float r = w / 2;
    c.circle(r, r + 1.5f, r);
    c.fill({ink, 0.6f});
    c.circle(r, r, r);
    c.fillVerticalGradient(0, w, {paper0, paper1});
    c.circle(r, r, r - 3);
    c.stroke({cinnabar1, 0.6f}, 1);
    c.line(r - 5.5f, r - 5.5f, r + 5.5f, r + 5.5f, cinnabar1, 3, true);
    c.line(r + 5.5f, r - 5.5f, r - 5.5f, r + 5.5f, cinnabar1, 3, true);
}

void drawSliderKnob(Canvas& c, float w, float) {
    const float r = w / 2;
    c.circle(r, r + 2, r);
    c.fill({ink, 0.55f});
    c.circle(r, r, r);
    c.fillVerticalGradient(0, w, {jade2, jade1});
    c.circle(r, r, r - 0.5f);
    c.stroke(jade0, 1);
    c.circle(r, r, r - 4);
    c.stroke({kWhite, 0.35f}, 1);
    c.circle(r, r, 4.5f);
    c.fill(ink);
    // The same circle gets its fill and then its rim.
    c.stroke(jade0, 1);
}

void drawChevron(Canvas& c, float w, float h) {
    c.line(w / 2 - 3, h / 2 - 6, w / 2 + 3, h / 2, bronze2, 2.4f, true);
    c.line(w / 2 + 3, h / 2, w / 2 - 3, h / 2 + 6, bronze2, 2.4f, true);
}

void drawScrollHint(Canvas& c, float w, float h) {
    const Color dark = rgb(0x0F0C0A);
    c.box(0, 0, w, h);
    // Becomes darker downwards, so that the list below seems to disappear at its foot.
    c.fillVerticalGradient(0, h, {{dark, 0}, {dark, 0.88f}, dark});
    for (const float y : {h - 17, h - 11}) {
        // The limit h - 15 lies between the two values of y. The upper arrow is pale and the lower
        // one strong, which gives a sense of moving down.
        const Ink paper{paper0, y > h - 15 ? 0.95f : 0.5f};
        c.line(w / 2 - 8, y, w / 2, y + 5, paper, 2, true);
        c.line(w / 2, y + 5, w / 2 + 8, y, paper, 2, true);
    }
}

void drawPadlock(Canvas& c, float w, float h) {
    const float x = w / 2, y = h / 2;
    c.newPath();
    // From kPi to 2 * kPi is the upper half of the circle, as y points down. Both its ends are at
    // y - 2, where the body begins.
    c.arc(x, y - 2, 3.6f, kPi, 2 * kPi);
    c.stroke(bronze2, 1.8f);
    c.roundBox(x - 5.5f, y - 2, 11, 8.5f, 1.5f);
    c.fill(bronze2);
}

void drawStep(Canvas& c, float w, float h, bool isOn) {
    // The upper side is moved 4 to the left and the lower one 4 to the right. Steps in a row
    // therefore have parallel slanted sides.
    c.polygon({{0, 0}, {w - 4, 0}, {w, h}, {4, h}});
    if (isOn)
        c.fillVerticalGradient(0, h, {rgb(0xF3D692), rgb(0xB98A3E)});
    else
        c.fill(ink);
    c.stroke({bronze1, 0.7f}, 1);
}

void drawLevelDisc(Canvas& c, float w, float) {
    c.circle(w / 2, w / 2, w / 2);
    c.fillVerticalGradient(0, w, {paper0, paper1});
    c.stroke(cinnabar1, 1.5f);
}

void drawRedDot(Canvas& c, float w, float) {
    c.circle(w / 2, w / 2, w / 2);
    c.fill(paper0);
    // The smaller dot leaves a light ring of 1.5, which sets it off from a dark or red ground.
    c.circle(w / 2, w / 2, w / 2 - 1.5f);
    c.fill(dot);
}

void drawSelectedFrame(Canvas& c, float w, float h) {
    // The frame lies 3 outside of the box, so it doesn't cover the content. Both strokes use this
    // path: the bright line of 2.5 on the dark one of 5 leaves 1.25 dark on each side. The outer
    // edge is 3 + 2.5 = 5.5 away, within the margin of 7.
    c.notchedBox(-3, -3, w + 6, h + 6, 6);
    c.stroke({ink, 0.85f}, 5);
    c.stroke(lit, 2.5f);
}

// Returns the usual size, the margin for what lies outside of the box, the width of the ends that
// aren't stretched, and the drawing function. Ends must contain the corners and signs at the
// sides. They are 0 where a stretched middle would spoil the drawing, as with gradients along the
// width, waves, dashes or a sign in the centre. After a change to a drawing, check its margin and
// ends here.
ElementStyle styleOf(Look look) {
    switch (look) {
        case Look::Panel: return {{900, 508}, 25, 20, drawPanel};
        // Without ends, because stretching would distort the waves of the cloud scroll.
        case Look::TitleBar: return {{900, 48}, 3, 0, drawTitleBar};
        case Look::Tray: return {{390, 432}, 1, 8, drawTray};
        case Look::ListRow: return {{450, 44}, 1, 10, [](Canvas& c, float w, float h) { drawListRow(c, w, h, false); }};
        case Look::ListRowSelected:
            return {{450, 44}, 2, 10, [](Canvas& c, float w, float h) { drawListRow(c, w, h, true); }};
        case Look::Card: return {{370, 82}, 1, 10, [](Canvas& c, float w, float h) { drawCard(c, w, h, 5); }};
        case Look::Shade:
            return {{450, 44}, 0, 8, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 5);
                        c.fill({lacquer0, 0.5f});
                    }};
        case Look::RankEven:
            return {{748, 57}, 0, 8, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 4);
                        c.fill({lacquer4, 0.6f});
                    }};
        case Look::RankFirst:
            return {{748, 57}, 0, 0, [](Canvas& c, float w, float h) { drawRankFirst(c, w, h, rgb(0xF4C654)); }};
        case Look::RankSecond:
            return {{748, 57}, 0, 0, [](Canvas& c, float w, float h) { drawRankFirst(c, w, h, rgb(0xC9CDD2)); }};
        case Look::RankThird:
            return {{748, 57}, 0, 0, [](Canvas& c, float w, float h) { drawRankFirst(c, w, h, rgb(0xCF8A55)); }};
        case Look::RankMine: return {{764, 57}, 2, 10, drawRankMine};
        case Look::ButtonPrimary:
            return {{180, 52}, 4, 14, [](Canvas& c, float w, float h) {
                        drawButton(c, w, h, cinnabar2, cinnabar1, cinnabar0, {lit, 0.45f});
                    }};
        case Look::ButtonSecondary:
            return {{180, 52}, 4, 14, [](Canvas& c, float w, float h) {
                        drawButton(c, w, h, paper0, paper1, paper2, {paper2, 0.6f});
                    }};
        case Look::ButtonQuiet:
            return {{96, 48}, 4, 14, [](Canvas& c, float w, float h) {
                        drawButton(c, w, h, lacquer4, lacquer2, ink, {bronze2, 0.85f});
                    }};
        case Look::ButtonDisabled:
            return {{180, 52}, 4, 14, [](Canvas& c, float w, float h) {
                        drawButton(c, w, h, rgb(0x564C43), rgb(0x473E36), lacquer2, {lit, 0.1f});
                    }};
        case Look::TabLight: return {{100, 40}, 0, 10, drawTabLight};
        case Look::TabNormal: return {{100, 40}, 0, 10, drawTabNormal};
        case Look::SideTabLight: return {{92, 54}, 8, 0, drawSideTabLight};
        case Look::SideTabNormal: return {{92, 54}, 0, 0, drawSideTabNormal};
        case Look::SegmentTrack: return {{152, 34}, 0, 8, drawSegmentTrack};
        case Look::SegmentLight:
            return {{74, 30}, 0, 8, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 4);
                        c.fillVerticalGradient(0, h, {paper0, paper1});
                    }};
        case Look::Input:
            return {{240, 40}, 1, 8, [](Canvas& c, float w, float h) { drawInput(c, w, h, {bronze1, 0.9f}, 1); }};
        case Look::InputFocus:
            return {{240, 40}, 2, 8, [](Canvas& c, float w, float h) { drawInput(c, w, h, jade2, 1.5f); }};
        // The bar's ends are half circles with a radius of h / 2, so a fixed number wouldn't fit
        // each height.
        case Look::BarGround: return {{250, 14}, 0, ElementStyle::kRound, drawBarGround};
        case Look::BarJade:
            return {{246, 10}, 0, ElementStyle::kRound, [](Canvas& c, float w, float h) {
                        drawBarFill(c, w, h, jade2, jade1, jade0);
                    }};
        case Look::BarLife:
            return {{246, 10}, 0, ElementStyle::kRound, [](Canvas& c, float w, float h) {
                        drawBarFill(c, w, h, cinnabar3, cinnabar2, cinnabar1);
                    }};
        case Look::BarTime:
            return {{246, 10}, 0, ElementStyle::kRound, [](Canvas& c, float w, float h) {
                        drawBarFill(c, w, h, gold, bronze1, bronze0);
                    }};
        case Look::BarPlanned:
            return {{60, 10}, 0, 6, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 0, h / 2, h / 2, 0);
                        c.fillVerticalGradient(0, h, {rgb(0xFFE9A6), gold, rgb(0xB98A3E)});
                    }};
        // The lozenge in the middle and the fading sides would be distorted by stretching, so each
        // width has its own texture.
        case Look::Divider: return {{450, 8}, 0, 0, drawDivider};
        case Look::HeadingMark:
            return {{8, 10}, 0, 0, [](Canvas& c, float w, float h) {
                        c.polygon({{0, h / 2}, {w / 2, 0}, {w, h / 2}, {w / 2, h}});
                        c.fill(cinnabar2);
                    }};
        case Look::TitleMark:
            return {{12, 10}, 0, 0, [](Canvas& c, float w, float h) {
                        c.polygon({{0, h / 2}, {w / 2, 0}, {w, h / 2}, {w / 2, h}});
                        c.fill(rgb(0xD9A577));
                    }};
        case Look::CheckBoxOff:
            return {{24, 24}, 2, 0, [](Canvas& c, float w, float h) { drawCheckBox(c, w, h, false); }};
        case Look::CheckBoxOn:
            return {{24, 24}, 2, 0, [](Canvas& c, float w, float h) { drawCheckBox(c, w, h, true); }};
        case Look::Tip: return {{300, 38}, 13, 0, drawTip};
        case Look::Glow:
            return {{108, 108}, 0, 0, [](Canvas& c, float w, float h) {
                        c.wash(w / 2, h / 2, w / 2, h / 2, {rgb(0xF4C654), 0.35f});
                    }};
        case Look::Cloud: return {{74, 116}, 17, 12, drawCloud};
        case Look::PowerStrip: return {{320, 24}, 8, 10, drawPowerStrip};
        case Look::Strip:
            // Strips higher than 48 get slightly larger notches. Both sizes fit into the ends of
            // 8.
            return {{256, 40}, 3, 8, [](Canvas& c, float w, float h) { drawStrip(c, w, h, h > 48 ? 5 : 4); }};
        case Look::StripMark:
            return {{3, 30}, 0, 0, [](Canvas& c, float w, float h) {
                        c.box(0, 0, w, h);
                        c.fill(bronze1);
                    }};
        case Look::StripMarkReady:
            return {{3, 30}, 0, 0, [](Canvas& c, float w, float h) {
                        c.box(0, 0, w, h);
                        c.fill(cinnabar3);
                    }};
        case Look::Shelf: return {{960, 54}, 6, 8, drawShelf};
        case Look::Plate: return {{96, 26}, 3, 8, drawPlate};
        case Look::Bubble:
            return {
                {44, 54}, 3, 0, [](Canvas& c, float w, float h) { drawBubble(c, w, h, {paper0, paper1}, bronze0); }};
        case Look::BubbleJade:
            return {{44, 54}, 3, 0, [](Canvas& c, float w, float h) { drawBubble(c, w, h, {jade1, jade0}, lit); }};
        case Look::Speech:
            return {{120, 34}, 3, 10, [](Canvas& c, float w, float h) { drawSpeech(c, w, h, false, false); }};
        case Look::SpeechLink:
            return {{120, 34}, 3, 10, [](Canvas& c, float w, float h) { drawSpeech(c, w, h, false, true); }};
        case Look::SpeechOwn:
            return {{120, 34}, 3, 10, [](Canvas& c, float w, float h) { drawSpeech(c, w, h, true, false); }};
        case Look::SpeechOwnLink:
            return {{120, 34}, 3, 10, [](Canvas& c, float w, float h) { drawSpeech(c, w, h, true, true); }};
        case Look::SpeechSystem:
            return {{120, 30}, 0, 16, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 15);
                        c.fill({ink, 0.5f});
                    }};
        case Look::Paper: return {{214, 106}, 3, 8, drawPaper};
        // The ends of 30 contain the border and the beginnings of the ruled lines at 22, so only
        // plain paper and straight lines are stretched.
        case Look::Letter: return {{536, 316}, 5, 30, drawLetter};
        case Look::RaiseMark: return {{22, 22}, 0, 0, drawRaiseMark};
        case Look::CurrencyBox: return {{124, 30}, 3, 18, drawCurrencyBox};
        case Look::GapCard: return {{108, 130}, 0, 0, drawGapCard};
        case Look::EmptySlot: return {{84, 84}, 0, 0, drawEmptySlot};
        case Look::Disc: return {{36, 36}, 3, 0, [](Canvas& c, float w, float) { drawDisc(c, w / 2, w / 2, w / 2); }};
        // Both signs share size and margin, and only the drawing function differs.
        case Look::PlusSign:
        case Look::MinusSign: return {{12, 12}, 2, 0, look == Look::PlusSign ? drawPlus : drawMinus};
        case Look::Arrow: return {{12, 18}, 2, 0, drawArrow};
        case Look::CloseDisc: return {{34, 34}, 3, 0, drawCloseDisc};
        case Look::TakeOff: return {{23, 23}, 3, 0, drawTakeOff};
        case Look::Tag:
            return {{42, 22}, 0, 8, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 3);
                        c.fillVerticalGradient(0, h, {cinnabar2, cinnabar1});
                    }};
        case Look::Flap:
            return {{40, 18}, 0, 8, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, 0, 4, 0, 4);
                        c.fillVerticalGradient(0, h, {cinnabar2, cinnabar1});
                    }};
        case Look::Seal: return {{78, 34}, 3, 0, drawSeal};
        case Look::Medal: return {{26, 26}, 1, 0, drawMedal};
        case Look::Plaque: return {{62, 30}, 2, 8, drawPlaque};
        case Look::SliderKnob: return {{26, 26}, 3, 0, drawSliderKnob};
        case Look::StarOn:
            return {{24, 24}, 2, 0, [](Canvas& c, float w, float) { drawStar(c, w / 2, w / 2, w / 2, true); }};
        case Look::StarOff:
            return {{24, 24}, 2, 0, [](Canvas& c, float w, float) { drawStar(c, w / 2, w / 2, w / 2, false); }};
        case Look::StepOn: return {{48, 8}, 2, 0, [](Canvas& c, float w, float h) { drawStep(c, w, h, true); }};
        case Look::StepOff: return {{48, 8}, 2, 0, [](Canvas& c, float w, float h) { drawStep(c, w, h, false); }};
        case Look::LevelDisc: return {{26, 26}, 2, 0, drawLevelDisc};
        case Look::RedDot: return {{14, 14}, 0, 0, drawRedDot};
        case Look::Chevron: return {{10, 16}, 1, 0, drawChevron};
        case Look::ScrollHint: return {{390, 36}, 0, 0, drawScrollHint};
        case Look::ScrollTrack:
            return {{3, 416}, 0, 0, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, w / 2);
                        c.fill({rgb(0xFFF0D7), 0.08f});
                    }};
        case Look::ScrollBar:
            return {{3, 190}, 0, 0, [](Canvas& c, float w, float h) {
                        c.roundBox(0, 0, w, h, w / 2);
                        c.fill(bronze1);
                    }};
        case Look::Padlock: return {{12, 14}, 1, 0, drawPadlock};
        case Look::SelectedFrame: return {{87, 87}, 7, 14, drawSelectedFrame};
    }
    // Only reached for a value that has no case above. A new Look needs its own case, otherwise it
    // gets this empty style.
    return {};
}

}  // namespace

// The position in the vector is the value of the Look, so the loop must add the styles in the
// order of the enum. The vector doesn't change once it is built, and callers may keep the
// reference; elementTexture() does so in its drawing function.
const ElementStyle& elementStyle(Look look) {
    static const std::vector<ElementStyle> styles = [] {
        std::vector<ElementStyle> all;
        for (size_t i = 0; i < kLookCount; ++i) all.push_back(styleOf(static_cast<Look>(i)));
        return all;
    }();
    return styles[static_cast<size_t>(look)];
}

// Draws a row of waves that curl inwards, around the middle line y. The pattern starts at x, so
// calls whose x differs by a multiple of 28 continue each other.
void drawCloudScroll(Canvas& c, float x, float y, float w, Ink colour, float line) {
    c.save();
    // Cuts the waves off cleanly at both sides if w isn't a multiple of 28. The curls reach 6
    // above and below y, so the height of 18 leaves room for the line's width.
    c.box(x, y - 9, w, 18);
    c.clip();
    for (float unit = x - 28; unit < x + w + 28; unit += 28) {
        // A wave upwards, then the same wave rotated by 180 degrees.
        for (const float turn : {0.f, 1.f}) {
            // For the second wave, positions count from the right end of the unit and the angles
            // begin half a turn later. Together this is a rotation around (unit + 14, y).
            const auto at = [&](float dx) { return turn == 0 ? unit + dx : unit + 28 - dx; };
            const float begin = turn * kPi;
            const struct {
                float dx, r, from;
            } arcs[] = {{7, 6, kPi}, {10, 3, 0}, {8.5f, 1.5f, kPi}};
            for (const auto& a : arcs) {
                c.newPath();
                c.arc(at(a.dx), y, a.r, a.from + begin, a.from + begin + kPi);
                c.stroke(colour, line);
            }
        }
    }
    c.restore();
}

// Here x and y are the centre and not a corner. The shadow reaches 2 below the disc, which the
// caller's margin has to allow for.
void drawDisc(Canvas& c, float x, float y, float r) {
    c.circle(x, y + 2, r);
    c.fill({ink, 0.5f});
    c.circle(x, y, r);
    c.fillVerticalGradient(y - r, y + r, {paper0, paper1});
    if (r < 14) return;  // too small for a ring around the sign
    c.circle(x, y, r - 2.5f);
    c.stroke({cinnabar1, 0.5f}, 1);
}

// Draws a star with five tips around the centre (x, y). A lit one gets a shadow and a golden
// gradient, an unlit one only a dark fill and a thin rim.
void drawStar(Canvas& c, float x, float y, float r, bool isOn) {
    const auto points = [&](float down) {
        std::vector<Vec> p;
        for (int i = 0; i < 10; ++i) {
            // Starts straight up and turns by 36 degrees per point. Even points are tips at the
            // distance r, odd ones are the inner corners: with r = 12, they are 5.52 away from the
            // centre.
            const float a = -kPi / 2 + static_cast<float>(i) * kPi / 5, length = i % 2 ? r * 0.46f : r;
            p.push_back({x + std::cos(a) * length, y + std::sin(a) * length + down});
        }
        return p;
    };
    if (isOn) {
        c.polygon(points(1));
        c.fill({ink, 0.7f});
        c.polygon(points(0));
        c.fillVerticalGradient(y - r, y + r, {rgb(0xFFE9A6), rgb(0xF4C654), rgb(0xC98A1E)});
    } else {
        c.polygon(points(0));
        c.fill({ink, 0.55f});
        c.stroke({bronze1, 0.6f}, 1);
    }
}
