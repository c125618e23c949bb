#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "WarMap/LegionMapUtil.h"
#include "proto/legiontype.names.h"

class LegionMarch;
class LegionTroop;
class WarMap;
struct LegionChangeLevelConfig;
struct LegionDefenseNpcConfig;
struct LegionTechnologyConfig;
struct WarCityRow;

// A technology of a city's building.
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
    const Attrs& getAttrList(int level) const;  // empty for a level that doesn't exist
    double getTechAttrValue(LegionTechAttrType type) const;

private:
    const LegionTechnologyConfig& rowOf(int level) const;

    LegionBuildType m_buildType;
    LegionTechType m_techType;
    int m_level = 0, m_maxLevel = 0;
    const LegionTechnologyConfig* m_config = nullptr;
};

// A unit of a city's garrison.
class LegionChengFang {
public:
    explicit LegionChengFang(int pos) : m_pos(pos) {}
    void updateInfo(const msg::chengfang& info);

    int getPos() const { return m_pos; }
    int getQuality() const { return m_quality; }
    int64_t getTroopId() const { return m_troopId; }  // its soldiers
    std::string getIcon() const;
    // Diamonds: for one step of training; for its share when all are trained at once.
    int getQualityUpCost() const;
    int getCfTrainCostWithOnceKey() const;

private:
    int m_pos, m_quality = 0;
    int64_t m_troopId = 0;
    const LegionDefenseNpcConfig* m_config = nullptr;
};

// A formation that helps to raise a city.
struct LegionTechTroop {
    int64_t troopId = 0;
    int addSpeedId = 0;  // of LegionTechnologyBuildConfig
    int64_t endTime = 0;
    bool isRate = false;
};

// A city of a war map. It is made once with its map and then follows what the server says of it.
class LegionCity {
public:
    LegionCity(WarMap& map, const WarCityRow& config);
    virtual ~LegionCity() = default;
    LegionCity(const LegionCity&) = delete;
    LegionCity& operator=(const LegionCity&) = delete;

    int getId() const;
    LegionCityType getType() const;
    const std::string& getName() const;
    const std::vector<int>& getNeighborhood() const;  // the cities that it has roads to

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
    bool isAlertBuilding() const;  // a tower
    std::string getBuildNameNextLevel() const;
    int getTechNextLevel(LegionTechType type) const;  // one that the next level doesn't name keeps its own
    const LegionTech* getTech(LegionTechType type) const;
    std::vector<const LegionTech*> getTechList() const;  // in the order of their rows

    // --- how it is raised
    int64_t getLevelUpCost() const;  // in ore; 0: it can't be
    int64_t getRemouldCost() const;
    bool isInBuilding() const { return m_buildState == LegionBuildState::kUpgrading; }
    void setBuildState(LegionBuildState state) { m_buildState = state; }
    int64_t getCurJianSheDu() const { return m_jianshedu; }
    int64_t getMaxJianSheDu() const;
    static constexpr int kTechTroopCount = 6;
    const LegionTechTroop* getTroopInfo(int pos) const;  // who helps at this place, null for nobody
    int64_t getAddSpeedEndTime(int64_t troopId) const;   // 0 for one that doesn't help

    // --- what it stores; 0 where its building has no such store
    int64_t getHp() const;  // soldiers for refills, in a barracks
    int64_t getMaxHp() const;
    int64_t getMineral() const;  // ore that can be carried away, in a mint
    int64_t getMaxMineral() const;
    int64_t getMaxOre() const;     // the share of a warehouse in what the player can own
    int64_t getDamage() const;     // of a tower
    double getAddHpSpeed() const;  // soldiers refilled each second

    // --- whose it is
    int64_t getLegionId() const { return m_legionId; }
    bool isOur() const;
    bool isEmpty() const { return m_legionId <= 0; }

    // --- fights
    virtual LegionCityState getState() const;
    bool isFighting() const { return getState() == LegionCityState::kFighting; }
    bool isProtected() const { return getState() == LegionCityState::kProtected; }  // also by a stratagem
    bool isInProtected() const;                                                     // also before the fighting begins
    bool isImprisoned() const;
    virtual bool isEmptyCity() const;
    // A tower shoots at it.
    bool isAlertMarch(const LegionMarch& march) const;

    // --- troops, as far as the map knows them
    std::vector<const LegionTroop*> getGuardTroops() const { return troopsOf(m_guardTroops); }
    std::vector<const LegionTroop*> getAttackTroops() const { return troopsOf(m_attackTroops); }
    std::vector<const LegionTroop*> getAddHpTroops() const { return troopsOf(m_addHpTroops); }
    struct Guard {
        int count = 0;
        int64_t hp = 0;
    };
    Guard getGuardCountAndHp() const;  // of our legion

    // --- the garrison
    const std::vector<LegionChengFang>& getChengFangList() const { return m_chengfang; }
    int getCFMaxCount() const;
    int64_t getLeftCfNextTime() const;       // seconds until the next unit
    int64_t getCostWithClearCfTime() const;  // diamonds that end this wait
    int getCfTrainCostWithOnceKey() const;   // diamonds
    static int getCfQualityWithOnceKey();    // to which all are trained at once

    // As it is before the server has said anything.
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
