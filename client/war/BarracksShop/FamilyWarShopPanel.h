#pragma once

#include "Legion/FamilyDialog.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "WarMap/WarMap.h"

// A slot of the barracks shop.
struct WarShopSlot {
    FamilyWarShopType type = FamilyWarShopType::kPersonal;
    int solt = 0;
};

// An item in the barracks shop, with its price and a button to buy it.
class FamilyWarShopItemView : public NodeView {
public:
    explicit FamilyWarShopItemView(int cityId) : m_cityId(cityId) { fileName = "MenuScene/NodeUI/FamilyStoreItem"; }
    void setModel(const WarShopSlot& slot);

protected:
    void initNode() override;

private:
    void requestBuy() const;
    const int m_cityId;
    WarShopSlot m_slot;
};

// The barracks shop (军营商店) of the legion war. On one tab, each member has his own limits. On the other, the limits
// apply to the whole legion. The dialog closes with the shop.
class FamilyWarShopPanel : public FamilyDialog, public WarMapObserver, public PlayerObserver {
public:
    struct Args {
        int cityId = 0;  // the city with the barracks
        FIELDS(cityId);
    };
    explicit FamilyWarShopPanel(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/LegionShop"; }
    void onWarShopStart() override { refreshShop(); }
    void onWarShopEnd() override { close(); }
    void onShopItem(FamilyWarShopType) override { refreshShop(); }
    void onReceiveBarracksScoreAwards() override { refreshScore(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refreshShop(); }

protected:
    void initNode() override;
    void refresh(const FamilyModel&) override { refreshShop(); }
    virtual void refreshPurse();
    bool isShareShown() const { return m_type == FamilyWarShopType::kShare; }

private:
    bool tabClick(FamilyWarShopType type);
    void refreshShop();
    void refreshScore();
    void refreshTime();

    const Args m_args;
    FamilyWarShopType m_type = FamilyWarShopType::kPersonal;
};
