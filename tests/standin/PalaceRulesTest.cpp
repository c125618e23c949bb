/*
 * Asks for the server's box before and after the like that fills it. The lord's like takes type 4
 * from 149 to 150, which opens reward 402 for one claim, and a second like or claim is refused.
 */
#include "StandinTest.h"
#include "proto/Activity1.pb.h"

using PalaceRulesTest = StandinTest;

TEST_F(PalaceRulesTest, OneLikeADayFillsTheServersBox) {
    EXPECT_EQ(ask<msg::msgc12060>("type: 4 reward_id: 402"), "err_code: 10712") << "149 of 150";
    EXPECT_EQ(ask<msg::msgc12059>("type: 4"), "type: 4 support_value: 150");
    EXPECT_EQ(ask<msg::msgc12059>("type: 4"), "err_code: 12059");
    EXPECT_EQ(ask<msg::msgc12060>("type: 4 reward_id: 402"), "type: 4 reward_id: 402");
    EXPECT_EQ(ask<msg::msgc12060>("type: 4 reward_id: 402"), "err_code: 10712");
    EXPECT_EQ(ask<msg::msgc12059>("type: 6"), "err_code: 12060") << "he is of another server";
    EXPECT_TRUE(has(ask<msg::msgc12058>(), "reward_list: 402"));
}
