/*
 * Follows one pledge of a legion from the offer through the choice to the reward. The command "war
 * 1" moves the war to the step where pledges are offered, "post" changes what the lord may decide,
 * and "finish 11 6" fulfils the pledge.
 */
#include <algorithm>

#include "StandinTest.h"
#include "legion/Legions.h"
#include "proto/Achievement.pb.h"
#include "proto/Group1.pb.h"

namespace {

// The lord leaves the legions as they were.
class PledgeRulesTest : public StandinTest {
protected:
    ~PledgeRulesTest() override { allLegions() = m_before; }

private:
    // Copied before a test's body runs and put back by the destructor, because the legions are
    // shared and outlive the test.
    const std::map<int64_t, LegionState> m_before = allLegions();
};

}  // namespace

TEST_F(PledgeRulesTest, APledgeIsChosenWhileTheWarIsPreparedAndPaysOnce) {
    constexpr const char* kNotNow = "err_code: 13086";
    constexpr const char* kNotReached = "err_code: 13089";
    command("post 1");
    command("war 1 2");
    EXPECT_FALSE(has(ask<msg::msgc12150>(), "task_list"));
    EXPECT_EQ(ask<msg::msgc12151>("id: 6"), kNotNow);
    command("war 1 3");
    EXPECT_TRUE(has(ask<msg::msgc12150>(), "task_list: 1 task_list: 6 task_list: 11"));
    command("post 5");
    EXPECT_TRUE(has(ask<msg::msgc12151>("id: 6"), "err_code"));
    command("post 1");
    // Pledge 7 isn't among the three on offer. Pledge 1 is, but it is refused too once 6 has been
    // chosen.
    EXPECT_EQ(ask<msg::msgc12151>("id: 7"), kNotNow);
    EXPECT_EQ(ask<msg::msgc12151>("id: 6"), "id: 6");
    EXPECT_EQ(ask<msg::msgc12151>("id: 1"), kNotNow);

    EXPECT_EQ(ask<msg::msgc12152>("type: 1"), kNotReached);
    command("finish 11 6");
    pass(1);
    EXPECT_EQ(std::ranges::count(told(), "msgs12150"), 1);
    // The first claim after the pledge is fulfilled pays and shows state 3. The next gets the same
    // answer as the one made too early.
    EXPECT_TRUE(has(ask<msg::msgc12152>("type: 1"), "reward_state: 3"));
    EXPECT_EQ(ask<msg::msgc12152>("type: 1"), kNotReached);
    EXPECT_EQ(ask<msg::msgc11902>("type: 11 id: 6"), "err_code: 10712");  // nor as a mission
}
