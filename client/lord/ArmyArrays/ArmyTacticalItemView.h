#pragma once

#include "ArmyArrays/ArmyTactical.h"
#include "NodeView.h"

// A card with an army array.
class ArmyTacticalItemView : public NodeView {
public:
    ArmyTacticalItemView() { fileName = "MenuScene/NodeUI/kingWayArrayHero"; }
    // With `pointsOut`, a red dot shows that the array can be improved.
    void setModel(const ArmyTactical& array, bool isSelected = false, bool pointsOut = false);
};
