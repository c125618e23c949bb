#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The columns that the tables of daily quests and crusades have in common.
struct DispatchRow {
    int id = 0, quality = 1;
    std::string title, desc;
    std::vector<std::pair<int, int>> reward;
    int weight1 = 0, weight2 = 0;  // the server draws rows with a high weight1 more often; weight2 is unused
    FIELDS(id, quality, title, reward, weight1, weight2);
};

struct MissionConfig : Table<MissionConfig>, DispatchRow {
    double minute = 0;  // duration
    MORE_FIELDS(DispatchRow, desc, minute);
};

struct CrusadeConfig : Table<CrusadeConfig>, DispatchRow {
    std::pair<int, int> level;  // lowest and highest level of the lords who get this crusade
    int second = 0;
    int acceleratemoney = 0;  // price in diamonds for finishing the crusade at once
    std::string story;
    // The crusade needs `heronum` heroes. Their attribute with the id `attribute` must be at least `value`.
    int heronum = 0, attribute = 0, value = 0;
    MORE_FIELDS(DispatchRow, named("introduction", desc), level, second, named("desc", story), acceleratemoney, heronum,
                attribute, value);
};
