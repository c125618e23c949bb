#include "activities/Activities.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/SecondWeekTables.h"
#include "social/Mail.h"

// The festival of a lord's second week (次周庆典). The tasks and the daily rankings of this week are in Leaders.cpp.

namespace {

constexpr int kFestival = 58;  // row of ActivityTypeConfig
constexpr int kDays = 7;

template <class Row>
bool isOpen(Peer& peer, const Row& row) {
    return countOf(peer, kSecondWeekKeyItemId1) >= row.happy_count;
}

// Returns the lord's place by the number of his tokens, or 0 if he has none. He competes with the players whose
// activity began at the same time and with ten computer-controlled lords, who get more tokens every day.
int placeOf(Peer& peer) {
    // The computer-controlled lords have 100, 90, … 10 tokens at the end. All tasks together bring 105 tokens.
    constexpr int64_t kFirst = 100, kStep = 10;
    const int64_t keys = countOf(peer, kSecondWeekKeyItemId1);
    if (keys <= 0) return 0;
    int place = 1;
    for (int64_t max = kFirst; max > 0; max -= kStep) {
        if (grownSoFar(peer, kFestival, max) > keys) ++place;
    }
    asEachRival(peer, kFestival, [&](Peer& player) {
        const int64_t his = countOf(player, kSecondWeekKeyItemId1);
        if (his > keys || (his == keys && player.role().id < peer.role().id)) ++place;
    });
    return place;
}
void payPlace(Peer& peer, int day) {
    if (day != kDays) return;
    const int place = placeOf(peer);
    for (const SecondWeekRankingConfig& row : SecondWeekRankingConfig::rows()) {
        if (row.mix_ranking <= place && place <= row.max_ranking)
            sendMail(peer.role().id, "士气排行",
                     "次周庆典落幕，您在士气排行中名列第" + std::to_string(place) + "，特此奖赏。", row.reward);
    }
}
const Activity festival({
    .id = kFestival,
    .window = ownDays(8, 14),
    .rewards = rewardsOf<SecondWeekReceiveConfig>([](Peer& peer, const auto& row) {
        return isOpen(peer, row) && yuanPaidIn(peer, kFestival) >= row.rmb_count;
    }),
    .exchange = exchangesOf<SecondWeekExchangeConfig>(isOpen<SecondWeekExchangeConfig>),
    .tokens = {kSecondWeekKeyItemId2},
    .lastExchanges = dearestFirst<SecondWeekExchangeConfig, kSecondWeekKeyItemId2>,
    .afterDay = payPlace,
});

const Rule state([](Peer& peer, const msg::msgc12048&, msg::msgs12048& reply) {
    for (const int row : claimedRowsOf(peer, kFestival)) reply.add_reward_list(row);
    for (const auto& [row, times] : exchangedOf(peer, kFestival)) {
        reply.add_exchange_id_list(row);
        reply.add_exchange_count_list(times);
    }
    reply.set_recharge_price(static_cast<int>(yuanPaidIn(peer, kFestival)));
    reply.set_happy_rank(placeOf(peer));
});
const Rule take([](Peer& peer, const msg::msgc12049& request, msg::msgs12049&) {
    claimReward(peer, kFestival, request.reward_id());
});
const Rule exchange([](Peer& peer, const msg::msgc12050& request, msg::msgs12050&) {
    makeExchange(peer, kFestival, request.exchange_id());
});

}  // namespace
