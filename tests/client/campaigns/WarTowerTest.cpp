/*
 * Tests the second tower, where the player climbs floors alone or in a room with another lord,
 * sweeps passed floors for coupons or diamonds, and can buy a pack. The tests push the state of
 * the tower, then tap or call the manager, and compare texts and requests. The floor to fight is
 * the one after cur_level, and separate counters limit the floors and the room fights of a day. A
 * room comes before the invite list, and joining or returning to one sends the stored line-up.
 */
#include "Recharge/SystemManager.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Widgets.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Friend.pb.h"
#include "proto/TeamFight.pb.h"
#include "shared/account/ShopConfig.h"
#include "support/StageTest.h"

namespace {

class WarTowerTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        setLord(52);
        // A fixed server time keeps the remaining days of the pack the same in each run.
        push<msg::msgs10202>("cur_time: 1000000");
        clearSent();
    }
    WarTowerManager& tower() { return WarTowerManager::instance(); }
    // The state arrives after the panel has opened, so the panel must refresh from the message.
    // Requests sent on opening are dropped before that; those sent in answer to the state stay in
    // the queue.
    Dialog& openTower(const std::string& info) {
        Dialog& panel = *scene().openDialog("SingleDaily.WarTowerMainPanel");
        wait(1);
        clearSent();
        push<msg::msgs14705>(info);
        wait(0.5f);
        return panel;
    }
};

}  // namespace

TEST_F(WarTowerTest, CouponPriceRisesWithPurchasesOfDay) {
    struct Case {
        int bought, count, cost;
    };
    // The first five purchases of a day cost 10 each, the next ones 20. After 4 purchases, 3 more
    // cost 10 + 20 + 20 = 50; from none, 6 cost 5 * 10 + 20 = 70. After 50 purchases, two cost 100
    // together.
    for (const Case& c : {Case{0, 1, 10}, Case{4, 1, 10}, Case{4, 3, 50}, Case{0, 6, 70}, Case{50, 2, 100}})
        EXPECT_EQ(SweepBuyConfig::costOf(c.bought, c.count), c.cost) << c.bought;
}

TEST_F(WarTowerTest, RankingShowsOwnNameWithoutPlace) {
    push<msg::msgs10200>("id: 1 name: '刘玄德'");
    push<msg::msgs14706>("tower_rank_list { rank: 1 roleid: 5 name: '曹孟德' value: 30 }");
    Dialog& panel = *scene().openDialog("SingleDaily.WarTowerRankPanel");
    wait(0.5f);
    // The ranking holds another lord alone, so the player's own row has to take its name from his
    // profile. Both names are joined into one check.
    EXPECT_EQ(textOf(panel, "Scroll.updateItem1.userid") + textOf(panel, "mine.row.userid"), "曹孟德刘玄德");
}

TEST_F(WarTowerTest, SelectedFloorShowsFightSweepOrLock) {
    // With 12 floors passed, the panel selects floor 13 by itself. It can be fought but not swept.
    Dialog& panel = openTower("cur_level: 12 max_level: 12 challenge_times: 3 saodang_juan: 1");
    EXPECT_EQ(textOf(panel, "team.cengshu"), "第13层");
    EXPECT_EQ(textOf(panel, "team.climb.today"), "3/15");
    EXPECT_TRUE(isShown(panel, "team.climb.tiaozhan"));
    EXPECT_FALSE(isShown(panel, "team.saodang"));
    // The mark on the reward belongs to floors not yet passed: 13 has it, 12 below doesn't.
    EXPECT_TRUE(isShown(panel, "team.jiangli.cell1.shoutong"));
    // The rows are searched by the text on their sign, because the row number of a floor depends
    // on how far the list is scrolled. The function returns at the first match; a floor not among
    // the six rows fails the test.
    const auto choose = [&](const std::string& floor) {
        for (int i = 1; i <= 6; ++i) {
            const std::string row = "ScrollView.updateItem" + std::to_string(i);
            if (textOf(panel, row + ".sign.text") == floor) return tap(panel, row + ".wall");
        }
        ADD_FAILURE() << floor << " is out of sight";
    };
    choose("第12层");
    EXPECT_TRUE(isShown(panel, "team.saodang"));
    EXPECT_FALSE(isShown(panel, "team.jiangli.cell1.shoutong"));
    choose("第14层");
    EXPECT_EQ(textOf(panel, "team.locked"), "通关第13层后开启");
    // The new state also uses up the 15 floors of the day, which the tap on the fight button needs
    // below.
    push<msg::msgs14705>("cur_level: 12 max_level: 12 challenge_times: 15");
    EXPECT_EQ(textOf(panel, "team.cengshu"), "第14层");  // the player's choice stays
    choose("第13层");
    tap(panel, "team.climb.tiaozhan");
    EXPECT_EQ(tips(), std::vector<std::string>{"今日挑战层数已达上限"});
    // Floor 13, chosen above, is passed now, so its fight button disappears.
    push<msg::msgs14705>("cur_level: 100 max_level: 100");
    EXPECT_FALSE(isShown(panel, "team.climb.tiaozhan"));
}

