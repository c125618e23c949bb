/*
 * Plays the server's side of recruiting and checks what the manager, its observers, the dialogs
 * and the red dots make of it. A typical test requests a draw, pushes the new hero and then sends
 * the reply, in this order, because a hero who arrives during a pending draw is treated
 * differently from one who arrives at another time. A watcher writes the manager's callbacks down
 * as text, which heard() returns and clears. Other tests open the view or show a hero card
 * directly and check timing, ignored clicks and the layout of the cards.
 */
#include "Recruit/RecruitManager.h"
#include "Recruit/RecruitPanel.h"
#include "Recruit/RecruitView.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "proto/Recruit.pb.h"
#include "shared/heroes/RecruitTables.h"
#include "support/HeroTest.h"
#include "support/OwnFiles.h"

namespace {

using Strings = std::vector<std::string>;

class RecruitTest : public HeroTest {
protected:
    // Turns each callback into one line of text, so that content and order can be compared in a
    // single check. A draw of type 2 with a new and an owned hero becomes "2: 10005 new 10001
    // owned".
    struct Watcher final : RecruitObserver {
        Strings heard;
        void onRecruitCard(const std::vector<HeroCard>& cards, ExtractType type) override {
            std::string text = std::to_string(static_cast<int>(type)) + ":";
            for (const HeroCard& card : cards)
                text += " " + std::to_string(card.heroId) + (card.isGot ? " owned" : " new");
            heard.push_back(text);
        }
        void onRecruitCDUpdate(int64_t left) override { heard.push_back("in " + std::to_string(left)); }
        void onGetBoxReward() override { heard.push_back("boxes"); }
    };
    void SetUp() override {
        HeroTest::SetUp();
        recruit().addObserver(watcher);
    }
    void TearDown() override {
        // The watcher is a member of the fixture, while the manager is a global instance, so it
        // has to be taken off before the fixture is destroyed.
        recruit().removeObserver(watcher);
        HeroTest::TearDown();
    }
    RecruitManager& recruit() { return RecruitManager::instance(); }
    // Empties the record, so each call returns what has come since the last one.
    Strings heard() { return std::exchange(watcher.heard, {}); }
    Watcher watcher;
};

// The effects have no events.
class QuietRecruitTest : public RecruitTest {
protected:
    // The constructor runs before SetUp, so the files exist before the base fixture is set up.
    // Both animations have a duration but no event that could trigger a next step.
    QuietRecruitTest() {
        m_files.write("figures/ChouKa1_1.json", R"({"actions": {"animation": {"time": 0.7}}})");
        m_files.write("figures/ChouKa01.json", R"({"actions": {"animation2": {"time": 1.1}}})");
    }

private:
    OwnFiles m_files;
};

// Takes a node for a card if it has a child named "pieces" and stores the box of that parent. The
// boxes are copies, so they must be collected again after the layout changes.
void findCards(const Node& node, std::vector<Rect>& cards) {
    for (const auto& child : node.getChildren()) {
        if (child->getName() == "pieces") cards.push_back(node.worldBox());
        findCards(*child, cards);
    }
}

}  // namespace

TEST_F(RecruitTest, HeroDrawnTwiceIsNewOnlyOnce) {
    own(card(kGuanYu));
    clearSent();
    recruit().onRecruitCommonRequest(1, ExtractType::kMultiCommon);
    EXPECT_SENT("msgc11801", "country_id: 1 type: 2");
    push<msg::msgs10407>(card(kZhaoYun));  // the push with the new hero arrives before the reply
    // While the draw is pending, the pushed hero doesn't get a card display of his own.
    EXPECT_TRUE(scene().isShowHeroCardFinish());
    reply<msg::msgs11801>(
        "card_list { type: 2 card_id: 10005 card_id: 10001 } card_list { type: 2 card_id: 10005 } "
        "favours: 7");
    // At the time of the reply hero 10005 is already owned because of the push, so ownership at
    // that moment can't decide what is new. His first card counts as new and his second, in the
    // other list, as owned; 10001 was owned before the draw.
    EXPECT_EQ(heard(), (Strings{"2: 10005 new 10001 owned 10005 owned"}));
    EXPECT_EQ(tips(), (Strings{"天运值+7"}));
}

TEST_F(RecruitTest, HeroCardsAppearAgainAfterRefusedDraw) {
    clearSent();
    recruit().onRecruitSpecialRequest(1, ExtractType::kSingleSpecial);
    // The refusal must end the pending draw. Otherwise the hero pushed below would be held back
    // like one who belongs to a draw, and his card would stay hidden.
    reply<msg::msgs11802>("err_code: 10601");
    EXPECT_EQ(heard(), Strings());
    push<msg::msgs10407>(card(kZhaoYun));
    EXPECT_FALSE(scene().isShowHeroCardFinish());
}

