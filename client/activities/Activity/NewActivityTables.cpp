/*
 * Registers the tables for recharges, sign-in, the decree pass, celebrations and prize draws. Each
 * line passes a row type to the macro, so a header above must declare that type.
 */
#include "Decree/DecreeTables.h"
#include "Draws/PrizeDrawTables.h"
#include "Festivals/CelebrationTables.h"
#include "Gifts/RechargeTables.h"
#include "Metadatas/Table.h"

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
