#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "proto/LegionMap.pb.h"
#include "shared/war/LegionMapUtil.h"
#include "war/WarMap.h"

class LegionWar;

// The legion strategies (军策) of the legion war. Each affects a city or the whole legion for a few minutes, and costs
// silk bags (锦囊) of the legion. Each player can use a strategy only a few times. Legions without players use them
// against their neighbours.
class LegionWarStrategies {
public:
    explicit LegionWarStrategies(LegionWar& war);
    void tick();
    void use(WarFighter& self, const msg::msgc13028& request, msg::msgs13028& reply);
    void endPause(WarFighter& self, const msg::msgc13029& request, msg::msgs13029& reply);

    const std::vector<msg::legionjunce>& effects() const { return m_effects; }
    bool holds(LegionStrategyType type, int64_t cityId) const;
    bool holdsFor(LegionStrategyType type, int64_t legionId) const;
    static double planArg(LegionStrategyType type, size_t index = 0);  // a value in LegionWarPlanConfig
    void endAt(int64_t cityId);                                        // called after the capture of this city
    // An ambush (伏兵) kills soldiers of the first enemy troops that arrive.
    void ambush(const msg::legiontroop& troop, int64_t cityId);
    // If the legion already has more silk bags than the limit, it keeps them, but gets no more.
    void addBags(int64_t legionId, int64_t bags);

private:
    // True if the city is a suitable target for this strategy.
    bool fits(LegionStrategyType plan, int64_t legionId, const msg::legioncity& target) const;
    void addEffect(LegionStrategyType type, int64_t legionId, int64_t cityId);
    void endEffects(const std::function<bool(const msg::legionjunce&)>& test);
    void delayMarches(int64_t cityId);
    void tickEffects();
    void burn(const msg::legionjunce& fire);
    void thin(const msg::legiontroop& troop, double left);  // multiplies each hero's soldiers by `left`
    void useAgainst(int64_t legionId);

    LegionWar& m_war;
    std::vector<msg::legionjunce> m_effects;
    int64_t m_nextHunger = 0, m_nextPlan = 0, m_nextBags = 0;

public:
    FIELDS(m_effects, m_nextHunger, m_nextPlan, m_nextBags);
};
