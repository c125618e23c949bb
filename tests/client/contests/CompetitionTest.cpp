/*
 * Tests the weekly tournament, both within the player's server and across servers, with the bets,
 * the champions and the invitation to sign up. Tests set the server's clock with goTo() or join()
 * and feed replies to CompetitionManager, whose state the panels show. What a panel offers depends
 * on the stage, which follows from the weekday and the hour, and on whether the player takes part.
 * The chosen tournament and zone are shared state in the manager, so they decide which bracket a
 * panel reads.
 */
#include "Tournament/CompetitionManager.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "Home/MenuScene.h"
#include "Tournament/BetsPanel.h"
#include "Tournament/CompetitionBattleInfoPanel.h"
#include "UI/ViewUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/BetsHonor.pb.h"
#include "proto/CrossServerBattle.pb.h"
#include "support/HeroTest.h"

namespace {

constexpr int64_t kMonday = 1'699'804'800;  // 2023-11-13 00:00 in the time zone of the server
// Weekday 1 is Monday, and numbers above 7 lead into the next week: at(10, 11) is Wednesday of the
// second week at 11:00. For example, at(4, 0, 0, 1) is kMonday + 3 * 86400 + 1.
constexpr int64_t at(int weekday, int hour, int minute = 0, int second = 0) {
    return kMonday + (weekday - 1) * kDaySeconds + hour * 3600 + minute * 60 + second;
}

class CompetitionTest : public HeroTest {
protected:
    static constexpr int kOwnId = 1;
    void SetUp() override {
        HeroTest::SetUp();
        setLord(60);
        // The tournament requires a server that is at least 21 days old. 30 days satisfy this for
        // every moment of the week, and tests of the age set another time.
        GamePlayer::instance().setOpenServerTime(kMonday - 30 * kDaySeconds);
    }
    static CompetitionManager& manager() { return CompetitionManager::instance(); }
    // Sets the server time and waits until the client has noticed a new stage.
    void goTo(int64_t time) {
        push<msg::msgs10202>("cur_time: " + std::to_string(time * 1000));
        wait(1.1f);
    }
    // `state` is the text of the whole msgs14600. It can also contain a zone or line-ups, and an
    // empty text means that the player hasn't signed up. Requests caused by the change of time are
    // dropped at the end.
    void join(int64_t time, const std::string& state = "is_signup: 1") {
        goTo(time);
        reply<msg::msgs14600>(state);
        clearSent();
    }
    static std::string role(const std::string& field, int id) {
        return field + " { id: " + std::to_string(id) + " name: \"" + std::to_string(id) + "\" } ";
    }
    // Matches of lords with the ids `first`, `first` + `step` and so on. If they were fought, the first lord of each
    // match has won 3 : 1.
    static std::string matches(int level, int first, int step, bool isFought = true) {
        std::string text;
        for (int i = 1; i <= level / 2; ++i)
            text += "rank_" + std::to_string(level) + "_list { index: " + std::to_string(i) + " " +
                    role("role1", first + (2 * i - 2) * step) + role("role2", first + (2 * i - 1) * step) +
                    (isFought ? "role1_win_count: 3 role2_win_count: 1 } " : "} ");
        return text;
    }
    // MenuScene opens only after the missions have arrived.
    void goHome() {
        wait(0.2f);
        push<msg::msgs11900>();
        wait(2);
    }
    // Type 1 is the tournament of the player's server and type 2 the one across servers. Requests
    // sent during opening are dropped.
    Dialog& openMain(int type = 1) {
        Dialog& panel = *scene().openDialog("Competition.CompetitionMainPanel", {{"type", type}});
        clearSent();
        return panel;
    }
};

}  // namespace

