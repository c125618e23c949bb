#pragma once

#include "shared/heroes/HeroTables.h"

// The tables of the lord's own equipment (宝甲). Positions count from 1.

struct LordEquipSlotUnlockConfig : Table<LordEquipSlotUnlockConfig> {
    int id = 0;  // the position
    std::string name;
    int unlock_level = 0;  // level of the lord that opens the position
    int item_id = 0;       // item to show while nothing is worn
    FIELDS(named("solt_id", id), name, unlock_level, item_id);
};

struct LordEquipConfig : Table<LordEquipConfig> {
    int id = 0;       // the item
    int solt_id = 0;  // position
    AttrPairs attribute;
    int level = 0;               // level that the lord needs to wear the piece
    ItemPairs advanced_item;     // costs of advancing the piece
    int target_item = 0;         // item that the piece becomes when it is advanced; 0 if it can't be advanced
    int suit_id = 0;             // 0 if the piece belongs to no suit
    std::vector<int> condition;  // item ids of all pieces of the suit, by position
    FIELDS(id, solt_id, attribute, level, advanced_item, target_item, suit_id, condition);
};

// The bonus for wearing `num` pieces of a suit. If several rows of a suit apply, their bonuses add up.
struct LordEquipResonanceConfig : Table<LordEquipResonanceConfig> {
    int id = 0;  // suit * 100 + pieces
    int suit_id = 0, num = 0;
    AttrPairs attribute;
    FIELDS(id, suit_id, num, attribute);
};

// Base of the tables that have a row for each position and level, from level 0. of() returns null above the highest
// level.
template <class Row>
struct LordEquipSlotTable : Table<Row> {
    static Found<Row> of(int pos, int level) { return Row::find(keyOf(pos, 10000, level)); }

    int id = 0;  // position * 10000 + level
};

// The levels of a position (强化).
struct LordEquipSlotStrengthenConfig : LordEquipSlotTable<LordEquipSlotStrengthenConfig> {
    int solt_id = 0, level = 0;
    ItemPairs cost;       // costs of the next level
    AttrPairs attribute;  // sum of all levels so far
    int condition = 0;    // number of break-throughs that the next level needs
    int need_level = 0;   // lord level that the next level needs
    FIELDS(id, solt_id, level, cost, attribute, condition, need_level);
};

// The break-throughs of a position (突破). `level` counts them.
struct LordEquipSlotBreachConfig : LordEquipSlotTable<LordEquipSlotBreachConfig> {
    int solt_id = 0, level = 0;
    ItemPairs cost;          // costs of the next break-through
    double coefficient = 0;  // raises the attributes of the position's levels; 0.1 means 10% more
    // Position levels that the next break-through needs, as pairs of position and level.
    std::vector<std::pair<int, int>> condition;
    int need_level = 0;  // lord level that the next break-through needs
    int equip_num = 0;   // number of open slots for inscriptions
    std::string des;     // text that describes the next break-through
    FIELDS(id, solt_id, level, cost, coefficient, condition, need_level, equip_num, des);
};

// The bonus for strengthening all positions (强化共鸣). A level of the bonus is active when each position has the level
// in `condition`.
struct SlotStrengthenResonanceConfig : Table<SlotStrengthenResonanceConfig> {
    int id = 0;  // the level of the bonus, from 0
    AttrPairs attribute;
    std::vector<std::pair<int, int>> condition;  // pairs of position and level
    std::string dec;
    FIELDS(named("level", id), attribute, condition, dec);
};
