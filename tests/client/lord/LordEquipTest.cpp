/*
 * Checks the lord's equipment: eight positions with a level, break throughs, a worn piece and
 * inscriptions, whose bonuses go to the heroes. The server sends an overview of all positions
 * (msgs10459), and smaller replies then change single positions; LordEquipManager combines them
 * with the bag. From this state it derives which pieces are better, which advances pay off and why
 * a position can't grow. The tests compare these answers with the hero's real attack or fight
 * power, and the page tests also check the requests that taps send. The bag must be pushed before
 * an overview that refers to its items.
 */
#include <nlohmann/json.hpp>

#include "LordEquip/LordEquipManager.h"
#include "Player/InitData.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "platform/Widgets.h"
#include "proto/Fuwen.pb.h"
#include "proto/type2.pb.h"
#include "shared/battle/AttrType.h"
#include "shared/lord/LordEquipWorth.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

using Strings = std::vector<std::string>;

// The lord has level 65. His bag contains three helmets, a weapon and an inscription for the weapon.
class LordEquipTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(65);
        own(card(kGuanYu));
        push<msg::msgs10600>(
            "bag_item_list { id: 1 type_id: 110114 num: 1 } bag_item_list { id: 2 type_id: 110115 num: 1 } "
            "bag_item_list { id: 3 type_id: 110215 num: 1 } bag_item_list { id: 5 type_id: 110154 num: 1 } "
            "bag_item_list { id: 6 type_id: 120051 num: 1 msg_alabaster_info { attr_type_list: 101 "
            "attr_quality_list: 1 attr_value_list: 40 } }");
        tellAll("");
    }
    // Sends a new overview and drops the requests seen so far, so the next check covers only what
    // the test does itself.
    void tellAll(const std::string& info) {
        reply<msg::msgs10459>("msg_role_equip_info { " + info + " }");
        clearSent();
    }
    // Builds all eight positions with the same level and break through. `first` can only lift
    // position 1: grown(8, 0, 10) gives it level 10 and the others 8, while the default of 1
    // changes nothing as soon as `level` is at least 1.
    static std::string grown(int level, int breach, int first = 1) {
        std::string all;
        for (int pos = 1; pos <= 8; ++pos)
            all += "open_pos_list { pos: " + std::to_string(pos) +
                   " strength_level: " + std::to_string(pos == 1 ? std::max(level, first) : level) +
                   " breakthrough_level: " + std::to_string(breach) + " } ";
        return all;
    }
    Node& open(int tab) {
        auto& panel = *scene().openDialog("Awake.LordEquipPanel", {{"tabs", tab}});
        wait(0.5f);
        clearSent();
        return panel;
    }
    // Uses the type id as the item's unique id too, so a second call changes the count of the same
    // item instead of adding another. The using declaration below keeps the overloads of HeroTest
    // visible, which this function would otherwise hide.
    void own(int itemId, int64_t count) {
        push<msg::msgs10601>("bag_item_list { id: " + std::to_string(itemId) + " type_id: " + std::to_string(itemId) +
                             " num: " + std::to_string(count) + " }");
    }
    using HeroTest::own;
    double attackOf(int heroId) { return hero(heroId).getAttr(kPhyAttack); }
    LordEquipManager& lord = LordEquipManager::instance();
};

}  // namespace

// Without this request, the heroes would lack the bonus until the player opens the equipment.
TEST_F(HeroTest, LordEquipmentIsRequestedWhenItOpens) {
    // Looks for the request among all sent messages and clears them, so each call answers only for
    // the time since the last one.
    const auto hasAsked = [this] {
        const bool found = std::ranges::count(link().sent, 10459, &FakeLink::Sent::command) > 0;
        clearSent();
        return found;
    };
    // Sets the level and then sends the event that ends the loading of the initial data, like a
    // login at this level.
    const auto enterAt = [this](int level) {
        setLord(level);
        EventDispatcher::instance().dispatcher(init_data_finish);
    };
    enterAt(55);
    EXPECT_FALSE(hasAsked());
    push<msg::msgs10201>("type: 4 value: 58");  // the level jumps past the one that opens the equipment
    EXPECT_TRUE(hasAsked());
    // At a login with the equipment already open no level change follows, so the request must come
    // from the end of loading.
    enterAt(58);
    EXPECT_TRUE(hasAsked());
}

