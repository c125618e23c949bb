/*
 * Drives the client's rooms for joint fights with simulated server messages and checks what the
 * client sends, shows and tells its observers. The tests set the scene with push and reply, then
 * call WarfareManager directly or tap in the open dialogs, and compare outgoing requests, visible
 * tips or the notes of a Diary. The manager is a singleton, so the tests and the dialogs work on
 * the same rooms. Requests caused by the preparation land in the same list as those under test,
 * which is why many tests clear link().sent just before the step that matters. Delayed effects
 * need a wait before they are checked.
 */
#include "DrillGround/WarfareManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Battle/BattleDataManager.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Fight.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "proto/TeamFight.pb.h"
#include "support/GameTest.h"

namespace {

// Turns the manager's notifications into short text lines, so a test can compare a whole sequence,
// including its order, in one step. It registers itself in the constructor and unregisters in the
// destructor, so the manager keeps no reference to a diary whose test has ended.
struct Diary final : WarfareObserver {
    std::vector<std::string> lines;
    Diary() { WarfareManager::instance().addObserver(*this); }
    ~Diary() { WarfareManager::instance().removeObserver(*this); }

    void onCreateTeam(TeamType type, int64_t id) override { add("created", type, id); }
    void onJoinMatchTeam(TeamType type) override { add("joined", type); }
    void onChangeTeamOwner() override { lines.emplace_back("owner"); }
    // The bool becomes a number in add, so a refused line-up for type 1 reads "line-up 1 0".
    void onWarEmbattleHeros(TeamType type, bool success) override { add("line-up", type, success); }
    void onExitTowerTeam(TeamType type, const WarfareRole& who, bool isMe) override {
        add(isMe ? "I left" : who.name + " left", type);
    }
    void onExitInfo(int64_t endTime) override { lines.push_back("ends " + std::to_string(endTime)); }
    void onFightResult(const WarfareResult& result) override {
        // The value is the number of reports: a victory of type 1 with two reports reads "won 1
        // 2".
        add(result.isWin ? "won" : "lost", result.team.type, std::ssize(result.reportIds));
    }
    // Empties the diary while returning its lines, so the next check sees just what has happened
    // since this one.
    std::vector<std::string> take() { return std::exchange(lines, {}); }

private:
    // Formats a note as text, type number and value. Events without a value of their own end in 0,
    // as in "joined 1 0".
    void add(const std::string& what, TeamType type, int64_t value = 0) {
        lines.push_back(what + " " + std::to_string(static_cast<int>(type)) + " " + std::to_string(value));
    }
};
using Lines = std::vector<std::string>;

class WarfareTest : public GameTest {
protected:
    // Makes the player lord 42, whose id the tests use for his own seat, and sets the server's
    // clock to 1000000 milliseconds, which is second 1000. The list of sent messages is cleared
    // last, so that requests triggered by these two messages don't count in a test.
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 42 name: \"刘备\" level: 30");
        push<msg::msgs10202>("cur_time: 1000000");
        link().sent.clear();
    }
    WarfareManager& rooms() { return WarfareManager::instance(); }
};

}  // namespace

