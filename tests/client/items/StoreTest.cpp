/*
 * Checks the client's shops from both ends: a test feeds in server messages written as protobuf
 * text, taps buttons or calls the manager, and compares the requests sent and the nodes shown. The
 * fixture runs a server clock from a fixed midnight, builds the texts of offers, and finds the
 * open page and its cells. Sent messages wait in a queue that is read from the front. A test
 * therefore empties the queue before it checks that a certain request comes next or that nothing
 * is sent. The shops that share a tabbed panel are tested along with others that have panels or
 * messages of their own.
 */
#include "Store/StoreManager.h"

#include "Player/DayEvents.h"
#include "Store/GeneralStorePanel.h"
#include "Store/StoreItemView.h"
#include "Store/StoreMainPanel.h"
#include "Tournament/CompetitionShopPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Match.pb.h"
#include "proto/Monster.pb.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "support/GameTest.h"

namespace {

using enum StoreType;
using Strings = std::vector<std::string>;

// The text helpers return fragments that end in a space, so that tests can join them with + into
// one message.
class StoreTest : public GameTest {
protected:
    void SetUp() override {
        // The base class comes first because the messages below need a running client. The queue
        // is cleared at the end, so that a test doesn't start with requests caused by this data.
        GameTest::SetUp();
        // Midnight at the server, 2020-01-01 in UTC+8.
        push<msg::msgs10202>("cur_time: " + std::to_string(kMidnight * 1000));
        setLord(12);
        clearSent();
    }
    // Moves the server time forward. The client notices it a second later.
    void pass(int64_t seconds) {
        // The message carries an absolute time in milliseconds, built from the sum of all steps.
        // After pass(61) and pass(60) the server is at kMidnight + 121, however long the test has
        // waited in between.
        m_time += seconds;
        push<msg::msgs10202>("cur_time: " + std::to_string((kMidnight + m_time) * 1000));
        wait(1.1f);
    }
    // The text in `more` replaces all four default amounts. A test that passes "gold: 10" sends no
    // amount of diamonds, battle merit or soul.
    void setLord(int level, const std::string& more = "gold: 500 diamond: 1000 zhangong: 1000 soul: 1000") {
        push<msg::msgs10200>("id: 1 level: " + std::to_string(level) + " " + more);
    }
    void clearSent() {
        // nextSent() removes the message that it returns, and an empty text means that the queue
        // is empty.
        while (!nextSent().empty()) {
        }
    }
    // The enum value is the number used in the messages, so kZhangong gives "shop_type: 11 ".
    static std::string type(StoreType store) { return "shop_type: " + std::to_string(static_cast<int>(store)) + " "; }
    // Returns an offer of a common shop, by default for 300 battle merit.
    static std::string goods(int index, int itemId, int currency = 107, const std::string& more = "cost_count: 300") {
        return "queue_list { index: " + std::to_string(index) + " order: " + std::to_string(100 + index) +
               " award_id: " + std::to_string(itemId) + " count: 5 cost_id: " + std::to_string(currency) + " " + more +
               " } ";
    }
    // Returns the fields for refreshes that come every hour; the last one was half an hour ago.
    static std::string period(int free, int maxFree) {
        return "refresh_interval: 3600 init_time: " + std::to_string(kMidnight - 1800) +
               " refresh_time: " + std::to_string(free) + " refresh_max_time: " + std::to_string(maxFree) + " ";
    }
    // Nothing is sent back here. If the shop has no offers yet, page() stays null until the test
    // replies. The second of waiting also counts for countdowns.
    StoreMainPanel& open(StoreType tab = kZhangong) {
        auto& panel = scene().openDialog<StoreMainPanel>({.tabs = tab});
        wait(1);
        return panel;
    }
    // Returns the page that is open, or null.
    Node* page() {
        // A page lies one level below the children of "page". Hidden pages stay in the tree, so
        // visibility decides which one is open.
        for (const auto& child : needDialog<StoreMainPanel>().need("page").getChildren()) {
            for (const auto& shown : child->getChildren()) {
                if (shown->isVisible()) return shown.get();
            }
        }
        return nullptr;
    }
    // Places count from 1 in the order of display. That order can differ from the slot index in
    // the messages, because the list is sorted.
    Node& cell(Node& view, size_t place) { return *view.need<ScrollView>("scrollView").getItems().at(place - 1); }
    size_t count(Node& view) { return view.need<ScrollView>("scrollView").getItems().size(); }

    static constexpr int64_t kMidnight = 1577808000;
    StoreManager& stores = StoreManager::instance();

private:
    int64_t m_time = 0;
};

}  // namespace

