/*
 * Checks when the academy's technologies open, what they add to heroes, how they are studied or
 * bought, and how study and the upgrade of the academy exclude each other. Server messages fill
 * the singleton managers, msgs11500 with buildings and msgs11512 or msgs11513 with technologies;
 * the tests then ask the managers or tap through the panels. A reply alone doesn't raise a level,
 * so tests that need the new level push a record after it. End times are computed from the current
 * server time, so wait() decides whether a study is still running.
 */
#include "Academy/TerrTechnPanel.h"
#include "Academy/TerrTechnUpgradePanel.h"
#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrBuildView.h"
#include "UI/ViewUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "support/HeroTest.h"

namespace {

// The first two belong to the first layer, and their levels together unlock kArmour in the second.
constexpr int kShields = 10101, kHorses = 10102, kArmour = 10201, kFishScales = 10301;

class AcademyTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 30 gold: 1000000 diamond: 500");
        pushAcademy(5);
        // Drops what was sent during the setup, so that the checks of sent messages see just the
        // requests of the test.
        clearSent();
    }
    TerrTechnManager& manager() { return TerrTechnManager::instance(); }
    TerrTechn& techn(int id) { return *manager().getTechnBy(id); }
    TerrBuild& academy() { return *TerrBuildManager::instance().getBuildByType(TerrBuildType::kTaiXueYuan); }
    // Sends the building list with the academy as type 8. The text in more goes into the academy's
    // own record, for example a state with start and end time for a running upgrade.
    void pushAcademy(int level, const std::string& more = {}) {
        push<msg::msgs11500>("building_list { id: 1 type: 1 level: 9 } building_list { id: 9 type: 8 level: " +
                             std::to_string(level) + " " + more + " }");
    }
    // Returns a record of a technology. Its study ends in so many seconds; 0: it isn't studied.
    static std::string record(int id, int level, int64_t seconds = 0) {
        // The times are absolute, so a record should be made right before it is pushed. One that
        // is kept for later has less time left than its argument says.
        const int64_t now = GamePlayer::instance().getServerTime();
        std::string text = "tech_list { id: " + std::to_string(id) + " level: " + std::to_string(level);
        if (seconds > 0)
            text += " state: 1 start_time: " + std::to_string(now) + " end_time: " + std::to_string(now + seconds);
        return text + " } ";
    }
};

}  // namespace

TEST_F(AcademyTest, LayerOpensWhenPreviousLayerHasEnoughLevels) {
    EXPECT_TRUE(techn(kShields).isOpening());
    EXPECT_TRUE(techn(kArmour).isCompleteLocked());  // locked until the first layer has eight levels in total
    // 5 + 2 makes seven levels, one too few for the second layer.
    push<msg::msgs11513>(record(kShields, 5) + record(kHorses, 2));
    EXPECT_TRUE(techn(kArmour).isCompleteLocked());
    // The message changes just the technology it names. kShields keeps level 5, so the sum is now
    // 5 + 3 = 8; level 7 of kHorses later makes it 12.
    push<msg::msgs11513>(record(kHorses, 3));
    EXPECT_FALSE(techn(kArmour).isCompleteLocked());
    EXPECT_TRUE(techn(kArmour).isLocked());  // its first level needs twelve levels of the first layer
    push<msg::msgs11513>(record(kHorses, 7));
    EXPECT_TRUE(techn(kArmour).isOpening());
    // Level 6 needs a higher academy. An upgrade of the academy unlocks it immediately.
    EXPECT_TRUE(techn(kShields).isLocked());
    EXPECT_FALSE(techn(kShields).isCompleteLocked());
    pushAcademy(6);
    EXPECT_TRUE(techn(kShields).isOpening());
}

TEST_F(AcademyTest, TechnologyStrengthensOnlyHeroesWithItsTroopType) {
    own(card(kGuanYu, "force_type: 1") + card(kZhaoYun, "force_type: 2"));
    // The hero can have a bonus of his own, so the test measures the increase: three levels of
    // kShields add 0.03.
    const double foot = hero(kGuanYu).getAttr(AttrType::kPhyDefAddRatio);
    push<msg::msgs11512>(record(kShields, 3));
    EXPECT_NEAR(hero(kGuanYu).getAttr(AttrType::kPhyDefAddRatio), foot + 0.03, 1e-6);
    // kShields gives nothing to troop type 2.
    EXPECT_NEAR(manager().getTechnAttr(2)[AttrType::kPhyDefAddRatio], 0, 1e-6);
    push<msg::msgs11513>(record(kFishScales, 2));  // strengthens all troop types
    for (int type = 1; type <= 4; ++type)
        EXPECT_NEAR(manager().getTechnAttr(type)[AttrType::kBothAttAddRatio], 0.06, 1e-6);
    // Compares the text from the plus sign on, which leaves out the name of the attribute. The 6%
    // match the 0.06 above.
    EXPECT_EQ(techn(kFishScales).getAttrDesc(2).substr(techn(kFishScales).getAttrDesc(2).find('+')), "+6%");
    EXPECT_EQ(techn(kFishScales).getAttrDesc(6), "");
}

