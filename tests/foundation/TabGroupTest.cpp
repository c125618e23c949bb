/*
 * Checks how tab groups answer taps and selection from code: which button is lit, which content
 * shows, and which callbacks run in which order. The tests put named buttons into a Bar, register
 * them with a group, tap them by name and compare logs. The callbacks append to strings, so one
 * comparison covers the number, order and arguments of the calls. These logs keep growing during a
 * test, so a later expected string includes the earlier calls.
 */
#include "TabGroup.h"

#include "TerrTabGroupBehaviour.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "support/GameTest.h"

namespace {
using Tabs = TerrTabGroupBehaviour;

// A row of tab buttons whose names are their captions.
struct Bar : Node {
    explicit Bar(const std::vector<std::string>& names) {
        for (const std::string& name : names) {
            auto& tab = add(std::make_shared<TabButton>(name));
            tab.setName(name);
            // The tab is already a child here, so the size is reduced by one: the first tab gets x
            // = 60, the third 60 + 110 * 2 = 280.
            tab.setPosition(60 + 110 * static_cast<float>(getChildren().size() - 1), 300);
        }
    }
    // Returns the names of the lit tabs in child order, with a space after each. Children without
    // a `light`, such as the bag content in the first test, are skipped. A child with a visible
    // `light` must also have a `normal`, as that pointer isn't checked.
    std::string lit() const {
        std::string names;
        for (const auto& tab : getChildren()) {
            const Node *light = tab->find("light"), *normal = tab->find("normal");
            if (tab->isVisible() && light && light->isVisible() && !normal->isVisible()) names += tab->getName() + " ";
        }
        return names;
    }
};
}  // namespace

TEST_F(GameTest, TabGroupShowsOnlyContentOfSelectedTab) {
    auto& bar = scene().add(create<Bar>(std::vector<std::string>{"heroes", "bag", "shop"}));
    const auto heroes = create<Node>(), bag = create<Node>();
    // Content that already has a parent stays there, while content without one is moved into its
    // tab button. The two getParent() checks below show both cases.
    bar.addChild(bag);
    TabGroup<std::string> group;
    group.addTabNode("heroes", bar.need("heroes"), heroes.get());
    group.addTabNode("bag", bar.need("bag"), bag.get());
    group.addTabNode("shop", bar.need("shop"));
    EXPECT_EQ(heroes->getParent(), &bar.need("heroes"));
    EXPECT_EQ(bag->getParent(), &bar);
    EXPECT_EQ(bar.lit(), "");
    EXPECT_FALSE(heroes->isVisible());

    std::string asked, heard;
    group.setTabChangeGuardian([&](const std::optional<std::string>& from, const std::string& to) {
        asked += from.value_or("none") + ">" + to + " ";
        return to != "shop";
    });
    group.setOnCurrentTabChangedListener([&](const std::string& key) { heard += key + " "; });
    // The second tap on heroes meets the selected tab, so it reaches neither guardian nor
    // listener. The shop is refused, which leaves the bag selected and the listener silent.
    for (const char* name : {"heroes", "heroes", "bag", "shop"}) tap(bar, name);
    group.selectTab("unknown");
    EXPECT_EQ(asked, "none>heroes heroes>bag bag>shop ");
    EXPECT_EQ(heard, "heroes bag ");
    EXPECT_EQ(group.getCurrentTabKey(), "bag");
    EXPECT_EQ(bar.lit(), "bag ");
    EXPECT_TRUE(bag->isVisible());
    EXPECT_FALSE(heroes->isVisible());
}

TEST_F(GameTest, LockedTabShowsPadlock) {
    auto& tab = scene().add(std::make_shared<TabButton>("family"));
    for (const bool isLocked : {true, false}) {
        tab.setLocked(isLocked);
        EXPECT_EQ(tab.need("normal").getChildren().back()->isVisible(), isLocked);
    }
}

TEST_F(GameTest, TabStaysUnselectedWhenItsCallbackReturnsFalse) {
    auto& bar = scene().add(create<Bar>(std::vector<std::string>{"friends", "family"}));
    std::string asked;
    Tabs group;
    group.addTabButton("friends", bar.need("friends"), [&] { return asked += "friends ", true; });
    // The key is taken, so this registration has no effect and the family button stays free for
    // the next line.
    group.addTabButton("friends", bar.need("family"), [&] { return asked += "never ", true; });
    group.addTabButton("family", bar.need("family"), [&] { return asked += "family ", false; });
    for (const char* name : {"friends", "family", "friends"}) tap(bar, name);
    EXPECT_EQ(asked, "friends family ");
    EXPECT_EQ(bar.lit(), "friends ");
    // The second argument runs the callback even though this tab is already selected.
    group.selectTabButton("friends", true);
    EXPECT_EQ(asked, "friends family friends ");
    EXPECT_EQ(group.getCurSelectTab(), Tabs::Key("friends"));
}

