#pragma once

#include "NodeView.h"

struct OpenTaskConfig;
class SumActivity;

// A row with a reward for a total amount: the needed amount, the progress, and the button that takes the reward.
class SumItemView : public NodeView {
public:
    explicit SumItemView(int activityId) : m_activityId(activityId) {
        fileName = "MenuScene/NodeUI/SevenDayCelebrationItem2";
    }
    void setModel(const OpenTaskConfig* row);

protected:
    void initNode() override;

private:
    SumActivity* activity() const;  // null if the activity has ended

    const int m_activityId;
    const OpenTaskConfig* m_row = nullptr;
};
