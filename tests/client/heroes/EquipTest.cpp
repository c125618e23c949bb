/*
 * Plays the server and the player for the client's equipment panels: it pushes server messages
 * written as protobuf text, taps widgets by path, and checks the texts shown, the chosen piece and
 * the requests sent back. The fixture fills the bag, the hero cards and the lord level, and
 * EquipManager holds the resulting pieces as state that carries through a test. This state has to
 * be in place before a panel opens, because opening already selects a piece and can send a
 * request. Requests and replies are separate steps, so the tests also check what the client shows
 * in between.
 */
#include "Equip/EquipManager.h"

#include "Bag/DepotItemView.h"
#include "Equip/EquipChoosePanel.h"
#include "Equip/EquipClearMasterPanel.h"
#include "Equip/EquipClearStonePanel.h"
#include "Equip/EquipStrengthPanel.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Questions/CostConfirmPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Hero.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;
using Attributes = Equip::Attributes;
using SubTab = EquipStrengthPanel::EquipSubTabType;

using namespace AttrType;
// kSword turns into kBronze when it ascends, which is why both are worn at position 1, while kMail
// is worn at position 2.
constexpr int kSword = 32001, kBronze = 32002, kMail = 30002;

// State changes through pushed messages instead of setters. holds() and lord() also empty the
// record of sent messages, while changes() keeps it, so requests that a bag change sets off can
// still be checked.
class EquipTest : public HeroTest {
protected:
    // Level 60 is above the levels 49 and 50 at which washing and further strengthening open, so
    // tests that aren't about these locks need no level of their own.
    void SetUp() override {
        HeroTest::SetUp();
        lord(60);
    }
    // A test can call this again halfway through to move the lord across a limit. Gold and
    // diamonds go back to the same amounts each time.
    void lord(int level) {
        push<msg::msgs10200>("id: 1 level: " + std::to_string(level) + " gold: 900000 diamond: 1000");
        clearSent();
    }
    // Builds one entry in protobuf text format. The text in more is placed before the closing
    // brace, so it can carry further fields of the entry, and the trailing space lets entries be
    // joined with +. A count of 0 tells the client that the piece is gone.
    static std::string piece(int64_t uid, int type, const std::string& more = {}, int count = 1) {
        return "bag_item_list { id: " + std::to_string(uid) + " type_id: " + std::to_string(type) +
               " num: " + std::to_string(count) + " " + more + " } ";
    }
    // Slots are numbered from 1 in the order of the ids: washed({10, 12}) puts 10 into slot 1 and
    // 12 into slot 2. A gap between slots can't be expressed.
    static std::string washed(std::initializer_list<int> ids) {
        std::string all;
        int slot = 0;
        for (const int id : ids)
            all += "wash_attribute { index: " + std::to_string(++slot) + " wash_id: " + std::to_string(id) + " } ";
        return all;
    }
    // The push stands for the complete bag, so a test can call this once per case without taking
    // away the pieces of the case before.
    void holds(const std::string& items) {
        push<msg::msgs10600>(items);
        clearSent();
    }
    // Updates just the entries it names and leaves the rest of the bag as it was.
    void changes(const std::string& items) { push<msg::msgs10601>(items); }
    // The lookup gives null for a uid that isn't in the bag, so use this for pieces that are
    // surely there and ask the manager directly when a piece may be missing.
    const Equip& equip(int64_t uid) { return *EquipManager::instance().getEquip(uid); }

    // 关羽 wears the pieces 1 and 2, 张飞 wears piece 3. Nobody has a horse.
    void dress() {
        const std::string guan = "equip_card_id: " + std::to_string(uidOf(kGuanYu));
        // Pieces 4 and 5 have no wearer, and 5 is the better one. The stacks 901 and 902 hold the
        // items that levelling and washing consume.
        holds(piece(1, kSword, "strength_level: 1 " + guan) + piece(2, kMail, guan) +
              piece(3, kBronze, "equip_card_id: " + std::to_string(uidOf(kZhangFei))) + piece(4, kSword) +
              piece(5, kBronze, "strength_level: 2") + piece(900, 151, "", 5000) + piece(901, 275, "", 5000) +
              piece(902, 137, "", 70));
        // The cards repeat what equip_card_id says in the bag entries. equips_pos and equips_id
        // are parallel lists: 关羽 has piece 1 at position 1 and piece 2 at position 2. Change both
        // places together, or bag and cards contradict each other.
        push<msg::msgs10400>(card(kGuanYu, "equips_pos: 1 equips_id: 1 equips_pos: 2 equips_id: 2") +
                             card(kZhangFei, "equips_pos: 1 equips_id: 3"));
        push<msg::msgs10420>();
        clearSent();
    }
    EquipStrengthPanel& open(EquipStrengthPanel::Args args) {
        auto& panel = scene().openDialog<EquipStrengthPanel>(args);
        wait(1);
        return panel;
    }
    Node& page(EquipStrengthPanel& panel, const char* name) { return *panel.getTabNode(name); }
};

}  // namespace

