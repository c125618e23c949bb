#pragma once

#include <cstdint>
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
    FIELDS(id, named("target_item", target), named("need_item", need));
};

// What a pack lets the player choose from.
struct OptionConfig : Table<OptionConfig> {
    int id = 0;
    ItemPairs reward;
    FIELDS(id, reward);
};

// Pools of which stages, chapters and bosses show what may drop.
struct DropConfig : Table<DropConfig> {
    int id = 0, num = 0;
    std::vector<std::tuple<int, int, int>> dropInfo;  // item, count, weight
    FIELDS(id, named("drop_info", dropInfo), num);
};

// What one of an item gives back when it is taken apart.
struct ItemReturnConfig : Table<ItemReturnConfig> {
    int id = 0;
    ItemPairs returns;
    FIELDS(id, named("return_id", returns));
};

// The attributes that runes can carry.
struct AttributeLibraryConfig : Table<AttributeLibraryConfig> {
    int id = 0, library = 0, weight = 0;
    std::pair<int, int> attribute;
    FIELDS(id, named("library_id", library), attribute, weight);
};

// What opens the slots of the war chests.
struct BoxSlotConfig : Table<BoxSlotConfig> {
    int id = 0, condition = 0;
    std::vector<int> num;
    FIELDS(named("slot_id", id), condition, num);
};

// The stars of a card have ids one after another.
struct TacticsConfig : Table<TacticsConfig> {
    int id = 0, type = 0, star = 0;
    int quality = 0;  // by which the catalogue groups them; 0: it leaves them out
    std::pair<int, int> starUpTactics, starUpItem;
    std::vector<std::pair<int, double>> attributes;
    FIELDS(id, named("num", type), star, quality, named("star_up_tactics", starUpTactics),
           named("star_up_item", starUpItem), named("arg", attributes));
};

// What is taken back, and whether it begins anew or is taken apart.
enum class RecycleTargetType {
    kHero = 1,
    kEquip = 2,
    kFabao = 3,
    kLordEquip = 4
};
enum class RecycleType {
    kReborn = 1,
    kResolve = 2
};
// What the first, second ... rebirth costs, in diamonds.
struct RecoveryConfig : Table<RecoveryConfig> {
    static const RecoveryConfig* of(RecycleType type, RecycleTargetType target) {
        return find(100 * static_cast<int>(type) + static_cast<int>(target));
    }

    int id = 0;  // 100 x the kind of recycling + its target
    std::vector<int> times, price;
    FIELDS(id, times, price);
};
