#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Stratagems/PlanShopUtil.h"
#include "World/WorldTables.h"
#include "proto/Map.names.h"

enum class CityState {
    kNormal = 0,
    kInFighting = 1
};

// A hero with his men.
struct WorldTroop {
    int64_t uid = 0, ownerId = 0;
    int heroId = 0, pos = 0, level = 0;
    int star = 0;  // with its phases
    int64_t power = 0, hp = 0, maxHp = 0;

    explicit WorldTroop(const msg::msgarmy& info);
};
using WorldTroops = std::map<int, WorldTroop>;  // by position

// Troops on their way over the open world.
struct MarchArmy {
    int64_t id = 0, ownerId = 0;
    int fromCity = 0, toCity = 0;
    int64_t startTime = 0, endTime = 0;  // server seconds
    int speedUpTime = 0;                 // how often it was sped up
    int64_t reserve = 0;                 // soldiers whom they bring for the town
    WorldTroops troops;

    explicit MarchArmy(const msg::msgmapobject& info);
    bool isMy() const;
    bool isOur() const;  // of the player's side
    bool isEnemyToMyCity() const;
    int64_t getLeftTime() const;
    int64_t getTotalHp() const;
};

struct WorldBuild {
    int pos = 0, level = 0;
    BuildType type = BuildType::kNone;
    int64_t endTime = 0;  // of the work on its next level; 0: nobody works

    const MapBuildingConfig* getConfig() const { return MapBuildingConfig::of(type, level); }
    const MapBuildingConfig* getNext() const { return MapBuildingConfig::of(type, level + 1); }
};

// A town of the open world, as the server has described it.
class WorldCity {
public:
    explicit WorldCity(const msg::msgcity& info);

    int getCityId() const;
    const std::string& getName() const { return getNameOf(getCityId()); }
    static const std::string& getNameOf(int cityId);  // empty for an unknown one
    int getLevel() const;
    int64_t getOwnerId() const;  // 0: nobody's
    bool isMy() const;
    bool isOur() const;  // of the player's side
    bool isMyMainCity() const;
    bool isKnown() const;  // the player sees what is in it
    CityState getState() const;
    bool isFighting() const { return getState() == CityState::kInFighting; }
    int64_t getReportId() const;  // of the fight under way
    bool isAutoUpgrade() const;   // it goes on building by itself
    bool isAutoFill() const;      // and fills its troops

    using Builds = std::map<int, WorldBuild>;  // by BuildPos
    const Builds& getAllBuild() const { return m_builds; }
    const WorldBuild* getBuild(int pos) const;  // null: the plot is empty
    // The player can pay for its next level, and the mansion allows it.
    bool isCanUpgrade(const WorldBuild& build) const;

    struct Stg {
        JiCeState state{};
        int64_t endTime = 0;
    };
    std::vector<Stg> getStgList() const;  // that still hold
    bool hasStg(JiCeState state) const;

    WorldTroops getTroops() const;  // also of friends who help
    WorldTroops getRoleTroop(int64_t playerId) const;
    struct Guard {
        int count = 0;
        int64_t hp = 0;
    };
    Guard getGuard() const;  // all who defend it
    double getReserveHp() const;
    // For each hour, from all that stands in it.
    struct Product {
        int64_t soldiers = 0, food = 0, copper = 0;
    };
    Product getProduct() const;
    int64_t getReserveHpProduct() const { return getProduct().soldiers; }

    // Those who fight for it, and those who came to take it; the first of each fight now.
    std::vector<MarchArmy> getDefenceQueue() const;
    std::vector<MarchArmy> getAttackQueue() const;

    const msg::msgcity& getInfo() const { return *m_info; }

private:
    std::shared_ptr<const msg::msgcity> m_info;
    Builds m_builds;
};
