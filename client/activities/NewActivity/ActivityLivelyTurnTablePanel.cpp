#include "Activity/ActivityHall.h"

// The wheel for the lottery tickets in the bag, in a dialog of its own.
class ActivityLivelyTurnTablePanel : public ActivityHall {
public:
    ActivityLivelyTurnTablePanel() { fileName = "MenuScene/NodeUI/ActivityLivelyTurnTableBg"; }

protected:
    void initNode() override {
        ActivityHall::initNode();
        const bool isThere = ActivityManager::instance().getActivity(NewActivityType::kActiveTable);
        need("none").setVisible(!isThere);
        if (isThere) openTabNode(std::to_string(NewActivityType::kActiveTable));
    }
};
REGISTER_DIALOG(ActivityLivelyTurnTablePanel, "Activity.ActivityLivelyTurnTablePanel");
