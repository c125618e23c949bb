/*
 * Registers the tables for war maps, cities, buildings, rewards and shops. Row bases such as
 * WarCityRow and LegionWarGoods are absent because they only hold shared columns; both shops built
 * on LegionWarShopTable are registered under their own types.
 */
#include "shared/war/LegionMapTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(LegionMapRoomConfig);
REGISTER_TABLE(LegionCityConfig);
REGISTER_TABLE(CeilsConfig);
REGISTER_TABLE(LegionChangeLevelConfig);
REGISTER_TABLE(LegionTechnologyConfig);
REGISTER_TABLE(LegionTechnologyBuildConfig);
REGISTER_TABLE(LegionDefenseNpcConfig);
REGISTER_TABLE(BehaviorConfig);
REGISTER_TABLE(LegionMapGuideConfig);
REGISTER_TABLE(LegionWarPlanConfig);
REGISTER_TABLE(LegionWarBoxConfig);
REGISTER_TABLE(LegionWarLegionIntegralConfig);
REGISTER_TABLE(LegionWarPrestigeIntegralConfig);
REGISTER_TABLE(LegionWarRewardConfig);
REGISTER_TABLE(LegionWarShopTypeConfig);
REGISTER_TABLE(LegionWarShopJifenConfig);
REGISTER_TABLE(LegionWarPersonalShopConfig);
REGISTER_TABLE(LegionWarShareShopConfig);
