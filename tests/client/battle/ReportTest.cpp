/*
 * Checks how fight reports are stored, announced, marked as read, listed in dialogs and replayed.
 * The fixture observes the report manager and turns its notifications into one text, which take()
 * returns and empties, so a test compares the kind and order of events at once. Reports are built
 * as protobuf text by record() and reach the client through list(), a push or a reply. For a
 * replay, watch() plays both sides: it makes the request and answers it. The tests then end the
 * replay and check which dialog and which scene follow. Clock time matters, because a report
 * counts as running or finished by its end time.
 */
#include "Chat/ChatManager.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Home/MenuScene.h"
#include "LegionWar/LegionScene.h"
#include "Report/ReportDetailPanel.h"
#include "Report/ReportManager.h"
#include "World/WorldScene.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Chat.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Fight.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "proto/RescueMap.pb.h"
#include "support/OtherFight.h"
#include "support/WarTest.h"

// The lists of fight reports (战报) and their replays. The player is lord 100.

namespace {

// Records what the manager tells its observers. The helpers build messages as text, so a test can
// add fields through `more` without a new helper.
class ReportTest : public WarTest, public ReportObserver {
protected:
    // The base class comes first because the manager and the link are used right after it.
    // Clearing the sent messages last lets each test begin with an empty list.
    void SetUp() override {
        WarTest::SetUp();
        reports().addObserver(*this);
        clearSent();
    }
    // The manager is reached through instance() and isn't owned by the test, so the fixture must
    // leave its observers before it is destroyed.
    void TearDown() override {
        reports().removeObserver(*this);
        WarTest::TearDown();
    }
    static ReportManager& reports() { return ReportManager::instance(); }
    static BattleDataManager& battle() { return BattleDataManager::instance(); }
    void clearSent() { link().sent.clear(); }

    // Returns a report of a fight that ended `ago` seconds ago. By default, the player has attacked and won. Lords 7
    // and 8 belong to different legions.
    static std::string record(int id, ReportType type = ReportType::kWorld, const std::string& more = "state: 1",
                              int ago = 100, int attacker = 100, int defender = 200) {
        // The legion is matched by its name in the reserve value. Lords other than 7 and 8 get an
        // empty name, which stands for no legion.
        const auto side = [](int lord) {
            return "{ id: " + std::to_string(lord) + " name: 'lord" + std::to_string(lord) +
                   "' force_num_init: 200 force_num_result: 50 card_list { card_type: 10001 init_pos: 1 force_num: 100"
                   " owner_id: " +
                   std::to_string(lord) + " } reserve_key: 'group_name' reserve_value: '" +
                   (lord == 7   ? "桃园"
                    : lord == 8 ? "江东"
                                : "") +
                   "' } ";
        };
        // A fight lasts 60 seconds. A negative `ago` puts its end into the future: with -20 it
        // began 40 seconds ago and ends in 20. The text starts at the brace, so the caller must
        // write the field name before it. If `more` is empty, the report has no state.
        return "{ id: " + std::to_string(id) + " type: " + std::to_string(static_cast<int>(type)) +
               " start_time: " + std::to_string(now() - ago - 60) + " end_time: " + std::to_string(now() - ago) +
               " attack " + side(attacker) + " defence " + side(defender) + more + " } ";
    }
    void list(const std::string& records) { push<msg::msgs10301>("report_list { " + records + " }"); }
    static std::string idsOf(const ReportManager::Reports& list) {
        // Each id is followed by a space, also the last one, so two reports give "2 1 " and an
        // empty list gives "".
        std::string ids;
        for (const Report* report : list) ids += std::to_string(report->getId()) + " ";
        return ids;
    }
    // Returns the notifications of the manager since the last call.
    std::string take() { return std::exchange(m_told, {}); }
    void onAddReport(const Report& report) override { tell("add", report.getId()); }
    void onNewReport(const Report& report) override { tell("new", report.getId()); }
    void onFightEnded(const Report& report) override { tell("ended", report.getId()); }
    void onReportReaded(int64_t id) override { tell("read", id); }
    // The ids are noted one by one in the order received, so a test can check how the manager
    // sorted them.
    void onGetArenaBattleReport(const std::vector<int64_t>& ids) override {
        for (const int64_t id : ids) tell("arena", id);
    }

