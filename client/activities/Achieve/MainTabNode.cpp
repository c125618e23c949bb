#include "Achieve/MainTabNode.h"

#include "Achieve/AchieveItemView.h"
#include "Dialog.h"
#include "UI/RankPageListLayer.h"

REGISTER_VIEW(MainTabNode, "Achieve.MainTabNode");

void MainTabNode::initNode() {
    m_list =
        &RankPageListLayer::addTo(need<ScrollView>("scrollView"), {.itemWidth = 868, .itemHeight = 60, .spaceY = 4});
}

void MainTabNode::onEnter() {
    NodeUI::onEnter();
    observe(AchieveManager::instance());
    refreshItems();
}

void MainTabNode::refreshItems() {
    m_list->setDataList<AchieveItemView>(AchieveManager::instance().getAchieveWithSort(AchieveType::kMainLine));
}
