/*
 * Draws the offers of one shop from the config tables and updates them with the purchase counts
 * from the server. initNode first shows each offer as if nothing had been bought, then requests
 * the counts, and the reply runs through showOffer again. A purchase only sends a request; its
 * result shows the reward and requests the counts once more.
 */
#include "Store/GeneralStorePanel.h"

#include <algorithm>

#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "Player/DayEvents.h"
#include "Serialize.h"
#include "Store/StoreItemView.h"
#include "Util/FindIn.h"
#include "platform/Widgets.h"
#include "proto/Bag.pb.h"
#include "shared/items/StoreTables.h"

REGISTER_DIALOG(GeneralStorePanel, "Store.GeneralStorePanel");

namespace {
// Pairs goods and nodes by place: `shop_id[0]` belongs to `item1`. Goods that lack a table row or
// a node are skipped without moving the others, and an unknown shop leads to no calls.
template <class F>
void forEachOffer(Node& layout, int storeType, const F& call) {
    const auto store = ShopMappingConfig::find(storeType);
    for (size_t i = 0; store && i < store->shop_id.size(); ++i) {
        const auto goods = ItemShopConfig::find(store->shop_id[i]);
        Node* offer = layout.find("item" + std::to_string(i + 1));
        if (goods && offer) call(*offer, *goods);
    }
}
}  // namespace

void GeneralStorePanel::initNode() {
    if (const auto store = ShopMappingConfig::find(m_args.storeType)) need<Label>("title").setString(store->title);
    forEachOffer(*m_csNode, m_args.storeType, [this](Node& offer, const ItemShopConfig& goods) {
        auto& name = offer.need<Label>("name");
        name.setString(ItemUtil::getName(goods.item_id) + "*" + std::to_string(goods.num));
        name.setColorId("Q" + std::to_string(ItemUtil::getQuality(goods.item_id)));
        offer.need<ItemNode>("icon").initItem(goods.item_id, goods.num);
        showOffer(offer, goods, 0);
    });
    // Comes before the first request, so that the panel is already listening when the reply
    // arrives.
    observe(DepotManager::instance());
    const auto ask = [this] { DepotManager::instance().onGetUniversalStoreItemInfoRequest(m_args.storeType); };
    ask();
    listen(day_passed, ask);  // limits and prices are reset every day
}

void GeneralStorePanel::showOffer(Node& offer, const ItemShopConfig& goods, int bought) {
    constexpr int kFullPrice = 10;
    // The number bought so far selects the step of both the discount and the price, so both can
    // change after a purchase.
    const int *discount = stepOf(goods.discount, bought), *step = stepOf(goods.price, bought), price = step ? *step : 0;
    showDiscount(offer, discount ? *discount : kFullPrice);
    auto& button = offer.need<Button>("button");
    button.setPrice(Theme::drawing("ingot"), std::to_string(price));
    // A limit of 0 means unlimited. With a limit of 5 and 5 bought, the button looks disabled and
    // the label gets 0 and 5.
    button.setEnabledLook(goods.limit == 0 || bought < goods.limit);
    // The handler holds the price of this step and a reference to the table row, which must
    // outlive the button.
    button.onTap([this, &goods, price] { buy(goods, price); });
    auto& limit = offer.need<Label>("xiangou");
    limit.setVisible(goods.limit > 0);
    limit.setString(Serialize::format("Store_limit", std::max(0, goods.limit - bought), goods.limit));
}

// The request needs only the shop and the goods. The price is there for overrides, which receive
// the amount shown on the button.
void GeneralStorePanel::buy(const ItemShopConfig& goods, int) {
    DepotManager::instance().onBuyItemInUniversalStoreRequest(m_args.storeType, goods.id);
}

void GeneralStorePanel::onReceiveUniversalStoreItemInfo(const msg::msgs10608& reply) {
    if (reply.buy_type() != m_args.storeType) return;
    const auto& ids = reply.buy_info().index_list();
    const auto& counts = reply.buy_info().count_list();
    forEachOffer(*m_csNode, m_args.storeType, [&](Node& offer, const ItemShopConfig& goods) {
        // The two lists run in parallel. An id that isn't listed gets the place `ids.size()`,
        // which fails the check and counts as 0 bought. With ids {7, 9} and counts {2}, goods 9
        // has place 1, but the smaller size is 1, so it also gets 0.
        const auto place = static_cast<int>(std::ranges::find(ids, goods.id) - ids.begin());
        showOffer(offer, goods, place < std::min(ids.size(), counts.size()) ? std::max(0, counts[place]) : 0);
    });
}

void GeneralStorePanel::onReceiveUniversalStorePurchaseResult(const msg::msgs10607& reply) {
    if (reply.buy_type() != m_args.storeType) return;
    if (const auto goods = ItemShopConfig::find(reply.buy_index())) g_scene->showReward({{goods->item_id, goods->num}});
    // The new count can change the price step and the remaining limit, so the offers are drawn
    // again from the server's numbers.
    DepotManager::instance().onGetUniversalStoreItemInfoRequest(m_args.storeType);
}
