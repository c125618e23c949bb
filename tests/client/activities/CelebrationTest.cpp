/*
 * Each test plays the server: it pushes protobuf text messages into the client and checks what the
 * open panel shows, what the activity models compute and which requests go out. The fixture lists
 * activities 66 to 72 together, opens one panel over them and then empties the list of sent
 * messages, so that requests from opening don't count. Data crosses between activities: the
 * ranking reply for 66 carries the spent amount that unlocks rewards of 70. Tests move to another
 * day by pushing a new server time.
 */
#include "Activity/NewActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Player/GamePlayer.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"
#include "shared/activities/OpenTaskConfig.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

class CelebrationTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'a' level: 30 diamond: 5000");
        now(kNow);
        std::string all;
        // Each activity began one day before kNow, so its current day is the second. The daily
        // recharge test depends on this: its first row is 71021, and one day later 71031.
        for (const int id : {66, 67, 68, 69, 70, 71, 72}) all += listed(id, kNow - kDaySeconds, kNow + 5 * kDaySeconds);
        push<msg::msgs12009>(all);
        panel = scene().openDialog("Activity.ActivitySevenDayCelebrationPanel");
        wait(0.5f);
        link().sent.clear();
    }
    // The message carries milliseconds, while kNow and kDaySeconds are in seconds.
    void now(int64_t time) { push<msg::msgs10202>("cur_time: " + std::to_string(time * 1000)); }
    static const SumActivity& sum(int id) { return *NewActivityManager::instance().getActivity<SumActivity>(id); }
    Dialog* panel = nullptr;
};

}  // namespace

TEST_F(CelebrationTest, SpendingRankingShowsCurrentNames) {
    const std::string bands = "page.ActivitySpendGoldNode.scrollView.updateItem";
    EXPECT_EQ(textOf(*panel, bands + "1.names.name1"), "无");
    // Rank 2 comes before rank 1 here, so the names are right only if they are placed by rank and
    // not by arrival. The second band has two places: the free one shows the placeholder, and the
    // node for a third name is hidden.
    push<msg::msgs12052>(
        "activity_id: 66 self_consumption: 700 info_list { rank: 2 name: '甘兴霸' } info_list { rank: 1 name: '关云长' "
        "}");
    EXPECT_EQ(textOf(*panel, bands + "1.names.name1"), "关云长");
    EXPECT_EQ(textOf(*panel, bands + "2.names.name1"), "甘兴霸");
    EXPECT_EQ(textOf(*panel, bands + "2.names.name2"), "无");
    EXPECT_FALSE(isShown(*panel, bands + "2.names.name3"));
}

TEST_F(CelebrationTest, SpentDiamondsInRankingUnlockRewards) {
    EXPECT_FALSE(sum(70).hasRewardCanReceive());
    push<msg::msgs12052>("activity_id: 66 self_consumption: 1000");
    EXPECT_TRUE(sum(70).hasRewardCanReceive());
    push<msg::msgs10201>("type: 10 value: 4000");
    EXPECT_SENT("msgc12052", "activity_id: 66");
}

TEST_F(CelebrationTest, DailyRechargeStartsAtZeroEachDay) {
    const auto first = [] { return sum(71).getTurnDatas().front()->id; };
    push<msg::msgs12008>("activity_id: 71 task_list { id: 71021 num: 30 }");
    EXPECT_EQ(first(), 71021);
    EXPECT_EQ(sum(71).getMyConsumption(), 30);
    now(kNow + kDaySeconds);
    EXPECT_EQ(first(), 71031);
    // The pushed time alone has already moved the first row to the new day. This event makes the
    // amount follow, so the 30 stored under 71021 no longer count.
    EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    EXPECT_EQ(sum(71).getMyConsumption(), 0);  // even before the server has replied
    push<msg::msgs12008>("activity_id: 71 task_list { id: 71021 num: 30 } task_list { id: 71031 num: 0 }");
    EXPECT_EQ(sum(71).getMyConsumption(), 0);
}

TEST_F(CelebrationTest, RankingPageShowsLeaderOfEachRanking) {
    tap(*panel, "tep3");
    EXPECT_SENT("msgc12051", "activity_id: 67");
    EXPECT_SENT("msgc12051", "activity_id: 68");
    EXPECT_SENT("msgc12051", "activity_id: 69");
    push<msg::msgs12051>("err_code: 1");  // there is no leader yet
    EXPECT_TRUE(tips().empty());
    // The reply names its activity. 68 is the second ranking, so just the second player changes
    // and the first keeps the placeholder.
    push<msg::msgs12051>("activity_id: 68 name: '曹孟德' value: 6 icon: 1");
    const std::string page = "page.ActivityBestKingNode.";
    EXPECT_EQ(textOf(*panel, page + "player1.name"), "无");
    EXPECT_EQ(textOf(*panel, page + "player2.name"), "曹孟德");
    EXPECT_TRUE(textOf(*panel, page + "player2.shangbang").starts_with("上榜官职:"));
    tap(*panel, page + "player2.button");
    EXPECT_TRUE(scene().getDialog("RewardShowPanel"));
}

TEST_F(CelebrationTest, CelebrationWheelSendsDraw) {
    tap(*panel, "tep5");
    EXPECT_SENT("msgc12031", "activity_id: 72");
    push<msg::msgs12031>("activity_id: 72");
    link().sent.clear();
    tap(*panel, "page.ActivityPrizeDrawUI.button1");
    EXPECT_SENT("msgc12032", "activity_id: 72 type: 1");
}