TEST_F(CompetitionTest, WeekHasStagesOfBothTournaments) {
    // This must stand before the first join(), which delivers the participation.
    EXPECT_FALSE(manager().isOpen(CompetitionType::kOwn)) << "the server hasn't sent the player's participation yet";
    struct Moment {
        int64_t time;
        int own, cross;  // expected stages in the panels of the two tournaments
        bool isCross, isOwnOpen, isCrossOpen;
    };
    for (const Moment& moment :
         {Moment{at(1, 12), 17, 17, false, false, false}, Moment{at(3, 9, 59, 58), 17, 17, false, false, false},
          Moment{at(3, 10), 1, 1, false, true, false}, Moment{at(3, 14, 0, 1), 2, 2, false, true, false},
          Moment{at(3, 17, 5), 6, 6, false, true, false}, Moment{at(3, 23, 20), 16, 16, false, true, false},
          Moment{at(3, 23, 40), 17, 17, false, true, false}, Moment{at(4, 0, 0, 1), 17, 2, true, true, true},
          Moment{at(4, 19, 5), 17, 9, true, true, true}, Moment{at(6, 12), 17, 17, true, true, true},
          Moment{at(8, 12), 17, 17, false, false, false}}) {
        SCOPED_TRACE(moment.time - kMonday);
        join(moment.time);
        EXPECT_EQ(static_cast<int>(manager().getNowStage()), moment.own);
        EXPECT_EQ(static_cast<int>(manager().getNowStage(CompetitionType::kCross)), moment.cross);
        EXPECT_EQ(manager().isCrossSever(), moment.isCross);
        EXPECT_EQ(manager().isOpen(CompetitionType::kOwn), moment.isOwnOpen);
        EXPECT_EQ(manager().isOpen(CompetitionType::kCross), moment.isCrossOpen);
    }
    join(at(10, 11));
    // The hour is one at which the tournament was open a week before, so the age of 20 days is the
    // sole reason for the refusal.
    GamePlayer::instance().setOpenServerTime(at(10, 11) - 20 * kDaySeconds);
    EXPECT_FALSE(manager().isOpen(CompetitionType::kOwn)) << "the server is too young";
}

// The list of features offers the tournament to every lord with the required level.
TEST_F(CompetitionTest, TournamentIsClosedUntilServerIsOldEnough) {
    join(at(5, 12));
    // The server becomes 21 days old on Friday at 13:00. At 12:00 it lacks one hour, and the
    // second attempt happens right at the limit.
    GamePlayer::instance().setOpenServerTime(at(5, 13) - 21 * kDaySeconds);
    ViewUtil::jumpToPanel("CompetitionMainPanel", nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"开服满21天后才能报名"});
    EXPECT_EQ(scene().getDialog("CompetitionMainPanel"), nullptr);
    goTo(at(5, 13));
    ViewUtil::jumpToPanel("CompetitionMainPanel", nullptr);
    EXPECT_NE(scene().getDialog("CompetitionMainPanel"), nullptr);
}

TEST_F(CompetitionTest, NewWeekRequestsParticipation) {
    join(at(7, 23, 50));
    EXPECT_TRUE(manager().getIsSignUp());
    // The participation from Sunday is outdated after midnight, so the client has to ask again
    // without any action of the player.
    goTo(at(8, 0, 1));
    EXPECT_SENT("msgc14600", "");
}

