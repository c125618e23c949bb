#pragma once

#include "Campaign/StageSweepPanel.h"

// Shown before a fight for a stage: its cost and possible rewards, with buttons for the fight (挑战), for sweeping
// (扫荡) and for the line-up (布阵).
class StageConfirmPanel : public StageSweepPanel {
public:
    struct Args {
        int stageId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        StageFrom from;  // the previous screen, if it wasn't the campaign's map; opened again after the fight
        FIELDS(stageId, type);
    };
    explicit StageConfirmPanel(Args args);
    void onStageSweep(const std::vector<StageSweep>& sweeps) override;
    void onEmbattleHeros() override { refreshSweepButtonUI(); }

protected:
    void initNode() override;
    void refreshSweepButtonUI() override;

private:
    void challenge();
    void openLineUp();

    const StageFrom m_from;
};
