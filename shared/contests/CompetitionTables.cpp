/*
 * Registers the schedule, the rule pages and the rewards of both tournaments.
 */
#include "shared/contests/CompetitionTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(CompetitionTimeConfig);
REGISTER_TABLE(CompetitionRuleConfig);
REGISTER_TABLE(CompetitionRewardConfig);
