#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "proto/legiontype.names.h"
#include "shared/war/LegionMapUtil.h"

class LegionMarch;
class LegionTroop;
class WarMap;
struct LegionChangeLevelConfig;
struct LegionDefenseNpcConfig;
struct LegionTechnologyConfig;
struct WarCityRow;

// A technology of a city's building, for example the capacity of a barracks.
class LegionTech {
public:
    LegionTech(LegionBuildType buildType, LegionTechType techType, int level);

    int getId() const;
    LegionTechType getTechType() const { return m_techType; }
    int getLevel() const { return m_level; }
    void setLevel(int level);
    int getMaxLevel() const { return m_maxLevel; }
    void setMaxLevel(int level) { m_maxLevel = level; }
    const std::string& getName() const;
    const std::string& getDesc() const;
    std::string getImage() const;
    using Attrs = std::vector<std::pair<LegionTechAttrType, double>>;
    const Attrs& getAttrList(int level) const;  // empty if the level doesn't exist
    double getTechAttrValue(LegionTechAttrType type) const;

private:
    const LegionTechnologyConfig& rowOf(int level) const;

    LegionBuildType m_buildType;
    LegionTechType m_techType;
    int m_level = 0, m_maxLevel = 0;
    const LegionTechnologyConfig* m_config = nullptr;
};

// A unit of a city's garrison (城防军).
class LegionChengFang {
public:
    explicit LegionChengFang(int pos) : m_pos(pos) {}
    void updateInfo(const msg::chengfang& info);

    int getPos() const { return m_pos; }
    int getQuality() const { return m_quality; }
    int64_t getTroopId() const { return m_troopId; }  // the LegionTroop with the unit's soldiers
    std::string getIcon() const;
    // Prices in diamonds: for one training step, and this unit's part of the price for training the whole garrison at
    // once.
    int getQualityUpCost() const;
    int getCfTrainCostWithOnceKey() const;

private:
    int m_pos, m_quality = 0;
    int64_t m_troopId = 0;
    Found<LegionDefenseNpcConfig> m_config;
};

// A troop that helps to upgrade a city.
struct LegionTechTroop {
    int64_t troopId = 0;
    int addSpeedId = 0;  // row of LegionTechnologyBuildConfig
    int64_t endTime = 0;
    bool isRate = false;
};

// A city on the map of a war. WarMap creates the cities, and the messages of the server update them.
class LegionCity {
public:
    LegionCity(WarMap& map, const WarCityRow& config);
    virtual ~LegionCity() = default;
    LegionCity(const LegionCity&) = delete;
    LegionCity& operator=(const LegionCity&) = delete;

    int getId() const;
    LegionCityType getType() const;
    const std::string& getName() const;
    const std::vector<int>& getNeighborhood() const;  // cities that a road connects with this one

    // --- the building
    LegionBuildType getBuildType() const { return m_buildType; }
    int getLevel() const { return m_level; }
    int getMaxLevel() const;
    virtual std::string getBuildName() const;
    std::string getDesc() const;
    virtual std::string getImage() const;
    bool isCanRebuild() const;
    bool isBarracks() const { return m_buildType == LegionBuildType::kBarracks; }
    bool isWarehouse() const { return m_buildType == LegionBuildType::kWarehouse; }
    bool isMintage() const { return m_buildType == LegionBuildType::kMintage; }
    bool isAlertBuilding() const;  // true for arrow towers and bolt towers
    std::string getBuildNameNextLevel() const;
    // Returns the current level if the next building level doesn't change this technology.
    int getTechNextLevel(LegionTechType type) const;
    const LegionTech* getTech(LegionTechType type) const;
    std::vector<const LegionTech*> getTechList() const;  // sorted by the id of their table rows

