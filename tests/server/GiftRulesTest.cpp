/*
 * Checks rewards that depend on days, payments or spending: signing in, login days, recharges,
 * free gifts and shared goals. The usual pattern is to claim too early, meet the condition, claim,
 * and claim again to see the refusal. pass() opens the next day, and command() makes a payment or
 * sets up an activity. gains() is compared with the changes of the latest request alone, so it has
 * to be read before the next successful claim.
 */
#include <fmt/format.h>

#include <algorithm>

#include "ServerTest.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"

namespace {
constexpr const char* kRefused = "err_code: 尚未达到领取条件";
constexpr int kDay = 86400;
}  // namespace

TEST_F(ServerTest, SigningInPaysOncePerDayAndGivesBoxAfterWeek) {
    for (int day = 1; day <= 7; ++day) {
        EXPECT_TRUE(has(ask<msg::msgc12025>("activity_id: 29"), "have_reward: true")) << day;
        EXPECT_EQ(ask<msg::msgc12026>("activity_id: 29"), "activity_id: 29") << day;
        // The box comes on top of the daily 100 on day 7, not instead of it.
        EXPECT_EQ(gains(), day < 7 ? "招募令 +100" : "招募令 +100, 龙泉剑 +1, 鱼鳞袍 +1, 大宛马 +1") << day;
        EXPECT_EQ(ask<msg::msgc12026>("activity_id: 29"), kRefused) << day;
        EXPECT_TRUE(has(ask<msg::msgc12025>("activity_id: 29"), "have_reward: false")) << day;
        pass(kDay);
    }
    // The loop has already passed 7 days, so these 23 complete the round of 30.
    pass(23.0 * kDay);
    // The whole reply is compared, so a field still filled from the old round would make this
    // fail.
    EXPECT_EQ(ask<msg::msgc12025>("activity_id: 29"), "activity_id: 29 have_reward: true")
        << "a new round begins after 30 days";
}

TEST_F(ServerTest, LoginRewardsOpenDayByDay) {
    const auto take = [this](int day) {
        // A successful claim is answered with the text of the request. The id must therefore stand
        // before activity_id, as in the reply, or the comparison in take() would fail.
        const std::string request = "id: " + std::to_string(day) + " activity_id: 2";
        return ask<msg::msgc12004>(request) == request;
    };
    command("activity 2 1");
    for (int day = 1; day <= 2; ++day) {
        // Tomorrow's reward is tried first, while today's is still open, to show that it waits for
        // its day.
        EXPECT_FALSE(take(day + 1));
        EXPECT_TRUE(take(day));
        EXPECT_EQ(gains(), day == 1 ? "金币 +20000" : "招募令 +50");
        EXPECT_TRUE(has(ask<msg::msgc12001>("activity_id: 2"), fmt::format("days: {} reward_list: 1 ", day)));
        pass(kDay);
    }
}

TEST_F(ServerTest, FirstRechargeIsRewardedOnThreeDays) {
    const auto take = [this](int id) { return ask<msg::msgc12004>(fmt::format("id: {} activity_id: 1", id)); };
    // The payments add up: 8 + 1 = 9 yuan is one short of the first tier, and the third payment
    // makes it exactly 10.
    command("recharge 60");  // 8 yuan
    command("recharge 58");  // 1 yuan
    EXPECT_EQ(take(101), kRefused) << "the first tier needs 10 yuan";
    command("recharge 58");
    // Kept before the clock moves, because the reply of the next day must still name the time of
    // the payment.
    const int64_t paid = now();
    EXPECT_EQ(take(101), "id: 101 activity_id: 1");
    EXPECT_EQ(take(102), kRefused);
    pass(kDay);
    EXPECT_EQ(take(102), "id: 102 activity_id: 1");
    EXPECT_EQ(gains(), "金币 +300000, 升星石 +500");
    EXPECT_EQ(take(103), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc12000>("activity_id: 1"),
                    fmt::format("pay_list {{ pay_id: 1 pay_time: {} }} reward_list: 101 reward_list: 102 ", paid)));
}

TEST_F(ServerTest, FreeGiftReturnsNextDay) {
    for (int day = 1; day <= 2; ++day) {
        ask<msg::msgc11911>();
        EXPECT_EQ(gains(), "金币 +10000, 元宝 +50");
        EXPECT_EQ(ask<msg::msgc11911>(), kRefused);
        EXPECT_TRUE(has(ask<msg::msgc11900>("type: 15"), "day_reward: 1"));
        pass(kDay);
    }
}

TEST_F(ServerTest, VisitToPhoneCardShopIsRewardedOnce) {
    ask<msg::msgc10217>("operate: 1");
    // Before the visit, the request must give nothing; it must not use up the reward either, since
    // the claim after the visit succeeds.
    EXPECT_EQ(gains(), "");
    command("phone_shop");
    EXPECT_EQ(ask<msg::msgc10217>("operate: 1"), "is_click: 1 is_received: 1");
    EXPECT_EQ(gains(), "强化石 +10");
    ask<msg::msgc10217>("operate: 1");
    EXPECT_EQ(gains(), "");
}

