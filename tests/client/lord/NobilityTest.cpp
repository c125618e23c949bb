/*
 * Feeds title levels and condition progress to the client as server messages and checks what
 * NobilityManager, the red dots, the hero's strength and the dialogs make of them. Message 14100
 * tells the current title and the rewards already taken, 14101 confirms an upgrade, and 11900 and
 * 11901 carry the progress. An upgrade needs both a known title and met conditions, so the tests
 * send them separately to see each stage.
 */
#include "Home/MenuScene.h"
#include "Nobility/NobilityManager.h"
#include "RedDot/RedDotManager.h"
#include "Rewards/RewardShowPanel.h"
#include "Stratagems/PlanShopUtil.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/NodeUtil.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Label.h"
#include "proto/Achievement.pb.h"
#include "proto/Nobilitytitle.pb.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class NobilityTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(30);
        own(card(kGuanYu));
    }
    // Sends the progress of the three conditions for the second title.
    void tellConditions(int hall, int arena, int stars) {
        const auto record = [](int id, int count) {
            return "progress_list { type: 14 id: " + std::to_string(id) + " num: " + std::to_string(count) + " } ";
        };
        push<msg::msgs11900>("achievement { type: 14 " + record(11, hall) + record(12, arena) + record(14, stars) +
                             "}");
    }
    double strength() { return hero(kGuanYu).getAttr(AttrType::kPower); }
    NobilityManager& nobility = NobilityManager::instance();
};

}  // namespace

TEST_F(NobilityTest, TitleIsRequestedOnceWhenLordPassesItsLevel) {
    setLord(18);
    clearSent();
    // Two level messages follow each other, but the title may be requested once. The loop at the
    // end empties the queue to prove that no second request is in it.
    push<msg::msgs10201>("type: 4 value: 25");
    push<msg::msgs10201>("type: 4 value: 26");
    EXPECT_SENT("msgc14100", "");
    EXPECT_SENT("msgc11900", "type: 14");
    while (!link().sent.empty()) EXPECT_NE(nextSent(), "msgc14100 {}");
}

TEST_F(NobilityTest, TitleUpgradeIsUnavailableUntilConditionsArrive) {
    reply<msg::msgs14100>("level: 1 reward_list: 1");
    EXPECT_FALSE(nobility.checkNobility());
    // The arena needs 10, as the caption in a later test shows, so 9 blocks the upgrade although
    // the other two conditions are met.
    tellConditions(20, 9, 10);
    EXPECT_FALSE(nobility.isCanUpgradeNobility());
    // This message updates a single record. The counts for 11 and 14 must survive it, or the
    // upgrade would stay unavailable.
    push<msg::msgs11901>("progress_list { type: 14 id: 12 num: 12 }");
    EXPECT_TRUE(nobility.isCanUpgradeNobility());
    // Title 2 is new and its reward isn't in the list of taken ones, so a reward waits while the
    // next upgrade has to be earned again.
    reply<msg::msgs14101>("level: 2");
    EXPECT_FALSE(nobility.isCanUpgradeNobility());
    EXPECT_TRUE(nobility.isHasReward());
}

TEST_F(NobilityTest, TitleRewardHasRedDotButIsNoUpgrade) {
    RedDotManager::instance().initRedDots();
    switchScene<MenuScene>();
    wait(0.2f);
    push<msg::msgs11900>();
    wait(1);
    // Without reward_list the reward of title 1 is still waiting and the dot shows; with it the
    // dot goes. Neither state may count as an available upgrade.
    for (const bool waits : {true, false}) {
        reply<msg::msgs14100>(waits ? "level: 1" : "level: 1 reward_list: 1");
        wait(0.1f);
        EXPECT_EQ(hasRedDot(*findNode("sceneUI.panel_btns.empero")), waits);
        EXPECT_FALSE(FeatureUpgrade::isAvailable(FunctionOpenId::kJueWei));
    }
}

TEST_F(NobilityTest, TitleGivesAttributesFreeSecondsAndStratagems) {
    const double bare = strength(), seconds = PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kBuildTime);
    constexpr auto kPlan = static_cast<JiCeType>(9);
    EXPECT_FALSE(nobility.checkPlanUnlock(kPlan));
    reply<msg::msgs14100>("level: 3");
    EXPECT_EQ(strength(), bare + 12);
    reply<msg::msgs14101>("level: 4");
    // The bonus of title 4 replaces that of title 3: the total over the bare strength is 16, not
    // 12 + 16 = 28.
    EXPECT_EQ(strength(), bare + 16);
    EXPECT_EQ(PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kBuildTime), seconds + 180);
    EXPECT_TRUE(nobility.checkPlanUnlock(kPlan));
    EXPECT_EQ(NobilityManager::getLockedNobilityName(kPlan), "不更");
    auto& titles = *scene().openDialog("Nobility.NobilityPrivilegePanel");
    wait(0.5f);
    for (int title = 3; title <= 5; ++title)
        EXPECT_EQ(isShown(titles, "scrollView.updateItem" + std::to_string(title) + ".xuanzhong"), title == 4);
}

TEST_F(NobilityTest, TitlePageListsUnmetConditionsFirstAndRefusesUpgrade) {
    reply<msg::msgs14100>("level: 1");
    // The arena condition is the one unmet (3 of 10), so it must move up to the first row.
    tellConditions(20, 3, 10);
    Node& panel = *scene().openDialog("Awake.LordPanel");
    wait(0.5f);
    clearSent();
    Node& page = panel.need("page.NobilityView");
    EXPECT_EQ(page.need<Label>("scrollView.updateItem1.row.caption").getShownText(), "竞技场挑战(3/10)");
    EXPECT_EQ(textOf(page, "scrollView.updateItem2.row.value"), "已达成");
    tap(page, "upgrade");
    EXPECT_EQ(tips(), Strings{"条件不满足"});
    EXPECT_NOTHING_SENT();
    // The page is already open and must take over the new progress, as the next tap now sends the
    // request.
    tellConditions(20, 10, 10);
    tap(page, "upgrade");
    EXPECT_SENT("msgc14101", "");
    reply<msg::msgs14101>("level: 2");
    EXPECT_EQ(textOf(page, "name"), "上造");
    EXPECT_SENT("msgc11900", "type: 14");
    wait(2.5f);  // the picture of the new title

    // The reward of an earlier title hasn't been taken.
    EXPECT_TRUE(hasRedDot(page.need("jiantou1")));
    EXPECT_FALSE(hasRedDot(page.need("jiantou2")));
    tap(page, "jiantou1");
    tap(page, "box2");
    wait(0.5f);
    EXPECT_NE(scene().getDialog<RewardShowPanel>(), nullptr);
}
