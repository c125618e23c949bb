/*
 * Checks how the results of peak arena challenges reach the screen: as lists of fights, as panels
 * for victory and defeat, as reports, as a ranking and at the end of a replay. The fixture's
 * helpers build protobuf texts from a few numbers, and a test passes them to a dialog as
 * parameters or sends them as a server reply. PeakContestManager and ReportManager are singletons
 * that hold ranks and single fights between the steps. In a fight, state 1 is a victory of the
 * attacker, 2 one of the defender, and 3 a draw, which counts for the defender.
 */
#include <google/protobuf/text_format.h>

#include "Home/MenuScene.h"
#include "LineUp/PeakContestTeamRow.h"
#include "PeakArena/PeakContestLookInfoPanel.h"
#include "PeakArena/PeakContestReportPanel.h"
#include "PeakArena/PeakContestResultPanels.h"
#include "Report/ReportManager.h"
#include "platform/Widgets.h"
#include "proto/Fight.pb.h"
#include "proto/Map.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

// Results of challenges in the peak arena, and its ranking. The player has the id 100.

namespace {

using google::protobuf::TextFormat;
using Strings = std::vector<std::string>;

class PeakChallengeTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 100 name: 'me' level: 60");
        clearSent();
    }
    void clearSent() { link().sent.clear(); }

    // EXPECT_TRUE is used because ASSERT_TRUE can't stand in a function that returns a value. A
    // wrong text therefore fails the test, but the caller still gets a message, perhaps an
    // incomplete one.
    template <class M>
    static M parse(const std::string& text) {
        M message;
        EXPECT_TRUE(TextFormat::ParseFromString(text, &message)) << text;
        return message;
    }
    // The player is the attacker here, with 50 of 200 men left. The cards go inside the attack
    // block, so only his side can have a line-up.
    static std::string fight(int id, int state, const std::string& cards = {}) {
        return "id: " + std::to_string(id) + " type: 4 state: " + std::to_string(state) +
               " attack { id: 100 name: 'me' force_num_init: 200 force_num_result: 50 " + cards +
               " } defence { id: 200 name: 'foe' level: 7 }";
    }
    // A challenge whose fights have the ids 1, 2 and so on, and these results.
    static std::string challenge(const std::vector<int>& states, int rise, int attacker = 100, int defender = 200) {
        // The two ids set only the players of the challenge as a whole. The fights inside come
        // from fight() and keep 100 as attacker and 200 as defender.
        std::string text = "attack_player { role_id: " + std::to_string(attacker) +
                           " } defence_player { role_id: " + std::to_string(defender) +
                           " group_name: '桃园' } up_rank_num: " + std::to_string(rise);
        // The result is the number of fights that the attacker has won. The states {1, 2, 1} give
        // the ids 1 to 3 and res: 2.
        int id = 0, won = 0;
        for (const int state : states) {
            text += " report_list { " + fight(++id, state) + " }";
            won += state == 1;
        }
        return text + " res: " + std::to_string(won);
    }
    static std::string row(int number) { return "list.updateItem" + std::to_string(number); }
};

}  // namespace

