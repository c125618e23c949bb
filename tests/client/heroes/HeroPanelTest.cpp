/*
 * Operates the hero dialogs as a player would: taps on nodes named by their path in the layout,
 * then checks of visible nodes, texts, tips and sent requests. Server messages arrive while a
 * dialog is open, and it must follow them without being reopened. Heroes, bag and lord level are
 * normally set before the dialog opens. The waits let animations and delayed updates finish, so
 * their lengths matter.
 */
#include "Growth/PieceExchangePanel.h"
#include "Growth/UpgradeStarPanel.h"
#include "Hero/HeroPanel.h"
#include "proto/hero2.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class HeroPanelTest : public HeroTest {
protected:
    // Lets the panel finish opening and then discards what that sent, so later checks see only the
    // requests caused by taps. The reference is valid only while the dialog exists.
    HeroPanel& open(HeroPanel::Args args) {
        auto& panel = scene().openDialog<HeroPanel>(std::move(args));
        wait(1);
        clearSent();
        return panel;
    }
    // Sets the number of star stones, fragments of 刘备 and universal fragments.
    void setBag(int stones, int pieces, int any = 0) {
        // The stacks have the fixed uids 1 to 3, so a test can later change one of them by pushing
        // the same uid with a new amount.
        push<msg::msgs10600>("bag_item_list { id: 1 type_id: 113 num: " + std::to_string(stones) +
                             " } bag_item_list { id: 2 type_id: 20003 num: " + std::to_string(pieces) +
                             " } bag_item_list { id: 3 type_id: 121 num: " + std::to_string(any) + " }");
    }
    static std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
};

}  // namespace

TEST_F(HeroPanelTest, LockedHeroTabShowsItsRequirement) {
    setLord(10);
    own(card(kGuanYu, "quality: 7 level: 5") + card(10013, "quality: 2"));
    auto& panel = open({.heroId = kGuanYu, .heroList = {kGuanYu, 10013}});
    EXPECT_EQ(panel.getCurSelectTab(), "equip");
    tap(panel, "teb5");
    EXPECT_EQ(tips(), (Strings{"君主等级达25级开放"}));
    EXPECT_EQ(panel.getCurSelectTab(), "equip");
    EXPECT_TRUE(isShown(panel, "GrowTabNode"));
    EXPECT_TRUE(isShown(panel, "teb7"));
    // Moves on to the next hero in heroList, here 10013. His card names no level, so the panel
    // shows 1.
    tap(panel, "you");
    EXPECT_FALSE(isShown(panel, "teb7"));  // white and green heroes have no tactics
    EXPECT_EQ(textOf(panel, "GrowTabNode.level"), "1");
    // If a tab is unlocked while the panel is open, the player can use it immediately.
    setLord(30);
    wait(2);
    tap(panel, "teb5");
    // Checks only that the old tip is gone, not what the tab shows.
    EXPECT_NE(tips(), (Strings{"君主等级达25级开放"}));
    // If the requested tab is locked, the panel opens with the first tab.
    EXPECT_EQ(open({.heroId = kGuanYu, .tab = "tactics"}).getCurSelectTab(), "equip");
}

TEST_F(HeroPanelTest, TabLosesItsPadlockWhenItOpensAtMidnight) {
    // Rounding down gives midnight UTC, 1699920000. Adding 16 hours gives 1699977600, which is
    // 00:00 in UTC+8.
    constexpr int64_t kMidnight = 1'700'000'000 - 1'700'000'000 % 86400 + 16 * 3600;  // in the time zone of the server
    const auto setTime = [this](int64_t time) { push<msg::msgs10202>("cur_time: " + std::to_string(time * 1000)); };
    setTime(kMidnight - 60);
    // The account is created one hour before midnight. The second day thus begins when it is only
    // an hour old: days are counted by midnights, not by periods of 24 hours.
    push<msg::msgs10200>("id: 1 level: 10 role_create_time: " + std::to_string(kMidnight - 3600));
    own(card(kGuanYu, "quality: 7 level: 5"));
    auto& panel = open({.heroId = kGuanYu});
    const auto isLocked = [&panel](const char* tab) {
        // The padlock is the last child of the "normal" node. If another child were added behind
        // it, this would read the wrong node.
        return panel.need(tab).need("normal").getChildren().back()->isVisible();
    };
    EXPECT_TRUE(isLocked("teb4"));  // deputies, from the second day on
    setTime(kMidnight);
    // The new time alone isn't enough for this test; the event tells the game that the day has
    // changed.
    EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    wait(3);
    EXPECT_FALSE(isLocked("teb4"));
    EXPECT_TRUE(isLocked("teb3"));  // troops, from the third day on
}

