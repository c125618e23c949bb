/*
 * Checks the pass of activity 114: its level from points, its timed tasks, the refresh of those
 * tasks and the two reward tracks. A test pushes a full state with message 11912, then reads the
 * model directly or works through the main panel, where each tap leads to a request and a pushed
 * reply. Replies change parts of the state, such as one accepted task, while another full state
 * replaces it. Tests clear the sent messages after setting up the panel and before the action they
 * examine.
 */
#include "Activity/NewActivityManager.h"
#include "Decree/ActivitykDecreeTask.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

using TaskState = ActivitykDecreeTask::TaskState;

// The time limit is 600 seconds for the tasks 1 and 2, and 1800 seconds for task 6.
class DecreeTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'a' level: 30 diamond: 1000");
        push<msg::msgs10202>("cur_time: " + std::to_string(kNow * 1000));
        push<msg::msgs12009>(listed(114, kNow - kDaySeconds, kNow + 9 * kDaySeconds));
        link().sent.clear();
    }
    // Offers the missions 1, 2 and 6. Fields that a call leaves out return to their defaults, so a
    // test must repeat the points, purchase and accepted tasks that should last. One test uses
    // this to drop its accepted tasks with an empty `arg`.
    void state(const std::string& arg, const std::string& tasks = "") {
        push<msg::msgs11912>("decreearg { cur_mission: [1, 2, 6] " + arg + " } achievement { " + tasks + " }");
    }
    // Gives a task that was accepted `secondsAgo` before kNow. Against a limit of 600 seconds, 60
    // means that it is still running and 700 that its time is over. The space at the end lets
    // calls be joined.
    static std::string accepted(int task, int secondsAgo) {
        return "self_mission_list { id: " + std::to_string(task) + " time: " + std::to_string(kNow - secondsAgo) +
               " } ";
    }
    // The result is dereferenced at once, which works because SetUp has already listed the
    // activity.
    static ActivitykDecreeTask& pass() {
        return *NewActivityManager::instance().getActivity<ActivitykDecreeTask>(NewActivityType::kDecreeTask);
    }
};

}  // namespace

TEST_F(DecreeTest, PointsDetermineLevelOfPass) {
    // The cases sit on both sides of a limit: 59 points are level 0 and 60 are level 1. getLostNum
    // returns the total needed for the next level, not the difference, so 815 points give 855. At
    // level 30 there is no next level, and it stays at 3415 even for 9999 points.
    const struct {
        int points, level, next;
    } kCases[] = {{0, 0, 60}, {59, 0, 60}, {60, 1, 120}, {815, 11, 855}, {3415, 30, 3415}, {9999, 30, 3415}};
    for (const auto& expected : kCases) {
        SCOPED_TRACE(expected.points);
        state("decree_jifen: " + std::to_string(expected.points));
        EXPECT_EQ(pass().getDecreeStage(), expected.level);
        EXPECT_EQ(pass().getLostNum(), expected.next);
    }
}

// The pass opens when the server has existed for seven full days. On that day, the server lists the pass from midnight.
TEST_F(DecreeTest, RedDotAppearsWhenPassOpens) {
    // Builds the chain of named nodes to the pass button under the scene. The red dot is found by
    // this path, so the names and their nesting matter. After the loop, `button` is the innermost
    // node.
    Node* button = &scene();
    for (const char* name : {"sceneUI", "huodong", "luanshizhengling"}) {
        button = &button->add(std::make_shared<Node>());
        button->setName(name);
    }
    // Seven full days will be over in five seconds. After two seconds, the reward for 60 points
    // must not cause a red dot yet. After seven, the client asks for the state, and the answer
    // brings the dot.
    GamePlayer::instance().setOpenServerTime(kNow - 7 * kDaySeconds + 5);
    RedDotManager::instance().initRedDots();
    state("decree_jifen: 60");
    wait(2);
    EXPECT_FALSE(hasRedDot(*button));
    link().sent.clear();
    wait(5);
    EXPECT_SENT("msgc11912", "");
    state("decree_jifen: 60");
    frame();
    EXPECT_TRUE(hasRedDot(*button));
}

