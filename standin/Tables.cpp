#include "Tables.h"

#include <fstream>
#include <map>

nlohmann::json rowOf(const std::string& table, const char* key, int id) {
    static std::map<std::string, nlohmann::json> tables;
    auto& file = tables[table];
    if (file.is_null())
        file = nlohmann::json::parse(std::ifstream(STANDIN_DATA "/../../data/tables/" + table + ".json"));
    for (const auto& row : file["rows"]) {
        if (row[key] == id) return row;
    }
    return nullptr;
}
