/*
 * Requests are sent as text through ask and the reply, or its error line, is compared word for
 * word, while legion() reaches into the server's own state. That lets a test set prestige or grade
 * directly instead of earning them. The fixture makes a level 40 player with post 1, which is
 * allowed to raise the legion's grade. Weekly and seasonal rewards are tested by moving the clock
 * with pass and then reading the letters.
 */
#include <algorithm>

#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"

namespace {

class RatingRulesTest : public ServerTest {
protected:
    RatingRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 40}});
        command("post 1");
    }
    // The pointer is dereferenced without a check, so the player must be in a legion whenever this
    // is called.
    LegionState& legion() { return *legionOf(player); }
};

}  // namespace

TEST_F(RatingRulesTest, GradeNeedsPrestigeAndOpensMilitaryRanks) {
    const int64_t id = legion().members.begin()->first;
    const std::string appoint = "military_id: 7 role_id: " + std::to_string(id);
    EXPECT_EQ(ask<msg::msgc12148>(appoint), "err_code: 军团尚未评级");
    EXPECT_EQ(
        ask<msg::msgc12147>(),
        "rating: 1 reward_info { reward_type: 1 reward_list: 1 } reward_info { reward_type: 2 reward_list: 301 }");
    EXPECT_EQ(legion().members.begin()->second.military, 9);
    EXPECT_EQ(ask<msg::msgc12147>(), "err_code: 军团威望不足");
    // A successful appointment echoes the request, so the same string serves as the expected
    // reply. Repeating it fails because the place of rank 7 is already taken, even though the same
    // member holds it.
    EXPECT_EQ(ask<msg::msgc12148>(appoint), appoint);
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs12148", "msgs12113"})) << "all members get the new rank";
    EXPECT_EQ(ask<msg::msgc12148>(appoint), "err_code: 该军衔人数已满");
    // 5999 is one short of what grade 2 needs, and 6000 is just enough.
    legion().prestige = 5999;
    EXPECT_EQ(ask<msg::msgc12147>(), "err_code: 军团威望不足");
    legion().prestige = 6000;
    EXPECT_NE(ask<msg::msgc12147>().find("rating: 2 "), std::string::npos);
    command("post 5");
    EXPECT_EQ(ask<msg::msgc12147>(), "err_code: 您没有这项权限");
}

TEST_F(RatingRulesTest, PromotionSendsNewRewardsToOtherMembers) {
    Player& other = meet("张翼德", 40);
    join(legion(), lordOf(other));
    other.hasReceived("");
    ask<msg::msgc12147>();
    EXPECT_TRUE(other.hasReceived("reward_info { reward_type: 1 reward_list: 1 }"));
}

TEST_F(RatingRulesTest, NewMemberGetsLowestMilitaryRankWhileFree) {
    constexpr int kPlaces = 30;
    // The lord is looked up a second time after he has joined, so an index must keep meaning the
    // same lord. Otherwise members.at would not find him.
    const auto rankOf = [this](size_t loner) {
        join(legion(), *findLordWithoutLegion(loner));
        return legion().members.at(findLordWithoutLegion(loner)->id).military;
    };
    EXPECT_EQ(rankOf(0), 0) << "the legion has no grade yet";
    ask<msg::msgc12147>();
    // Index 0 has joined already, so the loop starts at 1. It stops at 30 members, and the lord
    // who joins after that gets no rank.
    for (size_t loner = 1; std::ssize(legion().members) < kPlaces; ++loner) EXPECT_EQ(rankOf(loner), 9);
    EXPECT_EQ(rankOf(kLordsWithoutLegion - 1), 0);
}