TEST_F(LordEquipTest, PositionAttributesIncludeLevelsAndWornPiece) {
    tellAll("open_pos_list { pos: 1 strength_level: 12 breakthrough_level: 1 } equip_list { pos: 1 item_uid: 1 }");
    const AttributeMap attrs = lord.getPos(1)->getAttr(110114);
    // The break through raises the 403.2 from strengthening by 10 percent, but not the 210 of the
    // piece itself: 443.52 + 210 = 653.52.
    EXPECT_NEAR(attrs.at(kMaxHp), 403.2 * 1.1 + 210, 1e-6);
    EXPECT_NEAR(attrs.at(kPhyAttack), 8.4, 1e-6);
    const AttributeMap suit = LordEquipWorth::ofSuit(5, 8);
    EXPECT_NEAR(suit.at(kMaxHpRatio), 0.045, 1e-9);
    EXPECT_EQ(suit.size(), 3u);
    EXPECT_EQ(LordEquipWorth::ofSuit(1, 4).size(), 1u);
    EXPECT_EQ(LordEquipWorth::resonanceOf({{1, {50}}}), 0);  // every position must have the level
    LordEquipWorth::Positions positions;
    // Gives each position exactly the level that the first resonance demands, so the lowest
    // sufficient levels are tested.
    for (const auto& [pos, level] : SlotStrengthenResonanceConfig::find(1)->condition) positions[pos].level = level;
    EXPECT_EQ(LordEquipWorth::resonanceOf(positions), 1);
}

TEST_F(LordEquipTest, HeroesGetBonusOfLordEquipmentImmediately) {
    const double bare = attackOf(kGuanYu);
    // In these replies item_id is the item's id in the bag and not its type, so 2 stands for the
    // helmet 110115.
    reply<msg::msgs10448>("pos: 1 item_id: 2");
    EXPECT_EQ(tips(), Strings{"装备成功"});
    EXPECT_NEAR(attackOf(kGuanYu), bare + 10.5, 1e-6);
    // The advanced helmet keeps its bag id and gets a new type. The bonus must follow the bag
    // message, because no new equipment message arrives.
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 110116 num: 1 }");  // the helmet was advanced
    EXPECT_NEAR(attackOf(kGuanYu), bare + 12.6, 1e-6);
    // The 40 of the inscription joins the 12.6 of the helmet, which makes 52.6.
    reply<msg::msgs10447>("pos: 5 index: 1 item_id: 6");
    EXPECT_NEAR(attackOf(kGuanYu), bare + 52.6, 1e-6);
    EXPECT_TRUE(lord.isInscriptionSet(6));
    // A message without attributes leaves those of the inscription unchanged.
    push<msg::msgs10601>("bag_item_list { id: 6 type_id: 120051 num: 1 lock: true }");
    EXPECT_NEAR(attackOf(kGuanYu), bare + 52.6, 1e-6);
    // An item_id of 0 takes the inscription or the piece off. The attack must return to its first
    // value, so nothing of either bonus may remain.
    reply<msg::msgs10447>("pos: 5 index: 1 item_id: 0");
    reply<msg::msgs10448>("pos: 1 item_id: 0");
    EXPECT_NEAR(attackOf(kGuanYu), bare, 1e-6);
}

