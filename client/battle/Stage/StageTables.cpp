/*
 * Registers the ten campaign and challenge tables and ties each column name to the field that
 * receives its values. The normal and elite tables share most columns, so two templates bind those
 * once, and the bind() of each such table chains its own columns onto the result. The challenge
 * tables list their columns in full. A new field in a row struct needs a matching entry here as
 * well.
 */
#include "Stage/StageTables.h"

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

namespace {

// A template, because Columns<StageConfig> and Columns<StageEliteConfig> are unrelated types
// although both rows inherit these fields from StageRow. Returning the columns lets the caller go
// on chaining.
template <class Row>
Columns<Row>& bindStage(Columns<Row>& c) {
    c("id", &Row::id)("chapter_id", &Row::chapter_id)("name", &Row::name)("image", &Row::image);
    c("power_cost", &Row::power_cost)("level_limit", &Row::level_limit)("drop_id", &Row::drop_id);
    return c("challenge_times", &Row::challenge_times);
}

// reward_starlv and drop_id are parallel lists: GameChapter reads both at index level - 1, so the
// first entries belong to star box 1.
template <class Row>
Columns<Row>& bindChapter(Columns<Row>& c) {
    return c("id", &Row::id)("name", &Row::name)("reward_starlv", &Row::reward_starlv)("drop_id", &Row::drop_id);
}

}  // namespace

void StageConfig::bind(Columns<StageConfig>& c) { bindStage(c)("bgId", &StageConfig::bgId); }
void StageEliteConfig::bind(Columns<StageEliteConfig>& c) {
    bindStage(c)("unlock_stage", &StageEliteConfig::unlock_stage);
}
// GameChapter takes the first number of each inner list in heor_list as a hero id, and indexes
// diamond_cost by the number of visits already made.
void StageChapterConfig::bind(Columns<StageChapterConfig>& c) {
    bindChapter(c)("heor_list", &StageChapterConfig::heor_list)("diamond_cost", &StageChapterConfig::diamond_cost);
}
void StageEliteBoxConfig::bind(Columns<StageEliteBoxConfig>& c) { bindChapter(c); }
void StageResetConfig::bind(Columns<StageResetConfig>& c) {
    c("id", &StageResetConfig::id)("reset_cost", &StageResetConfig::reset_cost);
}
void StageEliteResetConfig::bind(Columns<StageEliteResetConfig>& c) {
    c("id", &StageEliteResetConfig::id)("reset_cost", &StageEliteResetConfig::reset_cost);
}

// Can't use bindChapter(), which needs a name field that this row doesn't have.
void ChallengeStageChapterConfig::bind(Columns<ChallengeStageChapterConfig>& c) {
    using Row = ChallengeStageChapterConfig;
    c("id", &Row::id)("level_limit", &Row::level_limit)("image", &Row::image);
    c("reward_starlv", &Row::reward_starlv)("drop_id", &Row::drop_id);
}
void ChallengeStageStageConfig::bind(Columns<ChallengeStageStageConfig>& c) {
    using Row = ChallengeStageStageConfig;
    c("id", &Row::id)("chapter_id", &Row::chapter_id)("name", &Row::name)("drop_id", &Row::drop_id);
    c("image", &Row::image)("bgId", &Row::bgId)("stage_npc", &Row::stage_npc);
}
void ChallengeStageStarsConfig::bind(Columns<ChallengeStageStarsConfig>& c) {
    using Row = ChallengeStageStarsConfig;
    c("id", &Row::id)("reward_starlv", &Row::reward_starlv)("reward", &Row::reward);
}
void ChallengeStageDailyboxConfig::bind(Columns<ChallengeStageDailyboxConfig>& c) {
    using Row = ChallengeStageDailyboxConfig;
    c("id", &Row::id)("daily_times", &Row::daily_times)("reward", &Row::reward);
}
