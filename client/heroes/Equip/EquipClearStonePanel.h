#pragma once

#include "Dialog.h"
#include "Equip/EquipManager.h"

// The shop for washing stones (洗炼石).
class EquipClearStonePanel : public Dialog, public EquipObserver {
public:
    EquipClearStonePanel() { fileName = "GameScene/NodeUI/EquipClearStone"; }
    void updateBuyNumber(const std::map<int, int>& bought) override;

protected:
    void initNode() override;

private:
    std::map<int, int> m_left;  // possible purchases today by pack; packs without a limit are not included
};
