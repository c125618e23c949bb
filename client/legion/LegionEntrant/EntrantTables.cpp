/*
 * Registers the row types of the legion wars' tables, including PlayTypeConfig, which has a header
 * of its own.
 */
#include "LegionEntrant/EntrantTables.h"

#include "LegionEntrant/PlayTypeConfig.h"
#include "Metadatas/Table.h"

REGISTER_TABLE(PlayTypeConfig);
REGISTER_TABLE(LegionEnrollConfig);
REGISTER_TABLE(CompetitionAreaConfig);
REGISTER_TABLE(LegionMapKingRuleRewardConfig);
REGISTER_TABLE(LegionMapRuleRewardConfig);
REGISTER_TABLE(LegionMapPersonRuleRewardConfig);
REGISTER_TABLE(LegionMapGuarRuleRewardConfig);
