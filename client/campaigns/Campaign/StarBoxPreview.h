#pragma once

#include "Campaign/GameStageManager.h"
#include "Rewards/RewardShowPanel.h"

// The content of a chapter's star box (星级宝箱), with the button to take it.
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
    bool closesAtTap() const override { return false; }  // stays open if the server refuses the request

private:
    const Args m_box;
};