// The reply to a purchase contains just the bought slot, and the other slot and the existing cells
// must survive it.
TEST_F(StoreTest, PurchaseUpdatesOnlyItsOwnSlot) {
    open();
    EXPECT_SENT("msgc11305", "shop_type: 11");
    EXPECT_NOTHING_SENT();
    // No page is shown before the offers have arrived.
    EXPECT_EQ(page(), nullptr);
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 113) + goods(2, 20005, 107, "cost_count: 5000"));
    ASSERT_NE(page(), nullptr);
    EXPECT_EQ(textOf(cell(*page(), 1), "unlock.name"), "升星石");
    EXPECT_EQ(textOf(cell(*page(), 2), "unlock.num"), "(0/30)");

    // The lord has 1000 battle merit and this offer costs 5000, so the client refuses by itself
    // and doesn't ask the server.
    tap(cell(*page(), 2), "unlock.buybutton");
    EXPECT_EQ(tips(), Strings{"所需战功不足"});
    EXPECT_NOTHING_SENT();
    // The cell is kept by reference to compare its address after the purchase. If the page built
    // new cells for each reply, the comparison below would fail.
    Node& first = cell(*page(), 1);
    tap(first, "unlock.buybutton");
    EXPECT_SENT("msgc11306", "shop_type: 11 order: 101 index: 1 award_id: 113");
    // The same offer comes back with buy_times: 1, which turns the button into the "purchased"
    // mark. The favour arrives in the same message and is shown against its maximum of 300.
    reply<msg::msgs11306>(type(kZhangong) + goods(1, 113, 107, "cost_count: 300 buy_times: 1") + "favour: 20");
    EXPECT_EQ(textOf(*page(), "bg3.haogandu"), "20/300");
    EXPECT_EQ(&cell(*page(), 1), &first);
    EXPECT_TRUE(isShown(first, "unlock.purchased"));
    EXPECT_FALSE(isShown(first, "unlock.buybutton"));
    EXPECT_FALSE(isShown(cell(*page(), 2), "unlock.purchased"));
}

// A failed reply must not count as loaded offers, or the tab would stay empty.
TEST_F(StoreTest, ShopTabRequestsOffersAgainAfterError) {
    StoreMainPanel& panel = open();
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 113));
    clearSent();
    // The second round proves the repetition: after the error of the first round, the same tap
    // sends the same request again.
    for (int i = 0; i < 2; ++i) {
        tap(panel, "tep1");
        EXPECT_SENT("msgc11305", "shop_type: 10");
        EXPECT_EQ(page(), nullptr);  // the page of the other shop is hidden
        reply<msg::msgs11305>("err_code: 11305");
    }
    reply<msg::msgs11305>(type(kJianghun) + goods(1, 20013, 110));
    EXPECT_EQ(count(*page()), 1u);
    // Now the offers are loaded, so selecting the tab again needs no request.
    tap(panel, "tep1");
    EXPECT_NOTHING_SENT();
}

// The lord has level 12 and the requested tab needs 64. The panel explains this and loads shop 11
// in its place.
TEST_F(StoreTest, LockedShopTabOpensFirstShop) {
    open(kAnimalShop);
    EXPECT_EQ(tips(), Strings{"君主64级开启"});
    EXPECT_SENT("msgc11305", "shop_type: 11");
}

// The number after the slash is what the next star needs: 100 fragments for a beast that the
// player doesn't have, 200 at star 1. At star 5 a text says that there is no further star.
TEST_F(StoreTest, BeastFragmentsShowCountForNextStar) {
    setLord(64);
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 101002 num: 12 }");
    open(kAnimalShop);
    reply<msg::msgs11305>(type(kAnimalShop) + goods(1, 101002, 302));
    const auto note = [this] { return textOf(cell(*page(), 1), "unlock.num"); };
    EXPECT_EQ(note(), "(12/100)");
    const std::pair<int, const char*> stars[] = {{1, "(12/200)"}, {5, "已满星"}};
    for (const auto& [star, text] : stars) {
        push<msg::msgs14300>("monster_list { type_id: 100002 level: 1 star: " + std::to_string(star) + " }");
        // The offers are sent again after each change of the star, and the note is read after
        // that.
        push<msg::msgs11305>(type(kAnimalShop) + goods(1, 101002, 302));
        EXPECT_EQ(note(), text);
    }
}

TEST_F(StoreTest, ShopWithoutRefreshIntervalStaysValid) {
    open();
    // This reply has a last_time but no refresh_interval. After 120 seconds last_time lies a
    // minute in the past, yet the data of this shop must remain valid.
    reply<msg::msgs11308>(type(kZhangong) + goods(1, 113) + "last_time: " + std::to_string(kMidnight + 60));
    pass(120);
    EXPECT_TRUE(stores.getStoreBy(kZhangong)->isDataValid());
}

