/*
 * Registers the table of computer-controlled lords, one row per role id.
 */
#include "Match/MatchNpcConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MatchNpcConfig);
