/*
 * Drives the dialogs for beasts: positions, replacement, levels, stars, fragments, the reveal of a
 * new beast and the book. The fixture sends a full list of three beasts, and later replies change
 * single positions or beasts while a dialog is open. The tests check that open dialogs follow
 * these messages and that locked actions give a tip instead of a request. Names of rows are
 * collected by rowsOf, which also fixes the sort order in one comparison.
 */
#include "Beasts/GodBeastManager.h"
#include "UI/DragSelectContainer.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "proto/Monster.pb.h"
#include "support/HeroTest.h"
#include "support/OwnFiles.h"

namespace {

// A lord of level 70 has three beasts. The boar is in the first position.
class BeastPanelsTest : public HeroTest {
protected:
    static constexpr int kMouse = 100001, kBoar = 100002, kFox = 100004;
    void SetUp() override {
        HeroTest::SetUp();
        setLord(70);
        reply<msg::msgs14300>(all("100002"));
        // The list can cause requests of its own. They must not be left for the first EXPECT_SENT
        // of a test.
        clearSent();
    }
    static std::string all(const std::string& places) {
        // The ids in `places` stand for the positions from left to right, and 0 is an empty one.
        // Positions that aren't listed are empty too. The mouse comes before the fox, which lets
        // tests notice a different sort order.
        return "pos_list: [" + places + "] monster_list { type_id: 100002 level: 59 } " +
               "monster_list { type_id: 100001 level: 10 star: 2 exp: 2500 } monster_list { type_id: 100004 level: 1 }";
    }
    Dialog& open(const std::string& panel, const nlohmann::json& argument = {}) {
        Dialog& dialog = *scene().openDialog("GodBeast." + panel, argument);
        wait(0.5f);
        // A test that checks the request made on opening can't use this helper, since the request
        // is dropped here.
        clearSent();
        return dialog;
    }
    // Returns the texts of all visible rows, from top to bottom. `text` is the path of the label in a row.
    std::string rowsOf(const Node& list, const std::string& text) {
        std::string all;
        // Rows are numbered from 1 without gaps, so the first missing number ends the loop. Hidden
        // rows exist but are skipped.
        for (int row = 1; list.find("updateItem" + std::to_string(row)); ++row) {
            const std::string path = "updateItem" + std::to_string(row);
            if (isShown(list, path)) all += textOf(list, path + "." + text) + " ";
        }
        return all;
    }
};

// The effect for a new beast has no events.
class QuietBeastTest : public BeastPanelsTest {
protected:
    // The file is written in the constructor, so it is there before SetUp starts the game. It
    // describes an effect of one second that reports no event on its way.
    QuietBeastTest() { m_files.write("figures/SS_HuoDe.json", R"({"actions": {"animation": {"time": 1}}})"); }

private:
    OwnFiles m_files;
};

}  // namespace

TEST_F(BeastPanelsTest, BeastPositionsAreLockedBelowLordLevel) {
    auto& panel = *scene().openDialog("GodBeast.MythicalAnimalsPanel");
    EXPECT_SENT("msgc14300", "");
    wait(0.5f);
    const auto slot = [&](int pos) { return "pos" + std::to_string(pos) + ".MythicalAnimalsItemView"; };
    EXPECT_EQ(textOf(panel, slot(1) + ".have.lvbg.level"), "59级");
    // The lord has level 70. Position 2 is open but empty, while position 3 shows a chain and the
    // level 80 that it needs.
    EXPECT_TRUE(isShown(panel, slot(2) + ".suo.text2"));
    EXPECT_EQ(textOf(panel, slot(3) + ".suo.suolian.text"), "80级解锁");
    tap(panel, slot(3) + ".bg");
    EXPECT_EQ(tips(), std::vector<std::string>{"君主等级达到80级开启"});
    // A reply without `type_id` empties the position. A tap on it then offers beasts instead of
    // details.
    reply<msg::msgs14303>("pos: 1");
    EXPECT_TRUE(isShown(panel, slot(1) + ".suo.text2"));
    tap(panel, slot(1) + ".bg");
    EXPECT_TRUE(scene().getDialog("MythicalAnimalsReplacePanel"));
}