// Many shops have messages of their own, and some replies don't contain the type of their shop.
TEST_F(StoreTest, EachShopUsesItsOwnMessages) {
    // Runs one shop through its whole cycle of request, offers, purchase and reply. The message
    // types are template parameters that can't be deduced, so the calls have to name them through
    // check.operator().
    const auto check = [&]<class Info, class Purchase>(StoreType store, const std::string& ask, const std::string& buy,
                                                       const std::string& slots) {
        SCOPED_TRACE(static_cast<int>(store));
        stores.onGetStoreInfoRequest(store);
        EXPECT_EQ(nextSent(), ask);
        const auto whose = [&]<class M>(const M&) {
            // The shop type is added just for messages that have such a field, since the text of
            // the others couldn't be parsed with it. The lambda is a template because `requires`
            // can test for a missing member only if the type depends on a template parameter.
            if constexpr (requires(M message) { message.shop_type(); }) return type(store);
            return std::string();
        };
        reply<Info>(whose(Info()) + slots);
        const StoreSlot* slot = stores.getSlot(store, 1);
        ASSERT_NE(slot, nullptr);
        stores.onBuyStoreItemRequest(*slot);
        EXPECT_EQ(nextSent(), buy);
        // Cuts the text at the last closing brace, so that buy_times lands inside the offer:
        // "queue_list { index: 1 }" becomes "queue_list { index: 1 buy_times: 1 }".
        reply<Purchase>(whose(Purchase()) + slots.substr(0, slots.rfind('}')) + " buy_times: 1 }");
        // Fetches the slot again to read what the manager has stored. This also shows that a reply
        // without a shop type has reached the right shop.
        EXPECT_EQ(stores.getSlot(store, 1)->buyTimes, 1);
    };
    // The legion shops name their fields differently: item_id and item_num in place of award_id
    // and count. The same offer serves four shops, whose purchase requests still differ.
    const std::string legion =
        "shop_item_list { order: 3 index: 1 item_id: 113 item_num: 2 cost_id: 127 cost_count: 9 }";
    check.operator()<msg::msgs11308, msg::msgs11309>(
        kJifenMystery, "msgc11308 {shop_type: 22}", "msgc11309 {shop_type: 22 index: 1 order: 101 award_id: 113}",
        "last_time: 1999999999 queue_list { index: 1 order: 101 award_id: 113 }");
    check.operator()<msg::msgs11310, msg::msgs11311>(kRankBaoge, "msgc11310 {shop_type: 25}",
                                                     "msgc11311 {shop_type: 25 index: 1 award_id: 113}",
                                                     "queue_list { index: 1 }");
    check.operator()<msg::msgs12206, msg::msgs12207>(kArenaBaoge, "msgc12206 {shop_type: 28}",
                                                     "msgc12207 {shop_type: 28 index: 1 item_id: 1045}",
                                                     "queue_list { index: 1 item_id: 1045 }");
    check.operator()<msg::msgs12208, msg::msgs12209>(kArena, "msgc12208 {shop_type: 27}",
                                                     "msgc12209 {shop_type: 27 index: 1}",
                                                     "queue_list { index: 1 item_id: 20054 }");
    check.operator()<msg::msgs12122, msg::msgs12123>(StoreType::kFamilyContribution, "msgc12122 {type: 29}",
                                                     "msgc12123 {type: 29 order: 3 index: 1 item_id: 113}", legion);
    check.operator()<msg::msgs12142, msg::msgs12143>(
        kFamilyLevel, "msgc12142 {shop_type: 31}", "msgc12143 {shop_type: 31 order: 3 index: 1 item_id: 113}", legion);
    // This request also contains the price. The 9 is the offer's cost_count, but price_type is 102
    // although the offer has cost_id 127.
    check.operator()<msg::msgs12144, msg::msgs12145>(
        kFamilyShare, "msgc12144 {shop_type: 30}",
        "msgc12145 {shop_type: 30 order: 3 index: 1 item_id: 113 price_type: 102 price_num: 9}", legion);
    check.operator()<msg::msgs12157, msg::msgs12158>(kFamilyFight, "msgc12157 {}", "msgc12158 {order: 3 index: 1}",
                                                     legion);
}

TEST_F(StoreTest, NeighbouringOffersOfSameItemAreSortedByPriceExceptInArenaPavilion) {
    // Fills a list without any panel and returns the slot numbers in the order of display. The
    // numbers are copied, as the list is gone when the lambda returns.
    const auto slots = [](StoreType store) {
        auto list = create<ScrollView>();
        showGoods(*list, store);
        std::vector<int> ids;
        for (const auto& cell : list->getItems()) ids.push_back(static_cast<StoreItemView&>(*cell).getSlot());
        return ids;
    };
    // Slots 1 and 2 sell the same item for 900 and 300, so they swap places. Slot 3 also costs 300
    // but sells another item and stays behind them.
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 121, 107, "cost_count: 900") + goods(2, 121) + goods(3, 113));
    EXPECT_EQ(slots(kZhangong), (std::vector{2, 1, 3}));
    // The same pair of prices keeps the server's order in this shop.
    reply<msg::msgs12206>(
        "queue_list { index: 7 item_id: 121 cost_count: 900 } queue_list { index: 8 item_id: 121 cost_count: 300 }");
    EXPECT_EQ(slots(kArenaBaoge), (std::vector{7, 8}));
}

