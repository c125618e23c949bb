#pragma once

#include <map>

#include "Dialog.h"

// The result of a challenge in a daily copy: the progress of all line-ups together, the share of each, and the rewards.
class SingleStageEndPanel : public Dialog {
public:
    struct Args {
        int stageId = 51;
        std::map<int, int> hurts;  // each line-up's share of the damage, in percent
        RewardList rewards;
        FIELDS(stageId, hurts, rewards);
    };
    explicit SingleStageEndPanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/SingleDailyStageEnd";
        isAnnouncement = true;
    }

protected:
    void initNode() override;

private:
    void showTeams();

    const Args m_args;
};
