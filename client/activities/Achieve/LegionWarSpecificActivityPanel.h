#pragma once

#include "Dialog.h"

// How long a legion's war still lasts, and whose the capital is by now.
class LegionWarSpecificActivityPanel : public Dialog {
public:
    LegionWarSpecificActivityPanel() { fileName = "LegionScene/NodeUI/LegionWarSpecificActivity"; }

private:
    void initNode() override;
    void refresh();
};