// The dialog of a tower shows a room before the server has created it. Afterwards it uses the same object.
TEST_F(WarfareTest, RoomOfTowerIsShownBeforeServerCreatesIt) {
    constexpr TeamType kTower = TeamType::kTowerTeam;
    Diary diary;
    // The reference is kept through the whole exchange with the server, so the later checks of
    // room.id and room.roles also prove that the manager fills in this object instead of replacing
    // it.
    const WarfareTeam& room = rooms().createMyTeam(kTower, true);
    EXPECT_EQ(room.getMainRole()->name, "刘备");
    EXPECT_FALSE(rooms().hasTeam(kTower));
    rooms().onPrepareWarRequest(true, kTower);
    rooms().onExitWarTeamRequest(kTower);
    EXPECT_EQ(nextSent(), "");  // the server has no room yet

    rooms().onCreateTeamRequest(7, 0, kTower);
    EXPECT_SENT("msgc13701", "op_type: 1 team_type: 2 def_team_id: 7");
    // The reply gives the room its id and a second member who isn't ready. That member is the
    // reason why getRefusal returns a text until the next message marks him as ready.
    reply<msg::msgs13701>(
        "op_type: 1 team_type: 2 team_list { team_id: 5 team_type: 2 captain_id: 42 def_team_id: 7 "
        "member_list { role_id: 42 } member_list { role_id: 9 role_name: \"曹操\" } }");
    EXPECT_EQ(room.id, 5);
    EXPECT_TRUE(rooms().isTeamLeader(kTower));
    EXPECT_FALSE(room.getRefusal().empty());
    reply<msg::msgs13702>("team_id: 5 role_id: 9 is_ready: true");
    EXPECT_EQ(room.getRefusal(), "");
    // The same message serves for both kinds of departure. Role 9 is another lord, so the room
    // stays with one member; role 42 is the player himself, so his room is gone afterwards.
    reply<msg::msgs13704>("team_id: 5 role_id: 9");
    EXPECT_EQ(room.roles.size(), 1u);
    reply<msg::msgs13704>("team_id: 5 role_id: 42");
    EXPECT_EQ(rooms().getMyTeam(kTower), nullptr);
    EXPECT_EQ(diary.take(), (Lines{"created 2 5", "曹操 left 2 0", "I left 2 0"}));
}

TEST_F(WarfareTest, FightOfRoomIsReplayedAfterItsDuration) {
    Diary diary;
    // The room first belongs to lord 9 and then to the player. The second message has the same
    // team_id, so it counts as a change of owner and not as joining again.
    reply<msg::msgs12502>("team_info { team_id: 3 copy_id: 8 copy_level: 2 owner_id: 9 role_list { role_id: 42 } }");
    EXPECT_EQ(rooms().getMyTeam()->getWarFullName(), "铁山争夺(难度2)");
    push<msg::msgs12505>("team_info { team_id: 3 copy_id: 8 copy_level: 2 owner_id: 42 role_list { role_id: 42 } }");
    rooms().onWarfareBattleRequest();
    EXPECT_SENT("msgc12504", "copy_id: 8 copy_level: 2");
    // The fight lasts 5 seconds from second 1000, hence the note "ends 1005". Until then the
    // result is held back, and loadCacheBattle must do nothing.
    reply<msg::msgs12504>("iswin: true during_time: 5 report_id_list: 1 report_id_list: 2");
    EXPECT_EQ(rooms().getNowWarState(), std::vector{TeamType::kWarTeam});
    rooms().loadCacheBattle();  // the fight isn't over yet
    EXPECT_EQ(diary.take(), (Lines{"joined 1 0", "owner", "ends 1005"}));
    // Half a second more than the fight's duration, so that it is certainly over.
    wait(5.5f);
    EXPECT_TRUE(rooms().getNowWarState().empty());
    // The second call must not request the replay again while the first request is unanswered.
    // Just the first of the two reports is requested.
    rooms().loadCacheBattle();
    rooms().loadCacheBattle();
    EXPECT_SENT("msgc10302", "report_id: 1");
    EXPECT_NOTHING_SENT();
    reply<msg::msgs10302>("report { id: 9 }");  // a report that the client hasn't requested
    EXPECT_EQ(diary.take(), Lines{});
    reply<msg::msgs10302>("err_code: 1");  // the result appears even if there is no replay
    EXPECT_EQ(diary.take(), Lines{"won 1 2"});
}

// The pause between two posts belongs to a room, not to the player. The loop posts room 5, then
// gets room 6 within that pause and must be able to post it at once.
TEST_F(WarfareTest, NewRoomCanBePostedWithoutPause) {
    constexpr TeamType kTower = TeamType::kTowerTeam;
    for (const char* id : {"5", "6"}) {
        SCOPED_TRACE(id);
        reply<msg::msgs13701>(std::string("op_type: 1 team_list { team_type: 2 captain_id: 42 team_id: ") + id + " }");
        link().sent.clear();
        rooms().onApplyJoinkWarfareRequest(kTower);
        EXPECT_TRUE(nextSent().starts_with("msgc10803 "));
        wait(2);
        // The return value is the rest of the pause in seconds: 28 are left after waiting 2, which
        // makes 30 in total.
        EXPECT_EQ(rooms().onApplyJoinkWarfareRequest(kTower), 28);
        EXPECT_NOTHING_SENT();
    }
}

