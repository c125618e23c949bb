/*
 * Draws the shops and lets the player switch between them. StoreTabs picks the shop of a tab; if
 * StoreManager has no model of it yet, it sends a request and opens the page only when
 * onGetStoreInfo() reports the items. A page reads the model anew whenever it is drawn and keeps
 * no copy of the items. While it is open, notifications of the manager make it redraw, and
 * updateTime() only renews the countdown.
 */
#include "Store/StorePage.h"

#include "Item/Balance.h"
#include "Item/ItemUtil.h"
#include "Registry.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/StoreItemView.h"
#include "UI/ConfirmPanel.h"
#include "UI/OnTop.h"
#include "Util/TimeText.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

REGISTER_VIEW(StoreRuinsUI, "Store.StoreRuinsUI");

std::shared_ptr<StorePage> StorePage::createFor(StoreType store) {
    if (store == StoreType::kBattlefieldShop) return create<StoreRuinsUI>();
    switch (kindOf(store).group) {
        case StoreGroup::kMystery: return create<StoreMysteryUI>(store);
        case StoreGroup::kBaoge: return create<StoreBaogeUI>(store);
        case StoreGroup::kFamily: return create<StoreFamilyUI>(store);
        case StoreGroup::kArenaShop: return create<StorePage>(store, "MenuScene/NodeUI/ArenaShopPage", 4);
        default: return create<StoreCommonUI>(store);
    }
}

