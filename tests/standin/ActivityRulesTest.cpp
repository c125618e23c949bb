/*
 * Asks for rewards of activities and compares the exact text of the replies. A reward is refused
 * below its level, paid at it and refused again afterwards, and a day's recharges fall back to 0
 * with the next day while activity 4 keeps its sum.
 */
#include "StandinTest.h"
#include "proto/Activity.pb.h"
#include "proto/Player.pb.h"

TEST_F(StandinTest, ActivitiesPayWhatIsReachedOnce) {
    constexpr const char* kRefused = "err_code: 10712";
    command("level 9");
    EXPECT_EQ(ask<msg::msgc12004>("type: 5 id: 2 activity_id: 6"), kRefused);
    command("level 10");
    EXPECT_EQ(ask<msg::msgc12004>("type: 5 id: 2 activity_id: 6"), "type: 5 id: 2 activity_id: 6");
    EXPECT_EQ(ask<msg::msgc12004>("type: 5 id: 2 activity_id: 6"), kRefused);
    EXPECT_EQ(ask<msg::msgc12006>("activity_id: 6"), "reward_list: 2 activity_id: 6");
    // Rows of other activities, and activities that aren't played here.
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 5"), kRefused);
    EXPECT_EQ(ask<msg::msgc12004>("id: 1 activity_id: 7"), kRefused);
}

TEST_F(StandinTest, MidnightClearsTheRechargesOfTheDay) {
    command("recharge 2");
    EXPECT_EQ(ask<msg::msgc12003>("activity_id: 5"), "pay_num: 30 activity_id: 5");
    EXPECT_EQ(ask<msg::msgc12007>("activity_id: 8"), "recharge_role_num: 10 recharge_price: 30 activity_id: 8");
    ask<msg::msgc12004>("id: 6 activity_id: 5");
    // A whole day crosses midnight just once, whatever the hour at which the test begins.
    pass(86400);
    EXPECT_EQ(ask<msg::msgc12003>("activity_id: 5"), "pay_num: 0 activity_id: 5");
    EXPECT_EQ(ask<msg::msgc12003>("activity_id: 4"), "pay_num: 30 activity_id: 4");
}
