/*
 * Checks the rules of the server's shops: prices, purchase limits, entry conditions, and the times
 * at which limits and favour start afresh. A typical test gives the lord money, sends text
 * requests with ask() or get(), and compares the reply and the item changes from gains() with what
 * the rule demands. Prices and goods that the server chooses are read from its list first, and the
 * purchase is then built from them. Order matters within a test, because purchases, favour and the
 * clock moved by pass() carry over from one request to the next.
 */
#include <fmt/format.h>

#include <cmath>

#include "ServerTest.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Shop.pb.h"

namespace {
// Returns a field of the first slot in a reply.
int64_t fieldOf(const std::string& reply, const std::string& name) {
    // The search starts at the first slot, so fields of the reply's head are passed over. The
    // space before the name keeps "count" from matching inside "cost_count". The value begins
    // after the space, the name, the colon and another space: for "count" that is 5 + 3 = 8
    // characters on. A field that is not found gives 0, also when the reply has no queue_list.
    const size_t at = reply.find(" " + name + ": ", reply.find("queue_list"));
    return at == std::string::npos ? 0 : std::stoll(reply.substr(at + name.size() + 3));
}
}  // namespace

TEST_F(ServerTest, ShopOfferIsSoldOnceForItsPrice) {
    // Item, price, count and order come from the server's list, so the test holds for whatever
    // offer stands in the first slot, as long as it costs 战功 and no more than the 400000 given
    // below.
    const std::string goods = ask<msg::msgc11305>("shop_type: 11");
    const auto item = static_cast<int>(fieldOf(goods, "award_id"));
    const int64_t price = fieldOf(goods, "cost_count"), count = fieldOf(goods, "count");
    const std::string order = "shop_type: 11 index: 1 order: " + std::to_string(fieldOf(goods, "order"));
    giveItems(player, {{107, 400000}});
    EXPECT_EQ(fieldOf(ask<msg::msgc11306>(order), "buy_times"), 1);
    EXPECT_EQ(gains(), fmt::format("战功 -{}, {}", price, changeOf(item, count)));
    EXPECT_TRUE(has(ask<msg::msgc11305>("shop_type: 11"), " favour: 2 "));
    EXPECT_EQ(ask<msg::msgc11306>(order), "err_code: 该商品已售罄");
    // The order number ties a purchase to the goods the player saw. One that does not match the
    // slot is refused, so that nobody buys something other than what was shown.
    EXPECT_EQ(ask<msg::msgc11306>("shop_type: 11 index: 2 order: 999"), "err_code: 商品已更新，请重新选择");
}

// In the tables, the same goods are also offered for diamonds, but with a much lower weight.
TEST_F(ServerTest, ScoreShopSeldomAsksForDiamonds) {
    const auto offers = get<msg::msgs11305, msg::msgc11305>("shop_type: 12");
    const auto forDiamonds = std::ranges::count(offers.queue_list(), Item::diamond, &msg::msgcommonshop::cost_id);
    EXPECT_LT(forDiamonds, offers.queue_list_size() / 2);
}

TEST_F(ServerTest, PaidRefreshesBringMysteryMerchant) {
    giveItems(player, {{Item::diamond, 100000}});
    // Without tokens, each refresh after the free ones has to take diamonds, which makes the price
    // steps visible.
    setItems(118, 0);  // tokens that pay for refreshes
    const int64_t diamonds = countOf(player, Item::diamond);
    for (int i = 0; i < 3 + 3; ++i) ask<msg::msgc11307>("shop_type: 10");  // the first three are free
    // Six refreshes were made: three free ones, then paid ones for 50, 50 and 100.
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 50 - 50 - 100);
    // This is the seventh refresh and the fourth paid one, hence the 4 expected below. The favour
    // in its reply must agree with the favour in the shop's list.
    const auto favour = get<msg::msgs11307, msg::msgc11307>("shop_type: 10").favours();
    const auto shop = get<msg::msgs11305, msg::msgc11305>("shop_type: 10");
    EXPECT_GT(favour, 0);
    EXPECT_EQ(std::tuple(shop.favour(), shop.gold_refresh_time()), std::tuple(favour, 4));
    // Counts the refreshes that did not bring the merchant, whose message must be the last one
    // received. If he comes with the seventh request of this loop, the count is 6. A count of 100
    // means the loop gave up, which the upper check reports.
    int refreshes = 0;
    do {
        ask<msg::msgc11307>("shop_type: 10");
    } while (received().back() != "msgs11308" && ++refreshes < 100);
    EXPECT_GT(refreshes, 5);
    EXPECT_LT(refreshes, 100);
    const std::string goods = ask<msg::msgc11308>("shop_type: 20");
    // The merchant stays for one hour.
    EXPECT_TRUE(has(goods, fmt::format("last_time: {}", now() + 3600)));
    // The discount is in tenths of the price, and fractions are rounded up: a cost of 25 with
    // discount 7 gives 17.5, so 18 is paid.
    const auto price = static_cast<int64_t>(
        std::ceil(static_cast<double>(fieldOf(goods, "cost_count") * fieldOf(goods, "discount")) / 10));
    ask<msg::msgc11309>("shop_type: 20 index: 1");
    EXPECT_EQ(gains(), changeOf(fieldOf(goods, "cost_id"), -price) + ", " +
                           changeOf(fieldOf(goods, "award_id"), fieldOf(goods, "count")));
    // The favour stays until the merchant leaves, and the number of paid refreshes is reset each day.
    EXPECT_TRUE(has(ask<msg::msgc11305>("shop_type: 10"), " favour: 300 "));
    pass(86400);
    const std::string next = ask<msg::msgc11305>("shop_type: 10");
    EXPECT_FALSE(has(next, " favour: 300 "));
    EXPECT_TRUE(has(next, "gold_refresh_time: 0"));
}

