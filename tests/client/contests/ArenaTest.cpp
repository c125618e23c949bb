/*
 * Tests the arena's rules and dialogs against simulated server messages. setState sends the
 * player's complete state, open shows the main panel, and the tests then tap buttons or push a
 * newer state while a dialog is open, checking requests, tips and texts. The manager is shared by
 * all dialogs, so a message changes what an open panel shows. setState and open clear the sent
 * messages, so a later check sees just the requests of the step under test.
 */
#include "Arena/ArenaEmbattlePanel.h"
#include "Arena/ArenaPanel.h"
#include "Arena/ArenaPlayerInfoPanel.h"
#include "Home/MenuScene.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/LayoutCheck.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Competitive.pb.h"
#include "support/HeroTest.h"

namespace {

// Gives the lord level 20, plenty of one resource and two heroes of level 10. Just one of them
// defends in setState, so the other remains available for a better line-up.
class ArenaTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(20);
        push<msg::msgs10201>("type: 10 value: 100000");
        own(card(kGuanYu, "level: 10") + card(kZhangFei, "level: 10"));
    }
    ArenaManager& arena() { return ArenaManager::instance(); }
    // Describes one lord of the arena as message text. The space at the end lets several be
    // joined. The default power of 1 makes a lord weaker than the player's defence.
    static std::string player(int id, int place, int64_t power = 1) {
        return "challenge_member_list { role_id: " + std::to_string(id) + " rank_id: " + std::to_string(place) +
               " name: \"lord" + std::to_string(id) + "\" power: " + std::to_string(power) + " } ";
    }
    // Sets the player's state in the arena: 关羽 defends on the second position, and the player can challenge three
    // lords.
    void setState(const std::string& more = "rank_id: 112 max_rank_id: 100") {
        // The list has six positions, and 0 marks an empty one. Lord 7 has the best place of the
        // three but far too much power, so he isn't the recommended opponent.
        push<msg::msgs12200>("card_list: [0, " + std::to_string(uidOf(kGuanYu)) + ", 0, 0, 0, 0] " + player(5, 98) +
                             player(6, 76) + player(7, 51, 99'000'000) + more);
        clearSent();
    }
    ArenaPanel& open() {
        auto& panel = scene().openDialog<ArenaPanel>();
        wait(1);
        clearSent();
        return panel;
    }
    // Returns the visible tip. If there isn't exactly one, returns how many there are.
    std::string tip() {
        const std::vector<std::string> shown = tips();
        // Waits until the tip has vanished, so that the next call doesn't count it again.
        wait(5);
        return shown.size() == 1 ? shown.front() : std::to_string(shown.size()) + " tips";
    }
    std::string inSeconds(int seconds) {
        // The server sends the end of the pause as a point in time, so the seconds are added to
        // its current clock.
        return "next_refresh_time: " + std::to_string(GamePlayer::instance().getServerTime() + seconds);
    }
};

}  // namespace

TEST_F(ArenaTest, PurchasedChallengesAreAddedAndCostMore) {
    struct Case {
        int bought, used, left, price;
    };
    for (const Case& c :
         {Case{0, 5, 0, 900}, Case{1, 7, 3, 1500}, Case{0, 9, 0, 900}, Case{4, 0, 25, 1500}, Case{9, 50, 0, 1500}}) {
        // There are 5 challenges a day and 5 more per purchase: one purchase and 7 used leave 5 +
        // 5 - 7 = 3. With 9 used and none bought the result is 0 and not -4. The price rises from
        // 900 to 1500 after the first purchase.
        setState("buy_times: " + std::to_string(c.bought) + " challenge_times: " + std::to_string(c.used));
        EXPECT_EQ(arena().getLeftChallengeTimes(), c.left);
        EXPECT_EQ(arena().getCostForBuyChallengeTime(), c.price);
    }
    // The prices fit one unit for each 30 seconds begun: 30 cost 1, and 100 cost 4 because 100 /
    // 30 is rounded up.
    for (const auto& [seconds, price] : {std::pair(0, 0), std::pair(1, 1), std::pair(30, 1), std::pair(100, 4)})
        EXPECT_EQ(ArenaManager::getCostForCd(seconds), price);
}

