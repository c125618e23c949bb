/*
 * Tests how treasures are chosen, worn, levelled, refined and raised in stars, using pushed server
 * messages and taps on the cultivation panel. The fixture writes bag entries as protobuf text, and
 * the panel's chosen uid ties the hero list, the bag list and the three pages together. A request
 * leaves the shown state as it is; the following bag change and reply alter it. For this reason
 * most tests tap, check the request, push the new state and then read the page again.
 */
#include "Treasures/FabaoManager.h"

#include <nlohmann/json.hpp>

#include "Bag/BagSlots.h"
#include "Bag/DepotItemView.h"
#include "Equip/EquipChoosePanel.h"
#include "Recharge/RechargeMainUI.h"
#include "Store/GeneralStorePanel.h"
#include "Treasures/FabaoCultivatePanel.h"
#include "Treasures/FabaoItemView.h"
#include "UI/ConfirmPanel.h"
#include "platform/Widgets.h"
#include "proto/Fabao.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;
using SourceType = FabaoCultivatePanel::SourceType;
constexpr int kTreasure = 71001, kGreen = 71002, kBest = 71005;  // only kBest has a skill
// Refining uses kStones and levelling uses kPills. One refining takes 16 stones, and one level
// from level 0 takes 40 pills.
constexpr int kStones = 254, kPills = 260;

// Describes how far a treasure has been improved. With designated initializers a test names just
// the values it is about, and the rest stay 0, which means a new treasure without a wearer.
struct Grown {
    int level = 0, refine = 0, star = 0, progress = 0;
    int wearer = 0;  // hero id; 0: none
};

class FabaoTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        lord(60);
    }
    // Gold and diamonds can be set exactly, which the tests use to stand one unit below a price.
    void lord(int level, int64_t gold = 900000, int64_t diamonds = 1000) {
        push<msg::msgs10200>("id: 1 level: " + std::to_string(level) + " gold: " + std::to_string(gold) +
                             " diamond: " + std::to_string(diamonds));
        clearSent();
    }
    // The wearer is given as hero id and converted to the uid of the hero's card here. Without a
    // wearer the card id is 0, which puts the treasure into the bag.
    static std::string treasure(int64_t uid, int itemId, const Grown& grown = {}) {
        const auto field = [](const char* name, int64_t value) {
            return std::string(name) + ": " + std::to_string(value) + " ";
        };
        return "bag_item_list { " + field("id", uid) + field("type_id", itemId) + "num: 1 " +
               field("equip_card_id", grown.wearer > 0 ? uidOf(grown.wearer) : 0) + "msg_magic_weapon_info { " +
               field("level", grown.level) + field("refine_level", grown.refine) + field("star", grown.star) +
               field("refine_progress", grown.progress) + "} } ";
    }
    // The uid is derived from the item id, so pills get 9260 and stones 9254. It stays the same
    // between pushes, so a later change updates the same stack, and it is far from the small uids
    // of the treasures.
    static std::string stack(int itemId, int64_t count) {
        return "bag_item_list { id: " + std::to_string(9000 + itemId) + " type_id: " + std::to_string(itemId) +
               " num: " + std::to_string(count) + " } ";
    }
    void holds(const std::string& items) {
        push<msg::msgs10600>(items);
        clearSent();
    }
    void changes(const std::string& items) { push<msg::msgs10601>(items); }

    // 关羽 wears treasure 1, 张飞 wears treasure 2. Treasures 3 to 5 are in the bag.
    void dress() {
        holds(treasure(1, kTreasure, {.level = 5, .wearer = kGuanYu}) + treasure(2, kGreen, {.wearer = kZhangFei}) +
              treasure(3, kBest) + treasure(4, kTreasure) + treasure(5, kTreasure, {.level = 2}));
        // The cards must name the same treasures as equip_card_id in the bag entries. 刘备 is owned
        // but wears none, which the tests of the hero list need.
        own(card(kGuanYu, "magic_weapon_id: 1") + card(kZhangFei, "magic_weapon_id: 2") + card(kLiuBei));
    }
    FabaoCultivatePanel& open(int64_t uid, SourceType source = SourceType::backpack) {
        auto& panel = scene().openDialog<FabaoCultivatePanel>({.fabaoUid = uid, .sourceType = source});
        wait(1);
        return panel;
    }
    // Tabs count from 1 and the array from 0. The tap comes first, so the returned page is the one
    // on display.
    Node& page(FabaoCultivatePanel& panel, int tab) {
        constexpr const char* kPages[] = {"FabaoCultivateUpgradeLevelView", "FabaoCultivateJingLianView",
                                          "FabaoCultivateUpgradeStarView"};
        tap(panel, "tep" + std::to_string(tab));
        return *panel.getTabNode(kPages[tab - 1]);
    }
    // Searches by the hero's name, because rows move when heroes enter or leave the list. The loop
    // ends at the first row number that doesn't exist, and an empty result means that the hero
    // isn't listed.
    std::string rowOf(FabaoCultivatePanel& panel, int heroId) {
        for (int i = 1;; ++i) {
            const std::string row = "heroScrollView.updateItem" + std::to_string(i);
            if (!panel.find(row)) return "";
            if (textOf(panel, row + ".name") == hero(heroId).getName()) return row;
        }
    }
};

}  // namespace

