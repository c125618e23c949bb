#pragma once

#include "Dialog.h"

// The dialog "最强战力". It shows the player how he can raise the fight power of his six strongest heroes.
class SaintStrongInfoPanel : public Dialog {
public:
    SaintStrongInfoPanel() {
        fileName = "MenuScene/NodeUI/ZuiQiangZhanLiPromote";
        isQuickExit = true;
    }

protected:
    void initNode() override;
};
