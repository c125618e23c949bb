/*
 * Plays the server for the tower campaign: a test sends messages to the client, taps nodes, and
 * compares texts, dialogs and sent requests with what it expects. The fixture stores one line-up,
 * and a floor is usually set before a page opens, since the pages show the tower data received so
 * far. The tests up to the divider cover floors, rewards, fights and rooms for two lords; those
 * after it cover the seats of the masters, the queues that hold them and their logs. Requests
 * collect in one queue, so it is cleared before checks that expect a certain message or none.
 */
#include "RiverTower/TowerManager.h"

#include <nlohmann/json.hpp>

#include "RiverTower/TowerEmbattleHeroPanel.h"
#include "RiverTower/TowerResultPanels.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "proto/Chat.pb.h"
#include "proto/Group.pb.h"
#include "proto/TeamFight.pb.h"
#include "proto/Tower.pb.h"
#include "support/StageTest.h"

namespace {

class TowerTest : public StageTest {
protected:
    // The stored line-up has gaps on purpose: positions 1 and 4 are filled, and saved() writes out
    // exactly this line-up. Change both together.
    void SetUp() override {
        StageTest::SetUp();
        setLord(60);
        tower().setLevelHeroList({{1, kGuanYu}, {4, kLiuBei}});
        clearSent();
    }
    TowerManager& tower() { return TowerManager::instance(); }
    const GameTowerData& data() { return tower().getTowerData(); }
    // The floor is the one to be fought next, not the last one passed, so 101 means that the tower
    // is finished. The text in more becomes further fields of the same message.
    void setFloor(int floor, const std::string& more = {}) {
        reply<msg::msgs13900>("stage_id: " + std::to_string(floor) + " " + more);
    }
    // Drops the requests that opening the page causes, so a later check sees just what the test
    // itself triggers.
    Dialog& openPage() {
        scene().openDialog("SingleDaily.TowerPanel");
        wait(1);
        clearSent();
        return needDialog("TowerPanel");
    }
    // Writes the line-up of SetUp as six entries, one for each position, with 0 for an empty one.
    // The field is a parameter because a solo fight calls it card_list and a room card_ids.
    std::string saved(const std::string& field) const {
        return field + ": " + std::to_string(uidOf(kGuanYu)) + " " + field + ": 0 " + field + ": 0 " + field + ": " +
               std::to_string(uidOf(kLiuBei)) + " " + field + ": 0 " + field + ": 0";
    }
    // A master's seat with its holder, and the heroes who defend it by position. The player is lord 1.
    static std::string seat(int id, int64_t holder, const std::vector<int>& heroes = {}) {
        // The order of the heroes gives their positions, and 0 keeps one empty: {kGuanYu, 0,
        // kLiuBei} fills positions 1 and 3. The space at the end lets calls be joined into one
        // message.
        std::string text = "tower_master_list { level: " + std::to_string(id) + " role_id: " + std::to_string(holder) +
                           " name: \"曹操\" ";
        for (const int heroId : heroes) text += "card_list { card_type: " + std::to_string(heroId) + " } ";
        return text + "} ";
    }
    // The first message names the legion, the second lists lord 1 among its members. Whatever the
    // client sends in return is dropped.
    void joinLegion() {
        push<msg::msgs12109>("group_id: 3");
        reply<msg::msgs12102>("group_info { group_id: 3 member_list { id: 1 } }");
        clearSent();
    }
};

}  // namespace

TEST_F(TowerTest, LineUpNamesNextFloorUntilAllArePassed) {
    // Floor 100 is the last one that can be a target. 101 is the state after it, for which the
    // panel shows that the tower is passed.
    for (const auto& [floor, target] : {std::pair(100, "第100层"), std::pair(101, "镇河塔已通关")}) {
        setFloor(floor);
        Dialog& page = openPage();
        tap(page, "embattle");
        EXPECT_EQ(textOf(*page.getDialog("TerrBattleHeroPanel"), "bg3.taget"), target);
        // Without closing the page, the next round could find the panels of the previous floor.
        page.close();
        wait(1);
    }
}

