#pragma once

#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

#include "FieldReader.h"
#include "Metadatas/TableRows.h"
#include "platform/Files.h"
#include "platform/TypeName.h"

// How a table is read, for the one .cpp that registers it.

// The tables that are read by name and checked as a whole.
namespace Tables {
void add(const char* name, std::function<size_t()> load);
std::vector<std::string> names();
size_t load(const std::string& name);  // the number of its rows

// Reports a file that has none.
void eachRow(const std::string& name, const std::function<void(const nlohmann::json&)>& read);
}  // namespace Tables

template <class Row>
const typename Row::Rows& TableFile<Row>::get() {
    static FromFiles<typename Row::Rows> rows(load);
    return *rows;
}

template <class Row>
typename Row::Rows TableFile<Row>::load() {
    typename Row::Rows loaded;
    const std::string name = typeName(typeid(Row));
    FieldReader reader("table " + name, true);
    Tables::eachRow(name, [&](const nlohmann::json& json) {
        reader.setRow(loaded.rows.size() + 1);
        Row& row = loaded.rows.emplace_back();
        reader.read(json, row);
        if (!loaded.index.emplace(row.id, loaded.rows.size() - 1).second) reader.complain("its id stands there twice");
    });
    return loaded;
}

template <class Row>
template <class Value, class Owner>
Columns<Row>& Columns<Row>::operator()(const char* column, Value Owner::*member) {
    m_reader(column, m_row.*member);
    return *this;
}

#define REGISTER_TABLE(Row)         \
    template struct TableFile<Row>; \
    static const bool registered##Row = (Tables::add(#Row, [] { return Row::rows().size(); }), true)