TEST_F(WarfareTest, RefusedLineUpNotifiesObservers) {
    Diary diary;
    // An error must reach the observers too, as success 0; otherwise a dialog that waits for the
    // answer would never learn of the refusal.
    reply<msg::msgs12508>("err_code: 12504");
    EXPECT_EQ(diary.take(), Lines{"line-up 1 0"});
    reply<msg::msgs13703>("err_code: 12506");  // the reply doesn't say which of the two towers it is for
    EXPECT_EQ(diary.take(), (Lines{"line-up 2 0", "line-up 3 0"}));
    EXPECT_FALSE(rooms().hadEmbattled());
}

TEST_F(WarfareTest, RoomReplayShowsQueueOfWaitingLords) {
    reply<msg::msgs12502>("team_info { team_id: 3 copy_id: 8 copy_level: 1 owner_id: 42 role_list { role_id: 42 } }");
    // Without during_time there is nothing to wait for, so loadCacheBattle can request the replay
    // right away. The two fight_player entries are the lords of the room. Report 5 has lord 42 as
    // its attacker, which leaves lord 9 waiting.
    reply<msg::msgs12504>(
        "iswin: true report_id_list: 5 report_id_list: 6 fight_player { id: 42 } fight_player { id: 9 name: \"曹操\" "
        "}");
    rooms().loadCacheBattle();
    reply<msg::msgs10302>("report { id: 5 state: 2 attack { id: 42 } defence { id: 1 } }");
    // Gives the change to the battle scene time to finish before its name and the queue are read.
    wait(3);
    EXPECT_EQ(g_scene->getName(), "BattleTestSceneView");
    const BattleQueue waiting = BattleDataManager::instance().getAttackQueue();
    ASSERT_EQ(waiting.size(), 1u) << "the lord who fights now isn't in the queue";
    EXPECT_EQ(waiting[0].name, "曹操");
    EXPECT_TRUE(waiting[0].isOur) << "waiting lords of the room belong to the player's side";
}

// ---------------------------------------------------------------- the dialog of a room

TEST_F(WarfareTest, BattleButtonChangesBetweenLineUpReadyAndStart) {
    reply<msg::msgs12501>("team_info { team_id: 3 copy_id: 8 copy_level: 1 owner_id: 42 role_list { role_id: 42 } }");
    wait(1);
    Dialog& page = needDialog("TeamWarfarePanel");
    link().sent.clear();
    // Reads the button's text anew at each call, because the text changes with the messages below.
    const auto start = [&] { return page.need<Button>("battle").getString(); };
    // Without a line-up the owner can't start. The tap shows a tip and leads to the line-up
    // dialog, which is closed here without a choice.
    tap(page, "battle");
    EXPECT_EQ(tips(), std::vector<std::string>{"请先布阵"});
    wait(1);
    needDialog("TerrBattleHeroPanel").close();
    wait(1);
    // The hero has to exist before the line-up refers to his id 7.
    push<msg::msgs10400>("hero_list { id: 7 type_id: 10001 level: 1 }");
    reply<msg::msgs12508>("card_list: 7");
    link().sent.clear();
    EXPECT_FALSE(isShown(page, "seats.seat1.role.ready")) << "the owner has no line-up";
    // The text stops inside the entry of lord 9. Each message below completes it, with or without
    // is_ready, and then names the owner, so the same room can be shown in different states.
    const std::string room =
        "team_info { team_id: 3 copy_id: 8 copy_level: 1 role_list { role_id: 42 fight_power: 7 } "
        "role_list { role_id: 9 ";
    push<msg::msgs12505>(room + "} owner_id: 42 }");
    EXPECT_EQ(start(), "开始挑战");
    EXPECT_TRUE(isShown(page, "seats.seat1.role.ready"));
    tap(page, "battle");
    EXPECT_EQ(tips().back(), "还有成员尚未准备");
    EXPECT_NOTHING_SENT();
    push<msg::msgs12505>(room + "is_ready: true } owner_id: 42 }");
    tap(page, "battle");
    EXPECT_SENT("msgc12504", "copy_id: 8 copy_level: 1");
    // The server refuses the start, so no fight begins and the same dialog can be used for the
    // next state.
    reply<msg::msgs12504>("err_code: 12503");

    push<msg::msgs12505>(room + "} owner_id: 9 }");  // another lord owns the room now
    EXPECT_EQ(start(), "准  备");
    tap(page, "battle");
    EXPECT_SENT("msgc12503", "is_ready: true");
    reply<msg::msgs12503>("is_ready: true");
    EXPECT_EQ(start(), "取消准备");
    // The button now cancels, so the second click of a double click would take the player's
    // consent back. It must send nothing.
    clickAgain();
    EXPECT_NOTHING_SENT();
    // While he is ready, the owner could start the fight, and the changes in the line-up dialog would be lost.
    tap(page, "embattle");
    EXPECT_SENT("msgc12503", "is_ready: false");
    reply<msg::msgs12503>("is_ready: false");
    wait(1);
    needDialog("TerrBattleHeroPanel").close();
    wait(1);
    EXPECT_EQ(start(), "准  备");
    // The player isn't ready any more, so there is nothing to withdraw and the line-up dialog
    // opens without a request.
    tap(page, "embattle");
    EXPECT_NOTHING_SENT();
    needDialog("TerrBattleHeroPanel").close();
    wait(1);
    tap(page, "exitbtn");
    EXPECT_SENT("msgc12514", "");
    reply<msg::msgs12514>("");
    wait(1);
    EXPECT_EQ(scene().getDialog("TeamWarfarePanel"), nullptr);
}