TEST_F(TowerTest, ChapterAndDailyRewardDependOnFloor) {
    struct Case {
        int floor, chapter, yesterday, dayReward;
    };
    // A chapter has five floors: 5 is still in chapter 1, 6 starts chapter 2, and 23 gives 22 / 5
    // + 1 = 5. Floor 101 would give 21 but is held at 20. The daily reward goes by yesterday's
    // floor in the same steps, so 250 is held at 20 as well, and 0 gives no reward.
    for (const Case& c : {Case{5, 1, 5, 1}, Case{6, 2, 6, 2}, Case{23, 5, 250, 20}, Case{101, 20, 0, 0}}) {
        setFloor(c.floor, "prev_stage_id: " + std::to_string(c.yesterday));
        EXPECT_EQ(data().getCurentChapter(), c.chapter);
        // Without a reward the pointer is null, which the table writes as id 0.
        EXPECT_EQ(data().getDayReward() ? data().getDayReward()->id : 0, c.dayReward);
        EXPECT_EQ(tower().isHaveYesterdayReward(), c.dayReward > 0);
    }
    // The floor is still 101 from the last case, but the shown level stops at 100.
    EXPECT_EQ(data().getShownLevel(), 100);
    setFloor(0);
    EXPECT_EQ(data().getLevelNum(), 101);  // floor 0 doesn't exist and changes nothing
    setFloor(6, "prev_stage_id: 5");
    EXPECT_TRUE(tower().isHaveYesterdayReward());
    // The reply alone marks the reward as taken; no new floor message is needed.
    reply<msg::msgs13902>("reward_idx: 1");
    EXPECT_FALSE(tower().isHaveYesterdayReward());
}

// The push with the rewards can arrive before the reply.
TEST_F(TowerTest, VictoryShowsRewardsAndReturnsToNextFloor) {
    setFloor(3);
    Dialog& page = openPage();
    tap(page, "challenge");
    // The request holds the six positions and no floor.
    EXPECT_SENT("msgc13901", saved("card_list"));
    // This moves the player to floor 4 while the fight for floor 3 is still to be shown. The
    // client has to keep the rewards until the result panel opens.
    push<msg::msgs13903>("new_stage_id: 4 reward_list { id: 110 num: 120 }");
    reply<msg::msgs13901>("stage_id: 3 is_win: true " + report(77));
    wait(2);
    BattleDataManager::instance().exitBattle(true);  // in the tower, a skip needs no permission of the server
    auto* victory = scene().getDialog<TowerChallengeSucessPanel>();
    ASSERT_NE(victory, nullptr);
    // The reply had no rewards, so a filled cell proves that those of the earlier push were kept.
    EXPECT_NE(victory->find("reward.cell1"), nullptr);
    // Leaving the result leads back to the menu scene with the tower page open again, now for
    // floor 4.
    leave();
    EXPECT_EQ(scene().getName(), "MenuScene");
    EXPECT_NE(scene().getDialog("TowerPanel"), nullptr);
    EXPECT_EQ(data().getLevelNum(), 4);
}

TEST_F(TowerTest, NextFloorIsLockedUntilBoxIsTaken) {
    setFloor(5, "is_box: true");
    Dialog& page = openPage();
    // With is_box the floor counts as passed, although stage_id still names it.
    EXPECT_TRUE(isShown(page, "tower.guan5.TowerItemView.keeper.tongguan"));
    tap(page, "challenge");
    EXPECT_EQ(tips(), std::vector<std::string>{"请先领取本层的通关宝箱"});
    EXPECT_NOTHING_SENT();
    tap(page, "tower.guan5.TowerItemView.box");
    wait(1);
    tap(needDialog("FamilyRatingWeeklyRewardPanel"), "lingqu");
    EXPECT_SENT("msgc13904", "");
    // The player moves on when the server confirms the box, not at the tap. Floor 6 is the first
    // of the second chapter, so the title changes too.
    reply<msg::msgs13904>("stage_id: 5 new_stage_id: 6");
    EXPECT_EQ(textOf(page, "cengNum"), "第二重");
    EXPECT_FALSE(data().isHaveBoxReward());
}

