/*
 * Checks the rules of the emperor war through the messages that clients send and receive: forming
 * teams during the sign-up, entering and fighting on the shared map, and the result with its
 * rewards. A test sets up a stage with commands, sends requests as one or several lords, lets
 * server time pass, and then reads replies, pushed messages or the server's own state. Players get
 * the ids 100001, 100002 and so on in the order in which they appear, and their teams are numbered
 * from 100. Pushed messages must be read before the same player's next request, which starts a new
 * list.
 */
#include <algorithm>
#include <limits>
#include <set>
#include <stdexcept>

#include "Commands.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "account/Servers.h"
#include "battle/Fight.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "legion/Legions.h"
#include "proto/Chat.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/OfficialPosition.pb.h"
#include "proto/Shop.pb.h"
#include "shared/war/CityConfig.h"
#include "war/EmperorWar.h"
#include "war/OwnRealm.h"
#include "war/WarClock.h"
#include "war/Wars.h"

namespace {

// The tests begin during the sign-up, while the teams are formed.
class KingWarRulesTest : public ServerTest {
protected:
    KingWarRulesTest() {
        RoleRule::runLogin(player);
        // The second number selects a stage of the war directly: 2 is the sign-up, 4 the war that
        // players can enter, and 5 its end. Without that number, the command moves on by one
        // stage, so a plain "war 2" ends the sign-up here, and another one opens the map.
        command("war 2 2");
    }
    // Returns the latest message with this name since the last request.
    std::string textOf(const std::string& name) const {
        // The names and the texts are parallel lists, so the position of a name is also that of
        // its text. For the names a, b, a and a search for a, the distance from `last` to rend()
        // is 3, and the text has index 2. A name that isn't found gives an empty string.
        const auto last = std::find(received().rbegin(), received().rend(), name);
        return last == received().rend() ? "" : player.texts.at(static_cast<size_t>(received().rend() - last) - 1);
    }
};

}  // namespace

// Requests to several teams can wait side by side, and the reply lists them all. A leader answers
// within three seconds. Afterwards the player belongs to a team, and further requests are refused.
TEST_F(KingWarRulesTest, LeaderAcceptsRequestsUntilTeamIsFull) {
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 1"), "err_code: 队伍人数已满") << "the team is full";
    ask<msg::msgc13522>("team_id: 2");
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 3"), "request_teamid_list: 2 request_teamid_list: 3");
    pass(3);
    EXPECT_EQ(received().back(), "msgs13526");
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 5"), "err_code: 您已经有队伍了");
    EXPECT_TRUE(has(ask<msg::msgc13520>(), " team_id: 2"));
    // When the sign-up ends, all seats are filled.
    command("war 2");
    // The loop stores the reply in `all` because team_list() only refers to data inside the
    // message, which must exist until the loop ends.
    for (const auto all = get<msg::msgs13520, msg::msgc13520>(); const auto& team : all.team_list())
        EXPECT_EQ(team.member_list_size(), 3) << team.team_id();
}

TEST_F(KingWarRulesTest, UnansweredRequestsAreAcceptedWhenSignUpEnds) {
    command("lead 1");
    // Each call copies the team as it is at that moment, whereas `waiting` keeps the requests from
    // before the sign-up ended. The two can therefore be compared after the server has emptied its
    // own list.
    const auto own = [this] { return *teamOf(player.role().id); };
    const auto waiting = own().request_list();
    ASSERT_EQ(waiting.size(), 2);
    command("war 2");
    ASSERT_EQ(own().member_list_size(), 3);
    // Member 0 is the leader, so the requests 0 and 1 must become the members 1 and 2, in the
    // order in which they were made.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(own().member_list(i + 1).id(), waiting[i].id());
    EXPECT_EQ(own().request_list_size(), 0);
}

// Covers both ways to lose a seat: one lord is refused at once, the other is accepted and then
// removed. The team still has to end up with three members, so the free seats must go to lords
// other than these two.
TEST_F(KingWarRulesTest, RejectedLordsJoinNoTeam) {
    command("lead 1");
    const auto waiting = teamOf(player.role().id)->request_list();
    const std::string refused = "role_id: " + std::to_string(waiting[0].id());
    const std::string sentAway = "role_id: " + std::to_string(waiting[1].id());
    ask<msg::msgc13523>(refused + " agree: 0");
    ask<msg::msgc13523>(sentAway + " agree: 1");
    ask<msg::msgc13527>(sentAway);
    command("war 2");
    EXPECT_EQ(teamOf(player.role().id)->member_list_size(), 3);
    for (const auto& role : waiting) EXPECT_EQ(teamOf(role.id()), nullptr) << role.name();
}

