/*
 * Feeds server messages to a running client and checks where it marks a hero or the lord as
 * improvable: red dots, list arrows, tips and the dialog that a defeat or a link opens. SetUp
 * builds a home screen with nothing to improve, so a mark seen in a test comes from what that test
 * pushed. The helpers write protobuf text, change() pushes it, and places() walks through the
 * screens and sums up the marks in one string. Cases inside a test share one client, so each
 * starts from what the previous one left behind.
 */
#include "Hero/HeroSteps.h"

#include "Equip/EquipChoosePanel.h"
#include "Fight/StageFailedPanel.h"
#include "Hero/HeroItemView.h"
#include "Hero/HeroListPanel.h"
#include "Hero/HeroPanel.h"
#include "Home/MenuScene.h"
#include "RedDot/RedDotManager.h"
#include "UI/ViewUtil.h"
#include "Unlocks/FunctionMainPanel.h"
#include "Util/NodeUtil.h"
#include "proto/Achievement.pb.h"
#include "proto/Armytactical.pb.h"
#include "proto/Building.pb.h"
#include "proto/CampsHalo.pb.h"
#include "proto/Match.pb.h"
#include "support/HeroTest.h"

namespace {

// The scene is the home screen. The player has six heroes, and the game recommends no improvement for any of them.
class HeroStepsTest : public HeroTest {
protected:
    static constexpr int kStrongest[] = {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao};

    // The defaults describe a hero with nothing left to improve, and a test names just the fields
    // that differ. Designated initializers must follow the order of declaration, so .points comes
    // before .more and .hasSword comes last.
    struct State {
        int level = 60, stars = 25, points = 40;
        std::string more = {};
        bool hasSword = true;
    };
    // 刘备 has a higher quality than the others, so he is the only one who can have 关平 as his deputy.
    static std::string state(int heroId, const State& state) {
        std::string text = "level: " + std::to_string(state.level) + " starLv: " + std::to_string(state.stars) +
                           " quality: " + (heroId == kLiuBei ? "5" : "4");
        // The points are spread evenly over four stats by integer division, so the total should be
        // a multiple of four: 40 gives 10 each, 36 gives 9 each. A total of 38 would also end as 9
        // each.
        for (int stat = 0; stat < 4; ++stat) text += " point_list: " + std::to_string(state.points / 4);
        for (const int fate : HeroConfig::find(heroId)->fatalism)
            text += " fatalism_list { id: " + std::to_string(fate) + " level: 6 }";
        // The sword's uid equals the hero's config id, as in SetUp. A test that puts other
        // equipment in position 1 through more must set hasSword to false, or the text would name
        // that position twice.
        if (state.hasSword) text += " equips_pos: 1 equips_id: " + std::to_string(heroId);
        return card(heroId, text + " " + state.more);
    }
    // equip_card_id takes the uid of the hero's card, not his config id. A heroId of 0 means that
    // nobody wears the sword. The card has its own equips_id, so taking a sword off needs both
    // this text and a state without hasSword.
    static std::string sword(int uid, int heroId) {
        return "bag_item_list { id: " + std::to_string(uid) +
               " type_id: 32001 num: 1 equip_card_id: " + std::to_string(heroId ? uidOf(heroId) : 0) + " } ";
    }

    // The player's data arrives before the red dots are initialized and the home screen opens, so
    // that both start from the complete state. The last step drops the requests sent during this
    // start, which keeps them out of later EXPECT_SENT checks.
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 name: '刘备' level: 60 reserveExp: 900000 gold: 20000");
        push<msg::msgs11200>("rank_level: 15");  // deputies and skills are open
        push<msg::msgs11500>(
            "building_list { id: 1 type: 1 index: 1 level: 5 } building_list { id: 2 type: 2 index: 1 level: 7 }");
        std::string cards, swords;
        for (const int heroId : kStrongest) {
            // Level 100 and 50 points per stat put 关羽 ahead of the other five, who have level 60
            // and 10 points per stat. Several tests rely on his first place.
            cards += heroId == kGuanYu ? state(heroId, {.level = 100, .points = 200}) : state(heroId, {});
            swords += sword(heroId, heroId);
        }
        push<msg::msgs10600>(swords);
        own(cards);
        push<msg::msgs10420>("saint_level: 30");
        std::string arrays;
        // Every achievement is reported as reached, so this feature has nothing to offer.
        // FeaturesAreSortedByGainOfFightPower pushes an empty list to bring it back.
        for (const auto& row : DeploymentAchievementConfig::rows()) arrays += " id: " + std::to_string(row.id);
        push<msg::msgs13600>(arrays);
        push<msg::msgs14400>("armytactical_list { armytactical_id: 1 level: 50 }");
        RedDotManager::instance().initRedDots();
        switchScene<MenuScene>();
        wait(0.2f);
        push<msg::msgs11900>();
        wait(1);
        clearSent();
    }
    // Items go first, so that a card which names a new equipment id arrives after that item. An
    // empty text skips its message and leaves that side as it was. The short wait gives the client
    // frames to update its marks.
    void change(const std::string& heroes, const std::string& items) {
        if (!items.empty()) push<msg::msgs10601>(items);
        if (!heroes.empty()) push<msg::msgs10400>(heroes);
        wait(0.1f);
    }