    // Requests a report and opens its replay.
    void watch(int id, ReportType type, const std::string& more = "state: 1") {
        // Older messages are dropped first, so that the check finds this request. The reply must
        // carry the requested id, or the replay doesn't open. The second clearing hides what was
        // sent while the replay opened. A failed ASSERT leaves only this helper; the calling test
        // goes on.
        clearSent();
        reports().onGetReportDetailRequest(id);
        EXPECT_SENT("msgc10302", "report_id: " + std::to_string(id));
        reply<msg::msgs10302>("report " + record(id, type, more));
        wait(2);
        ASSERT_TRUE(battle().isInBattle());
        clearSent();
    }
    // The reply has to arrive between the two waits, after the way home has begun and before the
    // scene is checked.
    void goHome() {
        wait(0.5f);
        reply<msg::msgs11900>();
        wait(1);
    }

private:
    void tell(const char* what, int64_t id) { m_told += std::string(what) + " " + std::to_string(id) + ", "; }
    std::string m_told;
};

}  // namespace

TEST_F(ReportTest, ReportsAreStoredUntilNextListArrives) {
    // Report 1 is finished, while report 2 still runs for 20 seconds and makes city 5 a place of
    // fighting. The list puts the later fight first.
    list("report_list " + record(1) + "report_list " + record(2, ReportType::kWorld, "state: 2 city_id: 5", -20));
    EXPECT_EQ(take(), "add 1, add 2, ");
    EXPECT_EQ(idsOf(reports().getReportList()), "2 1 ");
    EXPECT_EQ(idsOf(reports().getReportInFighting()), "2 ");
    EXPECT_EQ(idsOf(reports().getReportEnded()), "1 ");
    EXPECT_TRUE(reports().isCityInFighting(5));
    // Known reports are announced as new, but their content doesn't change.
    push<msg::msgs10303>("report_list " + record(1, ReportType::kWorld, "state: 3") + "report_list " + record(3));
    EXPECT_EQ(take(), "new 1, add 3, new 3, ");
    EXPECT_TRUE(reports().getReport(1)->isAttackerVictory());

    // This report arrives outside the normal list. The next list removes the reports 1 to 3 from
    // the store, but number 9 can still be found by its id.
    push<msg::msgs14022>("city_id: 2 fight_list { report_id: 9 }");
    list("report_list " + record(4));
    EXPECT_EQ(idsOf(reports().getReportList()), "4 ");
    EXPECT_TRUE(reports().getReportInCity(5).empty());
    EXPECT_EQ(reports().getReport(9)->getType(), ReportType::kRescue);
    take();
    // Report 2 ends after 20 seconds, so its end is announced after 23. Nothing may come at 22
    // seconds; at 25 it must have come.
    wait(22);
    EXPECT_EQ(take(), "");
    // For the client, a fight ends three seconds after the end time in its report. The client announces the end
    // although the report is no longer stored.
    wait(3);
    EXPECT_EQ(take(), "ended 2, ");

    // Arena reports come in groups, and an empty group in between must do no harm. They are added
    // in the order of the message, but the ids are passed on with the later fight first: 6 ended
    // 100 seconds ago, 5 ended 300 seconds ago.
    reply<msg::msgs12210>("report_list { report_list " + record(5, ReportType::kArena, "", 300) +
                          "} report_list {} report_list { report_list " + record(6, ReportType::kArena) + "}");
    EXPECT_EQ(take(), "add 5, add 6, arena 6, arena 5, ");
}

