/*
 * Builds the whole banner in the constructor: the troop's side picks the layout, up to four
 * character sprites get freshly painted textures, and the portrait follows from the hero's id and
 * quality. Nothing is updated afterwards, and the end of the animation removes the node from its
 * parent.
 */
#include "Battle/SkillBanner.h"

#include <algorithm>

#include "Battle/BattlePerformer.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Pictures/ThemeCards.h"
#include "Util/Text.h"
#include "platform/Canvas.h"
#include "platform/Layout.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroTables.h"

// Draws a character of the skill's name.
static std::shared_ptr<Texture> letterOf(const std::string& letter) {
    constexpr float kSize = 70;
    static constexpr Size kRoom{84, 96};
    // The lambda keeps its own copy of the character, so it doesn't depend on the caller's string.
    const auto paint = [letter](Canvas& canvas) {
        canvas.text(letter, kRoom.width / 2, kRoom.height / 2, kSize, Palette::lit,
                    {.font = Font::K,
                     .align = 0.5f,
                     .outline = 3,
                     .outlineInk = {Palette::cinnabar0, 0.85f},
                     .foot = Palette::gold});
    };
    return std::make_shared<Texture>(Texture::Layers{paint}, kRoom);
}

SkillBanner::SkillBanner(const BattlePerformer& troops, const std::string& skill) {
    setName("SkillBanner");
    constexpr int kCharacters = 4;
    constexpr float kStep = 78;
    loadLayout(troops.isEnemy() ? "GameScene/NodeUI/SkillZhanShiRight" : "GameScene/NodeUI/SkillZhanShiLeft");
    // Counts characters, not bytes. A name of six characters is cut to four, and the sprites
    // beyond the length are hidden.
    const int length = std::min(Text::utf8Len(skill), kCharacters);
    for (int i = 1; i <= kCharacters; ++i) {
        auto& letter = need<Sprite>("char.char" + std::to_string(i));
        letter.setVisible(i <= length);
        if (i <= length) letter.setTexture(letterOf(Text::getChar(skill, i)));
    }
    // On the right side, a short name moves to the right so that it stays beside the portrait.
    Node& name = need("char");
    // With two characters, the name moves by 78 * 2 = 156.
    if (troops.isEnemy()) name.setPositionX(name.getPositionX() + kStep * static_cast<float>(kCharacters - length));

    const int id = troops.getHeroId();
    const auto hero = HeroConfig::find(id);
    auto& icon = need<Sprite>("icon.icon");
    // Without a row for the id, the portrait gets an empty name and only the quality.
    icon.setImage(HeroManager::instance().isRedHero(id) ? getRedHeroIcon(id) : getHeroIcon(id),
                  Theme::risingPortrait(
                      hero ? personOf(*hero, troops.getHeroQuality()) : Theme::Person{"", troops.getHeroQuality()},
                      icon.getContentSize().width));
    Layout::play(*m_csNode, "", [this] { removeFromParent(); });
}
