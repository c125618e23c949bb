#pragma once

#include <nlohmann/json.hpp>
#include <string>

// The client's own tables, as they are written in data/tables.
const nlohmann::json& rowsOf(const std::string& table);
// Null when there is none.
nlohmann::json rowOf(const std::string& table, const char* key, int id);
