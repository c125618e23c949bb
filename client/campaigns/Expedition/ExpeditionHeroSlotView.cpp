#include "Expedition/ExpeditionHeroSlotView.h"

#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

void showHpLeft(ProgressBar& bar, double hp) {
    constexpr double kFew = 0.2;
    bar.setKind(hp <= kFew ? ProgressBar::Kind::Life : ProgressBar::Kind::Jade);
    bar.setPercent(static_cast<float>(hp) * 100);
}

void ExpeditionHeroSlotView::setModel(const ExpeditionTarget& target) {
    m_target = target;
    const Hero* hero = target.hp ? HeroManager::instance().getHeroByUid(target.id) : nullptr;
    if (const auto row = HeroConfig::find(target.heroId))
        showHeroCell(need<Sprite>("hero"), need<Sprite>("bg1"), *row, hero ? hero->getQuality() : 0);
    need("growth").setVisible(hero != nullptr);
    need("name").setVisible(!hero);
    need("power").setVisible(hero && m_choice.showsPower);
    if (hero) {
        need<Label>("growth.level").setString(std::to_string(hero->getLevel()));
        showStars(need("growth"), hero->getStarLv());
        need<Label>("power").setString(std::to_string(hero->getFightPower()));
    }
    showHp(target.hp.value_or(0), target.seenHp);
    const bool isChosen = m_choice.isChosen && m_choice.isChosen(target);
    need("zhezhaohei").setVisible(isChosen);
    need("gou").setVisible(isChosen);
}

void ExpeditionHeroSlotView::showHp(double hp, double seenHp) {
    const bool isHero = m_target->hp.has_value(), hasBar = hp > 0 || seenHp > hp;
    auto& bar = need<ProgressBar>("xuetiao");
    bar.setVisible(isHero && hasBar);
    showHpLeft(bar, hp);
    need("zhenwang").setVisible(isHero && !hasBar);
    need("zhezhaohong").setVisible(isHero && hp <= 0);

    constexpr float kRim = 2;
    const Size size = bar.getContentSize();
    Node& lost = bar.need("lost");
    lost.setVisible(seenHp > hp);
    const float room = size.width - 2 * kRim, begin = room * static_cast<float>(hp);
    lost.setContentSize({room * static_cast<float>(std::min(seenHp, 1.0)) - begin, size.height - 2 * kRim});
    lost.setAnchorPoint({});
    lost.setPosition(kRim + begin, kRim);
}

void ExpeditionHeroSlotView::initNode() {
    if (!m_choice.choose) return;
    onTap([this] {
        if (!m_target) return;
        if (m_choice.isChosen(*m_target))
            g_scene->showTipByKey("Expedition_chosen");
        else
            m_choice.choose(*m_target);
    });
}
