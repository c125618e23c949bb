/*
 * Tests the prize wheels from the moving light up to the dialog with the prizes. A page sends a
 * draw request, the light runs until the reply names the positions, and the result dialog opens
 * after the light has landed; a ticked box skips the animation. Replies are pushed by hand, so a
 * test can refuse a draw, delay it or end the activity in between. After each of these the page
 * must accept a new draw. Tickets, levels and daily limits are set per test, because they decide
 * whether a tap sends a request, asks a question or shows a tip.
 */
#include "Activity/ActivityPanel.h"
#include "Draws/ActivityPrizeDraw.h"
#include "Draws/ActivityPrizeDrawRewardPanel.h"
#include "Draws/ActivityPrizeDrawUI.h"
#include "Draws/PrizeWheel.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "UI/RunningLight.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"
#include "shared/items/ItemIds.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

constexpr const char* kResult = "ActivityPrizeDrawRewardPanel";

class PrizeDrawTest : public GameTest {
protected:
    // Opens the page of an activity, with the animation of the wheel.
    ActivityPrizeDrawUI& open(int id) {
        // Set before the listing, because a wheel stays closed below its level.
        GamePlayer::instance().setLevel(60);
        push<msg::msgs12009>(listed(id, 1));
        auto& page = scene().add(create<ActivityPrizeDrawUI>(ActivityPage::Args{.activityId = id}));
        frame();
        link().sent.clear();
        // Leaves the box unticked, so tests that don't want to wait for the light must tick it
        // themselves.
        skip(page, false);
        return page;
    }
    static void skip(Node& page, bool skips) { page.need<CheckBox>("weigouxuan").setSelected(skips); }
};

}  // namespace

// The light moves one place every 0.2 seconds. It must pass a target that is reached too early and
// stop there only on the next lap, then visit the targets in the given order.
TEST_F(GameTest, RunningLightMakesExtraLapBeforeItStops) {
    std::vector<std::shared_ptr<Node>> lights;
    for (int i = 0; i < 10; ++i) lights.push_back(scene().add(std::make_shared<Node>()).shared_from_this());
    auto& light = scene().add(std::make_shared<RunningLight>(lights));
    bool hasEnded = false;
    const auto lit = [&] {
        int place = 0;
        // Adds up the places, counted from 1, of all visible lights. With one light on, the sum is
        // its place, and 0 means that all are dark.
        for (size_t i = 0; i < lights.size(); ++i) place += lights[i]->isVisible() ? static_cast<int>(i) + 1 : 0;
        return place;
    };
    light.start();
    EXPECT_EQ(lit(), 2);
    light.land({4, 3}, [&] { hasEnded = true; });
    // Eleven steps from place 2 lead to 13, which is place 3 on a ring of ten. The light has
    // passed place 4 once without stopping.
    wait(0.2f * 11 + 0.1f);
    EXPECT_EQ(lit(), 3);
    wait(0.1f + 0.42f);  // the light blinks at the fourth place and then moves on
    EXPECT_EQ(lit(), 5);
    // From place 5 to place 3 takes eight steps. The extra 0.3 seconds end within the last blink,
    // so the callback hasn't run yet.
    wait(0.2f * 8 + 0.3f);
    EXPECT_FALSE(hasEnded);
    wait(0.2f);
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(lit(), 0);

    light.start();
    // Stopping before any target is set must also cancel the steps that were still to come.
    light.stop();
    wait(1);
    EXPECT_EQ(lit(), 0);
}

TEST_F(PrizeDrawTest, MiddleOfWheelShowsBestPreciousPrize) {
    auto& page = open(NewActivityType::kNormalDraw);
    constexpr int kGold = 101, kRedPack = 1045, kArmsChest = 1030, kHero = 10001;
    auto& wheel = page.need<PrizeWheel>("wheel");
    // The flag of the hero is false, so it can't be chosen. Among the three flagged prizes the red
    // pack wins, although it is neither first nor last.
    wheel.show({{{kArmsChest, 1}, true}, {{kRedPack, 1}, true}, {{kGold, 5}, true}, {{kHero, 1}, false}});
    EXPECT_EQ(wheel.need<Sprite>("best").getImage(), ItemUtil::getIconImage(kRedPack));
}

