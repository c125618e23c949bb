/*
 * Registers the tables for the war drum's levels, costs, halos, hammers and ranking.
 */
#include "shared/lord/DrumTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(DrumConfig);
REGISTER_TABLE(DrumCostConfig);
REGISTER_TABLE(DrumHaloConfig);
REGISTER_TABLE(DrumHammerConfig);
REGISTER_TABLE(DrumRankConfig);
