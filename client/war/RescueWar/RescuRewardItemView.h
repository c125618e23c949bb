#pragma once

#include "Rewards/RewardBoxView.h"

// A box that the player gets for killed soldiers. `giver` is the manager that sends the request for the reward.
class RescuRewardItemView : public RewardBoxView {
public:
    RescuRewardItemView(BoxActivity& giver, const RewardBox& box) : RewardBoxView({.box = box}), m_giver(giver) {
        fileName = "RescueEmperor/RescueEmperorReward";
    }

protected:
    std::string captionText() const override { return Serialize::text("RescueMap_kills"); }
    std::string needText() const override { return std::to_string(getBox().times); }
    void onPickUpBtnClick() override { m_giver.onGetTurnBoxRequest(getBox().id); }

private:
    BoxActivity& m_giver;
};
