/*
 * Drives the recycle and reset panel through taps and pushed server messages, then checks slots,
 * tips and requests. The common path is to fill the bag with holds(), open a group and tab with
 * open(), and fill slots with the auto button or a chooser. The action button then leads to a
 * preview, whose confirm button sends the request. Slots stay filled until the server has
 * answered, so tests push a reply before they expect empty ones. holds() also drops pending
 * requests, so it has to run before the tap whose request is checked.
 */
#include "Recycling/RecyclePanel.h"

#include "Bag/DepotItemView.h"
#include "Bag/PropChoosePanel.h"
#include "Item/ItemNode.h"
#include "Questions/CostConfirmPanel.h"
#include "Recycling/RecycleHeroChoosePanel.h"
#include "Recycling/RecyclePreviewPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Fuwen.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"
#include "support/HeroTest.h"

namespace {

// The level 60 and rank level 5 from SetUp are high enough for the features under test. Tests
// about a level or rank limit push their own lower value.
class RecycleTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 60 gold: 500 diamond: 1000 soul: 7");
        push<msg::msgs11200>("rank_level: 5");
    }
    // Takes records in braces and puts the field name before each, so "{ id: 1 num: 1 }" becomes
    // "bag_item_list { id: 1 num: 1 }". Records can't be nested, because one ends at the first
    // closing brace. The message replaces the whole bag, so a second call removes what the first
    // one put in. Single changes go through msgs10601 instead.
    void holds(const std::string& items) {
        std::string records;
        for (size_t at = 0; (at = items.find('{', at)) != std::string::npos; ++at)
            records += "bag_item_list " + items.substr(at, items.find('}', at) - at + 1) + " ";
        push<msg::msgs10600>(records);
        clearSent();
    }
    RecyclePanel& open(int group, int sub) {
        auto& panel = scene().openDialog<RecyclePanel>({.groupIndx = group, .selectSubIndex = sub});
        wait(1);
        return panel;
    }
    // Page names end in 1 for the reset group and in 2 for the recycle group, so "Equip1" and
    // "Equip2" are different pages.
    Node& page(RecyclePanel& panel, const std::string& name) { return *panel.getTabNode(name); }
    // Returns the names of the items in the slots.
    std::string slots(Node& page, int count = 4) {
        std::string all;
        for (int i = 1; i <= count; ++i) {
            const std::string slot = "slot" + std::to_string(i);
            all += isShown(page, slot + ".item") ? page.need<ItemNode>(slot + ".item").getItemName() + " " : "- ";
        }
        return all;
    }
    // Returns the items of a list, for example "寒天石x10 ".
    std::string listed(Node& dialog) {
        std::string all;
        for (const auto& node : dialog.need<ScrollView>("scrollView").getItems()) {
            const auto& cell = node->need<ItemNode>("cell1.item");
            all += cell.getItemName() + "x" + textOf(cell, "count") + " ";
        }
        return all;
    }
    RecyclePreviewPanel& preview() { return needDialog<RecyclePreviewPanel>(); }
    // Searches the chooser depth first for the view of the item with this uid and taps it. The
    // item has to be on show, because the result is dereferenced without a check.
    void tapCell(Node& chooser, int64_t uid) {
        // A lambda can't call itself by name, so it receives itself as the first argument.
        const auto find = [uid](const auto& self, const Node& node) -> DepotItemView* {
            for (const auto& child : node.getChildren()) {
                auto* view = dynamic_cast<DepotItemView*>(child.get());
                if (view && view->getItem()->getUid() == uid) return view;
                if (auto* inner = self(self, *child)) return inner;
            }
            return nullptr;
        };
        wait(0.5f);
        tap(*find(find, chooser));
        wait(0.5f);
    }
};

using Strings = std::vector<std::string>;

}  // namespace

TEST_F(RecycleTest, RecyclePanelOpensRequestedTabAndClearsSlotsOnTabChange) {
    holds("{ id: 1 type_id: 30001 num: 1 }");
    RecyclePanel& first = open(RecyclePanel::kReborn, 1);
    EXPECT_TRUE(isShown(page(first, "Hero1"), "desc"));
    first.close();
    wait(1);
    RecyclePanel& panel = open(RecyclePanel::kSell, 2);
    tap(page(panel, "Equip2"), "auto");
    EXPECT_EQ(slots(page(panel, "Equip2")), "青龙刀 - - - ");
    // Leaving the tab and coming back is enough to empty the slots. Nothing was recycled in
    // between.
    tap(panel, "tab3");
    tap(panel, "tab2");
    EXPECT_EQ(slots(page(panel, "Equip2")), "- - - - ");
}

