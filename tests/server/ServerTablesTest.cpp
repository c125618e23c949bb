#include "ServerTables.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "Metadatas/Table.h"
#include "platform/Log.h"
#include "platform/TypeName.h"
#include "shared/account/ShopConfig.h"
#include "shared/activities/AchieveTables.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"

TEST(ServerTablesTest, AllTablesLoadWithoutErrors) {
    setErrorHandler([](std::string_view text) { ADD_FAILURE() << text; });
    for (const std::string& name : Tables::names()) EXPECT_GT(Tables::load(name), 0u) << name;
    setErrorHandler(nullptr);
}

// Checks the items in rewards, costs and drops, even in columns that no code reads yet. In the tables that only the
// server reads, it also checks the heroes.
TEST(ServerTablesTest, TablesReferToExistingItemsAndHeroes) {
    const std::regex items("reward|cost|item|drop_info");
    const std::set<std::string> others{"tables/InscriptionConfig.json item_id",
                                       "tables/SaintLevelConfig.json reward",  // attributes
                                       "tables/TechnologyResearchConfig.json Research_cost",
                                       "tables/TechnologyUpgradeConfig.json upgrade_cost"};
    int checked = 0;
    for (const std::string& file : Files::list("tables")) {
        const nlohmann::json table = nlohmann::json::parse(*Files::read(file));
        for (const nlohmann::json& row : table.value("rows", nlohmann::json::array())) {
            for (const auto& [column, value] : row.items()) {
                const std::string place = file + " " + column;
                if (column == "item_id" && value.is_number() && !others.contains(place))
                    EXPECT_TRUE(ItemConfig::find(value)) << place << " " << row;
                if (!value.is_array() || value.empty() || !value[0].is_array()) continue;
                const bool isItem = std::regex_search(column, items) && !others.contains(place);
                const bool isHero = column == "hero" && table.value("server", false);
                for (const nlohmann::json& entry : value) {
                    if (isItem) EXPECT_TRUE(ItemConfig::find(entry.at(0))) << place << " " << row;
                    if (isHero) EXPECT_TRUE(HeroNpcConfig::find(entry.at(0))) << place << " " << row;
                    checked += isItem;
                }
            }
        }
    }
    EXPECT_GT(checked, 10'000);
}

template <class Pack>
static void expectProducts() {
    for (const Pack& pack : Pack::rows()) {
        const ShopConfig* product = ShopConfig::find(pack.key1);
        EXPECT_TRUE(product && product->price == pack.recharge_price) << typeName(typeid(Pack)) << " " << pack.id;
    }
}
// The pack shows `recharge_price`, but the player pays the price of the product.
TEST(ServerTablesTest, GiftPacksShowPriceOfTheirProduct) {
    expectProducts<DayGiftConfig>();
    expectProducts<WeekGiftConfig>();
    expectProducts<GrowGiftConfig>();
    expectProducts<PushGiftConfig>();
}

TEST(ServerTablesTest, EachAwakenedTroopHasSkillEffects) {
    for (const ArmDetailsConfig& arm : ArmDetailsConfig::rows()) {
        EXPECT_EQ(arm.arm_skill_effect.size(), 2u) << arm.id;
        for (const int id : arm.arm_skill_effect) EXPECT_TRUE(ArmEffectConfig::find(id)) << arm.id;
    }
}

TEST(ServerTablesTest, ArenaRanksHaveNoGaps) {
    int next = 1;
    for (const ArenaNPCConfig& row : ArenaNPCConfig::rows()) {
        EXPECT_EQ(row.min_num, next);
        next = row.max_num + 1;
    }
    next = 1;
    for (const ArenaRankingConfig& row : ArenaRankingConfig::rows()) {
        EXPECT_EQ(row.top, next);
        next = row.lowest + 1;
    }
}