TEST_F(CompetitionTest, BracketShowsWinnersAndMissingMatches) {
    join(at(3, 18));
    // The third match of the last sixteen lords is missing in the reply.
    std::string sixteen = matches(16, 1, 1);
    const size_t third = sixteen.find("rank_16_list { index: 3");
    // Cuts from the start of the third match to the start of the fourth, so the matches 4 to 8
    // keep their index.
    sixteen.erase(third, sixteen.find("rank_16_list { index: 4") - third);
    reply<msg::msgs14604>("battle_type: 1 battle_index: 1 " + sixteen + matches(8, 1, 2, false));
    const CompetitionBracket& bracket = manager().getBattleRank();
    const auto& places = bracket.getRank(16);
    // The missing match still takes up two places. Otherwise the following lords would move into
    // the wrong matches.
    ASSERT_EQ(places.size(), 16u);
    // Both places of a match hold the id of its winner, here 1. The second lord has one win, and
    // the third place already belongs to match 2.
    EXPECT_EQ(std::tuple(places[0].winId, places[1].winId, places[1].count, places[2].index), std::tuple(1, 1, 1, 2));
    // The places 4 and 5, counted from 0, belong to the missing match, and id 0 marks them as
    // empty.
    EXPECT_EQ(places[4].player.id, 0);
    EXPECT_TRUE(bracket.getMatch(16, 4).isComplete());
    // The lords of this match are known, but it hasn't been fought. Id 0 stands for a winner that
    // isn't known yet.
    EXPECT_EQ(bracket.getRank(8)[0].winId, 0);
    EXPECT_EQ(bracket.getRank(1)[0].player.id, 0);
    // Each tournament and each zone has its own bracket.
    manager().setServerType(CompetitionType::kCross);
    EXPECT_TRUE(manager().getBattleRank().isEmpty());

    manager().setServerType(CompetitionType::kOwn);
    Dialog& all = *scene().openDialog("Competition.CompetitionAllBattleInfoPanel");
    wait(1);
    EXPECT_TRUE(isShown(all, "list.updateItem3"));
    // The height is measured while the list has entries, for the comparison after the list has
    // become empty.
    const float tabs = all.need("tab3").worldBox().y;
    tap(all, "tab3");
    EXPECT_FALSE(isShown(all, "list.updateItem1")) << "no match of this level has been fought yet";
    EXPECT_EQ(all.need("tab3").worldBox().y, tabs) << "the tabs must not move";
    tap(all, "tab2");
    wait(1);
    // The list leaves out the missing match, so its third entry is match 4. The request must
    // contain the index of the match and not the number of the row.
    tap(all, "list.updateItem3.replay");
    EXPECT_SENT("msgc14605", "battle_type: 1 battle_index: 1 weed_out_type: 16 team_index: 4");
}

TEST_F(CompetitionTest, ChosenZoneIsKeptAfterUpdate) {
    join(at(4, 16), "is_signup: 1 battle_index: 3");
    // Without a choice by the player, the panel shows the zone from the server, which is 3.
    Dialog& panel = openMain(2);
    EXPECT_EQ(textOf(panel, "bracket.zone.name"), "战区3");
    tap(panel, "bracket.zone");
    EXPECT_SENT("msgc14607", "");
    // The list of zones is built from this number. It has to be more than ten, so that the name of
    // the eleventh zone can be checked.
    reply<msg::msgs14607>("teamcount: 21");
    wait(1);
    Dialog& zones = needDialog("CompetitionReplaceServerPanel");
    EXPECT_EQ(textOf(zones, "ScrollView.updateItem11.name"), "战区十一");
    tap(zones, "ScrollView.updateItem2.bg");
    EXPECT_EQ(textOf(panel, "bracket.zone.name"), "战区2");
    // A change of zone needs the participation, the bets and the bracket again. The last request
    // must already contain the new zone.
    EXPECT_SENT("msgc14600", "");
    EXPECT_SENT("msgc14500", "type: 2");
    EXPECT_SENT("msgc14604", "battle_type: 2 battle_index: 2");
    // The server still reports zone 3. This must not undo the player's choice.
    reply<msg::msgs14600>("is_signup: 1 battle_index: 3");
    EXPECT_EQ(manager().getBattleIndex(), 2);
}

