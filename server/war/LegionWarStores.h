#pragma once

#include "shared/war/LegionMapUtil.h"
#include "war/WarMap.h"

class LegionWar;

// The food, silver and ore that each player has in the legion war. Every ten seconds he gets food and silver, more with
// farmlands and markets of his legion. Mines and barracks produce ore and soldiers, which stay in their city.
class LegionWarStores {
public:
    explicit LegionWarStores(LegionWar& war) : m_war(war) {}
    void tick();
    static int64_t get(const WarFighter& self, LegionMapResType type);
    static void set(WarFighter& self, LegionMapResType type, int64_t value);
    // A store that is already above its limit keeps its amount, but gets nothing more.
    void add(WarFighter& self, LegionMapResType type, int64_t amount);
    // Takes the whole amount or nothing. Returns 0, or the error code for what is missing.
    int take(WarFighter& self, LegionMapResType type, int64_t amount);
    int64_t maxOf(int64_t legionId, LegionMapResType type) const;
    // Called after the capture of a warehouse.
    void plunder(msg::legioncity& city, int64_t loser);

private:
    LegionWar& m_war;
    int64_t m_nextYield = 0;

public:
    FIELDS(m_nextYield);
};