TEST_F(ReportTest, OnlyOwnFinishedFightsCountAsUnread) {
    // None of these four counts: two are of the arena and the peak contest, the third is still
    // running, and the fourth is a fight between other lords.
    list("report_list " + record(1, ReportType::kArena) + "report_list " + record(2, ReportType::kPeakContest) +
         "report_list " + record(3, ReportType::kWorld, "", -20) + "report_list " +
         record(4, ReportType::kWorld, "", 100, 7, 8));
    EXPECT_FALSE(reports().hasNoRead());
    // Here the player is the defender, which counts as his own fight, too.
    list("report_list " + record(5, ReportType::kWorld, "", 100, 7, 100));
    EXPECT_TRUE(reports().hasNoRead());
    take();
    // The second call changes nothing and must not notify the observers again.
    for (int i = 0; i < 2; ++i) reports().setIsRead(5);
    EXPECT_EQ(take(), "read 5, ");
    EXPECT_FALSE(reports().hasNoRead());
    EXPECT_EQ(Files::loadRecord("ReportReaded"), nlohmann::json({{"5", true}}));
    // This message deletes the reports together with their read marks, also those in the saved
    // record. Otherwise the mark for 5 would outlive its report.
    push<msg::msgs11207>();
    EXPECT_FALSE(reports().isRead(5));
    EXPECT_EQ(reports().getReport(5), nullptr);
    EXPECT_TRUE(Files::loadRecord("ReportReaded").empty());
}

TEST_F(ReportTest, ResultIsShownFromPlayersSide) {
    // State 1 is a victory of the attacker; the states 2, 3 and 4 count for the defender. In a
    // fight between other lords, as in the last two cases, the result is that of the attacker.
    const struct {
        int state, attacker, defender;
        bool isWon;
    } cases[] = {{1, 100, 7, true}, {2, 100, 7, false}, {3, 100, 7, false}, {1, 7, 100, false},
                 {3, 7, 100, true}, {4, 7, 100, true},  {1, 7, 8, true},    {2, 7, 8, false}};
    int id = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(++id);
        list("report_list " + record(id, ReportType::kLegion, "city_id: 3 state: " + std::to_string(c.state), 0,
                                     c.attacker, c.defender));
        const Report& report = *reports().getReport(id);
        EXPECT_EQ(report.isWon(), c.isWon);
        EXPECT_EQ(report.isMy(), c.attacker == 100 || c.defender == 100);
        EXPECT_EQ(report.getPlace(), war().getCityName(3));  // the city of the legion war, not city 3 of the world map
    }
}

TEST_F(ReportTest, ResultOfLegionMemberIsShownFromHisSide) {
    // The player now belongs to 江东, the legion of lord 8, so fights of lord 8 are judged from his
    // side.
    reply<msg::msgs12102>("group_info { group_id: 3 group_name: '江东' }");
    // In the fifth case no member takes part, so the attacker's victory counts as won. In the last
    // case a member attacks the player himself: the player's own side goes first, and the result
    // is a defeat although the member has won.
    const struct {
        int state, attacker, defender;
        bool isWon;
    } cases[] = {{1, 7, 8, false}, {2, 7, 8, true}, {1, 8, 7, true},
                 {2, 8, 7, false}, {1, 7, 9, true}, {1, 8, 100, false}};
    int id = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(++id);
        list("report_list " +
             record(id, ReportType::kWorld, "state: " + std::to_string(c.state), 100, c.attacker, c.defender));
        EXPECT_EQ(reports().getReport(id)->isWon(), c.isWon);
    }
}

// The dialog describes the result from the attacker's view.
TEST_F(ReportTest, SiegeResultSaysWhetherCityWasHeld) {
    for (const bool isHeld : {false, true}) {
        SCOPED_TRACE(isHeld);
        // Both passes use id 1 with different states. This works because a new list replaces the
        // stored report, while msgs10303 would leave a known one as it is.
        list("report_list " + record(1, ReportType::kLegion, isHeld ? "city_id: 3 state: 2" : "city_id: 3 state: 1"));
        Dialog& end = *scene().openDialog("Map.LegionBattleEndPanel", {{"reportId", 1}});
        EXPECT_EQ(isShown(end, "lost"), isHeld);
        const std::string city = war().getCityName(3);
        EXPECT_EQ(textOf(end, "place.text"), isHeld ? "攻方不敌" + city + "守军" : "攻方击败" + city + "一支守军");
        end.close();
        wait(1);
    }
}

