/*
 * Covers daily quests and crusades, two kinds of timed tasks that share one manager and partly the
 * same messages, where "type: 1" marks a crusade. Tests push a list from the server, act through
 * the manager or the panels, answer with a reply and then check the requests, red dots and card
 * counts. Time limits are absolute server times, so helpers build them from offsets in seconds.
 * When a timer runs out or a reply lacks data, the client asks the server for a new list and
 * doesn't work out the result itself.
 */
#include "Quests/DailyAchieveManager.h"

#include "Missions/AchieveMainPanel.h"
#include "Player/GamePlayer.h"
#include "Quests/CrusadeHeroPanel.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "proto/Quest.pb.h"
#include "support/HeroTest.h"

namespace {

class DailyAchieveTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(12);
        own(card(kGuanYu, "level: 12 starLv: 5") + card(kZhangFei, "level: 12 starLv: 5"));
    }
    DailyAchieveManager& quests() { return DailyAchieveManager::instance(); }
    // Turns an offset from the current server time into the absolute time that the messages carry.
    // A negative offset gives a time in the past.
    std::string timeIn(int seconds) { return std::to_string(GamePlayer::instance().getServerTime() + seconds); }
    // Quest 51 is running and has `left` seconds left. Quest 11 hasn't begun.
    void run(int left) {
        // The quest ends at startTime + totalSecond, so starting it at now + left - 660 leaves
        // exactly `left` seconds. With left = 3, it began 657 seconds ago.
        push<msg::msgs10500>(
            "totalAchieveCount: 10 achieveCount: 1 dailyQuests { id: 11 state: 1 } "
            "dailyQuests { id: 51 state: 2 totalSecond: 660 startTime: " +
            timeIn(left - 660) + " }");
    }
    void crusades(const std::string& fields) { push<msg::msgs10505>(fields); }
    // The page may send requests while it opens. They are dropped here, so a test checks just what
    // its own steps cause.
    AchieveMainPanel& open(const std::string& tab) {
        auto& panel = scene().openDialog<AchieveMainPanel>({.tab = tab});
        wait(1);
        clearSent();
        return panel;
    }
};

}  // namespace

// With nothing left to wait for, the price is 0, even for a negative time. One second already
// costs 1. isAll raises small prices: 100 seconds cost 10, although 300 seconds without it cost 2.
// At 3600 seconds the price is 11 either way.
TEST(QuestPrice, GrowsSlowerThanTheTime) {
    const struct {
        int64_t seconds;
        bool isAll;
        int price;
    } cases[] = {{-5, false, 0},  {0, true, 0},      {1, false, 1},   {300, false, 2},
                 {600, false, 3}, {3600, false, 11}, {100, true, 10}, {3600, true, 11}};
    for (const auto& [seconds, isAll, price] : cases) EXPECT_EQ(questPrice(seconds, isAll), price) << seconds;
}

TEST_F(DailyAchieveTest, FinishedQuestRequestsListWithoutLockingTouch) {
    run(3);
    EXPECT_FALSE(quests().isCanStartAchieve());
    EXPECT_EQ(quests().getAllAchieves().front().id, 51);  // the best comes first
    // The quest still has 0.9 seconds left here, so a request now would be too early. Two seconds
    // later it is over. The timer sends that request, not the player, so it must not lock touches.
    wait(2.1f);
    EXPECT_NOTHING_SENT();
    wait(2);
    EXPECT_SENT("msgc10500", "");
    EXPECT_FALSE(scene().isTouchLocked());
    wait(5);
    EXPECT_SENT("msgc10500", "");  // repeats the request until the server replies
    EXPECT_NOTHING_SENT();
    push<msg::msgs10500>("dailyQuests { id: 51 state: 3 }");
    // This is longer than the time in which the request was repeated above, so silence proves that
    // the finished state stopped the repeats.
    wait(12);
    EXPECT_NOTHING_SENT();
    EXPECT_TRUE(quests().isCanStartAchieve());
}

TEST_F(DailyAchieveTest, FinishNowSendsNothingWhenQuestIsAlreadyDone) {
    run(30);
    auto& panel = open("daily");
    const std::string running = "page.DailyTabNode.scrollView.updateItem1.";
    // Quest 51 is running and sorts first, so the second row is quest 11, which can't begin yet.
    tap(panel, "page.DailyTabNode.scrollView.updateItem2.taskbegin");
    EXPECT_EQ(tips().size(), 1u);  // only one quest can run at a time
    tap(panel, running + "accelerate");
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "1");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc10502", "id: 51");
    reply<msg::msgs10502>("err_code: 10712");
    wait(0.5f);
    run(20);
    tap(panel, running + "accelerate");
    ASSERT_NE(scene().getDialog("CostConfirmPanel"), nullptr);
    // The quest ends while the dialog is still open. The list request that follows is cleared, so
    // the check after the tap sees only what "ok" sends. Paying for a finished quest would be a
    // waste.
    wait(21);
    clearSent();
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_NOTHING_SENT();
}