// ---------------------------------------------------------------- selection

TEST_F(FabaoTest, SelectedTreasureIsTheSameInListsAndTabs) {
    dress();
    auto& panel = open(1, SourceType::hero);
    const std::string guan = rowOf(panel, kGuanYu), zhang = rowOf(panel, kZhangFei);
    EXPECT_EQ(rowOf(panel, kLiuBei), "");  // he wears no treasure
    EXPECT_TRUE(isShown(panel, guan + ".fabao.jianhao"));
    // Tapping the hero himself selects the treasure he wears, just as tapping the treasure would.
    tap(panel, zhang + ".hero");
    EXPECT_EQ(panel.getChosenUid(), 2);
    EXPECT_FALSE(isShown(panel, guan + ".fabao.jianhao"));
    EXPECT_TRUE(isShown(panel, zhang + ".fabao.jianhao"));
    tap(panel, "backpack");
    EXPECT_EQ(panel.getChosenUid(), 3);  // the best treasure in the bag
    wait(1);
    tap(panel, "hero");
    wait(1);
    EXPECT_EQ(FabaoManager::instance().getFabao(panel.getChosenUid())->getHeroUid() > 0, true);
}

TEST_F(FabaoTest, TreasureIsSelectedAfterHeroTakesItOffOrPutsItOn) {
    dress();
    auto& panel = open(1, SourceType::hero);
    tap(panel, rowOf(panel, kGuanYu) + ".fabao.jianhao");
    const std::string guan = std::to_string(uidOf(kGuanYu));
    EXPECT_SENT("msgc10438", "item_id: 1 card_id: " + guan + " is_equip: false");
    // The id 0 means that the hero now wears nothing. The treasure stays selected although its
    // hero has left the list.
    reply<msg::msgs10438>("card_id: " + guan + " item_id: 0");
    EXPECT_EQ(panel.getChosenUid(), 1);
    EXPECT_EQ(rowOf(panel, kGuanYu), "");  // the list contains only heroes with a treasure
    clearSent();

    // After this tap the list also contains heroes without a treasure, so 关羽 has a row again and
    // can be given a new one.
    tap(panel, "see");
    wait(1);
    tap(panel, rowOf(panel, kGuanYu) + ".hero");
    EXPECT_EQ(panel.getChosenUid(), 1);  // the hero has no treasure that could be selected
    tap(panel, rowOf(panel, kGuanYu) + ".fabao");
    auto* chooser = panel.getDialog<EquipChoosePanel>();
    ASSERT_NE(chooser, nullptr);
    // The first entry is treasure 3, the best one in the bag. Choosing it just sends the request,
    // and the selection moves when the reply confirms it.
    tap(*chooser, "scrollView.updateItem1");
    EXPECT_SENT("msgc10438", "item_id: 3 card_id: " + guan + " is_equip: true");
    EXPECT_EQ(panel.getChosenUid(), 1);
    reply<msg::msgs10438>("card_id: " + guan + " item_id: 3");
    EXPECT_EQ(panel.getChosenUid(), 3);
}

