/*
 * Drives the rune dialogs as a player would and plays the server as well. Messages written as text
 * set up the player, taps act on the panels, and the checks compare shown texts and sent requests.
 * SetUp gives one hero and a first stock of points. holds fills the bag and then drops the
 * requests sent so far, so that a test sees only what its own taps cause. Where items change, the
 * tests push them before the reply to the request.
 */
#include "Bag/PropChoosePanel.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Rune/RuneMakePanel.h"
#include "Rune/RunePreviewPanel.h"
#include "Rune/RuneResetPanel.h"
#include "Rune/RuneSkillPanel.h"
#include "Rune/RuneWearPanel.h"
#include "Skills/PsvSkillSolt.h"
#include "proto/Runestone.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class RuneTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 60 gold: 100000 runnestone_composite_return: 950");
        // The card names rune 9, but no bag has been sent yet. A test that needs this rune must
        // put it into the bag with holds.
        own(card(kGuanYu, "quality: 7 runestone_pos_list: 1 runestone_id_list: 9"));
    }
    // The type is 50000 plus the quality, so quality 4 gives 50004. gives goes unchanged into the
    // rune's info. wearer is the uid of a hero, with 0 for a free rune.
    static std::string rune(int64_t uid, int quality, const std::string& gives = "", int64_t wearer = 0) {
        return "bag_item_list { id: " + std::to_string(uid) + " type_id: " + std::to_string(50000 + quality) +
               " num: 1 equip_card_id: " + std::to_string(wearer) + " msgrunestone_info { " + gives + " } } ";
    }
    // A count of 0 takes the item out of the bag. The type is 50001 even for a rune of another
    // quality, so the uid alone must be enough to find it.
    static std::string gone(int64_t uid) {
        return "bag_item_list { id: " + std::to_string(uid) + " type_id: 50001 num: 0 } ";
    }
    void holds(const std::string& items) {
        push<msg::msgs10600>(items);
        clearSent();
    }
    static int64_t melted() { return RuneManager::getMeltingValue(); }
    // Counts rows by name until a number is missing, so the rows must be numbered from 1 without
    // gaps.
    static int offered(Node& chooser) {
        int count = 0;
        while (chooser.getChildByName("scrollView.updateItem" + std::to_string(count + 1))) ++count;
        return count;
    }
    // Each of the five slots adds a name or a dash, both followed by a space, so expected texts
    // end with a space too.
    std::string slots(Node& panel) {
        std::string all;
        for (int i = 1; i <= 5; ++i) {
            const std::string item = "slot" + std::to_string(i) + ".item";
            all += isShown(panel, item) ? panel.need<ItemNode>(item).getItemName() + " " : "- ";
        }
        return all;
    }
};

}  // namespace

TEST_F(RuneTest, MakingRuneUsesOnlyFreeRunesOfOneQuality) {
    // Runes 1, 2, 3 and 6 can be offered, because rune 4 is worn by hero 77 and rune 5 has quality
    // 6. Of these four, runes 2, 3 and 6 share quality 3, and the automatic choice takes them.
    holds(rune(1, 4) + rune(2, 3) + rune(3, 3) + rune(4, 3, "", 77) + rune(5, 6) + rune(6, 3));
    auto& panel = scene().openDialog<RuneMakePanel>();
    tap(panel, "make");
    EXPECT_EQ(tips(), Strings{"请先放入符石"});
    // The list contains neither worn runes nor runes of the highest quality.
    tap(panel, "slot4.add");
    auto& chooser = needDialog<PropChoosePanel>();
    wait(1);
    EXPECT_EQ(offered(chooser), 4);
    chooser.close();
    wait(1);
    tap(panel, "auto");
    EXPECT_EQ(slots(panel), "巨门符 巨门符 巨门符 - - ");
    EXPECT_EQ(textOf(panel, "chance"), "<New3>成功率：<A2>60%");
    EXPECT_EQ(panel.need<ItemNode>("result.item").getItemId(), 50004);
    // Rune 1 is still free, but its quality 4 doesn't fit the runes of quality 3 in the slots, so
    // the list is empty.
    tap(panel, "slot4.add");
    wait(1);
    EXPECT_EQ(offered(needDialog<PropChoosePanel>()), 0);
    needDialog<PropChoosePanel>().close();
    wait(3);
    tap(panel, "auto");
    EXPECT_EQ(tips(), Strings{"没有可放入的材料"});

    tap(panel, "make");
    EXPECT_SENT("msgc10462", "material_list: 2 material_list: 3 material_list: 6");
    // The used runes leave the bag before the reply comes. The panel must keep showing them until
    // its animation has ended, so the slots can't simply follow the bag.
    push<msg::msgs10601>(gone(2) + gone(3) + gone(6));
    push<msg::msgs10462>("result: 0 add_value: 90 material_list: 50003 material_list: 50003 material_list: 50003");
    // Taps are ignored during the animation.
    tap(panel, "slot1.remove");
    EXPECT_EQ(slots(panel), "巨门符 巨门符 巨门符 - - ");
    wait(1.5f);
    EXPECT_EQ(slots(panel), "- - - - - ");
    EXPECT_NE(scene().find("RewardTips"), nullptr);
    // SetUp gave 950 points and the reply added 90. The reward then takes 1000 and leaves 40,
    // which is too little for a second one.
    EXPECT_EQ(melted(), 1040);

    // Making runes gives points. For 1000 points, the player can take a reward.
    tap(panel, "melting");
    EXPECT_SENT("msgc10466", "");
    push<msg::msgs10466>("cost_value: 1000");
    EXPECT_EQ(textOf(panel, "melting.value"), "40");
    tap(panel, "melting");
    EXPECT_NOTHING_SENT();
}