    // Returns places in which the game recommends the hero, for example "home list teb1 defeat:equip ".
    std::string places(int heroId, const char* button) {
        // The home dot is read first, while no dialog covers the home screen. It belongs to the
        // whole hero button, so an improvement for any other hero would add "home " too.
        std::string all = hasRedDot(*findNode("sceneUI.panel_btns.hero")) ? "home " : "";
        auto& list = scene().openDialog<HeroListPanel>();
        wait(1);
        // Items are numbered from 1, and the first number without a view ends the loop.
        for (int i = 1; auto* view = list.find<HeroItemView>("heroList.updateItem" + std::to_string(i)); ++i) {
            if (view->getHeroId() == heroId && isShown(*view, "up")) all += "list ";
        }
        list.close();
        auto& panel = scene().openDialog<HeroPanel>({.heroId = heroId});
        wait(1);
        for (const char* tab : {"teb1", "teb2", "teb3", "teb4"}) {
            if (hasRedDot(panel.need(tab))) all += std::string(tab) + " ";
        }
        for (const char* slot : {"weaponslot", "clothesslot", "horseslot", "fabao"}) {
            // The slot's name is left out, so two marked slots would give "slot slot ".
            if (hasRedDot(panel.need(std::string("GrowTabNode.") + slot))) all += "slot ";
        }
        panel.close();
        wait(1);
        auto& defeat = scene().openDialog<StageFailedPanel>();
        wait(1);
        tap(defeat, std::string("board.") + button + ".yuanbg");
        // Kept in a member because the returned string has no room for it.
        // OnlyStrongestHeroesAreRecommended reads it after the call, and the next call overwrites
        // it.
        m_told = tips();
        wait(1);
        // The button can open the panel of another hero. With nothing to do for 刘备 it shows 关羽,
        // the ids differ and no "defeat:" part is added, which is how the result can be an empty
        // string.
        if (auto* shown = scene().getDialog<HeroPanel>(); shown && shown->getHeroId() == heroId)
            all += "defeat:" + shown->getCurSelectTab() + " ";
        scene().closeAllDialog();
        wait(1);
        return all;
    }
    std::vector<std::string> m_told;  // tips after the tap in the defeat dialog
};

}  // namespace

