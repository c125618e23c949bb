#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Registry.h"

// Adds a registered view to the overlay of a war map, for example "LegionRankingView". Returns null if there is no such
// view.
inline Node* addMapPart(Node& holder, const std::string& name, const nlohmann::json& argument = nullptr) {
    const Registry::Entry* entry = Registry::find("Map." + name);
    return entry ? &holder.add(entry->make(argument)) : nullptr;
}
