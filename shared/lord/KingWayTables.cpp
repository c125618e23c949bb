/*
 * Registers the stages and virtue levels that KingWayWorth adds up.
 */
#include "shared/lord/KingWayTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(KinglyWayConfig);
REGISTER_TABLE(MoralityLevelConfig);
