/*
 * Holds the bag as a map from uid to item model and answers what the player owns, including
 * currencies that other managers keep. Pushes from the server fill or change the map, and after
 * that observers and global events are told. Requests to sell, use, combine or recycle are checked
 * here and sent, but they leave the map as it is; it changes with the next push. Recycling also
 * remembers the uids it has sent, because the replies are matched to them by their order.
 */
#include "Bag/DepotManager.h"

#include <algorithm>
#include <tuple>

#include "Beasts/GodBeastManager.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Item/Owned.h"
#include "Legion/FamilyManager.h"
#include "LegionWar/LegionMapManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "Treasures/FabaoManager.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "platform/Clock.h"
#include "proto/Bag.pb.h"
#include "proto/hero2.pb.h"
#include "shared/items/ItemIds.h"
#include "shared/lord/PlayerAttr.h"

namespace {

// For these types the amount owned is the number of entries that no hero wears, as counted by
// updateAloneCount(), and not the count inside an entry.
bool isAlone(ItemCommonType type) { return std::ranges::find(NeedAloneCountType, type) != NeedAloneCountType.end(); }

// Builds an ascending comparison of item pointers in which the first key that differs decides.
// Negated keys, such as `quality`, put the highest value first, and `unusable` puts usable items
// first because false sorts before true. Ending with `entryUid` leaves no ties, so the order of a
// list doesn't depend on the order of the map.
template <class... Key>
auto byKeys(Key... key) {
    return [key...](const auto& a, const auto& b) { return std::tuple(key(*a)...) < std::tuple(key(*b)...); };
}
const auto quality = [](const BaseItemModel& item) { return -item.getQuality(); };
const auto itemId = [](const BaseItemModel& item) { return item.getId(); };
const auto entryUid = [](const BaseItemModel& item) { return item.getUid(); };
const auto unusable = [](const BaseItemModel& item) { return !item.canUsed(); };
// The cast isn't checked, so this key may be used only for lists that hold nothing but fragments.
const auto product = [](const BaseItemModel& item) {
    return -static_cast<int>(static_cast<const SpallItemModel&>(item).getProductType());
};

void refuse(const char* key) { g_scene->handleErrorCode(key); }

// Runs once, while the globals are initialised. It only stores functions, which call instance()
// when they are used, so this step itself doesn't create the managers.
const bool tellsOwned = [] {
    Owned::count = [](int id) { return DepotManager::instance().getItemOrResCount(id); };
    Owned::uid = [](int id) { return DepotManager::instance().getUidByItemId(id); };
    Owned::exchangeGold = [] { GamePlayer::instance().checkGold({.nocheck = true, .nowarming = true}); };
    return true;
}();

}  // namespace

DepotManager::DepotManager() {
    listen(equip_init, [this](const msg::msgs10600* push) { onGetBagData(*push); });
    listen(equip_changed, [this](const msg::msgs10601* push) { onGetBagDataChange(*push); });
    listenReply(&DepotManager::onSellItemResp);
    listenReply(&DepotManager::onUseItemResp);
    listenReply(&DepotManager::onSynthesizeSpallResp);
    listenReply(&DepotManager::onRecieveWarmingReply);
    listen(&DepotManager::onSellItemNewReply);
    listen(&DepotManager::onSellItemsNewReply);
    listenReply(&DepotManager::onReceiveUniversalStoreItemsReply);
    listenReply(&DepotManager::onReceiveUniversalStoreItemInfoReply);
}

// ---------------------------------------------------------------- messages with the bag

DepotManager::ItemPtr DepotManager::makeModel(const msg::msgbagitem& record) const {
    // EquipManager must know a piece of equipment before its record is handled here; otherwise the
    // model is made from the record alone.
    if (const Equip* equip = EquipManager::instance().getEquip(record.id())) return equip->getItem();
    return createItemModel(record);
}

void DepotManager::updateAloneCount() {
    // Counts from scratch, because entries can vanish, change their type or be worn. Three entries
    // with the same id, one of them worn by a hero, give 2.
    m_aloneNums.clear();
    for (const auto& [id, item] : m_items) {
        if (isAlone(item->getType()) && item->getEquipCardId() == 0) ++m_aloneNums[item->getId()];
    }
}

