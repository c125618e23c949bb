#pragma once

#include "Rewards/RewardBoxesPanel.h"
#include "Stories/ChallengeStageManager.h"

// The boxes of the challenge stages. Those of a chapter, for its stars:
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
    // What the boxes are for; the words of the title and beside the goals.
    virtual const char* titleKey() const { return "Stage_chapterBoxes"; }
    virtual const char* captionKey() const { return "Stage_starCount"; }
    virtual void take(int box) const;
    virtual std::string starsText() const;  // what the map doesn't show already

private:
    void refresh();
    const int m_chapterId;
};

// For the stars of all chapters.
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

// For the challenges of the day.
class ChallengeTimesRewardPanel : public ChallengeTurnDayPanel {
public:
    using ChallengeTurnDayPanel::ChallengeTurnDayPanel;

protected:
    std::vector<RewardBox> getBoxes() const override;
    const char* titleKey() const override { return "Stage_dailyBoxes"; }
    const char* captionKey() const override { return "Stage_timesCount"; }
    void take(int box) const override;
};
