/*
 * Feeds stage data into the campaign as server messages and checks the rules derived from it, such
 * as locks, prices and star boxes, and then the map and the dialogs that show them. setStages()
 * sets the progress, push() delivers a message from the server, and reply() answers a request that
 * a tap has sent. Many tests keep a dialog open while new data arrives, because it has to update
 * itself without being opened again. The expected numbers come from the configuration tables, so a
 * change of the tables can break tests here.
 */
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "Campaign/StageConfirmPanel.h"
#include "Campaign/StagePanel.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Player/DayEvents.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "support/OwnFiles.h"
#include "support/StageTest.h"

using Type = GameStageManagerStageType;

// An empty reason means that the stage is open. Normal stage 1 is open, so elite stage 1 names the
// missing level; normal stage 2 is still closed, so elite stage 2 names that stage instead.
TEST_F(StageTest, LockedStageNamesReason) {
    setStages({});
    const auto reason = [this](int id, Type type = Type::kCopyStage) {
        return campaign().getStage(id, type)->isLock().reason;
    };
    EXPECT_EQ(reason(1), "");
    EXPECT_EQ(reason(2), "请先通关前一关卡");
    EXPECT_EQ(reason(1, Type::kMliteStage), "君主等级达到40级后开启");
    EXPECT_EQ(reason(2, Type::kMliteStage), "需要先开启普通关卡1-2");
    setLord(4);
    EXPECT_EQ(reason(11), "君主等级达到5级后开启");  // the level is checked before the previous stage
    setLord(40);
    setStages(std::vector(10, 1));
    EXPECT_FALSE(campaign().getStage(11)->isLock());  // the stage belongs to the second chapter
    EXPECT_EQ(reason(2, Type::kMliteStage), "请先通关前一关卡");
}

// A gap counts: with 3, 0, 3 stars the next stage is 2, although stage 3 has stars. When all 200
// stages are passed, the last one remains the next, so the result is never null here.
TEST_F(StageTest, NextStageIsFirstOneWithoutStars) {
    for (const auto& [stars, next] : {std::pair(std::vector{0}, 1), std::pair(std::vector{3, 2, 0, 0}, 3),
                                      std::pair(std::vector{3, 0, 3}, 2), std::pair(std::vector(200, 1), 200)}) {
        // The cases share one campaign, so the stars of the previous case are set to zero before
        // the shorter list of this case is applied.
        setStages(std::vector(200, 0));
        setStages(stars);
        EXPECT_EQ(campaign().getNextCanBattleStage()->getId(), next);
    }
}

// The price depends on the resets already made: 20 for the first, 40 for the second. After 3
// resets it is 120, and it is still 120 after 9, beyond the end of the table.
TEST_F(StageTest, ResetPriceRisesUpToLastPriceInTable) {
    GameStage& stage = *campaign().getStage(1);
    std::vector<int> prices;
    for (const int resets : {0, 1, 3, 9}) {
        stage.setResetTimes(resets);
        prices.push_back(stage.getResetCost());
    }
    EXPECT_EQ(prices, (std::vector{20, 40, 120, 120}));
}

// Valid entries must survive beside unknown ones. Copy 2 follows the unknown copy 999 in the same
// list and still gets its three stars, so a bad entry may not end the loop.
TEST_F(StageTest, UnknownStagesAndChaptersAreLoggedAndIgnored) {
    auto& errors = expectErrors();
    push<msg::msgs10700>(R"(chapter_list { chapter_id: 99 } cardvisit_list { copy_id: 77 }
        chapter_list { chapter_id: 1 reward_list: 2 reward_list: 9 copy_list { copy_id: 999 } copy_list { copy_id: 2 star: 3 } }
        cardvisit_list { copy_id: 1 visit_index_list: 5 times: 1 } card_list: 1 card_list: 2 card_list: 3 card_list: 4
        card_list: 5 card_list: 6 card_list: 7)");
    EXPECT_EQ(errors.size(), 5u);
    EXPECT_EQ(campaign().getStage(2)->getStarLv(), 3);
    EXPECT_TRUE(campaign().getChapter(1)->isStarRewardReceived(2));
    EXPECT_TRUE(campaign().getEmbattleHero().empty());
}

