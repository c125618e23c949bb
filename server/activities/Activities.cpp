/*
 * Runs the activities that features register as Activity objects. windowOf() decides when one
 * takes place for a lord, and runOf() keeps what he did in that window and starts afresh when its
 * beginning changes. The list for the client, claims, exchanges and tasks build on these two.
 * Players can claim only while the activity is running; at the end of each day, two rules collect
 * what is left through the same takeReward() and pass it on as unclaimed rewards.
 */
#include "activities/Activities.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "Calendar.h"
#include "Commands.h"
#include "People.h"
#include "ServerTables.h"
#include "Storage.h"
#include "Util/FindIn.h"
#include "account/Recharge.h"
#include "activities/Unclaimed.h"
#include "proto/Achievement.pb.h"
#include "shared/activities/ActivityUtil.h"
#include "shared/activities/OpenTaskConfig.h"

namespace {

using AchieveType::kOpenTask;

std::map<int, Activity::Info>& infos() {
    static std::map<int, Activity::Info> all;
    return all;
}

// Activities that the developers' command has opened for a lord.
struct Opened {
    std::map<int, ActivityWindow> windows;
    SAVED_AS("Opened", windows);
};

// What a lord has done in an activity since it began.
struct Run {
    // `begin` identifies the run: when the window has another beginning, runOf() replaces this
    // record. `day` is the server day on which runOf() last checked the claims of a daily
    // activity.
    int64_t begin = 0, day = 0;
    int level = 1;  // the lord's level when he got the activity
    std::set<int> taken;
    std::map<int, int> exchanged;  // number of exchanges, by row
    FIELDS(begin, day, level, taken, exchanged);
};
struct Runs {
    std::map<int, Run> all;
    SAVED_AS("Runs", all);
};

// The dates of the lord's latest run of each activity in the calendar.
struct CalendarRuns {
    std::map<int, ActivityWindow> windows;
    SAVED_AS("CalendarRuns", windows);
};
// Older worlds don't contain the dates, but the beginnings of all runs.
const Migration datesOfRuns("2027-01-02 the dates of activities", [](Migration::States& saved) {
    const auto runs = saved.find("Runs");
    if (runs == saved.end()) return;
    for (const auto& [id, run] : runs->second.at("all").items()) {
        const auto row = ActivityCalendarConfig::find(std::stoi(id));
        const int64_t begin = run.at("begin");
        // Runs outside the calendar and runs without a beginning are skipped. The end is the last
        // second of the last day.
        if (row && begin > 0)
            saved["CalendarRuns"]["windows"][id] = {{"begin", begin}, {"end", begin + row->days * kDaySeconds - 1}};
    }
});

// Returns the lord's record for the current run, creating it on first use. A call can therefore
// reset claims and exchanges and begin missions. Without a window, an existing record is kept, and
// a missing one is made with the beginning 0.
Run& runOf(Peer& peer, int activityId) {
    if (!ActivityTypeConfig::find(activityId)) refuse(kConditionNotMet);
    const auto window = windowOf(peer, activityId);
    auto& runs = peer.role().state<Runs>().all;
    auto run = runs.find(activityId);
    const Activity::Info* info = findIn(infos(), activityId);
    if (run == runs.end() || (window && run->second.begin != window->begin)) {
        const int64_t begin = window ? window->begin : 0;
        const int level = static_cast<int>(attrOf(peer, PlayerAttr::level));
        run = runs.insert_or_assign(activityId, Run{begin, serverDayNow(), level}).first;
        for (const OpenTaskConfig& row : OpenTaskConfig::rows()) {
            if (info && info->tasks && row.activity_id == activityId)
                beginMission(peer, kOpenTask, row.id, *info->tasks == Activity::Tasks::WhileItRuns);
        }
    }
    // The first call on a new day empties the claims of a daily activity; exchanges stay counted
    // for the whole run.
    if (info && info->isDaily && std::exchange(run->second.day, serverDayNow()) != serverDayNow())
        run->second.taken.clear();
    return run->second;
}

void list(Peer& peer, msg::msgs12009& reply) {
    std::set<int> ids;
    for (const auto& [id, info] : infos()) ids.insert(id);
    for (const auto& [id, window] : peer.role().state<Opened>().windows) ids.insert(id);
    for (const int id : ids) {
        const auto window = windowOf(peer, id);
        if (!window) continue;
        msg::msgactivity& entry = *reply.add_activity_time_list();
        entry.set_activity_id(id);
        entry.set_start_time(window->begin);
        entry.set_end_time(window->end);
        // runOf() also starts the run here, so sending the list is enough to begin its missions.
        entry.set_start_level(runOf(peer, id).level);
    }
}
const Rule windows([](Peer& peer, const msg::msgc12009&, msg::msgs12009& reply) { list(peer, reply); });

ItemCounts takeReward(Peer& peer, const Activity::Info& info, int row) {
    const int id = info.id;
    // Called for its effect: a new run or a new day must have cleared the old claims before the
    // reward functions run.
    runOf(peer, id);
    const auto task = info.tasks ? OpenTaskConfig::find(row) : nullptr;
    if (task && task->activity_id == id) {
        // With Tasks::Today, a task that opens on a certain day can only be claimed on that day.
        const int day = std::max(activityDay(peer, id), 1);
        // With open_num 3, day 2 is too early for every kind of task, but day 4 is too late only
        // with Tasks::Today. An open_num of 0 sets no day.
        const bool isOver = info.tasks == Activity::Tasks::Today && task->open_num > 0 && day > task->open_num;
        if (day < task->open_num || isOver) refuse(kNotEarned);
        return takeMission(peer, kOpenTask, task->id);
    }
    if (!info.rewards.take) refuse(kNotEarned);
    return info.rewards.take(peer, id, row);
}

const Rule take([](Peer& peer, const msg::msgc12004& request, msg::msgs12004&) {
    claimReward(peer, request.activity_id(), request.id());
});

// Calls `work` for each activity that has run today. `isOver` is true if the activity has ended. Called in the last
// second of the day.
void asEachOfToday(Peer& peer, const std::function<void(const Activity::Info&, bool isOver)>& work) {
    for (const auto& [id, info] : infos()) {
        const auto window = windowOf(peer, id);
        const bool isOver = window && window->end >= 0 && window->end <= now();
        // Skips activities that have not begun and those that ended before today. A window that
        // ended at 21:00 today is still visited, with `isOver` true. A negative end means that
        // there is none.
        if (window && window->begin <= now() && !(isOver && window->end < serverMidnight(now()))) work(info, isOver);
    }
}
ItemCounts takeExchange(Peer& peer, const Activity::Info& info, int row) { return info.exchange(peer, info.id, row); }
void leave(Peer& peer, const Activity::Info& info, const std::vector<int>& rows, UnclaimedRewards& left,
           ItemCounts (*work)(Peer&, const Activity::Info&, int row) = takeReward) {
    // Some rewards can be taken more than once, so the inner loop runs until `work` refuses.
    for (const int row : rows) {
        while (left.take(ActivityTypeConfig::find(info.id)->name, [&] { return work(peer, info, row); })) {
        }
    }
    for (const int token : info.tokens) left.handOver(peer, token);
}
const UnclaimedRule doneTasks([](Peer& peer, UnclaimedRewards& left) {
    asEachOfToday(peer, [&](const Activity::Info& info, bool isOver) {
        // Tasks that can still be claimed tomorrow are left alone: the activity goes on, is not
        // daily and does not use Tasks::Today.
        if (!info.tasks || (!isOver && !info.isDaily && info.tasks != Activity::Tasks::Today)) return;
        std::vector<int> done;
        for (const msg::msgprogress& task : progressOf(peer, kOpenTask)) {
            const bool isIts = OpenTaskConfig::find(task.id())->activity_id == info.id;
            if (isIts && task.state() == static_cast<int>(AchieveState::kHaseFinish)) done.push_back(task.id());
        }
        leave(peer, info, done, left);
    });
});
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    asEachOfToday(peer, [&](const Activity::Info& info, bool isOver) {
        // Runs before the rewards are collected, so that they reflect what it changes.
        if (info.afterDay) info.afterDay(peer, activityDay(peer, info.id));
        if (info.rewards.rows && (isOver || info.isDaily)) leave(peer, info, info.rewards.rows(), left);
        if (info.lastExchanges && isOver) leave(peer, info, info.lastExchanges(), left, takeExchange);
    });
});

