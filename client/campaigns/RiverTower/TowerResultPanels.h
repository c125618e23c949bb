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
    };
    explicit TowerChallengeFailPanel(Args args);

protected:
    void initNode() override;
};

// Opens the one or the other. From there the player comes back to the tower's dialog; whoever only helped in somebody
// else's room, and has no `tower`, goes home.
void showTowerResult(bool isWin, RewardList rewards, const std::string& tower = "", const nlohmann::json& arg = {},
                     std::string note = "");