TEST_F(PeakChallengeTest, ListOfFightsShowsBothLineUps) {
    // The second card is the beast and 77 is the unknown hero. The beast uses up no slot, so 77
    // leaves slot 2 at 0, 10002 stands in slot 3, and slot 4 is 0 because no card is left.
    const std::string cards =
        "card_list { card_type: 10001 star_level: 15 } card_list { card_type: 1 fight_card_type: 1 }"
        "card_list { card_type: 77 } card_list { card_type: 10002 }";
    auto& panel = scene().openDialog<PeakContestBattleInfoPanel>(
        {.reports = {parse<msg::MSGReportSimple>(fight(1, 3, cards)), parse<msg::MSGReportSimple>(fight(2, 1))}});
    wait(1);
    // The first fight is a draw and goes to the defender, the second goes to the attacker.
    EXPECT_EQ(textOf(panel, "score"), "1 : 1");
    EXPECT_EQ(textOf(panel, row(2) + ".title"), "第二场");
    EXPECT_EQ(textOf(panel, row(1) + ".attacker.men"), "50/200");
    // In a draw, the defender wins.
    EXPECT_TRUE(isShown(panel, row(1) + ".defence.victory"));
    EXPECT_TRUE(isShown(panel, row(1) + ".attacker.defeat"));
    // The beast isn't shown in the line-up, and an unknown hero leaves his place empty.
    const auto& heroes = panel.need<PeakContestTeamRow>(row(1) + ".attacker.troop.heroes");
    std::vector<int> ids;
    for (int slot = 1; slot <= 4; ++slot) ids.push_back(heroes.getSlot(slot).getModel().heroId);
    EXPECT_EQ(ids, (std::vector{10001, 0, 10002, 0}));

    // Starting a replay asks the server for the whole fight and also marks the report as read.
    tap(panel, row(2) + ".replay");
    EXPECT_SENT("msgc10302", "report_id: 2");
    EXPECT_TRUE(ReportManager::instance().isRead(2));
}

TEST_F(PeakChallengeTest, ClimbedPlacesAreShownAfterVictory) {
    const std::string kWon = "rank: 80 max_rank: 80 reward_list { id: 101 num: 5 } reward_list { id: 102 num: 6 } ";
    // Goes through one victory: opens the panel, checks it, taps it away, and returns the panel
    // about the climbed places, or null if none has followed. The scene owns that panel, so the
    // pointer is good only while it is open.
    const auto win = [&](const std::string& more) {
        scene().openDialog<PeakContestVictoryPanel>({.reply = parse<msg::msgs13205>(kWon + more)});
        wait(1);
        EXPECT_TRUE(needDialog("PeakContestVictoryPanel").find("reward.cell2")) << "the panel must show both rewards";
        tapAt({20, 20});
        wait(1);
        return scene().getDialog<PeakContestArenarulePanel>();
    };
    // Without up_rank_num there is nothing to announce, so no second panel may follow.
    EXPECT_EQ(win(""), nullptr);
    auto* risen = win("up_rank_num: 40");
    ASSERT_NE(risen, nullptr);
    EXPECT_EQ(textOf(*risen, "offsetRank"), "上升40名");
    EXPECT_TRUE(isShown(*risen, "none"));
    // The panel has to go before the next victory, because win() looks it up by type and could
    // find the old one.
    tapAt({20, 20});
    wait(1);
    risen = win("up_rank_num: 40 gold_list { id: 102 num: 50 }");
    ASSERT_NE(risen, nullptr);
    EXPECT_TRUE(isShown(*risen, "diamond"));
    EXPECT_FALSE(isShown(*risen, "none"));
}

// With as many victories as defeats, the challenge is lost.
TEST_F(PeakChallengeTest, ChallengeIsWonWithMoreThanHalfOfFights) {
    PeakContestManager& arena = PeakContestManager::instance();
    // Two victories of three are more than half, one of two isn't. The first element names
    // std::pair, which gives the second, in plain braces, its type.
    for (const auto& [states, isWon] : {std::pair(std::vector{1, 2, 1}, true), {std::vector{1, 2}, false}}) {
        // The numbers all differ, so that a mix-up shows: rank 80 against the best rank 70, and 3
        // challenges left in challenge_time against 5 in day_challenge_times. The refresh time is
        // 60 seconds ahead, which the manager must return as the remaining wait.
        reply<msg::msgs13205>("rank: 80 max_rank: 70 challenge_time: 3 day_challenge_times: 5 next_refresh_time: " +
                              std::to_string(serverTime() + 60) + " report { " + challenge(states, 0) + " }");
        EXPECT_EQ(scene().getDialog<PeakContestVictoryPanel>() != nullptr, isWon);
        EXPECT_EQ(scene().getDialog<PeakContestEndPanel>() != nullptr, !isWon);
        EXPECT_NE(scene().getDialog<PeakContestBattleInfoPanel>(), nullptr);
        EXPECT_EQ(std::pair(arena.getMyRank(), arena.getMyMaxRank()), std::pair(80, 70));
        EXPECT_EQ(arena.getChallengeTimes(), 3);
        EXPECT_EQ(arena.getChallengeCD(), 60);
        EXPECT_TRUE(arena.hasRewardTool(PeakContestManager::BoxType::kDay));
        // Without this, the dialogs of the first challenge would still be found when the second
        // one is checked.
        scene().closeAllDialog();
        wait(1);
    }
}