TEST_F(TowerTest, InvitationIsRefusedWithoutLegion) {
    setFloor(7);
    tap(openPage(), "teamlist2.TeamWarRoleView.empty.invite");
    EXPECT_EQ(tips(), std::vector<std::string>{"请先加入军团"});
    // The legion is checked before the room is requested; otherwise a room would be left without a
    // guest.
    EXPECT_NOTHING_SENT();
}

TEST_F(TowerTest, InvitationCreatesRoomAndSendsLineUpFirst) {
    joinLegion();
    setFloor(7);
    Dialog& page = openPage();
    // The server's answer to the request: a room for floor 7 with the player as captain and only
    // member.
    const auto room = [this] {
        reply<msg::msgs13701>(
            "op_type: 1 team_list { team_id: 5 team_type: 2 captain_id: 1 def_team_id: 7 member_list { role_id: 1 } }");
    };
    tap(page, "teamlist2.TeamWarRoleView.empty.invite");
    // One tap starts a chain: create the room, send the line-up, then invite. Each step waits for
    // the server's answer to the one before.
    EXPECT_SENT("msgc13701", "op_type: 1 team_type: 2 def_team_id: 7");
    room();
    EXPECT_SENT("msgc13703", "team_id: 5 op_type: 1 " + saved("card_ids"));
    reply<msg::msgs13703>("err_code: 12506 team_id: 5 role_id: 1");
    EXPECT_NOTHING_SENT();  // the server has refused the line-up, so the invitation isn't sent
    // The room still exists, so this tap sends the invitation at once and doesn't ask for a room
    // again.
    tap(page, "teamlist2.TeamWarRoleView.empty.invite");
    EXPECT_TRUE(nextSent().starts_with("msgc10803 {channel: 6 type: 9 "));  // channel 6 is the legion
    EXPECT_TRUE(isShown(page, "ready"));
}

// The server refuses the room or the line-up. Later messages about a room must not send the invitation.
TEST_F(TowerTest, InvitationIsCancelledWhenServerRefusesRoomOrLineUp) {
    joinLegion();
    setFloor(7);
    Dialog& page = openPage();
    const std::string room = "team_list { team_id: 5 team_type: 2 captain_id: 1 member_list { role_id: 1 } }";
    const std::string accepted = "team_id: 5 role_id: 1 " + saved("card_ids");
    tap(page, "teamlist2.TeamWarRoleView.empty.invite");
    // The refusal must also drop the invitation that waits for the room. If it stayed pending, the
    // room and the accepted line-up below would send it.
    reply<msg::msgs13701>("err_code: 12505");
    clearSent();
    push<msg::msgs13709>("team_info { team_id: 5 team_type: 2 captain_id: 1 member_list { role_id: 1 } }");
    clearSent();
    reply<msg::msgs13703>(accepted);
    EXPECT_NOTHING_SENT();

    // The player leaves the room, so the second half starts without one and can request it again.
    reply<msg::msgs13704>("team_id: 5 role_id: 1");
    wait(1);
    Dialog& again = openPage();
    tap(again, "teamlist2.TeamWarRoleView.empty.invite");
    reply<msg::msgs13701>("op_type: 1 " + room);
    clearSent();
    reply<msg::msgs13703>("err_code: 12506");  // a refusal doesn't contain the ids of the room and the lord
    // The same line-up is accepted later, for instance after a change by the player. The
    // invitation was dropped with the refusal and must not come back.
    reply<msg::msgs13703>(accepted);
    EXPECT_NOTHING_SENT();
}

