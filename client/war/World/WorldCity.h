#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Stratagems/PlanShopUtil.h"
#include "proto/Map.names.h"
#include "shared/war/WorldTables.h"

// A hero with his soldiers.
struct WorldTroop {
    int64_t uid = 0, ownerId = 0;
    int heroId = 0, pos = 0, level = 0;
    int star = 0;  // stars * 5 + phase
    int64_t power = 0, hp = 0, maxHp = 0;

    explicit WorldTroop(const msg::msgarmy& info);
};
using WorldTroops = std::map<int, WorldTroop>;  // by position, from 1

// A march on the world map.
struct MarchArmy {
    int64_t id = 0, ownerId = 0;
    int fromCity = 0, toCity = 0;
    int64_t startTime = 0, endTime = 0;  // server time in seconds
    int speedUpTime = 0;                 // how many times the march has been accelerated
    int64_t reserve = 0;                 // reserve soldiers (预备兵) that the march brings to the city
    WorldTroops troops;

    explicit MarchArmy(const msg::msgmapobject& info);
    bool isMy() const;
    bool isOur() const;  // belongs to the player's side, see WorldMapManager::isOur()
    bool isEnemyToMyCity() const;
    int64_t getLeftTime() const;
    int64_t getTotalHp() const;
};

struct WorldBuild {
    int pos = 0, level = 0;
    BuildType type = BuildType::kNone;
    int64_t endTime = 0;  // end of the upgrade; 0 if there is none

    Found<MapBuildingConfig> getConfig() const { return MapBuildingConfig::of(type, level); }
    Found<MapBuildingConfig> getNext() const { return MapBuildingConfig::of(type, level + 1); }
};

// A city on the world map, as the server has described it.
class WorldCity {
public:
    explicit WorldCity(const msg::msgcity& info);

    int getCityId() const;
    const std::string& getName() const { return getNameOf(getCityId()); }
    static const std::string& getNameOf(int cityId);  // empty for an unknown city
    int getLevel() const;
    int64_t getOwnerId() const;  // 0 if nobody owns the city
    bool isMy() const;
    bool isOur() const;  // belongs to the player's side, see WorldMapManager::isOur()
    bool isMyMainCity() const;
    bool isKnown() const;  // the player can see the troops in the city
    CityState getState() const;
    bool isFighting() const { return getState() == CityState::kInFighting; }
    int64_t getReportId() const;  // id of the report about the current fight, or 0
    bool isAutoUpgrade() const;   // the city upgrades its buildings automatically
    bool isAutoFill() const;      // the city refills the player's troops automatically

    using Builds = std::map<int, WorldBuild>;  // by BuildPos
    const Builds& getAllBuild() const { return m_builds; }
    const WorldBuild* getBuild(int pos) const;  // null if the plot is empty
    // True if the player can pay for the next level and nothing else prevents the upgrade.
    bool isCanUpgrade(const WorldBuild& build) const;

    struct Stg {
        JiCeState state{};
        int64_t endTime = 0;
    };
    std::vector<Stg> getStgList() const;  // active stratagems
    bool hasStg(JiCeState state) const;

    WorldTroops getTroops() const;  // includes the troops of allies who help
    WorldTroops getRoleTroop(int64_t playerId) const;
    struct Guard {
        int count = 0;
        int64_t hp = 0;
    };
    Guard getGuard() const;  // the troops that defend the city, without those that have no soldiers
    double getReserveHp() const;
    // What all buildings of the city produce per hour.
    struct Product {
        int64_t soldiers = 0, food = 0, copper = 0;
    };
    Product getProduct() const;
    int64_t getReserveHpProduct() const { return getProduct().soldiers; }

    // The armies of the current fight in this city; empty without a fight. The first army of each side is fighting now,
    // and the others wait.
    std::vector<MarchArmy> getDefenceQueue() const;
    std::vector<MarchArmy> getAttackQueue() const;

    const msg::msgcity& getInfo() const { return *m_info; }

private:
    std::shared_ptr<const msg::msgcity> m_info;
    Builds m_builds;
};
