#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Registry.h"

// Creates a view and adds it to `holder`. The name "LegionRankingView" creates the view that is registered as
// "Map.LegionRankingView". Returns null if there is no such view.
inline Node* addMapPart(Node& holder, const std::string& name, const nlohmann::json& argument = nullptr) {
    const Registry::Entry* entry = Registry::find("Map." + name);
    return entry ? &holder.add(entry->make(argument)) : nullptr;
}
