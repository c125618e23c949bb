/*
 * Answers the requests of the festival and tells who leads a ranking. What a lord may take or
 * exchange depends on the keys he holds, for gifts also on what he recharged while it ran. The
 * rules call the checks for both directly and not through the Activity, so they have to make sure
 * themselves that it is running.
 */
#include <algorithm>

#include "Activity/ActivityTypes.h"
#include "Festivals/SecondWeekTables.h"
#include "Hero/HeroUtil.h"
#include "People.h"
#include "activities/Activities.h"
#include "contests/Rank.h"
#include "heroes/Heroes.h"
#include "proto/Activity1.pb.h"

// The festival of the second week, and who leads its days. Its tasks stand in Tasks.cpp.

namespace {

constexpr int kFestival = 58;

template <class Row>
bool isOpen(Peer& peer, const Row& row) {
    return countOf(peer, kSecondWeekKeyItemId1) >= row.happy_count;
}
// Both conditions must hold, and equal amounts are enough. A try that fails them isn't recorded,
// so the gift can still be taken later.
const auto gifts = rewardsOf<SecondWeekReceiveConfig>(
    [](Peer& peer, const auto& row) { return isOpen(peer, row) && yuanPaidIn(peer, kFestival) >= row.rmb_count; });
const auto exchanges = exchangesOf<SecondWeekExchangeConfig>(isOpen<SecondWeekExchangeConfig>);
const Activity festival({.id = kFestival});

// Has to come first in both rules below, as neither gifts nor exchanges look at the window.
void requireRunning(Peer& peer) {
    if (!isRunning(peer, kFestival)) refuse(kNotEarned);
}

const Rule state([](Peer& peer, const msg::msgc12048&, msg::msgs12048& reply) {
    for (const int row : takenOf(peer, kFestival)) reply.add_reward_list(row);
    // The two lists belong together by position, so each row must add to both.
    for (const auto& [row, times] : exchangedOf(peer, kFestival)) {
        reply.add_exchange_id_list(row);
        reply.add_exchange_count_list(times);
    }
    reply.set_recharge_price(static_cast<int>(yuanPaidIn(peer, kFestival)));
    // Others have gathered tokens, too.
    constexpr int kFirst = 200, kStep = 10;
    const int64_t keys = countOf(peer, kSecondWeekKeyItemId1);
    // With 45 keys he is 16th, as 155 / 10 gives 15. From 191 keys on he is first, and max() keeps
    // more than 200 from giving a rank below 1. Without keys the rank isn't set.
    if (keys > 0) reply.set_happy_rank(static_cast<int>(std::max<int64_t>((kFirst - keys) / kStep, 0) + 1));
});
const Rule take([](Peer& peer, const msg::msgc12049& request, msg::msgs12049&) {
    requireRunning(peer);
    gifts(peer, kFestival, request.reward_id());
});
const Rule exchange([](Peer& peer, const msg::msgc12050& request, msg::msgs12050&) {
    requireRunning(peer);
    exchanges(peer, kFestival, request.exchange_id());
});

// On the first day nobody leads yet.
const Rule leader([](Peer&, const msg::msgc12051& request, msg::msgs12051& reply) {
    constexpr int kNobody = 1;
    for (const SecondWeekDayRankingConfig& ranking : SecondWeekDayRankingConfig::rows()) {
        // A ranking of the first day is passed over here and ends at the refusal below, unless its
        // id is one of the celebration's.
        if (ranking.activity_id != request.activity_id() || ranking.day == 1) continue;
        const Lord& lord = lords().at(static_cast<size_t>(ranking.day));
        reply.set_name(lord.name);
        return reply.set_value(ranking.day == 7 ? lord.tier : lord.level);
    }
    // The celebration's: by level, by office, by orange heroes.
    constexpr int kHeroes = 9;
    if (request.activity_id() == NewActivityType::kBestKing3) {
        // This lord leads with nine orange heroes until a player has at least ten. Among players
        // with equally many, the first one visited stays ahead.
        Lord first = lords().at(14);
        int64_t most = kHeroes;
        asEachPlayer([&](Peer& player) {
            const int64_t own = std::ranges::count_if(
                heroesOf(player), [](const auto& hero) { return hero.quality() >= Quality::kOrange; });
            if (own > most) first = lordOf(player), most = own;
        });
        reply.set_name(first.name);
        reply.set_icon(first.icon);
        return reply.set_value(most);
    }
    const bool isLevel = request.activity_id() == NewActivityType::kBestKing;
    // What is neither by level nor by office is refused before a board is read.
    if (!isLevel && request.activity_id() != NewActivityType::kBestKing + 1) refuse(kNobody);
    const msg::msgrankrank first = boardOf(isLevel ? RankType::Level : RankType::Office).front();
    reply.set_name(first.role_name());
    reply.set_icon(first.role_icon());
    reply.set_value(isLevel ? first.rank_first_key() : first.rank_first_key() / kRankTier);
});

}  // namespace