TEST_F(CompetitionTest, MainPanelShowsButtonsAndRefusalsOfEachStage) {
    // Signing up is possible until 14:00, so this is the last moment with the button. The empty
    // state means that the player doesn't take part.
    join(at(3, 13, 59, 58), "");
    Dialog& panel = openMain();
    EXPECT_TRUE(isShown(panel, "enter"));
    goTo(at(3, 14, 30, 1));
    EXPECT_FALSE(isShown(panel, "enter"));
    tap(panel, "array");
    // The refusal for a lord who hasn't signed up depends on the stage: this text appears before
    // the knockout matches and another one after 17:00.
    EXPECT_EQ(tips(), std::vector<std::string>{"未报名,无法布阵"});
    wait(3);
    goTo(at(3, 17, 1));
    EXPECT_TRUE(isShown(panel, "bracket"));
    tap(panel, "array");
    EXPECT_EQ(tips(), std::vector<std::string>{"当前未参赛或已淘汰"});
    wait(3);
    // From here on the player takes part, so a refusal can only be due to the time: 17:15 is
    // outside the hours for line-ups, and 19:05 is within them.
    reply<msg::msgs14600>("is_signup: 1");
    goTo(at(3, 17, 15));
    tap(panel, "array");
    EXPECT_EQ(tips(), std::vector<std::string>{"当前不在编队阶段"});
    goTo(at(3, 19, 5));
    tap(panel, "array");
    EXPECT_TRUE(scene().getDialog("CompetitionDefenseFightPanel"));
}

TEST_F(CompetitionTest, RefreshButtonSendsOnlyEveryThirtySeconds) {
    join(at(3, 16));
    Dialog& panel = openMain();  // the refresh button is disabled for 30 seconds after the dialog opens
    // The second pass shows that a successful refresh starts the 30 seconds anew, not just the
    // opening of the dialog.
    for (int times = 0; times < 2; ++times) {
        tap(panel, "refresh");
        EXPECT_NOTHING_SENT();
        wait(30);
        // Other requests may go out during the wait. They are dropped, so the next one must come
        // from the button.
        clearSent();
        tap(panel, "refresh");
        EXPECT_SENT("msgc14600", "");
        clearSent();
    }
}

TEST_F(CompetitionTest, LineUpsStayDraftUntilSubmitted) {
    own(card(kGuanYu) + card(kZhangFei) + card(kLiuBei) + card(kZhaoYun) + card(kHuangZhong) + card(kCaoCao));
    std::string troops;
    // Five line-ups with one hero each. 曹操 is in none of them and is therefore free for the fifth
    // one.
    for (const int heroId : {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong})
        troops += " formation_list { card_list: " + std::to_string(uidOf(heroId)) + " }";
    join(at(3, 11), troops);
    // The server still has the line-ups of last week, but the player hasn't signed up this week.
    Dialog& old = *scene().openDialog("Competition.CompetitionDefenseFightPanel");
    frame();
    // Closing asks first, because these line-ups haven't been submitted this week. The three
    // answers differ: "cancel" leaves without submitting, "close" returns to the panel, and "ok"
    // submits.
    tap(old, "close");
    ASSERT_TRUE(old.getDialog("ConfirmPanel"));
    tap(needDialog("ConfirmPanel"), "cancel");
    wait(1);
    Dialog& panel = *scene().openDialog("Competition.CompetitionDefenseFightPanel");
    tap(panel, "replace");
    Dialog& editor = needDialog("CompetitionArrayPanel");
    tap(editor, "teams.team5");
    // A hero can be in only one line-up, so these taps add only 曹操.
    tap(editor, "heroList.updateItem1.hero.itembg");
    wait(3);
    for (int i = 1; i <= 6; ++i) tap(editor, "heroList.updateItem" + std::to_string(i) + ".hero.itembg");
    // Saving changes the draft on the client. That nothing has been sent is checked after the next
    // reply.
    tap(editor, "save");
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_EQ(textOf(panel, "row5.num"), "(2/6)");
    // Until the player submits the draft, line-ups from the server must not replace it.
    reply<msg::msgs14600>(troops);
    EXPECT_EQ(textOf(panel, "row5.num"), "(2/6)");
    EXPECT_NOTHING_SENT();
    wait(1);
    tap(panel, "close");
    tap(needDialog("ConfirmPanel"), "close");
    wait(1);
    EXPECT_EQ(textOf(panel, "row5.num"), "(2/6)") << "the draft must still be there";
    tap(panel, "close");
    tap(needDialog("ConfirmPanel"), "ok");
    const std::string sent = nextSent();
    EXPECT_EQ(sent.substr(0, 18), "msgc14601 {type: 1");
    // 曹操 must be in the fifth list of the request, which shows that the draft is sent and not the
    // line-ups last received.
    EXPECT_NE(sent.find("card_list5: " + std::to_string(uidOf(kCaoCao))), std::string::npos) << sent;
    reply<msg::msgs14601>(troops);
    wait(1);
    EXPECT_FALSE(scene().getDialog("CompetitionDefenseFightPanel"));
    // The reply has no is_signup, so the confirmation of the line-ups must itself count as signing
    // up.
    EXPECT_TRUE(manager().getIsSignUp());
    EXPECT_EQ(manager().getMyTroop()[4].size(), 1u) << "the line-ups of the server replace the draft";
}

