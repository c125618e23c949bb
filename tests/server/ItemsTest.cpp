/*
 * Checks how items and lord values are counted, given, spent and exchanged. The first tests call
 * giveItems(), spend(), setItems() and countOf() directly; later ones send the requests for
 * selling, recycling, fragments and packs and read the changes from gains(). A recurring rule is
 * that a refused action takes nothing: spend() returns 0 on success and an error number otherwise.
 * Other cases cover values that change with time, such as stamina and free exchanges.
 */
#include "items/Items.h"

#include <set>

#include "Commands.h"
#include "ServerTest.h"
#include "activities/Missions.h"
#include "contests/Tier.h"
#include "legion/Legions.h"
#include "proto/Bag.pb.h"
#include "proto/Building.pb.h"
#include "proto/Shop.pb.h"
#include "shared/lord/InscriptionTables.h"
#include "territory/Buildings.h"

namespace {
// The last two belong together: the fragments of a hero have his type id plus 10000.
constexpr int kStone = 1002, kBlade = 30001, kHero = 10005, kHeroPiece = 20005;
}  // namespace

TEST_F(ServerTest, OwnedHeroCannotBeMadeFromFragments) {
    setItems(20003, 30);
    // There are enough fragments, so the refusal comes from the hero he already has. The fragments
    // must stay.
    EXPECT_EQ(ask<msg::msgc10604>("target_id: 20003 use_num: 30"), "err_code: 尚未达到条件");
    EXPECT_EQ(countOf(player, 20003), 30);
}

