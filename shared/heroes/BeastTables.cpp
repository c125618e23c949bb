/*
 * Registers the four beast tables: kinds, levels, deployment positions and stars.
 */
#include "shared/heroes/BeastTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MythicalAnimalsAttributeConfig);
REGISTER_TABLE(MythicalAnimalsExpConfig);
REGISTER_TABLE(MythicalAnimalsPositionConfig);
REGISTER_TABLE(MythicalAnimalsStarConfig);
