/*
 * Checks three kinds of bosses by sending attacks and moving the server's clock: world bosses that
 * all lords share, exclusive bosses that one lord occupies, and a cross-server boss that is open
 * at certain times. The damage and troop counts from the fight reports are compared with rankings,
 * letters and later states of the boss. Computer lords attack world bosses while time passes, so
 * the tests read a boss again before they count on its state. Time limits are often checked twice,
 * one second early and at the exact moment.
 */
#include <algorithm>
#include <cmath>
#include <functional>

#include "Commands.h"
#include "People.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "battle/Fight.h"
#include "items/Pool.h"
#include "proto/wroldboss.pb.h"
#include "shared/contests/BossTables.h"

namespace {

class BossRulesTest : public ServerTest {
protected:
    // The tests depend on these levels. At lord level 70 the fifth world boss is still closed, and
    // at level 35 of the building so is the fifth exclusive boss. Raising either value breaks the
    // refusals that are expected for id 5.
    BossRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 70}});
        command("heroes 75 25");
        command("building 1 35");
        giveItems(player, {{Item::diamond, 100000}});
    }
    // self() returns the lord's own counters and bosses() the state of the bosses. Both send a new
    // request each time, so two calls around an action show its effect.
    msg::msgs12407 self() { return get<msg::msgs12407, msg::msgc12407>(); }
    msg::msgs12408 bosses() { return get<msg::msgs12408, msg::msgc12408>(); }
};

}  // namespace

TEST_F(BossRulesTest, PlayerCanAttackWorldBossTwiceUntilItFalls) {
    // Other lords may have attacked already, so the later count is compared with this one and not
    // with zero.
    const int taken = bosses().wn_boss_list(0).challenge_times();
    const auto first = get<msg::msgs12410, msg::msgc12410>("id: 1 " + cards());
    EXPECT_LE(first.report().fight_size(), 7);
    EXPECT_GT(first.raward_list_size(), 0);
    EXPECT_TRUE(has(gains(), "金币 +20000, ")) << "the shown reward must also be paid";
    // A team of five is refused without using an attempt, because the second full attack below
    // still goes through.
    EXPECT_EQ(ask<msg::msgc12410>("id: 1 " + cards("card_list", 0, 5)), "err_code: 进攻部队数量必须为6");
    const auto second = get<msg::msgs12410, msg::msgc12410>("id: 1 " + cards());
    EXPECT_EQ(ask<msg::msgc12410>("id: 1 " + cards()), "err_code: 该首领本轮已挑战2次，重生后可再次挑战");
    EXPECT_EQ(ask<msg::msgc12410>("id: 5 " + cards()), "err_code: 功能尚未开启");
    EXPECT_EQ(bosses().wn_boss_list(0).challenge_times(), taken + 2);
    EXPECT_EQ(bosses().wn_boss_list(0).role_challenge_times(), 2);
    const auto ranking = get<msg::msgs12411, msg::msgc12411>("id: 1");
    const auto* own = findIn(ranking.rankinfo(), player.role().id, &msg::msgroledamagerankinfo::role_id);
    ASSERT_TRUE(own);
    EXPECT_EQ(std::pair(own->level(), own->value()),
              std::pair(70, damageOf(first.report()) + damageOf(second.report())));
    // No second player takes part in this test, so every other row must belong to a computer lord,
    // and the result of the lookup can be dereferenced.
    for (const auto& entry : ranking.rankinfo()) {
        if (entry.role_id() == player.role().id) continue;
        const Lord& lord = *findComputerLord(entry.role_id());
        EXPECT_EQ(std::pair(entry.role_name(), entry.level()), std::pair(lord.name, lord.level));
    }
    // Two of ten attempts are used, which leaves 8. The refresh time starts now, and one attempt
    // returns after 7200 seconds, so 7199 aren't enough.
    EXPECT_EQ(std::tuple(self().challenge_times(), self().all_times(), self().refresh_time()), std::tuple(8, 2, now()));
    pass(7199);
    EXPECT_EQ(self().challenge_times(), 8);
    pass(1);
    EXPECT_EQ(self().challenge_times(), 9);
}

