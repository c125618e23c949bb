#pragma once

#include "Territory/TerrTables.h"

// The patrols that the general's mansion can send out at a time.
struct TerrPatrolConfig : Table<TerrPatrolConfig> {
    int id = 0;
    std::string name;
    std::vector<TerrCondition> upcondition;
    int cost = 0;                // diamonds that open it earlier
    std::vector<int> prop_type;  // what it may find, beside pieces of the hero
    static void bind(Columns<TerrPatrolConfig>& c) {
        using Row = TerrPatrolConfig;
        c("id", &Row::id)("name", &Row::name)("upcondition", &Row::upcondition)("cost", &Row::cost);
        c("prop_type", &Row::prop_type);
    }
};

// How long a patrol takes.
struct TerrPatrolTimeConfig : Table<TerrPatrolTimeConfig> {
    int id = 0;
    double patrol_time = 0;  // hours
    int need_vip = 0;
    std::vector<int> patrol_type;  // the ways in which it can be done
    static void bind(Columns<TerrPatrolTimeConfig>& c) {
        using Row = TerrPatrolTimeConfig;
        c("id", &Row::id)("patrol_time", &Row::patrol_time)("need_vip", &Row::need_vip);
        c("patrol_type", &Row::patrol_type);
    }
};

// A way of patrolling.
struct TerrPatrolTypeConfig : Table<TerrPatrolTypeConfig> {
    int id = 0, cost = 0;  // in diamonds
    int time = 0;          // seconds from one find to the next
    double speed = 1;
    static void bind(Columns<TerrPatrolTypeConfig>& c) {
        using Row = TerrPatrolTypeConfig;
        c("id", &Row::id)("cost", &Row::cost)("time", &Row::time)("speed", &Row::speed);
    }
};
