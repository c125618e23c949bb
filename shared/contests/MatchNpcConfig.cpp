/*
 * Registers the table of computer-controlled lords for beginners' matches.
 */
#include "shared/contests/MatchNpcConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MatchNpcConfig);
