#pragma once

#include "Activity/ActivityTypes.h"
#include "Rewards/RewardBoxesPanel.h"

// The boxes of an activity.
class ActivityHappyTurnDayPanel : public RewardBoxesPanel {
public:
    struct Args {
        int activityId = NewActivityType::kLuckyRoulette;
        FIELDS(activityId);
    };
    explicit ActivityHappyTurnDayPanel(Args args) : m_args(args) {}

protected:
    void addManager() override;
    std::vector<RewardBox> getBoxes() const override;
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override;

private:
    BoxActivity* getActivity() const;  // null: it is over
    const Args m_args;
};
