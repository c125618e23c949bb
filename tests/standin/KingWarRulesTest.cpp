/*
 * Plays the forming of the teams and the fight after it, by sending requests and letting seconds
 * pass. The fixture logs in and moves the war on with "war 2" until teams can be joined, which is
 * where the tests begin. They then compare the answers, and look in told() for the names of
 * messages that came unasked.
 */
#include <algorithm>

#include "StandinTest.h"
#include "legion/Legions.h"
#include "proto/KingWarSignUp.pb.h"

namespace {

// The teams form.
class KingWarRulesTest : public StandinTest {
protected:
    KingWarRulesTest() {
        RoleRule::runLogin(player);
        // Asking for team 99 is a probe: the loop stops at the first phase that answers with
        // 13523. The limit of six steps ends it even if no phase does.
        for (int phase = 0; phase < 6 && !has(ask<msg::msgc13522>("team_id: 99"), "13523"); ++phase) command("war 2");
    }
};

}  // namespace

TEST_F(KingWarRulesTest, SomeLeadersTakeWhoAsks) {
    ask<msg::msgc13522>("team_id: 2");
    pass(5);
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 1"), "err_code: 13523") << "it is full";
    // Team 2 was asked five seconds ago and hasn't answered, so its request is still listed beside
    // the new one.
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 3"), "request_teamid_list: 2 request_teamid_list: 3");
    // Three seconds after being asked, team 3 takes him. From then on a request to another team is
    // refused with 13522.
    pass(3);
    EXPECT_EQ(told().back(), "msgs13526");
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 5"), "err_code: 13522");
    EXPECT_TRUE(has(ask<msg::msgc13520>(), " team_id: 3"));
}

TEST_F(KingWarRulesTest, ALeaderHasThreeSeats) {
    EXPECT_EQ(ask<msg::msgc13524>("firend_id: 17"), "err_code: 13525") << "he leads none";
    command("lead 1");
    EXPECT_TRUE(has(ask<msg::msgc13520>(), "request_list"));
    ask<msg::msgc13524>("firend_id: 17");
    ask<msg::msgc13524>("firend_id: 18");
    ask<msg::msgc13524>("firend_id: 19");
    pass(3);
    // The leader and two friends, 17 and 18, fill the three seats. The third request finds no
    // room, and neither does a fourth friend.
    EXPECT_EQ(ask<msg::msgc13524>("firend_id: 20"), "err_code: 13523") << "the first two came";
    EXPECT_TRUE(has(ask<msg::msgc13527>("role_id: 18"), "role_id: 18"));
    // He was sent away by the request before, so there is nobody left to remove.
    EXPECT_EQ(ask<msg::msgc13527>("role_id: 18"), "err_code: 13525");
    command("war 2");
    EXPECT_EQ(ask<msg::msgc13524>("firend_id: 20"), "err_code: 13521") << "the teams stand";
    EXPECT_EQ(ask<msg::msgc13527>("role_id: 17"), "err_code: 13521");
}

TEST_F(KingWarRulesTest, ItIsDecidedTwoMinutesIntoTheFight) {
    command("lead 1");
    command("war 2");
    EXPECT_EQ(ask<msg::msgc13528>(), "err_code: 13521");
    command("war 2");
    EXPECT_EQ(ask<msg::msgc13528>(), "");
    pass(60);
    EXPECT_EQ(std::ranges::count(told(), "msgs13521"), 0);
    command("post 5");
    const int64_t prestige = legionOf(player)->prestige;
    // This makes 60 + 60 = 120 seconds of fighting. Nothing was told after the first 60, and the
    // result comes exactly once.
    pass(60);
    EXPECT_EQ(std::ranges::count(told(), "msgs13521"), 1);
    // The names in told() and the texts run in parallel, so the place of a name finds its text. If
    // the message never came, at() throws instead of reading past the end.
    EXPECT_TRUE(has(player.texts.at(static_cast<size_t>(std::ranges::find(told(), "msgs11001") - told().begin())),
                    "id: 265 num: 50 }"))
        << "a leader's reward for the third place";
    const int64_t gained = legionOf(player)->prestige - prestige;
    EXPECT_GT(gained, 0);
    RoleRule::runLogin(player);
    EXPECT_EQ(legionOf(player)->prestige, prestige + gained) << "it pays once";
}
