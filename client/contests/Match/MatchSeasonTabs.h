#pragma once

#include "NodeUI.h"
#include "NodeView.h"

// What the season is worth to each tier.
class MatchingLevelListRewardPanel : public NodeUI {
public:
    MatchingLevelListRewardPanel() { fileName = "MenuScene/NodeUI/MatchingLevelListReward"; }

protected:
    void initNode() override;
};

class MatchingLevelListRewardItemView : public NodeView {
public:
    MatchingLevelListRewardItemView() { fileName = "MenuScene/NodeUI/MatchingLevelListRewardItem"; }
    void setModel(int tier);
};

// Rewards for recharging within the season.
class MatchingLevelListRechargePanel : public NodeUI {
public:
    MatchingLevelListRechargePanel() { fileName = "MenuScene/NodeUI/MatchingLevelListRecharge"; }
};
