#pragma once

#include "Dialog.h"
#include "Equip/EquipManager.h"

// The shop of washing stones.
class EquipClearStonePanel : public Dialog, public EquipObserver {
public:
    EquipClearStonePanel() { fileName = "GameScene/NodeUI/EquipClearStone"; }
    void updateBuyNumber(const std::map<int, int>& bought) override;

protected:
    void initNode() override;

private:
    std::map<int, int> m_left;  // today, by pack; those without a limit aren't in it
};
