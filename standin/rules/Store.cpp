/*
 * Shows and sells the goods of many shops and keeps their state with each role. Table rows become
 * offers through offerOf, drawFor picks the offers for a shop type, and shopOf keeps them in the
 * role and renews them when their period is over. Both tell and sell get the shop from shopOf
 * first, so a purchase is checked against the same kept list that is shown. Telling and Selling
 * tie this path to pairs of messages. A refresh draws anew and may gather favour, which in the end
 * opens a mystery shop. The last shops sell straight from table rows.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <vector>

#include "Commands.h"
#include "Items.h"
#include "Missions.h"
#include "Store/StoreTypes.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Shop.pb.h"

// The shops. Each has places with an offer; what is sold there is paid, given and counted in one way.

namespace {

// kOtherGoods answers a request whose place or item doesn't match what is on sale, kSoldOut a
// reached limit, kNotYet a level that is too low.
enum ErrorCode {
    kOtherGoods = 11305,
    kSoldOut = 11306,
    kNotYet = 11307
};

// A place on sale. Requests name it by index, which counts from 1; order comes from the row and
// tells whether the place still holds the same goods. The cost is before discount, and bought
// counts purchases, not items, since the offer was drawn.
struct Offer {
    int index = 0, order = 0, itemId = 0;
    int64_t count = 0;
    int costId = 0;
    int64_t cost = 0;
    int discount = 10;
    int limit = 1;  // 0: none
    int bought = 0;
};
using Offers = std::vector<Offer>;

// ---------------------------------------------------------------- what there is to sell

// The first of these columns that the row has; of a list its first value.
int64_t read(const nlohmann::json& row, std::initializer_list<const char*> columns, int64_t otherwise = 0) {
    for (const char* column : columns) {
        if (row.contains(column)) return (row[column].is_array() ? row[column][0] : row[column]).get<int64_t>();
    }
    return otherwise;
}

// Shops call things by different names, and no column means two things.
Offer offerOf(const nlohmann::json& row, int index) {
    const auto whole = [&row](std::initializer_list<const char*> columns, int64_t otherwise = 0) {
        return static_cast<int>(read(row, columns, otherwise));
    };
    // Columns named first win, so a row with both order and id takes order. A row without a
    // discount column costs the full price, and one without a limit column can be bought once. A
    // limit of 0 must stand in the table.
    return {.index = index,
            .order = whole({"order", "id", "shopping_order", "solt"}),
            .itemId = whole({"item_id"}),
            .count = read(row, {"count", "item_num"}),
            .costId = whole({"cost_id", "price_id", "money_id"}),
            .cost = read(row, {"cost_count", "price_num", "cost_num", "price"}),
            .discount = whole({"discount"}, 10),
            .limit = whole({"buy_times", "num"}, 1)};
}

// Keeps goods out of a draw when ItemConfig has no row for them.
bool isKnown(const nlohmann::json& row) { return !rowOf("ItemConfig", "id", row["item_id"]).is_null(); }

Offers allOf(const char* table) {
    Offers offers;
    // The size before the push gives the index, so places run from 1 in table order. Weights and
    // ItemConfig aren't looked at here.
    for (const nlohmann::json& row : rowsOf(table)) offers.push_back(offerOf(row, static_cast<int>(offers.size()) + 1));
    return offers;
}

// Some of a table's goods, the weightier the oftener.
Offers drawFrom(const nlohmann::json& rows, size_t count) {
    // One engine with a fixed seed serves all draws, so its numbers repeat after each start of the
    // program and depend on the draws made before.
    static std::mt19937 engine(7);
    std::vector<std::pair<double, const nlohmann::json*>> lots;
    for (const nlohmann::json& row : rows) {
        const auto weight = static_cast<double>(read(row, {"weight", "arise_weight"}, 1));
        // A weighted draw without repeats: each row gets a random number from 0 up to 1, raised to
        // 1/weight, and the highest win. With 0.5 drawn, weight 1 gives 0.5 and weight 4 gives
        // about 0.84. Rows of weight 0 or less must be left out before the division.
        if (weight > 0 && isKnown(row)) lots.emplace_back(std::pow(engine() / 4294967296.0, 1 / weight), &row);
    }
    std::ranges::sort(lots, std::greater());
    Offers offers;
    // Fewer lots than wanted give a shorter list, not an error.
    for (size_t i = 0; i < std::min(count, lots.size()); ++i)
        offers.push_back(offerOf(*lots[i].second, static_cast<int>(i) + 1));
    return offers;
}

// Goods that stand in code instead of a table, in the same columns so that offerOf can read them.
// They have no weight, so all are equally likely, and no limit, so each sells once per draw. Built
// at the first call and kept, which lets drawFrom point into them.
const nlohmann::json& meritGoods() {
    static const nlohmann::json rows = [] {
        nlohmann::json made = nlohmann::json::array();
        // Item, count, price.
        for (const auto& [item, count, price] : {std::tuple(20005, 10, 8000),
                                                 {116, 1, 4800},
                                                 {113, 20, 3000},
                                                 {137, 30, 5200},
                                                 {151, 30, 2500},
                                                 {254, 5, 1800},
                                                 {112, 40, 1200},
                                                 {30001, 1, 360000},
                                                 {20056, 5, 6000},
                                                 {121, 2, 4500}}) {
            const int order = static_cast<int>(made.size()) + 1;
            made.push_back(
                {{"order", order}, {"item_id", item}, {"count", count}, {"cost_id", 107}, {"cost_count", price}});
        }
        return made;
    }();
    return rows;
}

// Makes new offers with nothing bought and leaves storing them to the caller. drawFrom gives a
// random choice of at most 8 or 6, allOf the whole table. A type without a case gets an empty
// shop, where each purchase ends in kOtherGoods.
Offers drawFor(StoreType type) {
    constexpr size_t kCommon = 8, kMystery = 6;
    switch (type) {
        case StoreType::kZhangong: return drawFrom(meritGoods(), kCommon);
        case StoreType::kJianghun: return drawFrom(rowsOf("JStoreConfig"), kCommon);
        case StoreType::kJifen: return drawFrom(rowsOf("BudoScoreConfig"), kCommon);
        case StoreType::kAnimalShop: return drawFrom(rowsOf("MythicalAnimalsStoreConfig"), kCommon);
        case StoreType::kBattlefieldShop: return drawFrom(meritGoods(), kCommon);
        case StoreType::kJifenMystery: return drawFrom(rowsOf("BudoSecretStoreConfig"), kMystery);
        case StoreType::kAnimalMystery: return drawFrom(rowsOf("MythicalAnimalSecretStoreConfig"), kMystery);
        case StoreType::kZhangongMystery:
        case StoreType::kJianghunMystery: return drawFrom(rowsOf("JSecretStoreConfig"), kMystery);
        case StoreType::kJianghunBaoge: return allOf("JRareStoreConfig");
        case StoreType::kRankBaoge: return allOf("OfficeStoreConfig");
        case StoreType::kMingWangBaoge: return allOf("PrestigeConfig");
        case StoreType::kArena: return allOf("ArenaCommonShopConfig");
        case StoreType::kArenaBaoge: return allOf("ArenaFirstShopConfig");
        case StoreType::kFamilyContribution: return drawFrom(rowsOf("ContributionShopConfig"), kCommon);
        case StoreType::kFamilyShare: return drawFrom(rowsOf("CommonShopConfig"), kMystery);
        case StoreType::kFamilyLevel: return allOf("LevelShopConfig");
        case StoreType::kFamilyFight: return drawFrom(rowsOf("MilitaryShopConfig"), kMystery);
        default: return {};
    }
}

// One role's side of a shop. A drawn of -1 means that no goods were drawn yet. The free and paid
// fields count refreshes left and refreshes bought with diamonds, and total counts purchases
// across draws.
struct Shop {
    Offers offers;
    int64_t drawn = -1;  // the period of the goods
    int64_t end = 0;     // of a mystery shop
    int free = 3, paid = 0, favour = 0, total = 0;
};

// Relies on the order of the enum: a type put between these two becomes daily too.
bool isDaily(StoreType type) { return type >= StoreType::kArena && type <= StoreType::kFamilyFunds; }

constexpr int64_t kPeriod = 2 * 3600;
constexpr int kMostFree = 5;

// The way to a shop for all code that shows or changes it, as it fills a new shop and renews an
// old one. The reference stays good when other shops are added, since a map doesn't move its
// entries.
Shop& shopOf(Peer& peer, StoreType type) {
    using Shops = std::map<StoreType, Shop>;
    Shop& shop = isDaily(type) ? peer.role().today<Shops>()[type] : peer.role().state<Shops>()[type];
    const bool renews = type == StoreType::kZhangong || type == StoreType::kJianghun || type == StoreType::kJifen ||
                        type == StoreType::kAnimalShop || type == StoreType::kBattlefieldShop;
    // Shops that don't renew have period 0 for good, so after the first draw their goods change
    // only by a refresh or an opening.
    const int64_t period = renews ? now() / kPeriod : 0;
    if (shop.drawn == period) return shop;
    // Each period passed adds a free refresh, up to 5: with 1 left from period 100, period 103
    // gives 4. A new shop keeps its 3, since counting from -1 would fill it at once. This must
    // come before drawn is overwritten.
    if (shop.drawn >= 0) shop.free = static_cast<int>(std::min<int64_t>(kMostFree, shop.free + period - shop.drawn));
    shop.drawn = period;
    shop.offers = drawFor(type);
    return shop;
}

// ---------------------------------------------------------------- telling and selling

template <class Slot>
void describe(const Offer& offer, Slot& out) {
    out.set_index(offer.index);
    out.set_buy_times(offer.bought);
    // Messages name these fields differently or lack them, so each is set only where the message
    // type has it, decided at compile time. Index and buy times are required of every slot.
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
    // A reply with a refresh interval must have the three other refresh fields as well, or it
    // won't compile.
    if constexpr (requires { reply.set_refresh_interval(0); }) {
        reply.set_refresh_interval(kPeriod);
        reply.set_refresh_time(shop.free);
        reply.set_refresh_max_time(kMostFree);
        reply.set_gold_refresh_time(shop.paid);
    }
    // The offers are passed apart from the shop so that a sale can describe just the one that was
    // bought.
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

int pay(Peer& peer, const Offer& offer) {
    // A discount of 10 is the full price and 5 is half. Fractions are rounded up, so 25 at
    // discount 5 costs 13.
    const double price = static_cast<double>(offer.cost) * offer.discount / 10;
    const int error = spend(peer, {{offer.costId, static_cast<int64_t>(std::ceil(price))}});
    // Only a paid purchase counts for missions. Limits and giving the goods are left to the
    // caller.
    if (error == 0) countMission(peer, Deed::kShopping);
    return error;
}

template <class Reply>
void sell(Peer& peer, StoreType type, int index, int order) {
    Shop& shop = shopOf(peer, type);
    const auto offer = std::ranges::find(shop.offers, index, &Offer::index);
    // The goods may have been renewed since the client saw them, so the order is compared too when
    // the request has one. An order of 0 skips this.
    if (offer == shop.offers.end() || (order > 0 && offer->order != order)) return refuse<Reply>(peer, kOtherGoods);
    if (offer->limit > 0 && offer->bought >= offer->limit) return refuse<Reply>(peer, kSoldOut);
    if (const int error = pay(peer, *offer)) return refuse<Reply>(peer, error);
    // Counted only after payment, so a refusal leaves the limit untouched, and before the reply,
    // which carries the new count.
    ++offer->bought;
    ++shop.total;
    Reply reply;
    describe(type, shop, {*offer}, reply);
    peer.send(reply);
    giveItems(peer, {{offer->itemId, offer->count}});
}

// The two rules of a shop. Without a type the request names it.
template <class Request, class Reply>
struct Telling : Rule<Request> {
    explicit Telling(StoreType type = {})
        : Rule<Request>([type](Peer& peer, const Request& request) {
              // The zero StoreType stands for no fixed type. A fixed one wins over whatever the
              // request says.
              if constexpr (requires { request.shop_type(); })
                  tell<Reply>(peer, type == StoreType() ? static_cast<StoreType>(request.shop_type()) : type);
              else
                  tell<Reply>(peer, type);
          }) {}
};
template <class Request, class Reply>
struct Selling : Rule<Request> {
    explicit Selling(StoreType type = {})
        : Rule<Request>([type](Peer& peer, const Request& request) {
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
// From here on each pair is bound to one shop.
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

// ---------------------------------------------------------------- other goods, and who comes for favour

StoreType mysteryOf(StoreType type) {
    // Works only while the mystery types follow one another in the enum as their common shops do.
    const int offset = static_cast<int>(StoreType::kJianghunMystery) - static_cast<int>(StoreType::kJianghun);
    return static_cast<StoreType>(static_cast<int>(type) + offset);
}

void openMystery(Peer& peer, StoreType type) {
    constexpr int64_t kStay = 3600;
    // Getting the shop first marks it as drawn. Otherwise the shopOf inside tell would draw a
    // second time for a new shop and replace the goods chosen here.
    Shop& shop = shopOf(peer, type);
    shop.offers = drawFor(type);
    // Set before telling, because the reply carries the end.
    shop.end = now() + kStay;
    tell<msg::msgs11308>(peer, type);
}

const RoleRule login([](Peer& peer) {
    for (const StoreType type : {StoreType::kJianghunMystery, StoreType::kZhangongMystery, StoreType::kJifenMystery,
                                 StoreType::kAnimalMystery}) {
        // The end is a point in time, so the hour runs on while the player is away.
        if (shopOf(peer, type).end > now()) tell<msg::msgs11308>(peer, type);
    }
});
const Command comes("mystery", [](Peer& peer, int type) { openMystery(peer, static_cast<StoreType>(type)); });

const Rule<msg::msgc11307> refresh([](Peer& peer, const msg::msgc11307& request) {
    constexpr int kToken = 118, kWarToken = 119, kFavourLimit = 300;
    const auto type = static_cast<StoreType>(request.shop_type());
    const int token = type == StoreType::kJianghun || type == StoreType::kAnimalShop ? kToken : kWarToken;
    Shop& shop = shopOf(peer, type);
    // A free refresh goes first, then a token, and diamonds only when no token could be taken.
    // Paid count and favour grow by diamonds alone.
    if (shop.free > 0) {
        --shop.free;
    } else if (takeItem(peer, uidOf(peer, token)) != 0) {
        const nlohmann::json& row = *stepOf(rowsOf("StorePriceConfig"), shop.paid);
        // The last digit of the type picks the columns: type 12 reads price3 and favours3.
        const std::string column = std::to_string(request.shop_type() % 10 + 1);
        if (const int error = spend(peer, {{Item::diamond, row["price" + column]}}))
            return refuse<msg::msgs11307>(peer, error);
        ++shop.paid;
        shop.favour += row["favours" + column].get<int>();
    }
    // Reached only once the refresh is paid for, so a refusal keeps the old goods.
    shop.offers = drawFor(type);
    // Remembered before favour is emptied, since the mystery opens after the reply. What goes
    // beyond 300 is lost: 290 and 20 more leave 0, not 10.
    const bool isFull = shop.favour >= kFavourLimit;
    if (isFull) shop.favour = 0;
    msg::msgs11307 reply;
    reply.set_shop_type(request.shop_type());
    reply.set_favours(shop.favour);
    peer.send(reply);
    if (isFull) openMystery(peer, mysteryOf(type));
});

const Rule<msg::msgc11312> leave([](Peer& peer, const msg::msgc11312& request) {
    // An end of 0 has long passed, so the next login doesn't show the shop. Its offers stay.
    shopOf(peer, static_cast<StoreType>(request.shop_type())).end = 0;
    msg::msgs11312 reply;
    reply.set_shop_type(request.shop_type());
    peer.send(reply);
});

// ---------------------------------------------------------------- shops of their own

const Rule<msg::msgc10609> lordEquipment([](Peer& peer, const msg::msgc10609& request) {
    // The position picks the row, and the item must agree with it. Purchases aren't counted here,
    // so there is no limit.
    const nlohmann::json row = rowOf("LordEquipShopConfig", "solt", request.pos());
    if (row.is_null() || row["item_id"] != request.item_id()) return refuse<msg::msgs10609>(peer, kOtherGoods);
    if (row["level"] > attrOf(peer, PlayerAttr::level)) return refuse<msg::msgs10609>(peer, kNotYet);
    if (const int error = pay(peer, offerOf(row, request.pos()))) return refuse<msg::msgs10609>(peer, error);
    giveItems(peer, {{row["item_id"], row["item_num"]}});
    msg::msgs10609 reply;
    reply.set_pos(request.pos());
    reply.set_item_id(request.item_id());
    peer.send(reply);
});

// How often the goods of a table were bought, by their row.
struct Universal {
    std::map<int, int> bought;
};
// A type of its own although it looks like Universal, because a role's state is looked up by type.
struct Tournament {
    std::map<int, int> bought;
};

const Rule<msg::msgc10608> universal([](Peer& peer, const msg::msgc10608& request) {
    msg::msgs10608 reply;
    reply.set_buy_type(request.buy_type());
    for (const auto& [id, times] : peer.role().today<Universal>().bought) {
        reply.mutable_buy_info()->add_index_list(id);
        reply.mutable_buy_info()->add_count_list(times);
    }
    peer.send(reply);
});

const Rule<msg::msgc10607> sellUniversal([](Peer& peer, const msg::msgc10607& request) {
    const nlohmann::json row = rowOf("ItemShopConfig", "id", request.buy_index());
    if (row.is_null()) return refuse<msg::msgs10607>(peer, kOtherGoods);
    int& times = peer.role().today<Universal>().bought[request.buy_index()];
    if (row["limit"] > 0 && times >= row["limit"]) return refuse<msg::msgs10607>(peer, kSoldOut);
    // The price depends on how many were bought before, so it is read before the count rises. The
    // offer made for pay keeps the default discount of 10, the full price.
    const int64_t price = *stepOf(row["price"], times);
    if (const int error = pay(peer, {.costId = row["cost_id"], .cost = price}))
        return refuse<msg::msgs10607>(peer, error);
    ++times;
    giveItems(peer, {{row["item_id"], row["num"]}});
    msg::msgs10607 reply;
    reply.set_buy_type(request.buy_type());
    reply.set_buy_index(request.buy_index());
    peer.send(reply);
});

template <class Reply>
void tellTournament(Peer& peer) {
    Reply reply;
    // Lists every row, with 0 for goods never bought. It answers both the question and a purchase,
    // so a buyer gets the whole list again.
    for (const nlohmann::json& row : rowsOf("CompetitionShopConfig")) {
        auto& slot = *reply.add_queue_list();
        slot.set_trench(row["trench"]);
        slot.set_config_id(row["id"]);
        slot.set_buy_times(peer.role().state<Tournament>().bought[row["id"]]);
    }
    peer.send(reply);
}

const Rule<msg::msgc11315> tournament([](Peer& peer, const msg::msgc11315&) { tellTournament<msg::msgs11315>(peer); });
const Rule<msg::msgc11316> sellTournament([](Peer& peer, const msg::msgc11316& request) {
    const nlohmann::json row = rowOf("CompetitionShopConfig", "trench", request.trench());
    if (row.is_null()) return refuse<msg::msgs11316>(peer, kOtherGoods);
    // The request names the trench, but the count is kept under the row's id, as tellTournament
    // reads it.
    int& times = peer.role().state<Tournament>().bought[row["id"]];
    if (row["buy_times"] > 0 && times >= row["buy_times"]) return refuse<msg::msgs11316>(peer, kSoldOut);
    if (const int error = pay(peer, offerOf(row, request.trench()))) return refuse<msg::msgs11316>(peer, error);
    ++times;
    giveItems(peer, {{row["item_id"], row["item_num"]}});
    tellTournament<msg::msgs11316>(peer);
});

}  // namespace
