/*
 * Checks two wheels and the items used for them: activity 37 is paid with diamonds, activity 43
 * with keys, item 240, which come from spending gold, and a recharge brings item 500. The tests
 * set the number of items first, so that the changes they compare are exact.
 */
#include "ServerTest.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"

TEST_F(ServerTest, WheelCostsDiamondsAfterFreeDraw) {
    command("level 20");
    command("activity 37 1");
    // This is exactly one single draw for 2,000 and one draw of type 2 for 9,500, so the request
    // after them must fail.
    setItems(Item::diamond, 11'500);
    const auto first = get<msg::msgs12032, msg::msgc12032>("activity_id: 37 type: 1");
    EXPECT_EQ(std::pair(first.free_draw_time(), first.reward_list_size()), std::pair(1, 1));
    EXPECT_EQ(spend(player, {{Item::diamond, 0}}), 0);
    ask<msg::msgc12032>("activity_id: 37 type: 1");
    EXPECT_TRUE(has(gains(), "元宝 -2000, "));
    EXPECT_TRUE(has(ask<msg::msgc12032>("activity_id: 37 type: 2"), "draw_time: 7 free_draw_time: 1"));
    EXPECT_TRUE(has(gains(), "元宝 -9500, "));
    EXPECT_EQ(ask<msg::msgc12032>("activity_id: 37 type: 2"), "err_code: 3");
    setItems(Item::diamond, 1'000'000);
    // Type 2 draws five times. Seven draws were made before, so these are numbers 8 to 12, and
    // index 2 is the tenth.
    EXPECT_EQ((get<msg::msgs12032, msg::msgc12032>("activity_id: 37 type: 2").reward_list(2)), 5)
        << "the tenth draw always wins the fifth prize";
    for (int i = 0; i < 17; ++i) {
        for (const auto drawn = get<msg::msgs12032, msg::msgc12032>("activity_id: 37 type: 2");
             const int place : drawn.reward_list())
            EXPECT_LE(place, 14) << "the wheel has 14 places";
    }
    // 12 + 17 × 5 makes 97 draws. Five more would pass the limit of 100, but three single ones
    // still fit.
    EXPECT_EQ(ask<msg::msgc12032>("activity_id: 37 type: 2"), "err_code: 今日剩余次数不足");
    for (const char* draws : {"draw_time: 98 ", "draw_time: 99 ", "draw_time: 100 "})
        EXPECT_TRUE(has(ask<msg::msgc12032>("activity_id: 37 type: 1"), draws));
    EXPECT_EQ(ask<msg::msgc12032>("activity_id: 37 type: 1"), "err_code: 今日剩余次数不足");
    pass(86400);
    // The counts of the day start again, while the total stays.
    EXPECT_TRUE(has(ask<msg::msgc12031>("activity_id: 37"), "draw_time: 0 free_draw_time: 0 all_draw_time: 100"));
}

TEST_F(ServerTest, SpendingGoldBringsWheelKeys) {
    command("level 20");
    command("activity 43 1");
    setItems(240, 0);
    EXPECT_TRUE(has(ask<msg::msgc12020>("activity_id: 43 type: 1"), "err_code: "));
    giveItems(player, {{Item::gold, 200'000}});
    // A key takes 50,000 gold coins, so this brings two, and the remaining 20,000 count towards
    // the third.
    EXPECT_EQ(spend(player, {{Item::gold, 120'000}}), 0);
    pass(1);
    EXPECT_EQ(countOf(player, 240), 2);
    EXPECT_TRUE(has(ask<msg::msgc12020>("activity_id: 43 type: 1"), "get_key_num: 2 buy_time: 1"));
    EXPECT_TRUE(has(gains(), "彩签 -1, "));
    EXPECT_EQ(spend(player, {{Item::gold, 30'000}}), 0);
    pass(1);
    EXPECT_EQ(countOf(player, 240), 2) << "150,000 gold coins bring three keys, and one was used";
    giveItems(player, {{Item::gold, 10'000'000}});
    EXPECT_EQ(spend(player, {{Item::gold, 10'000'000}}), 0);
    pass(1);
    // 10,150,000 gold coins would bring 203 keys without the limit.
    EXPECT_EQ(ask<msg::msgc12021>("activity_id: 43"), "activity_id: 43 get_key_num: 162 buy_time: 1")
        << "the limit of a day";
    EXPECT_EQ(countOf(player, 240), 162 - 1);
}

TEST_F(ServerTest, RechargeBringsWheelTickets) {
    command("level 20");
    setItems(500, 0);
    command("recharge 1");  // 6 yuan
    pass(1);
    EXPECT_EQ(countOf(player, 500), 0);
    command("recharge 2");  // 30 yuan more
    pass(1);
    pass(1);
    EXPECT_EQ(countOf(player, 500), 1);
}
