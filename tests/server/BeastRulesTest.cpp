/*
 * Sends requests about treasures and beasts to the server as protobuf text and checks the reply,
 * the bag and the stored state. The fixture gives the lord level 70 and plenty of gold, so
 * refusals come from the rule under test and not from a lack of gold. gains() covers just the
 * latest request, so items that a test hands out beforehand don't appear in it. The steps within a
 * test build on each other, and a refused request must change nothing, or the later sums fail.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Fabao.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Monster.pb.h"
#include "proto/type2.pb.h"

namespace {
class BeastRulesTest : public ServerTest {
protected:
    void SetUp() override {
        setAttrs(player, {{PlayerAttr::level, 70}});
        giveItems(player, {{Item::gold, 90000000}});
    }
    int64_t treasure(int star = 0) { return treasureOf(player, star); }
    // Adds one treasure to the lord's bag and returns its unique id, which the requests use to
    // address it. The star is part of the nested weapon info and has to be set before the item is
    // added.
    static int64_t treasureOf(Player& lord, int star = 0) {
        msg::msgbagitem item;
        item.set_type_id(71001);
        item.set_num(1);
        item.mutable_msg_magic_weapon_info()->set_star(star);
        return addItem(lord, item);
    }
    // Looks the treasure up on each call and so shows the state after the latest request. The
    // treasure must still be in the bag, because findItem returns null for a used copy and the
    // result is dereferenced here.
    const msg::msg_magic_weapon_info& grown(int64_t uid) { return findItem(player, uid)->msg_magic_weapon_info(); }
    static std::string id(int64_t uid) { return "item_id: " + std::to_string(uid); }
};
}  // namespace

TEST_F(BeastRulesTest, TreasureLevelsCostTheirSumAndStopAtLordLevel) {
    const int64_t uid = treasure();
    // Two levels cost 2 × 40 = 80, so 79 items are one too few. The request is refused as a whole.
    // If it bought the one affordable level, the treasure would reach level 12 below instead of
    // 11.
    setItems(260, 79);
    EXPECT_EQ(ask<msg::msgc10439>(id(uid) + " up_levels: 2"), "err_code: 物品不足");
    setItems(260, 480);
    ask<msg::msgc10439>(id(uid) + " up_levels: 11");  // 40 for each of the first ten levels, 60 for the next one
    EXPECT_EQ(grown(uid).level(), 11);
    EXPECT_EQ(countOf(player, 260), 20);
    // A treasure can be one level above its lord. If a request asks for more levels, the treasure rises to this limit.
    command("level 50");
    // Items and gold are refilled so that the level limit, and not the price, stops the rise at
    // 51.
    setItems(260, 100'000);
    setItems(Item::gold, 100'000'000);
    ask<msg::msgc10439>(id(uid) + " up_levels: 60");
    EXPECT_EQ(grown(uid).level(), 51);
    // At the limit no level can be added, and the request fails instead of succeeding with zero
    // levels.
    EXPECT_TRUE(has(ask<msg::msgc10439>(id(uid) + " up_levels: 10"), "err_code"));
}

TEST_F(BeastRulesTest, TreasureCanBeRaisedBeforeHeroesCanWearIt) {
    Player& lord = meet("新人", 51);
    lord.role().isNewcomer = true;
    const int64_t uid = treasureOf(lord);
    // The fixture supplies only the player, so this lord needs his own gold and the 40 items for
    // one level.
    giveItems(lord, {{260, 40}, {Item::gold, 90000000}});
    EXPECT_FALSE(has(askAs<msg::msgc10439>(lord, id(uid) + " up_levels: 1"), "err_code"));
    EXPECT_EQ(findItem(lord, uid)->msg_magic_weapon_info().level(), 1);
    EXPECT_EQ(askAs<msg::msgc10438>(lord, id(uid) + " is_equip: true"), "err_code: 功能尚未开启");
}

TEST_F(BeastRulesTest, RefiningBuysMissingStonesForDiamonds) {
    const int64_t uid = treasure();
    // One refinement takes 16 stones. Ten are in the bag, and the other six cost 6 × 12 = 72
    // diamonds.
    setItems(254, 10);
    setItems(Item::diamond, 100000);
    const std::string reply = ask<msg::msgc10440>(id(uid) + " cost_count: 1");
    EXPECT_TRUE(has(reply, "add: " + std::to_string(grown(uid).refine_progress())));
    EXPECT_EQ(gains(), "金币 -40000, 元宝 -72, 精炼石 -10")
        << "a diamond price of 12 for each of the six missing stones";
    // No stones are left now, so two refinements buy all 2 × 16 = 32 stones for 32 × 12 = 384
    // diamonds.
    const int64_t progress = grown(uid).refine_progress();
    const int added = get<msg::msgs10440, msg::msgc10440>(id(uid) + " cost_count: 2").add();
    EXPECT_EQ(gains(), "金币 -80000, 元宝 -384");
    EXPECT_EQ(grown(uid).refine_progress(), progress + added);
    // The limit of 30 requests makes the test fail instead of hang if the level never rises. Even
    // all of them cost only 30 × 5 × 16 × 12 = 28800 diamonds, which the supply covers.
    for (int i = 0; i < 30 && grown(uid).refine_level() == 0; ++i) ask<msg::msgc10440>(id(uid) + " cost_count: 5");
    EXPECT_EQ(grown(uid).refine_level(), 1);
    EXPECT_LT(grown(uid).refine_progress(), 120);
}

TEST_F(BeastRulesTest, TreasureStarNeedsOtherCopiesWithSameStars) {
    const int64_t uid = treasure(1), one = treasure(1), two = treasure(1), plain = treasure();
    const auto eat = [&](int64_t a, int64_t b) {
        return ask<msg::msgc10441>(id(uid) + " cost_item_list: [" + std::to_string(a) + ", " + std::to_string(b) + "]");
    };
    // Each of these requests has one valid copy, so the second entry causes the refusal: a copy
    // with fewer stars, the same copy twice, or the treasure itself.
    EXPECT_EQ(eat(one, plain), "err_code: 物品不足");
    EXPECT_EQ(eat(one, one), "err_code: 物品不足");
    EXPECT_EQ(eat(one, uid), "err_code: 物品不足");
    // Both copies rise to level 1 for 40 items each. The stock must be empty before they are used,
    // so that the 80 items found afterwards can only be the refund.
    setItems(260, 80);
    for (const int64_t copy : {one, two}) ask<msg::msgc10439>(id(copy) + " up_levels: 1");
    ASSERT_EQ(countOf(player, 260), 0);
    eat(one, two);
    EXPECT_EQ(grown(uid).star(), 2);
    EXPECT_EQ(countOf(player, 260), 80) << "the items for the levels of the used copies are returned";
    EXPECT_EQ(findItem(player, one), nullptr);
}

TEST_F(BeastRulesTest, BeastUsesOnlyFruitsForNextLevel) {
    const auto mouse = [this] { return ask<msg::msgc14304>("type_id: 100001"); };
    for (const int fruit : {292, 293, 294, 295}) setItems(fruit, 0);
    EXPECT_EQ(ask<msg::msgc14301>("type_id: 100001"), "err_code: 物品不足");
    // The fruits are worth 3 × 100 + 5 × 200 = 1300 points, and level 2 takes 1000. Using the
    // small ones first would take 300 + 4 × 200 = 1100 points, so the exact 1000 also proves which
    // fruits were chosen.
    giveItems(player, {{292, 3}, {293, 5}});
    ask<msg::msgc14301>("type_id: 100001");  // uses the five fruits that give 200 points each
    EXPECT_EQ(gains(), "赤灵果 -5");
    EXPECT_TRUE(has(mouse(), "monster { type_id: 100001 level: 2 star: 0 exp: 0 }"));
    ask<msg::msgc14301>("type_id: 100001");  // uses all fruits
    EXPECT_TRUE(has(mouse(), "level: 2 star: 0 exp: 300"));
    giveItems(player, {{292, 1}});
    ask<msg::msgc14301>("type_id: 100001");
    EXPECT_TRUE(has(mouse(), "level: 2 star: 0 exp: 400"));
    // A beast can't rise above the lord's level.
    command("beast 100001 69 0");
    giveItems(player, {{295, 100}});
    ask<msg::msgc14301>("type_id: 100001");
    EXPECT_EQ(gains(), "蟠桃 -25");
    EXPECT_TRUE(has(mouse(), "level: 70 star: 0 exp: 0"));
    EXPECT_EQ(ask<msg::msgc14301>("type_id: 100001"), "err_code: 神兽暂时无法培养");
    // This counts levels and not requests. Four requests used fruits, but only two of them raised
    // the level, from 1 to 2 and from 69 to 70. The jump made by the command doesn't count.
    EXPECT_EQ(timesDone(player, ProgressType::kBeastRaised), 2);
}

TEST_F(BeastRulesTest, BeastCanHoldOnlyOneOpenPosition) {
    EXPECT_EQ(ask<msg::msgc14303>("type_id: 100001 pos: 3"), "err_code: 该阵位无法放置这只神兽");  // opens at level 80
    EXPECT_EQ(ask<msg::msgc14303>("type_id: 100009 pos: 1"),
              "err_code: 神兽暂时无法培养");  // the lord doesn't have this beast
    const auto power = [this] { return heroOf(player, heroesOf(player)[0]).power(); };
    const int64_t before = power();
    ask<msg::msgc14303>("type_id: 100001 pos: 1");
    EXPECT_GT(power(), before);
    EXPECT_EQ(sideOf(player, {}).beastId, 100001);
    const int64_t withBeast = power();
    command("beast 100001 60 0");
    EXPECT_GT(power(), withBeast);
    EXPECT_EQ(sideOf(player, {}).beastLevel, 60);
    // The beast already stands at position 1. The error is the same as for a position that isn't
    // open yet.
    EXPECT_EQ(ask<msg::msgc14303>("type_id: 100001 pos: 2"), "err_code: 该阵位无法放置这只神兽");
    ask<msg::msgc14303>("type_id: 100002 pos: 1");  // replaces the first beast
    EXPECT_TRUE(has(ask<msg::msgc14300>(), "pos_list: 100002 pos_list: 0 pos_list: 0"));
    // The first beast has been replaced and is free again, so only the lord's level can cause this
    // refusal. Level 79 fails and level 80 passes.
    command("level 79");
    EXPECT_EQ(ask<msg::msgc14303>("type_id: 100001 pos: 3"), "err_code: 该阵位无法放置这只神兽");
    command("level 80");
    ask<msg::msgc14303>("type_id: 100001 pos: 3");
    ask<msg::msgc14303>("type_id: 0 pos: 1");  // leaves the first position empty
    EXPECT_TRUE(has(ask<msg::msgc14300>(), "pos_list: 0 pos_list: 0 pos_list: 100001"));
    // Three placements succeeded: two at position 1 and one at position 3. Refused requests and
    // emptying a position don't count.
    EXPECT_EQ(timesDone(player, ProgressType::kBeastPlaced), 3);
}

TEST_F(BeastRulesTest, FragmentsBecomeBeastAndItsStars) {
    EXPECT_EQ(ask<msg::msgc14305>("type_id: 100003"), "err_code: 物品不足");
    // The beast costs 100 fragments and its first star another 100, so 200 cover both steps.
    giveItems(player, {{101003, 200}, {296, 100}});
    ask<msg::msgc14305>("type_id: 100003");
    EXPECT_EQ(gains(), "腾蛇残魂 -100");
    EXPECT_EQ(std::vector(received().end() - 2, received().end()),
              (std::vector<std::string>{"msgs14306", "msgs14305"}));
    EXPECT_TRUE(player.hasReceived("monster { type_id: 100003 level: 1 star: 0 exp: 0 }"));
    // 100 fragments are still in the bag, enough for another beast, so the refusal comes from
    // already having this one.
    EXPECT_EQ(ask<msg::msgc14305>("type_id: 100003"), "err_code: 神兽暂时无法培养");
    EXPECT_EQ(ask<msg::msgc14302>("type_id: 100003"), "err_code: 神兽暂时无法培养");  // the beast needs level 60
    // The first item becomes the beast, and the second one becomes 100 of its fragments. Neither
    // stays in the bag.
    giveItems(player, {{100004, 2}});  // the lord gets the same beast twice
    EXPECT_EQ(countOf(player, 100004), 0);
    EXPECT_EQ(countOf(player, 101004), 100);
    EXPECT_TRUE(player.hasReceived("item_list { id: 101004 num: 100 }")) << "the fragments are announced";
    EXPECT_TRUE(has(ask<msg::msgc14304>("type_id: 100004"), "level: 1"));
    command("beast 100003 59 0");
    EXPECT_EQ(ask<msg::msgc14302>("type_id: 100003"), "err_code: 神兽暂时无法培养");
    command("beast 100003 60 0");
    ask<msg::msgc14302>("type_id: 100003");
    EXPECT_EQ(gains(), "兽牙 -100, 腾蛇残魂 -100");
    EXPECT_TRUE(has(ask<msg::msgc14304>("type_id: 100003"), "level: 60 star: 1"));
    command("beast 100003 100 5");
    EXPECT_EQ(ask<msg::msgc14302>("type_id: 100003"), "err_code: 神兽暂时无法培养") << "the beast has all stars";
}
