/*
 * Registers the building and land tables with the table system.
 */
#include "World/WorldTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MapBuildingConfig);
REGISTER_TABLE(WorldCeilsConfig);
