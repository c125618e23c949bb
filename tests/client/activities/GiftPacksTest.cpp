/*
 * Checks the packs that players buy and then claim: weekly packs (type 16), daily packs (type 15)
 * and limited offers (type 13). list() pushes the whole list of a type with its packs on sale, and
 * change() pushes the new state of one pack. A pack goes from state 2, on sale, to state 1, bought
 * but not claimed, and message 11902 confirms the claim. For limited offers, message 12047 adds
 * the start time.
 */
#include "Activity/NewActivityManager.h"
#include "Missions/AchieveManager.h"
#include "Packs/ActivityLimitedTimePreferential.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

class GiftPacksTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'a' level: 20");
        // The server time is set to kNow in milliseconds, while the offers' start times are in
        // seconds, so the ages used below are exact.
        push<msg::msgs10202>("cur_time: " + std::to_string(kNow * 1000));
    }
    // Lists packs as on sale.
    void list(int type, const std::vector<int>& ids, const std::string& more = "") {
        std::string packs, offered;
        for (const int id : ids) {
            packs += "progress_list { type: " + std::to_string(type) + " id: " + std::to_string(id) + " state: 2 } ";
            offered += "mission_list: " + std::to_string(id) + " ";
        }
        // A day_reward of 1 says that today's free box was taken, which holds for all lists pushed
        // here.
        push<msg::msgs11900>("achievement { type: " + std::to_string(type) + " " + packs + "recharge_arg { " + offered +
                             "day_reward: 1 } " + more + " }");
    }
    void change(int type, int id, int state) {
        push<msg::msgs11901>("progress_list { type: " + std::to_string(type) + " id: " + std::to_string(id) +
                             " num: 1 state: " + std::to_string(state) + " }");
    }
};

}  // namespace

TEST_F(GiftPacksTest, BoughtWeeklyPackUnlocksNextOne) {
    // All three packs arrive with state 2, yet only the first can be bought. The lock is not in
    // the message; it follows from the pack before.
    list(16, {1, 2, 3});
    Dialog& panel = *scene().openDialog("Achieve.GiftMainPanel");
    tap(panel, "tep2");
    wait(1);
    const std::string row = "page.week.packs.updateItem";
    EXPECT_TRUE(isShown(panel, row + "1.buy"));
    EXPECT_TRUE(isShown(panel, row + "2.lock"));
    // Buying pack 1 is enough to unlock pack 2; it need not be claimed first. Pack 3 still waits
    // for pack 2, so the hint stays.
    change(16, 1, 1);
    EXPECT_TRUE(isShown(panel, row + "1.claim"));
    EXPECT_TRUE(isShown(panel, row + "2.buy"));
    EXPECT_TRUE(isShown(panel, row + "3.lock"));
    EXPECT_TRUE(isShown(panel, "page.week.hint"));
    change(16, 2, 1);  // no pack is locked any more
    EXPECT_FALSE(isShown(panel, "page.week.hint"));
    link().sent.clear();
    tap(panel, row + "1.claim");
    EXPECT_SENT("msgc11902", "type: 16 id: 1");
}

TEST_F(GiftPacksTest, ClaimedDailyPackIsReplacedByNextOne) {
    list(15, {101});
    Dialog& panel = *scene().openDialog("Achieve.GiftMainPanel");
    wait(1);
    const std::string row = "page.day.packs.updateItem1.";
    EXPECT_EQ(panel.need<Button>(row + "buy").getString(), "36元");
    change(15, 101, 1);
    push<msg::msgs11902>("type: 15 id: 101");
    // The next pack comes with a new list after the claim and takes over the same row, so the
    // row's price has to change from 36 to 72.
    list(15, {102});
    wait(1);
    EXPECT_EQ(panel.need<Button>(row + "buy").getString(), "72元");
    link().sent.clear();
    tap(panel, "page.day.box.take");  // the box was taken today
    EXPECT_NOTHING_SENT();
}

