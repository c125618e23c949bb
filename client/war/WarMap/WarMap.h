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
#include "Util/Number.h"
#include "WarMap/GameMap.h"
#include "WarMap/LegionCity.h"
#include "WarMap/LegionGroup.h"
#include "WarMap/LegionMarch.h"
#include "WarMap/LegionTroop.h"
#include "WarMap/MapPath.h"
#include "proto/legiontype.names.h"

// A war map as the client mirrors it: cities, legions, troops, marches and the player's formations. The legion war's is
// LegionMapManager, which also has what only that war knows; views that serve all wars take theirs by its type:
//
//   class LegionTroopsView : public NodeView, public WarMapObserver {
//   public:
//       struct Args { GameMapType map = GameMapType::kLegionMap; int city = 0; int biandui = 0; };
//       void onEnter() override { observe(warMap(m_args.map)); refresh(); }
//       void onUpdateTroop(int64_t) override { refresh(); }
//       void refresh() {
//           const LegionBianDui* team = warMap(m_args.map).getBianDui(m_args.biandui);
//           if (!team || team->isEmpty()) return hide();
//           ...
//
// Views keep ids and look things up each time: troops, marches and legions come and go. Cities, formations and
// stratagems stay as long as the map. Nothing is there before the first load, nor is the player's legion once it is out
// of the war, so every lookup may give null.
//
// News come by pushes, before the reply to what the player did or after it: redraw at the pushes (onUpdateTroop,
// onCityInfoChanged, onUpdateMarch, onLegionResChanged), and use replies to close dialogs and the like. A city view
// doesn't observe the map: with 153 of them the scene tells the one that is concerned.

struct CityChange {
    int cityId = 0;
    bool hasOwnerChanged = false, hasFightChanged = false,
         hasBuildingChanged = false;  // a menu that is open for it is out of date
};

// A legion that is out of the war.
struct QuitLegion {
    int64_t id = 0;
    std::string name;
    int rank = 0;  // its final place
    int64_t score = 0;
};

// A troop that fights for a city.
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

// What a formation is sent with: soldiers or ore, so much with each of its six heroes.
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
    virtual void onGetLegionMapInfo() {}                 // all of it is new
    virtual void onGetMapInfoFail(int /*errorCode*/) {}  // the player can't enter
    virtual void onLegionMapStartFight() {}
    virtual void onLegionMapStartJueZhan() {}        // the decisive phase begins
    virtual void refreshMapPaoMa(bool /*small*/) {}  // the small ore holes, or the others, have run dry

    // --- cities
    virtual void onCityInfoChanged(const CityChange&) {}

    // --- troops and formations
    virtual void onUpdateTroop(int64_t /*troopId*/) {}
    virtual void onDeleteTroop(int64_t /*troopId*/) {}
    virtual void onUpdateBianDuiTroop(int /*biandui*/) {}  // it is saved
    virtual void onAddBianDuiRes(int /*biandui*/) {}       // a refill begins
    virtual void onUndoAddBianDuiHp(int /*biandui*/) {}
    virtual void onAddBianDuiHpSpeed(int /*biandui*/) {}
    virtual void onAddHpFinish(int /*biandui*/) {}
    virtual void onClearBianDuiHp(int /*biandui*/) {}
    virtual void onGarrison(int /*biandui*/) {}  // it takes its post in a city

    // --- marches. One that is deleted is gone already.
    virtual void onAddMarch(int64_t /*marchId*/) {}
    virtual void onUpdateMarch(int64_t /*marchId*/) {}
    virtual void onDeleteMarch(int64_t /*marchId*/) {}
    virtual void onCreateMarch(int64_t /*marchId*/) {}  // the player's is on its way; the map may not know it yet
    virtual void onMarchAddSpeed(int64_t /*marchId*/) {}

    // --- legions and players
    virtual void onUpdateMapRole() {}
    virtual void onLegionScoreChanged(int64_t /*legionId*/) {}
    virtual void onLegionExitMap(const QuitLegion&) {}  // still on the map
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

    // --- stratagems. City 0: how often and when the player may use it has changed.
    virtual void onLegionJunCeChanged(LegionStrategyType, int /*cityId*/) {}
    virtual void onUseLegionJunCe(LegionStrategyType, int /*cityId*/) {}
    virtual void onClearJunceUseCD(LegionStrategyType) {}
    virtual void onGetJinNangInfo() {}  // silk bags

    // --- the barracks shop
    virtual void onWarShopStart() {}
    virtual void onWarShopEnd() {}
    virtual void onWarShopOver() {}  // none opens again in this war
    virtual void onShopItem(FamilyWarShopType) {}
    virtual void onReceiveBarracksScoreAwards() {}

    // --- boxes, points, the capital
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

    // --- times, in server seconds
    virtual int64_t getStartTime() const = 0;
    int64_t getFightTime() const { return m_fightTime; }
    virtual int64_t getJueZhanTime() const { return 0; }
    bool isToJueShengTime() const;  // the decisive phase runs

    // --- cities
    LegionCity* getCity(int id) const;  // null for one that isn't on this map
    const std::map<int, std::unique_ptr<LegionCity>>& getAllCitys() const { return m_citys; }
    virtual std::pair<int, int> getCityRange() const = 0;  // the first and the last id
    std::string getCityName(int id) const;                 // also before the first load; "" for an unknown one
    virtual const std::vector<int>& getCityCeils(int id) const = 0;  // its land, see CeilsConfig
    virtual int getCityInitLevel() const = 0;
    virtual int getCityMaxLevel() const = 0;

    // --- troops, marches, formations
    const LegionTroop* getTroop(int64_t id) const;
    const LegionMarch* getMarch(int64_t id) const;
    std::vector<const LegionMarch*> getMarchList(
        const std::function<bool(const LegionMarch&)>& selector = nullptr) const;  // the oldest first
    std::vector<const LegionMarch*> getEnemyMarchArmyToMyCity() const;
    const LegionBianDui* getBianDui(int pos) const;  // from 1
    int getMaxBianDuiCount() const { return m_bianduiMaxCount; }
    int getBianDuiCount() const;  // those that aren't empty
    // Stacks of weariness of a hero, by his type.
    int getDebuffCount(int heroId) const;

    // --- legions
    const LegionGroup* getLegion(int64_t id) const;
    const std::map<int64_t, LegionGroup>& getAllLegions() const { return m_legions; }
    const std::map<int, QuitLegion>& getQuitLegionList() const { return m_quitLegions; }  // by place
    const LegionMapRole* getRole(int64_t id) const;
    // Ours is what belongs to the player's legion on this map, whatever it is elsewhere.
    bool isOurs(int64_t legionId) const { return legionId > 0 && legionId == m_myLegionId; }
    int64_t getMyLegionId() const { return m_myLegionId; }
    const LegionGroup* getMyLegion() const { return getLegion(m_myLegionId); }  // null once it is out
    int getMyLegionCityId() const { return m_myLegionCityId; }
    const LegionCity* getMyLegionCity() const { return getCity(m_myLegionCityId); }
    // The tones of what is a legion's, as Art and Art::colorOf() take them: "legion1" to "legion4", "" for a fifth one.
    // They go by the numbers of all legions of the war, so everybody sees the same, whoever leads or has fallen.
    std::string getLegionColor(int64_t legionId) const { return getLegionColor(m_colors, legionId); }
    static std::string getLegionColor(const std::set<int64_t>& legions, int64_t legionId);

    // --- what routes and cities ask of stratagems; a war without any has none in force
    virtual bool isUsedOnCity(LegionStrategyType, int /*cityId*/) const { return false; }
    virtual bool isUsedByOursOnCity(LegionStrategyType, int /*cityId*/) const { return false; }
    virtual bool isJunceEffectInLegion(LegionStrategyType) const { return false; }
    virtual MarchCosts getMarchCosts() const = 0;

    // The help opens on entering until the player has ticked that it shall not.
    bool needShowHelpWhenEnterMap() const { return m_showHelp; }
    void setShowHelpWhenEnterMap(bool show) { m_showHelp = show; }

    // --- requests of every war. Who asks has checked what it takes.
    virtual void onGetMapInfoRequest() = 0;
    virtual void onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids, const std::string& name) = 0;
    virtual void onCreateMarchRequest(const MarchOrder& order) = 0;
    virtual void onGetCityBattleReportRequest(int cityId) = 0;

