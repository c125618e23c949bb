/*
 * Tests the tower from four sides: the player's own climb with its boxes and daily rewards, the
 * rooms where lords fight a floor together, the seats that lords take from each other, and the
 * other lords' moves over many days. "tower N" marks floor N as finished, so the player stands
 * before floor N + 1, and the number of seats he may hold also grows with it. Fights in rooms are
 * started by a request or, in another lord's room, by being ready and letting some seconds pass.
 * Much depends on what earlier lines did, above all on which heroes already defend a seat.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "People.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "items/Items.h"
#include "proto/DailyCopy.pb.h"
#include "proto/TeamFight.pb.h"
#include "proto/Tower.pb.h"
#include "proto/Towermaster.pb.h"

namespace {

class TowerRulesTest : public ServerTest {
protected:
    static constexpr int kSoul = 110;
    TowerRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 60}});
        command("heroes 60 25");
    }
    msg::msgs13900 state() { return get<msg::msgs13900, msg::msgc13900>(); }
    // Asking for the seats also settles which holders the player has seen, and the server checks
    // that when he attacks.
    msg::msgs13800 seats() { return get<msg::msgs13800, msg::msgc13800>(); }
    // Attacks a seat with a line-up that starts at the hero with this position. Starts of 0, 6, 12
    // and 18 give line-ups of six without a common hero, while 5 shares one hero with the first.
    std::string contest(int seat, int firstHero) {
        return ask<msg::msgc13801>("level: " + std::to_string(seat) + " " + cards("card_list", firstHero));
    }
};

}  // namespace

TEST_F(TowerRulesTest, TowerFloorPaysAndItsBoxBlocksNextFight) {
    // Floor 1 is finished, so the next fight is for floor 2.
    command("tower 1");
    EXPECT_EQ(ask<msg::msgc13901>("card_list: 0"), "err_code: 请先布阵");
    EXPECT_TRUE(has(ask<msg::msgc13901>(cards()), "stage_id: 2 is_win: true"));
    EXPECT_EQ(received().back(), "msgs13903");
    EXPECT_TRUE(has(player.texts.back(), "role_id: 100001 new_stage_id: 2 reward_list"));
    EXPECT_EQ(gains(), "金币 +15000, 将魂 +120, 升星石 +3");
    // The floor is won, but the player stays on it until he has taken the box.
    EXPECT_TRUE(state().is_box());
    EXPECT_EQ(state().stage_id(), 2);
    EXPECT_EQ(ask<msg::msgc13901>(cards()), "err_code: 请先领取本层的通关宝箱");
    EXPECT_EQ(ask<msg::msgc13904>(), "stage_id: 2 new_stage_id: 3");
    EXPECT_EQ(gains(), "元宝 +20, 兵法书 +12");
    EXPECT_EQ(ask<msg::msgc13904>(), "err_code: 尚未达到领取条件");
    command("tower 100");
    // 101 is past the last floor, which is how a finished tower shows.
    EXPECT_EQ(state().stage_id(), 101);
    EXPECT_EQ(ask<msg::msgc13901>(cards()), "err_code: 镇河塔已通关");
}

TEST_F(TowerRulesTest, FloorOfPreviousDayPaysOnce) {
    command("tower 23");
    EXPECT_EQ(ask<msg::msgc13902>("reward_idx: 1"),
              "err_code: 尚未达到领取条件");  // the reward is available on the next day
    pass(86400);
    // Climbing further today must not change the reward, which goes by the floor of the previous
    // day.
    command("tower 41");
    EXPECT_EQ(state().prev_stage_id(), 23);
    // One diamond less than the price of the second reward.
    setItems(Item::diamond, 899);
    EXPECT_EQ(ask<msg::msgc13902>("reward_idx: 2"), "err_code: 3");
    setItems(Item::diamond, 900);
    EXPECT_EQ(ask<msg::msgc13902>("reward_idx: 2"), "reward_idx: 2");
    EXPECT_EQ(gains(), "元宝 -900, 将魂 +500, 寻宝令 +2");
    // The two rewards exclude each other: taking one uses up the day.
    EXPECT_EQ(ask<msg::msgc13902>("reward_idx: 1"), "err_code: 尚未达到领取条件");
    EXPECT_EQ(state().reward_idx(), 2);
    pass(86400);
    ask<msg::msgc13902>("reward_idx: 1");
    EXPECT_EQ(gains(), "将魂 +1000");
}

TEST_F(TowerRulesTest, HelperInTowerRoomIsPaidThreeTimes) {
    command("tower 10");
    ask<msg::msgc13701>("op_type: 2 team_type: 2 team_id: 49");
    ask<msg::msgc13703>("team_id: 49 op_type: 1 " + cards("card_ids"));
    const int64_t before = countOf(player, kSoul);
    // Being ready and then withdrawing must leave the room waiting. The three seconds afterwards
    // would be enough for a fight.
    for (const char* ready : {"true", "false"}) ask<msg::msgc13702>(std::string("team_id: 49 is_ready: ") + ready);
    pass(3);
    EXPECT_EQ(countOf(player, kSoul), before) << "the fight must wait for the player";
    // Three victories are paid with 50 each; the fourth fight brings nothing.
    for (const int64_t paid : {50, 50, 50, 0}) {
        const int64_t souls = countOf(player, kSoul);
        ask<msg::msgc13702>("team_id: 49 is_ready: true");
        pass(3);
        EXPECT_EQ(countOf(player, kSoul), souls + paid);
    }
    EXPECT_EQ(state().stage_id(), 11);  // the player's own floor doesn't change
    EXPECT_EQ(state().add_team_count(), 0);
}

TEST_F(TowerRulesTest, TowerRoomContinuesWithNextFloor) {
    command("tower 12");
    // Opens a room for floor 13, the one that follows the player's finished floor 12.
    const auto room = get<msg::msgs13701, msg::msgc13701>("op_type: 1 team_type: 2 def_team_id: 13").team_list(0);
    const std::string id = "team_id: " + std::to_string(room.team_id()) + " ";
    ask<msg::msgc13703>(id + "op_type: 1 " + cards("card_ids"));
    EXPECT_TRUE(has(ask<msg::msgc13705>(id + "def_team_id: 13"), "is_win: true"));
    EXPECT_EQ(state().stage_id(), 14);
    // The same room goes on with floor 14, without being opened or filled again.
    EXPECT_TRUE(has(ask<msg::msgc13705>(id + "def_team_id: 14"), "is_win: true"));
    EXPECT_EQ(state().stage_id(), 15);
    clearReceived();
    RoleRule::runLogin(player);
    EXPECT_EQ(std::ranges::count(received(), "msgs13709"), 1);  // the room still exists after a new login
}

// The client starts these fights.
TEST_F(TowerRulesTest, AutomaticStartStaysOnUntilDefeatOrLogin) {
    std::string room;
    const Lord& weakest = *std::ranges::min_element(lords(), {}, &Lord::power);
    // Opens a room for this floor with automatic start switched on. The lambda writes the new id
    // into `room`, so later requests address the latest room. The weakest lord comes along, which
    // leaves the result to the number of the player's own heroes.
    const auto open = [&](int floor, int heroes) {
        command("tower " + std::to_string(floor - 1));
        const std::string kind = "op_type: 1 team_type: 2 def_team_id: " + std::to_string(floor);
        room = "team_id: " + std::to_string(get<msg::msgs13701, msg::msgc13701>(kind).team_list(0).team_id()) + " ";
        ask<msg::msgc13703>(room + "op_type: 1 " + cards("card_ids", 0, heroes));
        ask<msg::msgc13707>(room + "cfg_type: 1 is_open: true");
        ask<msg::msgc13708>(room + "friend_id: " + std::to_string(weakest.id));
        clearReceived();
        // Eight seconds without a fight show that the server leaves the start to the client, even
        // with automatic start on.
        for (int second = 0; second < 8; ++second) pass(1);
        EXPECT_EQ(std::ranges::count(received(), "msgs13705"), 0);
    };
    open(14, 6);
    EXPECT_TRUE(has(ask<msg::msgc13705>(room + "def_team_id: 14"), "is_win: true"));
    EXPECT_TRUE(player.hasReceived("is_auto_fight: true"));
    // Logging in again switches automatic start off, although the last fight was won.
    RoleRule::runLogin(player);
    EXPECT_TRUE(player.hasReceived("is_auto_fight: false"));

    ask<msg::msgc13704>(room + "op_type: 1 role_id: " + std::to_string(player.role().id));
    // A single hero on floor 100 makes sure of the defeat.
    open(100, 1);
    EXPECT_TRUE(has(ask<msg::msgc13705>(room + "def_team_id: 100"), "is_win: false"));
    EXPECT_TRUE(player.hasReceived("is_auto_fight: false"));
}

TEST_F(TowerRulesTest, RoomOfComputerControlledLordMovesToNextFloorAfterVictory) {
    // The floor of this room isn't fixed, so the test asks for it and counts from there.
    const int floor = static_cast<int>(
        get<msg::msgs13701, msg::msgc13701>("op_type: 2 team_type: 2 team_id: 49").team_list(0).def_team_id());
    ask<msg::msgc13703>("team_id: 49 op_type: 1 " + cards("card_ids"));
    for (int next = floor + 1; next <= floor + 2; ++next) {
        // Readiness has to be declared anew for every floor.
        ask<msg::msgc13702>("team_id: 49 is_ready: true");
        clearReceived();
        pass(3);
        // The space after the number keeps floor 5 from matching floor 50.
        EXPECT_TRUE(player.hasReceived("def_team_id: " + std::to_string(next) + " ")) << next;
    }
}

TEST_F(TowerRulesTest, TowerSeatsCanBeWonAndPayDaily) {
    command("tower 20");
    // With 20 floors finished, seat 4 is within reach but seat 5 isn't.
    EXPECT_EQ(contest(5, 0), "err_code: 请先通关对应楼层");
    EXPECT_FALSE(has(contest(4, 0), "oldmaster_name"));  // the seat was free
    // Taking a free seat doesn't start the waiting time, unlike the attack on a held one below.
    EXPECT_EQ(seats().cd_time(), 0);
    EXPECT_EQ(contest(3, 6), "err_code: 队伍已满，无法再争夺塔主");  // the lord can hold only one seat so far
    command("tower 40");
    EXPECT_EQ(contest(3, 5), "err_code: 武将正在守卫其他塔主之位");  // one of the heroes defends the other seat
    const std::string won = contest(3, 6);
    EXPECT_TRUE(has(won, "new_master_log"));
    EXPECT_TRUE(has(won, "cd_time: 600"));
    EXPECT_EQ(seats().role_log_list(0).state(), 1);
    command("tower 60");
    EXPECT_EQ(contest(2, 12), "err_code: 争夺冷却中，请稍后再来");
    const int64_t diamonds = countOf(player, Item::diamond);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ask<msg::msgc13803>(), "cd_time: 0");  // the second request is free
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 50);
    // Heroes 12 to 17 now hold seat 8, which the refused defence below relies on.
    EXPECT_TRUE(has(contest(8, 12), "new_master_log"));
    // This would be the fourth seat after 4, 3 and 8, so seat 3 is given up.
    EXPECT_TRUE(has(contest(12, 18), "new_master_log"));  // the lord can hold three seats, so he loses the lowest one
    EXPECT_EQ(seats().master_log_list(0).level(), 12) << "the newest entry comes first";
    EXPECT_EQ(ask<msg::msgc13802>("level: 12 " + cards("card_list", 12)), "err_code: 武将正在守卫其他塔主之位")
        << "they defend seat 8";
    // Replaces the defenders of seat 12 by a single hero. The list of seats must then show the
    // power that this reply gives.
    const auto defence = get<msg::msgs13802, msg::msgc13802>("level: 12 " + cards("card_list", 18, 1));

    std::vector<int> held;
    const msg::msgs13800 all = seats();
    for (const auto& master : all.tower_master_list()) {
        if (master.role_id() == player.role().id) held.push_back(master.level());
        if (master.level() == 12)
            EXPECT_EQ(std::pair(master.power(), master.role_level()), std::pair(defence.power(), 60));
    }
    EXPECT_EQ(held, (std::vector{4, 8, 12}));
    pass(86400);
    EXPECT_EQ(letters("塔主占领奖励").size(), 3u);  // one mail per seat
    // The three mails bring 40 souls times the number of the seat: 4, 8 and 12 give 160, 320 and
    // 480.
    EXPECT_EQ(lettersBrought("塔主占领奖励", kSoul), 160 + 320 + 480);
}

// A lord takes a free seat while another player still sees it as free.
TEST_F(TowerRulesTest, PlayerDoesNotAttackHolderWhomHeHasNotSeen) {
    Player& rival = meet("赵云", 60);
    for (Player* lord : {&player, &rival}) Command::run(*lord, "tower 45");
    // The result isn't needed, but the request is: it shows the player seat 8 while it is still
    // free.
    seats();
    // One hero is a weak defence, so that the player's six can win later.
    askAs<msg::msgc13801>(rival, "level: 8 " + cardsOf(rival, "card_list", 0, 1));
    EXPECT_EQ(contest(8, 0), "err_code: 已被他人抢先占据");
    // The refusal comes with a fresh list of seats. Now the player has seen the holder, and the
    // same attack is allowed further down.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs13800", "msgs13801"}));
    const msg::msgs13800 masters = seats();
    EXPECT_EQ(findIn(masters.tower_master_list(), 8, &msg::msgtowermaster::level)->name(), "赵云");
    ASSERT_TRUE(has(contest(8, 0), "new_master_log"));
    // The loser gets the new list without asking for it.
    EXPECT_EQ(rival.names.back(), "msgs13800");
    const auto told = lettersOf(rival, "塔主之争");
    ASSERT_EQ(told.size(), 1u);
    EXPECT_TRUE(has(told[0].text(), "击败了您的守军"));
    EXPECT_EQ(seats().master_log_list(0).oldmaster_name(), "赵云");
    const auto lost = getAs<msg::msgs13800, msg::msgc13800>(rival).role_log_list(0);
    // In a lord's own log, state 3 is a lost defence, as state 1 was a won attack and 2 below is a
    // failed one.
    EXPECT_EQ(std::pair(lost.level(), lost.state()), std::pair(8, 3));
    const auto failed = getAs<msg::msgs13801, msg::msgc13801>(rival, "level: 8 " + cardsOf(rival, "card_list", 0, 1));
    EXPECT_FALSE(failed.has_new_master_log());
    // A failed attack starts the waiting time as well.
    EXPECT_EQ(std::pair(failed.cd_time(), failed.new_role_log_list(0).state()), std::pair(600, 2));
    // The rival no longer holds the seat, so he can't change its defenders.
    EXPECT_EQ(askAs<msg::msgc13802>(rival, "level: 8 " + cardsOf(rival)), "err_code: 已被他人抢先占据");
}

TEST_F(TowerRulesTest, LordsMoveToBetterTowerSeats) {
    // Returns the power of the holder for each taken seat, ordered by seat, and checks on the way
    // that no lord holds two.
    const auto powers = [this] {
        std::map<int, int64_t> all;
        std::set<int64_t> lords;
        const msg::msgs13800 masters = seats();
        for (const auto& master : masters.tower_master_list()) {
            all[master.level()] = master.power();
            EXPECT_TRUE(lords.insert(master.role_id()).second) << master.name() << " has two seats";
        }
        return all;
    };
    // Passes the days one by one, so that the lords get many chances to move.
    for (int day = 0; day < 40; ++day) pass(86400);
    const std::map<int, int64_t> all = powers();
    std::string text;
    for (const auto& [seat, power] : all) text += std::to_string(seat) + ":" + std::to_string(power) + " ";
    ASSERT_GE(all.size(), 10u);
    // The map is sorted by seat, so this compares the holder of the highest taken seat with that
    // of the lowest.
    EXPECT_GT(all.rbegin()->second, all.begin()->second) << text;
    // The strongest holder of all must have ended up in seat 20.
    EXPECT_EQ(std::ranges::max_element(all, {}, [](const auto& one) { return one.second; })->first, 20) << text;
}
