#pragma once

#include "Activity/ActivityHall.h"
#include "Activity/ActivityItemView.h"

// The usual page of an activity: its name, until when it runs, what the player has recharged, and its rows. Others
// derive from it.
class ActivityBaseUI : public ActivityPage {
public:
    explicit ActivityBaseUI(Args args) : ActivityBaseUI(args, "MenuScene/NodeUI/ActivityBg") {}

    void refresh() override;
    void onPickupActReward(int activityId, int rowId) override;
    void onExchangeReward(int activityId, int rowId) override;

protected:
    ActivityBaseUI(Args args, const char* layout);
    void initTouchEvent() override;
    virtual std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& activity) const;
    virtual void refreshItemList(ScrollView& list, const ActivityQueueBaseModel& activity);

private:
    void refreshPayNumNode(const ActivityQueueBaseModel& activity);
    ActivityRowList m_rows;
};

// One group of its rows at a time.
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

// The activity's default group alone.
class ActivityOneGroupUI : public ActivityBaseUI {
public:
    using ActivityBaseUI::ActivityBaseUI;

protected:
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& activity) const override;
};

// For races: nothing is recharged.
class ActivityTimerUI : public ActivityBaseUI {
public:
    explicit ActivityTimerUI(Args args) : ActivityBaseUI(args, "MenuScene/NodeUI/ActivityRankBg") {}
};
