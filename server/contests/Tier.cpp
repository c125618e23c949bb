/*
 * Keeps each player's tier, stars and score, and pays what depends on them: a salary, a box for
 * each tier, and season rewards by mail. All access to the saved Tier goes through stateOf, which
 * fills in a new one first. Changes of the tier end with rise(), which keeps both highest values
 * up to date. At the start of a server day, paySeason closes a season that has ended.
 */
#include <algorithm>
#include <set>

#include "Commands.h"
#include "People.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "shared/contests/MatchTables.h"
#include "shared/contests/MatchingConfig.h"
#include "social/Mail.h"

// The tiers of the ranked match (官职), and their rewards.

namespace {

constexpr int kTaken = 11215, kNotReached = 11216;

// The tiers whose box the player has already taken. It is kept in the lasting state, so each box
// is given once.
struct OfficeBoxes {
    std::set<int> tiers;
    SAVED_AS("OfficeBoxes", tiers);
};
struct Salary {
    bool isTaken = false;
    SAVED_AS("Salary", isTaken);
};

Recurrence seasons() {
    constexpr int kDays = 30;
    return fromServerDay(1, kDays, kDays);
}

void sendInfo(Peer& peer) {
    const Tier tier = tierOf(peer);
    msg::msgs11200 info;
    info.set_rank_level(tier.now);
    info.set_max_rank_level(tier.highest);
    info.set_season_max_rank_level(tier.seasonHighest);
    info.set_star_level(tier.star);
    info.set_score(tier.score);
    info.set_season_num(matchSeason().number);
    info.set_season_end_time(matchSeason().end);
    describeTeam(peer, info);
    peer.send(info);
}

const RoleRule login(sendInfo);
const Rule info([](Peer& peer, const msg::msgc11200&) { sendInfo(peer); });
const Command set("tier", [](Peer& peer, int to) { setTier(peer, to); });

const Rule pay([](Peer& peer, const msg::msgc11217&, msg::msgs11217& reply) {
    const std::set<int>& tiers = peer.role().state<OfficeBoxes>().tiers;
    reply.set_is_reward(peer.role().today<Salary>().isTaken);
    reply.mutable_reward_rank_list()->Assign(tiers.begin(), tiers.end());
    reply.set_max_rank(tierOf(peer).highest);
});

const Rule salary([](Peer& peer, const msg::msgc11215&, msg::msgs11215&) {
    // Tests and sets the flag in one step: the first request finds false and is paid, the next
    // finds true and is refused.
    if (std::exchange(peer.role().today<Salary>().isTaken, true)) refuse(kTaken);
    giveItems(peer, MatchingConfig::find(tierOf(peer).now)->per_diem);
    countMission(peer, ProgressType::kOfficePaid);
});

Tier& stateOf(Peer& peer) {
    Tier& own = peer.role().state<Tier>();
    // A tier of 0 marks a state that was never filled in, since setTier and addScore don't go
    // below 1. The four values are tier, highest tier, stars and score.
    if (own.now == 0) own = peer.role().isNewcomer ? Tier{1, 1} : Tier{5, 5, 0, 14};  // high enough to reset heroes
    if (own.season == 0) {
        own.season = matchSeason().number;
        own.rise();
    }
    return own;
}

// Sends the rewards of a finished season: one for the player's highest tier in this season, and one for the season's
// goal. Players reach this goal with a tier or with a number of victories.
void paySeason(Peer& peer) {
    Tier& own = stateOf(peer);
    const int season = matchSeason().number;
    // Makes repeated calls harmless: a season is paid only while the player's recorded season lies
    // behind the current one.
    if (own.season >= season) return;
    const auto goal = SeasonConfig::find(own.season);
    const auto reward = SeasonRewardConfig::of(own.season, own.seasonHighest);
    ItemCounts gains = reward ? ItemCounts(reward->office_reward) : ItemCounts();
    // The victories are counted only if the tier misses the goal.
    if (goal && (own.seasonHighest >= goal->rank_limit ||
                 matchesWonIn(peer, seasons().turn(own.season)) >= SeasonConfig::kWins))
        addItems(gains, {goal->reward});
    if (!gains.empty())
        sendMail(peer.role().id, "赛季奖励",
                 "第" + std::to_string(own.season) + "赛季落幕，您的最高官职为" +
                     MatchingConfig::find(own.seasonHighest)->rank_level + "，特此奖赏。",
                 gains);
    // These values change only after the mail, which still needs the old season and its highest
    // tier. The new season starts from the tier that the player has now; the tier itself isn't
    // reset.
    own.season = season;
    own.seasonHighest = own.now;
    sendInfo(peer);
}
const WorldRule midnight(newDay, [] { asEachPlayer(paySeason); });

const Rule office([](Peer& peer, const msg::msgc11216& request) {
    const int tier = request.rank_level();
    // Compares with the highest tier ever, so a box can still be taken after the player has
    // dropped.
    if (tier < 1 || tier > tierOf(peer).highest) refuse(kNotReached);
    const ItemCounts& box = MatchingConfig::find(tier)->office_box;
    if (!peer.role().state<OfficeBoxes>().tiers.insert(tier).second) refuse(kTaken);
    msg::msgs11216 reply;
    reply.set_rank_level(tier);
    peer.send(reply);
    giveItems(peer, box);
});

}  // namespace

Recurrence::Turn matchSeason() { return seasons().at(now()).value_or(Recurrence::Turn()); }

Tier tierOf(Peer& peer) { return stateOf(peer); }

void setTier(Peer& peer, int tier) {
    Tier& own = stateOf(peer);
    own.now = std::clamp(tier, 1, kHighestTier);
    // The highest tiers survive a lower setting, because rise() only ever raises them.
    own.star = own.score = 0;
    own.rise();
    sendInfo(peer);
}

// Carries score over into stars and tiers, in both directions. If a star takes 100 points and a
// tier 3 stars, tier 4 with 2 stars and 80 points plus 50 becomes tier 5 with 0 stars and 30
// points. Minus 50 leads back to tier 4, 2 stars, 80 points. Unlike setTier, it sends nothing to
// the client.
void addScore(Peer& peer, int score) {
    Tier own = stateOf(peer);  // a copy, so that a missing row changes nothing
    // Looks up the row of own.now at each call, so the limits follow the tier while the loops
    // change it.
    const auto whole = [&](int MatchingConfig::* column) { return (*MatchingConfig::find(own.now)).*column; };
    own.score += score;
    while (own.score >= whole(&MatchingConfig::score)) {
        own.score -= whole(&MatchingConfig::score);
        ++own.star;
        // In the highest tier, stars keep adding up without a limit.
        if (own.now < kHighestTier && own.star >= whole(&MatchingConfig::star)) {
            ++own.now;
            own.star = 0;
        }
    }
    while (own.score < 0 && (own.star > 0 || own.now > 1)) {
        if (own.star == 0) {
            --own.now;
            // Filled with the lower tier's full number of stars, of which the next step takes one.
            own.star = whole(&MatchingConfig::star);
        }
        --own.star;
        own.score += whole(&MatchingConfig::score);
    }
    // In tier 1 without stars there is nothing left to lose, so a remaining debt is dropped.
    own.score = std::max(0, own.score);
    own.rise();
    stateOf(peer) = own;
}
