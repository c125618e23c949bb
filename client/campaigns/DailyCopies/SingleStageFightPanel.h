#pragma once

#include "Campaign/GameStage.h"
#include "DailyCopies/SingleManager.h"
#include "Dialog.h"

// The line-ups with which the lord goes into a difficulty of a daily copy, and the button that sends them.
class SingleStageFightPanel : public Dialog, public SingleObserver {
public:
    struct Args {
        int stageId = 51;
        FIELDS(stageId);
    };
    explicit SingleStageFightPanel(Args args)
        : m_stage(existing(SingleManager::instance().getStage(args.stageId), args.stageId)) {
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
