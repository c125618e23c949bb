#pragma once

#include "Activity/ActivityHall.h"
#include "Activity/ActivityItemView.h"

// The standard page of a queue activity. It shows the activity's name and the list of rows. For some activities, it
// also shows the remaining time and the recharged or spent amount. Other pages derive from this class.
class ActivityBaseUI : public ActivityPage {
public:
    explicit ActivityBaseUI(Args args) : ActivityBaseUI(args, "MenuScene/NodeUI/ActivityBg") {}

    void refresh() override;
    void onPickupActReward(int activityId, int rowId) override;
    void onExchangeReward(int activityId, int rowId) override;

protected:
    ActivityBaseUI(Args args, const char* layout);
    virtual std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& activity) const;
    virtual void refreshItemList(ScrollView& list, const ActivityQueueBaseModel& activity);

private:
    void refreshPayNumNode(const ActivityQueueBaseModel& activity);
    ActivityRowList m_rows;
};

// A page with tabs, one for each group of rows.
class ActivityBaseTabsUI : public ActivityBaseUI {
public:
    using ActivityBaseUI::ActivityBaseUI;
    void refresh() override;

protected:
    void initNode() override;
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& activity) const override;

private:
    int m_group = 1;
};

// A page without tabs. It shows the activity's default group of rows, or all rows if there are no groups.
class ActivityOneGroupUI : public ActivityBaseUI {
public:
    using ActivityBaseUI::ActivityBaseUI;

protected:
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& activity) const override;
};

// The page for races (冲级争先). Its layout has no recharged amount.
class ActivityTimerUI : public ActivityBaseUI {
public:
    explicit ActivityTimerUI(Args args) : ActivityBaseUI(args, "MenuScene/NodeUI/ActivityRankBg") {}
};
