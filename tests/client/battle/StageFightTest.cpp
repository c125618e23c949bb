/*
 * Follows a fight for a stage from the request 10701 through the battle scene to the result panel
 * and back to the screen it came from. The helper fight goes as far as the running battle, then a
 * test ends it with exitBattle and usually returns with leave. Replies and pushes are protobuf
 * text and take the place of the server. The campaign and the battle are shared by all steps, so
 * several tests run more than one fight to prove that nothing of the previous one remains. The
 * tests at the end tap the suggestions that the panel makes after a defeat.
 */
#include "Arena/ArenaManager.h"
#include "BossHall/PrincipalBossManager.h"
#include "Campaign/EmbattleHeroPanel.h"
#include "Campaign/StagePanel.h"
#include "CrossServerBoss/CrossServerBossManager.h"
#include "Equip/EquipStrengthPanel.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Hero/HeroPanel.h"
#include "Home/MenuScene.h"
#include "RiverTower/TowerManager.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Sprite.h"
#include "proto/Competitive.pb.h"
#include "proto/Drum.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Tower.pb.h"
#include "proto/wroldboss.pb.h"
#include "support/OtherFight.h"
#include "support/StageTest.h"

namespace {

// Fights for a stage, from the request to the return after the result.
class StageFightTest : public StageTest {
protected:
    // The base class has to be ready before setStages. Only two heroes are in the line-up, which
    // leaves room for the better one that a defeat suggests.
    void SetUp() override {
        StageTest::SetUp();
        setStages({3}, {kGuanYu, kZhangFei});
    }
    BattleDataManager& battle() { return BattleDataManager::instance(); }
    // `from` is the screen to return to, and an empty one means the map. `result` is protobuf text
    // that is placed before the report, so it has to end with a space or a brace.
    void fight(StageFrom from = {}, const std::string& result = "win: true star: 2 item { id: 101 num: 5 }") {
        // Forgets earlier messages, so that the check below sees the request of this fight.
        clearSent();
        campaign().enterStage(2, std::move(from));
        EXPECT_SENT("msgc10701", "copy_id: 2");
        reply<msg::msgs10701>("copy { copy_id: 2 } " + result + report(77));
        wait(2);
        // A failed assertion leaves only this helper, and the test itself goes on.
        ASSERT_TRUE(battle().isInBattle());
        clearSent();
    }
};

}  // namespace

TEST_F(StageFightTest, VictoryShowsStarsAndLeadsBackToTheMap) {
    fight();
    // Without an argument, exitBattle opens the result at once. With true, it asks the server
    // first, as the test for a refused skip shows.
    battle().exitBattle();
    auto* panel = scene().getDialog<StageVictoryPanel>();
    ASSERT_NE(panel, nullptr);
    // Gives the panel time to bring in the stars. The reply granted two of them, so the third must
    // stay hidden.
    wait(1);
    EXPECT_TRUE(isShown(*panel, "starList.star2"));
    EXPECT_FALSE(isShown(*panel, "starList.star3"));
    leave();
    EXPECT_EQ(scene().getName(), "MenuScene");
    EXPECT_NE(scene().getDialog<StagePanel>(), nullptr);
}

TEST_F(StageFightTest, VictoryPanelIsCompleteBeforeItAcceptsTaps) {
    // Opened directly, without a fight, with the most stars and six rewards. The last star and the
    // last reward are checked, since a panel that accepts taps too early would be unfinished
    // there.
    auto& panel = scene().openDialog<StageVictoryPanel>({.starLv = 3, .dropInfo = RewardList(6, {ItemId::kGold, 5})});
    while (!panel.acceptsTaps()) frame();
    EXPECT_EQ(panel.need("starList.star3").getOpacity(), 255);
    EXPECT_FLOAT_EQ(panel.need("starList.star3").getScale(), panel.need("ustar3").getScale());
    EXPECT_EQ(panel.need("reward").getChildren().back()->getOpacity(), 255);
}

