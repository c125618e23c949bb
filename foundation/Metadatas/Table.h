#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "platform/Files.h"

// How a table is read, for the one .cpp that registers it.

// Reads the rows of a table, or the records inside a row.
class RowReader {
public:
    explicit RowReader(const std::string& table);
    ~RowReader();
    bool next();
    void checkUnreadColumns();
    void complainOfDoubleRow(size_t row);

    // An absent column leaves the value as it is.
    template <class Value>
    void read(const char* column, Value& value) {
        if (const nlohmann::json* cell = enter(column)) readCell(*cell, value);
    }

private:
    struct Data;

    const nlohmann::json* enter(const char* column);
    void readCell(const nlohmann::json& cell, int& value);
    void readCell(const nlohmann::json& cell, int64_t& value);
    void readCell(const nlohmann::json& cell, double& value);
    void readCell(const nlohmann::json& cell, float& value);
    void readCell(const nlohmann::json& cell, bool& value);
    void readCell(const nlohmann::json& cell, std::string& value);
    void readCell(const nlohmann::json& cell, nlohmann::json& value);  // columns of many shapes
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
    template <class... T>
    void readCell(const nlohmann::json& cell, std::tuple<T...>& value) {
        if (!hasSize(cell, sizeof...(T))) return;
        size_t i = 0;
        std::apply([&](T&... part) { (readCell(item(cell, i++), part), ...); }, value);
    }
    template <class T>
    void readCell(const nlohmann::json& cell, std::vector<T>& value) {
        value.clear();
        constexpr bool kOfPairs = kIsList<T> && !IsVector<T>::value;
        if (isEmpty(cell) || (kOfPairs && isNoPair(cell))) return;
        // One pair is a list of one pair; numbers where lists are wanted are lists of one number.
        const bool isOne = isSingle(cell, kOfPairs);
        for (size_t i = 0; i < (isOne ? 1 : size(cell)); ++i) {
            T entry{};
            readCell(isOne ? cell : item(cell, i), entry);
            value.push_back(std::move(entry));
        }
    }
    template <class T>
    void readCell(const nlohmann::json& cell, std::map<int, T>& value) {
        value.clear();
        for (const auto& [key, entry] : entries(cell)) readCell(*entry, value[key]);
    }
    // A record inside a row.
    template <class Record>
    requires requires(Columns<Record>& c) { Record::bind(c); }
    void readCell(const nlohmann::json& cell, Record& record) {
        if (isEmpty(cell) || !beginRecord(cell)) return;
        Columns<Record> columns(*this, record);
        Record::bind(columns);
        endRecord();
    }

    template <class T>
    struct IsList : std::false_type {};
    template <class A, class B>
    struct IsList<std::pair<A, B>> : std::true_type {};
    template <class... T>
    struct IsList<std::tuple<T...>> : std::true_type {};
    template <class T>
    struct IsList<std::vector<T>> : std::true_type {};
    template <class T>
    static constexpr bool kIsList = IsList<T>::value;
    template <class T>
    struct IsVector : std::false_type {};
    template <class T>
    struct IsVector<std::vector<T>> : std::true_type {};

    static bool isEmpty(const nlohmann::json& cell);
    static bool isNoPair(const nlohmann::json& cell);
    static bool isSingle(const nlohmann::json& cell, bool ofLists);
    size_t size(const nlohmann::json& cell);
    static const nlohmann::json& item(const nlohmann::json& cell, size_t index);
    std::vector<std::pair<int, const nlohmann::json*>> entries(const nlohmann::json& cell);
    bool hasSize(const nlohmann::json& cell, size_t size);
    bool beginRecord(const nlohmann::json& cell);
    void endRecord();
    void complain(const std::string& text);
    void complainOf(size_t row, const std::string& text);

    std::unique_ptr<Data> m_data;
};

template <class Row>
template <class Value, class Owner>
Columns<Row>& Columns<Row>::operator()(const char* column, Value Owner::*member) {
    m_reader.read(column, m_row.*member);
    return *this;
}

template <class Row>
const typename Row::Rows& TableFile<Row>::get() {
    static FromFiles<typename Row::Rows> rows(load);
    return *rows;
}

template <class Row>
typename Row::Rows TableFile<Row>::load() {
    typename Row::Rows loaded;
    RowReader reader(Row::kName);
    while (reader.next()) {
        Columns<Row> columns(reader, loaded.rows.emplace_back());
        Row::bind(columns);
        reader.checkUnreadColumns();
    }
    for (size_t i = 0; i < loaded.rows.size(); ++i) {
        if (!loaded.index.emplace(loaded.rows[i].id, i).second) reader.complainOfDoubleRow(i + 1);
    }
    return loaded;
}

// The tables that are read by name and checked as a whole.
namespace Tables {
void add(const char* name, std::function<size_t()> load);
std::vector<std::string> names();
size_t load(const std::string& name);  // the number of its rows
}  // namespace Tables

#define REGISTER_TABLE(Row)         \
    template struct TableFile<Row>; \
    static const bool registered##Row = (Tables::add(Row::kName, [] { return Row::rows().size(); }), true)
