/*
 * Checks the game tables against the code and against each other: they must load, their ids must
 * lead to existing rows, and levels, ranks and prices must fit together. Most tests walk through
 * the rows of a table and look up references with find(), so that a failure names the table or
 * row. Two tests read the JSON files directly, and one searches the source code for constants. The
 * folders of the source code are relative, so the tests must run in the top folder of the project.
 */
#include "ServerTables.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "FieldReader.h"
#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "activities/Activities.h"
#include "platform/Log.h"
#include "platform/TypeName.h"
#include "shared/account/ShopConfig.h"
#include "shared/activities/AchieveTables.h"
#include "shared/activities/ActivityUtil.h"
#include "shared/battle/SkillConfig.h"
#include "shared/campaigns/StageTables.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/campaigns/TowerTables.h"
#include "shared/campaigns/WarTowerTables.h"
#include "shared/contests/CompetitionTables.h"
#include "shared/contests/MatchTables.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/TacticsTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/WarBoxConfig.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/FunctionNoticeTables.h"
#include "shared/lord/PlayerTables.h"
#include "shared/territory/TerrTables.h"
#include "shared/war/LegionMapTables.h"
#include "shared/war/PlayTypeConfig.h"
#include "support/OwnFiles.h"

TEST(ServerTablesTest, AllTablesLoadWithoutErrors) {
    // The handler is shared by the whole program. It turns each reported error into a failure of
    // this test and must be removed at the end, or it would stay active in later tests. An empty
    // table fails too, as load() must return more than 0.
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

// True if the table has a row with this id. The id can also be a text, as in the game.
template <class Row>
static bool hasRow(const nlohmann::json& id, const std::string& place) {
    int number = 0;
    FieldReader(place).read(id, number);
    return static_cast<bool>(Row::find(number));
}

// Checks the items in rewards, costs and drops, even in columns that no code reads yet, and the columns for heroes and
// item pools.
TEST(ServerTablesTest, TablesReferToExistingItemsAndHeroes) {
    setErrorHandler([](std::string_view text) { ADD_FAILURE() << text; });
    const std::regex items("reward|cost|item|drop_info");
    // Names of file and column that look like items to the checks below but contain something
    // else. The key must have the same form as `place`, with one space between both.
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
                // Chooses the table in which the ids of this column must exist; a null pointer
                // means that the column has no plain ids to check. The prefix also covers numbered
                // columns such as drop_id2.
                const auto has = column.starts_with("drop_id")                    ? hasRow<DropConfig>
                                 : column == "hero_id"                            ? hasRow<HeroConfig>
                                 : column == "item_id" && !others.contains(place) ? hasRow<ItemConfig>
                                                                                  : nullptr;
                if (has) {
                    // A single id is wrapped in an array, so that one loop handles both single ids
                    // and lists. Entries that are lists themselves are left to the check below.
                    for (const nlohmann::json& id : value.is_array() ? value : nlohmann::json::array({value}))
                        EXPECT_TRUE(id.is_array() || has(id, place)) << place << " " << row;
                }
                // From here on only lists of lists count, such as [[50901, 16], [50902, 1]], where
                // the first number of each entry is the id. The test for an empty list must come
                // before value[0].
                if (!value.is_array() || value.empty() || !value[0].is_array()) continue;
                // The expression may match anywhere in the name, so "upgrade_cost" counts as a
                // column of items as well.
                const bool isItem = std::regex_search(column, items) && !others.contains(place);
                // Only tables marked with "server" have ids of HeroNpcConfig in a column with this
                // name, so other tables are left out.
                const bool isHero = column == "hero" && table.value("server", false);
                for (const nlohmann::json& entry : value) {
                    if (isItem) EXPECT_TRUE(hasRow<ItemConfig>(entry.at(0), place)) << place << " " << row;
                    if (isHero) EXPECT_TRUE(hasRow<HeroNpcConfig>(entry.at(0), place)) << place << " " << row;
                    checked += isItem;
                }
            }
        }
    }
    // Without this limit the test would also pass if renamed columns or another layout of the
    // files left nothing to check.
    EXPECT_GT(checked, 10'000);
    for (const ItemConfig& item : ItemConfig::rows()) {
        // An item that stands for a hero has the same id as the hero.
        if (item.itype == ItemCommonType::kHero) EXPECT_TRUE(HeroConfig::find(item.id)) << item.id << " " << item.name;
    }
    setErrorHandler(nullptr);
}

