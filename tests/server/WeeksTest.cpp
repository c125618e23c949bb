/*
 * Checks that five days bring a lord the same rewards whether the server ran through them or was
 * off. The constructor of LivedWeek plays the whole scenario and leaves the outcome as lines of
 * text, so the test just compares two lists. The first object is gone before the second is built.
 */
#include "People.h"
#include "ServerTest.h"
#include "items/Items.h"
#include "proto/Bag.pb.h"
#include "proto/Drum.pb.h"
#include "proto/SuperCompete.pb.h"

namespace {

// Simulates the days from Thursday to Tuesday for a lord with high ranks. `ends` contains his rewards and his state at
// the end.
class LivedWeek : public ServerTest {
public:
    explicit LivedWeek(bool isServerOff) {
        command("level 100");
        command("heroes 100 25");
        command("war_tower 100");
        command("post 1");
        command("peak_place 300 6");
        constexpr int kToken = 344;
        setItems(kToken, 100'000);
        ask<msg::msgc10603>("id: " + std::to_string(uidOf(player, kToken)) + " num: 100000");
        if (isServerOff) {
            const auto role = findRole(player.role().id);
            player.leave();
            World::instance().pass(kHours * 3600);
            player.enter(role);
        } else {
            for (int hour = 0; hour < kHours; ++hour) pass(3600);
        }
        clearReceived();
        RoleRule::runLogin(player);
        for (const char* title : {"战意榜奖励", "登塔榜奖励"}) {
            // The time of each letter is compared too, so a late delivery has to carry the same
            // time as a punctual one.
            for (const msg::msgmail& letter : letters(title))
                ends.push_back(letter.text() + " " + std::to_string(letter.time()) + " " +
                               std::to_string(letter.reward_list(0).num()));
        }
        constexpr int kPeakCoin = 161, kJade = 260;
        ends.push_back("peak coins: " + std::to_string(lettersBrought("奖励补发", kPeakCoin)));
        ends.push_back("jade of the hall's boxes: " + std::to_string(lettersBrought("奖励补发", kJade)));
        ends.push_back(ask<msg::msgc14700>());
        const auto peak = get<msg::msgs13200, msg::msgc13200>();
        ends.push_back("peak: " + std::to_string(peak.rank_id()) + " " + std::to_string(peak.role_reward()));
    }
    std::vector<std::string> ends;

private:
    static constexpr int kHours = 5 * 24;
    // The base class leaves this pure virtual, so without an override LivedWeek couldn't be
    // created by hand.
    void TestBody() override {}
};

}  // namespace

TEST(WeeksTest, WeekHasSameResultsWhetherServerWasOnOrOff) {
    const std::vector<std::string> on = LivedWeek(false).ends;
    ASSERT_EQ(on.size(), 6u) << "one mail from each of the two rankings, and four other results";
    // Equal lists would prove little if both runs had brought nothing, so these two sums must not
    // be zero.
    EXPECT_NE(on[2], "peak coins: 0");
    EXPECT_NE(on[3], "jade of the hall's boxes: 0");
    EXPECT_EQ(on, LivedWeek(true).ends);
}
