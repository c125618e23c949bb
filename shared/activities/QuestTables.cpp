/*
 * Registers the tables of daily quests and crusades, which share DispatchRow.
 */
#include "shared/activities/QuestTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MissionConfig);
REGISTER_TABLE(CrusadeConfig);
