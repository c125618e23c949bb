#pragma once

#include "Dialog.h"

// The saint level, and what it and the next one give to every hero. It shows the moment in which it opened.
class SaintUpgradePanel : public Dialog {
public:
    SaintUpgradePanel();

protected:
    void initNode() override;
};

// When the heroes are strong enough the saint level rises first; the reply opens the panel then.
void openSaint();