TEST_F(GiftPacksTest, DoubleClickThatClosesRewardPanelBuysNoPack) {
    list(15, {102});
    Dialog& panel = *scene().openDialog("Achieve.GiftMainPanel");
    scene().showReward({{1001, 1}, {1002, 1}, {1003, 1}});
    wait(1);
    ASSERT_NE(scene().getDialog("RewardPanel"), nullptr);
    link().sent.clear();
    // The tap aims at the buy button, but the reward panel lies above it and closes instead. The
    // second click of the pair then falls on the uncovered button and must be ignored.
    tap(panel, "page.day.packs.updateItem1.buy");
    wait(0.15f);
    EXPECT_EQ(scene().getDialog("RewardPanel"), nullptr);
    clickAgain();
    EXPECT_NOTHING_SENT();
    // About 1.55 seconds after the first click, the same spot has to work as a normal button
    // again.
    wait(1.4f);
    clickAgain();
    EXPECT_NE(scene().getDialog("TerrCommonConfirmPanel"), nullptr) << "a later click must offer the pack";
}

TEST_F(GiftPacksTest, PackSaysThatOwnedHeroComesAsFragments) {
    const std::string note = "page.day.packs.updateItem1.pieces";
    list(15, {604});
    Dialog& panel = *scene().openDialog("Achieve.GiftMainPanel");
    wait(1);
    EXPECT_FALSE(isShown(panel, note));
    // Hero 10054 is the one in pack 604. The list is pushed again before the check, so that the
    // row is built with the hero owned.
    push<msg::msgs10400>("hero_list { id: 7 type_id: 10054 }");
    list(15, {604});
    EXPECT_TRUE(isShown(panel, note));
}

TEST_F(GiftPacksTest, ClaimedOfferIsReplacedAndLastOneClosesPanel) {
    push<msg::msgs12009>(listed(55));
    const auto& offers = *NewActivityManager::instance().getActivity<ActivityLimitedTimePreferential>(
        NewActivityType::kLimitedTimePreferential);
    list(13, {2, 3});
    // An offer lasts 3600 seconds: it began 600 seconds ago, so 3000 are left.
    push<msg::msgs12047>("mission_id: 2 times: " + std::to_string(kNow - 600));
    EXPECT_EQ(offers.getOfferTime(), 3000);
    Dialog& panel = *scene().openDialog("Achieve.LimitedTimePreferentialPanel");
    wait(0.5f);
    EXPECT_EQ(panel.need<Button>("buy").getString(), "30元");
    change(13, 2, 1);
    link().sent.clear();
    tap(panel, "claim");
    EXPECT_SENT("msgc11902", "type: 13 id: 2");
    // The claim makes the client ask for the offer state again, but the panel moves on to offer 3
    // before any answer arrives.
    push<msg::msgs11902>("type: 13 id: 2");
    EXPECT_SENT("msgc12047", "activity_id: 55");
    EXPECT_EQ(panel.need<Button>("buy").getString(), "98元");
    // No offer is left after this claim, so the panel closes and getOffer() returns null.
    push<msg::msgs11902>("type: 13 id: 3");
    EXPECT_TRUE(panel.isClosing());
    EXPECT_EQ(offers.getOffer(), nullptr);
}

TEST_F(GiftPacksTest, ExpiredOfferCanStillBeBought) {
    push<msg::msgs12009>(listed(55));
    list(13, {1});
    // 4000 seconds are more than the 3600 of an offer, so the clock disappears while the pack
    // stays on sale.
    push<msg::msgs12047>("mission_id: 1 times: " + std::to_string(kNow - 4000));
    Dialog& panel = *scene().openDialog("Achieve.LimitedTimePreferentialPanel");
    wait(0.5f);
    EXPECT_FALSE(isShown(panel, "clock"));
    EXPECT_TRUE(isShown(panel, "buy"));
    const auto& offers = *NewActivityManager::instance().getActivity<ActivityLimitedTimePreferential>(
        NewActivityType::kLimitedTimePreferential);
    EXPECT_TRUE(offers.isOfferOver()) << "an expired offer must not open by itself";
    // The same offer with a new start time counts as running again.
    push<msg::msgs12047>("mission_id: 1 times: " + std::to_string(kNow));
    EXPECT_FALSE(offers.isOfferOver()) << "the offer has just begun";
}
