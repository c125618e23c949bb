#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Boxes for all players of a server. They can be opened when a leader of the rescue war (勤王战) from this server has
// received enough likes.
struct CompetitionAreaBoxConfig : Table<CompetitionAreaBoxConfig> {
    int id = 0;
    int type_id = 0, reward_id = 0;  // the leader's ranking, and the number of the box for this ranking
    int count = 0;                   // the required likes
    std::vector<std::pair<int, int64_t>> reward;
    FIELDS(id, type_id, reward_id, count, reward);
};

// The titles of the leaders, by ranking.
struct CompetitionMailConfig : Table<CompetitionMailConfig> {
    int id = 0;
    std::string title;
    std::vector<std::pair<int, int64_t>> reward;  // sent by the server
    int mail_id = 0;
    FIELDS(id, title, reward, mail_id);
};
