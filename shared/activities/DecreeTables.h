#pragma once

#include "shared/activities/MissionTypes.h"
#include "shared/items/ItemTables.h"

// The levels of the decree pass (政令). The id is 1000 x the track (1 free, 2 paid) + the level.
struct DecreeRewardConfig : Table<DecreeRewardConfig> {
    int id = 0, level = 0, track = 0;
    int points = 0;  // total points for this level
    // How many tasks a player with this track can do at the same time from this level on.
    int task_num = 0;
    ItemPairs reward;
    FIELDS(id, named("stage", level), named("type", track), named("need_jifen", points), task_num, reward);
};

// The tasks of the decree pass. `time` is the limit in seconds.
struct DecreeTaskConfig : Table<DecreeTaskConfig> {
    int id = 0, quality = 0, progress = 0, points = 0, time = 0;
    std::string name, des;
    ItemPairs reward;
    int weight = 0;                // relative probability that the server offers the task
    ProgressType progress_type{};  // type of progress that the task counts
    int key1 = 0;
    FIELDS(id, quality, progress, named("jifen", points), time, name, des, reward, weight, progress_type, key1);
};
