/*
 * Turns rows of DropConfig into item lists and rows of FoeConfig.json into armies, and rates a won
 * fight by its losses. The pool functions read their row without a check, so dropId must exist.
 * The item lists have the form that giveItems() takes.
 */
#include "items/Pool.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>

#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "heroes/Heroes.h"
#include "platform/Random.h"
#include "proto/type.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemTables.h"

ItemCounts poolOf(int dropId) {
    ItemCounts items;
    for (const auto& [id, count, percent] : DropConfig::find(dropId)->dropInfo) items.emplace_back(id, count);
    return items;
}

void addItems(ItemCounts& all, const ItemCounts& more) {
    for (const auto& [id, count] : more) {
        if (auto* same = findIn(all, id, &ItemCounts::value_type::first))
            same->second += count;
        else
            all.emplace_back(id, count);
    }
}

ItemCounts drawFromPool(int dropId) {
    const DropConfig& pool = *DropConfig::find(dropId);
    if (pool.num == 0) return poolOf(dropId);
    std::vector<std::pair<std::pair<int, int64_t>, int>> entries;
    for (const auto& [id, count, weight] : pool.dropInfo) entries.push_back({{id, count}, weight});
    ItemCounts items;
    // Each draw uses the full list, so an item can come up twice and then has two entries in the
    // result.
    for (int i = 0; i < pool.num; ++i) items.push_back(Number::weightRandom(entries));
    return items;
}

ItemCounts dropsOf(int dropId) {
    ItemCounts items;
    for (const auto& [id, count, percent] : DropConfig::find(dropId)->dropInfo) {
        // A percent of 30 hits for 1 to 30; 100 always hits and 0 never does.
        if (randomBetween(1, 100) <= percent) items.emplace_back(id, count);
    }
    return items;
}

int drawByWeight(const std::vector<std::pair<int, int>>& idsAndWeights) {
    return idsAndWeights.empty() ? 0 : Number::weightRandom(idsAndWeights);
}

FightSide foe(Peer& peer, int id) { return foe(id, static_cast<int>(peer.role().info.level())); }

// The id must not be below the smallest one in the file, because the search steps back to the
// nearest row: with rows 100 and 105, id 103 gets row 100.
FightSide foe(int id, int ofLord) {
    // Read at the first call and then kept, so later edits of the file need a restart.
    static const std::map<int, nlohmann::json> rows = [] {
        std::map<int, nlohmann::json> read;
        const auto file = nlohmann::json::parse(std::ifstream("server/data/FoeConfig.json"));
        for (const auto& row : file["rows"]) read[row["id"]] = row;
        return read;
    }();
    // A new stage that has no army yet gets that of the stage before it.
    const nlohmann::json& row = std::prev(rows.upper_bound(id))->second;
    const bool isFixed = row["level"] > 0;  // otherwise the army has the lord's level
    const int level = isFixed ? row["level"].get<int>() : ofLord;
    // Whole division: for a lord of level 30, the heroes get a star value of 7.
    const int star = isFixed ? row["star"].get<int>() : level / 4;
    FightSide side{.name = row["name"], .level = level};
    const auto leader = findIn(HeroConfig::rows(), side.name, &HeroConfig::name);
    if (leader) side.icon = leader->id;
    // pos also counts empty places, so heroes {0, 12, 0, 15} stand at 2 and 4.
    for (int pos = 0; const int heroId : nearestHeroes(row["heroes"])) {
        ++pos;
        if (heroId == 0) continue;
        if (!leader && side.heroes.empty()) side.icon = heroId;
        side.heroes.push_back({.heroId = heroId,
                               .pos = pos,
                               .level = level,
                               .star = star,
                               .strength = row["strength"],
                               .men = row["men"]});
    }
    return side;
}

int starsFor(const msg::MSGReport& report) {
    const auto& own = report.attack();
    // The max() prevents a division by 0. With 1000 men at the start, 700 left give 3 stars, 400
    // give 2 and 399 give 1.
    const double left = double(own.force_num_result()) / double(std::max<int64_t>(own.force_num_init(), 1));
    return left >= 0.7 ? 3 : left >= 0.4 ? 2 : 1;
}
