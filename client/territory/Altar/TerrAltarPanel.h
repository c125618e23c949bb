#pragma once

#include "Altar/TerrBuildingJiTan.h"
#include "Dialog.h"
#include "Vip/VipManager.h"

// The altar's shop (祭坛), with a button that replaces the goods.
class TerrAltarPanel : public Dialog, public TerrUpgradeObserver, public VipObserver {
public:
    explicit TerrAltarPanel(Args);
    void onInfoChanged(const TerrUpgradeModel&) override { refresh(); }
    void onVipActivated(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshResetButton();
    void askRefresh();

    TerrBuildingJiTan& m_build;
    std::map<int, std::shared_ptr<TerrAltarItemView>> m_cards;  // by slot
};
