#pragma once

#include "UI/ConfirmPanel.h"

// A question that is drawn above other dialogs.
class TerrCommonConfirmPanel : public ConfirmPanel {
public:
    explicit TerrCommonConfirmPanel(Args args) : ConfirmPanel(std::move(args)) { isAboveAll = true; }
};
