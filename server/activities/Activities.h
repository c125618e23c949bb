#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "Server.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"
#include "shared/items/ItemTables.h"

// The activities (活动) of the development server. Features register them like this:
//
//   // Gifts for levels.
//   const Activity levels({.id = 6,
//                          .window = always,
//                          .rewards = rewardsOf<UplevelConfig>([](Peer& peer, const UplevelConfig& row) {
//                              return attrOf(peer, PlayerAttr::level) >= row.level;
//                          })});
//
// Rewards that a lord has earned but not taken are mailed to him at the end of the activity's last day. In a daily
// activity, and for tasks with Tasks::Today, this happens at the end of each day.
//
// The tasks of an activity are the rows of OpenTaskConfig with its id. The server counts and lists them and gives their
// rewards, without further code:
//
//   const Activity goals({.id = 9, .window = firstDays(7), .tasks = Activity::Tasks::Ever});
//
// Activities with `byCalendar` run for all players at the same time, see data/tables/ActivityCalendarConfig.json:
//
//   const Activity lots({.id = 43, .window = byCalendar});
//
// The rules for these requests are in Activities.cpp: 12009 lists the lord's activities, 12004 takes a reward, 12014
// makes an exchange, and 12008 lists tasks. If the client requests more data of an activity, the feature has a rule for
// that. describeActivity() fills in the fields that such replies have in common. The developers' command "activity 9 3"
// opens activity 9 as if today were its third day. It also opens activities that have no window or aren't registered
// here.

struct ActivityWindow {
    int64_t begin = -1, end = -1;  // server times in seconds; negative: no limit
    FIELDS(begin, end);
    bool holds(int64_t time) const { return (begin < 0 || time >= begin) && (end < 0 || time <= end); }
};

class Activity {
public:
    // Returns when the activity begins and ends for a lord, or nullopt if he doesn't have it.
    using Window = std::function<std::optional<ActivityWindow>(Peer&, int activityId)>;
    // The period in which progress counts for the tasks.
    enum class Tasks {
        Ever,  // since the lord was created
        Today,
        WhileItRuns
    };
    // `row` is the id in the request. In most activities, this is the id of a table row.
    struct Rewards {
        // Returns the reward and marks it as taken, or refuses.
        std::function<ItemCounts(Peer&, int activityId, int row)> take;
        std::function<std::vector<int>()> rows;  // rewards that are mailed if the lord has earned them, but not taken
    };
    struct Info {
        int id = 0;
        Window window;  // null: only the developers' command opens the activity
        int days = 7;   // duration if the developers' command opens it
        // The lord can take `rewards` again each day. Unclaimed rewards, also those of tasks, are mailed at the end of
        // the day.
        bool isDaily = false;
        Rewards rewards;
        // Takes the price and returns the items, or refuses.
        std::function<ItemCounts(Peer&, int activityId, int row)> exchange;
        std::optional<Tasks> tasks;
        // Tokens among the rewards. If they are unclaimed, they go into the bag and not into a mail, because
        // `lastExchanges` and the ranking of the second week need them there.
        std::vector<int> tokens;
        // Exchanges that the server makes with the remaining tokens when the activity ends. The items are mailed.
        std::function<std::vector<int>()> lastExchanges;
        std::function<void(Peer&, msg::msgs12008&)> describe;  // adds data to the list of tasks
        // Called for each player in the last second of each day of the activity, also if he is offline, for example to
        // mail the reward of a ranking. `day` counts from 1.
        std::function<void(Peer&, int day)> afterDay;
    };
    explicit Activity(Info info);
};

// --- windows

inline ActivityWindow always(Peer&, int) { return {}; }
ActivityWindow today(Peer&, int);
// Uses the times in ActivityCalendarConfig. A lord has the activity when he has reached its level. The window remains
// after its end until the activity comes again, so that the lord's data remains, too. If the table changes, a run that
// has begun for the lord keeps its dates. A run with new dates is the same one if it shares at least half of its time
// with the old one.
std::optional<ActivityWindow> byCalendar(Peer& peer, int activityId);
void forgetCalendarRuns(Peer& peer);  // for developers' commands that move all dates
// Runs once a week. Sunday is 1, and 2030 means 20:30.
Activity::Window weekly(int weekday, int from, int to);
// Runs from day `from` to day `to` of each lord. Day 1 is the day on which he was created.
Activity::Window ownDays(int from, int to);
inline auto firstDays(int days) { return ownDays(1, days); }
bool isByCalendar(int activityId);  // false if a feature has given it another window, or if it has no rule

// --- the state of an activity for a lord

