#include "ServerTables.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "Metadatas/Table.h"
#include "platform/Log.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"

TEST(ServerTablesTest, AllTablesLoadWithoutErrors) {
    setErrorHandler([](std::string_view text) { ADD_FAILURE() << text; });
    for (const std::string& name : Tables::names()) EXPECT_GT(Tables::load(name), 0u) << name;
    setErrorHandler(nullptr);
}

// Checks the ids of items and heroes in the tables that only the server reads, even in columns that no rule reads yet.
TEST(ServerTablesTest, ServerTablesReferToExistingItemsAndHeroes) {
    int checked = 0;
    for (const std::string& file : Files::list("tables")) {
        const nlohmann::json table = nlohmann::json::parse(*Files::read(file));
        if (!table.value("server", false)) continue;
        for (const nlohmann::json& row : table["rows"]) {
            for (const auto& [column, value] : row.items()) {
                SCOPED_TRACE(file + " " + row.dump());
                const bool isReward =
                    column.find("reward") != std::string::npos || column.find("cost") != std::string::npos;
                if (!value.is_array() || value.empty()) continue;
                for (const nlohmann::json& pair : value) {
                    if (isReward) EXPECT_TRUE(ItemConfig::find(pair[0])) << column;
                    if (column == "hero") EXPECT_TRUE(HeroNpcConfig::find(pair[0])) << column;
                    checked += isReward;
                }
            }
        }
    }
    EXPECT_GT(checked, 500);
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
