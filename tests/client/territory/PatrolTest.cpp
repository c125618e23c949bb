/*
 * Plays patrols through the dialog and the mansion's queues, with the tests acting as the server:
 * they feed in msgs messages as text, tap widgets by path and compare requests, tips and shown
 * texts. The state lives in singletons such as GamePlayer and TerrBuildManager, which the fixture
 * fills before the dialog opens. Requests pile up as the dialog works, so several tests clear them
 * just before the step whose request they check. Patrol times are absolute server times, which is
 * why the helpers count from the current one.
 */
#include "Buildings/TerrBuildManager.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Patrol/TerrPatrolPanel.h"
#include "Questions/CostConfirmPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "support/HeroTest.h"

namespace {

class PatrolTest : public HeroTest {
protected:
    // The building of type 6 is the one at level 3. That level opens queue 2 but leaves queue 3
    // locked, and BoughtPatrolPlaceStaysOpen depends on both. Lu Bu is left out of the owned cards
    // on purpose, since a later test needs a hero the client doesn't have.
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 30 gold: 1000000 diamond: 500");
        push<msg::msgs11500>("building_list { id: 1 type: 1 level: 9 } building_list { id: 7 type: 6 level: 3 }");
        own(card(kGuanYu) + card(kZhangFei) + card(kGuanPing));
    }
    // Works only after the building list has been pushed, because the result of the lookup is
    // dereferenced at once. A building of another class would make the cast throw std::bad_cast.
    TerrBuildingJiangJunFu& mansion() {
        return dynamic_cast<TerrBuildingJiangJunFu&>(
            *TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiangJunFu));
    }
    TerrPatrolQueue& queue(int id) { return *mansion().getPatrolQueueBy(id); }
    static std::string at(int64_t seconds) { return std::to_string(GamePlayer::instance().getServerTime() + seconds); }
    // Builds one queue_list entry of a patrol that began 100 seconds ago. A negative number of
    // seconds gives a finished patrol: -1 ends it one second before now. The text in more lands
    // inside the braces, and the trailing space lets entries be joined with +.
    std::string away(int queueId, int heroId, int64_t seconds, const std::string& more = {}) {
        return "queue_list { index: " + std::to_string(queueId) + " card_id: " + std::to_string(uidOf(heroId)) +
               " type: 1 start_time: " + at(-100) + " end_time: " + at(seconds) + " " + more + " } ";
    }
};

}  // namespace

TEST_F(PatrolTest, PatrolStartsAndShowsRemainingTime) {
    auto& panel = scene().openDialog<TerrPatrolPanel>();
    frame();
    EXPECT_SENT("msgc11508", "");
    const auto& begin = panel.need<Button>("plan.begin");
    // The button only looks disabled. It still takes the tap and answers with a tip that asks for
    // a hero.
    EXPECT_FALSE(begin.looksEnabled());
    tap(panel, "plan.begin");
    EXPECT_EQ(tips(), std::vector<std::string>{"请选择武将巡逻"});
    tap(panel, "queue1.add");
    auto* picker = panel.getDialog<StageSelectHeroPanel>();
    ASSERT_NE(picker, nullptr);
    tap(*picker, "CardScrollView.updateItem1");
    wait(1);
    EXPECT_TRUE(begin.looksEnabled());
    EXPECT_EQ(begin.getString(), "免费巡逻");
    tap(panel, "plan.begin");
    const std::string sent = nextSent();
    // Compares just the end of the request, so the test doesn't fix which hero the picker lists
    // first.
    EXPECT_TRUE(sent.ends_with("index: 1 type: 1 reward_level: 1}")) << sent;
    reply<msg::msgs11504>("card_id: " + std::to_string(uidOf(kGuanPing)) + " index: 1 type: 1 reward_level: 1");
    EXPECT_SENT("msgc11508", "");  // only this list contains the end of the patrol
    // The reply carried no end time, yet the queue must already count as running and not as
    // finished. Otherwise the claim below would send a request too early.
    EXPECT_TRUE(queue(1).isUpdating());
    EXPECT_FALSE(queue(1).isFinished());
    EXPECT_EQ(textOf(panel, "gains.state"), "巡逻中");
    tap(panel, "gains.claim");
    EXPECT_NOTHING_SENT();
}

TEST_F(PatrolTest, TapOnHeroOfSelectedQueueChoosesAnotherUntilHeLeaves) {
    push<msg::msgs11508>(away(2, kZhangFei, 60));
    auto& panel = scene().openDialog<TerrPatrolPanel>();
    tap(panel, "queue1.add");
    tap(needDialog<StageSelectHeroPanel>(), "CardScrollView.updateItem1");
    wait(1);
    // The first tap on queue 2 selects it. The second finds it selected, but Zhang Fei is away, so
    // no picker may open. The tap on queue 1 just moves the selection back, and only the next one
    // there opens the picker, as that hero hasn't left yet.
    for (const char* other : {"queue2.hero", "queue2.hero", "queue1.hero"}) {
        tap(panel, other);
        EXPECT_EQ(panel.getTopDialog(), nullptr) << other;
    }
    tap(panel, "queue1.hero");
    needDialog<StageSelectHeroPanel>();
}

