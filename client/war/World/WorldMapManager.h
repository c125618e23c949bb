#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Battle/BattleDataManager.h"
#include "Match/MatchRoom.h"
#include "WarMap/GameMap.h"
#include "World/WorldCity.h"
#include "proto/Fight.names.h"

class Node;

// A lord on the map.
struct WorldRole {
    int64_t id = 0;
    std::string name;
    int level = 0, icon = 0, effect = 0, rankLv = 0, serverId = 0;
    int index = 0;                    // his colour on the map, from 1
    int citySkin = 0, marchSkin = 0;  // how his towns and his marches look
    int mainCity = 0;
    std::vector<int> citys;
    int64_t groupId = 0;
    std::string groupName;                                    // his legion; empty: none
    MatchRelationType identity = MatchRelationType::kSingle;  // what he is on the map
    MatchRelationType relation = MatchRelationType::kSingle;  // and to the player
    int64_t master = 0, ally = 0;
    std::vector<int64_t> colleagues;  // his vassals
    bool isKillHanXianDi = false;     // the emperor has granted him his skill
    // Only of the player: who wants what of him, and he of whom.
    std::map<int64_t, MatchRelationType> received, sent;

    explicit WorldRole(const msg::msgmaprole& info);
    bool isOut() const { return citys.empty(); }
    // The colour of his banners, roofs and lands.
    std::string getTones() const { return "lord" + std::to_string((index - 1) % 16 + 1); }
};

struct WorldMapObserver {
    virtual void onGetMapInfo() {}  // the whole map is new
    virtual void onCityChanged(int /*cityId*/, bool /*hasOwnerChanged*/) {}
    virtual void onCityLost(int /*cityId*/) {}   // one of the player's, to somebody else
    virtual void onCityFight(int /*cityId*/) {}  // one for it has begun, or the last has ended
    virtual void onAddMarchArmy(const MarchArmy&) {}
    virtual void onUpdateMarchArmy(const MarchArmy&) {}
    virtual void onRemoveMarchArmy(int64_t /*armyId*/) {}
    // The fighting on the map of the ranked match begins.
    virtual void onFightTimeStart() {}
    virtual void onExitWorldMap() {}
    virtual void onRoleBeaten(const std::string& /*name*/) {}  // by somebody else
    virtual void onMapRoleChanged() {}                         // lords, what binds them, and who wants to be bound
    virtual void onResChanged() {}  // food and copper, and the soldiers in the player's towns
    virtual void onStgItemChanged() {}
    virtual void onAddHeroHp() {}

protected:
    ~WorldMapObserver() = default;
};

// The open world, on which ranked matches are fought, and the war for the throne too: towns, lords, marches, and what
// the player asks for there.
class WorldMapManager : public BaseModel<WorldMapObserver>, public GameMap, public Singleton<WorldMapManager> {
public:
    WorldMapManager();

    bool isInit() const override { return !m_cities.empty(); }
    int64_t getId() const override;
    void enter(bool isReturn = false) override;
    int getMapType() const { return m_mapType; }  // 0: the map of new players
    void onGetMapInfoRequest();

    // --- towns
    const WorldCity* getCity(int cityId) const;  // null for one that isn't known
    const std::map<int, WorldCity>& getAllCity() const { return m_cities; }
    std::vector<int> getMyCitys() const;  // the main one first
    bool isSearched(int cityId) const { return m_searched.contains(cityId); }
    double getOutputFactor(BuildType type) const;
    // Those beside it that the player's troops can go to: his side's, and all others once the protection is over.
    std::set<int> getTargets(int fromCity) const;
    // From where they would best go there; 0: he has nobody beside it.
    int getOrigin(int toCity) const;

    // --- lords
    const WorldRole* getRole(int64_t playerId) const;                   // null for who isn't on it
    const WorldRole* getMainRole() const;                               // the player
    const std::vector<WorldRole>& getRoles() const { return m_roles; }  // those of one force side by side
    bool isOur(int64_t playerId) const;                                 // the player and who is bound to him
    // Returns the character of a lord's name that stands for him on flags and towns. It is the first one that no other
    // lord has at the same place in his name, so that 孙策 and 孙权 differ. The player keeps his first one.
    std::string markOf(const WorldRole& role) const;
    // The throne goes to a team: there all count together who serve one lord, for him.
    bool isForThrone() const;
    size_t getTowns(const WorldRole& role) const;
    // The player's by these among those who aren't bound to him, and whether somebody else has as many.
    std::pair<int, bool> getPlace() const;
    bool hasRecvRelationRequest() const;

