#pragma once

#include <string>
#include <vector>

#include "NodeView.h"
#include "WarWeek/EntrantManager.h"

// A winner of a war or of one of its rankings.
struct WarWinner {
    int64_t id = 0;
    std::string name, title;  // the title is shown below his picture
    int icon = 0;
    // Clothes of the painted official that replaces a missing portrait; if empty, a hero card replaces it.
    std::string robe;
};

// The part of a war's dialog that depends on the phase of the war, for example the registration or the winners (see
// WarPanel). Subclasses show the current data in refresh().
class WarStageNode : public NodeView, public EntrantObserver {
public:
    virtual void refresh() {}
    // Called every second with the remaining time of the phase, if it is known.
    virtual void updateLeftTime(int64_t seconds);

protected:
    void refreshNode() override;
    // Shows the first three winners in the nodes `place1` to `place3`. A tap on a winner opens his profile.
    void showWinners(const std::vector<WarWinner>& winners);
};