// Four requests compete for two free seats, and those of the computer-controlled lords are older.
// If only the order counted, both players would be left out.
TEST_F(KingWarRulesTest, PlayersWithoutAnswerGetSeatsBeforeOtherLords) {
    Player &first = meet("赵云", 60), &second = meet("马超", 60);
    command("lead 1");  // two computer-controlled lords ask, too
    askAs<msg::msgc13522>(first, "team_id: 100");
    askAs<msg::msgc13522>(second, "team_id: 100");
    command("war 2");
    EXPECT_EQ(teamOf(first.role().id), teamOf(player.role().id));
    EXPECT_EQ(teamOf(second.role().id), teamOf(player.role().id));
}

TEST_F(KingWarRulesTest, PlayerWhoDoesNotEnterIsAttackedAfterHalfAnHour) {
    Player& witness = meet("赵云", 60);
    for (Peer* peer : {static_cast<Peer*>(&player), static_cast<Peer*>(&witness)}) Command::run(*peer, "lead 1");
    command("war 2 4");
    // Only the witness enters. The map is read through him, because the absent player must not
    // send the request that would bring him into the war.
    askAs<msg::msgc13528>(witness);
    // Keeps computer-controlled lords from attacking the witness, who has to stay on the map as
    // the observer for up to an hour.
    selfOf(witness).peace = kDaySeconds;
    // An attack shows as a march towards one of the player's towns. If he has no towns left, there
    // is nothing to march to, so this counts as an attack as well.
    const auto isAttacked = [&] {
        const auto map = getAs<msg::msgs11100, msg::msgc11100>(witness);
        const auto* own = findIn(map.role_list(), player.role().id, &msg::msgmaprole::id);
        return own->city_list_size() == 0 || std::ranges::any_of(map.object_list(), [&](const auto& march) {
                   return std::ranges::count(own->city_list(), march.to_city()) > 0;
               });
    };
    const int64_t begin = getAs<msg::msgs11100, msg::msgc11100>(witness).fight_time();
    // The last look in this loop is before the 1800th second. From then on, the attack has another
    // 1800 seconds to begin, and the second loop stops as soon as it sees one.
    while (now() < begin + 1800) {
        ASSERT_FALSE(isAttacked()) << now() - begin;
        pass(20);
    }
    while (now() < begin + 3600 && !isAttacked()) pass(20);
    EXPECT_TRUE(isAttacked());
}

TEST_F(KingWarRulesTest, TeamHasThreeSeats) {
    EXPECT_EQ(ask<msg::msgc13524>("firend_id: 47"), "err_code: 您不在这支队伍中") << "the player leads no team";
    command("lead 1");
    EXPECT_TRUE(has(ask<msg::msgc13520>(), "request_list"));
    // Three lords are invited for two free seats. After three seconds 47 and 48 have joined, so
    // the team has 1 + 2 members, and the invitation to 50 fails.
    ask<msg::msgc13524>("firend_id: 47");
    ask<msg::msgc13524>("firend_id: 48");
    ask<msg::msgc13524>("firend_id: 49");
    pass(3);
    EXPECT_EQ(ask<msg::msgc13524>("firend_id: 50"), "err_code: 队伍人数已满") << "the first two lords have joined";
    EXPECT_TRUE(has(ask<msg::msgc13527>("role_id: 48"), "role_id: 48"));
    EXPECT_EQ(ask<msg::msgc13527>("role_id: 48"), "err_code: 您不在这支队伍中");
    command("war 2");
    EXPECT_EQ(ask<msg::msgc13524>("firend_id: 50"), "err_code: 现在不是组队时间") << "the sign-up is over";
    // Lord 47 is still a member, so the end of the sign-up is the only reason to refuse his
    // removal.
    EXPECT_EQ(ask<msg::msgc13527>("role_id: 47"), "err_code: 现在不是组队时间");
}

