#pragma once

#include "Rewards/RewardBoxView.h"

// A box for soldiers killed. Whoever gives boxes of this kind shows them with it.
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
