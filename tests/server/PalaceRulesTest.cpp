/*
 * Checks the palace, where the leaders of several rankings collect likes, and enough likes unlock
 * boxes with rewards. The tests read the rankings through `leader`, send likes and open boxes by
 * request, and move the clock past the end of a war to see leaders, likes and boxes change. Likes
 * from different players add up, while the one like per day is counted separately for each
 * ranking.
 */
#include <algorithm>

#include "ServerTest.h"
#include "legion/Legions.h"
#include "proto/Activity1.pb.h"

namespace {
class PalaceRulesTest : public ServerTest {
protected:
    // A like for a leader from another server is refused, so the player's server has to be set
    // before the first request.
    PalaceRulesTest() { player.role().serverId = 1003; }
    // `place` counts from 1, and the request type is three higher: leader(3) is liked with type 6,
    // leader(1) with type 4.
    auto leader(int place) { return get<msg::msgs12058, msg::msgc12058>().rank_list(place - 1); }
};
}  // namespace

TEST_F(PalaceRulesTest, LikesUnlockBoxesOnServerOfLeader) {
    const int likes = leader(3).support_value();
    EXPECT_EQ(leader(3).left_support_times(), 1);
    EXPECT_EQ(ask<msg::msgc12059>("type: 6"), "type: 6 support_value: " + std::to_string(likes + 1));
    EXPECT_EQ(leader(3).left_support_times(), 0);
    EXPECT_EQ(leader(3).support_value(), likes + 1);
    Player& other = meet("赵云");
    other.role().serverId = 1003;
    EXPECT_EQ(askAs<msg::msgc12059>(other, "type: 6"), "type: 6 support_value: " + std::to_string(likes + 2));
    EXPECT_EQ(leader(1).left_support_times(), 1) << "each ranking has its own like";
    EXPECT_EQ(ask<msg::msgc12059>("type: 6"), "err_code: 今日点赞次数已用完，请明天再来！")
        << "only one like per day is allowed";
    EXPECT_EQ(ask<msg::msgc12060>("type: 6 reward_id: 603"), "err_code: 尚未达到领取条件")
        << "there are too few likes for the box";
    command("until 7 19:00");
    // The sum of 400 likes from computer-controlled lords and the 2 sent above.
    EXPECT_EQ(leader(3).support_value(), 402) << "computer-controlled lords send up to 400 likes";
    EXPECT_EQ(ask<msg::msgc12060>("type: 5 reward_id: 603"), "err_code: 尚未达到领取条件")
        << "a box of another ranking";
    EXPECT_EQ(ask<msg::msgc12060>("type: 6 reward_id: 603"), "type: 6 reward_id: 603");
    EXPECT_EQ(gains(), "金币 +75000, 灵气丹 +100");
    EXPECT_EQ(ask<msg::msgc12060>("type: 6 reward_id: 603"), "err_code: 尚未达到领取条件");
    EXPECT_TRUE(has(ask<msg::msgc12058>(), "reward_list: 603"));
    EXPECT_EQ(ask<msg::msgc12059>("type: 4"), "err_code: 只能为本服的君主点赞")
        << "this leader belongs to another server";
    pass(86400);
    EXPECT_EQ(leader(3).left_support_times(), 1);
    EXPECT_FALSE(has(ask<msg::msgc12058>(), "reward_list")) << "the boxes start again with each war";
}

TEST_F(PalaceRulesTest, UnopenedBoxesAreMailedWhenNextWarEnds) {
    constexpr int kJade = 260;
    command("level 32");
    command("until 7 21:04");
    // Opens one box before the hour passes, so that the mail has to leave it out.
    ask<msg::msgc12060>("type: 6 reward_id: 603");
    EXPECT_EQ(lettersBrought("奖励补发", kJade), 0);
    pass(3600);
    EXPECT_EQ(lettersBrought("奖励补发", kJade), 80) << "from the two unopened boxes";
    pass(3600);
    // The sum must be unchanged after another hour.
    EXPECT_EQ(lettersBrought("奖励补发", kJade), 80);
}

TEST_F(PalaceRulesTest, BestPlayerOfRescueWarIsShownInPalace) {
    command("heroes 60 5");
    command("post 1");
    command("war 4 4");
    const int64_t before = leader(1).top_role().id();
    // Makes sure that the player isn't the leader already, or the check after the war would prove
    // nothing.
    EXPECT_NE(before, player.role().id);
    command("rescue_kills 90000");
    pass(6000);
    EXPECT_TRUE(player.hasReceived("id: 1064 num: 1")) << "the mail with the title is missing";
    EXPECT_EQ(leader(1).top_role().id(), player.role().id);
    EXPECT_EQ(leader(1).top_role().value(), 90000);
    EXPECT_LT(leader(1).support_value(), 10) << "the likes of a new leader must start at 0";
    EXPECT_EQ(leader(1).top_role().name(), player.role().info.name());
    EXPECT_EQ(leader(1).top_role().group_name(), legionOf(player)->name);
    EXPECT_EQ(leader(1).top_role().server_id(), 1003);
    command("until 1 3:10");  // the fighting began seven hours ago, and each hour brings seven likes
    EXPECT_EQ(leader(1).support_value(), 49);
    // Box 401 is refused at 49 likes and opens at 50, so the player's own like makes the
    // difference.
    EXPECT_EQ(ask<msg::msgc12060>("type: 4 reward_id: 401"), "err_code: 尚未达到领取条件");
    EXPECT_EQ(ask<msg::msgc12059>("type: 4"), "type: 4 support_value: 50");
    EXPECT_EQ(ask<msg::msgc12060>("type: 4 reward_id: 401"), "type: 4 reward_id: 401");
    EXPECT_EQ(gains(), "金币 +50000, 精炼石 +30, 灵气丹 +30");
    pass(7 * 86400.0);
    EXPECT_NE(leader(1).top_role().id(), player.role().id) << "the next war must have a new leader";
}
