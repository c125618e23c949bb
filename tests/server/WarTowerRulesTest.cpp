/*
 * Plays a lord against the server's rules for daily copies and the war tower and compares answers,
 * item counts and errors with expected ones. Each test sets up its lord with command(), then sends
 * requests through ask() or, where single fields matter, get(). pass() moves the server's time on,
 * which drives joint fights, expiry and weekly changes. Steps within a test build on each other,
 * so moving one changes the balances and counters that later lines expect.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Drum.pb.h"
#include "proto/SingleDailyCopy.pb.h"
#include "proto/TeamFight.pb.h"

namespace {

class WarTowerRulesTest : public ServerTest {};

}  // namespace

TEST_F(WarTowerRulesTest, CampFightRequiresAllowedLineUpsAndAttempts) {
    command("level 55");
    command("heroes 40 8");
    // A difficulty of a daily copy is locked until the previous one is passed.
    EXPECT_EQ(ask<msg::msgc12901>("id: 53 " + cards("card_list1")), "err_code: 关卡尚未开启");
    command("copies 2");
    EXPECT_EQ(ask<msg::msgc12902>("id: 53"), "err_code: 请先布阵");
    // This difficulty allows two line-ups.
    EXPECT_EQ(ask<msg::msgc12901>("id: 53 " + cards("card_list3")), "err_code: 关卡尚未开启");
    // The second list starting at hero 5 still shares a hero with the first; starting at 6 it
    // doesn't. The two reports below need that later request to have been accepted.
    EXPECT_EQ(ask<msg::msgc12901>("id: 53 " + cards("card_list1") + cards("card_list2", 5)),
              "err_code: 同一武将不能重复上阵");
    ask<msg::msgc12901>("id: 53 " + cards("card_list1") + cards("card_list2", 6));

    const int64_t gold = countOf(player, Item::gold);
    const auto outcome = get<msg::msgs12902, msg::msgc12902>("id: 53");
    int damage = 0;
    for (const auto& lineUp : outcome.damage_list()) damage += lineUp.damage();
    EXPECT_EQ(damage, 100) << "the shares of the line-ups in percent";
    ASSERT_EQ(outcome.report_id_list_size(), 2);
    const msg::MSGReport &first = fightReports().at(outcome.report_id_list(0)),
                         &second = fightReports().at(outcome.report_id_list(1));
    EXPECT_NEAR(second.defence().force_num_init(), first.defence().force_num_result(), 6)
        << "the second line-up meets the soldiers that the first one has left";
    // Multiplying before dividing matters in integers: a score of 45 gives 60,000 * 45 / 100 =
    // 27,000, whereas 45 / 100 alone would be 0.
    EXPECT_EQ(outcome.reward_list(0).num(), 60'000 * outcome.daily_copy().score() / 100);
    EXPECT_EQ(outcome.challenge_times(), 1);
    const auto state = get<msg::msgs12900, msg::msgc12900>();
    EXPECT_GT(state.daily_copy_list(0).difficulty_list(2).score(), 20);
    // Attempts are counted per copy: the fight used one of two here, and the next copy still has
    // both.
    EXPECT_EQ(state.daily_copy_list(0).left_times(), 1);
    EXPECT_EQ(state.daily_copy_list(1).left_times(), 2);
    EXPECT_GT(countOf(player, Item::gold), gold);

    ask<msg::msgc12902>("id: 51");
    ask<msg::msgc12901>("id: 53 " + cards("card_list1", 0, 1));
    EXPECT_LT((get<msg::msgs12902, msg::msgc12902>("id: 53").daily_copy().score()), outcome.daily_copy().score());
    EXPECT_EQ((get<msg::msgs12900, msg::msgc12900>().daily_copy_list(0).difficulty_list(2).score()),
              outcome.daily_copy().score())
        << "the best result stays";
    EXPECT_EQ(ask<msg::msgc12902>("id: 53"), "err_code: 挑战次数不足");
    // The three extra attempts cost 50, 100 and 150. With 149 diamonds the first leaves 99, one
    // short of the second price. With 1000 the other two take 250, so the last refusal comes from
    // the limit and not from lack of diamonds.
    setItems(Item::diamond, 149);
    EXPECT_EQ(timesDone(player, ProgressType::kDailyCopyFought), 2);
    EXPECT_TRUE(has(ask<msg::msgc12905>("copy_type: 5"), "left_times: 1 reset_times: 2"));
    EXPECT_EQ(countOf(player, Item::diamond), 99);
    EXPECT_NE(ask<msg::msgc12905>("copy_type: 5"), "");  // the next attempt costs 100
    EXPECT_EQ(countOf(player, Item::diamond), 99);
    EXPECT_EQ(ask<msg::msgc12905>("copy_type: 4"), "err_code: 关卡尚未开启");
    setItems(Item::diamond, 1000);
    for (const char* price : {"元宝 -100", "元宝 -150"}) {
        ask<msg::msgc12905>("copy_type: 5");
        EXPECT_EQ(gains(), price);
    }
    EXPECT_EQ(ask<msg::msgc12905>("copy_type: 5"), "err_code: 挑战次数不足");
}

TEST_F(WarTowerRulesTest, WarTowerFloorIsRewardedOnceAndCanBeSwept) {
    EXPECT_EQ(ask<msg::msgc14705>(), "err_code: 战役塔尚未开启");
    command("level 52");
    command("heroes 90 25");
    const std::string fight = "type: 1 level: 1 " + cards("card_list");
    // Type 1 climbs to the next floor and type 2 repeats a passed one. With no floor passed yet,
    // both requests are refused, each with its own error.
    EXPECT_EQ(ask<msg::msgc14711>("type: 1 level: 2 " + cards("card_list")), "err_code: 该楼层尚不能挑战");
    EXPECT_EQ(ask<msg::msgc14711>("type: 2 level: 1 " + cards("card_list")), "err_code: 该楼层尚未通关");
    const int64_t spirits = countOf(player, 343);
    const auto won = get<msg::msgs14711, msg::msgc14711>(fight);
    EXPECT_EQ(countOf(player, 343), spirits + 12);
    EXPECT_EQ(ask<msg::msgc14711>(fight), "err_code: 该楼层尚不能挑战");
    // The record of a floor is the lowest power that has won it. Three heroes win with less and
    // replace it, while the larger line-up below leaves it alone.
    const auto weaker = get<msg::msgs14711, msg::msgc14711>("type: 2 level: 1 " + cards("card_list", 0, 3));
    EXPECT_LT(weaker.pass_power_list(0).power(), won.pass_power_list(0).power());
    EXPECT_EQ(countOf(player, 343), spirits + 12) << "a new record should not be rewarded";
    const auto stronger = get<msg::msgs14711, msg::msgc14711>("type: 2 level: 1 " + cards());
    EXPECT_EQ(stronger.pass_power_list(0).power(), weaker.pass_power_list(0).power()) << "the old record stays";

    // Each sweep costs one coupon and brings 20 of item 342, so two give 40. Without coupons a
    // sweep fails unless user_gold allows paying with diamonds.
    setItems(345, 2);
    EXPECT_TRUE(has(ask<msg::msgc14712>("level: 1 num: 2"), "reward_list { id: 342 num: 40 }"));
    EXPECT_EQ(countOf(player, 345), 0);
    EXPECT_TRUE(has(ask<msg::msgc14712>("level: 1 num: 1"), "err_code"));
    EXPECT_EQ(ask<msg::msgc14712>("level: 2 num: 1"), "err_code: 该楼层尚未通关");
    setItems(Item::diamond, 71);
    ask<msg::msgc14712>("level: 1 num: 6 user_gold: 1");  // five cost 10 each, the sixth one 20
    EXPECT_EQ(gains(), "元宝 -70, 鼓灵·青 +120");
    EXPECT_EQ(ask<msg::msgc14709>("reward_id: 1"), "err_code: 尚未达到领取条件");
    setItems(345, 2);
    ask<msg::msgc14712>("level: 1 num: 2");
    EXPECT_TRUE(has(ask<msg::msgc14709>("reward_id: 1"), "saodang_reward: 1"));
    EXPECT_EQ(gains(), "鼓灵·紫 +2, 牛皮 +10");
    ask<msg::msgc14708>();
    EXPECT_EQ(gains(), "扫荡券 +5");  // the free coupons of the day
    setItems(Item::diamond, 100);
    // The price depends on the number bought today, sweeps paid in diamonds included: after six
    // above, these are the seventh and eighth and cost 20 each.
    ask<msg::msgc14714>("num: 2");
    EXPECT_EQ(gains(), "元宝 -40, 扫荡券 +2");
    EXPECT_EQ(ask<msg::msgc14709>("reward_id: 1"), "err_code: 尚未达到领取条件");
    const auto state = get<msg::msgs14705, msg::msgc14705>();
    // Just the first climb counts as a challenge; the two type 2 fights don't.
    EXPECT_EQ(std::pair(state.max_level(), state.challenge_times()), std::pair(1, 1));
    EXPECT_EQ(state.saodang_day_buy_times(), 6 + 2);
    EXPECT_EQ(state.saodang_week_times(), 2 + 6 + 2);
    EXPECT_EQ(std::tuple(state.cur_level(), state.saodang_day_times(), state.saodang_juan()), std::tuple(1, 10, 1));
    EXPECT_EQ(std::tuple(state.saodang_reward_size(), state.vip()), std::tuple(1, 0));
    EXPECT_EQ(ask<msg::msgc14714>("num: 101"), "err_code: 该楼层尚不能挑战");
}

TEST_F(WarTowerRulesTest, WarTowerPackLastsThirtyDaysAfterDayOfPurchase) {
    // now() is read at each call, so the result moves on with pass(). The extra day gives the
    // midnight that ends the last day: 30 days bought on day 0 run until the start of day 31.
    const auto midnightAfter = [](int days) { return serverMidnight(now()) + (days + 1) * kDaySeconds; };
    command("level 52");
    EXPECT_EQ(ask<msg::msgc14710>(), "err_code: 今日次数已用完");
    command("recharge 53");
    EXPECT_EQ(ask<msg::msgc14710>(), "vip_reward: 1");
    EXPECT_EQ(gains(), "元宝 +500, 扫荡券 +2");
    EXPECT_EQ(ask<msg::msgc14710>(), "err_code: 今日次数已用完");
    const auto state = get<msg::msgs14705, msg::msgc14705>();
    EXPECT_EQ(std::tuple(state.vip(), state.vip_end_time(), state.vip_reward()), std::tuple(2, midnightAfter(30), 1));
    pass(30 * 86400);
    EXPECT_EQ(ask<msg::msgc14710>(), "vip_reward: 1");
    pass(86400);
    EXPECT_EQ(ask<msg::msgc14710>(), "err_code: 今日次数已用完");
    // The first purchase comes after the old pack has run out and counts from the current day. The
    // second finds a running pack and extends its end to 60 days.
    for (int days = 30; days <= 60; days += 30) {
        command("recharge 53");
        EXPECT_EQ((get<msg::msgs14705, msg::msgc14705>().vip_end_time()), midnightAfter(days));
    }
}

TEST_F(WarTowerRulesTest, WarTowerPackRaisesDailyLimitOfFloors) {
    command("level 52");
    command("heroes 100 25");
    const auto climb = [this](int floor) {
        return ask<msg::msgc14711>(fmt::format("type: 1 level: {} {}", floor, cards()));
    };
    for (int floor = 1; floor <= 15; ++floor) EXPECT_TRUE(has(climb(floor), "win_or_lose: true")) << floor;
    EXPECT_EQ(climb(16), "err_code: 今日次数已用完");
    command("recharge 53");
    // The floor just refused succeeds on the same day, so a purchase raises the limit at once.
    EXPECT_TRUE(has(climb(16), "win_or_lose: true"));
}

TEST_F(WarTowerRulesTest, JointWarTowerFightsHaveDailyLimit) {
    command("level 52");
    command("heroes 90 25");
    const auto room = get<msg::msgs13701, msg::msgc13701>("op_type: 1 team_type: 3 def_team_id: 1").team_list(0);
    const std::string id = "team_id: " + std::to_string(room.team_id());
    EXPECT_TRUE(has(ask<msg::msgc13703>(id + " op_type: 1 " + cards("card_ids")), "fight_power"));
    // The player fights alone, which doesn't count as a joint fight.
    EXPECT_TRUE(has(ask<msg::msgc13705>(id + " def_team_id: 1"), "is_win: true"));
    ask<msg::msgc13708>(id + " friend_id: 60");
    pass(5);
    EXPECT_TRUE(has(ask<msg::msgc13705>(id + " def_team_id: 2"), "is_win: true"));
    EXPECT_EQ(received().at(1), "msgs13709");  // both lords stay in the room for the next floor
    ask<msg::msgc13705>(id + " def_team_id: 3");
    // Floor 1 was fought alone and floors 2 and 3 jointly, so two joint fights use up the day.
    EXPECT_EQ(ask<msg::msgc13705>(id + " def_team_id: 4"), "err_code: 今日次数已用完");  // the daily limit is reached
}

TEST_F(WarTowerRulesTest, WarTowerRoomClosesAfterLastFloor) {
    command("level 100");
    command("heroes 100 25");
    command("war_tower 99");
    const auto room = get<msg::msgs13701, msg::msgc13701>("op_type: 1 team_type: 3 def_team_id: 100").team_list(0);
    const std::string id = "team_id: " + std::to_string(room.team_id());
    ask<msg::msgc13703>(id + " op_type: 1 " + cards("card_ids"));
    ask<msg::msgc13708>(id + " friend_id: 12");
    pass(3);
    pass(3);
    ASSERT_TRUE(has(ask<msg::msgc13705>(id + " def_team_id: 100"), "is_win: true"));
    pass(2);
    EXPECT_EQ(received().back(), "msgs13704");
    // A sweep needs a passed floor, and the command above set just 99, so this shows that the
    // joint win counted floor 100 as passed for this lord.
    EXPECT_TRUE(has(ask<msg::msgc14712>("level: 100 num: 1 user_gold: 1"), "reward_list"));
}

TEST_F(WarTowerRulesTest, WarTowerRoomRestartsAtFirstFloorEachWeek) {
    command("level 52");
    command("war_tower 12");
    ask<msg::msgc13701>("op_type: 1 team_type: 3 def_team_id: 13");
    clearReceived();
    RoleRule::runLogin(player);
    EXPECT_TRUE(player.hasReceived("team_type: 3")) << "the room still exists after a new login";
    pass(7.0 * 86400);
    // Names and texts run in parallel. The search goes backwards to find the latest message, and
    // the distance to rend() minus 1 is its forward index: a match at index 3 has distance 4.
    // Without a match the index would wrap below zero, hence the assertion.
    const auto room = std::ranges::find(player.names.rbegin(), player.names.rend(), "msgs13709");
    ASSERT_NE(room, player.names.rend());
    // The trailing space matters: without it the old floor 13 would match too.
    EXPECT_TRUE(has(player.texts[static_cast<size_t>(player.names.rend() - room) - 1], "def_team_id: 1 "));
}

TEST_F(WarTowerRulesTest, HelperInWarTowerHasSameDailyLimit) {
    command("level 52");
    command("heroes 90 25");
    ask<msg::msgc13701>("op_type: 2 team_type: 3 team_id: 49");
    ask<msg::msgc13703>("team_id: 49 op_type: 1 " + cards("card_ids"));
    setItems(342, 0);
    // The helper just reports ready, and the fight runs while time passes. Each brings 20 of item
    // 342, and two use up the day, as for the room's owner.
    for (int fight = 1; fight <= 2; ++fight) {
        ask<msg::msgc13702>("team_id: 49 is_ready: true");
        pass(3);
    }
    EXPECT_EQ(countOf(player, 342), 40);
    EXPECT_EQ(ask<msg::msgc13702>("team_id: 49 is_ready: true"), "err_code: 今日次数已用完");
}

TEST_F(WarTowerRulesTest, WarTowerRankingIsRewardedOnce) {
    const auto climb = [this](int level, int floors) {
        command("level " + std::to_string(level));
        command("war_tower " + std::to_string(floors));
        pass(7.0 * 86400);
        return letters("登塔榜奖励").size();
    };
    EXPECT_EQ(climb(52, 12), 0u) << "other lords are on higher floors";
    EXPECT_EQ(climb(100, 100), 1u);
    EXPECT_EQ(climb(100, 0), 1u);
}