void StorePage::onEnter() {
    NodeView::onEnter();
    observe(StoreManager::instance());
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

void StorePage::show() {
    // The stored items are drawn first, so the page isn't empty while outdated ones are requested.
    // The reply redraws it through onGetStoreInfo().
    refresh();
    StoreManager::instance().refreshExpiredStore(m_store);
}

void StorePage::setText(std::string_view label, const std::string& text) { need<Label>(label).setString(text); }

void StorePage::refresh() { showGoods(need<ScrollView>("scrollView"), m_store, m_columns); }

void StorePage::onGetStoreInfo(StoreType type) {
    if (type == m_store) refresh();
}

void StorePage::onBuyStoreItem(StoreType type, int slot) {
    if (type != m_store) return;
    refresh();
    // This is null if the updated shop has no item in that slot; the page has been redrawn by then
    // in either case.
    const StoreSlot* bought = StoreManager::instance().getSlot(type, slot);
    const StoreGroup group = kindOf(type).group;
    if (!bought || group == StoreGroup::kMystery) return;
    // StoreTabs::itemUpdate() doesn't show purchases in the legion's shops, and currencies never arrive in the bag.
    if (group == StoreGroup::kFamily || ItemUtil::getType(bought->itemId) == ItemCommonType::kGameRes)
        g_scene->showReward({{bought->itemId, bought->itemNum}});
}

void StorePage::onStoreNewUpdateStart(StoreType type) {
    // A hidden page sends nothing. Its shop stays outdated, so show() requests the items when the
    // page is opened again.
    if (type == m_store && isShown()) StoreManager::instance().refreshExpiredStore(type);
}

// ---------------------------------------------------------------- common shops

void StoreCommonUI::initNode() {
    need("refreshing.cleanbutton").onTap([this] {
        // The model is looked up at each tap, because it may not have existed when the page was
        // made.
        if (const StoreCommonModel* store = StoreManager::instance().getCommonStore(m_store)) store->requestRefresh();
    });
}

void StoreCommonUI::refresh() {
    StorePage::refresh();
    const StoreKind& kind = kindOf(m_store);
    if (auto* title = find<Label>("title")) title->setString(Serialize::text("Store_" + std::string(kind.name)));
    const StoreCommonModel* store = StoreManager::instance().getCommonStore(m_store);
    // Other shops can use this page too. Without a StoreCommonModel they have nothing to refresh,
    // so these controls are hidden.
    need("refreshing").setVisible(store != nullptr);
    if (Node* favour = find("bg3")) {
        const int limit = store ? store->getFavourLimits().now : 0;
        favour->setVisible(limit > 0 && m_store != StoreType::kJifen);
        favour->need<Label>("haogandu")
            .setString(std::to_string(store ? store->getFavour() : 0) + "/" + std::to_string(limit));
        // The limit is 0 without a store, so this test protects both the use of `store` and the
        // division. A favour of 30 with a limit of 120 fills 25 percent.
        if (limit > 0) favour->need<ProgressBar>("jindutiao").setPercent(100.f * store->getFavour() / limit);
    }
    if (!store) return;
    const int64_t tokens = store->getTokenCount();
    const int free = store->getFreeRefreshes();
    setText("refreshing.num", Serialize::format("Store_tokens", ItemUtil::getName(kind.token), tokens));
    // The text follows the order in StoreCommonModel::requestRefresh(): free refreshes first, then
    // tokens, then diamonds. Change both together.
    need<Button>("refreshing.cleanbutton")
        .setString(free > 0     ? Serialize::format("Store_refreshFree", free)
                   : tokens > 0 ? Serialize::text("Store_refreshToken")
                                : Serialize::text("Store_refresh"));
    updateTime();
}

void StoreCommonUI::updateTime() {
    const StoreCommonModel* store = StoreManager::instance().getCommonStore(m_store);
    if (!store) return;
    // The countdown matters only while another free refresh can be gained. With 2 of 5 it is
    // visible as long as time is left; with 5 of 5, free_tips is shown instead.
    const bool counts = store->hasNextUpdate() && store->getLeftTime() > 0;
    need("refreshing.next").setVisible(counts);
    need("refreshing.free_tips").setVisible(!store->hasNextUpdate());
    setText("refreshing.next.free_time", formatTime("H:M:S", store->getLeftTime()));
}

void StoreCommonUI::onFavourChange(StoreType type, int gained) {
    if (type != m_store) return;
    // The text already tells the direction, so the amount has no sign: -5 shows Store_favourDown
    // with 5.
    g_scene->showMoneyTips(Serialize::format(gained > 0 ? "Store_favourUp" : "Store_favourDown", std::abs(gained)));
    refresh();
}

// ---------------------------------------------------------------- pavilions

void StoreBaogeUI::refresh() {
    StorePage::refresh();
    const std::string name(kindOf(m_store).name);
    StoreBaseModel* store = getStore();
    // Without a model this is false, so the advice is shown until the items are known.
    const bool isAllOpen = store && !store->getObjectBy([](const StoreSlot& slot) { return slot.isLocked(); });
    setText("title", Serialize::text("Store_" + name));
    setText("text", Serialize::text(isAllOpen ? "Store_allOpen" : "Store_advice_" + name));
}

// ---------------------------------------------------------------- mystery shops

void StoreMysteryUI::initNode() {
    need("leave").onTap([this] { leave(); });
}

void StoreMysteryUI::refresh() {
    StorePage::refresh();
    const StoreBaseModel* store = getStore();
    const StoreKind::Limits limits = store ? store->getFavourLimits() : StoreKind::Limits();
    setText("haogandu", std::to_string(limits.now) + "/" + std::to_string(limits.now));
    setText("tips", Serialize::format("Store_comeBack", limits.next));
    updateTime();
}

void StoreMysteryUI::updateTime() {
    if (const StoreBaseModel* store = getStore()) setText("time", formatTime("H:M:S", store->getLeftTime()));
}

void StoreMysteryUI::leave() {
    // The type is copied, so the handler of the dialog doesn't depend on this page still existing.
    const auto go = [type = m_store] { StoreManager::instance().onLeaveMysteryStoreRequest(type); };
    StoreBaseModel* store = getStore();
    // The player is asked only while something can still be bought. If all is sold out or there is
    // no model, the request is sent at once.
    if (!store || !store->getObjectBy([](const StoreSlot& slot) { return !slot.isMaxTime(); })) return go();
    g_scene->openDialog<ConfirmPanel>(
        {.text = Serialize::format("Store_leave", store->getFavourLimits().next), .okHandler = go});
}

// ---------------------------------------------------------------- legions

void StoreFamilyUI::initNode() {
    constexpr int kContribution = 127, kMerit = 176;  // rows of ItemConfig
    setText("title", Serialize::text("Store_" + std::string(kindOf(m_store).name)));
    need<Purse>("zijin.purse1").show({m_store == StoreType::kFamilyFight ? kMerit : kContribution, 0});
    need<Purse>("zijin.purse2").show({m_store == StoreType::kFamilyLevel ? kMerit : ItemId::kDiamond, 0});
    need("number").setVisible(m_store == StoreType::kFamilyShare);
    need("reset").onTap([this] {
        m_isAsked = true;
        StoreManager::instance().onGetStoreInfoRequest(m_store);
    });
}

void StoreFamilyUI::show() {
    m_isAsked = false;  // the server may have refused the last request of the player
    StorePage::show();
}

void StoreFamilyUI::refresh() {
    StorePage::refresh();
    if (const StoreBaseModel* store = getStore())
        setText("number", Serialize::format("Store_leftInAll", store->getLeftBuyTimes()));
}

void StoreFamilyUI::onGetStoreInfo(StoreType type) {
    StorePage::onGetStoreInfo(type);
    // Quiet requests also end here, so the flag limits the tip to a reply after a tap on the reset
    // button. Clearing it in the same step gives one tip for one tap.
    if (type == m_store && std::exchange(m_isAsked, false)) g_scene->showTipByKey("Store_refreshed");
}

// ---------------------------------------------------------------- tabs

void StoreTabs::init() {
    TabView::init();
    setName("");
    for (const Tab& tab : m_info.tabs) {
        tab.button->onTap([this, store = tab.store] {
            const StoreManager& stores = StoreManager::instance();
            // Tapping the selected tab again does nothing if its shop is loaded, but repeats the
            // request if the items are still missing.
            if (store != m_store || !stores.getStoreBy(stores.getOpenStore(store))) select(store, false);
        });
    }
}

void StoreTabs::onEnter() {
    TabView::onEnter();
    setPlacement({.left = 0, .right = 0, .top = 0, .bottom = 0});
    observe(StoreManager::instance());
    observe(DepotManager::instance());
    // select() fails if the shop has no tab here or the player's level is too low; then the second
    // choice is tried.
    if (!select(m_info.first, true)) select(m_info.other, true);
}

bool StoreTabs::select(StoreType store, bool quietly) {
    const auto tab = std::ranges::find(m_info.tabs, store, &Tab::store);
    if (tab == m_info.tabs.end()) return false;
    if (GamePlayer::instance().getLevel() < tab->level) {
        g_scene->showTips(Serialize::format("Store_openLevel", tab->level));
        return false;
    }
    m_store = store;
    for (const Tab& other : m_info.tabs) setButtonSelected(*other.button, other.store == store);
    openStore(quietly);
    return true;
}

void StoreTabs::openStore(bool quietly) {
    StoreManager& stores = StoreManager::instance();
    // m_store remains the shop of the tab, while the shop that is shown may be the mystery shop in
    // its place. Code that opens or requests a page must use the latter.
    const StoreType store = stores.getOpenStore(m_store);
    if (m_info.onOpen) m_info.onOpen(store);
    if (!stores.getStoreBy(store)) {
        // Otherwise the page of the previous tab would stay visible under the new one until the
        // reply arrives.
        closeTabNode();
        return stores.onGetStoreInfoRequest(store, quietly);
    }
    if (auto* page = static_cast<StorePage*>(openTabNode(std::string(kindOf(store).name)))) page->show();
}

std::shared_ptr<Node> StoreTabs::createTabNode(const std::string& name) {
    // openStore() passes the name of the shop's kind as the name of the page, so storeByName()
    // must lead back to the same shop.
    return StorePage::createFor(storeByName(name));
}

void StoreTabs::onGetStoreInfo(StoreType type) {
    const Node* page = getTabNode(std::string(kindOf(type).name));
    // A visible page redraws itself, so only a missing or hidden one is opened here. This also
    // switches the tab to a mystery shop when its items arrive while the common shop is shown.
    if (type == StoreManager::instance().getOpenStore(m_store) && !(page && page->isVisible())) openStore(true);
}

// Shows bought items as a reward. For the legion's shops, StorePage::onBuyStoreItem() does this.
void StoreTabs::itemUpdate(const RewardList& gains) {
    if (!gains.empty() && kindOf(m_store).group != StoreGroup::kFamily && isOnTop(*this)) g_scene->showReward(gains);
}
