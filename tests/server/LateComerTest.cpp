/*
 * Plays one scenario for two wars, whose message types are passed to join() as template arguments.
 * A new player enters a legion that no war lists yet, and the war's phase at that moment fixes
 * which answers he may get. From then on, the phase is polled every half hour, and the status,
 * standing and entry replies are compared with each other until the phase is back at sign-up or
 * lower.
 */
#include <algorithm>

#include "ServerTest.h"
#include "legion/Legions.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/RescueMap.pb.h"
#include "war/LegionWarRules.h"
#include "war/RescueWar.h"
#include "war/WarClock.h"

// A player joins his first legion after the sign-up for a war. All messages about the war must fit together until its
// results disappear.

namespace {

class LateComerTest : public ServerTest {
protected:
    // The player joins a legion this number of minutes after the end of the sign-up.
    template <class War, class Info, class Standing, class StandingReply, class Enter, class Map>
    void join(int playType, int minutes) {
        constexpr int kMinute = 60, kFew = 30 * kMinute;
        SCOPED_TRACE("the player joins " + std::to_string(minutes) + " minutes late");
        command("war " + std::to_string(playType) + " 3");
        pass(minutes * kMinute);
        const auto fightsAlready = [](const LegionState& legion) {
            const auto all = wars<War>().all();
            return std::ranges::any_of(all, [&](const auto& war) { return war->hasLegion(legion.id); });
        };
        auto legion = allLegions().begin();
        while (fightsAlready(legion->second)) ++legion;
        // The name contains the play type and the delay, so every round of a test meets a new
        // player. The free function needs its :: because the member function join() hides it.
        Player& late = meet("新人" + std::to_string(playType) + std::to_string(minutes), 40);
        ::join(legion->second, lordOf(late));
        RoleRule::runLogin(late);

        // This must be read before more time passes, because the war also reaches kEnd for players
        // who joined in time.
        const bool isInTime = warPhaseOf(playType).state < KingWarBtnState::kEnd;
        bool hasEntered = false;
        pass(kMinute);
        // The step stands in the loop header so that time also passes after each continue below.
        for (; warPhaseOf(playType).state > KingWarBtnState::kSignUp; pass(kFew)) {
            SCOPED_TRACE("it is " + std::to_string((now() - serverMidnight(now())) / kMinute) +
                         " minutes past midnight");
            const KingWarBtnState state = warPhaseOf(playType).state;
            EXPECT_EQ(askAs<Info>(late), isInTime ? "fight_flag: 1" : "fight_flag: 0");
            const auto standing = getAs<StandingReply, Standing>(late);
            EXPECT_EQ(standing.group_list_size(), isInTime ? 4 : 0);
            const auto result = static_cast<WarResultFlag>(standing.can_fight());
            if (!isInTime) EXPECT_EQ(result, WarResultFlag::kNotSignedUp);
            // No single result is required during the fight, since a legion in the war may already
            // be out by then.
            if (isInTime && state == KingWarBtnState::kPrepare) EXPECT_EQ(result, WarResultFlag::kGrouped);
            if (isInTime && state == KingWarBtnState::kEnd) EXPECT_EQ(result, WarResultFlag::kOver);
            if (result == WarResultFlag::kOut) {
                EXPECT_EQ(askAs<Enter>(late), "err_code: 军团已经退出本次军团战") << "his legion is already out";
                continue;
            }
            // The exchange is evaluated only in the fight phase, so the map is checked once, at
            // the first such step.
            if (state != KingWarBtnState::kFight || std::exchange(hasEntered, true)) continue;
            const msg::legionmap map = getAs<Map, Enter>(late).map();
            const auto held =
                std::ranges::count_if(map.city_list(), [](const auto& city) { return city.group_id() > 0; });
            // The map's id is used as its starting time in seconds.
            const bool isLate = now() - map.id() > 60 * kMinute;
            // In the first hour one captured city is enough. Later more than a quarter must be
            // held: of 20 cities, 5 fail (20 > 20) and 6 pass (24 > 20).
            EXPECT_GT(4 * held, isLate ? map.city_list_size() : 0)
                << "legions must have captured cities since the start";
        }
    }
};

}  // namespace

TEST_F(LateComerTest, LegionWarIsConsistentAfterLateJoin) {
    for (const int minutes : {60, 220, 245})
        join<LegionWar, msg::msgc13517, msg::msgc13519, msg::msgs13519, msg::msgc13000, msg::msgs13000>(1, minutes);
}
TEST_F(LateComerTest, RescueWarIsConsistentAfterLateJoin) {
    for (const int minutes : {15, 92, 125})
        join<RescueWar, msg::msgc13514, msg::msgc13516, msg::msgs13516, msg::msgc14000, msg::msgs14000>(3, minutes);
}
