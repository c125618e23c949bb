#pragma once

#include "Activity/ActivityHall.h"
#include "Decree/ActivitykDecreeTask.h"

// Base class of both pages of the decree pass. It shows the level and the points at the top.
class DecreePage : public ActivityPage {
public:
    DecreePage() : ActivityPage({.activityId = NewActivityType::kDecreeTask}) {}
    // Returns the decree pass, or null if it has ended.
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
