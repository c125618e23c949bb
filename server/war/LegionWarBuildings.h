#pragma once

#include <cstdint>
#include <map>

#include "proto/LegionMap.pb.h"
#include "shared/war/LegionMapTables.h"
#include "war/WarMap.h"

class LegionWar;

// Returns a value of this building's technologies; 0 if it has no such technology.
double techOf(const msg::legioncity& city, LegionTechType type, LegionTechAttrType attr);

// The buildings (城池改造, 科技) and garrisons (城防) of the cities in the legion war. An upgrade only progresses while
// formations help. A garrison gets another unit every three minutes.
class LegionWarBuildings {
public:
    explicit LegionWarBuildings(LegionWar& war) : m_war(war) {}
    void begin();
    void tick();
    static void set(msg::legioncity& city, LegionBuildType type, int level);
    void buildWithoutPlayers(const msg::legiongroup& legion, int64_t member);

    void convert(WarFighter& self, const msg::msgc13017& request, msg::msgs13017& reply);
    void clear(WarFighter& self, const msg::msgc13018& request, msg::msgs13018& reply);
    void upgrade(WarFighter& self, const msg::msgc13020& request, msg::msgs13020& reply);
    void help(WarFighter& self, const msg::msgc13019& request, msg::msgs13019& reply);
    void hireGuard(WarFighter& self, const msg::msgc13014& request, msg::msgs13014& reply);
    void trainGuard(WarFighter& self, const msg::msgc13013& request, msg::msgs13013& reply);
    void trainGuards(WarFighter& self, const msg::msgc13015& request, msg::msgs13015& reply);

private:
    void tick(const msg::legioncity& city);
    void letMembersBuild(int64_t legionId);
    void beginWork(const msg::legioncity& upgraded);
    msg::techspeedtroop& addHelper(msg::legioncity& city, const msg::legiontroop& troop, int64_t pos,
                                   const LegionTechnologyBuildConfig& row);
    // The last parameter contains the unit's heroes. Their rows must be read before the player pays.
    void addGuard(const msg::legioncity& guarded, const std::vector<msg::legioncard>& guards);
    void trainTo(msg::chengfang& unit, int quality, const std::vector<msg::legioncard>& guards);

    LegionWar& m_war;
    std::map<int64_t, int64_t> m_nextBuild;  // by legion: when the computer can build for its players again

public:
    FIELDS(m_nextBuild);
};
