/*
 * Keeps a pass for each lord: it offers him weighted random tasks, tracks the ones he accepts, and
 * turns claimed tasks into points that open rewards. The saved state is Decree, which starts
 * afresh when the activity begins again, and DecreeToday, which holds the daily counters. Most
 * requests reach the pass through passOf(), which first draws missing tasks and credits free
 * refreshes that have become due. Accepted tasks run as missions of type kTask, and claiming one
 * adds its points. Points from tiers and matches are computed on demand and added by pointsOf(),
 * so they are never stored in the pass.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Tables.h"
#include "account/Recharge.h"
#include "activities/Activities.h"
#include "activities/Missions.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "items/Pool.h"
#include "proto/Achievement.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/DecreeTables.h"

// The decree pass (政令). The lord accepts tasks and gets points for them, and the points bring rewards.

namespace {

constexpr AchieveType kTask = AchieveType::kDecree;
constexpr int kPass = NewActivityType::kDecreeTask, kTasksADay = 10;
constexpr int kBought = 2;  // the track of rewards that the player must buy

// `accepted` is a subset of `offer`, and `over` is a subset of `accepted`. `refreshTime` only has
// a meaning while `freeRefreshes` is below its limit.
struct Decree {
    int points = 0;
    bool hasBought = false;
    std::set<int> rewards;            // ids of the rewards that the lord has taken
    std::vector<int> offer;           // the tasks that the lord can choose from, including the accepted ones
    std::map<int, int64_t> accepted;  // accepted tasks and when he accepted them
    std::set<int> over;               // accepted tasks that weren't finished in time
    int freeRefreshes = 0;
    int64_t refreshTime = 0;  // when the wait for the next free refresh began
    SAVED_AS("Decree", points, hasBought, rewards, offer, accepted, over, freeRefreshes, refreshTime);
    // Later code dereferences the table rows of accepted tasks without a check, so ids that the
    // tables no longer have must go. `over` can keep such ids, because it is only consulted for
    // accepted tasks.
    void fitTables() {
        offer = knownIds<DecreeTaskConfig>(offer);
        accepted = knownIds<DecreeTaskConfig>(accepted);
    }
};
// `done` counts claimed tasks, not accepted ones. `refreshes` counts only those that were paid
// for, and it sets the price of the next.
struct DecreeToday {
    int done = 0, refreshes = 0;
    SAVED_AS("DecreeToday", done, refreshes);
};

// Draws without replacement, so no task is offered twice. Rows without a positive weight never
// appear, and a short table gives fewer than four offers. Points, taken rewards and free refreshes
// stay as they are.
void drawTasks(Decree& pass) {
    constexpr size_t kOffers = 4;
    pass.offer.clear();
    pass.accepted.clear();
    pass.over.clear();
    std::vector<std::pair<int, int>> tasks;
    for (const DecreeTaskConfig& row : DecreeTaskConfig::rows()) {
        if (row.weight > 0) tasks.emplace_back(row.id, row.weight);
    }
    while (pass.offer.size() < kOffers && !tasks.empty()) {
        pass.offer.push_back(drawByWeight(tasks));
        std::erase_if(tasks, [&](const auto& task) { return task.first == pass.offer.back(); });
    }
}

Decree& passOf(Peer& peer) {
    const int max = argOf("decree_task_refresh_limit"), interval = argOf("decree_task_refresh_time");
    Decree& pass = stateIn<Decree>(peer, kPass);
    if (pass.offer.empty()) {  // a new pass, or new tables have replaced all tasks
        pass.freeRefreshes = max;
        drawTasks(pass);
    }
    // Advancing by whole intervals keeps the part of a wait that has already passed. With a limit
    // of 3, an interval of 3600, one refresh left and a `refreshTime` of 10000, a call at 17500
    // gives two refreshes and leaves 17200.
    while (pass.freeRefreshes < max && pass.refreshTime + interval <= now()) {
        ++pass.freeRefreshes;
        pass.refreshTime += interval;
    }
    return pass;
}

// The points for the lord's highest tier (官职), and for the score that he has won in matches since the pass began.
int officePoints(Peer& peer) {
    constexpr int kEach = 20;
    const auto window = windowOf(peer, kPass);
    const int won = window ? scoreWonIn(peer, {.begin = window->begin, .end = window->end}) : 0;
    // The limit applies to the sum: tier 6 and a score of 35 give 155, which a limit of 150 cuts
    // to 150.
    return std::min(tierOf(peer).highest * kEach + won, argOf("decree_office_limit"));
}
int pointsOf(Peer& peer) { return passOf(peer).points + officePoints(peer); }

// A row counts as soon as its points are reached, even if its reward hasn't been taken. Rows of
// the bought track count only after the purchase.
int tasksAtOnce(Peer& peer) {
    int tasks = 1;
    for (const DecreeRewardConfig& row : DecreeRewardConfig::rows()) {
        const bool isOpen = row.track != kBought || passOf(peer).hasBought;
        if (isOpen && row.points <= pointsOf(peer)) tasks = std::max(tasks, row.task_num);
    }
    return tasks;
}

// ---------------------------------------------------------------- tasks

const MissionLine tasks({
    .type = kTask,
    .table = missionsOf<DecreeTaskConfig>,
    .offer =
        [](Peer& peer) {
            // Reads the state directly instead of through passOf(), so listing the missions never
            // draws new tasks.
            const Decree& pass = stateIn<Decree>(peer, kPass);
            std::vector<int> ids;
            for (const auto& [id, time] : pass.accepted) {
                if (!pass.over.contains(id)) ids.push_back(id);
            }
            return ids;
        },
    .onClaim =
        [](Peer& peer, const Mission& task, msg::msgs11902&) {
            passOf(peer).points += DecreeTaskConfig::find(task.id)->points;
            ++peer.role().today<DecreeToday>().done;
        },
});

const RoleRule clock(nullptr, [](Peer& peer) {
    Decree& pass = stateIn<Decree>(peer, kPass);
    for (const auto& [id, time] : pass.accepted) {
        // The last second still counts: a task accepted at 1000 with a time of 600 is late from
        // 1601. Only unfinished tasks expire, so a finished one can still be claimed later.
        const bool isLate = time + DecreeTaskConfig::find(id)->time < now();
        if (isLate && missionState(peer, kTask, id) == AchieveState::kUpdating) pass.over.insert(id);
    }
});

// Claims all finished tasks. Called before the tasks are replaced and when the pass ends, so that their points aren't
// lost.
void claimTasks(Peer& peer) {
    for (const msg::msgprogress& task : progressOf(peer, kTask)) {
        if (task.state() == static_cast<int>(AchieveState::kHaseFinish)) claimMission(peer, kTask, task.id());
    }
}

const Rule accept([](Peer& peer, const msg::msgc11915& request, msg::msgs11915& reply) {
    Decree& pass = passOf(peer);
    const int id = request.id();
    // Finished tasks free their slot even before they are claimed.
    const auto running = std::ranges::count_if(pass.accepted, [&](const auto& task) {
        return missionState(peer, kTask, task.first) == AchieveState::kUpdating;
    });
    if (!isRunning(peer, kPass) || std::ranges::count(pass.offer, id) == 0 || pass.accepted.contains(id) ||
        peer.role().today<DecreeToday>().done >= kTasksADay || running >= tasksAtOnce(peer))
        refuse(kConditionNotMet);
    pass.accepted[id] = now();
    beginMission(peer, kTask, id);
    reply.mutable_misson()->set_id(id);
    reply.mutable_misson()->set_time(now());
});

// ---------------------------------------------------------------- the state of the pass

template <class Reply>
void describe(Peer& peer, Reply& reply) {
    const Decree& pass = passOf(peer);
    const auto& today = peer.role().today<DecreeToday>();
    *reply.mutable_achievement() = listOf(peer, kTask);
    msg::msgdecreearg& state = *reply.mutable_decreearg();
    // This total already includes the office points that the next field shows separately.
    state.set_decree_jifen(pointsOf(peer));
    state.set_office_jifen(officePoints(peer));
    state.set_vip(pass.hasBought ? 1 : 0);
    state.mutable_cur_mission()->Assign(pass.offer.begin(), pass.offer.end());
    for (const auto& [id, time] : pass.accepted) {
        msg::msgdecreemisson& task = *state.add_self_mission_list();
        task.set_id(id);
        task.set_time(time);
    }
    state.mutable_rewardlist()->Assign(pass.rewards.begin(), pass.rewards.end());
    state.set_refresh_time(pass.refreshTime);
    state.set_left_times(pass.freeRefreshes);
    state.set_times(today.refreshes);
    state.set_finish_task_num(today.done);
}
const Rule state([](Peer& peer, const msg::msgc11912&, msg::msgs11912& reply) { describe(peer, reply); });

int refreshPrice(int refreshes) {
    int price = 0;
    // The last pair whose `first` isn't above the count wins, so the pairs must ascend. With (0,
    // 10), (3, 20), (5, 50), the fifth paid refresh of a day sees a count of 4 and costs 20.
    for (const auto& [first, cost] : ArgConfig::getPairs("decree_task_refresh_cost")) {
        if (price == 0 || refreshes >= first) price = cost;
    }
    return price;
}
const Rule refresh([](Peer& peer, const msg::msgc11913&, msg::msgs11913& reply) {
    Decree& pass = passOf(peer);
    if (!isRunning(peer, kPass)) refuse(kConditionNotMet);
    if (pass.freeRefreshes > 0) {
        // The wait starts only when the stock was full before this refresh. Otherwise a wait is
        // already running and must go on. Without the new time, passOf() would measure from an old
        // one and could return the refresh at once.
        if (pass.freeRefreshes-- == argOf("decree_task_refresh_limit")) pass.refreshTime = now();
    } else {
        int& refreshes = peer.role().today<DecreeToday>().refreshes;
        refuseIf(spend(peer, {{Item::diamond, refreshPrice(refreshes)}}));
        ++refreshes;
    }
    claimTasks(peer);
    drawTasks(pass);
    describe(peer, reply);
});

// ---------------------------------------------------------------- rewards

ItemCounts takeLevel(Peer& peer, int, int id) {
    Decree& pass = passOf(peer);
    const auto row = DecreeRewardConfig::find(id);
    // The insertion comes last, so a refused request doesn't mark the reward as taken. Buying the
    // track late also opens its rewards for points reached earlier.
    if (!row || row->points > pointsOf(peer) || (row->track == kBought && !pass.hasBought) ||
        !pass.rewards.insert(id).second)
        refuse(kNotEarned);
    return row->reward;
}
const Activity decree({
    .id = kPass,
    .window = byCalendar,
    .days = 30,
    .rewards = {takeLevel, idsOf<DecreeRewardConfig>},
    .afterDay =
        [](Peer& peer, int) {
            // This runs after each day of the pass, but unfinished days must leave the claiming to
            // the lord.
            if (windowOf(peer, kPass)->end <= now()) claimTasks(peer);
        },
});
const Rule reward([](Peer& peer, const msg::msgc11914& request, msg::msgs11914&) {
    claimReward(peer, kPass, request.reward_id());
});

const Product track({}, [](Peer& peer, const ShopConfig& product) {
    // The product's id comes from the arguments in the tables, so it is compared at the purchase.
    // The purchase belongs to the current pass and doesn't carry over to the next.
    if (product.id == argOf("decree_recharge_money")) passOf(peer).hasBought = true;
});

}  // namespace
