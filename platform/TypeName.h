#pragma once

#include <string>
#include <typeinfo>

// Turns a mangled name of the compiler into the name in the source code.
std::string demangled(const char* symbol);
// The name of a class without its namespaces.
std::string typeName(const std::type_info& type);
