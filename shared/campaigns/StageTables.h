#pragma once

#include <string>
#include <vector>

#include "shared/items/ItemTables.h"

// The tables of the normal and the elite campaign, which differ only in a few columns.

struct StageRow {
    int id = 0, chapter_id = 0;
    std::string name, image;
    int power_cost = 0, level_limit = 0, drop_id = 0;
    int challenge_times = 0;  // per day
    FIELDS(id, chapter_id, name, image, power_cost, level_limit, drop_id, challenge_times);
};
struct StageConfig : Table<StageConfig>, StageRow {
    int bgId = 1;  // id of the battlefield
    MORE_FIELDS(StageRow, bgId);
};
struct StageEliteConfig : Table<StageEliteConfig>, StageRow {
    int unlock_stage = 0;  // id of the normal stage that must be unlocked first
    MORE_FIELDS(StageRow, unlock_stage);
};

struct ChapterRow {
    int id = 0;
    std::string name;
    std::vector<int> reward_starlv, drop_id;  // for the three star boxes
    FIELDS(id, name, reward_starlv, drop_id);
};
struct StageChapterConfig : Table<StageChapterConfig>, ChapterRow {
    std::vector<std::vector<int>> heor_list;  // famous heroes whom the player can visit; 0: none
    std::vector<int> diamond_cost;            // price of the first, second ... visit
    MORE_FIELDS(ChapterRow, heor_list, diamond_cost);
};
struct StageEliteBoxConfig : Table<StageEliteBoxConfig>, ChapterRow {};

// The price in diamonds for the first, second ... reset of a stage on one day. A reset gives the player new challenges.
struct StageResetConfig : Table<StageResetConfig> {
    int id = 0, reset_cost = 0;
    FIELDS(id, reset_cost);
};
struct StageEliteResetConfig : Table<StageEliteResetConfig> {
    int id = 0, reset_cost = 0;
    FIELDS(id, reset_cost);
};

// The tables of the heroes' stories (名将传), see ChallengeStageManager.
struct ChallengeStageChapterConfig : Table<ChallengeStageChapterConfig> {
    int id = 0, level_limit = 0;
    std::string image;                        // not used by the client
    std::vector<int> reward_starlv, drop_id;  // for its star boxes
    FIELDS(id, level_limit, image, reward_starlv, drop_id);
};
struct ChallengeStageStageConfig : Table<ChallengeStageStageConfig> {
    int id = 0, chapter_id = 0, drop_id = 0, bgId = 1;
    std::string name, image;
    std::vector<std::pair<int, int>> stage_npc;  // not used by the client
    FIELDS(id, chapter_id, name, drop_id, image, bgId, stage_npc);
};
struct ChallengeStageStarsConfig : Table<ChallengeStageStarsConfig> {
    int id = 0, reward_starlv = 0;
    ItemPairs reward;
    FIELDS(id, reward_starlv, reward);
};
struct ChallengeStageDailyboxConfig : Table<ChallengeStageDailyboxConfig> {
    int id = 0, daily_times = 0;
    ItemPairs reward;
    FIELDS(id, daily_times, reward);
};
