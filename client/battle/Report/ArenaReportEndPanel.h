#pragma once

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Report/ReportManager.h"

// After the replay of an arena fight the way leads back to the arena. One panel is for the player's victories, one for
// the rest.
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
