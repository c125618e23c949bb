/*
 * Checks the story stages with their stars, boxes and limited challenges, first in the manager
 * behind stories() and then in the dialogs that show its state. setStories() sends a complete
 * state, while single pushes of the same message change only what a test needs. Taps are compared
 * with the request they send, and the reply then has to change both manager and dialog.
 */
#include "Stories/ChallengeBoxPanels.h"
#include "Stories/ChallengeChapterPanel.h"
#include "Stories/ChallengeEmbattleHeroPanel.h"
#include "Stories/ChallengeMapPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Challenge.pb.h"
#include "support/StageTest.h"

namespace {

class ChallengeTest : public StageTest {
protected:
    // Level 45 is above the 40 that the first chapter requires. What the setup has sent is
    // dropped, so that the tests see only their own requests.
    void SetUp() override {
        StageTest::SetUp();
        setLord(45);
        clearSent();
    }
    ChallengeStageManager& stories() { return ChallengeStageManager::instance(); }
    // Sends the state with three stars for the first `passed` stages. `more` contains further fields.
    void setStories(int passed, const std::string& more = {}, int nextStars = 0) {
        std::string text = more;
        // Ten chapters have six stages each: stage 6 gives (6 - 1) / 6 + 1 = 1, and stage 7 gives
        // 2. The stage after the passed ones gets nextStars, so setStories(21, "", 2) makes 21 * 3
        // + 2 = 65 stars.
        for (int id = 1; id <= 60; ++id) {
            const int stars = id <= passed ? 3 : id == passed + 1 ? nextStars : 0;
            text += " chapter_list { chapter_id: " + std::to_string((id - 1) / 6 + 1) +
                    " stage_list { stage_id: " + std::to_string(id) + " star: " + std::to_string(stars) + " } }";
        }
        push<msg::msgs12600>(text);
    }
};

}  // namespace

TEST_F(ChallengeTest, ChapterOpensWhenPreviousChapterHasAllStars) {
    setStories(5);
    EXPECT_FALSE(stories().getStage(7)->isOpen());
    EXPECT_FALSE(stories().getChapter(2)->isOpen());
    EXPECT_EQ(stories().maxChapter()->getId(), 1);
    setStories(6);
    EXPECT_TRUE(stories().getStage(7)->isOpen());
    EXPECT_TRUE(stories().getChapter(2)->isOpen());
    EXPECT_EQ(stories().maxChapter()->getId(), 2);
    // The level matters for chapter 1 only; chapter 2 stays open because its condition is the
    // stars of chapter 1.
    setLord(39);
    EXPECT_FALSE(stories().getChapter(1)->isOpen());
    EXPECT_TRUE(stories().getChapter(2)->isOpen());
}

TEST_F(ChallengeTest, FightButtonIsEnabledWhenLordReachesRequiredLevel) {
    setLord(39);
    setStories(0, "challenge_times: 6");
    auto& chapter = scene().openDialog<ChallengeChapterPanel>({.chapterId = 1});
    const auto& fight = chapter.need<Button>("buttonbg2");
    EXPECT_FALSE(fight.looksEnabled());
    // The button must follow the level while the dialog is open, without a new state from the
    // server.
    GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::level, 40);
    EXPECT_TRUE(fight.looksEnabled());
}

TEST_F(ChallengeTest, BoxesShowGoalOfNextBox) {
    struct Case {
        int passed, nextStars;
        const char* taken;
        int goal;
        bool canTake;
    };
    // A box is due every 20 stars. With 65 stars and two boxes taken, the goal is 60 and the box
    // can be taken. After the last box, the goal stays at 180 and nothing can be taken.
    for (const Case& c : {Case{0, 0, "", 20, false}, Case{21, 2, "total_rew_list: 1 total_rew_list: 2", 60, true},
                          Case{60, 0, "total_rew_list: [1,2,3,4,5,6,7,8,9,10,11,12]", 180, false}}) {
        setStories(c.passed, c.taken, c.nextStars);
        EXPECT_EQ(stories().getStarBoxes().nextGoal, c.goal);
        EXPECT_EQ(stories().getStarBoxes().isCanReward, c.canTake) << c.goal;
    }
    // Here "passed" is the number of challenges made today, and nextStars is unused. With 6
    // challenges and the box for 5 taken, the goal is 7, which isn't reached yet.
    for (const Case& c : {Case{6, 0, "challenge_rew_list: 1", 7, false}, Case{9, 0, "", 5, true},
                          Case{12, 0, "challenge_rew_list: [1,2,3,4]", 11, false}, Case{0, 0, "", 5, false}}) {
        push<msg::msgs12600>("challenged_times: " + std::to_string(c.passed) + " " + c.taken);
        EXPECT_EQ(stories().getDailyBoxes().nextGoal, c.goal);
        EXPECT_EQ(stories().getDailyBoxes().isCanReward, c.canTake) << c.goal;
    }
}

