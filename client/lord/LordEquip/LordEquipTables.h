#pragma once

#include "Hero/HeroTables.h"

// The tables of the lord's own equipment. Positions count from 1.

struct LordEquipSlotUnlockConfig : Table<LordEquipSlotUnlockConfig> {
    int id = 0;  // the position
    std::string name;
    int unlock_level = 0;  // of the lord
    int item_id = 0;       // what is shown while nothing is worn
    FIELDS(named("solt_id", id), name, unlock_level, item_id);
};

struct LordEquipConfig : Table<LordEquipConfig> {
    int id = 0;  // the item
    int solt_id = 0;
    AttrPairs attribute;
    int level = 0;               // of the lord who wears it
    ItemPairs advanced_item;     // what it costs to advance it
    int target_item = 0;         // into this one; 0: it can't
    int suit_id = 0;             // 0 for none
    std::vector<int> condition;  // the suit's pieces, by position
    FIELDS(id, solt_id, attribute, level, advanced_item, target_item, suit_id, condition);
};

// What so many pieces of a suit add. The rows of a suit add up.
struct LordEquipResonanceConfig : Table<LordEquipResonanceConfig> {
    int id = 0;  // suit * 100 + pieces
    int suit_id = 0, num = 0;
    AttrPairs attribute;
    FIELDS(id, suit_id, num, attribute);
};

// A position at each of its steps, from 0 up. Null beyond the top.
template <class Row>
struct LordEquipSlotTable : Table<Row> {
    static const Row* of(int pos, int level) { return Row::find(keyOf(pos, 10000, level)); }

    int id = 0;  // position * 10000 + level
};

// Its level.
struct LordEquipSlotStrengthenConfig : LordEquipSlotTable<LordEquipSlotStrengthenConfig> {
    int solt_id = 0, level = 0;
    ItemPairs cost;       // of the next level
    AttrPairs attribute;  // all that the level gives
    int condition = 0;    // the break-through that the next level takes
    int need_level = 0;   // and the lord's level
    FIELDS(id, solt_id, level, cost, attribute, condition, need_level);
};

// Its break-through.
struct LordEquipSlotBreachConfig : LordEquipSlotTable<LordEquipSlotBreachConfig> {
    int solt_id = 0, level = 0;
    ItemPairs cost;                              // of the next one
    double coefficient = 0;                      // by which it raises what the position's level gives
    std::vector<std::pair<int, int>> condition;  // positions, and their levels that the next one takes
    int need_level = 0;                          // and the lord's level
    int equip_num = 0;                           // inscriptions that the position holds
    std::string des;                             // what the next one brings
    FIELDS(id, solt_id, level, cost, coefficient, condition, need_level, equip_num, des);
};

// What all positions together give once each has its level.
struct SlotStrengthenResonanceConfig : Table<SlotStrengthenResonanceConfig> {
    int id = 0;  // its level, from 0 up
    AttrPairs attribute;
    std::vector<std::pair<int, int>> condition;  // positions and levels
    std::string dec;
    FIELDS(named("level", id), attribute, condition, dec);
};