TEST_F(ReportTest, ReplayOpensOnlyForRequestedReport) {
    list("report_list " + record(1));
    const Scene* before = &scene();
    reply<msg::msgs10302>("report " + record(1));  // the client hasn't requested this report
    // Now report 1 is awaited, so a reply with report 2 must be ignored as well.
    reports().onGetReportDetailRequest(1);
    reply<msg::msgs10302>("report " + record(2));
    wait(1);
    EXPECT_EQ(&scene(), before);
    // The error ends the request. That is why the correct report, which follows below, no longer
    // opens a replay.
    reply<msg::msgs10302>("err_code: 10301");
    EXPECT_EQ(tips(), std::vector<std::string>{"战报已经过期"});
    reply<msg::msgs10302>("report " + record(1));
    wait(1);
    EXPECT_EQ(&scene(), before);
}

TEST_F(ReportTest, ReplayOfLegionWarReturnsToItsMap) {
    list("report_list " + record(1, ReportType::kLegion));
    watch(1, ReportType::kLegion);
    // The result dialog and the way back must therefore not depend on the stored report.
    push<msg::msgs11207>();  // deletes all reports during the replay
    clearSent();
    battle().exitBattle();
    wait(1);
    Dialog* end = scene().getDialog("LegionBattleEndPanel");
    ASSERT_NE(end, nullptr);
    EXPECT_TRUE(isShown(*end, "won"));
    EXPECT_FALSE(isShown(*end, "draw"));
    // A tap beside the dialog closes it. Only then is the map of the legion war requested, and the
    // scene changes after it has loaded.
    tapAt({20, 20});
    EXPECT_SENT("msgc13000", "");
    load();
    wait(2);
    EXPECT_NE(dynamic_cast<LegionScene*>(&scene()), nullptr);
}

// Before the replay, the stored report of a fight in the rescue war contains only the id and the type.
TEST_F(ReportTest, DrawInRescueWarIsShownAsDraw) {
    push<msg::msgs14022>("city_id: 2 fight_list { report_id: 9 }");
    // The state arrives only with the detailed report, so the dialog must take the result from
    // there. From the stored one it couldn't know about the draw.
    reports().onGetRescueDetailReportRequest(9);
    reply<msg::msgs14030>("report " + record(9, ReportType::kRescue, "state: 3"));
    wait(2);
    battle().exitBattle();
    wait(1);
    Dialog* end = scene().getDialog("RescuBattleEndPanel");
    ASSERT_NE(end, nullptr);
    EXPECT_TRUE(isShown(*end, "draw"));
    EXPECT_FALSE(isShown(*end, "won"));
}

TEST_F(ReportTest, PlayerEliminatedDuringReplayReturnsHomeWithMessage) {
    watch(1, ReportType::kLegion);  // the report isn't in any list
    push<msg::msgs13024>("group_id: 7 rank: 3 name: '桃园'");
    battle().exitBattle(true);
    // The name of a message has nine characters. The usual way back would request the map with
    // msgc13000, but an eliminated player must not return to it.
    EXPECT_NE(nextSent().substr(0, 9), "msgc13000");
    goHome();
    EXPECT_EQ(scene().getName(), "MenuScene");
    EXPECT_NE(scene().getDialog("LegionExitMapPanel"), nullptr);
}

TEST_F(ReportTest, ResultDialogDependsOnKindOfFight) {
    // State 3 isn't a victory for the attacker, so the arena shows the dialog for a defeat.
    watch(1, ReportType::kArena, "state: 3");
    battle().exitBattle();
    EXPECT_NE(scene().getDialog<StageFailedPanel>(), nullptr);
    wait(1);
    tapAt({20, 20});
    goHome();
    EXPECT_EQ(scene().getName(), "MenuScene");

    // The default state 1 leads to the other dialog. It is left open here, and the next replay
    // starts over it.
    watch(2, ReportType::kArena);
    battle().exitBattle();
    EXPECT_NE(scene().getDialog<StageVictoryPanel>(), nullptr);
    // When a fight of another feature ends, no result of a report may appear.
    watch(3, ReportType::kArena);
    endOtherFight();
    EXPECT_TRUE(scene().getAllDialogs().empty());
    watch(4, ReportType::kPeakContest);
    battle().exitBattle();
    EXPECT_NE(scene().getDialog("PeakContestReportEndPanel"), nullptr);
    wait(1);
    tapAt({20, 20});
    goHome();
    EXPECT_EQ(scene().getName(), "MenuScene");
    watch(5, ReportType::kWorld);
    battle().exitBattle();
    EXPECT_NE(scene().getDialog("BattleEndPanel"), nullptr);
    wait(1);
    tapAt({20, 20});
    goHome();
    EXPECT_EQ(scene().getName(), "MenuScene");
}

