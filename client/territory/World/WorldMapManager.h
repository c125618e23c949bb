#pragma once

#include <map>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

class Node;
enum class JiCeType;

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
    virtual void onRemoveMarchArmy(int64_t /*armyId*/) {}
    // The fighting on the map of the ranked match begins.
    virtual void onFightTimeStart() {}
    virtual void onExitWorldMap() {}

protected:
    ~WorldMapObserver() = default;
};

// The open world.
class WorldMapManager : public BaseModel<WorldMapObserver>, public Singleton<WorldMapManager> {
public:
    void addMarchArmy(const MarchArmy& march);
    std::vector<MarchArmy> getEnemyMarchArmyToMyCity() const;  // those still on their way
    const WorldCity* getCity(int cityId) const;                // null for one that isn't known
    void setCityState(int cityId, CityState state) { m_cities[cityId].state = state; }
    const WorldRole* getRole(int64_t /*playerId*/) const { return nullptr; }
    // Shows, on its mark in a battle, the skill that the emperor has granted a lord. None has one yet.
    void addHanXianDiSkillInfo(Node& /*mark*/, int64_t /*playerId*/) const {}
    int64_t getFood() const { return 0; }
    int64_t getCopper() const { return 0; }
    int getValueByUsingJice(JiCeType plan) const;  // the food or copper that one brings
    bool isInProtected() const { return false; }   // nobody may attack yet

private:
    std::vector<MarchArmy> m_marches;
    std::map<int, WorldCity> m_cities;
};
