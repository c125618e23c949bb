#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Hero/AttributeMap.h"
#include "Metadatas/TableRows.h"
#include "Util/TableAdd.h"

using DrumAttributes = std::vector<std::pair<int, int>>;  // for every hero

// The levels of the war drum, from 1 on without a gap.
struct DrumConfig : Table<DrumConfig> {
    int id = 0;
    std::string rank_name, level;                   // its grade, and the numeral in it
    int spirit = 0;                                 // that the next level takes; -1 at the top
    std::string drum_icon, drum_icon2, drum_icon3;  // the name of the grade, the numeral, the drum
    DrumAttributes attribute;
    int reset_id = 0;  // the level to which it falls back each Monday
    int halo_id = 0;
    FIELDS(id, rank_name, level, spirit, drum_icon, drum_icon2, drum_icon3, attribute, reset_id, halo_id);
};

// The items that give it spirit.
struct DrumCostConfig : Table<DrumCostConfig> {
    int id = 0;        // the item
    int increase = 0;  // of spirit
    int main_id = 0;   // its place on the page
    FIELDS(id, increase, main_id);
};

// Row 0 stands for a drum without a halo.
struct DrumHaloConfig : Table<DrumHaloConfig> {
    int id = 0;
    std::string halo_name;
    int drum_id = 0;  // the level of the drum that brings it
    DrumAttributes halo;
    std::string halo_des, halo_star;
    FIELDS(id, halo_name, drum_id, halo, halo_des, halo_star);
};

struct DrumHammerConfig : Table<DrumHammerConfig> {
    int id = 0;
    int item_id = 0;  // that activates it
    std::string name;
    DrumAttributes attribute;               // while it is placed
    std::vector<std::pair<int, int>> item;  // and the days that one of it brings
    int time = 0, time_type = 0;            // the same in seconds
    std::string text1, text2, hammer_des;
    FIELDS(id, item_id, name, attribute, item, time, time_type, text1, text2, hammer_des);
};

// What the best of a week get.
struct DrumRankConfig : Table<DrumRankConfig> {
    int id = 0;
    std::vector<int> rank;
    std::vector<std::pair<int, int>> reward;
    int mail_id = 0;
    FIELDS(id, rank, reward, mail_id);
};

// What follows from the tables alone: for the client and for the game server for development.

// The halo of a drum of this level; 0: none.
inline int drumHaloOf(int drumLevel) {
    int halo = 0;
    for (const auto& row : DrumHaloConfig::rows()) {
        if (row.id > 0 && row.drum_id <= drumLevel) halo = row.id;
    }
    return halo;
}

// What the drum gives every hero, with its halo and the hammers that are placed.
inline AttributeMap drumAttr(int drumLevel, const std::vector<int>& hammers) {
    AttributeMap sum;
    if (const auto* row = DrumConfig::find(drumLevel)) tableAdd(sum, row->attribute);
    if (const auto* row = DrumHaloConfig::find(drumHaloOf(drumLevel))) tableAdd(sum, row->halo);
    for (const int hammer : hammers) {
        if (const auto* row = DrumHammerConfig::find(hammer)) tableAdd(sum, row->attribute);
    }
    return sum;
}