TEST_F(RuneTest, MakeRuneButtonIsHighlightedOnlyAtFullChance) {
    // With four runes one slot stays empty. This case shows that having nothing left to add isn't
    // enough to highlight "make"; all five slots must be filled.
    for (const int count : {1, 4, 5}) {
        std::string runes;
        for (int uid = 1; uid <= count; ++uid) runes += rune(uid, 4);
        holds(runes);
        auto& panel = scene().openDialog<RuneMakePanel>();
        EXPECT_TRUE(isUrged(panel, "auto"));
        tap(panel, "auto");
        EXPECT_FALSE(isUrged(panel, "auto")) << count;
        EXPECT_EQ(isUrged(panel, "make"), count == 5) << count;
        panel.close();
        wait(1);
    }
}

TEST_F(RuneTest, RecastRuneIsShownBesideOldOneUntilSaved) {
    const std::string before = "atr_id_list: 102 skill_list: 60036";
    // Forty pieces of type 50901 are enough for a plain recast. The extra material for "tick"
    // isn't in the bag, so the button looks disabled, but a tap on it still explains why.
    holds(rune(1, 4, before) + "bag_item_list { id: 2 type_id: 50901 num: 40 } ");
    auto& panel = scene().openDialog<RuneResetPanel>({.uid = 1});
    const auto& reset = panel.need<Button>("reset");
    EXPECT_TRUE(reset.looksEnabled());
    tap(panel, "tick");
    EXPECT_FALSE(reset.looksEnabled());
    tap(panel, "reset");  // the player lacks the rare material that he has selected
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), Strings{"所需朱砂不足"});
    tap(panel, "tick");
    tap(panel, "reset");
    EXPECT_SENT("msgc10463", "item_uid: 1 is_use_specialitem: 0");
    push<msg::msgs10463>("item_preview { id: 7 type_id: 50004 num: 1 }");  // a reply for another rune
    EXPECT_FALSE(isShown(panel, "after"));
    push<msg::msgs10463>(
        "item_preview { id: 1 type_id: 50004 num: 1 msgrunestone_info { atr_id_list: 101 skill_list: 60118 } }");
    EXPECT_EQ(textOf(panel, "before.skill1.title"), "高级武力");
    EXPECT_EQ(textOf(panel, "after.skill1.title"), "无双武力");
    EXPECT_FALSE(isShown(panel, "after.skill2"));
    // "Again" is at the place of "reset". So a player who clicks repeatedly recasts the rune and doesn't save it by
    // mistake.
    EXPECT_EQ(panel.need("again").worldBox().getCenterXY(), panel.need("reset").worldBox().getCenterXY());
    tap(panel, "again");
    EXPECT_SENT("msgc10463", "item_uid: 1 is_use_specialitem: 0");
    push<msg::msgs10463>(
        "item_preview { id: 1 type_id: 50004 num: 1 msgrunestone_info { atr_id_list: 101 skill_list: 60118 } }");
    tap(panel, "save");
    EXPECT_SENT("msgc10464", "item_uid: 1 choose: 1");
    // The changed rune arrives ahead of the reply. After both, the new skill stands under
    // "before", and without a preview a further tap on "save" has nothing to send.
    push<msg::msgs10601>(rune(1, 4, "atr_id_list: 101 skill_list: 60118"));
    push<msg::msgs10464>("item_uid: 1");
    EXPECT_EQ(textOf(panel, "before.skill1.title"), "无双武力");
    EXPECT_FALSE(isShown(panel, "after"));
    tap(panel, "save");
    EXPECT_NOTHING_SENT();
}

