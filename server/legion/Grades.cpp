#include <algorithm>
#include <array>

#include "Calendar.h"
#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "shared/activities/QueueTables.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/FamilyTables.h"
#include "shared/legion/RatingTables.h"
#include "social/Mail.h"

// The grade of a legion, the military ranks of its members, and the rewards for the grade and for the members' own
// prestige.

namespace {

using namespace LegionError;
constexpr int kSeason = 1, kWeek = 2, kOwn = 3;  // kinds of rewards

Recurrence seasons() {
    constexpr int kDays = 90;
    return fromServerDay(1, kDays, kDays);
}

// What a lord has earned and taken in the current season.
struct Season {
    int64_t prestige = 0, week = 0;  // `week`: the week whose reward he took last
    // Ids of the taken rewards: for the legion's grade, and for his own prestige.
    std::array<std::vector<int>, 2> taken;
    SAVED_AS("Season", prestige, week, taken);
};
Season& seasonOf(Peer& peer) { return peer.role().state<Season>(); }
std::vector<int>& claimedRowsOf(Season& season, int kind) { return season.taken[kind == kSeason ? 0 : 1]; }

void describeReward(Peer& peer, int kind, msg::msgrewardinfo& out) {
    const int grade = legionOf(peer)->grade;
    Season& season = seasonOf(peer);
    out.set_reward_type(kind);
    if (kind == kWeek) {
        if (grade == 0) return;
        const int reward = 300 + (grade + 2) / 3;
        season.week == serverWeekNow() ? out.add_reward_his(reward) : out.add_reward_list(reward);
        return;
    }
    for (int id = 1; kind == kSeason && id <= grade; ++id) out.add_reward_list(id);
    for (const auto& row : LegionQuarterlyPersonConfig::rows()) {
        if (kind == kOwn && row.min <= season.prestige) out.add_reward_list(row.id);
    }
    for (const int id : claimedRowsOf(season, kind)) out.add_reward_his(id);
}

// What the page 军衔 of the legion shows.
msg::msgs12146 rewardsFor(Peer& peer) {
    msg::msgs12146 all;
    all.set_junwei(seasonOf(peer).prestige);
    for (const int kind : {kSeason, kWeek, kOwn}) describeReward(peer, kind, *all.add_reward_info());
    const Recurrence::Turn season = seasons().at(now()).value_or(Recurrence::Turn());
    all.set_season_num(season.number);
    all.set_end_time(season.end);
    return all;
}
const Rule information([](Peer& peer, const msg::msgc12146&, msg::msgs12146& reply) {
    if (!legionOf(peer)) refuse(kNoLegion);
    reply = rewardsFor(peer);
});

// With the first grade, all members get the lowest military rank.
const Rule promotion([](Peer& peer, const msg::msgc12147&, msg::msgs12147& reply) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::promotion));
    LegionState& legion = *legionOf(peer);
    const auto next = LegionRankScoreConfig::find(legion.grade + 1);
    if (!next || legion.prestige < next->min) refuse(kLacksPrestige);
    if (++legion.grade == 1) {
        for (auto& [id, member] : legion.members) member.military = kLowestRank;
    }
    reply.set_rating(legion.grade);
    for (const int kind : {kSeason, kWeek}) describeReward(peer, kind, *reply.add_reward_info());
    showOthers(peer.role().id, [](Peer& other) { other.send(rewardsFor(other)); });
});

const Rule appointment([](Peer& peer, const msg::msgc12148& request) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::appoint_military));
    LegionState& legion = *legionOf(peer);
    if (legion.grade == 0) refuse(kNoGrade);
    const auto target = legion.members.find(request.role_id());
    if (target == legion.members.end()) refuse(kNoMember);
    if (!legion.hasPlaceFor(request.military_id())) refuse(kRankFull);
    target->second.military = request.military_id();
    msg::msgs12148 reply;
    reply.set_military_id(request.military_id());
    reply.set_role_id(request.role_id());
    peer.send(reply);
    sendMember(legion, target->first);
});

