#pragma once

#include "Metadatas/TableRows.h"

// What opens a hero queue; one of the conditions is enough.
struct HeroListConfig : Table<HeroListConfig> {
    int id = 0;
    int rank_level = 0;  // tier of the ranked match
    int role_level = 0;  // of the lord
    int cost = 0;        // diamonds, to have it earlier
    FIELDS(named("List_Num", id), rank_level, role_level, cost);
};
