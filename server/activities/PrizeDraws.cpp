/*
 * A draw request goes through draw(), which checks the activity, takes the price and picks the
 * prizes, and through describe(), which adds the lord's counters to the same reply. PrizeDraws
 * holds the running number of draws, which decides when a certain prize is due, and
 * PrizeDrawsToday holds the counters of the day. Keys are given outside these requests: the `keys`
 * rule compares what the day's payments have earned with what was already given, and adds the
 * difference.
 */
#include <algorithm>

#include "account/Recharge.h"
#include "activities/Activities.h"
#include "items/Pool.h"
#include "items/Spending.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityUtil.h"
#include "shared/activities/PrizeDrawTables.h"

// The prize wheels. Draws cost diamonds or keys. Lords can get keys for spending or recharging.

namespace {

constexpr int kNoDrawsLeft = 11510;

struct PrizeDraws {
    int draws = 0;
    SAVED_AS("PrizeDraws", draws);
};
struct PrizeDrawsToday {
    std::map<int, int> draws, freeDraws, gainedKeys;  // by activity
    SAVED_AS("PrizeDrawsToday", draws, freeDraws, gainedKeys);
};

const Activity treasures({.id = NewActivityType::kFabaoDraw, .window = byCalendar});
const Activity lots({.id = NewActivityType::kLuckyDraw, .window = byCalendar});
const Activity diamonds({.id = NewActivityType::kNormalDraw, .window = byCalendar});
const Activity lanterns({.id = NewActivityType::kYuanxiaoDraw, .window = byCalendar});
const Activity tickets({.id = NewActivityType::kActiveTable, .window = always});

// Returns the keys that the lord has earned today by spending, or by recharging if sourceCostNum is 0.
int64_t keysEarned(Peer& peer, const DrawInfoConfig& info) {
    constexpr int kYuan = 30;
    if (info.sourceCostNum == 0) return yuanPaidSince(peer, now()) / kYuan;
    // The division comes first, so only full portions count: at a cost of 100 and a gain of 2,
    // spending 250 gives 2 * 2 = 4 keys, not 5.
    return peer.role().today<Spending>().sums[info.sourceItemId] / info.sourceCostNum * info.sourceGainNum;
}
const RoleRule keys(nullptr, [](Peer& peer) {
    for (const DrawInfoConfig& info : DrawInfoConfig::rows()) {
        const auto time = ActivityTimeConfig::find(info.activityId);
        const bool isOpen = time && attrOf(peer, PlayerAttr::level) >= time->level_min;
        if (info.useResource || !isOpen || !isRunning(peer, info.activityId)) continue;
        // Here keyItemNumLimit caps the keys of a day. For activities with useResource, skipped
        // above, draw() uses the same column as the daily limit of draws.
        const int64_t earned = std::min<int64_t>(info.keyItemNumLimit, keysEarned(peer, info));
        int& gained = peer.role().today<PrizeDrawsToday>().gainedKeys[info.activityId];
        if (gained >= earned) continue;
        // Gives only what is new, so the rule can run many times a day: with 3 keys given and 5
        // earned, `more` is 2 and `gained` becomes 5.
        const int64_t more = earned - std::exchange(gained, static_cast<int>(earned));
        giveItems(peer, {{info.keyItemId, more}});
    }
});

// Returns the place of the prize. A prize with `times` is certain at the draw with this number and rare otherwise.
int drawPlace(const std::vector<PrizeDrawRow>& prizes, int number) {
    // With nine ordinary prizes and one that has `times`, the weights add up to 181, so the rare
    // one has a chance of 1 in 181.
    constexpr int kCommon = 20, kRare = 1;
    std::vector<std::pair<int, int>> places;
    for (int place = 1; const PrizeDrawRow& row : prizes) {
        // Numbers start at 1, so a row with `times` 0 never matches.
        if (row.times == number) return place;
        places.emplace_back(place++, row.times > 0 ? kRare : kCommon);
    }
    return drawByWeight(places);
}

// Takes the price and returns the prizes. The caller must give them to the lord.
template <class Reply>
ItemCounts draw(Peer& peer, int activityId, int type, Reply& reply) {
    const DrawInfoConfig* info = DrawInfoConfig::find(activityId);
    const auto size = static_cast<ActPrizeDrawType>(type);
    const bool isKnown = size == ActPrizeDrawType::kOnce || size == ActPrizeDrawType::kFiveTimes;
    if (!info || !isKnown || !isRunning(peer, activityId)) refuse(kConditionNotMet);
    auto& today = peer.role().today<PrizeDrawsToday>();
    const int count = drawsOf(size);
    // A batch is refused as a whole: with a limit of 10 and 8 draws today, 5 more aren't cut down
    // to 2.
    if (info->useResource && today.draws[activityId] + count > info->keyItemNumLimit) refuse(kNoDrawsLeft);
    const std::vector<PrizeDrawRow> prizes = info->getPrizes(startLevelOf(peer, activityId));
    if (prizes.empty()) refuse(kConditionNotMet);
    // Only single draws can be free. They still count for the daily limit and towards the certain
    // prize.
    if (size == ActPrizeDrawType::kOnce && today.freeDraws[activityId] < info->freeTimes)
        ++today.freeDraws[activityId];
    else
        refuseIf(spend(peer, {{info->keyItemId, int64_t{count} * info->getPrice(size)}}));
    today.draws[activityId] += count;

    ItemCounts won;
    for (int i = 0; i < count; ++i) {
        // The number rises within a batch, so a certain prize can come in its middle: after 8
        // draws, a prize with `times` 10 is the second of the next batch.
        const int place = drawPlace(prizes, ++stateIn<PrizeDraws>(peer, activityId).draws);
        const PrizeDrawRow& prize = prizes.at(static_cast<size_t>(place) - 1);
        reply.add_reward_list(place);
        addItems(won, {{prize.item_id, prize.num}});
    }
    return won;
}

template <class Reply>
void describe(Peer& peer, int activityId, Reply& reply) {
    // Must come before the [] lookups below, which would add entries for unknown ids to the saved
    // maps.
    if (!DrawInfoConfig::find(activityId)) refuse(kConditionNotMet);
    auto& today = peer.role().today<PrizeDrawsToday>();
    const int draws = stateIn<PrizeDraws>(peer, activityId).draws;
    reply.set_activity_id(activityId);
    if constexpr (requires { reply.set_get_key_num(0); }) {
        reply.set_get_key_num(today.gainedKeys[activityId]);
        reply.set_buy_time(draws);
    } else {
        reply.set_draw_time(today.draws[activityId]);
        reply.set_free_draw_time(today.freeDraws[activityId]);
        reply.set_all_draw_time(draws);
    }
}

const Rule keyState([](Peer& peer, const msg::msgc12021& request, msg::msgs12021& reply) {
    describe(peer, request.activity_id(), reply);
});
const Rule diamondState([](Peer& peer, const msg::msgc12031& request, msg::msgs12031& reply) {
    describe(peer, request.activity_id(), reply);
});
const Rule drawForKeys([](Peer& peer, const msg::msgc12020& request, msg::msgs12020& reply) {
    giveItems(peer, draw(peer, request.activity_id(), request.type(), reply));
    describe(peer, request.activity_id(), reply);
});
// Sends the reply itself, so that it goes out before the items are given.
const Rule drawForDiamonds([](Peer& peer, const msg::msgc12032& request) {
    msg::msgs12032 reply;
    const ItemCounts won = draw(peer, request.activity_id(), request.type(), reply);
    describe(peer, request.activity_id(), reply);
    peer.send(reply);
    giveItems(peer, won);
});

}  // namespace
