/*
 * Checks the king way, in which the lord raises six virtues per stage and then breaks through to
 * the next stage. The server's messages hold the whole progress: tell() pushes such a state, and
 * GameKingWayManager derives from it what may rise, when a red dot is due and which bonuses the
 * heroes get. The page tests tap buttons, compare the request that goes out and answer it with a
 * new state. The way object is shared, so its values change with each message.
 */
#include <nlohmann/json.hpp>

#include "KingWay/GameKingWayManager.h"
#include "proto/Kingly.pb.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

using Strings = std::vector<std::string>;

// The lord has level 59 and all items for the king way.
class KingWayTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 59 gold: 90000000");
        push<msg::msgs10600>(
            "bag_item_list { id: 1 type_id: 152 num: 900 } bag_item_list { id: 2 type_id: 153 num: 9000 } "
            "bag_item_list { id: 3 type_id: 154 num: 900 }");
        // The hero is needed to measure the bonuses, which show up in his attributes.
        own(card(kGuanYu));
    }
    // Returns the state of the king way. `levels` contains the levels of the virtues in their order.
    static std::string info(int passed, int stage, const std::vector<int>& levels) {
        std::string text =
            "kingly_way_info { break_stage: " + std::to_string(passed) + " stage: " + std::to_string(stage) + " ";
        // A virtue's id joins stage, position and level: stage 1, third virtue, level 2 gives 1000
        // + 300 + 2 = 1302.
        for (size_t i = 0; i < levels.size(); ++i)
            text += "id_list: " + std::to_string(stage * 1000 + (static_cast<int>(i) + 1) * 100 + levels[i]) + " ";
        return text + "}";
    }
    // Without levels the message names no virtues, as after a break through, when the new stage
    // has just begun.
    void tell(int passed, int stage, const std::vector<int>& levels = {}) {
        push<msg::msgs12700>(info(passed, stage, levels));
    }
    // Waits for the panel to open and drops the requests sent meanwhile, so a test sees only those
    // caused by its own taps.
    Node& open() {
        Node& panel = *scene().openDialog("Awake.LordPanel", {{"tab", 1}});
        wait(0.5f);
        clearSent();
        return panel.need("page.KingWayTab");
    }
    GameKingWayManager& way = GameKingWayManager::instance();
};

}  // namespace

TEST_F(KingWayTest, VirtueIsLimitedByPreviousVirtue) {
    tell(0, 1, {3, 3, 2});
    const GameKingWay& stage = way.getKingWay();
    // Virtue 4 is the first one that isn't activated yet.
    EXPECT_EQ(stage.getLvMaxCanLock(), 4);
    EXPECT_TRUE(stage.getlvCanUpdate(1));
    // A virtue may rise only while it is below the previous one. Virtue 2 has level 3 like virtue
    // 1 and must wait, virtue 3 has level 2 and may rise.
    EXPECT_FALSE(stage.getlvCanUpdate(2));
    EXPECT_TRUE(stage.getlvCanUpdate(3));
    EXPECT_FALSE(stage.getlvCanUpdate(5));
    tell(0, 1, {4});  // virtues that the message doesn't contain keep their level
    EXPECT_TRUE(stage.getlvCanUpdate(2));
}

TEST_F(KingWayTest, KingWayBreakThroughAddsStageBonusAndTalent) {
    const double strength = hero(kGuanYu).getAttr(kPower), first = hero(kGuanYu).getAttr(kFirst);
    tell(0, 1, {5, 5, 5, 5, 5, 5});
    EXPECT_EQ(hero(kGuanYu).getAttr(kPower), strength + 15);
    EXPECT_EQ(hero(kGuanYu).getAttr(kFirst), first);
    tell(1, 2);
    // The 15 from the virtues of stage 1 stay, and the break through adds another 15, so the total
    // is 30 above the start.
    EXPECT_EQ(hero(kGuanYu).getAttr(kPower), strength + 30);
    EXPECT_EQ(hero(kGuanYu).getAttr(kFirst), first + 6);
    EXPECT_EQ(way.getKingWay().getId(), 2);
    tell(2, 3);
    EXPECT_EQ(hero(kGuanYu).getAttr(kPower), strength + 94) << "the bonuses of both stages";
}

