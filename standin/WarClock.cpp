#include "WarClock.h"

#include "Commands.h"
#include "Tables.h"

int64_t openServerTime() { return now() - 3 * kDaySeconds; }

WarWeek warWeekOf(int playType) {
    const nlohmann::json row = rowOf("PlayTypeConfig", "type", playType);
    if (row.is_null()) return {};
    const auto time = [&row](const char* column) { return row.at(column).get<WeekTime>(); };
    WarWeek week;
    week.open_day = row.value("open_day", 0);
    week.preview_start_time = time("preview_start_time");
    week.preview_end_time = time("preview_end_time");
    week.sign_up_start_time = time("sign_up_start_time");
    week.sign_up_end_time = time("sign_up_end_time");
    week.create_group = time("create_group");
    week.fight_start_time = time("fight_start_time");
    week.fight_end_time = time("fight_end_time");
    week.button_disappear_time = time("button_disappear_time");
    return week;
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
