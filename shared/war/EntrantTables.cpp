/*
 * Registers the entrant, area and ranking reward tables, plus PlayTypeConfig, whose row type comes
 * from its own header.
 */
#include "shared/war/EntrantTables.h"

#include "Metadatas/Table.h"
#include "shared/war/PlayTypeConfig.h"

REGISTER_TABLE(PlayTypeConfig);
REGISTER_TABLE(LegionEnrollConfig);
REGISTER_TABLE(CompetitionAreaConfig);
REGISTER_TABLE(LegionMapKingRuleRewardConfig);
REGISTER_TABLE(LegionMapRuleRewardConfig);
REGISTER_TABLE(LegionMapPersonRuleRewardConfig);
REGISTER_TABLE(LegionMapGuarRuleRewardConfig);
