/*
 * Checks hero refinement from the tables and attribute bonuses up to the tab, its dialogs and red
 * dots. The fixture gives the lord gold and four heroes; tests then set the state by sending bag
 * contents and refinement records as the server would. A record holds a level and the number of
 * items worn at four positions. Items are made from materials and worn, and four filled positions
 * allow the next level, which starts with empty positions. Buttons and dots must follow each of
 * these messages while the panel stays open.
 */
#include "Refinement/RefineUtil.h"

#include "Bag/DepotManager.h"
#include "Hero/HeroPanel.h"
#include "Questions/CostConfirmPanel.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "proto/Refinemen.pb.h"
#include "shared/campaigns/StageTables.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class RefineTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(60);
        push<msg::msgs10201>("type: 9 value: 1000000");
        GamePlayer::instance().setOpenServerTime(GamePlayer::instance().getServerTime() - 30 * 86400);
        // Only 关羽 gets a level here; tests use the others for the case that a hero's level is too
        // low.
        own(card(kGuanYu, "level: 60") + card(kZhangFei) + card(kLiuBei) + card(kCaoCao));
    }
    // Gives each item its type as id, so that a later push with the same number changes the same
    // entry. Messages sent up to then are dropped.
    void holds(const std::vector<std::pair<int, int>>& items) {
        std::string bag;
        for (const auto& [id, count] : items)
            bag += "bag_item_list { id: " + std::to_string(id) + " type_id: " + std::to_string(id) +
                   " num: " + std::to_string(count) + " } ";
        push<msg::msgs10600>(bag);
        clearSent();
    }
    // The number is the new total and not an increase, so a second call for the same item still
    // means one.
    void gains(int itemId) {
        push<msg::msgs10601>("bag_item_list { id: " + std::to_string(itemId) + " type_id: " + std::to_string(itemId) +
                             " num: 1 }");
    }
    // Positions count from 1, the array from 0: {0, 0, 0, 1} puts the one item at position 4.
    static std::string record(int level, const std::array<int, 4>& worn) {
        std::string text = "refinemen_info { level: " + std::to_string(level);
        for (size_t i = 0; i < worn.size(); ++i)
            text += " item_list { pos: " + std::to_string(i + 1) + " cur_num: " + std::to_string(worn[i]) + " }";
        return text + " }";
    }
    // Sends the reply without a request before it, which sets level and worn items directly.
    // Without `worn` the positions are empty.
    void refine(int heroId, int level, const std::array<int, 4>& worn = {}) {
        reply<msg::msgs14202>("hero_id: " + std::to_string(uidOf(heroId)) + " " + record(level, worn));
    }
    static std::string ofGuanYu() { return "hero_id: " + std::to_string(uidOf(kGuanYu)); }
};

}  // namespace

TEST_F(RefineTest, RefinementTablesReferToExistingRows) {
    const auto isItem = [](const auto& item) { return ItemConfig::find(item.first) != nullptr; };
    for (int level = 0; level <= RefineWorth::getMaxRefineLv(); ++level) {
        for (int pos = 1; pos <= 4; ++pos) {
            const auto need = RefineWorth::getConfigItem(level, pos);
            const auto row = RefinementItemAttributeConfig::find(need.first);
            // Has to stop the test on failure, because the row is dereferenced below.
            ASSERT_TRUE(row && isItem(need)) << level;
            EXPECT_EQ(row->need_item.size(), 3u) << need.first;
            EXPECT_TRUE(std::ranges::all_of(row->need_item, isItem)) << need.first;
        }
        for (const HeroConfig& hero : HeroConfig::rows()) {
            // Heroes with country 0 are left out; for the others the country's unlock row is
            // dereferenced.
            if (hero.country == 0) continue;
            const auto skills = RefineWorth::getSkillList(hero.id, level);
            EXPECT_LE(skills.size(), RefinementUnlockConfig::find(hero.country)->need_level.size());
            for (const int id : skills) EXPECT_TRUE(RefinementSkillTypeConfig::find(id)) << hero.name << id;
        }
    }
    for (const MaterialSourceConfig& row : MaterialSourceConfig::rows()) {
        for (const auto& [stageId, count] : row.source) EXPECT_TRUE(StageEliteConfig::find(stageId)) << row.id;
    }
}