const Rule exchange([](Peer& peer, const msg::msgc12014& request, msg::msgs12014& reply) {
    makeExchange(peer, request.activity_id(), request.id());
    reply.set_time(exchangedOf(peer, request.activity_id())[request.id()]);
});

// ---------------------------------------------------------------- tasks

std::vector<int> openTasks(Peer& peer) {
    std::set<int> running;
    for (const auto& [id, info] : infos()) {
        if (!info.tasks || !isRunning(peer, id)) continue;
        runOf(peer, id);
        running.insert(id);
    }
    std::vector<int> ids;
    for (const OpenTaskConfig& row : OpenTaskConfig::rows()) {
        if (running.contains(row.activity_id)) ids.push_back(row.id);
    }
    return ids;
}

const MissionLine tasks({
    .type = kOpenTask,
    .hasOwnClaim = true,
    .table = missionsOf<OpenTaskConfig>,
    .sinceOf =
        [](const Mission& mission) {
            const Activity::Info* info = findIn(infos(), OpenTaskConfig::find(mission.id)->activity_id);
            return info && info->tasks == Activity::Tasks::Today ? MissionLine::Since::Today : MissionLine::Since::Ever;
        },
    .offer = openTasks,
});

const Rule taskList([](Peer& peer, const msg::msgc12008& request, msg::msgs12008& reply) {
    const int id = request.activity_id();
    describeActivity(peer, id, reply);
    for (const msg::msgprogress& record : progressOf(peer, kOpenTask)) {
        if (OpenTaskConfig::find(record.id())->activity_id != id) continue;
        auto& task = *reply.add_task_list();
        task.set_id(record.id());
        task.set_num(record.num());
        // A task whose reward was claimed is in both lists, because any state but kUpdating counts
        // as complete.
        if (record.state() != static_cast<int>(AchieveState::kUpdating)) reply.add_complete_list(record.id());
        if (record.state() == static_cast<int>(AchieveState::kHaseReward)) reply.add_reward_list(record.id());
    }
    const Activity::Info* info = findIn(infos(), id);
    if (info && info->describe) info->describe(peer, reply);
});