TEST_F(EquipTest, EquipmentAttributesIncludeStrengtheningLevelAndWashing) {
    holds(piece(1, kSword, "strength_level: 2 level: 10 " + washed({1, 12})) + piece(2, 32006, "strength_level: 10"));
    const Equip& sword = equip(1);
    EXPECT_EQ(sword.getAddAttr(), (Attributes{{kPower, 37.275}, {kIntelligence, 24.85}}));
    EXPECT_EQ(sword.getAddAttr(EquipCalcMode::kStrength, 3), (Attributes{{kPower, 47.5125}, {kIntelligence, 31.675}}));
    // 42.525 is the power of kBronze at strengthening level 2, so the preview changes the type and
    // keeps the strengthening level.
    EXPECT_EQ(sword.getAddAttr(EquipCalcMode::kAscend), (Attributes{{kPower, 42.525}, {kIntelligence, 28.35}}));
    // Washing adds entries of its own instead of raising existing ones, so power appears twice:
    // 37.275 from the piece itself and 3 from wash id 1. The second intelligence entry, 6, comes
    // from wash id 12.
    EXPECT_EQ(sword.getAddAttr(EquipCalcMode::kWash), (Attributes{{kPower, 37.275},
                                                                  {kIntelligence, 24.85},
                                                                  {kPower, 3},
                                                                  {kIntelligence, 6},
                                                                  {kPhyAttack, 21},
                                                                  {kMagicAttack, 21},
                                                                  {kMaxHp, 84}}));
    // Level 0 still yields the three attributes with the value 0, but level 101, above the highest
    // level 100, yields an empty result.
    EXPECT_EQ(sword.getUpLevelAttr(0), (Attributes{{kPhyAttack, 0}, {kMagicAttack, 0}, {kMaxHp, 0}}));
    EXPECT_TRUE(sword.getUpLevelAttr(101).empty());
    EXPECT_EQ(sword.getClearTotalLevel(), 3);
    EXPECT_EQ(sword.getUpLevelCost(12), (std::map<int, int64_t>{{275, 50}}));
    // Nothing follows type 32006, so there is no ascended piece to preview and the result is
    // empty.
    EXPECT_TRUE(equip(2).getAddAttr(EquipCalcMode::kAscend).empty());
    EXPECT_EQ(equip(2).getStrengthUpConfig()->id, 1010);
}

// A bag change alone must reach the hero's stored attributes, because no new card message is
// pushed here.
TEST_F(EquipTest, HeroGetsNewAttributesWhenWornPieceImproves) {
    dress();
    const Hero& guan = hero(kGuanYu);
    const std::string worn = " equip_card_id: " + std::to_string(uidOf(kGuanYu));
    const auto power = [&] { return guan.getAttribute().getStored(kPower); };
    const double before = power();
    changes(piece(1, kSword, "strength_level: 2" + worn));
    // The sword gives 31.7625 power at strengthening level 1 and 37.275 at level 2, so the hero
    // gains 5.5125.
    EXPECT_NEAR(power() - before, 37.275 - 31.7625, 1e-9);
    // The uid stays 1 while the type changes, as it does after an ascent. The gain is again
    // measured from the start: 42.525 from the bronze sword plus 50 from wash id 10, minus
    // 31.7625, makes 60.7625. It would be larger if the old piece still counted.
    changes(piece(1, kBronze, "strength_level: 2 " + washed({10}) + worn));
    EXPECT_NEAR(power() - before, 42.525 + 50 - 31.7625, 1e-9);
}

