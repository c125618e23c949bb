#pragma once

#include "ArmyArrays/ArmyTactical.h"
#include "NodeView.h"

// The card of an army array.
class ArmyTacticalItemView : public NodeView {
public:
    ArmyTacticalItemView() { fileName = "MenuScene/NodeUI/kingWayArrayHero"; }
    // `pointsOut`: a red dot says that it can be raised.
    void setModel(const ArmyTactical& array, bool isSelected = false, bool pointsOut = false);
};
