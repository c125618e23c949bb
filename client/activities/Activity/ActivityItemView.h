#pragma once

#include <map>

#include "Activity/ActivityQueueBaseModel.h"
#include "Fields.h"
#include "NodeView.h"

class ScrollView;

// A row of an activity: what it needs, what it gives, and the button that takes it. An activity whose rows look
// different registers a view of its own as "Activity.Activity" + its type_name + "ItemView"; for exchanges and places
// of a ranking it ends with "ExchangeItemView" and "RankItemView".
class ActivityItemView : public NodeView {
public:
    struct Args {
        int activityId = 0, rowId = 0;
        std::string file = "MenuScene/NodeUI/ActivityItem";
        ActRowKind kind = ActRowKind::kReward;
        FIELDS(activityId, rowId, file, kind);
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
    void showRewardList(int rowId, ActRowKind kind = ActRowKind::kReward) const;

private:
    std::map<std::pair<ActRowKind, int>, std::shared_ptr<ActivityItemView>> m_views;  // by row
};
