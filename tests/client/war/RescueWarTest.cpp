/*
 * Checks how responses of members sign a legion up for the rescue war, which stage the war's panel
 * shows, and how rankings are filtered. The clock starts five seconds after Tuesday's sign-up
 * begins, and tests move it on with setTime(), because the stage depends on the time as well as on
 * replies. The data is shared through EntrantManager, except in the last test, which feeds an
 * object of its own.
 */
#include "Net/Socket.h"
#include "RescueWar/RescueWarPanel.h"
#include "RescueWar/RescueWarResponseData.h"
#include "WarWeek/EntrantManager.h"
#include "client/war/ResponseWarTest.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Activity1.pb.h"
#include "proto/KingWarSignUp.pb.h"

namespace {

enum Time : int64_t {  // when phases begin: three of Tuesday's war, and one of Sunday's war
    kSignUp = kMonday + kDaySeconds + 18 * kHour,
    // 3 * kHour / 2 is 5400 whole seconds. As kMonday is midnight in UTC+8, Tuesday's sign-up
    // begins at 18:00, the preparation at 19:30 and the fight at 20:00.
    kPrepare = kSignUp + 3 * kHour / 2,
    kFight = kSignUp + 2 * kHour,
    kSundaySignUp = kMonday + 6 * kDaySeconds + 18 * kHour
};

class RescueWarTest : public ResponseWarTest {
protected:
    RescueWarTest() : ResponseWarTest(kSignUp + 5) {}
    static RescueWarData& war() { return EntrantManager::instance().getRescueWarData(); }
};

}  // namespace

TEST_F(RescueWarTest, LegionIsSignedUpAfterEnoughResponses) {
    // A flag of 2 doesn't count as signed up, although it isn't zero.
    reply<msg::msgs13514>("fight_flag: 2");
    EXPECT_FALSE(war().getFightFlag());
    // The player's own response is recorded at once, but four responses aren't enough. The fifth
    // one below sets the fight flag without a new 13514.
    reply<msg::msgs13515>("times: 4 signupflag: 1");
    EXPECT_TRUE(war().getIsResponse());
    EXPECT_FALSE(war().getFightFlag());
    reply<msg::msgs13515>("times: 5");
    EXPECT_TRUE(war().getFightFlag());
    forgetSent();
    // After a refused response the client asks for the state again and keeps the count of 5 it
    // already had.
    reply<msg::msgs13515>("err_code: 13530");
    EXPECT_SENT("msgc13514", "");
    EXPECT_EQ(war().getCurResponse(), 5);
    // The responses for Tuesday's war don't count for Sunday's war.
    setTime(kSundaySignUp + 5);
    EXPECT_EQ(war().getPlayType(), 4);
    EXPECT_EQ(war().getCurResponse(), 0);
}

TEST_F(RescueWarTest, PanelShowsBestLordsAfterWar) {
    auto& panel = scene().openDialog<RescueWarPanel>();
    EXPECT_EQ(stageOf(panel), "LegionWarResponseNode");
    setTime(kFight + 5);
    reply<msg::msgs13514>("fight_flag: 1");
    EXPECT_EQ(stageOf(panel), "LegionWarFightNode");
    // Legions and lords arrive out of order, so the winner must be found by rank: 江东 has rank 1
    // but comes second.
    reply<msg::msgs13516>(R"(can_fight: 4
        group_list { group_id: 3 group_name: '桃园' rank: 2 } group_list { group_id: 4 group_name: '江东' rank: 1 }
        role_rank_info { type: 5 role_list { id: 8 name: '乙' rank: 2 } role_list { id: 9 name: '甲' rank: 1 }
                         role_list { id: 10 name: '丙' } }
        role_rank_info { type: 4 role_list { id: 9 name: '丁' rank: 1 } })");
    ASSERT_EQ(stageOf(panel), "LegionWarResultNode");
    const Node& result = panel.need("stage.LegionWarResultNode");
    EXPECT_EQ(textOf(result, "winner"), "江东");
    EXPECT_EQ(textOf(result, "legion2.name"), "桃园");
    // Each place shows the leader of another ranking, not the next rank of the same one: 甲 leads
    // type 5 and 丁 leads type 4. The third ranking is missing, so its place is empty.
    EXPECT_EQ(textOf(result, "place1.plate.name"), "甲");
    EXPECT_EQ(textOf(result, "place2.plate.name"), "丁");
    EXPECT_TRUE(isShown(result, "place3.empty"));
    EXPECT_EQ(war().getRoleRankByType(RescueRankType::kTuLu).size(), 2U);  // lords without a rank are left out
}

TEST_F(RescueWarTest, RankPanelRequestsRankingsOfArea) {
    forgetSent();
    auto& panel = scene().openDialog<RescueWarRankPanel>({.dataType = RescueWarRankPanel::DataType::kArea});
    EXPECT_SENT("msgc12057", "");
    EXPECT_FALSE(Socket::instance().isMasked());  // this request doesn't block touches
    wait(0.5f);
    EXPECT_TRUE(isShown(panel, "empty"));
    // The ranking has type 5, which belongs to the second tab, so the first tab stays empty.
    // Server 999 is unknown and gets an empty name instead of an error.
    reply<msg::msgs12057>("rank_list { type: 5 role_list { id: 9 name: '甲' rank: 1 value: 12 server_id: 999 } }");
    EXPECT_TRUE(isShown(panel, "empty"));
    tap(panel, "tab2");
    wait(0.5f);
    EXPECT_FALSE(isShown(panel, "empty"));
    EXPECT_EQ(textOf(panel, "tray.value"), "杀敌数");
    EXPECT_EQ(war().getAreaRoleRankByType(RescueRankType::kTuLu)[0].serverName, "");
}

TEST_F(RescueWarTest, LastWeeksWinnerCountsAsResponded) {
    using State = RescueWarResponseData::State;
    RescueWarResponseData data;
    EXPECT_EQ(data.getResponseState(), State::kUnqualified);
    RescueWarResponses list;
    // The player's legion 3 comes fifth. The group phase takes four legions from this list, so it
    // falls just outside, while the entrant phase takes all five.
    for (const int64_t id : {8, 9, 10, 11, 3}) list.rescuermperor_group_list.push_back({.group_id = id});
    data.handleMsg(list);
    EXPECT_EQ(data.getResponseState(), State::kFree);
    EXPECT_FALSE(data.isHasQuaFight());
    EXPECT_EQ(data.getRankByPhase(EntrantState::kGroup).size(), 4U);
    EXPECT_EQ(data.getRankByPhase(EntrantState::kEntrant).size(), 5U);
    list.signupflag = 1;
    data.handleMsg(list);
    EXPECT_EQ(data.getResponseState(), State::kResponded);
    // signupflag is still 1 from the step before, so this shows that last week's victory takes
    // precedence over a response.
    list.last_week_win_id = 3;
    data.handleMsg(list);
    EXPECT_EQ(data.getResponseState(), State::kLastWinner);
}