// 关羽, 张飞 and 刘备 belong to Shu, 曹操 belongs to Wei. From level 4 on, a refined hero strengthens the heroes of his
// country, from level 6 on all heroes.
TEST_F(RefineTest, RefinementBonusForOtherHeroesEndsWithReset) {
    const auto men = [this](int heroId) { return hero(heroId).getAttr(AttrType::kMaxHp); };
    const auto attack = [this](int heroId) { return hero(heroId).getAttr(AttrType::kPhyAttack); };
    // Taken before any refinement, as the base for the sums below.
    const double liu = men(kLiuBei), cao = men(kCaoCao), caoAttack = attack(kCaoCao);
    refine(kGuanYu, 4);
    const double one = men(kLiuBei) - liu;
    EXPECT_GT(one, 0);
    EXPECT_EQ(men(kCaoCao), cao);
    refine(kZhangFei, 4);
    // Bonuses of several heroes add up: if one gives 100, two give 200.
    EXPECT_DOUBLE_EQ(men(kLiuBei), liu + 2 * one);
    refine(kZhangFei, 4);  // the same reply again
    // A repeated reply must replace the bonus of this hero and not add it again.
    EXPECT_DOUBLE_EQ(men(kLiuBei), liu + 2 * one);
    refine(kGuanYu, 6);
    EXPECT_GT(attack(kCaoCao), caoAttack);
    hero(kGuanYu).reset();
    // The reset takes away what 关羽 gave, while the share of 张飞, still at level 4, remains. 曹操
    // falls back to his base because nobody is at level 6 any more.
    EXPECT_DOUBLE_EQ(men(kLiuBei), liu + one);
    EXPECT_DOUBLE_EQ(attack(kCaoCao), caoAttack);
}

TEST_F(RefineTest, RefinementBonusReachesHeroesListedEarlierAtLogin) {
    own(card(kLiuBei) + card(kGuanYu));
    const double men = hero(kLiuBei).getAttr(AttrType::kMaxHp);
    // 刘备 comes before the hero who strengthens him, so his attributes must also include a bonus
    // that becomes known later in the same list.
    own(card(kLiuBei) + card(kGuanYu, "refinemen_info { level: 4 }"));
    EXPECT_GT(hero(kLiuBei).getAttr(AttrType::kMaxHp), men);
}

TEST_F(RefineTest, RefinementItemsOfEarlierLevelsCountAndAreReturned) {
    refine(kGuanYu, 2, {0, 0, 0, 1});
    const std::map<int, int64_t> all = RefineWorth::getRebornReturn(hero(kGuanYu).getRefine());
    // Levels 0 and 1 are complete with four items each, which makes 8; the item worn at position 4
    // of level 2 is the ninth.
    EXPECT_EQ(all.size(), 9u);
    EXPECT_EQ(all.at(92104), 1);
    EXPECT_EQ(all.at(92304), 1);
    EXPECT_EQ(
        RefineWorth::getTotalItemAttr(hero(kGuanYu).getRefine()),
        (AttributeMap{
            {AttrType::kPower, 6}, {AttrType::kDfs, 6}, {AttrType::kIntelligence, 6}, {AttrType::kChiefValue, 12}}));
    EXPECT_EQ(hero(kGuanYu).getRebornReturn().at(92104), 1);
    // Computes the sum for level 4 with this many items at position 1, so differences show the
    // share of the worn items alone.
    const auto with = [](int items) { return RefineWorth::getTotalItemAttr({.level = 4, .items = {items}}); };
    const double one = with(1).at(AttrType::kPower) - with(0).at(AttrType::kPower);
    EXPECT_GT(one, 0);
    EXPECT_EQ(with(2).at(AttrType::kPower), with(0).at(AttrType::kPower) + 2 * one);
    // A reply without a record must keep the known refinement instead of setting it to level 0.
    reply<msg::msgs14201>("hero_id: " + std::to_string(uidOf(kGuanYu)));  // the reply contains no refinement
    EXPECT_EQ(hero(kGuanYu).getRefine().level, 2);
}