TEST_F(WarfareTest, EscapeClosesInviteListAndConfirmsLeavingRoom) {
    reply<msg::msgs12501>("team_info { team_id: 3 copy_id: 20 copy_level: 1 owner_id: 42 role_list { role_id: 42 } }");
    wait(1);
    Dialog& page = needDialog("TeamWarfarePanel");
    tap(page, "seats.seat2.empty.invite");
    wait(0.5f);
    ASSERT_TRUE(isShown(page, "InviteListNode"));
    link().sent.clear();
    // The invitation list is part of the room's dialog. The first step back must close just this
    // list and keep the dialog; the second asks for confirmation, and the request to leave is sent
    // only after the tap on "ok".
    scene().leaveTopDialog();
    wait(0.5f);
    EXPECT_FALSE(isShown(page, "InviteListNode"));
    scene().leaveTopDialog();
    EXPECT_NOTHING_SENT();
    wait(0.5f);
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc12514", "");
}

TEST_F(WarfareTest, DissolvedRoomIsAnnouncedUnlessPlayerHasLeftIt) {
    constexpr TeamType kTower = TeamType::kWarTowerTeam;
    // Puts the player into two rooms at once, number 3 of type 1 and number 5 of type 3. Both
    // belong to lord 9, so the player is an ordinary member.
    const auto join = [this] {
        push<msg::msgs12505>("team_info { team_id: 3 copy_id: 1 owner_id: 9 role_list { role_id: 42 } }");
        push<msg::msgs13709>("team_info { team_id: 5 team_type: 3 captain_id: 9 member_list { role_id: 42 } }");
    };
    const auto leaveGround = [this] { reply<msg::msgs12514>(); };
    const auto leaveTower = [this] { reply<msg::msgs13704>("team_id: 5 role_id: 42"); };
    // Here the player asks to leave before the server's message arrives, so it confirms his own
    // wish and no tip appears.
    join();
    rooms().onExitWarTeamRequest();
    leaveGround();
    rooms().onExitWarTeamRequest(kTower);
    leaveTower();
    EXPECT_EQ(tips(), std::vector<std::string>());
    // The rooms now end without such a request. For the tower it is the very same message as
    // above; what differs is that onExitWarTeamRequest wasn't called before.
    join();
    push<msg::msgs12511>();
    EXPECT_EQ(tips(), std::vector<std::string>{"队伍已解散"});
    // Lets the first tip vanish. Otherwise the last check couldn't tell it from the new one, which
    // has the same text.
    wait(3);
    leaveTower();
    EXPECT_EQ(tips(), std::vector<std::string>{"队伍已解散"});
}