TEST_F(TowerTest, AutomaticStartWaitsWhilePlayerDoesSomethingElse) {
    setFloor(7);
    // Sends the whole room again, with the player as captain and lord 9 as the second member. A
    // field left out counts as off, so an empty text switches the automatic start off.
    const auto enter = [this](const std::string& more, bool isReady = true) {
        push<msg::msgs13709>(
            "team_info { team_id: 5 team_type: 2 captain_id: 1 def_team_id: 7 " + more +
            " member_list { role_id: 1 } member_list { role_id: 9 is_ready: " + (isReady ? "true" : "false") + " } }");
        clearSent();
    };
    const std::string fight = "msgc13705 {team_id: 5 def_team_id: 7}";
    enter("is_auto_fight: true");
    reply<msg::msgs13703>("team_id: 5 role_id: 1 " + saved("card_ids"));
    Dialog& page = openPage();
    tap(page, "embattle");
    // Five seconds are longer than the countdown, so the silence shows that the open panel holds
    // it back.
    wait(5);
    EXPECT_NOTHING_SENT();  // the player changes his line-up
    needDialog("TerrBattleHeroPanel").close();
    // Closing the panel starts the countdown anew: nothing is sent after 2.5 seconds, but the
    // fight is after 3.5.
    wait(2.5f);
    EXPECT_NOTHING_SENT();
    wait(1);
    EXPECT_EQ(nextSent(), fight);
    reply<msg::msgs13705>("err_code: 12503");
    wait(5);
    EXPECT_NOTHING_SENT();  // a refused fight isn't repeated

    enter("");
    wait(5);
    EXPECT_NOTHING_SENT();  // switched off
    enter("is_auto_fight: true", false);
    wait(5);
    EXPECT_NOTHING_SENT();  // the other lord isn't ready
    enter("is_auto_fight: true");
    // The room is still full and ready; the untaken box alone holds the fight back.
    setFloor(5, "is_box: true");
    wait(5);
    EXPECT_NOTHING_SENT();  // the box must be opened first
    // The reply opens a panel with the rewards, which has to be closed before the fight can start.
    reply<msg::msgs13904>("stage_id: 5 new_stage_id: 7");
    wait(1);
    needDialog("RewardPanel").close();
    wait(0.5f);
    wait(3.5f);
    EXPECT_EQ(nextSent(), fight);
    enter("is_auto_fight: true");
    // The room stays ready, but the countdown ends with the page.
    page.close();
    wait(5);
    EXPECT_NOTHING_SENT();
}

TEST_F(TowerTest, HelperKeepsHisFloorAndReturnsHome) {
    setFloor(7);
    // The room belongs to lord 9 and is for floor 30, while the player himself is at floor 7.
    reply<msg::msgs13701>(
        "op_type: 2 team_list { team_id: 9 team_type: 2 captain_id: 9 def_team_id: 30 member_list { role_id: 9 } "
        "member_list { role_id: 1 } }");
    // Joining sends the stored line-up without a tap.
    EXPECT_SENT("msgc13703", "team_id: 9 op_type: 1 " + saved("card_ids"));
    reply<msg::msgs13703>("team_id: 9 role_id: 1 " + saved("card_ids"));
    wait(1);
    Dialog& page = needDialog("TowerPanel");
    EXPECT_EQ(textOf(page, "rewardText"), "协助奖励：");
    // The switch for the automatic start isn't offered to a helper.
    EXPECT_FALSE(isShown(page, "auto"));
    clearSent();
    tap(page, "master");
    tap(page, "dayReward");
    // Neither tap opened anything: the tower page is still the one dialog.
    EXPECT_EQ(scene().getAllDialogs().size(), 1u);
    // Floor 31 follows from the captain's floor 30. It must not replace the player's own floor 7.
    push<msg::msgs13903>("new_stage_id: 31 reward_list { id: 110 num: 50 }");
    reply<msg::msgs13705>("team_id: 9 is_win: true");
    EXPECT_EQ(data().getLevelNum(), 7);
    ASSERT_NE(scene().getDialog<TowerChallengeSucessPanel>(), nullptr);
    leave();
    EXPECT_EQ(scene().getName(), "MenuScene");
    // After his own victory the player gets the tower page back, but a helper doesn't.
    EXPECT_EQ(scene().getDialog("TowerPanel"), nullptr);
}