TEST_F(StoreTest, NewOffersReplaceOldOnes) {
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 113) + goods(2, 151) + goods(3, 121));
    // The second list has no slot 3, which must disappear and not linger from the first list.
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 116) + goods(2, 151));
    EXPECT_EQ(stores.getStoreBy(kZhangong)->getAllObjects().size(), 2u);
    EXPECT_EQ(stores.getSlot(kZhangong, 1)->itemId, 116);
    auto& errors = expectErrors();
    // The reply to a purchase must contain exactly one offer. Two offers and none are each
    // reported as an error, and slot 1 keeps item 116.
    reply<msg::msgs11306>(type(kZhangong) + goods(1, 113) + goods(2, 113));
    reply<msg::msgs11306>(type(kZhangong));
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_EQ(stores.getSlot(kZhangong, 1)->itemId, 116);
}

// A purchase for diamonds asks for confirmation first, and the offers can change while the
// question is open.
TEST_F(StoreTest, PurchaseForDiamondsIsCancelledIfOfferHasChanged) {
    open();
    const std::string offer = goods(1, 113, 102, "cost_count: 15");
    reply<msg::msgs11305>(type(kZhangong) + offer);
    clearSent();
    // Taps the button and returns the question, or null if none has opened. Nothing may be sent
    // before the player agrees.
    const auto buy = [&] {
        tap(cell(*page(), 1), "unlock.buybutton");
        wait(1);
        EXPECT_NOTHING_SENT();
        return scene().getDialog("CostConfirmPanel");
    };
    Dialog* question = buy();
    // The new offer has the same index 1 and order 101 as the old one, so these two numbers alone
    // can't reveal the change. Without a check of the offer itself, the player would pay 900 for
    // something he agreed to buy for 15.
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 151, 102, "cost_count: 900"));
    tap(*question, "ok");
    EXPECT_NOTHING_SENT();
    wait(1);
    // A new question about the current offer works as usual, and 1000 diamonds are enough for it.
    tap(*buy(), "ok");
    EXPECT_SENT("msgc11306", "shop_type: 11 order: 101 index: 1 award_id: 151");
}

TEST_F(StoreTest, ShopRefreshIsFreeThenCostsTokenThenDiamonds) {
    open();
    // Sets the number of free refreshes left, out of at most 3. The player has already paid for
    // two refreshes, which determines the price below.
    const auto is = [&](int free) {
        reply<msg::msgs11305>(type(kZhangong) + period(free, 3) + "gold_refresh_time: 2 favour: 20 " + goods(1, 113));
        clearSent();
    };
    is(1);
    EXPECT_TRUE(isShown(*page(), "refreshing.next"));
    // Half an hour is left at midnight, and open() has used up one second of it.
    EXPECT_EQ(textOf(*page(), "refreshing.next.free_time"), "00:29:59");
    EXPECT_EQ(textOf(*page(), "bg3.haogandu"), "20/300");
    tap(*page(), "refreshing.cleanbutton");
    EXPECT_SENT("msgc11307", "shop_type: 11");
    // The tip shows the difference from the favour known before: 34 - 20 = 14. This reply has no
    // offers, so the client requests them separately.
    reply<msg::msgs11307>(type(kZhangong) + "favours: 34");
    EXPECT_EQ(tips(), Strings{"好感度增加14"});
    EXPECT_SENT("msgc11305", "shop_type: 11");

    is(0);
    // Without free refreshes, a token from the bag is used, and this too happens without a
    // question.
    push<msg::msgs10601>("bag_item_list { id: 5 type_id: 119 num: 2 }");
    EXPECT_EQ(textOf(*page(), "refreshing.num"), "当前刷新令·战：2");
    tap(*page(), "refreshing.cleanbutton");
    EXPECT_SENT("msgc11307", "shop_type: 11");
    // The error ends the request. No offers are requested after it, as the check for silence below
    // also covers this moment.
    reply<msg::msgs11307>("err_code: 11305");

    // Without tokens the refresh costs diamonds, and now the client has to ask first.
    push<msg::msgs10601>("bag_item_list { id: 5 type_id: 119 num: 0 }");
    tap(*page(), "refreshing.cleanbutton");
    wait(1);
    EXPECT_NOTHING_SENT();
    // Price of the third paid refresh.
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "100");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11307", "shop_type: 11");
}