TEST_F(KingWarRulesTest, LeaderOfTeamWithMostTownsIsCrowned) {
    command("lead 1");
    command("war 2");
    // The sign-up is over, but the map isn't open yet: entering works only one stage later.
    EXPECT_EQ(ask<msg::msgc13528>(), "err_code: 尚未达到条件");
    command("war 2");
    EXPECT_EQ(ask<msg::msgc13528>(), "");
    selfOf(player).peace = kDaySeconds;
    pass(5000);
    // Gives the player a place in a legion. The checks of prestige and loong below read
    // legionOf(player), so this must come before them.
    command("post 5");
    command("world_towns 30");
    pass(300);
    EXPECT_EQ(std::ranges::count(received(), "msgs13521"), 0) << "the war lasts longer than a match";
    // Both values are read shortly before the end, so that the differences contain only what the
    // result of the war adds. The war ends between 5300 and 5400 seconds after the player has
    // entered.
    const int64_t prestige = legionOf(player)->prestige, loong = legionOf(player)->loong;
    pass(100);
    ASSERT_EQ(std::ranges::count(received(), "msgs13521"), 1);
    // The space after the 1 matters: with twelve teams in the list, "rank: 1" would also match the
    // ranks 10, 11 and 12. The pushed messages are examined before the next get(), which would
    // start a new list.
    EXPECT_TRUE(has(textOf("msgs13521"), "king_war_rank_list { team_id: 100 rank: 1 ")) << textOf("msgs13521");
    msg::msgs13521 result;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(textOf("msgs13521"), &result));
    EXPECT_TRUE(has(textOf("msgs11001"), "id: 265 num: 100 }")) << "a leader's reward for the first place";
    EXPECT_TRUE(has(textOf("msgs10800"), "channel: 4 type: 2 ")) << "the coronation is announced to everybody";
    EXPECT_EQ((get<msg::msgs13300, msg::msgc13300>().emperor_info().role_id()), player.role().id);
    const int64_t gained = legionOf(player)->prestige - prestige;
    // The number of towns comes from the result itself and not from the command above, since towns
    // may change hands until the end. With 30 towns, the legion would gain 3000.
    EXPECT_EQ(gained, 100 * result.king_war_rank_list(0).city_num());
    EXPECT_EQ(legionOf(player)->loong, loong + 1) << "the emperor's legion gets one";
    RoleRule::runLogin(player);
    EXPECT_EQ(legionOf(player)->prestige, prestige + gained) << "the prestige is added only once";
    EXPECT_EQ(ask<msg::msgc13528>(), "err_code: 尚未达到条件");
}

// Surrender removes only the lord who surrenders. His team stays in the war as long as another
// member is left, and it is still ranked at the end.
TEST_F(KingWarRulesTest, TeamContinuesWhenLeaderIsDefeated) {
    command("lead 1");
    ask<msg::msgc13524>("firend_id: 47");
    pass(3);
    command("war 2 4");
    ask<msg::msgc13528>();
    command("world_town 2");  // the emperor's town
    EXPECT_TRUE(has(textOf("msgs11136"), "killer_list: 100001 killer_list: 47 ")) << "the whole team";
    command("world_town 2 12");
    EXPECT_EQ(textOf("msgs11136"), "") << "only the first lord who owns the town gets the skill";
    ask<msg::msgc11119>();
    pass(1);
    EXPECT_EQ(ask<msg::msgc13528>(), "err_code: 您不在这支队伍中");
    const auto teams = get<msg::msgs13520, msg::msgc13520>().team_list();
    const auto own = std::ranges::find(teams, 100, &msg::kingwarteaminfo::team_id);
    ASSERT_NE(own, teams.end());
    // The player is marked as out and can't return, but lord 47 isn't. The final result must
    // therefore count one remaining member.
    EXPECT_EQ(own->out(), 1);
    EXPECT_EQ(own->member_list(0).out(), 1);
    EXPECT_EQ(own->member_list(1).out(), 0);
    pass(5400);
    EXPECT_TRUE(has(textOf("msgs13521"), "left_member: 1"));
}

TEST_F(KingWarRulesTest, DefeatedPlayerIsToldWhoHasDefeatedHim) {
    command("lead 1");
    command("war 2 4");
    ask<msg::msgc13528>();
    command("world_fall 12");
    EXPECT_TRUE(has(textOf("msgs11132"), "id: 100001 ")) << textOf("msgs11132");
    // The space after the 12 makes sure that the whole id matches and not just the beginning of a
    // longer one.
    EXPECT_TRUE(has(textOf("msgs11132"), "kill_id: 12 "));
    pass(1);
    EXPECT_EQ(ask<msg::msgc11119>(), "err_code: 您不在争霸赛的地图上") << "the player has left the map";
}