TEST_F(KingWayTest, KingWayHasRedDotUntilLastBreakThrough) {
    tell(2, 3, {10, 10, 10, 10, 10, 10});
    EXPECT_TRUE(way.kingWayCanUp());
    // After the third break through the stage stays 3, because no stage follows. The number of
    // break throughs, not the stage, tells that the way is complete.
    tell(3, 3);
    EXPECT_FALSE(way.kingWayCanUp());
    EXPECT_EQ(way.getKingWay().getId(), 3);
    EXPECT_EQ(way.getNexKingWay(way.getKingWay()), nullptr);
}

TEST_F(KingWayTest, KingWayPageShowsWhyVirtueCannotRise) {
    tell(0, 1, {2, 2});
    Node& page = open();
    EXPECT_TRUE(isShown(page, "hero.btnNode.xiaoyuan1.jiantou"));
    push<msg::msgs10201>("type: 9 value: 100");  // not enough gold
    EXPECT_FALSE(isShown(page, "hero.btnNode.xiaoyuan1.jiantou"));
    push<msg::msgs10201>("type: 9 value: 90000000");
    // Virtue 5 is out of reach while virtues before it aren't activated, so the tip asks for
    // activation and not for a higher level.
    tap(page, "hero.btnNode.xiaoyuan5");
    EXPECT_EQ(tips(), Strings{"请先激活智"});
    wait(3);
    // Virtue 2 is activated but has the same level as virtue 1, which must rise first.
    tap(page, "hero.btnNode.xiaoyuan2");
    tap(page, "xiaohao.buttonshengji");
    EXPECT_EQ(tips(), Strings{"请先升级仁"});
    wait(3);
    tap(page, "hero.btnNode.xiaoyuan1");
    // One item below the price of 150. The client must refuse this itself, and with exactly 150 it
    // must send the request.
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 153 num: 149 }");
    tap(page, "xiaohao.buttonyijianshengji");
    EXPECT_EQ(tips().back(), "天子印不足");
    EXPECT_NOTHING_SENT();
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 153 num: 150 }");
    tap(page, "xiaohao.buttonyijianshengji");
    EXPECT_SENT("msgc12701", "op_type: 2 morality_id: 1");
    reply<msg::msgs12701>("op_type: 2 " + info(0, 1, {3, 2}));
    EXPECT_EQ(textOf(page, "steps.now.caption"), "【Lv.3属性】");
}

// After 激活, the button 升级 lies at the same place.
TEST_F(KingWayTest, QuickClicksAfterActivationRaiseVirtue) {
    tell(0, 1);
    Node& page = open();
    tap(page, "xiaohao.buttonjihuo");
    // Every reply raises the level by one and every click after it must send one more request.
    // Levels 1 to 4 are answered here; the fifth request is checked after the loop.
    for (int level = 1; level < 5; ++level) {
        EXPECT_SENT("msgc12701", "op_type: 1 morality_id: 1");
        reply<msg::msgs12701>("op_type: 1 " + info(0, 1, {level}));
        wait(0.4f);
        clickAgain();
    }
    EXPECT_SENT("msgc12701", "op_type: 1 morality_id: 1");
}

TEST_F(KingWayTest, KingWayBreakThroughCanBeRepeatedAfterError) {
    tell(0, 1, {5, 5, 5, 5, 5, 5});
    Node& page = open();
    // The error must make the button usable again, so the second tap sends the same request. The
    // second round gets no reply here, because the successful answer follows after the wait.
    for (const char* answer : {"err_code: 10601", ""}) {
        tap(page, "xiaohao.buttontupo");
        EXPECT_SENT("msgc12701", "op_type: 3 morality_id: 6");
        if (*answer) reply<msg::msgs12701>(answer);
    }
    wait(3);  // until the text of the error has disappeared
    reply<msg::msgs12701>("op_type: 3 " + info(1, 2, {}));
    EXPECT_EQ(textOf(page, "jie"), "一阶·无名小卒");  // the stage changes after the animation of the virtues
    // The player clicks again during the animation, when the items have been paid.
    push<msg::msgs10601>("bag_item_list { id: 3 type_id: 154 num: 0 }");
    for (const char* place : {"xiaohao.buttontupo", "hero.btnNode.xiaoyuan5"}) tap(page, place);
    EXPECT_EQ(tips(), Strings{});
    EXPECT_NOTHING_SENT();
    // Once the animation is over, the page shows the new stage and the success panel opens.
    wait(5);
    EXPECT_EQ(textOf(page, "jie"), "二阶·泛泛之辈");
    EXPECT_TRUE(scene().find("KingWaySucessPanel"));
}
