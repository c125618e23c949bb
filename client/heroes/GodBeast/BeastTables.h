#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The kinds of mythical beasts.
struct MythicalAnimalsAttributeConfig : Table<MythicalAnimalsAttributeConfig> {
    int id = 0;  // also the item id of the beast; its pieces have 1000 more
    std::string name;
    double exp_coefficient = 1;
    std::string name_picture, path;                   // its name as a picture, its figure
    std::pair<int, int> fight_offset, fight_offset2;  // of its figure in a battle, and on the second battlefield
    std::pair<int, int> need_item;
    std::string introduction;
    int speed = 0, star_up = 0, passive_skill = 0, anger = 0;
    double ratio = 0;                                        // the share of its attributes that every hero has of it
    std::vector<std::tuple<int, double, double>> attribute;  // id, value, growth for each level
    std::string action, effect;                              // how it casts its skill
    bool exhibition = false;                                 // shown in the collection
    std::pair<int, int> book_offset;
    FIELDS(id, name, exp_coefficient, name_picture, path, fight_offset, fight_offset2, need_item, introduction, speed,
           star_up, passive_skill, anger, ratio, attribute, action, effect, exhibition, book_offset);
};
