/*
 * Tests the activity queues of several festivals, which turn server messages into rows with a
 * state: locked, normal or completed. Each test opens one activity on a chosen day, pushes its
 * progress and reads the rows, or taps a view built on them. Many rows belong to one day, so
 * finished tasks of yesterday must bring neither a reward nor a red dot. Some rows also depend on
 * items in the bag, and these are updated by calling refreshRows after the bag has changed.
 */
#include <nlohmann/json.hpp>

#include "Festivals/ActivityFestivalPanel.h"
#include "Festivals/FestivalTasks.h"
#include "Festivals/SecondWeek.h"
#include "Festivals/SpringFestival.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Bag.pb.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/lord/PlayerAttr.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

using enum ActObjectState;

class FestivalTest : public GameTest {
protected:
    // Lists an activity that began so that `day` is its current day. The first day is 1.
    template <class Queue>
    Queue& open(int id, int day) {
        // The start lies `day` - 1 days before kNow, so day 3 means that the activity began two
        // days ago. The same list is pushed twice, so every test also runs on an activity that was
        // listed again.
        GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::level, 20);
        for (int i = 0; i < 2; ++i)
            push<msg::msgs12009>(listed(id, kNow - (day - 1) * kDaySeconds, kNow + 9 * kDaySeconds));
        link().sent.clear();
        // The id must be listed already. If it belongs to another type of queue, the cast to a
        // reference throws std::bad_cast, and the test stops here.
        return dynamic_cast<Queue&>(*ActivityManager::instance().getQueueById(id));
    }
};

}  // namespace

TEST_F(FestivalTest, OnlyTasksAndExchangesOfTodayAreOpen) {
    auto& lanterns = open<ActLanternFesQueueModel>(21, 3);
    push<msg::msgs12008>("activity_id: 21 task_list { id: 21021 num: 1 } complete_list: 21021");
    EXPECT_EQ(lanterns.getObject(21021)->getState(), kNormal);  // a task of yesterday
    // Compared with true, because the state is optional and may also be empty.
    EXPECT_NE(lanterns.getAllObjectState(), true);
    push<msg::msgs12008>("activity_id: 21 task_list { id: 21031 num: 1 } complete_list: 21031");
    EXPECT_EQ(lanterns.getObjectStateByRuleIndex(1), true);
    EXPECT_EQ(lanterns.getObjectStateByRuleIndex(2), false);

    // The exchanges of today were closed for lack of items. Nine of them are enough, but only for
    // 2131: the exchange of yesterday, 2121, stays closed.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 9182 num: 9 }");
    lanterns.refreshRows();
    EXPECT_EQ(lanterns.getObjectStateByRuleIndex(2), true);
    EXPECT_FALSE(lanterns.getExchange(2121)->isOpening());
    EXPECT_TRUE(lanterns.getExchange(2131)->isOpening());
}

// When an exchange is used up, the next one moves to its place.
TEST_F(FestivalTest, SecondClickExchangesNothingMore) {
    open<ActLanternFesQueueModel>(21, 3);
    setItems(9182, 9);
    auto& panel = scene().openDialog<ActivityFestivalPanel>({.activityList = {"21@2"}});
    for (const std::string id : {"2131", "2132"}) {
        SCOPED_TRACE(id);
        // Repeated clicks are still ignored 0.7 seconds after an exchange. The longer wait lets
        // the next round press the same place again, where 2132 now stands.
        wait(2);
        link().sent.clear();
        tap(panel, "page.ActivityNewYearExchangeUI.scrollView.scrollNode0.button");
        EXPECT_SENT("msgc12014", "activity_id: 21 id: " + id);
        reply<msg::msgs12014>("activity_id: 21 id: " + id + " time: 1");
        clickAgain();
        EXPECT_NOTHING_SENT();
        if (id == "2132") continue;
        wait(0.7f);
        clickAgain();
        EXPECT_NOTHING_SENT();
    }
}

TEST_F(FestivalTest, SpringBoxesOpenAsOftenAsServerAllows) {
    auto& boxes = open<ActSpringFestivalBoxQueueModel>(53, 3);
    EXPECT_EQ(boxes.getCurNum(1), 0);
    // The times belong to the reward ids by position, so box 3 has two claims left and box 5 has
    // none. Box 1 is unlocked without a reward left and is completed. Box 5 has a reward, but it
    // was never unlocked and stays locked.
    push<msg::msgs12041>(
        "activity_id: 53 ulock_list: 1 ulock_list: 3 reward_id_list: 3 reward_id_list: 5 reward_times_list: 2 "
        "recharge_num: 6");
    const auto boxOf = [&](int id) { return static_cast<ActBoxModel*>(boxes.getObject(id)); };
    EXPECT_EQ(boxes.getCurNum(1), 1);
    EXPECT_EQ(boxOf(1)->getState(), kCompleted);
    EXPECT_EQ(boxOf(3)->getState(), kNormal);
    EXPECT_EQ(boxOf(3)->getClaimsLeft(), 2);
    EXPECT_EQ(boxOf(5)->getState(), kLocked);
    EXPECT_EQ(boxes.getPayNum(), 6);
    // The button shows what the player can do with the box now.
    for (const auto& [id, caption] : {std::pair(3, "领取(2)"), std::pair(5, "解锁")}) {
        const auto box =
            Registry::find("Activity.ActivityBoxView")
                ->make({{"activityId", 53}, {"rowId", id}, {"file", boxes.getSubCSFileName(ActRowKind::kReward)}});
        scene().addChild(box);
        EXPECT_EQ(box->need<Button>("button").getString(), caption);
    }
}