TEST_F(RuneTest, RuneDetailsShowAttributesAndSkills) {
    // Rows keep the positions of the skills in the message. The unknown 60099 leaves the first row
    // hidden, and 60002 stays in the second instead of moving up.
    holds(rune(1, 5, "atr_id_list: 402 skill_list: 60099 skill_list: 60002"));
    auto& panel = scene().openDialog<RuneSkillPanel>({.uid = 1});
    EXPECT_EQ(textOf(panel, "property1.value"), "+210");
    EXPECT_FALSE(isShown(panel, "property2"));
    EXPECT_FALSE(isShown(panel, "skill1"));  // the tables don't contain this skill
    EXPECT_EQ(textOf(panel, "skill2.title"), "高级必杀");
    tap(panel, "free.resolve");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc10442", "item_id: 1 type: 6");
    wait(1);
    EXPECT_EQ(scene().getDialog<RuneSkillPanel>(), nullptr);
}

TEST_F(RuneTest, WornRuneCanBeTakenOffOrReplaced) {
    const int64_t guan = uidOf(kGuanYu);
    holds(rune(9, 4, "atr_id_list: 402", guan) + rune(1, 3) + rune(2, 5));
    push<msg::msgs10407>(card(kGuanYu, "quality: 7 runestone_pos_list: 1 runestone_id_list: 9"));
    clearSent();
    const std::string place = " card_id: " + std::to_string(guan) + " pos: 1";
    tap(scene().openDialog<RuneSkillPanel>({.heroId = kGuanYu, .solt = 1}), "worn.unload");
    EXPECT_SENT("msgc10461", "item_uid: 0" + place);
    push<msg::msgs10461>();
    wait(1);
    tap(scene().openDialog<RuneSkillPanel>({.heroId = kGuanYu, .solt = 1}), "worn.replace");
    wait(1);
    auto& chooser = needDialog<RuneWearPanel>();
    // Runes 1 and 2 are free. Rune 9, which the hero already wears, isn't offered.
    EXPECT_EQ(offered(chooser), 2);
    tap(chooser, "scrollView.updateItem1.wear");  // the best rune comes first
    EXPECT_SENT("msgc10461", "item_uid: 2" + place);
}

TEST_F(RuneTest, RuneBehindEmptySlotCountsForPower) {
    // Positions and runes are parallel lists: position 1 gets 0, an empty slot, and position 2
    // gets second. Code that stopped reading at the 0 would give the same power for 9 and 0. Each
    // call sends the whole card, so it doesn't matter which call the comparison evaluates first.
    const auto power = [this](int64_t second) {
        own(card(kGuanYu,
                 "quality: 7 runestone_pos_list: [1, 2] runestone_id_list: [0, " + std::to_string(second) + "]"));
        return hero(kGuanYu).getFightPower();
    };
    holds(rune(9, 4, "atr_id_list: 402", uidOf(kGuanYu)));
    EXPECT_GT(power(9), power(0));
}

TEST_F(RuneTest, RuneSlotOpensOnlyAfterReply) {
    // The reference is kept over all replies, so the checks see a change only if the replies
    // update this slot object in place.
    const PsvSkillSolt& solt = *hero(kGuanYu).getRuneByPos(2);
    EXPECT_FALSE(solt.isUnlock());
    RuneManager::instance().onUnlockRuneSoltRequest(solt);
    const std::string place = "card_id: " + std::to_string(uidOf(kGuanYu)) + " pos: 2";
    EXPECT_SENT("msgc10465", place);
    push<msg::msgs10465>("err_code: 10461");
    EXPECT_FALSE(solt.isUnlock());
    push<msg::msgs10465>(place);
    EXPECT_TRUE(solt.isUnlock());
    push<msg::msgs10465>("card_id: 1 pos: 9");  // the player has no such hero
}
