/*
 * Plays through the activities in which a lord draws prizes, recruits heroes or buys goods, and
 * checks prices, limits, rewards and rankings. A typical test sets the level, starts an activity
 * on a given day with a command, hands out exactly the tickets or diamonds it needs and then sends
 * requests. `gains` shows what the last request took and brought, and the state requests show the
 * counters. Where prizes are random, the expected values are computed from the server's own tables
 * and from the replies.
 */
#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "Commands.h"
#include "ServerTables.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Activity2.pb.h"
#include "shared/activities/ActivityShopTables.h"
#include "shared/activities/HappyPlayTables.h"
#include "shared/activities/WishTables.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"

// The wishing wheels, the roulettes, the limited recruiting and the shops of activities.

static constexpr const char* kRefused = "err_code: 尚未达到领取条件";
// Names an unmet condition, such as a level that is too low, a wrong number of draws or no draws
// left. `kRefused` answers claims of boxes.
static constexpr const char* kNotMet = "err_code: 尚未达到条件";

// Three tickets pay for three of the ten wishes, and the other seven cost 7 * 8000 = 56000
// diamonds. Only about 4000 of the 60000 are left then, so the later wishes need new tickets.
TEST_F(ServerTest, WishCostsTicketsAndDiamondsForMissingOnes) {
    command("level 64");
    command("activity 112 1");
    setItems(299, 3);
    setItems(Item::diamond, 60'000);
    EXPECT_EQ(ask<msg::msgc12053>("draw_times: 5"), kNotMet);
    EXPECT_TRUE(has(ask<msg::msgc12053>("draw_times: 10"), "count_list: "));
    EXPECT_TRUE(has(gains(), "元宝 -56000, "));  // 8000 each
    EXPECT_TRUE(has(gains(), " +")) << "the lord must get the prizes";
    // Luck opens the boxes. A lord can give three blessings a day.
    EXPECT_EQ(ask<msg::msgc12054>("box_id: 1"), kRefused);
    // Ten wishes weren't enough for the first box. These two rounds make 30.
    for (int i = 0; i < 2; ++i) {
        giveItems(player, {{299, 10}});
        ask<msg::msgc12053>("draw_times: 10");
    }
    EXPECT_EQ(ask<msg::msgc12054>("box_id: 1"), "box_id: 1");
    EXPECT_EQ(gains(), "蟠桃 +5");
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ask<msg::msgc12055>("target_role_id: 13"), "");
    EXPECT_EQ(gains(), "金币 +20000");
    EXPECT_EQ(ask<msg::msgc12055>("target_role_id: 13"), "err_code: 今日祝福次数已用完");
    // The luck is reset when the activity begins again.
    pass(86400);
    command("activity 112 1");
    EXPECT_EQ(ask<msg::msgc12054>("box_id: 1"), kRefused);
    // Without tickets and with exactly the price of one wish, the test shows that a single one
    // costs 10000 instead of 8000.
    setItems(299, 0);
    setItems(Item::diamond, 10'000);
    ask<msg::msgc12053>("draw_times: 1");
    EXPECT_TRUE(has(gains(), "元宝 -10000, ")) << "a single wish is more expensive";
}

// The player, whose id is 100001, gives a blessing and later receives one. His own entry must then
// show 1, because a blessing counts for the lord who receives it and not for the giver.
TEST_F(ServerTest, BlessingCountsForBlessedLord) {
    command("level 70");
    command("activity 112 1");
    // Asks for the ranking on each call, so the value before the blessing can be compared with the
    // one after it.
    const auto first = [this] { return get<msg::msgs12056, msg::msgc12056>().rank_role_list(0); };
    const auto before = first();
    EXPECT_EQ(ask<msg::msgc12055>("target_role_id: " + std::to_string(before.id())), "");
    EXPECT_EQ(first().bened_value(), before.bened_value() + 1);
    EXPECT_TRUE(has(ask<msg::msgc12056>(), "bened_times: 2"));  // blessings left today
    Player& other = meet("赵云", 70);
    // `command` acts for the test's own player, so the activity is started for the other lord
    // separately.
    Command::run(other, "activity 112 1");
    EXPECT_EQ(askAs<msg::msgc12055>(other, "target_role_id: 100001"), "");
    const auto ranking = get<msg::msgs12056, msg::msgc12056>().rank_role_list();
    EXPECT_EQ(findIn(ranking, 100001, &msg::monsterdrawrole::id)->bened_value(), 1);
}

// Wishes 310 times, which puts the lord at the top of the ranking, and then waits for the letter
// with the reward. The activity isn't started by a command here. The test lets days pass until it
// opens by itself, and takes the pool that is current then.
TEST_F(ServerTest, DevotionRankingPaysBeastOfCurrentPool) {
    command("level 70");
    while (ask<msg::msgc12056>() == kNotMet) pass(86400);
    const int pool = get<msg::msgs12056, msg::msgc12056>().pool_id();
    // Without tickets, 310 wishes cost 310 * 8000 = 2480000 diamonds, so this is enough.
    setItems(Item::diamond, 10'000'000);
    player.role().info.set_name("刘玄德");
    Player& other = meet("赵云", 70);
    std::vector<std::string> rare;  // the rare prizes that he wins, the newest first
    for (int i = 0; i < 31; ++i) {
        // The reply is kept in `won` because the loop runs over a list inside it. A temporary
        // reply would be destroyed before the first step.
        for (const auto won = get<msg::msgs12053, msg::msgc12053>("draw_times: 10"); const int item : won.item_list()) {
            // The same item can be in several pools, so a row must match both the pool and the
            // item.
            const bool isRare = std::ranges::any_of(AnimalsActivityItemConfig::rows(), [&](const auto& row) {
                return row.pool == pool && row.item == item && row.isRare;
            });
            if (isRare) rare.insert(rare.begin(), ItemConfig::find(item)->name);
        }
    }
    const auto state = get<msg::msgs12056, msg::msgc12056>();
    EXPECT_EQ(state.lucky_value(), 1500) << "the highest luck";
    // Each wish adds 5 to a base of 30, which makes 1580 after 310 wishes. The ranking uses the
    // same value.
    EXPECT_EQ(state.buy_times(), 30 + 310 * 5);
    EXPECT_EQ(state.rank_role_list(0).value(), state.buy_times());
    // The next check reads `rare[0]`, so the test must stop if no rare prize was won.
    ASSERT_FALSE(rare.empty());
    // The other lord hasn't wished, but he must see the newest prize of the player, because the
    // records are shared.
    const auto seen = getAs<msg::msgs12056, msg::msgc12056>(other).record_list(0);
    EXPECT_EQ(std::pair(seen.name(), seen.item_name()), std::pair(player.role().info.name(), rare[0]));
    for (size_t i = 0; i < rare.size(); ++i) {
        const msg::monsterdrawrecord& record = state.record_list(static_cast<int>(i));
        EXPECT_EQ(std::pair(record.name(), record.item_name()), std::pair(player.role().info.name(), rare[i])) << i;
    }
    // Two weeks are enough for the activity to end and for the letter to arrive.
    pass(14 * 86400.0);
    const auto [beast, count] = AnimalsActivityMailConfig::find(pool)->reward.front();
    EXPECT_EQ(lettersBrought("虔诚榜", beast), count);
}

// The souls of the current grand prize can be exchanged for those of other beasts.
TEST_F(ServerTest, BeastSoulsAreExchangedOneForOne) {
    command("level 70");
    command("activity 112 1");
    const int pool = get<msg::msgs12056, msg::msgc12056>().pool_id();
    const int soul = soulOf(AnimalsActivityMailConfig::find(pool)->reward.front().first);
    // Picks a soul that differs from the current one, whichever pool is open.
    const int other = soul == 101008 ? 101009 : 101008;
    setItems(soul, 5);
    ask<msg::msgc12064>(fmt::format("excharge_itemid: {} count: 3", other));
    EXPECT_EQ(gains(), changeOf(soul, -3) + ", " + changeOf(other, 3));
    // Two of the five souls are left, so a lack of souls can't be the reason for these refusals.
    // The current soul can't be exchanged for itself, and 1010 isn't offered in exchange.
    for (const int item : {soul, 1010})
        EXPECT_EQ(ask<msg::msgc12064>(fmt::format("excharge_itemid: {} count: 1", item)), kNotMet);
}

TEST_F(ServerTest, RedHeroDrawsOpenOnlyBoxesOfCurrentPool) {
    command("activity 113 1");
    command("level 33");
    EXPECT_EQ(ask<msg::msgc12062>("draw_times: 10"), kNotMet);
    command("level 34");
    ask<msg::msgc12062>("draw_times: 10");
    EXPECT_TRUE(has(gains(), "元宝 -27000, "));
    const auto pool = get<msg::msgs12061, msg::msgc12061>().pool_id();
    // Box 1 belongs to pool 1 and box 6 to the other pool. The box of the pool that isn't open
    // must be refused although the lord has drawn ten times.
    EXPECT_EQ(ask<msg::msgc12063>(pool == 1 ? "reward_id: 6" : "reward_id: 1"), kRefused);
    ask<msg::msgc12063>(pool == 1 ? "reward_id: 1" : "reward_id: 6");
    EXPECT_EQ(gains(), "金币 +100000, 万能碎片 +20");
    const auto state = get<msg::msgs12061, msg::msgc12061>();
    EXPECT_EQ(std::pair(state.buy_times(), state.reward_list(0)), std::pair(10, pool == 1 ? 1 : 6));
    // The pool must not change with the week while the activity is still running.
    pass(5 * 86400.0);  // in the next week
    EXPECT_EQ((get<msg::msgs12061, msg::msgc12061>().pool_id()), pool);
}

TEST_F(ServerTest, FirstRouletteSpinBringsThreeEqualItems) {
    command("level 30");
    command("activity 110 1");
    giveItems(player, {{9002, 1}});
    const std::string spin = ask<msg::msgc12039>("activity_id: 110 draw_times: 1");
    EXPECT_TRUE(has(gains(), "兵法券 -1, "));
    // The text from the first "item_list" to the second describes one item. Finding it twice in a
    // row shows that equal items follow each other.
    const size_t first = spin.find("item_list"), second = spin.find("item_list", first + 1);
    // Without a second item, the length below would be wrong and the comparison would say nothing.
    ASSERT_NE(second, std::string::npos);
    EXPECT_TRUE(has(spin, spin.substr(first, second - first) + spin.substr(first, second - first)));
    // Four tickets and the first spin make five. The loop uses three, so the box is still closed
    // after four spins, and the last ticket opens it.
    giveItems(player, {{9002, 4}});
    for (int i = 0; i < 3; ++i) ask<msg::msgc12039>("activity_id: 110 draw_times: 1");
    EXPECT_EQ(ask<msg::msgc12040>("activity_id: 110 box_id: 1"), kRefused) << "the box needs five spins";
    EXPECT_EQ((get<msg::msgs12039, msg::msgc12039>("activity_id: 110 draw_times: 1").draw_times()), 5);
    EXPECT_TRUE(has(ask<msg::msgc12040>("activity_id: 110 box_id: 1"), "reward_list: 1"));
    EXPECT_EQ(gains(), "金币 +50000, 强化石 +50");
    EXPECT_EQ((get<msg::msgs12038, msg::msgc12038>("activity_id: 110").times()), 5);

    command("activity 46 1");
    giveItems(player, {{9001, 10}});
    const auto ten = get<msg::msgs12039, msg::msgc12039>("activity_id: 46 draw_times: 10").item_list();
    ASSERT_EQ(ten.size(), 30);
    int triples = 0;
    // Each spin brings three items, so the 30 items are read in groups of three. A group counts if
    // its ids are equal.
    for (int i = 0; i < 30; i += 3) triples += ten[i].id() == ten[i + 1].id() && ten[i].id() == ten[i + 2].id();
    EXPECT_LT(triples, 10);  // the first spin, and a few others by chance
}

// The list begins with the exhibited items that players have won three times in one spin. The prizes of
// computer-controlled lords follow.
TEST_F(ServerTest, RouletteWinnersAreListedWithWholePrize) {
    constexpr int kSpins = 10, kMax = 10;
    // Selects the exhibited rows of this wheel. It also gives the number of lines for
    // computer-controlled lords further down.
    const auto isExhibited = [](const OneArmItemConfig& row) { return row.activity_id == 46 && row.isExhibited; };
    command("level 30");
    command("activity 46 1");
    std::vector<std::string> won;  // the newest first
    // The wheel begins on day 1 and six days pass, so the list is read on day 7, the last day of
    // the activity. The 60 spins make it likely that an exhibited item is won.
    for (int day = 0; day < 6; ++day, pass(86400)) {
        giveItems(player, {{9001, kSpins}});
        const auto items = get<msg::msgs12039, msg::msgc12039>("activity_id: 46 draw_times: 10").item_list();
        ASSERT_EQ(items.size(), 3 * kSpins);
        for (int i = 0; i < 3 * kSpins; i += 3) {
            const auto id = items[i].id();
            const bool isTriple = id == items[i + 1].id() && id == items[i + 2].id();
            const bool isListed = std::ranges::any_of(OneArmItemConfig::rows(), [&](const OneArmItemConfig& row) {
                return isExhibited(row) && row.item.first == id;
            });
            if (isTriple && isListed)
                won.insert(won.begin(), fmt::format("<A2>{}×{}", ItemConfig::find(id)->name,
                                                    items[i].num() + items[i + 1].num() + items[i + 2].num()));
        }
    }
    ASSERT_FALSE(won.empty());
    // The list shows at most ten prizes of players. Older ones drop out, which are at the end of
    // `won`.
    won.resize(std::min<size_t>(won.size(), kMax));
    const auto lines = get<msg::msgs12038, msg::msgc12038>("activity_id: 46").msg_list();
    // Must hold before the lines are read by their index.
    ASSERT_EQ(lines.size(), std::ssize(won) + std::ranges::count_if(OneArmItemConfig::rows(), isExhibited));
    // Compares only the end of a line, since the winner stands before the prize.
    for (size_t i = 0; i < won.size(); ++i) EXPECT_TRUE(lines[static_cast<int>(i)].ends_with(won[i])) << won[i];
}

// Covers both limits of the recruiting: five recruits in one run, and an exchange of the offered
// hero for 120 diamonds, which also sets the favour to 0.
TEST_F(ServerTest, LimitRecruitAllowsFiveRecruits) {
    command("level 20");
    command("activity 111 1");
    giveItems(player, {{Item::diamond, 10'000}});
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(has(ask<msg::msgc12016>("activity_id: 111"), "card_id: "));
    EXPECT_EQ(ask<msg::msgc12016>("activity_id: 111"), kNotMet);
    EXPECT_TRUE(has(ask<msg::msgc12017>("activity_id: 111"), "favours: 0"));
    EXPECT_EQ(gains(), "元宝 -120");
    EXPECT_EQ((get<msg::msgs12015, msg::msgc12015>("activity_id: 111").favours()), 0);
    // The lord doesn't pay if there is no other exclusive hero for him.
    std::vector<int> heroes;
    // Collects just the heroes whom the lord lacks, because the recruits above may have brought
    // him some of them.
    for (const LimitRecruitConfig& row : LimitRecruitConfig::rows()) {
        if (std::ranges::count(heroesOf(player), row.id, &msg::msghero::type_id) == 0) heroes.push_back(row.id);
    }
    addHeroes(player, heroes);
    // Remembered because the refused exchange must not cost anything.
    const int64_t held = countOf(player, Item::diamond);
    EXPECT_EQ(ask<msg::msgc12017>("activity_id: 111"), "err_code: 其他专属武将均已拥有");
    EXPECT_EQ(countOf(player, Item::diamond), held);
}

TEST_F(ServerTest, LimitRecruitOffersNobodyOnceLordOwnsAllExclusiveHeroes) {
    command("level 20");
    command("activity 111 1");
    setItems(Item::diamond, 10'000);
    // Fetches the offer anew on each call. The list holds one hero, or nobody once the lord has
    // them all.
    const auto offered = [this] { return get<msg::msgs12015, msg::msgc12015>("activity_id: 111").show_card_id(); };
    ASSERT_EQ(offered().size(), 1);
    const int first = offered()[0];
    std::vector<int> others;
    for (const LimitRecruitConfig& row : LimitRecruitConfig::rows()) {
        // Only orange rows count as exclusive heroes here. At least two are needed, since
        // `others.back()` requires a list that isn't empty.
        if (row.orange && row.id != first) others.push_back(row.id);
    }
    const int last = others.back();
    others.pop_back();
    // The heroes are added in steps. After these two lines the lord lacks only `last`, so the
    // offer still has a replacement and stays. Adding `last` removes the offer.
    addHeroes(player, others);
    addHeroes(player, {first});
    EXPECT_EQ(offered()[0], first) << "the hero stays because the last one could replace him";
    addHeroes(player, {last});
    EXPECT_TRUE(offered().empty());
    EXPECT_EQ(ask<msg::msgc12016>("activity_id: 111"), "err_code: 其他专属武将均已拥有");
    EXPECT_EQ(ask<msg::msgc12017>("activity_id: 111"), "err_code: 其他专属武将均已拥有");
    EXPECT_EQ(countOf(player, Item::diamond), 10'000);
}

// Each time the activity runs, a lord has only five draws to reach the highest favour. This fails often, so the test
// repeats the activity.
TEST_F(ServerTest, LimitRecruitWithFullFavourBringsExclusiveHero) {
    constexpr int kEvents = 100, kFull = 100;
    command("level 20");
    int full = 0, last = 0;  // `last`: the exclusive hero whom he has recruited last
    for (int event = 0; event < kEvents; ++event) {
        // The day alternates between 1 and 2. No time passes in the loop, so each run has another
        // first day than the one before.
        command("activity 111 " + std::to_string(event % 2 + 1));  // the activity begins again
        setItems(Item::diamond, 10'000);
        for (int recruits = 0, favours = 0; recruits < 5; ++recruits) {
            // The heroes are read before the draw, because the prize depends on them: a hero whom
            // the lord already has becomes universal pieces, whose number depends on his quality.
            std::set<int64_t> owned;
            for (const msg::msghero& hero : heroesOf(player)) owned.insert(hero.type_id());
            const auto state = get<msg::msgs12015, msg::msgc12015>("activity_id: 111");
            EXPECT_EQ(std::pair(state.recruit_time(), state.favours()), std::pair(recruits, favours));
            const auto drawn = get<msg::msgs12016, msg::msgc12016>("activity_id: 111");
            // Must come before `show_card_id(0)` is read, since nobody is offered once he has them
            // all.
            if (drawn.err_code() != 0) break;  // he has all exclusive heroes
            EXPECT_NE(state.show_card_id(0), last) << "another hero must be offered";
            const int hero = drawn.card_id(0);
            const bool isExclusive = hero == state.show_card_id(0);
            const int pieces = UniversalConfig::of(HeroConfig::find(hero)->quality)->conversion_count;
            EXPECT_EQ(gains(), owned.contains(hero) ? fmt::format("元宝 -350, 万能碎片 +{}", pieces)
                                                    : "元宝 -350, " + changeOf(hero, 1));
            // Repeats the server's calculation: an exclusive hero sets the favour to 0, and
            // another one adds ten times the value in his row, up to 100. From 95, a value of 2
            // leads to 100 and not to 115.
            favours = isExclusive ? 0 : std::min(favours + 10 * LimitRecruitConfig::find(hero)->favours, kFull);
            EXPECT_EQ(std::pair(drawn.recruit_time(), drawn.favours()), std::pair(recruits + 1, favours));
            if (isExclusive) last = hero;
            // `state` was read before the draw, so this asks whether the draw began with full
            // favour. Only then is the exclusive hero certain. The favour must be full after four
            // draws at the latest, or no draw is left to use it.
            if (state.favours() < kFull) continue;
            ++full;
            EXPECT_TRUE(isExclusive);
        }
    }
    // Without this check the test would also pass if the favour had never been full.
    EXPECT_GT(full, 0);
}

// The merchant's goods cost diamonds or silk.
TEST_F(ServerTest, WesternMerchantSellsGoodsAndBringsOthersForDiamonds) {
    constexpr int kSilk = 124;
    command("activity 102 1");
    setItems(kSilk, 1000);
    setItems(Item::diamond, 100'000);
    // The space at the end allows further fields to be appended.
    const std::string shop = "activity_id: 102 ";
    const auto rowOf = [](const auto& offer) { return WestShopConfig::find(offer.config_id()); };
    int purchases = 0;
    // Buys one offer and compares the reply and the lord's things with the row in the table.
    // `purchases` counts over the whole test, as does `total_buy_times`.
    const auto buy = [&](const msg::msgactivityshop& offer) {
        const WestShopConfig& row = *rowOf(offer);
        const bool isForDiamonds = row.money_type == 1;
        // The row lists a price for each purchase of the same goods. `cur_buy_times` is 0 before
        // the first one, so it is the index of the next price.
        const int price = row.price[static_cast<size_t>(offer.cur_buy_times())];
        const auto bought = get<msg::msgs12028, msg::msgc12028>(shop + "grid_id: " + std::to_string(offer.grid_id()));
        EXPECT_EQ(gains(),
                  changeOf(isForDiamonds ? Item::diamond : kSilk, -price) + ", " + changeOf(row.item_id, row.item_num));
        EXPECT_EQ(std::pair(isForDiamonds ? bought.gold() : bought.item_num(), bought.total_buy_times()),
                  std::pair(price, ++purchases));
    };
    const auto goods = get<msg::msgs12027, msg::msgc12027>(shop).shop_item_list();
    ASSERT_EQ(goods.size(), 8);
    for (const msg::msgactivityshop& offer : goods) buy(offer);
    for (const char* price : {"元宝 -50", "元宝 -80"}) {
        EXPECT_TRUE(has(ask<msg::msgc12035>(shop), "shop_item_list"));
        EXPECT_EQ(gains(), price);
    }
    // The second purchase of the same goods has another price. He sells only ten times.
    for (int times = 0; times < 2; ++times) {
        const auto others = get<msg::msgs12027, msg::msgc12027>(shop).shop_item_list();
        // Chooses the first goods that can be bought more than once. The offers are fetched again
        // in each round, so the second round sees the higher `cur_buy_times` and expects the next
        // price.
        buy(*std::ranges::find_if(others, [&](const auto& offer) { return rowOf(offer)->num > 1; }));
    }
    const auto state = get<msg::msgs12027, msg::msgc12027>(shop);
    EXPECT_EQ(std::pair(state.refresh_times(), state.total_buy_times()), std::pair(2, 10));
    EXPECT_EQ(ask<msg::msgc12028>(shop + "grid_id: 1"), "err_code: 购买次数已用完");
    EXPECT_EQ(ask<msg::msgc12035>(shop), "err_code: 购买次数已用完");
}

// Activity 109 sells tickets for the wheel of activity 46. The wheel ends a day later while the
// shop is only on its second day, so the tickets must disappear from the list and can't be bought
// by their number either.
TEST_F(ServerTest, ScoreShopSellsTicketsOnlyWhileWheelIsOpen) {
    command("level 30");
    command("activity 109 1");
    setItems(Item::diamond, 1000);
    const auto sells = [this] { return has(ask<msg::msgc12036>("activity_id: 109"), "item_id: 9001"); };
    command("activity 46 7");  // the last day
    EXPECT_TRUE(sells());
    EXPECT_EQ(ask<msg::msgc12037>("activity_id: 109 grid_id: 5"), "activity_id: 109 grid_id: 5");
    pass(86400);
    EXPECT_FALSE(sells());
    EXPECT_EQ(ask<msg::msgc12037>("activity_id: 109 grid_id: 5"), "err_code: 购买次数已用完");
    // One ticket in the bag shows that the refused purchase brought nothing.
    EXPECT_EQ(countOf(player, 9001), 1);
}

TEST_F(ServerTest, ActivityShopsRefuseWrongPriceAndSoldOutGoods) {
    command("level 51");
    command("activity 109 1");
    // Enough for both purchases, which cost 30 + 900 = 930, and for the books. Prices can thus be
    // no reason for a refusal.
    giveItems(player, {{348, 1000}, {Item::gold, 10'000'000}});
    EXPECT_TRUE(has(ask<msg::msgc12036>("activity_id: 109"), "grid_id: 10"));
    EXPECT_EQ(ask<msg::msgc12037>("activity_id: 109 grid_id: 7"), kNotMet);  // requires level 52
    command("level 52");
    ask<msg::msgc12037>("activity_id: 109 grid_id: 7");
    EXPECT_EQ(gains(), "商会券 -30, 精炼石 +50");
    // Read after the first purchase, so that one isn't part of the difference at the end.
    const auto purchases = timesDone(player, ProgressType::kShopping);
    EXPECT_EQ(ask<msg::msgc12037>("activity_id: 109 grid_id: 1"), "activity_id: 109 grid_id: 1");
    EXPECT_EQ(gains(), "商会券 -900, 红将卡包·自选 +1");
    EXPECT_EQ(ask<msg::msgc12037>("activity_id: 109 grid_id: 1"), "err_code: 购买次数已用完");

    // The purchases of all players raise the price of a book. A request with the old price is refused.
    command("activity 105 1");
    const std::string book = "activity_id: 105 config_id: 7 price_type: 101 price_num: ";
    // The tenth purchase still succeeds at 200000, and the next list shows 260000. One lord buys
    // all ten, so `buy_role_num` counts purchases and not different lords.
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(has(ask<msg::msgc12034>(book + "200000"), "price_num: 2"));
    EXPECT_TRUE(has(ask<msg::msgc12033>("activity_id: 105"),
                    "config_id: 7 price_type: 101 price_num: 260000 item_id: 60001 item_num: 1 discount: 10 "
                    "buy_role_num: 10 }"));
    EXPECT_EQ(ask<msg::msgc12034>(book + "200000"), "err_code: 价格已经变动");
    EXPECT_TRUE(has(ask<msg::msgc12034>(book + "260000"), "price_num: 260000"));
    EXPECT_EQ(gains(), "金币 -260000, 低级必杀 +1");
    // The 12 are one purchase with grid_id 1, ten books at the old price and one at the new. The
    // two refused requests must not count.
    EXPECT_EQ(timesDone(player, ProgressType::kShopping), purchases + 12) << "purchases must count for tasks";
}