// The player surrenders while his main town is being attacked. The battle goes on without him and
// ends with the loss of the town, which must not be reported as a second defeat.
TEST_F(KingWarRulesTest, SurrenderUnderSiegeCountsAsOneDefeat) {
    Player& witness = meet("赵云", 60);
    for (Peer* peer : {static_cast<Peer*>(&player), static_cast<Peer*>(&witness)}) Command::run(*peer, "lead 1");
    command("war 2 4");
    ask<msg::msgc13528>();
    askAs<msg::msgc13528>(witness);
    const auto map = get<msg::msgs11100, msg::msgc11100>();
    // Asks for the town through the witness, because the player is off the map after his surrender
    // and could no longer see who owns it.
    const auto home = [&] {
        const auto now = getAs<msg::msgs11100, msg::msgc11100>(witness);
        return *findIn(now.city_list(), map.main_city(), &msg::msgcity::city_id);
    };
    // Only one soldier defends the main town, so that the enemy wins.
    std::string men = "city_id: " + std::to_string(map.main_city());
    // Builds one request for all armies of the main town: the one at position 6 keeps a single
    // soldier, and the others get none.
    for (const msg::msgarmy& army : findIn(map.city_list(), map.main_city(), &msg::msgcity::city_id)->army_list())
        men += " card_id: " + std::to_string(army.id()) + " force_num: " + (army.pos() == 6 ? "1" : "0");
    ask<msg::msgc11106>(men);
    command("world_attack");
    for (int step = 0; step < 100 && home().fighting_state() == 0; ++step) pass(1);
    // The surrender must come during the battle. Without this check, the rest could pass although
    // no siege had taken place.
    ASSERT_EQ(home().fighting_state(), 1);
    ask<msg::msgc11119>();
    EXPECT_TRUE(witness.hasReceived("id: 100001 name: ")) << "the player has surrendered";
    pass(1);
    clearReceived();
    // home() sends a request as the witness and so starts his list anew. The count after pass(1)
    // therefore covers just that second, which is why it's checked in each step and not once after
    // the loop.
    for (int step = 0; step < 300 && home().owner_id() == player.role().id; ++step) {
        pass(1);
        EXPECT_EQ(std::ranges::count(witness.names, "msgs11132"), 0);
    }
    // A town without an owner has the id 0. The loop also ends if the town becomes free, so this
    // tells a conquest from a town that was merely given up.
    EXPECT_GT(home().owner_id(), 0) << "the attacker gets the town";
    EXPECT_FALSE(wasAnnounced("攻占了主城"));
}

TEST_F(KingWarRulesTest, OfflinePlayerGetsMailAboutDefeat) {
    command("lead 1");
    command("war 2 4");
    ask<msg::msgc13528>();
    // The realm and the role are looked up while the player is still connected. `away` keeps his
    // role, which enter() needs to bring him back.
    Realm& realm = *realmOf(player);
    const auto away = findRole(player.role().id);
    player.leave();
    realm.defeat(away->id, 12);
    pass(1);
    player.enter(away);
    RoleRule::runLogin(player);
    // The letter must be written although nobody is connected to receive a message, and the player
    // finds exactly one after his login.
    ASSERT_EQ(letters("皇帝战").size(), 1u);
    EXPECT_TRUE(has(letters("皇帝战").front().text(), findComputerLord(12)->name));
}

// The player never joins a team, so only computer-controlled lords take part. All twelve teams
// must be ranked, and the throne must pass to somebody else.
TEST_F(KingWarRulesTest, EmperorIsCrownedWithoutPlayersInWar) {
    const int64_t emperor = get<msg::msgs13300, msg::msgc13300>().emperor_info().role_id();
    command("war 2 5");
    EXPECT_TRUE(has(textOf("msgs13521"), "rank: 12 "));
    EXPECT_NE((get<msg::msgs13300, msg::msgc13300>().emperor_info().role_id()), emperor);
}

// A player too weak to lead a team gets one invitation after about a minute. It comes from a team
// on his own server with a free seat, and among such teams from the one whose leader has the
// highest loong_value.
TEST_F(KingWarRulesTest, PlayerIsInvitedToTeamAfterAMinute) {
    command("newcomer");
    command("post 5");
    pass(1);
    EXPECT_FALSE(has(ask<msg::msgc13520>(), " team_id: 100")) << "twelve lords have more dragon qi";
    pass(61);
    ASSERT_EQ(std::ranges::count(received(), "msgs13525"), 1);
    msg::msgs13525 call;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(textOf("msgs13525"), &call));
    const msg::msgteamroleinfo leader = call.teaminfo().member_list(0);
    EXPECT_EQ(leader.server_id(), player.role().serverId);
    EXPECT_LT(call.teaminfo().member_list_size(), 3);
    for (const auto all = get<msg::msgs13520, msg::msgc13520>(); const auto& team : all.team_list()) {
        // Full teams and those led from other servers couldn't have been chosen, so a stronger
        // leader among them is no contradiction.
        if (team.member_list_size() < 3 && team.member_list(0).server_id() == leader.server_id())
            EXPECT_LE(team.member_list(0).loong_value(), leader.loong_value());
    }
}

TEST_F(KingWarRulesTest, SeatsAreFreeTenMinutesBeforeFight) {
    command("until 6 19:50");
    // At 19:50 at least two teams need a free seat, and at 19:52 at least one. Computer-controlled
    // lords may fill seats in the meantime, but not all of them.
    for (const int fewest : {2, 1}) {
        const auto teams = get<msg::msgs13520, msg::msgc13520>().team_list();
        const auto free = [](const auto& team) { return team.member_list_size() < 3; };
        ASSERT_GE(std::ranges::count_if(teams, free), fewest);
        pass(120);  // two minutes later, there must still be a free seat
    }
}

