#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

struct TacticsHeroConfig : Table<TacticsHeroConfig> {
    int id = 0;  // hero type
    int skill_id = 0;
    std::vector<int> suit;  // ids in TacticsSuitArgConfig, one for the first step of each suit
    FIELDS(id, skill_id, suit);
};

struct TacticsSkillConfig : Table<TacticsSkillConfig> {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, double>> arg;
    FIELDS(id, name, arg);
};

// How much a slot level strengthens the tactics item in the slot. The id is 1000 * quality of the hero + 100 * slot +
// level.
struct TacticsStrengthenConfig : Table<TacticsStrengthenConfig> {
    static Found<TacticsStrengthenConfig> of(int quality, int pos, int level) {
        return find(keyOf(keyOf(quality, 10, pos), 100, level));
    }

    int id = 0;
    double Addition = 0;       // bonus for the attributes of the item in this slot; 0.12 is 12 %
    std::pair<int, int> cost;  // item id and number for reaching this level
    FIELDS(id, Addition, cost);
};

// A step of a suit (战法组合). The hero has to wear `count` tactics items of exactly this quality and star. For the
// tactics skill (index 0), better items count, too.
struct TacticsSuitConfig : Table<TacticsSuitConfig> {
    int id = 0;
    int index = 0;  // number of the suit; 0: the condition for the hero's tactics skill
    std::string name;
    int count = 0, quality = 0, star = 0;
    int level = 0;  // number of the step, from 1
    FIELDS(id, index, name, count, quality, star, level);
};

// The attributes that a step of a suit gives.
struct TacticsSuitArgConfig : Table<TacticsSuitArgConfig> {
    int id = 0;
    std::vector<std::pair<int, double>> attribute;
    int type = 0;  // HeroAddType: which heroes get the attributes
    std::string desc;
    FIELDS(id, attribute, type, desc);
};