TEST_F(ServerTest, SingleRechargeRewardIgnoresSumOfDay) {
    command("activity 20 1");
    command("recharge 9");
    EXPECT_EQ(ask<msg::msgc12019>("activity_id: 20"), kRefused);
    command("recharge 6");  // 328 yuan
    command("recharge 1");  // a smaller payment changes nothing
    // On the day itself total_pay stays 0, and cur_pay is the largest single payment, 328. The
    // next day shows a total_pay of 394, which is 328 plus 66 for the two smaller payments.
    const std::string today = "activity_id: 20 total_pay: 0 task_pay: 328 cur_pay: 328 ";
    EXPECT_EQ(ask<msg::msgc12018>("activity_id: 20"), today + "reward: false days: 1");
    EXPECT_EQ(ask<msg::msgc12019>("activity_id: 20"), "activity_id: 20");
    EXPECT_EQ(gains(), "金币 +300000, 升星石 +50, 洗炼石 +200, 红将卡包 +1");
    EXPECT_EQ(ask<msg::msgc12019>("activity_id: 20"), kRefused);
    EXPECT_EQ(ask<msg::msgc12018>("activity_id: 20"), today + "reward: true days: 1");
    pass(kDay);
    // The new day asks for a higher payment, 648, and starts with cur_pay 0, so yesterday's 328
    // doesn't count towards it.
    EXPECT_EQ(ask<msg::msgc12018>("activity_id: 20"),
              "activity_id: 20 total_pay: 394 task_pay: 648 cur_pay: 0 reward: false days: 2");
    command("recharge 11");  // 648 yuan
    ask<msg::msgc12019>("activity_id: 20");
    EXPECT_EQ(gains(), "金币 +500000, 升星石 +200, 洗炼石 +400, 红将卡包 +1");
}

TEST_F(ServerTest, RechargeDaysAreRewardedInOrder) {
    command("activity 31 1");
    command("recharge 1");
    pass(2 * kDay);
    command("recharge 1");
    // He paid on days 1 and 3 and skipped day 2. The reward ids count paid days, not calendar
    // days, so ids 1 and 2 are open now and id 3 needs another payment.
    EXPECT_TRUE(has(ask<msg::msgc12029>("activity_id: 31"), "activity_day: 3 day: 1 day: 3"));
    // Two paid days would be enough for id 2, but id 1 has to be taken first.
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 31 id: 2"), kRefused);
    for (const std::string request : {"id: 1 activity_id: 31", "id: 2 activity_id: 31"})
        EXPECT_EQ(ask<msg::msgc12004>(request), request);
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 31 id: 3"), kRefused);
    pass(kDay);
    command("recharge 1");
    ask<msg::msgc12004>("activity_id: 31 id: 3");
    EXPECT_EQ(gains(), "升星石 +30, 万能碎片 +20, 每日锦匣 +1, 武将卡包 +2") << "the third day has a second reward";
}

TEST_F(ServerTest, SharedSpendingGoalPaysEachPlayerOnce) {
    command("activity 36 1");
    EXPECT_EQ(ask<msg::msgc12004>("id: 7 activity_id: 36"), kRefused);
    pass(3 * kDay);
    // Nothing has been spent in this test so far, so the claim doesn't rest on spending made here
    // by the player.
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 36"), "id: 1 activity_id: 36");
    EXPECT_EQ(gains(), "金币 +50000, 招募令 +40");
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 36"), kRefused);
    const auto state = [this] { return get<msg::msgs12030, msg::msgc12030>("activity_id: 36"); };
    // A copy from before the purchase. Both totals are compared by their rise of 100, because
    // their starting values aren't fixed here.
    const auto before = state();
    EXPECT_EQ(spend(player, {{Item::diamond, 100}}), 0);
    EXPECT_EQ(state().personal_consumption(), before.personal_consumption() + 100);
    EXPECT_EQ(state().all_consumption(), before.all_consumption() + 100);
}

TEST_F(ServerTest, SpendingPutsPlayerIntoSpendingRanking) {
    giveItems(player, {{Item::diamond, 1'300'000}});
    // Owning the diamonds must not count; they enter the ranking when they are spent.
    EXPECT_FALSE(has(ask<msg::msgc12052>("activity_id: 66"), "value: 1300000"));
    EXPECT_EQ(spend(player, {{Item::diamond, 1'300'000}}), 0);
    EXPECT_TRUE(has(ask<msg::msgc12052>("activity_id: 66"), "self_consumption: 1300000 info_list { rank: 1"));
    EXPECT_TRUE(has(ask<msg::msgc12051>("activity_id: 68"), "name"));
}
