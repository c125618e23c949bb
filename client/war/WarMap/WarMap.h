#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Fields.h"
#include "Metadatas/TableRows.h"
#include "Util/Number.h"
#include "WarMap/LegionCity.h"
#include "WarMap/LegionGroup.h"
#include "WarMap/LegionMarch.h"
#include "WarMap/LegionTroop.h"
#include "WarMap/MapPath.h"
#include "proto/legiontype.names.h"
#include "shared/war/GameMap.h"

// WarMap is the client's copy of a war's map: cities, legions, troops, marches and the player's formations. Its
// subclasses are LegionMapManager for the legion war and RescueMapManager for the rescue war. Views that both wars use
// get their map by its type:
//
//   class LegionTroopsView : public NodeView, public WarMapObserver {
//   public:
//       struct Args { int city = 0, biandui = 0; GameMapType map = GameMapType::kLegionMap; };
//       void onEnter() override { observe(warMap(m_args.map)); NodeView::onEnter(); }
//       void onUpdateTroop(int64_t) override { refreshNode(); }
//       void refreshNode() override {
//           const LegionBianDui* team = warMap(m_args.map).getBianDui(m_args.biandui);
//           setVisible(team && !team->isEmpty());
//           ...
//
// Views store ids and look the objects up each time, because troops, marches and legions can disappear. A lookup can
// return null: cities, troops and legions don't exist before the map is first loaded, and the player's legion is
// removed when it leaves the war.
//
// A push with changes can arrive before or after the reply to the player's request. So update a view when a push
// arrives (onUpdateTroop, onCityInfoChanged, onUpdateMarch, onLegionResChanged), and use the reply only for things like
// closing the dialog. The views of the cities don't observe the map. Instead, the scene updates the view of the city
// that has changed.

struct CityChange {
    int cityId = 0;
    bool hasOwnerChanged = false, hasFightChanged = false,
         hasBuildingChanged = false;  // if any of these three is true, the scene closes the city's menu
};

// A legion that has left the war.
struct QuitLegion {
    int64_t id = 0;
    std::string name;
    int rank = 0;  // final place
    int64_t score = 0;
};

// A troop that takes part in the fight for a city.
struct BattleTroop {
    std::string name, legionName;
    int icon = 0;
    int64_t hp = 0, maxHp = 0;
    LegionTroopState state{};
};
struct CityBattle {
    int cityId = 0;
    std::vector<BattleTroop> attackers, guards;
};

// The player's order for a march: the formation, and how many soldiers or how much ore each of its six heroes takes
// along.
struct MarchOrder {
    int biandui = 0;
    LegionTransType transType = LegionTransType::kHp;
    std::array<int64_t, 6> resList{};
    int fromCity = 0, toCity = 0;
    FIELDS(biandui, transType, resList, fromCity, toCity);
};

enum class FamilyWarShopType {
    kPersonal = 1,
    kShare = 2
};

struct WarMapObserver {
    // --- the map
    virtual void onGetLegionMapInfo() {}                 // the whole map has been loaded, for the first time or again
    virtual void onGetMapInfoFail(int /*errorCode*/) {}  // the server doesn't let the player in
    virtual void onLegionMapStartFight() {}
    virtual void onLegionMapStartJueZhan() {}        // the decisive phase (决战) of the legion war begins
    virtual void refreshMapPaoMa(bool /*small*/) {}  // the small or the large ore caves are empty

    // --- cities
    virtual void onCityInfoChanged(const CityChange&) {}

    // --- troops and formations
    virtual void onUpdateTroop(int64_t /*troopId*/) {}
    virtual void onDeleteTroop(int64_t /*troopId*/) {}
    virtual void onUpdateBianDuiTroop(int /*biandui*/) {}  // the formation has been saved
    virtual void onAddBianDuiRes(int /*biandui*/) {}       // a refill has begun
    virtual void onUndoAddBianDuiHp(int /*biandui*/) {}
    virtual void onAddBianDuiHpSpeed(int /*biandui*/) {}
    virtual void onAddHpFinish(int /*biandui*/) {}
    virtual void onClearBianDuiHp(int /*biandui*/) {}
    virtual void onGarrison(int /*biandui*/) {}  // the formation now defends a city

