#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"

struct ItemShopConfig;

// A small shop with up to three items, opened from other screens, for example from the refinement of treasures. The
// items and prices are in ItemShopConfig.
class GeneralStorePanel : public Dialog, public DepotObserver {
public:
    struct Args {
        int storeType = 0;  // id of a row in ShopMappingConfig
        FIELDS(storeType);
    };
    explicit GeneralStorePanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/TreasureRefineStone"; }
    void onReceiveUniversalStoreItemInfo(const msg::msgs10608& reply) override;
    void onReceiveUniversalStorePurchaseResult(const msg::msgs10607& reply) override;

protected:
    void initNode() override;
    virtual void buy(const ItemShopConfig& goods, int price);

private:
    void showOffer(Node& offer, const ItemShopConfig& goods, int bought);
    const Args m_args;
};
