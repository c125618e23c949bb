#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Hero/HeroTables.h"

// The tables of the troops' awakening.

// There is a row for each country and troop type, and for each level from 0 up.
struct ArmAwakePromoteConfig : Table<ArmAwakePromoteConfig> {
    static const ArmAwakePromoteConfig* of(int country, int type, int level) {
        return find(keyOf(keyOf(country, 10, type), 100, level));
    }

    int id = 0;  // country * 1000 + troop type * 100 + level
    std::string arms_name;
    int country = 0, arm_type = 0, level = 0;
    std::vector<int> unlock_arm;           // ArmDetailsConfig ids, of which one is led
    ItemPairs lock_cost;                   // of the next level
    AttrPairs num;                         // all that the level gives, not what it adds
    std::pair<int, int> unlock_condition;  // the barracks and its level, for the next level
    ItemPairs item_return;                 // when the hero is reset
    FIELDS(id, arms_name, country, arm_type, level, unlock_arm, lock_cost, num, unlock_condition, item_return);
};

// An arm at a level of its troops' awakening. The ten levels of an arm are its line.
struct ArmDetailsConfig : Table<ArmDetailsConfig> {
    // Another level of an arm's line.
    static const ArmDetailsConfig* of(int armId, int level) { return find(keyOf(armId / 100, 100, level)); }

    int id = 0;  // troop type * 1000 + line * 100 + level
    std::string arm_name;
    int awake_level = 0;
    int arm_cost = 0;  // of one soldier
    int arm_card = 0;  // its picture
    int skill_id = 0;  // which several levels share
    std::string arm_skill_name;
    int arm_skill_icon = 0;
    std::string skill_des, arm_des;
    std::vector<int> arm_skill_effect;  // for the server alone
    FIELDS(named("arm_id", id), arm_name, awake_level, arm_cost, arm_card, skill_id, arm_skill_name, arm_skill_icon,
           skill_des, arm_des, arm_skill_effect);
};

// Packages of what troops need.
struct ArmPackageConfig : Table<ArmPackageConfig> {
    int id = 0;
    int item_id = 0, item_num = 0;
    int cost_id = 0;
    std::vector<int> price;  // by purchase; the last one stays
    std::vector<int> discount;
    FIELDS(named("solt", id), item_id, item_num, cost_id, price, discount);
};
