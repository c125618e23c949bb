/*
 * Tests the tasks of activity 9 and the rookie panel that two special tasks bring up. The fixture
 * lists the activity with a start one day ago, and the tests then push whole task lists (12008) or
 * single steps of progress (11901). The states of rows, groups and the whole queue are read back
 * from the model, while the panel is checked through taps and sent messages.
 */
#include "Gifts/ActOpenTaskQueueModel.h"
#include "Player/GamePlayer.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

// The opening goals (开服目标) on their second day.
class OpenTaskTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        scene().setType(SceneType::kHomeScene);
        scene().setName("MenuScene");
        GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::level, 20);
        // The list arrives twice, so the tests also cover an activity that is listed again
        // unchanged. A start one day ago makes today the second day, hence default group 2.
        for (int i = 0; i < 2; ++i) push<msg::msgs12009>(listed(9, kNow - kDaySeconds, kNow + 5 * kDaySeconds));
        // Drops the requests of the setup, so that a test sees only its own.
        link().sent.clear();
    }
    ActivityQueueBaseModel& targets() { return *ActivityManager::instance().getQueueById(9); }
    // The row must exist, because the result is dereferenced at once.
    ActObjectState stateOf(int row) { return targets().getObject(row)->getState(); }
    bool hasRookiePanel() { return scene().getDialog("ActivityRookiePanel") != nullptr; }
};

}  // namespace

TEST_F(OpenTaskTest, TaskIsDoneOnlyWhenServerSaysSo) {
    using enum ActObjectState;
    // 9011 is complete and rewarded, 9012 is complete with its reward still open, and 9013 has
    // only a high count.
    push<msg::msgs12008>(
        "activity_id: 9 task_list { id: 9011 num: 10 } task_list { id: 9012 num: 5 } task_list { id: 9013 num: 99 }"
        "complete_list: 9011 complete_list: 9012 reward_list: 9011");
    EXPECT_EQ(stateOf(9011), kCompleted);
    EXPECT_EQ(stateOf(9012), kNormal);
    EXPECT_EQ(stateOf(9013), kLocked);  // not in complete_list, so the count doesn't matter
    EXPECT_EQ(targets().getAllObjectState(), true);

    // State 3 marks a claimed reward and state 4 makes the row invalid. With 9012 claimed, no
    // reward is left to take, so the state of the queue changes from true to nullopt.
    push<msg::msgs11901>(
        "progress_list { type: 4 id: 9012 num: 5 state: 3 } progress_list { type: 4 id: 9014 state: 4 }");
    EXPECT_EQ(stateOf(9012), kCompleted);
    EXPECT_EQ(stateOf(9014), kInvalid);
    EXPECT_EQ(targets().getAllObjectState(), std::nullopt);  // more rewards can follow

    // A finished task of tomorrow brings no red dot yet.
    push<msg::msgs11901>("progress_list { type: 4 id: 9031 num: 3 state: 1 }");
    EXPECT_EQ(stateOf(9031), kNormal);
    EXPECT_FALSE(targets().getObjectStateByGroupIndex(3));
    EXPECT_EQ(targets().getAllObjectState(), std::nullopt);
    EXPECT_EQ(targets().getDefaultGroup(), 2);
}

TEST_F(OpenTaskTest, RookiePanelStaysUntilRewardIsClaimedOrRefused) {
    // Only progress of type 4 belongs to these tasks; type 7 with the same id must not open the
    // panel.
    push<msg::msgs11901>("progress_list { type: 7 id: 99999 num: 1 state: 1 }");  // a mission with the same id
    EXPECT_FALSE(hasRookiePanel());
    push<msg::msgs11901>("progress_list { type: 4 id: 99998 num: 1 state: 2 }");
    wait(2);
    ASSERT_TRUE(hasRookiePanel());
    EXPECT_EQ(textOf(needDialog("ActivityRookiePanel"), "steps.jindu"), "1/3");
    tapAt({5, 5});
    wait(1);
    EXPECT_FALSE(hasRookiePanel());

    // State 1 means that the reward is ready, which keeps the panel open until the server answers
    // the claim.
    push<msg::msgs11901>("progress_list { type: 4 id: 99999 num: 1 state: 1 }");
    wait(2);
    tapAt({5, 5});  // closes nothing, because the reward isn't taken
    wait(1);
    ASSERT_TRUE(hasRookiePanel());
    tap(needDialog("ActivityRookiePanel"), "lingqu");
    EXPECT_SENT("msgc12004", "type: 8 id: 99999 activity_id: 9");
    reply<msg::msgs12004>("err_code: 10712");
    wait(2);
    tapAt({5, 5});  // after the refusal, the player can close the panel
    wait(1);
    EXPECT_FALSE(hasRookiePanel());
    // State 3 reports the reward as claimed, so the panel has no reason to open again.
    push<msg::msgs11901>("progress_list { type: 4 id: 99999 num: 1 state: 3 }");
    EXPECT_FALSE(hasRookiePanel());
}
