#include "WarClock.h"

#include "Commands.h"
#include "LegionEntrant/PlayTypeConfig.h"
#include "Tables.h"

int64_t openServerTime() { return now() - 3 * kDaySeconds; }

WarWeek warWeekOf(int playType) {
    const PlayTypeConfig* row = PlayTypeConfig::find(playType);
    if (!row) return {};
    return *row;
}

WarPhase warPhaseOf(int playType) { return WarCalendar::phaseOf(warWeekOf(playType), openServerTime(), now()); }

// Lets time pass to the war's next phase, or until the given one begins, and through the second in which clients still
// show the last one's end.
static const Command war("war", [](Peer& peer, int playType, int phase) {
    int64_t time = now();
    WarPhase next = warPhaseOf(playType);
    do {
        time = next.endTime;
        next = WarCalendar::phaseOf(warWeekOf(playType), openServerTime(), time);
    } while (phase > 0 && time > 0 && static_cast<int>(next.state) != phase);
    if (time > 0) Command::run(peer, "pass " + std::to_string(time + 1 - now()));
});
