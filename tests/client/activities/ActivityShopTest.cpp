/*
 * Plays shop activities from both ends: the tests act as the server on a fake link and as the
 * player on the panels. A push of `msgs12009` lists an activity with its start and end, a reply
 * then fills in its goods, and a tap on a card leads to a purchase request, a question about the
 * cost or a tip. The list has to come before a panel opens, because panels and signs read the
 * activity that the list has set up. Player, activities and sent requests are shared state, so
 * tests set level and items themselves and clear old requests before the tap they check.
 */
#include "Merchants/ActivityShop.h"

#include "Activity/ActivityPanel.h"
#include "Activity/NewActivityManager.h"
#include "Buildings/TerrSign.h"
#include "Dialog.h"
#include "Merchants/ActivityWuDaoShop.h"
#include "Player/GamePlayer.h"
#include "Util/ServerDate.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Hero.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

// Level 60 is above the level limits that appear in these tests, such as 26 for the book shop and
// 52 for one item of the score shop. A refusal thus comes from time, price or purchases unless a
// test lowers the level itself.
class ActivityShopTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GamePlayer::instance().setLevel(60);
    }
    // The lookup uses one fixed type, whichever evening is listed. The result is dereferenced
    // without a check, so the manager must hold this activity.
    static ActivityWuDaoShop& books() {
        return *NewActivityManager::instance().getActivity<ActivityWuDaoShop>(NewActivityType::kWuDaoShop1);
    }
};

}  // namespace

TEST_F(ActivityShopTest, MerchantRefusesPurchaseWithoutSilkOrAboveLimit) {
    push<msg::msgs12009>(listed(103, kNow - 60, kNow + 600));
    Dialog& panel = *scene().openDialog("NewActivity.WestShopPanel");
    EXPECT_EQ(textOf(panel, "free.number"), "10");
    reply<msg::msgs12027>("activity_id: 102 max_buy_times: 3");  // reply for another visit of the merchant
    // 6 of the 8 purchases of this visit are used, so two more reach the limit. Slot 1 has 1
    // purchase, slot 2 has used both that its item allows and shows `tips`, and slot 3 has a
    // `config_id` for which no buy button appears.
    reply<msg::msgs12027>(
        "activity_id: 103 max_buy_times: 8 total_buy_times: 6 refresh_times: 99 "
        "shop_item_list { grid_id: 1 config_id: 3 item_id: 113 price_type: 2 cur_buy_times: 1 } "
        "shop_item_list { grid_id: 2 config_id: 4 item_id: 1045 price_type: 2 cur_buy_times: 2 } "
        "shop_item_list { grid_id: 3 config_id: 77 }");
    // Opening the panel may have sent requests. They must go, or the check after the first tap
    // would count them.
    link().sent.clear();
    EXPECT_EQ(panel.need<Button>("shuaxin_button").getString(), "刷新商品");
    EXPECT_TRUE(isShown(panel, "item2.TerrAltarItemView.tips"));
    EXPECT_FALSE(isShown(panel, "item3.TerrAltarItemView.buy"));
    tap(panel, "item1.TerrAltarItemView.buy");
    EXPECT_EQ(tips(), std::vector<std::string>{"所需西域锦缎不足"});
    EXPECT_NOTHING_SENT();
    setItems(124, 100);
    tap(panel, "item1.TerrAltarItemView.buy");
    EXPECT_SENT("msgc12028", "activity_id: 103 grid_id: 1");
    reply<msg::msgs12028>("activity_id: 103 grid_id: 1 item_num: 14");
    // Both numbers count what is left. The item allows 5 purchases and now has 1 + 1, which leaves
    // 3; the visit allows 8 and now has 6 + 1, which leaves 1.
    EXPECT_EQ(textOf(panel, "item1.TerrAltarItemView.bg.number"), "(3/5)");
    EXPECT_EQ(textOf(panel, "free.number"), "1");
    reply<msg::msgs12028>("activity_id: 103 grid_id: 1 item_num: 16");
    setItems(124, 0);  // even without silk, the tip says that the limit is reached
    wait(3);
    tap(panel, "item1.TerrAltarItemView.buy");
    EXPECT_EQ(tips(), std::vector<std::string>{"已达购买次数上限"});
    // The reply reported 99 refreshes, and a further tap on the refresh button sends no request.
    tap(panel, "shuaxin_button");
    EXPECT_NOTHING_SENT();
}

