/*
 * Registers the config tables for recharging, signing in, the decree pass, the celebration and
 * draws. Their row types, with the columns they read, are declared in the included headers.
 */
#include "Metadatas/Table.h"
#include "NewActivity/CelebrationTables.h"
#include "NewActivity/DecreeTables.h"
#include "NewActivity/PrizeDrawTables.h"
#include "NewActivity/RechargeTables.h"

REGISTER_TABLE(FirstPayConfig);
REGISTER_TABLE(ContinuousPayConfig);
REGISTER_TABLE(SeverConsumptionConfig);
REGISTER_TABLE(LimitRechargeConfig);
REGISTER_TABLE(DaySignConfig);
REGISTER_TABLE(CumulativeSignConfig);
REGISTER_TABLE(DecreeRewardConfig);
REGISTER_TABLE(DecreeTaskConfig);
REGISTER_TABLE(CelebrationCostRankConfig);
REGISTER_TABLE(CelebrationFirstPlayerConfig);
REGISTER_TABLE(YuanxiaoDrawConfig);
REGISTER_TABLE(YuanBaoDrawConfig);
