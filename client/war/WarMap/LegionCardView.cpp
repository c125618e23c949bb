/*
 * Draws a hero of a formation with a bar for his soldiers below the portrait. init() creates both
 * parts once, and setModel() fills them from a card or hides them. The view is also registered as
 * a layout element, so layouts can create it by name.
 */
#include "WarMap/LegionCardView.h"

#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "WarMap/LegionTroop.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

namespace {
constexpr float kPortrait = 74, kBar = 9, kGap = 5;

// A static object, so the element is registered when the program starts, without a call from
// elsewhere.
const Layout::NewElement legionCardElement("LegionCard", [](LayoutElement&) { return create<LegionCardView>(); });
}  // namespace

void LegionCardView::init() {
    setContentSize({kPortrait, kPortrait + kGap + kBar});
    m_hero = &add(create<ItemNode>(0, std::nullopt, false));
    m_hero->setCellSize(kPortrait);
    // From the bottom up come the bar with 9, the gap with 5 and the portrait with 74, which puts
    // the hero's middle at 9 + 5 + 37 = 51.
    m_hero->setPosition(kPortrait / 2, kBar + kGap + kPortrait / 2);
    m_hp = &add(std::make_shared<ProgressBar>(Size{kPortrait, kBar}));
    m_hp->setPosition(0, 0);
    m_hp->setAnchorPoint({0, 0});
}

void LegionCardView::setModel(const LegionCard* card) {
    constexpr float kFew = 40;
    // A hero missing from the tables is treated like a null card, and both parts are hidden.
    const bool isKnownHero = card && HeroConfig::find(card->getHeroId());
    m_hero->setVisible(isKnownHero);
    m_hp->setVisible(isKnownHero);
    if (!isKnownHero) return;
    m_hero->initHero(card->getHeroId(), card->getLevel(), card->getStar() / HeroUtil::kPhases);
    // A maximum of 0 counts as 0 percent instead of dividing by zero.
    const float percent =
        card->getMaxHp() > 0 ? static_cast<float>(card->getHp()) / static_cast<float>(card->getMaxHp()) * 100 : 0;
    // Below 40 percent the bar changes its kind: 39 of 100 gives Life, 40 of 100 gives Jade.
    m_hp->setKind(percent < kFew ? ProgressBar::Kind::Life : ProgressBar::Kind::Jade);
    m_hp->setPercent(percent);
}

void showPortrait(Sprite& icon, const LegionCard& card) { showHeroPortrait(icon, card.getHeroId()); }
