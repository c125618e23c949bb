#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <string>

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"

// The result dialogs of fights in the river tower and the war tower. The function `touchMask` leaves the battle. If it
// is empty, the player returns to the home screen.

class TowerChallengeSucessPanel : public StageVictoryPanel {
public:
    struct Args {
        RewardList dropInfo;
        std::function<void()> touchMask;
        std::string note = "";  // text for victories without rewards
    };
    explicit TowerChallengeSucessPanel(Args args);
};

class TowerChallengeFailPanel : public StageFailedPanel {
public:
    struct Args {
        std::function<void()> touchMask;
        std::function<void()> embattle = nullptr;  // opens the line-up; see StageFailedPanel
    };
    explicit TowerChallengeFailPanel(Args args);

protected:
    void initNode() override;
};

struct TowerFight {
    bool isWin = false;
    RewardList rewards;
    // Dialog that opens after the battle; empty: the player helped another lord and returns to the home screen.
    std::string tower;
    nlohmann::json arg;
    std::string note;                // text for victories without rewards
    std::function<void()> embattle;  // opens the line-up for the next try
};
// Opens TowerChallengeSucessPanel or TowerChallengeFailPanel.
void showTowerResult(TowerFight fight);