TEST_F(RefineTest, RefineButtonOffersNextPossibleAction) {
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kGuanYu, .tab = "refine"});
    const std::string button = "HeroRefineTabNode.button";
    const auto words = [&] { return panel.need<Button>(button).getString(); };
    EXPECT_EQ(words(), "一键装备");
    tap(panel, button);
    EXPECT_EQ(tips(), Strings{"物品数量不足"});
    // An item for a single position is enough for the button to send its request.
    holds({{92102, 1}});
    tap(panel, button);
    EXPECT_SENT("msgc14203", ofGuanYu());
    // With all four positions filled the same button offers the next level.
    reply<msg::msgs14203>(ofGuanYu() + " " + record(0, {1, 1, 1, 1}));
    EXPECT_EQ(words(), "一键进阶");
    tap(panel, button);
    EXPECT_SENT("msgc14202", ofGuanYu());
    refine(kGuanYu, RefineWorth::getMaxRefineLv());
    EXPECT_EQ(words(), "最大等级");
    // There is no further level to collect items for, so the slot shows none.
    EXPECT_FALSE(isShown(panel, "HeroRefineTabNode.slot1.HeroRefineSlotNode"));
    wait(2);
    tap(panel, button);
    EXPECT_EQ(tips(), Strings{"已是最大等级"});
    EXPECT_NOTHING_SENT();
    // This message resets the hero, and the open tab has to follow it back to level 0.
    reply<msg::msgs10416>("card_id: " + std::to_string(uidOf(kGuanYu)));
    EXPECT_EQ(textOf(panel, "HeroRefineTabNode.level"), "0阶");
}

TEST_F(RefineTest, RefinePositionReportsMissingRequirement) {
    // Returns an empty text if the hero can wear the item at position 1, otherwise the reason.
    const auto error = [this](int heroId) {
        const HeroCheck check = RefineUtil::isCanWear(hero(heroId), 1);
        return check ? "" : Serialize::text(check.error);
    };
    // Both the level and the item are missing here, and the level is reported first.
    EXPECT_EQ(error(kZhangFei), "武将等级不足");
    EXPECT_EQ(error(kGuanYu), "物品数量不足");
    holds({{92101, 1}});
    EXPECT_EQ(error(kGuanYu), "");
    EXPECT_TRUE(RefineUtil::isRedDot(hero(kGuanYu)));
    // One item already fills the position, so the one still in the bag no longer causes a red dot.
    refine(kGuanYu, 0, {1, 0, 0, 0});
    EXPECT_EQ(error(kGuanYu), "已达到穿戴上限");
    EXPECT_FALSE(RefineUtil::isRedDot(hero(kGuanYu)));
    holds({{90101, 5}, {288, 2}});  // the item can be made, but the hero's level is too low to wear it
    EXPECT_TRUE(RefineUtil::isCanMerge(hero(kZhangFei), 1));
    EXPECT_FALSE(RefineUtil::isRedDot(hero(kZhangFei)));
}

TEST_F(RefineTest, RefineTabHasRedDotWhileActionIsPossible) {
    RedDotManager::instance().initRedDots();
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kGuanYu});
    const auto isMarked = [&] {
        frame();
        return hasRedDot(panel.need("teb6"));
    };
    EXPECT_FALSE(isMarked());
    gains(92101);
    EXPECT_TRUE(isMarked());
    // A total of 0 means that the item is used up.
    push<msg::msgs10601>("bag_item_list { id: 92101 type_id: 92101 num: 0 }");
    EXPECT_FALSE(isMarked());
    // The dot has a second cause: nothing is in the bag, but four filled positions allow the next
    // level.
    refine(kGuanYu, 2, {1, 1, 1, 1});
    EXPECT_TRUE(isMarked());
    refine(kGuanYu, 3);  // the positions of the new level are empty
    EXPECT_FALSE(isMarked());
}

// Item 92101 needs 5 of the first material and 2 of the second. 百工料 (item 297) can replace only the first material.
TEST_F(RefineTest, FragmentsReplaceOnlyFirstMaterial) {
    const auto possible = [this](int material, int other, int fragments) {
        holds({{90101, material}, {288, other}, {297, fragments}});
        return RefineUtil::getMerge(92101).isPossible;
    };
    EXPECT_TRUE(possible(5, 2, 0));
    // 3 of the first material and 2 fragments make the needed 5; with 1 fragment there are only 4.
    EXPECT_TRUE(possible(3, 2, 2));
    EXPECT_FALSE(possible(3, 2, 1));
    // One piece of the second material is missing, and 9 fragments can't make up for it.
    EXPECT_FALSE(possible(5, 1, 9));
    // Making the item also costs gold, so without any it fails despite enough material.
    push<msg::msgs10201>("type: 9 value: 0");
    EXPECT_FALSE(possible(5, 2, 9));
}

