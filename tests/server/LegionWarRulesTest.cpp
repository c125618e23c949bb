/*
 * Leads the player's legion from the sign-up through the grouping and the fight to the end of the
 * war, and in a second test through a week with too few sign-ups. Some states are requested and
 * others are read from messages that the server sends unasked, which last() finds in the player's
 * log.
 */
#include <algorithm>

#include "Commands.h"
#include "ServerTest.h"
#include "proto/Group1.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"

// The phases of the legion war in a week, as the server reports them.

namespace {

class LegionWarRulesTest : public ServerTest {
protected:
    void SetUp() override {
        command("post 5");
        command("war 1 2");
        RoleRule::runLogin(player);
    }
    // Returns the text of the last message with this name that the player received.
    std::string last(const std::string& name) const {
        // Names and texts are parallel lists. If the last match has index 3, rend() - found is 4,
        // and subtracting 1 gives 3 again.
        const auto found = std::find(player.names.rbegin(), player.names.rend(), name);
        return found == player.names.rend() ? "nothing"
                                            : player.texts[static_cast<size_t>(player.names.rend() - found) - 1];
    }
};

}  // namespace

TEST_F(LegionWarRulesTest, LegionJoinsWarWhenEnoughMembersSignUp) {
    EXPECT_EQ(last("msgs13518"), "times: 0 signupflag: 0");
    Player& other = meet("赵云", 40);
    Command::run(other, "post 5");
    EXPECT_EQ(ask<msg::msgc13518>(), "times: 1 signupflag: 1");
    EXPECT_EQ(ask<msg::msgc13518>(), "err_code: 您已经响应过了");
    EXPECT_EQ(askAs<msg::msgc13518>(other), "times: 2 signupflag: 1") << "both players are in the same legion";
    // Two sign-ups are not enough for the war yet.
    EXPECT_EQ(ask<msg::msgc13517>(), "fight_flag: 0");
    pass(4 * 3600);  // computer-controlled members respond when they are online
    EXPECT_EQ(ask<msg::msgc13517>(), "fight_flag: 1");

    command("war 1");
    EXPECT_EQ(last("msgs13519"), "can_fight: 1") << "the legion has no opponents yet";
    EXPECT_EQ(ask<msg::msgc13518>(), "err_code: 现在不是报名时间");
    // The groups are announced within these seconds, but the battlefield stays closed.
    pass(9);
    EXPECT_TRUE(has(last("msgs13519"), "can_fight: 2 group_list")) << last("msgs13519");
    EXPECT_EQ(ask<msg::msgc13000>(), "err_code: 您的军团现在不能进入战场");

    // The same command now leads on to the phase in which the map can be entered.
    command("war 1");
    EXPECT_TRUE(has(ask<msg::msgc13000>(), "map { id:"));
    command("war_out");
    pass(0);
    EXPECT_TRUE(has(last("msgs13519"), "can_fight: 3"));
    command("war 1");
    pass(0);
    EXPECT_TRUE(has(last("msgs13519"), "can_fight: 4"));
}

TEST_F(LegionWarRulesTest, LegionWithTooFewSignUpsMissesWar) {
    command("comrades 3");
    command("war 1 4");
    // Even if all members respond, a legion this small can't take part.
    EXPECT_EQ(ask<msg::msgc13517>(), "fight_flag: 0");
    EXPECT_EQ(ask<msg::msgc13000>(), "err_code: 您的军团现在不能进入战场");
    EXPECT_EQ(ask<msg::msgc12150>(), "id: 0 reward_state: 2") << "no pledge, because nobody can reach its goal";
    command("war 1 2");
    EXPECT_EQ(ask<msg::msgc13518>(), "times: 1 signupflag: 1") << "the sign-ups must be reset in a new week";
}
