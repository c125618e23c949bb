#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The computer's lords in ranked matches, by their role ids.
struct MatchNpcConfig : Table<MatchNpcConfig> {
    int id = 0, level = 1, icon = 1;
    std::string name;
    std::vector<int> cityid, card_list;  // his cities on the match map; his heroes
    FIELDS(id, level, icon, name, cityid, card_list);
};