TEST_F(RecycleTest, AutoFillTakesWorstEquipmentFirst) {
    // The two kinds alternate, so bag order can't produce the expected result. Item 6 is worn by a
    // card and doesn't count, which leaves two "锁子甲" and three "青龙刀". The armour goes first, and
    // two of the swords take the other two slots.
    holds(R"({ id: 1 type_id: 30001 num: 1 } { id: 2 type_id: 30002 num: 1 } { id: 3 type_id: 30001 num: 1 }
             { id: 4 type_id: 30002 num: 1 } { id: 5 type_id: 30001 num: 1 } { id: 6 type_id: 30002 num: 1 equip_card_id: 9 })");
    RecyclePanel& panel = open(RecyclePanel::kSell, 2);
    Node& equips = page(panel, "Equip2");
    tap(equips, "auto");
    EXPECT_EQ(slots(equips), "锁子甲 锁子甲 青龙刀 青龙刀 ");
    EXPECT_FALSE(equips.need<Button>("auto").looksEnabled());
    tap(equips, "auto");
    EXPECT_EQ(tips(), Strings{"槽位已满，无需重复操作"});
    tap(equips, "slot1.remove");
    // Removing an item leaves a gap. The others don't move up.
    EXPECT_EQ(slots(equips), "- 锁子甲 青龙刀 青龙刀 ");
    wait(3);
    tap(panel, "tab3");
    tap(page(panel, "Fabao2"), "auto");
    // With no treasure in the bag, the tip differs from the one for full slots.
    EXPECT_EQ(tips(), Strings{"材料数量不足"});
}

// Guan Yu has no horse. He wears a weapon that isn't strengthened, and a purple treasure.
TEST_F(RecycleTest, AutoFillSkipsItemsThatHeroesOrLordCouldWear) {
    const std::string wearer = " num: 1 equip_card_id: " + std::to_string(uidOf(kGuanYu)) + " } ";
    const std::string worn = "{ id: 1 type_id: 30001" + wearer + "{ id: 2 type_id: 30002" + wearer +
                             "{ id: 3 type_id: 71004" + wearer + "{ id: 4 type_id: 110115 num: 1 } ";
    const std::string horse = "{ id: 10 type_id: 38001 num: 1 } ", sword = "{ id: 11 type_id: 30001 num: 1 } ";
    // Item 11 equals the worn sword and may go, while item 12 is the same sword strengthened once
    // and stays. Of the treasures next to the worn 71004, 71003 goes and 71005 stays. One of the
    // two spare helmets is kept as well.
    holds(worn + horse + sword +
          "{ id: 12 type_id: 30001 num: 1 strength_level: 1 } { id: 13 type_id: 71003 num: 1 } "
          "{ id: 14 type_id: 71005 num: 1 } { id: 15 type_id: 110114 num: 1 } { id: 16 type_id: 110116 num: 1 }");
    push<msg::msgs10400>(card(kGuanYu,
                              "level: 20 equips_pos: 1 equips_id: 1 equips_pos: 2 equips_id: 2 "
                              "magic_weapon_id: 3"));
    push<msg::msgs10420>();
    RecyclePanel& panel = open(RecyclePanel::kSell, 1);
    const std::pair<int, std::string> cases[] = {
        {2, "青龙刀 - - - "}, {3, "巨阙剑 - - - "}, {5, "君主头盔·玄铁 - - - "}};
    // The index is the number of the tab. Tabs start at 1, so the first entry is a filler.
    const char* kPages[] = {"", "Hero2", "Equip2", "Fabao2", "EquipSpall2", "PrincipalEquip2"};
    for (const auto& [tab, filled] : cases) {
        tap(panel, "tab" + std::to_string(tab));
        // Tells the panel that the lord wears item 4. The message comes after the tab was tapped
        // because opening the lord's page requests this data.
        push<msg::msgs10459>("msg_role_equip_info { equip_list { pos: 1 item_uid: 4 } }");
        Node& shown = page(panel, kPages[tab]);
        tap(shown, "auto");
        EXPECT_EQ(slots(shown), filled);
    }
    // Now only worn items and the horse are left. The horse could still be picked by hand, so the
    // button is grey and the tip differs from the one for a bag without material.
    holds(worn + horse);
    tap(panel, "tab2");
    EXPECT_FALSE(page(panel, "Equip2").need<Button>("auto").looksEnabled());
    wait(3);
    tap(page(panel, "Equip2"), "auto");
    EXPECT_EQ(tips(), Strings{"剩下的都还用得上，如仍要回收，请点空位自行挑选"});
}

