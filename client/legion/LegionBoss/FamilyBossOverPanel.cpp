/*
 * Shows the damage of a finished fight and the attacker's heroes, who come in one after another.
 * FamilyBossManager fills the arguments and opens the dialog. Taps on the board and on the mask
 * both end in leave(), which returns to the chapter and stage of the fight.
 */
#include "LegionBoss/FamilyBossOverPanel.h"

#include "Figures/Moment.h"
#include "LegionBoss/BossChapterPanel.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Audio.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(FamilyBossOverPanel, "Family.FamilyBossOverPanel");

FamilyBossOverPanel::FamilyBossOverPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/FamilyBossOver";
    isAnnouncement = true;
}

void FamilyBossOverPanel::initNode() {
    constexpr float kCard = 0.96f, kUntilHeroes = 0.4f, kNext = 0.06f;
    need<Moment>("moment").showNumber(Serialize::text("Stage_damage"), m_args.damage);
    for (size_t i = 0; i < m_args.heroes.size(); ++i) {
        Node* place = find("item" + std::to_string(i + 1));
        if (!place || !HeroConfig::find(m_args.heroes[i].heroId)) continue;  // beasts have no card
        auto& card = place->add(create<ArenaHeroView>(m_args.heroes[i]));
        card.setScale(kCard);
        card.setPlacement({});
        // The delay grows with the index: 0.4 for the first hero, 0.4 + 2 * 0.06 = 0.52 for the
        // third. A skipped entry leaves its place and its turn empty.
        comeIn(card, kUntilHeroes + kNext * static_cast<float>(i));
    }
    ViewUtil::pulse(need("continue"));
    Audio::playEffect("Skill_LiPi.mp3");
    need("board").onTap([this] { leave(); });
}

void FamilyBossOverPanel::leave() const { returnToBossChapter(m_args.chapterId, m_args.stageId); }
