#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Returns the item id of a beast's fragments (残魂). They make the beast and raise its stars.
constexpr int soulOf(int beastId) { return beastId + 1000; }
constexpr int beastOfSoul(int soulId) { return soulId - 1000; }

// The kinds of mythical beasts (神兽).
struct MythicalAnimalsAttributeConfig : Table<MythicalAnimalsAttributeConfig> {
    int id = 0;  // also the item id of the beast; its fragments have the id + 1000
    std::string name;
    double exp_coefficient = 1;
    std::string name_picture, path;  // picture of its name; file of its figure
    // Offsets of its figure in a battle. The second one is for the second battlefield.
    std::pair<int, int> fight_offset, fight_offset2;
    std::pair<int, int> need_item;
    std::string introduction;
    int speed = 0, star_up = 0, passive_skill = 0, anger = 0;
    double ratio = 1;                                        // the share of its attributes that each hero gets
    std::vector<std::tuple<int, double, double>> attribute;  // attribute id, value, growth per level
    std::string action, effect;                              // animation and effect of its skill
    bool exhibition = false;                                 // shown in the collection
    std::pair<int, int> book_offset;
    FIELDS(id, name, exp_coefficient, name_picture, path, fight_offset, fight_offset2, need_item, introduction, speed,
           star_up, passive_skill, anger, ratio, attribute, action, effect, exhibition, book_offset);
};

// The levels of beasts. The experience that fills the progress bar is `exp` times the beast's exp_coefficient.
struct MythicalAnimalsExpConfig : Table<MythicalAnimalsExpConfig> {
    int id = 0;          // the level
    int need_level = 0;  // lord level that the beast's level requires
    int exp = 0;
    FIELDS(named("level", id), need_level, exp);
};

// The positions in which beasts are deployed (上阵).
struct MythicalAnimalsPositionConfig : Table<MythicalAnimalsPositionConfig> {
    int id = 0;          // the position
    int need_level = 0;  // lord level that opens the position
    FIELDS(named("position", id), need_level);
};

// The star levels of beasts. The id is 100 * beast + stars.
struct MythicalAnimalsStarConfig : Table<MythicalAnimalsStarConfig> {
    static Found<MythicalAnimalsStarConfig> of(int beastId, int star) { return find(keyOf(beastId, 100, star)); }

    int id = 0;
    int type = 0, star = 0;
    double attribute = 0;  // share by which the stars raise the beast's attributes
    int skill_id = 0, skill_icon = 0;
    std::vector<std::pair<int, int>> star_up_cost;  // price of the next star
    int need_level = 0;                             // beast level that the next star requires
    std::string characteristic, characteristic1;    // description of the bonus before and after the beast has this star
    FIELDS(id, type, star, attribute, skill_id, skill_icon, star_up_cost, need_level, characteristic, characteristic1);
};
