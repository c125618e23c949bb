#pragma once

#include "Dialog.h"
#include "Equip/EquipManager.h"

// What all pieces of a hero give together: for their strength, and for the stars of their washing.
class EquipClearMasterPanel : public Dialog, public EquipObserver {
public:
    struct Args {
        int heroId = 0;
        EquipMasterType tabType = EquipMasterType::kStrength;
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
void from_json(const nlohmann::json& json, EquipClearMasterPanel::Args& args);
