#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The offices of the court, numbered from 1 without gaps.
struct OfficialPositionConfig : Table<OfficialPositionConfig> {
    int id = 0, sort = 0;  // its place in the list of salaries
    std::string name, desc, profit_desc;
    int appointment_times = 0;  // how often a reign may give it; the emperor: how often the throne may be handed over
    std::vector<std::pair<int, int64_t>> wages;          // a day
    std::vector<std::pair<int, int64_t>> emperor_award;  // what its holder may give to others
    std::vector<int> demise_cost;                        // of handing over the throne: the first time, the second ...
    std::vector<std::vector<int>> worship_bubble;  // the emperor: when the hall opens, when one bows; princes: then
    FIELDS(id, sort, name, desc, profit_desc, appointment_times, wages, emperor_award, demise_cost, worship_bubble);
};

// The cells of the prison.
struct PrisonConfig : Table<PrisonConfig> {
    int id = 0;
    std::string type_name, accusation, desc, debuff_desc;  // its prison, the charge, more of it, the penalty
    std::vector<int> talk;                                 // what a beaten prisoner says
    FIELDS(id, type_name, accusation, desc, debuff_desc, talk);
};

// What is said at court.
struct BubbleConfig : Table<BubbleConfig> {
    int id = 0;
    std::string desc;
    FIELDS(id, desc);
};

// The price of each new name of the country.
struct CountryNameConfig : Table<CountryNameConfig> {
    int id = 0, cost = 0;
    FIELDS(named("times", id), cost);
};

// The price of beating a prisoner, by how often one has done it today.
struct HitPrisonerConfig : Table<HitPrisonerConfig> {
    int id = 0, price = 0;
    std::pair<int, int> times;  // the first and the last
    FIELDS(id, times, price);
};

// What the court's gifts may hold.
struct TreasureConfig : Table<TreasureConfig> {
    int id = 0, official_id = 0, prop_id = 0, number = 0;
    bool precious_prop = false;  // its number is shown
    FIELDS(id, official_id, prop_id, precious_prop, number);
};
