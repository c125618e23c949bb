/*
 * Checks how heroes grow and what that costs: stars, levels, quality, deputies, attribute points,
 * troops and resets, as well as saint boxes and stored queues. A test first puts a hero, the lord
 * or the bag into a chosen state through command(), changeHero() or setItems(), then sends a
 * request and compares the reply, the hero and the items. Many states lie one step below a limit
 * and then on it, so that both sides of the rule are seen. Several tests end with a reset, which
 * must return what the earlier steps have cost.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/HeroTables.h"

namespace {
// The fragments of a hero have his type id plus 10000, so 10003 belongs to 20003.
constexpr int kLiuBei = 10003, kPiece = 20003, kAnyPiece = 121, kStone = 113, kResetCard = 123;

// Finds the player's hero by type, not by unique id. The player must own one, because the result
// of the search is dereferenced without a comparison with the end. The reference leads into his
// list of heroes, so later reads through it show later changes.
const msg::msghero& heroOf(Peer& peer, int typeId) {
    return *std::ranges::find(heroesOf(peer), typeId, &msg::msghero::type_id);
}
}  // namespace

TEST_F(ServerTest, StarUpgradeCostsFragments) {
    const std::string uid = "id: " + std::to_string(heroOf(player, kLiuBei).id());
    const int64_t star = heroOf(player, kLiuBei).starlv(), any = countOf(player, kAnyPiece);
    // Without enough fragments, the star must stay as it was. The exchange below then delivers the
    // missing ones.
    EXPECT_EQ(ask<msg::msgc10402>(uid), "err_code: 物品不足");
    EXPECT_EQ(heroOf(player, kLiuBei).starlv(), star);
    // At this quality, 8 general fragments make one of the hero: 16 / 8 = 2. At quality 8, tested
    // at the end, one costs 16, so the same request brings 1.
    EXPECT_EQ(ask<msg::msgc10414>("card_type: 10003 num: 16"), "piece_id: 20003 num: 2");
    EXPECT_EQ(countOf(player, kAnyPiece), any - 16);
    EXPECT_NE(ask<msg::msgc10402>(uid).find("starLv: " + std::to_string(star + 1)), std::string::npos);
    EXPECT_EQ(countOf(player, kPiece), 0);
    EXPECT_EQ(timesDone(player, ProgressType::kHeroStar), 1);
    // The next phase costs stones and requires a higher hero level.
    EXPECT_EQ(ask<msg::msgc10402>(uid), "err_code: 尚未达到条件");
    // He does have stones, so the refusal above is about the hero's level, not about items.
    EXPECT_GT(countOf(player, kStone), 0);
    // The command sets the level to 17 and the star steps to 5. Level 17 is refused and level 18
    // accepted, which places the limit between them.
    command("hero 10003 17 5");
    EXPECT_EQ(ask<msg::msgc10402>(uid), "err_code: 尚未达到条件");
    command("hero 10003 18 5");
    // Gives exactly the price, so the upgrade also shows that having just enough is accepted.
    setItems(kStone, 70);
    ask<msg::msgc10402>(uid);
    EXPECT_EQ(gains(), "升星石 -70");
    changeHero(player, heroOf(player, kLiuBei).id(), [](msg::msghero& hero) { hero.set_quality(8); });
    EXPECT_EQ(ask<msg::msgc10414>("card_type: 10003 num: 16"), "piece_id: 20003 num: 1");
}

TEST_F(ServerTest, HeroLevelCostsExperienceAndStopsAtLordLevel) {
    const std::string uid = "id: " + std::to_string(heroOf(player, kLiuBei).id());
    const int64_t level = heroOf(player, kLiuBei).level(), lord = attrOf(player, PlayerAttr::level);
    const int64_t exp = countOf(player, Item::heroExp);
    ASSERT_GT(lord, level);
    // Asks for one level above the lord's. With a hero at 10 and a lord at 60, this would be 51
    // levels and lead to 61.
    EXPECT_EQ(ask<msg::msgc10401>(uid + " card_level: " + std::to_string(lord - level + 1)), "err_code: 尚未达到条件");
    // A negative number of levels must be refused, or a request could lower the hero.
    EXPECT_EQ(ask<msg::msgc10401>(uid + " card_level: -1"), "err_code: 尚未达到条件");
    ask<msg::msgc10401>(uid + " card_level: 1");
    EXPECT_EQ(heroOf(player, kLiuBei).level(), level + 1);
    // The table row of a level holds the experience needed to reach it, so the price of this step
    // is in row level + 1.
    EXPECT_EQ(countOf(player, Item::heroExp), exp - HeroLevelExpConfig::find(level + 1)->exp);
    // So much experience that the lord's level is the only limit left for the next request.
    giveItems(player, {{Item::heroExp, 1'000'000'000}});
    command("hero 10003 1 0");
    // The lord's level is exactly the target: 3 levels from level 1 lead to 4, which is still
    // allowed.
    command("level 4");
    EXPECT_TRUE(has(ask<msg::msgc10401>(uid + " card_level: 3"), "level: 4"));
    EXPECT_EQ(gains(), "武将经验 -1370");  // 400 + 450 + 520
    EXPECT_EQ(heroOf(player, kLiuBei).level(), 4);
    // One level from the first request and three from the second. The two refused requests add
    // nothing.
    EXPECT_EQ(timesDone(player, ProgressType::kHeroTrained), 4);
}

TEST_F(ServerTest, HeroQualityRisesAfterLastStarUntilItsMaximum) {
    const int64_t uid = heroOf(player, kLiuBei).id();
    const int best = HeroConfig::find(kLiuBei)->maxquality;
    // Sets quality and stars directly and then asks for the next quality, so each call is
    // independent of the result of the one before.
    const auto rise = [&](int quality, int stars) {
        changeHero(player, uid, [=](msg::msghero& hero) {
            hero.set_quality(quality);
            hero.set_starlv(stars);
        });
        return ask<msg::msgc10403>("id: " + std::to_string(uid));
    };
    // 24 star steps are one too few. The next line has all 25 but already the highest quality. The
    // third call meets both conditions, and the rise starts the stars again at 0.
    EXPECT_EQ(rise(best - 1, 24), "err_code: 尚未达到条件");
    EXPECT_EQ(rise(best, 25), "err_code: 尚未达到条件");
    EXPECT_TRUE(has(rise(best - 1, 25), "card { id: " + std::to_string(uid)));
    EXPECT_EQ(heroOf(player, kLiuBei).quality(), best);
    EXPECT_EQ(heroOf(player, kLiuBei).starlv(), 0);
}

TEST_F(ServerTest, DeputyPositionsNeedStarsAndFreeHeroOfSameQuality) {
    constexpr int64_t kGuan = 7001, kFormer = 7004, kFirst = 7007, kSecond = 7009, kZhang = 7002;
    const auto grow = [this](int64_t uid, int quality, int stars) {
        changeHero(player, uid, [=](msg::msghero& hero) {
            hero.set_quality(quality);
            hero.set_starlv(stars);
        });
    };
    // Tries to make the deputy serve the hero at a position. True means that the reply isn't the
    // refusal of a condition; the lines after a success therefore also look at primary().
    const auto serves = [this](int64_t deputy, int64_t hero, int pos) {
        const std::string reply = ask<msg::msgc10405>("id: " + std::to_string(hero) + " pos: " + std::to_string(pos) +
                                                      " card_id: " + std::to_string(deputy));
        return reply != "err_code: 尚未达到条件";
    };
    for (const int64_t deputy : {kFirst, kSecond}) grow(deputy, 4, 0);
    // The former deputy must be in service at the start, or his release below would prove nothing.
    ASSERT_EQ(findHero(player, kFormer)->primary(), kGuan);
    // Five star steps make one whole star. Position 1 needs 5 steps, so 4 are refused; position 2
    // needs 15, so 14 are refused.
    grow(kGuan, 4, 4);
    EXPECT_FALSE(serves(kFirst, kGuan, 1)) << "needs the first whole star";
    grow(kGuan, 4, 5);
    EXPECT_TRUE(serves(kFirst, kGuan, 1));
    EXPECT_EQ(findHero(player, kFirst)->primary(), kGuan);
    EXPECT_EQ(findHero(player, kFormer)->primary(), 0) << "the former deputy is free again";
    grow(kGuan, 5, 14);
    EXPECT_FALSE(serves(kSecond, kGuan, 2)) << "needs three whole stars";
    grow(kGuan, 5, 15);
    // The hero has quality 5. A deputy of quality 6 is refused, and the same one is accepted with
    // quality 5.
    grow(kSecond, 6, 0);
    EXPECT_FALSE(serves(kSecond, kGuan, 2)) << "the deputy has a higher quality";
    grow(kSecond, 5, 0);
    EXPECT_TRUE(serves(kSecond, kGuan, 2));
    // This hero gets more than enough quality and stars, so the two refusals below can come only
    // from the candidates: one already serves, the other has deputies himself.
    grow(kZhang, 6, 25);
    // Counts the two successful appointments; the refused attempts leave the count alone.
    EXPECT_EQ(timesDone(player, ProgressType::kDeputyNamed), 2);
    EXPECT_FALSE(serves(kFirst, kZhang, 1)) << "a deputy can't serve two heroes";
    EXPECT_FALSE(serves(kGuan, kZhang, 1)) << "a hero with deputies can't be a deputy";
    ask<msg::msgc10416>("card_id: " + std::to_string(kSecond));
    EXPECT_EQ(std::ranges::count(findHero(player, kGuan)->deputy_id(), kSecond), 0) << "a reset ends his service";
    // A copy, not a reference, because the reset changes the hero himself and the old lists are
    // needed for the comparison.
    const msg::msghero before = *findHero(player, kGuan);
    // The product is above 0 only if the first skill and the first runestone both exist. With
    // empty places, the comparisons after the reset would prove little.
    ASSERT_GT(before.skill_id_list(0) * before.runestone_id_list(0), 0);
    ask<msg::msgc10416>("card_id: " + std::to_string(kGuan));
    EXPECT_EQ(findHero(player, kFirst)->primary(), 0) << "a reset frees the deputies";
    const msg::msghero& after = *findHero(player, kGuan);
    EXPECT_TRUE(std::ranges::equal(after.pos(), before.pos()));
    EXPECT_TRUE(std::ranges::equal(after.skill_id_list(), before.skill_id_list()));
    EXPECT_TRUE(std::ranges::equal(after.runestone_pos_list(), before.runestone_pos_list()));
    EXPECT_TRUE(std::ranges::equal(after.runestone_id_list(), before.runestone_id_list()));
}

TEST_F(ServerTest, HeroResetIsFreeOnceAWeekAndThenCostsCards) {
    const std::string uid = "card_id: " + std::to_string(heroOf(player, kLiuBei).id());
    const int64_t cards = countOf(player, kResetCard);
    ASSERT_GT(cards, 0);
    ask<msg::msgc10416>(uid);
    // The count of cards is unchanged, so the first reset was the free one. From here on, each
    // further reset in the week has a price.
    EXPECT_EQ(countOf(player, kResetCard), cards);
    command("hero 10003 3 5");
    ask<msg::msgc10416>(uid);
    // The experience is the price of levels 2 and 3: 400 + 450 = 850.
    EXPECT_EQ(gains(), "武将重置卡 -1, 武将经验 +850, 升星石 +140, 万能碎片 +160")
        << "returns the costs of levels and stars";
    EXPECT_EQ(heroOf(player, kLiuBei).level(), 1);
    EXPECT_EQ(heroOf(player, kLiuBei).quality(), HeroConfig::find(kLiuBei)->quality);
    // Without cards, the reset is paid in diamonds instead: 50 the first time and 100 the second.
    setItems(kResetCard, 0);
    EXPECT_TRUE(has(ask<msg::msgc10416>(uid), "card_reset_times: 0 gold_reset_times: 1"));
    EXPECT_EQ(gains(), "元宝 -50");
    ask<msg::msgc10416>(uid);
    EXPECT_EQ(gains(), "元宝 -100") << "without cards, the price rises each time";
    // With one card at hand, a reset that isn't free would take it. The final count of 1 shows
    // that the new week brings a free reset again.
    giveItems(player, {{kResetCard, 1}});
    pass(7 * 86400);
    EXPECT_TRUE(has(ask<msg::msgc10400>(), "card_reset_times: 1"));
    ask<msg::msgc10416>(uid);
    EXPECT_EQ(countOf(player, kResetCard), 1);
}

TEST_F(ServerTest, AttributePointResetIsFreeOnceADay) {
    command("hero 10003 60 0");  // he has 40 points
    const std::string who = "card_id: " + std::to_string(heroOf(player, kLiuBei).id());
    const auto spread = [&](const std::string& points) { return has(ask<msg::msgc10408>(who + points), "card {"); };
    // Resets the points and returns how many diamonds it took: 0 for the free reset of the day, 20
    // for the next one.
    const auto washesFor = [&] {
        const int64_t diamonds = countOf(player, Item::diamond);
        EXPECT_TRUE(has(ask<msg::msgc10409>(who), "card {"));
        return diamonds - countOf(player, Item::diamond);
    };
    EXPECT_FALSE(spread(" point_list: 41 point_list: 0 point_list: 0 point_list: 0"));
    // No single value is above 40, but 20 + 21 = 41 is. The limit holds for the sum, and 30 + 10 =
    // 40 just fits.
    EXPECT_FALSE(spread(" point_list: 20 point_list: 0 point_list: 0 point_list: 21"));
    EXPECT_TRUE(spread(" point_list: 30 point_list: 0 point_list: 0 point_list: 10"));
    EXPECT_FALSE(spread(" point_list: 0 point_list: 30 point_list: 0 point_list: 0"))
        << "points can only be taken back by a reset";
    EXPECT_TRUE(has(ask<msg::msgc10400>(), "point_reset_times: 1"));
    EXPECT_EQ(washesFor(), 0);
    EXPECT_TRUE(has(ask<msg::msgc10400>(), "point_reset_times: 0"));
    EXPECT_EQ(washesFor(), 20);
    // Empties the list of messages, so that the count below covers only what arrives while the day
    // passes.
    clearReceived();
    pass(86400);
    EXPECT_EQ(std::ranges::count(received(), "msgs10400"), 1)
        << "the client should learn about the free reset of the new day";
    EXPECT_EQ(washesFor(), 0);
    clearReceived();
    pass(86400);
    EXPECT_EQ(std::ranges::count(received(), "msgs10400"), 1)
        << "the push should also arrive if the client hasn't sent a request since then";
}

TEST_F(ServerTest, SaintBoxesOpenAtTheirLevels) {
    command("heroes 60 5");
    EXPECT_TRUE(std::ranges::is_sorted(strongestHeroes(player), std::greater()));
    // The number is how many levels to rise, not the level to reach: 3 now and 2 later lead to
    // level 5.
    ask<msg::msgc10421>("up_saint_level: 3");
    const int64_t diamonds = countOf(player, Item::diamond);
    EXPECT_EQ(ask<msg::msgc10422>("saint_level_id: 3"), "err_code: 宝箱尚未开启") << "it opens at level 5";
    EXPECT_EQ(ask<msg::msgc10422>("saint_level_id: 2"), "saint_level_id: 2 reward_list: 2");
    // A box opens once. A second try gets the same error as a box whose level isn't reached, and
    // the diamonds rise by 80 only once.
    EXPECT_EQ(ask<msg::msgc10422>("saint_level_id: 2"), "err_code: 宝箱尚未开启");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds + 80);
    EXPECT_TRUE(has(ask<msg::msgc10421>("up_saint_level: 2"), "saint_level: 5"));
    EXPECT_EQ(ask<msg::msgc10422>("saint_level_id: 3"), "saint_level_id: 3 reward_list: 2 reward_list: 3");
    EXPECT_EQ(ask<msg::msgc10420>(), "saint_level: 5 reward_list: 2 reward_list: 3");
    const int highest = SaintLevelConfig::rows().back().id;
    // From level 5, highest - 5 more levels would end exactly on the last row of the table. The
    // request stays within the table, so the refusal must come from the strength of the heroes.
    EXPECT_EQ(ask<msg::msgc10421>("up_saint_level: " + std::to_string(highest - 5)), "err_code: 尚未达到条件")
        << "the heroes are too weak";
}

TEST_F(ServerTest, BoughtQueueStoresItsHeroes) {
    const std::string hero = "card_id: " + std::to_string(heroOf(player, kLiuBei).id());
    const int64_t diamonds = countOf(player, Item::diamond);
    // Queue 6 has to be bought before anything can be stored in it. The 900 diamonds are paid by
    // the next request.
    EXPECT_EQ(ask<msg::msgc10207>("index: 6 name: 'van' " + hero), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc10206>("index: 6"), "index: 6");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 900);
    EXPECT_EQ(ask<msg::msgc10207>("index: 6 name: 'van' card_id: 5"), "err_code: 没有这位武将");
    // The request may use single quotes, but the reply prints the name in double quotes, as
    // protobuf text does.
    EXPECT_TRUE(has(ask<msg::msgc10207>("index: 6 name: 'van' " + hero), "queue { index: 6 name: \"van\" " + hero));
    EXPECT_NE(ask<msg::msgc10208>().find("queue_list { index: 6 name: \"van\" " + hero + " }"), std::string::npos);
}

TEST_F(ServerTest, TroopCommandSetsPhaseAndAwakening) {
    command("troop 10003 3 10 2");
    const msg::msghero& liuBei = heroOf(player, kLiuBei);
    EXPECT_EQ(liuBei.force_type(), 3);
    const auto& troops = liuBei.force_type_list();
    const auto archers = std::ranges::find(troops, 3, &msg::msgforcetype::type);
    // The iterator is read below, so the test must stop here if the hero has no troops of type 3.
    ASSERT_NE(archers, troops.end());
    EXPECT_EQ(archers->level(), 10);
    EXPECT_EQ(archers->awake_level(), 2);
}

TEST_F(ServerTest, TroopTrainingCostsBooksUntilPhaseIsComplete) {
    constexpr int kBook = 112;
    const std::string who = "card_id: " + std::to_string(heroOf(player, kLiuBei).id()) + " type: 2";
    const int64_t books = countOf(player, kBook);
    // The training below takes 100 books, so with fewer the test would fail for the wrong reason.
    ASSERT_GE(books, 100);
    EXPECT_EQ(ask<msg::msgc10412>(who), "err_code: 尚未达到条件");
    // Four requests of 12 make 48 steps. The phase has room for 15 + 15 + 15 + 5 = 50, so the
    // fifth request does only 2 of its 12. The price follows the steps done: 50 at 2 books each
    // are 100.
    for (int i = 0; i < 4; ++i) ask<msg::msgc10411>(who + " card_time: 12");
    EXPECT_TRUE(
        has(ask<msg::msgc10411>(who + " card_time: 12"), "point_list: 15 point_list: 15 point_list: 15 point_list: 5"));
    const auto& troops = heroOf(player, kLiuBei).force_type_list();
    const auto riders = std::ranges::find(troops, 2, &msg::msgforcetype::type);
    EXPECT_EQ(std::vector<int64_t>(riders->point_list().begin(), riders->point_list().end()),
              (std::vector<int64_t>{15, 15, 15, 5}));
    EXPECT_EQ(countOf(player, kBook), books - 100);
    EXPECT_EQ(timesDone(player, ProgressType::kTroopsTrained), 50);
    EXPECT_EQ(ask<msg::msgc10411>(who + " card_time: 1"), "err_code: 尚未达到条件");
    giveItems(player, {{kBook, 100}});
    // Makes these troops the ones he leads. From then on, force_type_level follows their phase, 1
    // now and 2 after the upgrade.
    ask<msg::msgc10413>(who);
    EXPECT_EQ(heroOf(player, kLiuBei).force_type_level(), 1);
    ask<msg::msgc10412>(who);
    EXPECT_EQ(gains(), "金币 -100000, 兵法书 -100");
    // The iterator from before still leads into the hero's list, so it shows the new phase.
    EXPECT_EQ(riders->level(), 2);
    EXPECT_EQ(heroOf(player, kLiuBei).force_type_level(), 2) << "the hero leads these troops";
    // A reset of the hero returns all books.
    const int64_t left = countOf(player, kBook);
    ask<msg::msgc10416>("card_id: " + std::to_string(heroOf(player, kLiuBei).id()));
    // 100 books from the training and 100 from the upgrade of the phase.
    EXPECT_EQ(countOf(player, kBook), left + 200);
}

TEST_F(ServerTest, UnavailableAwakenedTroopsAreRefused) {
    command("troop 10003 3 9 0");
    const std::string who = "card_id: " + std::to_string(heroOf(player, kLiuBei).id());
    // The troops need phase 10 to awaken. At phase 9 the condition is refused; at phase 10 the
    // answer changes to missing items.
    EXPECT_EQ(ask<msg::msgc10443>(who + " force_type: 3"), "err_code: 尚未达到条件");
    command("troop 10003 3 10 0");
    EXPECT_EQ(soldierPriceOf(heroOf(player, kLiuBei)), 5);
    // The second form can't be chosen before the awakening. The same request is accepted after it,
    // while form 3 and troop type 7 are still refused.
    EXPECT_EQ(ask<msg::msgc10413>(who + " type: 3 awake_force_index: 2"), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc10443>(who + " force_type: 3"), "err_code: 物品不足");
    giveItems(player, {{112, 500}, {266, 300}, {267, 300}, {268, 300}, {Item::gold, 1500000}});
    EXPECT_TRUE(has(ask<msg::msgc10443>(who + " force_type: 3"), "awake_force_index: 1"));
    EXPECT_EQ(gains(), "金币 -1500000, 兵法书 -500, 司马法 -300, 尉缭子 -300, 孙膑兵法 -300");
    EXPECT_TRUE(has(ask<msg::msgc10413>(who + " type: 3 awake_force_index: 2"), "awake_force_index: 2"));
    EXPECT_EQ(ask<msg::msgc10413>(who + " type: 3 awake_force_index: 3"), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc10413>(who + " type: 7"), "err_code: 尚未达到条件");
    ask<msg::msgc10416>(who);
    EXPECT_TRUE(has(gains(), "司马法 +300, 尉缭子 +300, 孙膑兵法 +300")) << "the reset also refunds the awakening";
}
