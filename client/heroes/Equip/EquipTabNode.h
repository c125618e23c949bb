#pragma once

#include "Equip/CultivateTab.h"
#include "Equip/EquipManager.h"

// A tab of EquipStrengthPanel: one way to improve the chosen piece of equipment.
class EquipTabNode : public CultivateTab, public EquipObserver {
public:
    // Shows the current values of the piece. The tab is hidden if no piece is chosen.
    void refresh() override;
    void onEnter() override;

protected:
    using CultivateTab::CultivateTab;
    virtual void show(const Equip& equip) = 0;

    const Equip* getEquip() const { return EquipManager::instance().getEquip(m_panel.getChosenUid()); }
    bool isShownPiece(int64_t uid) const { return isShown() && uid == m_panel.getChosenUid(); }
    // Shows the piece with its strengthening and level in an item cell. `equipId` replaces its picture.
    void showCell(const char* name, const Equip& equip, int equipId = 0);
    // Opens the bonuses for all equipment of the hero who wears the piece. If no hero wears it, shows the text
    // `unwornKey` instead. If the lord's level is too low for these bonuses, shows the required level.
    void openMaster(EquipMasterType type, const char* unwornKey);
};