// ---------------------------------------------------------------- developers' command

const Command open("activity", [](Peer& peer, int id, int day) {
    if (!ActivityTypeConfig::find(id)) refuse(kNoCommand);
    const Activity::Info* info = findIn(infos(), id);
    // Puts the beginning into the past so that today is day `day`: with 3, it was at midnight two
    // days ago. Anything below 1 counts as 1.
    const int64_t begin = serverMidnight(now()) - (std::max(day, 1) - 1) * kDaySeconds;
    const int64_t days = info ? info->days : std::max(day, Activity::Info().days);
    peer.role().state<Opened>().windows[id] = {begin, begin + days * kDaySeconds - 1};
    sendActivities(peer);
});

}  // namespace

Activity::Activity(Info info) {
    const int id = info.id;
    // Two features with the same id are a programming error, so the server stops at once instead
    // of ignoring the second.
    if (!infos().emplace(id, std::move(info)).second) {
        std::fprintf(stderr, "two activities have the id %d\n", id);
        std::abort();
    }
}

ActivityWindow today(Peer&, int) {
    const int64_t begin = serverMidnight(now());
    return {begin, begin + kDaySeconds - 1};
}

// Takes times as hhmm: 1930 becomes 19 * 3600 + 30 * 60 = 70200 seconds after midnight.
Activity::Window weekly(int weekday, int from, int to) {
    constexpr int kWeek = 7;
    const auto secondsOf = [](int time) { return time / 100 * 3600 + time % 100 * 60; };
    return [=](Peer&, int) {
        const int64_t midnight = serverMidnight(now());
        // Adding kWeek keeps the remainder from being negative. With weekday 2 on a day with wday
        // 5, (2 - 5 + 7) % 7 gives 4 days ahead.
        int64_t day = midnight + (weekday - ServerDate(midnight).wday + kWeek) % kWeek * kDaySeconds;
        // On the day itself, the window moves on by a week as soon as `to` has passed.
        if (day + secondsOf(to) < now()) day += kWeek * kDaySeconds;
        return ActivityWindow{day + secondsOf(from), day + secondsOf(to)};
    };
}

