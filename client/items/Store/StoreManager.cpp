/*
 * Turns the server's shop messages into stored models, and the wishes of the player into requests.
 * Most replies are copied to a StoreInfo, merged into the model of their shop in m_stores, and
 * then announced to the observers. Except for the lord's equipment, a shop gets its model with the
 * first accepted reply about it, so lookups can return null before that. A tick every second ends
 * periods and closes mystery shops without waiting for a message. News about the legion marks the
 * models of its shops as outdated or removes them.
 */
#include "Store/StoreManager.h"

#include <utility>

#include "LogError.h"
#include "Net/Socket.h"
#include "PeakArena/PeakContestManager.h"
#include "Player/DayEvents.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Shop.pb.h"

// ---------------------------------------------------------------- reading messages

// About twenty replies contain items of shops, in several formats. The functions read() copy them to StoreSlot and
// StoreInfo.

namespace {

// The message types share field names but no base class with these fields, so the helpers are
// templates. If a read() below picks a helper whose fields its message lacks, the code doesn't
// compile.
template <class Slot>
void readPrice(const Slot& said, StoreSlot& slot) {
    slot.costId = static_cast<int>(said.cost_id());
    slot.cost = Number::toAmount(said.cost_count());
}
template <class Slot>
void readDrawn(const Slot& said, StoreSlot& slot) {
    readPrice(said, slot);
    slot.order = said.order();
    slot.itemId = said.award_id();
    slot.itemNum = Number::toAmount(said.count());
}
template <class Slot>
void readReduced(const Slot& said, StoreSlot& slot) {
    readPrice(said, slot);
    slot.itemId = static_cast<int>(said.item_id());
    slot.itemNum = Number::toAmount(said.item_num());
    slot.discount = Number::toCount(said.discount());
}
template <class Slot>
void readMystery(const Slot& said, StoreSlot& slot) {
    readDrawn(said, slot);
    slot.discount = Number::toCount(said.discount());
}
void read(const msg::msgcommonshop& said, StoreSlot& slot) { readDrawn(said, slot); }
void read(const msg::msgcommonshopbuy& said, StoreSlot& slot) { readDrawn(said, slot); }
void read(const msg::msgmysteryshop& said, StoreSlot& slot) { readMystery(said, slot); }
void read(const msg::msgmysteryshopbuy& said, StoreSlot& slot) { readMystery(said, slot); }
void read(const msg::msgbaogeshop&, StoreSlot&) {}  // StoreSlot::readTable() adds the rest
void read(const msg::msgarenacommonshop& said, StoreSlot& slot) { slot.itemId = static_cast<int>(said.item_id()); }
void read(const msg::msgarenafirstshop& said, StoreSlot& slot) { readReduced(said, slot); }
void read(const msg::msggroupshop& said, StoreSlot& slot) {
    readReduced(said, slot);
    slot.order = static_cast<int>(said.order());
}

// Some replies also contain data of the whole shop. The first function is for all others.
void read(const google::protobuf::Message&, StoreInfo&) {}
void read(const msg::msgs11305& reply, StoreInfo& info) {
    info.favour = Number::toCount(reply.favour());
    // Only init_time and refresh_interval are times; the other three values are counts of
    // refreshes. Setting `period` at all is what makes StoreCommonModel::updateInfo() restart its
    // countdown and count the items as new.
    info.period = {.begin = Number::toAmount(reply.init_time()),
                   .length = Number::toAmount(reply.refresh_interval()),
                   .free = Number::toCount(reply.refresh_time()),
                   .maxFree = Number::toCount(reply.refresh_max_time()),
                   .paid = Number::toCount(reply.gold_refresh_time())};
}
void read(const msg::msgs11306& reply, StoreInfo& info) { info.favour = Number::toCount(reply.favour()); }
void read(const msg::msgs11308& reply, StoreInfo& info) {
    // If the time wasn't sent, endTime stays empty, and updateInfo() keeps the stored closing time
    // instead of overwriting it with the default of the field.
    if (reply.has_last_time()) info.endTime = Number::toAmount(reply.last_time());
}
void read(const msg::msgs11309& reply, StoreInfo& info) {
    if (reply.has_last_time()) info.endTime = Number::toAmount(reply.last_time());
}
void read(const msg::msgs12144& reply, StoreInfo& info) {
    info.totalBuyTimes = Number::toCount(reply.shop_buy_times());
}
void read(const msg::msgs12145& reply, StoreInfo& info) {
    info.totalBuyTimes = Number::toCount(reply.shop_buy_times());
}
void read(const msg::msgs12157& reply, StoreInfo& info) {
    info.totalBuyTimes = Number::toCount(reply.shop_buy_times());
}

// Chooses the list at compile time by the accessor that the message has. The result refers to the
// reply, so it mustn't outlive it.
template <class Reply>
const auto& slotsOf(const Reply& reply) {
    if constexpr (requires { reply.queue_list(); })
        return reply.queue_list();
    else
        return reply.shop_item_list();
}

// Reads the shop, index and purchase count here and leaves the fields that differ between formats
// to the overloads of read(). With `isWhole`, updateInfo() later replaces the stored items;
// without it, it merges these slots into them.
template <class Reply>
StoreInfo infoOf(const Reply& reply, StoreType type, bool isWhole) {
    StoreInfo info{.type = type, .isWhole = isWhole};
    for (const auto& said : slotsOf(reply)) {
        StoreSlot& slot = info.slots.emplace_back();
        slot.store = type;
        slot.id = Number::toCount(said.index());
        slot.buyTimes = Number::toCount(said.buy_times());
        read(said, slot);
    }
    read(reply, info);
    return info;
}

// For replies that don't name their shop, the type is a template parameter.
template <StoreType kType, class Reply>
StoreType typeOf(const Reply& reply) {
    // The zero value of StoreType stands for "no type given", so a shop with that value can't be
    // passed as kType.
    if constexpr (kType == StoreType())
        return static_cast<StoreType>(reply.shop_type());
    else
        return kType;
}

// Null for kOther makes addStore() ignore the reply. Mystery shops need no class of their own, as
// the closing time in the base model is enough for them.
std::unique_ptr<StoreBaseModel> createStore(StoreType type) {
    switch (kindOf(type).group) {
        case StoreGroup::kOther: return nullptr;
        case StoreGroup::kCommon: return std::make_unique<StoreCommonModel>(type);
        case StoreGroup::kFamily: return std::make_unique<StoreFamilyModel>(type);
        case StoreGroup::kHeroEquip: return std::make_unique<StoreHeroModel>(type);
        default: return std::make_unique<StoreBaseModel>(type);
    }
}

}  // namespace