TEST_F(TowerTest, PageShowsRewardOfNextFloorUntilTowerIsPassed) {
    setFloor(100);
    const Dialog& page = openPage();
    EXPECT_EQ(textOf(page, "rewardText"), "通关奖励：");
    EXPECT_FALSE(page.need("rewards").getChildren().empty());
    // The page stays open and has to refresh itself from the message.
    setFloor(101);
    EXPECT_EQ(textOf(page, "rewardText"), "镇河塔已通关");
    EXPECT_TRUE(page.need("rewards").getChildren().empty());
}

// ---------------------------------------------------------------- seats

TEST_F(TowerTest, DefendersOfSeatKeepPositionsAndAreNotOfferedElsewhere) {
    setFloor(61);
    reply<msg::msgs13800>(seat(2, 1, {kGuanYu, 0, kLiuBei}) + seat(3, 1, {kZhangFei}) + seat(20, 9));
    scene().openDialog("SingleDaily.TowerMainPanel");
    wait(2);
    Dialog& page = needDialog("TowerMainPanel");
    EXPECT_EQ(textOf(page, "topName"), "曹操");
    // The second queue holds seat 3, the second of the player's seats.
    EXPECT_EQ(textOf(page, "troopBtn2.text"), "<New7>3重塔主");
    clearSent();
    // The empty position 2 is left out of the map, and Liu Bei stays at 3 instead of moving up.
    EXPECT_EQ(data().getMaster(2)->getLineUp(), (LineUp{{1, kGuanYu}, {3, kLiuBei}}));
    // The seat's own defenders aren't in the set, so they can be chosen for it again. Zhang Fei
    // defends seat 3 and is therefore blocked.
    EXPECT_EQ(data().getMasterAllHeroList(2), (std::set{kZhangFei}));

    // The callback writes to this variable through a reference, so it has to outlive the panel.
    LineUp chosen;
    auto& panel = scene().openDialog<TowerEmbattleHeroPanel>(
        {.initHeros = data().getMaster(2)->getLineUp(),
         .allChoseHero = data().getMasterAllHeroList(2),
         .saveHeroCallBack = [&](const LineUp& lineUp) { chosen = lineUp; }});
    wait(1);
    tap(panel, "automaticbutton");
    EXPECT_TRUE(chosen.empty());  // the auto-fill button doesn't call saveHeroCallBack
    tap(panel, "Battlebutton");
    EXPECT_EQ(chosen.size(), 6u);
    for (const auto& [pos, heroId] : chosen) EXPECT_NE(heroId, kZhangFei);
    wait(1);
    EXPECT_EQ(scene().getDialog<TowerEmbattleHeroPanel>(), nullptr);

    // Position 1 is empty, so Guan Yu stands at 2. The reply changes seat 3 alone: seat 2 keeps
    // both its heroes below, although Guan Yu is one of them.
    reply<msg::msgs13802>(
        "level: 3 power: 500 card_list { card_type: 0 } card_list { card_type: " + std::to_string(kGuanYu) + " }");
    EXPECT_EQ(data().getMaster(3)->getLineUp(), (LineUp{{2, kGuanYu}}));
    EXPECT_EQ(data().getMaster(3)->getHolder().power(), 500);
    EXPECT_TRUE(data().getMaster(3)->isMyHeroList());
    EXPECT_EQ(data().getMaster(2)->getLineUp().size(), 2u);
}

TEST_F(TowerTest, ContestWithoutFreeQueueNamesSeatThatIsGivenUp) {
    setFloor(61);
    // Floor 61 gives three queues, and these seats use them up. Lord 9 holds 5 to 12, which leaves
    // seat 1 free.
    std::string seats = seat(2, 1) + seat(3, 1) + seat(4, 1);
    for (int id = 5; id <= 12; ++id) seats += seat(id, 9);
    reply<msg::msgs13800>(seats);
    scene().openDialog("SingleDaily.TowerMainPanel");
    wait(2);
    Dialog& page = needDialog("TowerMainPanel");
    tap(page, "scrollView.updateItem6.fight");  // the lowest seat is at the end of the list
    wait(1);
    auto* question = scene().getDialog("ConfirmPanel");
    ASSERT_NE(question, nullptr);
    // The seat given up is the player's lowest, 2 out of 2, 3 and 4. The question comes before the
    // line-up, which opens after the player agrees.
    EXPECT_EQ(textOf(*question, "text"), "各支队伍均已占有塔主之位，夺得1重塔主后将让出2重塔主。是否继续？");
    EXPECT_EQ(scene().getDialog<TowerEmbattleHeroPanel>(), nullptr);
    tap(*question, "ok");
    wait(1);
    EXPECT_NE(scene().getDialog<TowerEmbattleHeroPanel>(), nullptr);
}

