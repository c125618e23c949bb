#pragma once

#include <map>

#include "Activity/ActivityQueueBaseModel.h"
#include "Fields.h"
#include "NodeView.h"

class ScrollView;

// A row of an activity: what it needs, what it gives, and the button that takes it. An activity whose rows look
// different registers a view of its own as "Activity.Activity" + its type_name + "ItemView".
class ActivityItemView : public NodeView {
public:
    struct Args {
        int activityId = 0, rowId = 0;
        std::string file = "MenuScene/NodeUI/ActivityItem";
        FIELDS(activityId, rowId, file);
    };
    explicit ActivityItemView(Args args);

    virtual void refresh();
    void showRewardList() const;

protected:
    void refreshNode() override { refresh(); }
    void initTouchEvent() override;
    virtual void onPickUpBtnClick();
    ActivityBaseModel* row() const;  // null when there is none

    const Args m_args;
};

// Rows in a list, those that can be taken first. One that was taken sinks, and the others glide up.
class ActivityRowList {
public:
    void show(ScrollView& list, const ActivityQueueBaseModel& activity, std::vector<ActivityBaseModel*> rows);
    void showRewardList(int rowId) const;

private:
    std::map<int, std::shared_ptr<ActivityItemView>> m_views;  // by row
};
