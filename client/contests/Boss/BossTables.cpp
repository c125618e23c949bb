/*
 * Registers the tables of the bosses, declared in the header.
 */
#include "Boss/BossTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(WholeNationBossConfig);
REGISTER_TABLE(WholeNationBossBoxConfig);
REGISTER_TABLE(ExclusiveBossConfig);
