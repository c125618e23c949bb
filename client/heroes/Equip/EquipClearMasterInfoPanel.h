#pragma once

#include "Dialog.h"

// What each level in washing takes and gives.
class EquipClearMasterInfoPanel : public Dialog {
public:
    struct Args {
        int level = 0;  // of the piece, which is marked
    };
    explicit EquipClearMasterInfoPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/EquipClearMasterInfo"; }

protected:
    void initNode() override;

private:
    Args m_args;
};
