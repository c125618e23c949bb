#pragma once

#include "Metadatas/TableRows.h"

// The conditions that open a hero queue. One of them is enough.
struct HeroListConfig : Table<HeroListConfig> {
    int id = 0;
    int rank_level = 0;  // tier in the ranked match
    int role_level = 0;  // lord level
    int cost = 0;        // price in diamonds for opening it earlier
    FIELDS(named("List_Num", id), rank_level, role_level, cost);
};