TEST_F(EquipTest, AscendingTakesLeastImprovedPiecesAsMaterials) {
    holds(piece(1, kSword, "strength_level: 10") + piece(2, kSword) + piece(3, kSword, "level: 1") +
          piece(4, kSword, "equip_card_id: 77") + piece(5, kBronze) + piece(6, kSword) + piece(7, kSword));
    const EquipManager& manager = EquipManager::instance();
    // The better type comes first, then the higher strengthening level, then the lower uid. The
    // level of piece 3 doesn't move it ahead of piece 2, and piece 4 is missing because a card
    // wears it.
    EXPECT_EQ(manager.getEquipUnWeared(), (std::vector<int64_t>{5, 1, 2, 3, 6, 7}));
    EXPECT_TRUE(manager.getEquipUnWeared(EquipPos::kHorse).empty());
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Ascend, .equipUid = 2});
    tap(page(panel, "EquipAscendNode"), "putin");
    clearSent();
    tap(page(panel, "EquipAscendNode"), "ascendbotton");
    // Piece 3 is passed over because it has been levelled. Piece 1 is taken although its
    // strengthening level is 10, so strengthening doesn't protect a piece here. Piece 5 has
    // another type.
    for (const char* uid : {"1", "6", "7"})
        EXPECT_SENT("msgc12800", "item_uid: " + std::string(uid) + " item_id: 32001 type_id: 2");
    // A push of the whole bag removes all pieces that it doesn't contain.
    holds(piece(2, kSword));
    EXPECT_EQ(manager.getEquip(1), nullptr);
}

TEST_F(EquipTest, RemovedPieceIsRecognizedByUidAlone) {
    dress();
    // The entry carries no type_id, so the client has to find the piece to remove without knowing
    // what it is.
    changes("bag_item_list { id: 4 num: 0 }");
    EXPECT_EQ(EquipManager::instance().getEquipUnWeared(), std::vector<int64_t>{5});
}

// ---------------------------------------------------------------- lists and tabs

TEST_F(EquipTest, SelectedPieceIsTheSameInListsAndTabs) {
    dress();
    auto& panel = open({.equipUid = 1, .heroId = kGuanYu});
    // The hero with more fight power is in the first row, so the row of 关羽 is worked out from both
    // values instead of being fixed.
    const std::string guan = "heroScrollView.updateItem" +
                             std::string(hero(kGuanYu).getFightPower() > hero(kZhangFei).getFightPower() ? "1" : "2");
    EXPECT_EQ(panel.getChosenUid(), 1);
    EXPECT_TRUE(isShown(panel, guan + ".weaponslot.jianhao"));
    tap(panel, guan + ".clothesslot");
    EXPECT_EQ(panel.getChosenUid(), 2);
    EXPECT_FALSE(isShown(panel, guan + ".weaponslot.jianhao"));
    EXPECT_TRUE(isShown(panel, guan + ".clothesslot.jianhao"));
    wait(1);
    tap(panel, guan.ends_with('1') ? "heroScrollView.updateItem2" : "heroScrollView.updateItem1");
    EXPECT_EQ(panel.getChosenUid(), 3);  // the first piece of the other hero

    wait(1);
    tap(panel, "backpack");
    EXPECT_EQ(panel.getChosenUid(), 5);  // the best piece in the bag
    EXPECT_EQ(EquipManager::instance().getEquip(panel.getChosenUid())->getHeroId(), 0);
    wait(1);
    tap(panel, "hero");
    EXPECT_NE(EquipManager::instance().getEquip(panel.getChosenUid())->getHeroId(), 0);
    wait(1);

    // The piece is taken off only when the server has replied.
    tap(panel, guan + ".clothesslot");
    wait(0.5f);
    // The mark jianhao lies on the chosen slot. Tapping the slot selects the piece, while tapping
    // the mark starts taking it off, which has to be confirmed first.
    tap(panel, guan + ".clothesslot.jianhao");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc10404", "id: " + std::to_string(uidOf(kGuanYu)) + " pos: 2 equip_id: 0");
    EXPECT_EQ(panel.getChosenUid(), 2);
    // The id 0 at position 2 empties that slot. The panel then has no chosen piece and hides its
    // page instead of moving on to another piece.
    push<msg::msgs10404>("card { id: " + std::to_string(uidOf(kGuanYu)) + " type_id: " + std::to_string(kGuanYu) +
                         " level: 1 equips_pos: 1 equips_id: 1 equips_pos: 2 equips_id: 0 }");
    EXPECT_EQ(panel.getChosenUid(), 0);
    EXPECT_FALSE(page(panel, "EquipStrengthNode").isShown());
}

