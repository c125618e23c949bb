#pragma once

#include "Metadatas/Table.h"

// From which lord level a feature is open.
struct OpenLevelConfig : Table<OpenLevelConfig> {
    int id = 0;
    int open_level = 0;
    static constexpr const char* kName = "OpenLevelConfig";
    static void bind(Columns<OpenLevelConfig>& c) {
        c("id", &OpenLevelConfig::id)("open_level", &OpenLevelConfig::open_level);
    }
};

// What each prestige level and each skin gives to all heroes.
template <class Row>
struct AttributeTable : Table<Row> {
    int id = 0;
    std::vector<std::pair<int, double>> attribute;
    static void bind(Columns<Row>& c) { c("id", &Row::id)("attribute", &Row::attribute); }
};
struct RolePrestigeConfig : AttributeTable<RolePrestigeConfig> {
    static constexpr const char* kName = "RolePrestigeConfig";
};
struct CityAppearanceConfig : AttributeTable<CityAppearanceConfig> {
    static constexpr const char* kName = "CityAppearanceConfig";
};
struct MarchAppearanceConfig : AttributeTable<MarchAppearanceConfig> {
    static constexpr const char* kName = "MarchAppearanceConfig";
};
