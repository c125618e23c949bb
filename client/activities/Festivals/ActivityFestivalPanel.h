#pragma once

#include "Activity/ActivityHall.h"

class TabButton;

// The dialog of a festival (节日庆典). It has a tab for each of a few activities, or for single pages of them. The
// button that opens the dialog passes the list.
class ActivityFestivalPanel : public ActivityHall, public ActivityObserver {
public:
    struct Args {
        std::string file = "ActivityFestival";  // layout of the dialog
        std::string title;
        std::vector<std::string> activityList;  // the tabs, such as "19" or "19@2", see ActivityTab
        FIELDS(file, title, activityList);
    };
    explicit ActivityFestivalPanel(Args args);

    void jumpTabByIndex(int position);  // selects a tab; the position counts from 1
    void onGetActivityOrder() override { refresh(); }
    void onActivityStart(int) override { refresh(); }
    void onActivityEnded(int) override { refresh(); }
    void onActivityChanged(int) override { refresh(); }

protected:
    void initNode() override;
    std::string getRefusal(const ActivityTab& tab) const override;

private:
    void refresh();
    // The position in the list of tabs counts from 1.
    TabButton* tabAt(int position) const;
    const std::string& keyAt(int position) const;
    const Args m_args;
};