// Guan Yu has no horse. His treasure needs two copies for its next star, his tactics item one.
TEST_F(RecycleTest, AutoFillKeepsOnlyAsManyItemsAsHeroesNeed) {
    const std::string wearer = " num: 1 equip_card_id: " + std::to_string(uidOf(kGuanYu)) + " } ";
    std::string items = "{ id: 1 type_id: 71004" + wearer + "{ id: 2 type_id: 201301" + wearer +
                        "{ id: 10 type_id: 38001 num: 1 strength_level: 1 } ";
    // The offsets 0, 10 and 20 keep the uids apart: horses get 11 to 13, treasures 21 to 23 and
    // tactics 31 to 33. None of them clashes with the items 1, 2 and 10 above.
    for (int uid = 11; uid <= 13; ++uid) {
        for (const auto& [kind, itemId] : {std::pair(0, 38001), {10, 71004}, {20, 201301}})
            items += "{ id: " + std::to_string(kind + uid) + " type_id: " + std::to_string(itemId) + " num: 1 } ";
    }
    holds(items);
    own(card(kGuanYu, "level: 60 quality: 7 magic_weapon_id: 1 tactics_info { tactics_id_list: 2 }"));
    RecyclePanel& panel = open(RecyclePanel::kSell, 2);
    // The strengthened horse 10 is the one kept for the hero, so the three plain ones go. Of three
    // spare treasures two are kept and one goes, and of three tactics items one is kept and two
    // go.
    for (const auto& [tab, name, filled] : {std::tuple(2, "Equip2", "驽马 驽马 驽马 - "),
                                            {3, "Fabao2", "承影剑 - - - "},
                                            {7, "Tactics2", "枪谱·一卷 枪谱·一卷 - - "}}) {
        tap(panel, "tab" + std::to_string(tab));
        tap(page(panel, name), "auto");
        EXPECT_EQ(slots(page(panel, name)), filled);
    }
}

// Two heroes wear swords of the same kind. The first kind needs three copies and a sword blank (剑胚) to ascend. The
// second kind can't ascend, and copies of the third kind aren't kept because of its low quality.
TEST_F(RecycleTest, AutoFillKeepsCopiesForNextAscentOfGoodEquipment) {
    // Six copies less the two worn ones leave four. For 32005 three of them are kept and one goes.
    // The need is counted once although two heroes wear the sword, otherwise six copies would be
    // kept and no slot filled.
    for (const auto& [itemId, filled] : {std::pair(32005, "龙泉剑 - - - "),
                                         {32006, "赤霄剑 赤霄剑 赤霄剑 赤霄剑 "},
                                         {32001, "铁剑 铁剑 铁剑 铁剑 "}}) {
        std::string items;
        for (int uid = 1; uid <= 6; ++uid)
            items += "{ id: " + std::to_string(uid) + " type_id: " + std::to_string(itemId) +
                     " num: 1 equip_card_id: " +
                     std::to_string(uid == 1   ? uidOf(kGuanYu)
                                    : uid == 2 ? uidOf(kZhangFei)
                                               : 0) +
                     " } ";
        holds(items);
        own(card(kGuanYu, "equips_pos: 1 equips_id: 1") + card(kZhangFei, "equips_pos: 1 equips_id: 2"));
        RecyclePanel& panel = open(RecyclePanel::kSell, 2);
        tap(page(panel, "Equip2"), "auto");
        EXPECT_EQ(slots(page(panel, "Equip2")), filled);
        panel.close();
        wait(1);
    }
}