TEST_F(FabaoTest, TreasureChooserIsLockedBelowRequiredLordLevel) {
    dress();
    // One level below the required 52.
    lord(51);
    auto& panel = open(1, SourceType::hero);
    tap(panel, "see");
    wait(1);
    tap(panel, rowOf(panel, kLiuBei) + ".fabao");
    EXPECT_EQ(tips(), Strings{"52级才能装备法宝"});
    EXPECT_EQ(panel.getDialog<EquipChoosePanel>(), nullptr);
}

// ---------------------------------------------------------------- levels

TEST_F(FabaoTest, TreasureLevelsAreRequestedOnlyWhenAffordable) {
    struct Case {
        int level, lord;
        bool isTen;
        int64_t pills, gold;
        std::string target, sent, tip;
    };
    // The limits are tested from both sides: 400 pills pay for ten levels and 399 don't, 40000
    // gold pays for one level and 39999 doesn't. From level 97 the page shows 100 as target, yet
    // the request still carries 10. The first entry names its type so that the others can be plain
    // braces.
    for (const auto& [level, lordLevel, isTen, pills, gold, target, sent, tip] :
         {Case{0, 60, false, 40, 40000, "1级", "item_id: 1 up_levels: 1", ""},
          {0, 60, true, 400, 400000, "10级", "item_id: 1 up_levels: 10", ""},
          {0, 60, true, 399, 400000, "10级", "", "所需灵气丹数量不足"},
          {0, 60, false, 40, 39999, "1级", "", "所需金币数量不足"},
          {50, 49, false, 9000, 900000, "51级", "", "玩家等级不足"},
          {97, 100, true, 9000, 9000000, "100级", "item_id: 1 up_levels: 10", ""},
          {100, 60, false, 9000, 900000, "已满级", "", "法宝已达到最高等级"}}) {
        SCOPED_TRACE(target + tip);
        lord(lordLevel, gold);
        holds(treasure(1, kTreasure, {.level = level}) + stack(kPills, pills));
        auto& panel = open(1);
        Node& tab = page(panel, 1);
        if (isTen) tap(tab, "ten");
        EXPECT_EQ(textOf(tab, "level2"), target);
        EXPECT_EQ(tab.need<Button>("ascendbotton").looksEnabled(), tip.empty());
        tap(tab, "ascendbotton");
        EXPECT_EQ(nextSent(), sent.empty() ? "" : "msgc10439 {" + sent + "}");
        EXPECT_EQ(tips(), tip.empty() ? Strings() : Strings{tip});
        // Answers the request before the panel closes, so that no case starts with an open request
        // from the one before.
        reply<msg::msgs10439>("item_id: 1");
        panel.close();
        wait(4);
    }
}

// ---------------------------------------------------------------- refining

