#pragma once

#include "Dialog.h"

// How the game is played, in a few paragraphs.
class HelpPanel : public Dialog {
public:
    HelpPanel() {
        fileName = "UI/HelpPanel";
        isQuickExit = true;
    }

protected:
    void initNode() override;
};