TEST_F(LordEquipTest, BetterEquipmentMustFitLordLevel) {
    using Better = std::map<int, int64_t>;
    EXPECT_EQ(lord.getBetterEquips(), (Better{{1, 2}, {5, 5}}));  // helmet 3 needs level 70
    reply<msg::msgs10448>("pos: 1 item_id: 2");
    reply<msg::msgs10448>("pos: 5 item_id: 5");
    // Both suggestions have been followed, and helmet 3 is still above the lord's level.
    EXPECT_EQ(lord.getBetterEquips(), Better());
    setLord(70);
    EXPECT_EQ(lord.getBetterEquips(), (Better{{1, 3}}));
    // The fight power counts before the quality.
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 110116 num: 1 }");
    EXPECT_EQ(lord.getBetterEquips(), (Better{{1, 3}}));
    reply<msg::msgs10448>("pos: 1 item_id: 3");
    EXPECT_EQ(lord.getBetterEquips(), Better());
}

// The lord wears eight pieces of a suit. One better piece would break the suit and weaken the heroes, but eight better
// pieces strengthen them.
TEST_F(LordEquipTest, BetterEquipmentKeepsSuitThatIsWorthMore) {
    setLord(70);
    // Suit bonuses contain ratios, which are worth more for a strong hero. That makes breaking the
    // suit cost more than one better piece brings.
    own(card(kGuanYu, "level: 70 quality: 6 starLv: 25"));
    std::string bag, worn;
    // Only appends to the text of the bag. Pieces added earlier stay in it, so the second
    // msgs10600 below names the old and the new ones.
    const auto piece = [&bag](int uid, int itemId) {
        bag += "bag_item_list { id: " + std::to_string(uid) + " type_id: " + std::to_string(itemId) + " num: 1 } ";
    };
    for (int pos = 1; pos <= 8; ++pos) {
        // The position is the tens digit of the type: 110116 for position 1, 110186 for position
        // 8. The bag id equals the position.
        piece(pos, 110106 + 10 * pos);
        worn += "equip_list { pos: " + std::to_string(pos) + " item_uid: " + std::to_string(pos) + " } ";
    }
    piece(11, 110216);
    push<msg::msgs10600>(bag);
    tellAll(worn);
    const int64_t power = hero(kGuanYu).getFightPower();
    EXPECT_EQ(lord.getBetterEquips(), (std::map<int, int64_t>()));
    // The prediction is tested against reality: putting the piece on, as the next reply does, must
    // lower the fight power.
    EXPECT_TRUE(lord.losesByWearing(*LordEquipConfig::find(110216)));
    reply<msg::msgs10448>("pos: 1 item_id: 11");
    EXPECT_LT(hero(kGuanYu).getFightPower(), power);
    // Position 1 now wears the foreign piece. Going back to 110116 completes the suit again and
    // therefore loses nothing.
    EXPECT_FALSE(lord.losesByWearing(*LordEquipConfig::find(110116)));
    EXPECT_EQ(lord.getBetterEquips(), (std::map<int, int64_t>{{1, 1}}));  // the old piece is better again
    reply<msg::msgs10448>("pos: 1 item_id: 1");

    // Adds the bag ids 12 to 18. Together with id 11 they form a full set of the better suit.
    for (int pos = 2; pos <= 8; ++pos) piece(10 + pos, 110206 + 10 * pos);
    push<msg::msgs10600>(bag);
    // Computed once, before the first piece is changed. While the loop runs, the lord wears a mix
    // of two suits, so suggestions made halfway could differ.
    const auto better = lord.getBetterEquips();
    EXPECT_EQ(better.size(), 8u);
    for (const auto& [pos, uid] : better)
        reply<msg::msgs10448>("pos: " + std::to_string(pos) + " item_id: " + std::to_string(uid));
    EXPECT_GT(hero(kGuanYu).getFightPower(), power);
    EXPECT_EQ(lord.getBetterEquips(), (std::map<int, int64_t>()));
}

