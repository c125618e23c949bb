/*
 * Checks that the reward of a feature is refused before level 18, paid once at that level and
 * refused afterwards.
 */
#include "ServerTest.h"
#include "items/Items.h"

TEST_F(ServerTest, OpenedFeatureGivesRewardOnce) {
    const int64_t gold = countOf(player, Item::gold);
    EXPECT_EQ(ask<msg::msgc10216>("id: 2"), "err_code: 功能尚未开启");  // opens at level 18
    command("level 18");
    EXPECT_EQ(ask<msg::msgc10216>("id: 2"), "id: 2");
    EXPECT_EQ(ask<msg::msgc10216>("id: 2"), "err_code: 功能尚未开启");
    EXPECT_EQ(countOf(player, Item::gold), gold + 5000);
}
