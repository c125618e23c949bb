#include "BarracksShop/FamilyWarShopPanel.h"
#include "Item/Balance.h"

// The barracks shop to look at: without a barracks nothing is ordered. No other screen opens it.
class StoreLegionWarPanel : public FamilyWarShopPanel {
public:
    StoreLegionWarPanel() : FamilyWarShopPanel({}) {}

protected:
    void refreshPurse() override { need<Purse>("currency").show({kFamilyContribution, 0}); }
};
REGISTER_DIALOG(StoreLegionWarPanel, "Store.StoreLegionWarPanel");