TEST_F(WarTowerTest, SweepUsesCouponsOrAsksForDiamonds) {
    openTower("cur_level: 12");
    // Five coupons are enough for five sweeps, so the request goes out at once with user_gold 0.
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 345 num: 5 }");
    tower().checkSaoDangBuy(5, 12);
    EXPECT_SENT("msgc14712", "level: 12 num: 5 user_gold: 0");
    // The reply also sets the day's purchases to 4, on which the price below depends.
    reply<msg::msgs14712>("saodang_week_times: 10 saodang_day_buy_times: 4 reward_list { id: 342 num: 100 }");
    EXPECT_TRUE(tower().isHaveSaoDangReward());
    wait(1);
    EXPECT_NE(scene().getDialog("WarTowerSaoDangRewardPanel"), nullptr);
    // With one coupon short, the question covers all five sweeps and not just the missing one,
    // which would cost 10.
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 345 num: 4 }");
    tower().checkSaoDangBuy(5, 12);
    EXPECT_NOTHING_SENT();
    wait(1);
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "90");  // 10, and four times 20
    tap(needDialog("CostConfirmPanel"), "ok");
    // After the player agrees, the same request is sent with user_gold 1, which stands for paying
    // with diamonds.
    EXPECT_SENT("msgc14712", "level: 12 num: 5 user_gold: 1");
    // Collecting the reward clears the flag that the sweep has set.
    reply<msg::msgs14709>("saodang_reward: 1");
    EXPECT_FALSE(tower().isHaveSaoDangReward());
}

TEST_F(WarTowerTest, RoomIsNotCreatedWithoutRemainingRoomFights) {
    Dialog& panel = openTower("cur_level: 12 max_level: 12 team_times: 2");
    tap(panel, "team.climb.tiaozhan");
    wait(1);
    // The room panel itself still opens; the limit of two room fights is checked when the player
    // wants to create a room by inviting.
    tap(needDialog("WarTowerTeamPanel"), "hero2.TeamWarRoleView.empty.invite");
    EXPECT_EQ(tips(), std::vector<std::string>{"今日组队次数已用完，可独自挑战"});
    EXPECT_NOTHING_SENT();
}

// The room belongs to another lord, so the player can fight there even if he can't pass more floors today.
TEST_F(WarTowerTest, PlayerCanReturnToRoomWithoutRemainingFloors) {
    Dialog& panel = openTower("cur_level: 12 max_level: 12 challenge_times: 15");
    push<msg::msgs13709>(
        "team_info { team_id: 5 team_type: 3 captain_id: 9 def_team_id: 7 "
        "member_list { role_id: 9 } member_list { role_id: 1 } }");
    // Reads the button anew at each call, since its words change with the room.
    const auto words = [&panel] { return panel.need<Button>("team.climb.tiaozhan").getString(); };
    EXPECT_EQ(words(), "返回房间");
    tap(panel, "team.climb.tiaozhan");
    wait(1);
    Dialog& room = needDialog("WarTowerTeamPanel");
    // The room is for floor 7, but the player has already passed 12, so helping there doesn't
    // count for him.
    EXPECT_EQ(textOf(room, "refusal"), "协助第7层，不计自己层数");
    // The player has used up his fights in rooms for today.
    push<msg::msgs14705>("cur_level: 12 max_level: 12 team_times: 2");
    EXPECT_EQ(textOf(room, "refusal"), "今日组队次数已用完，离开房间后可独自挑战");
    clearSent();
    // With the room fights used up, the button sends nothing, though the player is still in the
    // room.
    tap(room, "battle");
    EXPECT_NOTHING_SENT();
    tap(room, "exitbtn");
    // Only the name of the message is compared, which is nine characters long.
    EXPECT_EQ(nextSent().substr(0, 9), "msgc13704");
    // The room panel closes when the server confirms that the player has left, and the main panel
    // offers the normal fight again.
    reply<msg::msgs13704>("team_id: 5 role_id: 1");
    wait(1);
    EXPECT_EQ(scene().getDialog("WarTowerTeamPanel"), nullptr);
    EXPECT_EQ(words(), "挑战");
}

