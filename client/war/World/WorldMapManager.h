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
#include "World/WorldCity.h"
#include "proto/Fight.names.h"
#include "shared/war/GameMap.h"

class Node;

// A lord on the world map.
struct WorldRole {
    int64_t id = 0;
    std::string name;
    std::string mark;  // a character of his name, for flags and cities
    int level = 0, icon = 0, effect = 0, rankLv = 0, serverId = 0;
    int index = 0;                    // his number on the map, from 1; decides his colour
    int citySkin = 0, marchSkin = 0;  // the appearance of his cities and his marches
    int mainCity = 0;
    std::vector<int> citys;
    int64_t groupId = 0;
    std::string groupName;                                    // his legion; empty if he has none
    MatchRelationType identity = MatchRelationType::kSingle;  // his role: master of vassals, vassal, ally or none
    MatchRelationType relation = MatchRelationType::kSingle;  // what he is for the player
    int64_t master = 0, ally = 0;
    std::vector<int64_t> colleagues;  // his vassals
    bool isKillHanXianDi = false;     // the emperor has granted him a skill
    // Open requests, by the id of the other lord. They are known only for the player.
    std::map<int64_t, MatchRelationType> received, sent;

    explicit WorldRole(const msg::msgmaprole& info);
    bool isOut() const { return citys.empty(); }
    // Returns the colour of his banners, roofs and areas, in the form that Art uses.
    std::string getTones() const { return "lord" + std::to_string((index - 1) % 16 + 1); }
};

struct WorldMapObserver {
    virtual void onGetMapInfo() {}  // the whole map has been loaded, for the first time or again
    virtual void onCityChanged(int /*cityId*/, bool /*hasOwnerChanged*/) {}
    virtual void onCityLost(int /*cityId*/) {}   // the player has lost one of his cities
    virtual void onCityFight(int /*cityId*/) {}  // the fighting in the city has begun or ended
    virtual void onAddMarchArmy(const MarchArmy&) {}
    virtual void onUpdateMarchArmy(const MarchArmy&) {}
    virtual void onRemoveMarchArmy(int64_t /*armyId*/) {}
    // The protection at the beginning of a match or of the emperor war has ended.
    virtual void onFightTimeStart() {}
    virtual void onExitWorldMap() {}
    virtual void onRoleBeaten(const std::string& /*name*/) {}  // a lord is out; neither he nor the victor is the player
    virtual void onMapRoleChanged() {}                         // lords, their relations or their requests have changed
    virtual void onResChanged() {}  // food, copper, reserve soldiers or battle boxes have changed
    virtual void onStgItemChanged() {}
    virtual void onAddHeroHp() {}

protected:
    ~WorldMapObserver() = default;
};

// The world map, on which the ranked matches (争霸赛) and the emperor war (皇帝战) are fought. The manager stores the
// cities, lords and marches, and sends the player's orders.
class WorldMapManager : public BaseModel<WorldMapObserver>, public GameMap, public Singleton<WorldMapManager> {
public:
    WorldMapManager();

    bool isInit() const override { return !m_cities.empty(); }
    int64_t getId() const override;
    void enter(bool isReturn = false) override;
    // Row of MatchingRoomConfig; PlayerMapType::kKing in the emperor war.
    int getMapType() const { return m_mapType; }
    void onGetMapInfoRequest();

    // --- cities
    const WorldCity* getCity(int cityId) const;  // null if the map doesn't contain the city
    const std::map<int, WorldCity>& getAllCity() const { return m_cities; }
    std::vector<int> getMyCitys() const;  // the main city first
    bool isSearched(int cityId) const { return m_searched.contains(cityId); }
    double getOutputFactor(BuildType type) const;
    // Returns the neighbouring cities that the player can choose as the target of a march: those of his side, and all
    // others when the protection has ended. The server can still refuse the march, for example if a stratagem protects
    // the city.
    std::set<int> getTargets(int fromCity) const;
    // Returns the player's city from which troops can march to `toCity`, or 0 if there is none. If there are several,
    // returns the one whose heroes have the most soldiers.
    int getOrigin(int toCity) const;