TEST_F(RecycleTest, AutoFillSkipsFragmentsThatTheirHeroNeeds) {
    const std::string stars = "quality: 5 starLv: 25 ";
    // Both heroes have the same quality and stars. Only Zhao Yun's card also lists skill and
    // runestone positions, and only his fragments are offered.
    own(card(kHuangZhong, stars) + card(kZhaoYun, stars + "pos: [1, 2, 3, 4, 5, 6] skill_id_list: [0, 0, 0, 0, 0, 0] "
                                                          "runestone_pos_list: [1, 2] runestone_id_list: [0, 0]"));
    holds("{ id: 1 type_id: 20002 num: 3 } { id: 2 type_id: 20005 num: 3 } { id: 3 type_id: 20006 num: 3 }");
    Node& pieces = page(open(RecyclePanel::kSell, 1), "Hero2");
    tap(pieces, "auto");
    EXPECT_EQ(slots(pieces), "赵云碎片 - - - ");
}

TEST_F(RecycleTest, RecycleButtonShowsTipWhileSlotsAreEmpty) {
    for (const auto& [group, name] : {std::pair(RecyclePanel::kReborn, "Equip1"), {RecyclePanel::kSell, "Equip2"}}) {
        RecyclePanel& panel = open(group, 2);
        tap(page(panel, name), "action");
        EXPECT_EQ(tips(), Strings{"请先点击空位放入"});
        EXPECT_EQ(scene().getDialog<RecyclePreviewPanel>(), nullptr);
        panel.close();
        wait(5);
    }
}

TEST_F(RecycleTest, SlotIsClearedWhenItsItemIsGone) {
    holds("{ id: 1 type_id: 30001 num: 1 } { id: 2 type_id: 30002 num: 1 }");
    RecyclePanel& panel = open(RecyclePanel::kSell, 2);
    Node& equips = page(panel, "Equip2");
    tap(equips, "auto");
    ASSERT_EQ(slots(equips), "锁子甲 青龙刀 - - ");
    // A count of 0 takes the item out of the bag. Its slot is emptied while the sword stays in the
    // second one, and the request below names just the sword.
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 30002 num: 0 }");
    EXPECT_EQ(slots(equips), "- 青龙刀 - - ");
    tap(equips, "action");
    tap(preview(), "confirm");
    EXPECT_SENT("msgc10606", "item_id: 1 item_count: 1");
}

TEST_F(RecycleTest, AutoFillButtonIsGreyUntilItemFits) {
    const auto& fill = page(open(RecyclePanel::kSell, 2), "Equip2").need<Button>("auto");
    EXPECT_FALSE(fill.looksEnabled());
    // The page stays open and the button is the same object, so this checks that a bag update
    // alone refreshes it.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 30001 num: 1 }");
    EXPECT_TRUE(fill.looksEnabled());
}

TEST_F(RecycleTest, FirstHeroResetOfWeekIsFree) {
    push<msg::msgs10400>("gold_reset_times: 1");
    clearSent();
    RecyclePanel& panel = open(RecyclePanel::kReborn, 1);
    Node& heroes = page(panel, "Hero1");
    // One reset is already recorded, so the page doesn't offer a free one yet.
    ASSERT_FALSE(isShown(heroes, "free"));
    constexpr int64_t kMonday = 1'700'409'600'000;  // 2023-11-20 00:00 in UTC+8
    push<msg::msgs10202>("cur_time: " + std::to_string(kMonday));
    // No new reset count arrives from the server. The open page has to notice by itself that the
    // recorded reset belongs to an earlier week.
    EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    EXPECT_TRUE(isShown(heroes, "free"));
}

TEST_F(RecycleTest, StacksAreRecycledInOneRequestAndTreasuresOneByOne) {
    holds("{ id: 1 type_id: 20001 num: 7 } { id: 2 type_id: 71005 num: 1 } { id: 3 type_id: 71005 num: 1 }");
    RecyclePanel& panel = open(RecyclePanel::kSell, 1);
    tap(page(panel, "Hero2"), "slot1.add");
    tapCell(needDialog<PropChoosePanel>(), 1);
    tap(needDialog<PropChoosePanel>(), "confirm");
    wait(1);
    tap(page(panel, "Hero2"), "action");
    // Seven fragments at 5 souls each give 35.
    EXPECT_EQ(listed(preview()), "将魂x35 ");
    tap(preview(), "confirm");
    EXPECT_SENT("msgc10606", "item_id: 1 item_count: 7");
    // The reply is still outstanding, so a second tap on confirm must not send the stack again.
    tap(preview(), "confirm");
    EXPECT_NOTHING_SENT();
    push<msg::msgs10606>();
    wait(1);
    EXPECT_EQ(scene().getDialog<RecyclePreviewPanel>(), nullptr);
    EXPECT_EQ(slots(page(panel, "Hero2")), "- - - - ");

    tap(panel, "tab3");
    Node& treasures = page(panel, "Fabao2");
    tap(treasures, "auto");
    tap(treasures, "action");
    EXPECT_EQ(listed(preview()), "灵气丹x2千 ");
    EXPECT_TRUE(isShown(preview(), "warning"));
    tap(preview(), "confirm");
    EXPECT_SENT("msgc10442", "item_id: 3 type: 3");
    EXPECT_SENT("msgc10442", "item_id: 2 type: 3");
    // The reward of the successful requests is shown after the last reply.
    push<msg::msgs10442>("type: 3");
    // One of the two replies is still missing, so both treasures stay in their slots.
    EXPECT_EQ(slots(treasures), "轩辕剑 轩辕剑 - - ");
    // The second request fails, but the first one succeeded. That is enough to clear the slots and
    // show a reward, unlike a batch in which nothing succeeded.
    push<msg::msgs10442>("err_code: 99999");
    EXPECT_EQ(slots(treasures), "- - - - ");
    EXPECT_NE(scene().find("RewardTips"), nullptr);
}

