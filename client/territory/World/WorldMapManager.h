#pragma once

#include <map>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Map/GameMap.h"
#include "Match/MatchRoom.h"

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

// A lord on the map.
struct WorldRole {
    int64_t id = 0;
    std::string name;
    int level = 0, icon = 0, effect = 0, rankLv = 0, serverId = 0;
    size_t cityCount = 0;
    std::string groupName;                                    // his legion; empty: none
    MatchRelationType identity = MatchRelationType::kSingle;  // what he is on the map
    MatchRelationType relation = MatchRelationType::kSingle;  // and to the player
    int64_t master = 0, ally = 0;
    std::vector<int64_t> colleagues;  // his vassals
    // Only of the player: who wants what of him, and he of whom.
    std::map<int64_t, MatchRelationType> received, sent;
};

struct WorldMapObserver {
    virtual void onAddMarchArmy(const MarchArmy&) {}
    virtual void onRemoveMarchArmy(int64_t /*armyId*/) {}
    // The fighting on the map of the ranked match begins.
    virtual void onFightTimeStart() {}
    virtual void onExitWorldMap() {}
    virtual void onMapRoleChanged() {}  // lords, what binds them, and who wants to be bound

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
    const WorldRole* getRole(int64_t playerId) const;                   // null for who isn't on it
    const WorldRole* getMainRole() const;                               // the player
    const std::vector<WorldRole>& getRoles() const { return m_roles; }  // those of one force side by side
    void setRoles(std::vector<WorldRole> roles);
    // Asks a lord for a tie: kJun, to be the player's lord. kSingle takes it back.
    void onReleationApplyRequest(int64_t playerId, MatchRelationType relation);
    void onRelationResponseRequest(int64_t playerId, bool isAccepted);
    void onSurrenderRequest();
    void saveShowNextFightTimeTipRecord(bool shows);
    // Shows, on its mark in a battle, the skill that the emperor has granted a lord. None has one yet.
    void addHanXianDiSkillInfo(Node& /*mark*/, int64_t /*playerId*/) const {}
    int64_t getFood() const { return 0; }
    int64_t getCopper() const { return 0; }
    int getValueByUsingJice(JiCeType plan) const;         // the food or copper that one brings
    bool isInProtected() const { return m_isProtected; }  // nobody may attack yet
    void setProtected(bool isProtected);

private:
    std::vector<MarchArmy> m_marches;
    std::map<int, WorldCity> m_cities;
    std::vector<WorldRole> m_roles;
    bool m_isProtected = false;
};
