/*
 * Shows a march on the map as a row of arrows between two cities and a figure that walks towards
 * the target. The arrow is painted into a texture once per colour, and drawing then repeats this
 * texture along the way. The figure starts at the point that matches the march's progress. When it
 * enters the scene, it gets a move action that lasts for the remaining time.
 */
#include "WarMap/LegionMarchPathView.h"

#include <cmath>

#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"
#include "platform/Skeleton.h"

namespace {

constexpr float kArrow = 24;

// Paints an arrow head that points in the direction of the march.
std::shared_ptr<Texture> arrowAlong(Vec way, Color color) {
    // The minimum of 1 prevents a division by zero if both ends coincide. The sign of y is flipped
    // because the canvas counts y in the opposite direction to the node. For a way of {30, 40},
    // the length is 50, the cosine 0.6 and the sine -0.8, so the tip {7, 0} lands at {16.2, 6.4}.
    const float length = std::max(1.f, std::hypot(way.x, way.y)), cosine = way.x / length, sine = -way.y / length;
    const auto paint = [=](Canvas& canvas) {
        std::vector<Vec> head;
        for (const Vec corner : {Vec{-5, -6}, {1, -6}, {7, 0}, {1, 6}, {-5, 6}, {1, 0}})
            head.push_back(
                {kArrow / 2 + corner.x * cosine - corner.y * sine, kArrow / 2 + corner.x * sine + corner.y * cosine});
        canvas.polygon(head);
        canvas.stroke({Palette::ink, 0.55f}, 2.6f);
        canvas.fill(color);
    };
    return std::make_shared<Texture>(Texture::Layers{paint}, Size{kArrow, kArrow});
}

}  // namespace

void LegionMarchPathView::setWayColor(Color color) {
    // The test for an existing arrow matters for the call from the constructor: nothing has been
    // painted yet, so the colours must not be compared.
    if (m_arrow && color == m_color) return;
    m_color = color;
    m_arrow = arrowAlong(m_way, color);
}

void LegionMarchPathView::draw(Renderer& renderer, const DrawState& state) {
    constexpr float kCity = 44, kStep = 15;
    const float length = std::hypot(m_way.x, m_way.y);
    // Both ends stay free for the cities. A way of 150 units gets five arrows, at 44, 59, 74, 89
    // and 104. Up to a length of 88 the loop doesn't run at all, so the division below never sees
    // a length of zero.
    for (float at = kCity; at < length - kCity; at += kStep) {
        const Vec place = m_way * (at / length);
        renderer.drawTexture(state, *m_arrow, {place.x - kArrow / 2, place.y - kArrow / 2, kArrow, kArrow});
    }
}

MarchPaoTuView::MarchPaoTuView(const MapMarch& march, Vec from, Vec to)
    : Art(Picture{.name = "march", .tones = march.tones, .isMirrored = to.x < from.x}),
      m_to(to),
      m_soldier(std::make_shared<Skeleton>("BuBing1")),
      m_leftTime(march.leftTime) {
    // With a progress of 0.25, a march from {0, 0} to {200, 100} starts at {50, 25}.
    setPosition(from + (to - from) * static_cast<float>(march.progress));
    Label& banner = add(std::make_shared<Label>(march.banner, Label::Style{.font = Font::K, .size = 14}));
    const Size size = getContentSize();
    // This is the anchor point in the node's own units, so it coincides with the position on the
    // map. The soldier stands on it and the banner is placed relative to it.
    const Vec foot{getAnchorPoint().x * size.width, getAnchorPoint().y * size.height};
    banner.setAnchorPoint({0.5f, 0.5f});
    banner.setPosition(foot + Vec{to.x < from.x ? 10.f : -10.f, 37});
    addChild(m_soldier);
    m_soldier->setName("soldier");
    m_soldier->setPosition(foot);
    m_soldier->setTones(march.tones);
    m_soldier->setMirrored(to.x < from.x);
    m_soldier->setSize(0.5f);
    m_soldier->play("Move", true);
}

void MarchPaoTuView::setColor(Color color) {
    Art::setColor(color);
    m_soldier->setColor(color);
}

void MarchPaoTuView::continueMarch(int64_t leftTime) {
    // The value is kept because onEnter() starts the move again from it.
    m_leftTime = leftTime;
    // The old move has to stop first, or two moves would pull at the figure at once.
    stopAllActions();
    runAction(moveTo(static_cast<float>(leftTime), m_to));
}
