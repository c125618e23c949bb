/*
 * Registers the tables of city buildings and world map areas.
 */
#include "shared/war/WorldTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MapBuildingConfig);
REGISTER_TABLE(WorldCeilsConfig);
