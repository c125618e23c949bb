#include <gtest/gtest.h>

#include <map>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "Metadatas/Table.h"
#include "heroes/Heroes.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemTables.h"

// Every item that something costs must have a source that doesn't require real money. Items must also be available in
// the places that their texts name.

namespace {

using Json = nlohmann::json;
using Items = std::set<int>;

struct Trade {
    Items gains, costs;
};

// Adds the item ids in a value of a table: an id, a pair of id and number, or a list of them.
void collect(const Json& value, Items& items) {
    if (value.is_array() && !value.empty() && value[0].is_array()) {
        for (const Json& entry : value) collect(entry, items);
        return;
    }
    const Json& id = value.is_array() && !value.empty() ? value[0] : value;
    if (id.is_number_integer() && id > 100 && ItemConfig::find(id)) items.insert(id.get<int>());
}

void collectPool(const Json& id, Items& items) {
    if (id.is_array()) {
        for (const Json& one : id) collectPool(one, items);
    } else if (const auto pool = id.is_number_integer() ? DropConfig::find(id) : nullptr) {
        for (const auto& [item, count, chance] : pool->dropInfo) items.insert(item);
    }
}

enum class Column {
    kOther,
    kGain,
    kPool,
    kCost,
    kCurrency
};

Column kindOf(const std::string& column) {
    static const std::pair<std::regex, Column> kinds[]{
        {std::regex("drop_id\\d?|first_drop|challenge_reward"), Column::kPool},
        {std::regex("cost_id|price_id|money_id|cost_type"), Column::kCurrency},
        {std::regex("\\w*reward(_?list|_item)?|\\w*gift|office(_box)?|wages|emperor_award|per_diem|shop_item|treasure|"
                    "target_item|return_id|build_num|item|item_id"),
         Column::kGain},
        {std::regex("\\w*cost\\d?|need_item\\d?|advanced_item|star_up_\\w+|turn_in|rare_item|appoint_item"),
         Column::kCost}};
    static std::map<std::string, Column> known;
    const auto [entry, isNew] = known.emplace(column, Column::kOther);
    if (!isNew) return entry->second;
    for (const auto& [names, kind] : kinds) {
        if (entry->second == Column::kOther && std::regex_match(column, names)) entry->second = kind;
    }
    return entry->second;
}

Trade tradeOf(const std::string& table, const Json& row) {
    static const std::set<std::string> looks{"TitleConfig", "CityAppearanceConfig", "MarchAppearanceConfig",
                                             "ImageConfig", "DrumHammerConfig"};
    Trade trade;
    for (const auto& [column, value] : row.items()) {
        const Column kind = kindOf(column);
        if (kind == Column::kPool) collectPool(value, trade.gains);
        if (kind == Column::kCurrency || (column == "item" && looks.contains(table)))
            collect(value, trade.costs);
        else if (column == "item_id" || column == "challenge_reward" || (value.is_array() && kind == Column::kGain))
            collect(value, trade.gains);
        else if (value.is_array() && kind == Column::kCost)
            collect(value, trade.costs);
    }
    // These tables have no column for the item that they make. It is the id of the row or, for equipment, the next id.
    if (table == "RefinementItemAttributeConfig") collect(row["id"], trade.gains);
    if (table == "EquipConfig" && !trade.costs.empty()) collect(row["id"].get<int>() + 1, trade.gains);
    return trade;
}

// Returns the trades by table. Leaves out the tables of items, random rewards and heroes, and a table that no code
// reads.
std::map<std::string, std::vector<Trade>> allTrades() {
    static const std::set<std::string> others{"ItemConfig", "DropConfig", "HeroConfig", "MonarchLevelUpConfig"};
    std::map<std::string, std::vector<Trade>> trades;
    for (const std::string& file : Files::list("tables")) {
        const std::string table = file.substr(file.rfind('/') + 1, file.rfind('.') - file.rfind('/') - 1);
        if (others.contains(table)) continue;
        const Json content = Json::parse(*Files::read(file));
        for (const Json& row : content.value("rows", Json::array())) trades[table].push_back(tradeOf(table, row));
    }
    return trades;
}

}  // namespace