TEST_F(KingWarRulesTest, PlayersCanJoinTheSameTeam) {
    Player &other = meet("赵云", 60), &third = meet("马超", 60);
    command("lead 1");
    // The role is kept before the player leaves, since enter() needs it to bring the same lord
    // back.
    const auto away = findRole(100002);
    other.leave();
    EXPECT_TRUE(has(ask<msg::msgc13524>("firend_id: 100002"), "err_code")) << "the invited player is offline";
    other.enter(away);
    ask<msg::msgc13524>("firend_id: 100002");
    EXPECT_TRUE(other.hasReceived("team_id: 100 leader_id: 100001")) << "the invitation is sent";
    EXPECT_EQ(askAs<msg::msgc13526>(third, "team_id: 100"), "err_code: 您不在这支队伍中")
        << "only the invited player can accept";
    askAs<msg::msgc13526>(other, "team_id: 100");
    EXPECT_TRUE(player.hasReceived("role_id: 100002"));
    EXPECT_EQ(askAs<msg::msgc13522>(other, "team_id: 3"), "err_code: 您已经有队伍了");

    // The team has two members now, so this request is for the last seat. The lord is refused,
    // asks again, is accepted and then removed: neither a refusal nor a removal may block his next
    // step.
    askAs<msg::msgc13522>(third, "team_id: 100");
    EXPECT_TRUE(player.hasReceived("id: 100003"));
    ask<msg::msgc13523>("role_id: 100003 agree: 0");
    EXPECT_EQ(std::ranges::count(third.names, "msgs11001"), 1) << "a refusal is sent by mail";
    askAs<msg::msgc13522>(third, "team_id: 100");
    ask<msg::msgc13523>("role_id: 100003 agree: 1");
    EXPECT_TRUE(other.hasReceived("role_id: 100003"));
    ask<msg::msgc13527>("role_id: 100003");
    EXPECT_EQ(std::ranges::count(third.names, "msgs11001"), 1) << "he may be offline, so he also gets a mail";
    EXPECT_TRUE(third.hasReceived("role_id: 100003"));
    Command::run(third, "lead 1");
    EXPECT_TRUE(has(ask<msg::msgc13520>(), "team_id: 101 leader_id: 100003"));
    // The number of teams stays at twelve, because each player who begins to lead replaces a team
    // of a computer-controlled lord.
    EXPECT_EQ((get<msg::msgs13520, msg::msgc13520>().team_list_size()), 12);
}

TEST_F(KingWarRulesTest, LordWhoJoinsTeamLeavesListsOfOtherTeams) {
    Player &second = meet("赵云", 60), &asking = meet("马超", 60);
    for (Player* who : {&player, &second}) Command::run(*who, "lead 1");
    for (const char* team : {"team_id: 100", "team_id: 101"}) askAs<msg::msgc13522>(asking, team);
    EXPECT_TRUE(second.hasReceived("request_list { id: 100003"));
    ask<msg::msgc13523>("role_id: 100003 agree: 1");
    // The second leader has sent nothing himself. The server must push the shortened list to him,
    // or he would still see a lord who has already joined another team.
    EXPECT_EQ(std::ranges::count(second.names, "msgs13523"), 1) << "the other leader gets his new list";
    EXPECT_FALSE(second.hasReceived("request_list { id: 100003"));
}

// Accepting one invitation uses up only that one. The invitation to team 101 stays valid while the
// lord is in team 100 and after he has been removed from it.
TEST_F(KingWarRulesTest, PlayerWithTwoInvitationsCanJoinEitherTeam) {
    Player &second = meet("赵云", 60), &called = meet("马超", 60);
    for (Player* who : {&player, &second}) {
        Command::run(*who, "lead 1");
        askAs<msg::msgc13524>(*who, "firend_id: 100003");
    }
    askAs<msg::msgc13526>(called, "team_id: 100");
    EXPECT_EQ(teamOf(100003), teamOf(100001));
    ask<msg::msgc13527>("role_id: 100003");
    EXPECT_EQ(askAs<msg::msgc13526>(called, "team_id: 100"), "err_code: 您不在这支队伍中")
        << "needs a new invitation after the leader has removed him";
    askAs<msg::msgc13526>(called, "team_id: 101");
    EXPECT_EQ(teamOf(100003), teamOf(100002));
}

// Each player sees the computer-controlled members of his legion on his own server, so he can join their teams.
TEST_F(KingWarRulesTest, LegionMembersAppearOnPlayersOwnServer) {
    Player &other = meet("赵云", 60), &rival = meet("马超", 60);
    // The servers must differ, or the checks below couldn't tell whose server is shown.
    other.role().serverId = rival.role().serverId = player.role().serverId + 1;
    for (Peer* peer : {static_cast<Peer*>(&player), static_cast<Peer*>(&other)}) Command::run(*peer, "post 5");
    ASSERT_EQ(legionOf(other), legionOf(player));
    const int64_t comrade = legionOf(player)->members.begin()->first;
    EXPECT_EQ(serverOf(player, comrade), player.role().serverId);
    EXPECT_EQ(serverOf(other, comrade), other.role().serverId);
    // Real players keep their own server, whoever looks at them. Only computer-controlled lords
    // change theirs with the viewer.
    EXPECT_EQ(serverOf(player, other.role().id), other.role().serverId);

    LegionState& foreign = allLegions().at(2);
    // The member is chosen before the rival joins, so it is a computer-controlled lord. He first
    // appears on the viewer's server, and moves to the rival's as soon as the legion has a player.
    const int64_t foreigner = foreign.members.begin()->first;
    EXPECT_EQ(serverOf(player, foreigner), player.role().serverId);
    join(foreign, lordOf(rival));
    EXPECT_EQ(serverOf(player, foreigner), rival.role().serverId) << "the legion of a player is on his server";
}

