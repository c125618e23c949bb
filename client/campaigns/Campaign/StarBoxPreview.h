#pragma once

#include "Campaign/GameStageManager.h"
#include "Rewards/RewardShowPanel.h"

// What a star box of a chapter holds, and the way to take it.
class StarBoxPreview : public RewardShowPanel, public GameStageObserver {
public:
    struct Args {
        int chapterId = 1, rewardLv = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
    };
    explicit StarBoxPreview(const Args& args);
    void initListener() override { observe(GameStageManager::instance()); }
    void onStarRewardChanged(int chapterId, int level) override;

protected:
    bool closesAtTap() const override { return false; }  // a refusal leaves it open

private:
    const Args m_box;
};
