#pragma once

#include <cstddef>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Single values that designers can change, such as required levels, prices and waiting times. Each has a name:
//
//   if (level < ArgConfig::getNumber("drum_open_level")) ...
struct ArgConfig : Table<ArgConfig, std::string> {
    std::string id;
    std::vector<std::vector<double>> arg;  // numbers (as lists of one number) or short lists
    std::string dec;                       // a description for designers

    // Returns one of the values, or 0 if there is none.
    static double getNumber(const std::string& key, size_t place = 0);
    // Returns the first number of each entry.
    static std::vector<double> getList(const std::string& key);
    static std::vector<std::pair<int, int>> getPairs(const std::string& key);  // for example item ids and counts

    FIELDS(id, arg, dec);
};