TEST_F(KingWarRulesTest, StrongestLordsLeadTeams) {
    const auto all = get<msg::msgs13520, msg::msgc13520>();
    int64_t weakest = std::numeric_limits<int64_t>::max();
    for (const auto& team : all.team_list()) weakest = std::min(weakest, findComputerLord(team.leader_id())->power);
    // If exactly twelve lords are at least as strong as the weakest leader, the leaders are the
    // twelve strongest.
    EXPECT_EQ(std::ranges::count_if(lords(), [&](const Lord& lord) { return lord.power >= weakest; }), 12);
    // The list contains the twelve leaders and the player. Their rank also depends on lords without a team.
    ASSERT_EQ(all.loong_rank_list_size(), 13);
    const int64_t own = all.loong_rank_list(12).loong_value();
    EXPECT_EQ(own, powerOf(player) / 20);
    for (const auto& role : all.loong_rank_list()) {
        const auto stronger =
            std::ranges::count_if(lords(), [&](const Lord& lord) { return lord.power / 20 > role.loong_value(); });
        // The rank is one more than the number of lords with a higher value. A lord with three
        // stronger ones, who is himself stronger than the player, has 1 + 3 + 0 = 4. Equal values
        // share a rank, and the division by 20 makes more of them equal: 1000 and 1019 both give
        // 50.
        EXPECT_EQ(role.loong_rank(), 1 + stronger + (own > role.loong_value())) << role.name();
    }
}

// Both players lead a team. Nobody has joined the second player, so he can join his friend's team.
TEST_F(KingWarRulesTest, LeaderWithoutMembersCanJoinAnotherTeam) {
    Player& other = meet("赵云", 60);
    for (Peer* peer : {static_cast<Peer*>(&player), static_cast<Peer*>(&other)}) Command::run(*peer, "lead 1");
    // The invitation reaches a lord who leads a team himself. Accepting it dissolves his team 101,
    // and with it the request that the third player has sent there.
    ask<msg::msgc13524>("firend_id: 100002");
    EXPECT_TRUE(other.hasReceived("team_id: 100 leader_id: 100001"));
    Player& third = meet("张飞", 60);
    EXPECT_EQ(askAs<msg::msgc13522>(third, "team_id: 101"), "request_teamid_list: 101");
    askAs<msg::msgc13526>(other, "team_id: 100");
    EXPECT_FALSE(has(askAs<msg::msgc13520>(third), "request_teamid_list")) << "requests to the old team are deleted";
    const auto teams = get<msg::msgs13520, msg::msgc13520>().team_list();
    std::set<int64_t> ids;
    for (const auto& team : teams) ids.insert(team.team_id());
    EXPECT_EQ(ids, (std::set<int64_t>{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 100}))
        << "both players have replaced the weakest teams, and now another lord leads a team instead";
    EXPECT_EQ(teamOf(100002), teamOf(100001));
    EXPECT_EQ(ask<msg::msgc13522>("team_id: 2"), "err_code: 您已经有队伍了")
        << "a leader with members can't join another team";
}

TEST_F(KingWarRulesTest, FailedWorldRuleDoesNotStopOthers) {
    // Both rules remain registered after the test and run whenever the war ends. Their variables
    // are therefore static: locals would be gone by then.
    static bool fails = true;
    static int settled = 0;
    // The failing rule is registered first. If its exception ended the whole round, the second
    // rule would not be counted.
    WorldRule(endOf(kEmperorWar), [] { return fails ? throw std::runtime_error("broken") : void(); });
    WorldRule(endOf(kEmperorWar), [] { ++settled; });
    command("war 2 4");
    EXPECT_EQ(settled, 0);
    command("war 2");
    pass(1);
    EXPECT_EQ(settled, 1);
    // The rule that throws still exists in later tests of the same process, so it is switched off
    // here.
    fails = false;
}

