/*
 * Lists the main line's missions in the order of getAchieveWithSort, and rebuilds the rows on
 * entering and whenever the manager reports a change.
 */
#include "Achieve/MainTabNode.h"

#include "Achieve/AchieveItemView.h"
#include "Dialog.h"
#include "UI/ShowRows.h"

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