TEST_F(HeroPanelTest, AttributeListReplacesCardAndFollowsSelectedHero) {
    // Five star levels make one star, so starLv 15 shows three stars and the fourth is still open.
    own(card(kGuanYu, "quality: 7 starLv: 15") + card(kLiuBei, "quality: 7"));
    auto& panel = open({.heroId = kGuanYu, .heroList = {kGuanYu, kLiuBei}});
    EXPECT_TRUE(isShown(panel, "left.HeroCard.star3"));
    EXPECT_FALSE(isShown(panel, "left.HeroCard.star4"));
    tap(panel, "attrBtn");
    EXPECT_FALSE(isShown(panel, "left.HeroCard"));
    const std::string list = "left.AttrListNode.ListView.list.";
    // The list marks only stars not yet reached, so the hint is missing for star 3 and present for
    // star 4.
    EXPECT_FALSE(isShown(panel, list + "starAttr.star3tips"));
    EXPECT_TRUE(isShown(panel, list + "starAttr.star4tips"));
    tap(panel, "you");
    EXPECT_EQ(textOf(panel, list + "info.name"), "刘备");
    EXPECT_TRUE(isShown(panel, list + "starAttr.star1tips"));
}

TEST_F(HeroPanelTest, FightPowerIsUpdatedAfterEachChange) {
    const std::string worn = "num: 1 equip_card_id: " + uid(kGuanYu) + " } ";
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 32001 " + worn);
    const std::string dressed = "quality: 7 level: 5 force_type: 1 equips_pos: 1 equips_id: 1 ";
    own(card(kGuanYu, dressed) + card(kLiuBei, "quality: 7 level: 50"));
    auto& panel = open({.heroId = kGuanYu});
    const std::string who = "card_id: " + uid(kGuanYu);
    // The order matters: the deputy must be assigned before his growth can change the power of the
    // hero.
    const struct {
        const char* what;
        std::function<void()> happens;
    } cases[] = {
        {"his sword ascends",
         [&] {
             push<msg::msgs10601>("bag_item_list { id: 1 type_id: 32002 " + worn);
             push<msg::msgs10415>("source_item_id: 1");
         }},
        {"his soldiers are trained", [&] { push<msg::msgs10411>(who + " type: 1 point_list: 9 point_list: 9"); }},
        {"a deputy helps him",
         [&] { push<msg::msgs10405>(card(kGuanYu, "deputy_pos: 1 deputy_id: " + uid(kLiuBei), "card")); }},
        {"the deputy grows", [&] { push<msg::msgs10401>(card(kLiuBei, "level: 60", "card")); }},
        {"the saint level rises", [&] { push<msg::msgs10421>("saint_level: 9"); }},
    };
    for (const auto& c : cases) {
        const std::string before = textOf(panel, "left.HeroCard.ability");
        c.happens();
        // Both checks are needed. The first fails if the event had no effect, the second if the
        // panel shows a number other than the hero's current power.
        EXPECT_NE(textOf(panel, "left.HeroCard.ability"), before) << c.what;
        EXPECT_EQ(textOf(panel, "left.HeroCard.ability"), std::to_string(hero(kGuanYu).getFightPower())) << c.what;
    }
}

