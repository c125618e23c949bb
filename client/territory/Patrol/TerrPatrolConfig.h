#pragma once

#include "Buildings/TerrTables.h"

// The patrols that the general's mansion can send out at a time.
struct TerrPatrolConfig : Table<TerrPatrolConfig> {
    int id = 0;
    std::string name;
    std::vector<TerrCondition> upcondition;
    int cost = 0;                // diamonds that open it earlier
    std::vector<int> prop_type;  // what it may find, beside pieces of the hero
    FIELDS(id, name, upcondition, cost, prop_type);
};

// How long a patrol takes.
struct TerrPatrolTimeConfig : Table<TerrPatrolTimeConfig> {
    int id = 0;
    double patrol_time = 0;  // hours
    int need_vip = 0;
    std::vector<int> patrol_type;  // the ways in which it can be done
    FIELDS(id, patrol_time, need_vip, patrol_type);
};

// A way of patrolling.
struct TerrPatrolTypeConfig : Table<TerrPatrolTypeConfig> {
    int id = 0, cost = 0;  // in diamonds
    int time = 0;          // seconds from one find to the next
    double speed = 1;
    FIELDS(id, cost, time, speed);
};