// The best place must not change if the player loses his place or opens the rules.
TEST_F(ArenaTest, BestPlaceIsKeptWhenPlaceIsLost) {
    // A smaller number is a better place, and 0 means none. So 0 must neither win as the smallest
    // number nor erase the best place: (0, 15) gives 15, and (12, 0) gives 12.
    for (const auto& [now, best, shown] : {std::tuple(0, 15, 15), std::tuple(12, 15, 12), std::tuple(20, 15, 15),
                                           std::tuple(12, 0, 12), std::tuple(12, 4, 4), std::tuple(12, 3, 3)}) {
        setState("rank_id: " + std::to_string(now) + " max_rank_id: " + std::to_string(best));
        Dialog& rules = *scene().openDialog("Arena.ArenaHelpTipsPanel");
        EXPECT_EQ(arena().getRankIndexInHistory(), shown);
        EXPECT_EQ(isShown(rules, "rank.top3"), shown <= 3) << "the first three places have a medal";
    }
}

TEST_F(ArenaTest, RulesShowRewardForCurrentPlace) {
    struct Case {
        int place;
        const char *text, *rest;
        int64_t coins;
    };
    // Place 0 and place 12345 are both outside the first 2000, so the text names this limit and
    // the reward is the one of 20 coins.
    for (const Case& c : {Case{7, "7", "，可获得奖励", 100}, Case{0, "未上榜", "，前2000可获得奖励", 20},
                          Case{12345, "12345", "，前2000可获得奖励", 20}, Case{1000, "1000", "，可获得奖励", 30}}) {
        setState("rank_id: " + std::to_string(c.place));
        Dialog& rules = *scene().openDialog("Arena.ArenaHelpTipsPanel");
        EXPECT_EQ(textOf(rules, "text"), c.text);
        EXPECT_EQ(textOf(rules, "jiangli"), c.rest);
        EXPECT_EQ(textOf(rules, "reward.cell1.item.count"), std::to_string(c.coins));
        wait(1);
        // Runs for each case, because the texts differ in length and a long one could collide with
        // its neighbours.
        EXPECT_EQ(findLayoutProblems(rules), std::vector<std::string>());
    }
}

// The challenges start again at midnight, and the arena's first lord may have changed.
TEST_F(ArenaTest, ArenaRequestsNewDataAtMidnight) {
    setState("challenge_times: 5");
    EventDispatcher::instance().dispatcher(day_passed);
    std::string sent;
    // Collects the requests first, so their order doesn't matter.
    for (std::string next = nextSent(); !next.empty(); next = nextSent()) sent += next;
    EXPECT_NE(sent.find("msgc12200"), std::string::npos);
    EXPECT_NE(sent.find("msgc12212"), std::string::npos);
}

TEST_F(ArenaTest, FirstPlaceRequestsDataOfFirstLord) {
    // Both conditions are needed for a request: place 1 and a report with state 1. The first two
    // cases each miss one of them.
    for (const auto& [place, result, request] :
         {std::tuple(2, 1, ""), std::tuple(1, 2, ""), std::tuple(1, 1, "msgc12212 {rank_id: 1}")}) {
        setState();
        reply<msg::msgs12205>("rank: " + std::to_string(place) + " max_rank: 1 challenge_time: 2 " + inSeconds(65) +
                              " report { state: " + std::to_string(result) + " }");
        EXPECT_EQ(nextSent(), request);
        EXPECT_EQ(arena().getRankIndex(), place);
        EXPECT_EQ(arena().getLeftChallengeTimes(), 3);
        EXPECT_EQ(arena().getLeftChallengeCd(), 65);
    }
    reply<msg::msgs12212>(player(5, 1) + player(6, 2));
    // An empty answer must not erase the name already known.
    reply<msg::msgs12212>();
    EXPECT_EQ(arena().getFirstPlayerName(), "lord5");
}

TEST_F(ArenaTest, ChallengeSendsChosenLineUp) {
    setState();
    ArenaPanel& panel = open();
    EXPECT_EQ(textOf(panel, "num"), "5");
    // The second lord has the best place among the weaker ones.
    for (const auto& [lord, kind] : {std::pair("player1", Button::Kind::Secondary),
                                     {"player2", Button::Kind::Primary},
                                     {"player3", Button::Kind::Secondary}})
        EXPECT_EQ(panel.need<Button>(lord + std::string(".view.infonode.challenge")).getKind(), kind) << lord;
    tap(panel, "player2.view.infonode.challenge");
    auto* lineUp = scene().getDialog<ArenaEmbattlePanel>();
    ASSERT_NE(lineUp, nullptr);
    EXPECT_EQ(textOf(*lineUp, "bg3.taget"), "lord6");
    // The automatic choice only changes the dialog. The request follows with the battle button and
    // has to contain 张飞, who isn't in the defence.
    tap(*lineUp, "automaticbutton");
    EXPECT_NOTHING_SENT();
    tap(*lineUp, "Battlebutton");
    const std::string sent = nextSent();
    EXPECT_EQ(sent.find("msgc12205 {rank_id: 76 role_id: 6 card_list: "), 0u) << sent;
    EXPECT_NE(sent.find(std::to_string(uidOf(kZhangFei))), std::string::npos);
}

