/*
 * Connects the general box panel to the activity named in the arguments: it reads the boxes from
 * there, observes their changes and passes a taken box on as a request.
 */
#include "Draws/ActivityHappyTurnDayPanel.h"

#include "Activity/NewActivityManager.h"

REGISTER_DIALOG(ActivityHappyTurnDayPanel, "NewActivity.ActivityHappyTurnDayPanel");

// Looked up again on each call instead of being stored, because the activity can end while the
// panel is open.
BoxActivity* ActivityHappyTurnDayPanel::getActivity() const {
    return NewActivityManager::instance().getActivity<BoxActivity>(m_args.activityId);
}

void ActivityHappyTurnDayPanel::addManager() {
    if (BoxActivity* activity = getActivity()) observe(activity->boxes());
}

std::vector<RewardBox> ActivityHappyTurnDayPanel::getBoxes() const {
    const BoxActivity* activity = getActivity();
    return activity ? activity->getRewardList() : std::vector<RewardBox>();
}

std::shared_ptr<RewardBoxView> ActivityHappyTurnDayPanel::createItemView(const RewardBox& box) {
    return create<RewardBoxView>(RewardBoxView::Args{.box = box, .take = [this](int id) {
                                                         if (BoxActivity* activity = getActivity())
                                                             activity->onGetTurnBoxRequest(id);
                                                     }});
}