TEST_F(EquipTest, HeroListScrollsToChosenPieceWhenReopened) {
    std::string cards, pieces;
    // Nine heroes give the list enough rows to scroll. Each sword uses the type id of its hero as
    // uid, which links card and piece without a table.
    for (const int id : {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kGuanPing, kCaoCao, kLuBu, kDiaoChan}) {
        pieces += piece(id, kSword, "equip_card_id: " + std::to_string(uidOf(id)));
        cards += card(id, "equips_pos: 1 equips_id: " + std::to_string(id));
    }
    holds(pieces + piece(4, kSword));
    own(cards);
    auto& panel = open({});
    const int64_t first = panel.getChosenUid();
    auto& list = panel.need<ScrollView>("heroScrollView");
    // Moves the list away from the first hero, so that returning to it has something to correct.
    list.scrollToBottom();
    tap(panel, "backpack");
    EXPECT_EQ(panel.getChosenUid(), 4);
    wait(1);
    tap(panel, "hero");
    EXPECT_EQ(panel.getChosenUid(), first);
    // At the top, the inner container's y is the view height minus the inner height. With a view
    // of 400 and a content of 900, that would be -500.
    EXPECT_EQ(list.getInnerPosition().y, list.getContentSize().height - list.getInnerSize().height) << "at its top";
}

TEST_F(EquipTest, EquipmentPanelListsOnlyOwnedHeroes) {
    dress();
    ASSERT_FALSE(hero(kLuBu).isGot());  // the client has created the hero, but the player doesn't own him
    auto& panel = open({});
    tap(panel, "see");
    wait(1);
    EXPECT_TRUE(isShown(panel, "heroScrollView.updateItem2"));
    // Two heroes are owned, so even after tapping "see" a third row must not exist.
    EXPECT_EQ(panel.find("heroScrollView.updateItem3"), nullptr);
}

TEST_F(EquipTest, EquipmentChooserOpensByItselfOnlyForRequestedEmptySlot) {
    dress();
    // Asks for a slot that is empty for this hero, which makes the panel open the chooser without
    // a tap.
    auto& panel = open({.equipType = EquipPos::kHorse, .heroId = kGuanYu});
    auto* chooser = panel.getDialog<EquipChoosePanel>();
    ASSERT_NE(chooser, nullptr);
    EXPECT_EQ(textOf(*chooser, "empty.text"), "没有闲置的装备可以换上");  // there is no horse in the bag
    chooser->close();
    wait(1);
    // The request for the horse slot is used up once the chooser has opened. Refreshing the hero
    // list must not open it a second time.
    tap(panel, "see");
    wait(1);
    EXPECT_EQ(panel.getDialog<EquipChoosePanel>(), nullptr);
}

TEST_F(EquipTest, StrengthenTabSelectsPieceBelowMaximum) {
    dress();
    const auto atItsEnd = [](int64_t uid, int type, int hero) {
        return piece(uid, type, "strength_level: 10 equip_card_id: " + std::to_string(uidOf(hero)));
    };
    // The wearers are repeated in the entries so that both pieces stay on their heroes. Piece 2,
    // not strengthened yet, is then the one worn piece below level 10.
    changes(atItsEnd(1, kSword, kGuanYu) + atItsEnd(3, kBronze, kZhangFei));
    EXPECT_EQ(open({.subTab = SubTab::Strength}).getChosenUid(), 2);
}

TEST_F(EquipTest, WashingTabIsLockedBelowLordLevel) {
    dress();
    lord(48);
    auto& panel = open({.equipUid = 1, .heroId = kGuanYu});
    tap(panel, "tep3");
    EXPECT_EQ(tips(), Strings{"君主达到49级解锁"});
    // The refused tap leaves the player on the levelling page, which is the page a panel opens
    // with by default.
    EXPECT_TRUE(page(panel, "EquipUpLevelNode").isShown());
}

// ---------------------------------------------------------------- strengthening and levels

