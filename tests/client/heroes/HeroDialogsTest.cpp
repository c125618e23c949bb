/*
 * Plays the player's taps and drags in the dialogs for attribute points, hero resets and deputies,
 * and checks the texts they show and the requests they send. A test gives the player his heroes
 * with own(), opens a dialog through open(), acts on it, compares the request with EXPECT_SENT and
 * then feeds in the server's answer with reply(). What the player plans lives in the dialog until
 * a reply confirms it, so most tests look at the dialog both before and after the reply.
 */
#include "Deputies/LegionSelectPanel.h"
#include "Growth/AllotAttrPointPanel.h"
#include "Growth/ResetPanel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroPanel.h"
#include "Item/ItemNode.h"
#include "platform/Widgets.h"
#include "proto/Copy.pb.h"
#include "proto/Match.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class HeroDialogsTest : public HeroTest {
protected:
    static std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
    template <class D>
    D& open(typename D::Args args) {
        // The pause gives the dialog time to finish opening. clearSent() then drops whatever own()
        // or the opening itself has sent, so that the next EXPECT_SENT meets the request of the
        // test.
        auto& dialog = scene().openDialog<D>(std::move(args));
        wait(1);
        clearSent();
        return dialog;
    }
    // Returns the points that the player plans for the four attributes.
    std::string planned(const Node& panel) {
        // The four texts are joined without a separator, because each begins with its sign: 6, 0,
        // 3 and 3 points give "+6.0+0.0+3.0+3.0".
        std::string all;
        for (int row = 1; row <= 4; ++row) all += textOf(panel, "item" + std::to_string(row) + ".num");
        return all;
    }
    // Drags a slider; `from` and `to` are shares of its width.
    void slide(Node& panel, int row, float from, float to) {
        // A share of 0 is the left edge of the slider and 1 the right edge. Both ends of the drag
        // lie at half its height.
        const Rect box = panel.need("item" + std::to_string(row) + ".slider").worldBox();
        drag({box.x + box.width * from, box.getCenterXY().y}, {box.x + box.width * to, box.getCenterXY().y});
    }
};

}  // namespace

TEST_F(HeroDialogsTest, PlannedPointsFollowSliders) {
    // Each level above 50 gives four points, so level 53 gives 3 * 4 = 12.
    own(card(kGuanYu, "quality: 7 level: 53") + "point_reset_times: 1");  // the hero has 12 points
    auto& panel = open<AllotAttrPointPanel>({.heroId = kGuanYu});
    tap(panel, "recommend");
    EXPECT_EQ(planned(panel), "+6.0+0.0+3.0+3.0");
    EXPECT_EQ(textOf(panel, "num"), "0");
    // A slider stops at the number of points that the other rows leave, even after a quick drag.
    tap(panel, "item1.jianlight");
    // The tap has given one point back, so the rows hold 5 + 0 + 3 + 3 = 11 of the 12 points. The
    // drag asks for all 12 and gets 1. The handle must return to 1/12, because the scale of each
    // slider covers all 12 points.
    slide(panel, 2, 0, 1);
    EXPECT_EQ(planned(panel), "+5.0+1.0+3.0+3.0");
    EXPECT_NEAR(panel.need<Slider>("item2.slider").getValue(), 1 / 12.f, 1e-4);
    tap(panel, "sure");
    EXPECT_SENT("msgc10408", "card_id: " + uid(kGuanYu) + " point_list: 5 point_list: 1 point_list: 3 point_list: 3");
    reply<msg::msgs10408>(card(kGuanYu, "point_list: 5 point_list: 1 point_list: 3 point_list: 3", "card"));
    EXPECT_EQ(tips(), (Strings{"配点成功"}));
    // The confirmed points belong to the hero now. If the plan kept them, they would count twice.
    EXPECT_EQ(planned(panel), "+0.0+0.0+0.0+0.0");
    EXPECT_EQ(textOf(panel, "num2"), "12");
    // point_reset_times: 1 is a free reset, so the request goes out without a confirmation.
    // Afterwards all 12 points are free again and the next reset has a price.
    tap(panel, "wash");
    EXPECT_SENT("msgc10409", "card_id: " + uid(kGuanYu));
    reply<msg::msgs10409>(card(kGuanYu, "", "card"));
    EXPECT_EQ(textOf(panel, "num"), "12");
    EXPECT_EQ(textOf(panel, "price"), "20");
}

