#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Item/ItemTables.h"

// What a refinement level needs at each of the four positions. There is a row for each level from 0 up.
struct RefinemenNeedtItemConfig : Table<RefinemenNeedtItemConfig> {
    using Need = std::pair<int, int>;  // item and count
    int id = 0;
    Need need_item1, need_item2, need_item3, need_item4;
    FIELDS(id, need_item1, need_item2, need_item3, need_item4);
};

// The items that heroes wear for it.
struct RefinementItemAttributeConfig : Table<RefinementItemAttributeConfig> {
    int id = 0;
    std::vector<std::pair<int, double>> attribute;
    ItemPairs need_item;  // what it is made of: a currency and two materials
    int wear_level = 0;   // of the hero
    FIELDS(id, attribute, need_item, wear_level);
};

// The skills of a hero at a level: 100 x the hero + the level.
struct RefinementSkillAttributeConfig : Table<RefinementSkillAttributeConfig> {
    static const RefinementSkillAttributeConfig* of(int heroId, int level) { return find(keyOf(heroId, 100, level)); }

    int id = 0;
    std::vector<int> skill;
    FIELDS(id, skill);
};

// The next row is the same skill one level higher.
struct RefinementSkillTypeConfig : Table<RefinementSkillTypeConfig> {
    int id = 0;
    std::string name;
    int level = 0, icon_id = 0;
    int type = 0;  // whom it reaches, HeroAddType
    std::vector<std::pair<int, double>> attribute;
    FIELDS(id, name, level, icon_id, type, attribute);
};

// By country.
struct RefinementUnlockConfig : Table<RefinementUnlockConfig> {
    int id = 0;
    std::vector<int> need_level;  // of the hero's refinement, for his first, second ... skill
    FIELDS(id, need_level);
};

struct MaterialSourceConfig : Table<MaterialSourceConfig> {
    int id = 0;                 // the material
    ItemPairs source;           // elite stages, and how many they drop
    int need_fragment_num = 0;  // universal fragments that stand for one; 0: none do
    FIELDS(id, source, need_fragment_num);
};
