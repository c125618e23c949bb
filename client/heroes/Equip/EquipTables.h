#pragma once

#include "Depot/ItemTables.h"

struct EquipConfig : Table<EquipConfig> {
    int id = 0;
    int type = 1;  // where it is worn: 1 weapon, 2 clothes, 3 horse
    int attrId1 = 0, attrId2 = 0, attrId3 = 0, attrId4 = 0;
    std::vector<int> value1, value2, value3, value4;  // by strengthening
    static constexpr const char* kName = "EquipConfig";
    static void bind(Columns<EquipConfig>& c) {
        c("id", &EquipConfig::id)("type", &EquipConfig::type);
        c("attrId1", &EquipConfig::attrId1)("value1", &EquipConfig::value1);
        c("attrId2", &EquipConfig::attrId2)("value2", &EquipConfig::value2);
        c("attrId3", &EquipConfig::attrId3)("value3", &EquipConfig::value3);
        c("attrId4", &EquipConfig::attrId4)("value4", &EquipConfig::value4);
    }
};

// What strengthening and levels give back at a rebirth, by 1000 x place worn + level.
struct EquipUpConfig : Table<EquipUpConfig> {
    int id = 0;
    ItemPairs returns;
    static constexpr const char* kName = "EquipUpConfig";
    static void bind(Columns<EquipUpConfig>& c) { c("id", &EquipUpConfig::id)("return_item", &EquipUpConfig::returns); }
};
struct EquipLevelUpConfig : Table<EquipLevelUpConfig> {
    int id = 0;
    ItemPairs returns;
    static constexpr const char* kName = "EquipLevelUpConfig";
    static void bind(Columns<EquipLevelUpConfig>& c) {
        c("id", &EquipLevelUpConfig::id)("return_item", &EquipLevelUpConfig::returns);
    }
};

// Levels in washing, and the experience that passes each.
struct AffinationMasterConfig : Table<AffinationMasterConfig> {
    int id = 0, level = 0, exp = 0, minStar = 0, maxStar = 0;
    static constexpr const char* kName = "AffinationMasterConfig";
    static void bind(Columns<AffinationMasterConfig>& c) {
        c("id", &AffinationMasterConfig::id)("level", &AffinationMasterConfig::level);
        c("exp", &AffinationMasterConfig::exp)("min_star", &AffinationMasterConfig::minStar);
        c("max_star", &AffinationMasterConfig::maxStar);
    }
};

// Washing, by quality.
struct EquipmentQualityConfig : Table<EquipmentQualityConfig> {
    int id = 0, exp = 1;
    ItemPairs returns;  // for each `exp` of experience, begun ones included
    static constexpr const char* kName = "EquipmentQualityConfig";
    static void bind(Columns<EquipmentQualityConfig>& c) {
        c("id", &EquipmentQualityConfig::id)("exp", &EquipmentQualityConfig::exp);
        c("return_item", &EquipmentQualityConfig::returns);
    }
};
