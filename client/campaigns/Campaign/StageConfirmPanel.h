#pragma once

#include "Campaign/StageSweepPanel.h"

// A stage before the fight: what it costs and may give, and the ways to fight, to sweep it, and to the line-up.
class StageConfirmPanel : public StageSweepPanel {
public:
    struct Args {
        int stageId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        StageFrom from;  // the screen outside the campaign that led here, and is opened again after the fight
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