// During the replay, another army begins a fight for the town. The dialog with the result must wait until that fight
// has been shown, too.
TEST_F(ReportTest, SiegeResultFollowsLastFightForTown) {
    // The text ends before the number of the report, which each push adds together with the
    // closing brace.
    const std::string town = "city_id: 12 fighting_state: 1 report_id: ";
    push<msg::msgs11100>("city_list { " + town + "1 }");
    watch(1, ReportType::kWorld, "state: 1 city_id: 12");
    // Fight 2 becomes known while replay 1 is running. The client must request its report by
    // itself, as the test doesn't call the manager for it.
    push<msg::msgs11118>("city { " + town + "2 }");
    wait(4);
    EXPECT_SENT("msgc10302", "report_id: 2");
    // Without a fighting state the town is at peace again, so no third fight has to be awaited
    // after this one.
    push<msg::msgs11118>("city { city_id: 12 }");
    reply<msg::msgs10302>("report " + record(2, ReportType::kWorld, "state: 2 city_id: 12"));
    // A fight made by record() lasts 60 seconds, so 65 are enough to see it to its end.
    wait(65);
    ASSERT_NE(scene().getDialog("BattleEndPanel"), nullptr);
    tapAt({20, 20});
    goHome();
    EXPECT_EQ(scene().getName(), "MenuScene");
}

TEST_F(ReportTest, ReplayOfEmperorWarReturnsToCityOnMap) {
    // From here on the player is lord 1, not 100. His main city is 5, while the report names city
    // 40, so the last check can tell the two apart.
    push<msg::msgs10200>("id: 1 map_id: 9 map_type: 100");
    watch(1, ReportType::kEmperor, "state: 1 city_id: 40");
    battle().exitBattle(true);
    wait(0.5f);
    // The map can be shown only with its cities, which arrive after the replay has been left.
    push<msg::msgs11100>("role_list { id: 1 main_city: 5 city_list: 5 } city_list { city_id: 5 owner_id: 1 }");
    wait(3);
    const auto* map = dynamic_cast<const WorldScene*>(&scene());
    ASSERT_NE(map, nullptr);
    // The positions are ratios of the map, so the view may miss the city by less than one
    // hundredth.
    EXPECT_LT(Vec::getDistance(map->getViewportCenterRatio(), map->getPositionRatio(40)), 0.01f);
}

TEST_F(ReportTest, LegionWarReportsListCitiesAndTheirFights) {
    Dialog& book = *scene().openDialog("Map.LegionBattleReportPanel");
    EXPECT_SENT("msgc13026", "");
    tap(book, "close");  // the dialog can be closed before the reply arrives
    wait(1);
    Dialog& again = *scene().openDialog("Map.LegionBattleReportPanel");
    // Opening the dialog again may send a request of its own, which would disturb the check of
    // msgc10305 below.
    clearSent();
    reply<msg::msgs13026>(
        "report_list { city_id: 3 start_time: 1700000000 origin_group: '江东' now_group: '桃园' count: 2"
        " report_list " +
        record(1, ReportType::kLegion) + " report_list " + record(2, ReportType::kLegion, "state: 2", 0, 7, 8) +
        " } report_list { city_id: 4 report_list " + record(3, ReportType::kLegion, "", 0, 7, 8) + " }");
    wait(1);
    EXPECT_EQ(textOf(again, "list.updateItem1.now"), "桃园");
    EXPECT_EQ(textOf(again, "list.updateItem1.address"), "战斗地点:" + war().getCityName(3));
    EXPECT_TRUE(isShown(again, "list.updateItem2"));
    // City 4 has only a fight between the lords 7 and 8, so the filter hides it. City 3 stays
    // because the player took part in report 1.
    tap(again, "own");
    EXPECT_FALSE(isShown(again, "list.updateItem2"));
    tap(again, "list.updateItem1.look");
    wait(1);
    // The second dialog has its own filter and begins with both fights of the city, although the
    // first one is still filtered.
    Dialog& fights = needDialog("LegionLittleReportPanel");
    EXPECT_TRUE(isShown(fights, "list.updateItem2"));
    tap(fights, "own");
    EXPECT_FALSE(isShown(fights, "list.updateItem2"));
    tap(fights, "list.updateItem1.videotape");
    EXPECT_SENT("msgc10305", "report_id: 1");
    // The request alone must not hide this node; it is still shown before a reply arrives.
    EXPECT_TRUE(isShown(fights, "list.updateItem1.weidu"));
}

