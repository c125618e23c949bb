#pragma once

#include "Activity/ActivityRows.h"
#include "Fields.h"
#include "NodeView.h"

// A chest of an activity: it is unlocked for diamonds or by a recharge, and taken, perhaps several times. Its layout
// is the activity's; what that lacks is left out.
class ActivityBoxView : public NodeView {
public:
    struct Args {
        int activityId = 0, rowId = 0;
        std::string file = "MenuScene/NodeUI/ActivityBox";
        FIELDS(activityId, rowId, file);
    };
    explicit ActivityBoxView(Args args);

    void refresh();

protected:
    void refreshNode() override { refresh(); }
    void initTouchEvent() override;

private:
    ActBoxModel* row() const;  // null when there is none
    void onPickUpBtnClick();
    void onPreviewBtnClick();

    const Args m_args;
};
