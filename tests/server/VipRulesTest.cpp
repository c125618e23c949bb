/*
 * Checks membership cards and gifts: how long a card lasts, what it pays, how renewals add up and
 * which privileges it grants. A card comes into force here by a payment, by addMembership() or by
 * an item from the bag. The tests then compare replies, gains and privileges, and let days pass to
 * reach the next daily reward or the end of a card.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "account/Vip.h"
#include "items/Items.h"
#include "proto/Bag.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "proto/Vip.pb.h"

TEST_F(ServerTest, MembershipCardIsValidForThirtyDaysAndPaysDaily) {
    EXPECT_EQ(privilegeOf(player, Privilege::kBuildQueueUnlock), 0);
    command("recharge 9");
    EXPECT_GT(privilegeOf(player, Privilege::kBuildQueueUnlock), 0);
    EXPECT_EQ(ask<msg::msgc11700>(),
              fmt::format("vip_list {{ id: 2 start_time: {} end_time: {} active_reward: true daily_reward: true "
                          "renewal_reward: false }}",
                          now(), now() + 30 * 86400));
    // Type 1 takes the reward for activation, type 2 the daily one and type 3 the one for a
    // renewal. Each clears its own flag in the reply to 11700.
    EXPECT_EQ(ask<msg::msgc11701>("id: 2 type: 1"), "id: 2 type: 1");
    EXPECT_EQ(gains(), "元宝 +600, 升星石 +20, 招募令 +1000, 行军外观·荣耀 +1");
    EXPECT_EQ(ask<msg::msgc11701>("id: 2 type: 2"), "id: 2 type: 2");
    EXPECT_EQ(gains(), "元宝 +500, 升星石 +5, 招募令 +200");
    EXPECT_EQ(ask<msg::msgc11701>("id: 2 type: 2"), "err_code: 奖励已领取或会员已到期");
    EXPECT_EQ(ask<msg::msgc11701>("id: 1 type: 2"), "err_code: 奖励已领取或会员已到期");
    EXPECT_TRUE(has(ask<msg::msgc11700>(), "active_reward: false daily_reward: false renewal_reward: false"));
    pass(86400);
    EXPECT_TRUE(has(ask<msg::msgc11700>(), "active_reward: false daily_reward: true renewal_reward: false"));
    EXPECT_EQ(ask<msg::msgc11701>("id: 2 type: 2"), "id: 2 type: 2");

    command("recharge 9");
    EXPECT_EQ(ask<msg::msgc11701>("id: 2 type: 3"), "id: 2 type: 3");
    EXPECT_EQ(gains(), "元宝 +600, 升星石 +10");
    // Two payments give 60 days, of which one has passed. After 58 more the card is on its last
    // day, and the next two days end it.
    pass(58.0 * 86400);
    EXPECT_TRUE(has(ask<msg::msgc11700>(), "id: 2"));
    pass(2.0 * 86400);
    EXPECT_EQ(letters("奖励补发").size(), 61u);
    EXPECT_EQ(ask<msg::msgc11700>(), "");
    EXPECT_EQ(privilegeOf(player, Privilege::kBuildQueueUnlock), 0);
    command("recharge 9");
    EXPECT_TRUE(has(ask<msg::msgc11700>(), "active_reward: true daily_reward: true renewal_reward: false"))
        << "after its end, the card is bought anew";
}

TEST_F(ServerTest, BestValidMembershipCardDecidesEachPrivilege) {
    // Reads all three values at once, because they may come from different cards: later, card 3
    // gives the build time of 1200 while card 1 gives the 12 exchanges.
    const auto privileges = [this] {
        return std::tuple(privilegeOf(player, Privilege::kBuildTime), privilegeOf(player, Privilege::kGlodChangeTimes),
                          cardOf(player).id);
    };
    EXPECT_EQ(privileges(), std::tuple(300, 10, 0));
    addMembership(player, 3);
    EXPECT_EQ(privileges(), std::tuple(1200, 10, 3)) << "this card adds no exchanges";
    pass(86400);
    addMembership(player, 1);
    EXPECT_EQ(privileges(), std::tuple(1200, 12, 3));
    // 1 + 29 days end card 3. Card 1 was added a day later and still has a day left, so the build
    // time falls to its 600 and the exchanges stay at 12.
    pass(29 * 86400);
    EXPECT_EQ(privileges(), std::tuple(600, 12, 1)) << "the first card has ended";
}

TEST_F(ServerTest, EachRenewalOfMembershipCardIsPaid) {
    constexpr int kStarStones = 113;
    // The first payment buys the card, the other three renew it. Each further renewal sends the
    // reward that is still waiting by mail, 2 * 20 stones in all, and only the last one is left to
    // be claimed.
    for (int i = 0; i < 4; ++i) command("recharge 10");
    EXPECT_EQ(lettersBrought("奖励补发", kStarStones), 40) << "two unclaimed rewards are sent by mail";
    EXPECT_EQ(ask<msg::msgc11701>("id: 3 type: 3"), "id: 3 type: 3");
    EXPECT_EQ(ask<msg::msgc11701>("id: 3 type: 3"), "err_code: 奖励已领取或会员已到期");
}

TEST_F(ServerTest, MembershipCardFromBagIsActivated) {
    command("give 7303 2");
    // The request names the uid of the stack in the bag, not the item 7303. uidOf() gives 0 when
    // none is left, which the last line checks.
    ask<msg::msgc10603>("id: " + std::to_string(uidOf(player, 7303)) + " num: 2");
    const auto cards = get<msg::msgs11700, msg::msgc11700>().vip_list();
    ASSERT_EQ(cards.size(), 1);
    EXPECT_EQ(cards[0].id(), 3);
    EXPECT_EQ(cards[0].end_time() - cards[0].start_time(), 2 * 30 * 86400) << "the second card extends the first";
    EXPECT_EQ(uidOf(player, 7303), 0);
}

// The lord has a war box whose countdown runs, and a closed one in slot 3.
TEST_F(ServerTest, MembershipAllowsTwoWarBoxCountdowns) {
    EXPECT_EQ(ask<msg::msgc11213>("box_index: 3"), "err_code: 已有宝箱正在解锁");
    addMembership(player, 1);
    const auto opened = get<msg::msgs11213, msg::msgc11213>("box_index: 3");
    EXPECT_EQ(opened.end_time(), now() + 12 * 3600);
    const auto all = get<msg::msgs11212, msg::msgc11212>();
    // Slots count from 1 in requests, but the lists of the reply from 0, so slot 3 is at index 2.
    EXPECT_EQ(std::tuple(all.box_list(2).state(), all.box_list(2).end_time()), std::tuple(1, opened.end_time()));
    EXPECT_EQ(std::tuple(all.box_id_list(2).id(), all.box_id_list(2).num()), std::tuple(3, 5));
}

TEST_F(ServerTest, MembershipGiftCanBeTakenOnce) {
    setItems(Item::diamond, 12'000);
    EXPECT_EQ(ask<msg::msgc10218>("id: 1"), "id: 1");
    EXPECT_EQ(gains(), "兵法书 +100, 升星石 +100, 升级石 +200");
    EXPECT_EQ(ask<msg::msgc10218>("id: 2"), "id: 2");
    EXPECT_EQ(gains(), "元宝 -12000, 兵法书 +500, 升星石 +500, 强化石 +500");
    EXPECT_EQ(ask<msg::msgc10218>("id: 1"), "err_code: 礼包已领取");
    EXPECT_EQ(ask<msg::msgc10218>("id: 3"), "err_code: 礼包已领取");
}
