#pragma once

#include <cstdint>

#include "shared/war/GameMap.h"
#include "shared/war/WarCalendar.h"

// Identifies one war of one week: a row of PlayTypeConfig and the time at which its preview begins.
struct WarRun {
    int playType = 0;
    int64_t previewTime = 0;
    bool operator==(const WarRun&) const = default;
};

// Base class for the data of one war. The subclasses LegionWarData, RescueWarData and KingWarData store what the server
// has sent. EntrantManager creates new data for each war, so no old data remains.
class WarData {
public:
    explicit WarData(WarRun run) : m_run(run) {}
    static WarRun currentRun(int playType);

    WarRun getRun() const { return m_run; }
    int getPlayType() const { return m_run.playType; }
    GameMapType getMapType() const;
    // Each phase begins and ends one second later here than in the calendar, so that its countdown reaches 0.
    KingWarBtnState getState() const { return getPhase().state; }
    int64_t getStateEndTime() const { return getPhase().endTime; }
    int64_t getStateLeftTime() const;

private:
    static int64_t now();
    WarPhase getPhase() const;
    WarRun m_run;
};
