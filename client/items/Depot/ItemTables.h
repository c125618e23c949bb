#pragma once

#include <map>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

using ItemPairs = std::vector<std::pair<int, int>>;  // items and counts

// Sums by item or attribute; what stands there twice counts twice.
inline std::map<int, int64_t> convertData(const ItemPairs& pairs) {
    std::map<int, int64_t> sums;
    for (const auto& [id, value] : pairs) sums[id] += value;
    return sums;
}

// What a fragment turns into, and how many that takes.
struct TargetConfig : Table<TargetConfig> {
    int id = 0;
    ItemPairs target, need;
    static void bind(Columns<TargetConfig>& c) {
        c("id", &TargetConfig::id)("target_item", &TargetConfig::target)("need_item", &TargetConfig::need);
    }
};

// What a pack lets the player choose from.
struct OptionConfig : Table<OptionConfig> {
    int id = 0;
    ItemPairs reward;
    static void bind(Columns<OptionConfig>& c) { c("id", &OptionConfig::id)("reward", &OptionConfig::reward); }
};

// Pools of which stages, chapters and bosses show what may drop.
struct DropConfig : Table<DropConfig> {
    int id = 0, num = 0;
    std::vector<std::tuple<int, int, int>> dropInfo;  // item, count, weight
    static void bind(Columns<DropConfig>& c) {
        c("id", &DropConfig::id)("drop_info", &DropConfig::dropInfo)("num", &DropConfig::num);
    }
};

// What one of an item gives back when it is taken apart.
struct ItemReturnConfig : Table<ItemReturnConfig> {
    int id = 0;
    ItemPairs returns;
    static void bind(Columns<ItemReturnConfig>& c) {
        c("id", &ItemReturnConfig::id)("return_id", &ItemReturnConfig::returns);
    }
};

// The attributes that runes can carry.
struct AttributeLibraryConfig : Table<AttributeLibraryConfig> {
    int id = 0, library = 0, weight = 0;
    std::pair<int, int> attribute;
    static void bind(Columns<AttributeLibraryConfig>& c) {
        c("id", &AttributeLibraryConfig::id)("library_id", &AttributeLibraryConfig::library);
        c("attribute", &AttributeLibraryConfig::attribute)("weight", &AttributeLibraryConfig::weight);
    }
};

// What opens the slots of the war chests.
struct BoxSlotConfig : Table<BoxSlotConfig> {
    int id = 0, condition = 0;
    std::vector<int> num;
    static void bind(Columns<BoxSlotConfig>& c) {
        c("slot_id", &BoxSlotConfig::id)("condition", &BoxSlotConfig::condition)("num", &BoxSlotConfig::num);
    }
};

struct TacticsConfig : Table<TacticsConfig> {
    int id = 0, type = 0, star = 0;
    std::pair<int, int> starUpTactics, starUpItem;
    std::vector<std::pair<int, int>> attributes;
    static void bind(Columns<TacticsConfig>& c) {
        c("id", &TacticsConfig::id)("num", &TacticsConfig::type)("star", &TacticsConfig::star);
        c("star_up_tactics", &TacticsConfig::starUpTactics)("star_up_item", &TacticsConfig::starUpItem);
        c("arg", &TacticsConfig::attributes);
    }
};

// What the first, second ... rebirth costs, in diamonds.
struct RecoveryConfig : Table<RecoveryConfig> {
    int id = 0;  // 100 x the kind of recycling + its target
    std::vector<int> times, price;
    static void bind(Columns<RecoveryConfig>& c) {
        c("id", &RecoveryConfig::id)("times", &RecoveryConfig::times)("price", &RecoveryConfig::price);
    }
};