// With equal fight power, no arrow is shown.
TEST_F(ArenaTest, OpponentIsMarkedWeakerFromTenPercentLessPower) {
    setState();
    ArenaPanel& panel = open();
    const int64_t own = hero(kGuanYu).getFightPower();
    // The limit is relative to the opponent: with an own power of 1100 he gets 1100 * 10 / 11 =
    // 1000, and 1100 is ten percent above that. One point more than the player's power is enough
    // for "stronger".
    for (const auto& [power, arrow] :
         {std::pair(own + 1, "stronger"), std::pair(own, ""), std::pair(own * 10 / 11, "weaker")}) {
        push<msg::msgs12200>("card_list: " + std::to_string(uidOf(kGuanYu)) + " " + player(5, 98, power));
        for (const std::string shown : {"stronger", "weaker"})
            EXPECT_EQ(isShown(panel, "player1.view.infonode." + shown), shown == arrow) << power << " of " << own;
    }
}

TEST_F(ArenaTest, ChallengeButtonShowsReasonWhenUnavailable) {
    setState("challenge_times: 5 " + inSeconds(65));  // the end of the pause isn't for sale either
    ArenaPanel& panel = open();
    // The button looks disabled but still reacts to a tap, because the tap is how the player
    // learns the reason.
    EXPECT_FALSE(panel.need<Button>("player1.view.infonode.challenge").looksEnabled());
    tap(panel, "player1.view.infonode.challenge");
    EXPECT_EQ(tip(), "今日挑战次数已用完");
    // This state has unused challenges and no pause but also no defence, so the next reason
    // appears. It names a single lord, so the second place for opponents stays empty.
    push<msg::msgs12200>(player(5, 98));
    tap(panel, "player1.view.infonode.challenge");
    EXPECT_EQ(tip(), "请先设置防守阵容");
    EXPECT_FALSE(isShown(panel, "player2.view.infonode"));
    EXPECT_EQ(scene().getDialog<ArenaEmbattlePanel>(), nullptr);
}

TEST_F(ArenaTest, FirstLordHasNoOpponents) {
    setState("rank_id: 2");
    ArenaPanel& panel = open();
    EXPECT_FALSE(isShown(panel, "alone"));
    // The panel is already open and must react to the message by itself.
    push<msg::msgs12200>("rank_id: 1");
    EXPECT_TRUE(isShown(panel, "alone"));
    EXPECT_FALSE(isShown(panel, "change"));
}

// The pause can end by itself while the player is asked whether he wants to pay for its end.
TEST_F(ArenaTest, NoPaymentWhenPauseEndsDuringConfirmation) {
    setState(inSeconds(65));
    ArenaPanel& panel = open();
    EXPECT_TRUE(isShown(panel, "pause"));
    tap(panel, "player1.view.infonode.challenge");
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    // The new state has no next_refresh_time, so the pause is over before the player agrees. The
    // tap on "ok" must check this again and send nothing.
    push<msg::msgs12200>(player(5, 98));
    tap(*question, "ok");
    EXPECT_NOTHING_SENT();
    wait(1);

    // The counterpart: the pause still runs at the tap, so the payment is sent, and the answer
    // ends the pause.
    setState(inSeconds(65));
    tap(panel, "player1.view.infonode.challenge");
    question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    EXPECT_SENT("msgc12211", "");
    reply<msg::msgs12211>();
    EXPECT_FALSE(isShown(panel, "pause"));
}

TEST_F(ArenaTest, NoPurchaseWhenChallengesReturnDuringConfirmation) {
    setState("challenge_times: 5");
    ArenaPanel& panel = open();
    tap(panel, "add");
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    // The default state has no used challenges, so a purchase is pointless by the time of the tap.
    setState();
    tap(*question, "ok");
    EXPECT_NOTHING_SENT();
    wait(1);

    setState("challenge_times: 5");
    tap(panel, "add");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc12203", "buy_time: 1");
    // One purchase and 5 used leave 5 + 5 - 5 = 5, and the next purchase has the higher price.
    reply<msg::msgs12203>("buy_time: 1 challenge_time: 5");
    EXPECT_EQ(arena().getLeftChallengeTimes(), 5);
    EXPECT_EQ(arena().getCostForBuyChallengeTime(), 1500);
}

