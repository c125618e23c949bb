#pragma once

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Report/ReportManager.h"

// The result dialog after the replay of an arena fight. A tap returns to the arena, or home if the player can't enter
// the arena. `Panel` is StageVictoryPanel or StageFailedPanel.
template <class Panel>
class ArenaReportEndPanel : public Panel {
public:
    explicit ArenaReportEndPanel(typename Panel::Args args = {}) : Panel(withWayBack(std::move(args))) {}

private:
    static typename Panel::Args withWayBack(typename Panel::Args args) {
        args.leave = [] { ReportManager::instance().leaveReplay(); };
        return args;
    }
};
