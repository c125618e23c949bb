/*
 * Feeds the client server messages written as protobuf text, taps widgets by their path, then
 * checks labels, tips and outgoing requests. The fixture first puts the player into a legion with
 * an open shop. Both steps empty the queue of sent requests, so a test sees what its own taps
 * caused. Several tests send more messages while a dialog is open, because it must refresh or
 * close without being reopened. Countdown checks count on the one second that opening a dialog
 * takes.
 */
#include <nlohmann/json.hpp>

#include "Legion/FamilyManager.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Group.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "proto/Player.pb.h"
#include "support/WarTest.h"

// The silk bags (锦囊) of the legion, and the barracks shop of the legion war.

namespace {

class WarShopTest : public WarTest {
protected:
    // The starting state allows purchases: 1000 diamonds, post 2 in the legion and a shop open for
    // an hour. Tests for refusals take one of these away.
    void SetUp() override {
        WarTest::SetUp();
        push<msg::msgs10200>("id: 100 level: 60 diamond: 1000");
        enterFamily(2);
        openShop("shop_key: 1011");
    }
    // Each call also sets the legion's funds back to 1500000, so calling it in the middle of a
    // test undoes earlier spending.
    void enterFamily(int post) {
        push<msg::msgs12109>("group_id: 7");
        reply<msg::msgs12102>(
            "group_info { group_id: 7 group_name: '桃园' level: 2 money: 1500000 member_list { id: 100 title: " +
            std::to_string(post) + " } }");
        clearSent();
    }
    void openShop(const std::string& info) {
        reply<msg::msgs13060>(info + " over_time: " + std::to_string(now() + 3600));
        clearSent();
    }
    // Each call of nextSent takes one request from the queue, and an empty string means that none
    // is left.
    void clearSent() {
        while (!nextSent().empty()) {
        }
    }
    Dialog& open(const char* panel, const nlohmann::json& argument = nullptr) {
        Dialog& dialog = *scene().openDialog(panel, argument);
        wait(1);
        return dialog;
    }
    // The trailing dot lets callers append a child's name: good(1) + "num" becomes
    // "scrollView.updateItem1.unlock.num".
    static std::string good(int place) { return "scrollView.updateItem" + std::to_string(place) + ".unlock."; }
    void expectRefusal(Dialog& shop, int place, const char* tip) {
        wait(4);  // until the last tip has disappeared
        tap(shop, good(place) + "buybutton");
        // The whole list is compared, so a tip left over from an earlier step would fail the test.
        EXPECT_EQ(tips(), std::vector<std::string>{tip});
        EXPECT_NOTHING_SENT();
    }
};

}  // namespace

TEST_F(WarShopTest, StrategyPanelShowsBagsDuringWar) {
    load("", -1250 + 1800);  // the map opened 1250 seconds ago
    auto& panel = open("Family.FamilyPlanPanel");
    EXPECT_EQ(textOf(panel, "stock.num"), "900/3000");
    // At 1250 seconds, 250 remain until second 1500. One has passed while the dialog opened, which
    // leaves 249, or 4:09.
    EXPECT_EQ(textOf(panel, "stock.refill.time"), "00:04:09");  // a second has passed
    EXPECT_EQ(panel.need<ScrollView>("goods.list").getItems().size(), 10u);
    EXPECT_EQ(textOf(panel, "goods.list.scrollNode0.name"), "天火屠城");
    EXPECT_EQ(textOf(panel, "goods.list.scrollNode0.cost"), "消耗锦囊:600");
    // The message carries the new total, not an increase. The label stops at the maximum of 3000,
    // and a full stock needs no countdown.
    push<msg::msgs13067>("trick_value: 3100");
    EXPECT_EQ(textOf(panel, "stock.num"), "3000/3000");
    EXPECT_FALSE(isShown(panel, "stock.refill"));
    push<msg::msgs13024>("group_id: 7 rank: 2");  // the player's legion is out of the war
    EXPECT_FALSE(isShown(panel, "stock"));
    EXPECT_TRUE(isShown(panel, "goods.list"));
    push<msg::msgs12109>("group_id: 0");
    EXPECT_TRUE(panel.isClosing());
}

TEST_F(WarShopTest, StrategyDialogShowsPricesAndBags) {
    auto& panel = open("Map.JunCeUsePanel", {{"city", 3}});
    EXPECT_EQ(textOf(panel, "bags"), "锦囊900");
    EXPECT_EQ(textOf(panel, "list.updateItem1.cost"), "锦囊600");
    push<msg::msgs13067>("trick_value: 599");
    EXPECT_EQ(textOf(panel, "bags"), "锦囊599");
}

