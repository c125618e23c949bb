/*
 * Registers the tables for troop awakening and material packages.
 */
#include "shared/heroes/ArmTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(ArmAwakePromoteConfig);
REGISTER_TABLE(ArmDetailsConfig);
REGISTER_TABLE(ArmPackageConfig);
