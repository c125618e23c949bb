#pragma once

#include "UI/ConfirmPanel.h"

// A question that stands above everything else on the scene.
class TerrCommonConfirmPanel : public ConfirmPanel {
public:
    using ConfirmPanel::ConfirmPanel;
    void onEnter() override { setLocalZOrder(getParent()->getMaxLocalZOrder() + 1); }
};
