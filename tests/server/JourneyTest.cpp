#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "Careers.h"
#include "DailyLife.h"
#include "ServerTest.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"
#include "proto/Building.pb.h"
#include "proto/Recruit.pb.h"
#include "proto/Shop.pb.h"
#include "shared/activities/AchieveTables.h"

namespace {

// A new lord of an ordinary player. The lord in most other tests starts with more.
class JourneyTest : public ServerTest {
protected:
    JourneyTest() : role(std::make_shared<Role>()) {
        role->isNewcomer = true;
        for (const auto& message : readInitialData(*role, "role")) role->info.MergeFrom(*message);
        role->id = 100002;
        role->info.set_id(role->id);
        role->info.set_role_create_time(now());
        play(role);
        RoleRule::runLogin(player);
    }
    template <class Request>
    bool does(const std::string& fields) {
        return !has(ask<Request>(fields), "err_code");
    }

    const std::shared_ptr<Role> role;
};

}  // namespace

// With the environment variable JOURNEY_DAYS=60, the test simulates 60 days instead of seven and prints each of them.
TEST_F(JourneyTest, NewLordReachesExpectedLevelInFirstWeek) {
    const char* asked = std::getenv("JOURNEY_DAYS");
    const int last = asked ? std::atoi(asked) : 7;
    SimulatedDay lived;
    for (int day = 1; day <= last; ++day) {
        lived = simulateDay(role, kAllChapters);
        if (!asked) continue;
        std::printf("day %d: %.0f minutes, level %d, stage %d, chapter %d, %d heroes by %d draws\n", day, lived.minutes,
                    role->info.level(), lived.stage, lived.chapter, heroesOf(player).size(),
                    static_cast<int>(timesDone(player, ProgressType::kHeroRecruited)));
        for (const msg::msgprogress& mission : progressOf(player, AchieveType::kMainLine)) {
            if (day == last && mission.state() == static_cast<int>(AchieveState::kUpdating))
                std::printf("    %s: %d\n", RoleMissionConfig::find(mission.id())->des.c_str(), mission.num());
        }
    }
    EXPECT_GE(role->info.level(), 30);
    EXPECT_GE(lived.stage, 45);
    EXPECT_GE(lived.chapter, 8);
    // Computer-controlled lords should develop like this lord.
    SCOPED_TRACE("if the numbers differ, record the lords again, see tests/balance/careers.road");
    const Career own = careerOf(player), usual = careerAfter(last);
    EXPECT_NEAR(own.level, usual.level, 5);
    EXPECT_NEAR(static_cast<double>(own.power), static_cast<double>(usual.power),
                static_cast<double>(usual.power) * 0.25);
}

// simulateDay() fights in the campaign, but recruits heroes only after the player has done so himself.
TEST_F(JourneyTest, SimulatedDayUsesOnlyFeaturesThatPlayerHasUsed) {
    simulateDay(role);
    EXPECT_EQ(timesDone(player, ProgressType::kHeroRecruited), 0);
    EXPECT_GT(timesDone(player, ProgressType::kStageWon), 0);
    does<msg::msgc11802>("country_id: 1 type: 3");
    simulateDay(role);
    EXPECT_GT(timesDone(player, ProgressType::kHeroRecruited), 1);
}

// A much better hero replaces the weakest one in the line-up and is then upgraded.
TEST_F(JourneyTest, SimulatedDayReplacesWeakHeroByBetterOne) {
    constexpr int kGuanYu = 10001;
    simulateDay(role, kAllChapters);
    addHero(player, kGuanYu);
    simulateDay(role, kAllChapters);
    EXPECT_GT(findIn(heroesOf(player), kGuanYu, &msg::msghero::type_id)->level(), 10);
}

// The last step of chapter 3 is a purchase, and its link opens the shop for battle merit (战功). The rewards of the
// missions before it must be enough to buy something there.
TEST_F(JourneyTest, MainLineStepsPayForFirstPurchase) {
    ASSERT_EQ(attrOf(player, PlayerAttr::zhangong), 0);
    const auto finish = [&](int mission) {
        command("finish 1 " + std::to_string(mission));
        EXPECT_TRUE(does<msg::msgc11902>("type: 1 id: " + std::to_string(mission))) << mission;
    };
    for (int chapter = 1; chapter <= 3; ++chapter) {
        for (const RoleMissionConfig& row : RoleMissionConfig::rows()) {
            if (row.front_id == chapter && row.id != 306) finish(row.id);
        }
        if (chapter < 3) finish(chapter);
    }
    const std::string shop = "shop_type: 11";
    const auto offers = get<msg::msgs11305, msg::msgc11305>(shop);
    EXPECT_TRUE(std::ranges::any_of(offers.queue_list(), [&](const auto& goods) {
        return does<msg::msgc11306>(shop + " order: " + std::to_string(goods.order()) +
                                    " index: " + std::to_string(goods.index()));
    }));
}

// The bandits are there from the first minute.
TEST_F(JourneyTest, NewLordBeatsEasyBandits) {
    const std::string reply = ask<msg::msgc11516>("pos_id: 1 " + cards());
    EXPECT_TRUE(has(reply, "item {"));
}