TEST_F(WarTowerTest, InviteListOpensOnlyAfterRoomIsCreated) {
    Dialog& panel = openTower("cur_level: 12 max_level: 12");
    tap(panel, "team.climb.tiaozhan");
    wait(1);
    Dialog& room = needDialog("WarTowerTeamPanel");
    tap(room, "hero2.TeamWarRoleView.empty.invite");
    // The room is for the next floor, 12 + 1.
    EXPECT_SENT("msgc13701", "op_type: 1 team_type: 3 def_team_id: 13");
    // After a refusal the list stays hidden, and the next tap has to ask for a room again instead
    // of waiting for this one.
    reply<msg::msgs13701>("err_code: 14711");
    wait(1);
    EXPECT_FALSE(isShown(room, "InviteListNode"));
    tap(room, "hero2.TeamWarRoleView.empty.invite");
    reply<msg::msgs13701>("op_type: 1 team_list { team_id: 5 team_type: 3 captain_id: 1 member_list { role_id: 1 } }");
    wait(1);
    ASSERT_TRUE(isShown(room, "InviteListNode"));
    tap(room, "InviteListNode.drawer.family");
    // Takes the last tip, so earlier ones don't matter.
    EXPECT_EQ(tips().back(), "请先加入军团");
    push<msg::msgs13709>("team_info { team_type: 3 }");  // the room is closed
    wait(1);
    EXPECT_EQ(scene().getDialog("WarTowerTeamPanel"), nullptr);
}

// The server sends the same list of guests for the tower as for the drill ground, which opens at a lower level.
TEST_F(WarTowerTest, InviteListMarksFriendsBelowLevelOfTower) {
    push<msg::msgs10900>(
        "friend_list { role { id: 7 name: '云长' } level: 49 online: true is_friend: true }"
        "friend_list { role { id: 8 name: '翼德' } level: 50 online: true is_friend: true }");
    Dialog& panel = openTower("cur_level: 12 max_level: 12");
    // The room already exists with the player as captain, so the tap on the invite button can open
    // the list at once.
    push<msg::msgs13709>("team_info { team_id: 5 team_type: 3 captain_id: 1 member_list { role_id: 1 } }");
    // The list of guests holds ids alone. Names and levels come from the friends pushed before.
    reply<msg::msgs12515>("friend_list { friend_id: 7 } friend_list { friend_id: 8 }");
    tap(panel, "team.climb.tiaozhan");
    wait(1);
    Dialog& room = needDialog("WarTowerTeamPanel");
    tap(room, "hero2.TeamWarRoleView.empty.invite");
    wait(1);
    const auto row = [this, &room](int number) {
        return textOf(room, "InviteListNode.drawer.list.updateItem" + std::to_string(number) + ".state");
    };
    // Friend 8 has level 50 and can be invited, friend 7 with 49 can't. The server names 7 first,
    // but the list puts the friend who can come on top.
    EXPECT_EQ(row(1), "在线");
    EXPECT_EQ(row(2), "等级不足");
}

// The server sends the floor's rewards in a separate push.
TEST_F(WarTowerTest, VictoryShowsRewardsThatArrivedBeforeReply) {
    openTower("cur_level: 12 max_level: 12");
    // The line-up fills positions 1 and 4. The request writes out all six, with 0 for the empty
    // ones.
    tower().onGetOneFigthRequest(WarTowerManager::Challenge::kFloor, 13, {{1, kGuanYu}, {4, kLiuBei}});
    EXPECT_SENT("msgc14711",
                "type: 1 level: 13 card_list: 7010001 card_list: 0 card_list: 0 card_list: 7010003 "
                "card_list: 0 card_list: 0");
    // This already raises the level to 13 while the battle isn't shown yet. The rewards have to be
    // kept for the result panel.
    push<msg::msgs14713>("reward_list { id: 343 num: 13 } max_level: 13 cur_level: 13 challenge_times: 1");
    reply<msg::msgs14711>("win_or_lose: true report { id: 5 state: 1 attack { id: 1 } defence { id: 2 } }");
    wait(3);
    // Reports the end of the battle to the observers directly, so the test needn't play it.
    BattleDataManager::instance().notifyObservers(&BattleObserver::onBattleSkip, BattleResult::kAttackerVictory);
    wait(1);
    Dialog* result = scene().getDialog("TowerChallengeSucessPanel");
    ASSERT_NE(result, nullptr);
    EXPECT_TRUE(isShown(*result, "reward.cell1"));
    // Level and count come from the push, as the reply has neither.
    EXPECT_EQ(tower().getCurentLv(), 13);
    EXPECT_EQ(tower().getChallengeNum(), 1);
}

