#pragma once

#include "Rewards/RewardShowPanel.h"

// Shows the content of a reward, such as the legion's weekly reward. If the reward can't be claimed yet, the button is
// grey, but it still calls `btnCallBack`, which can explain the reason.
//
//   g_scene->openDialog<FamilyRatingWeeklyRewardPanel>({.rewards = rewardsOf(row.reward), .isGray = !isReady,
//                                                       .btnCallBack = [isReady] { isReady ? claim() : explain(); }});
class FamilyRatingWeeklyRewardPanel : public RewardShowPanel {
public:
    struct Args {
        std::string title;  // "": the title of the weekly reward
        RewardList rewards;
        bool receive = false;               // the player has already claimed the reward
        bool isGray = false;                // the reward can't be claimed now
        std::string emptyRewardStr;         // shown if `rewards` is empty
        std::string wenhaoStr;              // text of the help button; "": no button
        std::function<void()> btnCallBack;  // called by the button, which also closes the dialog
        int quality = 4;                    // quality of the chest's picture
        FIELDS(title, rewards, receive, isGray, emptyRewardStr, wenhaoStr);
    };
    explicit FamilyRatingWeeklyRewardPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_preview;
};
