/*
 * Opens the palace dialog in a simulated client, feeds it server messages and checks the shown
 * texts, the sent requests and the tips. The fixture prepares a list of two servers, and openHall
 * opens the hall tab and answers its request with the given winners, so that a test can start at
 * once with taps. The tests also cover how areas are built from the server list, the throne tab,
 * and a hall that is locked by the server's age.
 */
#include "Palace/RescuePalaceManager.h"
#include "WarWeek/CompetitionArea.h"
#include "client/legion/FamilyTest.h"
#include "proto/Activity1.pb.h"
#include "proto/Login.pb.h"
#include "proto/OfficialPosition.pb.h"
#include "proto/Rank.pb.h"

namespace {

// The player is on server 1003.
class PalaceTest : public FamilyTest {
protected:
    void SetUp() override {
        FamilyTest::SetUp();
        push<msg::msgs10000>(
            "server_list { id: 1003 name: '虎牢关' groupid: 1 } server_list { id: 1001 name: '官渡' groupid: 1 }");
        push<msg::msgs10008>();
        // The set-up itself can cause requests. They are dropped here, so that EXPECT_SENT in a
        // test compares with what the dialog sends.
        forgetSent();
    }
    static std::string leader(int type, int server, int likes, int left) {
        // The trailing space lets callers join several entries. The winner always has role id 7,
        // so entries differ only in type, server, likes and remaining likes.
        return "rank_list { type: " + std::to_string(type) + " support_value: " + std::to_string(likes) +
               " left_support_times: " + std::to_string(left) +
               " top_role { id: 7 name: '关羽' server_id: " + std::to_string(server) + " } } ";
    }
    Dialog& openHall(const std::string& leaders) {
        // The winners are requested on opening, but msgc14502 is expected only after the reply and
        // the wait. A test that uses this helper starts with both requests already checked.
        Dialog& palace = *scene().openDialog("Palace.PalacePanel", {{"tab", "tep2"}});
        EXPECT_SENT("msgc12058", "");
        reply<msg::msgs12058>(leaders);
        wait(0.5f);
        EXPECT_SENT("msgc14502", "");  // for the red dot of the hall of honour
        return palace;
    }
    static constexpr const char* kHall = "RescuePalacePanel.";
};

}  // namespace

TEST_F(PalaceTest, AreasContainOnlyExistingServers) {
    const auto area = CompetitionArea::getCompetitionAreaInfo();
    ASSERT_TRUE(area);
    EXPECT_EQ(area->id, 1);
    EXPECT_EQ(area->serverList.size(), 2U);
    EXPECT_EQ(CompetitionArea::getMyAreaLine(), "本赛区：D1区-D2区");
    // Area 10 exists without servers and gives an empty list, while 11 gives no area at all.
    // Callers must check the result before they use it.
    EXPECT_TRUE(CompetitionArea::getCompetitionAreaInfo(10)->serverList.empty());
    EXPECT_FALSE(CompetitionArea::getCompetitionAreaInfo(11));

    // The new list lacks the player's server 1003, so the player has no area: the id is 0 and the
    // line says that there is none.
    push<msg::msgs10000>("server_list { id: 1051 }");
    push<msg::msgs10008>();
    EXPECT_EQ(CompetitionArea::getMyAreaId(), 0);
    EXPECT_EQ(CompetitionArea::getMyAreaLine(), "本赛区：暂无");
}

