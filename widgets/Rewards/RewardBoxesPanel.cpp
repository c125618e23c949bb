/*
 * Builds the list of boxes and updates it on each onGetTurnBox(), which initNode() also calls for
 * the first fill. Views are matched to boxes by id, so a known box keeps its view and only gets a
 * refresh(). The views stay in m_itemViews until onExit().
 */
#include "Rewards/RewardBoxesPanel.h"

#include <algorithm>

#include "UI/ShowItems.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

RewardBoxesPanel::RewardBoxesPanel() {
    fileName = "MenuScene/NodeUI/ActivityHappyTurnTableDay";
    isQuickExit = true;
}

void RewardBoxesPanel::initNode() { onGetTurnBox(); }

void RewardBoxesPanel::initListener() { addManager(); }

void RewardBoxesPanel::onExit() {
    m_itemViews.clear();
    Dialog::onExit();
}

void RewardBoxesPanel::onGetTurnBox() {
    std::vector<RewardBox> boxes = getBoxes();
    // The place must be set before the sort, because it follows the order of getBoxes() and
    // selects the chest's picture.
    for (size_t i = 0; i < boxes.size(); ++i) boxes[i].place = static_cast<int>(i) + 1;
    if (!keepsOrder()) {
        std::ranges::sort(boxes, [](const RewardBox& a, const RewardBox& b) {
            // Swapping a and b in the first member sorts the states in descending order, while ids
            // ascend within a state.
            return std::pair(b.state, a.id) < std::pair(a.state, b.id);
        });
    }
    auto& list = need<ScrollView>("scrollView");
    std::vector<std::shared_ptr<Node>> views;
    for (const RewardBox& box : boxes) {
        auto& view = m_itemViews[box.id];
        if (view)
            view->refresh(box);
        else
            view = createItemView(box);
        views.push_back(view);
    }
    showItems(list, views);
    fitToList(*m_csNode, list);
}
