#pragma once

#include <cstdint>
#include <map>
#include <utility>

#include "items/Items.h"
#include "proto/LegionMap1.pb.h"
#include "shared/war/LegionMapTables.h"
#include "war/WarMap.h"

class LegionWar;

// The points (积分) of the legion war: lords get them for ore, fights and buildings, and their legions get them, too.
// Players open boxes for them (军团大势, 军威).
class LegionWarPoints {
public:
    explicit LegionWarPoints(LegionWar& war) : m_war(war) {}
    void tick();
    void sendRankingSoon() { m_nextRanking = 0; }
    // Adds points for an achievement, until the lord has the maximum for this kind.
    void add(int64_t roleId, LegionIntegralType source, int64_t amount);
    void addToLegion(int64_t legionId, int64_t points);  // does nothing if the legion is out
    int64_t of(const msg::legionrole& role, LegionIntegralType source) const;
    void takeReward(WarFighter& self, const msg::msgc13065& request, msg::msgs13065& reply);
    void takeLegionReward(WarFighter& self, const msg::msgc13066&, msg::msgs13066& reply);
    ItemCounts unopened(const WarFighter& self) const;  // the contents of all boxes that he can open now
    void addPoints(int64_t roleId, int64_t points);     // for developers and roads

private:
    // True if the player and his legion have enough points for this reward, and he hasn't collected it yet.
    bool isReady(const WarFighter& self, const LegionWarLegionIntegralConfig& stage) const;
    bool isLegionRewardReady(const WarFighter& self) const;
    void sendPointsOf(const msg::legiongroup& legion);

    LegionWar& m_war;
    std::map<std::pair<int64_t, int>, int64_t> m_earned;  // points by lord and LegionIntegralType
    int64_t m_nextRanking = 0;

public:
    FIELDS(m_earned, m_nextRanking);
};
