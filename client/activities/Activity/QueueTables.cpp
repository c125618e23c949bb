/*
 * Registers row types from QueueTables.h, such as MonthlyCardConfig, and OpenTaskConfig from its
 * own header, as tables.
 */
#include "Activity/QueueTables.h"

#include "Activity/OpenTaskConfig.h"
#include "Metadatas/Table.h"

REGISTER_TABLE(AddOfficeConfig);
REGISTER_TABLE(AdrewardConfig);
REGISTER_TABLE(GrowJijinConfig);
REGISTER_TABLE(ImpactChampionConfig);
REGISTER_TABLE(InvestmentPlanConfig);
REGISTER_TABLE(RewardConfig);
REGISTER_TABLE(MonthlyCardConfig);
REGISTER_TABLE(OpenTaskConfig);
