#pragma once

#include <map>

#include "Activity/ActivityHall.h"

class TabButton;

// A hall of activities, whose tabs stand at its side. The home screen's button opens the main one; those of others say
// which.
class ActivityPanel : public ActivityHall {
public:
    struct Args {
        ActFreshMode fresh = ActFreshMode::kNormal;
        std::string title;
        std::string file = "Activity";  // its layout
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
    std::map<int, std::shared_ptr<TabButton>> m_tabs;  // by activity
};