TEST_F(CompetitionTest, OwnFightsAreOpenToLordsInStandings) {
    Dialog& panel = *scene().openDialog("Competition.CompetitionResultPanel");
    for (const bool tookPart : {false, true}) {
        // Lord 7 is in both replies. The second lord alone decides whether the buttons for the
        // player's own fights appear.
        reply<msg::msgs14602>(role("rank_list", 7) + role("rank_list", tookPart ? kOwnId : 8));
        EXPECT_EQ(isShown(panel, "own"), tookPart);
        EXPECT_EQ(isShown(panel, "lookbg"), tookPart);
    }
    tap(panel, "lookbg");
    auto* own = scene().getDialog<CompetitionMyBattleInfoPanel>();
    ASSERT_NE(own, nullptr);
    std::string round = "rolereport_list { ";
    // Ten fights make each round longer than the visible part of the list, so that it can be
    // scrolled.
    for (int i = 0; i < 10; ++i) round += "report_list { id: 1 } ";
    reply<msg::msgs14603>(round + "} " + round + "}");
    auto& list = own->need<ScrollView>("list");
    const float top = list.getInnerPosition().y;
    list.scrollToBottom();
    // Makes sure that the list has really moved. Otherwise the last check would succeed without
    // proving anything.
    EXPECT_NE(list.getInnerPosition().y, top);
    tap(*own, "tab2");
    EXPECT_EQ(list.getInnerPosition().y, top) << "each round begins with its first fight";
}

TEST_F(CompetitionTest, ListOfNamesHasSixColumns) {
    Dialog& panel = *scene().openDialog("Competition.CompetitionNamelistPanel",
                                        {{"names", {"吕布", "马超", "张辽", "甘宁", "许褚", "典韦", "黄忠"}}});
    wait(1);
    const Vec first = panel.need("ScrollView.updateItem1").worldBox().getCenterXY(),
              seventh = panel.need("ScrollView.updateItem7").worldBox().getCenterXY();
    EXPECT_EQ(textOf(panel, "ScrollView.updateItem7.bg.name"), "黄忠");
    // The seventh name starts the second row: it stands below the first one at the same x. The y
    // axis points up, so a lower row has a smaller y.
    EXPECT_TRUE(std::abs(first.x - seventh.x) < 1 && seventh.y < first.y);
}

// ---------------------------------------------------------------- bets