TEST_F(StageTest, LineUpContainsHeroesThatArriveLater) {
    push<msg::msgs10700>("card_list: 0 card_list: " + std::to_string(uidOf(kLuBu)));
    // The message names heroes by their uid, and this hero isn't known yet. The line-up has to
    // keep the uid and fill position 2 once the hero arrives; the 0 before it leaves position 1
    // empty.
    EXPECT_TRUE(campaign().getEmbattleHero().empty());
    push<msg::msgs10407>(card(kLuBu));
    EXPECT_EQ(campaign().getEmbattleHero(), (LineUp{{2, kLuBu}}));
    EXPECT_TRUE(heroes().answers().isInEmbattle(kLuBu));
}

TEST_F(StageTest, VisitListContainsOnlyPassedChaptersWithHeroes) {
    const auto pages = [this](int chapterId) {
        const auto [chapters, page] = campaign().getChapter(chapterId)->getVisitChapterList();
        return std::pair(chapters, page);
    };
    using Pages = std::pair<std::vector<int>, int>;
    setStages({1});
    EXPECT_EQ(pages(1), (Pages{{1}, 1}));
    EXPECT_FALSE(campaign().isCanFreeVisitHero());
    setStages(std::vector(20, 1));
    EXPECT_EQ(pages(1), (Pages{{1, 3}, 1}));  // chapter 2 has no heroes to visit
    EXPECT_TRUE(campaign().isCanFreeVisitHero());
    push<msg::msgs10700>("cardvisit_list { copy_id: 1 visit_index_list: 2 visit_index_list: 3 times: 1 }");
    const GameChapter& chapter = *campaign().getChapter(1);
    EXPECT_EQ(chapter.getVisitHeroTimes(), 1);
    // The message counts heroes from 1, so its index 2 is entry 1 of this list.
    EXPECT_TRUE(chapter.getCurVisitHeroList()[1].isMine);
    EXPECT_EQ(chapter.getVisitPrice(), 100);
    // The number of visits is shared: the message named only copy 1, but chapter 2 reports the
    // visit too.
    EXPECT_EQ(campaign().getChapter(2)->getVisitHeroTimes(), 1);
    push<msg::msgs10700>(
        "cardvisit_list { copy_id: 1 visit_index_list: 1 visit_index_list: 2 visit_index_list: 3 times: 3 }");
    // No price is left once all three heroes have been visited.
    EXPECT_EQ(chapter.getVisitPrice(), -1);
}

// --- the map

TEST_F(StageTest, MapOpensAtNextStageOrLastShownChapter) {
    // Each chapter has ten stages, so after 12 passed stages the next one is 13, the third of
    // chapter 2. That is why the map opens there and why stage3 has the ring below.
    setStages(std::vector(12, 3));
    EXPECT_EQ(textOf(scene().openDialog<StagePanel>(), "title.text"), "第2章");
    campaign().setLastChapter(1);
    StagePanel& map = scene().openDialog<StagePanel>({.lastchapter = true});
    wait(1);
    EXPECT_EQ(textOf(map, "title.text"), "第1章");
    EXPECT_EQ(textOf(map, "PageView.pageNode0.processBG.star.test"), "<A2>30<New3>/30");
    tap(map, "right");
    wait(1);
    EXPECT_EQ(textOf(map, "title.text"), "第2章");
    // Chapter 2 isn't finished, so the map names the reason and stays on its page.
    tap(map, "right");
    EXPECT_EQ(tips(), std::vector<std::string>{"请先通关本章所有关卡"});
    EXPECT_EQ(textOf(map, "title.text"), "第2章");
    EXPECT_TRUE(isShown(map, "PageView.pageNode1.stages.stage3.ring"));
    EXPECT_TRUE(isShown(map, "PageView.pageNode1.stages.stage4.lock"));
    EXPECT_NOTHING_SENT();
}

TEST_F(StageTest, EscapeClosesMapAtLockedChapter) {
    setStages(std::vector(10, 3));
    // The ten passed stages lead the map to chapter 2, but its first stage requires level 5. The
    // lock on that page must not keep the dialog from closing.
    setLord(1);
    const StagePanel& map = scene().openDialog<StagePanel>();
    wait(1);
    ASSERT_TRUE(isShown(map, "PageView.pageNode1.lock"));
    scene().leaveTopDialog();
    wait(0.5f);
    EXPECT_EQ(scene().getDialog<StagePanel>(), nullptr);
}

