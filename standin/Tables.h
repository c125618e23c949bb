#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Metadatas/Table.h"

// A table that the client has a struct for is read as there: ItemConfig::find(id)->quality, with the header of the
// struct and this one.

// The others, as they are written in data/tables.
const nlohmann::json& rowsOf(const std::string& table);
// Null when there is none.
nlohmann::json rowOf(const std::string& table, const char* key, int id);
// A named constant of ArgConfig: all its values, none for an unknown one; the first of them, else 0.
nlohmann::json argsOf(const std::string& name);
int argOf(const std::string& name);
double numberOf(const std::string& name);  // with its fraction