TEST_F(HeroPanelTest, GrowthTabShowsPriceOfNextPhaseOrStar) {
    setLord(60, 1000);
    setBag(36, 18);
    own(card(kLiuBei, "quality: 7 level: 11 starLv: 3"));
    auto& panel = open({.heroId = kLiuBei});
    // The key is quality * 1000 + next star level: 7004 is the step from 3 to 4, paid with stones,
    // and 7005 completes a star and costs fragments.
    const int stones = QualityStarConfig::find(7004)->stone_cost, pieces = QualityStarConfig::find(7005)->debris_cost;
    // The expected colours and the tip about missing fragments only make sense if the
    // configuration keeps these limits.
    ASSERT_GT(stones, 0);
    ASSERT_GT(pieces, 18);
    const std::string grow = "GrowTabNode.", cost = grow + "Star.piecebg.piece";
    EXPECT_EQ(textOf(panel, cost), "下一阶所需升星石:<A7>36<A0>/" + std::to_string(stones));
    tap(panel, grow + "Star.stairsupbutton");
    EXPECT_SENT("msgc10402", "id: " + uid(kLiuBei));
    reply<msg::msgs10402>(card(kLiuBei, "quality: 7 level: 11 starLv: 4", "card"));
    wait(2);
    // The reply opened the result dialog above the panel, so it must be closed before the next
    // tap.
    needDialog<UpgradeStarPanel>().close();
    wait(1);
    EXPECT_EQ(textOf(panel, cost), "下一星所需武将碎片:<R0>18<A0>/" + std::to_string(pieces));
    tap(panel, grow + "Star.starupbotton");
    EXPECT_EQ(tips(), (Strings{"刘备碎片不足"}));
    // The costs are updated when fragments arrive for any reason.
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 20003 num: 99 }");
    EXPECT_EQ(textOf(panel, cost), "下一星所需武将碎片:<A7>99<A0>/" + std::to_string(pieces));
    clearSent();
    tap(panel, grow + "Star.starupbotton");
    EXPECT_SENT("msgc10402", "id: " + uid(kLiuBei));
}

TEST_F(HeroPanelTest, StarButtonIsHiddenForFinishedHeroWithoutAwakening) {
    setLord(60);
    // Both heroes have the last star level. The one of quality 7 keeps the button, while the one
    // of quality 6 has nothing left to raise.
    own(card(kGuanYu, "quality: 7 starLv: 25") + card(kZhaoYun, "quality: 6 starLv: 25"));
    auto& panel = open({.heroId = kGuanYu, .heroList = {kGuanYu, kZhaoYun}});
    EXPECT_TRUE(isShown(panel, "GrowTabNode.Star.starupbotton"));
    EXPECT_FALSE(isShown(panel, "GrowTabNode.exchange"));
    tap(panel, "you");
    EXPECT_FALSE(isShown(panel, "GrowTabNode.Star.starupbotton"));
    EXPECT_FALSE(isShown(panel, "GrowTabNode.Star.stairsupbutton"));
    EXPECT_TRUE(isShown(panel, "GrowTabNode.Star.piecebar5"));
}

TEST_F(HeroPanelTest, StarPanelClosesOnlyAfterItsAnimation) {
    own(card(kGuanYu, "quality: 7 level: 30 starLv: 19"));
    auto& panel = open({.heroId = kGuanYu});
    tapAt({5, 5});
    reply<msg::msgs10402>(card(kGuanYu, "quality: 7 level: 30 starLv: 20", "card"));
    wait(0.3f);
    auto* result = scene().getDialog<UpgradeStarPanel>();
    ASSERT_NE(result, nullptr);
    clickAgain();  // the animation is still running, so this click doesn't close the dialog
    wait(2.5f);
    // The same pointer shows that the click neither closed the dialog nor opened another.
    ASSERT_EQ(scene().getDialog<UpgradeStarPanel>(), result);
    EXPECT_TRUE(isShown(*result, "stage.stars.star3"));
    EXPECT_FALSE(isShown(*result, "stage.stars.star4"));
    EXPECT_EQ(textOf(*result, "stage.panel.textdes"), "新增属性:<A2>物攻加成+5%,速+4");
    // After 2.8 seconds the fourth star was still hidden; at 3.8 seconds it must be visible.
    wait(1);
    EXPECT_TRUE(isShown(*result, "stage.stars.star4"));
    tapAt({5, 5});
    wait(1);
    EXPECT_EQ(scene().getDialog<UpgradeStarPanel>(), nullptr);
    EXPECT_TRUE(isShown(panel, "left.HeroCard.star4"));
}

