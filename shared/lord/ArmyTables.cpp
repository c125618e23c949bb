/*
 * Registers the army array tables, including those that armyArrayAttr() combines.
 */
#include "shared/lord/ArmyTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(ArmyTacticalConfig);
REGISTER_TABLE(ArmyTacticalLevelConfig);
REGISTER_TABLE(ArmyTacticalStageConfig);
