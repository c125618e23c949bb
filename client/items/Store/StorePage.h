#pragma once

#include "Bag/DepotManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Store/StoreManager.h"
#include "TabView.h"

// The page of a shop: its items and, depending on the kind of shop, refresh button, favour or remaining time. It is
// updated when the shop, the bag or the player's currencies change.
class StorePage : public NodeView, public StoreObserver, public DepotObserver, public PlayerObserver {
public:
    StorePage(StoreType store, std::string layout, int columns = 1) : m_store(store), m_columns(columns) {
        fileName = std::move(layout);
    }
    static std::shared_ptr<StorePage> createFor(StoreType store);
    void onEnter() override;
    // Shows the current items, and requests new ones if they are outdated.
    virtual void show();

    void onGetStoreInfo(StoreType type) override;
    void onBuyStoreItem(StoreType type, int slot) override;
    void onStoreNewUpdateStart(StoreType type) override;
    void itemUpdate(const RewardList&) override { refreshShown(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refreshShown(); }

protected:
    void refreshNode() override { show(); }
    virtual void refresh();
    void refreshShown() {
        if (isShown()) refresh();
    }
    StoreBaseModel* getStore() const { return StoreManager::instance().getStoreBy(m_store); }
    void setText(std::string_view label, const std::string& text);

    const StoreType m_store;

private:
    const int m_columns;
};

// The page of the common shops (StoreGroup::kCommon) and of the shop for the lord's equipment.
class StoreCommonUI : public StorePage {
public:
    explicit StoreCommonUI(StoreType store, std::string layout = "MenuScene/NodeUI/QualifyingShopBg")
        : StorePage(store, std::move(layout), 2) {}
    void updateTime() override;
    void onFavourChange(StoreType type, int gained) override;

protected:
    void initNode() override;
    void refresh() override;
};

// The page of the expedition's shop (遗迹商店).
class StoreRuinsUI : public StoreCommonUI {
public:
    StoreRuinsUI() : StoreCommonUI(StoreType::kBattlefieldShop, "MenuScene/NodeUI/RuinsShopBg") {}
};

// The pavilions (宝阁, 官运, 名望): shops whose items never change and are unlocked one after another.
class StoreBaogeUI : public StorePage {
public:
    explicit StoreBaogeUI(StoreType store) : StorePage(store, "MenuScene/NodeUI/QualifyingBaogeBg") {}

protected:
    void refresh() override;
};

// A mystery shop (神秘商人), whose merchant leaves after some time.
class StoreMysteryUI : public StorePage {
public:
    explicit StoreMysteryUI(StoreType store) : StorePage(store, "MenuScene/NodeUI/QualifyingMysteryShop") {}
    void updateTime() override;

protected:
    void initNode() override;
    void refresh() override;

private:
    void leave();
};

// The shops of the legion (军团商店).
class StoreFamilyUI : public StorePage {
public:
    explicit StoreFamilyUI(StoreType store) : StorePage(store, "MenuScene/NodeUI/FamilyStore", 2) {}
    void show() override;
    void onGetStoreInfo(StoreType type) override;

protected:
    void initNode() override;
    void refresh() override;

private:
    bool m_isAsked = false;  // the player has tapped "refresh", and the reply hasn't arrived yet
};

// Tabs with one shop each. While the selected shop has no items yet, no page is visible, and another tap on the tab
// requests the items again.
class StoreTabs : public TabView, public StoreObserver, public DepotObserver {
public:
    struct Tab {
        StoreType store;
        Node* button;
        int level = 0;  // lord level that unlocks the tab
    };
    struct Info {
        std::vector<Tab> tabs;
        StoreType first;  // the tab to open first; if it is locked, `other` opens instead
        StoreType other = first;
        // Called when a shop is opened. The parameter is the mystery shop if it replaces the shop of the tab.
        std::function<void(StoreType)> onOpen;
    };
    explicit StoreTabs(Info info) : m_info(std::move(info)), m_store(m_info.other) {}

    void init() override;
    void onEnter() override;
    void onGetStoreInfo(StoreType type) override;
    void onLeaveMysteryStore(StoreType) override { openStore(true); }
    void itemUpdate(const RewardList& gains) override;

protected:
    std::shared_ptr<Node> createTabNode(const std::string& name) override;

private:
    bool select(StoreType store, bool quietly);
    void openStore(bool quietly);

    const Info m_info;
    StoreType m_store;  // the shop of the selected tab, not its mystery shop
};