// By the name of the table: true if it has a row with this id.
template <class... Rows>
static std::map<std::string, bool (*)(int id)> findersOf() {
    // Makes one entry for each type in the list. The lambda captures nothing, so it converts to a
    // plain function pointer, and finders of different tables fit into one map.
    return {{typeName(typeid(Rows)), [](int id) { return static_cast<bool>(Rows::find(id)); }}...};
}
// Code contains ids of rows. Their constants have comments such as "// rows of ItemConfig" behind them. If the final
// tables have other ids, this test lists the constants that must be changed.
TEST(ServerTablesTest, TablesContainIdsThatCodeNames) {
    const auto finders =
        findersOf<ActivityTypeConfig, BuffConfig, CompetitionTimeConfig, DropConfig, FunctionNoticeConfig, HeroConfig,
                  ImageConfig, ImageEffectConfig, ItemConfig, LegionCityConfig, LegionTechnologyBuildConfig,
                  MatchingRoomConfig, OpenLevelConfig, PlayTypeConfig, ResetHeroConfig, ShopConfig, SkillConfig,
                  TacticsSuitConfig, TeamCampaignConfig, TerrBuildQueueConfig, TerrBuildTypeConfig, WarBoxConfig>();
    // The first expression takes a declaration up to its semicolon, even over several lines, and
    // the table from the comment behind it. In `constexpr int kInk = 50901;  // row of ItemConfig`
    // the table is ItemConfig, and the second expression finds 50901. It needs the "= " before the
    // digits, so digits in names don't count.
    const std::regex constants(R"((constexpr|enum)\b[^;]*;\s*// (?:a )?rows? of (\w+Config))"), number(R"(= ([\d']+))");
    int checked = 0;
    for (const char* folder : {"client", "server", "shared", "widgets"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".h" && file.path().extension() != ".cpp") continue;
            std::ifstream in(file.path());
            const std::string code{std::istreambuf_iterator<char>(in), {}};
            // An iterator without arguments marks the end, here for both loops. The matches point
            // into `code`, which must therefore live as long as they do.
            const std::sregex_iterator end;
            for (std::sregex_iterator found(code.begin(), code.end(), constants); found != end; ++found) {
                const std::string table = (*found)[2];
                const auto has = finders.find(table);
                // Stops the test instead of going on, because `has` is used below and would point
                // behind the last entry.
                ASSERT_NE(has, finders.end()) << file.path() << ": add " << table << " to this test";
                for (std::sregex_iterator id((*found)[0].first, (*found)[0].second, number); id != end;
                     ++id, ++checked) {
                    std::string digits = (*id)[1];
                    // Numbers can have separators, but std::stoi would stop at the first one and
                    // read 10'000 as 10.
                    std::erase(digits, '\'');
                    // The line is the number of line breaks before the digits plus one. For a
                    // declaration over several lines, this is the line of the id and not that of
                    // its start.
                    const auto line = std::count(code.begin(), (*id)[1].first, '\n') + 1;
                    EXPECT_TRUE(has->second(std::stoi(digits)))
                        << file.path().string() << ":" << line << ": " << table << " has no row " << digits;
                }
            }
        }
    }
    // Fails if the expressions no longer match the style of the code, as otherwise nothing would
    // be checked without anyone noticing.
    EXPECT_GT(checked, 100);
}

// A missing constant counts as 0, for example as a price. The copy of the sample tables contains all constants that the
// code reads (see README.md).
TEST(ServerTablesTest, NoConstantIsMissing) {
    std::ifstream samples("tests/data/tables/ArgConfig.json");
    // Without the sample file the test ends here and passes without having checked anything.
    if (!samples) return;
    const nlohmann::json table = nlohmann::json::parse(samples);
    for (const nlohmann::json& row : table.at("rows")) EXPECT_TRUE(ArgConfig::find(row.at("id"))) << row;
}

// See server/activities/Activities.h.
TEST(ServerTablesTest, EachActivityInCalendarHasRule) {
    for (const ActivityCalendarConfig& row : ActivityCalendarConfig::rows())
        EXPECT_TRUE(isByCalendar(row.id)) << row.id << " " << row.name << " never opens without a rule on the server";
}

template <class... Rows>
static void expectNoGaps() {
    // A table with n rows must have exactly the ids from 1 to n. With the ids 1, 2 and 4 the size
    // is 3, so the missing 3 is found. The fold expression below calls this for each table.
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
        const auto product = ShopConfig::find(pack.key1);
        // The product is tested first, so a pack with an unknown key1 fails here instead of
        // reading the price of a missing row.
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
    // Each range must begin right behind the previous one, and the first at rank 1: after a row up
    // to 10, the next must start at 11. `next` always follows the row just read, so one gap causes
    // one failure and not a failure in each later row.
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