TEST_F(DecreeTest, OnlyAcceptedTasksExpireOrFinish) {
    // Both accepted tasks are 100 seconds over their limit, but task 2 reached its count, and this
    // outweighs the lost time. Only task 1 expires. The order of the rows follows from the states:
    // finished, offered, expired.
    state("decree_jifen: 1775 vip: 1 " + accepted(1, 700) + accepted(2, 700),
          "progress_list { type: 17 id: 6 num: 9000 state: 1 } progress_list { type: 17 id: 2 num: 20 state: 1 }");
    EXPECT_EQ(pass().getTaskState(6), TaskState::kOffered);  // the count was reached, but the task wasn't accepted
    EXPECT_EQ(pass().getTaskState(1), TaskState::kOverTime);
    EXPECT_EQ(pass().getTaskState(2), TaskState::kFinished);
    EXPECT_EQ(pass().getTurnDatas(), (std::vector{2, 6, 1}));
    EXPECT_EQ(pass().getTaskCanReceiveNum(), 3 - 1);  // two tasks are allowed, and none is running
    state("", "reward_list: 6");                      // no task is listed as accepted any more
    EXPECT_EQ(pass().getTaskState(6), TaskState::kTaken);
}

TEST_F(DecreeTest, PushedMissionsOfOtherTypesAreIgnored) {
    state(accepted(1, 60) + accepted(6, 60), "progress_list { type: 17 id: 1 num: 3 state: 2 }");
    // Task ids repeat between types. The entry of type 4 also has id 1, and its 9 must not replace
    // the 3 of the pass task. The second entry shows that the rest of the same message is still
    // used.
    push<msg::msgs11901>("progress_list { type: 4 id: 1 num: 9 } progress_list { type: 17 id: 6 num: 8000 state: 1 }");
    EXPECT_EQ(pass().getTaskProgress(1), 3);
    EXPECT_EQ(pass().getTaskState(6), TaskState::kFinished);
}

TEST_F(DecreeTest, RefreshPriceRisesWithNumberOfRefreshes) {
    // The price rises in steps and not with each refresh: it is still 50 after three, 100 after
    // four and 150 after seven. Even after 99 refreshes it is no more than 200.
    const struct {
        int refreshes, price;
    } kCases[] = {{0, 50}, {3, 50}, {4, 100}, {7, 150}, {99, 200}};
    for (const auto& expected : kCases) {
        state("times: " + std::to_string(expected.refreshes));
        EXPECT_EQ(pass().getRefreshCost(), expected.price) << expected.refreshes;
    }
}

TEST_F(DecreeTest, TaskCanBeAcceptedAndClaimed) {
    Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
    tap(panel, "renwu");
    // These points are two short of level 1. The claim below must therefore lift the level by
    // adding the points of the task on the client, since no new state is pushed after it.
    state("decree_jifen: 58");
    wait(1);
    link().sent.clear();
    const std::string row = "ActivityDecreeTaskNode.tray.scrollView.updateItem1.";
    tap(panel, row + "accept");
    EXPECT_SENT("msgc11915", "id: 1");
    push<msg::msgs11915>("misson { id: 1 time: " + std::to_string(kNow) + " }");
    EXPECT_TRUE(isShown(panel, row + "running"));
    // At this level of the pass, only one task can run at a time.
    tap(panel, "ActivityDecreeTaskNode.tray.scrollView.updateItem2.accept");
    EXPECT_EQ(tips(), std::vector<std::string>{"当前同时进行任务已达最大值"});
    EXPECT_NOTHING_SENT();
    push<msg::msgs11901>("progress_list { type: 17 id: 1 num: 10 state: 1 }");
    wait(0.5f);  // after this time, a tap doesn't count as a double click
    link().sent.clear();
    tap(panel, row + "claim");
    EXPECT_SENT("msgc11902", "type: 17 id: 1");
    push<msg::msgs11902>("type: 17 id: 1");
    EXPECT_EQ(pass().getDecreeStage(), 1);
    EXPECT_EQ(pass().getHasFinishTaskNum(), 1);
    EXPECT_EQ(pass().getTurnDatas(), (std::vector{2, 6}));
}

TEST_F(DecreeTest, RefreshAsksAboutRunningTasksAndPrice) {
    Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
    tap(panel, "renwu");
    // There are two reasons to ask: a task is running, and no free refreshes are listed. The first
    // "ok" only leads to the second question, so nothing may be sent until both are confirmed.
    state("refresh_time: " + std::to_string(kNow) + " " + accepted(1, 60));
    link().sent.clear();
    tap(panel, "ActivityDecreeTaskNode.refresh");
    tap(needDialog("CostConfirmPanel"), "ok");
    wait(0.5f);
    EXPECT_NOTHING_SENT();
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11913", "");
}

