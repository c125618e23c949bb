#pragma once

#include <cstdint>

#include "WarMap/GameMap.h"
#include "WarWeek/WarCalendar.h"

// One run of a war: a row of PlayTypeConfig in the week whose preview begins then.
struct WarRun {
    int playType = 0;
    int64_t previewTime = 0;
    bool operator==(const WarRun&) const = default;
};

// What the player knows of a run. What the server tells of it is kept by the class of the war; EntrantManager begins it
// anew for each run, so nothing of one is ever seen in another.
class WarData {
public:
    explicit WarData(WarRun run) : m_run(run) {}
    static WarRun currentRun(int playType);

    WarRun getRun() const { return m_run; }
    int getPlayType() const { return m_run.playType; }
    GameMapType getMapType() const;
    // A phase counts for one second longer than the calendar says, so that its countdown is seen to reach 0.
    KingWarBtnState getState() const { return getPhase().state; }
    int64_t getStateEndTime() const { return getPhase().endTime; }
    int64_t getStateLeftTime() const;

private:
    static int64_t now();
    WarPhase getPhase() const;
    WarRun m_run;
};
