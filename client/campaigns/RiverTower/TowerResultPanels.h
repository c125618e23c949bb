#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <string>

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"

// How a fight for a tower ended. A touch runs `touchMask`, which leads out of the battle; without one the way goes
// home.

class TowerChallengeSucessPanel : public StageVictoryPanel {
public:
    struct Args {
        RewardList dropInfo;
        std::function<void()> touchMask;
        std::string note = "";  // in place of rewards
    };
    explicit TowerChallengeSucessPanel(Args args);
};

class TowerChallengeFailPanel : public StageFailedPanel {
public:
    struct Args {
        std::function<void()> touchMask;
        std::function<void()> embattle = nullptr;  // as in StageFailedPanel
    };
    explicit TowerChallengeFailPanel(Args args);

protected:
    void initNode() override;
};

struct TowerFight {
    bool isWin = false;
    RewardList rewards;
    std::string tower;  // its dialog, to which the player comes back; empty: he only helped, and goes home
    nlohmann::json arg;
    std::string note;                // in place of rewards
    std::function<void()> embattle;  // opens the line-up for the next try
};
// Opens the one or the other.
void showTowerResult(TowerFight fight);