// The fourth star gives the hero a percentage of his physical attack, which the points raise.
TEST_F(HeroDialogsTest, PlannedPointsShowFinalAttributes) {
    own(card(kGuanYu, "quality: 7 level: 100 starLv: 25"));
    auto& panel = open<AllotAttrPointPanel>({.heroId = kGuanYu});
    const auto figures = [&] {
        Strings all;
        for (const char* figure : {"num8", "num3", "num4", "num5", "num7"}) all.push_back(textOf(panel, figure));
        return all;
    };
    const Strings before = figures();
    tap(panel, "recommend");
    const Strings promised = figures();
    // Without this check the test would also pass if neither the plan nor the reply changed the
    // figures.
    EXPECT_NE(promised, before);
    tap(panel, "sure");
    // Level 100 gives 50 * 4 = 200 points, which the recommendation splits into 100, 0, 50 and 50.
    // The reply makes them real, and the figures of the grown hero must equal those computed from
    // the plan.
    reply<msg::msgs10408>(
        card(kGuanYu, "quality: 7 level: 100 starLv: 25 point_list: 100 point_list: 0 point_list: 50 point_list: 50",
             "card"));
    EXPECT_EQ(figures(), promised);
}

TEST_F(HeroDialogsTest, PlannedPointsSurviveUpdateOfHero) {
    own(card(kGuanYu, "quality: 7 level: 53"));
    auto& panel = open<AllotAttrPointPanel>({.heroId = kGuanYu});
    tap(panel, "item1.addlight");
    // Another change of the hero, such as an awakening.
    heroes().notifyObservers(&HeroObserver::onAddAttrPoint, kGuanYu);
    // The notification doesn't answer a request of this panel, so it must neither show the tip for
    // success nor clear the plan.
    EXPECT_TRUE(tips().empty());
    EXPECT_EQ(planned(panel), "+1.0+0.0+0.0+0.0");
}

TEST_F(HeroDialogsTest, HeroResetIsRefusedWithDeputiesOrEquipment) {
    // Item 1 is a stack of two reset cards, item 2 the piece that kZhaoYun wears. The bag comes
    // first, so that the piece is known when the hero's data names it.
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 123 num: 2 } bag_item_list { id: 2 type_id: 30001 num: 1 }");
    own(card(kGuanYu, "quality: 7 level: 9 starLv: 3 deputy_pos: 1 deputy_id: " + uid(kGuanPing)) + card(kGuanPing) +
        card(kZhaoYun, "quality: 6 level: 9 equips_pos: 1 equips_id: 2") + card(kZhangFei, "quality: 7 level: 9"));
    const std::pair<int, const char*> refusals[] = {{kGuanYu, "请先卸下副将在进行重置"},
                                                    {kZhaoYun, "请先卸下装备再进行重置"}};
    for (const auto& [id, text] : refusals) {
        auto& panel = open<ResetPanel>({.heroId = id});
        tap(panel, "confirm");
        EXPECT_EQ(tips(), (Strings{text}));
        EXPECT_NOTHING_SENT();
        // tips() must contain exactly one text in each round, so the rounds are kept apart in
        // time.
        wait(2);
    }
    auto& panel = open<ResetPanel>({.heroId = kZhangFei});
    EXPECT_EQ(textOf(panel, "price"), "1/2");
    tap(panel, "confirm");  // with a reset card there is no confirmation
    EXPECT_SENT("msgc10416", "card_id: " + uid(kZhangFei));
    reply<msg::msgs10416>("card_id: " + uid(kZhangFei));
    wait(1);
    EXPECT_EQ(scene().getDialog<ResetPanel>(), nullptr);
}

// The player has no diamonds. He opens the confirmation before midnight and answers it after midnight, when he has a
// free reset again.
TEST_F(HeroDialogsTest, ConfirmationUsesFreeResetOfNewDay) {
    const std::string hero =
        card(kGuanYu, "quality: 7 level: 53 point_list: 1 point_list: 0 point_list: 0 point_list: 0");
    const auto answerTomorrow = [&](Dialog& panel, const char* button) {
        tap(panel, button);
        wait(1);
        EXPECT_NOTHING_SENT();
        // The new data arrives while the confirmation is open. The answer must therefore look at
        // the free resets again instead of using the price from the time of the question.
        own(hero + "point_reset_times: 1 card_reset_times: 1");
        clearSent();
        tap(needDialog("CostConfirmPanel"), "ok");
    };
    own(hero);
    auto& points = open<AllotAttrPointPanel>({.heroId = kGuanYu});
    EXPECT_TRUE(isShown(points, "price"));
    answerTomorrow(points, "wash");
    EXPECT_FALSE(isShown(points, "price"));
    EXPECT_SENT("msgc10409", "card_id: " + uid(kGuanYu));
    reply<msg::msgs10409>(card(kGuanYu, "", "card"));
    // The hero goes back to the state without free resets, so that the second dialog also starts
    // with a price.
    own(hero);
    auto& panel = open<ResetPanel>({.heroId = kGuanYu});
    answerTomorrow(panel, "confirm");
    EXPECT_SENT("msgc10416", "card_id: " + uid(kGuanYu));
}

TEST_F(HeroDialogsTest, HeroIconShowsRaisedQuality) {
    own(card(kGuanPing, "quality: 7"));
    const auto cell = create<ItemNode>(kGuanPing);
    const int ofHisKind = cell->getQuality();
    // If both qualities were equal, the checks below couldn't tell them apart.
    ASSERT_NE(ofHisKind, 7);
    showHeroItem(*cell, hero(kGuanPing));
    EXPECT_EQ(cell->getQuality(), 7);
    // A cell that is initialised again must not keep the quality of the hero it showed before.
    cell->initItem(kGuanPing);
    EXPECT_EQ(cell->getQuality(), ofHisKind);
}