// Each of the five orange pieces becomes a red piece of another suit, whose first bonus needs three pieces.
TEST_F(LordEquipTest, AdvanceIsSuggestedOnlyIfAffordablePiecesRaiseFightPower) {
    using Places = std::set<int>;
    push<msg::msgs10200>("id: 1 level: 65 gold: 90000000");
    own(card(kGuanYu, "level: 60 quality: 6 starLv: 25"));
    std::string bag, worn;
    for (int pos = 1; pos <= 5; ++pos) {
        const std::string uid = std::to_string(pos);
        // The types are 110115 to 110155, one for each of the positions 1 to 5.
        bag += "bag_item_list { id: " + uid + " type_id: " + std::to_string(110105 + 10 * pos) + " num: 1 } ";
        worn += "equip_list { pos: " + uid + " item_uid: " + uid + " } ";
    }
    push<msg::msgs10600>(bag);
    tellAll(worn);
    // One advance costs 20 of item 314. With 19 none is affordable; 20 and 40 pay for one or two,
    // too few for the new suit's first bonus; 60 pays for three and 100 for all five. The first
    // pair is written out because the element type of the list is deduced from it.
    for (const auto& [ore, places] :
         {std::pair(19, Places()), {20, {}}, {40, {}}, {60, {1, 2, 3}}, {100, {1, 2, 3, 4, 5}}}) {
        own(314, ore);
        EXPECT_EQ(lord.getAdvances(), places) << ore;
        // The general upgrade hint must agree with the list, or the player would be sent to a page
        // without a suggestion.
        EXPECT_EQ(FeatureUpgrade::isAvailable(FunctionOpenId::kLordEquip), !places.empty()) << ore;
    }

    Node& page = open(4).need("page.LordEquipUpTab");
    EXPECT_EQ(textOf(page, "have.alone"), "标红点的5件一起升阶，战力才会提升");
    const int64_t power = hero(kGuanYu).getFightPower();
    // Advances one piece after the other and leaves just enough ore for the rest: 80, 60, 40, 20
    // and 0.
    for (int pos = 5; pos >= 1; --pos) {
        // The suggestion must last until the set is finished. After two advances only 60 ore is
        // left, but the remaining three positions are still marked.
        EXPECT_TRUE(lord.getAdvances().contains(pos));
        push<msg::msgs10601>("bag_item_list { id: " + std::to_string(pos) +
                             " type_id: " + std::to_string(110106 + 10 * pos) + " num: 1 }");
        own(314, 20 * (pos - 1));
        // The first advance alone weakens the hero, which is why the pieces have to be suggested
        // as a group.
        if (pos == 5) EXPECT_LT(hero(kGuanYu).getFightPower(), power);
    }
    EXPECT_GT(hero(kGuanYu).getFightPower(), power);
    EXPECT_EQ(lord.getAdvances(), Places());
}

TEST_F(LordEquipTest, StrengthenHintNamesMissingRequirement) {
    using enum LorderEquipTip;
    own(101, 0);
    // Both functions look up position 1 on every call, so they answer for the latest overview.
    const auto up = [this] { return lord.getPos(1)->isCanUp(); };
    const auto through = [this] { return lord.getPos(1)->isCanBreak(); };
    push<msg::msgs10200>("id: 1 level: 65 gold: 90000000");
    // The hint names the amount that is missing, here the full 40, as the bag has none.
    EXPECT_EQ(up().hint, "材料不足，乌金还缺40");
    own(312, 1000);
    own(313, 1000);
    EXPECT_TRUE(up());
    // Position 1 has level 10 and the others 8. It can't be strengthened further, and its break
    // through waits for the other positions, one of which the hint names.
    tellAll(grown(8, 0, 10));
    EXPECT_EQ(up().reason, kCondition);
    EXPECT_EQ(through().hint, "衣服需强化至10级");
    // Here all positions are far enough, and the lord's level of 65 is what stops the next step.
    tellAll(grown(20, 2));
    EXPECT_EQ(up().hint, "君主等级达到75级后可继续强化");
    tellAll(grown(50, 4));
    EXPECT_EQ(through().hint, "君主等级达到95级后可突破");
    // Level 50 with five break throughs is the end. This must be reported as full and not as a
    // lord level that is too low.
    tellAll(grown(50, 5));
    EXPECT_EQ(up().reason, kFull);
    EXPECT_EQ(through().reason, kFull);
}

