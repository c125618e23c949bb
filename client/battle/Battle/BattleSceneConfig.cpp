/*
 * Registers the tables for battlefields and for soldier formations within troops.
 */
#include "Battle/BattleSceneConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(BattleSceneConfig);
REGISTER_TABLE(BattleSoilderConfig);
