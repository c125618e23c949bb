#pragma once

#include "Campaign/StageSweepPanel.h"

// Shown before a fight for a stage: its cost and possible rewards, with buttons for the fight (挑战), for sweeping
// (扫荡) and for the line-up (布阵).
class StageConfirmPanel : public StageSweepPanel {
public:
    struct Args {
        int stageId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        // The previous screen, if it wasn't the campaign's map. It opens again after a fight that the button 挑战 has
        // started.
        StageFrom from;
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