TEST_F(ServerTest, LordCanOwnBillionsOfCoins) {
    // More than a signed 32-bit number can hold (2147483647), so a narrower type on the way would
    // change the value.
    setItems(Item::gold, 3'000'000'000);
    EXPECT_EQ(countOf(player, Item::gold), 3'000'000'000);
}

TEST_F(ServerTest, UnaffordableCostsTakeNothing) {
    const int64_t gold = countOf(player, Item::gold), stones = countOf(player, kStone);
    struct Case {
        ItemCounts costs;
        int error;
    };
    // Each list of costs must fail as a whole. In the first one the gold could be paid and a
    // single stone is missing; taking costs one by one would lose the gold. The next one asks for
    // the same currency twice, one coin more in total than he has. Negative costs must be refused
    // too, or spending them would add items.
    for (const auto& [costs, error] : {Case{{{Item::gold, 1}, {kStone, stones + 1}}, kItemLack},
                                       {{{Item::gold, gold}, {Item::gold, 1}}, 4},  // the same currency twice
                                       {{{Item::diamond, 1'000'000'000}}, 3},
                                       {{{Item::power, 10000}}, kPowerLack},
                                       {{{Item::gold, -5}}, 4},
                                       {{{kStone, -5}}, kItemLack}}) {
        EXPECT_EQ(spend(player, costs), error);
        EXPECT_EQ(countOf(player, Item::gold), gold);
        EXPECT_EQ(countOf(player, kStone), stones);
        // A refused payment sends the client nothing, as nothing has changed.
        EXPECT_TRUE(received().empty());
    }
    EXPECT_EQ(spend(player, {{Item::gold, gold}, {kStone, stones}}), 0);
    EXPECT_EQ(countOf(player, Item::gold) + countOf(player, kStone), 0);
    // One message for the gold and one for the bag, although two costs were paid.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10201", "msgs10601"}));
    giveItems(player, {{Item::gold, 10}, {kStone, 10}});
    // The costs are mixed on purpose: 4 + 6 gold and 7 + 3 stones use up exactly the 10 of each
    // just given.
    EXPECT_EQ(spend(player, {{Item::gold, 4}, {kStone, 7}, {Item::gold, 6}, {kStone, 3}}), 0);
    EXPECT_EQ(countOf(player, Item::gold) + countOf(player, kStone), 0) << "both costs of each kind are taken";
}

TEST_F(ServerTest, GivenItemsAreStackedOrBecomeFragments) {
    const int64_t blades = countOf(player, kBlade), pieces = countOf(player, kHeroPiece);
    // The unique id of the stack is kept, to see below that the stones went into this stack and
    // not into a new one.
    const int64_t stack = uidOf(player, kStone), stones = countOf(player, kStone);
    giveItems(player, {{kStone, 5}, {kBlade, 2}, {kHero, 1}, {Item::diamond, 7}, {Item::gold, 0}});
    EXPECT_EQ(countOf(player, kStone), stones + 5);
    EXPECT_EQ(findItem(player, stack)->num(), stones + 5);  // added to the stack in the bag
    EXPECT_EQ(countOf(player, kBlade), blades + 2);
    EXPECT_EQ(findItem(player, uidOf(player, kBlade))->num(), 1);  // blades don't stack
    EXPECT_EQ(findItem(player, uidOf(player, kBlade))->id(), uidOf(player, kBlade));
    EXPECT_EQ(countOf(player, kHeroPiece), pieces + 40);  // the lord already has the hero
    EXPECT_EQ(spend(player, {{kBlade, 1}}), 0);
    EXPECT_EQ(countOf(player, kBlade), blades + 1);
}

TEST_F(ServerTest, InscriptionQualitySetsNumberOfAttributes) {
    for (int position = 1; position <= 8; ++position) {
        for (int quality = 1; quality <= 5; ++quality) {
            // Position 3 with quality 4 gives 120034.
            const int typeId = 120000 + position * 10 + quality;
            SCOPED_TRACE(typeId);
            giveItems(player, {{typeId, 1}});
            const auto& stone = findItem(player, uidOf(player, typeId))->msg_alabaster_info();
            // A set drops duplicates, so its size equals the quality only if the attributes of the
            // stone are all different.
            const std::set<int64_t> types(stone.attr_type_list().begin(), stone.attr_type_list().end());
            EXPECT_EQ(types.size(), static_cast<size_t>(quality));
            for (int i = 0; i < stone.attr_type_list_size(); ++i) {
                // The three lists of the stone belong together by index. The row is found from
                // position, attribute quality and type: 3, 2 and 5 give 32005.
                const auto range = InscriptionAttributeValueConfig::find(
                    static_cast<int>(position * 10000 + stone.attr_quality_list(i) * 1000 + stone.attr_type_list(i)));
                ASSERT_TRUE(range);
                EXPECT_GE(stone.attr_value_list(i), range->min_range);
                EXPECT_LE(stone.attr_value_list(i), range->max_range);
            }
        }
    }
}

TEST_F(ServerTest, FoodIsStoredOutsideBagAndLordValues) {
    constexpr int kFood = 109;
    giveItems(player, {{kFood, 200}});
    giveItems(player, {{kFood, 300}});
    // 200 + 300 = 500, so 600 is too much and must leave the store untouched. 200 can then be
    // paid, and 300 remain.
    EXPECT_EQ(spend(player, {{kFood, 600}}), kItemLack);
    EXPECT_EQ(spend(player, {{kFood, 200}}), 0);
    EXPECT_EQ(countOf(player, kFood), 300);
    // Food belongs neither to the bag nor to the lord's values, so neither of their messages is
    // sent.
    EXPECT_TRUE(received().empty());
    command("post 1");
    const int64_t funds = ownLegion(player).funds;
    // This item never reaches the player's own store; it goes to the funds of his legion, and two
    // gifts of 70 add up to 140.
    for (int i = 0; i < 2; ++i) giveItems(player, {{kFamilyFunds, 70}});
    EXPECT_EQ(ownLegion(player).funds, funds + 140);
}

TEST_F(ServerTest, ExperienceRaisesLordLevel) {
    setAttrs(player, {{PlayerAttr::level, 1}, {PlayerAttr::exp, 20}});
    // One gift can raise several levels. 20 + 80 = 100 pays 35 and 45, and the 20 he had before
    // are left over.
    giveItems(player, {{Item::lordExp, 35 + 45}});  // the experience for levels 2 and 3
    EXPECT_EQ(attrOf(player, PlayerAttr::level), 3);
    EXPECT_EQ(attrOf(player, PlayerAttr::exp), 20);
    // 20 + 29 = 49 of the 50 for level 4. The next point completes it and leaves 0.
    giveItems(player, {{Item::lordExp, 29}});  // one less than level 4 needs
    EXPECT_EQ(attrOf(player, PlayerAttr::level), 3);
    giveItems(player, {{Item::lordExp, 1}});
    EXPECT_EQ(attrOf(player, PlayerAttr::level), 4);
    EXPECT_EQ(attrOf(player, PlayerAttr::exp), 0);
    EXPECT_TRUE(player.hasReceived("value: 0 value: 4")) << "the client gets the new experience and level";
}

TEST_F(ServerTest, WornItemsAreNeitherCountedNorSpent) {
    const int64_t worn = uidOf(player, kBlade), count = countOf(player, kBlade);
    // An item with the id of a hero in this field is worn by him. It stays in the bag data but no
    // longer counts as available.
    changeItem(player, worn, [](msg::msgbagitem& item) { item.set_equip_card_id(7001); });
    EXPECT_EQ(countOf(player, kBlade), count - 1);
    EXPECT_EQ(spend(player, {{kBlade, count}}), kItemLack);
    // Takes all the blades that aren't worn, which shows that the worn one isn't used to fill up
    // the number.
    EXPECT_EQ(spend(player, {{kBlade, count - 1}}), 0);
    EXPECT_NE(findItem(player, worn), nullptr);
}

TEST_F(ServerTest, CommandsTakeEffectBeforeTheirReply) {
    const int64_t stones = countOf(player, kStone);
    EXPECT_EQ(command("give 1002 3"), "");
    EXPECT_EQ(countOf(player, kStone), stones + 3);
    // The order is the point here: the message about the bag arrives before the one that ends the
    // command.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10601", "msgs10800"}));
    command("level 60");
    EXPECT_EQ(attrOf(player, PlayerAttr::level), 60);
    command("tier 12");
    // Lowering the tier must leave the highest one reached at 12.
    command("tier 3");
    EXPECT_EQ(tierOf(player).now, 3);
    EXPECT_EQ(tierOf(player).highest, 12);
    command("recharge 1");
    command("recharge 2");
    EXPECT_EQ(player.role().info.total_recharge_num(), 36);
    EXPECT_EQ(command("fly 3"), "err_code: 没有这个命令");
}

TEST_F(ServerTest, FreeGoldExchangesReturnNextDay) {
    const std::string three = "times: 3 gold: 0 gold: 0 gold: 0", paid = "times: 1 gold: 150";
    // Finding the text at position 0 means that the reply begins with it. Three exchanges a day
    // are free, and the fourth costs 150.
    EXPECT_EQ(ask<msg::msgc11314>("times: 3").find(three), 0u);
    EXPECT_EQ(ask<msg::msgc11314>("times: 1").find(paid), 0u);
    pass(86400);
    EXPECT_EQ(ask<msg::msgc11314>("times: 3").find(three), 0u);
    // Free and paid exchanges both count: 3 + 1 + 3 = 7.
    EXPECT_EQ(timesDone(player, ProgressType::kGoldExchanged), 7);
}

TEST_F(ServerTest, InstantBuildingUpgradeCostsDiamondsAndGold) {
    setAttrs(player, {{PlayerAttr::level, 60}, {PlayerAttr::gold, 10'000'000}, {PlayerAttr::diamond, 0}});
    const int level = buildingLevel(player, TerrBuildType::kGuanfu);
    // Error 3 is the one that spend() returns for missing diamonds. The gold would be enough, and
    // it must not be taken.
    EXPECT_EQ(ask<msg::msgc11524>("id: 1"), "err_code: 3");
    EXPECT_EQ(countOf(player, Item::gold), 10'000'000);
    giveItems(player, {{Item::diamond, 100'000}});
    EXPECT_TRUE(has(ask<msg::msgc11524>("id: 1"), " id: 1 }"));
    EXPECT_EQ(buildingLevel(player, TerrBuildType::kGuanfu), level + 1);
    EXPECT_EQ(gains(), "金币 -54000, 元宝 -67");  // five minutes are free, and each other minute costs a diamond
}

TEST_F(ServerTest, StaminaRecoversUpToMaximum) {
    setAttrs(player, {{PlayerAttr::power, 117}});
    pass(1);
    // A point takes 360 seconds, so 720 bring two: 117 + 2 = 119. The 340 seconds after that are
    // too few for another.
    pass(720);
    EXPECT_EQ(attrOf(player, PlayerAttr::power), 119);
    pass(340);
    EXPECT_EQ(attrOf(player, PlayerAttr::power), 119);
    // Time for ten points, but the value stops at the maximum of 120.
    pass(3600);
    EXPECT_EQ(attrOf(player, PlayerAttr::power), 120);
    pass(1);
    EXPECT_EQ(spend(player, {{Item::power, 5}}), 0);
    // Again less than 360 seconds. If the time at the maximum were counted, a point would already
    // be there.
    pass(340);
    EXPECT_EQ(attrOf(player, PlayerAttr::power), 115) << "the time with full stamina doesn't count";
}

TEST_F(ServerTest, SoldItemsBringTheirPrice) {
    EXPECT_TRUE(
        has(ask<msg::msgc10602>("num: 3 id: " + std::to_string(uidOf(player, kStone))), "money_type: 8 money_num: 60"));
    EXPECT_EQ(gains(), "磨刀石 -3, 金币 +60");
}

TEST_F(ServerTest, ItemWithoutPriceCannotBeSold) {
    constexpr int kTreasure = 71001;
    giveItems(player, {{kTreasure, 1}});
    const std::string treasure = "num: 1 id: " + std::to_string(uidOf(player, kTreasure));
    EXPECT_EQ(ask<msg::msgc10602>(treasure), "err_code: 该物品不可出售");
    // An id that isn't in the bag gets the error for missing items, not the one for items without
    // a price.
    EXPECT_EQ(ask<msg::msgc10602>("num: 1 id: 4711"), "err_code: 物品不足");
}

TEST_F(ServerTest, FragmentsBecomeHeroOrItems) {
    setItems(20105, 40);
    // This hero isn't owned yet, so 30 fragments become him, and the 10 beyond the price stay.
    ask<msg::msgc10604>("target_id: 20105 use_num: 30");
    EXPECT_EQ(gains(), "陆逊碎片 -30, 陆逊 +1");
    setItems(340, 250);
    // 100 of these make one box, and the number must be a multiple of that. 250 is refused as a
    // whole, not rounded down to 200.
    EXPECT_EQ(ask<msg::msgc10604>("target_id: 340 use_num: 250"), "err_code: 尚未达到条件");
    EXPECT_TRUE(has(ask<msg::msgc10604>("target_id: 340 use_num: 200"), "get_item { id: 339 num: 2 }"));
    EXPECT_EQ(gains(), "战谱残页 -200, 战谱匣 +2");
}

TEST_F(ServerTest, RecycledItemsBecomePartsOrSellingPrice) {
    setItems(50001, 1);
    // Ids and counts are two separate lists matched by position, however the text mixes them:
    // count 1 goes with the first id and count 2 with the stones.
    const std::string both = "item_id: " + std::to_string(uidOf(player, 50001)) +
                             " item_count: 1 item_count: 2 item_id: " + std::to_string(uidOf(player, kStone));
    player.role().isNewcomer = true;
    command("level 9");
    EXPECT_TRUE(has(ask<msg::msgc10606>(both), "err_code"));  // recycling opens at level 10
    command("level 10");
    ask<msg::msgc10606>(both);
    EXPECT_EQ(gains(), "磨刀石 -2, 文曲符 -1, 金币 +40, 符墨 +2");
}

TEST_F(ServerTest, PacksGiveItemsOfPoolOrChosenItem) {
    constexpr int kWine = 115, kChoice = 1302;
    constexpr const char* kRefused = "err_code: 尚未达到条件";
    giveItems(player, {{kWine, 2}, {kChoice, 1}});
    const std::string wine = "id: " + std::to_string(uidOf(player, kWine));
    // Each bottle gives 20, and the reply holds the sum for both.
    EXPECT_TRUE(has(ask<msg::msgc10603>(wine + " num: 2"), "get_item_id: 103 get_item_num: 40"));
    EXPECT_EQ(gains(), "犒军酒 -2, 军令 +40");
    EXPECT_EQ(ask<msg::msgc10603>(wine + " num: 999"), "err_code: 物品不足");
    const std::string choice = "num: 1 id: " + std::to_string(uidOf(player, kChoice));
    // Item 102 isn't among the choices of this box. The refusal must not use up the box, because
    // the next request opens it.
    EXPECT_EQ(ask<msg::msgc10603>(choice + " type_id: 102"), kRefused);
    EXPECT_TRUE(has(ask<msg::msgc10603>(choice + " type_id: 1002"), "get_item_id: 1002 get_item_num: 10"));
    EXPECT_EQ(gains(), "自选宝箱 -1, 磨刀石 +10");
    // The reply doesn't list heroes, because the client shows their cards or fragments.
    constexpr int kHeroes = 1010;
    giveItems(player, {{kHeroes, 2}});
    const std::string heroes = "id: " + std::to_string(uidOf(player, kHeroes)) + " num: 2";
    // The reply repeats only id and num, without the chosen type_id or a list of what was gained.
    EXPECT_EQ(ask<msg::msgc10603>(heroes + " type_id: 10004"), heroes);
    // Stones can't be used.
    EXPECT_EQ(ask<msg::msgc10603>("num: 1 id: " + std::to_string(uidOf(player, kStone))), kRefused);
}