// The message would appear at the beginning of the replay.
TEST_F(WarfareTest, RoomIsNotAnnouncedAsDissolvedAfterItsBeastIsDefeated) {
    // Plays a fight whose room is closed by the server immediately after the result, while the
    // fight's 3 seconds are still running. The parameter decides between victory and defeat.
    const auto fight = [this](const std::string& result) {
        push<msg::msgs12505>(
            "team_info { team_id: 3 copy_id: 11 copy_level: 101 owner_id: 9 role_list { role_id: 42 } }");
        reply<msg::msgs12504>("during_time: 3 report_id_list: 1 " + result);
        push<msg::msgs12511>();
    };
    fight("iswin: true");
    EXPECT_EQ(tips(), std::vector<std::string>());
    fight("iswin: false");
    EXPECT_EQ(tips(), std::vector<std::string>{"队伍已解散"});
}

// Otherwise, the replay would only begin when all dialogs are closed.
TEST_F(WarfareTest, FightIsReplayedWhenItsRoomClosesFirst) {
    for (const bool isOwnWish : {false, true}) {
        reply<msg::msgs12502>(
            "team_info { team_id: 3 copy_id: 11 copy_level: 101 owner_id: 9 role_list { role_id: 42 } }");
        wait(1);
        // The 3 seconds haven't passed when the room closes in the next step. The replay must be
        // requested at that moment and not wait for the end of the fight.
        reply<msg::msgs12504>("iswin: true during_time: 3 report_id_list: 1");
        link().sent.clear();
        if (isOwnWish)
            reply<msg::msgs12514>();
        else
            push<msg::msgs12511>();
        EXPECT_SENT("msgc10302", "report_id: 1");
        // With this error no replay starts, so the test stays in the same scene and can run its
        // second round.
        reply<msg::msgs10302>("err_code: 1");
        wait(1);
        EXPECT_EQ(scene().getDialog("TeamWarfarePanel"), nullptr);
        scene().closeAllDialog();
        wait(1);
    }
}

// Any player can have written a chat message, so its data can be invalid.
TEST_F(WarfareTest, ChatInvitationJoinsRoomDespiteMalformedData) {
    std::vector<std::string> asked;
    // The first invitation has its id as a string, which must be read as 25. In the second, an
    // array stands in place of the id and a word in place of the level; the id becomes 0, and the
    // request is still sent so that the server can refuse it.
    for (const char* team : {R"({"team_id": "25", "war_full_name": "黄巾之乱"})", R"({"team_id": [], "level": "x"})"}) {
        scene().openDialog("InviteWarfarePopPanel", {{"teamInfo", nlohmann::json::parse(team)}, {"teamType", 1}});
        wait(1);
        tap(needDialog("InviteWarfarePopPanel"), "ok");
        asked.push_back(nextSent());
        reply<msg::msgs12502>("err_code: 12502");
        wait(1);
    }
    EXPECT_EQ(asked, (std::vector<std::string>{"msgc12502 {team_id: 25}", "msgc12502 {team_id: 0}"}));
}

TEST_F(WarfareTest, AcceptedInvitationNamesRequiredLevelIfPlayerIsTooLow) {
    struct Case {
        int type, level;
        const char* tip;
    };
    // Both levels are one below the requirement: 23 for campaign 2, which opens at 24, and 21 for
    // type 2, which opens at 22.
    for (const Case& c : {Case{1, 23, "24级开启"}, Case{2, 21, "22级开启"}}) {
        GamePlayer::instance().setLevel(c.level);
        scene().openDialog("InviteWarfarePopPanel",
                           {{"teamInfo", {{"team_id", "25"}, {"copy_id", 2}}}, {"teamType", c.type}});
        wait(1);
        link().sent.clear();
        tap(needDialog("InviteWarfarePopPanel"), "ok");
        EXPECT_NOTHING_SENT();
        EXPECT_EQ(tips().back(), c.tip);
        wait(1);
    }
}

