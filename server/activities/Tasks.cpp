#include "account/Login.h"
#include "activities/Activities.h"
#include "contests/Tier.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/OpenTaskConfig.h"

// Activities whose tasks are in OpenTaskConfig. The one of the second week is in Leaders.cpp.

namespace {

using Tasks = Activity::Tasks;
constexpr int kGoals = 9, kNewYear = 19, kLanterns = 21, kDaily = 122, kKingTrial = 123;  // rows of ActivityTypeConfig
constexpr int kTigerTally = 9181;                                                         // row of ItemConfig

// An exchange of a festival is open for one day. An exchange of the opening goals (开服目标) stays open from its day
// on.
bool isOpen(Peer& peer, const OpenTaskExchangeConfig& row) {
    const int day = activityDay(peer, row.activity_id);
    return row.activity_id == kGoals ? day >= row.open_num : day == row.open_num;
}
const auto exchanges = exchangesOf<OpenTaskExchangeConfig>(isOpen);

// The order in which the server makes exchanges with the remaining tiger tallies when the activity ends: first a
// certain hero, then packs with a random hero, then the rest.
std::vector<int> bestFirst() { return {6, 7, 5, 4, 3, 2, 1}; }

const Activity goals({.id = kGoals,
                      .window = firstDays(7),
                      .exchange = exchanges,
                      .tasks = Tasks::Ever,
                      .tokens = {kTigerTally},
                      .lastExchanges = bestFirst});
const Activity newYear({.id = kNewYear, .window = byCalendar, .exchange = exchanges, .tasks = Tasks::Today});
const Activity lanterns({.id = kLanterns, .window = byCalendar, .exchange = exchanges, .tasks = Tasks::Today});
const Activity spending({.id = NewActivityType::kCumulative, .window = firstDays(7), .tasks = Tasks::WhileItRuns});
const Activity dailyRecharge({.id = NewActivityType::kDailyRecharge, .window = firstDays(7), .tasks = Tasks::Today});
const Activity seasonRecharge({.id = NewActivityType::kSeasonRecharge,
                               .window = [](Peer&,
                                            int) { return ActivityWindow{matchSeason().begin, matchSeason().end}; },
                               .days = 30,
                               .tasks = Tasks::WhileItRuns});
const Activity daily({.id = kDaily, .window = byCalendar, .tasks = Tasks::Today});
const Activity kingTrial({
    .id = kKingTrial,
    .window = [](Peer&, int) -> std::optional<ActivityWindow> {
        const int64_t begin = mergerTime();
        if (begin == 0) return std::nullopt;
        return ActivityWindow{begin, begin + 7 * kDaySeconds - 1};
    },
    .tasks = Tasks::Today,
});

}  // namespace