TEST_F(DecreeTest, PaidRefreshWarnsWhenNoTaskCanBeAcceptedToday) {
    Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
    tap(panel, "renwu");
    // Returns null if the refresh goes ahead without a question. The caller can tell from this
    // whether the player was asked.
    const auto ask = [&](int finished) {
        state("refresh_time: " + std::to_string(kNow) + " finish_task_num: " + std::to_string(finished));
        wait(1);
        tap(panel, "ActivityDecreeTaskNode.refresh");
        return scene().getDialog("CostConfirmPanel");
    };
    Dialog* question = ask(9);
    EXPECT_FALSE(isShown(*question, "prices.note"));
    tap(*question, "prices.notips");  // don't ask again
    tap(*question, "ok");
    reply<msg::msgs11913>("decreearg { cur_mission: [3, 4, 5] }");
    // The player chose not to be asked again, yet the question returns, because ten finished tasks
    // leave nothing to accept today. With nine, the note was still hidden.
    question = ask(10);
    ASSERT_NE(question, nullptr);
    EXPECT_EQ(textOf(*question, "prices.note"), "今日已完成10个任务");
}

TEST_F(DecreeTest, DoubleClickRefreshesTasksOnlyOnce) {
    Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
    tap(panel, "renwu");
    // Free refreshes are left, so a tap sends the request without asking. Four remain after the
    // reply, so the number of refreshes wouldn't stop the second click. Only the protection
    // against double clicks can.
    state("left_times: 5");
    link().sent.clear();
    tap(panel, "ActivityDecreeTaskNode.refresh");
    EXPECT_SENT("msgc11913", "");
    reply<msg::msgs11913>("decreearg { cur_mission: [3, 4, 5] left_times: 4 }");
    clickAgain();
    EXPECT_NOTHING_SENT();
}

TEST_F(DecreeTest, DoubleClickAcceptsOnlyOneTask) {
    Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
    tap(panel, "renwu");
    state("vip: 1 decree_jifen: 970");
    // If just one task were allowed, the limit would block the second click, and the test would
    // pass without proving anything about double clicks.
    ASSERT_GT(pass().getTaskCanReceiveNum(), 1);
    // The id is read before the tap, because accepting a task changes the order of the rows.
    const int second = pass().getTurnDatas()[1];
    wait(1);
    link().sent.clear();
    tap(panel, "ActivityDecreeTaskNode.tray.scrollView.updateItem2.accept");
    EXPECT_SENT("msgc11915", "id: " + std::to_string(second));
    push<msg::msgs11915>("misson { id: " + std::to_string(second) + " time: " + std::to_string(kNow) + " }");
    clickAgain();  // the first task has moved to this place
    EXPECT_NOTHING_SENT();
}

TEST_F(DecreeTest, RewardsOfBoughtTrackAreLockedWithoutPurchase) {
    Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
    state("decree_jifen: 60");
    wait(0.5f);
    link().sent.clear();
    const std::string level = "ActivityDecreeRewardNode.levels.updateItem1.";
    tap(panel, level + "bought");
    EXPECT_EQ(tips(), std::vector<std::string>{"开通尊享后才可领取"});
    EXPECT_NOTHING_SENT();
    wait(1);  // until the item's tooltip has closed
    tap(panel, level + "free");
    EXPECT_SENT("msgc11914", "reward_id: 1001");
    push<msg::msgs11914>("err_code: 10502");
    EXPECT_EQ(tips().back(), "今日次数已用完");
    push<msg::msgs11914>("reward_id: 1001");
    // Level 1 also has a bought reward, but without the purchase it doesn't count as waiting.
    // After the free one is taken, nothing is left to claim.
    EXPECT_EQ(pass().getAllObjectState(), std::optional(false));
    // A payment doesn't unlock the track by itself. The client only asks for the state again, and
    // the track opens when the answer contains the purchase.
    push<msg::msgs10205>("id: 52 total_recharge_num: 128");
    EXPECT_SENT("msgc11912", "");
    state("decree_jifen: 60 vip: 1 rewardlist: 1001");
    EXPECT_TRUE(pass().canReceive(ActivitykDecreeTask::kBought, 1));
    EXPECT_FALSE(isShown(panel, "ActivityDecreeRewardNode.buy"));
}
