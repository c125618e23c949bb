/*
 * Registers the tables for the activity boss, his rewards and pool levels.
 */
#include "shared/legion/LegionAbossTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(LegionActiveBossConfig);
REGISTER_TABLE(LegionActiveItemConfig);
REGISTER_TABLE(LegionActivePoolConfig);
