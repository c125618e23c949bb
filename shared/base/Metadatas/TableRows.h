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
//   struct BtVipGiftConfig : Table<BtVipGiftConfig> {
//       int id = 0, cost = 0;
//       std::vector<std::pair<int, int>> reward;
//       FIELDS(id, reward, cost);                                  // the columns, see Fields.h
//   };
//   REGISTER_TABLE(BtVipGiftConfig);                               // in a .cpp file, with Metadatas/Table.h
//
//   if (const auto row = BtVipGiftConfig::find(3)) ...
//   for (const BtVipGiftConfig& row : BtVipGiftConfig::rows()) ... // in the order of the file
//   g_scene->showReward(rewardsOf(row->reward));                   // items and counts, see RewardItem.h
//
// A file looks like this: {"sample": true, "rows": [ {...}, {...} ]}. "sample" marks a table whose values are only
// plausible examples. "server": true marks a table that the client doesn't read. If the development server reads it,
// its struct is in server/ServerTables.h.
//
// FieldReader.h describes the forms that a value can have. A value that can't be read is reported with its table, row
// and column.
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

// A row that a table may not have.
template <class Row, class Key = int>
using Found = const Row*;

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
