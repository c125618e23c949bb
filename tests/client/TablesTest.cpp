#include "Gifts/ActFirstPayQueueModel.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "shared/activities/RechargeTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/lord/PlayerTables.h"
#include "support/GameTest.h"

// Checks the final tables against constants and texts of the client.
class TablesTest : public GameTest {};

TEST_F(TablesTest, LordLevelsEndAtHighestLevelOfClient) {
    EXPECT_LE(RoleLevelConfig::rows().size(), GamePlayer::kMaxLevel)
        << "change GamePlayer::kMaxLevel, or remove levels from RoleLevelConfig";
}

// The titles of the dialog are texts, so they don't follow the table.
TEST_F(TablesTest, FirstRechargeTitlesNameFirstReward) {
    for (int tier = 1; tier <= ActFirstPayQueueModel::kTiers; ++tier) {
        const auto row = FirstPayConfig::find(FirstPayConfig::idOf(tier, 1));
        ASSERT_TRUE(row && !row->reward.empty()) << tier;
        const std::string key = "NewActivity_firstPay_" + std::to_string(tier), title = Serialize::text(key);
        const std::string& item = ItemConfig::find(row->reward.front().first)->name;
        EXPECT_TRUE(title.ends_with(item)) << key << " is \"" << title << "\", but the first reward is " << item;
    }
}
