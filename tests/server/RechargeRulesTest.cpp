/*
 * Plays the server as a client would: a test sends requests for purchases, exchanges, packs, gift
 * codes and offers, and compares the replies and the changed balances with the exact values in the
 * rules. State is prepared with setAttrs(), giveItems() and command(), and pass() moves the clock
 * to the next day where a limit or reward depends on it. Counters build up within a test, so the
 * order of the purchases is part of what is checked.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "account/Recharge.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Bag.pb.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"

TEST_F(ServerTest, StaminaPriceRisesUntilDailyLimit) {
    setAttrs(player, {{PlayerAttr::diamond, 1000}});
    // The first purchase is free and the next three cost 100, 200 and 400, which makes the 700
    // diamonds checked below.
    for (const char* price : {"", "元宝 -100, ", "元宝 -200, ", "元宝 -400, "}) {
        ask<msg::msgc10204>();
        EXPECT_EQ(gains(), price + std::string("军令 +60"));
    }
    // 300 of the 1000 diamonds are left, so this refusal is about the price and not about the
    // daily limit.
    EXPECT_EQ(ask<msg::msgc10204>(), "err_code: 3");
    EXPECT_EQ(diamondsSpentSince(player), 700);
    // With more diamonds the same fifth purchase succeeds. The sixth is then refused because of
    // the limit.
    setAttrs(player, {{PlayerAttr::diamond, 600}});
    EXPECT_EQ(ask<msg::msgc10204>(), "buy_times: 5");
    EXPECT_EQ(ask<msg::msgc10204>(), "err_code: 今日次数已用完");
    // A day later the count starts again at 1.
    pass(86400);
    EXPECT_EQ(ask<msg::msgc10204>(), "buy_times: 1");
}

TEST_F(ServerTest, CoinExchangesAreLimitedByMembership) {
    setAttrs(player, {{PlayerAttr::level, 52}, {PlayerAttr::diamond, 10000}});
    const auto reply = get<msg::msgs11314, msg::msgc11314>("times: 5");
    EXPECT_EQ(gains(), "元宝 -300, 金币 +150000");  // 25,000 each, and the fifth exchange brings twice as much gold
    EXPECT_EQ(reply.times(), 5);
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(reply.beilv(i), i == 4 ? 2 : 1);
        EXPECT_EQ(reply.add_coin(i), 25'000 * reply.beilv(i));
    }
    EXPECT_EQ(ask<msg::msgc11313>(), "cur_times: 5");
    // Five more exchanges use up the day's allowance of ten, so even a single one is refused
    // afterwards.
    EXPECT_TRUE(has(ask<msg::msgc11314>("times: 5"), "times: 5"));
    EXPECT_EQ(ask<msg::msgc11314>("times: 1"), "err_code: 今日次数已用完");
}

TEST_F(ServerTest, FirstRechargeRewardsArePaidDayByDay) {
    const auto take = [this](int row) {
        return ask<msg::msgc12004>("type: 1 activity_id: 1 id: " + std::to_string(row));
    };
    const std::string refused = "err_code: 尚未达到领取条件";
    EXPECT_EQ(take(101), refused);
    command("recharge 2");
    // The doubled brace is how fmt writes a single one. It closes the entry, so the time of
    // payment must be the last field.
    EXPECT_TRUE(has(ask<msg::msgc12000>("activity_id: 1"), fmt::format("pay_id: 2 pay_time: {} }}", now())));
    take(201);
    EXPECT_EQ(gains(), "黄月英碎片 +160, 玄铁剑 +1");
    EXPECT_EQ(take(201), refused);
    // The second day's reward stays closed although the first has been taken. It opens when a day
    // has passed.
    EXPECT_EQ(take(202), refused);
    EXPECT_EQ(take(301), refused);
    pass(86400);
    take(202);
    EXPECT_EQ(gains(), "升级石 +200, 战袍 +1");
}

TEST_F(ServerTest, PackBonusDependsOnNumberOfPurchases) {
    const auto buy = [this](int times) {
        std::vector<int64_t> diamonds;
        for (int i = 0; i < times; ++i) {
            const int64_t before = countOf(player, Item::diamond);
            command("recharge 1");
            diamonds.push_back(countOf(player, Item::diamond) - before);
        }
        return diamonds;
    };
    // A pack has 600 diamonds. The bonus is 600 for the first three purchases, and then 50. The first one is tripled.
    EXPECT_EQ(buy(4), (std::vector<int64_t>{3600, 1200, 1200, 650}));
    // Without rebates, each purchase after three others is tripled.
    player.role().info.set_total_recharge_num(20'000);
    // These purchases continue the count of the four above, so the large bonus is used up: 650 is
    // the usual amount and 1950 is three times that.
    EXPECT_EQ(buy(8), (std::vector<int64_t>{650, 650, 650, 1950, 650, 650, 1950, 650}));
}

TEST_F(ServerTest, RechargeCardCountsAsRecharge) {
    giveItems(player, {{9042, 2}});
    const int64_t diamonds = countOf(player, Item::diamond), yuan = yuanPaidSince(player);
    ask<msg::msgc10603>("num: 1 id: " + std::to_string(uidOf(player, 9042)));
    EXPECT_EQ(countOf(player, 9042), 1);
    // Only a lower bound, while the yuan on the next line must match exactly.
    EXPECT_GE(countOf(player, Item::diamond), diamonds + 300);
    EXPECT_EQ(yuanPaidSince(player), yuan + 30);
    EXPECT_EQ((get<msg::msgs12000, msg::msgc12000>("activity_id: 1").pay_list_size()), 2)
        << "counts for the rewards of the first recharge";
}

TEST_F(ServerTest, FirstThreePurchasesOfPackBringDoubleDiamonds) {
    for (const auto& [pack, value] : {std::pair{2, 3000}, {1, 600}}) {
        // The first purchase of a pack also brings three times as many diamonds.
        for (const int diamonds : {value * 6, value * 2, value * 2, value + (pack == 2 ? 250 : 50)}) {
            command("recharge " + std::to_string(pack));
            EXPECT_EQ(gains(), "元宝 +" + std::to_string(diamonds));
        }
    }
}

TEST_F(ServerTest, GiftCodeWorksOnce) {
    EXPECT_EQ(ask<msg::msgc10212>("code: 'LIYUAN'"), "err_code: 兑换码无效");
    EXPECT_TRUE(has(ask<msg::msgc10212>("code: 'TAOYUAN'"), "item_id_list: 1001 item_num_list: 5"));
    EXPECT_EQ(gains(), "招贤令 +5");
    EXPECT_EQ(ask<msg::msgc10212>("code: 'TAOYUAN'"), "err_code: 兑换码无效");
}

TEST_F(ServerTest, ClaimedOfferIsFollowedByNextOffer) {
    EXPECT_TRUE(has(ask<msg::msgc12047>(), "mission_id: 0"));
    command("offer");
    EXPECT_TRUE(has(ask<msg::msgc12047>(), "mission_id: 1"));
    EXPECT_EQ(ask<msg::msgc11902>("type: 13 id: 1"), "err_code: 尚未达到领取条件");
    command("recharge 87");
    pass(60);
    // Taken after the minute has passed, so the next offer must begin when this one is claimed and
    // not when it was paid.
    const int64_t start = now();
    ask<msg::msgc11902>("type: 13 id: 1");
    EXPECT_EQ(gains(), "金币 +100000, 元宝 +600, 武将经验 +50000, 招募令 +500");
    const auto next = get<msg::msgs12047, msg::msgc12047>();
    EXPECT_EQ(next.mission_id(), 2);
    EXPECT_EQ(next.times(), start);
}