TEST_F(RecycleTest, RefusedRecyclingKeepsSlotsFilled) {
    holds("{ id: 1 type_id: 110116 num: 1 } { id: 2 type_id: 110316 num: 1 }");
    RecyclePanel& panel = open(RecyclePanel::kSell, 5);
    EXPECT_SENT("msgc10459", "");
    // The lord wears item 2, which leaves item 1 as the one to recycle.
    push<msg::msgs10459>("msg_role_equip_info { equip_list { pos: 1 item_uid: 2 } }");
    EXPECT_TRUE(page(panel, "PrincipalEquip2").need<Button>("auto").looksEnabled());
    tap(page(panel, "PrincipalEquip2"), "auto");
    tap(page(panel, "PrincipalEquip2"), "action");
    EXPECT_EQ(listed(preview()), "金币x50万 寒天石x10 玄铁x20 ");
    tap(preview(), "confirm");
    EXPECT_SENT("msgc10442", "item_id: 1 type: 5");
    // This is the only reply, so nothing was recycled. The preview stays open, and confirm has to
    // work again instead of waiting for an answer, as the repeated request below shows.
    push<msg::msgs10442>("err_code: 99999");
    wait(1);
    EXPECT_NE(scene().getDialog<RecyclePreviewPanel>(), nullptr);
    EXPECT_EQ(slots(page(panel, "PrincipalEquip2")), "君主头盔·玄铁 - - - ");
    tap(preview(), "confirm");
    EXPECT_SENT("msgc10442", "item_id: 1 type: 5");
}

TEST_F(RecycleTest, AutoFillSkipsEquipmentAndInscriptionsOfLord) {
    holds(
        R"({ id: 1 type_id: 120011 num: 1 } { id: 2 type_id: 120011 num: 1 lock: true } { id: 3 type_id: 120011 num: 1 })");
    RecyclePanel& panel = open(RecyclePanel::kSell, 6);
    Node& inscriptions = page(panel, "Mwen2");
    // Item 1 sits at index 1, and index 2 is empty because the list has just one uid. Item 2 is
    // locked, so item 3 is the only one left to fill in.
    push<msg::msgs10459>(
        "msg_role_equip_info { alabaster_list { pos: 2 index_list: 1 index_list: 2 item_uid_list: 1 } }");
    tap(inscriptions, "auto");
    EXPECT_EQ(slots(inscriptions), "铭文·力 - - - ");
    tap(inscriptions, "slot1.remove");
    // Item 3 moves into the empty index 2, so nothing is free any more.
    push<msg::msgs10447>("item_id: 3 pos: 2 index: 2");
    tap(inscriptions, "auto");
    EXPECT_EQ(slots(inscriptions), "- - - - ");
    // An item_id of 0 empties the place. Item 1 leaves index 1 and can be recycled again.
    push<msg::msgs10447>("item_id: 0 pos: 2 index: 1");
    tap(inscriptions, "auto");
    EXPECT_EQ(slots(inscriptions), "铭文·力 - - - ");

    holds("{ id: 4 type_id: 110114 num: 1 } { id: 5 type_id: 110116 num: 1 }");
    tap(panel, "tab5");
    push<msg::msgs10459>("msg_role_equip_info { equip_list { pos: 1 item_uid: 5 } }");
    tap(page(panel, "PrincipalEquip2"), "auto");
    EXPECT_EQ(slots(page(panel, "PrincipalEquip2")), "君主头盔·玄铁 - - - ");
}

