#pragma once

#include <cstdint>
#include <map>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

using ItemPairs = std::vector<std::pair<int, int>>;  // usually pairs of item id and count

// Adds up the values of pairs with the same id.
inline std::map<int, int64_t> convertData(const ItemPairs& pairs) {
    std::map<int, int64_t> sums;
    for (const auto& [id, value] : pairs) sums[id] += value;
    return sums;
}

// Exchanges: the player gives `need` and gets `target`. The id is that of a fragment, or the `exchange_id` of an
// activity.
struct TargetConfig : Table<TargetConfig> {
    int id = 0;
    ItemPairs target, need;
    FIELDS(id, named("target_item", target), named("need_item", need));
};

// The items of a pack from which the player chooses.
struct OptionConfig : Table<OptionConfig> {
    int id = 0;
    ItemPairs reward;
    FIELDS(id, reward);
};

// Pools of items, for example the possible rewards of a stage or the contents of a pack.
struct DropConfig : Table<DropConfig> {
    int id = 0, num = 0;
    std::vector<std::tuple<int, int, int>> dropInfo;  // item, count, and weight or chance in percent
    FIELDS(id, named("drop_info", dropInfo), num);
};

// What the player gets back for one piece of an item when he decomposes it (分解).
struct ItemReturnConfig : Table<ItemReturnConfig> {
    int id = 0;
    ItemPairs returns;
    FIELDS(id, named("return_id", returns));
};

// The attributes that runes can have.
struct AttributeLibraryConfig : Table<AttributeLibraryConfig> {
    int id = 0, library = 0, weight = 0;
    std::pair<int, int> attribute;
    FIELDS(id, named("library_id", library), attribute, weight);
};

// The conditions that unlock the slots for war boxes.
struct BoxSlotConfig : Table<BoxSlotConfig> {
    int id = 0, condition = 0;
    std::vector<int> num;
    FIELDS(named("slot_id", id), condition, num);
};

// Tactics items (战法), with one row for each number of stars. The ids of an item's stars follow each other.
struct TacticsConfig : Table<TacticsConfig> {
    int id = 0, type = 0, star = 0;
    int quality = 0;  // the catalogue groups items by this value; 0: not in the catalogue
    std::pair<int, int> starUpTactics, starUpItem;
    std::vector<std::pair<int, double>> attributes;
    FIELDS(id, named("num", type), star, quality, named("star_up_tactics", starUpTactics),
           named("star_up_item", starUpItem), named("arg", attributes));
};

// What the player recycles, and how. kReborn (重生) resets the level and similar progress and returns materials.
// kResolve (分解) turns items into resources.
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
// Prices of rebirths in diamonds. They rise with the number of rebirths.
struct RecoveryConfig : Table<RecoveryConfig> {
    static Found<RecoveryConfig> of(RecycleType type, RecycleTargetType target) {
        return find(100 * static_cast<int>(type) + static_cast<int>(target));
    }

    int id = 0;  // 100 × RecycleType + RecycleTargetType
    std::vector<int> times, price;
    FIELDS(id, times, price);
};
