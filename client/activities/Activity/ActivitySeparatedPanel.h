#pragma once

#include "Activity/ActivityItemView.h"
#include "Activity/ActivityManager.h"
#include "Dialog.h"

// What the tab of a group may be in place of a plain button: one that can be locked.
class ActivityGroupTab {
public:
    virtual bool isLocked() const = 0;
    virtual void showLockWarming(Dialog& dialog) = 0;
    virtual void setChosen(bool isChosen) = 0;

protected:
    ~ActivityGroupTab() = default;
};

// One activity in a dialog of its own: its groups of rows, or its next reward alone. The layout is the activity's; what
// that lacks is left out.
class ActivitySeparatedPanel : public Dialog, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int queue = 0;  // the activity
        FIELDS(queue);
    };
    explicit ActivitySeparatedPanel(Args args);

    void onActivityChanged(int activityId) override;
    void onGetActivityOrder() override { refresh(); }  // a day may have begun
    void onPickupActReward(int activityId, int rowId) override;
    void onDoActivateAct(int activityId, int type) override;
    void onUpdateActivity(int activityId) override;
    void onActivityEnded(int activityId) override;

protected:
    void initNode() override;
    void initTouchEvent() override;
    virtual void refresh();
    ActivityQueueBaseModel* activity() const { return ActivityManager::instance().getQueueById(m_args.queue); }

    const Args m_args;

private:
    void initTabsNode();
    void addExchangeTabs(const ActivityQueueBaseModel& model);
    bool selectGroup(int group);
    ActivityBaseModel* rowToTake() const;  // of the shown group, else the next of all; null when there is none
    void onRechargeBtnClick();

    std::vector<Node*> m_tabs;  // of the groups
    int m_group = 0;            // 0: it has none
    ActivityRowList m_rows;
};