// Players can like only the winners of their own server. The likes open boxes for all players of this server.
TEST_F(PalaceTest, LikesOpenBoxOnce) {
    const std::string hall = kHall;
    // Type 4 belongs to winer2 and type 5 to winer1. No entry is given for winer3, which therefore
    // shows its `noone` node. With 49 likes, the first box lacks one like to reach 50.
    Dialog& palace = openHall(leader(4, 1003, 49, 1) + leader(5, 1002, 900, 1) + "reward_list: 501");
    EXPECT_FALSE(RescuePalaceManager::instance().isRedDot())
        << "one like is missing, and the other winner is from another server";
    EXPECT_TRUE(isShown(palace, hall + "winer2.xin") && !isShown(palace, hall + "winer1.xin"));
    EXPECT_TRUE(isShown(palace, hall + "winer1.icon") && !isShown(palace, hall + "box1"));
    EXPECT_TRUE(isShown(palace, hall + "winer3.noone") && !isShown(palace, hall + "winer3.icon"));

    tap(palace, hall + "winer2.xin");
    EXPECT_SENT("msgc12059", "type: 4");
    reply<msg::msgs12059>("type: 4 support_value: 50");
    EXPECT_EQ(textOf(palace, hall + "box2.num"), "50");
    EXPECT_TRUE(RescuePalaceManager::instance().isRedDot());
    // The reply contained the new total but no remaining likes. The client has counted down from 1
    // to 0 itself, so the second tap gives a tip and sends nothing.
    tap(palace, hall + "winer2.xin");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"今日点赞次数已用完，请明天再来！"});

    tap(palace, hall + "box2");
    auto* boxes = scene().getDialog("RescuePalaceBoxPanel");
    ASSERT_TRUE(boxes);
    EXPECT_EQ(textOf(*boxes, "title"), "纵横天下礼包");
    tap(*boxes, "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12060", "type: 4 reward_id: 401");
    reply<msg::msgs12060>("type: 4 reward_id: 401");
    EXPECT_FALSE(RescuePalaceManager::instance().isRedDot());
    // The box for 50 likes was in node 0 before it was opened. The reply moves it to node 2,
    // behind the boxes that are still closed.
    EXPECT_EQ(textOf(*boxes, "scrollView.scrollNode2.numbercishu"), "50次") << "opened boxes come last";
}

TEST_F(PalaceTest, WinnerOpensHisInformation) {
    // This winner is from server 1002. The player can't like him, but can still look at his
    // information.
    tap(openHall(leader(5, 1002, 900, 1)), std::string(kHall) + "winer1.icon");
    EXPECT_SENT("msgc10907", "role_id: 7");
}

TEST_F(PalaceTest, ThroneShowsEmperorAndHighestLords) {
    // Without the `tab` argument the dialog starts with the throne. It still requests the winners
    // of the hall, besides the ranking of the player's own server.
    Dialog& palace = *scene().openDialog("Palace.PalacePanel");
    EXPECT_EQ(textOf(palace, "ThronePanel.name"), "皇位空悬");
    EXPECT_SENT("msgc12058", "");
    EXPECT_SENT("msgc11600", "start_index: 1 end_index: 30 server_id: 1003 type: 1");
    reply<msg::msgs11600>("type: 1 start_index: 1 server_id: 1003 rank_list { role_name: '曹操' }");
    push<msg::msgs13300>(
        "emperor_info { role_id: 8 name: '刘备' time: 5 group_name: '桃园' contry_code_info { country_code: '汉' } }"
        "member_list { id: 1 role_id: 8 name: '刘备' }");
    wait(0.5f);
    EXPECT_EQ(textOf(palace, "ThronePanel.name"), "刘备");
    EXPECT_EQ(textOf(palace, "ThronePanel.country1"), "汉");
    EXPECT_EQ(textOf(palace, "ThronePanel.scrollView.updateItem1.name"), "曹操");
}

TEST_F(PalaceTest, LockedHallOpensThroneInstead) {
    constexpr int64_t kOpening = 1700000000;
    GamePlayer::instance().setOpenServerTime(kOpening);
    // The message has milliseconds, but the opening time is in seconds, hence the factor 1000. The
    // first time is one day before the opening, and the later one is 60 days after it.
    push<msg::msgs10202>("cur_time: " + std::to_string((kOpening - 86400) * 1000));
    Dialog& palace = *scene().openDialog("Palace.PalacePanel", {{"tab", "tep2"}});
    ASSERT_EQ(tips().size(), 1U);
    EXPECT_TRUE(isShown(palace, "ThronePanel") && isShown(palace, "tep2.suo"));
    // The locked hall isn't merely hidden: its panel doesn't exist in the dialog.
    EXPECT_FALSE(palace.find("RescuePalacePanel"));
    push<msg::msgs10202>("cur_time: " + std::to_string((kOpening + 60 * 86400) * 1000));
    EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    EXPECT_FALSE(isShown(palace, "tep2.suo")) << "the hall has opened while the dialog was open";
}