TEST_F(LordEquipTest, StrengthenButtonAlsoDoesBreakThroughs) {
    push<msg::msgs10200>("id: 1 level: 65 gold: 90000000");
    own(312, 100);
    own(313, 30);
    // The extra entry comes after the one from grown() and replaces it, so position 2 has level 10
    // and position 1 is the one with 9.
    tellAll(grown(9, 0) + "open_pos_list { pos: 2 strength_level: 10 }");
    Node& page = open(2).need("page.LordEquipStrengthenTab");
    // The two texts are joined: current level "9" and next level "10".
    EXPECT_EQ(textOf(page, "curent") + textOf(page, "coming.next"), "910");
    EXPECT_TRUE(isShown(page, "item1.raise"));
    push<msg::msgs10201>("type: 9 value: 100");  // not enough gold
    EXPECT_FALSE(isShown(page, "item1.raise"));
    push<msg::msgs10201>("type: 9 value: 90000000");
    tap(page, "button");
    EXPECT_SENT("msgc10450", "pos: 1");
    // A break through needs all positions at level 10, so the others are lifted before the reply
    // brings position 1 there.
    tellAll(grown(10, 0));
    reply<msg::msgs10450>("pos: 1 strength_level: 10");
    EXPECT_EQ(textOf(page, "name"), "槽位强化属性提升10%");
    // The same button now sends the break through, because position 1 has reached level 10 without
    // one.
    tap(page, "button");
    EXPECT_SENT("msgc10451", "pos: 1");
    reply<msg::msgs10451>("pos: 1 breakthrough_level: 1");
    EXPECT_EQ(textOf(page, "curent"), "10");
    tap(page, "item5");
    // Position 5 has level 10 but still awaits its break through, so the page shows its break
    // through level 0 here. Position 1 is past that and showed its strengthening level.
    EXPECT_EQ(textOf(page, "curent"), "0");
    // The quick button sends a request without a position, unlike the two above.
    tap(page, "qianghua");
    EXPECT_SENT("msgc10458", "");
    tellAll(grown(50, 5));
    EXPECT_FALSE(isShown(page, "button"));
    EXPECT_TRUE(isShown(page, "shangxian"));
}

TEST_F(LordEquipTest, ResonanceNeedsItsLevelInAllPositions) {
    // Only position 1 has level 5, so the first resonance is still the goal and stands in the
    // second column.
    tellAll(grown(4, 0, 5));
    auto& panel = *scene().openDialog("Awake.LordEquipMasterPanel");
    EXPECT_EQ(textOf(panel, "level2.title"), "强化共鸣1级");
    EXPECT_EQ(textOf(panel, "item1.lv") + " " + textOf(panel, "item8.lv"), "5/5 4/5");
    // Now every position has level 5. The first resonance moves to the column of the active one,
    // and the counters aim at 10.
    tellAll(grown(5, 0));
    EXPECT_EQ(textOf(panel, "level1.title"), "强化共鸣1级");
    EXPECT_EQ(textOf(panel, "level2.text"), "全部部位强化至10级");
    EXPECT_EQ(textOf(panel, "item8.lv"), "5/10");
}

TEST_F(LordEquipTest, WearBestButtonPutsOnBestPieces) {
    Node& page = open(1).need("page.LordEquipWearTab");
    EXPECT_EQ(textOf(page, "item1.tip.text"), "可装备");
    // One tap sends a separate request for each position that has a better piece. Helmet 3 isn't
    // among them, as it needs level 70.
    tap(page, "zhuangbei");
    EXPECT_SENT("msgc10448", "item_id: 2 pos: 1");
    EXPECT_SENT("msgc10448", "item_id: 5 pos: 5");
    reply<msg::msgs10448>("pos: 1 item_id: 2");
    reply<msg::msgs10448>("pos: 5 item_id: 5");
    // Lets the success tips disappear, so the next check sees only the new one.
    wait(2);
    tap(page, "zhuangbei");
    EXPECT_EQ(tips(), Strings{"没有更好的装备"});
    EXPECT_NOTHING_SENT();
    // Shows the piece for level 70 beside the worn piece. It has no button, because the lord's level is too low.
    tap(page, "scrollView.updateItem1");
    Node& dialog = needDialog("LordEquipMasterContrastPanel");
    EXPECT_TRUE(isShown(dialog, "cards.worn.yizhuangbei"));
    EXPECT_FALSE(isShown(dialog, "cards.piece.replace"));
    // The arrow still marks the higher score, although the piece can't be worn yet.
    EXPECT_TRUE(isShown(dialog, "cards.piece.ListView.blocks.pingfen.jiantou"));
}

