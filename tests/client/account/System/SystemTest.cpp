/*
 * Checks the way from missing diamonds to the shop, extreme counts from the server, and the price
 * of coin exchanges. The tests push server messages and read the dialogs or the next request.
 */
#include "System/GlodChangePanel.h"

#include "Player/GamePlayer.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "support/GameTest.h"

TEST_F(GameTest, AShortfallLeadsToTheShop) {
    EXPECT_FALSE(GamePlayer::instance().checkDiamond(50));
    tap(*scene().getTopDialog(), "ok");
    wait(0.5f);
    Dialog* shop = scene().getDialog("RechargeMainUI");
    ASSERT_NE(shop, nullptr);
    // Drops the requests from opening the shop, so that the next ones belong to the tap.
    while (!nextSent().empty()) {
    }
    tap(*shop, "scrollView.scrollNode0.price");
    EXPECT_NE(nextSent().find("command_on"), std::string::npos);
    EXPECT_NE(nextSent().find("recharge 1"), std::string::npos);
    push<msg::msgs10205>("id: 1 buy_diamondNum: 60");
    EXPECT_NE(scene().find("RewardTips"), nullptr);
}

TEST_F(GameTest, CountsAtTheEndsOfTheirTypesHarmNothing) {
    const std::string ends[] = {std::to_string(INT32_MIN), std::to_string(INT32_MAX)};
    for (const std::string& end : ends) {
        // The smallest and the largest int32 overflow as soon as one is subtracted or added, so
        // each count has to be limited before it is used.
        push<msg::msgs10200>("id: 1 level: " + end + " power_buy_times: " + end);
        push<msg::msgs11313>("cur_times: " + end);
        push<msg::msgs11314>("times: " + end);
        Dialog& panel = *scene().openDialog("System.BuyPowerMain");
        tap(panel, "buy");
        panel.close();
        GamePlayer::instance().checkOpenlvLimit(1);
        EXPECT_GE(GamePlayer::instance().getSpeed(), 0);
    }
    push<msg::msgs10201>("type: 14 value: -5");
    EXPECT_EQ(GamePlayer::instance().getPowBuyTime(), 0);
}

TEST_F(GameTest, ExchangesGetDearerWithTheDay) {
    push<msg::msgs10200>("id: 1 name: 'a' level: 52 diamond: 140");
    auto& panel = scene().openDialog<GlodChangePanel>();
    wait(0.5f);
    push<msg::msgs11313>("cur_times: 2");
    EXPECT_EQ(textOf(panel, "cost"), "免费");
    EXPECT_EQ(textOf(panel, "gain"), "2.5万");
    while (!nextSent().empty()) {
    }
    tap(panel, "exchange");
    EXPECT_SENT("msgc11314", "times: 1");
    // The server doubled the gain: 2 x 25000 = 50000. With this third exchange the free ones are
    // used up, and the next one costs 150, more than the 140 diamonds here.
    push<msg::msgs11314>("times: 1 gold: 0 add_coin: 50000 beilv: 2");
    EXPECT_EQ(textOf(panel, "cost"), "150");
    tap(panel, "exchange");  // more than the lord has
    EXPECT_NOTHING_SENT();
    EXPECT_NE(scene().getDialog("TerrCommonConfirmPanel"), nullptr);
}
