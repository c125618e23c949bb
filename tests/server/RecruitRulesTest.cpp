/*
 * Checks the drawing of heroes from three sides: the weights in the recruit table, the results of
 * many real draws, and what a draw costs and leaves behind. Draws are requested by country and
 * type, and the replies also carry the fortune and the score, which later requests turn into
 * boxes. Random results are compared with bounds wide enough for chance, but prices, counters and
 * rewards are compared exactly.
 */
#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>

#include "ServerTables.h"
#include "ServerTest.h"
#include "Tables.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Recruit.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/RecruitTables.h"

// Heroes of high quality are rare, but every fifth special draw gives one.
TEST_F(ServerTest, TenSpecialDrawsContainTwoSureHeroes) {
    giveItems(player, {{Item::diamond, 100000}});
    command("made 3");
    // The first ten draws only raise the counters. After the second ten, score and progress must
    // both be 20, one for each draw.
    ask<msg::msgc11802>("country_id: 2 type: 4");
    const auto reply = get<msg::msgs11802, msg::msgc11802>("country_id: 2 type: 4");
    ASSERT_EQ(reply.card_list_size(), 1);
    EXPECT_EQ(reply.card_list(0).country_id(), 2);
    EXPECT_EQ(reply.card_list(0).type(), 4);
    EXPECT_EQ(reply.jifen(), 20);
    EXPECT_EQ(timesDone(player, ProgressType::kHeroRecruited), 20);
    const auto& drawn = reply.card_list(0).card_id();
    ASSERT_EQ(drawn.size(), 10);
    // More than two different heroes must appear, so ten draws can't just repeat one or two.
    EXPECT_GT(std::set(drawn.begin(), drawn.end()).size(), 2u);
    for (const auto hero : drawn) {
        EXPECT_EQ(HeroConfig::find(hero)->country, 2);
        // Exactly one, even if a hero was drawn several times.
        EXPECT_EQ(std::ranges::count(heroesOf(player), hero, &msg::msghero::type_id), 1);
    }
    EXPECT_TRUE(has(ask<msg::msgc11800>(), " jifen: 20"));
    const auto single = get<msg::msgs11802, msg::msgc11802>("country_id: 2 type: 3");
    EXPECT_EQ(std::tuple(single.jifen(), single.buy_time()), std::tuple(21, 1)) << "a sure draw comes after four more";
    // One sure hero in five draws makes two in ten. Luck can add more, hence the lower bound.
    EXPECT_GE(std::ranges::count_if(drawn, [](auto hero) { return HeroConfig::find(hero)->quality >= 5; }), 2);
}

// All countries have the same chance for orange heroes, and the draws don't always give the same three.
TEST_F(ServerTest, OrangeHeroesAreEquallyLikelyInEachCountry) {
    for (int country = 1; country <= 4; ++country) {
        double orange = 0, all = 0, commonOrange = 0, allCommon = 0;
        // The chances are computed from the table itself: the weight of the orange heroes divided
        // by the weight of all heroes of the country. weight2 belongs to the special draws and
        // weight1 to the common ones.
        for (const CardRecruitConfig& row : CardRecruitConfig::rows()) {
            const auto hero = HeroConfig::find(row.id);
            // Rows whose id isn't a hero don't count, neither above nor below the fraction line.
            if (!hero || row.country_id != country) continue;
            all += row.weight2;
            allCommon += row.weight1;
            if (hero->quality < 5) continue;
            orange += row.weight2;
            commonOrange += row.weight1;
        }
        EXPECT_NEAR(orange / all, 0.15, 0.01) << country;
        EXPECT_NEAR(commonOrange / allCommon, 0.023, 0.001) << country;
    }
    giveItems(player, {{Item::diamond, 1'000'000}});
    std::map<int64_t, int> drawn;
    std::set<int64_t> different;
    int best = 0;
    for (int i = 0; i < 60; ++i) {
        const auto reply = get<msg::msgs11802, msg::msgc11802>("country_id: 1 type: 4");
        for (const int64_t hero : reply.card_list(0).card_id()) {
            different.insert(hero);
            // Counts how often each orange hero came, and in best how many came altogether.
            if (HeroConfig::find(hero)->quality == 5) ++drawn[hero], ++best;
        }
    }
    // If 100 orange heroes were drawn, these three may make up at most 74 of them.
    EXPECT_LT(drawn[10010] + drawn[10011] + drawn[10012], best * 3 / 4);
    // More than half of the rows of country 1 must have been drawn at least once.
    EXPECT_GT(2 * std::ssize(different),
              std::ranges::count(CardRecruitConfig::rows(), 1, &CardRecruitConfig::country_id));
}