// 关羽 is the first of the six strongest heroes. So the game opens 刘备 only if it recommends an improvement for him.
TEST_F(HeroStepsTest, RecommendedImprovementIsMarkedUntilItIsDone) {
    const auto liuBei = [](const State& now) { return state(kLiuBei, now); };
    // piece is left open on purpose: each case appends the number and the closing brace, for
    // example piece + "900 }".
    const std::string done = liuBei({}), piece = "bag_item_list { id: 5 type_id: 20003 num: ";
    // Each case pushes hero and items to create one improvement, then heroAfter and itemsAfter to
    // carry it out. With 36 points instead of 40, for example, the marks appear, and done removes
    // them. The deputy case pushes 关平 but the marks are expected on 刘备, who lacks a deputy. It
    // stands last because 关平 stays owned, and a later card of 刘备 without a deputy would be marked
    // on teb4 again.
    const struct {
        const char *what, *button;
        std::string hero, items, places, heroAfter, itemsAfter;
    } cases[] = {
        {"a sword", "peiyang", liuBei({.hasSword = false}), sword(kLiuBei, 0), "home list teb1 slot defeat:equip ",
         done, sword(kLiuBei, kLiuBei)},
        {"points", "peiyang", liuBei({.points = 36}), "", "home list teb1 defeat:equip ", done, ""},
        {"a star", "shengxing", liuBei({.stars = 24}), piece + "900 }", "home list teb1 defeat:equip ", done,
         piece + "0 }"},
        {"a level", "shengji", liuBei({.level = 59, .points = 36}), "", "home list teb1 defeat:equip ", done, ""},
        {"a skill book", "peiyang", liuBei({.more = "pos: 1 skill_id_list: 0"}),
         "bag_item_list { id: 6 type_id: 60001 num: 1 }", "home list teb2 defeat:skill ",
         liuBei({.more = "pos: 1 skill_id_list: 60001"}), "bag_item_list { id: 6 type_id: 60001 num: 0 }"},
        {"a skill book and a slot that he can open", "peiyang", liuBei({.more = "pos: 1 skill_id_list: 60001"}),
         "bag_item_list { id: 6 type_id: 60003 num: 1 } " + piece + "10 }", "home list teb2 defeat:skill ",
         liuBei({.more = "pos: [1, 2] skill_id_list: [60001, 60003]"}),
         "bag_item_list { id: 6 type_id: 60003 num: 0 } " + piece + "0 }"},
        {"a rune", "peiyang", liuBei({.more = "runestone_pos_list: 1 runestone_id_list: 0"}),
         "bag_item_list { id: 7 type_id: 50001 num: 1 }", "home list teb2 defeat:skill ",
         liuBei({.more = "runestone_pos_list: 1 runestone_id_list: 7"}),
         "bag_item_list { id: 7 type_id: 50001 num: 1 equip_card_id: " + std::to_string(uidOf(kLiuBei)) + " }"},
        {"a deputy", "peiyang", card(kGuanPing, "quality: 5"), "", "home list teb4 defeat:legion ",
         liuBei({.more = "deputy_pos: 1 deputy_id: " + std::to_string(uidOf(kGuanPing))}), ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        change(c.hero, c.items);
        EXPECT_EQ(places(kLiuBei, c.button), c.places);
        change(c.heroAfter, c.itemsAfter);
        // An empty result also proves that the next case starts without marks.
        EXPECT_EQ(places(kLiuBei, c.button), "");
    }
}

TEST_F(HeroStepsTest, SkillPageRedDotFollowsBooksInBag) {
    change(state(kLiuBei, {.more = "pos: 1 skill_id_list: 0"}), "");
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kLiuBei, .tab = "skill"});
    wait(1);
    // The panel stays open through all three steps, so the dot has to follow the bag without a
    // reopening. The final 0 checks that it goes out again when the book is gone.
    for (const int books : {0, 1, 0}) {
        change("", "bag_item_list { id: 6 type_id: 60001 num: " + std::to_string(books) + " }");
        EXPECT_EQ(hasRedDot(panel.need("SkillTabNode.genghuanbutton")), books > 0);
    }
}

