/*
 * Checks the war drum from the server's replies up to the heroes' attributes, the marks and the
 * panels. Message 14700 brings the drum's level, spirit and hammers, 14701 places a hammer and
 * 14702 brings the ranking. Tokens and hammer items are used through the bag with 10603, whose
 * reply says nothing about the drum, so the client then asks for 14700. Tests give these replies
 * by hand and must keep to that order.
 */
#include "Drum/DrumManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

namespace {

// The lord has level 50, which opens the war drum.
class DrumTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(50);
        own(card(kGuanYu));
    }
    static DrumManager& drum() { return DrumManager::instance(); }
    // Builds one hammer entry. The leading space lets it follow other fields or hammers, and left
    // is turned into an absolute end time, counted from the server time at the moment of the call.
    // Position 0 means that the hammer isn't placed.
    static std::string hammer(int id, GodHammerState state, int pos = 0, int64_t left = kDaySeconds) {
        return " drum_list { id: " + std::to_string(id) + " state: " + std::to_string(static_cast<int>(state)) +
               " pos: " + std::to_string(pos) +
               " time: " + std::to_string(GamePlayer::instance().getServerTime() + left) + " }";
    }
    // Discards what the panel requests on opening. A test that checks this request must open the
    // panel itself.
    Dialog& open(const std::string& panel, const nlohmann::json& argument = {}) {
        Dialog& dialog = *scene().openDialog(panel, argument);
        wait(0.5f);
        clearSent();
        return dialog;
    }
    Node& openTab() { return open("Awake.LordPanel", {{"tab", 5}}).need("page.DrumTab"); }
    // Joins one text of each row, up to the first missing row number. A space follows each text,
    // so a row with an empty text still leaves a space.
    std::string rowsOf(const Node& list, const std::string& text) {
        std::string all;
        for (int row = 1; list.find("updateItem" + std::to_string(row)); ++row)
            all += textOf(list, "updateItem" + std::to_string(row) + "." + text) + " ";
        return all;
    }
};

}  // namespace

TEST_F(DrumTest, DrumHaloDependsOnLevel) {
    // Contains the levels on both sides of each step: a halo comes with every fifth level, so 9
    // still gives halo 1 and 10 gives halo 2.
    const std::map<int, int> halos{{0, 0}, {4, 0}, {5, 1}, {9, 1}, {10, 2}, {14, 2}, {15, 3}, {19, 3}, {20, 4}};
    for (const auto& [level, halo] : halos) EXPECT_EQ(drumHaloOf(level), halo) << level;
}

TEST_F(DrumTest, DrumHaloAndPlacedHammersStrengthenAllHeroes) {
    using enum GodHammerState;
    const auto attack = [this] { return hero(kGuanYu).getAttr(AttrType::kPhyAttack); };
    const double before = attack() - 5;  // every lord has the drum's first level, which adds 5
    // Hammer 2 is activated but has no position, so the totals below would show it if unplaced
    // hammers counted.
    reply<msg::msgs14700>("level: 12 value: 7" + hammer(1, kUse, 1) + hammer(4, kUse, 3) + hammer(2, kActivated));
    EXPECT_EQ(drum().getDrumAttr(), (AttributeMap{{2, 1208}, {101, 242}, {103, 81}, {107, 289}, {109, 81}}));
    // The hero gains exactly the drum's total under key 101. This works only because the 5 of the
    // first level were taken off the starting value.
    EXPECT_NEAR(attack() - before, 242, 1e-6);
    // Moving a hammer must free its old position. The reply contains no level, so the drum has to
    // keep its level 12.
    reply<msg::msgs14701>(hammer(1, kUse, 2));
    EXPECT_EQ(drum().getHammerAt(1), 0);
    EXPECT_EQ(drum().getHammerAt(2), 1);
    EXPECT_EQ(drum().getDrumLevel(), 12);
}

TEST_F(DrumTest, DrumIsRequestedWhenHammerEnds) {
    reply<msg::msgs14700>("level: 1" + hammer(1, GodHammerState::kUse, 1, 5));
    clearSent();
    // The hammer lasts 5 seconds: it is still active after 4 and has ended after 8.
    wait(4);
    EXPECT_NOTHING_SENT();
    wait(4);
    EXPECT_SENT("msgc14700", "");
    // The request stays unanswered, but the client must not repeat it.
    wait(4);
    EXPECT_NOTHING_SENT();
}