// Floor 61 would open the third queue.
TEST_F(TowerTest, WaitingTimeCanBeClearedOnlyWithFreeQueue) {
    setFloor(60);
    scene().openDialog("SingleDaily.TowerMainPanel");
    Dialog& page = needDialog("TowerMainPanel");
    // At floor 60 there are two queues, and both hold a seat. Clearing the waiting time would be
    // of no use, so a tip appears instead of the price.
    reply<msg::msgs13800>("cd_time: 600 " + seat(2, 1) + seat(3, 1));
    wait(1);
    tap(page, "cooling.clear");
    EXPECT_EQ(tips(), std::vector<std::string>{"通关60层后可派出第3支队伍"});
    EXPECT_EQ(scene().getDialog("CostConfirmPanel"), nullptr);
    // The waiting time is unchanged, but losing seat 3 frees a queue, so now the price is asked.
    reply<msg::msgs13800>("cd_time: 600 " + seat(2, 1) + seat(3, 9));  // another lord has taken a seat
    tap(page, "cooling.clear");
    EXPECT_NE(scene().getDialog("CostConfirmPanel"), nullptr);
}

TEST_F(TowerTest, ContestIsNotSentWhenAnotherLordTakesSeatMeanwhile) {
    setFloor(61);
    reply<msg::msgs13800>(seat(1, 9));
    scene().openDialog("SingleDaily.TowerMainPanel");
    wait(2);
    tap(needDialog("TowerMainPanel"), "scrollView.updateItem2.fight");  // the highest free seat
    wait(1);
    auto& lineUp = needDialog<TowerEmbattleHeroPanel>();
    tap(lineUp, "automaticbutton");
    // Passing 60 floors, five for each seat, opens the seats up to 12, so 12 was the one chosen.
    // It is taken while the line-up panel is open.
    reply<msg::msgs13800>(seat(1, 9) + seat(12, 9));
    clearSent();
    // The seat is checked again at this tap, since the check at the first tap is out of date.
    tap(lineUp, "Battlebutton");
    EXPECT_EQ(tips(), std::vector<std::string>{"已被他人抢先占据"});
    EXPECT_NOTHING_SENT();
}

// Other lords hold the seats 6 to 12. The player hasn't passed the floors for the higher seats yet.
TEST_F(TowerTest, BestFreeSeatIsHighlighted) {
    std::string others;
    for (int id = 6; id <= 12; ++id) others += seat(id, 9);
    setFloor(61);
    reply<msg::msgs13800>(others);
    scene().openDialog("SingleDaily.TowerMainPanel");
    Dialog& page = needDialog("TowerMainPanel");
    // Joins the names of the seats whose visible fight button is highlighted. Two highlighted rows
    // would give a joined name that matches no case.
    const auto red = [this, &page] {
        std::string seats;
        for (int i = 1; const Node* row = page.find("scrollView.updateItem" + std::to_string(i)); ++i) {
            const Node& fight = row->need("fight");
            // The label is reached by its place in the layout. If the children of the button
            // change their order, the cast throws.
            const auto& word = dynamic_cast<const Label&>(*fight.getChildren().back()->getChildren().front());
            if (fight.isVisible() && word.getStyle().color == "lit") seats += textOf(*row, "seat");
        }
        return seats;
    };
    // At floor 61 the player has three queues. With 5, 4 and 3 taken, seats 2 and 1 would be a
    // step down, so nothing is lit. With 5, 4 and 1 taken, seat 3 is better than seat 1 and is
    // lit.
    const struct {
        const char *what, *red;
        std::string seats;
    } cases[] = {
        {"all seats below the sixth are free", "5重塔主", ""},
        {"another lord holds the fifth seat", "4重塔主", seat(5, 9)},
        {"a queue is free", "3重塔主", seat(5, 1) + seat(4, 1)},
        {"all free seats are lower than the player's lowest seat", "", seat(5, 1) + seat(4, 1) + seat(3, 1)},
        {"a free seat is higher than the player's lowest seat", "3重塔主", seat(5, 1) + seat(4, 1) + seat(1, 1)}};
    for (const auto& c : cases) {
        // The list replaces the former one, so seats of the previous case are free again unless
        // named here.
        reply<msg::msgs13800>(others + c.seats);
        wait(1);
        EXPECT_EQ(red(), c.red) << c.what;
    }
}