TEST_F(LordEquipTest, OpenPieceDialogSurvivesNewOverview) {
    auto& dialog = *scene().openDialog("Awake.LordEquipMasterContrastPanel", {{"equipId", 2}});
    // The new overview replaces the state of the positions while the dialog is open. The button
    // must work with the current state and not with what the dialog found when it opened.
    tellAll(grown(1, 0));
    tap(dialog, "cards.piece.replace");
    EXPECT_SENT("msgc10448", "item_id: 2 pos: 1");
    EXPECT_TRUE(dialog.isClosing());
}

TEST_F(LordEquipTest, InscriptionGoesIntoFirstFreeSlot) {
    Node& page = open(3).need("page.LordEquipInscriptionTab");
    EXPECT_FALSE(page.need("scrollView").find("updateItem1"));  // the bag has no inscription for the helmet
    tap(page, "item5");
    EXPECT_EQ(textOf(page, "mingwen2.text"), "突破3级\n开放");
    // Opens the first inscription in the list and presses its main button, whose meaning depends
    // on whether the inscription is in use.
    const auto setStone = [&] {
        tap(page, "scrollView.updateItem1");
        tap(needDialog("LordEquipMasterNameplate"), "genghuan");
    };
    setStone();
    // Without a weapon at position 5 the client refuses and sends nothing to the server. The
    // dialog stays open, so the same button works once the weapon is on.
    EXPECT_EQ(tips(), Strings{"请先穿戴装备"});
    reply<msg::msgs10448>("pos: 5 item_id: 5");
    tap(needDialog("LordEquipMasterNameplate"), "genghuan");
    EXPECT_SENT("msgc10447", "item_id: 6 pos: 5 index: 1");
    reply<msg::msgs10447>("item_id: 6 pos: 5 index: 1");
    wait(0.5f);
    EXPECT_FALSE(scene().getDialog("LordEquipMasterNameplate"));
    // An inscription in use leaves the list of those on offer.
    EXPECT_FALSE(isShown(page, "scrollView.updateItem1"));
    tap(page, "mingwen1");
    Node& stone = needDialog("LordEquipMasterNameplate");
    EXPECT_EQ(textOf(stone, "clear.slot1.text"), "物理攻击   +40");
    // For an inscription that is already set, the same button takes it out, which the request
    // expresses with item_id 0.
    tap(stone, "genghuan");
    EXPECT_SENT("msgc10447", "item_id: 0 pos: 5 index: 1");
    // The server refuses, so the inscription must stay in slot 1.
    reply<msg::msgs10447>("err_code: 1");
    // The slot stays selected, so the next inscription would replace the first one.
    needDialog("LordEquipMasterNameplate").close();
    wait(0.5f);
    own(120054, 1);
    tap(page, "scrollView.updateItem1");
    // The caption must say "replace", because the selected slot is still occupied.
    EXPECT_EQ(needDialog("LordEquipMasterNameplate").need<Button>("genghuan").getString(), "更换");
}

TEST_F(LordEquipTest, SelectedSlotIsResetIfNextPositionLacksIt) {
    Node& page = open(3).need("page.LordEquipInscriptionTab");
    tap(page, "item5");
    // Slot 3 exists at position 5 but not at position 1, so the selection can't simply be carried
    // over and returns to slot 1.
    tap(page, "mingwen3");
    EXPECT_TRUE(isShown(page, "mingwen3.choose"));
    tap(page, "item1");  // this position has only two slots
    EXPECT_TRUE(isShown(page, "mingwen1.choose"));
}
