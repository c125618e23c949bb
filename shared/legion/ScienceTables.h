#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The sciences of each troop type.
struct TechnologyStructureConfig : Table<TechnologyStructureConfig> {
    int id = 0;  // FamilyScienceTab
    std::vector<int> subordinate;
    FIELDS(id, subordinate);
};

// The legion's levels of a science. The list begins with level 1.
struct TechnologyResearchConfig : Table<TechnologyResearchConfig> {
    int id = 0;
    std::vector<std::tuple<int, int, int>> Research_cost;  // the last number is the price, from the legion's funds
    std::string image, text;
    FIELDS(id, Research_cost, image, text);
};

// The player's levels of a science, and the attribute that they add. The lists begin with level 1.
struct TechnologyUpgradeConfig : Table<TechnologyUpgradeConfig> {
    int id = 0;
    std::string name, text, image;                        // text: description of the attribute
    std::vector<std::tuple<int, int, int>> upgrade_cost;  // the last two numbers are an item and its count
    std::vector<std::tuple<int, int, double>> attribute;  // the last two numbers are an attribute and its value
    std::vector<std::pair<int, int>> level;               // the last number is the required lord level
    FIELDS(id, name, text, image, upgrade_cost, attribute, level);
};
