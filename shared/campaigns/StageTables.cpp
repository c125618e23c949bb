/*
 * Registers the tables of the normal and the elite campaign and of the heroes' stories, including
 * their chapters, star boxes and reset prices.
 */
#include "shared/campaigns/StageTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(StageConfig);
REGISTER_TABLE(StageEliteConfig);
REGISTER_TABLE(StageChapterConfig);
REGISTER_TABLE(StageEliteBoxConfig);
REGISTER_TABLE(StageResetConfig);
REGISTER_TABLE(StageEliteResetConfig);
REGISTER_TABLE(ChallengeStageChapterConfig);
REGISTER_TABLE(ChallengeStageStageConfig);
REGISTER_TABLE(ChallengeStageStarsConfig);
REGISTER_TABLE(ChallengeStageDailyboxConfig);
