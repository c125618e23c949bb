#pragma once

#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

#include "LogError.h"
#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"

// The tables that the client uses as well. Include this file and the header that declares the table's struct:
//
//   const auto row = ItemConfig::find(id);   // null for an unknown id
//   for (const HeroConfig& row : HeroConfig::rows()) ...

// Return a constant of data/tables/ArgConfig.json, rounded down or with its fraction. ArgConfig.h has functions for
// constants that are lists.
inline int argOf(const std::string& name) { return static_cast<int>(ArgConfig::getNumber(name)); }
inline double numberOf(const std::string& name) { return ArgConfig::getNumber(name); }

// Returns the id, or the nearest one if the table has no row with this id. Worlds can have been saved with other
// tables.
template <class Row>
int nearestId(int id) {
    const auto& rows = Row::rows();
    if (rows.empty() || Row::find(id)) return id;
    return std::ranges::min_element(rows, {}, [id](const Row& row) { return std::abs(row.id - id); })->id;
}

// Returns the entries whose rows the table has, and logs the others. An entry is an id, a record with an id, or in a
// map a key with its value. Use this for lists of which a part is enough.
template <class Row, class List>
List knownIds(List all) {
    const auto isUnknown = [](const auto& entry) {
        int id = 0;
        if constexpr (requires { entry.first; }) {
            id = entry.first;
        } else if constexpr (requires { entry.id(); }) {
            id = entry.id();
        } else {
            id = entry;
        }
        const auto row = Row::find(id);
        if (!row) logError(row.getFault());
        return !row;
    };
    if constexpr (requires { std::erase_if(all, isUnknown); }) {
        std::erase_if(all, isUnknown);
    } else {
        all.erase(std::remove_if(all.begin(), all.end(), isUnknown), all.end());
    }
    return all;
}
