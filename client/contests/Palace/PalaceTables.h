#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The boxes that likes fill, for everybody on the liked one's server.
struct CompetitionAreaBoxConfig : Table<CompetitionAreaBoxConfig> {
    int id = 0, type_id = 0;           // the latter is a RescueRankType
    int reward_id = 0;                 // its step
    int count = 0;                     // the likes that it takes
    std::vector<std::pair<int, int64_t>> reward;
    FIELDS(id, type_id, reward_id, count, reward);
};

// What the first of a ranking is called, and what the server's mail brings him.
struct CompetitionMailConfig : Table<CompetitionMailConfig> {
    int id = 0, mail_id = 0;  // the former is a RescueRankType
    std::string title;
    std::vector<std::pair<int, int64_t>> reward;
    FIELDS(id, title, reward, mail_id);
};
