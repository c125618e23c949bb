/*
 * Registers the tables of the arena's ladder, declared in the header.
 */
#include "Arena/LadderTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(ArenaNPCConfig);
REGISTER_TABLE(ArenaRankingConfig);
REGISTER_TABLE(ArenaSoltConfig);