TEST_F(CompetitionTest, BetsAreAllowedOnOnlyOneLordOfMatch) {
    join(at(3, 16));
    Dialog& panel = openMain();
    reply<msg::msgs14604>("battle_type: 1 battle_index: 1 " + matches(16, 1, 1, false));
    // place8_1 stands for the winner of the first match, 1 against 2. The player is lord 1, so no
    // bet is possible there.
    tap(panel, "bracket.BracketView.place8_1.bets");
    EXPECT_EQ(tips(), std::vector<std::string>{"无法竞猜自己"});
    wait(3);
    // An older bet on one of these lords, which the player has already lost.
    reply<msg::msgs14500>("betsinfos { order_id: 8 role_id: 3 betType: 16 betState: 3 betNum: 1 }");
    tap(panel, "bracket.BracketView.place8_2.bets");
    auto& match = needDialog<BetsPanel>();
    EXPECT_EQ(textOf(match, "side1.tips"), "竞猜令：5/5");
    tap(match, "side2.button");
    auto& purchase = needDialog<BetsBuyPanel>();
    // Ten more would exceed the limit, so the count stops at 5. Reducing by ten then stops at 1,
    // and one more gives the 2 orders that the tip and the request are checked for.
    tap(purchase, "selector.add10");
    EXPECT_EQ(textOf(purchase, "selector.count"), "5");
    tap(purchase, "selector.reduce10");
    tap(purchase, "selector.add");
    EXPECT_EQ(purchase.need<Label>("tip").getShownText(), "猜中可获得400竞猜积分，猜错可获得100竞猜积分");
    tap(purchase, "Button");
    // The order_id is 0 because the bet is new. The index 2 is the match of the lords 3 and 4.
    EXPECT_SENT("msgc14501", "order_id: 0 battle_index: 1 index: 2 betType: 16 role_id: 4 role_name: \"4\" betNum: 2");
    reply<msg::msgs14501>(
        "betsinfo { order_id: 9 role_id: 4 role_name: \"4\" betNum: 2 betType: 16 betState: 1 team_index: 2 "
        "battle_index: 1 } betBuyTime: 2");
    wait(3);
    // The player now has a bet on lord 4, so the same button adds to it. Two of the five orders
    // are used, which leaves 3.
    EXPECT_EQ(match.need<Button>("side2.button").getString(), "追  加");
    EXPECT_EQ(textOf(match, "side1.tips"), "竞猜令：3/5");
    EXPECT_TRUE(isShown(panel, "bracket.BracketView.place16_4.backed"));
    tap(match, "side1.button");
    EXPECT_EQ(tips(), std::vector<std::string>{"竞猜玩家确定后不能更换，只能追加"});
    tap(match, "side2.button");
    // The stage for bets ends while the dialog for the purchase is open. The stage must be checked
    // again at the tap, not just when the dialog opens.
    goTo(at(3, 17, 1));
    wait(2);
    clearSent();
    tap(needDialog<BetsBuyPanel>(), "Button");
    EXPECT_EQ(tips(), std::vector<std::string>{"当前已不在竞猜阶段"});
    EXPECT_NOTHING_SENT();
}

TEST_F(CompetitionTest, ListOfBetsShowsResults) {
    join(at(3, 18));
    Dialog& panel = *scene().openDialog("Competition.BetsInfoPanel");
    // The id also serves as the lord's id and as the time, so a bet with a higher id is newer.
    const auto bet = [](int id, int type, int state) {
        return "betsinfos { order_id: " + std::to_string(id) + " role_id: " + std::to_string(id) +
               " betNum: 1 betType: " + std::to_string(type) + " betState: " + std::to_string(state) +
               " cur_time: " + std::to_string(id) + " } ";
    };
    // The bets arrive from the oldest to the newest and must be shown in reverse: 4, 3, 2, 1.
    // State 2 is won, 3 is lost and 1 is undecided. At 18:00 the round of 8 still accepts bets,
    // whereas the bet on the round of 16 can only wait for its result.
    reply<msg::msgs14500>(bet(1, 16, 2) + bet(2, 16, 3) + bet(3, 16, 1) + bet(4, 8, 1) + "betBuyTimes: 4");
    EXPECT_TRUE(isShown(panel, "scrollView.updateItem1.zhuwei")) << "the newest bet comes first";
    EXPECT_EQ(textOf(panel, "scrollView.updateItem2.limit"), "等待结果");
    EXPECT_TRUE(isShown(panel, "scrollView.updateItem3.lost"));
    EXPECT_TRUE(isShown(panel, "scrollView.updateItem4.won"));
    // All five orders of this round are used now, so the entry shows the limit in place of the
    // button.
    reply<msg::msgs14500>(bet(4, 8, 1) + "betBuyTimes: 5");
    EXPECT_EQ(textOf(panel, "scrollView.updateItem1.limit"), "本轮已达上限");
}

