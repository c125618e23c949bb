#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// What daily quests and crusades have in common.
struct DispatchRow {
    int id = 0, quality = 1;
    std::string title, desc;
    std::vector<std::pair<int, int>> reward;
    int weight1 = 0, weight2 = 0;  // of the server's draw
    FIELDS(id, quality, title, reward, weight1, weight2);
};

struct MissionConfig : Table<MissionConfig>, DispatchRow {
    double minute = 0;  // how long it takes
    MORE_FIELDS(DispatchRow, desc, minute);
};

struct CrusadeConfig : Table<CrusadeConfig>, DispatchRow {
    std::pair<int, int> level;  // of the lords to whom it is offered
    int second = 0;
    int acceleratemoney = 0;  // diamonds that finish it at once
    std::string story;
    // So many heroes, each with so much of an attribute.
    int heronum = 0, attribute = 0, value = 0;
    MORE_FIELDS(DispatchRow, named("introduction", desc), level, second, named("desc", story), acceleratemoney, heronum,
                attribute, value);
};
