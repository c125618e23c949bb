#pragma once

#include <string>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"

// The client's own tables, by their rows' structs. Who reads one includes this and the header that has the struct:
//
//   const ItemConfig* row = ItemConfig::find(id);   // null for an unknown one
//   for (const HeroConfig& row : HeroConfig::rows()) ...

// A named constant, as a whole number and with its fraction; ArgConfig has lists of them.
inline int argOf(const std::string& name) { return static_cast<int>(ArgConfig::getNumber(name)); }
inline double numberOf(const std::string& name) { return ArgConfig::getNumber(name); }