TEST_F(WarfareTest, InvitationIsAcceptedOnlyIfPlayerIsAloneInOtherRoom) {
    // Alone in room 3, the player can switch to room 25. With a companion in room 3 he would
    // desert him, so nothing is sent. In the third case he is already in the room of the
    // invitation.
    const std::pair<std::string, std::string> cases[] = {
        {"team_id: 3 role_list { role_id: 42 }", "msgc12502 {team_id: 25}"},
        {"team_id: 3 role_list { role_id: 42 } role_list { role_id: 9 }", ""},
        {"team_id: 25 role_list { role_id: 42 }", ""}};
    for (const auto& [room, sent] : cases) {
        SCOPED_TRACE(room);
        push<msg::msgs12505>("team_info { copy_id: 1 owner_id: 42 " + room + " }");
        scene().openDialog("InviteWarfarePopPanel", {{"teamInfo", {{"team_id", "25"}}}, {"teamType", 1}});
        wait(1);
        link().sent.clear();
        tap(needDialog("InviteWarfarePopPanel"), "ok");
        EXPECT_EQ(nextSent(), sent);
        reply<msg::msgs12502>("err_code: 12502");
        wait(1);
    }
}

// ---------------------------------------------------------------- the campaigns

TEST_F(WarfareTest, LinkToLockedCampaignShowsRequiredLevel) {
    // Progress arrives for campaign 1 only, whereas the link asks for campaign 2.
    reply<msg::msgs12500>("copy_progress { copy_id: 1 copy_level: 2 reward_times: 1 scoring: 12 }");
    scene().openDialog("WarfarePanel", {{"tabIndex", 2}, {"arg", {{"id", 2}}}});
    wait(1);
    EXPECT_EQ(tips(), std::vector<std::string>{"24级开启"});
}

// The button leads back to the room, whichever campaign is selected.
TEST_F(WarfareTest, ReturnToRoomWorksWhenLockedCampaignIsSelected) {
    // The room belongs to campaign 1, and the second entry is tapped below. The button must still
    // lead to the room instead of refusing because of the locked campaign.
    reply<msg::msgs12501>("team_info { team_id: 3 copy_id: 1 copy_level: 1 owner_id: 42 role_list { role_id: 42 } }");
    wait(1);
    scene().closeAllDialog();
    wait(1);
    scene().openDialog("WarfarePanel", {{"tabIndex", 2}});
    wait(1);
    Dialog& hall = needDialog("WarfarePanel");
    tap(hall, "list.updateItem2.bg");
    EXPECT_EQ(hall.need<Button>("war.rooms.create").getString(), "回到队伍");
    tap(hall, "war.rooms.create");
    EXPECT_NE(scene().getDialog("TeamWarfarePanel"), nullptr);
}

TEST_F(WarfareTest, RoomListIsUpdatedWhileCampaignsAreOpen) {
    reply<msg::msgs12500>("copy_progress { copy_id: 1 copy_level: 2 }");
    scene().openDialog("WarfarePanel", {{"tabIndex", 2}});
    wait(1);
    // Two rounds show that the request repeats every 10 seconds and isn't just sent once.
    for (int i = 0; i < 2; ++i) {
        link().sent.clear();
        wait(10);
        EXPECT_SENT("msgc12512", "copy_id: 1");
    }
    push<msg::msgs12505>("team_info { team_id: 3 copy_id: 1 owner_id: 9 role_list { role_id: 42 } }");
    link().sent.clear();
    push<msg::msgs12511>();
    EXPECT_SENT("msgc12512", "copy_id: 1") << "the room that has closed must disappear at once";
}

TEST_F(WarfareTest, RoomUnderMouseKeepsItsRow) {
    reply<msg::msgs12500>("copy_progress { copy_id: 1 copy_level: 2 }");
    scene().openDialog("WarfarePanel", {{"tabIndex", 2}});
    wait(1);
    Dialog& hall = needDialog("WarfarePanel");
    const auto room = [](const std::string& id) {
        return "team_list { team_id: " + id + " copy_id: 1 owner_id: 9 role_list { role_id: 9 } }";
    };
    // Room 3 is in the first row when the mouse is placed there. The next list puts room 5 in
    // front; if the rows simply followed it, the click would join room 5 instead of the one the
    // player was aiming at.
    reply<msg::msgs12512>(room("3") + room("4"));
    wait(1);
    aimAt(hall, "war.rooms.teams.updateItem1.join");
    reply<msg::msgs12512>(room("5") + room("3") + room("4"));
    link().sent.clear();
    tap(hall, "war.rooms.teams.updateItem1.join");
    EXPECT_SENT("msgc12502", "team_id: 3");
}

