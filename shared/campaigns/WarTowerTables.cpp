/*
 * Registers the war tower's tables: floors, sweep boxes, coupon prices, daily limits and ranking
 * rewards.
 */
#include "shared/campaigns/WarTowerTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(DrumTowerConfig);
REGISTER_TABLE(DrumTowerTaskConfig);
REGISTER_TABLE(SweepBuyConfig);
REGISTER_TABLE(PlayerKindConfig);
REGISTER_TABLE(TowerPassRewardConfig);
