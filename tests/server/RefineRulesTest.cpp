/*
 * Follows a piece of refinement equipment through its life: it is made from materials, worn by a
 * hero in its own position, used up for a level, and returned when the hero is reset. The steps
 * build on one another, so the counts at the end depend on the items given on the way.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"
#include "proto/Refinemen.pb.h"

TEST_F(ServerTest, RefinementCostsItemsAndResetReturnsThem) {
    command("level 60");
    command("hero 10001 60 0");
    const int64_t uid = std::ranges::find(heroesOf(player), 10001, &msg::msghero::type_id)->id();
    const std::string hero = "hero_id: " + std::to_string(uid);
    // Counted before the materials are given. Equal counts after the synthesis show that it took
    // exactly the given amount.
    const int64_t gold = countOf(player, Item::gold), fragments = countOf(player, 297);
    command("give 101 20000");
    command("give 90101 3");
    EXPECT_EQ(ask<msg::msgc14200>("item_type_id: 92101"), "err_code: 材料不足，无法合成");
    command("give 288 2");
    command("give 297 2");
    EXPECT_EQ(ask<msg::msgc14200>("item_type_id: 92101"), "item_type_id: 92101");
    EXPECT_EQ(received().back(), "msgs10601");
    EXPECT_EQ(countOf(player, Item::gold), gold);
    EXPECT_EQ(countOf(player, 297), fragments);
    EXPECT_EQ(countOf(player, 90101), 0);

    const auto wear = [&](int pos) {
        return ask<msg::msgc14201>(hero + " item_id: " + std::to_string(uidOf(player, 92101)) +
                                   " pos: " + std::to_string(pos));
    };
    // The item fits into position 1 only, so it is refused here and stays in the bag.
    EXPECT_EQ(wear(2), "err_code: 当前无法装备");
    EXPECT_TRUE(has(wear(1), "pos: 1 cur_num: 1 max_num: 1"));
    EXPECT_EQ(countOf(player, 92101), 0);
    EXPECT_EQ(ask<msg::msgc14203>(hero), "err_code: 当前无法装备");
    EXPECT_EQ(ask<msg::msgc14202>(hero), "err_code: 需先集齐四件装备");
    for (const int id : {92101, 92102, 92103, 92104}) command("give " + std::to_string(id) + " 2");
    // Fills the three empty positions in one request, with 4 as the last.
    EXPECT_TRUE(has(ask<msg::msgc14203>(hero), "pos: 4 cur_num: 1"));
    EXPECT_EQ(countOf(player, 92104), 1);  // only one item fits into the position
    EXPECT_EQ(countOf(player, 92101), 2) << "its position is already full";
    // One was put on by hand and three by the request above.
    EXPECT_EQ(timesDone(player, ProgressType::kRefinementWorn), 4);
    EXPECT_TRUE(has(ask<msg::msgc14202>(hero), "level: 1"));

    ask<msg::msgc10416>("card_id: " + std::to_string(uid));
    // The two in the bag and the one that was worn make three.
    EXPECT_EQ(countOf(player, 92101), 3);
    EXPECT_EQ(countOf(player, 92104), 2);
}