// Other lords also attack the boss, but leave the player two attacks for a day. A defeated boss returns after half an
// hour.
TEST_F(BossRulesTest, DefeatedWorldBossReturnsAfterHalfAnHour) {
    pass(80000);
    for (int boss = 0; boss < 6; ++boss) {
        // The list counts from 0 and the ids in the table from 1, hence boss + 1.
        const int left =
            WholeNationBossConfig::find(boss + 1)->challenge_time - bosses().wn_boss_list(boss).challenge_times();
        EXPECT_EQ(left, BossHall::kTriesPerLife) << boss;
    }
    // 80000 seconds plus up to 12 × 1200 = 14400 go beyond the day of 86400, after which other
    // lords may use the last two attacks. The loop stops at the first step that finds the boss
    // dead.
    for (int i = 0; i < 12 && bosses().wn_boss_list(0).deadtime() == 0; ++i) pass(1200);
    EXPECT_EQ(bosses().wn_boss_list(0).challenge_times(), 10);
    EXPECT_EQ(ask<msg::msgc12410>("id: 1 " + cards()), "err_code: Boss已阵亡！");
    // The boss died within the last step of 1200 seconds, so the remaining wait is positive. It
    // ends 1799 seconds after the death, one second before the return.
    pass(static_cast<double>(bosses().wn_boss_list(0).deadtime() + 1799 - now()));
    EXPECT_NE(bosses().wn_boss_list(0).deadtime(), 0);
    pass(1);
    EXPECT_EQ(bosses().wn_boss_list(0).deadtime(), 0);
    // Other lords may attack the returned boss at once, so the count needn't be 0.
    EXPECT_LT(bosses().wn_boss_list(0).challenge_times(), 10);
}

TEST_F(BossRulesTest, LordWithMostDamageIsRewardedWhenWorldBossFalls) {
    pass(80000);  // other lords leave two attacks
    // The player makes the last two attacks himself, so the boss falls inside this loop and the
    // letter is there without any time passing.
    for (int time = 0; time < BossHall::kTriesPerLife; ++time) ask<msg::msgc12410>("id: 2 " + cards());
    EXPECT_EQ(lettersBrought("全民首领伤害第一", Item::gold), 250000);
    EXPECT_GT(bosses().wn_boss_list(1).deadtime(), 0);
}

// The hall of the player still shows the boss alive.
TEST_F(BossRulesTest, PlayerReceivesFallenBossWhenHisAttackIsRefused) {
    Player& rival = meet("赵云", 70);
    pass(80000);  // other lords leave two attacks
    // The rival uses both remaining attacks. No time passes after that, so the time of death below
    // equals now().
    for (int time = 0; time < BossHall::kTriesPerLife; ++time) askAs<msg::msgc12410>(rival, "id: 2 " + cardsOf(rival));
    EXPECT_EQ(ask<msg::msgc12410>("id: 2 " + cards()), "err_code: Boss已阵亡！");
    EXPECT_TRUE(player.hasReceived("deadtime: " + std::to_string(now())));
}

TEST_F(BossRulesTest, BossTokensHavePriceAndTryRewardsArePaidOnce) {
    EXPECT_EQ(ask<msg::msgc12409>(),
              "err_code: 今日次数已用完");  // attempts can't be bought while the lord still has some
    // The first token of a day costs 100 diamonds, as the end of this test shows, and the first
    // three cost 400 together.
    const int64_t diamonds = countOf(player, Item::diamond), orders = countOf(player, 306);
    EXPECT_EQ(ask<msg::msgc12413>("id: 306 num: 3"), "id: 306 num: 3 ex_boss_buy_times: 3");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 400);
    EXPECT_EQ(countOf(player, 306), orders + 3);
    EXPECT_EQ(ask<msg::msgc12413>("id: 306 num: 3"), "id: 306 num: 3 ex_boss_buy_times: 6");
    EXPECT_EQ(gains(), "元宝 -700, 讨伐令 +3") << "the fourth and the fifth cost 200, the sixth 300";
    EXPECT_EQ(ask<msg::msgc12413>("id: 101 num: 3"), "err_code: 功能尚未开启");
    EXPECT_EQ(ask<msg::msgc12414>("id: 1"), "err_code: 尚未达到领取条件");
    command("boss_tries 1");
    EXPECT_EQ(ask<msg::msgc12414>("id: 1"), "id: 1 reward_list: 1");
    EXPECT_EQ(gains(), "金币 +50000, 讨伐令 +1");
    EXPECT_EQ(ask<msg::msgc12414>("id: 1"), "err_code: 礼包已领取");
    // A lord can attack each boss twice, so ten attempts need five bosses, and the fifth isn't
    // open at level 70.
    setAttrs(player, {{PlayerAttr::level, 80}});
    for (const int boss : {1, 2, 3, 4, 5}) {  // uses up the ten attempts
        for (int time = 0; time < BossHall::kTriesPerLife; ++time)
            ask<msg::msgc12410>("id: " + std::to_string(boss) + " " + cards());
    }
    EXPECT_EQ(ask<msg::msgc12409>(), "challenge_times: 1 buy_times: 1");
    EXPECT_EQ(gains(), "元宝 -200");
    EXPECT_EQ(ask<msg::msgc12409>(), "err_code: 今日次数已用完") << "he has one attempt again";
    pass(86400);
    EXPECT_EQ(std::pair(self().buy_times(), self().ex_boss_buy_times()), std::pair(0, 0));
    ask<msg::msgc12413>("id: 306 num: 1");
    EXPECT_EQ(gains(), "元宝 -100, 讨伐令 +1") << "the price starts again each day";
}

