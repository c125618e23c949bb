/*
 * Checks the dialogs around the peak arena: rewards for places, the table of rewards, challenge
 * boxes and the shops. A test sets the player's state with setData, opens a dialog with open and
 * then plays the server by answering each expected request with reply. Tips are read through
 * tipAfter. Several tests depend on the clock, which open, tipAfter and wait move forward.
 */
#include "PeakArena/PeakContestManager.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Util/ServerDate.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "proto/SuperCompete.pb.h"
#include "support/GameTest.h"

// Rewards and shops of the peak arena.

namespace {

using Strings = std::vector<std::string>;

class PeakRewardTest : public GameTest {
protected:
    // The queue is emptied after the player's data has been pushed, so the first EXPECT_SENT of a
    // test isn't met by an earlier message.
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 100 name: 'me' level: 60 diamond: 1000");
        clearSent();
    }
    void clearSent() { link().sent.clear(); }
    // Sets the player's state in the peak arena. By default, the player has no unclaimed reward for his place or for
    // his legion's place.
    void setData(const std::string& more) {
        // The search finds any field whose name starts with is_get_role. A test that sets the
        // personal flag gets no defaults at all, so it must also give the legion's flag.
        push<msg::msgs13200>(more.find("is_get_role") == std::string::npos
                                 ? "is_get_role_reward: 1 is_get_group_reward: 1 " + more
                                 : more);
    }
    Dialog& open(const std::string& name) {
        Dialog& panel = *scene().openDialog("PeakContest." + name);
        wait(1);
        return panel;
    }
    // Returns the last tip, or an empty string if there is none. Each call moves the clock by five
    // seconds before the tap.
    std::string tipAfter(Dialog& panel, const char* button) {
        wait(5);
        tap(panel, button);
        const Strings shown = tips();
        return shown.empty() ? "" : shown.back();
    }
};

}  // namespace

TEST_F(PeakRewardTest, RewardsForPlacesCanBeCollectedOrShowCondition) {
    // The personal reward begins at place 1000, so place 1250 is 1250 - 1000 = 250 places short,
    // the number in the tip.
    setData("rank_id: 1250");
    Dialog& panel = open("PeakContestBoxPanel");
    EXPECT_FALSE(isShown(panel, "personal.take"));
    EXPECT_EQ(tipAfter(panel, "personal.help"), "再提升250名即可领取");
    EXPECT_EQ(tipAfter(panel, "legion.help"), "结算时军团位列前十，且有1人榜上有名即可领取");
    // Five ranked members aren't enough for the tip to change. Only with group_reward in the next
    // state does the dialog say that the legion will get its reward.
    setData("rank_id: 640 group_num_on_rank: 5");
    EXPECT_EQ(tipAfter(panel, "legion.help"), "结算时军团位列前十，且有1人榜上有名即可领取");
    setData("rank_id: 640 group_num_on_rank: 5 group_reward: 3");
    EXPECT_EQ(tipAfter(panel, "personal.help"), "保持当前名次，结算可领取");
    EXPECT_EQ(tipAfter(panel, "legion.help"), "军团保持当前榜单人数即可领取");
    // Without rank_id there is no distance to compute, so the tip names the general condition.
    setData("");
    EXPECT_EQ(tipAfter(panel, "personal.help"), "前1000名即可领取");

    setData("rank_id: 640 role_reward: 10 is_get_role_reward: 0 is_get_group_reward: 1");
    tap(panel, "personal.take");
    EXPECT_SENT("msgc13214", "");
    // A reply with an error leaves the reward unclaimed, so the button must stay and a second tap
    // must send the request again.
    reply<msg::msgs13214>("err_code: 9");
    EXPECT_TRUE(isShown(panel, "personal.take"));
    tap(panel, "personal.take");
    EXPECT_SENT("msgc13214", "");
    reply<msg::msgs13214>("reward_list { id: 161 num: 80 }");
    EXPECT_SENT("msgc13200", "");  // the player's state, which contains the reward for his current place
    // The buttons change on the reply to the claim itself. The state requested just before hasn't
    // been answered yet.
    EXPECT_TRUE(isShown(panel, "personal.help"));
    EXPECT_FALSE(isShown(panel, "personal.take"));
}

TEST_F(PeakRewardTest, RulesDialogMarksRewardOfPlayer) {
    setData("max_rank_id: 7 role_reward: 4 group_reward: 2");
    Dialog& panel = open("PeakContestRulePanel");
    tap(panel, "tep2");
    wait(0.5f);
    // Rows are looked up below the node of their tab, because both tabs use the same path
    // "list.scrollNode".
    const Node& tiers = *panel.getTabNode("tep2");
    // The first row is the title.
    EXPECT_TRUE(isShown(tiers, "list.scrollNode2.medal"));
    EXPECT_EQ(textOf(tiers, "list.scrollNode4.place"), "4~10");
    // The required number of members belongs to the legion's table in "tep3", so the personal
    // table hides it.
    EXPECT_FALSE(isShown(tiers, "list.scrollNode4.number"));
    tap(panel, "tep3");
    wait(0.5f);
    EXPECT_EQ(textOf(*panel.getTabNode("tep3"), "list.scrollNode1.number"), "要求人数：≥10");
}