TEST_F(StageFightTest, FightReturnsToScreenThatStartedIt) {
    int returns = 0;
    const StageFrom from{"HeroRefine", [&returns] { ++returns; }};
    // The server refuses this fight. The next fight must not return to the screen that started this one.
    campaign().enterStage(2, from);
    // The refusal must also discard the return that enterStage was given. The fight after it has
    // no starting screen and leads to the map.
    reply<msg::msgs10701>("err_code: 10703");
    clearSent();
    fight();
    battle().exitBattle();
    leave();
    EXPECT_NE(scene().getDialog<StagePanel>(), nullptr);
    // This time the fight takes place, so the return is called once and replaces the map.
    fight(from);
    battle().exitBattle();
    leave();
    EXPECT_EQ(returns, 1);
    EXPECT_EQ(scene().getDialog<StagePanel>(), nullptr);
    // A return is used up by its own fight. This one leads to the map, and the counter stays at 1.
    fight();
    battle().exitBattle();
    leave();
    EXPECT_EQ(returns, 1);
}

TEST_F(StageFightTest, FightContinuesWhenServerRefusesSkip) {
    fight({}, "win: false ");
    // Skipping only sends the request. Until the server agrees, no result may appear, since the
    // fight might have to go on.
    battle().exitBattle(true);
    EXPECT_SENT("msgc10704", "");
    reply<msg::msgs10704>("err_code: 10711");
    EXPECT_TRUE(scene().getAllDialogs().empty());
    EXPECT_TRUE(battle().isInBattle());
    // A refusal must not block further attempts, so the request goes out a second time.
    battle().exitBattle(true);
    EXPECT_SENT("msgc10704", "");
    // An empty reply has no error code and therefore means consent.
    reply<msg::msgs10704>();
    EXPECT_NE(scene().getDialog<StageFailedPanel>(), nullptr);
    EXPECT_FALSE(battle().isInBattle());
}

TEST_F(StageFightTest, EndOfOtherFightOpensNoStageResult) {
    fight();
    // The result of the stage is already known at this time, but the fight that ends isn't the one
    // it belongs to.
    endOtherFight();
    EXPECT_TRUE(scene().getAllDialogs().empty());
}

TEST_F(StageFightTest, FightTakesPlaceInLandOfItsFeature) {
    // Returns the function that begins the fight instead of beginning it. The stage number is
    // copied, because the function runs long after this call.
    const auto campaignOf = [this](int stage) {
        return [=, this] { reply<msg::msgs10701>("copy { copy_id: " + std::to_string(stage) + " } " + report(77)); };
    };
    // `land` is what follows ".jpg" in the name of the ground. Chapter 5 has its own land, but
    // chapter 6 starts again with the first. One message names its report report_list, so the 6
    // letters of "report" are cut from the text and replaced.
    const struct {
        const char* land;
        std::function<void()> begin;
    } cases[] = {
        {" chapter-1", campaignOf(1)},
        {" chapter-5", campaignOf(campaign().getChapter(5)->getStages()[0]->getId())},
        {" chapter-1", campaignOf(campaign().getChapter(6)->getStages()[0]->getId())},
        {" shore", [this] { reply<msg::msgs13901>("stage_id: 3 is_win: true " + report(77)); }},
        {" night", [this] { reply<msg::msgs14711>("win_or_lose: true " + report(77)); }},
        {" night", [this] { reply<msg::msgs12410>("id: 1 " + report(77)); }},
        {" night", [this] { reply<msg::msgs12412>("boss_info { boss_id: 1 } " + report(77)); }},
        {" night", [this] { reply<msg::msgs12163>(report(77)); }},
        {" chapter-4", [this] { reply<msg::msgs12416>("report_list" + report(77).substr(6)); }},
        {"", [this] { reply<msg::msgs12205>(report(77)); }},
    };
    // These managers are created when they are first used.
    TowerManager::instance(), WarTowerManager::instance(), PrincipalBossManager::instance();
    CrossServerBossManager::instance(), ArenaManager::instance();
    for (const auto& c : cases) {
        // The distance from the beginning of the array is the number of the case, which is shown
        // if a check fails.
        SCOPED_TRACE(&c - cases);
        c.begin();
        wait(1);
        ASSERT_EQ(scene().getName(), "BattleTestSceneView");
        const std::string ground = dynamic_cast<Sprite&>(*scene().need("map").getChildren()[0]).getImage();
        EXPECT_EQ(ground.substr(ground.find(".jpg") + 4), c.land);
        // The name alone isn't enough: there must be a picture for it.
        EXPECT_NE(pictureOf(ground), nullptr);
        battle().exitBattle();
    }
}