    // --- marches. onDeleteMarch is called after the march has been removed.
    virtual void onAddMarch(int64_t /*marchId*/) {}
    virtual void onUpdateMarch(int64_t /*marchId*/) {}
    virtual void onDeleteMarch(int64_t /*marchId*/) {}
    // The reply to the player's order; the map may not contain the march yet.
    virtual void onCreateMarch(int64_t /*marchId*/) {}
    virtual void onMarchAddSpeed(int64_t /*marchId*/) {}

    // --- legions and players
    virtual void onUpdateMapRole() {}
    virtual void onLegionScoreChanged(int64_t /*legionId*/) {}
    virtual void onLegionExitMap(const QuitLegion&) {}  // called before the legion is removed
    virtual void onLegionExitMapAfter() {}
    virtual void onGeRenInfoChanged() {}  // the player's own state: formations, stores, points
    virtual void onLegionResChanged(LegionMapResType) {}

    // --- replies about cities
    virtual void onTrainChengFang(int /*cityId*/) {}
    virtual void onClearChengFangTime(int /*cityId*/) {}
    virtual void onTrainChengFangOnceKey(int /*cityId*/) {}
    virtual void onRebuildCity(int /*cityId*/) {}
    virtual void onRemoveBuild(int /*cityId*/) {}
    virtual void onUpgradeCity(int /*cityId*/) {}
    virtual void onCityUpgradeAddSpeed(int /*cityId*/) {}
    virtual void onGetCityBattleReport(const CityBattle&) {}
    virtual void onInvestigateCity(int /*cityId*/) {}

    // --- legion strategies (军策)
    // The city can be 0, for example when the player's number of uses or his waiting time has changed.
    virtual void onLegionJunCeChanged(LegionStrategyType, int /*cityId*/) {}
    virtual void onUseLegionJunCe(LegionStrategyType, int /*cityId*/) {}
    virtual void onClearJunceUseCD(LegionStrategyType) {}
    virtual void onGetJinNangInfo() {}  // silk bags (锦囊)

    // --- the barracks shop
    virtual void onWarShopStart() {}
    virtual void onWarShopEnd() {}
    virtual void onWarShopOver() {}  // no other shop opens in this war
    virtual void onShopItem(FamilyWarShopType) {}
    virtual void onReceiveBarracksScoreAwards() {}

    // --- boxes, points, the effect of owning the capital (洛阳)
    virtual void onLegionBoxInfo() {}
    virtual void onPickupJifenBox() {}
    virtual void onPickupJifenSpecialBox() {}
    virtual void onGetIntegral() {}
    virtual void onGetIntegralRankInfo() {}
    virtual void onGetLuoYangBuffStateChange() {}

protected:
    ~WarMapObserver() = default;
};

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
template <class T>
class RepeatedField;
}  // namespace google::protobuf

class WarMap : public BaseModel<WarMapObserver>, public GameMap {
public:
    bool isInit() const override { return m_isInit; }
    int64_t getId() const override { return m_id; }
    void enter(bool isReturn = false) override;
    GameMapType getMapType() const { return m_mapType; }
    int getMapLevel() const { return m_level; }

    // --- times, in server time in seconds
    virtual int64_t getStartTime() const = 0;  // when the map opens; the fights begin at getFightTime()
    int64_t getFightTime() const { return m_fightTime; }
    virtual int64_t getJueZhanTime() const { return 0; }
    bool isToJueShengTime() const;  // true in the decisive phase (决战) of the legion war

