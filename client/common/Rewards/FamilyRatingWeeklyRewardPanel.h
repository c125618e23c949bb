#pragma once

#include "Rewards/RewardShowPanel.h"

// A reward box that can be claimed only now and then, such as a legion's of the week or that for a pledge: its button
// stays, and who taps it too early may be told why it doesn't open.
//
//   g_scene->openDialog<FamilyRatingWeeklyRewardPanel>({.rewards = rewardsOf(row.reward), .isGray = !isReady,
//                                                       .btnCallBack = [isReady] { isReady ? claim() : explain(); }});
class FamilyRatingWeeklyRewardPanel : public RewardShowPanel {
public:
    struct Args {
        std::string title;  // without one: the week's reward
        RewardList rewards;
        bool receive = false;               // it was taken
        bool isGray = false;                // it can't be claimed now
        std::string emptyRewardStr;         // in place of no rewards
        std::string wenhaoStr;              // the help, if there is any
        std::function<void()> btnCallBack;  // the button closes the panel, too
        FIELDS(title, rewards, receive, isGray, emptyRewardStr, wenhaoStr);
    };
    explicit FamilyRatingWeeklyRewardPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_preview;
};