// The new level arrives after the reply. Until then, a second tap must not buy another level.
TEST_F(AcademyTest, BoughtLevelIsShownWhenTechnologyIsUpdated) {
    auto& panel = scene().openDialog<TerrTechnUpgradePanel>({.technId = kShields});
    tap(panel, "open.atonce");
    EXPECT_SENT("msgc11525", "tech_id: 10101");
    reply<msg::msgs11525>("tech_id: 10101");
    EXPECT_EQ(tips(), std::vector<std::string>{"科技升级成功"});
    tap(panel, "open.atonce");
    EXPECT_NOTHING_SENT();
    // This record, not the reply, raises the level and lets the panel send the next purchase.
    push<msg::msgs11513>(record(kShields, 1));
    EXPECT_EQ(textOf(panel, "level"), "1");
    tap(panel, "open.atonce");
    EXPECT_SENT("msgc11525", "tech_id: 10101");
}

TEST_F(AcademyTest, StudyShowsRemainingTimeAndCanBeFinishedForDiamonds) {
    auto& screen = scene().openDialog<TerrTechnPanel>();
    // The nodes are counted from 0: scrollNode0 is the open first layer and scrollNode1 the locked
    // second one.
    const std::string first = "list.scrollNode0.books.TerrTechnView.", second = "list.scrollNode1.books.TerrTechnView.";
    EXPECT_TRUE(isShown(screen, first + "up"));
    EXPECT_FALSE(isShown(screen, first + "lock"));
    EXPECT_FALSE(isShown(screen, second + "up"));
    EXPECT_TRUE(isShown(screen, second + "lock"));
    tap(screen, "list.scrollNode0.books.TerrTechnView");
    auto* panel = screen.getDialog<TerrTechnUpgradePanel>();
    ASSERT_NE(panel, nullptr);
    tap(*panel, "open.levelup");
    EXPECT_SENT("msgc11511", "tech_id: 10101");
    reply<msg::msgs11511>("tech_id: 10101");
    // Level 0 with 100 seconds left means that level 1 is being studied. The panel now offers to
    // finish the study for diamonds, which the second click of a double click must not trigger.
    push<msg::msgs11513>(record(kShields, 0, 100));
    clickAgain();
    EXPECT_NOTHING_SENT() << "a double click must not pay for finishing the study";
    EXPECT_TRUE(isShown(*panel, "study.finish"));
    EXPECT_FALSE(isShown(*panel, "open"));
    // The building has to show the same study as the panel. Its queue item carries the id of the
    // technology, and 100 seconds are written as 00:01:40.
    ASSERT_TRUE(academy().getFuncQueueItem());
    EXPECT_EQ(academy().getFuncQueueItem()->queueId, kShields);
    EXPECT_EQ(textOf(scene().add(academy().createView()), "roll.func.text"), "00:01:40");
    EXPECT_FALSE(techn(kHorses).requestUpgrade(TerrUpType::kNormal));  // only one study at a time
    EXPECT_NOTHING_SENT();
    tap(*panel, "study.finish");
    EXPECT_SENT("msgc11514", "tech_id: 10101");
    reply<msg::msgs11514>("tech_id: 10101");
    // A record without times ends the study. The panel closes, the list shows the new level and
    // the academy's queue is empty again.
    push<msg::msgs11513>(record(kShields, 1));
    wait(1);
    EXPECT_EQ(screen.getDialog<TerrTechnUpgradePanel>(), nullptr);
    EXPECT_EQ(textOf(screen, "list.scrollNode0.books.TerrTechnView.level"), "1/10");
    EXPECT_FALSE(academy().getFuncQueueItem());
}

// Gold can change at any time, also between the end of the study and the next tick of the clock.
TEST_F(AcademyTest, StudyEndsWhilePanelIsRefreshed) {
    push<msg::msgs11512>(record(kShields, 0, 2));
    auto& panel = scene().openDialog<TerrTechnUpgradePanel>({.technId = kShields});
    // The frames have to last longer than the two seconds of the study. Each pass sets a different
    // amount of gold, so the panel is refreshed around the moment at which the time runs out.
    for (int i = 0; i < 240; ++i) {
        frame();
        GamePlayer::instance().setGold(500000 + i);
    }
    EXPECT_TRUE(isShown(panel, "open.levelup"));
}

