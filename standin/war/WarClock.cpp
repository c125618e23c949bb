/*
 * Turns each war's weekly schedule into server times and settles a war once its fighting has
 * ended. Constructing a LivingMap or a WarEnd registers work for the world rule: it brings the
 * maps up to an end first and does that war's final work after them. The command at the bottom
 * searches the same schedule for a phase and lets time pass until then.
 */
#include "war/WarClock.h"

#include <algorithm>
#include <map>

#include "Commands.h"
#include "People.h"
#include "Tables.h"
#include "WarWeek/PlayTypeConfig.h"

int64_t openServerTime() { return World::instance().openTime; }

WarWeek warWeekOf(int playType) {
    const PlayTypeConfig* row = PlayTypeConfig::find(playType);
    if (!row) return {};
    return *row;
}

WarPhase warPhaseOf(int playType) { return WarCalendar::phaseOf(warWeekOf(playType), openServerTime(), now()); }

int64_t timeThisWeek(const WeekTime& time) {
    return WarCalendar::getMondayZeroTime(now()) + WarCalendar::convertToSecond(time);
}

// The very second of the time counts as past and gives a full week, not 0. A time 100 seconds ago
// gives 604800 - 100 = 604700.
int64_t secondsUntil(const WeekTime& time) {
    const int64_t left = timeThisWeek(time) - now();
    return left + (left > 0 ? 0 : WarCalendar::kWeekSeconds);
}

// Kept inside a function so that it exists before the first global LivingMap adds to it, whatever
// order globals are built in.
static std::vector<std::function<void(Peer&)>>& livingMaps() {
    static std::vector<std::function<void(Peer&)>> all;
    return all;
}
LivingMap::LivingMap(std::function<void(Peer&)> live) { livingMaps().push_back(std::move(live)); }
void liveOnMaps(Peer& peer) {
    for (const auto& live : livingMaps()) runByItself([&] { live(peer); });
}

static std::multimap<int, std::function<void()>>& warEnds() {
    static std::multimap<int, std::function<void()>> all;
    return all;
}
WarEnd::WarEnd(int playType, std::function<void()> work) { warEnds().emplace(playType, std::move(work)); }

namespace {

struct WarsSettled {
    int64_t until = now();
    KEPT("WarsSettled", until);
};

const WorldRule clock([] {
    int64_t& settled = World::instance().states.get<WarsSettled>().until;
    // Sorted by time, so that ends missed together are settled in the order in which they came.
    std::multimap<int64_t, std::function<void()>> due;
    for (const auto& [playType, work] : warEnds()) {
        const int64_t thisWeek = timeThisWeek(warWeekOf(playType).fight_end_time);
        // The latest end that has come: last week's while this week's is still ahead. After
        // several weeks' standstill only this one is settled.
        const int64_t end = thisWeek - (thisWeek > now() ? WarCalendar::kWeekSeconds : 0);
        if (end > settled) due.emplace(end, work);
    }
    settled = now();
    for (const auto& [end, work] : due) {
        World::instance().during(end, [&] {
            asEachPlayer(liveOnMaps);
            runByItself(work);
        });
    }
    const bool isDayOver = serverDay(now() + 1) != serverDayNow();
    isDayOver ? asEachPlayer(liveOnMaps) : asEachWhoPlays(liveOnMaps);
});

}  // namespace

// Lets time pass to the war's next phase, or until the given one begins, and through the second in which clients still
// show the last one's end.
static const Command war("war", [](Peer& peer, int playType, int phase) {
    if (phase < 0 || phase > static_cast<int>(KingWarBtnState::kEnd)) refuse(kNoCommand);
    const int64_t lastWeek = openServerTime() + warWeekOf(playType).open_day * kDaySeconds + WarCalendar::kWeekSeconds;
    // Bounds the search below, so that a phase which never comes is refused instead of being
    // looked for without end.
    const int64_t latest = std::max(now(), lastWeek) + 2 * WarCalendar::kWeekSeconds;
    int64_t time = now();
    WarPhase next = warPhaseOf(playType);
    do {
        time = next.endTime;
        if (time == 0 || time > latest) refuse(kNoCommand);  // this war has no such phase
        next = WarCalendar::phaseOf(warWeekOf(playType), openServerTime(), time);
    } while (phase > 0 && static_cast<int>(next.state) != phase);
    Command::run(peer, "pass " + std::to_string(time + 1 - now()));
});
