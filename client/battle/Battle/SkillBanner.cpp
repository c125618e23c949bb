#include "Battle/SkillBanner.h"

#include <algorithm>

#include "Battle/BattlePerformer.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTables.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

SkillBanner::SkillBanner(const BattlePerformer& troops, const std::string& skill) {
    constexpr int kCharacters = 4;
    constexpr float kStep = 78;
    loadLayout(troops.isEnemy() ? "GameScene/NodeUI/SkillZhanShiRight" : "GameScene/NodeUI/SkillZhanShiLeft");
    const int length = std::min(Text::utf8Len(skill), kCharacters);
    for (int i = 1; i <= kCharacters; ++i)
        m_csNode->need<Label>("char.char" + std::to_string(i)).setString(i <= length ? Text::getChar(skill, i) : "");
    // A short name stands beside the portrait too.
    Node& name = m_csNode->need("char");
    if (troops.isEnemy()) name.setPositionX(name.getPositionX() + kStep * static_cast<float>(kCharacters - length));

    const int id = troops.getHeroId();
    const HeroConfig* hero = HeroConfig::find(id);
    auto& icon = m_csNode->need<Sprite>("icon.icon");
    icon.setMissing(Theme::portrait(hero ? hero->name : "", troops.getHeroQuality(), icon.getContentSize().width));
    icon.setImage(HeroManager::instance().isRedHero(id) ? getRedHeroIcon(id) : getHeroIcon(id));
    Layout::play(*m_csNode, "", [this] { removeFromParent(); });
}