TEST_F(ActivityShopTest, PackWithOwnedHeroesShowsLimitAndNote) {
    std::string heroes;
    for (const char* id : {"10004", "10054", "10104", "10154"})  // all heroes of the pack 红将卡包
        heroes += "hero_list { id: " + std::string(id) + " type_id: " + id + " } ";
    push<msg::msgs10400>(heroes);
    push<msg::msgs12009>(listed(103, kNow - 60, kNow + 600));
    Dialog& panel = *scene().openDialog("NewActivity.WestShopPanel");
    reply<msg::msgs12027>(
        "activity_id: 103 max_buy_times: 8 "
        "shop_item_list { grid_id: 1 config_id: 4 item_id: 1045 price_type: 2 cur_buy_times: 1 }");
    // The note 转为碎片 stands before the count because the player owns each hero of the pack. One of
    // two purchases is used, so 1 is left.
    EXPECT_EQ(textOf(panel, "item1.TerrAltarItemView.bg.number"), "转为碎片(1/2)");
}

TEST_F(ActivityShopTest, MerchantSellsForDiamondsOnlyWhatPlayerHasConfirmed) {
    push<msg::msgs12009>(listed(103, kNow - 60, kNow + 600));
    // Enough for the price of 880, so that the refusal below can't come from a lack of diamonds.
    GamePlayer::instance().setDiamond(9000);
    Dialog& panel = *scene().openDialog("NewActivity.WestShopPanel");
    const std::string slot = "shop_item_list { grid_id: 3 config_id: 2 item_id: 1011 price_type: 1 cur_buy_times: ";
    reply<msg::msgs12027>("activity_id: 103 max_buy_times: 8 " + slot + "0 }");
    link().sent.clear();
    tap(panel, "item3.TerrAltarItemView.buy");
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "880");
    reply<msg::msgs12035>("activity_id: 103 " + slot + "1 }");  // the price has risen while the question is open
    // The question still shows 880, the price before the first purchase was counted. Confirming it
    // must not order at a price that the player hasn't seen, so the client drops the order and
    // shows a tip. The second tap asks anew, and that answer is sent.
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"此项已结束或有变化，本次没有付费"});
    tap(panel, "item3.TerrAltarItemView.buy");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc12028", "activity_id: 103 grid_id: 3");
}

// A visit on a later day isn't open yet. If the visit is exactly a week ahead, today's visit is over.
TEST_F(ActivityShopTest, MerchantIsOpenOnlyOnDayOfVisit) {
    using enum NewActivityState;
    // Visits last 600 seconds and `kNow` is 06:13, so a start 60 seconds ahead or 900 seconds ago
    // is still on today's date. The start 900 seconds ago gives an end 300 seconds ago, hence
    // `kEnded`. The first case has a running visit and fails on level 3 alone.
    const struct {
        int64_t start;
        int level;
        NewActivityState state;
    } cases[] = {{kNow - 60, 3, kNotOpen},
                 {kNow + 60, 60, kNotStart},
                 {kNow + kDaySeconds, 60, kNotOpen},
                 {kNow + 7 * kDaySeconds, 60, kEnded},
                 {kNow + 8 * kDaySeconds, 60, kNotOpen},
                 {kNow - 60, 60, kUpdating},
                 {kNow - 900, 60, kEnded},
                 {kNow - kDaySeconds, 60, kNotOpen}};
    // The level is set before the push, and each list replaces the times of the one before. The
    // offset from `kNow` in the message tells which case failed.
    for (const auto& [start, level, state] : cases) {
        GamePlayer::instance().setLevel(level);
        push<msg::msgs12009>(listed(102, start, start + 600));
        EXPECT_EQ(NewActivityManager::instance().getActivity(102)->getState(), state) << start - kNow;
    }
}

