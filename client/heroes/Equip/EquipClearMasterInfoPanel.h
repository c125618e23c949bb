#pragma once

#include "Dialog.h"

// The table of the washing levels (洗炼等级): the required experience and the possible stars.
class EquipClearMasterInfoPanel : public Dialog {
public:
    struct Args {
        int level = 0;  // the piece's washing level, which is marked
    };
    explicit EquipClearMasterInfoPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/EquipClearMasterInfo"; }

protected:
    void initNode() override;

private:
    Args m_args;
};
