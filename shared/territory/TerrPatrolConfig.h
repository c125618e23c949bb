#pragma once

#include "shared/territory/TerrTables.h"

// The patrol queues of the general's mansion.
struct TerrPatrolConfig : Table<TerrPatrolConfig> {
    int id = 0;
    std::string name;
    std::vector<TerrCondition> upcondition;
    int cost = 0;                // diamonds for opening the queue early
    std::vector<int> prop_type;  // items that a patrol can find, besides fragments of the hero
    FIELDS(id, name, upcondition, cost, prop_type);
};

// The possible durations of a patrol.
struct TerrPatrolTimeConfig : Table<TerrPatrolTimeConfig> {
    int id = 0;
    double patrol_time = 0;  // hours
    int need_vip = 0;
    std::vector<int> patrol_type;  // ids of the patrol types that are possible with this duration
    FIELDS(id, patrol_time, need_vip, patrol_type);
};

// The types of patrol (巡逻方式).
struct TerrPatrolTypeConfig : Table<TerrPatrolTypeConfig> {
    int id = 0, cost = 0;  // cost: in diamonds
    int time = 0;          // seconds between two finds
    double speed = 1;
    FIELDS(id, cost, time, speed);
};