// ---------------------------------------------------------------- fights

TEST_F(CompetitionTest, DrawIsWonByLargerShareOfSoldiers) {
    // The attacker, lord 7, starts with 100 soldiers and the defender with 60, so equal numbers of
    // survivors aren't equal shares.
    const auto fight = [](int state, int left, int otherLeft, int defender) {
        msg::MSGReportSimple report;
        report.set_id(5);
        report.set_state(state);
        report.mutable_attack()->set_id(7);
        report.mutable_attack()->set_force_num_init(100);
        report.mutable_attack()->set_force_num_result(left);
        report.mutable_defence()->set_id(defender);
        report.mutable_defence()->set_force_num_init(60);
        report.mutable_defence()->set_force_num_result(otherLeft);
        return report;
    };
    struct Case {
        msg::MSGReportSimple report;
        bool isLeftWinner;
    };
    // State 1 is a victory of the attacker, 2 of the defender and 3 a draw. In a draw, 31 of 60 is
    // more than 50 of 100, so the defender wins, but 30 of 60 is the same share and the attacker
    // wins. If the player defends, the sides are swapped and the player stands on the left, so a
    // victory of the attacker appears on the right.
    for (const Case& fought : {Case{fight(1, 0, 9, 8), true}, Case{fight(2, 9, 0, 8), false},
                               Case{fight(3, 50, 31, 8), false}, Case{fight(3, 50, 30, 8), true},
                               Case{fight(3, 50, 30, kOwnId), false}, Case{fight(1, 50, 30, kOwnId), false}}) {
        auto& row = scene().add(create<CompetitionBattleInfoItem>());
        row.setModel(fought.report, 4);
        EXPECT_EQ(textOf(row, "title"), "第四场");
        EXPECT_EQ(isShown(row, "attacker.victory"), fought.isLeftWinner) << fought.report.ShortDebugString();
        EXPECT_EQ(isShown(row, "defence.victory"), !fought.isLeftWinner);
    }
    auto& bye = scene().add(create<CompetitionBattleInfoItem>());
    // State 0 means that there was no opponent, so there is no fight to replay.
    bye.setModel(fight(0, 0, 0, 8), 1);
    EXPECT_TRUE(isShown(bye, "bye"));
    EXPECT_FALSE(isShown(bye, "replay"));
}

TEST_F(CompetitionTest, ReplayReturnsToListOfFights) {
    join(at(4, 18));
    manager().setServerType(CompetitionType::kCross);
    scene().openDialog<CompetitionBattleInfoPanel>({.reportList = {msg::MSGReportSimple()}});
    // The reply alone starts the replay. After it the client must return to the menu with the list
    // of fights open.
    reply<msg::msgs14606>("report_detail { id: 77 state: 1 attack { id: 7 } defence { id: 8 } }");
    wait(1);
    goHome();
    ASSERT_EQ(scene().getName(), "MenuScene");
    EXPECT_TRUE(scene().getDialog("CompetitionAllBattleInfoPanel"));
    // The chosen tournament has to survive the change of scenes, or the list would show the wrong
    // bracket.
    EXPECT_EQ(manager().getServerType(), CompetitionType::kCross);
}

// ---------------------------------------------------------------- champions, the invitation

