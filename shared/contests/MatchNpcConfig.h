#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// Computer-controlled lords whom beginners meet in matches. `id` is the role id.
struct MatchNpcConfig : Table<MatchNpcConfig> {
    int id = 0, level = 1, icon = 1;
    std::string name;
    std::vector<int> cityid, card_list;  // for the lord's card: his cities and his heroes
    FIELDS(id, level, icon, name, cityid, card_list);
};