TEST_F(PeakRewardTest, ChallengeBoxesOpenWhenGoalIsReached) {
    // The records hold the ids of boxes already claimed: box 1 of the day and box 1 of the week.
    // Twelve challenges today reach the goals 5 and 10 but not 15, and 45 this week don't reach
    // 70.
    setData("day_challenge_times: 12 week_challenge_times: 45 day_reward_record: 1 week_reward_record: 1");
    Dialog& panel = open("PeakContestChallengeBoxPanel");
    // Joins the goals of the six rows from top to bottom, so one comparison checks both the texts
    // and the order.
    const auto order = [&] {
        std::string goals;
        for (int i = 0; i < 6; ++i)
            goals += textOf(panel, "scrollView.scrollNode" + std::to_string(i) + ".numbercishu") + " ";
        return goals;
    };
    // The goal 1 is already claimed and therefore stands last. Row 2 is the goal 15, which twelve
    // challenges don't reach, so its button gives only a tip.
    EXPECT_EQ(order(), "5次 10次 15次 20次 25次 1次 ");
    EXPECT_EQ(tipAfter(panel, "scrollView.scrollNode2.button"), "未达到领取条件");
    EXPECT_NOTHING_SENT();
    tap(panel, "scrollView.scrollNode0.button");
    // Row 0 is the goal 5, but the request carries the id of the box, 2, and not the row. Type 1
    // stands for the boxes of the day and type 2, further down, for those of the week.
    EXPECT_SENT("msgc13217", "type: 1 id: 2");
    // The reply repeats the records of both day and week in full. Box 2 joins the claimed ones, so
    // its goal 5 moves to the end, behind the goal 1.
    reply<msg::msgs13217>("day_reward_record: 1 day_reward_record: 2 week_reward_record: 1");
    EXPECT_EQ(order(), "10次 15次 20次 25次 1次 5次 ");

    wait(1);
    tap(panel, "week.box2");
    wait(1);
    Dialog& box = needDialog("PeakContestChallengeBoxReward");
    EXPECT_EQ(textOf(box, "title"), "百炼宝箱");
    tap(box, "lingqu");
    EXPECT_SENT("msgc13217", "type: 2 id: 2");
    reply<msg::msgs13217>("day_reward_record: 1 day_reward_record: 2 week_reward_record: 1 week_reward_record: 2");
    wait(1);
    // After 45 challenges this box can only be looked at: the dialog names the goal of 70 and
    // hides the button for collecting.
    tap(panel, "week.box3");
    wait(1);
    Dialog& later = needDialog("PeakContestChallengeBoxReward");
    EXPECT_EQ(textOf(later, "condition"), "本周挑战70次可领取");
    EXPECT_FALSE(isShown(later, "lingqu"));
}

TEST_F(PeakRewardTest, ShopTabsShowOnlyTheirOwnGoods) {
    Dialog& panel = open("PeakContestShopPanel");
    EXPECT_SENT("msgc13208", "");
    reply<msg::msgs13208>(
        "queue_list { trench: 2 config_id: 1 } queue_list { trench: 1 config_id: 2 } refresh_times: 2");
    const auto count = [&] { return panel.need<ScrollView>("scrollView").getItems().size(); };
    EXPECT_EQ(count(), 2u);
    // The button shows the refreshes that are left, while refresh_times counts the used ones: 5 -
    // 2 = 3. At five used, the tap gives a tip.
    EXPECT_EQ(panel.need<Button>("refresh").getString(), "刷新(3)");
    tap(panel, "refresh");
    wait(1);
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc13210", "");
    // The new list replaces the old one, so the count falls from two to one.
    reply<msg::msgs13210>("queue_list { trench: 1 config_id: 3 } refresh_times: 5");
    EXPECT_EQ(count(), 1u);
    EXPECT_EQ(tipAfter(panel, "refresh"), "刷新次数已用完");

    tap(panel, "tep2");
    EXPECT_SENT("msgc13206", "");
    EXPECT_FALSE(isShown(panel, "refresh"));
    // The second tab is waiting for msgs13206. Accepting this message would fill it with goods of
    // the first shop and bring back the refresh button.
    reply<msg::msgs13208>("queue_list { trench: 1 config_id: 2 } refresh_times: 2");  // a late reply for the other shop
    EXPECT_EQ(count(), 0u);
    EXPECT_FALSE(isShown(panel, "refresh"));
    // The trenches arrive out of order. The rows must still begin with the strictest condition,
    // place 1, and have the place 50 in the third row.
    reply<msg::msgs13206>("queue_list { trench: 3 } queue_list { trench: 1 } queue_list { trench: 2 }");
    EXPECT_EQ(textOf(panel, "scrollView.scrollNode0.unlock.num"), "最高名次达到第1名可购买");
    EXPECT_EQ(textOf(panel, "scrollView.scrollNode2.unlock.num"), "最高名次达到前50名可购买");
}

TEST_F(PeakRewardTest, ShopRequestsNewGoodsAtTenInTheEvening) {
    // 22 hours are 79200 seconds after midnight. The pushed time is in milliseconds, hence the
    // factor 1000.
    const int64_t ten = serverMidnight(serverTime()) + 22 * 3600;
    push<msg::msgs10202>("cur_time: " + std::to_string((ten - 10) * 1000));
    open("PeakContestShopPanel");
    // Opening the shop sends a request of its own, which is dropped here. The clock starts ten
    // seconds before the hour and open waits one, so after wait(8) one second is left, and after
    // wait(4) the hour has passed by three seconds.
    clearSent();
    wait(8);
    EXPECT_NOTHING_SENT();
    wait(4);
    EXPECT_SENT("msgc13208", "");
}