TEST_F(RecruitTest, FreeDrawCountsDownAndBoxesFollowScore) {
    const int64_t now = GamePlayer::instance().getServerTime();
    // With a score of 12 and box 1 taken, box 2 can still be opened, and box 3 is the next goal.
    // Once the reply lists box 2 as taken too, no reward is left.
    push<msg::msgs11800>("buy_time: 2 refresh_interval: " + std::to_string(now + 2) +
                         " jifen: 12 jifen_reward_list: 1");
    EXPECT_EQ(recruit().getLeftTime(), 2);
    EXPECT_TRUE(recruit().getIsCanReward());
    EXPECT_EQ(recruit().getMinBoxStarLv(), RecruitBoxConfig::find(3)->integral);
    // Longer than the 2 s of the countdown, so its last callback has to report 0.
    wait(4);
    EXPECT_EQ(heard().back(), "in 0");
    EXPECT_EQ(recruit().getLeftTime(), 0);
    reply<msg::msgs11804>("id: 2 jifen_reward_list: 1 jifen_reward_list: 2");
    EXPECT_FALSE(recruit().getIsCanReward());
    EXPECT_EQ(recruit().getRecruitCost(ExtractType::kMultiSpecial).count, RecruitPriceConfig::find(4)->price.second);
}

TEST_F(RecruitTest, RecruitPanelMarksAffordableDrawAndOpenBox) {
    RedDotManager::instance().initRedDots();
    auto& panel = scene().openDialog<RecruitPanel>();
    const auto dots = [&] {
        // The dots are read after a frame, so that they reflect the messages pushed before.
        frame();
        return std::pair(hasRedDot(panel.need("recruit1")), hasRedDot(panel.need("free")));
    };
    // The next free draw stays 100 s away in both checks, so it can't be the cause of a dot.
    const std::string later = std::to_string(GamePlayer::instance().getServerTime() + 100);
    push<msg::msgs11800>("refresh_interval: " + later);
    EXPECT_EQ(dots(), std::pair(false, false));
    push<msg::msgs10601>("bag_item_list { id: 5 type_id: 116 num: 100 }");
    push<msg::msgs11800>("jifen: 5 refresh_interval: " + later);  // a reward box can be opened
    EXPECT_EQ(dots(), std::pair(true, true));
}

TEST_F(RecruitTest, FullFortuneCardReopensCountryChoice) {
    push<msg::msgs11800>("favours: 500");
    auto& panel = scene().openDialog<RecruitPanel>();
    wait(1);
    // The first pass closes the dialog that opened together with the panel, the second one the
    // dialog that the tap on "favours" opened.
    for (int i = 0; i < 2; ++i) {
        tap(needDialog("SelectFavourCardPanel"), "close");
        wait(0.5f);
        tap(panel, "favours");
    }
}

// In a narrow window, the card pack's red button lies where 免费一次 was.
TEST_F(RecruitTest, CardPackThatOpensWithPanelIgnoresClickForPanel) {
    push<msg::msgs11800>("favours: 500");
    tapAt({5, 5});
    scene().openDialog<RecruitPanel>();
    wait(1);
    const Vec button = needDialog("SelectFavourCardPanel").need("surebutton").worldBox().getCenterXY();
    // One second after opening, a click on the button is still ignored; after another second it
    // counts.
    EXPECT_TRUE(Application::instance().input().isIgnored(scene(), button));
    wait(1);
    EXPECT_FALSE(Application::instance().input().isIgnored(scene(), button));
}

TEST_F(RecruitTest, CountriesOpenByLevelDayOrHeroes) {
    setLord(1);
    EXPECT_TRUE(RecruitManager::isCountryOpen(1));
    EXPECT_FALSE(RecruitManager::isCountryOpen(0));
    // The second country needs 25 heroes of the first one.
    setLord(99);
    // The role is created just now and the level is one below 100, so neither days nor level can
    // open the second country here.
    GamePlayer::instance().setRoleCreateTime(GamePlayer::instance().getServerTime());
    std::string cards;
    int owned = 0;
    for (const HeroConfig& row : HeroConfig::rows()) {
        // Collects the first 23 heroes of country 1 without a check. With the 24th the second
        // country must still be closed, with the 25th it must be open; the remaining rows are
        // skipped.
        if (row.country != 1 || owned == 25) continue;
        cards += card(row.id);
        if (++owned < 24) continue;
        own(cards);
        EXPECT_EQ(RecruitManager::isCountryOpen(2), owned == 25) << owned;
    }
    EXPECT_FALSE(RecruitManager::isCountryOpen(3));
    // One more level opens country 4, though no hero of the countries between was added.
    setLord(100);
    EXPECT_TRUE(RecruitManager::isCountryOpen(4));
}

