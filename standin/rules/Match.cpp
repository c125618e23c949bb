/*
 * Keeps a role's tier, stars and score, and pays a salary by the current tier once a day and a
 * reward once for each tier up to the highest reached. addScore turns points into stars and stars
 * into tiers, in both directions, while setTier jumps to a tier and sends the new state. Both only
 * raise the highest tier, so its rewards can still be claimed after a fall.
 */
#include <algorithm>
#include <set>

#include "Commands.h"
#include "Items.h"
#include "MatchTeam.h"
#include "Tables.h"
#include "Tier.h"
#include "Util/ServerDate.h"

// The ladder of the ranked match, and what it pays.

namespace {

constexpr int kTaken = 11215, kNotReached = 11216;

struct Taken {
    std::set<int> tiers;
};
struct Salary {
    bool isTaken = false;
};

void sendInfo(Peer& peer) {
    constexpr int kSeason = 3, kDaysLeft = 20;
    const Tier tier = tierOf(peer);
    msg::msgs11200 info;
    info.set_rank_level(tier.now);
    info.set_max_rank_level(tier.highest);
    info.set_season_max_rank_level(tier.highest);
    info.set_star_level(tier.star);
    info.set_score(tier.score);
    info.set_season_num(kSeason);
    info.set_season_end_time(serverMidnight(now()) + kDaysLeft * kDaySeconds);
    describeTeam(peer, info);
    peer.send(info);
}

const RoleRule login(sendInfo);
const Rule<msg::msgc11200> info([](Peer& peer, const msg::msgc11200&) { sendInfo(peer); });
const Command set("tier", [](Peer& peer, int to) { setTier(peer, to); });

const Rule<msg::msgc11217> pay([](Peer& peer, const msg::msgc11217&) {
    const std::set<int>& tiers = peer.role().state<Taken>().tiers;
    msg::msgs11217 reply;
    reply.set_is_reward(peer.role().today<Salary>().isTaken);
    reply.mutable_reward_rank_list()->Assign(tiers.begin(), tiers.end());
    reply.set_max_rank(tierOf(peer).highest);
    peer.send(reply);
});

const Rule<msg::msgc11215> salary([](Peer& peer, const msg::msgc11215&) {
    // The exchange marks the salary as taken and returns the old mark in one step: the day's first
    // request sees false and is paid, the next sees true.
    if (std::exchange(peer.role().today<Salary>().isTaken, true)) return refuse<msg::msgs11215>(peer, kTaken);
    giveItems(peer, rowOf("MatchingConfig", "id", tierOf(peer).now)["per_diem"]);
    peer.send(msg::msgs11215());
});

const Rule<msg::msgc11216> office([](Peer& peer, const msg::msgc11216& request) {
    const int tier = request.rank_level();
    if (tier < 1 || tier > tierOf(peer).highest) return refuse<msg::msgs11216>(peer, kNotReached);
    // The range was checked before, so a refused tier is never noted as taken; insert reports
    // false for one that was.
    if (!peer.role().state<Taken>().tiers.insert(tier).second) return refuse<msg::msgs11216>(peer, kTaken);
    msg::msgs11216 reply;
    reply.set_rank_level(tier);
    peer.send(reply);
    giveItems(peer, rowOf("MatchingConfig", "id", tier)["office_box"]);
});

}  // namespace

Tier tierOf(Peer& peer) { return peer.role().state<Tier>(); }

void setTier(Peer& peer, int tier) {
    Tier& own = peer.role().state<Tier>();
    // The star isn't named, so it goes back to the default of Tier. The highest is read from the
    // old value before the assignment replaces it.
    own = {.now = std::clamp(tier, 1, kHighestTier), .highest = own.highest, .score = 0};
    own.highest = std::max(own.highest, own.now);
    sendInfo(peer);
}

void addScore(Peer& peer, int score) {
    Tier& own = peer.role().state<Tier>();
    // Reads the row of own.now at each call, so the loops below use the new tier's numbers as soon
    // as the tier changes.
    const auto whole = [&](const char* column) { return rowOf("MatchingConfig", "id", own.now)[column].get<int>(); };
    own.score += score;
    // With 100 points to a star and 3 stars to a tier, 2 stars and 90 points plus 30 make 120: 20
    // points remain, the third star lifts the tier, and the stars restart at 0. On the highest
    // tier stars just go on adding up.
    while (own.score >= whole("score")) {
        own.score -= whole("score");
        ++own.star;
        if (own.now < kHighestTier && own.star >= whole("star")) {
            ++own.now;
            own.star = 0;
        }
    }
    // The way down borrows a star at a time. With the same numbers, tier 2 with 0 stars and -10
    // points becomes tier 1 with 3 stars, then 2 stars and 90 points.
    while (own.score < 0 && (own.star > 0 || own.now > 1)) {
        if (own.star == 0) {
            --own.now;
            own.star = whole("star");
        }
        --own.star;
        own.score += whole("score");
    }
    // On tier 1 without stars there is nothing left to borrow from, so the remaining debt is
    // dropped.
    own.score = std::max(0, own.score);
    own.highest = std::max(own.highest, own.now);
}
