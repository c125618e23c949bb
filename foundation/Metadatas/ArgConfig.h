#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Named constants that designers tune: open levels, prices, cooldowns, small lists.
//
//   if (level < ArgConfig::getNumber("drum_open_level")) ...
struct ArgConfig : Table<ArgConfig, std::string> {
    std::string id;
    std::vector<std::vector<double>> arg;  // numbers, each by itself, or small lists
    std::string dec;                       // for designers

    // The first value; a missing key gives 0.
    static double getNumber(const std::string& key);
    static std::vector<double> getList(const std::string& key);
    static std::vector<std::pair<int, int>> getPairs(const std::string& key);  // items and counts

    FIELDS(id, arg, dec);
};