TEST_F(BossRulesTest, ExclusiveBossPaysOwnerAfterFiveMinutes) {
    // This is one hour before the boss appears. Until then it counts as dead, and its lift time
    // points to 13:00.
    command("until 1 12:00");
    EXPECT_TRUE(bosses().ex_boss_list(0).dead());
    EXPECT_EQ(bosses().ex_boss_list(0).lift_time(), now() + 3600);
    EXPECT_EQ(ask<msg::msgc12412>("id: 1 " + cards()), "err_code: 首领尚未出现");
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs12408", "msgs12412"})) << "his hall may still show the boss";
    command("until 1 13:00");
    // The single order must survive the next two refusals, because the attack on the first boss
    // spends it.
    setItems(306, 1);
    EXPECT_EQ(ask<msg::msgc12412>("id: 5 " + cards()), "err_code: 功能尚未开启") << "needs level 37 of the main hall";
    EXPECT_EQ(ask<msg::msgc12412>("id: 4 " + cards()), "err_code: 物品不足") << "costs two orders";
    const auto fought = get<msg::msgs12412, msg::msgc12412>("id: 1 " + cards());
    EXPECT_EQ(countOf(player, 306), 0);
    const auto& army = fought.report().defence();
    // The health is the percentage of troops left, rounded up. One soldier of 1000 gives 0.1 and
    // is shown as 1, so 0 means that none is left.
    EXPECT_EQ(fought.boss_info().hp(), std::ceil(100.0 * static_cast<double>(army.force_num_result()) /
                                                 static_cast<double>(army.force_num_init())));
    // The boss must survive this fight, because the test attacks the remaining troops again later.
    // The player becomes the owner although the boss isn't defeated.
    ASSERT_GT(fought.boss_info().hp(), 0);
    EXPECT_EQ(fought.boss_info().roleinfo().role_id(), player.role().id);
    // No orders are left, yet the error names the occupied boss, so this rule is checked before
    // the price.
    EXPECT_EQ(ask<msg::msgc12412>("id: 3 " + cards()), "err_code: 同一时间只能占领一个首领");
    ask<msg::msgc10210>("name: '新君'");
    EXPECT_EQ(bosses().ex_boss_list(0).roleinfo().role_name(), "新君");
    // Without this pointer the lord counts as offline while the 300 seconds run out. It has to be
    // restored before the login runs.
    player.role().player = nullptr;  // offline players get the reward, too
    pass(299);
    EXPECT_EQ(bosses().ex_boss_list(0).roleinfo().role_id(), player.role().id);
    pass(1);
    player.role().player = &player;
    RoleRule::runLogin(player);
    const auto [prize, count] = poolOf(ExclusiveBossConfig::find(1)->drop_id).front();
    EXPECT_EQ(lettersBrought("专属首领奖励", prize), count);
    EXPECT_EQ(bosses().ex_boss_list(0).roleinfo().role_id(), 0);
    // The owner is gone but the damage stays, so the next fight starts with the troops that
    // survived the first one.
    EXPECT_EQ(bosses().ex_boss_list(0).hp(), fought.boss_info().hp());
    setItems(306, 1);
    const auto again = get<msg::msgs12412, msg::msgc12412>("id: 1 " + cards());
    EXPECT_EQ(again.report().defence().force_num_init(), army.force_num_result());
    // 300 seconds have passed since 13:00, so 1499 more make 1799, and the last second completes
    // the half hour.
    pass(1499);
    EXPECT_FALSE(bosses().ex_boss_list(0).dead());
    pass(1);
    EXPECT_TRUE(bosses().ex_boss_list(0).dead()) << "the boss leaves after half an hour";
}

