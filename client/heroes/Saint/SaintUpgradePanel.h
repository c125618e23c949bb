#pragma once

#include "Dialog.h"

// The dialog "武圣": the attributes that the current saint level and the next one give to every hero. The dialog isn't
// updated while it is open.
class SaintUpgradePanel : public Dialog {
public:
    SaintUpgradePanel();

protected:
    void initNode() override;
};

// Raises the saint level as far as possible; the reply then opens SaintUpgradePanel. If no level can be gained, opens
// the dialog immediately.
void openSaint();
