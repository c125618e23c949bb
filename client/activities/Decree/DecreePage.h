#pragma once

#include "Activity/ActivityManager.h"
#include "Decree/ActivitykDecreeTask.h"
#include "NodeUI.h"

// What both pages of the decree pass share: level and points at the top, and that they follow it.
class DecreePage : public NodeUI, public ActivityManagerObserver, public ActivityObserver {
public:
    // Null when it has ended.
    static ActivitykDecreeTask* pass() {
        return NewActivityManager::instance().getActivity<ActivitykDecreeTask>(NewActivityType::kDecreeTask);
    }

    void onEnter() override;
    void onGetActivityInfo(int activityId) override;

protected:
    void initNode() override;
    virtual void refresh(const ActivitykDecreeTask& pass);
};
