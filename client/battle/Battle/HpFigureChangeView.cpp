#include "Battle/HpFigureChangeView.h"

#include <algorithm>
#include <cstdlib>

#include "Battle/BattleUI.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Canvas.h"

namespace {

struct Style {
    float size, rise;  // font size, and height above the given position
    Color top, foot, outline;
};
Style styleOf(FigureType type) {
    switch (type) {
        case FigureType::kCrit: return {58, 84, rgb(0xFFF6C8), rgb(0xF6B73A), rgb(0x7A1A0C)};
        case FigureType::kAddHp: return {30, 49, rgb(0xF2FFE6), rgb(0xA5E58C), rgb(0x1F4A2C)};
        case FigureType::kDamage: break;
    }
    return {30, 49, kWhite, rgb(0xFFD2BE), rgb(0x8A1E10)};
}

std::shared_ptr<Texture> figureOf(const std::string& text, FigureType type) {
    const Style style = styleOf(type);
    constexpr Size kBrush{270, 90};
    const float border = style.size * 0.1f;
    Size size{Fonts::widthOf(Font::SB, style.size, text) + 4 * border, style.size * 1.3f};
    if (type == FigureType::kCrit) size = {std::max(size.width, kBrush.width), std::max(size.height, kBrush.height)};
    return std::make_shared<Texture>(
        [=](float scale) {
            Canvas canvas(size, scale);
            const float x = size.width / 2, y = size.height / 2;
            if (type == FigureType::kCrit) Art::paint(canvas, {"critical"}, x, y);
            canvas.text(
                text, x, y, style.size, style.top,
                {.font = Font::SB, .align = 0.5f, .outline = border, .outlineInk = style.outline, .foot = style.foot});
            return canvas.take();
        },
        size);
}

}  // namespace

HpFigureChangeView::HpFigureChangeView(int64_t number, FigureType type)
    : Sprite(figureOf((number < 0 ? "−" : "+") + std::to_string(std::abs(number)), type)), m_type(type) {}

void HpFigureChangeView::onEnter() {
    const bool isCrit = m_type == FigureType::kCrit;
    setPositionY(getPositionY() + styleOf(m_type).rise);
    // The number of a critical hit appears lower if the panels at the top of the screen would cover it.
    if (isCrit) {
        const Rect screen = Application::instance().visibleRect();
        const float panels = screen.width < BattleUI::kNarrow ? 168 : 132;
        const float highest = getParent()->convertToNodeSpace({screen.x, screen.getMaxY() - panels}).y;
        setPositionY(std::min(getPositionY(), highest));
    }
    // The number of a critical hit starts large and shrinks. The others start small and grow.
    setScale(isCrit ? 1.7f : 0.4f);
    if (isCrit) setOpacity(90);
    const Action arrive =
        isCrit ? parallel(scaleTo(0.12f, 1).eased(Ease::QuadIn), fadeIn(0.1f)) : scaleTo(0.16f, 1).eased(Ease::BackOut);
    runAction(sequence(arrive, delay(isCrit ? 0.7f : 0.4f),
                       parallel(moveBy(0.3f, {0, 26}).eased(Ease::SineIn), fadeOut(0.3f)), removeSelf()));
}