void DepotManager::onGetBagData(const msg::msgs10600& push) {
    // This push holds the whole bag, so entries that it doesn't mention must disappear.
    m_items.clear();
    for (const auto& record : push.bag_item_list()) {
        if (record.num() > 0) m_items[record.id()] = makeModel(record);
    }
    // Must come before the notifications below, because observers may ask for counts at once.
    updateAloneCount();
    // The server won't reply to requests of an earlier connection.
    m_batch.clear();
    m_succeeded.clear();
    notifyObservers(&DepotObserver::loadData);
    notifyObservers(&DepotObserver::itemUpdate, RewardList());  // views override itemUpdate(), not loadData()
    EventDispatcher::instance().dispatcher(owned_changed);
    EventDispatcher::instance().dispatcher(bag_changed);
    EventDispatcher::instance().dispatcher(item_CZK_changed);
    EventDispatcher::instance().dispatcher(item_zml_changed, getItemCount(kRecruitToken));
}

void DepotManager::onGetBagDataChange(const msg::msgs10601& push) {
    RewardList gains;
    std::string tips;
    bool isGain = false, hasTokens = false, hasAlone = false;
    for (const auto& record : push.bag_item_list()) {
        const auto held = m_items.find(record.id());
        const bool isHeld = held != m_items.end();
        // A record for a held entry may leave out the type id, and then the id of the present
        // model counts. It is read before the map changes, because the entry may be erased below.
        const int id = isHeld && !record.has_type_id() ? held->second->getId() : static_cast<int>(record.type_id());
        // The record carries the new total, not the change. With 5 held, a total of 8 gives 3, a
        // total of 2 gives -3, and a total of 0 gives -5 and removes the entry.
        const int64_t diff = record.num() - (isHeld ? held->second->getCount() : 0);
        // An entry that is neither held nor filled needs no model and no event.
        if (!isHeld && record.num() <= 0) continue;
        // If the entry turns into another item under the same uid, a higher total isn't reported
        // as a gain.
        if (diff > 0 && (!isHeld || held->second->getId() == id)) gains.emplace_back(id, diff);
        if (diff != 0) {
            // One colour serves for the whole tip, so the last record with a difference decides
            // it.
            isGain = diff > 0;
            tips += (isGain ? "+" : "") + std::to_string(diff) + " " + ItemUtil::getName(id) + "\n";
        }
        // An entry of the same type is updated in place, so that pointers to its model, for
        // example those in views, show the new values. `held` is invalid after the erase, which is
        // why the code below works with `id`.
        if (!isHeld)
            m_items[record.id()] = makeModel(record);
        else if (record.num() <= 0)
            m_items.erase(held);
        else if (ItemUtil::getType(id) != held->second->getType())
            held->second = makeModel(record);  // the item has become an item of another type
        else
            held->second->updateInfo(record);
        const ItemCommonType type = ItemUtil::getType(id);
        hasTokens |= id == kRecruitToken;
        hasAlone |= isAlone(type);
        // Sent from within the loop, when later records of the push aren't applied yet and the
        // counts of single entries aren't renewed.
        if (id == ItemId::kTurntableTicket || type == ItemCommonType::kChongZhiKa)
            EventDispatcher::instance().dispatcher(item_CZK_changed);
    }
    if (!tips.empty() && g_setting.isVerbose && g_scene) {
        // Removes the line break after the last entry.
        tips.pop_back();
        g_scene->showMoneyTips(tips, isGain ? "A2" : "R0", 1.5f);
    }
    // The recount walks the whole bag, so it is done once per push and only if such a type
    // occurred, but before the observers can ask for counts.
    if (hasAlone) updateAloneCount();
    notifyObservers(&DepotObserver::itemUpdate, gains);
    EventDispatcher::instance().dispatcher(owned_changed);
    EventDispatcher::instance().dispatcher(bag_changed);
    if (hasTokens) EventDispatcher::instance().dispatcher(item_zml_changed, getItemCount(kRecruitToken));
}

