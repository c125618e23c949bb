#pragma once

#include <string>
#include <vector>

#include "NodeView.h"
#include "WarWeek/EntrantManager.h"

// Who has won a war, or a part of it.
struct WarWinner {
    int64_t id = 0;
    std::string name, title;  // the latter stands below his figure
    int icon = 0;
    std::string robe;  // of who stands there while his picture is missing; empty: his card
};

// A stage of a war in its panel: what is now, until when, and what the player can do. It redraws at the notices that it
// follows, and asks the manager for the war's data each time.
class WarStageNode : public NodeView, public EntrantObserver {
public:
    virtual void refresh() {}
    // Every second: what is left of the phase.
    virtual void updateLeftTime(int64_t seconds);

protected:
    void refreshNode() override;
    // The first three, on `place1` to `place3`. A tap on one opens his card.
    void showWinners(const std::vector<WarWinner>& winners);
};