    // --- cities
    LegionCity* getCity(int id) const;  // null if the city isn't on this map
    const std::map<int, std::unique_ptr<LegionCity>>& getAllCitys() const { return m_citys; }
    virtual std::pair<int, int> getCityRange() const = 0;  // first and last id
    std::string getCityName(int id) const;                 // works before the map is loaded; "" for an unknown city
    virtual const std::vector<int>& getCityCeils(int id) const = 0;  // the cells of the city's area, see CityCeils
    virtual int getCityInitLevel() const = 0;
    virtual int getCityMaxLevel() const = 0;

    // --- troops, marches, formations
    const LegionTroop* getTroop(int64_t id) const;
    const LegionMarch* getMarch(int64_t id) const;
    std::vector<const LegionMarch*> getMarchList(
        const std::function<bool(const LegionMarch&)>& selector = nullptr) const;  // the oldest first
    std::vector<const LegionMarch*> getEnemyMarchArmyToMyCity() const;
    const LegionBianDui* getBianDui(int64_t pos) const;  // `pos` begins with 1
    int getMaxBianDuiCount() const { return m_bianduiMaxCount; }
    int getBianDuiCount() const;  // without empty formations
    // Returns how tired a hero is (厌战). Each fight in the legion war adds 1. `heroId` is the type of the hero.
    int getDebuffCount(int heroId) const;

    // --- legions
    const LegionGroup* getLegion(int64_t id) const;
    const std::map<int64_t, LegionGroup>& getAllLegions() const { return m_legions; }
    const std::map<int, QuitLegion>& getQuitLegionList() const { return m_quitLegions; }  // by final place
    const LegionMapRole* getRole(int64_t id) const;
    // "Ours" means the legion for which the player fights on this map, even if he has changed his legion.
    bool isOurs(int64_t legionId) const { return legionId > 0 && legionId == m_myLegionId; }
    int64_t getMyLegionId() const { return m_myLegionId; }
    // Null before the map is first loaded and after the legion has left the war.
    const LegionGroup* getMyLegion() const { return getLegion(m_myLegionId); }
    int getMyLegionCityId() const { return m_myLegionCityId; }
    const LegionCity* getMyLegionCity() const { return getCity(m_myLegionCityId); }
    // Returns the colour of a legion for Art and Art::colorOf(): "legion1" to "legion4", or "" from the fifth legion on
    // and for an unknown legion. The colours depend only on the order of the ids of all legions in the war. So they are
    // the same for all players and don't change when a legion is defeated.
    std::string getLegionColor(int64_t legionId) const { return getLegionColor(m_colors, legionId); }
    static std::string getLegionColor(const std::set<int64_t>& legions, int64_t legionId);

    // --- active legion strategies, which change ways and cities; wars without strategies return false
    virtual bool isUsedOnCity(LegionStrategyType, int /*cityId*/) const { return false; }
    virtual bool isUsedByOursOnCity(LegionStrategyType, int /*cityId*/) const { return false; }
    virtual bool isJunceEffectInLegion(LegionStrategyType) const { return false; }
    // Returns the costs of a march to this city. `isJice` means that the legion strategy 暗度陈仓 (kQiangXi) has opened
    // the way.
    virtual MarchCosts getMarchCosts(LegionTransType transType, int toCity, bool isJice) const = 0;

    // True if the help of the legion war (LegionHelpPanel) opens with the map. The player can turn this off.
    bool needShowHelpWhenEnterMap() const { return m_showHelp; }
    void setShowHelpWhenEnterMap(bool show) { m_showHelp = show; }

    // --- requests that all wars have. The functions don't check whether a request is allowed.
    virtual void onGetMapInfoRequest() = 0;
    virtual void onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids, const std::string& name) = 0;
    virtual void onCreateMarchRequest(const MarchOrder& order) = 0;
    virtual void onGetCityBattleReportRequest(int cityId) = 0;