// ---------------------------------------------------------------- counts

int64_t DepotManager::getItemCount(int id) const {
    // Relies on one stack per id: the count comes from the first entry found, and further entries
    // with this id aren't added.
    const ItemPtr item = getItem(id);
    return item ? item->getCount() : 0;
}

int64_t DepotManager::getItemOrResCount(int id) const {
    // The order of the tests matters: these two ids are kept by other managers and must be caught
    // before the type decides. After them come currencies, then types counted by entries, then
    // ordinary stacks.
    if (id == kFamilyFunds) return FamilyManager::instance().getMyFamilyFunds();
    if (id == kLegionIronOreItemId) return legionWar().getRes(LegionMapResType::kOre);
    const ItemCommonType type = ItemUtil::getType(id);
    if (type == ItemCommonType::kGameRes) {
        // A currency without a matching player attribute counts as 0.
        const auto attr = attrOfCurrency(id);
        return attr ? GamePlayer::instance().getPlayerAttrWithType(*attr) : 0;
    }
    if (isAlone(type)) return valueIn(m_aloneNums, id);
    // If equipment gets this far, it counts as 0 instead of with the count of some entry.
    return type == ItemCommonType::kEquip ? 0 : getItemCount(id);
}

DepotManager::Enough DepotManager::isItemOrResEnough(int id, int64_t count) const {
    return {getItemOrResCount(id) >= count, ItemUtil::getLackError(id)};
}

bool DepotManager::getItemOrResEnought(const RewardList& costs, bool showTip) const {
    // Each cost is compared with the full amount owned, so the list should name an id only once.
    // The first cost that is lacking ends the check, and the tip names just that one. An empty
    // list is affordable.
    for (const RewardItem& cost : costs) {
        if (isItemOrResEnough(cost.id, cost.count)) continue;
        if (showTip) g_scene->showTips(Serialize::format("depot_itemLack", ItemUtil::getName(cost.id)));
        return false;
    }
    return true;
}

// ---------------------------------------------------------------- search

DepotManager::ItemPtr DepotManager::getItem(int id) const {
    // The map is keyed by uid, so a search by item id has to walk through the entries. If several
    // have this id, any of them may be the result, and callers that need them all use
    // getItemList().
    const auto found = std::ranges::find_if(m_items, [id](const auto& entry) { return entry.second->getId() == id; });
    return found == m_items.end() ? nullptr : found->second;
}

DepotManager::ItemPtr DepotManager::getItemByUid(int64_t id) const { return valueIn(m_items, id); }

int64_t DepotManager::getUidByItemId(int id) const {
    const ItemPtr item = getItem(id);
    return item ? item->getUid() : 0;
}

DepotManager::ItemList DepotManager::getItemList(int id) const {
    ItemList list;
    for (const auto& [key, item] : m_items) {
        if (item->getId() == id) list.push_back(item);
    }
    return list;
}

DepotManager::ItemList DepotManager::getItemListByType(ItemCommonType type) const {
    ItemList list;
    for (const auto& [key, item] : m_items) {
        if (item->checkCommonType(type)) list.push_back(item);
    }
    return list;
}

DepotManager::ItemList DepotManager::getItemListByTypeList(const std::vector<ItemCommonType>& types) const {
    ItemList list;
    for (const auto& [key, item] : m_items) {
        // Leaves out hidden items, which getItemListByType() does not.
        if (std::ranges::find(types, item->getType()) != types.end() && item->isVisible()) list.push_back(item);
    }
    std::ranges::sort(list, byKeys(unusable, quality, itemId, entryUid));
    return list;
}

DepotManager::ItemList DepotManager::getPropsItemList() const {
    using enum ItemCommonType;
    return getItemListByTypeList({kSkin, kProps, kPropPack, kSpecialItem, kWarfare, kTeQuanKa, kChongZhiKa});
}

DepotManager::ItemList DepotManager::getPropsItemListForInScription() const {
    return getItemListByTypeList({ItemCommonType::kInscription});
}

