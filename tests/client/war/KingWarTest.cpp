/*
 * Takes the client of the team war through its weekly phases, from the preview to the result. The
 * tests set the clock, feed server messages as protobuf text and check KingWarData, the dialogs,
 * the tips and the requests sent. The clock picks the phase, but a pushed rank list ends the war
 * early. Message 13520 replaces the whole team list, while 13526 and 13527 report one lord who
 * joined or left, together with his team. Tests that check requests first call forgetSent() where
 * opening a panel has already sent some.
 */
#include "EmperorWar/KingWarData.h"
#include "EmperorWar/KingWarPanel.h"
#include "EmperorWar/KingWarTeamInfoPanel.h"
#include "Invite/InviteManager.h"
#include "WarWeek/EntrantManager.h"
#include "client/legion/FamilyTest.h"
#include "platform/Application.h"
#include "platform/Widgets.h"
#include "proto/Friend.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/Login.pb.h"

namespace {

// The player is lord 7 of server 1001.
class KingWarTest : public FamilyTest {
protected:
    // Unix seconds. kMonday is midnight in UTC+8, and the other times are offsets from it within
    // the same week.
    enum Time : int64_t {
        kMonday = 1699804800,
        kPreview = kMonday + 4 * 86400 + 18 * 3600,  // Friday 18:00
        kForming = kMonday + 5 * 86400 + 18 * 3600,  // Saturday 18:00
        // 3300 seconds are 55 minutes, so this is Saturday 19:55, five minutes before the fight.
        kPrepare = kMonday + 5 * 86400 + 19 * 3600 + 3300,
        kFight = kMonday + 5 * 86400 + 20 * 3600,
        // The fight lasts 90 minutes, until 21:30.
        kEnd = kFight + 5400
    };
    void SetUp() override {
        FamilyTest::SetUp();
        push<msg::msgs10000>("server_list { id: 1001 name: '虎牢关' groupid: 1 }");
        push<msg::msgs10008>();
        // About nine days before kMonday. The phases need a known opening time: with 0 the panel
        // stays at its first stage.
        GamePlayer::instance().setOpenServerTime(1699000000);
        setTime(kForming + 5);
        forgetSent();
    }

    // The text brings its own braces and can follow a field name directly. The name comes from the
    // id, so role(30) is called lord30.
    static std::string role(int64_t id, int place = 0, int server = 1001) {
        return "{ id: " + std::to_string(id) + " name: 'lord" + std::to_string(id) +
               "' level: 40 server_id: " + std::to_string(server) + " loong_rank: " + std::to_string(place) + " }";
    }
    // The first member is the leader.
    static std::string team(int64_t id, const std::vector<int64_t>& members, const std::string& more = {}) {
        // The list of members mustn't be empty, because front() would then be undefined. Teams
        // whose leader is missing from the members are written out by hand in the tests.
        std::string text = "{ team_id: " + std::to_string(id) + " leader_id: " + std::to_string(members.front());
        // A member's id is also his rank, so team(2, {20, 21, 22}) has a leader of rank 20 and
        // sorts before a team led by 30.
        for (const int64_t member : members) text += " member_list " + role(member, static_cast<int>(member));
        return text + " " + more + " }";
    }
    KingWarData& war() { return EntrantManager::instance().getKingWarData(); }
};

}  // namespace

TEST_F(KingWarTest, NewTeamListIsSortedAndKeepsApplyTimes) {
    reply<msg::msgs13520>("team_list " + team(1, {30, 31}) + "team_list " + team(2, {20, 21, 22}) + "team_list " +
                          team(3, {40, 7}) + "loong_rank_list " + role(9, 2) + "loong_rank_list " + role(8, 2) +
                          "loong_rank_list " + role(20, 1) + "request_teamid_list: 1 request_teamid_list: 99");
    // The leaders have the ranks 30, 20 and 40 for the teams 1, 2 and 3, which gives the order 2,
    // 1, 3.
    EXPECT_EQ(war().getTeamList(), (std::vector<int64_t>{2, 1, 3}));
    EXPECT_EQ(war().getMyTeamId(), 3) << "found among the members, because the reply has no team_id";
    EXPECT_FALSE(war().isLeader());
    // The reply also names team 99, which isn't in the list and must do no harm.
    EXPECT_TRUE(war().getTeam(1)->getIsApply() && !war().getTeam(2)->getIsApply());
    // Three members fill a team.
    EXPECT_FALSE(war().getTeam(2)->isHasPos());
    EXPECT_EQ(war().getLoongRank()[1].id, 8) << "lords with the same rank are sorted by id";

    // The apply time isn't in the reply that follows, so the 5 read afterwards can only come from
    // the old entry of team 1.
    war().getTeam(1)->setLastApplyTime(5);
    // The only member of team 4 has rank 1, better than lord 30, but he isn't its leader 50 and
    // doesn't lift the team.
    reply<msg::msgs13520>("team_list " + team(1, {30}) + "team_list { team_id: 4 leader_id: 50 member_list " +
                          role(1, 1) + " }");
    EXPECT_EQ(war().getTeamList(), (std::vector<int64_t>{1, 4})) << "a team without its leader comes last";
    EXPECT_EQ(war().getTeam(1)->getLastApplyTime(), 5);
    EXPECT_FALSE(war().getMyTeam());

    // An error clears both lists and shows no tip.
    reply<msg::msgs13520>("err_code: 13518");
    EXPECT_TRUE(war().getTeamList().empty() && war().getLoongRank().empty());
    EXPECT_TRUE(tips().empty());
}

