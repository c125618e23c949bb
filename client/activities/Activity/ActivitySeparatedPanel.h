#pragma once

#include "Activity/ActivityItemView.h"
#include "Activity/ActivityManager.h"
#include "Dialog.h"

// Interface for group tabs that can be locked. Other tabs are plain TabButtons.
class ActivityGroupTab {
public:
    virtual bool isLocked() const = 0;
    virtual void showLockWarming(Dialog& dialog) = 0;
    virtual void setChosen(bool isChosen) = 0;

protected:
    ~ActivityGroupTab() = default;
};

// A dialog for activities that have their own button on the home screen. It shows either groups of rows on tabs, or
// only the next reward. The activity selects the layout, and some elements can be missing.
class ActivitySeparatedPanel : public Dialog, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int queue = 0;  // id of the activity
        FIELDS(queue);
    };
    explicit ActivitySeparatedPanel(Args args);

    void onActivityChanged(int activityId) override;
    void onGetActivityOrder() override { refresh(); }  // a new day may have begun
    void onPickupActReward(int activityId, int rowId) override;
    void onDoActivateAct(int activityId, int type) override;
    void onUpdateActivity(int activityId) override;
    void onActivityEnded(int activityId) override;

protected:
    void initNode() override;
    virtual void refresh();
    ActivityQueueBaseModel* activity() const { return ActivityManager::instance().getQueueById(m_args.queue); }

    const Args m_args;

private:
    void initTabsNode();
    void addExchangeTabs(const ActivityQueueBaseModel& model);
    bool selectGroup(int group);
    // Returns the row whose reward a tap on "take" claims, or null.
    ActivityBaseModel* rowToTake() const;
    void onRechargeBtnClick();

    std::vector<Node*> m_tabs;  // one for each group
    int m_group = 0;            // 0 if the activity has no groups
    ActivityRowList m_rows;
};
