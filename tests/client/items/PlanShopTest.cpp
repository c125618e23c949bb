/*
 * Runs the stratagem panels and their manager against pushed server messages and checks the
 * requests, tips and dialogs that follow. The fixture gives the player 250 diamonds, which decides
 * what he can buy. Tests set the stock with holds(), open a dialog with use(), then tap or push a
 * reply. The manager is a shared instance, so replies and observers act on the same state that the
 * panels show.
 */
#include "Stratagems/PlanShopManager.h"

#include "Stratagems/PlanShopPanel.h"
#include "Stratagems/UsePlanPanel.h"
#include "platform/ScrollView.h"
#include "proto/Bag.pb.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "support/GameTest.h"

namespace {

using Strings = std::vector<std::string>;

class PlanShopTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 20 diamond: 250");
        // Requests left over from the setup are dropped here, or the first EXPECT_SENT of a test
        // could meet one of them.
        while (!nextSent().empty()) {
        }
    }
    void holds(int planId, int count) {
        // The item of a stratagem has the type 2000 + planId, so plan 1 is item 2001.
        push<msg::msgs10600>("bag_item_list { id: 1 type_id: " + std::to_string(2000 + planId) +
                             " num: " + std::to_string(count) + " }");
    }
    UsePlanPanel& use(JiCeType plan, int num = 1, int64_t target = 0) {
        auto& panel = scene().openDialog<UsePlanPanel>({.plan = plan, .num = num, .argId = target});
        wait(1);
        return panel;
    }
    PlanShopManager& plans = PlanShopManager::instance();
};

}  // namespace

TEST_F(PlanShopTest, StratagemStudiesShareOneCooldown) {
    auto& panel = scene().openDialog<PlanShopPanel>();
    wait(1);
    EXPECT_SENT("msgc11300", "");
    // The value counts the seconds left. Ten hours (36000) already block a new study, one second
    // less doesn't.
    reply<msg::msgs11300>("last_refresh_time: 36000");
    EXPECT_FALSE(plans.canStudy());
    reply<msg::msgs11300>("last_refresh_time: 35999");
    // Items are counted from 0, so at(2) is the row that sends id 3.
    Node& row = *panel.need<ScrollView>("scrollView").getItems().at(2);
    EXPECT_EQ(textOf(row, "name"), "招兵买马");
    tap(row, "button");
    EXPECT_SENT("msgc11301", "id: 3");
    reply<msg::msgs11301>("id: 3 last_refresh_time: 3600");
    clickAgain();
    EXPECT_NOTHING_SENT();
    reply<msg::msgs11301>("id: 3 last_refresh_time: 100000");
    // 100000 seconds are 27 hours (97200), 46 minutes (2760) and 40 seconds.
    EXPECT_EQ(textOf(panel, "cost_time"), "27:46:40");
    tap(row, "button");
    EXPECT_NOTHING_SENT();
    reply<msg::msgs11300>("last_refresh_time: 602");
    wait(1);
    tap(panel, "clear_btn");
    wait(1);
    EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), "200");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11302", "");
    reply<msg::msgs11302>();
    EXPECT_EQ(plans.getLeftTime(), 0);
    EXPECT_TRUE(plans.canStudy());
}

TEST_F(PlanShopTest, MissingStratagemOpensStudiesOrIsBought) {
    holds(1, 2);
    tap(use(JiCeType::kCaiYuanGunGun, 2), "use_btn");
    EXPECT_SENT("msgc11303", "index: 1 item_num: 2 gold: 0");
    reply<msg::msgs11303>("item_id: 2001 item_num: 2");
    wait(1);
    auto& tooMany = use(JiCeType::kCaiYuanGunGun, 3);
    // The player holds two, so three is too many. The grey button still reacts to a tap, with a
    // tip instead of a request.
    EXPECT_FALSE(tooMany.need<Button>("use_btn").looksEnabled());
    tap(tooMany, "use_btn");
    EXPECT_EQ(tips(), Strings{"计策数量不足"});
    wait(3);
    tap(use(JiCeType::kWuGuFengDeng), "use_btn");
    wait(1);
    EXPECT_NE(scene().getDialog<PlanShopPanel>(), nullptr);
    scene().closeAllDialog();
    wait(1);
    while (!nextSent().empty()) {
    }

    auto& two = use(JiCeType::kQianDuLing, 2, 77);
    EXPECT_EQ(textOf(two, "study_btn.price"), "400元宝");
    tap(two, "study_btn");  // the player has only 250 diamonds
    wait(1);
    EXPECT_NOTHING_SENT();
    EXPECT_NE(scene().getDialog<UsePlanPanel>(), nullptr);
    scene().closeAllDialog();
    wait(1);
    // One costs 200, which 250 diamonds cover. The price goes into the gold field, which is 0 when
    // the player uses his own stock.
    tap(use(JiCeType::kQianDuLing, 1, 77), "study_btn");
    EXPECT_SENT("msgc11303", "index: 7 item_num: 1 gold: 200 arg_list: 77");
}

TEST_F(PlanShopTest, StratagemDialogClosesWhenItsArmyIsGone) {
    for (const JiCeType plan : {JiCeType::kZhaoBinMaima, JiCeType::kXingJunJiaSu}) {
        use(plan, 1, 5);
        // Both dialogs have target 5, so the id matches in either round and only the kind of
        // stratagem makes the difference.
        WorldMapManager::instance().notifyObservers(&WorldMapObserver::onRemoveMarchArmy, int64_t{5});
        wait(1);
        // For the other stratagem, the target is the id of a city.
        EXPECT_EQ(scene().getDialog<UsePlanPanel>() == nullptr, plan == JiCeType::kXingJunJiaSu);
        scene().closeAllDialog();
        wait(1);
    }
}

TEST_F(PlanShopTest, StratagemDialogOffersAsManyAsMissingFoodNeeds) {
    EXPECT_FALSE(PlanShopUtil::needUsePlan(JiCeType::kWuGuFengDeng, 0));
    // Three items yield 30000, as the reply below shows, or 10000 each. 20001 missing units
    // therefore need three, because two would leave one unit uncovered.
    EXPECT_TRUE(PlanShopUtil::needUsePlan(JiCeType::kWuGuFengDeng, 20001));
    wait(1);
    holds(2, 3);
    tap(needDialog<UsePlanPanel>(), "study_btn");
    wait(1);
    EXPECT_NOTHING_SENT();  // the player can't pay for three
    struct Ear final : PlanShopObserver {
        void onUsePlan(const PlanUse& use) override { uses.push_back(use); }
        std::vector<PlanUse> uses;
    } ear;
    plans.addObserver(ear);
    reply<msg::msgs11303>("item_id: 2002 item_num: 3");
    // Item 1001 belongs to no stratagem. Observers are still told, with planId 0 and no rewards.
    reply<msg::msgs11303>("item_id: 1001 item_num: 3");
    // The observer is a local object, so it is removed before the ASSERT below can leave the
    // function.
    plans.removeObserver(ear);
    ASSERT_EQ(ear.uses.size(), 2u);
    EXPECT_EQ(ear.uses[0].rewards.at(0).id, 109);
    EXPECT_EQ(ear.uses[0].rewards.at(0).count, 30000);
    EXPECT_EQ(ear.uses[1].planId, 0);
    EXPECT_TRUE(ear.uses[1].rewards.empty());
}