TEST_F(DrumTest, DrumTokenButtonUsesOneOrUpToHundredTokens) {
    reply<msg::msgs14700>("level: 19 value: 1600");
    // The arguments are the item's type, its number and its id in the bag. The messages below use
    // the id.
    setItems(343, 250, 9);
    Node& tab = openTab();
    EXPECT_EQ(textOf(tab, "value"), "1600/6400");
    tap(tab, "tokens.cost1");  // the player has no such token
    EXPECT_NOTHING_SENT();
    tap(tab, "tokens.cost2");
    EXPECT_SENT("msgc10603", "id: 9 num: 1 type_id: 0");
    reply<msg::msgs10603>();
    EXPECT_SENT("msgc14700", "");
    reply<msg::msgs14700>("level: 20 value: 30");
    // At level 20, the last one, there is no limit to show, but the spirit is still counted and
    // tokens can still be used.
    EXPECT_EQ(textOf(tab, "value"), "30/∞");
    EXPECT_FALSE(isShown(tab, "steps.next"));
    tap(tab, "select");
    tap(tab, "tokens.cost2");
    // The selected option uses as many tokens as possible, but at most 100 of the 250 at once.
    EXPECT_SENT("msgc10603", "id: 9 num: 100 type_id: 0");
    reply<msg::msgs10603>();
}

// The token is used without the drum page, so the request must come from the use of the item
// itself. The higher level then has to reach the heroes' fight power without further calls.
TEST_F(DrumTest, DrumIsRequestedWhenTokenIsUsedInBag) {
    reply<msg::msgs14700>("level: 1 value: 790");
    setItems(342, 1, 9);
    const int64_t before = hero(kGuanYu).getFightPower();
    clearSent();
    DepotManager::instance().useItem(9, 1);
    EXPECT_SENT("msgc10603", "id: 9 num: 1 type_id: 0");
    reply<msg::msgs10603>();
    EXPECT_SENT("msgc14700", "");
    reply<msg::msgs14700>("level: 2");
    EXPECT_GT(hero(kGuanYu).getFightPower(), before);
}

TEST_F(DrumTest, DrumIsMarkedWhileTokensSufficeForNextLevel) {
    const auto isMarked = [this](int level, int spirit, int tokens) {
        reply<msg::msgs14700>("level: " + std::to_string(level) + " value: " + std::to_string(spirit));
        push<msg::msgs10600>("bag_item_list { id: 9 type_id: 343 num: " + std::to_string(tokens) + " }");
        return FeatureUpgrade::isAvailable(FunctionOpenId::kDrum);
    };
    // The missing spirit is just covered by 50 tokens, so one token less must remove the mark.
    EXPECT_FALSE(isMarked(1, 300, 49));
    EXPECT_TRUE(isMarked(1, 300, 50));
    EXPECT_FALSE(isMarked(20, 0, 9000));  // there is no next level
}

