/*
 * Checks how activities pay rewards, count tasks, exchange tokens and react to payments. A test
 * brings the player into a state with command(), giveItems() or setItems(), sends a request with
 * ask() or get(), and compares the reply as text. gains() then tells what the last request gave or
 * took. Time is moved with pass(), while a command such as "activity 70 2" puts activity 70 on its
 * second day. Rewards are tried again after a claim, because a second payment is the main thing to
 * prevent.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "account/Recharge.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"

TEST_F(ServerTest, ActivityRewardsArePaidOnceWhenReached) {
    constexpr const char* kRefused = "err_code: 尚未达到领取条件";
    command("level 9");
    // Level 9 is just below the condition and level 10 just meets it, so both sides of the limit
    // are covered. A granted request is answered with its own fields.
    EXPECT_EQ(ask<msg::msgc12004>("type: 5 id: 2 activity_id: 6"), kRefused);
    command("level 10");
    EXPECT_EQ(ask<msg::msgc12004>("type: 5 id: 2 activity_id: 6"), "type: 5 id: 2 activity_id: 6");
    EXPECT_EQ(gains(), "金币 +50000, 招募令 +50");
    // The condition is still met, so this refusal comes from the earlier claim.
    EXPECT_EQ(ask<msg::msgc12004>("type: 5 id: 2 activity_id: 6"), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc12006>("activity_id: 6"), "reward_list: 2 activity_id: 6"));
    // A row of another activity, and a row whose condition isn't met.
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 5"), kRefused);
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 7"), kRefused);
    // This reward is for the sixth tier.
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 13"), kRefused);
    // The lower tier is set last, so a rule that looked at the latest tier alone would refuse the
    // reward.
    for (const char* tier : {"tier 6", "tier 2"}) command(tier);
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 13"), "id: 1 activity_id: 13") << "the highest tier counts";
    EXPECT_TRUE(has(ask<msg::msgc12012>("activity_id: 13"), "reward_list: 1"));
}

TEST_F(ServerTest, DailyRechargesAreResetAtMidnight) {
    const auto payers = [this] { return get<msg::msgs12007, msg::msgc12007>("activity_id: 8").recharge_role_num(); };
    // The number includes payers other than this player and changes with the time of day, so the
    // test compares it with its own starting value.
    const int others = payers();
    // This purchase costs 30 yuan, as the two replies below show.
    command("recharge 2");
    EXPECT_TRUE(has(ask<msg::msgc12003>("activity_id: 5"), "pay_num: 30 "));
    EXPECT_TRUE(has(ask<msg::msgc12007>("activity_id: 8"), "recharge_price: 30 "));
    EXPECT_EQ(payers(), others + 1);
    EXPECT_EQ(ask<msg::msgc12004>("id: 8 activity_id: 5"), "err_code: 尚未达到领取条件");  // requires 98 yuan
    ask<msg::msgc12004>("id: 7 activity_id: 5");
    EXPECT_EQ(gains(), "金币 +80000, 升星石 +10, 强化石 +30");
    // One day later the daily sum of activity 5 is 0 again, while activity 4 keeps its 30 yuan.
    pass(86400);
    EXPECT_TRUE(has(ask<msg::msgc12003>("activity_id: 5"), "pay_num: 0 "));
    EXPECT_TRUE(has(ask<msg::msgc12003>("activity_id: 4"), "pay_num: 30 "));
}

TEST_F(ServerTest, NumberOfPayersGrowsDuringTheDay) {
    const auto payers = [this] { return get<msg::msgs12007, msg::msgc12007>("activity_id: 8").recharge_role_num(); };
    // Moves the clock to the next midnight. At 10:00, 36000 seconds of the day are over, and 86400
    // - 36000 = 50400 seconds pass.
    pass(static_cast<double>(serverMidnight(now()) + 86400 - now()));
    EXPECT_LT(payers(), 5);
    // This stops 400 seconds before the following midnight, so the number still belongs to the
    // same day.
    pass(86000);
    EXPECT_GE(payers(), 25);
}

TEST_F(ServerTest, LevelRaceRewardsAreRefusedWithoutFreePlaces) {
    command("level 32");
    command("activity 23 1");
    // Returns the error reply, or an empty string if the reward was paid.
    const auto refusal = [this](int row) {
        const std::string request = "id: " + std::to_string(row) + " activity_id: 23";
        const std::string reply = ask<msg::msgc12004>(request);
        return has(reply, "err_code") ? reply : std::string();
    };
    EXPECT_EQ(refusal(3), "");
    EXPECT_EQ(gains(), "升星石 +100, 万能碎片 +30, 武将卡包 +1");
    EXPECT_EQ(refusal(3), "err_code: 尚未达到领取条件");
    EXPECT_EQ(refusal(4), "err_code: 尚未达到领取条件");  // requires level 40
    command("race_full 4");
    const auto state = get<msg::msgs12022, msg::msgc12022>("activity_id: 23");
    EXPECT_EQ(state.reward_index(2).num(), state.reward_num(2).num());
    // The server has already told the player his place for this level. The place stays reserved for him, even when
    // other lords have taken the last ones.
    command("race_full 2");
    // The whole entry is compared with its earlier text, so any change of the reserved place would
    // show.
    EXPECT_TRUE(has(ask<msg::msgc12022>("activity_id: 23"), state.reward_index(1).ShortDebugString()));
    EXPECT_EQ(refusal(2), "");
    command("level 40");
    EXPECT_EQ((get<msg::msgs12022, msg::msgc12022>("activity_id: 23").reward_index_size()), 3);
    // The same row was refused above for the level. At level 40 the condition is met, and the
    // missing place is the reason that remains.
    EXPECT_EQ(refusal(4), "err_code: 名额已满");
    EXPECT_EQ(received().front(), "msgs12022") << "the player must see that all places are taken";
    // Unclaimed rewards are sent by mail.
    for (int day = 0; day < 7; ++day) pass(86400);
    const auto isIts = [](const msg::msgmail& letter) { return has(letter.text(), "冲级争先"); };
    // There must be exactly one such letter, even though more than one row exists. The filter
    // leaves out letters with the same title about other things.
    EXPECT_EQ(std::ranges::count_if(letters("奖励补发"), isIts), 1);
}

TEST_F(ServerTest, ActivityTasksCountOnlyDuringTheirActivity) {
    constexpr const char* kRefused = "err_code: 尚未达到领取条件";
    // An activity that hasn't begun isn't in the list, and its rewards are refused.
    EXPECT_FALSE(has(ask<msg::msgc12009>(), "activity_id: 57 "));
    EXPECT_EQ(ask<msg::msgc12004>("type: 8 id: 57012 activity_id: 57"), kRefused);
    // The diamonds are spent while activity 70 hasn't begun, and the first task check below still
    // has to show 0.
    giveItems(player, {{Item::diamond, 10'000}});
    EXPECT_EQ(spend(player, {{Item::diamond, 1000}}), 0);
    command("activity 70 2");
    // On the second day, the activity began at yesterday's midnight. It lasts seven days, and its
    // end is the last second of the seventh, hence the - 1 below. The doubled brace in the format
    // stands for a single one.
    const int64_t begin = serverMidnight(now()) - kDaySeconds;
    EXPECT_TRUE(has(ask<msg::msgc12009>(), fmt::format("activity_id: 70 start_time: {} end_time: {} start_level: 12 }}",
                                                       begin, begin + 7 * kDaySeconds - 1)));
    // Diamonds that were spent before the activity don't count.
    EXPECT_TRUE(has(ask<msg::msgc12008>("activity_id: 70"), "task_list { id: 70001 num: 0 }"));
    EXPECT_EQ(spend(player, {{Item::diamond, 1000}}), 0);
    // Nobody has asked for this message: spending the diamonds sends the progress by itself.
    EXPECT_TRUE(has(player.texts.back(), "progress_list { type: 4 id: 70001 num: 1000 state: 1 }"));
    EXPECT_EQ(ask<msg::msgc12004>("type: 8 id: 70001 activity_id: 70"), "type: 8 id: 70001 activity_id: 70");
    EXPECT_EQ(gains(), "升星石 +50");
    EXPECT_EQ(ask<msg::msgc12004>("type: 8 id: 70001 activity_id: 70"), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc12008>("activity_id: 70"), "reward_list: 70001 complete_list: 70001"));
    // The activity begins again.
    command("activity 70 1");
    // A new start clears the completed tasks, so the reward from the previous run doesn't block
    // the new one.
    EXPECT_FALSE(has(ask<msg::msgc12008>("activity_id: 70"), "complete_list"));
}

TEST_F(ServerTest, DailyTasksArePaidOnlyOnTheirDay) {
    constexpr const char* kRefused = "err_code: 尚未达到领取条件";
    command("activity 71 2");
    command("recharge 1");
    // The payment was made on day 2. The tasks of the other days stay refused, although a payment
    // exists.
    for (const char* id : {"71011", "71031"}) {
        EXPECT_EQ(ask<msg::msgc12004>("type: 8 activity_id: 71 id: " + std::string(id)), kRefused) << id;
    }
    EXPECT_EQ(ask<msg::msgc12004>("type: 8 activity_id: 71 id: 71021"), "type: 8 id: 71021 activity_id: 71");
    EXPECT_EQ(gains(), "金币 +50000");
    // This purchase costs 648 yuan. Together with the 6 yuan of the first one, the task shows 654.
    command("recharge 11");
    // The sum of both payments.
    EXPECT_TRUE(has(ask<msg::msgc12008>("activity_id: 71"), "task_list { id: 71021 num: 654 }"));
    pass(86400);
    EXPECT_EQ(ask<msg::msgc12004>("type: 8 activity_id: 71 id: 71031"), kRefused);  // no payment on this day
}

TEST_F(ServerTest, PurchasesBringDiamondsWithBonus) {
    const auto buy = [this](int id) {
        // Only the difference counts, so the diamonds from earlier purchases don't disturb the
        // result.
        const int64_t diamonds = countOf(player, Item::diamond);
        command("recharge " + std::to_string(id));
        return countOf(player, Item::diamond) - diamonds;
    };
    // The pack has 600 diamonds and a bonus of 600, and the first purchase triples both: 3 * 1200
    // = 3600, the number in the message below. The second purchase brings 1200.
    EXPECT_EQ(buy(1), 3 * (600 + 600));  // the first purchase of this pack
    EXPECT_TRUE(player.hasReceived("id: 1 buy_diamondNum: 3600 total_recharge_num: 6 "));
    EXPECT_EQ(buy(1), 600 + 600);
    EXPECT_EQ(buy(8), 0);  // a membership card
    EXPECT_EQ(buy(11), 3 * (64800 + 8000));
    EXPECT_EQ(buy(11), 64800 + 8000);
    // This is the first purchase of the pack, and a rebate is available, too. Each of them triples the diamonds, but
    // both together don't triple them twice.
    EXPECT_EQ(buy(3), 3 * (6800 + 600));
    // The two sums differ by the membership card: 1376 yuan without it, and 1406 with its 30 yuan.
    EXPECT_EQ(player.role().info.total_recharge_num(), 6 + 6 + 648 + 648 + 68);
    EXPECT_EQ(yuanPaidSince(player), 6 + 6 + 30 + 648 + 648 + 68);
    EXPECT_EQ(command("recharge 9999"), "err_code: 没有这个命令");
}

TEST_F(ServerTest, ActivityExchangesCostTokensAndOpenDayByDay) {
    constexpr const char* kRefused = "err_code: 尚未达到条件";
    command("activity 9 2");
    EXPECT_TRUE(has(ask<msg::msgc12014>("activity_id: 9 id: 1"), "err_code"));  // the player has no tokens
    // One exchange costs 10 of these 100 tokens. The second try therefore fails because of the
    // limit on exchanges, not for lack of tokens.
    giveItems(player, {{9181, 100}});
    EXPECT_TRUE(has(ask<msg::msgc12014>("activity_id: 9 id: 1"), "time: 1"));
    EXPECT_EQ(gains(), "虎符 -10, 招募令 +100");
    EXPECT_EQ(ask<msg::msgc12014>("activity_id: 9 id: 1"), kRefused);
    EXPECT_EQ(ask<msg::msgc12014>("activity_id: 9 id: 3"), kRefused);  // available tomorrow
    EXPECT_TRUE(has(ask<msg::msgc12008>("activity_id: 9"), "exchange_list { id: 1 num: 1 }"));
    // The player gets exactly the price of this exchange, which belongs to another activity with
    // its own list.
    setItems(177, 100);
    ask<msg::msgc12014>("activity_id: 14 id: 2");
    EXPECT_EQ(gains(), "名将符 -100, 小乔 +1");
    EXPECT_TRUE(has(ask<msg::msgc12013>("activity_id: 14"), "exchange_list { id: 2 num: 1 }"));
    pass(6 * 86400);
    // The player gets tokens again, so that a lack of them can't be the reason for the refusal.
    giveItems(player, {{9181, 100}});
    EXPECT_EQ(ask<msg::msgc12014>("activity_id: 9 id: 3"), kRefused) << "the activity has ended";
}

TEST_F(ServerTest, UnlockedBundleCanBeClaimedOncePerDayIncludingMissedDays) {
    constexpr const char* kRefused = "err_code: 尚未达到领取条件";
    constexpr const char* kNotMet = "err_code: 尚未达到条件";
    command("activity 53 3");
    // Request 12043 claims a bundle and 12042 unlocks it. A claim before the unlocking is refused.
    EXPECT_EQ(ask<msg::msgc12043>("activity_id: 53 reward_id: 3"), kRefused);
    EXPECT_EQ(ask<msg::msgc12042>("activity_id: 53 reward_id: 6"), kNotMet);  // available after a recharge
    EXPECT_FALSE(has(ask<msg::msgc12042>("activity_id: 53 reward_id: 3"), "err_code"));
    EXPECT_EQ(gains(), "元宝 -100");
    // A bundle that is already unlocked can't be bought a second time.
    EXPECT_EQ(ask<msg::msgc12042>("activity_id: 53 reward_id: 3"), kNotMet);
    // The reply has two parallel lists, one with ids and one with the claims left, so the position
    // of the id gives the number. A bundle without claims left isn't in the lists, which counts as
    // 0.
    const auto claimsLeft = [this] {
        const auto state = get<msg::msgs12041, msg::msgc12041>();
        for (int i = 0; i < state.reward_id_list_size(); ++i) {
            if (state.reward_id_list(i) == 3) return state.reward_times_list(i);
        }
        return 0;
    };
    // On day 3 there are claims for today and the two missed days, so the count goes 3, 2, 1.
    for (int left = 3; left > 0; --left) {
        EXPECT_EQ(claimsLeft(), left);
        EXPECT_EQ(ask<msg::msgc12043>("activity_id: 53 reward_id: 3"), "reward_id: 3");
    }
    EXPECT_EQ(gains(), "招募令 +40, 强化石 +20");
    EXPECT_EQ(ask<msg::msgc12043>("activity_id: 53 reward_id: 3"), kRefused);
    // The payment of 30 yuan unlocks bundle 6 without a request. One of its three claims is then
    // used, and 2 remain.
    command("recharge 2");
    EXPECT_EQ(ask<msg::msgc12043>("activity_id: 53 reward_id: 6"), "reward_id: 6");
    // Bundle 3 is still listed as unlocked, but it is missing from the claims because all three
    // are used.
    EXPECT_EQ(ask<msg::msgc12041>(),
              "activity_id: 53 ulock_list: 1 ulock_list: 2 ulock_list: 3 ulock_list: 6 "
              "reward_id_list: 1 reward_id_list: 2 reward_id_list: 6 "
              "reward_times_list: 3 reward_times_list: 3 reward_times_list: 2 recharge_num: 30");
}

TEST_F(ServerTest, SpringBlessingsOpenGifts) {
    command("activity 54 1");
    setItems(9003, 2);
    // The reward is refused until a blessing has been made.
    EXPECT_EQ(ask<msg::msgc12046>("reward_id: 1"), "err_code: 尚未达到领取条件");
    ask<msg::msgc12045>();
    EXPECT_EQ(gains(), "福字 -1");
    ask<msg::msgc12046>("reward_id: 1");
    EXPECT_EQ(gains(), "金币 +30000");
    // A single blessing brought the value to 10, which was enough for reward 1. It used one of the
    // two items.
    EXPECT_EQ(ask<msg::msgc12044>(), "activity_id: 54 current_bless: 10 reward_id_list: 1");
}

TEST_F(ServerTest, SecondWeekRewardsRequireTokens) {
    constexpr const char* kRefused = "err_code: 尚未达到领取条件";
    command("activity 58 2");
    command("recharge 2");
    // The payment alone isn't enough. The reward also requires the tokens that are given next.
    EXPECT_EQ(ask<msg::msgc12049>("reward_id: 2"), kRefused);
    giveItems(player, {{277, 10}, {278, 20}});
    EXPECT_EQ(ask<msg::msgc12049>("reward_id: 2"), "reward_id: 2");
    EXPECT_EQ(gains(), "招募令 +60, 狂欢锦球 +10");
    EXPECT_EQ(ask<msg::msgc12049>("reward_id: 2"), kRefused);
    // The player had 20 of these tokens and got 10 with reward 2. This exchange costs 20, so 10
    // are left for the next one, and the try after that fails.
    EXPECT_EQ(ask<msg::msgc12050>("exchange_id: 3"), "exchange_id: 3");
    EXPECT_EQ(gains(), "狂欢锦球 -20, 招募令 +40");
    EXPECT_TRUE(has(ask<msg::msgc12050>("exchange_id: 1"), "exchange_id: 1"));  // paid with the tokens from reward 2
    EXPECT_TRUE(has(ask<msg::msgc12050>("exchange_id: 1"), "err_code"));
    // On the second of seven days, seven computer-controlled lords have more than ten tokens.
    EXPECT_EQ(ask<msg::msgc12048>(),
              "reward_list: 2 exchange_id_list: 1 exchange_id_list: 3 exchange_count_list: 1 exchange_count_list: 1 "
              "recharge_price: 30 happy_rank: 8");
    EXPECT_EQ(ask<msg::msgc12051>("activity_id: 5701"), "err_code: 1");
}
