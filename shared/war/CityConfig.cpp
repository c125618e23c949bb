/*
 * Registers the world map's city table, whose columns the header declares.
 */
#include "shared/war/CityConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(CityConfig);