TEST_F(PeakChallengeTest, ReportsShowResultForPlayer) {
    // The player attacks and wins 2:1, then defends and loses to the same fights, then attacks and
    // gets only 1:1. The same up_rank_num of 15 is a rise in the first report and a fall in the
    // second.
    auto& panel = scene().openDialog<PeakContestReportPanel>(
        {.reportList = {parse<msg::MSGSuperCompeteReportList>(challenge({1, 2, 1}, 15)),
                        parse<msg::MSGSuperCompeteReportList>(challenge({1, 2, 1}, 15, 200, 100)),
                        parse<msg::MSGSuperCompeteReportList>(challenge({1, 2}, 0))}});
    wait(1);
    const auto at = [&](int number, const std::string& child) {
        return "ScrollView.updateItem" + std::to_string(number) + "." + child;
    };
    EXPECT_EQ(textOf(panel, at(1, "attacker.score")), "2:1");
    EXPECT_EQ(textOf(panel, at(1, "defence.score")), "1:2");
    EXPECT_EQ(textOf(panel, at(1, "paiming")), "排名上升:15");
    EXPECT_TRUE(isShown(panel, at(1, "wintitle")));
    EXPECT_EQ(textOf(panel, at(2, "paiming")), "排名下降:15");
    EXPECT_TRUE(isShown(panel, at(2, "falsetitle")));
    // With no change of rank, the row shows neither a title nor a number, although a draw in
    // fights counts as lost.
    for (const char* child : {"paiming", "wintitle", "falsetitle"}) EXPECT_FALSE(isShown(panel, at(3, child))) << child;

    // This tab keeps only the report in which the player was the defender, so it moves up to the
    // first row and there is no second one.
    tap(panel, "tab3");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, at(1, "paiming")), "排名下降:15");
    EXPECT_FALSE(isShown(panel, "ScrollView.updateItem2"));
    tap(panel, at(1, "videotape"));
    wait(1);
    EXPECT_NE(scene().getDialog<PeakContestBattleInfoPanel>(), nullptr);
    // Opening the fights of a challenge also hands them to the ReportManager, where a replay can
    // find them. Id 3 is the last of the three fights.
    EXPECT_NE(ReportManager::instance().getReport(3), nullptr);
}

