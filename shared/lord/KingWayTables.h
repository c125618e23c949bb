#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The stages of the king way (王道), from 1 without gaps.
struct KinglyWayConfig : Table<KinglyWayConfig> {
    int id = 0;
    int open_level = 0;  // required lord level
    std::string stage_name;
    std::vector<std::pair<int, int64_t>> need_item;  // price for breaking through
    std::vector<std::pair<int, double>> arg, talent_arg;
    std::string talent_title, talent_des;
    std::string unlook;  // text beside the talent's title while the talent is locked
    FIELDS(named("stage", id), open_level, stage_name, need_item, arg, talent_arg, talent_title, talent_des, unlook);
};

// A level of a virtue. The first level is 1. of() returns null above the highest level.
struct MoralityLevelConfig : Table<MoralityLevelConfig> {
    static Found<MoralityLevelConfig> of(int stage, int virtue, int level) {
        return find(keyOf(keyOf(stage, 10, virtue), 100, level));
    }

    int id = 0;
    std::vector<int> precondition;
    int stage = 0, morality_id = 0, morality_level = 0;
    std::string morality_name, des;
    std::vector<std::pair<int, int64_t>> need_item;
    std::vector<std::pair<int, double>> arg;  // attributes that this level adds to those of the lower levels
    FIELDS(id, precondition, stage, morality_name, morality_id, morality_level, need_item, arg, des);
};
