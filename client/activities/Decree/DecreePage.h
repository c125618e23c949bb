#pragma once

#include "Activity/ActivityHall.h"
#include "Decree/ActivitykDecreeTask.h"

// What both pages of the decree pass share: level and points at the top.
class DecreePage : public ActivityPage {
public:
    DecreePage() : ActivityPage({.activityId = NewActivityType::kDecreeTask}) {}
    // Null when it has ended.
    static ActivitykDecreeTask* pass() {
        return NewActivityManager::instance().getActivity<ActivitykDecreeTask>(NewActivityType::kDecreeTask);
    }

    void onEnter() override;
    void refresh() override {
        if (pass()) show(*pass());
    }

protected:
    void initNode() override;
    virtual void show(const ActivitykDecreeTask& pass);
};
