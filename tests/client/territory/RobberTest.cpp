/*
 * Checks the bandits of the player's territory, from the list the server pushes to the fight and
 * its result. An ordinary fight goes from the bandits' dialog through the line-up and a
 * confirmation to a request; the reply holds a report, which is replayed before the result is
 * shown. Chiefs are fought in a room instead, whose messages go through WarfareManager. The
 * managers are singletons that outlast dialogs and scenes, so a won fight can still be settled
 * after its replay was left.
 */
#include "Bandits/TerrRobberPanel.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Home/MenuScene.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "UI/ConfirmPanel.h"
#include "UI/ViewUtil.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Building.pb.h"
#include "proto/DailyCopy.pb.h"
#include "support/StageTest.h"

namespace {

// There are bandits at the places 1 and 2. The lord has two heroes in his campaign line-up.
class RobberTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        setStages({3}, {kGuanYu, kZhangFei});
        pushRobbers({1, 2});
    }
    TerritoryManager& territory() { return TerritoryManager::instance(); }
    BattleDataManager& battle() { return BattleDataManager::instance(); }
    // Each push is the complete list and replaces the one before, so a place that is left out
    // loses its bandits. The id equals the place here; tests that need them to differ write the
    // message themselves. Chiefs and other fields go into more.
    void pushRobbers(const std::vector<int>& places, const std::string& more = {}) {
        std::string list;
        for (const int id : places)
            list += "zeikou { pos_id: " + std::to_string(id) + " id: " + std::to_string(id) + " } ";
        push<msg::msgs11515>(list + more);
    }
    // Opens the bandits' dialog, starts the fight and sends the reply of the server.
    void fight(int state, int64_t seconds) {
        auto& panel = scene().openDialog<TerrRobberPanel>({.posId = 1});
        tap(panel, "fight");
        tap(needDialog<TerrBattleHeroPanel>(), "Battlebutton");
        tap(needDialog<ConfirmPanel>(), "ok");
        // The request has six slots, and zeros fill those without a hero.
        EXPECT_SENT("msgc11516", cardList({kGuanYu, kZhangFei, 0, 0, 0, 0}) + " pos_id: 1");
        const int64_t now = GamePlayer::instance().getServerTime();
        const auto side = [](int id) {
            const std::string number = std::to_string(id);
            return "{ id: " + number + " card_list { card_type: 10001 init_pos: 1 force_num: 100 owner_id: " + number +
                   " } } ";
        };
        // The report contains an attack, so that the replay isn't empty.
        const std::string blow = "fight { round: 1 action_list { owner_id: 1 card_type: 10001 time: " +
                                 std::to_string((now + std::min<int64_t>(seconds, 2)) * 1000) +
                                 " effect_list { effect_id: 1 target { target_owner_id: 2 target_card_type: 10001 "
                                 "effect_value: 5 effect_value_final: 95 } } } } ";
        // The tests use state 1 for a victory and 2 for a defeat. Taking the smaller value for the
        // start keeps it from lying after the end: with -1 both become now - 1.
        reply<msg::msgs11516>("pos_id: 1 item { id: 101 num: 5 } report { id: 77 state: " + std::to_string(state) +
                              " start_time: " + std::to_string(std::min(now, now + seconds)) +
                              " end_time: " + std::to_string(now + seconds) + " attack " + side(1) + "defence " +
                              side(2) + blow + "} " + cardList({kGuanYu, kZhangFei}));
    }
};

}  // namespace

TEST_F(RobberTest, BanditFightIsReplayedAndReturnsHome) {
    fight(1, 900);
    wait(2);
    ASSERT_TRUE(battle().isInBattle());
    // The win is remembered while the replay runs and is cleared once the result is shown. That
    // lets the victory panel appear although the bandits have already gone from the list.
    EXPECT_TRUE(territory().isWonFight(1));
    pushRobbers({2});  // the new list without the beaten bandits arrives during the replay
    battle().exitBattle(true);
    EXPECT_NE(scene().getDialog<StageVictoryPanel>(), nullptr);
    EXPECT_FALSE(battle().isInBattle());
    EXPECT_FALSE(territory().isWonFight(1));
    clearSent();
    wait(1);
    tapAt({20, 20});
    wait(0.5f);
    reply<msg::msgs11900>();
    wait(2);
    EXPECT_EQ(scene().getName(), "MenuScene");
    EXPECT_EQ(territory().getRobberBy(1), nullptr);
}