TEST_F(BeastPanelsTest, BeastLevelGetsRedDotWhenFruitsArrive) {
    const Dialog& panel = open("MythicalAnimalsPanel");
    const Node& level = panel.need("pos1.MythicalAnimalsItemView.have.lvbg");
    EXPECT_FALSE(hasRedDot(level));
    const Dialog& details = open("MythicalAnimalsItemInfoPanel", {{"selectPos", 1}});
    // The fruits arrive while both dialogs are open, so one message must update the red dots in
    // each of them.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 292 num: 1500 }");  // the next level needs 150000 experience
    EXPECT_TRUE(hasRedDot(level));
    EXPECT_TRUE(hasRedDot(details.need("about.shuxing.button1")));
}

TEST_F(BeastPanelsTest, ReplacePanelOffersOnlyBeastsWithoutPosition) {
    auto& panel = open("MythicalAnimalsReplacePanel", {{"selectPos", 2}});
    // The boar already has a position and is missing here. The second row is the mouse, 100001.
    EXPECT_EQ(rowsOf(panel.need("scrollView"), "itemName"), "九尾狐 火鼠 ");
    tap(panel, "scrollView.updateItem2.button");
    EXPECT_SENT("msgc14303", "type_id: 100001 pos: 2");
    // The panel waits for the server and closes only with the reply.
    EXPECT_TRUE(panel.isOpen());
    reply<msg::msgs14303>("type_id: 100001 pos: 2");
    EXPECT_TRUE(panel.isClosing());
}

TEST_F(BeastPanelsTest, BonusListIsEmptyWithoutDeployedBeast) {
    for (const bool isDeployed : {true, false}) {
        const Dialog& panel = open("MythicalAnimalsAddPanel");
        EXPECT_EQ(isShown(panel, "have"), isDeployed);
        EXPECT_EQ(isShown(panel, "tips"), !isDeployed);
        scene().closeAllDialog();
        // This empties position 1 for the second pass, which therefore expects the tip instead of
        // the list.
        reply<msg::msgs14303>("pos: 1");
    }
}

TEST_F(BeastPanelsTest, ArrowsSkipEmptyBeastPositions) {
    reply<msg::msgs14300>(all("100002, 0, 100004"));
    auto& panel = open("MythicalAnimalsItemInfoPanel", {{"selectPos", 1}});
    EXPECT_FALSE(isShown(panel, "jiantou1"));
    // The right arrow goes from position 1 directly to position 3, because position 2 contains 0.
    // No beast is to the left of position 1, so the left arrow is hidden.
    tap(panel, "jiantou2");
    EXPECT_EQ(textOf(panel, "about.jineng.name"), "魅影");
    reply<msg::msgs14303>("type_id: 100001 pos: 3");  // another beast is now in this position
    // The dialog remembers the position and not the beast, so it now shows the skill of the mouse.
    EXPECT_EQ(textOf(panel, "about.jineng.name"), "焚天");
    tap(panel, "about.shuxing.button2");
    Dialog& growth = needDialog("MythicalAnimalsMeInfoPane");
    EXPECT_TRUE(isShown(growth, "MythicalAnimalsMeInfoStarTab"));
    growth.close();
    wait(1);
    clearSent();
    tap(panel, "button2");
    // The id 0 takes the beast out of its position. Unlike the replace panel, this one closes
    // without waiting for a reply.
    EXPECT_SENT("msgc14303", "type_id: 0 pos: 3");
    EXPECT_TRUE(panel.isClosing());
}