TEST_F(PrizeDrawTest, FreeDrawIsUsedBeforePaidDraws) {
    auto& page = open(NewActivityType::kNormalDraw);
    reply<msg::msgs12031>("activity_id: 43 free_draw_time: 1");  // for another activity
    // 98 of 100 draws are used, so 2 are left. That is too few for the five draws of button2,
    // which therefore shows a tip and sends nothing.
    reply<msg::msgs12031>("activity_id: 37 draw_time: 98 all_draw_time: 137");
    EXPECT_EQ(textOf(page, "huodongnum.value") + " " + textOf(page, "eatnum.value"), "2 / 100 137");
    EXPECT_EQ(page.need<Button>("button1").getString(), "免费抽1次");
    tap(page, "button2");
    EXPECT_EQ(tips(), std::vector<std::string>{"今日剩余次数不足"});
    EXPECT_NOTHING_SENT();
    tap(page, "button1");
    EXPECT_SENT("msgc12032", "activity_id: 37 type: 1");
    // free_draw_time is now 1, so the free draw is spent and the button returns to its normal
    // text.
    reply<msg::msgs12032>("activity_id: 37 draw_time: 99 free_draw_time: 1 all_draw_time: 138 reward_list: 17");
    EXPECT_EQ(page.need<Button>("button1").getString(), "抽1次");
    wait(0.2f * 18);
    // Position 17 is the third place of the wheel.
    EXPECT_EQ(needDialog(kResult).need<ItemNode>("items.scrollNode0.item").getItemId(), 101);
}

TEST_F(PrizeDrawTest, RefusedDrawStopsWheel) {
    auto& page = open(NewActivityType::kLuckyDraw);
    setItems(240, 6);
    tap(page, "button2");
    EXPECT_SENT("msgc12020", "activity_id: 43 type: 2");
    wait(1);
    reply<msg::msgs12020>("err_code: 11510");
    EXPECT_EQ(tips(), std::vector<std::string>{"今日剩余次数不足"});
    // Long enough for the tip to vanish. The empty list also shows that the stopped wheel brought
    // no second tip.
    wait(4);
    EXPECT_EQ(tips(), std::vector<std::string>());

    // A new request proves that the refusal has released the buttons.
    tap(page, "button1");
    EXPECT_SENT("msgc12020", "activity_id: 43 type: 1");
    reply<msg::msgs12020>("activity_id: 43 reward_list: 1");
    // After 5.2 seconds the light is still on its way, and one second later the dialog is open.
    // The wheel therefore starts from the beginning and doesn't continue the refused run.
    wait(0.2f * 26);
    EXPECT_EQ(scene().getDialog(kResult), nullptr);
    wait(1);
    EXPECT_NE(scene().getDialog(kResult), nullptr);
}

TEST_F(PrizeDrawTest, WheelStopsWhenActivityEnds) {
    auto& page = open(NewActivityType::kLuckyDraw);
    setItems(240, 2);
    tap(page, "button1");
    EXPECT_SENT("msgc12020", "activity_id: 43 type: 1");
    // An end time of 2 lies far in the past, so the activity ends while its wheel waits for the
    // reply.
    push<msg::msgs12009>(listed(43, 1, 2));
    wait(1.1f);
    reply<msg::msgs12020>("activity_id: 43 reward_list: 1");  // arrives after the end of the activity
    push<msg::msgs12009>(listed(43, 1));
    link().sent.clear();
    // The same page is used again: neither the end nor the late reply may leave it waiting.
    tap(page, "button1");
    EXPECT_SENT("msgc12020", "activity_id: 43 type: 1");
}

TEST_F(PrizeDrawTest, DrawAgainButtonOffersOnlyDrawsThatPlayerCanPay) {
    auto& page = open(NewActivityType::kLuckyDraw);
    skip(page, true);
    setItems(240, 8);
    tap(page, "button2");
    EXPECT_SENT("msgc12020", "activity_id: 43 type: 2");
    // Set before the reply, because the result dialog picks its offer from the tickets left. Three
    // can't pay for five draws, so it offers one.
    setItems(240, 3);
    reply<msg::msgs12020>("activity_id: 43 reward_list: [1, 2, 3, 4, 5]");
    Dialog* result = scene().getDialog(kResult);
    ASSERT_NE(result, nullptr);
    EXPECT_EQ(result->need<Button>("again").getString(), "使用1个");
    EXPECT_EQ(textOf(*result, "again.price"), "1");
    tap(*result, "again");
    EXPECT_SENT("msgc12020", "activity_id: 43 type: 1");
    setItems(240, 0);
    reply<msg::msgs12020>("activity_id: 43 reward_list: 1");
    wait(1);
    result = scene().getDialog(kResult);
    ASSERT_NE(result, nullptr);
    tap(*result, "again");
    EXPECT_EQ(tips(), std::vector<std::string>{"彩签不足"});
    // The same dialog stays open when the player can't pay, and no request is sent.
    EXPECT_EQ(scene().getDialog(kResult), result);
    EXPECT_NOTHING_SENT();
}

