#include "Tables.h"

#include <fstream>
#include <map>

static const bool hasFolder = (Files::setSearchPaths({STANDIN_DATA "/../../data"}), true);

const nlohmann::json& rowsOf(const std::string& table) {
    static std::map<std::string, nlohmann::json> tables;
    auto& rows = tables[table];
    if (rows.is_null())
        rows = nlohmann::json::parse(std::ifstream(STANDIN_DATA "/../../data/tables/" + table + ".json"))["rows"];
    return rows;
}

nlohmann::json rowOf(const std::string& table, const char* key, int id) {
    for (const auto& row : rowsOf(table)) {
        if (row[key] == id) return row;
    }
    return nullptr;
}

nlohmann::json argsOf(const std::string& name) {
    for (const nlohmann::json& row : rowsOf("ArgConfig")) {
        if (row["id"] == name) return row["arg"];
    }
    return nlohmann::json::array();
}

double numberOf(const std::string& name) {
    const nlohmann::json args = argsOf(name);
    return args.empty() ? 0 : args[0].get<double>();
}
int argOf(const std::string& name) { return static_cast<int>(numberOf(name)); }