TEST_F(CompetitionTest, ChampionCanBeLikedOnce) {
    // Lord 6 already has the player's like, so the red mark is due to lord 5 alone.
    reply<msg::msgs14503>("myhonorinfo { role_id: 5 role_name: \"吕布\" } myhonorinfo { role_id: 6 reward_count: 1 }");
    EXPECT_TRUE(manager().isHaveHonorRed());
    Dialog& palace = *scene().openDialog("Palace.PalacePanel", {{"tab", "tep3"}});
    wait(1);
    const std::string first = "HonorTab.scrollView.updateItem1.stand.";
    EXPECT_EQ(textOf(palace, first + "name"), "吕布");
    EXPECT_TRUE(isShown(palace, "HonorTab.noone1"));
    // This message brings the champion of the player's own server, whose place was empty until
    // now. The like has already been given, so the red mark must not depend on this champion.
    reply<msg::msgs14502>("myhonorinfo { role_id: 9 reward_count: 1 }");
    EXPECT_FALSE(isShown(palace, "HonorTab.noone1"));
    clearSent();
    tap(palace, first + "xin");
    EXPECT_SENT("msgc14504", "roleId: 5 rewardType: 2");
    reply<msg::msgs14504>("roleId: 5 rewardType: 2");
    // The reply must update the stored count of lord 5. The next tap then sends nothing.
    EXPECT_FALSE(manager().isHaveHonorRed());
    tap(palace, first + "xin");
    EXPECT_NOTHING_SENT();

    // The champion of the player's own server is liked with another type.
    reply<msg::msgs14502>("myhonorinfo { role_id: 9 }");
    EXPECT_TRUE(manager().isHaveHonorRed());
    manager().onSupportPlayerRequest(9);
    EXPECT_SENT("msgc14504", "roleId: 9 rewardType: 1");
    reply<msg::msgs14504>("roleId: 9 rewardType: 1");
    EXPECT_FALSE(manager().isHaveHonorRed());
}

TEST_F(CompetitionTest, ArrowsScrollToHiddenChampions) {
    std::string champions;
    for (int role = 1; role <= 6; ++role) champions += "myhonorinfo { role_id: " + std::to_string(role) + " } ";
    reply<msg::msgs14503>(champions);
    Dialog& palace = *scene().openDialog("Palace.PalacePanel", {{"tab", "tep3"}});
    wait(1);
    // The list starts at its left end, so there is nothing to scroll back to.
    EXPECT_FALSE(isShown(palace, "HonorTab.before"));
    tap(palace, "HonorTab.more");
    wait(1);
    EXPECT_LT(palace.need<ScrollView>("HonorTab.scrollView").getInnerPosition().x, 0);
    EXPECT_FALSE(isShown(palace, "HonorTab.more"));
    const Rect list = palace.need("HonorTab.scrollView").worldBox();
    const Rect champion = palace.need("HonorTab.scrollView.updateItem1").worldBox();
    // The distance that the list has moved must be a multiple of the width of a champion.
    // std::remainder rounds to the nearest multiple, so a small deviation in either direction
    // stays close to 0.
    EXPECT_NEAR(std::remainder(champion.x - list.x, champion.width), 0, 0.5)
        << "the edge of the list cuts a champion in two";
    tap(palace, "HonorTab.before");
    wait(1);
    EXPECT_EQ(palace.need<ScrollView>("HonorTab.scrollView").getInnerPosition().x, 0);
}

TEST_F(CompetitionTest, InvitationOpensOnceUntilPlayerSignsUp) {
    struct Case {
        int64_t time;
        const char* state;
        int level;
        bool isInvited;
    };
    // The order of the cases matters. The first three lack an invitation because the lord has
    // signed up, because it is past 14:00 and because level 49 is too low. The fourth satisfies
    // everything, and the fifth differs from it just by the hour, so the invitation is missing
    // there because it has already been shown.
    for (const Case& lord :
         {Case{at(3, 11), "is_signup: 1", 60, false}, Case{at(3, 15), "", 60, false}, Case{at(10, 11), "", 49, false},
          Case{at(10, 12), "", 50, true}, Case{at(10, 13), "", 50, false}}) {
        SCOPED_TRACE(lord.time);
        setLord(lord.level);
        // Time and participation must be known before the menu opens, since the menu decides about
        // the invitation.
        join(lord.time, lord.state);
        switchScene<MenuScene>();
        goHome();
        EXPECT_EQ(scene().getDialog("CompetitionNoticePanel") != nullptr, lord.isInvited);
        scene().closeAllDialog();
        wait(1);
    }
}
