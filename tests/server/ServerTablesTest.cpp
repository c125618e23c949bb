#include "ServerTables.h"

#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "platform/Log.h"
#include "platform/TypeName.h"
#include "shared/account/ShopConfig.h"
#include "shared/activities/AchieveTables.h"
#include "shared/campaigns/StageTables.h"
#include "shared/campaigns/TowerTables.h"
#include "shared/campaigns/WarTowerTables.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/lord/PlayerTables.h"
#include "support/OwnFiles.h"

TEST(ServerTablesTest, AllTablesLoadWithoutErrors) {
    setErrorHandler([](std::string_view text) { ADD_FAILURE() << text; });
    for (const std::string& name : Tables::names()) EXPECT_GT(Tables::load(name), 0u) << name;
    setErrorHandler(nullptr);
}

TEST(ServerTablesTest, SyntaxErrorIsFoundWithFileAndLine) {
    EXPECT_EQ(findSyntaxError(), "");
    OwnFiles files;
    files.write("tables/HeroConfig.json", "{\"rows\": [\n{\"hero_id\": 1},\n]}");
    const std::string error = findSyntaxError();
    EXPECT_NE(error.find("tables/HeroConfig.json: parse error at line 3, column 1:"), std::string::npos) << error;
}

// Checks the items in rewards, costs and drops, even in columns that no code reads yet, and the columns for heroes and
// item pools.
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
                const bool isPool = column.starts_with("drop_id");
                if (isPool || column == "hero_id") {
                    for (const nlohmann::json& id : value.is_array() ? value : nlohmann::json::array({value})) {
                        if (id.is_number())
                            EXPECT_TRUE(isPool ? !!DropConfig::find(id) : !!HeroConfig::find(id))
                                << place << " " << row;
                    }
                }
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
    for (const ItemConfig& item : ItemConfig::rows()) {
        if (item.itype == ItemCommonType::kHero) EXPECT_TRUE(HeroConfig::find(item.id)) << item.id << " " << item.name;
    }
}

// A missing constant counts as 0, for example as a price. The copy of the sample tables contains all constants that the
// code reads (see README.md).
TEST(ServerTablesTest, NoConstantIsMissing) {
    std::ifstream samples("tests/data/tables/ArgConfig.json");
    if (!samples) return;
    const nlohmann::json table = nlohmann::json::parse(samples);
    for (const nlohmann::json& row : table.at("rows")) EXPECT_TRUE(ArgConfig::find(row.at("id"))) << row;
}

template <class... Rows>
static void expectNoGaps() {
    const auto check = []<class Row>(const std::vector<Row>& rows) {
        for (int id = 1; id <= std::ssize(rows); ++id)
            EXPECT_TRUE(Row::find(id)) << typeName(typeid(Row)) << " has no row " << id;
    };
    (check(Rows::rows()), ...);
}
// Players must pass these levels, stages and chapters one after another.
TEST(ServerTablesTest, LevelsAndStagesHaveNoGaps) {
    expectNoGaps<RoleLevelConfig, HeroLevelExpConfig, MythicalAnimalsExpConfig>();
    expectNoGaps<StageChapterConfig, StageConfig, StageEliteBoxConfig, StageEliteConfig>();
    expectNoGaps<ChallengeStageChapterConfig, ChallengeStageStageConfig, TierRewardConfig, DrumTowerConfig>();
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
