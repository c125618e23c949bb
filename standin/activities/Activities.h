#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "Item/ItemTables.h"
#include "Server.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"

// The activities that this server holds. A feature adds each from a file of its own in standin:
//
//   // Gifts for levels.
//   const Activity levels({.id = 6,
//                          .window = always,
//                          .rewards = rewardsOf<UplevelConfig>([](Peer& peer, const UplevelConfig& row) {
//                              return attrOf(peer, PlayerAttr::level) >= row.level;
//                          })});
//
// What a lord could take and didn't comes by letter, when the activity ends or, of a daily one, its day.
//
// Tasks are rows of OpenTaskConfig with its id. They are counted, listed and paid by themselves:
//
//   const Activity goals({.id = 9, .window = firstDays(7), .tasks = Activity::Tasks::Ever});
//
// Most come for everybody at once, and again, as data/tables/ActivityCalendarConfig.json says:
//
//   const Activity lots({.id = 43, .window = byCalendar});
//
// 12009 lists all that have a window, 12004 claims, 12014 exchanges, 12008 tells of tasks. What else the client asks
// for an activity's state is a rule of the feature, and describeActivity() fills in what all such replies share. The
// developers' command "activity 9 3" opens any activity as on its third day, also one without a window or without an
// entry here.

struct ActivityWindow {
    int64_t begin = -1, end = -1;  // in server seconds; below 0 there is no limit
    FIELDS(begin, end);
    bool holds(int64_t time) const { return (begin < 0 || time >= begin) && (end < 0 || time <= end); }
};

class Activity {
public:
    // When a lord has it; nothing: not now.
    using Window = std::function<std::optional<ActivityWindow>(Peer&, int activityId)>;
    // What counts for its tasks.
    enum class Tasks {
        Ever,  // all that the lord ever did
        Today,
        WhileItRuns
    };
    // By the ids of their rows.
    struct Rewards {
        std::function<ItemCounts(Peer&, int activityId, int row)> take;  // counts it as taken, or refuses it
        std::function<std::vector<int>()> rows;                          // those that come by letter
    };
    struct Info {
        int id = 0;
        Window window;         // none: only the command opens it
        int days = 7;          // that it lasts then
        bool isDaily = false;  // its rewards can be taken anew each day, those of its tasks on their own day alone
        Rewards rewards;
        std::function<ItemCounts(Peer&, int activityId, int row)> exchange;  // takes what that costs, or refuses
        std::optional<Tasks> tasks;
        std::vector<int> tokens;  // that it pays: what activities end with depends on them, so no letter keeps them
        std::function<std::vector<int>()> lastExchanges;       // by letter, for the tokens that are left when it ends
        std::function<void(Peer&, msg::msgs12008&)> describe;  // what goes with its tasks, as exchanges
        // Pays what one of its days has brought, from 1, by letter: in its last second, to each lord, also to who is
        // away.
        std::function<void(Peer&, int day)> afterDay;
    };
    explicit Activity(Info info);
};

// --- windows

inline ActivityWindow always(Peer&, int) { return {}; }
ActivityWindow today(Peer&, int);
// Lords have it from their level on. It stays until it comes again, so that its state does, too.
std::optional<ActivityWindow> byCalendar(Peer& peer, int activityId);
// On a day of the week, from Sunday, which is 1, between two times given as 2030 for 20:30.
Activity::Window weekly(int weekday, int from, int to);
// Of each lord, from one day to another; the day on which he was made is the first.
Activity::Window ownDays(int from, int to);
inline auto firstDays(int days) { return ownDays(1, days); }

// --- how it stands for a lord

std::optional<ActivityWindow> windowOf(Peer& peer, int activityId);  // nothing for one that he doesn't have
bool isRunning(Peer& peer, int activityId);
int activityDay(Peer& peer, int activityId);   // 1 on its first; 0 without a beginning
int startLevelOf(Peer& peer, int activityId);  // the lord's when it began
// The rows whose rewards he took. They can be taken again when it begins anew.
std::set<int>& claimedRowsOf(Peer& peer, int activityId);
// As each player for whom it began when it did for this one, who is among them: they compete for its places.
void asEachRival(Peer& peer, int activityId, const std::function<void(Peer&)>& work);
// What those whom nobody plays have by now of a sum that grows day by day until it ends.
int64_t grownSoFar(Peer& peer, int activityId, int64_t atItsEnd);
// Gives a reward of one that is running, or refuses it: what 12004 does, for features with requests of their own.
ItemCounts claimReward(Peer& peer, int activityId, int row);
void makeExchange(Peer& peer, int activityId, int row);  // the same, as 12014
// How often he made its exchanges, by their rows.
std::map<int, int>& exchangedOf(Peer& peer, int activityId);
// What he recharged and what he spent from its beginning to its end.
int64_t yuanPaidIn(Peer& peer, int activityId);
int64_t diamondsSpentIn(Peer& peer, int activityId);
// Sends all windows, as after a change that the client can't know of.
void sendActivities(Peer& peer);

template <class State>
struct ByActivity {
    std::map<int, Renewed<State>> all;
    SAVED_AS("ByActivity<" + State::savedName() + ">", all);
};
// What a feature keeps for him in an activity. It is anew when that begins anew.
template <class State>
State& stateIn(Peer& peer, int activityId) {
    const auto window = windowOf(peer, activityId);
    return peer.role().state<ByActivity<State>>().all[activityId].in(window ? window->begin : 0);
}

template <class Row>
std::vector<int> idsOf() {
    std::vector<int> ids;
    for (const Row& row : Row::rows()) ids.push_back(row.id);
    return ids;
}

// Those of a table, each once, for who has reached it.
template <class Row>
Activity::Rewards rewardsOf(std::function<bool(Peer&, const Row&)> isReached) {
    const auto take = [isReached = std::move(isReached)](Peer& peer, int activityId, int id) {
        const Row* row = Row::find(id);
        bool isIts = row != nullptr;
        if constexpr (requires { row->activity_id; })
            isIts = row && (row->activity_id == 0 || row->activity_id == activityId);
        if (!isIts || !isReached(peer, *row) || !claimedRowsOf(peer, activityId).insert(id).second) refuse(kNotEarned);
        return ItemCounts(row->reward);
    };
    return {take, idsOf<Row>};
}

// Without a rule in TargetConfig an exchange costs and gives what stands in its row.
template <class Row>
ItemCounts costOf(const Row& row) {
    if constexpr (requires { row.cost; }) {
        return row.cost;
    } else {
        const TargetConfig* target = TargetConfig::find(row.exchange_id);
        return target ? ItemCounts(target->need) : ItemCounts();
    }
}
// Those of a table that cost nothing but this token, the dearest first.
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

// Exchanges of a table's rows, each as often as it says, while they are open.
template <class Row>
std::function<ItemCounts(Peer&, int, int)> exchangesOf(std::function<bool(Peer&, const Row&)> isOpen) {
    return [isOpen = std::move(isOpen)](Peer& peer, int activityId, int id) {
        const Row* row = Row::find(id);
        if (!row || (row->activity_id != 0 && row->activity_id != activityId) || !isOpen(peer, *row) ||
            exchangedOf(peer, activityId)[id] >= row->exchange_times)
            refuse(kNotEarned);
        refuseIf(spend(peer, costOf(*row)));
        ++exchangedOf(peer, activityId)[id];
        const TargetConfig* target = TargetConfig::find(row->exchange_id);
        return ItemCounts(target ? target->target : row->reward);
    };
}

// When it runs, and what was taken.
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
