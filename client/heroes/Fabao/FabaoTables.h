#pragma once

#include "Depot/ItemTables.h"

using AttributePairs = std::vector<std::pair<int, double>>;  // attributes and values

// Their rows: 1000 x the treasure + its level, degree or stars.
struct MagicWeaponLevelConfig : Table<MagicWeaponLevelConfig> {
    int id = 0;
    AttributePairs attributes;
    ItemPairs returns;  // at a rebirth
    FIELDS(id, named("num", attributes), named("return_item", returns));
};

struct MagicWeaponRefineConfig : Table<MagicWeaponRefineConfig> {
    int id = 0;
    AttributePairs attributes;
    ItemPairs returns;
    FIELDS(id, named("num", attributes), named("return_item", returns));
};

struct MagicWeaponStartConfig : Table<MagicWeaponStartConfig> {
    int id = 0;
    double factor = 0;          // by which the stars raise what level and degree give
    AttributePairs attributes;  // what they add as it stands
    ItemPairs returns;
    FIELDS(id, named("num", factor), named("start_up_num", attributes), named("return_item", returns));
};
