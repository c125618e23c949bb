/*
 * Tests the lord's equipment in the order in which a player builds it up: raising the levels of
 * positions, breaking through, wearing and advancing pieces, and setting inscriptions into them.
 * Each step is tried just below its requirement and again when it is met. Success shows in the
 * reply, in the items used up and in the power of a hero, which depends on what the lord wears.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Bag.pb.h"
#include "proto/Fuwen.pb.h"
#include "proto/hero2.pb.h"

namespace {

constexpr int kOre = 312, kMeteorIron = 313, kDarkIron = 314, kHelmet = 110115, kWeapon = 110154;

class LordEquipRulesTest : public ServerTest {
protected:
    void SetUp() override {
        setAttrs(player, {{PlayerAttr::level, 65}});
        setItems(Item::gold, 90000000);
    }
    int64_t give(int typeId) {
        giveItems(player, {{typeId, 1}});
        // The new item's uid is found by searching the bag, where the highest uid of this type
        // belongs to the newest item. The result is 0 if the bag has none below 2000.
        int64_t newest = 0;
        for (int64_t uid = 1; uid < 2000; ++uid) {
            const auto* item = findItem(player, uid);
            if (item && item->type_id() == typeId) newest = uid;
        }
        return newest;
    }
    std::string wear(int64_t uid, int pos) {
        return ask<msg::msgc10448>("item_id: " + std::to_string(uid) + " pos: " + std::to_string(pos));
    }
    std::string set(int64_t stone, int pos, int slot) {
        return ask<msg::msgc10447>("item_id: " + std::to_string(stone) + " pos: " + std::to_string(pos) +
                                   " index: " + std::to_string(slot));
    }
    // The first hero serves as a gauge: his power changes whenever the lord's equipment does.
    int64_t powerOfAHero() { return heroOf(player, heroesOf(player)[0]).power(); }
};

}  // namespace

TEST_F(LordEquipRulesTest, PositionNeedsBreakthroughAfterTenLevels) {
    // A level costs 40, so this is one short.
    setItems(kOre, 39);
    EXPECT_EQ(ask<msg::msgc10450>("pos: 1"), "err_code: 物品不足");
    setItems(kOre, 40);
    EXPECT_EQ(ask<msg::msgc10450>("pos: 1"), "pos: 1 strength_level: 1");
    EXPECT_EQ(countOf(player, kOre), 0);
    setItems(kOre, 100000);
    setItems(kMeteorIron, 100);
    // Sets all positions to level 9 with no break-through.
    command("armour 9 0");
    EXPECT_EQ(ask<msg::msgc10450>("pos: 1"), "pos: 1 strength_level: 10");
    EXPECT_EQ(ask<msg::msgc10451>("pos: 1"), "err_code: 该部位暂时无法突破");  // the other positions have only level 9
    command("armour 10 0");
    // Level 10 is the limit until the break-through, even though there is plenty of ore.
    EXPECT_EQ(ask<msg::msgc10450>("pos: 1"), "err_code: 该部位暂时无法继续强化");
    EXPECT_EQ(ask<msg::msgc10451>("pos: 1"), "pos: 1 breakthrough_level: 1");
    // The break-through has taken 30 of the 100.
    EXPECT_EQ(countOf(player, kMeteorIron), 70);
    EXPECT_EQ(ask<msg::msgc10450>("pos: 1"), "pos: 1 strength_level: 11");
    // Refused, because the next break-through requires level 20 in all positions.
    EXPECT_EQ(ask<msg::msgc10451>("pos: 1"), "err_code: 该部位暂时无法突破");
}

TEST_F(LordEquipRulesTest, UpgradeAllRaisesLowestPositionsFirst) {
    setAttrs(player, {{PlayerAttr::level, 57}});  // opens five of the eight positions
    // Enough for seven levels with 39 left over. Positions 1 to 5 get one each, then 1 and 2 get a
    // second one. Position 6 is still closed and stays at 0.
    setItems(kOre, 40 * 7 + 39);
    const std::string reply = ask<msg::msgc10458>();
    for (const char* level : {"pos: 1 strength_level: 2", "pos: 2 strength_level: 2", "pos: 3 strength_level: 1",
                              "pos: 5 strength_level: 1", "pos: 6 strength_level: 0"})
        EXPECT_TRUE(has(reply, level));
    EXPECT_EQ(countOf(player, kOre), 39);
    // Each level counts, not the single request.
    EXPECT_EQ(timesDone(player, ProgressType::kLordEquipRaised), 7);
    EXPECT_EQ(ask<msg::msgc10458>(), "err_code: 没有可以强化的部位");
}

TEST_F(LordEquipRulesTest, EquipmentFitsItsPositionAndAdvancesWhileWorn) {
    const int64_t helmet = give(kHelmet), later = give(110215);
    setItems(kDarkIron, 20);
    const std::string uid = "equip_uid: " + std::to_string(helmet);
    EXPECT_EQ(ask<msg::msgc10460>(uid), "err_code: 该装备无法升阶");  // the lord must wear the piece
    // A helmet belongs in position 1.
    EXPECT_EQ(wear(helmet, 2), "err_code: 该装备暂时无法穿戴");
    EXPECT_EQ(wear(later, 1), "err_code: 该装备暂时无法穿戴");  // needs level 70
    // Measured before anything is worn, so that taking the helmet off later can be checked against
    // it.
    const int64_t bare = powerOfAHero();
    wear(helmet, 1);
    const int64_t worn = powerOfAHero();
    EXPECT_TRUE(has(ask<msg::msgc10459>(), "equip_list { pos: 1 item_uid: " + std::to_string(helmet) + " }"));
    EXPECT_GT(worn, bare);
    ask<msg::msgc10460>(uid);
    EXPECT_EQ(gains(), "金币 -500000, 玄铁 -20, 君主头盔·玄铁 -1, 君主头盔·玄铁 +1");
    // The piece keeps its uid and only its type changes, so it stays in its position.
    EXPECT_EQ(findItem(player, helmet)->type_id(), kHelmet + 1);
    EXPECT_GT(powerOfAHero(), worn);
    EXPECT_EQ(ask<msg::msgc10460>(uid), "err_code: 该装备无法升阶");  // the piece is already the best of its tier
    // Item 0 takes the piece off.
    wear(0, 1);
    EXPECT_EQ(powerOfAHero(), bare);
    // One level short of what the later helmet needs.
    setAttrs(player, {{PlayerAttr::level, 69}});
    EXPECT_EQ(wear(later, 1), "err_code: 该装备暂时无法穿戴");
    setAttrs(player, {{PlayerAttr::level, 70}});
    EXPECT_FALSE(has(wear(later, 1), "err_code"));
    // Two pieces were put on. Refused attempts and the removal don't count.
    EXPECT_EQ(timesDone(player, ProgressType::kLordEquipWorn), 2);
}

TEST_F(LordEquipRulesTest, InscriptionNeedsMatchingPositionEquipmentAndOpenSlot) {
    const int64_t stone = give(120055), other = give(120015);
    EXPECT_EQ(set(stone, 5, 1), "err_code: 铭文无法镶嵌在此处");  // the position has no equipment
    wear(give(kWeapon), 5);
    // The weapon is there now, so this inscription is refused because it doesn't match the
    // position.
    EXPECT_EQ(set(other, 5, 1), "err_code: 铭文无法镶嵌在此处");
    // The right inscription, but the second slot is not open yet.
    EXPECT_EQ(set(stone, 5, 2), "err_code: 铭文无法镶嵌在此处");
    const int64_t before = powerOfAHero();
    EXPECT_EQ(set(stone, 5, 1), "item_id: " + std::to_string(stone) + " pos: 5 index: 1");
    EXPECT_GT(powerOfAHero(), before);
    command("armour 30 3");
    EXPECT_TRUE(has(ask<msg::msgc10459>(), "pos: 1 strength_level: 30 breakthrough_level: 3"));
    EXPECT_EQ(set(stone, 5, 2), "err_code: 铭文无法镶嵌在此处");  // the inscription is already in another slot
    // The refused move has left the stone in slot 1.
    EXPECT_TRUE(has(ask<msg::msgc10459>(), "pos: 5 index_list: 1 item_uid_list: " + std::to_string(stone)));
}

TEST_F(LordEquipRulesTest, LockedInscriptionCannotBeDismantled) {
    const std::string uid = "item_id: " + std::to_string(give(120011));
    ask<msg::msgc10610>(uid + " lock_type: true");
    EXPECT_TRUE(has(player.texts[0], "lock: true"));
    EXPECT_TRUE(has(ask<msg::msgc10442>(uid + " type: 99"), "err_code"));
    ask<msg::msgc10610>(uid + " lock_type: false");
    // The same request as before succeeds, so the lock alone had prevented it.
    EXPECT_FALSE(has(ask<msg::msgc10442>(uid + " type: 99"), "err_code"));
    EXPECT_EQ(gains(), "铭文·力 -1, 金币 +20000");
}