TEST_F(PeakChallengeTest, RankingShowsHolderAndLineUpsOfEachPlace) {
    Dialog& panel = *scene().openDialog("PeakContest.PeakContestRankingPanel");
    EXPECT_SENT("msgc13204", "start_index: 1 end_index: 50");
    // The rows are ordered by rank and not as received: rank 2 comes first, then rank 4. The entry
    // without a role_id is an NPC, so a tap on it gives a tip and opens nothing.
    reply<msg::msgs13204>(
        "challenge_member_list { rank_id: 4 name: 'npc' }"
        "challenge_member_list { rank_id: 2 role_id: 5 name: 'second' max_rank_id: 2 power: 9000"
        "  card_list1 { card_type: 10001 awake: true } card_list2 { card_type: 10002 } }");
    wait(1);
    EXPECT_EQ(textOf(panel, "tray." + row(1) + ".name"), "second");
    tap(panel, "tray." + row(2) + ".bg");
    EXPECT_EQ(tips(), Strings{"这是NPC，无需查看该玩家信息"});
    EXPECT_EQ(scene().getDialog<PeakContestLookInfoPanel>(), nullptr);
    tap(panel, "tray." + row(1) + ".bg");
    wait(1);
    auto* card = scene().getDialog<PeakContestLookInfoPanel>();
    ASSERT_NE(card, nullptr);
    EXPECT_EQ(textOf(*card, "legion"), "所属军团：无");
    // The first three lords hide their second and third line-up. In a hidden line-up, all six positions show a question
    // mark.
    EXPECT_TRUE(isShown(*card, "troop1.strip.heroes.hero1.item"));
    // An empty position in a visible line-up has no question mark. That separates this line-up
    // from the hidden one below.
    EXPECT_FALSE(isShown(*card, "troop1.strip.heroes.hero2.wenhao"));
    // The second line-up has only one hero, yet its first and last position must look alike.
    // Otherwise the dialog would reveal how many heroes there are.
    for (const char* hero : {"hero1", "hero6"}) {
        EXPECT_FALSE(isShown(*card, std::string("troop2.strip.heroes.") + hero + ".item"));
        EXPECT_TRUE(isShown(*card, std::string("troop2.strip.heroes.") + hero + ".wenhao"));
    }
}

// The last case is a fight between two other lords. Here the dialog shows the attacker's result.
TEST_F(PeakChallengeTest, ReplayEndsWithResultForPlayer) {
    // The player wins as attacker with state 1 and as defender with state 2. The draw in the
    // second row is a defeat for him, since he attacked.
    const struct {
        int attacker, defender, state;
        bool isWon;
    } kCases[] = {
        {100, 200, 1, true}, {100, 200, 3, false}, {200, 100, 1, false}, {200, 100, 2, true}, {7, 8, 1, true}};
    int id = 0;
    for (const auto& [attacker, defender, state, isWon] : kCases) {
        msg::MSGReportSimple report;
        report.set_id(++id);
        report.set_type(4);
        report.set_state(state);
        report.mutable_attack()->set_id(attacker);
        report.mutable_attack()->set_level(1);
        report.mutable_defence()->set_id(defender);
        report.mutable_defence()->set_level(2);
        // The dialog gets only the id, so the report has to be in the manager before the dialog
        // opens.
        ReportManager::instance().addReport(report);
        Dialog& end = *scene().openDialog("PeakContest.PeakContestReportEndPanel", {{"reportId", id}});
        EXPECT_EQ(end.find("lord") == nullptr, isWon) << id;
        // The levels tell the two sides apart: 1 is the attacker, 2 the defender. In the fourth
        // row the player wins as defender, so the dialog must show 2.
        if (isWon) EXPECT_EQ(textOf(end, "level"), state == 1 ? "1" : "2") << "the dialog must show the winner";
    }
    wait(2);
    tapAt({20, 20});
    wait(1);
    EXPECT_EQ(scene().getName(), "MenuScene");
}

TEST_F(PeakChallengeTest, SuggestionAfterReplayOpensOnCurrentMap) {
    // The map_id puts the player on a map, so the suggestion has to lead there and not to the
    // menu.
    push<msg::msgs10200>("id: 100 map_id: 7");
    // This test adds no report with id 1, so the dialog has to open without one.
    Dialog& end = *scene().openDialog("PeakContest.PeakContestReportEndPanel", {{"reportId", 1}});
    wait(1);
    tap(end, "board.shouchong.bg");
    wait(1);
    // The data of the map arrives only after the tap, with city 33 as the player's main city. The
    // panel of the suggestion must be open in the world scene once the change of scenes is over.
    push<msg::msgs11100>("role_list { id: 100 main_city: 33 city_list: 33 } city_list { city_id: 33 owner_id: 100 }");
    wait(3);
    EXPECT_EQ(scene().getName(), "WorldScene");
    EXPECT_NE(scene().getDialog("ActivityFirstPayPanel"), nullptr);
}
