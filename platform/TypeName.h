#pragma once

#include <string>
#include <typeinfo>

// Returns the name that the code uses for a symbol of the compiler.
std::string demangled(const char* symbol);
// The name of a class without its namespaces.
std::string typeName(const std::type_info& type);
