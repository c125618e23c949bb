/*
 * Draws a ring, an outline and a light with a tail. The ring and the light paint themselves once
 * into a texture and then draw this in each frame. The ring discards its texture when its
 * percentage or size changes, and draw() makes a new one; the outline needs none.
 */
#include "platform/DrawnNodes.h"

#include <algorithm>

#include "platform/Canvas.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"

ProgressRing::ProgressRing(float diameter, Color color, float line) : m_line(line) {
    setAnchorPoint({0.5f, 0.5f});
    setColor(color);
    setContentSize({diameter, diameter});
}

void ProgressRing::setPercent(float percent) {
    percent = std::clamp(percent, 0.f, 100.f);
    // The texture is kept if the clamped value is the same: after 100, a call with 150 changes
    // nothing.
    if (std::exchange(m_percent, percent) != percent) m_texture = nullptr;
}

void ProgressRing::setContentSize(Size size) {
    Node::setContentSize(size);
    m_texture = nullptr;
}

void ProgressRing::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    if (!m_texture) {
        const auto paint = [size, color = getColor(), line = m_line, share = m_percent / 100](Canvas& canvas) {
            // Leaves space for the rim. With a diameter of 56 and a line of 5, r is 24.5, and the
            // rim's stroke of 7 ends exactly at 28.
            const float x = size.width / 2, y = size.height / 2, r = std::min(x, y) - line / 2 - 1;
            if (line >= std::min(x, y) - 2) {  // the line is so wide that the ring has no hole: draw a sector
                // The end stays at the top and the start moves: a share of 0.25 goes from pi to
                // 1.5 pi, the last quarter before the top.
                canvas.arc(x, y, r, 1.5f * kPi - 2 * kPi * share, 1.5f * kPi);
                return canvas.stroke(color, line);
            }
            canvas.circle(x, y, r);
            // The ink covers all of this stroke except a rim of 1 on each side.
            canvas.stroke(Palette::bronze1, line + 2);
            canvas.stroke(Palette::ink, line);
            if (share > 0) {
                canvas.newPath();
                canvas.arc(x, y, r, -kPi / 2, -kPi / 2 + 2 * kPi * share);
                canvas.stroke(color, line - 1);
            }
        };
        m_texture = std::make_shared<Texture>(Texture::Layers{paint}, size, 1);
    }
    renderer.drawTexture(state, *m_texture, {0, 0, size.width, size.height});
}

RectOutline::RectOutline(Size size, Color color, float line) : m_line(line) {
    setAnchorPoint({0.5f, 0.5f});
    setColor(color);
    setContentSize(size);
}

void RectOutline::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    renderer.drawRect(state, {0, 0, size.width, size.height}, getColor(), 255, m_line);
}

MovingLight::MovingLight(float radius, Color color) {
    const Size size{2 * radius, 2 * radius};
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(size);
    const auto paint = [radius, color](Canvas& canvas) {
        canvas.wash(radius, radius, radius, radius, {color, 0.7f});
        canvas.wash(radius, radius, radius * 0.45f, radius * 0.45f, Palette::lit);
    };
    m_texture = std::make_shared<Texture>(Texture::Layers{paint}, size);
}

void MovingLight::onEnter() { scheduleUpdate(); }

void MovingLight::update(float) {
    constexpr size_t kLongest = 14;
    m_tail.push_front(getPosition());
    if (m_tail.size() > kLongest) m_tail.pop_back();
}

void MovingLight::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    // Goes from the oldest position to the latest, so that the brighter copies lie above the
    // fainter ones.
    for (size_t i = m_tail.size(); i-- > 0;) {
        // With 14 positions, the latest has a rest of 14/15 and is drawn at about 95% of the size,
        // the oldest 1/15 and about 35%.
        const float rest = 1 - static_cast<float>(i + 1) / static_cast<float>(m_tail.size() + 1);
        // The state already contains the light's present position, so older ones are drawn
        // relative to it.
        const Vec back = m_tail[i] - getPosition();
        const float width = size.width * (0.3f + 0.7f * rest), height = size.height * (0.3f + 0.7f * rest);
        DrawState faded = state;
        faded.opacity *= 0.35f * rest;
        renderer.drawTexture(faded, *m_texture,
                             {back.x + (size.width - width) / 2, back.y + (size.height - height) / 2, width, height});
    }
    renderer.drawTexture(state, *m_texture, {0, 0, size.width, size.height});
}
