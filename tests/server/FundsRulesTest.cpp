/*
 * Checks paid cards, funds and online-time gifts as a player meets them: requests go out as
 * protobuf text through ask(), payments through command(), and pass() moves the clock. Replies,
 * item counts and the changes that gains() lists are compared with fixed values. The order of
 * steps matters, because a successful claim uses up a reward and later checks build on it.
 */
#include <fmt/format.h>

#include "People.h"
#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"

namespace {
constexpr const char* kRefused = "err_code: 尚未达到领取条件";
constexpr const char* kNotMet = "err_code: 尚未达到条件";
}  // namespace

// The card pays 5000 diamonds on its first day and again 29 days later, on day 30. One more day
// reaches end_time exactly; then the claim is refused and the card has left the list.
TEST_F(ServerTest, MonthlyCardPaysOncePerDayUntilItEnds) {
    EXPECT_EQ(ask<msg::msgc12004>("type: 120 id: 1 activity_id: 120"), kRefused);
    command("recharge 8");
    EXPECT_TRUE(player.hasReceived("activity_id: 120 type_id: 1 start_time: " + std::to_string(now()) +
                                   " end_time: " + std::to_string(now() + 30 * kDaySeconds)));
    // Read after the purchase, so that diamonds from the payment itself can't be mistaken for the
    // daily 5000.
    const int64_t diamonds = countOf(player, Item::diamond);
    ask<msg::msgc12004>("type: 120 id: 1 activity_id: 120");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds + 5000);
    EXPECT_EQ(ask<msg::msgc12004>("type: 120 id: 1 activity_id: 120"), kRefused);
    EXPECT_EQ(ask<msg::msgc12023>("activity_id: 120"),
              fmt::format("activity_id: 120 activity_list {{ id: 1 start_time: {} end_time: {} is_reward: true }}",
                          now(), now() + 30 * kDaySeconds));
    pass(29 * 86400);
    ask<msg::msgc12004>("type: 120 id: 1 activity_id: 120");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds + 10000);
    pass(86400);
    EXPECT_EQ(ask<msg::msgc12004>("type: 120 id: 1 activity_id: 120"), kRefused);
    EXPECT_FALSE(has(ask<msg::msgc12023>("activity_id: 120"), "activity_list"));
}

TEST_F(ServerTest, CardsBoughtInAdvanceStartAfterCurrentOne) {
    const int64_t bought = serverDayNow();
    // Returns which day of the running card it is, from 1, or 0 if no card is running.
    const auto day = [this] {
        const auto cards = get<msg::msgs12023, msg::msgc12023>("activity_id: 120").activity_list();
        // The list can be empty or begin with a card that starts later. The check for emptiness
        // must come first, because cards[0] needs an element.
        const bool isRunning = !cards.empty() && cards[0].start_time() <= now();
        return isRunning ? serverDayNow() - serverDay(cards[0].start_time()) + 1 : 0;
    };
    // Sends a real claim, so a true result has used up the payment of that day.
    const auto isPaid = [this] { return !has(ask<msg::msgc12004>("type: 120 id: 3 activity_id: 120"), "err_code"); };
    command("recharge 10");
    EXPECT_TRUE(isPaid());
    const int64_t diamonds = countOf(player, Item::diamond);
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(has(command("recharge 10"), "err_code"));
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
    EXPECT_FALSE(isPaid()) << "only once per day";
    EXPECT_EQ(day(), 1);
    // The keys count days from the purchase. Three cards cover days 0 to 29, 30 to 59 and 60 to
    // 89, so day 30 is day 1 of the second card. A map iterates by rising key, which keeps the
    // clock moving forwards.
    for (const auto& [later, expected] : std::map<int, int>{{29, 30}, {30, 1}, {59, 30}, {60, 1}}) {
        SCOPED_TRACE(later);
        // Passes only the days still missing: 29, 1, 29 and 1.
        pass(static_cast<double>((bought + later - serverDayNow()) * kDaySeconds));
        EXPECT_EQ(day(), expected);
        EXPECT_TRUE(isPaid());
    }
}

TEST_F(ServerTest, FundIsBoughtOnceAndListsTakenRewards) {
    giveItems(player, {{Item::gold, 600'000}});
    EXPECT_EQ(ask<msg::msgc12010>("activity_id: 11 type: 1"), kNotMet);  // this plan costs real money
    EXPECT_TRUE(has(ask<msg::msgc12010>("activity_id: 11 type: 2"), "coins_days: 1"));
    EXPECT_EQ(gains(), "金币 -300000");
    // He still has at least 300000 gold, the price of this plan, so the refusal comes from the
    // plan he already owns.
    EXPECT_EQ(ask<msg::msgc12010>("activity_id: 11 type: 2"), kNotMet);
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 11 id: 9"), kRefused);  // the reward for tomorrow
    ask<msg::msgc12004>("activity_id: 11 id: 8");
    EXPECT_EQ(gains(), "金币 +100000, 犒军酒 +1");
    command("recharge 81");
    EXPECT_TRUE(
        has(ask<msg::msgc12011>("activity_id: 11"), "gold_days: 1 coins_days: 1 type: 1 type: 2 reward_list: 8"));
    pass(86400);
    command("recharge 81");
    EXPECT_TRUE(has(ask<msg::msgc12011>("activity_id: 11"), "gold_days: 2 coins_days: 2 ")) << "the plans must go on";
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 11 id: 10"), kRefused);
    ask<msg::msgc12004>("activity_id: 11 id: 9");
    EXPECT_EQ(gains(), "金币 +50000, 犒军酒 +1");
}

TEST_F(ServerTest, OnlineTimeGiftsCountOnlyCurrentDay) {
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 7 id: 1"), kRefused);
    ask<msg::msgc12005>("activity_id: 7");
    // 59 seconds are one too few; the next second completes the 60 that gift 1 needs.
    pass(59);
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 7 id: 1"), kRefused);
    pass(1);
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 7 id: 1"), "id: 1 activity_id: 7");
    EXPECT_EQ(gains(), "金币 +10000, 武将经验 +5000");
    EXPECT_EQ(ask<msg::msgc12004>("activity_id: 7 id: 1"), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc12005>("activity_id: 7"), "online_seconds: 60 reward_list: 1"));
    const auto role = findRole(player.role().id);
    player.leave();
    pass(600);
    player.enter(role);
    RoleRule::runLogin(player);
    EXPECT_TRUE(has(ask<msg::msgc12005>("activity_id: 7"), "online_seconds: 60 ")) << "his absence must not count";
    pass(86400);
    // With activity_id right after the seconds, there is no reward_list between them, so the new
    // day has also cleared the taken gifts.
    EXPECT_TRUE(has(ask<msg::msgc12005>("activity_id: 7"), "online_seconds: 0 activity_id: 7"));
}