TEST_F(StoreTest, OpenShopRequestsNewOffersWhenPeriodEnds) {
    StoreMainPanel& panel = open();
    // Both periods end at kMidnight + 1800. The open shop has 1 free refresh of 3, the hidden one
    // has 2 of 3.
    reply<msg::msgs11305>(type(kZhangong) + period(1, 3) + goods(1, 113));
    reply<msg::msgs11305>(type(kJianghun) + period(2, 3) + goods(1, 20013));
    clearSent();
    EXPECT_FALSE(stores.hasStoreRedDot(kJianghun));
    // One second past the end of the period, the client counts a free refresh for each shop
    // without waiting for a reply: 2 of 3 gives no red dot, 3 of 3 does.
    pass(1801);
    EXPECT_SENT("msgc11305", "shop_type: 11");
    EXPECT_NOTHING_SENT();  // the page of the other shop isn't open
    EXPECT_FALSE(stores.hasStoreRedDot(kZhangong));
    EXPECT_TRUE(stores.hasStoreRedDot(kJianghun));  // the free refreshes have reached their maximum
    tap(panel, "tep1");
    EXPECT_SENT("msgc11305", "shop_type: 10");
    // The request hasn't been answered yet, but the old offers stay visible. A shop that has never
    // been loaded shows no page at this point.
    EXPECT_NE(page(), nullptr);
    // Without a refresh interval, no countdown is shown.
    reply<msg::msgs11305>(type(kJianghun) + goods(1, 20013));
    wait(2);
    EXPECT_FALSE(isShown(*page(), "refreshing.next"));
}

TEST_F(StoreTest, MysteryMerchantReplacesShopPageUntilHeLeaves) {
    StoreMainPanel& panel = open();
    // Lets a merchant come who stays until `stays` seconds after midnight. One offer is free, the
    // other costs 15 with a discount of 7 tenths, so its price is 15 * 0.7 = 10.5.
    const auto comes = [&](StoreType store, int64_t stays) {
        reply<msg::msgs11308>(type(store) + "last_time: " + std::to_string(kMidnight + stays) + " " +
                              goods(1, 113, 102, "cost_count: 0") + goods(2, 151, 102, "cost_count: 15 discount: 7"));
    };
    reply<msg::msgs11305>(type(kZhangong) + goods(1, 113));
    reply<msg::msgs11305>(type(kJianghun) + goods(1, 113));
    // This merchant belongs to the other tab. The open page keeps its "refreshing" node, by which
    // the test recognises an ordinary shop; a merchant's page has "leave" instead.
    comes(kJianghunMystery, 100);
    EXPECT_NE(page()->find("refreshing"), nullptr);
    EXPECT_TRUE(stores.hasStoreRedDot(kJianghun));  // one offer is free
    comes(kZhangongMystery, 60);
    ASSERT_NE(page()->find("leave"), nullptr);
    EXPECT_TRUE(isShown(cell(*page(), 1), "unlock.free"));
    EXPECT_EQ(textOf(cell(*page(), 2), "unlock.price.count"), "10.5");
    clearSent();
    // One second after his time the ordinary page returns by itself, and the red dot for his free
    // offer goes away.
    pass(61);
    EXPECT_NE(page()->find("refreshing"), nullptr);
    EXPECT_SENT("msgc11305", "shop_type: 11");  // the favour is used up when the merchant leaves
    EXPECT_FALSE(stores.hasStoreRedDot(kZhangong));

    clearSent();
    tap(panel, "tep1");
    // The merchant of this tab stays until second 100 and is still here. Sending him away needs a
    // confirmation, and the request names his own type 20, not type 10 of the shop he replaces.
    tap(*page(), "leave");
    wait(1);
    EXPECT_NOTHING_SENT();
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc11312", "shop_type: 20");
    reply<msg::msgs11312>(type(kJianghunMystery));
    EXPECT_NE(page()->find("refreshing"), nullptr);
    comes(kJianghunMystery, 10);  // his time has already passed
    EXPECT_NE(page()->find("refreshing"), nullptr);
}

TEST_F(StoreTest, TierShopStaysOpenAfterLossOfTier) {
    // The current tier 3 is below the highest tier 4. With this pair slot 2 must be open and slot
    // 3 locked.
    push<msg::msgs11200>("rank_level: 3 max_rank_level: 4");
    open(kRankBaoge);
    reply<msg::msgs11310>(type(kRankBaoge) + "queue_list { index: 1 } queue_list { index: 2 } queue_list { index: 3 }");
    EXPECT_TRUE(isShown(cell(*page(), 2), "unlock"));
    EXPECT_FALSE(isShown(cell(*page(), 3), "unlock"));
}

