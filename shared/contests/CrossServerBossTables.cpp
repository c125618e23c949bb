/*
 * Registers the cross-server boss's tables: the bosses and their ranking rewards.
 */
#include "shared/contests/CrossServerBossTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(CrossServerBossConfig);
REGISTER_TABLE(CrossServerBossRewardConfig);
