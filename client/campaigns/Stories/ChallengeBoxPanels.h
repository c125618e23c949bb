#pragma once

#include "Rewards/RewardBoxesPanel.h"
#include "Stories/ChallengeStageManager.h"

// The reward boxes for the stars of one chapter in the heroes' stories (章节宝箱).
class ChallengeRewardPanel : public RewardBoxesPanel, public ChallengeStageObserver {
public:
    struct Args {
        int chapterId = 1;
    };
    explicit ChallengeRewardPanel(Args args) : m_chapterId(args.chapterId) {}
    void onChallengeState() override { refresh(); }

protected:
    void initNode() override;
    void addManager() override { observe(ChallengeStageManager::instance()); }
    std::vector<RewardBox> getBoxes() const override;
    bool keepsOrder() const override { return true; }
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override;
    // Text keys of the dialog's title and of the name of the required progress.
    virtual const char* titleKey() const { return "Stage_chapterBoxes"; }
    virtual const char* captionKey() const { return "Stage_starCount"; }
    virtual void take(int box) const;
    virtual std::string starsText() const;  // the player's stars in the chapter; "": the dialog shows none

private:
    void refresh();
    const int m_chapterId;
};

// The reward boxes for the stars of all chapters (名将宝箱).
class ChallengeTurnDayPanel : public ChallengeRewardPanel {
public:
    struct Args {};
    explicit ChallengeTurnDayPanel(Args = {}) : ChallengeRewardPanel(ChallengeRewardPanel::Args{}) {}

protected:
    std::vector<RewardBox> getBoxes() const override;
    bool keepsOrder() const override { return false; }
    const char* titleKey() const override { return "Stage_starBoxes"; }
    void take(int box) const override;
    std::string starsText() const override { return ""; }
};

// The reward boxes for the number of challenges made today (挑战宝箱).
class ChallengeTimesRewardPanel : public ChallengeTurnDayPanel {
public:
    using ChallengeTurnDayPanel::ChallengeTurnDayPanel;

protected:
    std::vector<RewardBox> getBoxes() const override;
    const char* titleKey() const override { return "Stage_dailyBoxes"; }
    const char* captionKey() const override { return "Stage_timesCount"; }
    void take(int box) const override;
};