TEST_F(KingWarTest, PlayerHasTeamUntilLeaderRemovesHim) {
    reply<msg::msgs13520>("team_list " + team(1, {30, 31}));
    // Lord 32 joins here, not the player, so the player still has no team.
    reply<msg::msgs13526>("role_id: 32 teaminfo " + team(1, {30, 31, 32}));
    EXPECT_FALSE(war().getMyTeam());
    reply<msg::msgs13526>("role_id: 7 teaminfo " + team(1, {30, 31, 7}));
    EXPECT_EQ(war().getMyTeamId(), 1);
    EXPECT_EQ(tips(), std::vector<std::string>{"加入队伍成功"});
    wait(2);
    // Another member goes. The player's team must stay until a message names his own id.
    reply<msg::msgs13527>("role_id: 31 teaminfo " + team(1, {30, 7}));
    EXPECT_TRUE(war().getMyTeam());
    reply<msg::msgs13527>("role_id: 7 teaminfo " + team(1, {30}));
    EXPECT_FALSE(war().getMyTeam());
    EXPECT_EQ(tips(), std::vector<std::string>{"您已被踢出争皇夺帝队伍"});
}

TEST_F(KingWarTest, WarIsJoinedUntilTeamIsOutOrWarIsDecided) {
    const auto joins = [] { return EntrantManager::instance().isJoinKingWar(); };
    const std::string alone = "team_list " + team(1, {7});
    const std::string own = "team_list " + team(1, {7, 30}), beaten = "team_list " + team(1, {7, 30}, "out: 2");
    EXPECT_FALSE(joins());
    // Two members count as joined from the forming phase to the end of the fight. A team of one
    // counts only once the fight has begun: false at kPrepare + 5, true at kFight + 5. No team, a
    // team that is out, or a time after kEnd gives false.
    const std::tuple<int64_t, std::string, bool> cases[] = {
        {kForming + 5, own, true},    {kPrepare + 5, own, true},    {kFight + 5, own, true},
        {kForming + 5, alone, false}, {kPrepare + 5, alone, false}, {kFight + 5, alone, true},
        {kFight + 5, "", false},      {kFight + 5, beaten, false},  {kEnd + 5, own, false},
    };
    for (const auto& [time, teams, isIn] : cases) {
        setTime(time);
        reply<msg::msgs13520>(teams);
        EXPECT_EQ(joins(), isIn) << time << teams;
    }
    // The last case left the clock after the end, so it goes back into the fight. Otherwise the
    // time alone would make the next check false.
    setTime(kFight + 5);
    reply<msg::msgs13520>(own);
    EXPECT_TRUE(joins());
    push<msg::msgs13521>("king_war_rank_list { team_id: 1 rank: 1 }");
    EXPECT_FALSE(joins());
    // No message comes in here. The start of the next week's preview is enough to drop the result.
    setTime(kPreview + 7 * 86400 + 5);
    EXPECT_TRUE(war().getResultRank().empty()) << "last week's result is deleted";
}

TEST_F(KingWarTest, InvitationOpensOnlyForPlayersWithoutTeamDuringSignUp) {
    // Returns null if no dialog opened. The second of waiting gives it time to appear.
    const auto invite = [this](const std::string& info) {
        push<msg::msgs13525>("teaminfo " + info);
        wait(1);
        return scene().getDialog("InvitePanel");
    };
    EXPECT_EQ(invite("{ team_id: 1 leader_id: 30 member_list " + role(31) + " }"), nullptr)
        << "the leader isn't among the members";
    Dialog* panel = invite(team(1, {30}));
    ASSERT_NE(panel, nullptr);
    EXPECT_EQ(textOf(*panel, "name"), "lord30");
    tap(*panel, "ok");
    EXPECT_SENT("msgc13526", "team_id: 1");
    reply<msg::msgs13526>("role_id: 7 teaminfo " + team(1, {30, 7}));
    EXPECT_EQ(invite(team(2, {40})), nullptr) << "the player has a team";

    // An empty list takes the player's team away, so he can be invited again.
    reply<msg::msgs13520>("");
    panel = invite(team(2, {40}));
    ASSERT_NE(panel, nullptr);
    // The dialog was opened in time but is answered too late, so the phase has to be checked again
    // at the tap.
    setTime(kPrepare + 5);
    wait(2);
    tap(*panel, "ok");
    EXPECT_EQ(tips(), std::vector<std::string>{"组队时间已结束"});
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(invite(team(2, {40})), nullptr) << "the sign-up is over";
}

