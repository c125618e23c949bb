/*
 * Lets a player save line-ups for a stage and send them one after another against a single enemy
 * whose losses carry over. Saving and fighting both pass openStage(), which checks the level and
 * the result in the stage before. A challenge runs fightOf() on the line-ups saved earlier, turns
 * the progress into items with rewardOf(), and updates the day's counter and the best result,
 * which in turn can open the next stage. The Campaign objects put the remaining tries into the
 * list of the drill ground.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "campaigns/DrillGround.h"
#include "campaigns/Rooms.h"
#include "items/Pool.h"
#include "proto/SingleDailyCopy.pb.h"
#include "shared/campaigns/StageDifficultyConfig.h"
#include "shared/campaigns/TeamCampaignConfig.h"

// The daily copies. Up to three line-ups of the player fight one after another against the same enemy. The reward
// depends on how many of the enemy's soldiers they defeat together.

namespace {

constexpr int kTries = 2, kFirstFoe = 8500;
using Cards = google::protobuf::RepeatedField<int64_t>;

struct DailyCopies {
    std::map<int, int> best;                      // best progress in percent, by difficulty
    std::map<int, std::map<int, Cards>> lineUps;  // by difficulty and number of the line-up
    SAVED_AS("DailyCopies", best, lineUps);
};
struct DailyCopiesToday {
    std::map<int, int> made, bought;  // number of challenges, by copy
    SAVED_AS("DailyCopiesToday", made, bought);
};
DailyCopies& copiesOf(Peer& peer) { return peer.role().state<DailyCopies>(); }
DailyCopiesToday& todayOf(Peer& peer) { return peer.role().today<DailyCopiesToday>(); }

// Purchases raise the day's allowance: with one bought and two made, 2 + 1 - 2 leaves one try.
int leftOf(Peer& peer, int copy) {
    return kTries + valueIn(todayOf(peer).bought, copy) - valueIn(todayOf(peer).made, copy);
}

const StageDifficultyConfig& openStage(Peer& peer, int id) {
    const auto row = StageDifficultyConfig::find(id);
    if (!row || attrOf(peer, PlayerAttr::level) < row->level_limit) refuse(kStageClosed);
    // A stage counts as the first of its copy if no row has the id right before it. So ids must be
    // consecutive within a copy, with a gap between two copies.
    const bool isFirst = !StageDifficultyConfig::find(id - 1);
    if (!isFirst && valueIn(copiesOf(peer).best, id - 1) < StageDifficultyConfig::kPassed) refuse(kStageClosed);
    return *row;
}

void describe(Peer& peer, int copy, msg::msgdailycopy& out) {
    out.set_copy_type(copy);
    out.set_left_times(leftOf(peer, copy));
    // The price list is also the limit, with one price for each purchase of the day. The copy must
    // have a row in TeamCampaignConfig, because the result of find() isn't checked.
    const auto purchases = TeamCampaignConfig::find(copy)->change_cost.size();
    out.set_reset_times(static_cast<int>(purchases) - valueIn(todayOf(peer).bought, copy));
}

void list(Peer& peer, int copy, msg::dailycopyprogress& progress) {
    if (attrOf(peer, PlayerAttr::level) >= TeamCampaignConfig::find(copy)->open_level)
        progress.set_reward_times(leftOf(peer, copy));
}
// These objects exist for their constructor, which registers the function under the id of the copy
// while the program starts.
const Campaign rebels(5, [](Peer& peer, auto& progress) { list(peer, 5, progress); });
const Campaign south(6, [](Peer& peer, auto& progress) { list(peer, 6, progress); });
const Campaign plains(7, [](Peer& peer, auto& progress) { list(peer, 7, progress); });

const Rule state([](Peer& peer, const msg::msgc12900&, msg::msgs12900& reply) {
    std::map<int, msg::msgdailycopy*> copies;
    for (const auto& row : StageDifficultyConfig::rows()) {
        // The pointer is null when a type appears for the first time, and the copy is then added
        // and described once. Later rows of that type find it here and just add their difficulty.
        msg::msgdailycopy*& copy = copies[row.type];
        if (!copy) describe(peer, row.type, *(copy = reply.add_daily_copy_list()));
        auto& difficulty = *copy->add_difficulty_list();
        difficulty.set_id(row.id);
        difficulty.set_score(valueIn(copiesOf(peer).best, row.id));
    }
});

const Rule saving([](Peer& peer, const msg::msgc12901& request, msg::msgs12901& reply) {
    const int ranks = openStage(peer, request.id()).ranks;
    std::vector<int64_t> all;
    std::map<int, Cards> teams;
    for (const Cards* cards : {&request.card_list1(), &request.card_list2(), &request.card_list3()}) {
        const int number = static_cast<int>(teams.size()) + 1;
        // `ranks` limits the number of line-ups. An empty list beyond it is accepted and stored,
        // and fightOf() skips it.
        if (number > ranks && !cards->empty()) refuse(kStageClosed);
        all.insert(all.end(), cards->begin(), cards->end());
        teams[number] = *cards;
    }
    // The cards of all line-ups are checked as one list, so that the check spans them all.
    checkLineUp(peer, all);
    for (const auto& [number, cards] : teams) {
        auto& lineUp = *reply.add_lineup();
        lineUp.set_index(number);
        *lineUp.mutable_card_list() = cards;
    }
    // Moves `teams` away, so this must come after the reply is filled.
    copiesOf(peer).lineUps[request.id()] = std::move(teams);
});

struct Outcome {
    int progress = 0;            // defeated enemy soldiers in percent
    std::map<int, double> done;  // progress after each line-up, by its number
    std::vector<msg::MSGReport> reports;
};
Outcome fightOf(Peer& peer, int stageId) {
    Outcome outcome;
    FightSide enemy = foe(peer, kFirstFoe + stageId);
    double all = 0, left = 1;
    // If nothing was saved for the stage, this finds no line-ups and the outcome has no reports.
    // The challenge is then refused.
    for (const auto& [number, cards] : copiesOf(peer).lineUps[stageId]) {
        const FightSide own = sideOf(peer, cards);
        if (own.heroes.empty()) continue;
        const msg::MSGReport& report = outcome.reports.emplace_back(fight(own, enemy));
        // The total comes from the first fight, so that later line-ups are measured against the
        // enemy's full strength.
        if (all == 0) all = static_cast<double>(report.defence().force_num_init());
        const bool isWon = report.state() == 1;
        if (isWon)
            left = 0;
        else
            left = std::min(left, static_cast<double>(report.defence().force_num_result()) / all);
        // Progress is cumulative: if the enemy starts with 1000 soldiers and the line-ups leave
        // 600 and then 250, the entries are 40 and 75.
        outcome.done[number] = (1 - left) * 100;
        if (isWon) break;
        takeLosses(enemy, report);
    }
    outcome.progress = static_cast<int>((1 - left) * 100);
    return outcome;
}

// The items in `drop_id1` are proportional to the progress. Those in `drop_id2` need a progress of a third.
ItemCounts rewardOf(const StageDifficultyConfig& row, int progress) {
    constexpr int kThird = 33;
    ItemCounts rewards;
    for (const auto& [id, count] : row.drop_id1) {
        // Any progress earns at least one of each item: 5 items at 10 percent would round down to
        // 0 and become 1, while 200 items at 45 percent give 90.
        if (progress > 0) rewards.emplace_back(id, std::max<int64_t>(1, int64_t{count} * progress / 100));
    }
    for (const int pool : row.drop_id2) {
        if (progress >= kThird) addItems(rewards, dropsOf(pool));
    }
    return rewards;
}

const Rule challenge([](Peer& peer, const msg::msgc12902& request) {
    const StageDifficultyConfig& row = openStage(peer, request.id());
    if (leftOf(peer, row.type) <= 0) refuse(kNoTries);
    const Outcome outcome = fightOf(peer, row.id);
    if (outcome.reports.empty()) refuse(RoomError::kNoLineUp);
    // Calculated once, so that the reply shows exactly the items that are given below.
    const ItemCounts rewards = rewardOf(row, outcome.progress);
    // Counted after the last refusal, so a challenge without a line-up costs no try.
    ++todayOf(peer).made[row.type];
    int& best = copiesOf(peer).best[row.id];
    best = std::max(best, outcome.progress);

    msg::msgs12902 reply;
    reply.mutable_daily_copy()->set_id(row.id);
    reply.mutable_daily_copy()->set_score(outcome.progress);
    // The last entry is the total progress. The minimum of 1 avoids a division by zero if no
    // soldier was defeated.
    const double all = std::max(1.0, std::prev(outcome.done.end())->second);
    for (int before = 0; const auto& [number, done] : outcome.done) {
        // Rounds the running total instead of the single parts, so the parts add up to 100 once
        // the progress is at least 1. With 40 and 75 the totals are 53 and 100, and the line-ups
        // get 53 and 47.
        const int share = static_cast<int>(std::lround(done * 100 / all));
        auto& damage = *reply.add_damage_list();
        damage.set_index(number);
        damage.set_damage(share - std::exchange(before, share));
    }
    describe(rewards, *reply.mutable_reward_list());
    reply.set_challenge_times(leftOf(peer, row.type));
    for (const auto& report : outcome.reports) reply.add_report_id_list(report.id());
    peer.send(reply);
    for (const auto& report : outcome.reports) {
        msg::msgs12903 push;
        *push.mutable_report() = report;
        peer.send(push);
    }
    giveItems(peer, rewards);
    countMission(peer, ProgressType::kDailyCopyFought);
});

const Rule purchase([](Peer& peer, const msg::msgc12905& request, msg::msgs12905& reply) {
    if (!findIn(StageDifficultyConfig::rows(), request.copy_type(), &StageDifficultyConfig::type)) refuse(kStageClosed);
    const auto row = TeamCampaignConfig::find(request.copy_type());
    int& bought = todayOf(peer).bought[row->id];
    // The number of purchases so far is the index of the next price, so the first one costs
    // `change_cost[0]`.
    if (bought >= std::ssize(row->change_cost)) refuse(kNoTries);
    refuseIf(spend(peer, {{Item::diamond, row->change_cost[static_cast<size_t>(bought)]}}));
    ++bought;
    describe(peer, row->id, *reply.mutable_daily_copy());
});

// "copies 2" marks the first two difficulties of every copy as passed.
const Command copies("copies", [](Peer& peer, int count) {
    std::map<int, int> passed;
    for (const auto& row : StageDifficultyConfig::rows()) {
        // Counts the rows of each type in table order, so the rows must be sorted by difficulty.
        if (passed[row.type]++ < count) copiesOf(peer).best[row.id] = StageDifficultyConfig::kPassed;
    }
});

}  // namespace