TEST_F(StoreTest, LevelShopShowsNextLockedSlots) {
    open(kJianghunBaoge);
    std::string slots;
    // The server sends far more slots than the page may show. Slot 99 must do no harm, neither to
    // the count nor to the text that everything is open.
    for (int i = 1; i <= 25; ++i) slots += "queue_list { index: " + std::to_string(i) + " } ";
    reply<msg::msgs11310>(type(kJianghunBaoge) + slots + "queue_list { index: 99 }");
    EXPECT_EQ(count(*page()), 5u);
    EXPECT_TRUE(isShown(cell(*page(), 3), "unlock"));
    EXPECT_EQ(textOf(cell(*page(), 4), "kong.condition"), "君主14级解锁");
    EXPECT_EQ(textOf(*page(), "text"), "小乔提示：快快提升君主等级，珍宝拿到你手软");
    setLord(16);
    // The page is checked after an empty bag message that follows the new level.
    push<msg::msgs10601>();
    EXPECT_EQ(count(*page()), 6u);
    EXPECT_TRUE(isShown(cell(*page(), 5), "unlock"));
    setLord(120);
    push<msg::msgs10601>();
    EXPECT_EQ(textOf(*page(), "text"), "珍宝已全部开放");
}

TEST_F(StoreTest, LockedGoodOfFameShopOpensFamePage) {
    setLord(30, "mingwang: 6000");
    open(kMingWangBaoge);
    reply<msg::msgs11310>(type(kMingWangBaoge) + "queue_list { index: 1 } queue_list { index: 2 }");
    // Taps the locked part of the cell, which leads to the place where the player can raise his
    // fame.
    tap(cell(*page(), 1), "kong");
    Dialog* lord = scene().getDialog("LordPanel");
    ASSERT_NE(lord, nullptr);
    EXPECT_TRUE(isShown(*lord, "page.FameUpTab"));
}

TEST_F(StoreTest, LordEquipmentShopGrowsWithLordLevel) {
    setLord(55, "equip_stone: 29");
    clearSent();
    open(kHeroEquipShop);
    // The client knows the pieces of this shop by itself and requests no offers.
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(count(*page()), 10u);
    tap(cell(*page(), 3), "unlock.buybutton");
    EXPECT_EQ(tips(), Strings{"所需寒天石不足"});
    // One more stone makes the difference between refusal and purchase, so the piece costs exactly
    // 30.
    setLord(70, "equip_stone: 30");
    clearSent();
    push<msg::msgs10601>();
    EXPECT_EQ(count(*page()), 18u);
    for (int i = 0; i < 2; ++i) {  // the player can buy the same piece repeatedly
        tap(cell(*page(), 3), "unlock.buybutton");
        EXPECT_SENT("msgc10609", "pos: 3 item_id: 110115");
        // The reply doesn't reduce the stones on the client. That is why the second round can buy
        // again with the same 30.
        reply<msg::msgs10609>("pos: 3 item_id: 110115");
    }
}

TEST_F(StoreTest, LegionShopOffersExpireAtHalfPastNine) {
    const std::string slot = "shop_item_list { order: 1 index: 1 item_id: 113 ";
    // Asks the manager to renew the offers if they are outdated, and returns whether it has sent
    // something. One message is taken from the queue, so the queue must be empty before the call.
    const auto isOld = [&] {
        stores.refreshExpiredStore(StoreType::kFamilyContribution);
        return !nextSent().empty();
    };
    reply<msg::msgs12122>(slot + "}");
    // Moves to 21:29, one minute before the offers expire. The next step goes to 21:31.
    pass(21 * 3600 + 29 * 60);
    clearSent();
    EXPECT_FALSE(isOld());
    pass(120);
    reply<msg::msgs12123>(slot + "buy_times: 1 }");  // the reply to a purchase doesn't count as new offers
    clearSent();
    EXPECT_TRUE(isOld());
    reply<msg::msgs12122>(slot + "}");
    EXPECT_FALSE(isOld());
    // The client requests the offers again after news about the legion's buildings.
    reply<msg::msgs12119>("building_list { type: 2 level: 2 }");
    EXPECT_TRUE(isOld());
}

