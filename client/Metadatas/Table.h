#pragma once

#include <functional>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

// Configuration tables: data/tables/<Name>.json, one row a line, as typed read-only rows.
//
//   struct VigorConfig : Table<VigorConfig> {
//       int id = 0;
//       int price = 0;
//       std::vector<std::pair<int, int>> reward;
//       static constexpr const char* kName = "VigorConfig";
//       static void bind(Columns<VigorConfig>& c) { c("id", &VigorConfig::id)("price", &VigorConfig::price)
//                                                    ("reward", &VigorConfig::reward); }
//   };
//   if (const VigorConfig* row = VigorConfig::find(3)) ...
//   for (const VigorConfig& row : VigorConfig::rows()) ...        // in the file's order
//
// The reader forgives the forms that designers use: a number as text, one pair in place of a list of pairs, ""
// for an empty list, an absent column. Anything else is reported with file, row and column.
//
// A table that other features name by text ("ActivityXExchangeConfig") is registered in its .cpp:
//   REGISTER_TABLE(VigorConfig);
// and then also loaded by the test that checks all data.

// Reads the columns of one row after another.
class ColumnReader {
public:
    explicit ColumnReader(std::string table);
    ~ColumnReader();
    bool nextRow();

    // Absent columns leave the value as it is.
    template <class Value>
    void read(const char* column, Value& value) {
        if (const nlohmann::json* cell = find(column)) readCell(*cell, value);
    }

private:
    const nlohmann::json* find(const char* column);
    void readCell(const nlohmann::json& cell, int& value);
    void readCell(const nlohmann::json& cell, int64_t& value);
    void readCell(const nlohmann::json& cell, double& value);
    void readCell(const nlohmann::json& cell, float& value);
    void readCell(const nlohmann::json& cell, bool& value);
    void readCell(const nlohmann::json& cell, std::string& value);
    void readCell(const nlohmann::json& cell, nlohmann::json& value);
    template <class E>
    requires std::is_enum_v<E>
    void readCell(const nlohmann::json& cell, E& value) {
        int number = static_cast<int>(value);
        readCell(cell, number);
        value = static_cast<E>(number);
    }
    template <class A, class B>
    void readCell(const nlohmann::json& cell, std::pair<A, B>& value) {
        if (!hasSize(cell, 2)) return;
        readCell(item(cell, 0), value.first);
        readCell(item(cell, 1), value.second);
    }
    template <class A, class B, class C>
    void readCell(const nlohmann::json& cell, std::tuple<A, B, C>& value) {
        if (!hasSize(cell, 3)) return;
        readCell(item(cell, 0), std::get<0>(value));
        readCell(item(cell, 1), std::get<1>(value));
        readCell(item(cell, 2), std::get<2>(value));
    }
    template <class T>
    void readCell(const nlohmann::json& cell, std::vector<T>& value) {
        value.clear();
        if (isEmpty(cell)) return;
        if (isSingle(cell, kIsComposed<T>)) {  // one pair, one number
            readCell(cell, value.emplace_back());
            return;
        }
        for (size_t i = 0; i < size(cell); ++i) {
            T entry{};
            readCell(item(cell, i), entry);
            value.push_back(std::move(entry));
        }
    }

    template <class T>
    static constexpr bool kIsComposed =
        !std::is_arithmetic_v<T> && !std::is_enum_v<T> && !std::is_same_v<T, std::string>;
    static bool isEmpty(const nlohmann::json& cell);
    static bool isSingle(const nlohmann::json& cell, bool ofComposed);
    static size_t size(const nlohmann::json& cell);
    static const nlohmann::json& item(const nlohmann::json& cell, size_t index);
    bool hasSize(const nlohmann::json& cell, size_t size);
    void complain(const char* wanted);

    struct Data;
    std::unique_ptr<Data> m_data;
};

template <class Row>
class Columns {
public:
    explicit Columns(ColumnReader& reader) : m_reader(reader) {}
    template <class Value>
    Columns& operator()(const char* column, Value Row::*member) {
        m_setters.push_back([column, member](ColumnReader& reader, Row& row) { reader.read(column, row.*member); });
        return *this;
    }
    void fill(Row& row) {
        for (const auto& set : m_setters) set(m_reader, row);
    }

private:
    ColumnReader& m_reader;
    std::vector<std::function<void(ColumnReader&, Row&)>> m_setters;
};

template <class Row, class Key = int>
class Table {
public:
    static const Row* find(const Key& key) {
        const Rows& all = load();
        const auto found = all.index.find(key);
        return found == all.index.end() ? nullptr : &all.rows[found->second];
    }
    static const std::vector<Row>& rows() { return load().rows; }

private:
    struct Rows {
        std::vector<Row> rows;
        std::map<Key, size_t> index;
    };
    static const Rows& load() {
        static const Rows all = [] {
            Rows loaded;
            ColumnReader reader(Row::kName);
            Columns<Row> columns(reader);
            Row::bind(columns);
            while (reader.nextRow()) {
                columns.fill(loaded.rows.emplace_back());
                loaded.index.emplace(loaded.rows.back().id, loaded.rows.size() - 1);
            }
            return loaded;
        }();
        return all;
    }
};