// A mark needs both a free position and a hammer that isn't placed yet, whether activated or still
// an item. An item for a placed hammer doesn't count, and neither does a new hammer if all three
// positions are taken.
TEST_F(DrumTest, DrumIsMarkedWhileHammerCanBePlaced) {
    using enum GodHammerState;
    const std::string three = hammer(1, kUse, 1) + hammer(2, kUse, 2) + hammer(3, kUse, 3);
    const struct {
        const char* what;
        std::string drum;
        int inBag;
        bool isMarked;
    } cases[] = {{"no hammer", "", 0, false},
                 {"a hammer in the bag", "", 1201, true},
                 {"an activated hammer", hammer(1, kActivated), 0, true},
                 {"a placed hammer", hammer(1, kUse, 1), 0, false},
                 {"a second hammer for the placed one", hammer(1, kUse, 1), 1201, false},
                 {"no free position", three, 1204, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        reply<msg::msgs14700>("level: 1" + c.drum);
        // Without an item the bag is emptied, so that no hammer is left from the case before.
        push<msg::msgs10600>(c.inBag ? "bag_item_list { id: 9 type_id: " + std::to_string(c.inBag) + " num: 1 }" : "");
        EXPECT_EQ(FeatureUpgrade::isAvailable(FunctionOpenId::kDrum), c.isMarked);
        // Position 3 is free in each case that expects a mark, so its red dot can be compared with
        // the mark of the feature.
        EXPECT_EQ(hasRedDot(openTab().need("item3.add")), c.isMarked);
        scene().closeAllDialog();
        wait(1);
    }
}

TEST_F(DrumTest, HammerCanBeActivatedAndPlaced) {
    using enum GodHammerState;
    setItems(1201, 1, 9);
    auto& panel = open("Drum.BattleDrumGodHammerPanel", {{"pos", 2}});
    // The same row is used to the end, so each reply has to update it in place.
    Node& row = panel.need("scroll.updateItem1");
    tap(row, "btnactive");
    wait(0.5f);
    Dialog& choice = needDialog("RoleChangePlayerItemChoicePanel");
    tap(choice, "scrollviewnode.item1.bg");
    tap(choice, "button1");
    EXPECT_SENT("msgc10603", "id: 9 num: 1 type_id: 0");
    reply<msg::msgs10603>();
    wait(0.5f);
    // The time left is 6 days, 23 hours, 59 minutes and 30 seconds. The text drops the seconds
    // instead of rounding up to 7 days.
    reply<msg::msgs14700>("level: 1" + hammer(1, kActivated, 0, 7 * kDaySeconds - 30));
    EXPECT_EQ(textOf(row, "time"), "6天23小时59分钟");
    // Removes the request for the drum that followed the use of the item.
    clearSent();
    tap(row, "btnuse");
    // The position comes from the argument with which the panel was opened.
    EXPECT_SENT("msgc14701", "id: 1 pos: 2");
    reply<msg::msgs14701>(hammer(1, kUse, 2));
    EXPECT_TRUE(isShown(row, "btnadd"));
}

TEST_F(DrumTest, DrumPreviewStartsAtLordsLevel) {
    reply<msg::msgs14700>("level: 1");
    auto& panel = open("Drum.BattleDrumPreviewPanel");
    EXPECT_TRUE(isShown(panel, "currentlevel"));
    // Level 1 is the first one, so there is nothing to the left.
    EXPECT_FALSE(isShown(panel, "leftbtn"));
    tap(panel, "rightbtn");
    EXPECT_EQ(textOf(panel, "drumname"), "青铜战鼓 II");
    EXPECT_EQ(textOf(panel, "property1.value"), "+10");
    EXPECT_FALSE(isShown(panel, "currentlevel"));
}

TEST_F(DrumTest, HaloListMarksCurrentAndLockedHalos) {
    reply<msg::msgs14700>("level: 12");  // the second halo needs level 10, the third one level 15
    auto& panel = open("Drum.BattleDrumLightCirclePanel");
    // The two unlocked halos have no text, which leaves the two spaces at the start.
    EXPECT_EQ(rowsOf(panel.need("scroll"), "unlockdec"), "  （钻石战鼓I解锁） （王者战鼓解锁） ");
    for (int halo = 1; halo <= 4; ++halo) {
        SCOPED_TRACE(halo);
        const std::string row = "scroll.updateItem" + std::to_string(halo);
        // Level 12 gives halo 2. Only this one is marked as current, though halo 1 is unlocked as
        // well.
        EXPECT_EQ(isShown(panel, row + ".inforce"), halo == 2);
        EXPECT_EQ(isShown(panel, row + ".drumstar"), halo <= 2);
        EXPECT_EQ(isShown(panel, row + ".locked"), halo > 2);
    }
}

TEST_F(DrumTest, DrumRankingShowsEmptyPlacesAndRewards) {
    // The panel is opened directly because the helper would discard the request checked next.
    auto& panel = *scene().openDialog("Drum.BattleDrumRankPanel");
    EXPECT_SENT("msgc14702", "");
    wait(0.5f);
    // The places arrive in the wrong order, so the list must sort them by rank. Role 1 is the
    // player, whose 700 also appears in the separate row.
    reply<msg::msgs14702>(
        "rank_list { rank: 2 roleid: 1 name: '刘玄德' value: 700 }"
        "rank_list { rank: 1 roleid: 5 name: '曹孟德' value: 900 }");
    EXPECT_EQ(textOf(panel, "Scroll.updateItem1.value") + textOf(panel, "mine.row.value"), "900700");
    EXPECT_TRUE(rowsOf(panel.need("Scroll"), "userid").starts_with("曹孟德 刘玄德 虚位以待 "));
    EXPECT_EQ(textOf(panel, "mine.row.userid"), "刘玄德");
    // The third place is empty, but its reward can still be viewed.
    tap(panel, "Scroll.updateItem3.reward");
    wait(0.5f);
    EXPECT_TRUE(scene().getDialog("RewardShowPanel"));
    needDialog("RewardShowPanel").close();
    // The player is missing from this ranking, so his row has no reward and names the drum he
    // needs instead of a value.
    reply<msg::msgs14702>("rank_list { rank: 1 roleid: 5 name: '曹孟德' }");
    EXPECT_FALSE(isShown(panel, "mine.row.reward"));
    EXPECT_EQ(textOf(panel, "mine.row.value"), "需王者战鼓");
}