TEST_F(ChallengeTest, PriceOfChallengesRisesWithEachPurchase) {
    for (const auto& [left, price] : {std::pair(5, 50), std::pair(3, 150), std::pair(6, 0)}) {
        push<msg::msgs12600>("reset_times: " + std::to_string(left));
        EXPECT_EQ(stories().getResetCost(), price);
    }
    // An empty message leaves no purchases, so a tip appears instead of the dialog.
    push<msg::msgs12600>();
    stories().askMoreChallenges();
    EXPECT_EQ(tips(), std::vector<std::string>{"今日购买次数已达上限"});

    // The price changes if the player has bought challenges in the meantime. On a new day, there are free challenges.
    push<msg::msgs10201>("type: 10 value: 5000");
    push<msg::msgs12600>("reset_times: 5");
    stories().askMoreChallenges();
    wait(1);
    // The open dialog still shows the old price. Its button must ask again with the new one
    // instead of buying at a price that the player hasn't seen.
    push<msg::msgs12600>("reset_times: 4");
    tap(needDialog("CostConfirmPanel"), "ok");
    wait(1);
    ASSERT_NE(scene().getDialog("CostConfirmPanel"), nullptr);
    push<msg::msgs12600>("reset_times: 5 challenge_times: 10");
    link().sent.clear();
    tap(needDialog("CostConfirmPanel"), "ok");
    wait(1);
    EXPECT_EQ(scene().getDialog("CostConfirmPanel"), nullptr);
    EXPECT_NOTHING_SENT();
}

// The state arrives after the map has opened.
TEST_F(ChallengeTest, MapHighlightsOnlyNextChapter) {
    auto& map = scene().openDialog<ChallengeMapPanel>();
    setStories(30);
    for (int id = 1; id <= 10; ++id) {
        const Node& chapter = map.need("scrollView.scrollNode0.chapter" + std::to_string(id));
        // Thirty passed stages complete 30 / 6 = 5 chapters, so chapter 6 is the next one and the
        // later ones stay hidden.
        EXPECT_EQ(chapter.need("chapterNode").hasRunningActions(), id == 6)
            << id << " of " << stories().maxChapter()->getId();
        EXPECT_EQ(chapter.isVisible(), id <= 6) << id;
    }
    EXPECT_LT(map.need<ScrollView>("scrollView").getInnerPosition().x, -100);
}

TEST_F(ChallengeTest, ChapterSelectsNextStageAndStartsFightOrSweep) {
    setStories(2, "challenge_times: 3");
    auto& chapter = scene().openDialog<ChallengeChapterPanel>({.chapterId = 1});
    EXPECT_TRUE(isShown(chapter, "hero3.item.xuanzhong"));
    EXPECT_TRUE(isShown(chapter, "hero4.item.lock"));
    tap(chapter, "hero4.item");
    EXPECT_EQ(tips(), std::vector<std::string>{"前一关三星后开启"});
    EXPECT_TRUE(isShown(chapter, "hero3.item.xuanzhong"));
    tap(chapter, "buttonbg2");
    auto* lineUp = scene().getDialog<ChallengeEmbattleHeroPanel>();
    ASSERT_NE(lineUp, nullptr);
    tap(*lineUp, "automaticbutton");
    // Only the name of the message is compared, because the heroes chosen by the button don't
    // matter here.
    EXPECT_EQ(nextSent().substr(0, 10), "msgc12602 ");
    reply<msg::msgs12602>();
    tap(*lineUp, "Battlebutton");
    EXPECT_SENT("msgc12601", "stage_id: 3");
    reply<msg::msgs12601>("err_code: 10711");
    lineUp->close();
    wait(1);
    // Stage 1 already has three stars, so the same button sweeps it at once instead of opening the
    // line-up.
    tap(chapter, "hero1.item");
    tap(chapter, "buttonbg2");
    EXPECT_SENT("msgc12605", "stage_id: 1 times: 1");
    reply<msg::msgs12605>("challenge_time: 0 challenged_times: 5");
    EXPECT_TRUE(stories().getDailyBoxes().isCanReward) << "the fifth challenge of the day opens the first box";
    tap(chapter, "buttonbg2");
    EXPECT_NOTHING_SENT();
}

TEST_F(ChallengeTest, BoxButtonsSendRequestForTheirKind) {
    // Makes one box of each kind available: chapter 1 is complete, 8 * 3 = 24 stars exceed the 20
    // of the first star box, and 5 challenges reach the first daily box.
    setStories(8, "challenged_times: 5");
    scene().openDialog<ChallengeRewardPanel>({.chapterId = 1});
    tap(needDialog("ChallengeRewardPanel"), "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12603", "op_type: 1 index: 1 chapter_id: 1");
    reply<msg::msgs12603>("op_type: 1 index: 1 chapter_id: 1");
    EXPECT_EQ(stories().getChapter(1)->getRewardList()[0].state, RewardBox::State::kClose);
    scene().openDialog<ChallengeTurnDayPanel>();
    tap(needDialog("ChallengeTurnDayPanel"), "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12603", "op_type: 2 index: 1");
    reply<msg::msgs12603>("op_type: 2 index: 1 total_rew_list: 1");
    scene().openDialog<ChallengeTimesRewardPanel>();
    tap(needDialog("ChallengeTimesRewardPanel"), "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12607", "index: 1");
    reply<msg::msgs12607>("challenge_rew_list: 1");
    EXPECT_FALSE(stories().getDailyBoxes().isCanReward) << "the box that was taken must close";
}
