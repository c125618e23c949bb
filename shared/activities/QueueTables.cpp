/*
 * Registers tables for queue activities, together with those of the opening tasks, the second week
 * and the spring festival.
 */
#include "shared/activities/QueueTables.h"

#include "Metadatas/Table.h"
#include "shared/activities/OpenTaskConfig.h"
#include "shared/activities/SecondWeekTables.h"
#include "shared/activities/SpringTables.h"

REGISTER_TABLE(AddOfficeConfig);
REGISTER_TABLE(AdrewardConfig);
REGISTER_TABLE(ImpactChampionConfig);
REGISTER_TABLE(InvestmentPlanConfig);
// This table has no ActivityRow base, so its own FIELDS name the id and the rewards, too.
REGISTER_TABLE(RewardConfig);
REGISTER_TABLE(MonthlyCardConfig);
REGISTER_TABLE(OpenTaskConfig);
REGISTER_TABLE(OpenTaskExchangeConfig);
REGISTER_TABLE(OnlineTimeConfig);
REGISTER_TABLE(SpringFestivalBoxConfig);
REGISTER_TABLE(SpringFestivalFuConfig);
REGISTER_TABLE(SecondWeekDayRankingConfig);
REGISTER_TABLE(SecondWeekReceiveConfig);
REGISTER_TABLE(SecondWeekExchangeConfig);
REGISTER_TABLE(SecondWeekRankingConfig);
