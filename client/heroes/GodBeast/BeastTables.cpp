/*
 * Registers the config table whose rows describe the mythical beasts.
 */
#include "GodBeast/BeastTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MythicalAnimalsAttributeConfig);
