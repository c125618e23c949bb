#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Util/TableAdd.h"
#include "shared/heroes/AttributeMap.h"

using DrumAttributes = std::vector<std::pair<int, int>>;  // attributes and values, for every hero

// The levels of the war drum (战鼓), from 1 without gaps.
struct DrumConfig : Table<DrumConfig> {
    int id = 0;
    std::string rank_name, level;                   // name of the grade, and the numeral within the grade
    int spirit = 0;                                 // spirit for the next level; -1 at the highest level
    std::string drum_icon, drum_icon2, drum_icon3;  // pictures; only drum_icon3 is shown
    DrumAttributes attribute;
    int reset_id = 0;  // the level after the reset on Monday
    int halo_id = 0;
    FIELDS(id, rank_name, level, spirit, drum_icon, drum_icon2, drum_icon3, attribute, reset_id, halo_id);
};

// The items that add spirit (战意) to the drum.
struct DrumCostConfig : Table<DrumCostConfig> {
    int id = 0;        // id of the item
    int increase = 0;  // how much spirit one item adds
    int main_id = 0;   // position on the page
    FIELDS(id, increase, main_id);
};

// The halos (光环) of the drum. Row 0 is used for a drum without a halo.
struct DrumHaloConfig : Table<DrumHaloConfig> {
    int id = 0;
    std::string halo_name;
    int drum_id = 0;  // drum level that unlocks the halo
    DrumAttributes halo;
    std::string halo_des, halo_star;
    FIELDS(id, halo_name, drum_id, halo, halo_des, halo_star);
};

struct DrumHammerConfig : Table<DrumHammerConfig> {
    int id = 0;
    int item_id = 0;  // the item that activates the hammer
    std::string name;
    DrumAttributes attribute;               // effective while the hammer is placed in a position
    std::vector<std::pair<int, int>> item;  // the activating item, and for how many days one item activates the hammer
    int time = 0, time_type = 0;            // `time`: the same duration in seconds
    std::string text1, text2, hammer_des;
    FIELDS(id, item_id, name, attribute, item, time, time_type, text1, text2, hammer_des);
};

// Weekly rewards for the highest places in the drum's ranking.
struct DrumRankConfig : Table<DrumRankConfig> {
    int id = 0;
    std::vector<int> rank;
    std::vector<std::pair<int, int>> reward;
    int mail_id = 0;
    FIELDS(id, rank, reward, mail_id);
};

// Functions that need only the tables. The client and the development server use them.

// Returns the halo of a drum level; 0: none.
inline int drumHaloOf(int drumLevel) {
    int halo = 0;
    for (const auto& row : DrumHaloConfig::rows()) {
        if (row.id > 0 && row.drum_id <= drumLevel) halo = row.id;
    }
    return halo;
}

// Returns the attributes that the drum, its halo and the placed hammers add to every hero.
inline AttributeMap drumAttr(int drumLevel, const std::vector<int>& hammers) {
    AttributeMap sum;
    if (const auto row = DrumConfig::find(drumLevel)) tableAdd(sum, row->attribute);
    if (const auto row = DrumHaloConfig::find(drumHaloOf(drumLevel))) tableAdd(sum, row->halo);
    for (const int hammer : hammers) {
        if (const auto row = DrumHammerConfig::find(hammer)) tableAdd(sum, row->attribute);
    }
    return sum;
}
