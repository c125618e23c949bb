/*
 * Draws items from the drop tables and sets up simple opponents. The third number of a drop entry
 * is read in two ways: as a weight in drawFromPool(), as a percentage in dropsOf(). The functions
 * that take a dropId need one that is in the table.
 */
#include "Pool.h"

#include <algorithm>

#include "Depot/ItemTables.h"
#include "Tables.h"
#include "Util/Number.h"
#include "platform/Random.h"

ItemCounts poolOf(int dropId) {
    ItemCounts items;
    for (const auto& [id, count, percent] : DropConfig::find(dropId)->dropInfo) items.emplace_back(id, count);
    return items;
}

ItemCounts drawFromPool(int dropId) {
    const DropConfig& pool = *DropConfig::find(dropId);
    // A pool without a number of draws gives all it has.
    if (pool.num == 0) return poolOf(dropId);
    std::vector<std::pair<std::pair<int, int64_t>, int>> entries;
    for (const auto& [id, count, weight] : pool.dropInfo) entries.push_back({{id, count}, weight});
    ItemCounts items;
    // Nothing is taken out between draws, so an item can come twice.
    for (int i = 0; i < pool.num; ++i) items.push_back(Number::weightRandom(entries));
    return items;
}

ItemCounts dropsOf(int dropId) {
    ItemCounts items;
    for (const auto& [id, count, percent] : DropConfig::find(dropId)->dropInfo) {
        // Each entry is rolled by itself, so all of them can drop, or none.
        if (randomBetween(1, 100) <= percent) items.emplace_back(id, count);
    }
    return items;
}

int drawByWeight(const std::vector<std::pair<int, int>>& idsAndWeights) {
    return idsAndWeights.empty() ? 0 : Number::weightRandom(idsAndWeights);
}

// Stage 10 with 2 more levels makes six men of level 12 with a strength of 0.25 + 0.1 = 0.35; the
// added levels don't change the strength.
FightSide bandits(const std::string& name, int stage, int levels) {
    constexpr int kMen[] = {10179, 10163, 10013, 10063, 10020, 10021};
    FightSide side{.name = name, .level = stage + levels};
    for (const int heroId : kMen) {
        const int pos = static_cast<int>(side.heroes.size()) + 1;
        side.heroes.push_back({.heroId = heroId, .pos = pos, .level = side.level, .strength = 0.25 + 0.01 * stage});
    }
    return side;
}

int starsFor(const google::protobuf::RepeatedField<int64_t>& lineUp) {
    const auto heroes = std::ranges::count_if(lineUp, [](int64_t uid) { return uid > 0; });
    // Up to three heroes earn 1 star, four or five 2, six 3.
    return std::clamp(static_cast<int>(heroes) / 2, 1, 3);
}