TEST_F(RecycleTest, ChooserRefusesMoreItemsThanFreeSlots) {
    holds("{ id: 1 type_id: 30001 num: 1 } { id: 2 type_id: 30001 num: 1 } { id: 3 type_id: 30002 num: 1 }");
    RecyclePanel& panel = open(RecyclePanel::kSell, 2);
    Node& equips = page(panel, "Equip2");
    tap(equips, "auto");
    // These arrive after the auto fill, so three slots are taken and one is free for two new
    // items.
    push<msg::msgs10601>("bag_item_list { id: 4 type_id: 30001 num: 1 } bag_item_list { id: 5 type_id: 30002 num: 1 }");
    tap(equips, "slot4.add");
    auto& chooser = needDialog<PropChoosePanel>();
    tapCell(chooser, 4);
    tapCell(chooser, 5);
    // The second choice is refused and the first one stays. Slot 4 therefore gets the sword, item
    // 4, and not the armour, item 5.
    EXPECT_EQ(tips(), Strings{"槽位不足"});
    tap(chooser, "confirm");
    EXPECT_EQ(slots(equips), "锁子甲 青龙刀 青龙刀 青龙刀 ");
}

// One finger taps on the slot and another one on the close button.
TEST_F(RecycleTest, ItemChooserClosesWithRecyclePanel) {
    holds("{ id: 1 type_id: 30001 num: 1 }");
    for (const int group : {RecyclePanel::kReborn, RecyclePanel::kSell}) {
        RecyclePanel& panel = open(group, 2);
        Node& slots = page(panel, group == RecyclePanel::kReborn ? "Equip1" : "Equip2");
        Input& input = Application::instance().input();
        const Vec add = slots.need("slot1.add").worldBox().getCenterXY(),
                  close = panel.need("close").worldBox().getCenterXY();
        // Both touches begin before either ends, so the close button is already pressed when the
        // chooser opens. Its release must not close the panel underneath.
        input.push(Input::Phase::Began, 0, add);
        input.push(Input::Phase::Began, 1, close);
        frame();
        input.push(Input::Phase::Ended, 0, add);
        input.push(Input::Phase::Ended, 1, close);
        wait(1);
        ASSERT_NE(scene().getDialog<PropChoosePanel>(), nullptr);
        EXPECT_FALSE(panel.isClosing());
        // Closed from code, the panel has to take the chooser with it. Otherwise the chooser would
        // stay open without the slots it fills.
        panel.close();
        wait(1);
        EXPECT_EQ(scene().getDialog<PropChoosePanel>(), nullptr);
    }
}

TEST_F(RecycleTest, ShopForLordEquipmentIsLockedUntilLevel55) {
    // Replaces the level 60 from SetUp with the last level before the limit.
    push<msg::msgs10200>("id: 1 level: 54");
    RecyclePanel& panel = open(RecyclePanel::kSell, 5);
    push<msg::msgs10459>();
    tap(page(panel, "PrincipalEquip2"), "jump");
    EXPECT_EQ(tips(), Strings{"君主55级开启"});
}

TEST_F(RecycleTest, RecyclingValuableTacticsNeedsConfirmation) {
    holds("{ id: 1 type_id: 16001 num: 1 } { id: 2 type_id: 16002 num: 1 } { id: 3 type_id: 16002 num: 1 }");
    RecyclePanel& panel = open(RecyclePanel::kSell, 7);
    Node& tactics = page(panel, "Tactics2");
    EXPECT_FALSE(isShown(tactics, "jump"));
    tap(tactics, "auto");
    // Auto fill leaves out both copies of "奇袭·二". They have to be picked by hand, and that leads
    // to the question below.
    EXPECT_EQ(slots(tactics), "奇袭 - - - ");
    tap(tactics, "slot2.add");
    auto& chooser = needDialog<PropChoosePanel>();
    tapCell(chooser, 2);
    tapCell(chooser, 3);
    // The second tap on item 2 takes it out of the choice again, so item 3 alone is confirmed.
    // Item 2 is still available for the second round.
    tapCell(chooser, 2);
    tap(chooser, "confirm");
    auto* question = scene().getDialog<CostConfirmPanel>();
    ASSERT_NE(question, nullptr);
    // The choice reaches the slots only after the question is answered.
    EXPECT_EQ(slots(tactics), "奇袭 - - - ");
    tap(*question, "prices.notips");
    tap(*question, "ok");
    wait(1);
    EXPECT_EQ(slots(tactics), "奇袭 奇袭·二 - - ");
    EXPECT_EQ(scene().getDialog<PropChoosePanel>(), nullptr);
    // The player has ticked "don't ask again", so there is no second question.
    tap(tactics, "slot3.add");
    tapCell(needDialog<PropChoosePanel>(), 2);
    tap(needDialog<PropChoosePanel>(), "confirm");
    wait(1);
    EXPECT_EQ(slots(tactics), "奇袭 奇袭·二 奇袭·二 - ");
    EXPECT_EQ(scene().getTopDialog(), &panel);
}