TEST_F(StageTest, ArrowsHaveRedDotForBoxesInOtherChapters) {
    setStages(std::vector(12, 3));  // the player can take all boxes of the first chapter, and none of the second
    StagePanel& map = scene().openDialog<StagePanel>();
    // Gives one digit each for left, right, tab1 and tab2. "1010" means that the left arrow and
    // the first tab have a red dot.
    const auto dots = [&] {
        std::string lit;
        for (const char* name : {"left", "right", "tab1", "tab2"}) lit += hasRedDot(map.need(name)) ? '1' : '0';
        return lit;
    };
    EXPECT_EQ(dots(), "1010");
    tap(map, "left");
    wait(1);
    EXPECT_EQ(dots(), "0010");  // the boxes of the shown chapter are visible and need no red dot on the arrow
    for (const int box : {1, 2, 3}) reply<msg::msgs10703>("chapter_id: 1 index: " + std::to_string(box));
    // With all boxes taken, only a free visit to a hero can still light this tab.
    EXPECT_EQ(hasRedDot(map.need("tab1")), campaign().isCanFreeVisitHero());
}

TEST_F(StageTest, EliteTabIsLockedUntilRequiredLevel) {
    setStages({3});
    StagePanel& map = scene().openDialog<StagePanel>();
    tap(map, "tab2");
    EXPECT_EQ(campaign().getStageType(), Type::kCopyStage);
    EXPECT_EQ(tips().size(), 1u);
    EXPECT_TRUE(isShown(map, "tab2.suo"));
    GamePlayer::instance().setOpenServerTime(GamePlayer::instance().getServerTime() - 30 * 86400);
    push<msg::msgs10201>("type: 4 value: 45");
    EXPECT_FALSE(isShown(map, "tab2.suo"));
    tap(map, "tab2");
    EXPECT_EQ(campaign().getStageType(), Type::kMliteStage);
    EXPECT_EQ(textOf(map, "chaptername"), "黄巾精锐");
    EXPECT_FALSE(isShown(map, "visitNode"));
    clearSent();
    // The request gets just the id, so the stage type chosen by the tab decides that message 10710
    // is sent and not 10706, which sweeps normal stages. Both kinds have a stage 1, and the reply
    // may reduce the challenges of the elite one only.
    campaign().onStageSweepRequest(1);
    EXPECT_SENT("msgc10710", "stage_id: 1");
    const int before = campaign().getStage(1, Type::kMliteStage)->getLeftChallengeTimes();
    reply<msg::msgs10710>("stage_id: 1 challenge_time: 1");
    EXPECT_EQ(campaign().getStage(1, Type::kMliteStage)->getLeftChallengeTimes(), before - 1);
    EXPECT_EQ(campaign().getStage(1)->getLeftChallengeTimes(), 5);
}

TEST_F(StageTest, EliteStageHasBackgroundOfNormalStage) {
    for (const int id : {1, 2})
        EXPECT_EQ(campaign().getStage(id, Type::kMliteStage)->getBgId(), StageConfig::find(id)->bgId) << id;
    // If both normal stages had the same background, the loop would also pass for a fixed one.
    EXPECT_NE(StageConfig::find(1)->bgId, StageConfig::find(2)->bgId);
}

