/*
 * Plays the server and the player for the Awake.LordPanel dialog: pushed messages set the lord's
 * level and fame, taps switch tabs, and the shown nodes, tips and sent requests are compared.
 * Whatever opening the dialog sends is thrown away, so later checks see just the requests the taps
 * cause.
 */
#include <nlohmann/json.hpp>

#include "support/HeroTest.h"

namespace {
using Strings = std::vector<std::string>;
class LordPanelTest : public HeroTest {
protected:
    Node& open(int tab) {
        Node& panel = *scene().openDialog("Awake.LordPanel", {{"tab", tab}});
        wait(0.5f);
        clearSent();
        return panel;
    }
    void tellFame(int lordLevel, int fame, int level) {
        push<msg::msgs10200>("id: 1 level: " + std::to_string(lordLevel) + " mingwang: " + std::to_string(fame) +
                             " mingwang_level: " + std::to_string(level));
    }
};
}  // namespace

TEST_F(LordPanelTest, LockedLordTabShowsItsLevelAndKeepsCurrentPage) {
    setLord(25);
    Node& panel = open(3);
    EXPECT_TRUE(isShown(panel, "tep1.lock"));
    EXPECT_FALSE(isShown(panel, "tep2.lock"));
    // A tap on the locked tab gives a tip, and NobilityView must stay on screen.
    tap(panel, "tep1");
    EXPECT_EQ(tips(), Strings{"39级开启"});
    EXPECT_TRUE(isShown(panel, "page.NobilityView"));
    tap(panel, "tep2");
    EXPECT_TRUE(isShown(panel, "page.FameUpTab"));
    EXPECT_FALSE(isShown(panel, "page.NobilityView"));
}

TEST_F(LordPanelTest, FameLevelNeedsFameAndLordLevel) {
    const struct {
        int lordLevel, fame;
        const char* tip;  // empty: the request is sent
    } cases[] = {{22, 80, "名望值和君主等级不足"}, {30, 80, "名望值不足"}, {22, 100, "君主等级不足"}, {30, 100, ""}};
    // At fame level 1, 80 fame is too little and 100 is enough; lord level 22 is too low and 30 is
    // enough. The four rows combine these.
    for (const auto& one : cases) {
        SCOPED_TRACE(one.tip);
        tellFame(one.lordLevel, one.fame, 1);
        Node& page = open(2).need("page.FameUpTab");
        tap(page, "weiwang.jinsheng.jinshengbutton");
        if (*one.tip) {
            EXPECT_EQ(tips(), Strings{one.tip});
            EXPECT_NOTHING_SENT();
        } else {
            EXPECT_SENT("msgc10215", "");
        }
        wait(3);
    }
    // The page is still open from the last case and shows the level after the new one: 2 + 1 = 3.
    reply<msg::msgs10215>("level: 2");
    Node& page = scene().need("LordPanel.page.FameUpTab");
    EXPECT_EQ(textOf(page, "weiwang.before2.weiwang.text"), "3");
    tellFame(99, 9000, 20);
    EXPECT_TRUE(isShown(open(2), "page.FameUpTab.manji"));
}
