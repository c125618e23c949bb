/*
 * Registers kinds of state by name while the program starts, then walks that register to write or
 * load them.
 */
#include "States.h"

#include <stdexcept>

#include "platform/TypeName.h"

std::map<std::string, States::Kind>& States::kinds() {
    // Registration runs during static initialisation, in no fixed order between files, so the map
    // is made at first use.
    static std::map<std::string, Kind> all;
    return all;
}

size_t States::nextNumber() {
    static size_t next = 0;
    return next++;
}

std::string States::add(const std::type_info& type, Kind kind) {
    std::string name = demangled(type.name());
    const std::string unnamed = "(anonymous namespace)::";
    // Without this prefix, types of one name from two files collide below.
    for (size_t at = name.find(unnamed); at != std::string::npos; at = name.find(unnamed))
        name.erase(at, unnamed.size());
    if (!kinds().emplace(name, kind).second) throw std::logic_error("two features keep a state called " + name);
    return name;
}

nlohmann::json States::write() const {
    nlohmann::json all = m_saved;
    for (const auto& [name, kind] : kinds()) {
        // A state nobody asked for may lie past the end.
        if (kind.number < m_all.size() && m_all[kind.number].has_value()) all[name] = kind.write(m_all[kind.number]);
    }
    return all.is_null() ? nlohmann::json::object() : all;
}

void States::getAll() {
    for (const auto& [name, kind] : kinds()) kind.get(*this);
}
