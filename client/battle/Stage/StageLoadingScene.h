#pragma once

#include "Battle/BattleLoadingScene.h"

// The way into a fight of the campaign, which is watched from its beginning. Developers watch a recorded one here, such
// as data/fights/duel.txt, and are at home again after it:
//
//   tools/road Stage.StageLoadingScene '{"report": "duel"}'
class StageLoadingScene : public BattleLoadingScene {
public:
    struct Args : BattleLoadingScene::Args {
        bool isRecorded = false;
    };
    explicit StageLoadingScene(Args args);

protected:
    void prepareBattle() override;

private:
    const bool m_isRecorded;
};
