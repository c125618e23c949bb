/*
 * Queues the lines of a lord and shows them one at a time in a bubble that is drawn to fit the
 * text. say() both adds a line and tries to show the oldest one. Nothing here starts the next line
 * when the bubble hides, so the owner has to keep calling say(), with an empty text if there is
 * nothing to add.
 */
#include "Offices/CourtTalk.h"

#include <algorithm>
#include <cmath>

#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"

namespace {

constexpr float kPoint = 9;  // height of the bubble's point, below its box

// `point` is the distance of the bubble's point from the left edge.
std::shared_ptr<Texture> bubbleOf(Size box, float point) {
    // The key holds each measure that the drawing depends on, so bubbles of different shapes don't
    // share a texture.
    return picture(keyOf("court-talk", box.width, box.height, point), {box.width, box.height + kPoint}, 3,
                   [=](Canvas& c) {
                       const float foot = box.height;
                       // The shadow is drawn first and three units lower, so the paper covers all
                       // but its lower rim.
                       c.roundBox(0, 3, box.width, foot, 6);
                       c.fill({Palette::ink, 0.4f});
                       c.roundBox(0, 0, box.width, foot, 6);
                       c.fillVerticalGradient(0, foot, {Palette::paper0, Palette::paper1});
                       // The point begins one unit above the foot of the box, so that no gap shows
                       // between them.
                       c.polygon({{point - 9, foot - 1}, {point + 9, foot - 1}, {point, foot + kPoint}});
                       c.fill(Palette::paper1);
                   });
}

}  // namespace

CourtTalk::CourtTalk(Node& bubble) : m_bubble(bubble) { bubble.setVisible(false); }

bool CourtTalk::say(std::string line) {
    constexpr float kTime = 2, kSides = 34, kHeight = 40;
    if (!line.empty()) m_lines.push_back(std::move(line));
    // A line that was added while the bubble is visible stays in the queue, and the result is
    // false.
    if (m_bubble.isVisible() || m_lines.empty()) return false;
    auto& text = m_bubble.need<Label>("text");
    text.setString(m_lines.front());
    m_lines.pop_front();
    auto& ground = m_bubble.need<Sprite>("bg");
    const Size box{text.getContentSize().width + kSides, kHeight};
    // The bubble moves sideways if a part of it would be outside the screen.
    constexpr float kRim = 8;
    const float x = m_bubble.convertToWorldSpace({}).x, half = box.width / 2;
    const float widest = Application::instance().visibleSize().width - kRim - half;
    // On a screen 800 wide, a box of 200 may have its middle between 108 and 692. A lord at 50
    // gets a shift of 58, and the point moves to 100 - 58 = 42 from the left edge, still above
    // him. std::min() keeps the lower limit from exceeding the upper one, which std::clamp()
    // requires, if the box is too wide for the screen.
    const float shift = std::round(std::clamp(x, std::min(kRim + half, widest), widest) - x);
    ground.setTexture(bubbleOf(box, half - shift));
    ground.setFixedSize({box.width, box.height + kPoint});
    ground.setPlacement({.bottom = 0, .shift = {shift, 0}});
    text.setPlacement({.bottom = kPoint + (kHeight - text.getContentSize().height) / 2, .shift = {shift, 0}});
    m_bubble.setVisible(true);
    m_bubble.runAction(sequence(delay(kTime), hide()));
    return true;
}