// With a slow connection, a short fight can be over before its report arrives.
TEST_F(RobberTest, FinishedFightShowsResultWithoutReplay) {
    fight(2, -1);
    // Checked without any wait, because the result must come at once. The check after 2 seconds
    // makes sure that no replay starts late.
    EXPECT_NE(scene().getDialog<StageFailedPanel>(), nullptr);
    wait(2);
    EXPECT_FALSE(battle().isInBattle());
}

TEST_F(RobberTest, VictoryIsRewardedAfterLeavingReplay) {
    fight(1, 900);
    wait(2);
    // Ends the replay without exitBattle, so the victory hasn't been shown and the win stays
    // pending.
    battle().clear();  // like a push that takes the player to another scene
    scene().closeAllDialog();
    pushRobbers({1}, "boss_list { pos_id: 1 id: 2 }");  // the places of chiefs are numbered separately
    const auto& chief = scene().openDialog<TerrBossRobberPanel>({.posId = 1});
    EXPECT_NE(chief.need<Button>("fight").getString(), "战斗中");
    auto& panel = scene().openDialog<TerrRobberPanel>({.posId = 1});
    // The pending win belongs to place 1 of the ordinary bandits, so only this dialog shows the
    // fighting label. The tap then brings up the victory instead of starting another fight.
    EXPECT_EQ(panel.need<Button>("fight").getString(), "战斗中");
    tap(panel, "fight");
    EXPECT_NE(scene().getDialog<StageVictoryPanel>(), nullptr);
}

TEST_F(RobberTest, PanelIsUpdatedWhenBanditsChange) {
    auto& panel = scene().openDialog<TerrRobberPanel>({.posId = 2});
    wait(1);
    EXPECT_EQ(textOf(panel, "title"), "黄巾贼众");
    EXPECT_EQ(textOf(panel, "hard.value"), "普通");
    // The place stays the same and only the id changes from 2 to 3. The open dialog must take over
    // the new title and difficulty at once.
    push<msg::msgs11515>("zeikou { pos_id: 2 id: 3 }");
    EXPECT_EQ(textOf(panel, "title"), "黄巾渠帅");
    EXPECT_EQ(textOf(panel, "hard.value"), "困难");
    // Place 2 is now missing from the list, so the dialog has nothing to show and must close.
    pushRobbers({1});
    wait(1);
    EXPECT_EQ(scene().getDialog<TerrRobberPanel>(), nullptr);
}

TEST_F(RobberTest, MissionOpensPanelOfExistingBandits) {
    // There are no bandits at place 5, so the jump has to fall back to existing ones. The title
    // differs from that of place 2, which PanelIsUpdatedWhenBanditsChange checks.
    ViewUtil::jumpToPanel("Territory.TerrRobberPanel", {{"pos", 5}});
    wait(1);
    EXPECT_EQ(textOf(needDialog<TerrRobberPanel>(), "title"), "黄巾流寇");
    scene().closeAllDialog();
    pushRobbers({});
    ViewUtil::jumpToPanel("Territory.TerrRobberPanel", {{"pos", 1}});
    EXPECT_EQ(tips(), std::vector<std::string>{"封地暂无贼寇，每小时刷新一次"});
}

// The first push repeats the list from SetUp and the second only removes bandits, so both report
// false. The third adds a chief. The fourth has the same place and id as before, but another
// walk_start_time makes the bandits count as new.
TEST_F(RobberTest, ObserversAreNotifiedOnlyOfNewBandits) {
    struct Ear final : TerritoryObserver {
        void onGetRobbersInfo(bool hasNew) override { told.push_back(hasNew); }
        std::vector<bool> told;
    } ear;
    territory().addObserver(ear);
    pushRobbers({1, 2});
    pushRobbers({1});
    pushRobbers({1}, "boss_list { pos_id: 1 id: 1 }");
    push<msg::msgs11515>("zeikou { pos_id: 1 id: 1 walk_start_time: 3600 }");
    // The manager outlives this test and would otherwise keep calling an observer that no longer
    // exists.
    territory().removeObserver(ear);
    EXPECT_EQ(ear.told, (std::vector{false, false, true, true}));
}