TEST_F(KingWarTest, ApplyButtonAppearsOnlyForOpenTeamsOfSameServer) {
    // Team 1 has a free place, team 2 is full, and team 3 has room but belongs to server 1002
    // while the player is on 1001. Only the first can be applied to.
    reply<msg::msgs13520>("team_list " + team(1, {1, 31}) + "team_list " + team(2, {2, 21, 22}) +
                          "team_list { team_id: 3 leader_id: 3 member_list " + role(3, 3, 1002) + " }");
    auto& panel = scene().openDialog<KingWarPanel>();
    wait(1);
    const auto button = [](int cell) {
        return "stage.KingWarSignUpNode.teams.updateItem" + std::to_string(cell) + ".button";
    };
    const auto word = [&](int cell) { return panel.need<Button>(button(cell)).getString(); };
    EXPECT_EQ(word(1) + word(2) + word(3), "申 请查 看查 看");
    // The player now leads team 3 alone.
    reply<msg::msgs13520>("team_list " + team(1, {1, 31}) + "team_list " + team(2, {2, 21, 22}) + "team_list " +
                          team(3, {7}));
    wait(1);
    EXPECT_EQ(word(1) + word(2) + word(3), "申 请查 看查 看") << "a leader without members can still apply";
    forgetSent();
    tap(panel, button(1));
    tap(needDialog("KingWarTeamInfoPanel"), "apply");
    EXPECT_SENT("msgc13522", "team_id: 1");
    // The countdown starts with the request and doesn't wait for the reply.
    EXPECT_EQ(word(1), "10秒");
    reply<msg::msgs13522>("request_teamid_list: 1");
    wait(1);
    tap(panel, button(1));
    EXPECT_EQ(scene().getDialog("KingWarTeamInfoPanel"), nullptr) << "locked for ten seconds after a request";
    // Eleven seconds have passed since the request, so the lock of ten is over, although the
    // server still lists the request.
    wait(10);
    EXPECT_EQ(word(1), "申 请");
}

TEST_F(KingWarTest, LeaderAcceptsRemovesAndInvitesMembers) {
    reply<msg::msgs13520>("team_list " + team(1, {7, 8}, "request_list " + role(50)));
    auto& panel = scene().openDialog<KingWarPanel>();
    wait(1);
    const std::string stage = "stage.KingWarSignUpNode";
    EXPECT_TRUE(isShown(panel, stage + ".applications") && isShown(panel, stage + ".invite"));
    forgetSent();

    tap(panel, stage + ".applications");
    Dialog& list = needDialog("KingWarApplyListPanel");
    tap(list, "tray.list.updateItem1.accept");
    EXPECT_SENT("msgc13523", "role_id: 50 agree: 1");
    // Lord 50 fills the third place while 51 still waits. Accepting 51 must then fail on the
    // client, with a tip and no request.
    reply<msg::msgs13523>("team " + team(1, {7, 8, 50}, "request_list " + role(51)));
    tap(list, "tray.list.updateItem1.accept");
    EXPECT_EQ(tips(), std::vector<std::string>{"队伍人数已满"});
    EXPECT_NOTHING_SENT();
    list.close();
    wait(1);

    auto& info = scene().openDialog<KingWarTeamInfoPanel>({.teamId = 1});
    EXPECT_FALSE(isShown(info, "seat1.role.kick")) << "the leader can't remove himself";
    tap(info, "seat2.role.kick");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc13527", "role_id: 8");
    // Without lord 8 the members are 7 and 50, which frees seat 3 for the invitation below.
    reply<msg::msgs13527>("role_id: 8 teaminfo " + team(1, {7, 50}));
    wait(1);
    tap(info, "seat3.empty.invite");
    wait(1);
    // The drawer belongs to the panel opened at the start, so that one has to be open still.
    EXPECT_TRUE(isShown(panel, stage + ".InviteListNode.drawer"));

    auto& late = scene().openDialog<KingWarTeamInfoPanel>({.teamId = 1});
    wait(1);
    // The dialog was opened during the sign-up and stays open past it. Removing a member must be
    // refused at the tap.
    setTime(kPrepare + 5);
    tap(late, "seat2.role.kick");
    EXPECT_EQ(tips(), std::vector<std::string>{"组队时间已结束，无法再踢人"});
}

