#pragma once

#include "Battle/BattleLoadingScene.h"

// The way to the replay of a fight that is over, from its beginning:
//
//   switchScene<ReportLoadingScene>(ReportLoadingScene::argsOf(reply));
class ReportLoadingScene : public BattleLoadingScene {
public:
    using BattleLoadingScene::BattleLoadingScene;

    template <class Reply>
    static Args argsOf(const Reply& reply, PlayMode playMode = PlayMode::kReport) {
        return BattleLoadingScene::argsOf(reply, playMode, 1, false);
    }
};