TEST_F(FestivalTest, BlessingsUnlockRewardsInOrder) {
    auto& blessings = open<ActSpringFestivalFuQueueModel>(54, 1);
    push<msg::msgs12044>("activity_id: 54 current_bless: 30 reward_id_list: 1");
    EXPECT_EQ(blessings.getObject(1)->getState(), kCompleted);
    EXPECT_EQ(blessings.getObject(2)->getState(), kNormal);
    EXPECT_EQ(blessings.getObject(3)->getState(), kLocked);
    // The locked bundle must come first. The sent messages aren't cleared between the rounds, so a
    // claim sent earlier would still be counted. The locked bundle shows a preview instead of
    // sending anything, and the preview is closed so that the second round can check that none
    // opens.
    for (const auto& [id, isReady] : {std::pair(3, false), std::pair(2, true)}) {
        const auto bundle =
            Registry::find("Activity.ActivityBoxView")
                ->make({{"activityId", 54}, {"rowId", id}, {"file", blessings.getSubCSFileName(ActRowKind::kReward)}});
        scene().addChild(bundle);
        tap(*bundle, "box");
        EXPECT_EQ(link().sent.size(), isReady ? 1u : 0u);
        EXPECT_EQ(scene().getDialog("ActivityPreviewPanel") != nullptr, !isReady);
        scene().closeAllDialog();
        wait(0.5f);
    }
    // Refusing the claim ends that request before the blessing is sent.
    reply<msg::msgs12046>("err_code: 10712");

    // Touches stay locked until the result has arrived. Until then, the player can't send a second blessing.
    blessings.requestUnlock();
    // This reply only confirms the blessing. The new number comes with the next message, and that
    // one unlocks touches.
    reply<msg::msgs12045>("");
    EXPECT_TRUE(scene().isTouchLocked());
    reply<msg::msgs12044>("activity_id: 54 current_bless: 40");
    EXPECT_FALSE(scene().isTouchLocked());
}

TEST_F(FestivalTest, SecondWeekShowsLeaderOfEachDay) {
    auto& week = open<ActSecondWeekTaskQueueModel>(57, 3);
    EXPECT_FALSE(week.getHighestDesc(3));
    // These ids join the activity and the day: 5703 is day 3 of activity 57. The same value is
    // shown differently by day: day 3 shows the plain number, while day 7 shows the rank name that
    // the config holds for 12.
    push<msg::msgs12051>("activity_id: 5703 name: \"a\" value: 12");
    push<msg::msgs12051>("activity_id: 5707 name: \"b\" value: 12");
    push<msg::msgs12051>("err_code: 1 activity_id: 5703");  // names no leader; the known one stays
    EXPECT_EQ(week.getHighestDesc(3)->value, "12");
    EXPECT_EQ(week.getHighestDesc(7)->value, MatchingConfig::find(12)->rank_level);

    // Finished tasks of yesterday bring no red dot.
    push<msg::msgs12008>("activity_id: 57 complete_list: 57021");
    EXPECT_EQ(week.getAllObjectState(), false);
    push<msg::msgs12008>("activity_id: 57 complete_list: 57031");
    EXPECT_EQ(week.getAllObjectState(), true);
}

TEST_F(FestivalTest, SecondWeekRewardsNeedTokens) {
    auto& festival = open<ActSecondWeekQueueModel>(58, 3);
    // Ids and counts are parallel lists, so exchanges 1 and 6 were each used once. The first still
    // has four of five left, while the sixth allows no more and is completed.
    push<msg::msgs12048>(
        "recharge_price: 30 exchange_id_list: 1 exchange_count_list: 1 exchange_id_list: 6 "
        "exchange_count_list: 1");
    EXPECT_EQ(festival.getObject(1)->getState(), kNormal);
    EXPECT_EQ(festival.getObject(2)->getState(), kLocked);  // 30 yuan, but no tokens
    // A locked reward explains itself with a tip and returns false. Once ten tokens are in the
    // bag, the same call returns true and sends the request.
    EXPECT_FALSE(festival.getObject(2)->requestPickUp());
    EXPECT_EQ(tips().size(), 1u);
    EXPECT_EQ(festival.getExchange(1)->getWholeDescNum(), "4/5");
    EXPECT_EQ(festival.getExchange(6)->getState(), kCompleted);
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 277 num: 10 }");
    festival.refreshRows();
    EXPECT_EQ(festival.getObject(2)->getState(), kNormal);
    EXPECT_TRUE(festival.getObject(2)->requestPickUp());
    EXPECT_SENT("msgc12049", "reward_id: 2");
    // An empty message sets all its fields to their defaults. The number must fall to 0 with it
    // and not keep an earlier value.
    push<msg::msgs12048>("");
    EXPECT_EQ(festival.getCurNum(0), 0);
}
