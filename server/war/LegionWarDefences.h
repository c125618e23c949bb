#pragma once

#include <cstdint>
#include <map>

#include "war/WarMap.h"

class LegionWar;

// Towers and walls of the legion war. They kill soldiers of enemies before the siege begins.
class LegionWarDefences {
public:
    explicit LegionWarDefences(LegionWar& war) : m_war(war) {}
    void tick();
    // The wall shoots at each enemy troop that arrives, unless earlier troops have destroyed it. It is repaired all the
    // time.
    void meetWall(const msg::legiontroop& troop, const msg::legioncity& city);

private:
    struct Breach {
        double damage = 0;
        int64_t time = 0;  // server time when `damage` was last updated
        FIELDS(damage, time);
    };
    void shootAt(const msg::legiontroop& troop, double share);

    LegionWar& m_war;
    std::map<int64_t, Breach> m_breaches;  // by city
    int64_t m_lastArrows = 0;

public:
    FIELDS(m_breaches, m_lastArrows);
};
