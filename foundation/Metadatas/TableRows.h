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

// Configuration tables: data/tables/<Name>.json, one row a line, as typed read-only rows.
//
//   struct VigorConfig : Table<VigorConfig> {
//       int id = 0, price = 0;
//       std::vector<std::pair<int, int>> reward;
//       FIELDS(id, price, reward);                                 // the columns, see Fields.h
//   };
//   REGISTER_TABLE(VigorConfig);                                   // in a .cpp, with Metadatas/Table.h
//
//   if (const VigorConfig* row = VigorConfig::find(3)) ...
//   for (const VigorConfig& row : VigorConfig::rows()) ...         // in the file's order
//   g_scene->showReward(rewardsOf(row->reward));                   // items and counts, see RewardItem.h
//
// The file: {"sample": true, "rows": [ {...}, {...} ]}; "sample" marks rows that are only plausible. With "server":
// true the client never reads it: it ships with the others, and the rules of the game server follow it. One that the
// stand-in reads has its struct in standin/ServerTables.h.
//
// The reader forgives the forms that designers use (see FieldReader.h) and reports anything else with file, row and
// column.
//
// Where two numbers make a row's key, 3012 for 3 and 12: find(keyOf(3, 1000, 12)).
//
// This header is all that the users of a table need. How one is read stands in Table.h, which takes long to compile.

// The rows of a table as its file has them. Made where the table is registered.
template <class Row>
struct TableFile {
    static const typename Row::Rows& get();

private:
    static typename Row::Rows load();
};

// `room`: how many values the second number can have. Whatever doesn't fit, as a server may send it, is no row's key.
constexpr int keyOf(int64_t first, int room, int64_t second) {
    constexpr int kNone = -1;
    const bool fits = first >= 0 && second >= 0 && second < room && first <= (INT_MAX - second) / room;
    return fits ? static_cast<int>(first * room + second) : kNone;
}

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