// The player clicks on "draw again" and once more at the same place, first in the middle and then on the right.
TEST_F(PrizeDrawTest, SlowSecondClickDoesNotPayForAnotherDraw) {
    constexpr int kTicket = 500;
    int draws = 0;
    // Gives the first clickAgain a place to repeat, away from the buttons. In later rounds it
    // repeats the tap on the previous "again" button.
    tapAt({5, 5});
    // The cost decides where the button stands. Two rounds with each cost cover a repeated click
    // at the same place as well as the change from one place to the other.
    for (const int costId : {ItemId::kDiamond, ItemId::kDiamond, kTicket, kTicket}) {
        Dialog& panel = scene().openDialog<ActivityPrizeDrawRewardPanel>(
            {.againText = "再抽1次", .againCost = {costId, 1}, .again = [&] { return ++draws > 0; }});
        wait(0.5f);
        clickAgain();
        // Stops the test if the stray click closed the dialog, because `panel` would then refer to
        // a closed one.
        ASSERT_EQ(scene().getTopDialog(), &panel);
        const int before = draws;
        tap(panel, "again");
        EXPECT_EQ(draws, before + 1);
    }
}

TEST_F(PrizeDrawTest, PrizeDialogCountsWhatNextDrawCosts) {
    setItems(500, 3);
    const Dialog& panel = scene().openDialog<ActivityPrizeDrawRewardPanel>({.againCost = {500, 1}});
    EXPECT_EQ(textOf(panel, "left.text") + textOf(panel, "left.count"), "剩余抽奖券:3");
    // The count must follow the bag while the dialog is open.
    setItems(500, 2);
    EXPECT_EQ(textOf(panel, "left.count"), "2");
}

TEST_F(PrizeDrawTest, DrawAsksForConfirmationBeforeItChecksTickets) {
    auto& page = open(NewActivityType::kActiveTable);
    // Three tickets don't pay for button2, yet the question comes first. The check for tickets
    // runs only after "ok".
    setItems(500, 3);
    tap(page, "button2");
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    EXPECT_EQ(tips(), std::vector<std::string>{"抽奖券不足"});
    EXPECT_NOTHING_SENT();
}

TEST_F(PrizeDrawTest, EndedWheelShowsTip) {
    auto& page = open(NewActivityType::kActiveTable);
    setItems(500, 3);
    push<msg::msgs12009>(listed(NewActivityType::kActiveTable, 1, 2));
    tap(page, "button1");
    EXPECT_EQ(tips(), std::vector<std::string>{"活动已结束"});
    EXPECT_NOTHING_SENT();
}

TEST_F(PrizeDrawTest, WheelIsClosedBelowItsLevel) {
    GamePlayer::instance().setLevel(5);
    push<msg::msgs12009>(listed(37, 1));
    auto* wheel = NewActivityManager::instance().getActivity<ActivityPrizeDraw>(NewActivityType::kNormalDraw);
    ASSERT_NE(wheel, nullptr);
    EXPECT_EQ(wheel->getState(), NewActivityState::kNotOpen);
    link().sent.clear();
    // Calls the model directly, so the level is checked there as well and not only on the page.
    wheel->onActivityPrizeDrawRequest(ActPrizeDrawType::kOnce);
    EXPECT_NOTHING_SENT();
    GamePlayer::instance().setLevel(10);
    // Reaching level 10 is enough: the state follows the level without a new list from the server.
    EXPECT_TRUE(wheel->isUpdating());
}

// Needs no list from the server, as the activity and its help text are available before one
// arrives.
TEST_F(PrizeDrawTest, HelpListsGuaranteedPrizes) {
    const auto* wheel = NewActivityManager::instance().getActivity<ActivityPrizeDraw>(NewActivityType::kNormalDraw);
    const std::string help = wheel->getHelpTips();
    EXPECT_NE(help.find("花费2000元宝可抽奖1次，花费9500元宝可抽奖5次"), std::string::npos) << help;
    EXPECT_NE(help.find("第10、30、50次必得珍品"), std::string::npos) << help;
    EXPECT_NE(help.find("\n第10次使用必得红将卡包1个"), std::string::npos) << help;
}
