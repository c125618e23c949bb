#pragma once

#include <map>

#include "Dialog.h"

// After a challenge of a daily copy, won or lost: how far all line-ups together have come, and what each has done.
class SingleStageEndPanel : public Dialog {
public:
    struct Args {
        int stageId = 51;
        std::map<int, int> hurts;  // the share of each line-up, in percent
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