protected:
    explicit WarMap(GameMapType type) : m_mapType(type) {}

    template <class T>
    using Records = google::protobuf::RepeatedPtrField<T>;
    using Ids = google::protobuf::RepeatedField<int64_t>;

    // --- messages of the server; a subclass listens to those of its war and calls these functions
    void onMapRefused(int errorCode);
    void loadMap(const msg::legionmap& info);  // everything that all wars have
    void finishLoad();  // notifies the observers, and opens the scene if enter() has loaded the map
    void updateTroops(const Records<msg::legiontroop>& changed, const Ids& gone);
    void updateCitys(const Records<msg::legioncity>& changed);
    void updateRoles(const Records<msg::legionrole>& changed);
    void updateMarchs(const Records<msg::legionmarch>& changed, const Ids& arrived);
    void updateGeRen(const msg::legiongeren& info);
    void saveBianDui(const msg::biandui& info);
    void onLegionLeaves(const QuitLegion& legion);
    // Listens to the pushes that all wars have. The template parameters are the messages of this war.
    template <class Troops, class Citys, class Roles, class Refilled, class Marchs, class Exit>
    void listenToPushes() {
        listen<Troops>([this](const auto& push) { updateTroops(push.update_troop_list(), push.delete_troop_list()); });
        listen<Citys>([this](const auto& push) { updateCitys(push.city_list()); });
        listen<Roles>([this](const auto& push) { updateRoles(push.role_list()); });
        listen<Refilled>([this](const auto& push) { notifyBianDui(&WarMapObserver::onAddHpFinish, push.index()); });
        listen<Marchs>([this](const auto& push) { updateMarchs(push.update_march_list(), push.arrive_march_list()); });
        listen<Exit>([this](const auto& push) {
            onLegionLeaves({push.group_id(), push.name(), Number::toCount(push.rank()), 0});
        });
    }
    // Notify the observers about a formation or a city. They do nothing if the map doesn't contain it.
    void notifyBianDui(void (WarMapObserver::*notice)(int), int64_t pos) const;
    void notifyCity(void (WarMapObserver::*notice)(int), int64_t cityId) const;

    // Calls `work` at this server time, or never if the time has passed. The scheduled calls are removed when the map
    // is loaded again and when the player's legion leaves the war.
    void schedule(int64_t time, std::function<void()> work);
    virtual void exit();  // the player's legion has left the war

    virtual Found<WarCityRow> findCityRow(int id) const = 0;
    virtual std::unique_ptr<LegionCity> makeCity(const WarCityRow& row);
    virtual void openMapScene() = 0;

    LegionGroup* findLegion(int64_t id);

private:
    void loadCitys();
    void addQuitLegion(QuitLegion legion);
    void notifyExit(const QuitLegion& legion) const;  // only for the player's own legion
    void everySecond();

    GameMapType m_mapType;
    int m_level = 1;
    int64_t m_id = 0, m_fightTime = 0;
    bool m_isInit = false, m_showHelp = true;
    enum class Entry {
        kNone,
        kEnter,
        kReturn
    } m_entry = Entry::kNone;  // how enter() was called; kNone if the map isn't being entered

    std::map<int, std::unique_ptr<LegionCity>> m_citys;
    std::map<int64_t, LegionTroop> m_troops;
    std::map<int64_t, LegionMarch> m_marchs;
    std::map<int64_t, LegionGroup> m_legions;
    std::map<int, QuitLegion> m_quitLegions;
    std::vector<std::unique_ptr<LegionBianDui>> m_biandui;
    int m_bianduiMaxCount = 0;
    std::map<int, int> m_debuffs;  // how tired each hero is (厌战), by hero type
    int64_t m_myLegionId = 0;
    int m_myLegionCityId = 0;
    std::set<int64_t> m_colors;  // all legions of the war, including defeated ones; the order decides their colours

    std::multimap<int64_t, std::function<void()>> m_schedule;
    SecondTick m_tick{[this] { everySecond(); }};
};
