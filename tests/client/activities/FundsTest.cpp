/*
 * Checks how activities with several rewards derive the state of a reward from server messages,
 * and what the panels show and send for it. begin() lists one activity and returns its queue
 * model; a test then pushes the state message of that activity and looks at the rows by id, at the
 * panel or at the requests sent. Time enters either as a start time relative to kNow or as seconds
 * that pass in wait().
 */
#include <nlohmann/json.hpp>

#include "Activity/ActivityManager.h"
#include "Player/GamePlayer.h"
#include "Recharge/SystemManager.h"
#include "UI/RankPageListLayer.h"
#include "Util/NodeUtil.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "shared/account/ShopConfig.h"
#include "shared/lord/PlayerAttr.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

// Monthly cards, investment plans and some other activities with several rewards.
class FundsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::level, 20);
    }
    ActivityQueueBaseModel& begin(int id) {
        for (int i = 0; i < 2; ++i) push<msg::msgs12009>(listed(id));
        // Requests caused by listing the activity are dropped, so the tests look only at what
        // their own steps send.
        link().sent.clear();
        return *ActivityManager::instance().getQueueById(id);
    }
};

}  // namespace

TEST_F(FundsTest, MonthlyCardEndsAfterThirtyServerDays) {
    using enum ActObjectState;
    ActivityQueueBaseModel& cards = begin(120);
    // A card runs for days 0 to 29 and is locked from day 30 on. The start two days in the future
    // must not count as running. 366 and 395 days are one year plus 1 and 30 days, so a comparison
    // of days within the year alone would take 366 for a card that is one day old.
    const struct {
        int64_t age;
        ActObjectState state;
    } kCases[] = {{0, kNormal},
                  {29 * kDaySeconds, kNormal},
                  {30 * kDaySeconds, kLocked},
                  {366 * kDaySeconds, kLocked},
                  {-2 * kDaySeconds, kLocked},
                  {395 * kDaySeconds, kLocked}};
    for (const auto& [age, state] : kCases) {
        push<msg::msgs12023>("activity_id: 120 activity_list { id: 2 start_time: " + std::to_string(kNow - age) + " }");
        EXPECT_EQ(cards.getObject(2)->getState(), state) << age;
        // The message lists only card 2, so card 1 must stay locked whatever the age of the other
        // one.
        EXPECT_TRUE(cards.getObject(1)->isLocked());
    }
    // A running card whose reward was taken is completed, not locked.
    push<msg::msgs12023>("activity_id: 120 activity_list { id: 2 start_time: " + std::to_string(kNow) +
                         " is_reward: true }");
    EXPECT_EQ(cards.getObject(2)->getState(), kCompleted);
}

TEST_F(FundsTest, BoughtMonthlyCardIsNotOfferedAgain) {
    ActivityQueueBaseModel& cards = begin(120);
    push<msg::msgs12023>("activity_id: 120");
    push<msg::msgs12024>("activity_id: 120 type_id: 1 start_time: " + std::to_string(kNow));
    // The purchase message alone is not the whole flow: the recharge event has to follow it before
    // the row is checked.
    EventDispatcher::instance().dispatcher(after_recharge, &*ShopConfig::find(8));  // updates the rows of the cards
    EXPECT_TRUE(cards.getObject(1)->isOpening());
    EXPECT_TRUE(cards.getObject(1)->requestPickUp());
    EXPECT_SENT("msgc12023", "activity_id: 120");
    EXPECT_SENT("msgc12004", "type: 120 id: 1 activity_id: 120");
}

TEST_F(FundsTest, InvestmentPlanPaysForDaysSinceItsPurchase) {
    ActivityQueueBaseModel& plans = begin(11);
    // Joins the ids of the open rows, with a space after each id. Comparing the whole string also
    // proves that no other row is open: "9 " means row 9 alone.
    const auto open = [&plans] {
        std::string ids;
        for (const auto& [id, row] : plans.getAllObjects()) ids += row->isOpening() ? std::to_string(id) + " " : "";
        return ids;
    };
    push<msg::msgs12011>("activity_id: 11 gold_days: 9 coins_days: 2");
    EXPECT_EQ(open(), "");  // the player has bought no plan
    EXPECT_EQ(plans.getAllObjectState(), std::nullopt);
    // Type 2 marks the second plan as bought. With coins_days at 2 and reward 8 taken, row 9 is
    // the one left to claim; gold_days is 9, but it opens nothing because the first plan was not
    // bought.
    push<msg::msgs12011>("activity_id: 11 gold_days: 9 coins_days: 2 type: 2 reward_list: 8");
    EXPECT_EQ(open(), "9 ");
    Dialog& panel = *scene().openDialog("Activity.ActivitySeparatedPanel", {{"queue", 11}});
    EXPECT_TRUE(isShown(panel, "Recharge"));
    EXPECT_FALSE(hasRedDot(panel.need("tab1")));
    EXPECT_TRUE(hasRedDot(panel.need("tab2")));
    tap(panel, "tab2");
    // The request must carry id 9 of the second plan, although the panel started on the first tab,
    // which offers a purchase.
    tap(panel, "lingqu");  // for the plan that is shown
    EXPECT_SENT("msgc12004", "type: 11 id: 9 activity_id: 11");
}

TEST_F(FundsTest, FirstInvestmentPlanIsBoughtWithMoney) {
    begin(11);
    push<msg::msgs12011>("activity_id: 11");
    Dialog& panel = *scene().openDialog("Activity.ActivitySeparatedPanel", {{"queue", 11}});
    link().sent.clear();
    tap(panel, "Recharge");
    // The button only asks for confirmation. The purchase goes out after the dialog is accepted.
    EXPECT_NOTHING_SENT();
    tap(needDialog("TerrCommonConfirmPanel"), "ok");
    EXPECT_NE(nextSent().find("command_on"), std::string::npos);
    EXPECT_NE(nextSent().find("recharge 81"), std::string::npos);
}

