/*
 * Shows the legions in pages and lets the player apply, join quickly or found a legion.
 * FamilyManager collects the pages in one list. Each reply redraws the rows from it, and reaching
 * the end of the list requests the next page. onExit() empties that shared list, so the next visit
 * starts at the first page.
 */
#include "Legion/FamilyListTabNode.h"

#include "Legion/FamilyCreatePanel.h"
#include "Recharge/SystemManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_VIEW(FamilyListTabNode, "Family.FamilyListTabNode");

void FamilyInfoItemView::initNode() {
    need("apply").onTap([this] { FamilyManager::instance().onSubmitApplyingRequest(m_id); });
}

void FamilyInfoItemView::setModel(const FamilySimpleModel& family, int index) {
    m_id = family.getId();
    need("stripe").setVisible(index % 2 == 1);
    need<Label>("index").setString(std::to_string(index));
    need<Label>("name").setString(family.getName());
    need<Label>("level").setString("Lv." + std::to_string(family.getLevel()));
    need<Label>("score").setString(Text::formatCount(family.getScore()));
    need<Label>("members").setString(family.getMemberPeple());
    // A row shows one of three things: the unmet condition, the button to apply, or the mark that
    // the player has applied. An unmet condition wins even if a request is pending. A full legion
    // keeps its button, but with the disabled look.
    const bool isQualified = family.isQualified(), hasApplied = FamilyManager::instance().isInRequestList(m_id);
    need<Label>("condition").setString(isQualified ? "" : family.getConditionDesc());
    need("apply").setVisible(isQualified && !hasApplied);
    need<Button>("apply").setEnabledLook(!family.isFull());
    need("applied").setVisible(isQualified && hasApplied);
}

void FamilyListTabNode::initNode() {
    need("join").onTap([] { FamilyManager::instance().onJoinFamilyQuicklyRequest(); });
    auto& create = need<Button>("create");
    create.setPrice(Theme::drawing("ingot"), Serialize::fill("%d", kFamilyCreatCost));
    create.onTap([] {
        // A total equal to the limit is enough.
        if (SystemManager::instance().getTotalRecharge() < kFamilyCreatLimit)
            g_scene->showTips(Serialize::format("family_createLimit", kFamilyCreatLimit));
        else
            g_scene->openDialog<FamilyCreatePanel>();
    });
}

void FamilyListTabNode::refreshNode() {
    observe(FamilyManager::instance());
    FamilyManager::instance().onGetAllFamilyInfoRequest();
}

void FamilyListTabNode::onExit() {
    NodeView::onExit();
    FamilyManager::instance().clearFamilyList();
}

void FamilyListTabNode::onGetAllFamilyInfo() {
    FamilyManager& families = FamilyManager::instance();
    // This also runs after a successful application, which turns the button of that row into the
    // mark. Without the test for more legions, the end of the last page would send further
    // requests.
    showRows<FamilyInfoItemView>(need("list"), families.getFamilyList()).onEnd([&families] {
        if (families.hasMoreFamilies()) families.onGetAllFamilyInfoRequest();
    });
}
