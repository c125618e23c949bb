#pragma once

#include <map>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Map/GameMap.h"

class Node;

// An army on its way over the open world.
struct MarchArmy {
    int toCity = 0;
    int64_t startTime = 0, endTime = 0;  // server seconds
    bool isEnemyToMyCity = false;
};

enum class CityState {
    kNormal = 1,
    kInFighting = 2
};

struct WorldCity {
    CityState state = CityState::kNormal;
};

struct WorldRole {
    std::string name;
};

struct WorldMapObserver {
    virtual void onAddMarchArmy(const MarchArmy&) {}
    // The fighting on the map of the ranked match begins.
    virtual void onFightTimeStart() {}
    virtual void onExitWorldMap() {}

protected:
    ~WorldMapObserver() = default;
};

// The open world, on which the war for the throne is fought too.
class WorldMapManager : public BaseModel<WorldMapObserver>, public GameMap, public Singleton<WorldMapManager> {
public:
    bool isInit() const override { return false; }
    int64_t getId() const override { return 0; }
    void enter(bool isReturn = false) override;

    void addMarchArmy(const MarchArmy& march);
    std::vector<MarchArmy> getEnemyMarchArmyToMyCity() const;  // those still on their way
    const WorldCity* getCity(int cityId) const;                // null for one that isn't known
    void setCityState(int cityId, CityState state) { m_cities[cityId].state = state; }
    const WorldRole* getRole(int64_t /*playerId*/) const { return nullptr; }
    // Shows, on its mark in a battle, the skill that the emperor has granted a lord. None has one yet.
    void addHanXianDiSkillInfo(Node& /*mark*/, int64_t /*playerId*/) const {}
    bool isInProtected() const { return false; }  // nobody may attack yet

private:
    std::vector<MarchArmy> m_marches;
    std::map<int, WorldCity> m_cities;
};
