/*
 * Shows a march on the war map in two parts: a row of arrows along its way, and a troop that moves
 * over it. Both keep the id of the march and look it up anew, so one that has ended leaves them as
 * they stand until they are removed. The arrow is made once for a colour and then stamped along
 * the way at each draw. The troop takes its first place from the march's progress, and from there
 * an action carries it to the goal.
 */
#include "Map/LegionMarchPathView.h"

#include <cmath>

#include "Map/GameMapManager.h"
#include "Util/Text.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"

namespace {

constexpr float kArrow = 24;

// An arrow head that points along the way.
std::shared_ptr<Texture> arrowAlong(Vec way, Color color) {
    // A length of at least 1 keeps a way of zero from dividing by 0. The sine is negated because y
    // grows upward on the map but downward on the canvas: for the way (3, 4) the tip {7, 0} lands
    // at (16.2, 6.4), to the right of the middle and above it.
    const float length = std::max(1.f, std::hypot(way.x, way.y)), cosine = way.x / length, sine = -way.y / length;
    return std::make_shared<Texture>(
        [=](float scale) {
            std::vector<Vec> head;
            for (const Vec corner : {Vec{-5, -6}, {1, -6}, {7, 0}, {1, 6}, {-5, 6}, {1, 0}})
                head.push_back({kArrow / 2 + corner.x * cosine - corner.y * sine,
                                kArrow / 2 + corner.x * sine + corner.y * cosine});
            Canvas canvas({kArrow, kArrow}, scale);
            canvas.polygon(head);
            canvas.stroke({Palette::ink, 0.55f}, 2.6f);
            canvas.fill(color);
            return canvas.take();
        },
        Size{kArrow, kArrow});
}

// Ore is bronze; soldiers are red when they come to fight, and else jade.
Color colorOf(const WarMap& map, const LegionMarch& march) {
    if (march.getTransType() == LegionTransType::kMineral) return Palette::bro2;
    const LegionCity *from = map.getCity(march.getFromCity()), *to = map.getCity(march.getToCity());
    const bool isFromOurs = from && from->isOur(), isToOurs = to && to->isOur();
    // Two foreign cities compare equal too and give jade, and a city that is not found counts as
    // foreign. Our own march to a city of ours stays jade even if the city it left has been lost.
    return isFromOurs == isToOurs || (march.isOur() && isToOurs) ? Palette::jad1 : Palette::cin2;
}

// Our own troops are ours; others are those of the city that they come from.
int64_t legionOf(const WarMap& map, const LegionMarch& march) {
    const LegionCity* from = map.getCity(march.getFromCity());
    return march.isOur() ? map.getMyLegionId() : from ? from->getLegionId() : 0;
}

}  // namespace

void LegionMarchPathView::init() {
    View::init();
    refresh();
}

void LegionMarchPathView::refresh() {
    const WarMap& map = warMap(m_args.map);
    const LegionMarch* march = map.getMarch(m_args.march);
    if (!march) return;
    const Color color = colorOf(map, *march);
    // The first call gets past this because there is no arrow yet; later ones draw a new texture
    // only for a new colour.
    if (m_arrow && color == m_color) return;
    m_color = color;
    m_arrow = arrowAlong(m_args.way, color);
}

void LegionMarchPathView::draw(Renderer& renderer, const DrawState& state) {
    if (!m_arrow) return;
    constexpr float kCity = 44, kStep = 15;
    const float length = std::hypot(m_args.way.x, m_args.way.y);
    // A length of 120 gives arrows at 44, 59 and 74. Up to 88 there are none, so a length of 0 is
    // never divided by.
    for (float at = kCity; at < length - kCity; at += kStep) {
        const Vec place = m_args.way * (at / length);
        renderer.drawTexture(state, *m_arrow, {place.x - kArrow / 2, place.y - kArrow / 2, kArrow, kArrow});
    }
}

MarchPaoTuView::MarchPaoTuView(Args args) : Art(Art::Picture{.name = "march"}), m_args(args) {
    const WarMap& map = warMap(args.map);
    const LegionMarch* march = map.getMarch(args.march);
    if (!march) return;
    const int64_t legionId = legionOf(map, *march);
    const LegionGroup* legion = map.getLegion(legionId);
    const bool goesLeft = args.to.x < args.from.x;
    setArt({.name = "march", .tones = map.getLegionColor(legionId), .isMirrored = goesLeft});
    setPosition(args.from + (args.to - args.from) * static_cast<float>(march->getProgress()));
    Label& banner = add(std::make_shared<Label>(legion ? Text::getChar(legion->getName(), 1) : "",
                                                Label::Style{.font = Font::K, .size = 14}));
    const Size size = getContentSize();
    const Vec foot{getAnchorPoint().x * size.width, getAnchorPoint().y * size.height};
    banner.setAnchorPoint({0.5f, 0.5f});
    banner.setPosition(foot + Vec{goesLeft ? 10.f : -10.f, 29});
}

void MarchPaoTuView::updateSpeed() {
    const LegionMarch* march = warMap(m_args.map).getMarch(m_args.march);
    if (!march) return;
    // Without this the move begun earlier would go on beside the new one.
    stopAllActions();
    runAction(moveTo(static_cast<float>(march->getLeftTime()), m_args.to));
}
