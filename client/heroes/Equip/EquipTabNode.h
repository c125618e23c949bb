#pragma once

#include "Equip/CultivateTab.h"
#include "Equip/EquipManager.h"

// One way of growing the piece of equipment that the dialog shows.
class EquipTabNode : public CultivateTab, public EquipObserver {
public:
    // Shows the piece as it is now, and nothing without one.
    void refresh() override;
    void onEnter() override;

protected:
    using CultivateTab::CultivateTab;
    virtual void show(const Equip& equip) = 0;

    const Equip* getEquip() const { return EquipManager::instance().getEquip(m_panel.getChosenUid()); }
    bool isShownPiece(int64_t uid) const { return isShown() && uid == m_panel.getChosenUid(); }
    // The piece with its strength and level.
    void showCell(const char* name, const Equip& equip, int equipId = 0);
    // Opens what the whole equipment of the wearer gives.
    void openMaster(EquipMasterType type, const char* unwornKey);
};
