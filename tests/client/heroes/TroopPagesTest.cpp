/*
 * Drives the page with a hero's troop types and the dialogs for training, promotion, awakening and
 * buying materials. The fixture pushes barracks, gold and items, and page() or open() brings up
 * the interface and then discards the requests caused by opening it. The tests tap, check the
 * request, play the server's reply and read the texts and visible parts again. Later steps build
 * on the state that earlier replies left, so their order matters.
 */
#include "Hero/HeroPanel.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "proto/hero2.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

// Tests the page with a hero's troop types and its dialogs.
class TroopPagesTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setBarracks({{1, 3}, {2, 3}, {3, 3}});  // there are no barracks for chariots yet
        setItems(1000000, 1000);
    }
    void setBarracks(const std::vector<std::pair<int, int>>& levels) {
        // The type must be 1 to 4, because type - 1 is the index into this array: type 4 gives
        // building 21.
        constexpr int kIds[] = {2, 3, 20, 21};
        std::string list;
        for (const auto& [type, level] : levels)
            list += "building_list { id: " + std::to_string(kIds[type - 1]) +
                    " type: 2 index: " + std::to_string(type) + " level: " + std::to_string(level) + " } ";
        push<msg::msgs11500>(list);
    }
    void setItems(int gold, int books) {
        push<msg::msgs10200>("id: 1 level: 40 gold: " + std::to_string(gold));
        std::string bag = "bag_item_list { id: 1 type_id: 112 num: " + std::to_string(books) + " } ";
        // The type ids serve as uids too, so they don't collide with uid 1 of the books.
        for (const int item : {266, 267, 268})
            bag += "bag_item_list { id: " + std::to_string(item) + " type_id: " + std::to_string(item) + " num: 300 } ";
        push<msg::msgs10600>(bag);
        clearSent();
    }
    // Returns the record of a troop type, "force_type_list {...}".
    static std::string troop(int type, int phase, const std::string& points, int awakening = 0) {
        return "force_type_list { type: " + std::to_string(type) + " level: " + std::to_string(phase) +
               " awake_level: " + std::to_string(awakening) + " point_list: [" + points + "] } ";
    }
    Node& page(int heroId = kGuanYu) {
        auto& panel = scene().openDialog<HeroPanel>({.heroId = heroId, .heroList = {kGuanYu, kLiuBei}});
        wait(1);
        Node& content = *panel.openTabNode("SoilderTabNode");  // opens the tab even if it is still locked
        wait(1);
        clearSent();
        return content;
    }
    Dialog& open(const char* dialog, int type) {
        Dialog& opened = *scene().openDialog(dialog, {{"heroId", kGuanYu}, {"type", type}});
        wait(1);
        clearSent();
        return opened;
    }
    // m_uid has to be declared before m_who, because members are initialized in the order of their
    // declaration. Both are set before SetUp() runs.
    const std::string m_uid = std::to_string(uidOf(kGuanYu)), m_who = "card_id: " + m_uid;
};

}  // namespace

TEST_F(TroopPagesTest, TroopTypeChangeNeedsConfirmationAndFreeHero) {
    // 关羽 leads cavalry, so the page opens with type 2, and one step to the right leads to the
    // archers, type 3.
    own(card(kGuanYu, "force_type: 2 " + troop(2, 4, "45, 45, 45, 15")) + card(kLiuBei, "force_type: 1"));
    Node& troops = page();
    EXPECT_EQ(textOf(troops, "troop.name"), "骑兵");
    EXPECT_TRUE(isShown(troops, "troop.led"));
    EXPECT_FALSE(isShown(troops, "troop.change"));
    tap(troops, "right");
    wait(1);
    EXPECT_EQ(textOf(troops, "troop.name"), "弓兵");
    tap(troops, "troop.change");
    EXPECT_NOTHING_SENT();
    // Only the confirmation sends the request. The index is 0 because the archers aren't awakened.
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc10413", m_who + " type: 3 awake_force_index: 0");
    reply<msg::msgs10413>(m_who + " type: 3");
    EXPECT_TRUE(isShown(troops, "troop.led"));
    wait(1);
    // For another hero, the page shows the same troop type, which he doesn't lead.
    tap(needDialog("HeroPanel"), "you");
    EXPECT_EQ(textOf(troops, "troop.name"), "弓兵");
    EXPECT_TRUE(isShown(troops, "troop.change"));
    hero(kLiuBei).setState(HeroState::kInMarch);
    wait(1.5f);
    tap(troops, "troop.change");
    EXPECT_EQ(tips(), (Strings{"武将只能在空闲状态下才可更换/进阶兵种"}));
    // Without its barracks, the troop type is locked.
    tap(troops, "right");
    wait(1);
    EXPECT_EQ(textOf(troops, "troop.side.note"), "该兵种将在车兵营1级解锁");
    for (const char* part : {"troop.change", "troop.led", "troop.side.grow"})
        EXPECT_FALSE(isShown(troops, part)) << part;
    // The page stays open while the barracks arrive, so it must unlock the type without being
    // opened again.
    setBarracks({{4, 1}});
    EXPECT_TRUE(isShown(troops, "troop.side.grow"));
}