// Days count from the creation of the character, which is day 1: ownDays(8, 14) begins seven days
// after the midnight before it and lasts a week. After its end, the past window is still returned.
Activity::Window ownDays(int from, int to) {
    return [=](Peer& peer, int) -> std::optional<ActivityWindow> {
        const int64_t made = serverMidnight(peer.role().info.role_create_time());
        const int64_t begin = made + (from - 1) * kDaySeconds;
        if (now() < begin) return std::nullopt;
        return ActivityWindow{begin, made + to * kDaySeconds - 1};
    };
}

// True if `next` is another run of an activity, and not the last one with the dates of a changed calendar.
static bool isAnotherRun(const ActivityWindow& last, const ActivityWindow& next) {
    // With runs of seven days, a shift by two days leaves an overlap of five, more than half, so
    // it is the same run. A `next` that begins after `last.end` gives a negative difference and is
    // another run.
    return last.end - next.begin < (next.end - next.begin) / 2;
}

void asEachRival(Peer& peer, int activityId, const std::function<void(Peer&)>& work) {
    const auto window = windowOf(peer, activityId);
    asEachPlayer([&](Peer& player) {
        const auto his = windowOf(player, activityId);
        if (!window || !his) return;
        // After a change of the calendar, lords can have different dates for the same run.
        const bool isSameRun = !isAnotherRun(*his, *window) && !isAnotherRun(*window, *his);
        // Both directions are tested because isAnotherRun() measures against the length of its
        // second argument. Outside the calendar, beginnings must match exactly, so with ownDays()
        // only lords created on the same day are rivals.
        if (isByCalendar(activityId) ? isSameRun : his->begin == window->begin) work(player);
    });
}

// Spreads an amount evenly over the days of the window: with 700 for seven days, day 3 gives 700 *
// 3 / 7 = 300. After the end, it stays at the full amount. Multiplying first keeps the rounding
// loss below one.
int64_t grownSoFar(Peer& peer, int activityId, int64_t atItsEnd) {
    const ActivityWindow window = windowOf(peer, activityId).value_or(ActivityWindow());
    const int64_t days = serverDay(window.end) - serverDay(window.begin) + 1;
    return atItsEnd * std::min<int64_t>(activityDay(peer, activityId), days) / days;
}

// Stores the dates per lord, so that a change of the calendar can't move a run that he already
// has. New dates are accepted only after the stored end, and only if they are another run;
// otherwise the lord keeps the old, expired window and doesn't get the same run twice.
std::optional<ActivityWindow> byCalendar(Peer& peer, int activityId) {
    if (attrOf(peer, PlayerAttr::level) < ActivityTypeConfig::find(activityId)->open_level) return std::nullopt;
    auto& known = peer.role().state<CalendarRuns>().windows;
    const ActivityWindow* last = findIn(known, activityId);
    if (last && now() <= last->end) return *last;
    const auto row = ActivityCalendarConfig::find(activityId);
    const auto turn = row ? fromServerDay(row->first_day, row->days, row->every).at(now()) : std::nullopt;
    if (turn && (!last || isAnotherRun(*last, {turn->begin, turn->end})))
        return known[activityId] = {turn->begin, turn->end};
    return last ? std::optional(*last) : std::nullopt;
}
void forgetCalendarRuns(Peer& peer) { peer.role().state<CalendarRuns>().windows.clear(); }