template <class Reply, StoreType kType>
void StoreManager::listenInfo() {
    listen<Reply>([this](const Reply& reply) {
        if constexpr (requires { reply.err_code(); }) {
            // A refused reply must not go on to onInfo(): it would count as the whole shop, and
            // updateInfo() would clear the stored items.
            if (isRefused(reply)) return;
        }
        onInfo(infoOf(reply, typeOf<kType>(reply), true));
    });
}

template <class Reply, StoreType kType>
void StoreManager::listenPurchase() {
    listen<Reply>([this](const Reply& reply) {
        const StoreType type = typeOf<kType>(reply);
        if (isRefused(reply)) {  // the items of a legion's shop may have changed, so request them again
            if (getStoreBy(type) && kindOf(type).group == StoreGroup::kFamily) onGetStoreInfoRequest(type, true);
            return;
        }
        // onPurchase() reads the first slot without a check, so a reply must contain exactly one.
        // Otherwise it is only logged, and the stored shop stays as it is.
        if (slotsOf(reply).size() == 1) return onPurchase(infoOf(reply, type, false));
        const bool isLegion = getStoreBy(type) && kindOf(type).group == StoreGroup::kFamily;
        logError(isLegion ? "军团商店：购买 " : "商店：购买 ", reply.ShortDebugString());
    });
}

// The items of the tournament's shop are not kept in m_stores. The vector ends with this call, so
// an observer that needs the items later has to copy them.
template <class Reply>
void StoreManager::listenCompetition() {
    listenReply<Reply>([this](const Reply& reply) {
        std::vector<ContestSlot> slots;
        for (const auto& slot : reply.queue_list())
            slots.push_back({slot.trench(), slot.config_id(), Number::toCount(slot.buy_times())});
        notifyObservers(&StoreObserver::onRefreshCompetionStore, slots);
    });
}