TEST_F(RecycleTest, EquipmentResetShowsReturnedItemsAndCostsDiamondsTheSecondTime) {
    holds("{ id: 1 type_id: 30001 num: 1 strength_level: 1 } { id: 2 type_id: 30001 num: 1 }");
    RecyclePanel& panel = open(RecyclePanel::kReborn, 2);
    Node& equip = page(panel, "Equip1");
    tap(equip, "slot1.add");
    // Item 2 was never strengthened, so a reset would return nothing. It can be put into the slot,
    // but the action button is grey and answers with a tip.
    tapCell(needDialog<PropChoosePanel>(), 2);
    wait(1);
    EXPECT_FALSE(equip.need<Button>("action").looksEnabled());
    tap(equip, "action");
    EXPECT_EQ(tips(), Strings{"无法重生"});
    tap(equip, "slot1.remove");
    tap(equip, "slot1.add");
    tapCell(needDialog<PropChoosePanel>(), 1);
    wait(1);
    EXPECT_TRUE(isShown(equip, "free"));
    tap(equip, "action");
    EXPECT_SENT("msgc12800", "item_uid: 1 item_id: 30001 type_id: 1");
    // The preview opens before the server has answered, so its list is still empty.
    EXPECT_EQ(listed(preview()), "");
    // The reply names just the item. The gold and stones listed afterwards are not part of this
    // message.
    push<msg::msgs12800>("item_uid: 1");
    EXPECT_EQ(listed(preview()), "金币x4万 强化石x24 ");
    tap(preview(), "confirm");
    EXPECT_SENT("msgc10442", "item_id: 1 type: 1");
    // The count of 1 uses up the free reset, which is why the page shows a price from here on.
    push<msg::msgs10442>("type: 1 equip_reborn_num: 1");
    wait(1);
    EXPECT_EQ(scene().getDialog<RecyclePreviewPanel>(), nullptr);
    // The next reset costs diamonds and needs a confirmation.
    EXPECT_EQ(textOf(equip, "price.value"), "50");
    tap(equip, "slot1.add");
    tapCell(needDialog<PropChoosePanel>(), 1);
    tap(equip, "action");
    push<msg::msgs12800>("item_uid: 1");
    // Opening the preview has sent another msgc12800. It is dropped so that the next check sees
    // only what the confirm button does.
    clearSent();
    tap(preview(), "confirm");
    EXPECT_NOTHING_SENT();
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc10442", "item_id: 1 type: 1");
}

TEST_F(RecycleTest, HeroChooserForResetHidesDeputies) {
    push<msg::msgs10400>(card(kGuanYu, "level: 20") + card(kZhangFei, "level: 1"));
    push<msg::msgs10420>();
    hero(kGuanYu).setDeputy({kZhangFei, 0});
    RecyclePanel& panel = open(RecyclePanel::kReborn, 1);
    tap(page(panel, "Hero1"), "slot1.add");
    wait(1);
    auto& chooser = needDialog<RecycleHeroChoosePanel>();
    const Rect list = chooser.need("scrollView").worldBox();
    tapAt({list.x + 150, list.y + list.height - 50});  // where a second hero would be
    // The chooser would close after a choice. That it stays open shows that the place is empty and
    // the deputy isn't listed.
    EXPECT_FALSE(chooser.isClosing());
    tapAt({list.x + 50, list.y + list.height - 50});
    wait(1);
    EXPECT_EQ(slots(page(panel, "Hero1"), 1), "关羽 ");
    // A hero with a deputy can't be reset, so the deputy is removed before the action is tapped.
    hero(kGuanYu).setDeputy({0, 0});
    clearSent();
    tap(page(panel, "Hero1"), "action");
    tap(preview(), "confirm");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc10416", "card_id: " + std::to_string(uidOf(kGuanYu)));
    // The reply closes the preview, and its reset count moves the price for the next hero to 100.
    push<msg::msgs10416>("card_id: " + std::to_string(uidOf(kGuanYu)) + " gold_reset_times: 1");
    wait(1);
    EXPECT_EQ(scene().getDialog<RecyclePreviewPanel>(), nullptr);
    EXPECT_EQ(textOf(page(panel, "Hero1"), "price.value"), "100");
}

