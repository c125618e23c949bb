#include "ServerTest.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"
#include "proto/Match.pb.h"

namespace {
constexpr const char* kRefused = "err_code: 10712";

class DecreeRulesTest : public ServerTest {
protected:
    DecreeRulesTest() { command("activity 114 1"); }
    msg::msgdecreearg state() { return get<msg::msgs11912, msg::msgc11912>().decreearg(); }
};
}  // namespace

TEST_F(DecreeRulesTest, TaskMustBeAcceptedAndIsPaidOnce) {
    const std::string task = "id: " + std::to_string(state().cur_mission(0)), claim = "type: 17 " + task;
    EXPECT_EQ(ask<msg::msgc11902>(claim), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc11915>(task), "misson { " + task));
    EXPECT_EQ(ask<msg::msgc11915>(task), kRefused);
    EXPECT_EQ(ask<msg::msgc11902>(claim), kRefused);
    const int points = state().decree_jifen();
    command("finish 17");
    EXPECT_EQ(ask<msg::msgc11902>(claim), claim);
    EXPECT_EQ(ask<msg::msgc11902>(claim), kRefused);
    EXPECT_GT(state().decree_jifen(), points);
    EXPECT_EQ(state().office_jifen(), points) << "tasks don't change the points for the tier";
    EXPECT_EQ(state().finish_task_num(), 1);
}

TEST_F(DecreeRulesTest, TaskExpiresAfterTwoHours) {
    const std::string task = "id: " + std::to_string(state().cur_mission(0));
    ask<msg::msgc11915>(task);
    pass(2 * 3600);
    command("finish 17");
    EXPECT_EQ(ask<msg::msgc11902>("type: 17 " + task), kRefused);
    // The player can accept another task instead.
    EXPECT_TRUE(has(ask<msg::msgc11915>("id: " + std::to_string(state().cur_mission(1))), "misson"));
}

TEST_F(DecreeRulesTest, FinishedTaskCountsWithoutClaim) {
    const auto finishOne = [this] {
        ask<msg::msgc11915>("id: " + std::to_string(state().cur_mission(0)));
        command("finish 17");
        return state().decree_jifen();
    };
    const int points = finishOne();
    ask<msg::msgc11913>();
    EXPECT_GT(state().decree_jifen(), points) << "a refresh replaces the finished task";
    command("activity 114 30");
    const int atLast = finishOne();
    pass(86400);
    EXPECT_GT(state().decree_jifen(), atLast) << "the activity has ended";
}

TEST_F(DecreeRulesTest, FreeRefreshesReturnWithTime) {
    setItems(Item::diamond, 60);
    for (int left = 4; left >= 0; --left)
        EXPECT_EQ((get<msg::msgs11913, msg::msgc11913>().decreearg().left_times()), left);
    ask<msg::msgc11913>();
    EXPECT_EQ(countOf(player, Item::diamond), 10);
    EXPECT_TRUE(has(ask<msg::msgc11913>(), "err_code"));
    pass(2 * 3600);
    EXPECT_EQ(state().left_times(), 1);
}

TEST_F(DecreeRulesTest, LostMatchesTakeNoPoints) {
    const auto pointsAfter = [this](const char* end) {
        ask<msg::msgc11204>();
        command(end);
        return state().decree_jifen();
    };
    setTier(player, kHighestTier);  // so that a victory brings no points for a new tier
    const int before = state().decree_jifen();
    EXPECT_EQ(pointsAfter("world_end 1"), before + 30);
    EXPECT_EQ(pointsAfter("world_end 2"), before + 30);
    pass(86400);
    command("activity 114 1");
    EXPECT_EQ(state().decree_jifen(), before) << "the activity has begun again";
}

TEST_F(DecreeRulesTest, LevelRewardsRequirePointsOrRecharge) {
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 1030"), kRefused);
    // The points for the player's highest tier are enough for this reward.
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 1001"), "reward_id: 1001");
    EXPECT_EQ(gains(), "113 +30");
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 1001"), kRefused);
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 2001"), kRefused);
    command("recharge 52");
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 2001"), "reward_id: 2001");
    EXPECT_EQ(gains(), "113 +50");
}
