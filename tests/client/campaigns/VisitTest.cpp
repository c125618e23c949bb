/*
 * Tests the panel where the player visits the heroes of a passed chapter. A tap on the button
 * sends the request and starts a highlight that moves over the cards; the server's reply names the
 * hero, and the highlight has to end on him. The tests set the earlier visits by a push, open the
 * panel, and check the price question, the request, the marks on the cards and the state after a
 * refusal.
 */
#include "Campaign/StageVisitHeroPanel.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "support/StageTest.h"

namespace {

// A passed chapter with three heroes to visit. The first visit is free.
class VisitTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        // Ten stages make one chapter; tests that need two or three chapters set 20 or 30.
        setStages(std::vector(10, 1));
        push<msg::msgs10201>("type: 10 value: 500");
    }
    StageVisitHeroPanel& open() { return scene().openDialog<StageVisitHeroPanel>({.chapterId = 1}); }
    // Returns the card that is highlighted.
    std::string lit(const Node& panel) {
        // Joins the names, so two highlighted cards at once would match no single hero, and none
        // gives an empty text.
        std::string cards;
        for (const char* card : {"hero1", "hero2", "hero3"}) {
            if (isShown(panel, std::string("PageView.") + card + ".selected")) cards += card;
        }
        return cards;
    }
};

}  // namespace

// The position of a hero who was visited before (0: none), and of the hero whom the player gets now.
class VisitRunTest : public VisitTest, public testing::WithParamInterface<std::pair<int, int>> {};
// The pairs cover the first and the last card without an earlier visit, then a gap in the middle,
// where the highlight has to pass over hero 2, and a missing first card.
INSTANTIATE_TEST_SUITE_P(, VisitRunTest,
                         testing::Values(std::pair(0, 1), std::pair(0, 3), std::pair(2, 1), std::pair(2, 3),
                                         std::pair(1, 2)));

TEST_P(VisitRunTest, HighlightEndsOnHeroWhoJoins) {
    const auto [visited, won] = GetParam();
    if (visited)
        push<msg::msgs10700>("cardvisit_list { copy_id: 1 times: 1 visit_index_list: " + std::to_string(visited) +
                             " }");
    StageVisitHeroPanel& panel = open();
    tap(panel, "visitbutton");
    if (visited) tap(needDialog("CostConfirmPanel"), "ok");  // only the first visit is free
    // The reply is still due, so the second tap below falls into the running visit.
    wait(0.7f);
    tap(panel, "visitbutton");  // a second tap during the visit sends nothing
    EXPECT_SENT("msgc10705", "copy_id: 1");
    EXPECT_NOTHING_SENT();
    // The reply counts the visits including this one: 2 if a hero was visited before, otherwise 1.
    reply<msg::msgs10705>("copy_id: 1 card_id: 10063 card_index: " + std::to_string(won) +
                          " time: " + std::to_string(visited ? 2 : 1));
    const std::string hero = "hero" + std::to_string(won);
    std::string last;
    // Gives the highlight up to 80 steps of 0.1 seconds, about 8 seconds, to come to rest. The lit
    // card is read before each step, so at the end it is the last one seen before the hero got his
    // mark.
    for (int i = 0; i < 80 && !isShown(panel, "PageView." + hero + ".yizhaomu"); ++i) {
        last = lit(panel);
        wait(0.1f);
    }
    EXPECT_EQ(last, hero);
}

TEST_F(VisitTest, HeroCardOpensDetailsExceptDuringVisit) {
    StageVisitHeroPanel& panel = open();
    wait(1);
    tap(panel, "PageView.hero2");
    Dialog* hero = scene().getDialog("RecruitHeroPanel");
    ASSERT_NE(hero, nullptr);
    EXPECT_NE(textOf(*hero, "info.skillname"), "");
    hero->close();
    // Lets the closed dialog disappear, so the check at the end can't find the old one.
    wait(1);
    tap(panel, "visitbutton");
    // The request has no reply yet, so the visit is still running and the card doesn't react.
    tap(panel, "PageView.hero2");
    EXPECT_EQ(scene().getDialog("RecruitHeroPanel"), nullptr);
}