DepotManager::ItemList DepotManager::getSpallItemList() const {
    ItemList list = getItemListByType(ItemCommonType::kSpall);
    std::ranges::sort(list, byKeys(unusable, product, quality, itemId, entryUid));
    return list;
}

DepotManager::ItemList DepotManager::getAnimalSpallItemList() const {
    ItemList list = getItemListByType(ItemCommonType::kSpall);
    // Souls of beasts share the type of the other fragments, so they can only be told apart by
    // their id.
    std::erase_if(list, [](const ItemPtr& item) { return !ItemUtil::isAnimalSpall(item->getId()); });
    std::ranges::sort(list, byKeys(quality, [](const BaseItemModel& item) { return -item.getId(); }));
    return list;
}

std::vector<DepotManager::Choice> DepotManager::getItemListByFilter(const Filter& freeUnits, Order order) const {
    std::vector<Choice> choices;
    for (const auto& [key, item] : m_items) {
        // The filter returns a number of units, not a yes or no: with 2 free units of a stack of
        // 5, the choice carries 2, and 0 or less leaves the item out.
        if (const int64_t free = freeUnits(*item); free > 0) choices.push_back({item, free});
    }
    if (!order) {
        // The default order puts the lowest quality first, then the lower id, then the higher uid.
        order = [](const BaseItemModel& a, const BaseItemModel& b) {
            return std::tuple(a.getQuality(), a.getId(), -a.getUid()) <
                   std::tuple(b.getQuality(), b.getId(), -b.getUid());
        };
    }
    // Stable, because an order given by the caller may treat different items as equal; they then
    // keep the order of the map.
    std::ranges::stable_sort(choices, [&order](const Choice& a, const Choice& b) { return order(*a.item, *b.item); });
    return choices;
}

std::vector<DepotManager::Choice> DepotManager::getItemIdsListByFilter(const Filter& freeUnits, Order order) const {
    std::vector<Choice> units;
    for (const Choice& choice : getItemListByFilter(freeUnits, std::move(order))) {
        // Splits a stack into rows of one unit, numbered downwards: 3 free units give rows
        // numbered 3, 2 and 1 that share the same item.
        for (int i = static_cast<int>(choice.free); i > 0; --i) units.push_back({choice.item, 1, i});
    }
    return units;
}

// ---------------------------------------------------------------- selling, using, combining

void DepotManager::loadData() { Socket::instance().send(msg::msgc10600()); }

void DepotManager::sellItem(int64_t id, int64_t count) {
    const ItemPtr item = getItemByUid(id);
    // Unlike useItem(), a count below 1 is refused here and not raised to 1. Nothing is sent in
    // that case.
    if (!item || count < 1 || count > item->getCount()) return refuse("invalidAction");
    using enum ItemCommonType;
    const ItemCommonType type = item->getType();
    // For equipment and kFaBao the entry in the bag isn't enough: the manager of that type must
    // know the uid too.
    const bool canSell = type == kProps || type == kSpall || type == kSkin ||
                         (type == kEquip && EquipManager::instance().getEquip(id)) ||
                         (type == kFaBao && FabaoManager::instance().getFabao(id));
    if (!canSell) return refuse("invalidAction");
    msg::msgc10602 request;
    request.set_id(id);
    request.set_num(count);
    Socket::instance().sendAndLock(request);
}

void DepotManager::onSellItemResp(const msg::msgs10602& reply) {
    RewardList proceeds;
    // Two parallel lists form the pairs, so the shorter one sets the limit. Money types for which
    // no item id is found are left out.
    for (int i = 0; i < std::min(reply.money_type_size(), reply.money_num_size()); ++i) {
        const int currency = ItemUtil::getItemIdByMoneyType(reply.money_type(i));
        if (currency > 0) proceeds.emplace_back(currency, reply.money_num(i));
    }
    notifyObservers(&DepotObserver::sellItem, proceeds);
}