StoreManager::StoreManager() {
    using enum StoreType;
    m_stores[kHeroEquipShop] = createStore(kHeroEquipShop);
    listenInfo<msg::msgs11305>();
    listenInfo<msg::msgs11308>();
    listenInfo<msg::msgs11310>();
    listenInfo<msg::msgs12206, kArenaBaoge>();
    listenInfo<msg::msgs12208, kArena>();
    listenInfo<msg::msgs12122, kFamilyContribution>();
    listenInfo<msg::msgs12142>();
    listenInfo<msg::msgs12144>();
    listenInfo<msg::msgs12157>();
    listenPurchase<msg::msgs11306>();
    listenPurchase<msg::msgs11309>();
    listenPurchase<msg::msgs11311>();
    listenPurchase<msg::msgs12207, kArenaBaoge>();
    listenPurchase<msg::msgs12209, kArena>();
    listenPurchase<msg::msgs12123, kFamilyContribution>();
    listenPurchase<msg::msgs12143, kFamilyLevel>();
    listenPurchase<msg::msgs12145, kFamilyShare>();
    listenPurchase<msg::msgs12158, kFamilyFight>();
    // This purchase is reported by its position alone. It bypasses onPurchase() because there is
    // no StoreInfo to merge.
    listenReply<msg::msgs10609>(
        [this](const auto& reply) { notifyObservers(&StoreObserver::onBuyStoreItem, kHeroEquipShop, reply.pos()); });
    listenReply<msg::msgs11307>([this](const auto& reply) {
        const auto type = static_cast<StoreType>(reply.shop_type());
        if (!getStoreBy(type)) return;
        // Only the favour is read from this reply, so the new items have to be requested.
        // setFavour() reports the gain right away; the whole update that follows overwrites the
        // favour without notifying anyone of a change.
        onGetStoreInfoRequest(type);
        setFavour(type, Number::toCount(reply.favours()));
    });
    listenReply<msg::msgs11312>(
        [this](const auto& reply) { leaveMysteryStore(static_cast<StoreType>(reply.shop_type())); });
    // Sent when the server has replaced the items of the contribution shop (贡献商店).
    listenReply<msg::msgs12124>([this](const auto&) {
        if (getStoreBy(kFamilyContribution)) onGetStoreInfoRequest(kFamilyContribution, true);
    });
    listenCompetition<msg::msgs11315>();
    listenCompetition<msg::msgs11316>();
    listen(day_passed, &StoreManager::onDayPassed);
    FamilyManager::instance().addObserver(*this);
    FamilyBuildManager::instance().addObserver(*this);
}

// ---------------------------------------------------------------- stored data

StoreBaseModel* StoreManager::getStoreBy(StoreType type) const { return findIn(m_stores, type); }

StoreCommonModel* StoreManager::getCommonStore(StoreType type) const {
    return dynamic_cast<StoreCommonModel*>(getStoreBy(type));
}

const StoreSlot* StoreManager::getSlot(StoreType type, int slot) const {
    StoreBaseModel* store = getStoreBy(type);
    return store ? store->getObjectBy([slot](const StoreSlot& other) { return other.id == slot; }) : nullptr;
}

// A mystery shop counts as open only if it has a model and its time is still running. With an end
// time of 1000, this returns the mystery shop at server time 999 and `type` at 1000.
StoreType StoreManager::getOpenStore(StoreType type) const {
    const StoreType mystery = kindOf(type).mystery;
    const StoreBaseModel* store = getStoreBy(mystery);
    return store && store->getLeftTime() > 0 ? mystery : type;
}

// A mystery shop gets a dot while it has a free item that can still be bought. A common shop gets
// one only when its free refreshes are at their maximum and no more can be gained: 3 of 5 gives no
// dot, 5 of 5 does, and 0 of 0 doesn't. The model of `open` needs no null check, because
// getOpenStore() only returns another type if that model exists.
bool StoreManager::hasStoreRedDot(StoreType type) const {
    const StoreType open = getOpenStore(type);
    if (open != type)
        return getStoreBy(open)->getObjectBy(
            [](const StoreSlot& slot) { return slot.getPrice() <= 0 && !slot.isMaxTime(); });
    const StoreCommonModel* store = getCommonStore(type);
    return store && store->getFreeRefreshes() > 0 && !store->hasNextUpdate();
}

// ---------------------------------------------------------------- requests

