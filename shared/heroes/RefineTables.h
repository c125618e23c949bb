#pragma once

#include <string>
#include <utility>
#include <vector>

#include "shared/items/ItemTables.h"

// The items that a hero needs in each of the four positions to reach the next refinement level. The id is his current
// refinement level, which begins with 0.
struct RefinemenNeedtItemConfig : Table<RefinemenNeedtItemConfig> {
    using Need = std::pair<int, int>;  // item and count
    int id = 0;
    Need need_item1, need_item2, need_item3, need_item4;
    FIELDS(id, need_item1, need_item2, need_item3, need_item4);
};

// The items for the refinement.
struct RefinementItemAttributeConfig : Table<RefinementItemAttributeConfig> {
    int id = 0;
    std::vector<std::pair<int, double>> attribute;
    ItemPairs need_item;  // price for making the item: a currency and two materials
    int wear_level = 0;   // required hero level
    FIELDS(id, attribute, need_item, wear_level);
};

// The skills of a hero at a refinement level. The id is 100 * hero + level.
struct RefinementSkillAttributeConfig : Table<RefinementSkillAttributeConfig> {
    static Found<RefinementSkillAttributeConfig> of(int heroId, int level) { return find(keyOf(heroId, 100, level)); }

    int id = 0;
    std::vector<int> skill;
    FIELDS(id, skill);
};

// The levels of the refinement skills. The next level of a skill has the next id.
struct RefinementSkillTypeConfig : Table<RefinementSkillTypeConfig> {
    int id = 0;
    std::string name;
    int level = 0, icon_id = 0;
    int type = 0;  // the heroes that get the bonus, see HeroAddType
    std::vector<std::pair<int, double>> attribute;
    FIELDS(id, name, level, icon_id, type, attribute);
};

// When the refinement skills open. The id is the country of the hero.
struct RefinementUnlockConfig : Table<RefinementUnlockConfig> {
    int id = 0;
    std::vector<int> need_level;  // refinement level for the first, second ... skill
    FIELDS(id, need_level);
};

// The materials for making the items.
struct MaterialSourceConfig : Table<MaterialSourceConfig> {
    int id = 0;                 // item id of the material
    ItemPairs source;           // elite stages, and the number that each drops
    int need_fragment_num = 0;  // number of 百工料 that replace one piece of the material; 0: not possible
    FIELDS(id, source, need_fragment_num);
};
