/*
 * Runs whole rescue wars on the test clock. Commands station formations, add kills or remove a
 * legion; the player's requests send marches and collect boxes, and pass() moves the war from the
 * muster through marches and sieges to its end. The results are read from the replies, from the
 * names of the messages that were sent, and from letters. Several checks depend on seconds, so
 * changing one pass() shifts the steps after it.
 */
#include <algorithm>

#include "People.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "legion/Legions.h"
#include "proto/Activity1.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/LegionMapUtil.h"
#include "shared/war/RescueTables.h"

// The rules of the rescue war. The main city of the player's legion is 1; 2 and 6 are beside it.

namespace {

class RescueWarRulesTest : public ServerTest {
protected:
    // The received messages are cleared last, so that wasTold() doesn't find those from the
    // preparation.
    void SetUp() override {
        command("post 1");
        command("heroes 60 5");
        command("war 3 4");
        clearReceived();
    }
    msg::legionmap map() { return get<msg::msgs14000, msg::msgc14000>().map(); }
    // Compares whole names of messages and says nothing about their contents.
    bool wasTold(const std::string& name) const { return std::ranges::count(received(), name) > 0; }
};

}  // namespace

TEST_F(RescueWarRulesTest, StationedFormationMarchesAndFights) {
    command("rescue_muster 1 3");
    // Kept in a variable because the loops below refer to parts of it.
    const msg::legionmap begun = map();
    for (const msg::legiongroup& legion : begun.group_list()) {
        for (const msg::legionrole& role : legion.role_list())
            EXPECT_EQ(role.group_office(), legionOf(role.base().id())->members.at(role.base().id()).post);
    }
    EXPECT_EQ(ask<msg::msgc14005>("index: 1 city_id: 1"),
              "err_code: 部队正忙，无法执行");  // the formation is already stationed
    EXPECT_EQ(ask<msg::msgc14009>("index: 1 res_type: 1 from_city: 1 to_city: 2"), "err_code: 尚未到可以开战的时间");
    // The index starts at 0, so this is the second city in the list.
    EXPECT_EQ(map().city_list(1).state(), 2);
    EXPECT_EQ(ask<msg::msgc14026>("city_id: 2"), "city_id: 2 troop_count: 1 total_force: 3198")
        << "533 soldiers for each of six heroes";
    EXPECT_EQ((get<msg::msgs14026, msg::msgc14026>("city_id: 1").troop_count()), 4)
        << "the formations, and one of a computer-controlled member";
    EXPECT_EQ(ask<msg::msgc14026>("city_id: 99"), "err_code: 没有通往该城池的路线");
    // The march that was too early above is accepted after these five minutes.
    pass(301);
    EXPECT_TRUE(wasTold("msgs14002"));
    EXPECT_EQ(map().city_list(1).state(), 0);
    EXPECT_EQ(ask<msg::msgc14009>("index: 1 res_type: 1 from_city: 1 to_city: 15"), "err_code: 没有通往该城池的路线");
    EXPECT_NE(ask<msg::msgc14009>("index: 1 res_type: 1 from_city: 1 to_city: 2").find("march_id"), std::string::npos);
    EXPECT_EQ(ask<msg::msgc14009>("index: 1 res_type: 1 from_city: 1 to_city: 2"), "err_code: 部队正忙，无法执行");
    // A march takes a minute and so does a siege. The extra second in each step makes sure that
    // its end has been reached.
    pass(61);
    EXPECT_EQ(map().city_list(1).state(), 1);
    pass(61);
    EXPECT_TRUE(wasTold("msgs14028"));
    EXPECT_TRUE(wasTold("msgs14029"));
    const auto fights = get<msg::msgs14022, msg::msgc14022>("city_id: 2").fight_list();
    ASSERT_FALSE(fights.empty());
    // Exactly one of the two sides has a kill after the first fight.
    EXPECT_EQ(fights[0].attack_troop().troop().comb_kill() + fights[0].defend_troop().troop().comb_kill(), 1);
    const std::string report = "report_id: " + std::to_string(fights[0].report_id());
    EXPECT_EQ((get<msg::msgs14030, msg::msgc14030>(report).report().type()), 9);
}

