/*
 * Registers the tables for skill books and slot resets.
 */
#include "shared/heroes/PsvSkillTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(PassiveSkillConfig);
REGISTER_TABLE(ResetSkillConfig);
