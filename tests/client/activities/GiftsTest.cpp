/*
 * Checks the hall's tabs for signing in, recharging and spending. open() lists one activity, opens
 * the hall and drops the requests sent so far; the test then pushes the activity's state, taps in
 * the tab and pushes the server's answer. The checks compare the tab's texts and buttons with the
 * red dot, which comes from the model and not from the panel.
 */
#include "Activity/NewActivityManager.h"
#include "platform/Label.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

// The tabs of the activity hall for signing in, recharging and spending.
class GiftsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'a' level: 30");
        push<msg::msgs10202>("cur_time: " + std::to_string(kNow * 1000));
    }
    // Opens the activity hall with only this activity.
    Dialog& open(int id) {
        // The activity began a day ago and ends in nine days, so it is running while the panel is
        // built.
        push<msg::msgs12009>(listed(id, kNow - kDaySeconds, kNow + 9 * kDaySeconds));
        Dialog& panel = *scene().openDialog("Activity.ActivityPanel");
        wait(0.5f);
        link().sent.clear();
        return panel;
    }
    static bool hasDot(int id) {
        // The state is optional: true means a reward can be claimed, and nullopt, with rewards
        // left but none open, counts as no dot.
        return NewActivityManager::instance().getActivity(id)->getAllObjectState().value_or(false);
    }
};

}  // namespace

TEST_F(GiftsTest, PlayerCanSignInOncePerDay) {
    Dialog& panel = open(29);
    // Six days are taken and have_reward allows one more today, so day 7 is the only one that
    // reacts to a tap.
    push<msg::msgs12025>("activity_id: 29 have_reward: true reward_list: [1, 2, 3, 4, 5, 6]");
    EXPECT_TRUE(hasDot(29));
    const std::string days = "page.DailySignTabNode.days.";
    tap(panel, days + "day8");
    EXPECT_NOTHING_SENT();
    wait(1);
    tap(panel, days + "day7");
    // The request names no day. The client works out from its own list that day 7 was signed.
    EXPECT_SENT("msgc12026", "activity_id: 29");
    push<msg::msgs12026>("activity_id: 29");
    EXPECT_TRUE(scene().getDialog("RewardPanel"));  // with the items of the box for seven days
    EXPECT_TRUE(isShown(panel, days + "day7.taken"));
    // Day 8 is next in line but must wait until tomorrow.
    EXPECT_FALSE(isShown(panel, days + "day8.call"));
    EXPECT_FALSE(hasDot(29));
}

TEST_F(GiftsTest, SignInHasNoRedDotAfterLastDay) {
    open(29);
    std::string all;
    for (int day = 1; day <= 30; ++day) all += "reward_list: " + std::to_string(day) + " ";
    // have_reward is still true, but all 30 days are taken, so the flag alone must not light the
    // dot.
    push<msg::msgs12025>("activity_id: 29 have_reward: true " + all);
    EXPECT_FALSE(hasDot(29));
}

TEST_F(GiftsTest, SingleRechargeRewardDependsOnEarlierPayments) {
    Dialog& panel = open(20);
    // Pushes a state and returns the amount shown for the second reward, so a test can compare the
    // amounts for several totals and days.
    const auto second = [&](int total, int day) {
        push<msg::msgs12018>("activity_id: 20 task_pay: 328 days: " + std::to_string(day) +
                             " total_pay: " + std::to_string(total));
        return panel.need("page.LimitRechargeTabNode.board.rewards.cell2.item").need<Label>("count").getString();
    };
    // The limit is task_pay, 328: a total of 327 gives the smaller reward and 328 the larger one.
    EXPECT_EQ(second(327, 3), "50");
    EXPECT_EQ(second(328, 3), "200");
    EXPECT_EQ(second(0, 8), "200");  // the table has no row for day 8, so the last reward stays
}

