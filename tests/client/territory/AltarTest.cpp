/*
 * Checks the goods of the altar, their rising price and their refresh. The fixture sends two slots
 * in msgs11519; the first test reads them from the building, and the others tap through the panel,
 * where a confirmation stands between the tap and the request.
 */
#include "Altar/TerrAltarPanel.h"
#include "Buildings/TerrBuildManager.h"
#include "UI/ConfirmPanel.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "support/HeroTest.h"

namespace {

class AltarTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 30 gold: 30000 diamond: 500");
        // Slot 1 has been bought once and slot 2 not at all. The last field counts refreshes
        // already made: at 1 the button offers one more, at 2 none.
        push<msg::msgs11519>(slot(1, kPieces, 1) + slot(2, kStones, 0) + "refresh_tieme: 1");
        clearSent();
    }
    static constexpr int kPieces = 20033, kStones = 113, kOrder = 1001;
    TerrBuildingJiTan& altar() {
        // The cast to a reference throws if the building has another class, so a wrong type ends
        // the test here.
        return dynamic_cast<TerrBuildingJiTan&>(*TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiTan));
    }
    static std::string slot(int index, int goods, int bought, int level = 1) {
        return "queue_list { index: " + std::to_string(index) + " award_id: " + std::to_string(goods) +
               " max_level: " + std::to_string(level) + " buy_times: " + std::to_string(bought) + " } ";
    }
};

}  // namespace

TEST_F(AltarTest, PriceRisesWithEachPurchase) {
    EXPECT_EQ(altar().getGoods(1).price.count, 60);
    push<msg::msgs11519>(slot(1, kPieces, 9));
    EXPECT_EQ(altar().getGoods(1).price.count, 80);  // the last price of the table applies to all further purchases
    EXPECT_TRUE(altar().getGoods(1).isSoldOut());
    push<msg::msgs11519>(slot(1, kStones, 0, 0));  // a record without a level, which is ignored
    EXPECT_EQ(altar().getGoods(1).item.id, kPieces);
    EXPECT_EQ(altar().getGoods(3).condition, "县令Ⅱ解锁");
}

TEST_F(AltarTest, PurchaseShowsRewardTipWithoutRewardDialog) {
    auto& panel = scene().openDialog<TerrAltarPanel>();
    tap(panel, "slot2.TerrAltarItemView.buy");  // costs 50000 gold, which the player doesn't have
    EXPECT_EQ(tips(), std::vector<std::string>{"所需金币不足"});
    tap(panel, "slot1.TerrAltarItemView.buy");
    EXPECT_NOTHING_SENT();
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11520", "trench_id: 1 prop_id: 20033");
    reply<msg::msgs11520>(slot(1, kPieces, 2) + slot(2, kStones, 0));
    // The second click of a double click on "ok" must not buy the goods again.
    clickAgain();
    EXPECT_NOTHING_SENT();
    wait(0.5f);
    // The number is what is left: two of three purchases are made, so one remains.
    EXPECT_EQ(textOf(panel, "slot1.TerrAltarItemView.bg.number"), "(1/3)");
    EXPECT_NE(scene().find("RewardTips"), nullptr);
    EXPECT_EQ(scene().getDialog("RewardPanel"), nullptr);
}

TEST_F(AltarTest, RefreshAsksForConfirmationWhileGoodsAreLeft) {
    auto& panel = scene().openDialog<TerrAltarPanel>();
    wait(1);
    EXPECT_EQ(panel.need<Button>("refresh").getString(), "刷新（1）");
    // Slot 2 is still unbought and would be lost, so the first tap just asks.
    tap(panel, "refresh");
    EXPECT_NOTHING_SENT();
    tap(needDialog<ConfirmPanel>(), "ok");
    EXPECT_SENT("msgc11522", "");
    reply<msg::msgs11522>(slot(1, kOrder, 1) + "refresh_tieme: 2");
    EXPECT_TRUE(isShown(panel, "slot1.TerrAltarItemView.tips"));
    EXPECT_EQ(panel.need<Button>("refresh").getString(), "刷新");
    // Both refreshes are used up, so this tap sends nothing.
    tap(panel, "refresh");
    EXPECT_NOTHING_SENT();
}
