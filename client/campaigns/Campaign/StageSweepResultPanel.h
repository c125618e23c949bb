#pragma once

#include "Campaign/StageSweepPanel.h"

// 扫荡结果: the rewards of the sweeps appear one row after another. Then the dialog shows how many hero fragments the
// player has, and the button for the next sweep.
class StageSweepResultPanel : public StageSweepPanel {
public:
    struct Args {
        int stageId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        std::vector<StageSweep> sweeps;  // in the order of the sweeps
    };
    explicit StageSweepResultPanel(Args args);
    void onStageSweep(const std::vector<StageSweep>& sweeps) override;

protected:
    void initNode() override;
    void refreshSweepButtonUI() override;

private:
    void start();
    void showNext();
    void refreshSpallNotes();

    std::vector<StageSweep> m_sweeps;
    size_t m_shown = 0;
    bool m_isRunning = false;  // rows are still appearing, and the buttons are hidden
};
