/*
 * Checks the tactics items that heroes wear, from the config tables and the calculations in
 * TacticsUtil and TacticsWorth up to the dialogs. The fixture plays the server: holds() delivers
 * the bag and the items worn by 关羽, and slots() delivers the levels of his slots. A test then asks
 * the helpers for a result, or taps a button and compares the request that was sent. The tests
 * supply the replies themselves, so the order of messages matters.
 */
#include "Bag/DepotManager.h"
#include "Hero/HeroPanel.h"
#include "Item/ItemNode.h"
#include "Tactics/TacticsUtil.h"
#include "proto/Tactics.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;
using Uids = std::array<int64_t, 5>;

// The ids of the tactics items in these tests are 200000 + 1000 * type + 100 * quality + stars.
class TacticsTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(80);
        // Strengthening needs level 65. 关羽 is above it and 刘备 below it, and the test of the page
        // relies on both. 曹操 is the hero whom a suit for Shu must not affect.
        own(card(kGuanYu, "level: 70 quality: 7") + card(kLiuBei, "level: 56") + card(kCaoCao));
    }
    // Fills the bag with items, given as uid and item id. 关羽 wears the items in `worn`, beginning with his first
    // slot.
    void holds(const std::vector<std::pair<int, int>>& cards, const std::vector<int>& worn = {},
               const std::string& more = {}) {
        std::string bag, wears;
        for (const auto& [uid, id] : cards) {
            const bool isWorn = std::ranges::count(worn, uid) > 0;
            bag += "bag_item_list { id: " + std::to_string(uid) + " type_id: " + std::to_string(id) +
                   " num: 1 equip_card_id: " + std::to_string(isWorn ? uidOf(kGuanYu) : 0) + " } ";
        }
        // The bag comes first, so the uids in the following reply refer to items that exist. It
        // replaces the earlier bag, which lets a test call holds() several times.
        push<msg::msgs10600>(bag + more);
        for (const int uid : worn) wears += " item_uid_list: " + std::to_string(uid);
        reply<msg::msgs14802>(ofGuanYu() + wears);
        clearSent();
    }
    static std::string ofGuanYu() { return "card_id: " + std::to_string(uidOf(kGuanYu)); }
    void slots(const std::string& levels) {
        std::string text;
        // Each character is the level of one slot, so "22111" means levels 2, 2, 1, 1 and 1.
        // Levels above 9 can't be written this way.
        for (const char level : levels) text += std::string(" pos_level: ") + level;
        reply<msg::msgs14804>(ofGuanYu() + text);
    }
};

}  // namespace

TEST_F(TacticsTest, TacticsTablesReferToExistingRows) {
    for (const TacticsConfig& card : TacticsConfig::rows()) {
        if (card.quality == 0) continue;
        EXPECT_TRUE(ItemConfig::find(card.id)) << card.id;
        EXPECT_TRUE(ItemConfig::find(card.starUpTactics.first) && ItemConfig::find(card.starUpItem.first)) << card.id;
        // The ids of one item's stars are consecutive. With a maximum of five stars, 201301 needs
        // the row 201305.
        if (card.star == 1) EXPECT_TRUE(TacticsConfig::find(card.id + TacticsItemModel::getMaxStar() - 1)) << card.id;
    }
    for (const HeroConfig& hero : HeroConfig::rows()) {
        if (hero.country == 0) continue;
        EXPECT_TRUE(TacticsWorth::getSkillConfig(hero.id)) << hero.name;
        for (const auto& step : TacticsWorth::getAllSuits(hero.id, {})) EXPECT_TRUE(step.arg) << hero.name;
    }
    for (int quality = Quality::kBlue; quality <= Quality::kGold; ++quality) {
        for (int pos = 1; pos <= 5; ++pos)
            EXPECT_GT(TacticsWorth::getStrengthenCost(quality, pos, TacticsWorth::getMaxPosLv()).second, 0);
    }
}