TEST_F(EquipTest, FailedStrengtheningShowsNewLuck) {
    dress();
    auto& panel = open({.subTab = SubTab::Strength, .equipUid = 1, .heroId = kGuanYu});
    Node& tab = page(panel, "EquipStrengthNode");
    EXPECT_EQ(textOf(tab, "growth.chenggonglv"), "<New3>成功率：<A2>100%");
    // Switches to the other way of strengthening, which lowers the chance from 100% to 25% and is
    // sent as strengthen_type 1.
    tap(tab, "growth.fenye.di");
    EXPECT_EQ(textOf(tab, "growth.chenggonglv"), "<New3>成功率：<A2>25%");
    // The value 37.275 for strengthening level 2 is shown without its decimals.
    EXPECT_EQ(textOf(tab, "after.property1.value"), "+37");
    tap(tab, "growth.strengthenbotton");
    EXPECT_SENT("msgc10406", "id: 1 strengthen_type: 1");
    // The luck arrives with the bag entry, and the reply that follows just reports the failure.
    // The page must therefore read its progress from the piece.
    changes(piece(1, kSword, "strength_level: 1 process: 5 equip_card_id: " + std::to_string(uidOf(kGuanYu))));
    push<msg::msgs10406>("id: 1 succ: false");
    EXPECT_EQ(textOf(tab, "growth.lucky.completionnumber"), "5/40");
    EXPECT_EQ(textOf(tab, "growth.lucky.caption"), "幸运值");
    EXPECT_EQ(tips(), Strings{"强化失败，幸运值提升"});
    // Luck has reached its full 40, so the caption promises success. The bag change alone updates
    // it, without a reply to a request.
    changes(piece(1, kSword, "strength_level: 1 process: 40 equip_card_id: " + std::to_string(uidOf(kGuanYu))));
    EXPECT_EQ(textOf(tab, "growth.lucky.caption"), "下次必成");
}

TEST_F(EquipTest, StrengthenButtonSendsNothingBelowLordLevel) {
    holds(piece(1, kSword, "strength_level: 9") + piece(2, kSword, "strength_level: 10"));
    lord(40);
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Strength, .equipUid = 1});
    Node& tab = page(panel, "EquipStrengthNode");
    EXPECT_FALSE(isShown(tab, "growth.lucky"));
    // The button looks disabled but still takes the tap, so that the player learns which lord
    // level is required.
    EXPECT_FALSE(tab.need<Button>("growth.strengthenbotton").looksEnabled());
    tap(tab, "growth.strengthenbotton");
    EXPECT_EQ(tips(), Strings{"君主达到50级后可继续"});
    EXPECT_NOTHING_SENT();
    wait(3);
    tap(tab, "dashi");
    EXPECT_EQ(tips(), Strings{"该装备没有被佩带在武将身上"});
    panel.close();
    wait(1);
    auto& top = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Strength, .equipUid = 2});
    // At strengthening level 10 there is no next step, so the whole part with chance and costs
    // disappears.
    EXPECT_FALSE(isShown(page(top, "EquipStrengthNode"), "growth"));
}

TEST_F(EquipTest, TenLevelUpgradeStopsAtLordLevel) {
    struct Case {
        int lord, level;
        std::string target, sent, tip;
    };
    // The target shown and the number sent can differ. At lord level 50 a piece of level 45 shows
    // 55 but asks for 50 - 45 = 5 levels. At level 95 both stop at the maximum of 100. In the last
    // case the piece is above the lord's level too, and the message about the maximum wins.
    for (const auto& [lordLevel, level, target, sent, tip] : {Case{60, 0, "10级", "item_id: 1 up_level: 10", ""},
                                                              {50, 45, "55级", "item_id: 1 up_level: 5", ""},
                                                              {100, 95, "100级", "item_id: 1 up_level: 5", ""},
                                                              {45, 45, "55级", "", "请提升玩家等级"},
                                                              {45, 100, "", "", "装备已达到最高等级"}}) {
        lord(lordLevel);
        holds(piece(1, kSword, "level: " + std::to_string(level)) + piece(901, 275, "", 9000));
        auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .equipUid = 1});
        Node& tab = page(panel, "EquipUpLevelNode");
        tap(tab, "ten");
        // The last case leaves its target empty, since a piece at the highest level has no level
        // to compare.
        if (!target.empty()) EXPECT_EQ(textOf(tab, "level2"), target);
        EXPECT_EQ(tab.need<Button>("ascendbotton").looksEnabled(), tip.empty());
        tap(tab, "ascendbotton");
        EXPECT_EQ(nextSent(), sent.empty() ? "" : "msgc10445 {" + sent + "}");
        EXPECT_EQ(tips(), tip.empty() ? Strings() : Strings{tip});
        push<msg::msgs10445>("item_id: 1");
        panel.close();
        // Gives the tip of this case time to go away, so that the next case reads just its own.
        wait(4);
    }
}

// ---------------------------------------------------------------- ascending

