/*
 * Checks how a lord's titles, fame levels and virtues rise, what a step needs or pays, and that
 * titles and virtues strengthen his heroes. The requests go through ask, and the answer text is
 * compared with the expected fields or error. Side effects are then read from gains, timesDone,
 * countOf and powerOfAHero. Within a test the order matters, because each successful request
 * changes the state that the next one meets.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Kingly.pb.h"
#include "proto/Nobilitytitle.pb.h"

namespace {

class LordRulesTest : public ServerTest {
protected:
    void SetUp() override {
        setAttrs(player, {{PlayerAttr::level, 58}});
        setItems(Item::gold, 90000000);
    }
    // Reads the power anew at each call, so a call before and one after a request show its effect.
    // The lord must own at least one hero.
    int64_t powerOfAHero() { return heroOf(player, heroesOf(player)[0]).power(); }
};

}  // namespace

TEST_F(LordRulesTest, TitleNeedsItsConditionsAndPaysOnce) {
    const int64_t bare = powerOfAHero();
    EXPECT_EQ(ask<msg::msgc14102>("id: 1"), "err_code: 尚未达到领取条件");
    EXPECT_EQ(ask<msg::msgc14101>(), "level: 1");  // the first title has no conditions
    EXPECT_GT(powerOfAHero(), bare);
    EXPECT_EQ(ask<msg::msgc14101>(), "err_code: 尚未达到晋升条件");
    for (int i = 0; i < 3; ++i) command("finish 14");
    EXPECT_EQ(ask<msg::msgc14101>(), "level: 2");
    EXPECT_EQ(ask<msg::msgc14102>("id: 1"), "id: 1");
    EXPECT_EQ(gains(), "金币 +50000, 元宝 +60, 升星石 +10");
    // A second claim gets the same error as a claim that came too early, so the reward is paid
    // only once.
    EXPECT_EQ(ask<msg::msgc14102>("id: 1"), "err_code: 尚未达到领取条件");
    EXPECT_EQ(ask<msg::msgc14100>(), "level: 2 reward_list: 1");
    EXPECT_EQ(timesDone(player, ProgressType::kTitleClaimed), 1);
}

TEST_F(LordRulesTest, FameLevelNeedsPointsAndLevelOfLord) {
    command("fame 49");
    EXPECT_EQ(ask<msg::msgc10215>(), "err_code: 名望值或君主等级不足");
    command("fame 50");
    EXPECT_EQ(ask<msg::msgc10215>(), "level: 1");
    command("fame 90");
    // Only the level changes between the next two requests. The refusal at 22 and the success at
    // 23 therefore depend on the level and not on the points.
    setAttrs(player, {{PlayerAttr::level, 22}});
    EXPECT_EQ(ask<msg::msgc10215>(), "err_code: 名望值或君主等级不足");
    setAttrs(player, {{PlayerAttr::level, 23}});
    EXPECT_EQ(ask<msg::msgc10215>(), "level: 2");
    // Refused requests don't count: two of the four above succeeded.
    EXPECT_EQ(timesDone(player, ProgressType::kFameRaised), 2);
}

TEST_F(LordRulesTest, VirtuesRiseInOrderUntilBreakthrough) {
    setItems(152, 50);
    setItems(153, 150 * 2);
    setItems(154, 200);
    const auto raise = [this](int virtue, int operation = 1) {
        return ask<msg::msgc12701>("op_type: " + std::to_string(operation) + " morality_id: " + std::to_string(virtue));
    };
    EXPECT_EQ(raise(2), "err_code: 尚不能提升该德行");
    EXPECT_EQ(raise(11), "err_code: 尚不能提升该德行");  // there is no virtue 11
    EXPECT_TRUE(has(raise(1), "id_list: 1101"));
    EXPECT_TRUE(has(raise(1, 2), "id_list: 1103"));  // virtue 1 rises until the seals are used up
    EXPECT_EQ(raise(1), "err_code: 物品不足");
    // One step by operation 1 and two by operation 2, which went on from 1101 to 1103.
    EXPECT_EQ(timesDone(player, ProgressType::kVirtueRaised), 3);
    EXPECT_EQ(raise(1, 3), "err_code: 尚不能提升该德行");
    command("kingway");
    const int64_t before = powerOfAHero();
    EXPECT_EQ(raise(1, 3), "op_type: 3 kingly_way_info { stage: 2 break_stage: 1 }");  // no virtue has a level
    EXPECT_EQ(ask<msg::msgc12700>(), "kingly_way_info { stage: 2 break_stage: 1 }");
    EXPECT_EQ(countOf(player, 154), 0);
    EXPECT_GT(powerOfAHero(), before);
}
