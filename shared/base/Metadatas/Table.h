#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "FieldReader.h"
#include "Metadatas/TableRows.h"
#include "platform/Files.h"

// Reads the files of tables. A .cpp file that registers a table needs this header. Code that only uses the rows needs
// TableRows.h, which compiles faster.

// Reads the rows of a table's file, which has the name of the row's struct.
class RowReader : public FieldReader {
public:
    explicit RowReader(const std::type_info& row);
    ~RowReader();
    const Json* next();  // null after the last row

private:
    std::unique_ptr<Json> m_rows;
    size_t m_next = 0;
};

// All registered tables, so that a test can load each of them.
namespace Tables {
void add(const char* name, std::function<size_t()> load);
std::vector<std::string> names();
size_t load(const std::string& name);  // returns the number of rows
}  // namespace Tables

template <class Row>
const typename Row::Rows& TableFile<Row>::get() {
    static FileCache<typename Row::Rows> rows(load);
    return *rows;
}

template <class Row>
typename Row::Rows TableFile<Row>::load() {
    typename Row::Rows loaded;
    RowReader reader(typeid(Row));
    while (const nlohmann::json* json = reader.next()) {
        Row& row = loaded.rows.emplace_back();
        reader.read(*json, row);
        if (!loaded.index.emplace(row.id, loaded.rows.size() - 1).second)
            reader.reportProblem("its id stands there twice");
    }
    return loaded;
}

#define REGISTER_TABLE(Row)         \
    template struct TableFile<Row>; \
    static const bool registered##Row = (Tables::add(#Row, [] { return Row::rows().size(); }), true)