protected:
    explicit WarMap(GameMapType type) : m_mapType(type) {}

    template <class T>
    using Records = google::protobuf::RepeatedPtrField<T>;
    using Ids = google::protobuf::RepeatedField<int64_t>;

    // --- what the server says, in the order in which it belongs together. A war listens to its own commands and hands
    // on what they carry.
    void onMapRefused(int errorCode);
    void loadMap(const msg::legionmap& info);  // everything but what only one war has
    void finishLoad();                         // tells everybody, and enters the scene if that is what the load was for
    void updateTroops(const Records<msg::legiontroop>& changed, const Ids& gone);
    void updateCitys(const Records<msg::legioncity>& changed);
    void updateRoles(const Records<msg::legionrole>& changed);
    void updateMarchs(const Records<msg::legionmarch>& changed, const Ids& arrived);
    void updateGeRen(const msg::legiongeren& info);
    void saveBianDui(const msg::biandui& info);
    void onLegionLeaves(const QuitLegion& legion);
    // The pushes of every war, by the messages that carry them in this one.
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
    // Tell the observers of a formation or a city; of one that the map doesn't have, nobody.
    void notifyBianDui(void (WarMapObserver::*notice)(int), int64_t pos) const;
    void notifyCity(void (WarMapObserver::*notice)(int), int64_t cityId) const;

    // Does it at that server time; never for one that has passed. A load forgets all of them.
    void schedule(int64_t time, std::function<void()> work);
    virtual void exit();  // the player's legion is out

    virtual const WarCityRow* findCityRow(int id) const = 0;
    virtual std::unique_ptr<LegionCity> makeCity(const WarCityRow& row);
    virtual void switchToScene() = 0;

    LegionGroup* findLegion(int64_t id);

private:
    void loadCitys();
    void addQuitLegion(QuitLegion legion);
    void notifyExit(const QuitLegion& legion) const;  // of the player's
    void everySecond();

    GameMapType m_mapType;
    int m_level = 1;
    int64_t m_id = 0, m_fightTime = 0;
    bool m_isInit = false, m_showHelp = true;
    enum class Entry {
        kNone,
        kEnter,
        kReturn
    } m_entry = Entry::kNone;  // what waits for the map's state

    std::map<int, std::unique_ptr<LegionCity>> m_citys;
    std::map<int64_t, LegionTroop> m_troops;
    std::map<int64_t, LegionMarch> m_marchs;
    std::map<int64_t, LegionGroup> m_legions;
    std::map<int, QuitLegion> m_quitLegions;
    std::vector<std::unique_ptr<LegionBianDui>> m_biandui;
    int m_bianduiMaxCount = 0;
    std::map<int, int> m_debuffs;  // by hero type
    int64_t m_myLegionId = 0;
    int m_myLegionCityId = 0;
    std::set<int64_t> m_colors;  // the legions that have one, also those that are out

    std::multimap<int64_t, std::function<void()>> m_schedule;
    SecondTick m_tick{[this] { everySecond(); }};
};