TEST_F(EquipTest, AscendingWaitsForChecksOfAllMaterials) {
    // Three further swords are exactly what the ascent needs. The bronze sword is there to show
    // that another type isn't put in.
    holds(piece(1, kSword) + piece(2, kSword) + piece(3, kSword) + piece(4, kSword) + piece(5, kBronze));
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Ascend, .equipUid = 1});
    Node& tab = page(panel, "EquipAscendNode");
    tap(tab, "ascendbotton");
    EXPECT_EQ(tips(), Strings{"材料不足"});
    tap(tab, "putin");
    wait(1);  // until the next tip can appear
    tap(tab, "putin");
    EXPECT_EQ(tips(), Strings{"材料已全部放入"});
    // Taps the button and expects one check per material. It is used twice, because the second
    // round starts again with fresh checks.
    const auto ask = [&] {
        tap(tab, "ascendbotton");
        for (const char* uid : {"2", "3", "4"})
            EXPECT_SENT("msgc12800", "item_uid: " + std::string(uid) + " item_id: 32001 type_id: 2");
    };
    const auto answer = [&](const std::string& fields) { push<msg::msgs12800>("type_id: 2 " + fields); };
    ask();
    answer("item_uid: 2");
    // Replies have to be matched by uid. If they were merely counted, this one would complete the
    // three and start the ascent before piece 4 is checked.
    answer("item_uid: 2");  // a second reply for the same piece
    answer("item_uid: 3");
    EXPECT_NOTHING_SENT();
    answer("item_uid: 4");
    EXPECT_SENT("msgc10415",
                "source_item_id: 1 cailiao_item_id_list: 2 cailiao_item_id_list: 3 cailiao_item_id_list: 4");
    // The error ends the request without using up the materials, so the same pieces can be checked
    // again.
    push<msg::msgs10415>("err_code: 10601");

    // If a material disappears before all replies are there, the client doesn't ascend the piece.
    ask();
    answer("item_uid: 2");
    // Piece 3 leaves the bag between the request and its reply. Its reply still arrives below, so
    // all three answers are there, yet the ascent must not be sent with a piece that no longer
    // exists.
    changes(piece(3, kSword, "", 0));
    answer("item_uid: 3");
    answer("item_uid: 4");
    EXPECT_NOTHING_SENT();
    EXPECT_TRUE(isShown(tab, "itemtipslist.slot2.add"));
    // A material that a hero now wears is removed from its slot.
    EXPECT_FALSE(isShown(tab, "itemtipslist.slot1.add"));
    // Piece 2 still exists but now has a wearer, which is enough to empty slot 1.
    changes(piece(2, kSword, "equip_card_id: 7"));
    EXPECT_TRUE(isShown(tab, "itemtipslist.slot1.add"));
}

TEST_F(EquipTest, AscendButtonIsGreyUntilAllMaterialsAreThere) {
    constexpr int kBest = 32005, kBlank = 1054;  // the piece takes three equal ones and a sword blank (剑胚)
    holds(piece(1, kBest) + piece(2, kBest) + piece(3, kBest) + piece(4, kBest));
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Ascend, .equipUid = 1});
    Node& tab = page(panel, "EquipAscendNode");
    const auto& ascend = tab.need<Button>("ascendbotton");
    tap(tab, "putin");
    // The three equal swords are in their slots, but the blank is still missing.
    EXPECT_FALSE(ascend.looksEnabled());
    // The blank needs no tap on "putin": the button follows the bag in both directions, as soon as
    // the blank comes or goes.
    changes(piece(5, kBlank));
    EXPECT_TRUE(ascend.looksEnabled());
    changes(piece(5, kBlank, "", 0));
    EXPECT_FALSE(ascend.looksEnabled());
}

// The bag contains no equipment, so no piece is chosen.
TEST_F(EquipTest, AscendingWithoutPieceSurvivesNewItems) {
    holds(piece(900, 151));
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Ascend});
    EXPECT_EQ(panel.getChosenUid(), 0);
    // The panel reacts to this change while it has no piece, so its update must cope with a chosen
    // uid of 0.
    changes(piece(900, 151, "", 2));
    EXPECT_FALSE(isShown(panel, "EquipAscendNode"));
}

