/*
 * Registers the two tables of the rescue palace and defines the manager's constructor.
 */
#include "Palace/RescuePalaceManager.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(CompetitionAreaBoxConfig);
REGISTER_TABLE(CompetitionMailConfig);

RescuePalaceManager::RescuePalaceManager() = default;