TEST_F(StageTest, StarBoxCanBeTakenOnce) {
    setStages({3, 3, 1});
    // The first box needs 8 stars: 3 + 3 + 1 = 7 are too few, and 3 + 3 + 2 are just enough.
    EXPECT_FALSE(campaign().isCanReward(Type::kCopyStage)) << "one star is missing";
    setStages({3, 3, 2});
    StagePanel& map = scene().openDialog<StagePanel>();
    tap(map, "PageView.pageNode0.processBG.box1");
    auto* box = scene().getDialog("StarBoxPreview");
    ASSERT_NE(box, nullptr);
    tap(*box, "lingqu");
    EXPECT_SENT("msgc10703", "chapter_id: 1 index: 1");
    // After an error the same dialog must stay open and accept a second tap, or the player
    // couldn't try again.
    reply<msg::msgs10703>("err_code: 10712");
    wait(1);
    ASSERT_EQ(scene().getDialog("StarBoxPreview"), box);
    tap(*box, "lingqu");
    reply<msg::msgs10703>("chapter_id: 1 index: 1 item_list { id: 102 num: 30 }");
    wait(1);
    EXPECT_EQ(scene().getDialog("StarBoxPreview"), nullptr);
    tap(map, "PageView.pageNode0.processBG.box1");
    EXPECT_EQ(tips().back(), Serialize::text("reward_have_recieved"));
    EXPECT_TRUE(isShown(needDialog("StarBoxPreview"), "yilingqu"));
    EXPECT_FALSE(isShown(needDialog("StarBoxPreview"), "lingqu"));
}

// Moves stage 11 from chapter 2 to chapter 1, so that this chapter has one stage more than the
// usual ten. The constructor does this because googletest runs it before SetUp(), and the member
// keeps the changed table for the whole test.
class LongChapterTest : public StageTest {
protected:
    LongChapterTest() {
        const std::string name = "tables/StageConfig.json", eleventh = R"("id": 11, "chapter_id": )";
        std::string table = *Files::read(name);
        // Replaces the searched text and the one digit behind it. If the table is formatted
        // differently, find() returns npos and replace() throws, so the test can't run unnoticed
        // with the unchanged table.
        table.replace(table.find(eleventh + "2"), eleventh.size() + 1, eleventh + "1");
        m_files.write(name, table);
    }

private:
    OwnFiles m_files;
};
TEST_F(LongChapterTest, EleventhStageIsOnMap) {
    setStages(std::vector(10, 3), {kGuanYu});
    StagePanel& map = scene().openDialog<StagePanel>();
    tap(map, "PageView.pageNode0.stages.stage11.selet");
    EXPECT_EQ(textOf(needDialog("StageConfirmPanel"), "title"), campaign().getStage(11)->getName());
}

// --- before the fight

TEST_F(StageTest, TwoTapsOnMapStartNextFight) {
    const std::vector<int> six(std::begin(kOwned), std::end(kOwned) - 1);
    setStages({3, 1}, six);
    StagePanel& map = scene().openDialog<StagePanel>();
    tap(map, "PageView.pageNode0.stages.stage3.selet");
    tap(needDialog("StageConfirmPanel"), "challenge");
    EXPECT_SENT("msgc10701", "copy_id: 3");
}

TEST_F(StageTest, DialogThrowsForUnknownStageOrChapter) {
    for (const auto& [path, field] :
         {std::pair("Stage.StageConfirmPanel", "stageId"), std::pair("Stage.ChallengeChapterPanel", "chapterId"),
          std::pair("Stage.StageVisitHeroPanel", "chapterId")})
        EXPECT_THROW(scene().openDialog(path, {{field, 999}}), std::out_of_range) << path;
}

TEST_F(StageTest, SweepCountDependsOnStaminaAndChallenges) {
    struct Case {
        int power, made, stars;
        const char* text;
        int times;
        bool canSweep;
    };
    // Five challenges a day minus 2 made leave 3 sweeps, and 12 stamina limit them to 2. If the
    // stamina isn't enough for a single sweep, times still shows the 3 remaining challenges, so
    // only canSweep tells that the button must not work.
    for (const Case& c : {Case{100, 2, 3, "enough stamina", 3, true}, Case{12, 0, 3, "stamina for two sweeps", 2, true},
                          Case{4, 2, 3, "too little stamina", 3, false}, Case{100, 0, 2, "only two stars", 5, false}}) {
        push<msg::msgs10201>("type: 5 value: " + std::to_string(c.power));
        setStages({c.stars}, {}, "challenge_time: " + std::to_string(c.made));
        const StageSweepState state(*campaign().getStage(1));
        EXPECT_EQ(state.times, c.times) << c.text;
        EXPECT_EQ(state.canSweep, c.canSweep) << c.text;
    }
}