TEST_F(EquipTest, AscendingAsksBeforeUsingWashedMaterials) {
    holds(piece(1, kSword) + piece(2, kSword) + piece(3, kSword) + piece(4, kSword, washed({1})));
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Ascend, .equipUid = 1});
    Node& tab = page(panel, "EquipAscendNode");
    tap(tab, "putin");
    tap(tab, "ascendbotton");
    clearSent();
    // The reply for piece 4 reports a wash attribute. That turns the completed checks into a
    // question instead of an ascent, because the attribute would be lost with the material.
    for (const char* fields : {"item_uid: 2", "item_uid: 3", "item_uid: 4 wash_attribute { index: 1 wash_id: 1 }"})
        push<msg::msgs12800>("type_id: 2 " + std::string(fields));
    EXPECT_NOTHING_SENT();
    auto* question = scene().getDialog<CostConfirmPanel>();
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    // The name of the message has nine characters. Just the name is compared, because the
    // materials in the request are covered by another test.
    EXPECT_EQ(nextSent().substr(0, 9), "msgc10415");
    // The sword has become a bronze sword, which needs other materials for its next ascent.
    changes(piece(1, kBronze) + piece(2, kSword, "", 0) + piece(3, kSword, "", 0) + piece(4, kSword, "", 0));
    // The bag change comes before the reply, so the page already knows the new type when it
    // rebuilds its slots. The used swords must be gone from them.
    push<msg::msgs10415>("source_item_id: 1");
    EXPECT_EQ(textOf(tab, "itemtipslist.slot4.name"), "剑胚");
    EXPECT_TRUE(isShown(tab, "itemtipslist.slot1.add"));
}

// ---------------------------------------------------------------- washing

TEST_F(EquipTest, WashingResultMustBeAnsweredBeforeNextWashing) {
    holds(piece(1, kSword, "strength_level: 5 " + washed({10})) + piece(2, kSword, "strength_level: 5") +
          piece(902, 137, "", 70));
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Clear, .equipUid = 1});
    Node& tab = page(panel, "EquipClearNode");
    EXPECT_SENT("msgc12800", "item_uid: 1 item_id: 32001 type_id: 3");
    // Before the first reply, the client doesn't know whether the player still has to keep or reject the result of an
    // earlier washing.
    tap(tab, "clearbutton");
    EXPECT_NOTHING_SENT();
    push<msg::msgs12800>(
        "item_uid: 1 type_id: 3 wash_attribute { index: 1 wash_id: 10 } washmaster { level: 1 exp: 30 }");
    // Wash id 10 already gives the highest value, +50. Strengthening level 5 has opened slot 2 but
    // not slot 3, which needs level 8.
    EXPECT_EQ(textOf(tab, "slot1.best"), "(最大 +50 已激活)");
    EXPECT_EQ(textOf(tab, "slot2.best"), "(可洗炼)");
    EXPECT_EQ(textOf(tab, "slot3.best"), "(强化 +8激活)");
    EXPECT_EQ(textOf(tab, "master.exp"), "30/300");

    tap(tab, "clearbutton");  // opens a question, because the attribute has many stars
    EXPECT_NOTHING_SENT();
    tap(needDialog<CostConfirmPanel>(), "cancel");
    wait(1);
    tap(tab, "slot2");
    tap(tab, "clearbutton");
    EXPECT_SENT("msgc12801", "item_uid: 1 index: 2 type: 1");
    // The new attribute is pending until the player keeps or rejects it, so the wash button gives
    // way to these two choices.
    push<msg::msgs12801>("item_uid: 1 index: 2 wash_id: 12 washmaster { level: 1 exp: 40 }");
    EXPECT_FALSE(isShown(tab, "clearbutton"));
    EXPECT_EQ(textOf(tab, "slot2.new.text"), "：智+6");
    // A slot flashes while its effect node has children, which shows where a result has arrived.
    const auto flashes = [&tab](const char* slot) {
        return !tab.need(slot + std::string(".effect")).getChildren().empty();
    };
    EXPECT_TRUE(flashes("slot2"));
    push<msg::msgs12801>("item_uid: 2 index: 1 wash_id: 3");  // a reply for another piece
    EXPECT_EQ(textOf(tab, "slot2.new.text"), "：智+6");
    EXPECT_FALSE(flashes("slot1"));
    // The primary button keeps the better of the two attributes.
    EXPECT_TRUE(isUrged(tab, "keep"));
    // Slot 1 holds wash id 10 with +50, so the new attribute is the worse one and the emphasis
    // moves to rejecting it. The push after these checks brings back the result for slot 2.
    push<msg::msgs12801>("item_uid: 1 index: 1 wash_id: 3");
    EXPECT_FALSE(isUrged(tab, "keep"));
    EXPECT_TRUE(isUrged(tab, "cancel"));
    push<msg::msgs12801>("item_uid: 1 index: 2 wash_id: 12");

    tap(tab, "keep");
    EXPECT_SENT("msgc12802", "item_uid: 1 index: 2 wash_id: 12 type: 1");
    changes(piece(1, kSword, "strength_level: 5 " + washed({10, 12})));
    push<msg::msgs12802>("item_uid: 1 index: 2 wash_id: 12");
    // Keeping the result makes the client ask for the piece's washing data again, this time with
    // type_id 1 instead of the 3 used on opening.
    EXPECT_SENT("msgc12800", "item_uid: 1 item_id: 32001 type_id: 1");
    EXPECT_TRUE(isShown(tab, "clearbutton"));
    EXPECT_EQ(textOf(tab, "slot2.now.text"), "：智+6");

    // The costs are updated when the bag changes.
    EXPECT_EQ(textOf(tab, "costs.cost2.owned"), "70");
    changes(piece(902, 137, "", 20));
    EXPECT_EQ(textOf(tab, "costs.cost2.owned"), "20");
    // Twenty stones don't cover the costs, so the tap opens the shop for washing stones instead of
    // sending a washing.
    tap(tab, "clearbutton");
    EXPECT_NE(scene().getDialog<EquipClearStonePanel>(), nullptr);
    EXPECT_SENT("msgc12803", "");
    push<msg::msgs12803>("buytimeinfolist { buy_type: 1 buy_time: 2 } buytimeinfolist { buy_type: 2 buy_time: 3 }");
    auto& shop = needDialog<EquipClearStonePanel>();
    // The text shows what is left: two of five purchases are made, so three remain.
    EXPECT_EQ(textOf(shop, "pack1.limit"), "限购（3/5）");
    // The reply counts three purchases for pack 2, and its button sends nothing. Pack 3 isn't in
    // the reply, counts as not bought yet and can be ordered.
    tap(shop, "pack2.buy");
    EXPECT_NOTHING_SENT();
    tap(shop, "pack3.buy");
    EXPECT_SENT("msgc12804", "buy_type: 3");
}

