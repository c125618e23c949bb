#pragma once

#include "Bag/DepotManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Store/StoreManager.h"
#include "TabView.h"

// What a dialog shows of one shop: its goods, and what belongs to its kind around them. It follows the shop and what
// the player has.
class StorePage : public NodeView, public StoreObserver, public DepotObserver, public PlayerObserver {
public:
    StorePage(StoreType store, std::string layout, int columns = 1) : m_store(store), m_columns(columns) {
        fileName = std::move(layout);
    }
    static std::shared_ptr<StorePage> createFor(StoreType store);
    void onEnter() override;
    // Shows its shop as it is now, and asks for goods if those are old.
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

// The shops that renew their goods, and the lord's equipment, which never does.
class StoreCommonUI : public StorePage {
public:
    explicit StoreCommonUI(StoreType store, std::string layout = "MenuScene/NodeUI/QualifyingShopBg")
        : StorePage(store, std::move(layout), 2) {}
    void updateTime() override;
    void onFavourChange(StoreType type, int gained) override;

protected:
    void initTouchEvent() override;
    void refresh() override;
};

// The battlefield's shop, as the expedition shows it.
class StoreRuinsUI : public StoreCommonUI {
public:
    StoreRuinsUI() : StoreCommonUI(StoreType::kBattlefieldShop, "MenuScene/NodeUI/RuinsShopBg") {}
};

// The pavilions.
class StoreBaogeUI : public StorePage {
public:
    explicit StoreBaogeUI(StoreType store) : StorePage(store, "MenuScene/NodeUI/QualifyingBaogeBg") {}

protected:
    void refresh() override;
};

// A merchant who leaves again.
class StoreMysteryUI : public StorePage {
public:
    explicit StoreMysteryUI(StoreType store) : StorePage(store, "MenuScene/NodeUI/QualifyingMysteryShop") {}
    void updateTime() override;

protected:
    void initTouchEvent() override;
    void refresh() override;

private:
    void leave();
};

// A legion's shops.
class StoreFamilyUI : public StorePage {
public:
    explicit StoreFamilyUI(StoreType store) : StorePage(store, "MenuScene/NodeUI/FamilyStore", 2) {}
    void show() override;
    void onGetStoreInfo(StoreType type) override;

protected:
    void initNode() override;
    void initTouchEvent() override;
    void refresh() override;

private:
    bool m_isAsked = false;  // the player wants the goods anew
};

// Some shops behind tabs, each with its page. Until the goods of one are there none is shown, and its tab asks again.
class StoreTabs : public TabView, public StoreObserver, public DepotObserver {
public:
    struct Tab {
        StoreType store;
        Node* button;
        int level = 0;  // of the lord, from which on it is open
    };
    struct Info {
        std::vector<Tab> tabs;
        StoreType first;  // opened at the start; if it is still locked, `other`
        StoreType other = first;
        std::function<void(StoreType)> onOpen;  // with the mystery shop, when that shares the tab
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
    StoreType m_store;  // whose tab is lit
};
