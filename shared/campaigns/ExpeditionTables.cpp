/*
 * Registers the tables of the expedition, with one entry for each row type in the header, from
 * chapters to treasures.
 */
#include "shared/campaigns/ExpeditionTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(RemainsLevelConfig);
REGISTER_TABLE(RemainsConfig);
REGISTER_TABLE(RemainsEventConfig);
REGISTER_TABLE(RemainsAchievementConfig);
REGISTER_TABLE(RemainsQuestionBankConfig);
REGISTER_TABLE(RemainsPushConfig);
REGISTER_TABLE(RemainsCaveConfig);
REGISTER_TABLE(RemainsBusinessmanConfig);
REGISTER_TABLE(RemainsSuperPrizeConfig);
REGISTER_TABLE(RemainsTreasureConfig);