TEST_F(FabaoTest, RefiningUpdatesProgressAndCosts) {
    holds(treasure(1, kTreasure, {.progress = 95}) + stack(kStones, 40));
    auto& panel = open(1);
    Node& tab = page(panel, 2);
    EXPECT_EQ(textOf(tab, "lucky.completionnumber"), "95/100");
    tap(tab, "jinglianbutton");
    EXPECT_SENT("msgc10440", "item_id: 1 cost_count: 1");
    // Progress goes from 95 by 12 to 107. That fills the 100 of the first degree and leaves 7
    // towards the 120 of the next. The stock falls from 40 to 24, the 16 stones of one refining.
    changes(treasure(1, kTreasure, {.refine = 1, .progress = 7}) + stack(kStones, 24));
    reply<msg::msgs10440>("item_id: 1 add: 12");
    EXPECT_EQ(tips().back(), "精炼成功，进度+12");
    EXPECT_EQ(textOf(tab, "before.strengthen"), "+1");
    EXPECT_EQ(textOf(tab, "lucky.completionnumber"), "7/120");
    EXPECT_EQ(textOf(tab, "item1.owned"), "24");
    // The bar needs time to reach its new value, 7 of 120 or about 5.8 percent.
    wait(1);
    EXPECT_NEAR(tab.need<ProgressBar>("lucky.completionbar").getPercent(), 700.f / 120, 0.1f);
}

TEST_F(FabaoTest, MissingRefiningStonesAreBoughtOnlyAfterConfirmation) {
    // Ten stones are fewer than the 16 needed, so without automatic buying the button leads to the
    // store.
    holds(treasure(1, kTreasure) + stack(kStones, 10));
    auto& panel = open(1);
    Node& tab = page(panel, 2);
    tap(tab, "jinglianbutton");
    auto* store = scene().getDialog<GeneralStorePanel>();
    ASSERT_NE(store, nullptr);
    EXPECT_SENT("msgc10608", "buy_type: 1");
    reply<msg::msgs10608>("buy_type: 1");
    store->close();
    wait(1);

    auto& mark = tab.need<CheckBox>("zidong");
    tap(tab, "zidong");
    // The tap alone doesn't set the mark. It first opens a hint, and confirming that hint switches
    // automatic buying on.
    EXPECT_FALSE(mark.isSelected());
    tap(needDialog("FabaoJinglianAutoBuyMaterialHintPanel"), "ok");
    EXPECT_TRUE(mark.isSelected());
    wait(1);
    // Six stones are missing. Each costs 12 diamonds.
    EXPECT_EQ(textOf(tab, "jinglianbutton.price"), "72");
    // One diamond less than the price of 72 leads to the recharge panel, and exactly 72 is enough
    // for the request.
    lord(60, 900000, 71);
    tap(tab, "jinglianbutton");
    EXPECT_NE(scene().getDialog<RechargeMainUI>(), nullptr);
    clearSent();
    needDialog<RechargeMainUI>().close();
    wait(1);
    lord(60, 900000, 72);
    tap(tab, "jinglianbutton");
    EXPECT_SENT("msgc10440", "item_id: 1 cost_count: 1");
    // The error closes the request, so the next tap on the button is judged by the resources
    // again.
    reply<msg::msgs10440>("err_code: 10601");
    // Missing gold is reported before missing diamonds.
    lord(60, 39999, 0);
    wait(4);
    tap(tab, "jinglianbutton");
    EXPECT_EQ(tips(), Strings{"所需金币数量不足"});
    EXPECT_NOTHING_SENT();
}

TEST_F(FabaoTest, RefiningCostsAreHiddenAtHighestDegree) {
    holds(treasure(1, kTreasure, {.refine = 20, .progress = 3}) + stack(kStones, 900));
    auto& panel = open(1);
    Node& tab = page(panel, 2);
    // At degree 20 no further progress is defined, so the text shows 0 as the amount needed and
    // the old progress stays visible.
    EXPECT_EQ(textOf(tab, "lucky.completionnumber"), "3/0");
    EXPECT_EQ(textOf(tab, "after.strengthen"), "已达最高");
    EXPECT_FALSE(isShown(tab, "item1"));
    EXPECT_FALSE(isShown(tab, "after.property1"));
    tap(tab, "jinglianbutton");
    EXPECT_EQ(tips(), Strings{"法宝已达到最大精炼度"});
}

// ---------------------------------------------------------------- stars

