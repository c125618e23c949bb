#pragma once

#include "UI/ConfirmPanel.h"

// A question that covers all other dialogs of the scene.
class TerrCommonConfirmPanel : public ConfirmPanel {
public:
    explicit TerrCommonConfirmPanel(Args args) : ConfirmPanel(std::move(args)) { isAboveAll = true; }
};
