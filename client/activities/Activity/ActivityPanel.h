#pragma once

#include <map>

#include "Activity/ActivityHall.h"

class TabButton;

// The activity hall (活动), with a list of tabs on the left. The button "活动" on the home screen opens the main hall.
// Buttons of other halls pass the hall in `fresh`.
class ActivityPanel : public ActivityHall {
public:
    struct Args {
        ActFreshMode fresh = ActFreshMode::kNormal;
        std::string title;
        std::string file = "Activity";  // name of the layout in MenuScene/NodeUI/
        FIELDS(fresh, title, file);
    };
    explicit ActivityPanel(Args args);

    void onGetActivityOrder() override;
    void onActivityChanged(int activityId) override;

protected:
    void initNode() override;

private:
    std::shared_ptr<TabButton> tabOf(const ActivityBase& activity);
    Args m_args;
    std::map<int, std::shared_ptr<TabButton>> m_tabs;  // by activity id
};