TEST_F(TacticsTest, TacticsSlotsAreStrengthenedInTurn) {
    // The next slot is the first one with the lowest level. In "22111" the lowest level is 1, and
    // slot 3 is the first to have it. When all levels are equal, the turn returns to slot 1.
    for (const auto& [levels, next] : {std::pair("00000", 1), std::pair("10000", 2), std::pair("11110", 5),
                                       std::pair("22111", 3), std::pair("33333", 1)}) {
        slots(levels);
        EXPECT_EQ(TacticsWorth::getRefineIdx(hero(kGuanYu).getTactics()), next) << levels;
    }
    holds({{1, 201301}}, {1});
    slots("00000");
    const double plain = TacticsUtil::getMainPanelAttr(hero(kGuanYu)).at(AttrType::kPhyAttack);
    EXPECT_EQ(plain, 50);
    slots("10000");
    EXPECT_DOUBLE_EQ(TacticsUtil::getMainPanelAttr(hero(kGuanYu)).at(AttrType::kPhyAttack),
                     plain * (1 + TacticsUtil::getAddition(hero(kGuanYu), 1, 1)));
}

TEST_F(TacticsTest, TacticsSkillNeedsGoodItemsAndSuitNeedsExactOnes) {
    const auto active = [this] {
        std::vector<int> steps;
        for (const auto& step : TacticsWorth::getAllSuits(kGuanYu, TacticsUtil::getCards(hero(kGuanYu)))) {
            if (step.isActivate) steps.push_back(step.config->id);
        }
        return steps;
    };
    const auto isAwake = [this] { return TacticsWorth::isSkillActivate(TacticsUtil::getCards(hero(kGuanYu))); };
    const auto men = [this](int heroId) { return hero(heroId).getAttr(AttrType::kMaxHp); };
    const double liu = men(kLiuBei), cao = men(kCaoCao);
    // The stars are 1, 1 and 3, and the equal pair activates step 21. The skill stays inactive,
    // with only one item that has both quality 4 or more and at least two stars.
    holds({{1, 201401}, {2, 202401}, {3, 203503}}, {1, 2, 3});
    EXPECT_EQ(active(), std::vector{21});
    EXPECT_FALSE(isAwake());
    EXPECT_GT(men(kLiuBei), liu);  // this suit strengthens the heroes of Shu
    EXPECT_EQ(men(kCaoCao), cao);
    // Three items with two stars activate step 22, which is then reported instead of step 21. The
    // same three awaken the skill.
    holds({{1, 201402}, {2, 202402}, {3, 203402}, {4, 204401}}, {1, 2, 3, 4});
    EXPECT_EQ(active(), std::vector{22});
    EXPECT_TRUE(isAwake());
    // Stars 2, 3 and 5 contain no equal pair, so the suit is gone, while the skill doesn't need
    // equal stars.
    holds({{1, 201402}, {2, 202503}, {3, 203505}}, {1, 2, 3});
    EXPECT_EQ(active(), std::vector<int>());
    EXPECT_TRUE(isAwake());
    EXPECT_EQ(men(kLiuBei), liu);
}

// 刘备 has three open slots.
TEST_F(TacticsTest, BestTacticsUseOneItemPerTypeAndKeepSuits) {
    const auto best = [this](int heroId) { return TacticsUtil::getBestWearList(hero(heroId)); };
    holds({{1, 203301}, {2, 201301}, {3, 201302}, {4, 205301}, {5, 202301}});
    // The two items of type 1 compete, and uid 3 wins with two stars against one. Types 1, 2 and 3
    // fill the three slots, and 0 stands for an empty slot.
    EXPECT_EQ(best(kLiuBei).uids, (Uids{3, 5, 1, 0, 0}));
    EXPECT_TRUE(best(kLiuBei).isBetter);
    EXPECT_EQ(best(kGuanYu).uids, (Uids{3, 5, 1, 4, 0}));
    // A better item replaces a worn one of the same type, but an equal item doesn't.
    holds({{1, 201305}, {2, 202301}, {3, 201403}, {4, 202301}}, {1, 2});
    EXPECT_EQ(best(kGuanYu).uids, (Uids{3, 2, 0, 0, 0}));
    holds({{2, 202301}, {4, 202301}}, {2});
    EXPECT_FALSE(best(kGuanYu).isBetter);
    // A higher quality isn't enough if the attributes are lower. Better attributes aren't enough if the hero loses more
    // by breaking a suit.
    holds({{1, 201305}, {2, 201401}}, {1});
    EXPECT_FALSE(best(kGuanYu).isBetter);
    EXPECT_FALSE(TacticsUtil::wants(hero(kGuanYu), *TacticsUtil::getItem(2)));
    // All five worn items have five stars. The candidate 201403 has three, so wearing it would
    // leave only four equal ones.
    holds({{1, 201305}, {2, 202305}, {3, 203305}, {4, 204305}, {5, 205305}, {6, 201403}}, {1, 2, 3, 4, 5});
    EXPECT_FALSE(best(kGuanYu).isBetter);
    holds({{1, 201305}, {6, 201403}}, {1});
    EXPECT_TRUE(best(kGuanYu).isBetter);
}

