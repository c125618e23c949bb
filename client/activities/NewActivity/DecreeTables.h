#pragma once

#include "Depot/ItemTables.h"

// The decree pass. Its levels, by 1000 x the track (1 free, 2 bought) + the level:
struct DecreeRewardConfig : Table<DecreeRewardConfig> {
    int id = 0, level = 0, track = 0;
    int points = 0;    // that the level needs
    int task_num = 0;  // how many tasks may run at once from there on
    ItemPairs reward;
    static void bind(Columns<DecreeRewardConfig>& c) {
        using Row = DecreeRewardConfig;
        c("id", &Row::id)("stage", &Row::level)("type", &Row::track)("need_jifen", &Row::points);
        c("task_num", &Row::task_num)("reward", &Row::reward);
    }
};

// What brings points, within so many seconds.
struct DecreeTaskConfig : Table<DecreeTaskConfig> {
    int id = 0, quality = 0, progress = 0, points = 0, time = 0;
    std::string name, des;
    ItemPairs reward;
    static void bind(Columns<DecreeTaskConfig>& c) {
        using Row = DecreeTaskConfig;
        c("id", &Row::id)("quality", &Row::quality)("progress", &Row::progress)("jifen", &Row::points);
        c("time", &Row::time)("name", &Row::name)("des", &Row::des)("reward", &Row::reward);
    }
};
