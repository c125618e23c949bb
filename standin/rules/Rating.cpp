/*
 * Raises a legion's grade as its prestige grows, hands out military ranks, and pays by grade for
 * the season, by grade for the week, and by the lord's own prestige. describeReward works out what
 * is reached and what is taken, and claim decides by that same answer, so what is shown and what
 * is paid agree. The personal record must be reached through seasonOf, which starts it anew when
 * the season number has changed.
 */
#include <algorithm>

#include "Commands.h"
#include "Items.h"
#include "Legions.h"
#include "Pool.h"
#include "Tables.h"
#include "proto/Group1.pb.h"

// The grade of a legion, its military ranks, and what is paid for them.

namespace {

constexpr int kGone = 1, kNotYet = 10712, kNoLegion = 12201;
constexpr int kLacksPrestige = 12210, kRankFull = 12211, kNoGrade = 12212, kTaken = 12213;
constexpr int kSeason = 1, kWeek = 2, kOwn = 3;  // kinds of rewards
constexpr int kLowestRank = 9;

// Seasons of ninety days, counted from the first one's beginning.
constexpr int64_t kSeasonLength = 90 * 86400, kFirstSeason = 1759248000;
// Seasons count from 1: the first ninety days divide to 0, and day 90 begins season 2.
int64_t seasonNow() { return (now() - kFirstSeason) / kSeasonLength + 1; }
// A week is a block of seven server days and turns when their count is divisible by seven,
// whatever weekday that is.
int64_t weekNow() { return serverDayNow() / 7; }

// What a lord has earned and taken in a season.
struct Season {
    int64_t number = 0, prestige = 0, week = 0;  // the week for which he was paid last
    std::vector<int> taken[2];                   // for the grade, for his own prestige
};
Season& seasonOf(Peer& peer) {
    Season& season = peer.role().state<Season>();
    // Prestige and both lists of taken rewards start empty, but the paid week is carried over;
    // otherwise a week that spans two seasons could be paid twice.
    if (season.number != seasonNow()) season = {.number = seasonNow(), .week = season.week};
    return season;
}
// Anything but kSeason gets the second list. The weekly kind has no list, only season.week, and
// must not be passed.
std::vector<int>& takenOf(Season& season, int kind) { return season.taken[kind == kSeason ? 0 : 1]; }

void describeReward(Peer& peer, int kind, msg::msgrewardinfo& out) {
    // The lord must be in a legion; callers check that first.
    const int grade = legionOf(peer)->grade;
    Season& season = seasonOf(peer);
    out.set_reward_type(kind);
    if (kind == kWeek) {
        if (grade == 0) return;
        // Three grades share a weekly reward: grades 1 to 3 give 301, grades 4 to 6 give 302. A
        // legion without a grade gets none.
        const int reward = 300 + (grade + 2) / 3;
        season.week == weekNow() ? out.add_reward_his(reward) : out.add_reward_list(reward);
        return;
    }
    for (const auto& row : rowsOf(kind == kSeason ? "LegionRankScoreConfig" : "LegionQuarterlyPersonConfig")) {
        // Lists whatever is reached, including what was taken already; those ids appear a second
        // time in reward_his below.
        if (kind == kSeason ? row["id"] <= grade : row["min"] <= season.prestige) out.add_reward_list(row["id"]);
    }
    for (const int id : takenOf(season, kind)) out.add_reward_his(id);
}

const Rule<msg::msgc12146> information([](Peer& peer, const msg::msgc12146&) {
    if (!legionOf(peer)) return refuse<msg::msgs12146>(peer, kNoLegion);
    msg::msgs12146 reply;
    reply.set_junwei(seasonOf(peer).prestige);
    for (const int kind : {kSeason, kWeek, kOwn}) describeReward(peer, kind, *reply.add_reward_info());
    reply.set_season_num(static_cast<int>(seasonNow()));
    // The season's number is also the count of lengths until its end: season 1 ends one length
    // after kFirstSeason.
    reply.set_end_time(kFirstSeason + seasonNow() * kSeasonLength);
    peer.send(reply);
});

// The first grade gives everybody the lowest rank.
const Rule<msg::msgc12147> promotion([](Peer& peer, const msg::msgc12147&) {
    // This must also refuse a lord without a legion, since the next line dereferences it.
    if (const int error = lacksPower(peer, "promotion")) return refuse<msg::msgs12147>(peer, error);
    LegionState& legion = *legionOf(peer);
    const auto next = rowOf("LegionRankScoreConfig", "id", legion.grade + 1);
    // No next row means that the highest grade is reached. Prestige is only compared with the
    // threshold, not spent.
    if (next.is_null() || legion.prestige < next["min"]) return refuse<msg::msgs12147>(peer, kLacksPrestige);
    // Only the step from 0 to 1 sets ranks, so later promotions keep the appointments made since.
    if (++legion.grade == 1) {
        for (auto& [id, member] : legion.members) member.military = kLowestRank;
    }
    msg::msgs12147 reply;
    reply.set_rating(legion.grade);
    for (const int kind : {kSeason, kWeek}) describeReward(peer, kind, *reply.add_reward_info());
    peer.send(reply);
});

const Rule<msg::msgc12148> appointment([](Peer& peer, const msg::msgc12148& request) {
    if (const int error = lacksPower(peer, "appoint_military")) return refuse<msg::msgs12148>(peer, error);
    LegionState& legion = *legionOf(peer);
    if (legion.grade == 0) return refuse<msg::msgs12148>(peer, kNoGrade);
    const auto target = legion.members.find(request.role_id());
    if (target == legion.members.end()) return refuse<msg::msgs12148>(peer, kGone);
    // The pairs are read here as a rank and the number of its places.
    const ItemCounts places = rowOf("LegionRankScoreConfig", "id", legion.grade)["impact"];
    const auto place = std::ranges::find(places, request.military_id(), &ItemCounts::value_type::first);
    const auto holders = std::ranges::count_if(
        legion.members, [&](const auto& one) { return one.second.military == request.military_id(); });
    // The member himself is among the holders, so appointing him again to a full rank that he
    // holds is refused. A rank that this grade doesn't have counts as full.
    if (place == places.end() || holders >= place->second) return refuse<msg::msgs12148>(peer, kRankFull);
    target->second.military = request.military_id();
    msg::msgs12148 reply;
    reply.set_military_id(request.military_id());
    reply.set_role_id(request.role_id());
    peer.send(reply);
    tellMember(legion, target->first);
});

const Rule<msg::msgc12149> claim([](Peer& peer, const msg::msgc12149& request) {
    if (!legionOf(peer)) return refuse<msg::msgs12149>(peer, kNoLegion);
    const int kind = request.op_type();
    msg::msgrewardinfo info;
    describeReward(peer, kind, info);
    const auto contains = [](const auto& ids, int id) { return std::ranges::find(ids, id) != ids.end(); };
    // For the week the id comes from the server's own list, not from the request; once it is paid,
    // that list is empty and the id is 0.
    const int id = kind != kWeek ? request.id() : info.reward_list_size() > 0 ? info.reward_list(0) : 0;
    // Must be asked before the test of reward_list, which for the other kinds still contains taken
    // ids.
    if (contains(info.reward_his(), id) || (kind == kWeek && info.reward_his_size() > 0))
        return refuse<msg::msgs12149>(peer, kTaken);
    if (!contains(info.reward_list(), id)) return refuse<msg::msgs12149>(peer, kNotYet);
    const ItemCounts items = kind == kWeek     ? rowOf("RewardConfig", "id", id)["rewardlist"]
                             : kind == kSeason ? rowOf("LegionRankScoreConfig", "id", id)["reward"]
                                               : rowOf("LegionQuarterlyPersonConfig", "id", id)["reward"];
    if (items.empty()) return refuse<msg::msgs12149>(peer, kNotYet);
    // Marked as taken before the reply is built, so the second describeReward already shows it as
    // taken.
    if (kind == kWeek)
        seasonOf(peer).week = weekNow();
    else
        takenOf(seasonOf(peer), kind).push_back(id);
    giveItems(peer, items);
    msg::msgs12149 reply;
    describeReward(peer, kind, *reply.mutable_reward_info());
    describe(items, *reply.mutable_reward_list());
    peer.send(reply);
});

// Prestige of a war, for the lord and his legion.
const Command prestige("prestige", [](Peer& peer, int64_t count) {
    // A lord without a legion still earns prestige of his own.
    if (LegionState* legion = legionOf(peer)) legion->prestige += count;
    seasonOf(peer).prestige += count;
});

}  // namespace