TEST_F(DailyAchieveTest, SingleFinishedQuestAndCrusadeHaveRedDots) {
    RedDotManager::instance().initRedDots();
    auto& panel = open("weekly");
    // Both lists hold one finished entry beside one that hasn't begun, so a single reward must be
    // enough for a red dot on its tab.
    push<msg::msgs10500>("dailyQuests { id: 11 state: 1 } dailyQuests { id: 51 state: 3 }");
    crusades("crusade_list { id: 2001 state: 1 } crusade_list { id: 2003 state: 3 }");
    frame();
    for (const char* tab : {"daily", "crusade"}) EXPECT_TRUE(hasRedDot(panel.need(tab))) << tab;

    // The replies don't name the crusade. They belong to the last request.
    clearSent();
    quests().onGetCrusadeRewardRequest(2003);
    EXPECT_SENT("msgc10504", "id: 2003 type: 1");
    reply<msg::msgs10504>("type: 1");
    EXPECT_EQ(quests().getCrusade(2003), nullptr);
    // Quest 51 is still finished at this point, so this answer depends on crusades alone. Crusade
    // 2001 hasn't been finished yet.
    EXPECT_FALSE(quests().achieveHasReward());
    quests().onFinishCrusadeRequest(2001);
    EXPECT_SENT("msgc10502", "id: 2001 type: 1");
    // The reply brings no new list. The client itself marks crusade 2001 as finished, which makes
    // its reward available.
    reply<msg::msgs10502>("type: 1");
    EXPECT_TRUE(quests().achieveHasReward());
    quests().onGetCrusadeRewardRequest(2001);
    clearSent();
    reply<msg::msgs10504>("type: 1");
    EXPECT_SENT("msgc10505", "");  // the list is empty, so the client requests a new one
    // The message holds an absolute time, but the getter returns the seconds that are left, hence
    // 90.
    reply<msg::msgs10507>("crusade_list { id: 2005 state: 1 } reflesh_time: " + timeIn(90));
    EXPECT_NE(quests().getCrusade(2005), nullptr);
    EXPECT_EQ(quests().getCrusadeRefreshTime(), 90);
}

TEST_F(DailyAchieveTest, QuestRefreshIsFreeAfterWaitingTime) {
    // The refresh costs the price of the waiting time: 3600 seconds give 11, as in the price table
    // above. The later list leaves the interval out, which means 0, so the same button sends the
    // request without a question.
    push<msg::msgs10500>("totalAchieveCount: 10 refreshSecondInterval: 3600 dailyQuests { id: 11 state: 1 }");
    auto& panel = open("daily");
    tap(panel, "page.DailyTabNode.rest.refresh");
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "11");
    tap(needDialog("CostConfirmPanel"), "cancel");
    wait(0.5f);
    push<msg::msgs10500>("totalAchieveCount: 10 dailyQuests { id: 11 state: 1 }");
    tap(panel, "page.DailyTabNode.rest.refresh");
    EXPECT_SENT("msgc10503", "");
    reply<msg::msgs10503>();
    // The reply has already arrived, so a guard that only waits for it would let this second click
    // through and refresh again.
    clickAgain();
    EXPECT_NOTHING_SENT();
}

TEST_F(DailyAchieveTest, RefusedCrusadeRequestsKeepCards) {
    crusades("crusade_card_num: 2 crusade_list { id: 2001 state: 1 need_time: 180 }");
    // Both ways to use cards are refused in turn. The number must still be 2, so a card may be
    // deducted only after the server has agreed.
    quests().onGetCrusadeTaskRequest(2001, {kGuanYu});
    reply<msg::msgs10506>("err_code: 10712");
    quests().onGetCrusadeSSvipRequest();
    reply<msg::msgs10508>("err_code: 10712");
    EXPECT_EQ(quests().getCrusadeNum(), 2);
    // Only the server restores cards, so the client requests their number.
    crusades("crusade_card_num: 2 resume_time: " + timeIn(2));
    clearSent();
    wait(3.1f);
    EXPECT_SENT("msgc10505", "");
    EXPECT_EQ(quests().getCrusadeNum(), 2);
}