TEST_F(RescueWarRulesTest, DefeatedFormationIsRevived) {
    command("luck 1");  // random numbers with which the player loses
    command("heroes 1 1");
    command("rescue_muster 1");
    pass(301);
    ask<msg::msgc14009>("index: 1 res_type: 1 from_city: 1 to_city: 2");
    // Counted from the order to march: the siege begins after 60 seconds and ends after 120, and
    // the revival ends after 180. The checks come at 61, 81, 122 and 183 seconds.
    const int64_t start = now();
    const auto troop = [this] {
        const msg::legionmap held = map();
        // Returns a copy, as the map it was found in is gone after the call.
        return *std::ranges::find(held.troop_list(), held.geren().biandui_list(0).troop_id(), &msg::legiontroop::id);
    };
    pass(61);
    const auto troops = [this] {
        const auto siege = get<msg::msgs14022, msg::msgc14022>("city_id: 2");
        return std::pair(siege.attack_count(), siege.defend_count());
    };
    EXPECT_EQ(troops(), std::pair(int64_t{1}, int64_t{1}));
    pass(20);
    EXPECT_EQ(troops(), std::pair(int64_t{0}, int64_t{1})) << "the formation is beaten, but the siege isn't over";
    pass(41);
    EXPECT_TRUE(wasAnnounced("第1队在" + RescueEmperorCityConfig::find(2)->city_name + "全军覆没"));
    EXPECT_EQ(troop().state(), static_cast<int>(LegionTroopState::kAddHp));
    EXPECT_EQ(troop().endtime(), start + 180) << "the march, the siege and the revival take a minute each";
    pass(61);
    EXPECT_TRUE(wasTold("msgs14008"));
    EXPECT_EQ(troop().state(), static_cast<int>(LegionTroopState::kIdle));
    EXPECT_EQ(troop().card_list(0).hp(), troop().card_list(0).max_hp());
}

TEST_F(RescueWarRulesTest, LegionThatIsOutGetsStandingsAfterWar) {
    command("rescue_muster 1");
    pass(301);
    // Without a number the command removes the player's own legion. WarEndsWhenOneLegionIsLeft
    // passes the id of another one.
    command("rescue_out");
    EXPECT_TRUE(wasTold("msgs14024"));
    EXPECT_EQ(ask<msg::msgc14000>(""), "err_code: 军团已经退出本次军团战");
    EXPECT_EQ((get<msg::msgs13516, msg::msgc13516>().can_fight()), 3);
    // The other legions fight on without him until the war is over, and can_fight changes from 3
    // to 4.
    pass(3700);
    ASSERT_EQ(letters("军团排名奖励").size(), 1u) << "a stationed formation is enough for this reward";
    EXPECT_TRUE(has(letters("军团排名奖励")[0].text(), "勤王战第4名"));
    const auto standing = get<msg::msgs13516, msg::msgc13516>();
    EXPECT_EQ(standing.can_fight(), 4);
    EXPECT_EQ(standing.role_rank_info_size(), 3);
    EXPECT_GT(standing.role_rank_info(0).role_list_size(), 2);
}

TEST_F(RescueWarRulesTest, WarEndsWhenOneLegionIsLeft) {
    command("rescue_muster 1");
    pass(301);
    command("rescue_kills 10000");
    const auto before = get<msg::msgs13516, msg::msgc13516>();
    const int64_t own = legionOf(player)->id;
    int others = before.group_list_size() - 1;
    // With only one other legion, the loop couldn't show that the war goes on after the first has
    // gone.
    ASSERT_GT(others, 1);
    // Goes through the list from before the first removal, so it doesn't change while legions drop
    // out.
    for (const auto& legion : before.group_list()) {
        if (legion.group_id() == own) continue;
        // Asked before each removal. Even with one other legion left the war must still be
        // running.
        EXPECT_NE((get<msg::msgs13516, msg::msgc13516>().can_fight()), 4) << others << " other legions are left";
        command("rescue_out " + std::to_string(legion.group_id()));
        pass(1);
        --others;
    }
    EXPECT_TRUE(wasTold("msgs11001")) << "the rewards are sent at once";
    const auto after = get<msg::msgs13516, msg::msgc13516>();
    EXPECT_EQ(after.can_fight(), 4);
    const auto* winner = findIn(after.group_list(), 1, &msg::msgrescuermperorgroupinfo::rank);
    ASSERT_TRUE(winner);
    EXPECT_EQ(winner->group_id(), own);
}

