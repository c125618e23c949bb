#pragma once

#include <string>

// Enums and texts for the maps of the legion war and the rescue war. Messages and tables contain the same numbers.

inline constexpr int kLegionIronOreItemId = 252;  // row of ItemConfig: the player's ore in the legion war

// The state of the player's legion in a legion war or rescue war.
enum class WarResultFlag {
    kNotSignedUp = 0,
    kWaiting = 1,  // the server hasn't chosen the opponents yet
    kGrouped = 2,
    kOut = 3,
    kOver = 4  // the whole war is over
};

enum class LegionCityType {
    kNormal = 1,
    kProtected = 2,  // protected until the fights begin
    kHideCity = 3
};

enum class LegionBuildType {
    kNone = 0,
    kMainCity = 1,
    kBarracks = 2,   // stores soldiers and refills formations
    kWarehouse = 3,  // formations bring ore here
    kArrowTower = 4,
    kBoltTower = 5,
    kFarmland = 6,
    kMarket = 7,
    kMintage = 8  // mine (矿场): formations collect ore here
};

enum class LegionTechType {
    kMainCity = 0,
    kWallDurability = 1,
    kWallDamage = 2,
    kProductHpSpeed = 3,
    kSuppleHpSpeed = 4,
    kAddMaxHp = 5,
    kAddMaxMineral = 6,
    kReduceMineralPlunderRatio = 7,
    kReduceArrowDamageInterval = 8,
    kAddArrowDamage = 9,
    kReduceBoltDamageInterval = 10,
    kAddBoltDamage = 11,
    kAddProductFood = 12,
    kAddHarvestFoodFactor = 13,
    kAddProductCoin = 14,
    kAddHarvestCoinFactor = 15,
    kAddWallSoilderSolt = 16
};

enum class LegionTechAttrType {
    kWallDurabilityLimit = 1,
    kWallDurabilityRecover = 2,
    kWallPowerAddValue = 3,
    kBarracksProductHpSpeed = 4,
    kBarracksSuppleHpSpeed = 5,
    kBarracksMaxHpLimit = 6,
    kWarehouseMaxMineralLimit = 7,
    kReduceMineralPlunderRadio = 8,
    kReduceArrowAttackInterval = 9,
    kAddArrowBaseDamage = 10,
    kAddArrowPercentDamage = 11,
    kReduceBoltAttackInterval = 12,
    kAddBoltBaseDamage = 13,
    kAddBoltPercentDamage = 14,
    kFarmlandResAddProduct = 15,
    kFarmlandResAddHarvestTime = 16,
    kFarmlandResAddHarvestFactor = 17,
    kMarketResAddProduct = 18,
    kMarketResAddHarvestTime = 19,
    kMarketResAddHarvestFactor = 20,
    kChengFangSoltMaxLimit = 21
};

// The text of a building's attribute. Attributes of the same group are shown together, with the name of the group.
struct LegionTechAttrText {
    int group = 0;  // 1 to 16; 0 for an unknown attribute
    std::string text;
};
LegionTechAttrText getLegionTechAttrText(LegionTechAttrType type, double value);
std::string getLegionTechAttrTarget(int group);

enum class LegionBuildState {
    kNormal = 1,
    kUpgrading = 2
};

enum class LegionTroopType {
    kRoleTroop = 1,
    kChengFang = 2,  // unit of a city's garrison
    kNpc = 3
};

enum class LegionTroopState {
    kIdle = 1,
    kDefensive = 2,
    kMarch = 3,
    kBattle = 4,
    kTechAddSpeed = 5,  // the troop helps to upgrade a city
    kTransport = 6,
    kAddHp = 7,
    kReadyBattle = 8
};
std::string getLegionTroopStateText(LegionTroopState state);
std::string getLegionTroopStateColor(LegionTroopState state);  // rich text tag for the colour of the state's text

// Kinds of load: soldiers (kHp) or ore (kMineral).
enum class LegionTransType {
    kNone = 0,
    kHp = 1,
    kMineral = 2
};

enum class LegionCityState {
    kNormal = 0,
    kFighting = 1,
    kProtected = 2
};

// Legion strategies (军策). The number is the id of the item.
enum class LegionStrategyType {
    kNone = 0,
    kTuCheng = 3001,
    kQiangXi = 3002,
    kHuanBing = 3003,
    kKongChengJi = 3006,
    kFuBing = 3007,
    kQuanJunChuJi = 3008,
    kPoFu = 3009,
    kBaGua = 3010,
    kPoZhen = 3011,
    kYiGuZuoQi = 3012
};

// Sources of a lord's points in the legion war.
enum class LegionIntegralType {
    kLegionTransport = 1,
    kLegionBuild = 2,
    kLegionKill = 3,
    kLegionDamage = 7
};

enum class LegionMapResType {
    kFood = 1,
    kCopper = 2,
    kOre = 3
};