TEST_F(StageTest, ResetButtonDisappearsOnNewDay) {
    setStages({3}, {}, "challenge_time: 5");
    auto& stage = scene().openDialog<StageConfirmPanel>({.stageId = 1});
    EXPECT_TRUE(isShown(stage, "reset"));
    EventDispatcher::instance().dispatcher(day_passed);
    // The new day must cause exactly one request for fresh data; the dialog changes only when the
    // answer arrives.
    EXPECT_EQ(std::ranges::count(link().sent, std::string("msgc10700"), &FakeLink::Sent::name), 1);
    setStages({3});
    EXPECT_FALSE(isShown(stage, "reset"));
    EXPECT_TRUE(isShown(stage, "sweep"));

    setStages({3}, {}, "challenge_time: 5");
    EXPECT_TRUE(isShown(stage, "reset"));
    reply<msg::msgs10707>("stage_id: 1 challenge_time: 0 reset_time: 1");
    EXPECT_FALSE(isShown(stage, "reset"));
    EXPECT_EQ(campaign().getStage(1)->getResetCost(), 40);
}

TEST_F(StageTest, LineUpButtonHasRedDotWhileBetterHeroIsAvailable) {
    push<msg::msgs10400>(card(kGuanYu, "level: 1"));
    const std::vector<int> best = {kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao, kDiaoChan};
    setStages({0}, {kGuanYu, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao, kDiaoChan});
    auto& stage = scene().openDialog<StageConfirmPanel>({.stageId = 1});
    EXPECT_TRUE(hasRedDot(stage.need("array")));
    // Zhang Fei replaces Guan Yu, who has only level 1, so no better hero is left outside the
    // line-up.
    reply<msg::msgs10702>(cardList(best));
    EXPECT_FALSE(hasRedDot(stage.need("array")));
}

TEST_F(StageTest, StageDialogShowsHeroesAtFirstThreePositions) {
    setStages({0}, {kGuanYu});
    auto& stage = scene().openDialog<StageConfirmPanel>({.stageId = 1});
    EXPECT_TRUE(isShown(stage, "rider1"));
    EXPECT_FALSE(isShown(stage, "rider2"));
    reply<msg::msgs10702>(cardList({kZhangFei, kLiuBei, kZhaoYun, kHuangZhong}));
    for (const char* rider : {"rider1", "rider2", "rider3"}) {
        EXPECT_TRUE(isShown(stage, rider));
        EXPECT_GT(stage.need(rider).getContentSize().width, 0) << "the drawing must exist";
    }
}

TEST_F(StageTest, SweepButtonAppearsAfterAllRewardsAreShown) {
    setStages({3});
    auto& stage = scene().openDialog<StageConfirmPanel>({.stageId = 1});
    tap(stage, "sweep");
    EXPECT_SENT("msgc10706", "stage_id: 1");
    reply<msg::msgs10706>(R"(stage_id: 1 challenge_time: 2 award_all_list { times: 2 award_list { id: 101 num: 2 } }
        award_all_list { times: 1 award_list { id: 20163 num: 1 } })");
    EXPECT_EQ(campaign().getStage(1)->getLeftChallengeTimes(), 3);
    wait(0.3f);
    auto* result = scene().getDialog("StageSweepResultPanel");
    ASSERT_NE(result, nullptr);
    // A change of stamina updates the dialog, but it must not bring the button back while rewards
    // are still appearing.
    push<msg::msgs10201>("type: 5 value: 88");
    EXPECT_FALSE(isShown(*result, "sweep"));
    wait(2);
    EXPECT_EQ(scene().getDialog("StageConfirmPanel"), nullptr);
    EXPECT_TRUE(isShown(*result, "sweep"));
    EXPECT_EQ(textOf(*result, "rewardnote1.text"), "<Q4>华雄碎片:<A2>0<New3>/30");
    EXPECT_FALSE(isShown(*result, "rewardnote2"));
    reply<msg::msgs10706>("stage_id: 1 challenge_time: 3 award_all_list { times: 1 } award_all_list { times: 2 }");
    EXPECT_FALSE(isShown(*result, "sweep"));
    tap(*result, "scrollView");
    EXPECT_TRUE(isShown(*result, "sweep")) << "a tap shows all rewards at once";
}