TEST_F(AcademyTest, GotoButtonOpensUpgradeOfAcademyWhenLevelIsTooLow) {
    // Level 6 needs a higher academy than the fixture's level 5, so the first condition names the
    // building.
    push<msg::msgs11512>(record(kShields, 5));
    auto& panel = scene().openDialog<TerrTechnUpgradePanel>({.technId = kShields});
    wait(1);
    EXPECT_EQ(textOf(panel, "open.condition1.caption"), "太学院");
    // The button can still be tapped, but it explains the refusal with a tip. The goto button then
    // replaces this panel with the upgrade of the academy.
    tap(panel, "open.levelup");
    EXPECT_EQ(tips(), std::vector<std::string>{"没达到升级条件"});
    tap(panel, "open.goto1");
    wait(1);
    EXPECT_EQ(scene().getDialog<TerrTechnUpgradePanel>(), nullptr);
    EXPECT_NE(scene().getDialog("TerrBuildUpgradePanel"), nullptr);
}

TEST_F(AcademyTest, GotoButtonOpensUpgradeableTechnologyOfRequiredLayer) {
    push<msg::msgs11512>(record(kShields, 8));  // its next level needs a higher academy
    auto& screen = scene().openDialog<TerrTechnPanel>();
    tap(screen, "list.scrollNode1.books.TerrTechnView");
    auto* panel = screen.getDialog<TerrTechnUpgradePanel>();
    ASSERT_NE(panel, nullptr);
    EXPECT_EQ(textOf(*panel, "open.condition1.caption"), "第1层技能达");
    // The first layer has eight of the twelve levels required. kShields can't rise any further for
    // now, so the button has to choose kHorses, the other technology of that layer.
    tap(*panel, "open.goto1");
    wait(1);
    EXPECT_EQ(textOf(needDialog<TerrTechnUpgradePanel>(), "title"), "马术");
}

TEST_F(AcademyTest, AcademyCannotStudyDuringUpgrade) {
    const auto next = [] { return TerrBuildManager::instance().getRecommendUpgradeBuild(); };
    EXPECT_EQ(next(), &academy());
    // A running study blocks the upgrade, so the academy is no longer recommended for one either.
    // The plain request() still works, because the building itself stays usable.
    push<msg::msgs11512>(record(kShields, 0, 100));
    EXPECT_EQ(academy().request(TerrBuildRequestMode::kUpgrade), nullptr);
    EXPECT_NE(next(), &academy());
    EXPECT_NE(academy().request(), nullptr);
    auto& panel = scene().openDialog<TerrTechnUpgradePanel>({.technId = kHorses});
    // The study place is taken, but buying a level at once doesn't need it.
    EXPECT_FALSE(panel.need<Button>("open.levelup").looksEnabled());
    EXPECT_TRUE(panel.need<Button>("open.atonce").looksEnabled());
    scene().closeAllDialog();
    // Ends the study first, so that the upgrade pushed next is the only reason for the refused
    // request.
    push<msg::msgs11513>(record(kShields, 1));
    const int64_t now = GamePlayer::instance().getServerTime();
    pushAcademy(5, "state: 1 start_time: " + std::to_string(now) + " end_time: " + std::to_string(now + 900));
    EXPECT_EQ(academy().request(), nullptr);
}

// When the study time is over, the server hasn't sent the new level yet.
TEST_F(AcademyTest, BookDisappearsWhenStudyTimeIsOver) {
    push<msg::msgs11513>(record(kShields, 1, 2));
    auto& panel = scene().openDialog<TerrTechnPanel>();
    frame();
    const std::string time = "list.scrollNode0.books.TerrTechnView.time";
    EXPECT_TRUE(isShown(panel, time));
    // No message follows the record, so the clock alone has to remove the time. Four seconds are
    // well over the two of the study.
    wait(4);
    EXPECT_FALSE(isShown(panel, time));
}

TEST_F(AcademyTest, MissionOpensPanelOnlyIfBuildingCanBeUsed) {
    const auto jump = [] { ViewUtil::jumpToPanel("Territory.TerrTechnPanel", nullptr); };
    // The upgrade ends in 60 seconds, so it is still running when the jump is made.
    pushAcademy(5, "state: 1 start_time: 1 end_time: " + std::to_string(GamePlayer::instance().getServerTime() + 60));
    jump();
    // The academy is being upgraded. The player has no privilege to study during that time.
    EXPECT_EQ(scene().getDialog<TerrTechnPanel>(), nullptr);
    // This record has no state, which ends the upgrade, and the same jump now opens the panel.
    pushAcademy(5);
    jump();
    EXPECT_NE(scene().getDialog<TerrTechnPanel>(), nullptr);
    ViewUtil::jumpToPanel("Territory.TerrPatrolPanel", nullptr);  // the general's mansion still has level 0
    EXPECT_EQ(scene().getDialog("TerrPatrolPanel"), nullptr);
    // A building that can't be used yet leads to its upgrade instead.
    EXPECT_NE(scene().getDialog("TerrBuildUpgradePanel"), nullptr);
}