TEST_F(ServerTest, DrawnHeroesWhomLordHasBecomeFragments) {
    command("heroes 1 0");
    giveItems(player, {{116, 100}});
    const auto common = get<msg::msgs11801, msg::msgc11801>("country_id: 1 type: 1");
    // The reply names the hero who was drawn, and the player must get ten of that hero's fragments
    // instead of a second copy.
    EXPECT_EQ(gains(), "招募令 -100, " + changeOf(pieceOf(static_cast<int>(common.card_list(0).card_id(0))), 10));
    giveItems(player, {{116, 1000}});
    const auto ten = get<msg::msgs11801, msg::msgc11801>("country_id: 1 type: 2");
    EXPECT_TRUE(has(gains(), "招募令 -1000, "));
    // Ten draws add 20 points to the fortune after the first draw, but it stops at 500.
    EXPECT_EQ(ten.favours(), std::min(common.favours() + 20, 500)) << "each common draw brings two points of fortune";
    ask<msg::msgc11802>("country_id: 1 type: 3");  // the first special draw is free
    EXPECT_TRUE(gains().starts_with("万能碎片 +"));
}

TEST_F(ServerTest, DrawsFillFortuneAndOpenBoxes) {
    setItems(Item::diamond, 60000);
    EXPECT_EQ(ask<msg::msgc11804>("id: 1"), "err_code: 尚未达到条件");
    // The draws are made for country 1 and the box is then opened for country 3, so the fortune
    // isn't tied to a country.
    int fortune = 0;
    while (fortune < 500) fortune = get<msg::msgs11802, msg::msgc11802>("country_id: 1 type: 4").favours();
    EXPECT_EQ(ask<msg::msgc11803>("country_id: 3"), "drop_id: 1018");
    EXPECT_EQ(gains(), "红将卡包·吴 +1");
    // The first box has used up the fortune, so a second one is refused.
    EXPECT_EQ(ask<msg::msgc11803>("country_id: 3"), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc11804>("id: 2"), "id: 2 jifen_reward_list: 2");
    EXPECT_EQ(gains(), "升星石 +20, 万能碎片 +10");
    EXPECT_EQ(ask<msg::msgc11804>("id: 2"), "err_code: 尚未达到条件");
    pass(86400);
    EXPECT_TRUE(player.hasReceived("favours: 15 jifen: 0")) << "each day brings some fortune";
    // Box 2 was collected yesterday. It stays closed on the new day because the score is back at
    // 0.
    EXPECT_EQ(ask<msg::msgc11804>("id: 2"), "err_code: 尚未达到条件") << "the score begins again";
}

TEST_F(ServerTest, MembershipHalvesWaitForFreeDraw) {
    const auto waits = [this] {
        // The reply holds the time of the next free draw, so the current time is subtracted to get
        // seconds. Calling this also makes a draw.
        return get<msg::msgs11802, msg::msgc11802>("country_id: 1 type: 3").refresh_interval() - now();
    };
    EXPECT_EQ(waits(), 2 * 86400);
    addMembership(player, 1);
    // The wait that began before the membership has to end first. Only the free draw after it
    // starts a wait of one day.
    pass(2 * 86400);
    EXPECT_EQ(waits(), 86400);
}

TEST_F(ServerTest, MembershipHalvesPriceOfFirstTenDrawsPerDay) {
    giveItems(player, {{Item::diamond, 100000}});
    addMembership(player, 1);
    const int price = RecruitPriceConfig::find(4)->price.second;
    // The first ten draws of the day cost half and the next ten the full price.
    for (const int paid : {price / 2, price}) {
        const int64_t before = countOf(player, Item::diamond);
        ask<msg::msgc11802>("country_id: 1 type: 4");
        EXPECT_EQ(before - countOf(player, Item::diamond), paid);
    }
}
