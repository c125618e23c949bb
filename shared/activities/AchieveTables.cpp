/*
 * Registers the row types from the header as tables, so that a table added there also gets its
 * line here. MissionRow, BoxRow, TrendRow and GiftRow have no line because they only lend their
 * columns and don't derive from Table.
 */
#include "shared/activities/AchieveTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(RoleMissionConfig);
REGISTER_TABLE(MeritoriousMissionConfig);
REGISTER_TABLE(LegionWarPrestigeMissionConfig);
REGISTER_TABLE(MeritoriousMissionBoxConfig);
REGISTER_TABLE(LegionWarMissionBoxConfig);
REGISTER_TABLE(TianxiaMissionConfig);
REGISTER_TABLE(LegionWarLegionMissionConfig);
REGISTER_TABLE(BoxMissionConfig);
REGISTER_TABLE(WeekMissionConfig);
REGISTER_TABLE(LegionTaskConfig);
REGISTER_TABLE(DayMissionBoxConfig);
REGISTER_TABLE(WeekMissionBoxConfig);
REGISTER_TABLE(LegionTaskBoxConfig);
REGISTER_TABLE(DayGiftConfig);
REGISTER_TABLE(WeekGiftConfig);
REGISTER_TABLE(GrowGiftConfig);
REGISTER_TABLE(PushGiftConfig);
REGISTER_TABLE(ChapterMissionConfig);
REGISTER_TABLE(MainChapterConfig);
REGISTER_TABLE(MapMissionConfig);
REGISTER_TABLE(MapMissionBoxConfig);