// 刘备 wears a white sword, unless a case replaces or strengthens it.
TEST_F(HeroStepsTest, BetterWeaponIsOfferedUnlessStrongHeroWearsIt) {
    // Builds the rival weapon with uid 9. Without a wearer it lies free in the bag; more adds
    // further item fields.
    const auto blade = [](const char* more, int wearer = 0) {
        return "bag_item_list { id: 9 type_id: 32005 num: 1 equip_card_id: " +
               std::to_string(wearer ? uidOf(wearer) : 0) + " " + more + " } ";
    };
    const std::string guanPing = card(kGuanPing, "quality: 5 equips_pos: 1 equips_id: 9");
    // It reuses the uid of the sword that 刘备 already wears, so the push strengthens that sword and
    // adds no second one.
    const std::string strong = "bag_item_list { id: " + std::to_string(kLiuBei) + " type_id: 32001 num: 1 " +
                               "strength_level: 9 equip_card_id: " + std::to_string(uidOf(kLiuBei)) + " } ";
    // The bag carries over from case to case. The third case turns item 9 into another type and
    // gives 刘备 the blade's type, so the fourth has to send both again to restore them.
    const struct {
        const char* what;
        std::string heroes, items;
        bool isBetter;
    } cases[] = {
        {"in the bag", "", blade(""), true},
        {"weaker than his strengthened sword", "", blade("") + strong, false},
        {"a better sword of the same quality", "",
         "bag_item_list { id: 9 type_id: 30001 num: 1 } bag_item_list { id: " + std::to_string(kLiuBei) +
             " type_id: 32005 num: 1 equip_card_id: " + std::to_string(uidOf(kLiuBei)) + " }",
         true},
        {"worn by a hero outside the group", guanPing, blade("", kGuanPing) + sword(kLiuBei, kLiuBei), true},
        {"worn by his deputy",
         guanPing + state(kLiuBei, {.more = "deputy_pos: 1 deputy_id: " + std::to_string(uidOf(kGuanPing))}),
         blade("", kGuanPing), true},
        {"worn by one of the strongest heroes",
         state(kCaoCao, {.more = "equips_pos: 1 equips_id: 9", .hasSword = false}), blade("", kCaoCao), false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        change(c.heroes, c.items);
        EXPECT_EQ(HeroSteps::canWear(hero(kLiuBei), EquipPos::kWeapons), c.isBetter);
        // Without a position the question covers all of his equipment. Both answers must agree
        // here because weapons are the sole equipment in the bag.
        EXPECT_EQ(HeroSteps::canWear(hero(kLiuBei)), c.isBetter);
        auto& chooser = scene().openDialog<EquipChoosePanel>({.pos = EquipPos::kWeapons, .heroId = kLiuBei});
        wait(1);
        clearSent();
        // The request must name uid 9, which proves that the chooser lists the better weapon
        // first. Where nothing better exists, the first item has no fixed meaning and isn't
        // tapped.
        if (c.isBetter) {
            tap(chooser, "scrollView.updateItem1");
            EXPECT_SENT("msgc10404", "id: " + std::to_string(uidOf(kLiuBei)) + " pos: 1 equip_id: 9");
            push<msg::msgs10404>("err_code: 1");
        }
        chooser.close();
        wait(1);
    }
}

// In the first phase, the troop lacks one training point. This point and the next phase cost 102 manuals and gold. The
// eighth phase also requires barracks of level 8.
TEST_F(HeroStepsTest, TroopRedDotNeedsFullPriceOfNextPhase) {
    struct Case {
        const char* what;
        int phase, manuals, gold;
        const char* points;
        bool isReady;
    };
    // The second and third case each take exactly one unit from the first, 101 manuals or 101499
    // gold, so the limit is tested at its edge. In the last case manuals and gold are plentiful,
    // but SetUp has no building above level 7.
    const Case cases[] = {{"the full price", 1, 102, 101500, "[14, 15, 15, 5]", true},
                          {"a manual is missing", 1, 101, 101500, "[14, 15, 15, 5]", false},
                          {"gold is missing", 1, 102, 101499, "[14, 15, 15, 5]", false},
                          {"low barracks", 7, 9000, 9000000, "[150, 150, 150, 50]", false}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        push<msg::msgs10200>("id: 1 level: 60 gold: " + std::to_string(c.gold));
        change(state(kLiuBei, {.more = "force_type: 1 force_type_list { type: 1 level: " + std::to_string(c.phase) +
                                       " point_list: " + c.points + " }"}),
               "bag_item_list { id: 8 type_id: 112 num: " + std::to_string(c.manuals) + " }");
        auto& panel = scene().openDialog<HeroPanel>({.heroId = kLiuBei});
        wait(1);
        EXPECT_EQ(hasRedDot(panel.need("teb3")), c.isReady);
        // The home dot can be compared with the same flag because the rest of the account has
        // nothing to improve.
        EXPECT_EQ(hasRedDot(*findNode("sceneUI.panel_btns.hero")), c.isReady);
        panel.close();
        wait(1);
    }
}

// 吕布 is recommended only if his next ten levels make him more than 10 % stronger than the weakest of the six.
TEST_F(HeroStepsTest, HeroIsRecommendedIfTenLevelsMakeHimOneOfStrongest) {
    const auto come = [this](int level) {
        change(card(kLuBu, "quality: 7 starLv: 25 level: " + std::to_string(level)), "");
    };
    constexpr int kLord = 20;
    push<msg::msgs10200>("id: 1 level: 20 reserveExp: 900000 gold: 20000");
    // The six are brought down to the lord's level with no points spent. They must have nothing to
    // improve themselves, or "home " would appear in the results for 吕布.
    for (const int heroId : kStrongest) change(state(heroId, {.level = kLord, .stars = 15, .points = 0}), "");
    // Measured before 吕布 is owned, so he can't be part of the group he is compared with.
    const int64_t weakest = heroes().getSaintInfo().getStrongestGroup().back()->getFightPower();
    int level = HeroUtil::kHeroMultiUpgradeLevelTime;
    // Finds the first level at which his power exceeds 110 % of the weakest, in whole numbers:
    // against 1000, a power of 1100 continues the loop and 1101 ends it. If it ends at 17, ten
    // levels lead there from 7 but not from 6, and these two starting levels are checked below.
    do come(++level);
    while (hero(kLuBu).getFightPower() * 10 <= weakest * 11);
    // The loop has no upper limit of its own. This ends the test if the level found is above the
    // lord's.
    ASSERT_LE(level, kLord);
    come(level - HeroUtil::kHeroMultiUpgradeLevelTime - 1);
    EXPECT_EQ(places(kLuBu, "shengji"), "");
    come(level - HeroUtil::kHeroMultiUpgradeLevelTime);
    EXPECT_EQ(places(kLuBu, "shengji"), "home list teb1 defeat:equip ");
}

// 关平 isn't one of the six strongest heroes. The game doesn't recommend his next level.
TEST_F(HeroStepsTest, OnlyStrongestHeroesAreRecommended) {
    change(card(kGuanPing, "quality: 6 level: 3"), "");
    // The level itself is possible, so the empty result below comes from his place outside the
    // group and not from a missing requirement.
    EXPECT_TRUE(HeroSteps::canTake(hero(kGuanPing), HeroStep::kLevel));
    EXPECT_EQ(places(kGuanPing, "shengji"), "");
    EXPECT_EQ(m_told, std::vector<std::string>{"暂无武将可升级"});
}

// All rewards are taken, so the features that can strengthen the lord now come first. The table defines their order.
// The button of the saint level raises this level.
TEST_F(HeroStepsTest, FeaturesAreSortedByGainOfFightPower) {
    for (const FunctionNoticeConfig& row : FunctionNoticeConfig::rows())
        GamePlayer::instance().getSystemOpenReward().push_back(row.id);
    change(state(kLiuBei, {.points = 36, .hasSword = false}), sword(kLiuBei, 0));
    // Both messages are empty and undo what SetUp filled in: the saint level falls back to 0 and
    // no achievement is reached. Together with the free points and the unworn sword this makes
    // four features useful.
    push<msg::msgs10420>();
    push<msg::msgs13600>();
    auto& panel = scene().openDialog<FunctionMainPanel>({.tab = 2});
    wait(1);
    EXPECT_TRUE(hasRedDot(panel.need("tab2")));
    std::string steps;
    const auto row = [](int place) { return "notices.list.updateItem" + std::to_string(place) + "."; };
    // Stops at the first row without a marked button. A useful feature sorted behind a useless one
    // would therefore be missing from the string and fail the comparison.
    for (int i = 1; panel.find(row(i) + "go") && hasRedDot(panel.need(row(i) + "go")); ++i)
        steps += textOf(panel, row(i) + "name") + " ";
    EXPECT_EQ(steps, "武圣 阵法 属性加点 装备 ");
    clearSent();
    tap(panel, row(1) + "go");
    EXPECT_SENT("msgc10421",
                "up_saint_level: " + std::to_string(HeroManager::instance().getSaintInfo().getLevelsAhead()));
}

// 关羽 is stronger, but he has no free points.
TEST_F(HeroStepsTest, LinkToPointsOpensHeroWithFreePoints) {
    // 关羽 also gets an improvement, a sword to put on, so the link has to look for free points in
    // particular. Picking the strongest hero with any improvement would open him.
    change(state(kGuanYu, {.level = 100, .points = 200, .hasSword = false}) + state(kLiuBei, {.points = 36}),
           sword(kGuanYu, 0));
    const auto& panel = FunctionNoticeConfig::find(static_cast<int>(FunctionOpenId::kPoints))->panel;
    ViewUtil::jumpToPanel(panel.name, panel.arg);
    EXPECT_EQ(needDialog<HeroPanel>().getHeroId(), kLiuBei);
}

// The best improvement comes first: fame, then a skill book, then points.
TEST_F(HeroStepsTest, DefeatDialogOpensBestImprovementFirst) {
    change(state(kLiuBei, {.points = 36, .more = "pos: 1 skill_id_list: 0"}),
           "bag_item_list { id: 6 type_id: 60001 num: 1 }");
    // Taps the training button and names what opened: the tab of the hero panel, "lord", or an
    // empty string for neither. The name is stored before the dialogs are closed.
    const auto train = [this] {
        auto& defeat = scene().openDialog<StageFailedPanel>();
        wait(1);
        EXPECT_FALSE(defeat.need("board.peiyang.yuanbg").isGray());
        tap(defeat, "board.peiyang.yuanbg");
        wait(1);
        auto* hero = scene().getDialog<HeroPanel>();
        const std::string place = hero ? hero->getCurSelectTab() : scene().getDialog("LordPanel") ? "lord" : "";
        scene().closeAllDialog();
        wait(1);
        return place;
    };
    // All three improvements are available at this point. Each later step takes away the best one
    // left, so the next in rank must show up.
    push<msg::msgs10201>("type: 30 value: 50");
    EXPECT_EQ(train(), "lord");
    push<msg::msgs10201>("type: 30 value: 0");
    EXPECT_EQ(train(), "skill");
    change("", "bag_item_list { id: 6 type_id: 60001 num: 0 }");
    EXPECT_EQ(train(), "equip");
}
