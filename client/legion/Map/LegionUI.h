#pragma once

#include "View.h"

// What lies over the map of the legion war: the way home, and the bar under which the player chooses a target.
class LegionUI : public View {
public:
    void init() override;
    void refreshModelVisible();  // the scene's mode has changed
    void updateMiniMap() {}
};