void DepotManager::useItem(int64_t id, int64_t count, int chosenId) {
    using enum ItemCommonType;
    // A count of 0 or less means one unit, so callers needn't give a number for a single item.
    count = std::max<int64_t>(1, count);
    const ItemPtr item = getItemByUid(id);
    const std::vector<ItemCommonType> usable{kTeQuanKa,    kSkin,   kProps,   kPropPack,
                                             kSpecialItem, kHammer, kWarfare, kChongZhiKa};
    if (!item || count > item->getCount() || std::ranges::find(usable, item->getType()) == usable.end())
        return refuse("invalidAction");
    msg::msgc10603 request;
    request.set_id(id);
    request.set_num(count);
    request.set_type_id(chosenId);
    Socket::instance().sendAndLock(request);
}

void DepotManager::onUseItemResp(const msg::msgs10603& reply) {
    RewardList gains;
    // Serves both pairs of parallel lists in the reply, items and resources, and joins them into
    // one reward list. Entries with a count of 0 are dropped, so the list can be empty although
    // the use succeeded.
    const auto add = [&gains](const auto& ids, const auto& counts) {
        for (int i = 0; i < std::min(ids.size(), counts.size()); ++i) {
            if (counts[i] > 0) gains.emplace_back(ids[i], counts[i]);
        }
    };
    add(reply.get_item_id(), reply.get_item_num());
    add(reply.resource_type(), reply.resource_num());
    notifyObservers(&DepotObserver::useItem, gains);
}

// For a beast that the player lacks, this is the price of making it; for one he has, it is the
// share of this soul in the cost of the star upgrade. An unknown beast, missing star data or a
// cost without this soul gives 0.
static int64_t getSoulNeed(int soulId) {
    const GameBeast* beast = GodBeastManager::instance().getBeast(beastOfSoul(soulId));
    if (!beast) return 0;
    if (!GodBeastManager::instance().isHaveBeast(beast->getId())) return beast->getMadeNeedNum();
    const GameBeastStar* star = beast->getStar();
    const auto* cost = star ? findIn(star->getUpNeed(), soulId, &std::pair<int, int>::first) : nullptr;
    return cost ? cost->second : 0;
}

int64_t DepotManager::getSpallNeed(int spallId) {
    // Must come first, because souls take their need from the beast and not from the target tables
    // used below.
    if (ItemUtil::isAnimalSpall(spallId)) return getSoulNeed(spallId);
    const ItemPairs* target = ItemUtil::getTargetInfo(spallId);
    const ItemPairs* cost = ItemUtil::getTargetCost(spallId);
    if (!target || target->empty() || !cost || cost->empty()) return 0;
    const int made = target->front().first;
    const HeroManager& heroes = HeroManager::instance();
    // The same fragments serve two purposes: they bring a hero whom the player lacks, at the
    // combining cost, or raise the star of one he has, at a price that the hero itself knows.
    return heroes.isGotHero(made) ? heroes.getAllHero().at(made)->getStarPieces() : cost->front().second;
}

void DepotManager::synthesizeSpall(int64_t id, int64_t count) {
    const auto spall = std::dynamic_pointer_cast<SpallItemModel>(getItemByUid(id));
    // Fragments of a hero whom the player already has can't be combined again; other fragments can
    // be, however often.
    if (!spall || (spall->isHeroSpall() && spall->isTargetOwned())) return refuse("invalidAction");
    // `count` is the number of products, but the message carries fragments. At a cost of 10, a
    // count of 2 needs 20, so with 15 fragments it is refused. The test for 0 also catches
    // fragments that have no cost.
    const int64_t used = spall->getSynthesizeCost() * std::max<int64_t>(1, count);
    if (used <= 0 || used > spall->getCount()) return refuse("spallLack");
    msg::msgc10604 request;
    // The request names the fragments by their type id, so the uid stays 0.
    request.set_id(0);
    request.set_target_id(spall->getId());
    request.set_use_num(used);
    Socket::instance().sendAndLock(request);
}

void DepotManager::onSynthesizeSpallResp(const msg::msgs10604& reply) {
    notifyObservers(&DepotObserver::synthesizeSpall, rewardsOf(reply.get_item()));
}

