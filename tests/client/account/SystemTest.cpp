/*
 * Tests recharge, rebates, stamina purchases and coin exchanges through the dialogs. Server
 * messages set the state of the player, taps cause requests, and the tests compare the shown texts
 * with what was sent. Several tests click again after a dialog has opened or closed, to show that
 * a hasty click doesn't pay for anything. The sent list is cleared before a step whose requests
 * are checked.
 */
#include "Recharge/GlodChangePanel.h"

#include <algorithm>

#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "platform/Application.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "proto/Vip.pb.h"
#include "support/GameTest.h"

TEST_F(GameTest, MissingDiamondsOpenRechargeShop) {
    EXPECT_FALSE(GamePlayer::instance().checkDiamond(50));
    tap(needDialog("TerrCommonConfirmPanel"), "ok");
    wait(0.5f);
    Dialog* shop = scene().getDialog("RechargeMainUI");
    ASSERT_NE(shop, nullptr);
    link().sent.clear();
    tap(*shop, "scrollView.updateItem1.price");
    tap(needDialog("ConfirmPanel"), "ok");  // confirms that the rebate of the first recharge is used
    // The payment needs two answers: the first accepts that the rebate is used up, the second
    // accepts the price. The requests follow only after both.
    tap(needDialog("TerrCommonConfirmPanel"), "ok");
    EXPECT_NE(nextSent().find("command_on"), std::string::npos);
    EXPECT_NE(nextSent().find("recharge 1"), std::string::npos);
    push<msg::msgs10205>("id: 1 buy_diamondNum: 60");
    EXPECT_NE(scene().find("RewardTips"), nullptr);
}

TEST_F(GameTest, RechargeShopShowsBonusOfNextPurchase) {
    // Pushes the whole state of the player and returns the first item of the shop. The argument
    // adds the fields in which the cases differ.
    const auto first = [this](const std::string& more) {
        push<msg::msgs10200>("id: 1 name: 'a' first_pay_list: 1 diamond_id: 1 diamond_buy_times: 2 " + more);
        return SystemManager::instance().getShopItemList().front();
    };
    struct Case {
        const char *name, *record;
        int64_t target, bonus;
        bool hasReward;
    };
    // The item gives a bonus of 600, or 3000 while a rebate is ready. A rebate becomes ready when
    // the last purchase passes a threshold: 1030 - 98 = 932 is below 1000, so that purchase
    // reached it, while 600 - 6 = 594 and 600 are on the same side. From 2100 - 1200 = 900, the
    // target is still 1000, the first threshold passed.
    const Case cases[] = {
        {"rebate is ready before the first purchase", "", 0, 3000, true},
        {"between two rebates", "total_recharge_num: 600 last_recharge_num: 6", 1000, 600, false},
        {"the last purchase has reached a threshold", "total_recharge_num: 1030 last_recharge_num: 98", 1000, 3000,
         true},
        {"a purchase that passes two thresholds counts for the first",
         "total_recharge_num: 2100 last_recharge_num: 1200", 1000, 3000, true},
        {"repeated rebate, not reached yet",
         "total_recharge_num: 10648 last_recharge_num: 6 charge_list { id: 1 times: 4 }", 0, 600, false},
        {"repeated rebate, reached", "total_recharge_num: 10648 last_recharge_num: 6 charge_list { id: 1 times: 6 }", 0,
         3000, true},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(first(one.record).bonus, one.bonus) << one.name;
        EXPECT_EQ(SystemManager::instance().getCurDiamondBuyReward().target, one.target) << one.name;
        EXPECT_EQ(SystemManager::instance().hasBuyReward(), one.hasReward) << one.name;
    }
}