TEST_F(ArenaTest, DefenceIsSavedWithEmptyPositions) {
    setState();
    auto& lineUp = scene().openDialog<ArenaEmbattlePanel>({});
    tap(lineUp, "Battlebutton");
    EXPECT_SENT("msgc12202", "card_list: 0 card_list: " + std::to_string(uidOf(kGuanYu)) +
                                 " card_list: 0 card_list: 0 card_list: 0 card_list: 0");
    // The answer contains no heroes, so the defence is now empty. The dialog opened next starts
    // without heroes, must refuse to save and stays open.
    reply<msg::msgs12202>("rank_id: 112");
    EXPECT_FALSE(arena().hasDefendCards());
    auto& empty = scene().openDialog<ArenaEmbattlePanel>({});
    tap(empty, "Battlebutton");
    EXPECT_EQ(tip(), "请至少安排一名武将防守");
    EXPECT_NOTHING_SENT();
    EXPECT_TRUE(empty.isOpen());
}

TEST_F(ArenaTest, DefenceButtonHasRedDotWhenBetterHeroIsAvailable) {
    setState();
    auto& panel = open();
    EXPECT_TRUE(hasRedDot(panel.need("adjustment")));
    // With 张飞 in the defence too, no better hero is left over and the dot disappears.
    reply<msg::msgs12202>("rank_id: 112 card_list: " + std::to_string(uidOf(kGuanYu)) +
                          " card_list: " + std::to_string(uidOf(kZhangFei)));
    EXPECT_FALSE(hasRedDot(panel.need("adjustment")));
}

TEST_F(ArenaTest, VictoryDialogShowsClimbedPlacesAndRewards) {
    // The player rises from 120 to 80, which is 40 places, and his best place improves from 100 to
    // 80. Two of the four rewards appear in the list.
    auto& risen =
        scene().openDialog<ArenaVictoryPanel>({120, 100, 80, 80, {{102, 50}, {125, 10}, {107, 3000}, {101, 5000}}});
    EXPECT_EQ(textOf(risen, "risen.changetext"), "上升40名");
    EXPECT_TRUE(isShown(risen, "high"));
    EXPECT_TRUE(isShown(risen, "jiangli"));
    EXPECT_TRUE(isShown(risen, "reward.cell2"));
    EXPECT_EQ(risen.need("reward").getChildren().size(), 2u);
    wait(1);
    // The tap leaves this dialog; the one that announces the new best place, 80, comes after it.
    tapAt({5, 5});
    wait(0.5f);
    reply<msg::msgs11900>();
    wait(2);
    const auto* told = scene().getDialog<ArenaRankUpReawrdPanel>();
    ASSERT_NE(told, nullptr);
    EXPECT_EQ(textOf(*told, "maxRank"), "80");

    // The player had no place before this challenge.
    auto& first = scene().openDialog<ArenaVictoryPanel>({0, 0, 80, 80, {{125, 10}}});
    EXPECT_FALSE(isShown(first, "risen"));
    EXPECT_FALSE(isShown(first, "jiangli"));
    // The player rises from 90 to 80, but his best place stays 60, so no new record is shown.
    EXPECT_FALSE(isShown(scene().openDialog<ArenaVictoryPanel>({90, 60, 80, 60, {}}), "high")) << "60 was better";
}

TEST_F(ArenaTest, RankingOpensInformationOnlyAboutOtherLords) {
    Dialog& ranking = *scene().openDialog("Arena.ArenaRankListPanel");
    EXPECT_EQ(textOf(ranking, "own.ArenaRankListItemView.fightnum"), "尚未布阵");
    EXPECT_SENT("msgc12204", "start_index: 1 end_index: 50");
    // The three rows are another lord, the player himself with id 1, and a guard with id 0. Only
    // the first has information to show.
    reply<msg::msgs12204>(player(5, 1) + player(1, 2) + player(0, 3));
    const auto row = [&](int index) { return "tray.ScrollView.updateItem" + std::to_string(index) + ".see"; };
    tap(ranking, row(2));
    EXPECT_EQ(tip(), "这是您自己的名次");
    tap(ranking, row(3));
    EXPECT_EQ(tip(), "这是守擂的军士，无需查看");
    EXPECT_EQ(scene().getDialog<ArenaPlayerInfoPanel>(), nullptr);
    tap(ranking, row(1));
    ASSERT_NE(scene().getDialog<ArenaPlayerInfoPanel>(), nullptr);
}

TEST_F(ArenaTest, RankingShowsCurrentPowerOfOwnDefence) {
    // The server's power of 5 is outdated as soon as the hero rises in level, so the ranking has
    // to calculate the value from the heroes in the defence.
    setState("rank_id: 112 power: 5");
    hero(kGuanYu).upgradeLevel(20);
    EXPECT_EQ(textOf(*scene().openDialog("Arena.ArenaRankListPanel"), "own.ArenaRankListItemView.fightnum"),
              Serialize::format("Arena_RankList_power", hero(kGuanYu).getFightPower()));
}
