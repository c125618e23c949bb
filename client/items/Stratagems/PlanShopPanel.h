#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "NodeView.h"
#include "Stratagems/PlanShopManager.h"

// A stratagem with the button that studies it.
class PlanShopItemView : public NodeView {
public:
    explicit PlanShopItemView(JiCeType plan) : m_plan(plan) { fileName = "MenuScene/NodeUI/PlanShopItem"; }
    void refresh();

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    const JiCeType m_plan;
};

// The dialog for studying stratagems (计策). The player can start studies until the shared cooldown reaches its limit.
class PlanShopPanel : public Dialog, public PlanShopObserver, public DepotObserver {
public:
    PlanShopPanel() { fileName = "MenuScene/NodeUI/PlanShop"; }
    void updateTime() override;
    void itemUpdate(const RewardList& gains) override;

protected:
    void initNode() override;

private:
    void clearCooldown();
    void refreshRows();
};