TEST_F(FabaoTest, StarUpgradeOffersLeastImprovedTreasuresFirst) {
    // Materials must have the same type and the same star as treasure 1 and no wearer. That leaves
    // 7, 3 and 2: treasure 4 has no star, 5 is of another type and 6 is worn.
    holds(treasure(1, kTreasure, {.star = 1}) + treasure(2, kTreasure, {.refine = 4, .star = 1}) +
          treasure(3, kTreasure, {.level = 2, .star = 1}) + treasure(4, kTreasure) + treasure(5, kGreen, {.star = 1}) +
          treasure(6, kTreasure, {.star = 1, .wearer = kGuanYu}) + treasure(7, kTreasure, {.star = 1}));
    auto& panel = open(1);
    Node& tab = page(panel, 3);
    EXPECT_FALSE(isShown(tab, "itemtipslist.need3"));
    // Fills one slot with the chooser's first offer and returns its uid. The uid is read before
    // the tap, while the chooser still shows the entry.
    const auto fill = [&](int slot) {
        tap(tab, "itemtipslist.need" + std::to_string(slot));
        auto& chooser = needDialog<EquipChoosePanel>();
        const int64_t uid = chooser.need<DepotItemView>("scrollView.updateItem1").getItem()->getUid();
        tap(chooser, "scrollView.updateItem1");
        wait(1);
        return uid;
    };
    EXPECT_EQ(fill(1), 7);
    tap(tab, "ascendbotton");
    EXPECT_EQ(tips(), Strings{"所需鱼肠剑数量不足"});
    EXPECT_NOTHING_SENT();
    // Treasure 7 already lies in the first slot and isn't offered again. Treasure 3 with two
    // levels comes before treasure 2 with four degrees of refining.
    EXPECT_EQ(fill(2), 3);
    tap(tab, "ascendbotton");
    EXPECT_SENT("msgc10441", "item_id: 1 cost_item_list: 7 cost_item_list: 3");
    // Treasure 1 now has two stars. No other treasure has as many, so the slots are empty and the
    // chooser finds nothing.
    changes(treasure(1, kTreasure, {.star = 2}) + "bag_item_list { id: 7 num: 0 } bag_item_list { id: 3 num: 0 }");
    reply<msg::msgs10441>("item_id: 1");
    EXPECT_EQ(textOf(tab, "level.text"), "2");
    EXPECT_TRUE(isShown(tab, "itemtipslist.need1.add"));
    tap(tab, "itemtipslist.need1");
    EXPECT_EQ(textOf(needDialog<EquipChoosePanel>(), "empty.text"), "同星级的同种法宝数量不足");
    EXPECT_EQ(needDialog<EquipChoosePanel>().find("scrollView.updateItem1"), nullptr);
}

TEST_F(FabaoTest, SoldTreasureIsRemovedFromMaterialSlots) {
    holds(treasure(1, kTreasure) + treasure(2, kTreasure) + treasure(3, kTreasure));
    auto& panel = open(1);
    Node& tab = page(panel, 3);
    for (const char* slot : {"1", "2"}) {
        tap(tab, std::string("itemtipslist.need") + slot);
        tap(needDialog<EquipChoosePanel>(), "scrollView.updateItem1");
        wait(1);
    }
    // Selling the material in the first slot must not disturb the second one.
    changes("bag_item_list { id: 2 num: 0 }");
    EXPECT_TRUE(isShown(tab, "itemtipslist.need1.add"));
    EXPECT_TRUE(isShown(tab, "itemtipslist.need2.item"));
    // Now the treasure being improved disappears itself. The panel is left without a choice and
    // hides the page.
    changes("bag_item_list { id: 1 num: 0 }");
    EXPECT_EQ(panel.getChosenUid(), 0);
    EXPECT_FALSE(tab.isShown());
}

