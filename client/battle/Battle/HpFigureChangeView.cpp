#include "Battle/HpFigureChangeView.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "Battle/BattleUI.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Canvas.h"

namespace {

struct Style {
    float size, rise;  // font size, and height above the given position
    Color top, foot, outline;
    float brush = 0;  // size of the brush stroke behind the number; 0: none
};
Style styleOf(FigureType type) {
    switch (type) {
        case FigureType::kCrit: return {58, 84, rgb(0xFFF6C8), rgb(0xF6B73A), rgb(0x7A1A0C), 1};
        case FigureType::kCritAmongOthers: return {30, 49, rgb(0xFFF6C8), rgb(0xF6B73A), rgb(0x7A1A0C), 0.42f};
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
    size = {std::max(size.width, kBrush.width * style.brush), std::max(size.height, kBrush.height * style.brush)};
    const auto paint = [=](Canvas& canvas) {
        const float x = size.width / 2, y = size.height / 2;
        if (style.brush > 0) Art::paint(canvas, {.name = "critical", .scale = style.brush}, x, y);
        canvas.text(
            text, x, y, style.size, style.top,
            {.font = Font::SB, .align = 0.5f, .outline = border, .outlineInk = style.outline, .foot = style.foot});
    };
    return std::make_shared<Texture>(Texture::Layers{paint}, size);
}

}  // namespace

HpFigureChangeView::HpFigureChangeView(int64_t number, FigureType type)
    : m_text((number < 0 ? "−" : "+") + std::to_string(std::abs(number))), m_type(type) {}

void HpFigureChangeView::onEnter() {
    m_foot = getPosition();
    for (const auto& child : getParent()->getChildren()) {
        auto* other = dynamic_cast<HpFigureChangeView*>(child.get());
        // The scale of the number is above 1 until it has arrived.
        if (!other || other == this || !isCrit() || !other->isCrit() || other->getScale() <= 1) continue;
        m_type = FigureType::kCritAmongOthers;
        if (std::exchange(other->m_type, m_type) != m_type) other->appear();
    }
    appear();
}

void HpFigureChangeView::appear() {
    setTexture(figureOf(m_text, m_type));
    setPosition(m_foot + Vec{0, styleOf(m_type).rise});
    // The large number of a critical hit appears lower if the panels at the top of the screen would cover it.
    if (m_type == FigureType::kCrit) {
        const Rect screen = Application::instance().visibleRect();
        const float panels = screen.width < BattleUI::kNarrow ? 168 : 132;
        const float highest = getParent()->convertToNodeSpace({screen.x, screen.getMaxY() - panels}).y;
        setPositionY(std::min(getPositionY(), highest));
    }
    // The number of a critical hit starts large and shrinks. The others start small and grow.
    setScale(isCrit() ? 1.7f : 0.4f);
    if (isCrit()) setOpacity(90);
    const Action arrive = isCrit() ? parallel(scaleTo(0.12f, 1).eased(Ease::QuadIn), fadeIn(0.1f))
                                   : scaleTo(0.16f, 1).eased(Ease::BackOut);
    stopAllActions();
    runAction(sequence(arrive, delay(isCrit() ? 0.7f : 0.4f),
                       parallel(moveBy(0.3f, {0, 26}).eased(Ease::SineIn), fadeOut(0.3f)), removeSelf()));
}
