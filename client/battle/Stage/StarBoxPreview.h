#pragma once

#include "Dialog.h"
#include "Stage/GameStageManager.h"

// What a star box of a chapter holds, and the way to take it.
class StarBoxPreview : public Dialog, public GameStageObserver {
public:
    struct Args {
        int chapterId = 1, rewardLv = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
    };
    explicit StarBoxPreview(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/TaskBattlefieldBox"; }
    void onEnter() override;
    void onStarRewardChanged(int chapterId, int level) override;

protected:
    void initNode() override;

private:
    const Args m_args;
};
