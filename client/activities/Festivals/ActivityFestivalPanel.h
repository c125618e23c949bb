#pragma once

#include "Activity/ActivityHall.h"

class TabButton;

// A festival: a few activities, or tabs of theirs, side by side. Which ones, its entry button says.
class ActivityFestivalPanel : public ActivityHall, public ActivityObserver {
public:
    struct Args {
        std::string file = "ActivityFestival";  // its layout
        std::string title;
        std::vector<std::string> activityList;  // "19", "19@2"
        FIELDS(file, title, activityList);
    };
    explicit ActivityFestivalPanel(Args args);

    void jumpTabByIndex(int position);  // for its pages
    void onGetActivityOrder() override { refresh(); }
    void onActivityStart(int) override { refresh(); }
    void onActivityEnded(int) override { refresh(); }
    void onActivityChanged(int) override { refresh(); }

protected:
    void initNode() override;
    std::string getRefusal(const ActivityTab& tab) const override;

private:
    void refresh();
    // By their position in the list, from 1.
    TabButton* tabAt(int position) const;
    const std::string& keyAt(int position) const;
    const Args m_args;
};
