#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

struct TacticsHeroConfig : Table<TacticsHeroConfig> {
    int id = 0;  // the hero
    int skill_id = 0;
    std::vector<int> suit;  // for each suit his TacticsSuitArgConfig row of its first step
    FIELDS(id, skill_id, suit);
};

struct TacticsSkillConfig : Table<TacticsSkillConfig> {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, double>> arg;
    FIELDS(id, name, arg);
};

// 1000 x the hero's quality + 100 x the slot + its level.
struct TacticsStrengthenConfig : Table<TacticsStrengthenConfig> {
    static const TacticsStrengthenConfig* of(int quality, int pos, int level) {
        return find(keyOf(keyOf(quality, 10, pos), 100, level));
    }

    int id = 0;
    double Addition = 0;       // the share by which the slot's card gains
    std::pair<int, int> cost;  // of this level
    FIELDS(id, Addition, cost);
};

// A step of a suit: so many cards of just this quality and star.
struct TacticsSuitConfig : Table<TacticsSuitConfig> {
    int id = 0;
    int index = 0;  // its suit; 0 for what is none
    std::string name;
    int count = 0, quality = 0, star = 0;
    int level = 0;  // its place in the suit, from 1
    FIELDS(id, index, name, count, quality, star, level);
};

// What a step gives.
struct TacticsSuitArgConfig : Table<TacticsSuitArgConfig> {
    int id = 0;
    std::vector<std::pair<int, double>> attribute;
    int type = 0;  // whom it reaches, HeroAddType
    std::string desc;
    FIELDS(id, attribute, type, desc);
};
