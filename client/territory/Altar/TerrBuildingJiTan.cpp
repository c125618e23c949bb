/*
 * Keeps the state of the altar's slots and trades with the server. The table creates the slots
 * with their tiers, and the request sent after the initial data brings the goods and purchase
 * counts. getGoods joins a slot with the goods table, and the cards, the purchase and the reward
 * display all build on it. Requests leave the slots untouched; the replies pass through
 * updateSlots and then notify the observers, which redraw.
 */
#include "Altar/TerrBuildingJiTan.h"

#include "Buildings/TerrBuildManager.h"
#include "Item/ItemUtil.h"
#include "Match/MatchTier.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/BuyGoods.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Building.pb.h"
#include "shared/items/ItemIds.h"
#include "shared/territory/TerrAltarConfig.h"

REGISTER_TABLE(TerrAltarShopSlotConfig);
REGISTER_TABLE(TerrAltarShopConfig);

static const bool isKnown = TerrBuildManager::addClass<TerrBuildingJiTan>("JiTan");

TerrBuildingJiTan::TerrBuildingJiTan(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
    : TerrBuild(config, manager) {
    // Creates all slots of the table before the server has answered, so a locked one can already
    // name the tier that opens it.
    for (const auto& row : TerrAltarShopSlotConfig::rows()) m_slots[row.id].needRank = row.need_rank;
    listen(&TerrBuildingJiTan::onGetAltarInfoReply);
    listenReply(&TerrBuildingJiTan::onBuyAltarItemReply);
    listenReply(&TerrBuildingJiTan::onRefreshAltarReply);
    listen(init_data_finish, [] { Socket::instance().send(msg::msgc11519()); });
}

ShopGoods TerrBuildingJiTan::getGoods(int slotId) const {
    const auto found = m_slots.find(slotId);
    if (found == m_slots.end()) return {};
    const Slot& slot = found->second;
    const auto row = TerrAltarShopConfig::find(slot.itemId);
    // A slot with item id 0, or with an item that the table lacks, is returned without an item and
    // so counts as locked. The text stays empty if no tier is known.
    if (!row)
        return {.condition =
                    slot.needRank > 0 ? Serialize::format("Altar_unlock", MatchTier::nameOf(slot.needRank)) : ""};
    // Turns the price type into the item id of the currency: type 2, diamonds, becomes item 102.
    constexpr int kFirstCurrency = 100;
    // The price depends on how often the goods were bought, so it can change after a purchase. If
    // there is no step, the price is 0.
    const auto* price = stepOf(row->prop_price1, slot.buyTime);
    return {.item = {row->id, row->item_num},
            .name = row->name,
            .buyTime = slot.buyTime,
            .maxBuyTime = row->buy_num,
            .price = {kFirstCurrency + row->price_type, price ? *price : 0}};
}

bool TerrBuildingJiTan::hasDiscountLeft() const {
    constexpr int kCommon = 3;
    return std::ranges::any_of(m_slots, [this](const auto& slot) {
        const ShopGoods goods = getGoods(slot.first);
        // For goods without a limit, maxBuyTime is 0 and the last comparison fails, as it does for
        // locked slots.
        return ItemUtil::getQuality(goods.item.id) > kCommon && goods.buyTime < goods.maxBuyTime;
    });
}

// ---------------------------------------------------------------- requests

void TerrBuildingJiTan::requestBuy(int slotId) {
    // A copy of the offer as the player sees it now. The slot can change while the question is
    // open.
    const ShopGoods goods = getGoods(slotId);
    if (!isCostEnoughBy(goods.price.id, goods.price.count)) {
        if (goods.price.id == ItemId::kDiamond)
            GamePlayer::instance().checkDiamond(0, true);
        else
            g_scene->showTips(Serialize::format("Altar_lack", ItemUtil::getName(goods.price.id)));
        return;
    }
    // Captures copies of the ids, because the function can run after this method has returned.
    const auto buy = [slotId, itemId = goods.item.id] {
        Socket::instance().sendAndLock<msg::msgc11520>([&](auto& request) {
            request.set_trench_id(slotId);
            request.set_prop_id(itemId);
        });
    };
    // The last function compares the slot's present goods with the copy. If the goods were
    // replaced or the price rose from 10 to 20 in the meantime, it returns false.
    buyGoods(goods.item.id, goods.price, buy, [this, slotId, goods] { return getGoods(slotId).continues(goods); });
}

void TerrBuildingJiTan::onRefreshAltarRequest() { Socket::instance().sendAndLock(msg::msgc11522()); }

// ---------------------------------------------------------------- data from the server

bool TerrBuildingJiTan::updateSlots(const Records& records) {
    if (records.empty() || records[0].max_level() <= 0) return false;
    for (const auto& record : records) {
        // Overwrites only the item and the count, so needRank from the table survives. An index
        // that the table lacks gets a new slot.
        Slot& slot = m_slots[record.index()];
        slot.itemId = record.award_id();
        slot.buyTime = Number::toCount(record.buy_times());
    }
    return true;
}

void TerrBuildingJiTan::updateSlots(const Records& records, int refreshTimes) {
    // Without records the old count stays, so an empty reply can't reset the number of refreshes.
    // The observers are notified in either case.
    if (!records.empty()) m_refreshTimes = Number::toCount(refreshTimes);
    updateSlots(records);
    notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
}

void TerrBuildingJiTan::onGetAltarInfoReply(const msg::msgs11519& reply) {
    updateSlots(reply.queue_list(), reply.refresh_tieme());
}
void TerrBuildingJiTan::onRefreshAltarReply(const msg::msgs11522& reply) {
    updateSlots(reply.queue_list(), reply.refresh_tieme());
}

// The reply may contain all slots. The bought goods are those whose number of purchases has increased.
void TerrBuildingJiTan::onBuyAltarItemReply(const msg::msgs11520& reply) {
    // The copy must be made before updateSlots overwrites the purchase counts, or no increase
    // could be seen.
    const auto before = m_slots;
    if (!updateSlots(reply.queue_list())) return;
    RewardList bought;
    for (const auto& record : reply.queue_list()) {
        const auto old = before.find(record.index());
        // A lone record counts as bought without a comparison. Among several, a slot that went
        // from 1 to 2 purchases counts and one that stayed at 1 doesn't. A slot that was unknown
        // before counts too.
        const bool isBought =
            reply.queue_list_size() == 1 || old == before.end() || record.buy_times() > old->second.buyTime;
        // Read after the update, so it is the item that the reply names. Goods without a table row
        // have count 0 and are left out of the reward.
        const RewardItem item = getGoods(record.index()).item;
        if (isBought && item.count > 0) bought.push_back(item);
    }
    g_scene->showReward(bought);
    notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
}