TEST_F(KingWarRulesTest, MatchIsRefusedDuringEmperorWar) {
    command("lead 1");
    ask<msg::msgc11201>();
    EXPECT_EQ(ask<msg::msgc11204>(), "") << "a leader without members can still play a match";
    // Ends the match before the team gets its second member. From then on, the player is bound to
    // the emperor war, and both requests for a match are refused.
    command("world_end");
    ask<msg::msgc13524>("firend_id: 47");
    pass(3);
    EXPECT_EQ(ask<msg::msgc11201>(), "err_code: 您报名了皇帝战，无法参加争霸赛");
    command("war 2 4");
    ask<msg::msgc13528>();
    // The start time identifies the map. If the refused request had moved the player to a new
    // match, the time would differ.
    const int64_t map = get<msg::msgs11100, msg::msgc11100>().start_time();
    EXPECT_EQ(ask<msg::msgc11204>(), "err_code: 您报名了皇帝战，无法参加争霸赛");
    EXPECT_EQ((get<msg::msgs11100, msg::msgc11100>().start_time()), map) << "the war continues";
}

// The emperor grants a skill to the first lord who owns his town, so no lord may start there.
TEST_F(KingWarRulesTest, NoLordStartsInEmperorsTown) {
    Realm::Setup setup{.mapType = static_cast<int>(PlayerMapType::kKing),
                       .lords = {lordOf(player)},
                       .players = {asRealmPlayer(player)}};
    Lord other = *findComputerLord(1);
    // Fills the realm with copies of one lord under different ids until there is one lord fewer
    // than there are towns. With 50 towns there would be 49 lords, so exactly one town stays free,
    // and it must be town 2.
    for (; setup.lords.size() + 1 < CityConfig::rows().size(); ++other.id) setup.lords.push_back(other);
    enterRealm(player, wars<Realm>().begin(std::make_shared<Realm>(setup)));
    std::vector<int> free;
    const auto map = get<msg::msgs11100, msg::msgc11100>();
    for (const msg::msgcity& town : map.city_list()) {
        if (town.owner_id() == 0) free.push_back(town.city_id());
    }
    EXPECT_EQ(free, std::vector{2});
}

TEST_F(KingWarRulesTest, LordHasSameServerOnMapAndInTeam) {
    command("lead 1");
    command("war 2 4");
    ask<msg::msgc13528>();
    const auto map = get<msg::msgs11100, msg::msgc11100>();
    const auto teams = get<msg::msgs13520, msg::msgc13520>();
    std::set<int> servers;
    for (const auto& team : teams.team_list()) {
        for (const auto& role : team.member_list()) {
            servers.insert(role.server_id());
            EXPECT_EQ(findIn(map.role_list(), role.id(), &msg::msgmaprole::id)->server_id(), role.server_id());
        }
    }
    // If all lords were on one server, the comparison above would prove little.
    EXPECT_GT(servers.size(), 1u);
}

