#pragma once

#include <cstdint>
#include <string>

#include "Item/ItemTables.h"

using AttrPairs = std::vector<std::pair<int, double>>;  // attributes and their values

struct EquipConfig : Table<EquipConfig> {
    int id = 0;
    std::string name, desp;
    int type = 1;  // where it is worn, an EquipPos
    int attrId1 = 0, attrId2 = 0, attrId3 = 0, attrId4 = 0;
    std::vector<double> value1, value2, value3, value4;  // by strengthening, from 0 on
    // What it takes to ascend into the row of the next id. Pieces stand there one by one, each with its own slot.
    ItemPairs max_times;
    int player_level = 0;    // of the lord, to ascend
    double coefficient = 1;  // of what its level gives
    FIELDS(id, type, name, desp, attrId1, value1, attrId2, value2, attrId3, value3, attrId4, value4, max_times,
           player_level, coefficient);
};

// How a piece is strengthened: cheap and uncertain, or dear and sure.
enum class StrengthenType {
    kLow = 1,
    kIntermediate = 2,
    kPerfect = 3
};

// Rows of levels, by the place where a piece is worn.
template <class Row>
struct EquipLevelTable : Table<Row> {
    static const Row* of(int wearPos, int64_t level) { return Row::find(keyOf(wearPos, 1000, level)); }
};

// Strengthening, by the level that is reached.
struct EquipUpConfig : EquipLevelTable<EquipUpConfig> {
    int id = 0;
    int player_level = 0;  // of the lord
    int max_times = 0;     // the luck after which an attempt succeeds
    ItemPairs returns;     // at a rebirth
    ItemPairs cost1, cost2, cost3;
    double ratio1 = 0, ratio2 = 0, ratio3 = 0;
    int luck1 = 0, luck2 = 0, luck3 = 0;
    FIELDS(id, named("return_item", returns), player_level, max_times, cost1, ratio1, luck1, cost2, ratio2, luck2,
           cost3, ratio3, luck3);
    struct Way {
        const ItemPairs& cost;
        double ratio;  // of success
        int luck;      // that a failure adds
    };
    Way way(StrengthenType type) const {
        return type == StrengthenType::kPerfect        ? Way{cost3, ratio3, luck3}
               : type == StrengthenType::kIntermediate ? Way{cost2, ratio2, luck2}
                                                       : Way{cost1, ratio1, luck1};
    }
};

// What a level of a piece gives and what the next one costs.
struct EquipLevelUpConfig : EquipLevelTable<EquipLevelUpConfig> {
    int id = 0;
    ItemPairs cost, returns;
    AttrPairs num;  // all that the level gives, not what it adds
    FIELDS(id, cost, num, named("return_item", returns));
};

// ---------------------------------------------------------------- washing

// Levels in washing, the experience that passes each, and the stars that can then come.
struct AffinationMasterConfig : Table<AffinationMasterConfig> {
    int id = 0, level = 0, exp = 0, minStar = 0, maxStar = 0;
    FIELDS(id, level, exp, named("min_star", minStar), named("max_star", maxStar));
    static const AffinationMasterConfig* findLevel(int level);
    // All that was gained, levels passed included.
    static int getTotalExp(int level, int exp);
};

// By the quality of the piece.
struct EquipmentQualityConfig : Table<EquipmentQualityConfig> {
    int id = 0, exp = 1;
    ItemPairs cost;     // of one washing
    ItemPairs returns;  // at a rebirth, for each `exp` of experience, begun ones included
    FIELDS(id, exp, cost, named("return_item", returns));
};

// What washing can put on a piece: for each place and attribute a block of rows, star after star.
struct FoundationAttributeConfig : Table<FoundationAttributeConfig> {
    int id = 0, equip_type = 0, star_level = 0, attribute_type = 0;
    int weight = 0;  // in the server's draw
    double attribute_value = 0;
    std::string attribute_desc;
    FIELDS(id, equip_type, star_level, attribute_type, weight, attribute_value, attribute_desc);
    const FoundationAttributeConfig& getBest() const;  // the last one of its block
};

// How many slots are open, by strengthening.
struct AffinationFactorConfig : Table<AffinationFactorConfig> {
    int id = 0, fator = 0;
    FIELDS(id, fator);
    static constexpr int kSlots = 4;
    static int getOpenSlots(int strengthLv);
    static int getStrengthFor(int slot);  // that opens it
};

// Packs of washing stones.
struct AffinationStoreConfig : Table<AffinationStoreConfig> {
    int id = 0;
    ItemPairs reward;
    int price = 0, discount = 10;  // in diamonds; in tenths
    int limit_frequency = 0;       // a day, 0 for any number
    FIELDS(id, reward, price, discount, limit_frequency);
};

// The colour of a star, as that of a quality.
struct StarColorConfig : Table<StarColorConfig> {
    int id = 0, star_color = 1;
    FIELDS(id, star_color);
    static int getColor(int star);
};
