#pragma once

#include <climits>
#include <cstddef>
#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <tuple>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "Fields.h"
#include "Util/ToText.h"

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

// Returns a text such as "WarBoxConfig has no row 3", or throws it as an exception. The key can be empty.
std::string missingRow(const std::type_info& table, const std::string& key);
[[noreturn]] void throwMissingRow(const std::type_info& table, const std::string& key);

// A row that a table may not have. Test it like a pointer. Using a missing row throws an exception, which ends only the
// current request, tap or frame. The log then names table and id.
template <class Row, class Key = int64_t>
class Found {
public:
    Found(const Row* row = nullptr) : m_row(row) {}
    Found(const Row* row, Key key) : m_row(row), m_key(std::move(key)), m_table(&typeid(Row)) {}
    // A row can also have the type of its base struct.
    template <class Derived>
        requires std::is_base_of_v<Row, Derived>
    Found(const Found<Derived, Key>& other) : m_row(other.m_row), m_key(other.m_key), m_table(other.m_table) {}

    const Row& operator*() const {
        if (!m_row) throwMissingRow(table(), key());
        return *m_row;
    }
    const Row* operator->() const { return &**this; }
    explicit operator bool() const { return m_row; }
    bool operator==(std::nullptr_t) const { return !m_row; }
    operator const Row*() const& { return m_row; }
    // `const WarBoxConfig* row = WarBoxConfig::find(3)` doesn't compile, because `row` would lose the check. Write
    // `const auto row` instead.
    operator const Row*() const&& = delete;
    // For the log, if the code continues without the row.
    std::string getFault() const { return missingRow(table(), key()); }

private:
    template <class, class>
    friend class Found;
    const std::type_info& table() const { return m_table ? *m_table : typeid(Row); }
    std::string key() const { return m_table ? toText(m_key) : ""; }
    const Row* m_row;
    Key m_key{};
    const std::type_info* m_table = nullptr;  // null if the row was found without a key
};

// Base class of the rows.
template <class Row, class Key = int64_t>
class Table {
public:
    struct Rows {
        std::vector<Row> rows;
        std::map<Key, size_t> index;
    };
    using FoundRow = Found<Row, Key>;
    static FoundRow find(const Key& key) {
        const Rows& all = TableFile<Row>::get();
        const auto found = all.index.find(key);
        return {found == all.index.end() ? nullptr : &all.rows[found->second], key};
    }
    static const std::vector<Row>& rows() { return TableFile<Row>::get().rows; }
};