TEST_F(GameTest, PurchaseUpdatesRebateInRechargeShop) {
    push<msg::msgs10200>("id: 1 name: 'a' total_recharge_num: 960 last_recharge_num: 6 first_pay_list: 1");
    Dialog& shop = *scene().openDialog("System.RechargeMainUI");
    EXPECT_EQ(textOf(shop, "rebate.progress"), "960 / 1000");
    push<msg::msgs10205>("id: 24 buy_diamondNum: 60 first_pay_list: [1, 24]");  // gift packs don't count for the rebate
    EXPECT_EQ(scene().find("RewardTips"), nullptr);
    EXPECT_EQ(textOf(shop, "rebate.progress"), "960 / 1000");
    // The purchase adds 68 and takes the total from 960 past 1000, so the next one gets the
    // rebate.
    push<msg::msgs10205>("id: 3 buy_diamondNum: 740 total_recharge_num: 1028 first_pay_list: [1, 3]");
    EXPECT_EQ(textOf(shop, "rebate.tip"), "<A2>本次充值3倍返利(1次机会)");
    link().sent.clear();
    tap(shop, "scrollView.updateItem1.price");
    tap(needDialog("ConfirmPanel"), "ok");  // confirms that the rebate is used
    EXPECT_EQ(textOf(needDialog("TerrCommonConfirmPanel"), "text"), "确定支付<A2>6元<A0>购买600元宝（送3000元宝）吗？");
    // The wait lets the question open completely. The repeated click must not answer it, or the
    // player would pay without having read it.
    wait(0.5f);
    clickAgain();
    EXPECT_NOTHING_SENT();
}

TEST_F(GameTest, ClickAfterPaymentOpensNoOtherPayment) {
    push<msg::msgs10200>("id: 1 name: 'a' total_recharge_num: 960 last_recharge_num: 6");
    Dialog& shop = *scene().openDialog("System.RechargeMainUI");
    wait(0.5f);
    link().sent.clear();
    tap(shop, "scrollView.updateItem1.price");
    tap(needDialog("TerrCommonConfirmPanel"), "ok");
    EXPECT_NE(nextSent(), "");
    wait(0.5f);
    // The question has closed and the shop is visible again, so this click could reach a price and
    // ask for a second payment.
    clickAgain();
    EXPECT_EQ(scene().getDialog("TerrCommonConfirmPanel"), nullptr);
}

TEST_F(GameTest, RechargeShopShowsOnlyTriplesAfterLastRebateBand) {
    push<msg::msgs10200>("id: 1 name: 'a' total_recharge_num: 960 last_recharge_num: 6 first_pay_list: 1");
    Dialog& shop = *scene().openDialog("System.RechargeMainUI");
    // These nodes belong to a band with a threshold to reach. They and rebate.triples exclude each
    // other.
    const std::string ofBand[] = {"rebate.tip", "rebate.help", "rebate.bar", "rebate.progress"};
    for (const std::string& node : ofBand) EXPECT_TRUE(isShown(shop, node)) << node;
    EXPECT_FALSE(isShown(shop, "rebate.triples"));
    // This total lies behind the last band. The purchase that follows adds 6, which gives 10654,
    // and makes the open shop show the new state.
    push<msg::msgs10200>("id: 1 name: 'a' total_recharge_num: 10648 last_recharge_num: 6 first_pay_list: 1");
    push<msg::msgs10205>("id: 1 buy_diamondNum: 60 total_recharge_num: 10654 first_pay_list: 1");
    for (const std::string& node : ofBand) EXPECT_FALSE(isShown(shop, node)) << node;
    EXPECT_TRUE(isShown(shop, "rebate.triples"));
}

TEST_F(GameTest, ExtremeCountsOfPurchasesAreHandled) {
    const std::string ends[] = {std::to_string(INT32_MIN), std::to_string(INT32_MAX)};
    // Each count gets the smallest and the largest int32, where adding or subtracting one would
    // overflow. The dialog is opened, used and closed with each of them.
    for (const std::string& end : ends) {
        push<msg::msgs10200>("id: 1 level: " + end + " power_buy_times: " + end);
        push<msg::msgs11313>("cur_times: " + end);
        push<msg::msgs11314>("times: " + end);
        Dialog& panel = *scene().openDialog("System.BuyPowerMain");
        tap(panel, "buy");
        reply<msg::msgs10204>("buy_times: " + end);
        panel.close();
        GamePlayer::instance().checkOpenlvLimit(1);
        EXPECT_GE(GamePlayer::instance().getSpeed(), 0);
    }
    // A negative count from the server is taken as no purchase.
    push<msg::msgs10201>("type: 14 value: -5");
    EXPECT_EQ(GamePlayer::instance().getPowBuyTime(), 0);
}

