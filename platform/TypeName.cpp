/*
 * Asks the C++ runtime for readable type names and cuts off their namespaces.
 */
#include "platform/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

std::string demangled(const char* symbol) {
    // __cxa_demangle allocates the name with malloc, so free must release it.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : symbol;
}

std::string typeName(const std::type_info& type) {
    const std::string full = demangled(type.name());
    return full.substr(full.rfind(':') + 1);
}