TEST_F(TacticsTest, TacticsPageSendsWearAndStrengthenRequests) {
    holds({{1, 201301}});
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kGuanYu, .tab = "tactics"});
    Node& page = panel.need("HeroTacticsTabNode");
    tap(page, "buttonyuxie");
    EXPECT_EQ(tips(), std::vector<std::string>{"尚未佩戴战法"});
    wait(3);
    tap(page, "buttonpeidai");
    // The request has five uids, one for each slot, with 0 for the slots that stay empty.
    EXPECT_SENT("msgc14802",
                "item_uid_list: 1 item_uid_list: 0 item_uid_list: 0 item_uid_list: 0 item_uid_list: 0 " + ofGuanYu());
    reply<msg::msgs14802>(ofGuanYu() + " item_uid_list: 1");
    EXPECT_TRUE(isShown(page, "item1.HeroTacticsSlotNode.item"));
    tap(page, "buttonjl");
    tap(page, "jinglianhuafei.button");
    EXPECT_EQ(tips().back(), "演武心得不足");
    // Unlike msgs10600, this message adds to the bag. The open page must react to it, and ten
    // pieces of item 337 are enough for the first level.
    push<msg::msgs10601>("bag_item_list { id: 9 type_id: 337 num: 10 }");
    EXPECT_TRUE(isShown(page, "buttonjl.hongdian"));
    tap(page, "jinglianhuafei.button");
    EXPECT_SENT("msgc14804", ofGuanYu());
    // The earlier tip must be gone before the reply comes, or the check for an empty list of tips
    // would fail.
    wait(3);
    slots("10000");
    EXPECT_EQ(tips(), Strings()) << "a gain below one point should not be shown";
    EXPECT_FALSE(isShown(page, "buttonjl.hongdian"));  // the second slot contains no item
    EXPECT_EQ(textOf(page, "item1.HeroTacticsSlotNode.qianghua.qianghuanum"), "+1");
    panel.close();
    // If the hero's level is too low, a tip shows the required level.
    auto& other = scene().openDialog<HeroPanel>({.heroId = kLiuBei, .tab = "tactics"});
    wait(2);
    tap(other, "HeroTacticsTabNode.buttonjl");
    EXPECT_EQ(tips(), Strings{"武将65级开启"});
    EXPECT_NOTHING_SENT();
}

TEST_F(TacticsTest, ResetReturnsTacticsItemsAndCostsOfSlots) {
    const auto before = hero(kGuanYu).getRebornReturn();
    holds({{1, 201301}, {2, 202402}, {3, 203301}}, {1, 2});
    slots("11000");
    auto expected = before;
    // Only worn items are returned, so 203301 isn't expected.
    for (const int card : {201301, 202402}) ++expected[card];
    for (const int pos : {1, 2}) {
        const auto [id, count] = TacticsWorth::getStrengthenCost(hero(kGuanYu).getQuality(), pos, 1);
        expected[id] += count;
    }
    EXPECT_EQ(hero(kGuanYu).getRebornReturn(), expected);
}