TEST_F(HeroPanelTest, UniversalFragmentsAreExchangedForFragmentsOfHero) {
    const int price = UniversalConfig::find(12107)->exchange_count;
    // Enough for three exchanges with one fragment left over, so the limit has to be rounded down
    // to 3.
    setBag(0, 0, price * 3 + 1);
    own(card(kLiuBei, "quality: 7"));
    clearSent();
    auto& panel = scene().openDialog<PieceExchangePanel>({.heroId = kLiuBei});
    EXPECT_FALSE(panel.need<Button>("exchange").looksEnabled());
    // The button looks disabled but still reacts, so that the player learns why nothing happens.
    tap(panel, "exchange");
    EXPECT_EQ(tips(), (Strings{"请选择兑换数量"}));
    // Adds ten, but the amount stops at the limit of 3.
    tap(panel, "jia10");
    EXPECT_TRUE(panel.need<Button>("exchange").looksEnabled());
    EXPECT_EQ(textOf(panel, "changecount"), "3");
    wait(2);
    tap(panel, "increase");
    EXPECT_EQ(tips(), (Strings{"已达到最大兑换数"}));
    tap(panel, "exchange");
    // The number sent is the price in universal fragments, not the three fragments received.
    EXPECT_SENT("msgc10414", "card_type: 10003 num: " + std::to_string(price * 3));
    // The server removes the price from the bag before it replies.
    push<msg::msgs10601>("bag_item_list { id: 3 type_id: 121 num: 1 }");
    EXPECT_FALSE(panel.need<Button>("exchange").looksEnabled());
    wait(2);
    reply<msg::msgs10414>("piece_id: 20003 num: 3");
    EXPECT_EQ(tips(), (Strings{"刘备碎片+3"}));
    wait(1);
    EXPECT_EQ(scene().getDialog<PieceExchangePanel>(), nullptr);
}

TEST_F(HeroPanelTest, FragmentExchangeShowsOnlyMissingFragments) {
    const int needed = QualityStarConfig::find(7005)->debris_cost;
    own(card(kLiuBei, "quality: 7"));
    // With nothing missing, the label must disappear instead of showing 0.
    for (const int missing : {1, 0}) {
        setBag(0, needed - missing, 100);
        auto& panel = scene().openDialog<PieceExchangePanel>({.heroId = kLiuBei});
        EXPECT_EQ(isShown(panel, "lack"), missing > 0);
        if (missing > 0) EXPECT_EQ(textOf(panel, "lack"), "升下一星还缺1个");
        // Each pass needs a new dialog, because the bag is filled before it opens.
        panel.close();
        wait(1);
    }
}

TEST_F(HeroPanelTest, LargeNumbersStayInsideTheirFrames) {
    setLord(100, 1'616'194'927);
    setBag(0, 0, 31193);
    own(card(kLiuBei, "quality: 7 level: 98"));
    const Node& page = open({.heroId = kLiuBei}).need("GrowTabNode");
    // Compares right edges: even ten digits must end before the frame does.
    EXPECT_LT(page.need("exp").worldBox().getMaxX(), page.need("expbg").worldBox().getMaxX());
    auto& exchange = scene().openDialog<PieceExchangePanel>({.heroId = kLiuBei});
    tap(exchange, "Max");
    const Node& cell = exchange.need("wannengbg.icon");
    // Here the left edge is the critical one: five digits must not stick out of the icon on that
    // side.
    EXPECT_GT(cell.need("count").worldBox().x, cell.worldBox().x);
}
