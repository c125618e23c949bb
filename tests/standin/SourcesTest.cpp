/*
 * Reads the tables as trades, each with the items that it costs and gives, and works out which
 * items a lord can reach. kindOf() decides by a column's name what its values mean, and tradeOf()
 * gathers a row's columns into one trade. The test then lets a set of owned items grow through
 * these trades until nothing is added. Whatever a row costs must be in that set at the end.
 */
#include <gtest/gtest.h>

#include <map>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "Hero/HeroTables.h"
#include "Item/ItemConfig.h"
#include "Item/ItemTables.h"
#include "Metadatas/Table.h"
#include "heroes/Heroes.h"

// Whatever costs something has a source that a lord reaches without paying money.

namespace {

using Json = nlohmann::json;
using Items = std::set<int>;

struct Trade {
    Items gains, costs;
};

// An item alone, its pair with a count, or a list of these.
void collect(const Json& value, Items& items) {
    // An array whose first entry is an array is a list, and anything else counts as one item.
    // [[1001, 5], [1002, 1]] gives 1001 and 1002, while [1001, 5] gives 1001 and leaves out the
    // count.
    if (value.is_array() && !value.empty() && value[0].is_array()) {
        for (const Json& entry : value) collect(entry, items);
        return;
    }
    const Json& id = value.is_array() && !value.empty() ? value[0] : value;
    // Numbers up to 100 and those that ItemConfig doesn't know are passed over. An empty array
    // isn't a number and adds nothing.
    if (id.is_number_integer() && id > 100 && ItemConfig::find(id)) items.insert(id.get<int>());
}

// Pools may be nested in lists, and an unknown pool adds nothing. The chance is ignored: whatever
// can drop counts as a gain.
void collectPool(const Json& id, Items& items) {
    if (id.is_array()) {
        for (const Json& one : id) collectPool(one, items);
    } else if (const DropConfig* pool = id.is_number_integer() ? DropConfig::find(id) : nullptr) {
        for (const auto& [item, count, chance] : pool->dropInfo) items.insert(item);
    }
}

// A currency is a cost even as a single number, while kCost counts only as an array. A gain has to
// be an array too, except in the columns that tradeOf() names.
enum class Column {
    kOther,
    kGain,
    kPool,
    kCost,
    kCurrency
};

Column kindOf(const std::string& column) {
    // The order matters, because the first match wins. "challenge_reward" fits the pattern for
    // gains as well, so the one for pools has to come before it. A pattern must match the whole
    // name.
    static const std::pair<std::regex, Column> kinds[]{
        {std::regex("drop_id\\d?|first_drop|challenge_reward"), Column::kPool},
        {std::regex("cost_id|price_id|money_id|cost_type"), Column::kCurrency},
        {std::regex("\\w*reward(_?list|_item)?|\\w*gift|office(_box)?|wages|emperor_award|per_diem|shop_item|treasure|"
                    "target_item|return_id|build_num|item|item_id"),
         Column::kGain},
        {std::regex("\\w*cost\\d?|need_item\\d?|advanced_item|star_up_\\w+|turn_in|rare_item|appoint_item"),
         Column::kCost}};
    static std::map<std::string, Column> known;
    // A name is put in as kOther at first. If it was known already, its kind is returned without
    // trying the patterns again.
    const auto [entry, isNew] = known.emplace(column, Column::kOther);
    if (!isNew) return entry->second;
    for (const auto& [names, kind] : kinds) {
        if (entry->second == Column::kOther && std::regex_match(column, names)) entry->second = kind;
    }
    return entry->second;
}

Trade tradeOf(const std::string& table, const Json& row) {
    // In these tables the column "item" is what a look costs, while elsewhere it is something
    // gained.
    static const std::set<std::string> looks{"TitleConfig", "CityAppearanceConfig", "MarchAppearanceConfig",
                                             "ImageConfig", "DrumHammerConfig"};
    Trade trade;
    for (const auto& [column, value] : row.items()) {
        const Column kind = kindOf(column);
        // No "else" follows, so "challenge_reward" is read twice: here as a pool, and below as
        // items.
        if (kind == Column::kPool) collectPool(value, trade.gains);
        if (kind == Column::kCurrency || (column == "item" && looks.contains(table)))
            collect(value, trade.costs);
        else if (column == "item_id" || column == "challenge_reward" || (value.is_array() && kind == Column::kGain))
            collect(value, trade.gains);
        else if (value.is_array() && kind == Column::kCost)
            collect(value, trade.costs);
    }
    // What a row makes has its number, or the next one.
    if (table == "RefinementItemAttributeConfig") collect(row["id"], trade.gains);
    // A piece of equipment that costs something turns into the next one: row 20200 with costs
    // gives 20201.
    if (table == "EquipConfig" && !trade.costs.empty()) collect(row["id"].get<int>() + 1, trade.gains);
    return trade;
}

}  // namespace

TEST(SourcesTest, WhateverCostsSomethingIsGivenSomewhere) {
    const std::set<std::string> forMoney{"DayGiftConfig",       "WeekGiftConfig",      "GrowGiftConfig",
                                         "PushGiftConfig",      "FirstPayConfig",      "TotalPayConfig",
                                         "LimitRechargeConfig", "ContinuousPayConfig", "GroupRechargeConfig",
                                         "MonthlyCardConfig",   "InvestmentPlanConfig"};
    // The rules give these: stamina and orders come back, merchants have goods of their own, heroes come in pieces.
    Items owned{103, 302, 306, 345, 289, 290, 291};
    for (const HeroConfig& hero : HeroConfig::rows()) owned.insert(pieceOf(hero.id));
    std::vector<Trade> trades;
    std::map<int, std::string> asked;
    for (const std::string& file : Files::list("tables")) {
        const std::string table = file.substr(file.rfind('/') + 1, file.rfind('.') - file.rfind('/') - 1);
        if (table == "MonarchLevelUpConfig") continue;  // nobody reads it
        // These are read in other ways: items as packs below, pools through collectPool(), and
        // heroes through their pieces above.
        if (table == "ItemConfig" || table == "DropConfig" || table == "HeroConfig") continue;
        const Json content = Json::parse(*Files::read(file));
        for (const Json& row : content.value("rows", Json::array())) {
            Trade trade = tradeOf(table, row);
            // emplace() keeps the first table that asks for an item, which is the one named if the
            // test fails.
            for (const int item : trade.costs) asked.emplace(item, table);
            // What is sold for money still has its costs checked, but what it gives is no source.
            if (!forMoney.contains(table)) trades.push_back(std::move(trade));
        }
    }
    for (const ItemConfig& pack : ItemConfig::rows()) {
        // Every item is treated as a pack that costs itself and gives what its pool holds.
        Trade trade{.costs = {pack.id}};
        collectPool(pack.drop_id, trade.gains);
        trades.push_back(std::move(trade));
    }
    // What is given for something counts once that has a source itself.
    for (size_t before = 0; before != owned.size();) {
        before = owned.size();
        for (const Trade& trade : trades) {
            // Needs both sides sorted, which sets are. A trade without costs is always included,
            // so free gifts start the chain.
            if (std::ranges::includes(owned, trade.costs)) owned.insert(trade.gains.begin(), trade.gains.end());
        }
    }
    // If the columns no longer matched the patterns, little would be asked for and the check below
    // would pass on almost nothing.
    EXPECT_GT(asked.size(), 300u);
    for (const int sample : {16001, 20201, 49001}) asked.erase(sample);  // of tests
    for (const auto& [item, table] : asked)
        EXPECT_TRUE(owned.contains(item)) << item << " " << ItemConfig::find(item)->name << ", for " << table;
}
