/*
 * Turns a product id into a purchase: buy() books the payment under the current server day,
 * credits the diamonds with their bonus, runs the registered deliveries and then tells the client
 * and the missions. Both the command and the diamond items end in buy(), so their effects are the
 * same. The totals per day live in Paid, which the query functions at the end sum up; spent
 * diamonds get there through countDiamondsSpent().
 */
#include "account/Recharge.h"

#include <algorithm>
#include <map>
#include <utility>

#include "Commands.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "items/Bag.h"
#include "shared/account/RechargeBonus.h"

namespace {

// The yuan that a lord has paid and the diamonds that he has spent, by day. The keys are numbers of serverDay().
struct Paid {
    std::map<int64_t, int64_t> yuan, diamonds;
    SAVED_AS("Paid", yuan, diamonds);
};

struct LargestPayment {
    int64_t yuan = 0;
    SAVED_AS("LargestPayment", yuan);
};

// Counts whole days: lower_bound() starts at the day that contains `time`, so a payment made
// earlier on that day is included.
int64_t sumSince(const std::map<int64_t, int64_t>& days, int64_t time) {
    int64_t sum = 0;
    for (auto day = days.lower_bound(serverDay(time)); day != days.end(); ++day) sum += day->second;
    return sum;
}

struct Delivery {
    std::vector<int> ids;
    Product::Deliver deliver;
};
std::vector<Delivery>& deliveries() {
    // Local to the function, so that the list exists when global Product objects in other source
    // files register themselves during start-up, whatever the order of initialization.
    static std::vector<Delivery> all;
    return all;
}

void buy(Peer& peer, int productId) {
    const auto product = ShopConfig::find(productId);
    if (!product) refuse(kNoCommand);
    msg::msgs10200& record = peer.role().info;
    // The bonus is computed before the lines below enter this purchase in the record. Products
    // without a diamond value get no bonus either.
    const int64_t diamonds = product->value > 0 ? product->value + RechargeBonus::getBonus(record, *product) : 0;
    if (product->heap > 0) RechargeBonus::addPurchase(record, *product);
    if (RechargeBonus::isFirstPay(record, productId)) record.add_first_pay_list(productId);
    const auto price = static_cast<int64_t>(product->price);
    peer.role().state<Paid>().yuan[serverDayNow()] += price;
    int64_t& largest = peer.role().today<LargestPayment>().yuan;
    largest = std::max(largest, price);
    giveItems(peer, {{Item::diamond, diamonds}});
    for (const auto& [ids, deliver] : deliveries()) {
        if (ids.empty() || std::ranges::count(ids, productId) > 0) deliver(peer, *product);
    }
    msg::msgs10205 push;
    push.set_id(productId);
    push.set_buy_diamondnum(static_cast<int>(diamonds));
    push.set_total_recharge_num(record.total_recharge_num());
    *push.mutable_first_pay_list() = record.first_pay_list();
    peer.send(push);
    countMission(peer, ProgressType::kRecharged, productId);
    countMission(peer, ProgressType::kYuanPaid, 0, price);
}
// On desktops, the client sends this command when the player confirms a payment (支付). Nothing is really paid.
const Command recharge("recharge", buy);

// Items that contain a pack of diamonds.
const ItemUse cards(ItemCommonType::kChongZhiKa, [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
    constexpr int kSmall = 9041, kMiddle = 9042, kLarge = 9043;     // rows of ItemConfig
    constexpr int kSmallPack = 1, kMiddlePack = 2, kLargePack = 4;  // rows of ShopConfig
    const std::map<int, int> products{{kSmall, kSmallPack}, {kMiddle, kMiddlePack}, {kLarge, kLargePack}};
    // Each card is a full purchase of its own, so three cards book three payments. The diamonds
    // come from buy(), hence the empty result.
    for (int64_t i = 0; i < request.num(); ++i) buy(peer, products.at(item.id));
    return ItemCounts();
});

}  // namespace

Product::Product(const std::vector<int>& ids, Deliver deliver) { deliveries().push_back({ids, std::move(deliver)}); }

int64_t yuanPaidSince(Peer& peer, int64_t time) { return sumSince(peer.role().state<Paid>().yuan, time); }
int64_t largestPaymentToday(Peer& peer) { return peer.role().today<LargestPayment>().yuan; }
int64_t diamondsSpentSince(Peer& peer, int64_t time) { return sumSince(peer.role().state<Paid>().diamonds, time); }

std::vector<int64_t> daysPaidSince(Peer& peer, int64_t time) {
    std::vector<int64_t> days;
    for (const auto& [day, yuan] : peer.role().state<Paid>().yuan) {
        if (day >= serverDay(time)) days.push_back(day);
    }
    return days;
}

void countDiamondsSpent(Peer& peer, int64_t diamonds) {
    // Without this check, operator[] would create an entry for the day even when nothing was
    // spent.
    if (diamonds < 1) return;
    peer.role().state<Paid>().diamonds[serverDayNow()] += diamonds;
    countMission(peer, ProgressType::kDiamondsSpent, 0, diamonds);
}
