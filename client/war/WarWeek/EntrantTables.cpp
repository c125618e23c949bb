/*
 * Registers the tables of war dates, costs, server areas and rewards in one source file, not in
 * their headers.
 */
#include "WarWeek/EntrantTables.h"

#include "Metadatas/Table.h"
#include "WarWeek/PlayTypeConfig.h"

REGISTER_TABLE(PlayTypeConfig);
REGISTER_TABLE(LegionEnrollConfig);
REGISTER_TABLE(CompetitionAreaConfig);
REGISTER_TABLE(LegionMapKingRuleRewardConfig);
REGISTER_TABLE(LegionMapRuleRewardConfig);
REGISTER_TABLE(LegionMapPersonRuleRewardConfig);
REGISTER_TABLE(LegionMapGuarRuleRewardConfig);