bool isByCalendar(int activityId) {
    const Activity::Info* info = findIn(infos(), activityId);
    // target() returns null unless the function object holds exactly this type of function
    // pointer, so the lambdas of weekly() and ownDays() give false.
    const auto window = info ? info->window.target<decltype(&byCalendar)>() : nullptr;
    return window && *window == byCalendar;
}

std::optional<ActivityWindow> windowOf(Peer& peer, int activityId) {
    if (!ActivityTypeConfig::find(activityId)) return std::nullopt;
    // Dates from the command win, even after they have expired.
    if (const auto* opened = findIn(peer.role().state<Opened>().windows, activityId)) return *opened;
    const Activity::Info* info = findIn(infos(), activityId);
    return info && info->window ? info->window(peer, activityId) : std::nullopt;
}

bool isRunning(Peer& peer, int activityId) {
    const auto window = windowOf(peer, activityId);
    return window && window->holds(now());
}

// Counts calendar days, not spans of 24 hours: an activity that begins at 23:00 is on day 2 an
// hour later. Returns 0 without a window or with a negative beginning. The number keeps growing
// after the end, which is why grownSoFar() limits it.
int activityDay(Peer& peer, int activityId) {
    const auto window = windowOf(peer, activityId);
    if (!window || window->begin < 0) return 0;
    return static_cast<int>(serverDayNow() - serverDay(window->begin) + 1);
}

int startLevelOf(Peer& peer, int activityId) { return runOf(peer, activityId).level; }

std::set<int>& claimedRowsOf(Peer& peer, int activityId) { return runOf(peer, activityId).taken; }

// Refuses before anything is given. The rules for the end of the day use takeReward() without this
// check, since the activity may no longer be running then.
ItemCounts claimReward(Peer& peer, int activityId, int row) {
    const Activity::Info* info = findIn(infos(), activityId);
    if (!info || !isRunning(peer, activityId)) refuse(kNotEarned);
    ItemCounts reward = takeReward(peer, *info, row);
    giveItems(peer, reward);
    return reward;
}
void makeExchange(Peer& peer, int activityId, int row) {
    const Activity::Info* info = findIn(infos(), activityId);
    if (!info || !info->exchange || !isRunning(peer, activityId)) refuse(kConditionNotMet);
    giveItems(peer, info->exchange(peer, activityId, row));
}

std::map<int, int>& exchangedOf(Peer& peer, int activityId) { return runOf(peer, activityId).exchanged; }

// Subtracts what came after the window from what came since its beginning. For a window from day
// 10 to day 16, that is the sum since day 10 minus the sum since day 17. The sums are kept by day,
// so the first and the last day count in full. A window without an end needs no subtraction.
static int64_t sumIn(Peer& peer, int activityId, int64_t (*sumSince)(Peer& peer, int64_t time)) {
    const ActivityWindow window = windowOf(peer, activityId).value_or(ActivityWindow());
    const int64_t since = sumSince(peer, std::max<int64_t>(window.begin, 0));
    return window.end < 0 ? since : since - sumSince(peer, serverMidnight(window.end) + kDaySeconds);
}
int64_t yuanPaidIn(Peer& peer, int activityId) { return sumIn(peer, activityId, yuanPaidSince); }
int64_t diamondsSpentIn(Peer& peer, int activityId) { return sumIn(peer, activityId, diamondsSpentSince); }

void sendActivities(Peer& peer) {
    msg::msgs12009 push;
    list(peer, push);
    peer.send(push);
}