TEST_F(StoreTest, LegionShopsShowWhyPurchaseIsRefused) {
    const auto slot = [](int index, int order) {
        return "shop_item_list { order: " + std::to_string(order) + " index: " + std::to_string(index) +
               " item_id: 113 cost_id: 101 cost_count: 1 } ";
    };
    // Returns the tip if the client refuses, otherwise the name of the request, such as
    // "msgc12143" without its fields. The result is empty if neither happens. The wait keeps a tip
    // from being counted in the next call.
    const auto buy = [&](StoreType store, int index) {
        stores.getSlot(store, index)->requestBuy();
        const std::string sent = nextSent();
        const Strings said = tips();
        wait(3);
        return said.empty() ? sent.substr(0, sent.find(' ')) : said.front();
    };
    setLord(12, "gold: 10");
    clearSent();
    const std::string hall = "building_list { type: 1 level: 1 } ";
    reply<msg::msgs12119>(hall + "building_list { type: 2 level: 1 }");
    // Apart from the index, the two offers differ just in their order, 1 and 9, and they meet
    // different conditions: the level of the lord and that of the legion's hall.
    reply<msg::msgs12142>(type(kFamilyLevel) + slot(1, 1) + slot(2, 9));
    EXPECT_EQ(buy(kFamilyLevel, 1), "君主等级不足");
    EXPECT_EQ(buy(kFamilyLevel, 2), "军团议事厅等级不足");
    setLord(20, "gold: 10");
    clearSent();
    EXPECT_EQ(buy(kFamilyLevel, 1), "msgc12143");
    reply<msg::msgs12143>("err_code: 11305");  // the offers of the shop have changed
    EXPECT_SENT("msgc12142", "shop_type: 31");
    wait(3);
    EXPECT_EQ(buy(kFamilyLevel, 1), "msgc12143");
    reply<msg::msgs12143>(slot(1, 1));

    // Here both orders are 1, so the index decides: with the shop building at level 1, slot 4 can
    // be bought and slot 5 can't.
    reply<msg::msgs12122>(slot(4, 1) + slot(5, 1));
    EXPECT_EQ(buy(StoreType::kFamilyContribution, 5), "");  // the slot is still locked
    EXPECT_EQ(stores.getSlot(StoreType::kFamilyContribution, 5)->condition.getText(), "军团商店建筑2级解锁");
    EXPECT_EQ(buy(StoreType::kFamilyContribution, 4), "msgc12123");
    reply<msg::msgs12123>(slot(4, 1));

    setLord(20, "contributionbi: 10");
    // The purchases are counted for the shop as a whole, outside the slot. The offers must arrive
    // before the cell is created and refreshed, because the cell looks up its slot in the manager.
    const auto looksOpen = [&](const std::string& bought) {
        reply<msg::msgs12144>(type(kFamilyShare) + "shop_buy_times: " + bought + " " + slot(1, 1));
        const auto cell = create<StoreItemView>(StoreItemView::Args{.store = kFamilyShare, .slot = 1});
        cell->refresh();
        return cell->need<Button>("unlock.buybutton").looksEnabled();
    };
    // The limit is 10: after 9 purchases the button looks enabled, after 10 it doesn't, and a
    // purchase is refused with a tip.
    EXPECT_TRUE(looksOpen("9"));
    EXPECT_FALSE(looksOpen("10"));
    EXPECT_EQ(buy(kFamilyShare, 1), "购买次数已达上限");
}

TEST_F(StoreTest, NewDayRequestsArenaOffersIfTheyWereLoaded) {
    const auto isAsked = [&] {
        EventDispatcher::instance().dispatcher(day_passed);
        bool isFound = false;
        // Other features may react to a new day too, so the loop reads the whole queue and looks
        // for this one request.
        for (std::string sent; !(sent = nextSent()).empty();) isFound |= sent == "msgc12208 {shop_type: 27}";
        return isFound;
    };
    EXPECT_FALSE(isAsked());
    reply<msg::msgs12208>("queue_list { index: 1 item_id: 20054 }");
    EXPECT_TRUE(isAsked());
}

TEST_F(StoreTest, ArenaShopSortsSameItemByPrice) {
    // The message has no prices, so the client takes them from its own data. The offer for 5 stays
    // last because it is another item.
    reply<msg::msgs12208>(
        "queue_list { index: 1 item_id: 20054 } queue_list { index: 2 item_id: 20054 } "
        "queue_list { index: 3 item_id: 20054 } queue_list { index: 4 item_id: 20073 }");
    auto& panel = scene().openDialog<StoreArenaPanel>();
    wait(1);
    Strings prices;
    for (const auto& offer : panel.need<ScrollView>("page.StorePage.scrollView").getItems())
        prices.push_back(textOf(*offer, "unlock.price.count"));
    EXPECT_EQ(prices, (Strings{"10", "20", "30", "5"}));
}

