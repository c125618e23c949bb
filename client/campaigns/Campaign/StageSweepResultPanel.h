#pragma once

#include "Campaign/StageSweepPanel.h"

// What sweeps have brought, one row after another; then the pieces of heroes, and the way to sweep on.
class StageSweepResultPanel : public StageSweepPanel {
public:
    struct Args {
        int stageId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        std::vector<StageSweep> sweeps;  // in their order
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
    bool m_isRunning = false;  // rows still come; the buttons wait
};
