/*
 * Registers the river tower's tables: floors, daily rewards, master's seats and helpers' rewards.
 */
#include "shared/campaigns/TowerTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(TierRewardConfig);
REGISTER_TABLE(DayRewardConfig);
REGISTER_TABLE(TowerMasterConfig);
REGISTER_TABLE(TowerAssistConfig);
