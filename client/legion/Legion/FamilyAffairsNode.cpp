/*
 * Connects the buttons of the page to their dialogs and checks the conditions before opening some
 * of them. The dividend goes through openBonus, which gives a tip instead if the building isn't in
 * its normal state or the share is taken.
 */
#include "Invasion/LegionAbossData.h"
#include "Legion/FamilyBonusView.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeView.h"
#include "Scene.h"
#include "Serialize.h"

// The page 内务 of the legion, with buttons for the dividend, the legion boss and the activity boss.
class FamilyAffairsNode : public NodeView {
public:
    FamilyAffairsNode() { fileName = "MenuScene/NodeUI/FamilyAffairs"; }

protected:
    void initNode() override;
};
REGISTER_VIEW(FamilyAffairsNode, "Family.FamilyAffairsNode");

namespace {

void openBonus() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    if (!family) return;
    // The building comes first, so its tip is shown if both obstacles apply.
    if (!FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kYiShiTing).isNormal())
        g_scene->showTipByKey("family_AffairsNode_3");
    else if (family->getBonusState())
        g_scene->showTipByKey("family_AffairsNode_2");
    else
        g_scene->openDialog<FamilyBonusView>();
}

}  // namespace

void FamilyAffairsNode::initNode() {
    need("bonus").onTap(openBonus);
    need("boss").onTap([] { g_scene->openDialog("Family.BossChapterListPanel"); });
    // The lock is set once, when the page is built, while a tap on the button checks the condition
    // again.
    need("active.lock").setVisible(!LegionAbossData::checkUnlock(false));
    need("active").onTap([] {
        if (LegionAbossData::checkUnlock(true)) g_scene->openDialog("LegionAboss.LegionAbossPanel");
    });
    for (const char* entry : {"mail", "packets"})
        need(entry).onTap([] { g_scene->showTipByKey("family_BuildNode_1_c"); });
}
