#pragma once

#include <string>
#include <utility>
#include <vector>

#include "shared/heroes/HeroTables.h"

// The tables for the awakening of troops (兵种觉醒), and packages of materials.

// A level in the awakening of a troop type. The table has rows for each country and troop type, beginning with level 0.
struct ArmAwakePromoteConfig : Table<ArmAwakePromoteConfig> {
    static Found<ArmAwakePromoteConfig> of(int country, int type, int64_t level) {
        return find(keyOf(keyOf(country, 10, type), 100, level));
    }

    int id = 0;  // country * 1000 + troop type * 100 + level
    std::string arms_name;
    int country = 0, arm_type = 0, level = 0;
    std::vector<int> unlock_arm;  // ids in ArmDetailsConfig: the awakened troops of which the hero can lead one
    ItemPairs lock_cost;          // price of the next level
    AttrPairs num;                // attributes of this level, which already include those of the lower levels
    std::pair<int, int> unlock_condition;  // id and level of the barracks that the next level requires
    ItemPairs item_return;                 // items that the player gets back when he resets the hero
    FIELDS(id, arms_name, country, arm_type, level, unlock_arm, lock_cost, num, unlock_condition, item_return);
};

// An awakened troop (for example 白毦兵) at one of the ten levels of the awakening.
struct ArmDetailsConfig : Table<ArmDetailsConfig> {
    // Returns the same troop at another level.
    static Found<ArmDetailsConfig> of(int armId, int level) { return find(keyOf(armId / 100, 100, level)); }

    int id = 0;  // troop type * 1000 + country * 100 + level; country 0: the troop of all countries
    std::string arm_name;
    int awake_level = 0;
    int arm_cost = 0;  // price of one soldier
    int arm_card = 0;  // number of its picture
    int skill_id = 0;  // several levels can have the same skill
    std::string arm_skill_name;
    int arm_skill_icon = 0;
    std::string skill_des, arm_des;
    std::vector<int> arm_skill_effect;  // ids in ArmEffectConfig; only the server uses them
    FIELDS(named("arm_id", id), arm_name, awake_level, arm_cost, arm_card, skill_id, arm_skill_name, arm_skill_icon,
           skill_des, arm_des, arm_skill_effect);
};

// Packages of materials for heroes and equipment. No screen uses this table.
struct ArmPackageConfig : Table<ArmPackageConfig> {
    int id = 0;
    int item_id = 0, item_num = 0;
    int cost_id = 0;
    std::vector<int> price;  // for the first, second, … purchase; the last price is valid for all further ones
    std::vector<int> discount;
    FIELDS(named("solt", id), item_id, item_num, cost_id, price, discount);
};
