/*
 * Fills the picture of a chapter's camp: a warlord for each enemy, the fort in the chapter's
 * tones, the background and the title, which is shrunk before it is placed.
 */
#include "LegionBoss/BossCampView.h"

#include "Figures/Warlord.h"
#include "LegionBoss/FamilyBossChapter.h"
#include "UI/ViewUtil.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

void BossCampView::setModel(const FamilyBossChapter& chapter) {
    constexpr int kHost = 15;
    for (const FamilyBossStage& stage : chapter.getStageList()) {
        // Only the enemy in position 2 passes 15 to show(), so "lord1" and "lord3" get 0.
        const bool isMain = stage.getOrderIndex() == BossZorderIndex::kZhongJunDaYing;
        need<Warlord>("lord" + std::to_string(stage.getOrderIndex()))
            .show(stage.getConfig().hero_name, isMain ? kHost : 0);
    }
    need<Art>("fort").setTones(chapter.getTones());
    const LegionStagePrepareConfig& row = chapter.getConfig();
    need<Field>("ui_bg").setImage(row.ui_bg);
    constexpr float kMargin = 14;
    auto& name = need<Sprite>("ui_name");
    name.setImage(row.ui_name);
    // Both margins are subtracted, so a content width of 400 leaves 372 for the title.
    ViewUtil::shrinkToWidth(name, getContentSize().width - 2 * kMargin);
    name.setPlacement({.left = kMargin, .top = kMargin});  // names have different lengths, so the left edge is fixed
}
