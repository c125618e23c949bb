#pragma once

#include "NodeUI.h"

// The page of a legion's shops.
class FamilyStoreNode : public NodeUI {
public:
    FamilyStoreNode() { fileName = "MenuScene/NodeUI/FamilyStoreNode"; }

protected:
    void initNode() override;
};
