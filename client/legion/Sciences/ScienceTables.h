#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The sciences of each kind of troops.
struct TechnologyStructureConfig : Table<TechnologyStructureConfig> {
    int id = 0;  // FamilyScienceTab
    std::vector<int> subordinate;
    FIELDS(id, subordinate);
};

// A science as the legion researches it. What belongs to levels begins with that of level 1.
struct TechnologyResearchConfig : Table<TechnologyResearchConfig> {
    int id = 0;
    std::vector<std::tuple<int, int, int>> Research_cost;  // the last number: of the legion's funds
    std::string image, text;
    FIELDS(id, Research_cost, image, text);
};

// The same as the player raises it for himself, and what it gives.
struct TechnologyUpgradeConfig : Table<TechnologyUpgradeConfig> {
    int id = 0;
    std::string name, text, image;                        // text: of the attribute
    std::vector<std::tuple<int, int, int>> upgrade_cost;  // the last two numbers: an item and its count
    std::vector<std::tuple<int, int, double>> attribute;  // likewise: an attribute and its value
    std::vector<std::pair<int, int>> level;               // the last number: of the lord
    FIELDS(id, name, text, image, upgrade_cost, attribute, level);
};
