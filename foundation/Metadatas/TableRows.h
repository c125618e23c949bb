#pragma once

#include <climits>
#include <cstddef>
#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Fields.h"

// Configuration tables. Each table is a file data/tables/<Name>.json with one row per line. A struct with the same name
// declares the columns, and code gets the rows as read-only structs:
//
//   struct VigorConfig : Table<VigorConfig> {
//       int id = 0, price = 0;
//       std::vector<std::pair<int, int>> reward;
//       FIELDS(id, price, reward);                                 // the columns, see Fields.h
//   };
//   REGISTER_TABLE(VigorConfig);                                   // in a .cpp file, with Metadatas/Table.h
//
//   if (const VigorConfig* row = VigorConfig::find(3)) ...
//   for (const VigorConfig& row : VigorConfig::rows()) ...         // in the order of the file
//   g_scene->showReward(rewardsOf(row->reward));                   // items and counts, see RewardItem.h
//
// A file looks like this: {"sample": true, "rows": [ {...}, {...} ]}. "sample" marks a table whose values are only
// plausible examples. "server": true marks a table that only the game server reads. The struct of such a table is in
// standin/ServerTables.h.
//
// FieldReader.h lists the forms that a value can have. Any other value is reported with its file, row and column.
//
// Some tables combine two numbers into the id of a row, for example 3012 for 3 and 12: find(keyOf(3, 1000, 12)).
//
// Code that uses a table needs only this header. Table.h reads the files and takes long to compile.

// The rows of a table in the order of its file. REGISTER_TABLE creates the functions.
template <class Row>
struct TableFile {
    static const typename Row::Rows& get();

private:
    static typename Row::Rows load();
};

// Combines two numbers into the id of a row. `room` is the number of values that the second one can have. Returns -1,
// which is no row's id, if a number is out of range. This can happen with numbers from the server.
constexpr int keyOf(int64_t first, int room, int64_t second) {
    constexpr int kNone = -1;
    const bool fits = first >= 0 && second >= 0 && second < room && first <= (INT_MAX - second) / room;
    return fits ? static_cast<int>(first * room + second) : kNone;
}

// Base class of the rows. find() returns null if no row has this id.
template <class Row, class Key = int>
class Table {
public:
    struct Rows {
        std::vector<Row> rows;
        std::map<Key, size_t> index;
    };
    static const Row* find(const Key& key) {
        const Rows& all = TableFile<Row>::get();
        const auto found = all.index.find(key);
        return found == all.index.end() ? nullptr : &all.rows[found->second];
    }
    static const std::vector<Row>& rows() { return TableFile<Row>::get().rows; }
};
