#pragma once

#include "Campaign/GameStage.h"
#include "DailyCopies/SingleManager.h"
#include "Dialog.h"
#include "Util/FindIn.h"

// The line-ups (出战队伍) for a difficulty of a daily copy, with the button that starts the fight.
class SingleStageFightPanel : public Dialog, public SingleObserver {
public:
    struct Args {
        int stageId = 51;
        FIELDS(stageId);
    };
    explicit SingleStageFightPanel(Args args) : m_stage(mustExist(SingleManager::instance().getStage(args.stageId))) {
        fileName = "MenuScene/NodeUI/SingleDailyStageFight";
    }
    void onHeroChange() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void challenge();

    const GameSingleStage& m_stage;
};