TEST_F(TroopPagesTest, TrainingPanelClosesWhenPhaseIsComplete) {
    own(card(kGuanYu, "force_type: 1 " + troop(1, 1, "15, 15, 13, 3")));
    Node& troops = page();
    tap(troops, "troop.side.grow");
    wait(1);
    Dialog& training = needDialog("SoilderTrainPanel");
    EXPECT_EQ(textOf(training, "stat3.value"), "13/15");
    tap(training, "cost.cultureAll");
    // Phase 1 ends at 15, 15, 15 and 5 points. Two points are missing in the third value and two
    // in the fourth, and a training adds one, so four trainings are requested.
    EXPECT_SENT("msgc10411", m_who + " type: 1 card_time: 4");
    tap(training, "cost.cultureAll");  // no second request before the reply
    EXPECT_NOTHING_SENT();
    // The fourth value is still one short of 5, so the panel stays open for the single training
    // below. The gain shown is the difference from the old value, 15 - 13 = 2.
    reply<msg::msgs10411>(m_who + " type: 1 point_list: [15, 15, 15, 4]");
    EXPECT_EQ(textOf(training, "stat3.gain"), "+2");
    wait(1);
    EXPECT_EQ(textOf(training, "stat3.gain"), "");
    setItems(1000000, 1);
    wait(1);
    tap(training, "cost.culture");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), (Strings{"兵法书不足"}));
    setItems(1000000, 1000);
    tap(training, "cost.culture");
    EXPECT_SENT("msgc10411", m_who + " type: 1 card_time: 1");
    // The last point completes the phase, which closes the panel and turns the button on the page
    // from training to promotion.
    reply<msg::msgs10411>(m_who + " type: 1 point_list: [15, 15, 15, 5]");
    wait(1);
    EXPECT_EQ(scene().getDialog("SoilderTrainPanel"), nullptr);

    EXPECT_EQ(troops.need<Button>("troop.side.grow").getString(), "进  阶");
    tap(troops, "troop.side.grow");
    wait(1);
    Dialog& promotion = needDialog("SoilderUpgradePanel");
    EXPECT_EQ(textOf(promotion, "next.name"), "步兵二阶");
    EXPECT_TRUE(isShown(promotion, "next.feature2.raised"));
    tap(promotion, "cost.advance");
    EXPECT_SENT("msgc10412", m_who + " type: 1");
    // The reply contains no phase or points. The client moves the troop to the next phase itself,
    // and then there is something to train again.
    reply<msg::msgs10412>(m_who + " type: 1");
    wait(1);
    EXPECT_EQ(scene().getDialog("SoilderUpgradePanel"), nullptr);
    EXPECT_EQ(troops.need<Button>("troop.side.grow").getString(), "培  养");
}

TEST_F(TroopPagesTest, LowBarracksHidePromotionPrice) {
    // Phase 10 needs barracks of level 10, and SetUp() gave level 3, so the hint takes the place
    // of the price.
    own(card(kGuanYu, "force_type: 1 " + troop(1, 9, "210, 210, 210, 70")));
    Dialog& promotion = open("Hero.SoilderUpgradePanel", 1);
    EXPECT_EQ(textOf(promotion, "hint"), "步兵营到达10级后可进阶");
    EXPECT_FALSE(isShown(promotion, "cost"));
    setBarracks({{1, 10}});
    EXPECT_TRUE(isShown(promotion, "cost"));
    EXPECT_FALSE(isShown(promotion, "hint"));
}

