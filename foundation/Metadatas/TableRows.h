#pragma once

#include <cstddef>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

// Configuration tables: data/tables/<Name>.json, one row a line, as typed read-only rows.
//
//   struct VigorConfig : Table<VigorConfig> {
//       int id = 0;
//       int price = 0;
//       std::vector<std::pair<int, int>> reward;
//       static constexpr const char* kName = "VigorConfig";
//       static void bind(Columns<VigorConfig>& c) {
//           c("id", &VigorConfig::id)("price", &VigorConfig::price)("reward", &VigorConfig::reward);
//       }
//   };
//   REGISTER_TABLE(VigorConfig);                                   // in a .cpp, with Metadatas/Table.h
//
//   if (const VigorConfig* row = VigorConfig::find(3)) ...
//   for (const VigorConfig& row : VigorConfig::rows()) ...         // in the file's order
//   g_scene->showReward(rewardsOf(row->reward));                   // items and counts, see RewardItem.h
//
// The file: {"sample": true, "rows": [ {...}, {...} ]}; "sample" marks rows that are only plausible.
//
// The reader forgives the forms that designers use: a number as text, one pair in place of a list of pairs, 0 for no
// pairs, "" for an empty list or record, an absent column. Anything else is reported with file, row and column. A
// column may also be a struct with a bind() of its own, or a map from id.
//
// This header is all that the users of a table need. How one is read stands in Table.h, which takes long to compile.

class RowReader;

// What a row's bind() fills in: which column belongs to which member.
template <class Row>
class Columns {
public:
    Columns(RowReader& reader, Row& row) : m_reader(reader), m_row(row) {}
    // The member may belong to a base of the row.
    template <class Value, class Owner>
    Columns& operator()(const char* column, Value Owner::*member);

private:
    RowReader& m_reader;
    Row& m_row;
};

// The rows of a table as its file has them. Made where the table is registered.
template <class Row>
struct TableFile {
    static const typename Row::Rows& get();

private:
    static typename Row::Rows load();
};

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