TEST_F(GameTest, StaminaIsSoldUntilLastPurchaseOfDay) {
    push<msg::msgs10200>("id: 1 name: 'a' level: 52");
    const struct {
        int stamina, bought, diamonds;
        bool isSent;
    } cases[] = {{120, 0, 0, false},  // a free purchase would be wasted
                 {119, 0, 0, true},   {120, 1, 100, true},  {120, 1, 99, false},
                 {120, 4, 600, true}, {120, 5, 9000, false}};
    for (const auto& [stamina, bought, diamonds, isSent] : cases) {
        push<msg::msgs10201>("type: 5 value: " + std::to_string(stamina));
        push<msg::msgs10201>("type: 10 value: " + std::to_string(diamonds));
        reply<msg::msgs10204>("buy_times: " + std::to_string(bought));
        // Only the request of the purchase itself shall be compared, not one caused by the new
        // values.
        link().sent.clear();
        SystemManager::instance().onBuyPowerRequest();
        EXPECT_EQ(nextSent(), isSent ? "msgc10204 {}" : "") << stamina << " " << bought << " " << diamonds;
    }
}

TEST_F(GameTest, CoinExchangeCostsMoreAfterFreeOnes) {
    push<msg::msgs10200>("id: 1 name: 'a' level: 52 diamond: 1000");
    auto& panel = scene().openDialog<GlodChangePanel>();
    wait(0.5f);
    // Two exchanges are used and the third is still free, with a basic gain of 25000 coins.
    push<msg::msgs11313>("cur_times: 2");
    EXPECT_EQ(textOf(panel, "exchanges.cost"), "免费");
    EXPECT_EQ(textOf(panel, "exchanges.gain"), "2.5万");
    EXPECT_EQ(panel.need<Button>("exchanges.once").getString(), "免费兑换");
    link().sent.clear();
    tap(panel, "exchanges.once");
    EXPECT_SENT("msgc11314", "times: 1");
    // The gain is doubled to 50000. It was the last free exchange, so the price changes to 150.
    push<msg::msgs11314>("times: 1 gold: 0 add_coin: 50000 beilv: 2");
    EXPECT_EQ(textOf(panel, "exchanges.cost"), "150");
    link().sent.clear();
    for (int i = 0; i < 5; ++i) {  // more clicks after the last free exchange
        wait(1.3f);
        clickAgain();
    }
    // The repeated clicks may open the question about the price, but they must not spend diamonds.
    EXPECT_NOTHING_SENT();
    // After this tick, the next exchange at the same price is sent without a question. It is valid
    // only until the price rises: at 300 the question appears again.
    tap(needDialog("CostConfirmPanel"), "prices.notips");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11314", "times: 1");
    push<msg::msgs11314>("times: 1 gold: 150 add_coin: 25000 beilv: 1");
    wait(0.5f);
    tap(panel, "exchanges.once");
    wait(0.1f);
    EXPECT_SENT("msgc11314", "times: 1");
    push<msg::msgs11314>("times: 2 gold: [150, 150] add_coin: [25000, 25000] beilv: [1, 1]");
    tap(panel, "exchanges.once");
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "300");
    // One diamond less than the price of 300, so the tap leads to the dialog about missing
    // diamonds and not to a request.
    push<msg::msgs10201>("type: 10 value: 299");
    needDialog("CostConfirmPanel").close();
    wait(0.5f);
    tap(panel, "exchanges.once");  // costs more diamonds than the player has
    EXPECT_NOTHING_SENT();
    EXPECT_NE(scene().getDialog("TerrCommonConfirmPanel"), nullptr);
}

TEST_F(GameTest, CoinExchangeRequestsNewPriceAfterMidnight) {
    // Both are in milliseconds; 86,400,000 are one day.
    constexpr int64_t kNight = 1'700'000'000'000, kDay = 86'400'000;
    push<msg::msgs10200>("id: 1 name: 'a' level: 52 diamond: 1000");
    push<msg::msgs10202>("cur_time: " + std::to_string(kNight));
    auto& panel = scene().openDialog<GlodChangePanel>();
    wait(0.5f);
    push<msg::msgs11313>("cur_times: 7");
    push<msg::msgs10202>("cur_time: " + std::to_string(kNight + kDay));
    link().sent.clear();
    // This result belongs to the new day and must not be added to the seven exchanges of the day
    // before. The client can't know the new count, so it asks the server for it.
    push<msg::msgs11314>("times: 1 gold: 0 add_coin: 25000 beilv: 1");
    EXPECT_SENT("msgc11313", "");
    // The new day has one exchange, so the next one is free again.
    push<msg::msgs11313>("cur_times: 1");
    EXPECT_EQ(textOf(panel, "exchanges.cost"), "免费");
}