// The player has seven heroes. First two of them fight, then the best six.
TEST_F(StageFightTest, DefeatSuggestsBetterLineUpIfThereIsOne) {
    fight({}, "win: false ");
    battle().exitBattle();
    wait(1);
    EXPECT_LT(needDialog<StageFailedPanel>().need("board.buzhen").getOpacity(), 255);  // the button blinks
    tap(needDialog<StageFailedPanel>(), "board.buzhen.yuanbg");
    wait(0.5f);
    // The way to the other screen continues after this reply, and the wait gives that screen time
    // to open.
    reply<msg::msgs11900>();
    wait(2);
    auto* chapter = scene().getDialog<StagePanel>();
    ASSERT_NE(chapter, nullptr);
    // Searched for in the chapter and not in the scene, because the line-up opens on top of the
    // chapter.
    ASSERT_NE(chapter->getDialog<EmbattleHeroPanel>(), nullptr);

    std::vector<int> best;
    for (const Hero* hero : heroes().getSaintInfo().getStrongestGroup()) best.push_back(hero->getId());
    // With the strongest group in the line-up, there is nothing better to suggest, so the button
    // must disappear after the next defeat.
    setStages({3}, best);
    fight({}, "win: false ");
    battle().exitBattle();
    wait(1);
    EXPECT_FALSE(isShown(needDialog<StageFailedPanel>(), "board.buzhen"));
}

// 貂蝉 needs fragments for her next star, and the player has them. The other heroes need stones, which he lacks.
TEST_F(StageFightTest, DefeatOpensHeroWhoCanGainStar) {
    std::string cards;
    // All heroes have the same level, so only the stars and the fragments can decide who is
    // opened.
    for (const int heroId : kOwned) cards += card(heroId, heroId == kDiaoChan ? "level: 10 starLv: 4" : "level: 10");
    own(cards);
    // The fragments of a hero have his id plus 10000 as their type.
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: " + std::to_string(kDiaoChan + 10000) + " num: 900 }");
    auto& panel = scene().openDialog<StageFailedPanel>();
    wait(1);
    tap(panel, "board.shengxing.yuanbg");
    wait(0.5f);
    reply<msg::msgs11900>();
    wait(2);
    auto* shown = scene().getDialog<HeroPanel>();
    ASSERT_NE(shown, nullptr);
    EXPECT_EQ(shown->getHeroId(), kDiaoChan);
}

// At first, the player lacks experience for his heroes. Later, all heroes have reached the lord's level, which is their
// limit.
TEST_F(StageFightTest, GreySuggestionAfterDefeatShowsReason) {
    auto& panel = scene().openDialog<StageFailedPanel>();
    wait(1);
    EXPECT_TRUE(isShown(panel, "board.shouchong"));
    EXPECT_TRUE(panel.need("board.shengji.yuanbg").isGray());
    // The panel is already open when the heroes reach their limit. The tip has to give the reason
    // that holds at the time of the tap, not the one from the opening.
    for (const int heroId : kOwned) hero(heroId).upgradeLevel(12);
    tap(panel, "board.shengji.yuanbg");
    // The tip says that no hero can be upgraded at present. The tap leads nowhere, so the panel
    // stays open.
    EXPECT_EQ(tips(), std::vector<std::string>{"暂无武将可升级"});
    EXPECT_NE(scene().getDialog<StageFailedPanel>(), nullptr);
}

TEST_F(StageFightTest, DefeatSuggestsStrengtheningEquipmentLast) {
    // The item and the hero refer to each other: the item names the hero's uid, and the card below
    // names item 5.
    push<msg::msgs10600>("bag_item_list { id: 5 type_id: 32001 num: 1 equip_card_id: " +
                         std::to_string(uidOf(kLiuBei)) + " } bag_item_list { id: 9 type_id: 151 num: 9 }");
    own(card(kLiuBei, "level: 10 equips_pos: 1 equips_id: 5"));
    push<msg::msgs10420>("saint_level: 30");
    push<msg::msgs10201>("type: 9 value: 15000");
    auto& panel = scene().openDialog<StageFailedPanel>();
    wait(1);
    EXPECT_FALSE(panel.need("board.peiyang.yuanbg").isGray());
    tap(panel, "board.peiyang.yuanbg");
    wait(0.5f);
    reply<msg::msgs11900>();
    wait(2);
    auto* shown = scene().getDialog<EquipStrengthPanel>();
    ASSERT_NE(shown, nullptr);
    // The panel opens with the item that the hero wears already chosen. It is identified by its
    // uid 5, not by its type 32001.
    EXPECT_EQ(shown->getChosenUid(), 5);
    EXPECT_NE(shown->getTabNode("EquipStrengthNode"), nullptr);
}
