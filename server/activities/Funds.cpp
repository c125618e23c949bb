#include "Util/FindIn.h"
#include "account/Recharge.h"
#include "activities/Activities.h"
#include "shared/activities/QueueTables.h"

// Purchases that bring rewards day by day: monthly cards (会员卡) and investment plans (投资计划).

namespace {

constexpr int kInvestment = 11, kCards = 120;  // rows of ActivityTypeConfig

// `plans`: when the lord bought each plan. `cards`: when his last card of each kind begins. A card that was bought in
// advance begins in the future.
struct Funds {
    std::map<int, int64_t> cards, plans;
    SAVED_AS("Funds", cards, plans);
};

// Returns the number of the current day since the purchase. The day of the purchase is 1. Returns 0 without a purchase.
int dayOf(const std::map<int, int64_t>& bought, int id) {
    const int64_t* time = findIn(bought, id);
    return time ? static_cast<int>(serverDayNow() - serverDay(*time) + 1) : 0;
}

// ---------------------------------------------------------------- monthly cards

// Returns when the current card of this kind began, or 0 if the player has none. Cards that were bought in advance
// follow each other without a gap.
int64_t beginOf(Peer& peer, const MonthlyCardConfig& card) {
    int64_t begin = valueIn(peer.role().state<Funds>().cards, card.id);
    while (serverDay(begin) > serverDayNow()) begin -= card.days * kDaySeconds;
    return serverDayNow() - serverDay(begin) < card.days ? begin : 0;
}
bool holds(Peer& peer, const MonthlyCardConfig& card) { return beginOf(peer, card) > 0; }

const Activity cards({.id = kCards, .window = always, .isDaily = true, .rewards = rewardsOf<MonthlyCardConfig>(holds)});

const Rule cardState([](Peer& peer, const msg::msgc12023& request, msg::msgs12023& reply) {
    reply.set_activity_id(request.activity_id());
    for (const MonthlyCardConfig& card : MonthlyCardConfig::rows()) {
        const int64_t begin = beginOf(peer, card);
        if (begin == 0) continue;
        msg::msgrebate& entry = *reply.add_activity_list();
        entry.set_id(card.id);
        entry.set_start_time(begin);
        entry.set_end_time(begin + card.days * kDaySeconds);
        entry.set_is_reward(claimedRowsOf(peer, kCards).contains(card.id));
    }
});

const Product cardSale({kSilverCard, kGoldCard, kSupremeCard}, [](Peer& peer, const ShopConfig& product) {
    const auto card = findIn(MonthlyCardConfig::rows(), product.id, &MonthlyCardConfig::product);
    int64_t& begin = peer.role().state<Funds>().cards[card->id];
    if (holds(peer, *card)) {
        begin = serverMidnight(begin) + card->days * kDaySeconds;
        return;  // the current card goes on, so the client needs no message
    }
    begin = now();
    msg::msgs12024 push;
    push.set_activity_id(kCards);
    push.set_type_id(card->id);
    push.set_start_time(now());
    push.set_end_time(now() + card->days * kDaySeconds);
    peer.send(push);
});

// ---------------------------------------------------------------- the investment plan

const Activity investment({
    .id = kInvestment,
    .window = always,
    .rewards = rewardsOf<InvestmentPlanConfig>([](Peer& peer, const InvestmentPlanConfig& row) {
        return dayOf(peer.role().state<Funds>().plans, row.plan) >= row.day;
    }),
});

template <class Reply>
void describePlans(Peer& peer, Reply& reply) {
    constexpr int kDiamonds = 1, kGold = 2;
    const auto& plans = peer.role().state<Funds>().plans;
    describeActivity(peer, kInvestment, reply);
    reply.set_gold_days(dayOf(plans, kDiamonds));
    reply.set_coins_days(dayOf(plans, kGold));
}

const Rule planState([](Peer& peer, const msg::msgc12011&, msg::msgs12011& reply) {
    describePlans(peer, reply);
    for (const auto& [plan, time] : peer.role().state<Funds>().plans) reply.add_type(plan);
});

const Product planSale({InvestmentPlanConfig::kProduct},
                       [](Peer& peer, const ShopConfig&) { peer.role().state<Funds>().plans.emplace(1, now()); });

// The second plan costs gold coins.
const Rule invest([](Peer& peer, const msg::msgc12010& request, msg::msgs12010& reply) {
    constexpr int kGold = 2;
    auto& plans = peer.role().state<Funds>().plans;
    if (request.activity_id() != kInvestment || request.type() != kGold || plans.contains(kGold))
        refuse(kConditionNotMet);
    refuseIf(spend(peer, {{Item::gold, InvestmentPlanConfig::kCostGold}}));
    plans[kGold] = now();
    describePlans(peer, reply);
});

}  // namespace
