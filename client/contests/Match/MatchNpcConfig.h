#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// Computer-controlled lords in matches. `id` is the role id.
struct MatchNpcConfig : Table<MatchNpcConfig> {
    int id = 0, level = 1, icon = 1;
    std::string name;
    std::vector<int> cityid, card_list;  // his cities on the map of the match; his heroes
    FIELDS(id, level, icon, name, cityid, card_list);
};
