#pragma once

#include <string>
#include <typeinfo>

// As the compiler's symbols have it: the code's own name.
std::string demangled(const char* symbol);
// The name of a class without its namespaces.
std::string typeName(const std::type_info& type);
