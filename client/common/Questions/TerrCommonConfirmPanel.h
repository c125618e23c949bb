#pragma once

#include "UI/ConfirmPanel.h"

// A question that stands above everything else on the scene.
class TerrCommonConfirmPanel : public ConfirmPanel {
public:
    explicit TerrCommonConfirmPanel(Args args) : ConfirmPanel(std::move(args)) { isAboveAll = true; }
};