TEST_F(VisitTest, ButtonWorksAgainAfterRefusedVisit) {
    StageVisitHeroPanel& panel = open();
    tap(panel, "visitbutton");
    EXPECT_SENT("msgc10705", "copy_id: 1");
    // A refusal has to end the visit as a reply with a hero does: the highlight goes and the
    // button works again.
    reply<msg::msgs10705>("err_code: 10713");
    EXPECT_EQ(lit(panel), "");
    tap(panel, "visitbutton");
    EXPECT_SENT("msgc10705", "copy_id: 1");
    // The second visit has no reply when the panel closes. A card shown afterwards must still
    // count as unfinished right after its start.
    panel.close();
    wait(1);
    scene().showCard({{kLuBu, false}});
    EXPECT_FALSE(scene().isShowHeroCardFinish());
}

TEST_F(VisitTest, ArrowHasRedDotForFreeVisits) {
    setStages(std::vector(30, 1));
    push<msg::msgs10700>("cardvisit_list { copy_id: 3 times: 1 visit_index_list: 1 }");
    StageVisitHeroPanel& panel = open();
    wait(1);
    // The page shown first has no free visit left, as the button tells. The dot on the left arrow
    // points to a page that has one.
    EXPECT_EQ(panel.need<Button>("visitbutton").getString(), "拜访");
    EXPECT_TRUE(hasRedDot(panel.need("left")));
    EXPECT_FALSE(hasRedDot(panel.need("right")));
    tap(panel, "left");
    wait(1);
    EXPECT_EQ(panel.need<Button>("visitbutton").getString(), "免费拜访");
    // The free visit is now on the open page itself, so no arrow needs a dot.
    EXPECT_FALSE(hasRedDot(panel.need("left")) || hasRedDot(panel.need("right")));
}

TEST_F(VisitTest, NeighbouringPagesShowTheirHeroesBeforePlayerTurns) {
    setStages(std::vector(20, 1));
    push<msg::msgs10700>("cardvisit_list { copy_id: 1 times: 2 visit_index_list: [1, 2] }");
    StageVisitHeroPanel& panel = open();
    // The page view keeps its pages under its first child, in the order of the chapters.
    const auto& pages = panel.need("PageView").getChildren().front()->getChildren();
    std::string visited;
    for (const auto& page : pages) {
        for (const char* hero : {"hero1", "hero2", "hero3"})
            visited += isShown(*page, std::string(hero) + ".yizhaomu") ? "x" : "-";
        visited += " ";
    }
    // One group for each page, x for a hero already visited. The second group shows that the next
    // page is filled before the player turns to it.
    EXPECT_EQ(visited, "xx- --- ");
}

TEST_F(VisitTest, PaidVisitAsksOncePerPrice) {
    // The first round asks, and the player ticks not to be asked again. The second has the same
    // number of visits and price, so it sends at once. The third has one visit more, and the new
    // price is asked again.
    const std::pair<const char*, bool> visits[] = {{"times: 1 visit_index_list: 1", true},
                                                   {"times: 1 visit_index_list: 1", false},
                                                   {"times: 2 visit_index_list: [1, 2]", true}};
    for (const auto& [visited, asks] : visits) {
        push<msg::msgs10700>("cardvisit_list { copy_id: 1 " + std::string(visited) + " }");
        StageVisitHeroPanel& panel = open();
        tap(panel, "visitbutton");
        wait(0.5f);
        if (asks) {
            EXPECT_NOTHING_SENT();
            tap(needDialog("CostConfirmPanel"), "prices.notips");
            tap(needDialog("CostConfirmPanel"), "ok");
        }
        EXPECT_SENT("msgc10705", "copy_id: 1");
        // The refusal ends the visit without a hero, so the next round starts from the count that
        // its own push sets.
        reply<msg::msgs10705>("err_code: 10713");
        panel.close();
        wait(1);
    }
}

// Only one hero is left, so the highlight doesn't move. A second tap still sends nothing.
TEST_F(VisitTest, LastVisitSendsOnlyOneRequest) {
    push<msg::msgs10700>("cardvisit_list { copy_id: 1 times: 2 visit_index_list: 1 visit_index_list: 2 }");
    StageVisitHeroPanel& panel = open();
    tap(panel, "visitbutton");
    tap(needDialog("CostConfirmPanel"), "ok");
    wait(0.5f);
    tap(panel, "visitbutton");
    EXPECT_SENT("msgc10705", "copy_id: 1");
    EXPECT_NOTHING_SENT();
    reply<msg::msgs10705>("copy_id: 1 card_id: 10107 card_index: 3 time: 3");
    // Checked without a wait: with one hero left there is no run of the highlight to wait for.
    EXPECT_TRUE(isShown(panel, "PageView.hero3.yizhaomu"));
    EXPECT_EQ(textOf(panel, "condition"), "该章节猛将已全部拜访");
}