TEST_F(GameTest, CoinExchangeIsAvailableAgainAtMidnight) {
    constexpr int64_t kNight = 1'700'000'000'000, kDay = 86'400'000;
    push<msg::msgs10200>("id: 1 name: 'a' level: 52 diamond: 1000");
    push<msg::msgs10202>("cur_time: " + std::to_string(kNight));
    auto& panel = scene().openDialog<GlodChangePanel>();
    // Ten is the limit at this level without a membership card, so the panel shows that none are
    // left.
    push<msg::msgs11313>("cur_times: 10");
    EXPECT_TRUE(isShown(panel, "none"));
    push<msg::msgs10202>("cur_time: " + std::to_string(kNight + kDay));
    link().sent.clear();
    EventDispatcher::instance().dispatcher(day_passed);
    // Exactly one request: the open panel must ask for the new count, but not repeatedly.
    EXPECT_EQ(std::ranges::count(link().sent, 11313, &FakeLink::Sent::command), 1);
    push<msg::msgs11313>("cur_times: 0");
    EXPECT_FALSE(isShown(panel, "none"));
    EXPECT_EQ(textOf(panel, "exchanges.cost"), "免费");
}

TEST_F(GameTest, ExchangeLimitMentionsMembershipOnlyWithoutCard) {
    push<msg::msgs10200>("id: 1 name: 'a' level: 52 diamond: 1000");
    push<msg::msgs10202>("cur_time: 1700000000000");
    auto& panel = scene().openDialog<GlodChangePanel>();
    push<msg::msgs11313>("cur_times: 10");
    EXPECT_EQ(textOf(panel, "none.note"), "今日兑换次数已用完，会员每日可兑换更多次");
    EXPECT_TRUE(isShown(panel, "none.vip"));
    // The end of the card is in seconds, while the current time is in milliseconds, so the card is
    // valid for another 1000 seconds. It raises the limit from 10 to 15, and the open panel allows
    // exchanges again without a new count.
    push<msg::msgs11700>("vip_list { id: 2 end_time: 1700001000 }");
    EXPECT_FALSE(isShown(panel, "none"));
    push<msg::msgs11313>("cur_times: 15");
    // With the card there is nothing more to gain from a membership, so the note and the button
    // for it disappear.
    EXPECT_EQ(textOf(panel, "none.note"), "今日次数已用完");
    EXPECT_FALSE(isShown(panel, "none.vip"));
}

TEST_F(GameTest, MultipleCoinExchangesShowResultsOneByOne) {
    push<msg::msgs10200>("id: 1 name: 'a' level: 20 diamond: 1000");
    auto& panel = scene().openDialog<GlodChangePanel>();
    wait(0.5f);
    push<msg::msgs11313>("cur_times: 7");  // of ten exchanges
    tap(panel, "exchanges.many");
    Dialog& question = needDialog("GlodMutilChangePanel");
    wait(0.5f);
    // Three of ten exchanges are left, and they cost 300 each: 3 x 300 = 900, which the 1000
    // diamonds cover.
    EXPECT_EQ(textOf(question, "cost"), "x900");
    link().sent.clear();
    tap(question, "exchange");
    EXPECT_SENT("msgc11314", "times: 3");
    push<msg::msgs11314>("times: 3 gold: [300, 300, 300] add_coin: [20000, 40000, 20000] beilv: [1, 2, 1]");
    // The ten exchanges count as used at once, while their results are still appearing one after
    // another.
    EXPECT_TRUE(isShown(panel, "none.vip"));
    EXPECT_EQ(textOf(panel, "records.scrollNode0.gain"), "2万");
    EXPECT_EQ(panel.find("records.scrollNode1"), nullptr);
    wait(2);
    // The second result has the factor 2, so it carries the mark for luck. After two seconds all
    // three are shown.
    EXPECT_TRUE(isShown(panel, "records.scrollNode1.lucky"));
    EXPECT_NE(panel.find("records.scrollNode2"), nullptr);
}