void DepotManager::onRecieveWarmingReply(const msg::msgs10605&) { notifyObservers(&DepotObserver::onRecieveWarming); }

void DepotManager::onBuyItemInUniversalStoreRequest(int storeType, int goodsIndex) {
    msg::msgc10607 request;
    request.set_buy_type(storeType);
    request.set_buy_index(goodsIndex);
    // A purchase goes out with sendAndLock(), like selling and using, while the mere query for a
    // store's goods uses send().
    Socket::instance().sendAndLock(request);
}
void DepotManager::onReceiveUniversalStoreItemsReply(const msg::msgs10607& reply) {
    notifyObservers(&DepotObserver::onReceiveUniversalStorePurchaseResult, reply);
}
void DepotManager::onGetUniversalStoreItemInfoRequest(int storeType) {
    msg::msgc10608 request;
    request.set_buy_type(storeType);
    Socket::instance().send(request);
}
void DepotManager::onReceiveUniversalStoreItemInfoReply(const msg::msgs10608& reply) {
    notifyObservers(&DepotObserver::onReceiveUniversalStoreItemInfo, reply);
}

// ---------------------------------------------------------------- rebirth and decomposition

namespace {
// These numbers are sent as the type of msgc10442 and compared with the type in its reply, so they
// belong to the protocol and can't be renumbered here.
enum Operation {
    kNoOperation = 0,
    kEquipReborn = 1,
    kFabaoReborn = 2,
    kFabaoSell = 3,
    kLordEquipSell = 5,
    kRuneSell = 6,
    kMinWen = 7,
    kTacticsSell = 8
};

// Translates a wish into the code for this item. Rebirth depends on canReborn() and knows two
// codes, one for kFaBao and one for everything else. Otherwise the type alone decides, and a type
// without a case, such as kEquip, gives kNoOperation, so that the caller skips the unit.
Operation operationOf(const BaseItemModel& item, ItemOperation wanted) {
    const ItemCommonType type = item.getType();
    if (wanted == ItemOperation::kReborn)
        return !item.canReborn() ? kNoOperation : type == ItemCommonType::kFaBao ? kFabaoReborn : kEquipReborn;
    switch (type) {
        case ItemCommonType::kFaBao: return kFabaoSell;
        case ItemCommonType::kLordEquip: return kLordEquipSell;
        case ItemCommonType::kInscription: return kMinWen;
        case ItemCommonType::kRune: return kRuneSell;
        case ItemCommonType::kTactics: return kTacticsSell;
        default: return kNoOperation;
    }
}
}  // namespace

// A batch blocks new ones while replies are due, but not forever: if Clock::now() has advanced by
// 15000 since the last step, it counts as abandoned. Each reply restarts this time, so a long
// batch isn't cut off while it makes progress.
bool DepotManager::isRecycling() const {
    constexpr int64_t kPatience = 15000;
    return !m_batch.empty() && Clock::now() - m_batchTime < kPatience;
}

void DepotManager::onSellItemNewRequest(const std::vector<Unit>& units, std::optional<ItemOperation> operation) {
    // Two batches must not overlap, because the replies are matched by order alone and would be
    // credited to the wrong uids.
    if (units.empty() || isRecycling()) return;
    m_batch.clear();
    m_succeeded.clear();
    m_batchTime = Clock::now();
    // Without an operation, one message carries all units with their counts and gets one reply.
    // With an operation, each unit needs its own message, which has no field set for the count.
    if (!operation) {
        msg::msgc10606 request;
        for (const Unit& unit : units) {
            request.add_item_id(unit.uid);
            request.add_item_count(unit.count);
            m_batch.push_back(unit.uid);
        }
        return Socket::instance().send(request);
    }
    std::vector<msg::msgc10442> requests;
    for (const Unit& unit : units) {
        const ItemPtr item = getItemByUid(unit.uid);
        const Operation code = item ? operationOf(*item, *operation) : kNoOperation;
        // A skipped unit must not enter m_batch either. The batch and the requests need the same
        // length and order, or the replies would be matched to the wrong units.
        if (code == kNoOperation) continue;
        requests.emplace_back().set_item_id(unit.uid);
        requests.back().set_type(code);
        m_batch.push_back(unit.uid);
    }
    // m_batch is empty as well in this case, so isRecycling() stays false and the player can try
    // again at once.
    if (requests.empty()) return refuse("invalidAction");
    for (const auto& request : requests) Socket::instance().send(request);
}

