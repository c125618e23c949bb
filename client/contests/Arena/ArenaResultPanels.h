#pragma once

#include "Arena/ArenaManager.h"
#include "Fight/StageFailedPanel.h"
#include "PeakArena/PeakContestResultPanels.h"

// Shown after a won challenge in the arena: the ranks and the rewards. The dialog leads back to the arena.
class ArenaVictoryPanel : public Dialog {
public:
    using Args = ArenaResult;
    explicit ArenaVictoryPanel(Args args = {});

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }

private:
    void leave() const;
    const Args m_result;
    int64_t m_diamonds = 0;
};

// Shown after a lost challenge in the arena.
class ArenaFailedPanel : public StageFailedPanel {
public:
    using Args = ArenaResult;
    explicit ArenaFailedPanel(Args args = {});

protected:
    void initNode() override;

private:
    const ArenaResult m_result;
};

// The dialog with a new best rank. It opens on top of the arena.
class ArenaRankUpReawrdPanel : public PeakContestArenarulePanel {
public:
    using PeakContestArenarulePanel::PeakContestArenarulePanel;
};
