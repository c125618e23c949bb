#pragma once

#include <map>

#include "Dialog.h"
#include "Rewards/ActivityHappyTurnDayItemView.h"

// The boxes of an activity, those that are ready first. Features with boxes of their own derive from it.
class ActivityHappyTurnDayPanel : public Dialog, public RewardBoxObserver {
public:
    struct Args {
        int activityId = NewActivityType::kLuckyRoulette;
        FIELDS(activityId);
    };
    explicit ActivityHappyTurnDayPanel(Args args);

    void initListener() override;
    void onExit() override;
    void onGetTurnBox() override;

protected:
    void initNode() override;
    void initTouchEvent() override;
    // Follows whoever owns the boxes.
    virtual void addManager();
    virtual std::vector<RewardBox> getBoxes() const;  // from the first goal to the last
    virtual bool keepsOrder() const { return false; }
    virtual std::shared_ptr<ActivityHappyTurnDayItemView> createItemView(const RewardBox& box);

private:
    Args m_args;
    std::map<int, std::shared_ptr<ActivityHappyTurnDayItemView>> m_itemViews;  // by box
};
