/*
 * Tests the rewards for recharges in a match season, both in the model and on its page in the
 * match office. The server reports the sum and the claimed rewards in 12008, and a recharge by the
 * player makes the client ask for them again. Within a season the sum must not fall; a listing
 * with a later start begins a new season and clears sum and claims.
 */
#include "Gifts/SumActivity.h"

#include "Activity/NewActivityManager.h"
#include "Match/MatchManager.h"
#include "proto/Activity.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

// The rewards for recharges during a match season (赛季充值). They need 30, 98, 328 yuan and more.
class SumActivityTest : public GameTest {
protected:
    static constexpr int kId = NewActivityType::kSeasonRecharge;
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'a' level: 20");
        // The server sends its time in milliseconds, while kNow counts seconds.
        push<msg::msgs10202>("cur_time: " + std::to_string(kNow * 1000));
        list(kNow - kDaySeconds);
        link().sent.clear();
    }
    // The end is the same for each call, so only the start tells one season from the next.
    void list(int64_t start) { push<msg::msgs12009>(listed(kId, start, kNow + 9 * kDaySeconds)); }
    void paid(int yuan, const std::string& more = "") {
        push<msg::msgs12008>("activity_id: 116 task_list { id: 116001 num: " + std::to_string(yuan) + " } " + more);
    }
    static const SumActivity& model() { return *NewActivityManager::instance().getActivity<SumActivity>(kId); }
};

}  // namespace

TEST_F(SumActivityTest, SeasonRechargeRewardIsTakenOnce) {
    Dialog& panel = *scene().openDialog("Match.MatchOfficePanel");
    tap(panel, "tep3");
    const std::string list = "MatchingLevelListRechargePanel.page.scrollView.";
    paid(40);
    // The progress is capped at the goal: 40 yuan show as 30 in the first row, but as 40 in the
    // second, which needs 98.
    EXPECT_EQ(textOf(panel, list + "updateItem1.cur"), "30");
    EXPECT_EQ(textOf(panel, list + "updateItem2.cur"), "40");
    link().sent.clear();
    tap(panel, list + "updateItem2.button");  // needs 98 yuan
    EXPECT_NOTHING_SENT();
    tap(panel, list + "updateItem1.button");
    EXPECT_SENT("msgc12004", "type: 8 id: 116001 activity_id: 116");
    // The claim counts only when this reply arrives. The 98 yuan goal then moves up to the first
    // row.
    push<msg::msgs12004>("type: 8 id: 116001 activity_id: 116");
    EXPECT_FALSE(model().hasRewardCanReceive());
    EXPECT_EQ(textOf(panel, list + "updateItem1.limit"), "/98");  // rewards that were taken move to the end
    EXPECT_FALSE(isShown(panel, list + "updateItem1.pickuptext"));
}

TEST_F(SumActivityTest, NewSeasonResetsRecharges) {
    paid(98, "reward_list: 116001");
    EXPECT_TRUE(model().hasTaskComplete(116001));
    // Neither the smaller sum nor the empty message after it may lower the 98 yuan already known.
    paid(30);  // an old reply with a smaller sum
    push<msg::msgs12008>("activity_id: 116");
    EXPECT_TRUE(model().isUpdating());
    EXPECT_EQ(model().getMyConsumption(), 98);
    // The start moves from one day ago to one minute ago, which makes this a new season.
    list(kNow - 60);
    EXPECT_EQ(model().getMyConsumption(), 0);
    EXPECT_FALSE(model().hasTaskComplete(116001));
}

TEST_F(SumActivityTest, RechargeRequestsNewSum) {
    push<msg::msgs10205>("id: 52 total_recharge_num: 128");
    EXPECT_SENT("msgc12008", "activity_id: 116");
    int changes = 0;
    struct : Listener {
    } listener;
    // The event must fire once for a new sum and not at all for the message of activity 70.
    listener.listen(match_rank_reward_changed, [&] { ++changes; });
    paid(128);
    EXPECT_EQ(changes, 1);
    push<msg::msgs12008>("activity_id: 70 task_list { id: 70001 num: 5000 }");  // for another activity
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(model().getMyConsumption(), 128);
}