TEST_F(HeroDialogsTest, DeputyCanBeChosenAndRemoved) {
    setLord(30);
    push<msg::msgs11200>("rank_level: 12");
    std::string others;
    // These five and kGuanYu are the six strongest heroes, which leaves kGuanPing outside. Level
    // 20 puts kCaoCao ahead of the other four, so he is in the second row of the chooser.
    for (const int heroId : {kZhaoYun, kCaoCao, kLuBu, kDiaoChan, kLiuBei})
        others += card(heroId, "quality: 6 level: " + std::to_string(heroId == kCaoCao ? 20 : 10));
    own(card(kGuanYu, "quality: 7 starLv: 4") + others + card(kGuanPing, "quality: 4"));
    auto& panel = open<HeroPanel>({.heroId = kGuanYu, .tab = "legion"});
    const std::string tab = "LegionTabNode.";
    EXPECT_TRUE(isShown(panel, tab + "lock1"));
    tap(panel, tab + "need1");
    EXPECT_EQ(scene().getDialog<LegionSelectPanel>(), nullptr);
    reply<msg::msgs10402>(card(kGuanYu, "quality: 7 starLv: 5", "card"));
    EXPECT_FALSE(isShown(panel, tab + "lock1"));  // the new star has opened the position
    wait(2);
    // The new star has opened a dialog of its own, which has to go before the test continues on
    // the hero page.
    needDialog("UpgradeStarPanel").close();
    wait(1);
    clearSent();

    tap(panel, tab + "need1");
    wait(1);
    auto* chooser = scene().getDialog<LegionSelectPanel>();
    ASSERT_NE(chooser, nullptr);
    tap(*chooser, "ScrollView.updateItem1");  // 关平 comes first, because he isn't one of the six strongest heroes
    EXPECT_SENT("msgc10405", "id: " + uid(kGuanYu) + " pos: 1 card_id: " + uid(kGuanPing));
    wait(1);
    reply<msg::msgs10405>(card(kGuanYu, "deputy_pos: 1 deputy_id: " + uid(kGuanPing), "card"));
    EXPECT_EQ(textOf(panel, tab + "legion1.legion1"), "关平");
    tap(panel, tab + "need1.LegionItemView.close");
    // The same message removes a deputy: card_id 0 empties the position.
    EXPECT_SENT("msgc10405", "id: " + uid(kGuanYu) + " pos: 1 card_id: 0");
    reply<msg::msgs10405>(card(kGuanYu, "", "card"));

    // Heroes who are among the six strongest come last in the list, and need a confirmation.
    tap(panel, tab + "need1");
    wait(1);
    tap(needDialog<LegionSelectPanel>(), "ScrollView.updateItem2");
    wait(1);
    EXPECT_NOTHING_SENT();
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc10405", "id: " + uid(kGuanYu) + " pos: 1 card_id: " + uid(kCaoCao));
}

TEST_F(HeroDialogsTest, HeroInLineUpBecomesDeputyAfterConfirmation) {
    own(card(kGuanYu, "quality: 7 starLv: 5") + card(kZhaoYun, "quality: 6") +
        card(kHuangZhong, "quality: 5 deputy_pos: 1 deputy_id: " + uid(kGuanPing)) + card(kGuanPing));
    // Both heroes are in the line-up, but kHuangZhong has a deputy himself and so can't become
    // one.
    push<msg::msgs10702>("card_list: " + uid(kZhaoYun) + " card_list: " + uid(kHuangZhong));
    auto& chooser = open<LegionSelectPanel>({.heroId = kGuanYu, .pos = 1});
    const auto recommended = [&](int heroId) -> Node& {
        const auto& legion = hero(kGuanYu).getConfig().legion;
        // The children of "recommend" are taken to be in the order of the legion in the hero's
        // table row.
        const auto place = std::ranges::find(legion, heroId) - legion.begin();
        return *chooser.need("recommend").getChildren().at(static_cast<size_t>(place));
    };
    // If a hero can't be a deputy, the dialog doesn't ask whether he should leave the line-up.
    tap(recommended(kHuangZhong));
    EXPECT_EQ(scene().getDialog("ConfirmPanel"), nullptr);
    tap(recommended(kZhaoYun));
    wait(1);
    tap(needDialog("ConfirmPanel"), "ok");
    // The line-up has to change first. Only the nine characters of the message name are compared
    // here. The request for the deputy follows once the reply has left kZhaoYun out of the
    // line-up.
    EXPECT_EQ(nextSent().substr(0, 9), "msgc10702");
    reply<msg::msgs10702>("card_list: " + uid(kHuangZhong));
    EXPECT_SENT("msgc10405", "id: " + uid(kGuanYu) + " pos: 1 card_id: " + uid(kZhaoYun));
}
