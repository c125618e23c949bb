/*
 * Shows an activity's reward boxes as a scrolling list. initNode() fills it through
 * onGetTurnBox(), which is also the observer's callback, so that method rebuilds the list from
 * fresh data whenever it runs. Views are kept by box id and used again, which lets a box change
 * its place without a new view.
 */
#include "Rewards/ActivityHappyTurnDayPanel.h"

#include <algorithm>

#include "Activity/NewActivityManager.h"
#include "UI/ConfirmPanel.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(ActivityHappyTurnDayPanel, "NewActivity.ActivityHappyTurnDayPanel");

ActivityHappyTurnDayPanel::ActivityHappyTurnDayPanel(Args args) : m_args(args) {
    fileName = "MenuScene/NodeUI/ActivityHappyTurnTableDay";
}

void ActivityHappyTurnDayPanel::initNode() { onGetTurnBox(); }

void ActivityHappyTurnDayPanel::initTouchEvent() {
    need("closebg").setTouch({.onEnded = [this](const Touch&) { close(); }, .isScale = false});
    need("bg").setTouch({.isScale = false});  // the frame keeps its taps from what lies behind it
}

void ActivityHappyTurnDayPanel::initListener() { addManager(); }

void ActivityHappyTurnDayPanel::onExit() {
    m_itemViews.clear();
    Dialog::onExit();
}

void ActivityHappyTurnDayPanel::addManager() {
    // Without the activity nothing is observed, and getBoxes() gives an empty list.
    if (auto* activity = NewActivityManager::instance().getActivity<BoxActivity>(m_args.activityId))
        observe(activity->boxes());
}

std::vector<RewardBox> ActivityHappyTurnDayPanel::getBoxes() const {
    const auto* activity = NewActivityManager::instance().getActivity<BoxActivity>(m_args.activityId);
    return activity ? activity->getRewardList() : std::vector<RewardBox>();
}

std::shared_ptr<ActivityHappyTurnDayItemView> ActivityHappyTurnDayPanel::createItemView(const RewardBox& box) {
    return create<ActivityHappyTurnDayItemView>(
        ActivityHappyTurnDayItemView::Args{.box = box, .activityId = m_args.activityId});
}

void ActivityHappyTurnDayPanel::onGetTurnBox() {
    std::vector<RewardBox> boxes = getBoxes();
    // Numbered before sorting, so a box keeps the number of its goal wherever it ends up in the
    // list.
    for (size_t i = 0; i < boxes.size(); ++i) boxes[i].place = static_cast<int>(i) + 1;
    if (!keepsOrder()) {
        std::ranges::sort(boxes, [](const RewardBox& a, const RewardBox& b) {
            // State is compared crosswise, so higher states come first, and equal ones go by
            // rising id: ids 3, 5, 4 with states 1, 2, 2 become 4, 5, 3.
            return std::pair(b.state, a.id) < std::pair(a.state, b.id);
        });
    }
    auto& list = need<ScrollView>("scrollView");
    list.clear(false);
    for (const RewardBox& box : boxes) {
        // For a new id this puts a null entry into the map, which the test below takes as the sign
        // to create the view.
        auto& view = m_itemViews[box.id];
        if (view)
            view->refresh(box);
        else
            view = createItemView(box);
        list.pushNode(view, view->getContentSize());
    }
    fitToList(*m_csNode, list);
}
