#pragma once

#include "Arena/ArenaManager.h"
#include "Fight/StageFailedPanel.h"
#include "PeakArena/PeakContestResultPanels.h"

// After a challenge in the arena: the places, what it pays, and the way back there.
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

class ArenaFailedPanel : public StageFailedPanel {
public:
    using Args = ArenaResult;
    explicit ArenaFailedPanel(Args args = {});

protected:
    void initNode() override;

private:
    const ArenaResult m_result;
};

// A new best place, told over the arena.
class ArenaRankUpReawrdPanel : public PeakContestArenarulePanel {
public:
    using PeakContestArenarulePanel::PeakContestArenarulePanel;
};