TEST_F(WarShopTest, ShopItemShowsNextPriceAndRemainingPurchases) {
    // The server counts purchases already made, while the label shows those still allowed: 10 - 3
    // = 7 for the first item and 10 - 10 = 0 for the second.
    openShop("shop_key: 1011 role_solt_list { solt: 1 num: 3 } role_solt_list { solt: 2 num: 10 }");
    auto& panel = open("FamilyRating.FamilyWarShopPanel", {{"cityId", 3}});
    EXPECT_EQ(textOf(panel, good(1) + "num"), "限购(7/10)");
    EXPECT_EQ(textOf(panel, good(1) + "price.count"), "240");
    EXPECT_TRUE(isShown(panel, good(1) + "discount"));
    EXPECT_EQ(textOf(panel, good(2) + "num"), "限购(0/10)");
    EXPECT_FALSE(isShown(panel, good(2) + "buybutton"));
    EXPECT_TRUE(isShown(panel, good(2) + "purchased"));
    EXPECT_FALSE(isShown(panel, "tex"));

    tap(panel, good(1) + "buybutton");
    EXPECT_SENT("msgc13061", "solt: 1 item_id: 249 city_id: 3");
    reply<msg::msgs13061>("role_solt_list { solt: 1 num: 4 } reward { id: 249 num: 100000 }");
    EXPECT_EQ(textOf(panel, good(1) + "num"), "限购(6/10)");
}

TEST_F(WarShopTest, LegionFundsDecreaseOnlyAfterConfirmation) {
    auto& panel = open("FamilyRating.FamilyWarShopPanel", {{"cityId", 3}});
    tap(panel, "tep2");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "tex.num"), "0/100");
    const auto funds = [] { return FamilyManager::instance().getMyFamilyFunds(); };
    tap(panel, good(1) + "buybutton");
    EXPECT_SENT("msgc13062", "solt: 1 item_id: 249 city_id: 3");
    // A failed purchase must leave the funds alone and request both the shop and the legion again.
    reply<msg::msgs13062>("err_code: 13082");
    EXPECT_SENT("msgc13060", "");  // other members may have bought the goods or spent the funds
    EXPECT_SENT("msgc12102", "");
    EXPECT_EQ(funds(), 1500000);
    tap(panel, good(1) + "buybutton");
    EXPECT_SENT("msgc13062", "solt: 1 item_id: 249 city_id: 3");
    // The reply contains no funds, so the client subtracts the price itself: 1500000 - 1000000 =
    // 500000.
    reply<msg::msgs13062>("share_solt_list { solt: 1 num: 1 } jifen: 120");
    EXPECT_EQ(funds(), 500000);
    EXPECT_EQ(textOf(panel, "tex.num"), "120/180");
    // A purchase with diamonds doesn't reduce the legion's funds.
    tap(panel, good(4) + "buybutton");
    EXPECT_SENT("msgc13062", "solt: 4 item_id: 249 city_id: 3");
    // The reply lists every slot bought so far, not just the new one. The 180 points reach the
    // goal of 180 exactly, so the label moves on to the next goal, 280.
    reply<msg::msgs13062>("share_solt_list { solt: 1 num: 1 } share_solt_list { solt: 4 num: 1 } jifen: 180");
    EXPECT_EQ(funds(), 500000);
    EXPECT_EQ(textOf(panel, "tex.num"), "180/280");

    expectRefusal(panel, 2, "所需军团资金不足");
    // This restores the funds to 1500000, and the refusal that follows is about the post.
    enterFamily(5);
    expectRefusal(panel, 3, "当前军团职务暂时无权限购买");
}

TEST_F(WarShopTest, OpenShopShowsNewGoodsAndClosesWithPeriod) {
    auto& panel = open("FamilyRating.FamilyWarShopPanel", {{"cityId", 3}});
    EXPECT_EQ(textOf(panel, "time"), "距商店关闭：00:59:59");
    push<msg::msgs10200>("id: 100 level: 60 diamond: 100");
    clearSent();
    tap(panel, good(1) + "buybutton");
    EXPECT_NOTHING_SENT();
    // A different shop key arrives while the panel is open, so its items must be rebuilt in place:
    // 10 - 2 = 8 purchases remain.
    openShop("shop_key: 1013 role_solt_list { solt: 1 num: 2 }");
    EXPECT_EQ(textOf(panel, good(1) + "num"), "限购(8/10)");
    reply<msg::msgs13060>("shop_key: 0");
    EXPECT_TRUE(panel.isClosing());

    openShop("shop_key: 1011");
    auto& again = open("FamilyRating.FamilyWarShopPanel", {{"cityId", 3}});
    push<msg::msgs12109>("group_id: 0");
    EXPECT_TRUE(again.isClosing());
}

TEST_F(WarShopTest, StoreLegionWarPanelSendsNoPurchase) {
    auto& panel = open("Store.StoreLegionWarPanel");
    tap(panel, good(1) + "buybutton");
    EXPECT_NOTHING_SENT();
}
