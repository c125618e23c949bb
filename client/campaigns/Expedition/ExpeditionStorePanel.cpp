#include "Dialog.h"
#include "Store/StorePage.h"

// The shop of the expedition (遗迹商店). Its currency is a reward of the expedition.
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