TEST_F(RescueWarRulesTest, RankingRewardsRequireFormation) {
    // The round without a formation must come first. Letters from the other round would still be
    // there and spoil its result.
    for (const bool hasSquad : {false, true}) {
        SCOPED_TRACE(hasSquad);
        ask<msg::msgc14000>();
        if (hasSquad) command("rescue_muster 1");
        command("rescue_kills 10000");
        pass(5500);
        EXPECT_EQ(lettersBrought("杀兵排名奖励", 107) > 0, hasSquad);
        // Starts a new war for the next round, as the one from SetUp() has ended.
        command("war 3 4");
    }
}

TEST_F(RescueWarRulesTest, KillBoxCanBeCollectedOnce) {
    EXPECT_EQ(ask<msg::msgc14027>("box_id: 101"), "err_code: 您的军团现在不能进入战场")
        << "the player hasn't entered the war";
    command("rescue_muster 1");
    // One kill less than the box needs. The single kill added below makes 5000.
    command("rescue_kills 4999");
    EXPECT_EQ(ask<msg::msgc14029>(), "kill_force: 4999");
    EXPECT_EQ(ask<msg::msgc14027>("box_id: 101"), "err_code: 尚未达到领取条件");
    command("rescue_kills 1");
    const msg::legionrankinfo ranking = map().force_kill_rank_info();
    ASSERT_EQ(ranking.list_size(), 1);
    EXPECT_EQ(std::tuple(ranking.list(0).roleid(), ranking.list(0).group_name(), ranking.list(0).value()),
              std::tuple(player.role().id, legionOf(player)->name, 5000));
    EXPECT_EQ(ask<msg::msgc14027>("box_id: 101"), "box_id: 101");
    EXPECT_EQ(gains(), "战功 +2000, 军功 +20");
    EXPECT_EQ(ask<msg::msgc14027>("box_id: 101"), "err_code: 次数已经用完");
    // This brings the total to 10000, which is enough for box 102. It isn't collected before the
    // war ends.
    command("rescue_kills 5000");
    pass(5500);
    // The letter is recognised by the amount of its first reward, which must be that of box 102.
    const auto left = std::ranges::count_if(letters("奖励补发"), [](const msg::msgmail& letter) {
        return letter.reward_list(0).num() == RescueEmperorBoxRewardConfig::find(102)->reward.front().second;
    });
    EXPECT_EQ(left, 1) << "the uncollected box is sent by mail";
    // The box has been sent by mail, so it can't be collected as well.
    EXPECT_TRUE(has(ask<msg::msgc14027>("box_id: 102"), "err_code"));
}

TEST_F(RescueWarRulesTest, AreaHasThreeRankings) {
    const auto reply = get<msg::msgs12057, msg::msgc12057>();
    ASSERT_EQ(reply.rank_list_size(), 3);
    for (const auto& ranking : reply.rank_list()) {
        ASSERT_EQ(ranking.role_list_size(), 12);
        for (int place = 1; place <= 12; ++place) {
            const auto& role = ranking.role_list(place - 1);
            EXPECT_EQ(role.rank(), place);
            EXPECT_EQ(role.name(), findComputerLord(role.id())->name);
            // Places start at 1 and the list at 0, so role_list(place) is the next lord. Place 1
            // is compared with entry 1; place 12 has nobody after it and needs at least 1 point.
            EXPECT_GE(role.value(), place < 12 ? ranking.role_list(place).value() : 1);
        }
    }
}

using IdleLordTest = ServerTest;
// The alias gives this test a suite name of its own, with the same fixture.
TEST_F(IdleLordTest, SeldomWinsTheRescueWar) {
    command("newcomer 8");
    int victories = 0;
    for (int week = 0; week < 4; ++week) {
        command("war 3 4");
        ask<msg::msgc14000>();
        // Long enough for the whole war. Only then is there a legion with rank 1, which the search
        // below relies on.
        pass(5500);
        const auto legions = get<msg::msgs13516, msg::msgc13516>().group_list();
        // Adds 1 if the winner is the player's legion and 0 otherwise.
        victories += findIn(legions, 1, &msg::msgrescuermperorgroupinfo::rank)->group_id() == legionOf(player)->id;
    }
    EXPECT_LE(victories, 1);
}
