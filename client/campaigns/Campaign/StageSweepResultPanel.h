#pragma once

#include "Campaign/StageSweepPanel.h"

// 扫荡结果: the rewards of each fight appear in a row, one row after another, or all at once after a tap. Then the
// buttons appear and, if there were hero fragments among the rewards, how many the player has.
class StageSweepResultPanel : public StageSweepPanel {
public:
    struct Args {
        int stageId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        std::vector<StageSweep> sweeps;  // in the order of the fights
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
    // Covers the dialog while rows are still appearing and the buttons are hidden. A tap shows all rows.
    Node* m_cover = nullptr;
};
