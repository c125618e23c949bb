#pragma once

#include <cstdint>
#include <string>

#include "Item/ItemTables.h"

using AttributePairs = std::vector<std::pair<int, double>>;  // attributes and values

// What a treasure is at each of its levels, degrees or stars, from 0 on.
template <class Row>
struct TreasureTable : Table<Row> {
    static const Row* of(int64_t itemId, int64_t step) { return Row::find(keyOf(itemId, 1000, step)); }
};

struct MagicWeaponLevelConfig : TreasureTable<MagicWeaponLevelConfig> {
    int id = 0;
    int need_level = 0;  // the lord's, for the next step; costs are those of the next step too
    ItemPairs cost;
    AttributePairs attributes;
    ItemPairs returns;  // at a rebirth
    FIELDS(id, need_level, cost, named("num", attributes), named("return_item", returns));
};

struct MagicWeaponRefineConfig : TreasureTable<MagicWeaponRefineConfig> {
    int id = 0;
    int need_level = 0, progress = 0;  // that fills the bar, 0 at the last degree
    ItemPairs cost;                    // of one refining: stones and gold
    AttributePairs attributes;
    ItemPairs returns;
    FIELDS(id, need_level, progress, cost, named("num", attributes), named("return_item", returns));
};

struct MagicWeaponStartConfig : TreasureTable<MagicWeaponStartConfig> {
    int id = 0;
    double factor = 0;          // by which the stars raise what level and degree give
    AttributePairs attributes;  // what they add as it stands
    int need_level = 0;
    int skill = 0, skill_icon = 0;  // 0 for none; its last digit is its level
    int cost = 0;                   // so many others of the kind with as many stars
    ItemPairs returns;
    FIELDS(id, named("num", factor), named("start_up_num", attributes), need_level, skill, skill_icon, cost,
           named("return_item", returns));
};

// The handbook.
struct MagicWeaponShowConfig : Table<MagicWeaponShowConfig> {
    int id = 0;     // its place
    int fabao = 0;  // the treasure
    std::string fabao_type;
    FIELDS(named("order", id), named("id", fabao), fabao_type);
};