TEST_F(EquipTest, WashButtonNamesStrengtheningThatOpensFirstSlot) {
    holds(piece(1, kSword, "strength_level: 1") + piece(902, 137, "", 70));
    auto& panel = open({.tab = EquipStrengthPanel::EquipTabType::backpack, .subTab = SubTab::Clear, .equipUid = 1});
    // Answers the query from opening the tab. Without it the button would be held back by the
    // missing reply and not by the strengthening level.
    push<msg::msgs12800>("item_uid: 1 type_id: 3 washmaster { level: 1 exp: 30 }");
    clearSent();
    Node& tab = page(panel, "EquipClearNode");
    tap(tab, "clearbutton");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), Strings{"强化到+2后可洗炼"});
    // Level 2 opens the first slot. The open page has to notice this from the bag change, since
    // the same button is tapped again without reopening.
    changes(piece(1, kSword, "strength_level: 2"));
    tap(tab, "clearbutton");
    EXPECT_SENT("msgc12801", "item_uid: 1 index: 1 type: 1");
}

TEST_F(EquipTest, MasterPanelShowsBonusForAllEquipment) {
    dress();
    auto& panel = scene().openDialog<EquipClearMasterPanel>({.heroId = kGuanYu});
    EXPECT_SENT("msgc12805", "card_id: " + std::to_string(uidOf(kGuanYu)) + " type: 1");
    EXPECT_TRUE(isShown(panel, "nodeEquip.equip2"));
    EXPECT_EQ(textOf(panel, "nodeEquip.equip3.name"), "缺少战马");
    // No level is reached yet, so the panel shows level 1 as inactive and has no second entry.
    push<msg::msgs12805>("type: 1 strength_id: 0");
    EXPECT_EQ(textOf(panel, "info.num1.title"), "强化大师1级(未激活)");
    EXPECT_TRUE(textOf(panel, "info.num1.need").starts_with("(全身装备强化"));
    EXPECT_FALSE(isShown(panel, "info.num2"));
    // With level 2 reached, the first entry is the current level and the second one the next, 2 +
    // 1 = 3.
    push<msg::msgs12805>("type: 1 strength_id: 2");
    EXPECT_EQ(textOf(panel, "info.num2.title"), "强化大师3级");
    tap(panel, "tab2");
    // Level 5 is the highest, so there is no next requirement to count towards and the progress
    // reads 0/0.
    push<msg::msgs12805>("type: 2 strength_id: 5");
    EXPECT_EQ(textOf(panel, "info.num1.title"), "洗炼共鸣5级(已满级)");
    EXPECT_EQ(textOf(panel, "nodeEquip.equip1.proLv"), "0/0");
}
