#pragma once

#include "Depot/ItemTables.h"

using AttributePairs = std::vector<std::pair<int, double>>;  // attributes and values

// Their rows: 1000 x the treasure + its level, degree or stars.
struct MagicWeaponLevelConfig : Table<MagicWeaponLevelConfig> {
    int id = 0;
    AttributePairs attributes;
    ItemPairs returns;  // at a rebirth
    static void bind(Columns<MagicWeaponLevelConfig>& c) {
        c("id", &MagicWeaponLevelConfig::id)("num", &MagicWeaponLevelConfig::attributes);
        c("return_item", &MagicWeaponLevelConfig::returns);
    }
};

struct MagicWeaponRefineConfig : Table<MagicWeaponRefineConfig> {
    int id = 0;
    AttributePairs attributes;
    ItemPairs returns;
    static void bind(Columns<MagicWeaponRefineConfig>& c) {
        c("id", &MagicWeaponRefineConfig::id)("num", &MagicWeaponRefineConfig::attributes);
        c("return_item", &MagicWeaponRefineConfig::returns);
    }
};

struct MagicWeaponStartConfig : Table<MagicWeaponStartConfig> {
    int id = 0;
    double factor = 0;          // by which the stars raise what level and degree give
    AttributePairs attributes;  // what they add as it stands
    ItemPairs returns;
    static void bind(Columns<MagicWeaponStartConfig>& c) {
        c("id", &MagicWeaponStartConfig::id)("num", &MagicWeaponStartConfig::factor);
        c("start_up_num", &MagicWeaponStartConfig::attributes)("return_item", &MagicWeaponStartConfig::returns);
    }
};
