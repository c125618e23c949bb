/*
 * Keeps the loaders of the tables by name and reads the rows from a table's file. REGISTER_TABLE
 * adds a loader at program start, and Tables::load() runs it. The rows come from a RowReader,
 * which collects them in its constructor and then hands them out one by one through next().
 */
#include "Metadatas/Table.h"

#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "platform/Log.h"
#include "platform/TypeName.h"

namespace {
std::map<std::string, std::function<size_t()>>& loaders() {
    // Created on first use, because other .cpp files call add() while their static variables are
    // initialized, in an order that C++ leaves open.
    static std::map<std::string, std::function<size_t()>> tables;
    return tables;
}
}  // namespace

void Tables::add(const char* name, std::function<size_t()> load) { loaders()[name] = std::move(load); }

std::vector<std::string> Tables::names() {
    std::vector<std::string> all;
    for (const auto& [name, load] : loaders()) all.push_back(name);
    return all;
}

size_t Tables::load(const std::string& name) {
    const auto table = loaders().find(name);
    return table == loaders().end() ? 0 : table->second();
}

std::string missingRow(const std::type_info& table, const std::string& key) {
    return typeName(table) + (key.empty() ? " has no such row" : " has no row " + key);
}
void throwMissingRow(const std::type_info& table, const std::string& key) {
    throw std::out_of_range(missingRow(table, key));
}

RowReader::RowReader(const std::type_info& row) : FieldReader("table " + typeName(row), true) {
    const std::string file = "tables/" + typeName(row) + ".json";
    const std::vector<std::string> texts = Files::readAll(file);
    if (texts.empty()) reportError(file + " is missing");
    // Starts as an empty list, so that next() returns null at once if no file has rows.
    m_rows = std::make_unique<Json>(Json::array());
    // If the file of an update has no rows, the installed file is used, because code relies on the rows.
    for (const std::string& text : texts) {
        Json json = Files::parse(text);
        const bool hasRows = json.is_object() && json.contains("rows") && json["rows"].is_array();
        if (!hasRows) reportError(file + " is no JSON object with \"rows\"");
        if (hasRows) *m_rows = std::move(json["rows"]);
        if (!m_rows->empty()) break;
    }
}

RowReader::~RowReader() = default;

const RowReader::Json* RowReader::next() {
    if (m_next == m_rows->size()) return nullptr;
    // setRow() counts from 1 and the list from 0: the first call sets row 1 and returns element 0.
    setRow(m_next + 1);
    return &(*m_rows)[m_next++];
}