// The server replies in the order of the requests.
void DepotManager::endBatchStep(bool succeeded, size_t steps) {
    m_batchTime = Clock::now();
    // Keeps `end` inside the batch if a reply arrives when nothing is pending any more, for
    // example after a new connection has cleared it.
    steps = std::min(steps, m_batch.size());
    const auto end = m_batch.begin() + static_cast<ptrdiff_t>(steps);
    // If the units A, B and C are sent and B is refused, A and C are collected, and observers hear
    // of both together after the third reply. If all are refused, they hear nothing.
    if (succeeded) m_succeeded.insert(m_succeeded.end(), m_batch.begin(), end);
    m_batch.erase(m_batch.begin(), end);
    // The list is emptied before the observers run, so that one of them can start the next batch
    // from its callback.
    if (m_batch.empty() && !m_succeeded.empty())
        notifyObservers(&DepotObserver::onSellItemNew, std::exchange(m_succeeded, {}));
}

void DepotManager::onSellItemNewReply(const msg::msgs10442& reply) {
    // A refusal must also take its unit off the batch, or every later reply would be credited to
    // the unit before its own.
    if (isRefused(reply)) return endBatchStep(false, 1);
    // The type of the operation decides which counter a reply may change: kEquipReborn only the
    // one for equipment, kFabaoReborn only the other, kFabaoSell neither. getRecycleCost() takes
    // the next price from these counters.
    if (reply.type() != kFabaoReborn && reply.type() != kFabaoSell && reply.has_equip_reborn_num())
        m_equipRebornNum = Number::toCount(reply.equip_reborn_num());
    if (reply.type() != kEquipReborn && reply.type() != kFabaoSell && reply.has_jewelry_reborn_num())
        m_fabaoRebornNum = Number::toCount(reply.jewelry_reborn_num());
    if (reply.type() == kRuneSell) g_scene->showReward(rewardsOf(reply.reward_list()));
    endBatchStep(true, 1);
}

// The single reply stands for the whole message, so all its units succeed or fail together.
void DepotManager::onSellItemsNewReply(const msg::msgs10606& reply) { endBatchStep(!isRefused(reply), m_batch.size()); }

int DepotManager::getRecycleCost(RecycleTargetType target, RecycleType type) const {
    const auto row = RecoveryConfig::of(type, target);
    if (!row) return 0;
    // Number of the coming rebirth, from 1: after 2 rebirths it is 3. It stays 0 for the other
    // ways of recycling, which have no counter here.
    int next = 0;
    if (type == RecycleType::kReborn && target == RecycleTargetType::kHero) {
        if (HeroManager::instance().isHeroResetFree()) return 0;
        next = HeroManager::instance().getHeroResetTimes() + 1;
    } else if (type == RecycleType::kReborn) {
        next = (target == RecycleTargetType::kEquip ? m_equipRebornNum : m_fabaoRebornNum) + 1;
    }
    // Joins the two lists of the config into steps sorted by number, so that the last one is the
    // highest whatever the order in the table. Surplus entries of the longer list are ignored.
    std::map<int, int> steps;
    for (size_t i = 0; i < std::min(row->times.size(), row->price.size()); ++i) steps[row->times[i]] = row->price[i];
    if (steps.empty() || steps.rbegin()->first <= 0) return 0;
    // A number without its own step gets the price of the highest step, even if it lies in a gap.
    // With the times 1, 2, 3 and the prices 0, 50, 100, the second rebirth costs 50 and the fifth
    // 100.
    const auto step = steps.find(next);
    return step == steps.end() ? steps.rbegin()->second : step->second;
}