    // --- marches
    const std::map<int64_t, MarchArmy>& getAllMarchArmy() const { return m_marches; }
    std::vector<MarchArmy> getMarchArmyList(int64_t playerId) const;
    std::vector<MarchArmy> getEnemyMarchArmyToMyCity() const;  // those still on their way

    // Who watches the town sees its next fight too.
    void joinBattle(const WorldCity& city) const;
    // As the battle lists them: those whose lords are known.
    BattleQueue getBattleQueue(const std::vector<MarchArmy>& armies) const;

    // --- what the player has there
    int64_t getFood() const { return m_food; }
    int64_t getCopper() const { return m_copper; }
    int getValueByUsingJice(JiCeType plan) const;         // the food or copper that one brings
    int64_t getLeftUseCD(JiCeType plan) const;            // seconds until its next use
    int getBoxCount() const { return m_boxes; }           // of the battle boxes that wait for him
    int64_t getFightTime() const { return m_fightTime; }  // until then nobody may attack
    int64_t getEndTime() const;
    bool isInProtected() const;

    // --- requests
    // Asks a lord for a tie: kJun, to be the player's lord. kSingle takes it back.
    void onReleationApplyRequest(int64_t playerId, MatchRelationType relation);
    void onRelationResponseRequest(int64_t playerId, bool isAccepted);
    void onSurrenderRequest();
    void onSearchCityRequest(int cityId);
    void onUpgradeBuildRequest(int cityId, int pos);
    void onCreateBuildRequest(int cityId, int pos, BuildType type);
    void onAutoUpgradeRequest(int cityId, int times);  // the town goes on building by itself
    void onAutoFillRequest(int cityId, bool isAuto);   // and fills its troops
    // Heroes and how many men each leads then; 0 sends him home.
    struct HeroHp {
        std::vector<int64_t> heros, hp;
    };
    void onAddHeroHpRequest(int cityId, const HeroHp& troops);
    void onStationHeroRequest(int cityId, int pos, int64_t hero);
    void onDismissRequest(int cityId, int pos);  // who stands there goes home, also a friend's hero
    // Heroes by the position in which they will fight; reserve soldiers go to own towns.
    void onMarchRequest(int fromCity, int toCity, const std::map<int, int64_t>& heroes, int64_t reserve = 0);
    void onOpenBoxRequest();

    bool showsNextFightTimeTip() const;
    void saveShowNextFightTimeTipRecord(bool shows);
    // Shows, on its mark in a battle, the skill that the emperor has granted a lord.
    void addHanXianDiSkillInfo(Node& mark, int64_t playerId) const;

private:
    void listenToCities();
    void listenToMarches();
    void listenToRoles();
    void onGetMapInfoReply(const msg::msgs11100& map);
    void setCity(const msg::msgcity& info);
    void changeCity(int cityId, const std::function<void(msg::msgcity&)>& change);
    void setMarch(const msg::msgmapobject& info);
    void removeMarch(int64_t id);
    void setRole(const msg::msgmaprole& info);
    int64_t getTeam(const WorldRole& role) const;
    void refreshTies();
    void onRequestsChanged(const msg::msgs11114& push);
    void onRoleLost(const msg::msgs11132& push);
    void leaveMap();
    void tick();

    std::map<int, WorldCity> m_cities;
    std::map<int64_t, MarchArmy> m_marches;
    std::vector<WorldRole> m_roles;
    std::set<int> m_searched;
    std::map<BuildType, double> m_outputs;
    std::map<int, int64_t> m_planUses;  // when each stratagem's item was last used
    int64_t m_food = 0, m_copper = 0, m_startTime = 0, m_fightTime = 0;
    int m_mapType = 0, m_boxes = 0;
    bool m_isFighting = false;  // the protection is over, and everybody knows
    size_t m_stgs = 0;          // stratagems that held a second ago, and their cooldowns
    SecondTick m_tick{[this] { tick(); }};
};

inline WorldMapManager& worldMap() { return WorldMapManager::instance(); }