// The player sweeps a stage while the dialog with the sources of the material is open.
TEST_F(RefineTest, NumberOfHeldMaterialsRisesAfterSweep) {
    holds({{90101, 4}});
    Dialog& sources = *scene().openDialog("HeroRefine.HeroRefineGetWayPanel", {{"itemId", 90101}});
    EXPECT_EQ(textOf(sources, "head.owned"), Serialize::format("HeroRefine_owned", 4));
    // The push carries the new total, so the label goes from 4 to 6 and not to 10. The dialog
    // isn't reopened in between.
    push<msg::msgs10601>("bag_item_list { id: 90101 type_id: 90101 num: 6 }");
    wait(1.5f);
    EXPECT_EQ(textOf(sources, "head.owned"), Serialize::format("HeroRefine_owned", 6));
}

TEST_F(RefineTest, TapOutsideClosesSkillInformation) {
    scene().openDialog("HeroRefine.HeroRefineSkillInfoPanel", {{"heroId", kGuanYu}, {"pos", 1}});
    wait(0.5f);
    tapAt({4, 4});
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("HeroRefineSkillInfoPanel"), nullptr) << "the dialog has no button";
}

TEST_F(RefineTest, MergeAsksBeforeUsingFragmentsAndOpensWearPanel) {
    // The new item may arrive before or after the reply to the merge. The wear panel must open in
    // both orders.
    for (const bool isItemFirst : {true, false}) {
        // One piece of the first material is missing and one fragment replaces it, which is why
        // the dialog asks first. The request must wait for the answer.
        holds({{90101, 4}, {288, 2}, {297, 1}});
        Dialog& merge = *scene().openDialog("HeroRefine.HeroRefineMergePanel", {{"heroId", kGuanYu}, {"pos", 1}});
        tap(merge, "merge");
        auto* question = scene().getDialog<CostConfirmPanel>();
        ASSERT_NE(question, nullptr);
        EXPECT_EQ(textOf(*question, "text"), "<A0>兑换<Q2>牛角·子");
        EXPECT_NOTHING_SENT();
        tap(*question, "ok");
        EXPECT_SENT("msgc14200", "item_type_id: 92101");
        if (isItemFirst) gains(92101);
        reply<msg::msgs14200>("item_type_id: 92101");
        if (!isItemFirst) gains(92101);
        wait(0.5f);
        EXPECT_EQ(scene().getDialog("HeroRefineMergePanel"), nullptr);
        Dialog* wear = scene().getDialog("HeroRefineWearPanel");
        ASSERT_NE(wear, nullptr);
        tap(*wear, "wear");
        EXPECT_SENT("msgc14201", ofGuanYu() + " item_id: 92101 pos: 1");
        // The record has empty positions, so the second round can wear the item again.
        reply<msg::msgs14201>(ofGuanYu() + " " + record(0, {}));
        wait(0.5f);
    }
}

TEST_F(RefineTest, RefinePageOpensWithHeroWhoCanBeRefined) {
    // 张飞 has too low a level, so 刘备 with level 50 is the one who can wear the item.
    own(card(kGuanYu, "level: 60") + card(kZhangFei) + card(kLiuBei, "level: 50"));
    refine(kGuanYu, RefineWorth::getMaxRefineLv());
    // Makes sure that 关羽 would come first by strength, so that he is passed over because of his
    // maximum level.
    ASSERT_EQ(HeroManager::instance().getSaintInfo().getStrongestGroup().front(), &hero(kGuanYu));
    holds({{92101, 1}});
    EXPECT_EQ(scene().openDialog<HeroPanel>({.tab = "refine"}).getHeroId(), kLiuBei);
}

TEST_F(RefineTest, MergeButtonIsEnabledWhenGoldArrives) {
    push<msg::msgs10201>("type: 9 value: 0");
    holds({{90101, 5}, {288, 2}});
    RedDotManager::instance().initRedDots();
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kGuanYu, .tab = "refine"});
    Dialog& merge = *scene().openDialog("HeroRefine.HeroRefineMergePanel", {{"heroId", kGuanYu}, {"pos", 1}});
    // Goes from nothing to exactly the price and then to one below it, so the button has to switch
    // on and off again while both dialogs stay open. The merge button, the mark at the slot and
    // the red dot of the tab must agree each time.
    for (const int gold : {0, 20000, 19999}) {
        push<msg::msgs10201>("type: 9 value: " + std::to_string(gold));
        frame();
        const bool isEnough = gold >= 20000;
        EXPECT_EQ(merge.need<Button>("merge").looksEnabled(), isEnough) << gold;
        EXPECT_EQ(isShown(panel, "HeroRefineTabNode.slot1.HeroRefineSlotNode.merge"), isEnough) << gold;
        EXPECT_EQ(hasRedDot(panel.need("teb6")), isEnough) << gold;
    }
}