TEST_F(BeastPanelsTest, BeastLevelIsLimitedByLordLevel) {
    auto& panel = open("MythicalAnimalsMeInfoPane", {{"beastId", kMouse}});
    Node& tab = panel.need("MythicalAnimalsMeInfoLvTab");
    EXPECT_EQ(textOf(panel, "lv_node.exp"), "2500/6000");
    EXPECT_EQ(rowsOf(tab.need("xiangqing.scrollView1"), "bg.txt4"), "(81) (17) (6) (17) (6) ");
    reply<msg::msgs14300>("monster_list { type_id: 100001 level: 10 } monster_list { type_id: 100002 level: 59 }");
    auto& feed = tab.need<Button>("cailiao.shengxing.button1");
    EXPECT_FALSE(feed.looksEnabled());  // the player has no fruits
    // The id of the fruit comes from the table of level costs. A single fruit is enough to enable
    // the button.
    setItems(GodBeastManager::getLvUpNeed().front().first, 1);
    EXPECT_TRUE(feed.looksEnabled());
    tap(tab, "cailiao.shengxing.button1");  // still the same beast, although its place in the list has changed
    EXPECT_SENT("msgc14301", "type_id: 100001");
    reply<msg::msgs14301>("type_id: 100001");
    clearSent();
    // The beast has reached the lord's level of 70. The next level, 71, needs a lord of level 71,
    // so the button is disabled even though a fruit is in the bag.
    reply<msg::msgs14304>("monster { type_id: 100001 level: 70 }");
    EXPECT_EQ(textOf(tab, "xiangqing.next"), "71");
    EXPECT_FALSE(tab.need("xiangqing.anim").getChildren().empty());
    EXPECT_FALSE(feed.looksEnabled());
    tap(tab, "cailiao.shengxing.button1");
    EXPECT_EQ(tips(), std::vector<std::string>{"71级开启"});
    EXPECT_NOTHING_SENT();
    // Level 100 is the highest. The materials disappear, but the stars can still be raised.
    reply<msg::msgs14304>("monster { type_id: 100001 level: 100 }");
    EXPECT_EQ(textOf(tab, "xiangqing.next"), "已满级");
    EXPECT_FALSE(isShown(tab, "cailiao.shengxing"));
    EXPECT_TRUE(isShown(panel, "star_node"));
}

TEST_F(BeastPanelsTest, BeastStarRequiresBeastLevel) {
    // With tabType 2 the dialog starts at the stars. The boar has level 59, one below the level 60
    // required for its next star.
    auto& panel = open("MythicalAnimalsMeInfoPane", {{"beastId", kBoar}, {"tabType", 2}});
    Node& tab = panel.need("MythicalAnimalsMeInfoStarTab");
    tap(tab, "cailiao.shengxing.button1");
    EXPECT_EQ(tips(), std::vector<std::string>{"神兽60级开启"});
    reply<msg::msgs14304>("monster { type_id: 100002 level: 60 star: 3 }");
    clearSent();
    EXPECT_EQ(textOf(tab, "xiangqing.item2.curent"), "20%");
    EXPECT_EQ(textOf(tab, "xiangqing.item2.coming.next"), "35%");
    EXPECT_FALSE(isShown(tab, "cailiao.shangxian"));
    reply<msg::msgs14304>("monster { type_id: 100002 level: 75 star: 3 }");
    tap(tab, "cailiao.shengxing.button1");
    EXPECT_SENT("msgc14302", "type_id: 100002");
    // Five stars are the maximum: the preview of the next star and the materials give way to the
    // note about the limit.
    reply<msg::msgs14304>("monster { type_id: 100002 level: 75 star: 5 }");
    EXPECT_TRUE(isShown(tab, "xiangqing.star_node.all"));
    EXPECT_FALSE(isShown(tab, "xiangqing.item1.coming"));
    EXPECT_TRUE(isShown(tab, "cailiao.shangxian"));
    EXPECT_FALSE(isShown(tab, "cailiao.shengxing"));
}