TEST_F(GiftsTest, SingleRechargeRewardIsTakenOncePerDay) {
    Dialog& panel = open(20);
    const std::string info = "activity_id: 20 task_pay: 328 days: 1 ",
                      button = "page.LimitRechargeTabNode.board.button";
    EXPECT_FALSE(hasDot(20));
    // Here cur_pay decides, not the total: 327 of 328 is one short.
    push<msg::msgs12018>(info + "cur_pay: 327");
    EXPECT_FALSE(hasDot(20));
    // A recharge does not change the tab directly. It makes the client request the state, and the
    // dot appears with the answer; the claim below works the same way.
    push<msg::msgs10205>("id: 9 total_recharge_num: 655");
    EXPECT_SENT("msgc12018", "activity_id: 20");
    push<msg::msgs12018>(info + "cur_pay: 328");
    EXPECT_TRUE(hasDot(20));
    link().sent.clear();
    tap(panel, button);
    EXPECT_SENT("msgc12019", "activity_id: 20");
    push<msg::msgs12019>("activity_id: 20");
    EXPECT_SENT("msgc12018", "activity_id: 20");
    push<msg::msgs12018>(info + "cur_pay: 328 reward: true");
    EXPECT_FALSE(isShown(panel, button));
}

TEST_F(GiftsTest, RewardsForRechargeDaysAreTakenInOrder) {
    Dialog& panel = open(31);
    const std::string board = "page.ContinuePayPanel.board.";
    // The player has recharged on the first and the third day, and he has taken the first reward.
    push<msg::msgs12029>("activity_id: 31 activity_day: 3 day: [1, 3] reward_list: 1");
    EXPECT_EQ(textOf(panel, board + "title"), "第2天充值奖励");
    tap(panel, board + "button");
    EXPECT_SENT("msgc12004", "type: 31 id: 2 activity_id: 31");
    push<msg::msgs12004>("type: 31 id: 2 activity_id: 31");
    EXPECT_EQ(textOf(panel, board + "title"), "第2天充值奖励");  // the reward that was taken today stays visible
    EXPECT_FALSE(isShown(panel, board + "button"));
    EXPECT_FALSE(hasDot(31));
    push<msg::msgs12029>("activity_id: 31 activity_day: 4 day: [1, 3] reward_list: [1, 2]");
    // The tab has moved on to the third reward. Its button is visible, but with two recharge days
    // there is nothing to claim and no dot.
    EXPECT_TRUE(isShown(panel, board + "button"));
    // Four recharge days would open more rewards, so a dot here would mean that the activity id
    // was ignored.
    push<msg::msgs12029>("activity_id: 38 activity_day: 4 day: [1, 2, 3, 4]");  // for another activity
    EXPECT_FALSE(hasDot(31));
}

TEST_F(GiftsTest, SpendingOfAllPlayersUnlocksGifts) {
    Dialog& panel = open(36);
    const std::string page = "page.EntireConsumePanel.", button = page + "board.button";
    // One short of 100,000, so the tap gives the reason in a tip.
    push<msg::msgs12030>("activity_id: 36 all_consumption: 99999");
    tap(panel, button);
    EXPECT_EQ(tips(), std::vector<std::string>{"全服消费100,000元宝可以领取"});
    // This total opens gifts 1 and 2. The dot has to stay until both are claimed, and they can be
    // claimed in either order.
    push<msg::msgs12030>("activity_id: 36 all_consumption: 300000");
    EXPECT_TRUE(hasDot(36));
    link().sent.clear();
    tap(panel, page + "cord.gift2");
    tap(panel, button);
    EXPECT_SENT("msgc12004", "type: 36 id: 2 activity_id: 36");
    push<msg::msgs12004>("type: 36 id: 2 activity_id: 36");
    tap(panel, button);  // the panel has selected the first gift again
    EXPECT_SENT("msgc12004", "type: 36 id: 1 activity_id: 36");
    push<msg::msgs12004>("type: 36 id: 1 activity_id: 36");
    EXPECT_FALSE(hasDot(36));
}