TEST_F(ReportTest, ReportRowOpensDetailsOnlyWhileReportIsStored) {
    // Only report 2 fits the dialog: number 1 belongs to other lords and number 3 is still
    // running. The row shows the opponent's name, not the player's.
    list("report_list " + record(1, ReportType::kWorld, "", 100, 7, 8) + "report_list " + record(2) + "report_list " +
         record(3, ReportType::kWorld, "", -20));
    Dialog& panel = *scene().openDialog("Report.ReportPanel");
    wait(1);
    EXPECT_EQ(textOf(panel, "ScrollView.updateItem1.name"), "lord200");
    EXPECT_EQ(panel.find("ScrollView.updateItem2"), nullptr);  // the list contains only finished fights of the player
    tap(panel, "ScrollView.updateItem1.bg");
    EXPECT_TRUE(reports().isRead(2));
    auto* detail = scene().getDialog<ReportDetailPanel>();
    ASSERT_NE(detail, nullptr);
    wait(0.5f);
    tap(*detail, "queding");
    wait(0.5f);
    // The row stays on the screen after its report has been deleted. A tap must look the report up
    // again and show a message if it is gone.
    push<msg::msgs11207>();
    tap(panel, "ScrollView.updateItem1.bg");
    EXPECT_EQ(scene().getDialog<ReportDetailPanel>(), nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"战报已经过期"});
}

TEST_F(ReportTest, ArenaReportsAreSplitIntoAttacksAndDefences) {
    list("report_list " + record(1, ReportType::kArena) + "report_list " +
         record(2, ReportType::kArena, "", 100, 7, 100) + "report_list " +
         record(3, ReportType::kArena, "", 100, 7, 8));
    // The rows follow the order of the given ids, so row 3 shows report 1, in which the player
    // attacks.
    Dialog& fights = *scene().openDialog("Report.ArenaReportPanel", {{"reportList", {3, 2, 1}}});
    const auto row = [](int index) { return "ScrollView.updateItem" + std::to_string(index); };
    wait(1);
    EXPECT_EQ(textOf(fights, row(3) + ".attacker.actionname"), "lord100");
    // This tab keeps only the fights in which the player defends, which is report 2 alone.
    tap(fights, "tab3");
    wait(0.5f);
    EXPECT_EQ(textOf(fights, row(1) + ".defence.name"), "lord100");
    EXPECT_FALSE(isShown(fights, row(2)));
    tap(fights, row(1) + ".weidu");
    EXPECT_FALSE(isShown(fights, row(1) + ".weidu"));
    // Drops the notification for report 2. The button then marks just the two reports that are
    // still unread.
    take();
    tap(fights, "changbutton");
    EXPECT_EQ(take(), "read 3, read 1, ");  // also the reports on the other tabs
}

