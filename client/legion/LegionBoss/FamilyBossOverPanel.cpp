#include "LegionBoss/FamilyBossOverPanel.h"

#include "Hero/HeroTables.h"
#include "LegionBoss/BossChapterPanel.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"

REGISTER_DIALOG(FamilyBossOverPanel, "Family.FamilyBossOverPanel");

FamilyBossOverPanel::FamilyBossOverPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/FamilyBossOver";
}

void FamilyBossOverPanel::initNode() {
    constexpr float kCard = 0.8f, kRibbon = 300;
    need<Label>("damage").setString(Serialize::format("FamilyBoss_damage", m_args.damage));
    ViewUtil::shrinkToWidth(need("damage"), kRibbon);
    for (size_t i = 0; i < m_args.heroes.size(); ++i) {
        Node* place = find("item" + std::to_string(i + 1));
        if (!place || !HeroConfig::find(m_args.heroes[i].heroId)) continue;  // a beast has no card
        auto& card = place->add(create<ArenaHeroView>(m_args.heroes[i]));
        card.setScale(kCard);
        card.setPlacement({});
    }
    ViewUtil::pulse(need("continue"));
    need("board").onTap([this] { leave(); });
}

void FamilyBossOverPanel::leave() const { returnToBossChapter(m_args.chapterId, m_args.stageId); }
