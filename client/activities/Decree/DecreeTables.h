#pragma once

#include "Item/ItemTables.h"
#include "Missions/MissionTypes.h"

// The decree pass. Its levels, by 1000 x the track (1 free, 2 bought) + the level:
struct DecreeRewardConfig : Table<DecreeRewardConfig> {
    int id = 0, level = 0, track = 0;
    int points = 0;    // that the level needs
    int task_num = 0;  // how many tasks may run at once from there on
    ItemPairs reward;
    FIELDS(id, named("stage", level), named("type", track), named("need_jifen", points), task_num, reward);
};

// What brings points, within so many seconds.
struct DecreeTaskConfig : Table<DecreeTaskConfig> {
    int id = 0, quality = 0, progress = 0, points = 0, time = 0;
    std::string name, des;
    ItemPairs reward;
    int weight = 0;                // how often the server offers it
    ProgressType progress_type{};  // what it counts
    int key1 = 0;
    FIELDS(id, quality, progress, named("jifen", points), time, name, des, reward, weight, progress_type, key1);
};
