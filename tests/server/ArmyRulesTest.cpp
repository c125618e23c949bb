/*
 * Fills army arrays with heroes and raises the level and the stage of an array, checking the
 * requirements and the effect on a hero's fight power. Message 14401 sets the heroes of an array,
 * 14403 raises its level and 14402 its stage, while 14400 reports the stored state. Power is
 * calculated anew at each check, so the tests compare values from before and after a step.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Armytactical.pb.h"

namespace {
class ArmyRulesTest : public ServerTest {
protected:
    // At level 66 the arrays 1 and 2 are open and array 3 is still locked.
    void SetUp() override { setAttrs(player, {{PlayerAttr::level, 66}}); }
    std::string hero(int place) { return std::to_string(heroesOf(player)[place].id()); }
    int64_t power() { return heroOf(player, heroesOf(player)[0]).power(); }
};
}  // namespace

TEST_F(ArmyRulesTest, HeroIsInOnlyOneArrayAndAddsHisPower) {
    const std::string first = "armytactical_id: 1 card_id_list: " + hero(0);
    EXPECT_TRUE(has(ask<msg::msgc14401>(first), "fight_power: " + std::to_string(power())));
    EXPECT_TRUE(has(ask<msg::msgc14400>(), "{ " + first + " fight_power: " + std::to_string(power()) + " level: 0"));
    EXPECT_EQ(ask<msg::msgc14401>("armytactical_id: 2 card_id_list: " + hero(0)), "err_code: 该武将无法编入此阵");
    EXPECT_EQ(ask<msg::msgc14401>(first + " card_id_list: " + hero(0)), "err_code: 该武将无法编入此阵");
    EXPECT_EQ(ask<msg::msgc14401>("armytactical_id: 3 card_id_list: " + hero(1)), "err_code: 军阵尚未解锁");
    // A request without heroes empties the array. This releases the hero, so array 2 accepts him
    // now.
    ask<msg::msgc14401>("armytactical_id: 1");
    EXPECT_TRUE(has(ask<msg::msgc14401>("armytactical_id: 2 card_id_list: " + hero(0)), "card_id_list"));
    // Two arrays were filled successfully. The refused requests and the emptying don't count.
    EXPECT_EQ(timesDone(player, ProgressType::kArmyArrayFilled), 2);
}

TEST_F(ArmyRulesTest, ArrayLevelsAndStagesHaveRequirementsAndRaisePower) {
    ask<msg::msgc14401>("armytactical_id: 1 card_id_list: " + hero(0));
    command("array_power 49999");
    EXPECT_EQ(ask<msg::msgc14403>("armytactical_id: 1"), "err_code: 军阵战力不足");
    command("array_power 50000");
    const int64_t before = power();
    EXPECT_TRUE(has(ask<msg::msgc14403>("armytactical_id: 1"), "fight_power: 50000 level: 1"));
    // Sending the same heroes again must not reset the level.
    EXPECT_TRUE(has(ask<msg::msgc14401>("armytactical_id: 1 card_id_list: " + hero(0)), "level: 1"));
    const int64_t raised = power();
    EXPECT_GT(raised, before);
    EXPECT_EQ(ask<msg::msgc14403>("armytactical_id: 1"), "err_code: 军阵战力不足");

    EXPECT_EQ(ask<msg::msgc14402>("armytactical_id: 1"), "err_code: 物品不足");
    // Fills the stock up to exactly 250, whatever the player already has. The stage costs 200, so
    // 50 remain.
    giveItems(player, {{298, 250 - countOf(player, 298)}});
    const std::string stage = ask<msg::msgc14402>("armytactical_id: 1");
    for (const char* part : {"stage: 1", "level: 1", "fight_power: 50000"}) EXPECT_TRUE(has(stage, part));
    EXPECT_TRUE(has(ask<msg::msgc14400>(), "level: 1 stage: 1"));
    EXPECT_EQ(countOf(player, 298), 50);
    EXPECT_GT(power(), raised);
}
