#pragma once

#include "NodeView.h"

// The doors to what a legion does together.
class FamilyAffairsNode : public NodeView {
public:
    FamilyAffairsNode() { fileName = "MenuScene/NodeUI/FamilyAffairs"; }

protected:
    void initNode() override;
};
