/*
 * Draws a small hero card from an Info, which infoOf() takes from a hero. init() loads the layout
 * and then runs setModel(), which can be called again later to show another hero or none in the
 * same card.
 */
#include "LineUp/ArenaHeroView.h"

#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Util/NodeUtil.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

ArenaHeroView::Info ArenaHeroView::infoOf(const Hero* hero) {
    if (!hero) return {};
    return {hero->getUid(), hero->getLevel(),    hero->getTotalPhase(),
            hero->getId(),  hero->isAwakeFull(), hero->getQuality()};
}

void ArenaHeroView::init() {
    Layout::loadInto(*this, "MenuScene/NodeUI/ArenaMainHero");
    setModel(m_info);
}

void ArenaHeroView::setModel(const Info& info) {
    m_info = info;
    const auto hero = HeroConfig::find(info.heroId);
    auto &icon = need<Sprite>("icon"), &frame = need<Sprite>("iconbg");
    icon.setVisible(hero != nullptr);
    frame.setVisible(hero != nullptr);
    // Whole stars only; the division drops the phases. With 5 phases to a star, 13 would give 2
    // stars.
    const int stars = hero ? info.star / HeroUtil::kPhases : 0;
    constexpr float kStar = 13;
    Node& strip = need("toumingdi");
    strip.setVisible(stars > 0);
    // The strip grows with the stars: 3 of them make it 3 * 13 + 4 = 43 wide.
    strip.setContentSize({kStar * static_cast<float>(stars) + 4, 17});
    strip.setPlacement({.left = 4, .top = 4});
    for (int star = 1; star <= HeroUtil::kMaxStarLv; ++star)
        need("star" + std::to_string(star)).setVisible(star <= stars);
    showOrnament(info.awake, *this, "JueXing3");
    // An empty card leaves here, after everything that an earlier hero may have shown was updated.
    if (!hero) return;
    showHeroCell(icon, frame, *hero, info.quality);
}