TEST_F(WarfareTest, CampaignListShowsRewardsRoomsAndDifficulty) {
    reply<msg::msgs12500>("copy_progress { copy_id: 1 copy_level: 2 reward_times: 1 scoring: 12 }");
    scene().openDialog("WarfarePanel", {{"tabIndex", 2}});
    wait(1);
    Dialog& hall = needDialog("WarfarePanel");
    EXPECT_EQ(textOf(hall, "list.updateItem1.left"), "剩余奖励 1");
    EXPECT_EQ(textOf(hall, "list.updateItem2.left"), "24级开启");
    // The list mixes rooms of campaigns 1 and 2. Campaign 1 is selected, so one row must remain.
    reply<msg::msgs12512>(
        "team_list { team_id: 25 copy_id: 1 copy_level: 2 owner_id: 25 role_list { role_id: 25 role_name: \"曹操\" } }"
        "team_list { team_id: 26 copy_id: 2 owner_id: 26 role_list { role_id: 26 } }");
    wait(1);
    EXPECT_EQ(textOf(hall, "war.rooms.teams.updateItem1.name"), "曹操");
    EXPECT_EQ(textOf(hall, "war.rooms.teams.updateItem1.hard"), "难度2");
    EXPECT_EQ(hall.find("war.rooms.teams.updateItem2"), nullptr);  // this room is for another campaign
    link().sent.clear();
    tap(hall, "war.points.boxes.box1");
    wait(1);
    tap(needDialog("RewardShowPanel"), "lingqu");
    EXPECT_SENT("msgc12517", "reward_id: 1");
    reply<msg::msgs12517>("reward_id: 1");
    wait(1);
    link().sent.clear();
    // The difficulty starts at 2, the copy_level from the progress. One tap on "easier" gives 1,
    // the lowest, so that button disappears.
    tap(hall, "war.rooms.create");
    EXPECT_SENT("msgc12501", "copy_id: 1 copy_level: 2");
    // The refusal keeps the player without a room, so the button still creates one at the next
    // tap.
    reply<msg::msgs12501>("err_code: 12501");
    wait(1);
    tap(hall, "war.scene.easier");
    EXPECT_EQ(textOf(hall, "war.scene.hard"), "难度1");
    EXPECT_FALSE(isShown(hall, "war.scene.easier"));
    tap(hall, "war.rooms.create");
    EXPECT_SENT("msgc12501", "copy_id: 1 copy_level: 1");
    reply<msg::msgs12501>("err_code: 12501");
    wait(1);
    tap(hall, "list.updateItem2.bg");
    link().sent.clear();
    tap(hall, "war.rooms.create");
    EXPECT_EQ(tips().back(), "24级开启");
    EXPECT_NOTHING_SENT();
}

TEST_F(WarfareTest, HuntSelectsBeastThatIsNotHuntedYet) {
    // Beast 103 has been fought already, so the dialog must not select it. It is also what makes
    // new beasts available: after the reply below none of the three is marked, and a second
    // refresh is refused on the client.
    reply<msg::msgs12500>(
        "copy_progress { copy_id: 11 shenshu_list { id: 101 } shenshu_list { id: 102 } "
        "shenshu_list { id: 103 is_challenge: true } }");
    scene().openDialog("WarfarePanel", {{"tabIndex", 4}});
    wait(1);
    Dialog& hall = needDialog("WarfarePanel");
    EXPECT_EQ(textOf(hall, "war.scene.name"), "赤眼猪妖");
    link().sent.clear();
    tap(hall, "war.hunt.refresh");
    EXPECT_SENT("msgc12522", "type: 1");
    reply<msg::msgs12522>("shenshu_list { id: 101 } shenshu_list { id: 102 } shenshu_list { id: 103 }");
    EXPECT_SENT("msgc12512", "copy_id: 11");
    wait(1);
    tap(hall, "war.hunt.refresh");
    EXPECT_EQ(tips().back(), "尚未讨伐神兽，无需更换");
    EXPECT_NOTHING_SENT();
}