TEST_F(BeastPanelsTest, FragmentsMakeEachBeastOnlyOnce) {
    // Fragment 101003 belongs to beast 100003, and so on; 100 of them make one beast.
    push<msg::msgs10600>(
        "bag_item_list { id: 1 type_id: 101003 num: 100 } bag_item_list { id: 2 type_id: 101005 num: 99 } "
        "bag_item_list { id: 3 type_id: 101002 num: 500 }");
    auto& panel = open("MythicalAnimalsMePanel");
    EXPECT_EQ(rowsOf(panel.need("animals.scrollView"), "itemName"), "赤眼猪妖 九尾狐 火鼠 ");
    tap(panel, "tep2");
    Node& list = panel.need("pieces.scrollView");
    EXPECT_EQ(rowsOf(list, "itemName"), "腾蛇残魂(100/100) 赤眼猪妖残魂(500/100) 天狗残魂(99/100) ");
    const auto buttonOf = [&](int row) {
        return list.need<Button>("updateItem" + std::to_string(row) + ".button").getString();
    };
    // Row 1 has enough fragments for a beast that the player lacks. Row 2 has 500, but the boar is
    // already owned, and row 3 lacks one fragment. Both therefore offer only to get more.
    EXPECT_EQ(buttonOf(1) + buttonOf(2) + buttonOf(3), "合成获取获取");
    tap(list, "updateItem1.button");
    EXPECT_SENT("msgc14305", "type_id: 100003");
    reply<msg::msgs14305>("type_id: 100003");
    tap(panel, "tep1");
    push<msg::msgs14306>("monster { type_id: 100003 level: 1 }");
    EXPECT_TRUE(isShown(panel, "pieces"));
    // The bag still has its 100 fragments here. The button changes because the beast is now owned.
    EXPECT_EQ(buttonOf(1), "获取");
}

TEST_F(BeastPanelsTest, NewBeastIsRevealedByFirstTapAndClosedByNext) {
    auto& panel = *scene().openDialog("GodBeast.MythicalAnimalsGetPanel", {{"id", kFox}});
    wait(0.5f);
    EXPECT_FALSE(isShown(panel, "revealed"));
    tap(panel, "bg");
    EXPECT_TRUE(isShown(panel, "revealed"));
    tapAt({200, 100});  // too soon after the first tap
    EXPECT_FALSE(panel.isClosing());
    // The pause after the reveal keeps a quick double tap from closing the dialog before the
    // player has seen the beast.
    wait(0.3f);
    tap(panel, "bg");
    EXPECT_TRUE(panel.isClosing());
}

TEST_F(QuietBeastTest, NewBeastAppearsAtEndOfEffectWithoutEvents) {
    auto& panel = *scene().openDialog("GodBeast.MythicalAnimalsGetPanel", {{"id", kFox}});
    // The effect lasts one second. At 0.9 s the beast is still hidden, and at 1.1 s it must be
    // visible, although no event has announced it.
    wait(0.9f);
    EXPECT_FALSE(isShown(panel, "revealed"));
    wait(0.2f);
    EXPECT_TRUE(isShown(panel, "revealed"));
}

TEST_F(BeastPanelsTest, TapOnBeastCardOpensDetailsWithoutSelectingIt) {
    auto& panel = open("MythicalAnimalsBookPanel");
    // The cast to a reference throws if the first child has another type, which ends the test at
    // once.
    auto& cards = dynamic_cast<DragSelectContainer&>(*panel.need("center").getChildren().front());
    const Vec middle = panel.need("center").worldBox().getCenterXY();
    drag(middle, middle - Vec{40, 0});  // far enough to select the next card
    wait(1);
    EXPECT_EQ(cards.getSelected(), 2);
    // This point is on the card to the left, outside the selected one. The tap opens its details,
    // but the selection stays at 2.
    tapAt(middle - Vec{250, 0});
    wait(0.5f);
    EXPECT_EQ(cards.getSelected(), 2);
    auto& details = needDialog("MythicalAnimalsDetailsPanel");
    // The initial level, although the player's boar has level 59.
    EXPECT_EQ(textOf(details, "about.shuxing.level"), "Lv.1");
    EXPECT_FALSE(isShown(details, "jiantou1"));
    // The right arrow leads through the book up to the last beast, where it is hidden.
    for (int i = 0; i < 9; ++i) tap(details, "jiantou2");
    EXPECT_EQ(textOf(details, "about.jineng.name"), "沧溟");
    EXPECT_FALSE(isShown(details, "jiantou2"));
}