TEST_F(KingWarTest, PanelChangesStageWhenPhaseBegins) {
    setTime(kPreview + 5);
    auto& panel = scene().openDialog<KingWarPanel>();
    // The stage node's first child is the node of the current phase, and its name tells which one
    // is shown.
    const auto stage = [&] { return panel.need("stage").getChildren().front()->getName(); };
    EXPECT_EQ(stage(), "KingWarBeforeNode") << "before the first reply";
    forgetSent();
    const std::pair<int64_t, const char*> cases[] = {{kForming, "KingWarSignUpNode"},
                                                     {kPrepare, "KingWarPrepareNode"},
                                                     {kFight, "KingWarFightNode"},
                                                     {kEnd, "KingWarResultNode"}};
    for (const auto& [time, name] : cases) {
        // The first wait ends half a second before the phase begins, the second two and a half
        // seconds after it. This catches a change that comes too early as well as one that doesn't
        // come.
        setTime(time - 2);
        wait(1.5f);
        EXPECT_NE(stage(), name);
        wait(3);
        EXPECT_EQ(stage(), name);
        // Each new phase asks for the team list exactly once, so nothing else may follow this
        // request.
        EXPECT_SENT("msgc13520", "");
        EXPECT_NOTHING_SENT();
    }
}

TEST_F(KingWarTest, PanelShowsNoCountdownWithoutOpenServerTime) {
    // The clock is in the forming phase, but without an opening time the panel stays at the first
    // stage with an empty countdown.
    GamePlayer::instance().setOpenServerTime(0);
    auto& panel = scene().openDialog<KingWarPanel>();
    EXPECT_SENT("msgc13520", "");
    reply<msg::msgs13520>("err_code: 13518");
    wait(5);
    EXPECT_EQ(textOf(panel, "stage.KingWarBeforeNode.time"), "");
    // Five seconds pass without a further request, so the failed reply doesn't make the panel ask
    // again and again.
    EXPECT_NOTHING_SENT();
}

TEST_F(KingWarTest, PanelShowsWinnersWhenWarEndsEarly) {
    setTime(kFight + 5);
    reply<msg::msgs13520>("team_list " + team(1, {7, 30}));
    auto& before = scene().openDialog<KingWarPanel>();
    forgetSent();
    tap(before, "stage.KingWarFightNode.enter");
    EXPECT_SENT("msgc13528", "");
    reply<msg::msgs13528>();
    wait(0.2f);
    EXPECT_EQ(scene().getName(), "WorldScene");
    // Entering the fight led to the world scene. A plain scene takes its place, and the panel is
    // opened anew there, since the first one belonged to the scene that was left.
    switchScene([] { return create<Scene>(); });
    frame();
    auto& panel = scene().openDialog<KingWarPanel>();
    reply<msg::msgs13520>("team_list " + team(1, {7, 30}, "out: 2"));
    EXPECT_FALSE(isShown(panel, "stage.KingWarFightNode.enter"));
    EXPECT_EQ(textOf(panel, "stage.KingWarFightNode.status"), "已淘汰");
    // The clock is still in the fight. The rank list alone brings up the result stage.
    push<msg::msgs13521>(
        "team_id: 1 king_war_rank_list { team_id: 2 leader_id: 9 rank: 1 name: '曹操' server_id: 1001 level: 80 }");
    EXPECT_EQ(textOf(panel, "stage.KingWarResultNode.place1.plate.name"),
              "曹操-" + war().getResultRank()[0].getAreaName());
    // Only one team is ranked, so the second place is shown as empty.
    EXPECT_TRUE(isShown(panel, "stage.KingWarResultNode.place2.empty"));

    wait(1);
    // The card opens only after the reply. It is closed again so that the next tap reaches the
    // panel below.
    const auto expectCard = [this] {
        EXPECT_SENT("msgc10907", "role_id: 9");
        reply<msg::msgs10907>("friend_detail { id: 9 }");
        needDialog("RoleInfoPanel").close();
        wait(1);
    };
    forgetSent();
    // The figure and the plate of a place both lead to the card of the same leader, lord 9.
    for (const char* part : {"figure", "plate"}) {
        tap(panel, "stage.KingWarResultNode.place1." + std::string(part));
        expectCard();
    }
    tap(panel, "stage.KingWarResultNode.ranking");
    wait(1);
    Dialog& ranks = needDialog("KingWarResultRankPanel");
    tap(ranks, "tray.list.updateItem1");
    expectCard();
    EXPECT_EQ(textOf(ranks, "tray.list.updateItem1.level"), "Lv80");
    EXPECT_EQ(textOf(ranks, "own.WarStandingView.name"), GamePlayer::instance().getRoleName())
        << "the player has a row even without a rank";
}
