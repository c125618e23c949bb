#pragma once

#include "Battle/BattleLoadingScene.h"

// Shows a recorded fight, such as data/fights/duel.txt, to developers and tests. After it one is at home again.
//
//   tools/road Stage.StageLoadingScene '{"report": "duel"}'
class StageLoadingScene : public BattleLoadingScene {
public:
    using BattleLoadingScene::BattleLoadingScene;

protected:
    void loadFinish() override;
};