const ArmyBonus rank([](Peer& peer, ArmyBonusSum& all) {
    const LegionState* legion = legionOf(peer);
    const auto row = legion ? LegionMilitaryConfig::find(legion->members.at(peer.role().id).military) : nullptr;
    if (row) all.add({row->impact.begin(), row->impact.end()});
});

ItemCounts rewardOf(int kind, int id) {
    return kind == kWeek     ? RewardConfig::find(id)->rewardlist
           : kind == kSeason ? LegionRankScoreConfig::find(id)->reward
                             : LegionQuarterlyPersonConfig::find(id)->reward;
}

// Marks a reward as taken and returns its items. `asked` is the id of the reward; it is ignored for the weekly reward,
// because the legion's grade decides which one it is.
ItemCounts takeReward(Peer& peer, int kind, int asked) {
    if (!legionOf(peer)) refuse(kNoLegion);
    msg::msgrewardinfo info;
    describeReward(peer, kind, info);
    const auto contains = [](const auto& ids, int id) { return std::ranges::find(ids, id) != ids.end(); };
    const int id = kind != kWeek ? asked : info.reward_list_size() > 0 ? info.reward_list(0) : 0;
    if (contains(info.reward_his(), id) || (kind == kWeek && info.reward_his_size() > 0)) refuse(kRankRewardTaken);
    if (!contains(info.reward_list(), id)) refuse(kNotEarned);
    const ItemCounts items = rewardOf(kind, id);
    if (items.empty()) refuse(kNotEarned);
    if (kind == kWeek)
        seasonOf(peer).week = serverWeekNow();
    else
        claimedRowsOf(seasonOf(peer), kind).push_back(id);
    return items;
}
const Rule claim([](Peer& peer, const msg::msgc12149& request, msg::msgs12149& reply) {
    const ItemCounts items = takeReward(peer, request.op_type(), request.id());
    giveItems(peer, items);
    describeReward(peer, request.op_type(), *reply.mutable_reward_info());
    describe(items, *reply.mutable_reward_list());
});
// An unclaimed weekly reward is also sent by mail at the end of a season, because the legion then loses its grade.
const UnclaimedRule weekly([](Peer& peer, UnclaimedRewards& left) {
    const auto season = seasons().at(now());
    if (isWeekEnd() || (season && season->end == now()))
        left.take("军团每周奖励", [&] { return takeReward(peer, kWeek, 0); });
});

// At the start of a season, the prestige of players and legions, the grades and the military ranks are reset. Players
// who are in a legion get their unclaimed rewards by mail.
int64_t newSeason(int64_t after) {
    const auto season = seasons().at(after);
    return season ? season->end + 1 : seasons().first;
}
const WorldRule season(newSeason, [] {
    asEachPlayer([](Peer& player) {
        ItemCounts left;
        for (const int kind : {kSeason, kOwn}) {
            msg::msgrewardinfo info;
            if (legionOf(player)) describeReward(player, kind, info);
            for (const int id : info.reward_list()) {
                if (std::ranges::count(info.reward_his(), id) == 0) addItems(left, rewardOf(kind, id));
            }
        }
        if (!left.empty()) sendMail(player.role().id, "军团赛季奖励", "上赛季您尚有未领取的奖励，现予补发。", left);
        seasonOf(player) = {.week = seasonOf(player).week};
    });
    for (auto& [id, legion] : allLegions()) {
        legion.prestige = legion.grade = 0;
        for (auto& [role, member] : legion.members) member.military = 0;
    }
});

const Command gain("prestige", addPrestige);

}  // namespace

bool LegionState::hasPlaceFor(int military) const {
    const auto row = LegionRankScoreConfig::find(grade);
    const auto holders =
        std::ranges::count_if(members, [=](const auto& one) { return one.second.military == military; });
    return row && holders < valueIn(std::map(row->impact.begin(), row->impact.end()), military);
}

void addPrestige(Peer& peer, int64_t prestige) {
    seasonOf(peer).prestige += prestige;
    LegionState* legion = legionOf(peer);
    if (!legion) return;
    legion->earnPrestige(legion->members.at(peer.role().id), prestige);
    sendMember(*legion, peer.role().id);
}