TEST_F(RecycleTest, HeroCannotBeRebornBeforeHeWasTrained) {
    own(card(kGuanYu, "level: 1"));
    RecyclePanel& panel = open(RecyclePanel::kReborn, 1);
    Node& heroes = page(panel, "Hero1");
    tap(heroes, "slot1.add");
    tap(needDialog<RecycleHeroChoosePanel>(), "scrollView.updateItem1");
    wait(1);
    // At level 1 there is nothing to give back, so the button is grey and a tap shows the reason
    // instead of a preview.
    EXPECT_FALSE(heroes.need<Button>("action").looksEnabled());
    tap(heroes, "action");
    EXPECT_EQ(tips(), Strings{"没有任何物品需要返还，你不需要重置"});
    EXPECT_EQ(scene().getDialog<RecyclePreviewPanel>(), nullptr);
    // The player trains the hero in a dialog that he opens from here.
    push<msg::msgs10401>(card(kGuanYu, "level: 2", "card"));
    EXPECT_TRUE(heroes.need<Button>("action").looksEnabled());
}

TEST_F(RecycleTest, HeroResetIsRefusedWhileHeroIsBusyOrEquipped) {
    push<msg::msgs10400>(card(kGuanYu, "level: 20") + card(kZhangFei, "level: 1"));
    push<msg::msgs10420>();
    holds("{ id: 9 type_id: 123 num: 2 } { id: 77 type_id: 30001 num: 1 }");
    auto& panel = scene().openDialog<RecyclePreviewPanel>({.heroId = kGuanYu, .cost = 60, .handler = [&](int pay) {
                                                               EXPECT_EQ(pay, 0);  // a reset card pays for it
                                                               heroes().onResetHeroRequest(kGuanYu);
                                                           }});
    // The player holds two of item 123 and needs one. The price shows this instead of the cost of
    // 60.
    EXPECT_EQ(textOf(panel, "price.value"), "2 / 1");
    Hero& guanYu = hero(kGuanYu);
    // Each case sets up one obstacle and takes it away again, so the next case meets only its own.
    // After the last one the hero is free, and the same button sends the request.
    struct {
        std::function<void()> hinder, free;
        std::string tip;
    } cases[] = {
        {[&] { push<msg::msgs11200>("rank_level: 2"); }, [&] { push<msg::msgs11200>("rank_level: 3"); },
         "官职等级达到乡长Ⅰ开启武将重置功能"},
        {[&] { guanYu.setState(HeroState::kInMarch); }, [&] { guanYu.setState(HeroState::kInFree); },
         "武将不在空闲状态不能重置"},
        {[&] { guanYu.setDeputy({kZhangFei, 0}); }, [&] { guanYu.setDeputy({0, 0}); }, "请先卸下副将在进行重置"},
        {[&] { guanYu.setEquip({0, 0, 77}); }, [&] { guanYu.setEquip({}); }, "请先卸下装备再进行重置"}};
    for (const auto& [hinder, free, tip] : cases) {
        wait(3);
        hinder();
        tap(panel, "confirm");
        EXPECT_EQ(tips(), Strings{tip});
        EXPECT_NOTHING_SENT();
        free();
    }
    tap(panel, "confirm");
    EXPECT_SENT("msgc10416", "card_id: " + std::to_string(uidOf(kGuanYu)));
    EXPECT_TRUE(panel.need<Button>("confirm").looksEnabled());
    // In the case above, the equipment was put on while the preview was open and the refusal came
    // as a tip. A preview opened for a hero who already wears something starts with a grey button.
    guanYu.setEquip({0, 0, 77});
    EXPECT_FALSE(scene().openDialog<RecyclePreviewPanel>({.heroId = kGuanYu}).need<Button>("confirm").looksEnabled());
}
