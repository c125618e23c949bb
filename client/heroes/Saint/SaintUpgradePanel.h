#pragma once

#include "Dialog.h"

// The saint level, and what it and the next one give to every hero. It shows the moment in which it opened.
class SaintUpgradePanel : public Dialog {
public:
    SaintUpgradePanel();

protected:
    void initNode() override;
};

// The saint level rises first, as far as the heroes are strong enough; the reply opens the panel then.
void openSaint();
