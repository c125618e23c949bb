#pragma once

#include <string>

#include "Metadatas/TableRows.h"

// The posts of a legion, by their number.
struct FamilyPowerConfig : Table<FamilyPowerConfig> {
    int id = 0;         // the post, 1 the leader
    std::string title;  // its name
    static constexpr const char* kName = "FamilyPowerConfig";
    static void bind(Columns<FamilyPowerConfig>& c) {
        c("level", &FamilyPowerConfig::id)("title", &FamilyPowerConfig::title);
    }
};