TEST_F(ServerTest, PurchasesBringMysteryMerchant) {
    command("level 64");
    setItems(302, 1'000'000);
    setItems(118, 100);  // tokens that pay for refreshes
    // Looks through the whole of player.names, because a refresh as well as a purchase can bring
    // the merchant.
    const auto isHere = [this] { return std::ranges::count(player.names, "msgs11308") > 0; };
    const std::string shop = "shop_type: 13 ";
    int deliveries = 0;
    // Each delivery is one refresh followed by purchases from up to eight places, and the 100
    // tokens match the limit of 100 refreshes. Both loops stop once the merchant is here. The
    // delivery that brought him is counted too, so more than 3 means he came with the fourth at
    // the earliest.
    for (; !isHere() && deliveries < 100; ++deliveries) {
        ask<msg::msgc11307>(shop);
        for (int place = 1; place <= 8 && !isHere(); ++place)
            ask<msg::msgc11306>(shop + "index: " + std::to_string(place));
    }
    EXPECT_GT(deliveries, 3);
    EXPECT_LT(deliveries, 100);
    EXPECT_TRUE(has(ask<msg::msgc11305>(shop), " favour: 300 ")) << "the favour stays until the merchant leaves";
}

TEST_F(ServerTest, LegionShopRenewsAtHalfPastNineAndChecksLevel) {
    command("post 5");  // joins a legion
    command("level 19");
    const auto buy = [this] { return ask<msg::msgc12143>("shop_type: 31 order: 1 index: 1 item_id: 151"); };
    EXPECT_EQ(buy(), "err_code: 尚未达到购买条件");
    command("level 20");
    // Enough for three purchases at 10000 each; the test makes two.
    giveItems(player, {{127, 30000}});
    EXPECT_TRUE(has(buy(), "buy_times: 1"));
    EXPECT_EQ(gains(), "贡献币 -10000, 强化石 +400");
    EXPECT_EQ(buy(), "err_code: 该商品已售罄");
    // The purchases are reset at 21:30.
    const int64_t evening = serverMidnight(now()) + 21 * 3600 + 1800, left = evening - now();
    pass(static_cast<double>(left > 0 ? left : left + 86400) - 10);
    EXPECT_EQ(buy(), "err_code: 该商品已售罄");
    pass(20);
    EXPECT_TRUE(has(buy(), "buy_times: 1"));
}

TEST_F(ServerTest, LegionShopSlotsOpenWithBuildingLevel) {
    command("post 5");
    command("level 60");
    giveItems(player, {{127, 100000}, {176, 100000}, {Item::diamond, 100000}});
    // A reference into the legion's own data, so the new level takes effect without building
    // anything.
    msg::msggroupbuild& shop = ownLegion(player).buildings.at(2);
    shop.set_level(3);  // opens eight slots
    // The message passed as sell serves only to name the type of the purchase request; its content
    // is not used. That lets one check serve three shops with different messages.
    const auto tryLast = [this](auto sell, const std::string& kind, auto goods) {
        EXPECT_EQ(goods.shop_item_list_size(), 14);  // the number of slots at the building's highest level
        std::string answers;
        // Place 8 is the last open slot and place 9 the first closed one, so one purchase must
        // succeed and the other must be refused.
        for (const int place : {8, 9}) {
            const auto& slot = goods.shop_item_list(place - 1);
            answers += this->ask<decltype(sell)>(kind + "order: " + std::to_string(slot.order()) +
                                                 " index: " + std::to_string(place)) +
                       "\n";
        }
        EXPECT_TRUE(has(answers, "buy_times: 1"));
        EXPECT_TRUE(has(answers, "err_code: 尚未达到购买条件"));
    };
    tryLast(msg::msgc12123(), "type: 29 ", get<msg::msgs12122, msg::msgc12122>("type: 29"));
    tryLast(msg::msgc12145(), "shop_type: 30 ", get<msg::msgs12144, msg::msgc12144>("shop_type: 30"));
    tryLast(msg::msgc12158(), "", get<msg::msgs12157, msg::msgc12157>());
}