// Two friends are in one team, and their rival is in another one. One friend enters late, the other surrenders early,
// and the rival is offline at the end. All of them get the same result.
TEST_F(KingWarRulesTest, PlayersShareOneEmperorWar) {
    Player &late = meet("赵云", 60), &rival = meet("马超", 60);
    command("lead 1");
    ask<msg::msgc13524>("firend_id: 100002");
    askAs<msg::msgc13526>(late, "team_id: 100");
    Command::run(rival, "lead 1");
    command("war 2 4");
    ask<msg::msgc13528>();
    askAs<msg::msgc13528>(rival);
    command("world_fight");
    EXPECT_TRUE(rival.hasReceived("fight_time:")) << "although another player hasn't entered yet";
    // The player `who` attacks a town of the rival. This town is beside the main town of `who`.
    const auto fight = [&](Player& who) {
        for (Player* one : {&who, &rival}) selfOf(*one).peace = kDaySeconds;  // the computer doesn't attack them
        const auto map = getAs<msg::msgs11100, msg::msgc11100>(who);
        const int town = CityConfig::find(map.main_city())->neighborhood.front();
        const std::string at = "city_id: " + std::to_string(town);
        Command::run(rival, "world_town " + std::to_string(town));
        askAs<msg::msgc11303>(rival, "index: 3 item_num: 1 arg_list: " + std::to_string(town));
        askAs<msg::msgc11304>(rival, "index: 3");
        // Heroes who are already in use are refused, so the loop tries one after another until the
        // town has a defender.
        for (const msg::msghero& hero : heroesOf(rival))  // the first free hero
            if (!has(askAs<msg::msgc11108>(rival, at + " pos: 1 card_id: " + std::to_string(hero.id())), "err_")) break;
        // Sends all armies of the main town and keeps their positions, so that the attack is as
        // strong as possible against a single hero.
        std::string march = "from_city_id: " + std::to_string(map.main_city()) + " to_city_id: " + std::to_string(town);
        for (const msg::msgarmy& army : findIn(map.city_list(), map.main_city(), &msg::msgcity::city_id)->army_list())
            march += " army_id_list: " + std::to_string(army.id()) + " pos_list: " + std::to_string(army.pos());
        EXPECT_TRUE(has(askAs<msg::msgc11107>(who, march), "object {"));
        EXPECT_TRUE(rival.hasReceived("owner_id: " + std::to_string(who.role().id))) << "the rival sees the march";
        pass(61);
        EXPECT_EQ(fightReports().rbegin()->second.attack().id(), who.role().id);
        EXPECT_EQ(fightReports().rbegin()->second.defence().id(), rival.role().id);
        pass(200);
        const auto after = getAs<msg::msgs11100, msg::msgc11100>(rival);
        EXPECT_EQ(findIn(after.city_list(), town, &msg::msgcity::city_id)->owner_id(), who.role().id);
    };
    fight(player);
    // The friend enters about 61 + 200 + 1200 = 1461 seconds after the start of the fight. This is
    // still within the half-hour in which absent players are left alone.
    pass(1200);
    EXPECT_EQ(askAs<msg::msgc13528>(late), "");
    fight(late);
    ask<msg::msgc11119>();
    pass(1);
    EXPECT_EQ(ask<msg::msgc13528>(), "err_code: 您不在这支队伍中");
    const auto away = findRole(rival.role().id);
    rival.leave();
    clearReceived();
    // The result isn't used. The call matters only for its effect on the messages that this player
    // has received so far.
    late.hasReceived("");
    command("war 2 5");
    rival.enter(away);
    // The rival was offline when the result was sent to the others, so his copy arrives with this
    // login.
    RoleRule::runLogin(rival);

    // Works like textOf(), but for any player and with the first match. Without such a message,
    // the result stays empty and the comparisons below fail.
    const auto resultOf = [](const Player& who) {
        const auto push = std::ranges::find(who.names, "msgs13521");
        msg::msgs13521 result;
        if (push != who.names.end())
            google::protobuf::TextFormat::ParseFromString(who.texts[static_cast<size_t>(push - who.names.begin())],
                                                          &result);
        return result;
    };
    const msg::msgs13521 result = resultOf(player);
    const auto* own = findIn(result.king_war_rank_list(), 100, &msg::kingwarresultinfo::team_id);
    ASSERT_TRUE(own);
    const std::string letter = "您的队伍在皇帝战中名列第" + std::to_string(own->rank()) + "。";
    EXPECT_TRUE(has(letters("皇帝战奖励").at(0).text(), letter));
    EXPECT_TRUE(has(lettersOf(late, "皇帝战奖励").at(0).text(), letter));
    // The first place brings 50, the second and third 25, and the others 10. The leader's double
    // share of the first place is the 100 that LeaderOfTeamWithMostTownsIsCrowned expects.
    const int64_t seals = own->rank() == 1 ? 50 : own->rank() <= 3 ? 25 : 10;
    EXPECT_EQ(lettersBrought("皇帝战奖励", 265), 2 * seals) << "a leader gets twice as many";
    EXPECT_EQ(lettersOf(late, "皇帝战奖励")[0].reward_list(0).num(), seals);
    // Teams with members left come first, ordered by their towns, and defeated teams follow in any
    // order. Teams with 5 and 3 towns and a defeated one with 9 become (1, 5), (1, 3) and (0, 0),
    // which is sorted.
    EXPECT_TRUE(std::ranges::is_sorted(result.king_war_rank_list(), std::greater(), [](const auto& team) {
        return std::pair(team.left_member() > 0, team.left_member() > 0 ? team.city_num() : 0);
    }));
    for (Player* who : {&late, &rival}) {
        msg::msgs13521 his = resultOf(*who);
        // The team_id at the top level differs between the receivers. Once it is made equal,
        // everything else must match exactly.
        his.set_team_id(result.team_id());
        EXPECT_EQ(his.ShortDebugString(), result.ShortDebugString());
        const auto court = getAs<msg::msgs13300, msg::msgc13300>(*who);
        EXPECT_EQ(court.emperor_info().role_id(), result.king_war_rank_list(0).leader_id());
    }
}

// The server was off when the war ended. The emperor has reigned since that evening, and the chat doesn't announce him
// days later.
TEST_F(KingWarRulesTest, CoronationHasTimeOfWarsEnd) {
    command("lead 1");
    command("war 2 4");
    // The midnight is taken before the jump of two days, because now() would give a later date
    // afterwards.
    const int64_t saturday = serverMidnight(now());
    pass(2 * kDaySeconds);
    const int64_t since = get<msg::msgs13300, msg::msgc13300>().emperor_info().time();
    EXPECT_TRUE(saturday < since && since < saturday + kDaySeconds);
    // Drops the earlier messages, so that the chat history examined below is the one sent by this
    // login.
    clearReceived();
    RoleRule::runLogin(player);
    msg::msgs10801 history;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(textOf("msgs10801"), &history));
    for (const msg::msgchat& chat : history.chat_list()) EXPECT_FALSE(has(chat.content(), "登基为帝"));
}