TEST_F(WarTowerTest, JoiningRoomSendsStoredLineUp) {
    WarTowerManager::setLevelHeroList({{1, kGuanYu}, {2, kZhangFei}, {4, kLiuBei}});
    const std::string cards =
        "card_ids: 7010001 card_ids: 7010002 card_ids: 0 card_ids: 7010003 card_ids: 0 card_ids: 0";
    reply<msg::msgs13701>(
        "op_type: 2 team_type: 3 team_list { team_id: 5 team_type: 3 captain_id: 9 def_team_id: 7 "
        "member_list { role_id: 9 } member_list { role_id: 1 } }");
    EXPECT_SENT("msgc13703", "team_id: 5 op_type: 1 " + cards);
    // The line-up goes out once for the joined room, not a second time when its panel opens.
    EXPECT_NOTHING_SENT();
    wait(1);
    Dialog* room = scene().getDialog("WarTowerTeamPanel");
    ASSERT_NE(room, nullptr);
    // The panel shows the floor of the room, not the player's own.
    EXPECT_EQ(textOf(*room, "floor"), "第7层");
}

// After a restart of the client, the server sends the room again.
TEST_F(WarTowerTest, LineUpIsSentOnceAfterReturningToRoom) {
    WarTowerManager::setLevelHeroList({{1, kGuanYu}});
    push<msg::msgs13709>("team_info { team_id: 5 team_type: 3 captain_id: 1 member_list { role_id: 1 } }");
    const std::string cards = "card_ids: 7010001 card_ids: 0 card_ids: 0 card_ids: 0 card_ids: 0 card_ids: 0";
    EXPECT_SENT("msgc13703", "team_id: 5 op_type: 1 " + cards);
    // The confirmed line-up is what marks the player as lined up.
    reply<msg::msgs13703>("team_id: 5 role_id: 1 " + cards);
    EXPECT_TRUE(WarfareManager::instance().hadEmbattled(TeamType::kWarTowerTeam));
    // The same room again, as for any change in it. Without the mark, each such push would send
    // the line-up once more.
    push<msg::msgs13709>("team_info { team_id: 5 team_type: 3 captain_id: 1 member_list { role_id: 1 } }");
    EXPECT_NOTHING_SENT();
}

TEST_F(WarTowerTest, PackPurchaseIsConfirmedOnlyAfterPayment) {
    Dialog& pack = *scene().openDialog("SingleDaily.WarTowerVipBuyPanel");
    wait(1);
    const std::string active = "vip: 2 vip_end_time: 131000";
    // The state alone, without a payment in this session, must not bring up the message of a
    // purchase. The time left is about a day and a half, and the panel counts full days, so it
    // shows 1.
    push<msg::msgs14705>(active);  // the pack was already active
    EXPECT_EQ(tips(), std::vector<std::string>{});
    EXPECT_EQ(textOf(pack, "days"), "(1天)");
    EXPECT_TRUE(isShown(pack, "receive"));
    // Without an active pack the panel shows the length of a new one.
    push<msg::msgs14705>("vip: 0");
    EXPECT_EQ(textOf(pack, "days"), "(30天)");
    clearSent();
    // Stands for the finished payment. The client then has to ask for the state of the tower
    // again.
    EventDispatcher::instance().dispatcher(after_recharge, &*ShopConfig::find(WarTowerManager::kVipId));
    // A payment may cause other requests too, so the loop skips them until the expected one comes.
    // An empty text means that none is left and ends the test, so the loop can't run forever.
    while (true) {
        const std::string sent = nextSent();
        ASSERT_NE(sent, "");
        if (sent.starts_with("msgc14705")) break;
    }
    // The same state as at the start, but now it follows a payment, so the purchase is confirmed.
    push<msg::msgs14705>(active);
    EXPECT_EQ(tips(), std::vector<std::string>{"购买成功"});
}