TEST_F(TowerTest, FreeSeatIsTakenWithoutFight) {
    setFloor(61);
    reply<msg::msgs13800>(seat(1, 9) + "master_log_list { level: 1 newmaster_name: \"曹操\" }");
    // The reply brings the new holder and a log entry but no report, so no battle opens.
    reply<msg::msgs13801>("level: 4 new_master_log { level: 4 newmaster_name: \"刘备\" } " + seat(1, 9) + seat(4, 1));
    EXPECT_TRUE(data().getMaster(4)->isMyHeroList());
    EXPECT_EQ(data().masterLog.size(), 2u);
    // The new entry goes to the front of the log.
    EXPECT_EQ(data().masterLog.front().level(), 4);
    wait(1);
    EXPECT_FALSE(BattleDataManager::instance().isInBattle());
    // A defeat doesn't change the holder of the seat.
    reply<msg::msgs13801>("level: 1 cd_time: 600 new_role_log_list { level: 1 state: 2 } " + report(78, 2));
    EXPECT_EQ(data().getMaster(1)->getHolder().role_id(), 9);
    // The message gives a duration; the client stores the end as a point in server time.
    EXPECT_EQ(data().getCoolingEnd(), serverTime() + 600);
    EXPECT_EQ(data().masterLog.size(), 2u);
    // The defeat is noted in the player's own log, while the log of the masters keeps its two
    // entries.
    EXPECT_EQ(data().roleLog.size(), 1u);
    wait(2);
    BattleDataManager::instance().exitBattle();
    EXPECT_NE(scene().getDialog<TowerChallengeFailPanel>(), nullptr);
}

TEST_F(TowerTest, SeatLogNamesWinnerAndLoser) {
    // 1000000 seconds are 11 days, 13 hours and 46 minutes, so 12 January 13:46 in UTC. The log
    // shows 21:46, eight hours ahead.
    reply<msg::msgs13800>(
        "master_log_list { time: 1000000 level: 6 oldmaster_name: \"<R0>曹操\" newmaster_name: \"孙权\" } "
        "role_log_list { time: 1000000 level: 6 master_name: \"曹操\" state: 3 }");
    scene().openDialog("SingleDaily.TowerMasterLogPanel");
    wait(1);
    Dialog& log = needDialog("TowerMasterLogPanel");
    const auto textIn = [&](const char* list) {
        return dynamic_cast<Label&>(*log.need<ScrollView>(list).getItems().front()->getChildren().front()).getString();
    };
    // The loser's name looks like a colour tag. It has to be escaped, or the label would read it
    // as markup and not show it.
    EXPECT_EQ(textIn("scrollView1"), "<New13>01-12 21:46 <New9>孙权<New13>击败<New9>" + Label::escape("<R0>曹操") +
                                         "<New13>，成为<New7>6重塔主\n");
    EXPECT_EQ(textIn("scrollView2"), "<New13>01-12 21:46 您被<New9>曹操<New13> 夺走<New7>6重塔主\n");
    EXPECT_FALSE(isShown(log, "none2"));
}
