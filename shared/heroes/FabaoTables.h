#pragma once

#include <cstdint>
#include <string>

#include "shared/items/ItemTables.h"

using AttributePairs = std::vector<std::pair<int, double>>;  // attribute ids and values

// Base of the tables that describe a treasure at each level, refinement degree or star. They begin with step 0.
template <class Row>
struct TreasureTable : Table<Row> {
    static Found<Row> of(int64_t itemId, int64_t step) { return Row::find(keyOf(itemId, 1000, step)); }
};

struct MagicWeaponLevelConfig : TreasureTable<MagicWeaponLevelConfig> {
    int id = 0;
    int need_level = 0;  // lord level that the next step requires; `cost` is also the price of the next step
    ItemPairs cost;
    AttributePairs attributes;
    ItemPairs returns;  // what the player gets back if the treasure is reset (重生) or used as material
    FIELDS(id, need_level, cost, named("num", attributes), named("return_item", returns));
};

struct MagicWeaponRefineConfig : TreasureTable<MagicWeaponRefineConfig> {
    int id = 0;
    int need_level = 0, progress = 0;  // `progress` fills the bar; 0 at the last degree
    ItemPairs cost;                    // price of one refining: refining stones and gold
    AttributePairs attributes;
    ItemPairs returns;
    FIELDS(id, need_level, progress, cost, named("num", attributes), named("return_item", returns));
};

struct MagicWeaponStartConfig : TreasureTable<MagicWeaponStartConfig> {
    int id = 0;
    double factor = 0;          // share by which the stars raise the attributes from level and refinement
    AttributePairs attributes;  // attributes of the stars themselves; the factor doesn't change them
    int need_level = 0;
    int skill = 0, skill_icon = 0;  // 0: none; the last digit of `skill` is its level
    int cost = 0;                   // number of treasures of the same kind and star that the next star costs
    ItemPairs returns;
    FIELDS(id, named("num", factor), named("start_up_num", attributes), need_level, skill, skill_icon, cost,
           named("return_item", returns));
};

// The treasures in the catalogue (法宝图鉴).
struct MagicWeaponShowConfig : Table<MagicWeaponShowConfig> {
    int id = 0;     // position in the list
    int fabao = 0;  // item id of the treasure
    std::string fabao_type;
    FIELDS(named("order", id), named("id", fabao), fabao_type);
};
