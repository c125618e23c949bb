/*
 * Checks the rules of activity 114: accepting, finishing and claiming its tasks, refreshing the
 * offered tasks, and collecting rewards for points or a recharge. The tests send typed requests
 * and compare the reply's text, or read single values from `state`. Developers' commands take the
 * place of playing: they finish tasks, end matches and move the activity to another day. Time
 * advances through `pass`, so limits of a day or two hours are tested to the second without
 * waiting.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"
#include "proto/Match.pb.h"
#include "support/OwnFiles.h"

namespace {
// The first text answers a claim that the player has no right to, the second an action that isn't
// possible now.
constexpr const char* kRefused = "err_code: 尚未达到领取条件";
constexpr const char* kNotMet = "err_code: 尚未达到条件";

class DecreeRulesTest : public ServerTest {
protected:
    // The second number is the day of the activity, so each test starts on its first day.
    DecreeRulesTest() { command("activity 114 1"); }
    // Asks the server anew on each call, so a check sees the effect of the step just before it.
    msg::msgdecreearg state() { return get<msg::msgs11912, msg::msgc11912>().decreearg(); }
};
}  // namespace

TEST_F(DecreeRulesTest, TaskMustBeAcceptedAndIsPaidOnce) {
    // The reply to a successful claim repeats the request, so `claim` serves as both.
    const std::string task = "id: " + std::to_string(state().cur_mission(0)), claim = "type: 17 " + task;
    EXPECT_EQ(ask<msg::msgc11902>(claim), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc11915>(task), "misson { " + task));
    EXPECT_EQ(ask<msg::msgc11915>(task), kNotMet);
    EXPECT_EQ(ask<msg::msgc11915>("id: " + std::to_string(state().cur_mission(1))), kNotMet) << "only one at a time";
    EXPECT_EQ(state().self_mission_list(0).time(), now());
    EXPECT_EQ(ask<msg::msgc11902>(claim), kRefused);
    const int points = state().decree_jifen();
    command("finish 17");
    EXPECT_EQ(ask<msg::msgc11902>(claim), claim);
    EXPECT_EQ(ask<msg::msgc11902>(claim), kRefused);
    EXPECT_GT(state().decree_jifen(), points);
    EXPECT_EQ(state().office_jifen(), points) << "tasks don't change the points for the tier";
    EXPECT_EQ(state().finish_task_num(), 1);
}

TEST_F(DecreeRulesTest, TenTasksCanBeDoneEachDay) {
    constexpr int kOffers = 4;
    const auto accept = [this](int offer) {
        return ask<msg::msgc11915>("id: " + std::to_string(state().cur_mission(offer)));
    };
    for (int done = 0; done < 10; ++done) {
        // Uses the four offers in turn and refreshes them before the 5th and the 9th task. Two
        // refreshes are still free.
        if (done > 0 && done % kOffers == 0) ask<msg::msgc11913>();
        EXPECT_TRUE(has(accept(done % kOffers), "misson"));
        command("finish 17");
        const std::string task = std::to_string(state().cur_mission(done % kOffers));
        EXPECT_FALSE(has(ask<msg::msgc11902>("type: 17 id: " + task), "err_code"));
    }
    EXPECT_EQ(state().finish_task_num(), 10);
    // Only offers 0 and 1 have been used since the last refresh. Offer 2 is new, so the refusal
    // comes from the daily limit.
    EXPECT_EQ(accept(10 % kOffers), kNotMet);
    pass(86400);
    EXPECT_TRUE(has(accept(10 % kOffers), "misson"));
}

TEST_F(DecreeRulesTest, TaskExpiresAfterTwoHours) {
    const std::string task = "id: " + std::to_string(state().cur_mission(0));
    ask<msg::msgc11915>(task);
    // The two hours are over at exactly this second, so the command comes too late to finish the
    // task.
    pass(2 * 3600);
    command("finish 17");
    EXPECT_EQ(ask<msg::msgc11902>("type: 17 " + task), kRefused);
    // The player can accept another task instead.
    EXPECT_TRUE(has(ask<msg::msgc11915>("id: " + std::to_string(state().cur_mission(1))), "misson"));
}

TEST_F(DecreeRulesTest, FinishedTaskCountsWithoutClaim) {
    // Returns the points while the reward is still unclaimed. A later increase must therefore come
    // from the refresh or from the end of the activity.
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
    const int64_t first = now();
    for (int left = 4; left >= 0; --left) {
        EXPECT_EQ((get<msg::msgs11913, msg::msgc11913>().decreearg().left_times()), left);
        pass(60);
    }
    // This is exactly the sum of the five prices below. The sixth refresh fails for lack of
    // diamonds and isn't counted in `times`.
    setItems(Item::diamond, 4 * 50 + 100);
    for (const int price : {50, 50, 50, 50, 100}) {
        ask<msg::msgc11913>();
        EXPECT_EQ(gains(), fmt::format("元宝 -{}", price));
    }
    EXPECT_TRUE(has(ask<msg::msgc11913>(), "err_code"));
    EXPECT_EQ(state().times(), 5);
    EXPECT_EQ(state().refresh_time(), first) << "later refreshes must not delay the next free one";
    // Five minutes have passed since `first`. Another 6899 seconds make 7199, one less than two
    // hours, and the next second brings the free refresh.
    pass(2 * 3600 - 5 * 60 - 1);
    EXPECT_EQ(state().left_times(), 0);
    pass(1);
    EXPECT_EQ(state().left_times(), 1);
}

TEST_F(DecreeRulesTest, LostMatchesTakeNoPoints) {
    const auto pointsAfter = [this](const char* end) {
        ask<msg::msgc11204>();
        command(end);
        return state().decree_jifen();
    };
    setTier(player, kHighestTier);  // so that a victory brings no points for a new tier
    // Read after `setTier`, so it already contains the points for the tier. These remain when the
    // activity begins again, while the 30 of the victory are lost.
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
    EXPECT_EQ(gains(), "升星石 +30");
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 1001"), kRefused);
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 1002"), kRefused);
    // Raises the tier and lowers it again, so the reward can't depend on the current tier.
    for (const char* tier : {"tier 6", "tier 2"}) command(tier);
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 1002"), "reward_id: 1002") << "his highest tier brings 120 points";
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 2001"), kRefused);
    command("recharge 52");
    EXPECT_EQ(ask<msg::msgc11914>("reward_id: 2001"), "reward_id: 2001");
    EXPECT_EQ(gains(), "升星石 +50");
    const msg::msgdecreearg bought = state();
    EXPECT_EQ(bought.vip(), 1);
    EXPECT_EQ(std::vector(bought.rewardlist().begin(), bought.rewardlist().end()), (std::vector{1001, 1002, 2001}));
}

TEST_F(DecreeRulesTest, ProductInTableOpensBetterRewards) {
    OwnFiles files;
    // The group `$1` keeps the text before the number, so only the amount changes from 52 to 58.
    files.replace("tables/ArgConfig.json", R"((decree_recharge_money", "arg": )\[52\])", "$1[58]");
    command("recharge 52");
    EXPECT_EQ(state().vip(), 0);
    command("recharge 58");
    EXPECT_EQ(state().vip(), 1);
}
