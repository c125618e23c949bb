/*
 * Registers the arena's tables for challenge prices and daily rank rewards.
 */
#include "shared/contests/ArenaTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(ArenaTimesConfig);
REGISTER_TABLE(ArenaRewardConfig);