TEST_F(ServerTest, ArenaRankShopRefusesLordWithoutRank) {
    // With plenty of diamonds, the refusal cannot be due to the price.
    giveItems(player, {{Item::diamond, 1000000}});
    EXPECT_EQ(ask<msg::msgc12207>("shop_type: 28 index: 30 item_id: 32003"), "err_code: 尚未达到购买条件");
}

TEST_F(ServerTest, GoodsForHighestTierRemainAvailableAfterFall) {
    setItems(Item::gold, 100'000'000);
    const auto buy = [this] { return ask<msg::msgc11311>("shop_type: 25 index: 4"); };
    command("tier 7");
    EXPECT_EQ(buy(), "err_code: 尚未达到购买条件");
    // Reaching tier 8 once is enough: the shop goes by the highest tier the lord has had, not by
    // the present one.
    for (const char* tier : {"tier 8", "tier 7"}) command(tier);
    EXPECT_TRUE(has(buy(), "buy_times: 1"));
}

TEST_F(ServerTest, ArenaShopLimitsAreResetDaily) {
    setItems(125, 1000);
    for (int day = 1; day <= 2; ++day) {
        for (int i = 0; i < 3; ++i) {
            ask<msg::msgc12209>("index: 1");
            EXPECT_EQ(gains(), "竞技币 -30, 许褚碎片 +1");
        }
        EXPECT_EQ(ask<msg::msgc12209>("index: 1"), "err_code: 该商品已售罄");
        EXPECT_TRUE(has(ask<msg::msgc12208>(), "buy_times: 3"));
        pass(86400);
    }
}

TEST_F(ServerTest, TournamentShopLimitsAreResetWeekly) {
    // Exactly enough for two weeks: 2 × 2 × 2500. In the second week nothing is left when the
    // third purchase is tried, yet the reply must still name the limit and not the lack of money.
    setItems(335, 10'000);
    for (int week = 1; week <= 2; ++week) {
        for (int i = 0; i < 2; ++i) {
            ask<msg::msgc11316>("trench: 3");
            EXPECT_EQ(gains(), "竞猜积分 -2500, 战谱匣 +1");
        }
        EXPECT_EQ(ask<msg::msgc11316>("trench: 3"), "err_code: 该商品已售罄");
        pass(7 * 86400.0);
    }
}

TEST_F(ServerTest, ItemShopPriceRisesWithEachPurchase) {
    // The second purchase of the day costs 180 instead of 120. After a day the price is back at
    // 120.
    for (const char* change : {"元宝 -120, 司马法 +20", "元宝 -180, 司马法 +20"}) {
        ask<msg::msgc10607>("buy_index: 4");
        EXPECT_EQ(gains(), change);
    }
    EXPECT_TRUE(has(ask<msg::msgc10608>(), "index_list: 4 count_list: 2"));
    pass(86400);
    ask<msg::msgc10607>("buy_index: 4");
    EXPECT_EQ(gains(), "元宝 -120, 司马法 +20");
}

TEST_F(ServerTest, LordEquipmentShopRequiresLevel) {
    setItems(307, 100);
    EXPECT_EQ(ask<msg::msgc10609>("pos: 3 item_id: 110115"), "err_code: 尚未达到购买条件");
    command("level 55");
    ask<msg::msgc10609>("pos: 3 item_id: 110115");
    EXPECT_EQ(gains(), "寒天石 -30, 君主头盔·玄铁 +1");
}

TEST_F(ServerTest, StratagemCooldownAddsUpAndEndsForDiamonds) {
    ask<msg::msgc11301>("id: 1");
    EXPECT_EQ(gains(), "财源滚滚 +1");
    EXPECT_EQ(ask<msg::msgc11301>("id: 1"), "id: 1 last_refresh_time: 3600");
    for (int i = 0; i < 3; ++i) ask<msg::msgc11301>("id: 10");
    EXPECT_EQ(ask<msg::msgc11301>("id: 1"),
              "err_code: 计策尚在冷却");  // the cooldown is already longer than ten hours
    // The server calculates the price itself.
    EXPECT_TRUE(has(ask<msg::msgc11303>("index: 1 item_num: 2 gold: 1"), "item_id: 2001"));
    // Two units cost 200, although the request names a price of 1. The next request has no gold
    // field and takes three items instead, at the same yield of 10000 a unit.
    EXPECT_EQ(gains(), "元宝 -200, 银币 +20000");
    ask<msg::msgc11303>("index: 2 item_num: 3");
    EXPECT_EQ(gains(), "五谷丰登 -3, 粮草 +30000");
    // Two uses of stratagem 1 and three of stratagem 10 count. The refused one does not, nor do
    // the two exchanges.
    EXPECT_EQ(timesDone(player, ProgressType::kPlanUsed), 5);
    // Ends the whole cooldown at once for diamonds, so the time shown afterwards is 0.
    ask<msg::msgc11302>();
    EXPECT_EQ(gains(), "元宝 -7800");
    EXPECT_EQ(ask<msg::msgc11300>(), "last_refresh_time: 0");
}
