#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Registry.h"

// Adds a view of a war's map that another feature brings: "LegionRankingView". Without it there is nothing.
inline Node* addMapPart(Node& holder, const std::string& name, const nlohmann::json& argument = nullptr) {
    const Registry::Entry* entry = Registry::find("Map." + name);
    return entry ? &holder.add(entry->make(argument)) : nullptr;
}
