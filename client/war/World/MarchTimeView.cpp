/*
 * Draws the remaining time of one march on a small rounded background. init() chooses the
 * background once, while refresh() looks the march up by its id every second and updates the
 * label.
 */
#include "World/MarchTimeView.h"

#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "World/WorldMapManager.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"

namespace {

constexpr Size kPill{62, 22};

std::shared_ptr<Texture> pill(Color upper, Color lower) {
    const auto paint = [=](Canvas& canvas) {
        constexpr float kRound = 11, kLine = 0.6f;
        // The radius is half of the height (11 of 22), so the ends are half circles.
        canvas.roundBox(0, 0, kPill.width, kPill.height, kRound);
        canvas.fillVerticalGradient(0, kPill.height, {upper, lower});
        // The line is 1.2 wide and centred on its path. Moving the path inwards by half of that,
        // 0.6, keeps the whole line inside the pill.
        canvas.roundBox(kLine, kLine, kPill.width - 2 * kLine, kPill.height - 2 * kLine, kRound - kLine);
        canvas.stroke({Palette::lit, 0.8f}, 2 * kLine);
    };
    return std::make_shared<Texture>(Texture::Layers{paint}, kPill, 2);
}

}  // namespace

void MarchTimeView::init() {
    View::init();
    setName("time");
    setContentSize(kPill);
    setAnchorPoint({0.5f, 0.5f});
    const MarchArmy* march = findIn(WorldMapManager::instance().getAllMarchArmy(), m_march);
    m_ground = march && march->isMy()              ? pill(Palette::jade1, Palette::jade0)
               : march && march->isEnemyToMyCity() ? pill(Palette::cinnabar2, Palette::cinnabar1)
                                                   : pill(Palette::lacquer3, Palette::lacquer1);
    m_time = &add(std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 15}));
    m_time->setPlacement({});
}

void MarchTimeView::refresh() {
    const MarchArmy* march = findIn(WorldMapManager::instance().getAllMarchArmy(), m_march);
    // Without the march no new timer is set, so the countdown ends here.
    if (!march) return;
    m_time->setString(formatTime("M:S", march->getLeftTime()));
    setTimer(1, [this] { refresh(); }, "refresh");
}

void MarchTimeView::draw(Renderer& renderer, const DrawState& state) {
    renderer.drawTexture(state, *m_ground, {0, 0, kPill.width, kPill.height});
}