TEST_F(BossRulesTest, PlayerDoesNotAttackOwnerWhomHeHasNotSeen) {
    Player& rival = meet("赵云", 70);
    Command::run(rival, "building 1 35");
    for (Player* lord : {&player, &rival}) giveItems(*lord, {{306, 1}});
    command("until 1 13:00");
    // The player loads the hall while the boss has no owner. The rival takes the boss only
    // afterwards, so the player's view is out of date when he attacks.
    bosses();
    const int64_t orders = countOf(player, 306);
    askAs<msg::msgc12412>(rival, "id: 1 " + cardsOf(rival));
    EXPECT_EQ(ask<msg::msgc12412>("id: 1 " + cards()), "err_code: 已被他人抢先占据");
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs12408", "msgs12412"}));
    EXPECT_EQ(countOf(player, 306), orders);
    // The same request works now, because the refusal has shown the player the new owner. The
    // rival loses the boss and is told by a message and a letter.
    const auto fought = get<msg::msgs12412, msg::msgc12412>("id: 1 " + cards());
    ASSERT_EQ(fought.boss_info().roleinfo().role_id(), player.role().id);
    EXPECT_EQ(rival.names.back(), "msgs12408");
    EXPECT_EQ(lettersOf(rival, "专属首领易主").size(), 1u);
}

TEST_F(BossRulesTest, CrossServerBossFightsAllTeamsInOneRequest) {
    // Twelve cards make two teams of six, with one flag for each team. Only the second team is
    // paid for, which costs 360 diamonds.
    const std::string attack = "id: 1 " + cards("card_list", 0, 12) + "user_gold: false user_gold: true";
    command("until 1 19:00");
    EXPECT_EQ(ask<msg::msgc12416>(attack), "err_code: Boss未开启或已结束");
    command("until 2 19:00");
    EXPECT_EQ(ask<msg::msgc12416>("id: 1 " + cards("card_list", 0, 11)), "err_code: 请先设置阵容");
    // The limit lies at 15: heroes with 14 are refused, and the same attack runs with 15.
    command("heroes 75 14");
    EXPECT_EQ(ask<msg::msgc12416>(attack), "err_code: 武将星级不足或已经出战");
    command("heroes 75 15");
    const auto fought = get<msg::msgs12416, msg::msgc12416>(attack);
    EXPECT_EQ(fought.report_list_size(), 2);
    EXPECT_TRUE(has(gains(), "元宝 -360, ")) << "the price for one team, and then the rewards";
    EXPECT_EQ(ask<msg::msgc12416>(attack), "err_code: 挑战次数不足");
    const auto state = get<msg::msgs12415, msg::msgc12415>("id: 1");
    EXPECT_EQ(std::tuple(state.change_times(), state.card_list_size()), std::tuple(2, 12));
    EXPECT_EQ(state.self_damege(), damageOf(fought.report_list(0)) + damageOf(fought.report_list(1)));
    const auto* own = findIn(state.damege_list(), player.role().id, &msg::msgcsbossdamageinfo::role_id);
    ASSERT_TRUE(own);
    EXPECT_EQ(own->damege(), state.self_damege());
    command("until 2 20:00");
    // The reply is a temporary object, so the list must be copied. A reference to it would dangle
    // after this line.
    const auto last = get<msg::msgs12415, msg::msgc12415>("id: 1").damege_list();
    // The place is the index in the list plus one, which is right only if the list is sorted by
    // falling damage, as checked next.
    const auto place = std::ranges::find(last, player.role().id, &msg::msgcsbossdamageinfo::role_id) - last.begin() + 1;
    EXPECT_TRUE(std::ranges::is_sorted(last, std::greater(), &msg::msgcsbossdamageinfo::damege));
    pass(1);
    ASSERT_EQ(letters("跨服首领排行奖励").size(), 1u);
    EXPECT_TRUE(has(letters("跨服首领排行奖励")[0].text(), "第" + std::to_string(place) + "名"));
    // The first place brings 1000, places 2 and 3 bring 800, places 4 to 10 bring 500, and lower
    // places bring 300.
    EXPECT_EQ(lettersBrought("跨服首领排行奖励", 337), place == 1 ? 1000 : place <= 3 ? 800 : place <= 10 ? 500 : 300);
    command("until 3 9:00");
    EXPECT_EQ((get<msg::msgs12415, msg::msgc12415>("id: 1").change_times()), 0);
}