TEST_F(GameTest, SubtabsOpenBelowSelectedTab) {
    auto& bar =
        scene().add(create<Bar>(std::vector<std::string>{"tep1", "tep2", "tep11", "tep12", "tep13", "tep14", "tep21",
                                                         "tep22", "tep23", "tep24", "tep25", "tep26", "tep27"}));
    std::string chosen;
    const auto choose = [&](int index, const std::string& name, int parent) {
        chosen += std::to_string(parent) + std::to_string(index) + name + " ";
        return name != "locked";
    };
    // With `use_pindice`, the parent's index goes between prefix and own index: subtab 2 of tab 1
    // is the button "tep12". `count` cuts the four names to three, so tep14 stays hidden; -1 below
    // sets no limit.
    const Tabs::Info reborn{.height = 49,
                            .names = {"hero", "equip", "locked", "later"},
                            .count = 3,
                            .func = choose,
                            .pnode = &bar,
                            .use_regular_prefix = "tep",
                            .use_pindice = true,
                            .default_key = 1};
    Tabs::Info sell = reborn;
    sell.names = {"a", "b", "c", "d", "e", "f", "g"};
    sell.count = -1;
    Tabs group({.inner_height = 255,
                .height = 73,
                .names = {"Reborn", "Sell"},
                .func = choose,
                .pnode = &bar,
                .use_regular_prefix = "tep",
                .default_key = 1,
                .select_default = true,
                .subtabs = {{1, reborn}, {2, sell}}});
    const auto heights = [&bar] {
        std::string all;
        for (const auto& tab : bar.getChildren()) {
            if (tab->isVisible()) all += std::to_string(static_cast<int>(tab->getPositionY())) + " ";
        }
        return all;
    };
    // Listed in child order, so tep2 comes before the subtabs. The first subtab is (73 + 49) / 2 =
    // 61 below tep1, the next ones follow at steps of 49, and tep2 is 73 below the last: 23 - 73 =
    // -50.
    EXPECT_EQ(heights(), "182 -50 121 72 23 ");
    EXPECT_EQ(bar.lit(), "tep1 tep11 ");
    // The default subtab reports before its parent tab does. Top-level tabs have the parent 0.
    EXPECT_EQ(chosen, "11hero 01Reborn ");

    // Subtab 3 is "locked" and refused by choose(), which must not prevent the next selection.
    group.getSubGroup(1)->selectTabButton(3);
    group.getSubGroup(1)->selectTabButton(2);
    EXPECT_EQ(bar.lit(), "tep1 tep12 ");
    group.selectTabButton(2);
    EXPECT_EQ(heights(), "182 109 48 -1 -50 -99 -148 -197 -246 ");
    // Coming back selects the default subtab again, not tep12, which was chosen before.
    group.selectTabButton(1);
    EXPECT_EQ(bar.lit(), "tep1 tep11 ");
}

TEST_F(GameTest, SelectedTabIsScrolledIntoView) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{100, 200}));
    Tabs tabs;
    for (int i = 0; i < 8; ++i) {
        auto tab = std::make_shared<TabButton>(std::to_string(i));
        list.pushNode(tab, {100, 50});
        tabs.addTabButton(i, *tab);
    }
    const auto scrolledAfter = [&](int tab) {
        tabs.selectTabButton(tab);
        wait(0.5f);
        // The distance scrolled from the top: eight tabs of 50 make 400, so it ranges from 0 to
        // 200. Tab 4 ends at 250 and would just fit at 50.
        return list.getInnerSize().height - 200 + list.getInnerPosition().y;
    };
    EXPECT_EQ(scrolledAfter(1), 0);
    EXPECT_GT(scrolledAfter(4), 50);  // not covered by the fading edge of the list
    EXPECT_LT(scrolledAfter(4), 100);
    EXPECT_EQ(scrolledAfter(7), 200);
    EXPECT_EQ(scrolledAfter(0), 0);
}
