#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Returns the item id of a beast's souls (残魂): they wake the beast and raise its stars.
constexpr int soulOf(int beastId) { return beastId + 1000; }

// The kinds of mythical beasts.
struct MythicalAnimalsAttributeConfig : Table<MythicalAnimalsAttributeConfig> {
    int id = 0;  // also the item id of the beast
    std::string name;
    double exp_coefficient = 1;
    std::string name_picture, path;                   // its name as a picture, its figure
    std::pair<int, int> fight_offset, fight_offset2;  // of its figure in a battle, and on the second battlefield
    std::pair<int, int> need_item;
    std::string introduction;
    int speed = 0, star_up = 0, passive_skill = 0, anger = 0;
    double ratio = 1;                                        // the share of its attributes that every hero has of it
    std::vector<std::tuple<int, double, double>> attribute;  // id, value, growth for each level
    std::string action, effect;                              // how it casts its skill
    bool exhibition = false;                                 // shown in the collection
    std::pair<int, int> book_offset;
    FIELDS(id, name, exp_coefficient, name_picture, path, fight_offset, fight_offset2, need_item, introduction, speed,
           star_up, passive_skill, anger, ratio, attribute, action, effect, exhibition, book_offset);
};

// What a beast's level asks for. The bar fills by the row of its own level, the next level opens by the next row.
struct MythicalAnimalsExpConfig : Table<MythicalAnimalsExpConfig> {
    int id = 0;          // the level
    int need_level = 0;  // of the lord
    int exp = 0;
    FIELDS(named("level", id), need_level, exp);
};

// Where beasts may stand.
struct MythicalAnimalsPositionConfig : Table<MythicalAnimalsPositionConfig> {
    int id = 0;          // the position
    int need_level = 0;  // of the lord
    FIELDS(named("position", id), need_level);
};

// 100 x the beast + its stars.
struct MythicalAnimalsStarConfig : Table<MythicalAnimalsStarConfig> {
    static const MythicalAnimalsStarConfig* of(int beastId, int star) { return find(keyOf(beastId, 100, star)); }

    int id = 0;
    int type = 0, star = 0;
    double attribute = 0;  // by which they raise the beast's attributes
    int skill_id = 0, skill_icon = 0;
    std::vector<std::pair<int, int>> star_up_cost;  // of the next star
    int need_level = 0;                             // of the beast, for the next star
    std::string characteristic, characteristic1;    // what it brings: while it is to come, and once it is there
    FIELDS(id, type, star, attribute, skill_id, skill_icon, star_up_cost, need_level, characteristic, characteristic1);
};
