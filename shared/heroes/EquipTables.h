#pragma once

#include <cstdint>
#include <string>

#include "shared/items/ItemTables.h"

using AttrPairs = std::vector<std::pair<int, double>>;  // attribute ids and values

// The types of equipment (装备).
struct EquipConfig : Table<EquipConfig> {
    int id = 0;
    std::string name, desp;
    int type = 1;  // the slot for the piece, see EquipPos
    int attrId1 = 0, attrId2 = 0, attrId3 = 0, attrId4 = 0;
    std::vector<double> value1, value2, value3, value4;  // by strengthening level, from 0
    // The price of the ascent to the row with the next id. Each required piece has an entry of its own, because it
    // needs a slot of its own.
    ItemPairs max_times;
    int player_level = 0;    // lord level that the ascent requires
    double coefficient = 1;  // factor for the attributes of the piece's level
    FIELDS(id, type, name, desp, attrId1, value1, attrId2, value2, attrId3, value3, attrId4, value4, max_times,
           player_level, coefficient);
};

// The kinds of strengthening. The cheap ones can fail, the most expensive one always succeeds.
enum class StrengthenType {
    kLow = 1,
    kIntermediate = 2,
    kPerfect = 3
};

// A table with a row for each slot and level.
template <class Row>
struct EquipLevelTable : Table<Row> {
    static Found<Row> of(int wearPos, int64_t level) { return Row::find(keyOf(wearPos, 1000, level)); }
};

// Strengthening (强化). A row describes the step to its level.
struct EquipUpConfig : EquipLevelTable<EquipUpConfig> {
    int id = 0;
    int player_level = 0;  // lord level that the step requires
    int max_times = 0;     // luck at which an attempt always succeeds
    // What the player gets back for this and all earlier steps if a piece is reset (重生) or used as material.
    ItemPairs returns;
    ItemPairs cost1, cost2, cost3;
    double ratio1 = 0, ratio2 = 0, ratio3 = 0;
    int luck1 = 0, luck2 = 0, luck3 = 0;
    FIELDS(id, named("return_item", returns), player_level, max_times, cost1, ratio1, luck1, cost2, ratio2, luck2,
           cost3, ratio3, luck3);
    struct Way {
        const ItemPairs& cost;
        double ratio;  // chance of success
        int luck;      // luck that a failure adds
    };
    Way way(StrengthenType type) const {
        return type == StrengthenType::kPerfect        ? Way{cost3, ratio3, luck3}
               : type == StrengthenType::kIntermediate ? Way{cost2, ratio2, luck2}
                                                       : Way{cost1, ratio1, luck1};
    }
};

// The levels of equipment. A row contains the attributes of its level and the price of the next one.
struct EquipLevelUpConfig : EquipLevelTable<EquipLevelUpConfig> {
    int id = 0;
    ItemPairs cost, returns;
    AttrPairs num;  // the total at this level, not the increase
    FIELDS(id, cost, num, named("return_item", returns));
};

// ---------------------------------------------------------------- washing

// The washing levels (洗炼等级): the experience that leads to the next level, and the stars that washing can give.
struct AffinationMasterConfig : Table<AffinationMasterConfig> {
    int id = 0, level = 0, exp = 0, minStar = 0, maxStar = 0;
    FIELDS(id, level, exp, named("min_star", minStar), named("max_star", maxStar));
    static Found<AffinationMasterConfig> findLevel(int level);
    // The total experience, including that of the earlier levels.
    static int getTotalExp(int level, int exp);
};

// Washing, by quality of the piece. `exp` is the experience that one washing gives.
struct EquipmentQualityConfig : Table<EquipmentQualityConfig> {
    int id = 0, exp = 1;
    ItemPairs cost;     // price of one washing
    ItemPairs returns;  // what a reset returns for each `exp` of experience, rounded up
    FIELDS(id, exp, cost, named("return_item", returns));
};

// The attributes that washing can give. The rows of one `equip_type` and attribute follow each other, sorted by stars.
struct FoundationAttributeConfig : Table<FoundationAttributeConfig> {
    int id = 0, equip_type = 0, star_level = 0, attribute_type = 0;
    int weight = 0;  // weight in the server's random choice
    double attribute_value = 0;
    std::string attribute_desc;
    FIELDS(id, equip_type, star_level, attribute_type, weight, attribute_value, attribute_desc);
    // Returns the row with the most stars for the same `equip_type` and attribute.
    const FoundationAttributeConfig& getBest() const;
};

// The number of open washing slots at each strengthening level.
struct AffinationFactorConfig : Table<AffinationFactorConfig> {
    int id = 0, fator = 0;
    FIELDS(id, fator);
    static constexpr int kSlots = 4;
    static int getOpenSlots(int strengthLv);
    static int getStrengthFor(int slot);  // strengthening level that opens the slot
};

// The packs in the shop for washing stones (洗炼石).
struct AffinationStoreConfig : Table<AffinationStoreConfig> {
    int id = 0;
    ItemPairs reward;
    // `price` is in diamonds and already contains the discount. A `discount` of 8 means 80 % of the full price.
    int price = 0, discount = 10;
    int limit_frequency = 0;  // purchases per day; 0: no limit
    FIELDS(id, reward, price, discount, limit_frequency);
};

// The colour of a number of stars. The colours are those of qualities.
struct StarColorConfig : Table<StarColorConfig> {
    int id = 0, star_color = 1;
    FIELDS(id, star_color);
    static int getColor(int star);
};
