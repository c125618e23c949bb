#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <vector>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "contests/Ladder.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "items/Purchases.h"
#include "legion/Legions.h"
#include "platform/Random.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Shop.pb.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/StoreTables.h"
#include "shared/items/StoreTypes.h"
#include "shared/legion/FamilyTables.h"
#include "shared/legion/FamilyTypes.h"

// The shops. Each shop has slots with offers. Most shops share the code for drawing offers and selling them.

namespace {

using namespace ShopError;

struct Offer {
    int index = 0, order = 0, itemId = 0;
    int64_t count = 0;
    int costId = 0;
    int64_t cost = 0;
    int discount = 10;
    int limit = 1;  // purchases until the offer is sold out; 0: no limit
    int bought = 0;
    int favour = 0;  // favour with the mystery merchant that the player gets for buying it
    FIELDS(index, order, itemId, count, costId, cost, discount, limit, bought, favour);
};
using Offers = std::vector<Offer>;

// ---------------------------------------------------------------- offers

// The tables of the shops have different names for the same columns.
template <class Row>
Offer offerOf(const Row& row, int index) {
    Offer offer{.index = index, .order = row.id, .itemId = row.item_id};
    auto terms = std::tie(offer.count, offer.costId, offer.cost);
    if constexpr (requires { row.cost_count; }) {
        terms = std::tuple(row.count, row.cost_id, row.cost_count);
    } else if constexpr (requires { row.price_num; }) {
        terms = std::tuple(row.item_num, row.price_id, row.price_num);
        offer.limit = row.buy_times;
    } else {
        terms = std::tuple(row.item_num, row.money_id, row.price.front());
        offer.limit = row.num;
    }
    if constexpr (requires { row.discount; }) {
        if (row.discount > 0) offer.discount = row.discount;
    }
    if constexpr (requires { row.favour; }) offer.favour = row.favour;
    return offer;
}

// Returns the new offer of a row, with the number of purchases from the old one. If the row contains another item now,
// the player hasn't bought this one yet.
Offer continued(const Offer& old, Offer offer) {
    offer.bought = offer.itemId == old.itemId ? old.bought : 0;
    return offer;
}

// The client finds the goods of some of these shops by their index, which is the id of the row.
template <class Row>
Offers allOf() {
    Offers offers;
    for (const Row& row : Row::rows()) offers.push_back(offerOf(row, row.id));
    return offers;
}

// Returns a random number up to 1. It tends to be closer to 1 for a greater weight.
double drawLot(int weight) { return std::pow(std::uniform_real_distribution<>()(randomSource()), 1.0 / weight); }

// Draws `count` goods of a table. Goods with a greater weight are more likely.
template <class Row>
Offers drawFrom(const std::vector<Row>& rows, size_t count) {
    std::vector<std::pair<double, const Row*>> lots;
    for (const Row& row : rows) {
        int weight = 0;
        if constexpr (requires { row.weight; })
            weight = row.weight;
        else
            weight = row.arise_weight;
        if (weight > 0 && ItemConfig::find(row.item_id)) lots.emplace_back(drawLot(weight), &row);
    }
    std::ranges::sort(lots, std::greater());
    Offers offers;
    for (size_t i = 0; i < std::min(count, lots.size()); ++i)
        offers.push_back(offerOf(*lots[i].second, static_cast<int>(i) + 1));
    return offers;
}

constexpr auto kPlaces = FamilyPrerogativeType::kStoreContrbSlotNum;
// Returns the number of slots in the contribution, shared and military shops of a legion at the highest level of the
// shop building.
size_t legionPlaces() {
    double max = 0;
    for (const LegionBuildingConfig& row : LegionBuildingConfig::rows())
        max = std::max(max, row.getPrerogative(kPlaces));
    return static_cast<size_t>(max);
}

Offers drawFor(StoreType type) {
    constexpr size_t kCommon = 8, kMystery = 6;
    switch (type) {
        case StoreType::kZhangong: return drawFrom(MeritStoreConfig::rows(), kCommon);
        case StoreType::kJianghun: return drawFrom(JStoreConfig::rows(), kCommon);
        case StoreType::kJifen: return drawFrom(BudoScoreConfig::rows(), kCommon);
        case StoreType::kAnimalShop: return drawFrom(MythicalAnimalsStoreConfig::rows(), kCommon);
        case StoreType::kBattlefieldShop: return drawFrom(RelicStoreConfig::rows(), kCommon);
        case StoreType::kJifenMystery: return drawFrom(BudoSecretStoreConfig::rows(), kMystery);
        case StoreType::kAnimalMystery: return drawFrom(MythicalAnimalSecretStoreConfig::rows(), kMystery);
        case StoreType::kZhangongMystery:
        case StoreType::kJianghunMystery: return drawFrom(JSecretStoreConfig::rows(), kMystery);
        case StoreType::kJianghunBaoge: return allOf<JRareStoreConfig>();
        case StoreType::kRankBaoge: return allOf<OfficeStoreConfig>();
        case StoreType::kMingWangBaoge: return allOf<PrestigeConfig>();
        case StoreType::kArena: return allOf<ArenaCommonShopConfig>();
        case StoreType::kArenaBaoge: {
            Offers once = allOf<ArenaFirstShopConfig>();
            for (Offer& offer : once) offer.limit = 1;
            return once;
        }
        case StoreType::kFamilyContribution: return drawFrom(ContributionShopConfig::rows(), legionPlaces());
        case StoreType::kFamilyShare: return drawFrom(CommonShopConfig::rows(), legionPlaces());
        case StoreType::kFamilyLevel: return allOf<LevelShopConfig>();
        case StoreType::kFamilyFight: return drawFrom(MilitaryShopConfig::rows(), legionPlaces());
        default: return {};
    }
}

struct Shop {
    Offers offers;
    int64_t drawn = -1;  // number of the two-hour period or day in which the offers were drawn
    int64_t end = 0;     // when the mystery merchant leaves; only for mystery shops
    int free = 3, paid = 0, favour = 0, total = 0;
    int64_t day = 0;  // day for which `paid` counts
    FIELDS(offers, drawn, end, free, paid, favour, total, day);
};

// The client reads a part of these goods from the table, so an offer must not differ from its row.
template <class Row>
void readAgain(Offers& offers) {
    for (Offer& offer : offers) {
        const auto row = Row::find(offer.order);
        if (row) offer = continued(offer, offerOf(*row, offer.index));
    }
}

struct Shops {
    std::map<StoreType, Shop> all;
    SAVED_AS("Shops", all);
    void fitTables() {
        for (auto& [type, shop] : all) {
            if (type == StoreType::kFamilyContribution) readAgain<ContributionShopConfig>(shop.offers);
            if (type == StoreType::kFamilyLevel) readAgain<LevelShopConfig>(shop.offers);
            if (type == StoreType::kFamilyFight) readAgain<MilitaryShopConfig>(shop.offers);
            // The pavilions (宝阁) and the shops of the arena always offer all goods of their tables.
            const StoreGroup group = kindOf(type).group;
            if (group != StoreGroup::kBaoge && group != StoreGroup::kArenaShop) continue;
            const Offers old = std::exchange(shop.offers, drawFor(type));
            for (Offer& offer : shop.offers) {
                if (const Offer* known = findIn(old, offer.order, &Offer::order)) offer = continued(*known, offer);
            }
        }
    }
};

// The shop that all members of a legion share: what one member buys is missing for the others.
struct SharedShops {
    std::map<int64_t, Shop> all;  // by legion id
    SAVED_AS("SharedShops", all);
    void fitTables() {
        for (auto& [legion, shop] : all) readAgain<CommonShopConfig>(shop.offers);
    }
};
Shop& stockOf(Peer& peer, StoreType type) {
    const LegionState* legion = type == StoreType::kFamilyShare ? legionOf(peer) : nullptr;
    return legion ? World::instance().states.get<SharedShops>().all[legion->id] : peer.role().state<Shops>().all[type];
}

constexpr int64_t kPeriod = 2 * 3600;
constexpr int kMaxFree = 5;

// True for shops that change their offers every two hours, and when the player refreshes them.
bool renews(StoreType type) { return kindOf(type).group == StoreGroup::kCommon; }

// Returns the favour at which the mystery merchant comes.
int favourLimit(Peer& peer, StoreType type) {
    const auto limits = kindOf(type).limits;
    return limits ? limits(static_cast<int>(attrOf(peer, PlayerAttr::level))).now : std::numeric_limits<int>::max();
}

// Returns the current day of a shop whose purchases are reset daily, or 0 for other shops. The day of the legion's
// shops begins at 21:30, that of the arena's shop at midnight.
int64_t dayOf(StoreType type) {
    constexpr int64_t kEvening = 2 * 3600 + 1800;  // the time from 21:30 to midnight
    const bool isLegions = kindOf(type).group == StoreGroup::kFamily;
    return isLegions ? serverDay(now() + kEvening) : type == StoreType::kArena ? serverDayNow() : 0;
}

Shop& shopOf(Peer& peer, StoreType type) {
    Shop& shop = stockOf(peer, type);
    const int64_t day = dayOf(type), period = renews(type) ? now() / kPeriod : day;
    if (day > 0 && shop.drawn != day) shop = {};
    if (std::exchange(shop.day, serverDayNow()) != serverDayNow()) shop.paid = 0;
    // The favour that has brought a merchant is reset when he has left.
    const bool isFull = shop.favour >= favourLimit(peer, type);
    if (isFull && peer.role().state<Shops>().all[kindOf(type).mystery].end <= now()) shop.favour = 0;
    if (shop.drawn == period) return shop;
    if (shop.drawn >= 0) shop.free = static_cast<int>(std::min<int64_t>(kMaxFree, shop.free + period - shop.drawn));
    shop.drawn = period;
    shop.offers = drawFor(type);
    return shop;
}

// ---------------------------------------------------------------- sending and selling

template <class Slot>
void describe(const Offer& offer, Slot& out) {
    out.set_index(offer.index);
    out.set_buy_times(offer.bought);
    if constexpr (requires { out.set_order(0); }) out.set_order(offer.order);
    if constexpr (requires { out.set_award_id(0); }) out.set_award_id(offer.itemId);
    if constexpr (requires { out.set_item_id(0); }) out.set_item_id(offer.itemId);
    if constexpr (requires { out.set_count(0); }) out.set_count(static_cast<int>(offer.count));
    if constexpr (requires { out.set_item_num(0); }) out.set_item_num(static_cast<int>(offer.count));
    if constexpr (requires { out.set_cost_id(0); }) out.set_cost_id(offer.costId);
    if constexpr (requires { out.set_cost_count(0); }) out.set_cost_count(offer.cost);
    if constexpr (requires { out.set_discount(0); }) out.set_discount(offer.discount);
}

template <class Reply>
void describe(StoreType type, const Shop& shop, const Offers& offers, Reply& reply) {
    if constexpr (requires { reply.set_shop_type(0); }) reply.set_shop_type(static_cast<int>(type));
    if constexpr (requires { reply.set_type(0); }) reply.set_type(static_cast<int>(type));
    if constexpr (requires { reply.set_favour(0); }) reply.set_favour(shop.favour);
    if constexpr (requires { reply.set_last_time(0); }) reply.set_last_time(shop.end);
    if constexpr (requires { reply.set_shop_buy_times(0); }) reply.set_shop_buy_times(shop.total);
    if constexpr (requires { reply.set_refresh_interval(0); }) {
        reply.set_refresh_interval(kPeriod);
        reply.set_refresh_time(shop.free);
        reply.set_refresh_max_time(kMaxFree);
        reply.set_gold_refresh_time(shop.paid);
    }
    for (const Offer& offer : offers) {
        if constexpr (requires { reply.add_queue_list(); })
            describe(offer, *reply.add_queue_list());
        else
            describe(offer, *reply.add_shop_item_list());
    }
}

template <class Reply>
void tell(Peer& peer, StoreType type) {
    Reply reply;
    const Shop& shop = shopOf(peer, type);
    describe(type, shop, shop.offers, reply);
    peer.send(reply);
}

// Returns false if the lord can't buy the offer yet, for example because his level is too low.
bool isAllowed(Peer& peer, StoreType type, int index, int order) {
    const int64_t level = attrOf(peer, PlayerAttr::level);
    if (type == StoreType::kFamilyContribution || type == StoreType::kFamilyShare || type == StoreType::kFamilyFight) {
        const auto shop = static_cast<int>(FamilyBuildType::kShangDian);
        if (index > ownLegion(peer).prerogativeOf(shop, static_cast<int>(kPlaces))) return false;
    }
    if (type == StoreType::kFamilyShare) return level >= CommonShopConfig::find(order)->level;
    if (type == StoreType::kFamilyLevel) {
        const LevelShopConfig& row = *LevelShopConfig::find(order);
        return level >= row.level && ownLegion(peer).level() >= row.quality_type;
    }
    if (type == StoreType::kJianghunBaoge) return level >= JRareStoreConfig::find(order)->cond_level;
    if (type == StoreType::kRankBaoge) return tierOf(peer).highest >= OfficeStoreConfig::find(order)->cond_level;
    if (type == StoreType::kMingWangBaoge)
        return attrOf(peer, PlayerAttr::mingwang_level) >= PrestigeConfig::find(order)->cond_level;
    if (type != StoreType::kArenaBaoge) return true;
    const int place = arenaPlaceOf(peer);
    return place > 0 && place <= ArenaFirstShopConfig::find(order)->need;
}

void openMystery(Peer& peer, StoreType type) {
    constexpr int64_t kStay = 3600;
    Shop& shop = shopOf(peer, type);
    shop.offers = drawFor(type);
    shop.end = now() + kStay;
    tell<msg::msgs11308>(peer, type);
}

void winFavour(Peer& peer, StoreType type, Shop& shop, int favour) {
    shop.favour = std::min(favourLimit(peer, type), shop.favour + favour);
}
// Opens the mystery shop if the player has enough favour. Called after the reply that contains the favour.
void bringMerchant(Peer& peer, StoreType type, const Shop& shop) {
    const StoreType mystery = kindOf(type).mystery;
    if (shop.favour >= favourLimit(peer, type) && shopOf(peer, mystery).end <= now()) openMystery(peer, mystery);
}

template <class Reply>
void sell(Peer& peer, StoreType type, int index, int order) {
    Shop& shop = shopOf(peer, type);
    if (kindOf(type).group == StoreGroup::kMystery && shop.end <= now()) refuse(kOtherGoods);
    const auto offer = std::ranges::find(shop.offers, index, &Offer::index);
    if (offer == shop.offers.end() || (order > 0 && offer->order != order)) refuse(kOtherGoods);
    const bool isEmpty = type == StoreType::kFamilyShare && shop.total >= kStoreShareTotalBuyTime;
    if (isEmpty || (offer->limit > 0 && offer->bought >= offer->limit)) refuse(kSoldOut);
    if (!isAllowed(peer, type, index, offer->order)) refuse(kNotYet);
    const double price = static_cast<double>(offer->cost) * offer->discount / 10;
    payPrice(peer, offer->costId, static_cast<int64_t>(std::ceil(price)));
    ++offer->bought;
    ++shop.total;
    winFavour(peer, type, shop, offer->favour);
    Reply reply;
    describe(type, shop, {*offer}, reply);
    peer.send(reply);
    giveItems(peer, {{offer->itemId, offer->count}});
    bringMerchant(peer, type, shop);
    if (type == StoreType::kFamilyShare)
        showOthers(peer.role().id, [type](Peer& other) { tell<msg::msgs12144>(other, type); });
}

// The rules for listing and selling the offers of a shop. Without a fixed type, the request contains the type.
template <class Request, class Reply>
struct Telling : Rule {
    explicit Telling(StoreType type = {})
        : Rule([type](Peer& peer, const Request& request) {
              if constexpr (requires { request.shop_type(); })
                  tell<Reply>(peer, type == StoreType() ? static_cast<StoreType>(request.shop_type()) : type);
              else
                  tell<Reply>(peer, type);
          }) {}
};
template <class Request, class Reply>
struct Selling : Rule {
    explicit Selling(StoreType type = {})
        : Rule([type](Peer& peer, const Request& request) {
              StoreType shop = type;
              int order = 0;
              if constexpr (requires { request.shop_type(); }) {
                  if (type == StoreType()) shop = static_cast<StoreType>(request.shop_type());
              }
              if constexpr (requires { request.order(); }) order = request.order();
              sell<Reply>(peer, shop, request.index(), order);
          }) {}
};

const Telling<msg::msgc11305, msg::msgs11305> common;
const Selling<msg::msgc11306, msg::msgs11306> sellCommon;
const Telling<msg::msgc11308, msg::msgs11308> mystery;
const Selling<msg::msgc11309, msg::msgs11309> sellMystery;
const Telling<msg::msgc11310, msg::msgs11310> baoge;
const Selling<msg::msgc11311, msg::msgs11311> sellBaoge;
const Telling<msg::msgc12206, msg::msgs12206> arenaBaoge(StoreType::kArenaBaoge);
const Selling<msg::msgc12207, msg::msgs12207> sellArenaBaoge(StoreType::kArenaBaoge);
const Telling<msg::msgc12208, msg::msgs12208> arena(StoreType::kArena);
const Selling<msg::msgc12209, msg::msgs12209> sellArena(StoreType::kArena);
const Telling<msg::msgc12122, msg::msgs12122> contribution(StoreType::kFamilyContribution);
const Selling<msg::msgc12123, msg::msgs12123> sellContribution(StoreType::kFamilyContribution);
const Telling<msg::msgc12142, msg::msgs12142> legionLevel(StoreType::kFamilyLevel);
const Selling<msg::msgc12143, msg::msgs12143> sellLegionLevel(StoreType::kFamilyLevel);
const Telling<msg::msgc12144, msg::msgs12144> shared(StoreType::kFamilyShare);
const Selling<msg::msgc12145, msg::msgs12145> sellShared(StoreType::kFamilyShare);
const Telling<msg::msgc12157, msg::msgs12157> military(StoreType::kFamilyFight);
const Selling<msg::msgc12158, msg::msgs12158> sellMilitary(StoreType::kFamilyFight);

// ---------------------------------------------------------------- refreshing, and the mystery merchant

const RoleRule login([](Peer& peer) {
    for (const StoreType type : {StoreType::kJianghunMystery, StoreType::kZhangongMystery, StoreType::kJifenMystery,
                                 StoreType::kAnimalMystery}) {
        if (shopOf(peer, type).end > now()) tell<msg::msgs11308>(peer, type);
    }
});
const Command comes("mystery", [](Peer& peer, int type) { openMystery(peer, static_cast<StoreType>(type)); });

// The price depends on how often the player has already paid for a refresh today. In some shops, a paid refresh also
// brings favour with the mystery merchant.
void payRefresh(Peer& peer, StoreType type, Shop& shop) {
    const auto [price, favour] = refreshOf(type, shop.paid);
    refuseIf(spend(peer, {{Item::diamond, price}}));
    ++shop.paid;
    winFavour(peer, type, shop, favour);
}

const Rule refresh([](Peer& peer, const msg::msgc11307& request) {
    const auto type = static_cast<StoreType>(request.shop_type());
    if (!renews(type)) refuse(kOtherGoods);
    Shop& shop = shopOf(peer, type);
    if (shop.free > 0) {
        --shop.free;
    } else if (takeItem(peer, uidOf(peer, kindOf(type).token)) != 0) {
        payRefresh(peer, type, shop);
    }
    shop.offers = drawFor(type);
    msg::msgs11307 reply;
    reply.set_shop_type(request.shop_type());
    reply.set_favours(shop.favour);
    peer.send(reply);
    bringMerchant(peer, type, shop);
});

const Rule leave([](Peer& peer, const msg::msgc11312& request, msg::msgs11312&) {
    shopOf(peer, static_cast<StoreType>(request.shop_type())).end = 0;
});

// ---------------------------------------------------------------- shops with their own rules

const Rule lordEquipment([](Peer& peer, const msg::msgc10609& request, msg::msgs10609&) {
    const auto row = LordEquipShopConfig::find(request.pos());
    if (!row || row->item_id != request.item_id()) refuse(kOtherGoods);
    if (row->level > attrOf(peer, PlayerAttr::level)) refuse(kNotYet);
    payPrice(peer, row->cost_id, row->cost_num);
    giveItems(peer, {{row->item_id, row->item_num}});
});

struct Universal {  // reset each day
    Purchases bought;
    SAVED_AS("Universal", bought);
};

const Rule universal([](Peer& peer, const msg::msgc10608&, msg::msgs10608& reply) {
    for (const ItemShopConfig& row : ItemShopConfig::rows()) {
        const int times = valueIn(peer.role().today<Universal>().bought, keyOf(row));
        if (times == 0) continue;
        reply.mutable_buy_info()->add_index_list(row.id);
        reply.mutable_buy_info()->add_count_list(times);
    }
});

const Rule sellUniversal([](Peer& peer, const msg::msgc10607& request, msg::msgs10607&) {
    const auto row = ItemShopConfig::find(request.buy_index());
    if (!row) refuse(kOtherGoods);
    int& times = peer.role().today<Universal>().bought[keyOf(*row)];
    if (row->limit > 0 && times >= row->limit) refuse(kSoldOut);
    payPrice(peer, row->cost_id, mustExist(stepOf(row->price, times)));
    ++times;
    giveItems(peer, {{row->item_id, row->num}});
});

}  // namespace