TEST_F(ActivityShopTest, MerchantSignSaysWhenMerchantHasLeft) {
    push<msg::msgs12009>(listed(102, kNow - 60, kNow + 2));
    const auto refusal = [] { return TerrSign::find("XiYuYouShang")->refusal(); };
    // An empty refusal means that the sign lets the player in. The time in the later text comes
    // from the listed end, two seconds after `kNow`.
    EXPECT_EQ(refusal(), "");
    wait(3.5f);
    EXPECT_EQ(refusal(), "今日活动已于06:13关闭");
}

TEST_F(ActivityShopTest, ScoreShopLocksGoodsBelowTheirLevel) {
    GamePlayer::instance().setLevel(40);
    push<msg::msgs12009>(listed(109, kNow - 60, kNow + 600));
    reply<msg::msgs12036>(
        "activity_id: 109 shop_item_list { grid_id: 1 config_id: 7 item_id: 254 } "
        "shop_item_list { grid_id: 2 config_id: 4 item_id: 151 price_type: 2 cur_buy_times: 30 }");
    const auto* shop = NewActivityManager::instance().getActivity<ActivityScoreShop>(109);
    ASSERT_NE(shop, nullptr);
    // The level is compared at the time of the call: after the change to 52 the item is unlocked
    // without a new reply. The limit itself is included, as 52 is enough for 君主52级开启.
    EXPECT_EQ(shop->getGoods(1).condition, "君主52级开启");
    EXPECT_FALSE(shop->getGoods(2).isSoldOut());  // this item has no purchase limit
    GamePlayer::instance().setLevel(52);
    EXPECT_FALSE(shop->getGoods(1).isLocked());
    // A reply replaces the whole set of goods instead of adding to it, so place 1 vanishes.
    // `std::vector{2}` is a vector with the single element 2, not one of two elements.
    reply<msg::msgs12036>("activity_id: 109 shop_item_list { grid_id: 2 config_id: 4 item_id: 151 }");
    EXPECT_EQ(shop->getPlaces(), std::vector{2}) << "the server no longer sells the other item";
}

TEST_F(ActivityShopTest, GoodsThatServerNoLongerSellsDisappear) {
    push<msg::msgs12009>(listed(109, kNow - 60, kNow + 600));
    auto& panel = scene().openDialog<ActivityPanel>({.fresh = ActFreshMode::kHappy});
    const std::string book = "shop_item_list { grid_id: 2 config_id: 4 item_id: 151 price_type: 2 } ";
    reply<msg::msgs12036>("activity_id: 109 shop_item_list { grid_id: 1 config_id: 7 item_id: 254 } " + book);
    wait(1);
    const std::string cards = "page.ScoreShopTabNode.scrollView.updateItem";
    EXPECT_TRUE(isShown(panel, cards + "2"));
    reply<msg::msgs12036>("activity_id: 109 " + book);
    EXPECT_FALSE(isShown(panel, cards + "2"));
    setItems(348, 1000);
    link().sent.clear();
    // Cards are numbered by position, not by `grid_id`. With the first item gone, the book moves
    // up to card 1, and the order must still carry its own `grid_id` 2.
    tap(panel, cards + "1.buy");
    EXPECT_SENT("msgc12037", "activity_id: 109 grid_id: 2");
}

TEST_F(ActivityShopTest, OpenScoreShopLoadsItsGoodsAgainWhenWheelEnds) {
    push<msg::msgs12009>(listed(109, kNow - 60, kNow + 600) + listed(46, kNow - 60, kNow + 10));
    auto& panel = scene().openDialog<ActivityPanel>({.fresh = ActFreshMode::kHappy});
    tap(panel, "buttonList.act109");
    link().sent.clear();
    // Activity 46 ends after 10 seconds while 109 goes on. Because requests were cleared after the
    // tab was chosen, the one found here was sent during the wait.
    wait(12);
    EXPECT_SENT("msgc12036", "activity_id: 109");
}

