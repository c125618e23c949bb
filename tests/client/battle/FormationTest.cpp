/*
 * Drives the dialog in which the player arranges up to six heroes for a stage, and checks both
 * what it shows and what it sends. The fixture supplies the stages and the current line-up; taps
 * stand for the player, reply and push for the server. A change goes out as msgc10702 with six
 * slots, where 0 marks an empty one. The checks of sent messages sit between the taps, so their
 * order is part of the test. Two further tests look at the advice about better heroes and at a
 * single hero card.
 */
#include "Campaign/EmbattleHeroPanel.h"
#include "Hero/Fighters.h"
#include "LineUp/StageHeroItemView.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "support/StageTest.h"

TEST_F(StageTest, LineUpIsSavedAfterEachChange) {
    setStages({}, {kGuanYu, 0, kLiuBei});
    auto& panel = scene().openDialog<EmbattleHeroPanel>({.stageId = 1});
    const auto hp = [&] { return std::stoll(textOf(panel, "bg3.totalhp")); };
    const auto max = [this](int heroId) { return static_cast<int64_t>(hero(heroId).getAttr(AttrType::kMaxHp)); };
    EXPECT_EQ(hp(), max(kGuanYu) + max(kLiuBei));
    EXPECT_TRUE(panel.need<ScrollView>("FetterScrollView").getItems().empty());
    EXPECT_NOTHING_SENT();

    tap(panel, "bg2.Cardbg2.need");
    wait(1);
    auto* picker = scene().getDialog<StageSelectHeroPanel>();
    ASSERT_NE(picker, nullptr);
    StageHeroItemView* zhangFei = nullptr;
    // The first card leads to its parent, whose children are searched for 张飞. Other kinds of nodes
    // and hidden cards are skipped, and 关羽 must not be offered because he already stands in slot
    // 1.
    for (const auto& node : picker->need("CardScrollView.updateItem1").getParent()->getChildren()) {
        auto* view = dynamic_cast<StageHeroItemView*>(node.get());
        if (!view || !view->isVisible()) continue;
        EXPECT_NE(view->getHeroId(), kGuanYu);
        if (view->getHeroId() == kZhangFei) zhangFei = view;
    }
    ASSERT_NE(zhangFei, nullptr);
    tap(*zhangFei);
    EXPECT_SENT("msgc10702", cardList({kGuanYu, kZhangFei, kLiuBei, 0, 0, 0}));
    // The dialog shows the bond of the three heroes before the server replies, and only once.
    const auto& bonds = panel.need<ScrollView>("FetterScrollView").getItems();
    ASSERT_EQ(bonds.size(), 1u);
    reply<msg::msgs10702>(cardList({kGuanYu, kZhangFei, kLiuBei, 0, 0, 0}));
    EXPECT_NOTHING_SENT();
    wait(1);
    tap(*bonds.front());
    Dialog* explanation = scene().getDialog("HelpTips");
    ASSERT_NE(explanation, nullptr);
    explanation->close();
    wait(1);

    // Without 关羽 the bond is incomplete, so it must vanish, and the total falls to the hit points
    // of the remaining two.
    tap(panel, "bg2.Cardbg1.cancel");
    EXPECT_SENT("msgc10702", cardList({0, kZhangFei, kLiuBei, 0, 0, 0}));
    EXPECT_TRUE(panel.need<ScrollView>("FetterScrollView").getItems().empty());
    EXPECT_EQ(hp(), max(kZhangFei) + max(kLiuBei));
}

TEST_F(StageTest, AutoFillChoosesStrongestHeroesAndBattleButtonStartsFight) {
    setStages({}, {kGuanYu});
    auto& panel = scene().openDialog<EmbattleHeroPanel>({.stageId = 1});
    tap(panel, "Battlebutton");
    auto* question = scene().getDialog("ConfirmPanel");
    ASSERT_NE(question, nullptr);  // asks, because there are fewer than six heroes
    tap(*question, "cancel");
    EXPECT_NOTHING_SENT();
    wait(1);

    // The first six ids of getFighterIds() are expected, in this order.
    std::vector<int> six = getFighterIds();
    six.resize(6);
    EXPECT_TRUE(hasRedDot(panel.need("automaticbutton")));
    tap(panel, "automaticbutton");
    EXPECT_FALSE(hasRedDot(panel.need("automaticbutton")));
    EXPECT_SENT("msgc10702", cardList(six));
    reply<msg::msgs10702>(cardList(six));
    EXPECT_NOTHING_SENT();
    // With six heroes no question appears. The line-up is sent once more, and the fight is
    // requested only after the server has confirmed it.
    tap(panel, "Battlebutton");
    EXPECT_SENT("msgc10702", cardList(six));
    reply<msg::msgs10702>(cardList(six));
    EXPECT_SENT("msgc10701", "copy_id: 1");
}

// 张飞 is weaker than 貂蝉, but he completes a bond of three heroes.
TEST_F(StageTest, BetterHeroIsNotSuggestedIfHeBreaksBondForLittlePower) {
    const auto asks = [this](int level) {
        push<msg::msgs10400>(card(kDiaoChan, "level: " + std::to_string(level)));
        // She must be the stronger one at both levels. Otherwise a false result could come from
        // her power and would say nothing about the bond.
        EXPECT_GT(hero(kDiaoChan).getFightPower(), hero(kZhangFei).getFightPower());
        return hasBetterOnBench(
            {{1, kGuanYu}, {2, kZhangFei}, {3, kLiuBei}, {4, kZhaoYun}, {5, kHuangZhong}, {6, kCaoCao}});
    };
    EXPECT_FALSE(asks(5));
    EXPECT_TRUE(asks(60));
}

TEST_F(StageTest, LineUpIsNotSavedWithoutRemainingChallenges) {
    setStages({3}, {kGuanYu}, "challenge_time: 5");
    auto& panel = scene().openDialog<EmbattleHeroPanel>({.stageId = 1});
    // The change is refused before it is sent, so the player sees the message about missing
    // challenges and the server hears nothing.
    tap(panel, "bg2.Cardbg1.cancel");
    EXPECT_EQ(tips(), std::vector<std::string>{"关卡挑战次数不足"});
    EXPECT_NOTHING_SENT();
}

TEST_F(StageTest, HeroCardShowsSoldiersAndAwakening) {
    struct Case {
        StageHeroItemView::Troops troops;
        const char* text;
        float percent;
    };
    // If the second number is 0, the card shows the first one alone and a full bar. Otherwise the
    // bar shows their ratio: 2000 of 8000 is 25 percent.
    for (const Case& c : {Case{{5000, 0}, "5000", 100}, Case{{2000, 8000}, "2000/8000", 25}}) {
        const auto card = create<StageHeroItemView>(kGuanYu, c.troops);
        EXPECT_EQ(textOf(*card, "hp"), c.text);
        EXPECT_EQ(card->need<ProgressBar>("hpbar").getPercent(), c.percent);
    }
    EXPECT_FALSE(create<StageHeroItemView>(kHuangZhong)->need("xingdian").isVisible());
}