std::optional<ActivityWindow> windowOf(Peer& peer, int activityId);  // nullopt if he doesn't have it
bool isRunning(Peer& peer, int activityId);
int activityDay(Peer& peer, int activityId);   // 1 on the first day; 0 without a window or a beginning
int startLevelOf(Peer& peer, int activityId);  // the lord's level when he got the activity
// Rows whose rewards the lord has taken. The set is cleared when the activity begins again, and in a daily activity
// also each day.
std::set<int>& claimedRowsOf(Peer& peer, int activityId);
// Runs `work` for each player who has the same run of the activity as this player, including himself. These players
// compete in the rankings of the activity.
void asEachRival(Peer& peer, int activityId, const std::function<void(Peer&)>& work);
// Returns how much a computer-controlled lord has reached by now if he reaches `atItsEnd` at the end. The value grows
// by the same amount every day.
int64_t grownSoFar(Peer& peer, int activityId, int64_t atItsEnd);
// Gives a reward, or refuses if the activity doesn't run or the lord hasn't earned it. This is what 12004 does. Use the
// function for features with requests of their own.
ItemCounts claimReward(Peer& peer, int activityId, int row);
void makeExchange(Peer& peer, int activityId, int row);  // the same for an exchange, see 12014
// How often the lord has made each exchange, by row.
std::map<int, int>& exchangedOf(Peer& peer, int activityId);
// The yuan that the lord has paid and the diamonds that he has spent on the days of the activity.
int64_t yuanPaidIn(Peer& peer, int activityId);
int64_t diamondsSpentIn(Peer& peer, int activityId);
// Sends the windows of all activities. Needed after a change that the client can't know about.
void sendActivities(Peer& peer);

template <class State>
struct ByActivity {
    std::map<int, Renewed<State>> all;
    SAVED_AS("ByActivity<" + State::savedName() + ">", all);
    void fitTables()
        requires requires(State& state) { state.fitTables(); }
    {
        for (auto& [activityId, state] : all) state.kept.fitTables();
    }
};
// Returns the data that a feature stores for a lord in an activity. The data is reset when the activity begins again.
// It remains while the activity has no window, for example because the tables lack one of its rows.
template <class State>
State& stateIn(Peer& peer, int activityId) {
    const auto window = windowOf(peer, activityId);
    Renewed<State>& state = peer.role().state<ByActivity<State>>().all[activityId];
    return window ? state.in(window->begin) : state.kept;
}

template <class Row>
std::vector<int> idsOf() {
    std::vector<int> ids;
    for (const Row& row : Row::rows()) ids.push_back(row.id);
    return ids;
}

// Rewards that are the rows of a table. A lord can take each row once if `isReached` returns true, or once a day in a
// daily activity.
template <class Row>
Activity::Rewards rewardsOf(std::function<bool(Peer&, const Row&)> isReached) {
    const auto take = [isReached = std::move(isReached)](Peer& peer, int activityId, int id) {
        const auto row = Row::find(id);
        bool isIts = row != nullptr;
        if constexpr (requires { row->activity_id; })
            isIts = row && (row->activity_id == 0 || row->activity_id == activityId);
        if (!isIts || !isReached(peer, *row) || !claimedRowsOf(peer, activityId).insert(id).second) refuse(kNotEarned);
        return ItemCounts(row->reward);
    };
    return {take, idsOf<Row>};
}

// Returns the price of an exchange. It is in the column `cost`, or in TargetConfig if the table has no such column.
template <class Row>
ItemCounts costOf(const Row& row) {
    if constexpr (requires { row.cost; }) {
        return row.cost;
    } else {
        const auto target = TargetConfig::find(row.exchange_id);
        return target ? ItemCounts(target->need) : ItemCounts();
    }
}
// Returns the exchanges that cost only this token, the most expensive first.
template <class Row, int kToken>
std::vector<int> dearestFirst() {
    std::vector<int> rows = idsOf<Row>();
    std::erase_if(rows, [](int row) {
        const ItemCounts cost = costOf(*Row::find(row));
        return cost.size() != 1 || cost.front().first != kToken;
    });
    std::ranges::stable_sort(rows, std::greater(), [](int row) { return costOf(*Row::find(row)).front().second; });
    return rows;
}

// Exchanges that are the rows of a table. A lord can make each exchange `exchange_times` times while `isOpen` returns
// true.
template <class Row>
std::function<ItemCounts(Peer&, int, int)> exchangesOf(std::function<bool(Peer&, const Row&)> isOpen) {
    return [isOpen = std::move(isOpen)](Peer& peer, int activityId, int id) {
        const auto row = Row::find(id);
        if (!row || (row->activity_id != 0 && row->activity_id != activityId) || !isOpen(peer, *row) ||
            exchangedOf(peer, activityId)[id] >= row->exchange_times)
            refuse(kConditionNotMet);
        const auto target = TargetConfig::find(row->exchange_id);
        if (row->exchange_id != 0 && !target) refuse(kConditionNotMet);
        refuseIf(spend(peer, costOf(*row)));
        ++exchangedOf(peer, activityId)[id];
        return ItemCounts(target ? target->target : row->reward);
    };
}

// Fills those of the following fields that the reply has: the window, the rewards that were taken, and the exchanges
// that were made.
template <class Reply>
void describeActivity(Peer& peer, int activityId, Reply& reply) {
    reply.set_activity_id(activityId);
    if constexpr (requires { reply.reward_list(); }) {
        for (const int row : claimedRowsOf(peer, activityId)) reply.add_reward_list(row);
    }
    if constexpr (requires { reply.exchange_list(); }) {
        for (const auto& [row, times] : exchangedOf(peer, activityId)) {
            auto& exchange = *reply.add_exchange_list();
            exchange.set_id(row);
            exchange.set_num(times);
        }
    }
    if constexpr (requires { reply.set_start_time(0); }) {
        if (const auto window = windowOf(peer, activityId)) {
            reply.set_start_time(window->begin);
            reply.set_end_time(window->end);
        }
    }
}