namespace {

// Sets just the fields that the request type has, so one function serves purchases, refreshes and
// requests for items. A field under a name that isn't listed here is left unset without a compile
// error, so add a line when a new request needs one.
template <class Request>
void fill(Request& request, const StoreSlot& slot) {
    const auto type = static_cast<int>(slot.store);
    if constexpr (requires { request.set_shop_type(0); }) request.set_shop_type(type);
    if constexpr (requires { request.set_type(0); }) request.set_type(type);
    if constexpr (requires { request.set_order(0); }) request.set_order(slot.order);
    if constexpr (requires { request.set_index(0); }) request.set_index(slot.id);
    if constexpr (requires { request.set_pos(0); }) request.set_pos(slot.id);
    if constexpr (requires { request.set_award_id(0); }) request.set_award_id(slot.itemId);
    if constexpr (requires { request.set_item_id(0); }) request.set_item_id(slot.itemId);
    if constexpr (requires { request.set_price_type(0); }) request.set_price_type(slot.costId);
    if constexpr (requires { request.set_price_num(0); }) request.set_price_num(slot.cost);
}

// Calls `call` with two empty requests of a shop: the request for its items and the one for a purchase.
template <class F>
void withRequests(StoreType type, const F& call) {
    // Shops with messages of their own must be found by type first, because the second switch
    // would give them the messages of their group or of the common shops. `call` is compiled for
    // each pair, so it has to accept different message types.
    switch (type) {
        case StoreType::kArena: return call(msg::msgc12208(), msg::msgc12209());
        case StoreType::kArenaBaoge: return call(msg::msgc12206(), msg::msgc12207());
        case StoreType::kFamilyContribution: return call(msg::msgc12122(), msg::msgc12123());
        case StoreType::kFamilyLevel: return call(msg::msgc12142(), msg::msgc12143());
        case StoreType::kFamilyShare: return call(msg::msgc12144(), msg::msgc12145());
        case StoreType::kFamilyFight: return call(msg::msgc12157(), msg::msgc12158());
        default: break;
    }
    switch (kindOf(type).group) {
        case StoreGroup::kMystery: return call(msg::msgc11308(), msg::msgc11309());
        case StoreGroup::kBaoge: return call(msg::msgc11310(), msg::msgc11311());
        default: return call(msg::msgc11305(), msg::msgc11306());
    }
}

}  // namespace

void StoreManager::onGetStoreInfoRequest(StoreType type, bool quietly) {
    withRequests(type, [type, quietly](auto request, const auto&) {
        fill(request, {.store = type});
        quietly ? Socket::instance().send(request) : Socket::instance().sendAndLock(request);
    });
}

// Does nothing for a shop without a model; StoreTabs::openStore() requests the items of those. The
// shop stays outdated until the reply is merged, so calling this again before then sends another
// request.
void StoreManager::refreshExpiredStore(StoreType type) {
    const StoreBaseModel* store = getStoreBy(type);
    if (store && !store->isDataValid()) onGetStoreInfoRequest(type, true);
}

void StoreManager::refreshExpiredFamilyStores() {
    for (const auto& [type, store] : m_stores) {
        if (kindOf(type).group == StoreGroup::kFamily) refreshExpiredStore(type);
    }
}

void StoreManager::onBuyStoreItemRequest(const StoreSlot& slot) {
    const auto buy = [&slot](const auto&, auto request) {
        fill(request, slot);
        Socket::instance().sendAndLock(request);
    };
    // The lord's equipment has its own purchase message and is handled before withRequests(). The
    // 0 only fills the parameter that `buy` ignores.
    if (slot.store == StoreType::kHeroEquipShop) return buy(0, msg::msgc10609());
    withRequests(slot.store, buy);
}

void StoreManager::onRefreshCommonStoreRequest(StoreType type) {
    Socket::instance().sendAndLock<msg::msgc11307>([type](auto& request) { fill(request, {.store = type}); });
}

void StoreManager::onLeaveMysteryStoreRequest(StoreType type) {
    Socket::instance().sendAndLock<msg::msgc11312>([type](auto& request) { fill(request, {.store = type}); });
}

void StoreManager::onGetJinLianJifenStoreInfoRequest() { Socket::instance().send(msg::msgc11315()); }

void StoreManager::onBuyJinLianJifenStoreItemRequest(int slot) {
    Socket::instance().sendAndLock<msg::msgc11316>([slot](auto& request) { request.set_trench(slot); });
}

