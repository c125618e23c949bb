#pragma once

#include <string>
#include <vector>

#include "Depot/ItemTables.h"

// The campaign: a normal and an elite set, alike but for a few columns.

struct StageRow {
    int id = 0, chapter_id = 0;
    std::string name, image;
    int power_cost = 0, level_limit = 0, drop_id = 0;
    int challenge_times = 0;  // a day
};
struct StageConfig : Table<StageConfig>, StageRow {
    using StageRow::id;
    int bgId = 1;  // the battlefield
    static void bind(Columns<StageConfig>& c);
};
struct StageEliteConfig : Table<StageEliteConfig>, StageRow {
    using StageRow::id;
    int unlock_stage = 0;  // the normal stage that has to be open
    static void bind(Columns<StageEliteConfig>& c);
};

struct ChapterRow {
    int id = 0;
    std::string name;
    std::vector<int> reward_starlv, drop_id;  // of the three star boxes
};
struct StageChapterConfig : Table<StageChapterConfig>, ChapterRow {
    using ChapterRow::id;
    std::vector<std::vector<int>> heor_list;  // famous heroes to visit; 0 for none
    std::vector<int> diamond_cost;            // of the first, second ... visit
    static void bind(Columns<StageChapterConfig>& c);
};
struct StageEliteBoxConfig : Table<StageEliteBoxConfig>, ChapterRow {
    using ChapterRow::id;
    static void bind(Columns<StageEliteBoxConfig>& c);
};

// What the first, second ... reset of a stage's tries costs on one day.
struct StageResetConfig : Table<StageResetConfig> {
    int id = 0, reset_cost = 0;
    static void bind(Columns<StageResetConfig>& c);
};
struct StageEliteResetConfig : Table<StageEliteResetConfig> {
    int id = 0, reset_cost = 0;
    static void bind(Columns<StageEliteResetConfig>& c);
};

// The challenge stages.
struct ChallengeStageChapterConfig : Table<ChallengeStageChapterConfig> {
    int id = 0, level_limit = 0;
    std::string image;                        // a hero's card
    std::vector<int> reward_starlv, drop_id;  // of its star boxes
    static void bind(Columns<ChallengeStageChapterConfig>& c);
};
struct ChallengeStageStageConfig : Table<ChallengeStageStageConfig> {
    int id = 0, chapter_id = 0, drop_id = 0, bgId = 1;
    std::string name, image;
    std::vector<std::pair<int, int>> stage_npc;  // for the server alone
    static void bind(Columns<ChallengeStageStageConfig>& c);
};
struct ChallengeStageStarsConfig : Table<ChallengeStageStarsConfig> {
    int id = 0, reward_starlv = 0;
    ItemPairs reward;
    static void bind(Columns<ChallengeStageStarsConfig>& c);
};
struct ChallengeStageDailyboxConfig : Table<ChallengeStageDailyboxConfig> {
    int id = 0, daily_times = 0;
    ItemPairs reward;
    static void bind(Columns<ChallengeStageDailyboxConfig>& c);
};