TEST_F(TroopPagesTest, HeroCanChooseBetweenTwoAwakenedTroops) {
    own(card(kGuanYu, "force_type: 3 " + troop(3, 10, "240, 240, 240, 80")));
    Node& troops = page();
    EXPECT_EQ(textOf(troops, "troop.side.note"), "兵种已达到最大阶");
    // Phase 10 is the last, so the button that otherwise trains or promotes now opens the
    // awakening.
    tap(troops, "troop.side.grow");
    wait(1);
    tap(needDialog("ArmsAwaKenPanel"), "jiesuo");
    wait(1);
    // One million gold isn't enough, so the first tap leads to this offer. The awakening panel
    // stays open behind it.
    needDialog("TerrCommonConfirmPanel").close();  // offers more gold
    wait(1);
    setItems(9000000, 500);
    tap(needDialog("ArmsAwaKenPanel"), "jiesuo");
    EXPECT_SENT("msgc10443", m_who + " force_type: 3");
    wait(1);
    EXPECT_EQ(scene().getDialog("ArmsAwaKenPanel"), nullptr);
    // Index 1 makes the first of the two forms the led one, so choosing the second below is a real
    // change.
    reply<msg::msgs10443>(m_who + " force_type: 3 awake_force_index: 1");

    EXPECT_TRUE(isShown(troops, "arms.led"));
    tap(troops, "arms.arm2.choose");
    setBarracks({{3, 4}});  // the selected troop stays selected when the page is updated
    tap(troops, "arms.lead");
    // No question appears, because the hero already leads this troop type.
    EXPECT_SENT("msgc10413", m_who + " type: 3 awake_force_index: 2");
    wait(2);
    reply<msg::msgs10413>(m_who + " type: 3 awake_force_index: 2");
    EXPECT_EQ(tips(), (Strings{textOf(troops, "arms.arm2.name") + "装备成功"}));
    EXPECT_TRUE(isShown(troops, "arms.led"));
    EXPECT_EQ(hero(kGuanYu).getCurentAwakeSoilder()->getSelectSkill(), 2);
}

TEST_F(TroopPagesTest, TroopAwakeningPanelShowsNextLevel) {
    own(card(kGuanYu, "force_type: 3 " + troop(3, 10, "240, 240, 240, 80", 9)));
    Dialog& panel = open("Awake.ArmsAwakePanel", 3);
    EXPECT_EQ(textOf(panel, "now.level"), "九觉");
    EXPECT_EQ(textOf(panel, "next.level"), "十觉");
    // The reply carries no level, so the client counts up from 9 to 10. There is no level after
    // that, and the price disappears too.
    reply<msg::msgs10443>(m_who + " force_type: 3");
    EXPECT_EQ(textOf(panel, "now.level"), "十觉");
    EXPECT_TRUE(isShown(panel, "manji"));
    for (const char* part : {"next", "price"}) EXPECT_FALSE(isShown(panel, part)) << part;
}

TEST_F(TroopPagesTest, MaterialShopConfirmationShowsCurrentPrice) {
    Dialog& shop = *scene().openDialog("Awake.ArmsBuyPanel");
    wait(1);
    clearSent();
    // One purchase at index 5 is already counted when the price is shown. The index isn't the
    // number of the row: the second row sends 5.
    reply<msg::msgs10608>("buy_type: 2 buy_info { index_list: [5] count_list: [1] }");
    tap(shop, "item2.button");
    EXPECT_NOTHING_SENT();
    wait(1);
    Node& question = *shop.find("CostConfirmPanel");
    EXPECT_EQ(textOf(question, "prices.price.cost"), "180");
    EXPECT_EQ(textOf(question, "text"), "购买20个尉缭子？");
    tap(question, "ok");
    EXPECT_SENT("msgc10607", "buy_type: 2 buy_index: 5");
}
