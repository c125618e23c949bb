#include "BarracksShop/FamilyWarShopPanel.h"
#include "Item/Balance.h"

// Shows the barracks shop without a barracks, so the player can't buy anything. No other screen opens this dialog.
class StoreLegionWarPanel : public FamilyWarShopPanel {
public:
    StoreLegionWarPanel() : FamilyWarShopPanel({}) {}

protected:
    void refreshPurse() override { need<Purse>("currency").show({kFamilyContribution, 0}); }
};
REGISTER_DIALOG(StoreLegionWarPanel, "Store.StoreLegionWarPanel");
