/*
 * Lists the main missions in a scroll view. Entering the page subscribes to AchieveManager and
 * draws the missions it already holds, without a request to the server. Notifications of other
 * mission types also redraw the list, because the handlers don't look at the type.
 */
#include "Dialog.h"
#include "Missions/AchieveItemView.h"
#include "Missions/AchieveManager.h"
#include "NodeUI.h"
#include "UI/ShowRows.h"

// A page with all main missions that the server has sent.
class MainTabNode : public NodeUI, public AchieveObserver {
public:
    MainTabNode() { fileName = "MenuScene/NodeUI/TaskThread"; }
    void onEnter() override;
    void onRefreshAchieve(AchieveType) override { refreshItems(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refreshItems(); }

private:
    void refreshItems();
};
REGISTER_VIEW(MainTabNode, "Achieve.MainTabNode");

void MainTabNode::onEnter() {
    NodeUI::onEnter();
    observe(AchieveManager::instance());
    refreshItems();
}

void MainTabNode::refreshItems() {
    showRows<AchieveItemView>(need("scrollView"),
                              AchieveManager::instance().getAchieveWithSort(AchieveType::kMainLine));
}