TEST_F(RatingRulesTest, GradeRewardsArePaidOnce) {
    const int64_t before = countOf(player, 107);
    EXPECT_EQ(ask<msg::msgc12149>("op_type: 3 id: 1"), "err_code: 尚未达到领取条件");
    EXPECT_EQ(ask<msg::msgc12149>("op_type: 2"), "err_code: 尚未达到领取条件");  // the legion has no grade yet
    command("prestige 1000");
    // These 500 go to the legion through the state object. The player's junwei must stay at 1000
    // and not become 1500.
    legion().earnPrestige(legion().members.begin()->second, 500);
    EXPECT_TRUE(has(ask<msg::msgc12146>(),
                    "junwei: 1000 reward_info { reward_type: 1 } reward_info { reward_type: 2 } "
                    "reward_info { reward_type: 3 reward_list: 1 } season_num: 1 end_time: "))
        << "only the player's own prestige";
    EXPECT_EQ(ask<msg::msgc12149>("op_type: 3 id: 1"),
              "reward_info { reward_type: 3 reward_list: 1 reward_his: 1 } reward_list { id: 107 num: 10000 }");
    EXPECT_EQ(countOf(player, 107), before + 10000);
    EXPECT_EQ(ask<msg::msgc12149>("op_type: 3 id: 1"), "err_code: 这份奖励已经领过");
    // The grade is set directly, so that the reward with id 4 can be claimed. It pays 50000, which
    // makes 60000 with the earlier 10000, and the weekly reward then adds 20000.
    legion().grade = 4;
    EXPECT_EQ(ask<msg::msgc12149>("op_type: 1 id: 3"), "err_code: 尚未达到领取条件");  // this grade has no reward
    ask<msg::msgc12149>("op_type: 1 id: 4");
    EXPECT_EQ(countOf(player, 107), before + 60000);
    ask<msg::msgc12149>("op_type: 2");
    EXPECT_EQ(countOf(player, 107), before + 80000);
    EXPECT_EQ(ask<msg::msgc12149>("op_type: 2"), "err_code: 这份奖励已经领过");
    pass(7 * 86400);
    ask<msg::msgc12149>("op_type: 2");
    EXPECT_EQ(countOf(player, 107), before + 100000);
    // The letters are counted before each week passes. The first count follows the claim directly,
    // the second comes after the claimed week has ended, and the third after a week without a
    // claim, which brings one letter.
    for (const int weeks : {0, 0, 1}) {
        const auto unclaimed = letters("奖励补发");
        EXPECT_EQ(std::ranges::count_if(unclaimed, [](const auto& one) { return has(one.text(), "军团每周奖励"); }),
                  weeks);
        pass(7 * 86400);
    }
}

TEST_F(RatingRulesTest, NewSeasonResetsGradeAndSendsUnclaimedRewards) {
    command("prestige 1000");
    ask<msg::msgc12147>();
    EXPECT_EQ(legion().members.begin()->second.military, 9);
    legion().grade = 4;
    // Claiming this reward now leaves the one for the grade as the only seasonal reward in the
    // letter, hence exactly 50000 below.
    ask<msg::msgc12149>("op_type: 3 id: 1");
    // This local name hides the fixture's method, which is why the calls below are written as
    // ServerTest::letters.
    const auto letters = [this] { return std::ranges::count(player.names, "msgs11001"); };
    const auto before = letters();
    // Prestige falling to 0 marks the end of the season. Steps of one day keep now() close enough
    // to that moment for serverMidnight to give the right date.
    for (int day = 0; day < 90 && legion().prestige > 0; ++day) pass(86400);
    EXPECT_GT(letters(), before) << "unclaimed rewards come by mail";
    const auto letter = ServerTest::letters("军团赛季奖励");
    ASSERT_EQ(letter.size(), 1u);
    EXPECT_EQ(lettersBrought("军团赛季奖励", 107), 50000) << "only the reward for the grade";
    const int64_t end = serverMidnight(now());
    EXPECT_EQ(letter[0].time(), end) << "dated to the midnight at which the season ended";
    ASSERT_NE(ServerDate(end).weekdayFromMonday(), 1);
    const msg::msgmail weeks = ServerTest::letters("奖励补发").back();
    EXPECT_TRUE(has(weeks.text(), "军团每周奖励")) << "paid at the end of the season, not of the week";
    EXPECT_EQ(weeks.time(), end - 1);
    EXPECT_EQ(std::tuple(legion().prestige, legion().grade, legion().members.begin()->second.military),
              std::tuple(0, 0, 0));
    EXPECT_EQ((get<msg::msgs12146, msg::msgc12146>().junwei()), 0);
}