TEST_F(ReportTest, SiegeLogShowsRowForEachFormation) {
    push<msg::msgs13002>("city_list { city_id: 6 build_type: 4 group_id: 8 state: 1 level: 1 }");
    Dialog& log = *scene().openDialog("Map.LegionBattleLogPanel", {{"city", 6}});
    EXPECT_SENT("msgc13022", "city_id: 6");
    // Both troops have state 4 and differ only in their hit points. The second has no hp field,
    // which reads as 0 and means that the troop has fallen.
    const std::string troop = "{ role_info { name: 'a' } troop { state: 4 card_list { hp: 30 max_hp: 90 } } } ";
    const std::string fallen = "{ role_info { name: 'b' } troop { state: 4 card_list { max_hp: 90 } } } ";
    reply<msg::msgs13022>("city_id: 6 attack_troop_list " + troop + "attack_troop_list " + fallen +
                          "guard_troop_list { troop { state: 2 } }");
    wait(1);
    EXPECT_EQ(textOf(log, "counter.attacking"), "1") << "only troops that still have soldiers";
    EXPECT_EQ(textOf(log, "attackers.updateItem1.hp"), "30/90");
    EXPECT_EQ(textOf(log, "attackers.updateItem2.fighting"), "已阵亡");
    EXPECT_TRUE(isShown(log, "guards.updateItem1.defending"));
    // A reply replaces both sides. The fallen troop moves up to row 1, and the row of the guards
    // disappears because the reply names none.
    reply<msg::msgs13022>("city_id: 6 attack_troop_list " + fallen);
    wait(0.5f);
    EXPECT_EQ(textOf(log, "attackers.updateItem1.name"), "b");
    EXPECT_FALSE(isShown(log, "attackers.updateItem2"));
    EXPECT_FALSE(isShown(log, "guards.updateItem1"));

    // Without its state the city is no longer contested, so the button shows a message instead of
    // sending a request.
    push<msg::msgs13002>("city_list { city_id: 6 build_type: 4 group_id: 8 level: 1 }");
    tap(log, "refresh");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"该城池已经停止战斗"});
}

TEST_F(ReportTest, SharedReportOpensForOtherPlayers) {
    GamePlayer::instance().setLevel(40);
    reports().onGetBattleSimpleReportRequest(1);
    EXPECT_SENT("msgc10304", "report_id: 1");
    // The report isn't in any list of this client. The reply alone must be enough to open the
    // details and, from there, to request the replay.
    reply<msg::msgs10304>("report_list " + record(1, ReportType::kArena));
    wait(1);
    auto* detail = scene().getDialog<ReportDetailPanel>();
    ASSERT_NE(detail, nullptr);
    EXPECT_EQ(textOf(*detail, "actionaddress"), "竞技场");
    tap(*detail, "playback");
    EXPECT_SENT("msgc10302", "report_id: 1");
}

TEST_F(ReportTest, ReportCanBeSharedOnlyAfterPause) {
    reports().share(1);
    ASSERT_EQ(tips().size(), 1u);  // the player's level is too low for the chat
    GamePlayer::instance().setLevel(40);
    push<msg::msgs11200>("rank_level: 9");
    clearSent();
    wait(2);
    // Goes through one whole attempt. The waits give the question time to appear and to close
    // before the next step.
    const auto answer = [this](const char* button) {
        reports().share(1);
        wait(0.5f);
        Dialog* question = scene().getDialog("ConfirmPanel");
        ASSERT_NE(question, nullptr);
        tap(*question, button);
        wait(0.5f);
    };
    // Cancelling must not start the pause, or the next attempt would find no question.
    answer("cancel");
    EXPECT_NOTHING_SENT();
    answer("ok");
    // The content is the id of the report as text. Sharing also marks the report as read.
    EXPECT_SENT("msgc10803", "channel: 2 type: 4 content: \"1\" role_id: 0");
    EXPECT_TRUE(reports().isRead(1));
    reply<msg::msgs10803>();
    wait(1);
    reports().share(1);
    EXPECT_EQ(scene().getDialog("ConfirmPanel"), nullptr);
    // Reading the tips doesn't clear them, as the next line reads the same one. The tip about the
    // level must be gone by now.
    ASSERT_EQ(tips().size(), 1u);
    EXPECT_TRUE(tips().front().ends_with("秒后才能再次分享"));
    // Six seconds after the reply the pause is over, and the question appears again.
    wait(5);
    answer("ok");
    EXPECT_EQ(nextSent().substr(0, 9), "msgc10803");
}