// When the fight is decided, the client must leave the room, whichever screen is open. Otherwise the player can't
// create another room.
TEST_F(RobberTest, BanditChiefIsFoughtInRoom) {
    WarfareManager& warfare = WarfareManager::instance();
    pushRobbers({}, "boss_list { pos_id: 3 id: 2 } reward_times: 2");
    // Two rewards are already used and three are left, which makes five in total.
    EXPECT_EQ(territory().getBossLeftRewardTimes(), 3);
    auto& panel = scene().openDialog<TerrBossRobberPanel>({.posId = 3});
    wait(1);
    EXPECT_FALSE(isShown(panel, "hard"));
    EXPECT_TRUE(isShown(panel, "together"));
    // This room has another copy_id than the chiefs' rooms below, so it counts as another team and
    // blocks the fight.
    push<msg::msgs12505>("team_info { team_id: 6 copy_id: 1 }");
    tap(panel, "fight");
    EXPECT_EQ(tips(), std::vector<std::string>{"已有其他队伍"});
    // The level 3 matches the place of the player's chief, but the key 1 differs from that chief's
    // id 2. The foe's name has to follow the room.
    push<msg::msgs12505>("team_info { team_id: 7 copy_id: 12 copy_level: 3 copy_key: 1 }");
    EXPECT_EQ(warfare.getMyTeam()->goal.foe, "叛军张曼成")
        << "the foe of the room, not the chief at the same place of the player's territory";
    reply<msg::msgs12504>("iswin: true");
    // The client asks to leave by itself as soon as the result arrives. The team is gone only
    // after the server's answer, which is pushed next.
    EXPECT_SENT("msgc12511", "");
    push<msg::msgs12511>("");
    EXPECT_FALSE(warfare.hasTeam());
    EXPECT_TRUE(territory().isBossFought(3));
}

// The home screen shows a fight only when no dialog is open. So the chief's dialog must close.
TEST_F(RobberTest, ChiefDialogClosesWhenFightIsReported) {
    pushRobbers({}, "boss_list { pos_id: 3 id: 2 }");
    scene().openDialog<TerrBossRobberPanel>({.posId = 3});
    push<msg::msgs12505>("team_info { team_id: 7 copy_id: 12 copy_level: 3 }");
    wait(1);
    EXPECT_EQ(scene().getAllDialogs().size(), 1u);
    // The fight goes on for 30 seconds after this reply. The second dialog is tapped about 4
    // seconds later, so it must still refuse to start a fight, although the room has been left by
    // then.
    reply<msg::msgs12504>("iswin: false during_time: 30");
    EXPECT_EQ(tips(), std::vector<std::string>{"战斗中"});
    wait(1);
    EXPECT_TRUE(scene().getAllDialogs().empty());
    push<msg::msgs12511>("");
    auto& again = scene().openDialog<TerrBossRobberPanel>({.posId = 3});
    wait(3);
    link().sent.clear();
    tap(again, "fight");
    EXPECT_EQ(tips(), std::vector<std::string>{"战斗中"});
    EXPECT_NOTHING_SENT();
    wait(1);
    EXPECT_TRUE(scene().getAllDialogs().empty());
}

// ---------------------------------------------------------------- the line-up

TEST_F(RobberTest, LineUpLeavesOutHeroesWhoCannotFight) {
    // Zhang Fei names Guan Yu as his primary and Lu Bu isn't owned, so neither can stand in the
    // line-up by himself.
    own(card(kGuanYu, "level: 10") + card(kZhangFei, "level: 10 primary: " + std::to_string(uidOf(kGuanYu))) +
        card(kLiuBei, "level: 10"));
    // The handler writes to this variable by reference, so it must exist before the dialog is
    // opened.
    LineUp saved;
    auto& panel = scene().openDialog<TerrBattleHeroPanel>({.targetType = TerrBattleTarget::kTower,
                                                           .heroSource = {{1, kGuanYu}, {2, kZhangFei}, {3, kLuBu}},
                                                           .heroList = std::vector{kLiuBei},
                                                           .battleHandler = [&](const LineUp& lineUp) {
                                                               saved = lineUp;
                                                               return true;
                                                           }});
    tap(panel, "bg2.Cardbg2.need");
    auto* picker = panel.getDialog<StageSelectHeroPanel>();
    ASSERT_NE(picker, nullptr);
    wait(1);
    // Items count from 1, so these two checks together mean that the picker offers exactly one
    // hero.
    EXPECT_NE(picker->find("CardScrollView.updateItem1"), nullptr);
    EXPECT_EQ(picker->find("CardScrollView.updateItem2"), nullptr);
    picker->close();
    wait(1);
    tap(panel, "Battlebutton");
    tap(needDialog<ConfirmPanel>(), "ok");
    // Of the three proposed places only the first is left: 2 falls away with Zhang Fei and 3 with
    // Lu Bu. The handler returned true, so the dialog must then close.
    EXPECT_EQ(saved, (LineUp{{1, kGuanYu}}));
    wait(1);
    EXPECT_EQ(scene().getDialog<TerrBattleHeroPanel>(), nullptr);
}