TEST(SourcesTest, EveryRequiredItemHasFreeSource) {
    const std::set<std::string> forMoney{"DayGiftConfig",       "WeekGiftConfig",      "GrowGiftConfig",
                                         "PushGiftConfig",      "FirstPayConfig",      "TotalPayConfig",
                                         "LimitRechargeConfig", "ContinuousPayConfig", "GroupRechargeConfig",
                                         "MonthlyCardConfig",   "InvestmentPlanConfig"};
    // The server's code gives or sells these items, for example stamina, which recovers with time, and the fragments of
    // heroes.
    Items owned{103, 302, 306, 345, 289, 290, 291};
    for (const HeroConfig& hero : HeroConfig::rows()) owned.insert(pieceOf(hero.id));
    std::vector<Trade> trades;
    std::map<int, std::string> asked;
    for (const auto& [table, rows] : allTrades()) {
        for (const Trade& trade : rows) {
            for (const int item : trade.costs) asked.emplace(item, table);
            if (!forMoney.contains(table)) trades.push_back(trade);
        }
    }
    for (const ItemConfig& pack : ItemConfig::rows()) {
        Trade trade{.costs = {pack.id}};
        collectPool(pack.drop_id, trade.gains);
        trades.push_back(std::move(trade));
    }
    // A trade counts as a source only if its price has a source, too.
    for (size_t before = 0; before != owned.size();) {
        before = owned.size();
        for (const Trade& trade : trades) {
            if (std::ranges::includes(owned, trade.costs)) owned.insert(trade.gains.begin(), trade.gains.end());
        }
    }
    EXPECT_GT(asked.size(), 300u);
    // No table gives these items. Lords of the developers' account have them from the beginning.
    for (const int sample : {16001, 20201, 49001}) asked.erase(sample);
    for (const auto& [item, table] : asked)
        EXPECT_TRUE(owned.contains(item)) << item << " " << ItemConfig::find(item)->name << ", for " << table;
}

TEST(SourcesTest, ItemsAreAvailableWhereTheirTextsSay) {
    const std::map<std::string, std::vector<std::string>> places{
        {"战役", {"Stage", "StageChapter"}},
        {"精英战役", {"StageElite", "StageEliteBox"}},
        {"将魂商店", {"JStore"}},
        {"宝阁", {"JRareStore"}},
        {"竞技商店", {"ArenaCommonShop"}},
        {"竞技宝阁", {"ArenaFirstShop"}},
        {"军功商店", {"MilitaryShop"}},
        {"军团商店", {"ContributionShop", "CommonShop", "LevelShop"}},
        {"积分商店", {"BudoScore", "ScoreShop"}},
        {"神兽商店", {"MythicalAnimalsStore"}},
        {"巅峰商店", {"TopArenaCommonShop", "TopArenaFirstShop"}},
        {"竞猜积分商店", {"CompetitionShop"}},
        {"主公装备商店", {"LordEquipShop"}},
        {"西域游商", {"WestShop"}}};
    std::map<std::string, Items> goods;
    const auto trades = allTrades();
    for (const auto& [place, tables] : places) {
        for (const std::string& table : tables) {
            for (const Trade& trade : trades.at(table + "Config"))
                goods[place].insert(trade.gains.begin(), trade.gains.end());
        }
    }
    for (const auto& [table, rows] : trades) {
        for (const Trade& trade : rows) goods["活动"].insert(trade.gains.begin(), trade.gains.end());
    }
    constexpr int kSample = 1003;
    for (const ItemConfig& item : ItemConfig::rows()) {
        const std::string ways = "、" + item.get_way + "、";
        for (const auto& [place, items] : goods) {
            if (item.id != kSample && ways.find("、" + place + "、") != std::string::npos)
                EXPECT_TRUE(items.contains(item.id)) << item.id << " " << item.name << ": " << place;
        }
    }
}
