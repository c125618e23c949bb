#pragma once

#include "Dialog.h"
#include "Equip/EquipManager.h"

// The bonuses for all equipment of a hero together: 强化共鸣 for the strengthening and 洗炼共鸣 for the washed stars.
// The buttons that open the dialog are called 强化大师 and 洗炼大师.
class EquipClearMasterPanel : public Dialog, public EquipObserver {
public:
    struct Args {
        int heroId = 0;
        EquipMasterType tabType = EquipMasterType::kStrength;
        FIELDS(heroId, tabType);
    };
    explicit EquipClearMasterPanel(Args args) : m_args(args), m_select(args.tabType) {
        fileName = "GameScene/NodeUI/EquipClearMaster";
    }
    void updateEquipMasterAttr(EquipMasterType type, int level) override;

protected:
    void initNode() override;

private:
    void select(EquipMasterType type);
    void showPieces();
    Args m_args;
    EquipMasterType m_select;
};
