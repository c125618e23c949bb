#pragma once

#include "Rewards/RewardBoxesPanel.h"
#include "shared/activities/ActivityTypes.h"

// Shows the reward boxes of an activity that open with the number of spins or draws (进度宝箱).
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
    BoxActivity* getActivity() const;  // null if the activity has ended
    const Args m_args;
};
