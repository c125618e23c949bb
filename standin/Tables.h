#pragma once

#include <nlohmann/json.hpp>
#include <string>

// A row of the client's own tables, null when there is none.
nlohmann::json rowOf(const std::string& table, const char* key, int id);