TEST_F(PatrolTest, BoughtPatrolPlaceStaysOpen) {
    EXPECT_TRUE(queue(2).isOpening());  // needs a general's mansion of level 3, which the player has
    EXPECT_TRUE(queue(3).isLocked());   // needs level 8
    auto& panel = scene().openDialog<TerrPatrolPanel>();
    EXPECT_EQ(textOf(panel, "queue3.lock.condition"), "将军府8级解锁");
    frame();
    clearSent();
    tap(panel, "queue3.lock.unlock");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc11523", "index: 3");
    reply<msg::msgs11523>("index: 3");
    EXPECT_TRUE(queue(3).isOpening());
    // Runs a whole patrol, start and claim, on the bought place. If the lock were worked out from
    // the mansion's level alone, the emptied queue would lock again, as 3 is less than 8.
    reply<msg::msgs11504>("card_id: " + std::to_string(uidOf(kZhangFei)) + " index: 3 type: 1 reward_level: 1");
    reply<msg::msgs11509>("index: 3");
    EXPECT_TRUE(queue(3).isOpening());
}

TEST_F(PatrolTest, FinishedPatrolGivesRewardAndHeroCanLeaveAgain) {
    push<msg::msgs11508>(away(1, kZhangFei, 2));
    auto& panel = scene().openDialog<TerrPatrolPanel>();
    // One of the two seconds passes here, so the requests cleared next are those from before the
    // end. The following wait of 3 seconds crosses it.
    wait(1);
    clearSent();
    wait(3);
    EXPECT_SENT("msgc11508", "");  // asks what the hero has found
    push<msg::msgs11508>(away(1, kZhangFei, -1, "item_id: 101 item_num: 800 info: '巡至渭水' info_time: 5"));
    EXPECT_EQ(textOf(panel, "gains.state"), "巡逻结束");
    EXPECT_EQ(mansion().getFuncQueueItem()->count, 800);
    // Claims through the building instead of the dialog. The open panel must follow all the same.
    mansion().onFunctionEvent(1);
    EXPECT_SENT("msgc11509", "index: 1");
    reply<msg::msgs11509>("index: 1");
    EXPECT_TRUE(queue(1).isEmpty());
    // The claim empties the queue but keeps its news.
    EXPECT_EQ(queue(1).getEventList().size(), 1u);
    EXPECT_TRUE(isShown(panel, "queue1.hero.cancel"));  // the hero is already selected for the next patrol
    tap(panel, "plan.begin");
    EXPECT_TRUE(nextSent().starts_with("msgc11504 {card_id: " + std::to_string(uidOf(kZhangFei))));
}

// The list combines the events of all patrols. New events of the second patrol can be older than those of the first.
TEST_F(PatrolTest, PatrolNewsContainAllPatrols) {
    push<msg::msgs11508>(away(1, kZhangFei, 60) + away(2, kGuanYu, 60));
    auto& panel = scene().openDialog<TerrPatrolPanel>();
    frame();
    // Patrol 2 comes last in the message, but its event is older, 5 against 9. Adding events in
    // order of arrival would put it at the front, where the newest is expected.
    push<msg::msgs11508>(away(1, kZhangFei, 60, "info: '巡至渭水' info_time: 9") +
                         away(2, kGuanYu, 60, "info: '偶遇商队' info_time: 5"));
    const auto& list = panel.need<ScrollView>("events.list").getItems();
    ASSERT_EQ(list.size(), 2u);
    const auto& newest = dynamic_cast<Label&>(*list.front()->getChildren().front());
    EXPECT_TRUE(newest.getShownText().ends_with("巡至渭水")) << newest.getShownText();
}

// The client has no data of the hero on the second patrol.
TEST_F(PatrolTest, PatrolOfMissingHeroCanBeClaimed) {
    push<msg::msgs11508>(away(2, kLuBu, -1) + away(1, kGuanYu, 60));
    EXPECT_TRUE(queue(2).isFinished());
    // Queue 1 is still running, so the finished queue 2 must be the one offered for claiming.
    EXPECT_EQ(mansion().getFuncQueueItem()->queueId, 2);
    auto& panel = scene().openDialog<TerrPatrolPanel>({.patrolIndex = 2});
    frame();
    clearSent();
    tap(panel, "gains.claim");
    EXPECT_SENT("msgc11509", "index: 2");
}

TEST_F(PatrolTest, LongPatrolNeedsMembershipCard) {
    auto& panel = scene().openDialog<TerrPatrolPanel>();
    tap(panel, "plan.time2");
    EXPECT_EQ(tips(), std::vector<std::string>{"激活白银开启"});
    // The refused choice must leave the first duration selected.
    EXPECT_TRUE(isShown(panel, "plan.time1.light"));
    tap(panel, "plan.type");
    auto* ways = panel.getDialog<TerrPatrolSelectModePanel>();
    ASSERT_NE(ways, nullptr);
    // This node leads to reward_level 2 in the request, where the free patrol sends 1.
    tap(*ways, "list.scrollNode1");
    EXPECT_EQ(textOf(panel, "plan.type.name"), "明察暗访");
    wait(1);
    tap(panel, "queue1.add");
    tap(needDialog<StageSelectHeroPanel>(), "CardScrollView.updateItem1");
    wait(1);
    EXPECT_EQ(panel.need<Button>("plan.begin").getString(), "开始巡逻");
    push<msg::msgs10200>("id: 1 level: 30 diamond: 50");  // exactly the price of this type of patrol
    clearSent();
    tap(panel, "plan.begin");
    EXPECT_TRUE(nextSent().ends_with("index: 1 type: 1 reward_level: 2}"));
    reply<msg::msgs11504>("err_code: 10601");
    // One diamond below the price. With 50 the request went out; with 49 the same tap must send
    // nothing.
    push<msg::msgs10200>("id: 1 level: 30 diamond: 49");
    clearSent();
    tap(panel, "plan.begin");
    EXPECT_NOTHING_SENT();
    scene().closeAllDialog();
}
