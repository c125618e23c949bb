#include "Dialog.h"
#include "Store/StorePage.h"

// The shop of the relics, whose coins the expedition brings home.
class ExpeditionStorePanel : public Dialog {
public:
    ExpeditionStorePanel() { fileName = "MenuScene/NodeUI/RuinsShop"; }

protected:
    void initNode() override {
        constexpr StoreType kShop = StoreType::kBattlefieldShop;
        need("page").add(create<StoreTabs>(StoreTabs::Info{.tabs = {{kShop, &need("tep1")}}, .first = kShop}));
    }
};
REGISTER_DIALOG(ExpeditionStorePanel, "Expedition.ExpeditionStorePanel");
