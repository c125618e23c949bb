#pragma once

#include "NodeView.h"

struct OpenTaskConfig;
class SumActivity;

// A reward for a sum: what it takes, how far the lord is, and the button that claims it.
class SumItemView : public NodeView {
public:
    explicit SumItemView(int activityId) : m_activityId(activityId) {
        fileName = "MenuScene/NodeUI/SevenDayCelebrationItem2";
    }
    void setModel(const OpenTaskConfig* row);

protected:
    void initTouchEvent() override;

private:
    SumActivity* activity() const;  // null when it has ended

    const int m_activityId;
    const OpenTaskConfig* m_row = nullptr;
};
