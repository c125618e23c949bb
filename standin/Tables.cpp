/*
 * Parses a JSON table when first asked for and keeps it for later lookups.
 */
#include "Tables.h"

#include <fstream>
#include <map>

static const bool hasFolder = (Files::setSearchPaths({STANDIN_DATA "/../../data"}), true);

const nlohmann::json& rowsOf(const std::string& table) {
    static std::map<std::string, nlohmann::json> tables;
    auto& rows = tables[table];
    // A new entry is null, which marks it as unparsed.
    if (rows.is_null())
        rows = nlohmann::json::parse(std::ifstream(STANDIN_DATA "/../../data/tables/" + table + ".json"))["rows"];
    return rows;
}

// Copies the first match; null if none.
nlohmann::json rowOf(const std::string& table, const char* key, int id) {
    for (const auto& row : rowsOf(table)) {
        if (row[key] == id) return row;
    }
    return nullptr;
}