TEST_F(RecruitTest, PowerChangeIsShownAfterRecruitedCards) {
    own(card(kGuanYu));
    scene().setType(SceneType::kHomeScene);
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 116 num: 100 }");
    auto& panel = scene().openDialog<RecruitPanel>();
    wait(1);
    clearSent();
    tap(panel, "recruit1");
    EXPECT_SENT("msgc11801", "country_id: 1 type: 1");
    // The stronger team is known before the reply shows the cards, so the power effect has to
    // wait. After 3 s the view is still open without the effect; after 5.5 s the view is gone and
    // the effect is there.
    push<msg::msgs10407>(card(kZhaoYun, "level: 9"));
    push<msg::msgs10420>();
    reply<msg::msgs11801>("card_list { type: 1 card_id: 10005 }");
    wait(3);
    EXPECT_NE(scene().getDialog("RecruitView"), nullptr);
    EXPECT_EQ(scene().find("SaintPowerUpEffectView"), nullptr);
    wait(2.5f);
    EXPECT_EQ(scene().getDialog("RecruitView"), nullptr);
    EXPECT_NE(scene().find("SaintPowerUpEffectView"), nullptr);
}

TEST_F(RecruitTest, ClickAtEndOfCardsDoesNotDrawAgain) {
    scene().setType(SceneType::kHomeScene);
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 116 num: 1000 }");
    auto& panel = scene().openDialog<RecruitPanel>();
    wait(1);
    tap(panel, "recruit1");
    push<msg::msgs10407>(card(kZhaoYun));
    reply<msg::msgs11801>("card_list { type: 1 card_id: 10005 }");
    ASSERT_NE(scene().getDialog("RecruitView"), nullptr);
    clearSent();
    // Clicks where the draw button was tapped until the view closes. The limit of 10 s ends the
    // loop if the view stays open.
    for (float passed = 0; scene().getDialog("RecruitView") && passed < 10; passed += 0.2f) {
        clickAgain();
        wait(0.2f);
    }
    // A click right after the view has closed was still meant for the cards and must not pay for
    // another draw. After 1.5 s the same click draws again.
    clickAgain();
    EXPECT_NOTHING_SENT();
    wait(1.5f);
    clickAgain();
    EXPECT_SENT("msgc11801", "country_id: 1 type: 1");
}

TEST_F(RecruitTest, TouchShortensDisplayOfNewHeroCard) {
    scene().showCard({{kGuanYu, false}});
    wait(0.2f);
    tapAt({100, 100});
    // The card has to be gone 0.8 s after it appeared, 0.6 s after the touch.
    wait(0.6f);
    EXPECT_TRUE(scene().isShowHeroCardFinish());
}

TEST_F(RecruitTest, ButtonWaitsOnlyIfHeroCardHasClosedByItself) {
    auto& button = scene().add(std::make_shared<Button>("使用"));
    button.setPosition(400, 300);
    for (const bool isClosedByClick : {true, false}) {
        scene().showCard({{kGuanYu, false}});
        wait(0.5f);
        if (isClosedByClick) tapAt({100, 100});
        while (!scene().isShowHeroCardFinish()) frame();
        // If the card closes by itself, a click meant for it could hit the button below, so clicks
        // there are ignored for a while. If the player closed it with a click, the button reacts
        // at once.
        EXPECT_EQ(Application::instance().input().isIgnored(scene(), {400, 300}), !isClosedByClick);
        // Lets the time of ignored clicks pass before the next round.
        wait(2);
    }
}

TEST_F(QuietRecruitTest, CardsAppearEvenIfEffectsHaveNoEvents) {
    own(card(kGuanYu));
    auto& view = scene().openDialog<RecruitView>({});
    view.showExtractEffect(std::vector<HeroCard>(10, {kGuanYu, true}), ExtractType::kMultiCommon);
    wait(2);
    std::vector<Rect> cards;
    findCards(view, cards);
    // A view that waited for an event of the effect to add its cards would show none.
    EXPECT_EQ(cards.size(), 10u);
}

TEST_F(RecruitTest, CardsStayInMiddleWhenWindowChanges) {
    own(card(kGuanYu));
    auto& view = scene().openDialog<RecruitView>({});
    view.showExtractEffect(std::vector<HeroCard>(10, {kGuanYu, true}), ExtractType::kMultiCommon);
    wait(3);
    // A narrow and a flat window come first, then a size of 1280 by 720.
    for (const auto& [width, height] : {std::pair(600, 720), std::pair(1400, 500), std::pair(1280, 720)}) {
        SCOPED_TRACE(width);
        Application::instance().resize(width, height);
        const Rect screen = Application::instance().visibleRect();
        std::vector<Rect> cards;
        findCards(view, cards);
        // Without cards, left would stay at the screen width and right at 0, and both checks below
        // would pass.
        ASSERT_EQ(cards.size(), 10u);
        float left = screen.width, right = 0;
        for (const Rect& box : cards) left = std::min(left, box.x), right = std::max(right, box.getMaxX());
        EXPECT_GE(left, 0);
        // The free space on both sides must be equal: on a screen 1280 wide, cards from 100 to
        // 1180 leave 100 each.
        EXPECT_NEAR(left, screen.width - right, 3);
    }
}