TEST_F(StoreTest, GeneralStoreUpdatesPurchaseLimits) {
    auto& panel = scene().openDialog<GeneralStorePanel>({.storeType = 1});
    wait(1);
    EXPECT_SENT("msgc10608", "buy_type: 1");
    // The two lists belong together by position: index 1 was bought 2 times, index 9 once. The
    // panel shows what is left, 3 - 2 = 1, and an item that isn't listed counts as not bought.
    reply<msg::msgs10608>("buy_type: 1 buy_info { index_list: 1 index_list: 9 count_list: 2 count_list: 1 }");
    EXPECT_EQ(textOf(panel, "item2.xiangou"), "限购（1/3）");
    EXPECT_EQ(textOf(panel, "item3.xiangou"), "限购（1/1）");
    tap(panel, "item2.button");
    EXPECT_SENT("msgc10607", "buy_type: 1 buy_index: 1");
    // This reply doesn't contain the new count. The client requests the counts again, and the
    // button stays enabled until they arrive.
    reply<msg::msgs10607>("buy_type: 1 buy_index: 1");
    EXPECT_SENT("msgc10608", "buy_type: 1");
    EXPECT_TRUE(panel.need<Button>("item2.button").looksEnabled());
    reply<msg::msgs10608>("buy_type: 1 buy_info { index_list: 1 count_list: 3 }");
    EXPECT_EQ(textOf(panel, "item2.xiangou"), "限购（0/3）");
    EXPECT_FALSE(panel.need<Button>("item2.button").looksEnabled());
    // Counts for another store type must not reach this panel. If they did, it would show 2 of 3.
    reply<msg::msgs10608>("buy_type: 2 buy_info { index_list: 1 count_list: 1 }");
    EXPECT_EQ(textOf(panel, "item2.xiangou"), "限购（0/3）");
    EventDispatcher::instance().dispatcher(day_passed);
    std::string last;
    for (std::string sent; !(sent = nextSent()).empty();) last = sent;
    EXPECT_EQ(last, "msgc10608 {buy_type: 1}");
}

TEST_F(StoreTest, GeneralStoreShowsPriceOfNextPurchase) {
    auto& panel = scene().openDialog<GeneralStorePanel>({.storeType = 2});
    // The price rises with the number of purchases and stays at 300 from the third on. The
    // discount mark disappears at the same point.
    for (const auto& [bought, price] : std::map<int, std::string>{{0, "120"}, {2, "240"}, {3, "300"}, {9, "300"}}) {
        SCOPED_TRACE(bought);
        reply<msg::msgs10608>("buy_type: 2 buy_info { index_list: 4 count_list: " + std::to_string(bought) + " }");
        EXPECT_EQ(textOf(panel, "item1.button.price"), price);
        EXPECT_EQ(isShown(panel, "item1.discount"), bought < 3);
        EXPECT_TRUE(panel.need<Button>("item1.button").looksEnabled()) << "items without a limit are never sold out";
    }
}

TEST_F(StoreTest, ShopShowsReceivedItemsOnlyWhileItIsOnTop) {
    const auto shows = [this] {
        // Empties the bag first, so that the same single item counts as newly received in each
        // call.
        push<msg::msgs10600>("");
        push<msg::msgs10601>("bag_item_list { id: 9 type_id: 1001 num: 1 }");
        const auto* tip = scene().find("RewardTips");
        // Waits until the tip is gone, so that the next call can't find it again. The pointer may
        // be invalid by then and is just compared with null.
        wait(5);
        return tip != nullptr;
    };
    for (const char* shop : {"Store.StoreMainPanel", "Store.CompetitionShopPanel", "PlanShop.PlanShopPanel"}) {
        SCOPED_TRACE(shop);
        Dialog& panel = *scene().openDialog(shop);
        wait(1);
        EXPECT_TRUE(shows());
        Dialog& above = *scene().openDialog("Vip.VipPanel");
        wait(1);
        EXPECT_FALSE(shows());
        above.close();
        wait(1);
        EXPECT_TRUE(shows());
        panel.close();
        wait(1);
    }
}

TEST_F(StoreTest, TournamentShopSellsForPointsAndDiamonds) {
    setLord(40, "quiz_score: 799 diamond: 9000");
    clearSent();
    auto& panel = scene().openDialog<CompetitionShopPanel>();
    wait(1);
    EXPECT_SENT("msgc11315", "");
    const auto slot = [](int place, int bought) {
        return "queue_list { trench: " + std::to_string(place) + " config_id: " + std::to_string(place) +
               " buy_times: " + std::to_string(bought) + " } ";
    };
    // The slots arrive as 6, 2, 1 but are shown by their number, so the third cell belongs to slot
    // 6.
    reply<msg::msgs11315>(slot(6, 9) + slot(2, 0) + slot(1, 4));
    EXPECT_EQ(textOf(cell(panel, 1), "unlock.num"), "限购（1/5）");
    // 799 points are too few for this offer, so the client refuses at once. The offer in the third
    // cell costs diamonds and needs a confirmation.
    tap(cell(panel, 1), "unlock.buybutton");
    EXPECT_EQ(tips(), Strings{"竞猜积分不足"});
    EXPECT_EQ(textOf(cell(panel, 3), "unlock.num"), "");  // no limit
    tap(cell(panel, 3), "unlock.buybutton");
    wait(1);
    EXPECT_NOTHING_SENT();
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11316", "trench: 6");
    // Unlike in the other shops, this reply holds the complete list. Slot 6 is missing from it and
    // disappears, and slot 1 has reached its limit of 5.
    reply<msg::msgs11316>(slot(1, 5) + slot(2, 0));
    EXPECT_EQ(count(panel), 2u);
    EXPECT_TRUE(isShown(cell(panel, 1), "unlock.purchased"));
}