TEST_F(FabaoTest, StarTabDescribesBonusOfNextStar) {
    struct Case {
        int itemId, star;
        std::string title, text;
    };
    // Three kinds of bonus are covered: none, an added attribute, and for kBest an improved skill,
    // which changes the title as well.
    for (const auto& [itemId, star, title, text] : {Case{kTreasure, 0, "新增效果：", "无"},
                                                    {71003, 1, "新增效果：", "兵力上限+800"},
                                                    {kBest, 0, "技能提升：圣道", "佩带者暴击时，伤害提高8%"}}) {
        holds(treasure(1, itemId, {.star = star}));
        auto& panel = open(1);
        Node& tab = page(panel, 3);
        EXPECT_EQ(textOf(tab, "xiaoguobg.Text1"), title);
        EXPECT_EQ(textOf(tab, "xiaoguobg.Text2"), text);
        panel.close();
        wait(1);
    }
    // Five stars are the highest, so there is no next bonus and the box for it is hidden.
    holds(treasure(1, kTreasure, {.star = 5}));
    auto& panel = open(1);
    Node& tab = page(panel, 3);
    EXPECT_EQ(textOf(tab, "level2.text"), "已达最高");
    EXPECT_FALSE(isShown(tab, "xiaoguobg"));
    tap(tab, "ascendbotton");
    EXPECT_EQ(tips(), Strings{"法宝已升星至最高等级"});
}

// ---------------------------------------------------------------- details and collection

TEST_F(FabaoTest, TreasureDetailsCloseWhenHeroWearsAnotherTreasure) {
    dress();
    const auto openTips = [this]() -> Dialog& {
        Dialog* panel = scene().openDialog("FabaoTips", {{"heroUid", uidOf(kGuanYu)}, {"fabaoUid", 1}});
        wait(1);
        return *panel;
    };
    Dialog& tipsOfOne = openTips();
    EXPECT_EQ(textOf(tipsOfOne, "stars.text1"), "<Study1>一星：所有属性增加5%");
    EXPECT_FALSE(isShown(tipsOfOne, "level.property3"));
    tap(tipsOfOne, "skill");
    EXPECT_EQ(tips(), Strings{"紫、橙品质法宝才有专属特技"});
    // The open dialog follows the bag change. The style tag at the start of the line changes once
    // the first star is reached, while its text stays the same.
    changes(treasure(1, kTreasure, {.level = 5, .star = 1, .wearer = kGuanYu}));
    EXPECT_EQ(textOf(tipsOfOne, "stars.text1"), "<Q5>一星：所有属性增加5%");
    // The hero now wears treasure 3, so details opened for him and treasure 1 no longer apply.
    // Don't use tipsOfOne after this point, because its dialog closes.
    reply<msg::msgs10438>("card_id: " + std::to_string(uidOf(kGuanYu)) + " item_id: 3");
    wait(1);
    EXPECT_EQ(scene().getDialog("FabaoTips"), nullptr);
}

TEST_F(FabaoTest, TreasureCollectionShowsHighestLevels) {
    Dialog& book = *scene().openDialog("FabaoHandbookPanel");
    wait(1);
    // Nothing has been chosen yet, so this is the treasure with which the collection opens.
    EXPECT_EQ(book.need<FabaoItemView>("item").getItemName(), "轩辕剑");
    EXPECT_EQ(textOf(book, "stars.text5"), "五星：所有属性增加25%，激活圣道Lv.6");
    tap(book, "skill");
    wait(1);
    Dialog* levels = scene().getDialog("FabaoSkillInfoPanel");
    ASSERT_NE(levels, nullptr);
    // The collection doesn't mark any level as reached.
    EXPECT_TRUE(textOf(*levels, "scrollView.scrollNode5.text").starts_with("<A5>Lv.6："));
    levels->close();
    wait(1);
    // Choosing another entry exchanges the treasure in the same dialog.
    tap(book, "scrollView.updateItem2");
    EXPECT_EQ(book.need<FabaoItemView>("item").getItemName(), "承影剑");
}