TEST_F(FundsTest, BoughtGrowthGiftStaysInPlaceUntilNextList) {
    begin(3);
    std::string gifts;
    // State 2 shows the row's "button" and state 1 its "button1". Gifts 1 to 6 keep state 2
    // throughout, so gift 7 is the only one that changes.
    for (int id = 1; id <= 6; ++id) gifts += "progress_list { type: 18 id: " + std::to_string(id) + " state: 2 } ";
    push<msg::msgs11900>("achievement { type: 18 " + gifts + "progress_list { type: 18 id: 7 state: 2 } }");
    Dialog& panel = *scene().openDialog("Activity.ActivityPanel");
    wait(1);
    auto& list = panel.need<ScrollView>("page.GrowJijinUi.scrollView");
    list.scrollToBottom();
    wait(1);
    const float place = list.getInnerPosition().y;
    const auto& rows = dynamic_cast<RankPageListLayer&>(*list.getInner().getChildren().front());
    const Node* last = rows.getViewByIndex(7);
    ASSERT_TRUE(last && isShown(*last, "button"));
    push<msg::msgs11901>("progress_list { type: 18 id: 7 state: 1 }");
    // Forces a refresh after the change, since it is the refresh that could reorder the rows or
    // move the scroll position.
    ActivityManager::instance().getActivity(3)->changed();
    EXPECT_EQ(list.getInnerPosition().y, place);
    // The pointers are compared first, so last is dereferenced only if it is still the view of row
    // 7.
    EXPECT_TRUE(rows.getViewByIndex(7) == last && isShown(*last, "button1"));
    // The next list begins with the bought gift.
    push<msg::msgs11900>("achievement { type: 18 " + gifts + "progress_list { type: 18 id: 7 state: 1 } }");
    list.scrollToTop();
    EXPECT_TRUE(isShown(list, "updateItem1.button1"));
}

TEST_F(FundsTest, PromotionShowsMissingPointsFromCurrentTier) {
    const ActivityQueueBaseModel& promotion = begin(13);
    push<msg::msgs11200>("rank_level: 4 max_rank_level: 5 score: 12");  // the player has lost a tier
    // The target is 40 points, as 40 - 12 = 28 are missing. It belongs to the current tier 4, not
    // to the best tier 5 that was reached before.
    EXPECT_EQ(promotion.getConditionDesc(), "<New3>距离晋升还差 <A2>28分");
    push<msg::msgs12012>("activity_id: 13 reward_list: 1");
    EXPECT_EQ(promotion.getConditionDesc(), "已达成");
}

TEST_F(FundsTest, RaceRewardNeedsFreePlace) {
    using enum ActObjectState;
    const ActivityQueueBaseModel& race = begin(23);
    // The last place that wins is 300: 300 can be claimed and 301 cannot. Without an entry for the
    // reward it stays locked.
    const struct {
        const char* place;
        ActObjectState state;
    } kCases[] = {
        {"", kLocked}, {"reward_index { id: 1 num: 300 }", kNormal}, {"reward_index { id: 1 num: 301 }", kLocked}};
    for (const auto& [place, state] : kCases) {
        push<msg::msgs12022>(std::string("activity_id: 23 ") + place);
        EXPECT_EQ(race.getObject(1)->getState(), state) << place;
    }
    push<msg::msgs12022>("activity_id: 23 reward_index { id: 1 num: 300 }");
    // This error finishes the reward although the pushed place would still allow it, so the row
    // must not be offered for another try.
    reply<msg::msgs12004>("err_code: 12011 activity_id: 23 id: 1");
    EXPECT_TRUE(race.getObject(1)->isLocked());
    EXPECT_TRUE(race.getObject(1)->isFinish());
}

TEST_F(FundsTest, OnlineGiftOpensWhilePanelIsOpen) {
    ActivityQueueBaseModel& gifts = begin(7);
    // The gift is still closed at 57 seconds. The client counts on by itself, and after wait(5) it
    // is at 62 or more without another message from the server.
    push<msg::msgs12005>("activity_id: 7 online_seconds: 57");
    Dialog& panel = *scene().openDialog("Activity.ActivityOnlineTimePanel", {{"queue", 7}});
    EXPECT_FALSE(isShown(panel, "lingqu"));
    wait(5);
    tap(panel, "lingqu");
    // The type in the claim is 6 and differs from the activity id 7, unlike the claims for
    // activities 120 and 11.
    EXPECT_SENT("msgc12004", "type: 6 id: 1 activity_id: 7");
    reply<msg::msgs12004>("type: 6 id: 1 activity_id: 7");
    EXPECT_TRUE(panel.isClosing());
    EXPECT_EQ(gifts.getAllObjectState(), std::nullopt);  // later gifts aren't open yet
}

TEST_F(FundsTest, NextOnlineGiftOpensWhilePreviousOneIsUnclaimed) {
    const ActivityQueueBaseModel& gifts = begin(7);
    push<msg::msgs12005>("activity_id: 7 online_seconds: 60");
    // The count goes on while gift 1 waits to be claimed: 60 + 300 = 360 seconds. Claiming it must
    // not restart the count, so gift 2 is open at once.
    wait(300);
    reply<msg::msgs12004>("type: 6 id: 1 activity_id: 7");
    EXPECT_TRUE(gifts.getObject(2)->isOpening());
}
