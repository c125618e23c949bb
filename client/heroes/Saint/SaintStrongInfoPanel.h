#pragma once

#include "Dialog.h"

// How the strongest group becomes stronger.
class SaintStrongInfoPanel : public Dialog {
public:
    SaintStrongInfoPanel() {
        fileName = "MenuScene/NodeUI/ZuiQiangZhanLiPromote";
        isQuickExit = true;
    }

protected:
    void initNode() override;
};
