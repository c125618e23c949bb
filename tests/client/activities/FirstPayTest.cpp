/*
 * Checks when the rewards of a first payment open, how one is claimed and what makes the client
 * ask for the state again. The fixture pushes the player, the server time and the activity list,
 * then paid() pushes a state with one payment for tier 2 at kEvening. The model and the panel are
 * both checked against that pushed state.
 */
#include "Activity/NewActivityManager.h"
#include "Gifts/ActFirstPayQueueModel.h"
#include "Player/GamePlayer.h"
#include "Util/NodeUtil.h"
#include "proto/Activity.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

class FirstPayTest : public GameTest {
protected:
    // 1'700'000'000 % 86400 is 80000, so the subtraction gives midnight UTC, 1'699'920'000, and 15
    // hours more give 1'699'974'000. The hour must stay this late, because a test adds only two
    // hours to reach the server's next day.
    static constexpr int64_t kEvening = 1'700'000'000 - 1'700'000'000 % 86400 + 15 * 3600;  // 23:00 on the server
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'a' level: 20");
        push<msg::msgs10202>("cur_time: " + std::to_string(kEvening * 1000));
        push<msg::msgs12009>(listed(1));
    }
    void paid(const std::string& taken = "") {
        push<msg::msgs12000>("activity_id: 1 pay_list { pay_id: 2 pay_time: " + std::to_string(kEvening) + " } " +
                             taken);
    }
    static const ActFirstPayQueueModel& model() {
        return *NewActivityManager::instance().getActivity<ActFirstPayQueueModel>(NewActivityType::kFirstPay);
    }
};

}  // namespace

TEST_F(FirstPayTest, RewardOfNextDayOpensAtMidnight) {
    paid();
    // The arguments are tier and day, and the day of the payment counts as day 1.
    EXPECT_TRUE(model().hasRewardCanReceive(2, 1));
    EXPECT_FALSE(model().hasRewardCanReceive(2, 2));
    EXPECT_FALSE(model().hasRewardCanReceive(1, 1));
    // It is now 01:00 on the server but 17:00 of the same day in UTC, so day 2 follows the
    // server's calendar and not 24 hours from the payment.
    push<msg::msgs10202>("cur_time: " + std::to_string((kEvening + 2 * 3600) * 1000));
    EXPECT_TRUE(model().hasRewardCanReceive(2, 2));
    EXPECT_FALSE(model().hasRewardCanReceive(2, 3));
}

TEST_F(FirstPayTest, TakenRewardCannotBeTakenAgain) {
    paid();
    Dialog& panel = *scene().openDialog("NewActivity.ActivityFirstPayPanel");
    wait(0.5f);
    EXPECT_FALSE(hasRedDot(panel.need("tep1")));
    EXPECT_TRUE(hasRedDot(panel.need("tep2")));
    EXPECT_FALSE(isShown(panel, "stage.day1.lingqu"));  // the panel begins with the first tier
    tap(panel, "tep2");
    link().sent.clear();
    tap(panel, "stage.day1.lingqu");
    EXPECT_SENT("msgc12004", "type: 1 id: 201 activity_id: 1");
    push<msg::msgs12004>("type: 1 id: 201 activity_id: 1");
    EXPECT_SENT("msgc12000", "activity_id: 1");
    paid("reward_list: 201");
    EXPECT_FALSE(isShown(panel, "stage.day1.lingqu"));
    EXPECT_TRUE(isShown(panel, "stage.day1.yilingqu"));
    EXPECT_EQ(model().getAllObjectState(), std::nullopt);  // other rewards are left
    // Ids are tier * 100 + day, so 201 is day 1 of tier 2. With all nine taken the state is false,
    // whereas nullopt means that rewards are left but none can be claimed now.
    paid("reward_list: [101, 102, 103, 201, 202, 203, 301, 302, 303]");
    EXPECT_EQ(model().getAllObjectState(), std::optional(false));
}

TEST_F(FirstPayTest, RechargeRequestsStateAgain) {
    link().sent.clear();
    push<msg::msgs10205>("id: 2 buy_diamondNum: 900 total_recharge_num: 30");
    EXPECT_SENT("msgc12000", "activity_id: 1");
}
