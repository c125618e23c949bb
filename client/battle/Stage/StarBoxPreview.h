#pragma once

#include "Stage/GameStageManager.h"
#include "UI/RewardShowPanel.h"

// What a star box of a chapter holds, and the way to take it.
class StarBoxPreview : public RewardShowPanel {
public:
    struct Args {
        int chapterId = 1, rewardLv = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
    };
    explicit StarBoxPreview(const Args& args);
};