// The reply doesn't contain the time of the next card, so the client requests it.
TEST_F(DailyAchieveTest, UsingAllCardsShowsTimeOfNextCard) {
    crusades("crusade_card_num: 5");
    auto& panel = open("crusade");
    quests().onGetCrusadeSSvipRequest();
    EXPECT_SENT("msgc10508", "");
    reply<msg::msgs10508>("");
    EXPECT_SENT("msgc10505", "");
    // The card number is left out and therefore reads as 0. The time of the next card is then half
    // an hour away, and the panel that was open all along must show it.
    crusades("resume_time: " + timeIn(1800));
    EXPECT_TRUE(isShown(panel, "page.CrusadeTabNode.time_node"));
}

TEST_F(DailyAchieveTest, CardsAreNotRequestedWhileNoneIsBeingRestored) {
    // A resume time in the past means that no card is on its way. Without this rule, the client
    // would take the card for overdue and keep asking for it.
    crusades("crusade_card_num: 10 resume_time: " + timeIn(-3600));
    clearSent();
    wait(12);
    EXPECT_NOTHING_SENT();
    quests().onGetCrusadeSSvipRequest();
    clearSent();
    // An empty reply has no error code and so counts as success. This request uses up all ten
    // cards at once, not just one.
    reply<msg::msgs10508>("");
    EXPECT_EQ(quests().getCrusadeNum(), 0);
    EXPECT_SENT("msgc10505", "");
}

TEST_F(DailyAchieveTest, CrusadeAcceptsOnlyStrongAndFreeHeroes) {
    const int force = static_cast<int>(hero(kGuanYu).getAttr(4));
    const CrusadeConfig& row = *CrusadeConfig::find(2001);
    // The hero must be strong enough for crusade 2001. Otherwise his cell couldn't be chosen, and
    // the checks below would fail for a reason that has nothing to do with the dialog.
    ASSERT_GE(force, row.value);
    crusades(
        "crusade_card_num: 2 crusade_list { id: 2001 state: 1 need_time: 180 } "
        "crusade_list { id: 2003 state: 3 heroid_list: " +
        std::to_string(kZhangFei) + " }");
    auto& panel = open("crusade");
    // The finished crusade 2003 takes the first row, so 2001 is in the second.
    tap(panel, "page.CrusadeTabNode.scrollView.updateItem2.taskbegin");
    auto* dialog = scene().getDialog<CrusadeHeroPanel>();
    ASSERT_NE(dialog, nullptr);
    wait(1);
    tap(*dialog, "button");
    EXPECT_EQ(tips().back(), "出征武将不足");
    // The order of the two heroes isn't assumed. The label tells which cell belongs to the hero
    // who is still away, and the other cell must accept the choice.
    for (int place = 1; place <= 2; ++place) {
        const std::string cell = "scrollView.updateItem" + std::to_string(place) + ".";
        if (isShown(*dialog, cell + "biaoqian")) {
            wait(2);
            tap(*dialog, cell + "touch");
            EXPECT_EQ(tips().back(), "该武将正在出征");  // the crusade is over, but the reward isn't taken
        } else {
            tap(*dialog, cell + "touch");
            EXPECT_TRUE(isShown(*dialog, cell + "gou"));
        }
    }
    tap(*dialog, "herobg1.cha");
    EXPECT_FALSE(isShown(*dialog, "scrollView.updateItem1.gou"));
    // The hero was just removed with the cross. Choosing him again shows that removal really frees
    // him, and the request must then name him once.
    for (int place = 1; place <= 2; ++place) {
        const std::string cell = "scrollView.updateItem" + std::to_string(place) + ".";
        if (!isShown(*dialog, cell + "biaoqian")) tap(*dialog, cell + "touch");
    }
    tap(*dialog, "button");
    EXPECT_SENT("msgc10506", "id: 2001 heroid_list: " + std::to_string(kGuanYu));
}

TEST_F(DailyAchieveTest, TwoHeroesCanBeRemovedAtSameTime) {
    auto& panel = scene().openDialog<CrusadeHeroPanel>({.crusadeId = 2005});
    wait(1);
    for (const char* row : {"1", "2"}) tap(panel, "scrollView.updateItem" + std::string(row) + ".touch");
    ASSERT_TRUE(isShown(panel, "herobg2.cha"));
    wait(1);
    // Both positions are read before the touches, because removing a hero can change what the
    // dialog shows. Both fingers go down before either goes up, so the two buttons are held at the
    // same time, which two separate taps wouldn't do.
    const Vec crosses[] = {panel.need("herobg1.cha").worldBox().getCenterXY(),
                           panel.need("herobg2.cha").worldBox().getCenterXY()};
    for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
        for (int thumb = 0; thumb < 2; ++thumb) Application::instance().input().push(phase, thumb, crosses[thumb]);
        wait(0.1f);
    }
    EXPECT_FALSE(isShown(panel, "herobg2.cha"));
}