    // --- lords
    const WorldRole* getRole(int64_t playerId) const;                   // null if the lord isn't on the map
    const WorldRole* getMainRole() const;                               // the player's own lord
    const std::vector<WorldRole>& getRoles() const { return m_roles; }  // lords with the same master are together
    // The player, his master, his vassals, the other vassals of his master, and his ally.
    bool isOur(int64_t playerId) const;
    // True for the emperor war. There, the cities of vassals count for their master.
    bool isEmperorWar() const;
    size_t getTowns(const WorldRole& role) const;
    // Returns the place of the player's side by number of cities, and whether another lord has the same number. The
    // lord with the most cities counts for the side.
    std::pair<int, bool> getPlace() const;
    bool hasRecvRelationRequest() const;

    // --- marches
    const std::map<int64_t, MarchArmy>& getAllMarchArmy() const { return m_marches; }
    std::vector<MarchArmy> getMarchArmyList(int64_t playerId) const;
    std::vector<MarchArmy> getEnemyMarchArmyToMyCity() const;  // without marches that have arrived

    // Passes the current fight for this city to the battle scene, so that a player who watches the city also sees its
    // next fight.
    void joinBattle(const WorldCity& city) const;
    // Returns the armies for the list in the battle scene, without the garrisons of neutral cities.
    BattleQueue getBattleQueue(const std::vector<MarchArmy>& armies) const;

    // --- the player's stores and times
    int64_t getFood() const { return m_food; }
    int64_t getCopper() const { return m_copper; }
    int getValueByUsingJice(JiCeType plan) const;         // food or copper from one use of the stratagem
    int64_t getLeftUseCD(JiCeType plan) const;            // seconds until the stratagem can be used again
    int getBoxCount() const { return m_boxes; }           // battle boxes that the player hasn't opened yet
    int64_t getFightTime() const { return m_fightTime; }  // the protection ends at this time
    int64_t getEndTime() const;
    bool isInProtected() const;

    // --- requests
    // Asks a lord for a relation. With kJun, the player wants him as his master. kSingle withdraws the request.
    void onReleationApplyRequest(int64_t playerId, MatchRelationType relation);
    void onRelationResponseRequest(int64_t playerId, bool isAccepted);
    void onSurrenderRequest();
    void onSearchCityRequest(int cityId);
    void onUpgradeBuildRequest(int cityId, int pos);
    void onCreateBuildRequest(int cityId, int pos, BuildType type);
    // The city upgrades its buildings automatically, `times` times; 0 ends this.
    void onAutoUpgradeRequest(int cityId, int times);
    void onAutoFillRequest(int cityId, bool isAuto);  // the city refills the player's troops automatically
    // Heroes, and the number of soldiers that each has afterwards. With 0, the hero leaves the city.
    struct HeroHp {
        std::vector<int64_t> heros, hp;
    };
    void onAddHeroHpRequest(int cityId, const HeroHp& troops);
    void onStationHeroRequest(int cityId, int pos, int64_t hero);
    void onDismissRequest(int cityId, int pos);  // removes the hero at this position, who can also belong to an ally
    // Sends a march. `heroes` contains the ids of the heroes by their position in the fight. Only the player's own
    // cities accept reserve soldiers.
    void onMarchRequest(int fromCity, int toCity, const std::map<int, int64_t>& heroes, int64_t reserve = 0);
    void onOpenBoxRequest();

    bool showsNextFightTimeTip() const;
    void saveShowNextFightTimeTipRecord(bool shows);
    // Shows the mark of a lord in the battle scene if the emperor has granted him a skill.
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
    void assignMarks();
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
    std::map<int, int64_t> m_planUses;  // by item: when the stratagem was last used
    int64_t m_food = 0, m_copper = 0, m_startTime = 0, m_fightTime = 0;
    int m_mapType = 0, m_boxes = 0;
    bool m_isFighting = false;  // the protection has ended, so onFightTimeStart isn't sent any more
    size_t m_stgs = 0;          // number of active stratagems and waiting times one second ago
    SecondTick m_tick{[this] { tick(); }};
};

inline WorldMapManager& worldMap() { return WorldMapManager::instance(); }
