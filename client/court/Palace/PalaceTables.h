#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// What the hearts for a leader of the rescue war bring to everybody on his server.
struct CompetitionAreaBoxConfig : Table<CompetitionAreaBoxConfig> {
    int id = 0;
    int type_id = 0, reward_id = 0;  // the ranking, the step within it
    int count = 0;                   // hearts
    std::vector<std::pair<int, int64_t>> reward;
    FIELDS(id, type_id, reward_id, count, reward);
};

// What its leaders are called, by ranking.
struct CompetitionMailConfig : Table<CompetitionMailConfig> {
    int id = 0;
    std::string title;
    std::vector<std::pair<int, int64_t>> reward;  // the server sends it
    int mail_id = 0;
    FIELDS(id, title, reward, mail_id);
};