// ---------------------------------------------------------------- replies

StoreBaseModel* StoreManager::addStore(const StoreInfo& info) {
    StoreBaseModel* store = getStoreBy(info.type);
    if (!store) {
        auto made = createStore(info.type);
        if (!made) return nullptr;
        store = (m_stores[info.type] = std::move(made)).get();
    }
    store->updateInfo(info);
    return store;
}

void StoreManager::onInfo(const StoreInfo& info) {
    // The model must be updated before the observers are told, because the pages read the shop
    // from this manager during the notification.
    const StoreBaseModel* store = addStore(info);
    if (!store) return;
    // If the time of a mystery shop is already over, it isn't shown.
    if (kindOf(info.type).group == StoreGroup::kMystery && store->getLeftTime() == 0) return;
    notifyObservers(&StoreObserver::onGetStoreInfo, info.type);
    EventDispatcher::instance().dispatcher(store_state_changed);
}

void StoreManager::onPurchase(const StoreInfo& info) {
    if (!addStore(info)) return;
    // updateInfo() leaves out the favour of a purchase, so the old value is still stored here and
    // the difference can be reported. With 40 stored and 45 in the reply, the observers get a gain
    // of 5.
    if (info.favour) setFavour(info.type, *info.favour);
    notifyObservers(&StoreObserver::onBuyStoreItem, info.type, info.slots.front().id);
    EventDispatcher::instance().dispatcher(store_state_changed);
}

void StoreManager::setFavour(StoreType type, int favour) {
    StoreBaseModel* store = getStoreBy(type);
    if (!store) return;
    const int gained = favour - store->getFavour();
    store->setFavour(favour);
    if (gained != 0) notifyObservers(&StoreObserver::onFavourChange, type, gained);
}

void StoreManager::leaveMysteryStore(StoreType type) {
    StoreBaseModel* store = getStoreBy(type);
    if (!store) return;
    // An end time of 0 makes getOpenStore() return the common shop again. It also makes hasEnded()
    // false, so tick() doesn't close the shop again a second later.
    store->setEndTime(0);
    notifyObservers(&StoreObserver::onLeaveMysteryStore, type);
    // The server resets the favour of the common shop when the merchant leaves, so request its current value.
    for (const auto& [other, common] : m_stores) {
        if (other != type && kindOf(other).mystery == type) onGetStoreInfoRequest(other, true);
    }
    EventDispatcher::instance().dispatcher(store_state_changed);
}

// ---------------------------------------------------------------- time

void StoreManager::tick() {
    for (const auto& [type, store] : m_stores) {
        // endPeriods() has to be asked first. For a common shop it moves the end time on;
        // otherwise hasEnded() would be true and the shop would be closed like a mystery shop.
        // Nothing called in this loop may erase from m_stores, as that could invalidate the
        // iterator.
        if (store->endPeriods()) {
            notifyObservers(&StoreObserver::onStoreNewUpdateStart, type);
            EventDispatcher::instance().dispatcher(store_state_changed);
        } else if (store->hasEnded()) {
            leaveMysteryStore(type);
        }
    }
    notifyObservers(&StoreObserver::updateTime);
}

void StoreManager::onDayPassed() {
    for (const auto& [type, store] : m_stores) {
        // The price of a refresh depends on the paid refreshes of the day, so the count starts
        // again at 0 without a message.
        if (auto* common = dynamic_cast<StoreCommonModel*>(store.get())) common->resetPaidRefreshes();
    }
    if (getStoreBy(StoreType::kArena)) onGetStoreInfoRequest(StoreType::kArena, true);
}

void StoreManager::onGetFamilyBuildInfo() {
    for (const auto& [type, store] : m_stores) {
        // This sends no request itself. At the next tick endPeriods() reports the shop, and a page
        // that is shown then requests the items; a hidden page does so in show().
        if (auto* family = dynamic_cast<StoreFamilyModel*>(store.get())) family->setOld();
    }
}

// Removes the items of the legion's shops. StoreTabs requests them again when such a shop is opened.
void StoreManager::onGetFamilyInfoChange(bool) {
    // This destroys the models, so a pointer from getStoreBy() or getSlot() must not be kept
    // beyond the current call.
    std::erase_if(m_stores, [](const auto& entry) { return kindOf(entry.first).group == StoreGroup::kFamily; });
}
