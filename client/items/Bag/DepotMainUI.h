#pragma once

#include <memory>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Equip/EquipManager.h"
#include "Stratagems/PlanShopManager.h"
#include "Treasures/FabaoManager.h"
#include "UI/ShowRows.h"

class DepotBaseTabNode;

// The bag (背包), with tabs for props, equipment, fragments and runes. A pane beside the list describes the selected
// item and has buttons, for example to use or sell it.
class DepotMainUI : public Dialog,
                    public DepotObserver,
                    public EquipObserver,
                    public FabaoObserver,
                    public PlanShopObserver {
public:
    struct Args {
        int tabs = 1;  // the tab that is open at the beginning, from 1
        FIELDS(tabs);
    };
    explicit DepotMainUI(Args args);
    ~DepotMainUI() override;

    void itemUpdate(const RewardList&) override { refresh(); }
    void sellItem(const RewardList& proceeds) override;
    void useItem(const RewardList& gains) override;
    void synthesizeSpall(const RewardList& made) override;
    void onStrengthLevel(int64_t, bool) override { refresh(); }
    void onEquipUpLevel(int64_t) override { refresh(); }
    void onUnequippedFabaosChanged() override { refresh(); }
    void onUsePlan(const PlanUse& use) override;

protected:
    void initNode() override;

private:
    void onSwitchType(int tab);
    void refresh();
    RankPageListLayer& showItems();
    void select(int64_t uid);
    int placeOfSelected() const;
    void showSelected();

    Args m_args;
    std::vector<std::unique_ptr<DepotBaseTabNode>> m_tabs;
    DepotBaseTabNode* m_current = nullptr;
    DepotManager::ItemList m_items;
};
