/*
 * Registers the tables for recharging, spending, sign-ins, decrees, celebrations and prize draws.
 */
#include "Metadatas/Table.h"
#include "shared/activities/CelebrationTables.h"
#include "shared/activities/DecreeTables.h"
#include "shared/activities/PrizeDrawTables.h"
#include "shared/activities/RechargeTables.h"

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
// Both draw tables have the columns of PrizeDrawRow. DrawInfoConfig::getPrizes() reads the second
// one if draws cost diamonds, otherwise the first.
REGISTER_TABLE(YuanxiaoDrawConfig);
REGISTER_TABLE(YuanBaoDrawConfig);
