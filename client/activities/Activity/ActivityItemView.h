#pragma once

#include <map>

#include "Activity/ActivityQueueBaseModel.h"
#include "Fields.h"
#include "NodeView.h"

class ScrollView;

// A row on the page of an activity: condition, rewards, and the button that takes them. An activity can register its
// own view for rows as "Activity.Activity" + type_name + "ItemView". For exchanges and rankings, the name ends with
// "ExchangeItemView" and "RankItemView".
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
    void initNode() override;
    virtual void onPickUpBtnClick();
    ActivityBaseModel* row() const;  // null if the activity or the row doesn't exist

    const Args m_args;
};

// Shows the rows of an activity in a list. Rewards that can be taken come first. When a reward has been taken, its row
// moves down and the others slide up.
class ActivityRowList {
public:
    void show(ScrollView& list, const ActivityQueueBaseModel& activity, std::vector<ActivityBaseModel*> rows);
    void showRewardList(int rowId, ActRowKind kind = ActRowKind::kReward) const;

private:
    std::map<std::pair<ActRowKind, int>, std::shared_ptr<ActivityItemView>> m_views;  // by kind and id of the row
};