    // --- upgrading
    int64_t getLevelUpCost() const;  // in ore; 0 for buildings without upgrades
    int64_t getRemouldCost() const;
    bool isInBuilding() const { return m_buildState == LegionBuildState::kUpgrading; }
    void setBuildState(LegionBuildState state) { m_buildState = state; }
    int64_t getCurJianSheDu() const { return m_jianshedu; }
    int64_t getMaxJianSheDu() const;
    static constexpr int kTechTroopCount = 6;
    const LegionTechTroop* getTroopInfo(int pos) const;  // the troop that helps in this place (1 to 6), or null
    int64_t getAddSpeedEndTime(int64_t troopId) const;   // 0 if the troop doesn't help here

    // --- stores and towers. The amounts and limits are 0 for other buildings.
    int64_t getHp() const;  // soldiers that a barracks has for refilling formations
    int64_t getMaxHp() const;
    int64_t getMineral() const;  // ore that formations can collect from a mine
    int64_t getMaxMineral() const;
    int64_t getMaxOre() const;     // how much this warehouse adds to the player's limit of ore
    int64_t getDamage() const;     // damage of a tower
    double getAddHpSpeed() const;  // speed of a refill before the decisive phase, in soldiers per second

    // --- owner
    int64_t getLegionId() const { return m_legionId; }
    bool isOur() const;
    bool isEmpty() const { return m_legionId <= 0; }

    // --- fights
    virtual LegionCityState getState() const;
    bool isFighting() const { return getState() == LegionCityState::kFighting; }
    // True while the legion strategy 空城之计 protects the city. In the rescue war, true until the fights begin.
    bool isProtected() const { return getState() == LegionCityState::kProtected; }
    bool isInProtected() const;  // before the fights begin, also true for cities of the type kProtected
    bool isImprisoned() const;
    virtual bool isEmptyCity() const;
    // True for a march with soldiers to this city if exactly one of its two cities is ours. Our own marches to our
    // cities don't count. The map shows towers shooting at such marches.
    bool isAlertMarch(const LegionMarch& march) const;

    // --- troops. The lists contain only troops that the map has received.
    std::vector<const LegionTroop*> getGuardTroops() const { return troopsOf(m_guardTroops); }
    std::vector<const LegionTroop*> getAttackTroops() const { return troopsOf(m_attackTroops); }
    std::vector<const LegionTroop*> getAddHpTroops() const { return troopsOf(m_addHpTroops); }
    struct Guard {
        int count = 0;
        int64_t hp = 0;
    };
    Guard getGuardCountAndHp() const;  // our legion's troops that defend the city, and their soldiers

    // --- the garrison (城防军)
    const std::vector<LegionChengFang>& getChengFangList() const { return m_chengfang; }
    int getCFMaxCount() const;
    int64_t getLeftCfNextTime() const;       // seconds until the next unit comes; none comes if the garrison is full
    int64_t getCostWithClearCfTime() const;  // price in diamonds for getting the next unit at once
    int getCfTrainCostWithOnceKey() const;   // price in diamonds
    static int getCfQualityWithOnceKey();    // minimum quality of all units after training the garrison at once

    // Resets the city to its state before the first message of the server.
    virtual void reset();
    virtual void updateInfo(const msg::legioncity& info);

protected:
    virtual void setLevel(int level);

    WarMap& m_map;
    const WarCityRow& m_config;
    LegionBuildType m_buildType = LegionBuildType::kNone;
    int m_level = 0;

private:
    const LegionChangeLevelConfig& levelRow(int level) const;
    double techAttr(LegionTechType tech, LegionTechAttrType attr) const;
    std::vector<const LegionTroop*> troopsOf(const std::vector<int64_t>& ids) const;

    std::map<LegionTechType, LegionTech> m_technologys;
    int64_t m_legionId = 0, m_hpNum = 0, m_oreNum = 0, m_damage = 0;
    bool m_isFighting = false;
    std::vector<int64_t> m_guardTroops, m_attackTroops, m_addHpTroops;
    std::vector<LegionChengFang> m_chengfang;
    int64_t m_cfNextTime = 0, m_jianshedu = 0;
    LegionBuildState m_buildState = LegionBuildState::kNormal;
    std::array<LegionTechTroop, kTechTroopCount> m_techTroops;
};