TEST_F(TacticsTest, SuitDialogMarksActiveSuit) {
    for (const bool isActive : {false, true}) {
        SCOPED_TRACE(isActive);
        holds({{1, 201401}, {2, 202401}, {3, 203503}}, isActive ? std::vector{1, 2, 3} : std::vector{1});
        Dialog& panel = *scene().openDialog("HeroTactics.HeroTacticsSuitPanel", {{"heroId", kGuanYu}});
        wait(1);
        EXPECT_EQ(isShown(panel, "none"), !isActive);
        int marked = 0, row = 1;
        // The loop runs until no further row is found and leaves `row` one past the last. The
        // check for more than 2 therefore demands at least two rows.
        for (; panel.find("scrollview.updateItem" + std::to_string(row)); ++row)
            marked += isShown(panel, "scrollview.updateItem" + std::to_string(row) + ".zhuangtai");
        EXPECT_GT(row, 2);
        EXPECT_EQ(marked, isActive);
        panel.close();
        wait(1);
    }
}

TEST_F(TacticsTest, SecondTacticsItemOfSameTypeIsRefused) {
    holds({{1, 201301}, {2, 201401}}, {1});
    const auto choose = [this](int pos) {
        tap(*scene().openDialog("HeroTactics.HeroTacticsChoosePanel", {{"heroId", kGuanYu}, {"pos", pos}}),
            "chosen.btnWear");
    };
    // Slot 1 already has an item of type 1, so a second one is refused in slot 2. In slot 1 it is
    // allowed, because it replaces the first.
    choose(2);
    EXPECT_EQ(tips(), Strings{"该类型的战法已达佩戴上限"});
    EXPECT_NOTHING_SENT();
    choose(1);
    EXPECT_SENT("msgc14801", "item_uid: 2 " + ofGuanYu() + " pos: 1");
}

TEST_F(TacticsTest, TacticsItemIsNotItsOwnMaterial) {
    const std::string insight = "bag_item_list { id: 9 type_id: 337 num: 50 }";
    holds({{1, 201301}}, {}, insight);
    Dialog& panel = *scene().openDialog("HeroTactics.HeroTacticsStarPanel", {{"uid", 1}});
    // The star needs another 201301. The bag has one, but that is the item to be raised, so the
    // count is 0.
    EXPECT_EQ(textOf(panel, "chosen.costs.nowitemnum"), "0/1");
    tap(panel, "chosen.button");
    EXPECT_EQ(tips(), Strings{"枪谱·一卷不足"});
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 201301 num: 1 }");
    EXPECT_EQ(textOf(panel, "chosen.costs.nowitemnum"), "1/1");
    tap(panel, "chosen.button");
    EXPECT_SENT("msgc14803", "item_id: 1");
    // The push arrives before the reply, so item 1 already has five stars when the panel handles
    // the reply. At the highest star the button disappears.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 201305 num: 1 }");
    reply<msg::msgs14803>("item_id: 1");
    EXPECT_TRUE(isShown(panel, "chosen.tips"));
    EXPECT_FALSE(isShown(panel, "chosen.button"));
}

TEST_F(TacticsTest, StarThatBreaksSuitIsNotRecommended) {
    const std::string costs = "bag_item_list { id: 9 type_id: 337 num: 900 }";
    // Items 1 to 4 share three stars, and a fourth star for item 1 would leave only three equal
    // ones. Items 5 to 7 are spare ones of its type.
    const std::vector<std::pair<int, int>> cards = {{1, 201403}, {2, 202403}, {3, 203403}, {4, 204403},
                                                    {5, 201401}, {6, 201401}, {7, 201401}};
    for (const bool isSuit : {false, true}) {
        SCOPED_TRACE(isSuit);
        holds(cards, isSuit ? std::vector{1, 2, 3, 4} : std::vector{1}, costs);
        EXPECT_EQ(TacticsUtil::isUpgradeStarRedDot(hero(kGuanYu), 1), !isSuit);
        Dialog& panel = *scene().openDialog("HeroTactics.HeroTacticsStarPanel", {{"uid", 1}});
        EXPECT_EQ(isShown(panel, "chosen.loses"), isSuit);
        EXPECT_EQ(isUrged(panel, "chosen.button"), !isSuit);
        tap(panel, "chosen.button");  // the player can still raise the star
        EXPECT_SENT("msgc14803", "item_id: 1");
        reply<msg::msgs14803>("err_code: 10601");
        panel.close();
        wait(3);
    }
}