// All four evenings share one activity object.
TEST_F(ActivityShopTest, MartialWayShopSignSaysWhenShopOpens) {
    const auto refusal = [] { return TerrSign::find("WuDaoShangDian")->refusal(); };
    // Nothing is listed yet, so the sign falls back to the weekly schedule. The hours in its texts
    // are fixed: the evening listed next lasts three seconds and starts shortly after 06:13, yet
    // the sign says 20:30~23:30.
    EXPECT_EQ(refusal(), "每周三、五、六、日的20:30~23:30开启");
    push<msg::msgs12009>(listed(105, kNow + 2, kNow + 5) +
                         listed(106, kNow + 2 * kDaySeconds, kNow + 2 * kDaySeconds + 5));
    EXPECT_EQ(refusal(), "今日20:30~23:30开启");
    wait(3.5f);
    EXPECT_EQ(refusal(), "");
    scene().openDialog("NewActivity.WudaoShopPanel");
    // About 1.5 seconds of the evening remain, and the loop allows 4. Short steps end the wait
    // soon after the panel closes, so the tip is read right away.
    for (int i = 0; i < 40 && scene().getDialog("WudaoShopPanel"); ++i) wait(0.1f);
    EXPECT_EQ(scene().getDialog("WudaoShopPanel"), nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"今日活动已结束"});
    EXPECT_EQ(refusal(), "今日活动已结束");
    link().sent.clear();
    push<msg::msgs12009>(listed(106, kNow, kNow + 900));
    wait(1.1f);
    EXPECT_EQ(refusal(), "");
    // `books()` looks up the same type as before, but the request carries 106: the shared object
    // takes over the id of the evening that is running.
    books().updateInfo();
    EXPECT_SENT("msgc12033", "activity_id: 106");
    GamePlayer::instance().setLevel(3);
    EXPECT_EQ(refusal(), "君主26级开启");
}

TEST_F(ActivityShopTest, BookIsOrderedAtPriceThatPlayerConfirmed) {
    push<msg::msgs12009>(listed(105, kNow - 60, kNow + 900));
    scene().openDialog("NewActivity.WudaoShopPanel");
    Dialog& panel = needDialog("WudaoShopPanel");
    // The items arrive as places 2, 1, 3, while the rows follow `grid_id`: row 1 is the offer for
    // 50 and row 2 the one for 500. A discount of 8 gets a label and 10 gets none.
    reply<msg::msgs12033>(
        "item_list { grid_id: 2 config_id: 2 price_type: 101 price_num: 500 item_id: 60004 item_num: 1 discount: 10 } "
        "item_list { grid_id: 1 config_id: 1 price_type: 101 price_num: 50 item_id: 60002 item_num: 1 discount: 8 "
        "remain_seconds: 3 } "
        "item_list { grid_id: 3 config_id: 3 price_type: 102 price_num: 5 item_id: 60008 item_num: 1 discount: 7 "
        "remain_seconds: 3 }");
    frame();
    GamePlayer::instance().setGold(300);
    link().sent.clear();
    const std::string first = "scrollview.updateItem1.", second = "scrollview.updateItem2.";
    EXPECT_TRUE(isShown(panel, first + "discount"));
    EXPECT_FALSE(isShown(panel, second + "discount"));
    wait(2);
    // 300 gold doesn't cover the price of 500, so this button looks disabled, whereas the offer
    // for 50 can be bought.
    EXPECT_FALSE(panel.need<Button>(second + "buybutton").looksEnabled());
    tap(panel, first + "buybutton");
    // The price rises while the question is open.
    reply<msg::msgs12034>("config_id: 1 price_type: 101 price_num: 80");
    link().sent.clear();
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    // The order names the 50 that the player confirmed, not the new price of 80. Unlike the
    // merchant, this shop sends the order and passes the confirmed price along.
    EXPECT_SENT("msgc12034", "activity_id: 105 config_id: 1 price_type: 101 price_num: 50");
    wait(5);
    EXPECT_SENT("msgc12033", "activity_id: 105");  // once for both offers that ended
    EXPECT_NOTHING_SENT();
}
