/*
 * Tests the buildings of a legion by feeding server messages to the client and checking its state,
 * its pages and the requests it sends. The fixture first puts the player into a legion whose
 * buildings share one level. A test then changes single buildings with a further msgs12119, which
 * leaves the others as they were. Sent requests pile up in a queue, so forgetSent() comes before
 * checks that must not meet older ones. wait() and frame() let an open page catch up before its
 * nodes are read.
 */
#include "LegionBuildings/FamilyBuildManager.h"

#include "FamilyTest.h"
#include "Legion/FamilyPanel.h"
#include "Legion/FamilyTabDot.h"
#include "LegionBuildings/FamilyBuildNode.h"
#include "RedDot/RedDotManager.h"
#include "Rewards/CommonBox.h"
#include "Rewards/RewardPanel.h"
#include "Util/NodeUtil.h"
#include "proto/Bag.pb.h"

namespace {

using Build = FamilyBuildType;

class FamilyBuildTest : public FamilyTest {
protected:
    // Puts the player into a legion whose four buildings have this level.
    void enterWithBuildings(int level, int title = 1, int funds = 9000000) {
        // Member 7 is the player himself, so the title decides his rights: with 1 he may upgrade
        // buildings, with 5 he sees no button for it.
        reply<msg::msgs12102>("group_info { group_id: 3 money: " + std::to_string(funds) +
                              " member_list { id: 7 title: " + std::to_string(title) + " } }");
        std::string list;
        for (int type = 1; type <= 4; ++type)
            list += "building_list { type: " + std::to_string(type) + " level: " + std::to_string(level) + " } ";
        // Entering makes the client send requests of its own. They are dropped afterwards, so that
        // a test starts with an empty queue.
        reply<msg::msgs12119>(list);
        forgetSent();
    }
    // Opens the legion's dialog on the building page, where the hall is selected until a test taps
    // another building.
    Node& openPage() {
        Node& panel = scene().openDialog<FamilyPanel>({.tab = "build"});
        wait(0.5f);
        forgetSent();
        return panel;
    }
    const FamilyBuilding& get(Build type) { return buildings().getBuildByType(type); }
    FamilyBuildManager& buildings() { return FamilyBuildManager::instance(); }
};

}  // namespace

TEST_F(FamilyBuildTest, LowMaintenanceRemovesSomeBenefitsAndSumsUpUpkeep) {
    EXPECT_TRUE(buildings().isInNormalState());  // without a legion
    enterWithBuildings(2);
    const auto hall = [this](FamilyPrerogativeType type) {
        return buildings().getPrerogativeValue(Build::kYiShiTing, type);
    };
    EXPECT_EQ(hall(FamilyPrerogativeType::kFundsDividend), 2);
    // state: 1 means low maintenance while the level stays 2. It takes away the dividend (2
    // becomes 0) but leaves kPeopleNum at 2.
    reply<msg::msgs12119>("building_list { type: 1 level: 2 state: 1 deduction_time: 3 }");
    EXPECT_FALSE(buildings().isInNormalState());
    EXPECT_EQ(hall(FamilyPrerogativeType::kPeopleNum), 2);
    EXPECT_EQ(hall(FamilyPrerogativeType::kFundsDividend), 0);
    // deduction_time: 3 multiplies the upkeep of the level 2 hall: 3 * 2500 = 7500. The other
    // buildings are in their normal state and add nothing.
    EXPECT_EQ(buildings().getDeductionSum(), 7500);
    // Without a group_id, the player has no legion any more. Levels and upkeep must go with it, or
    // the old buildings would still count.
    push<msg::msgs12109>("");
    EXPECT_EQ(buildings().getBuildingLevel(Build::kYiShiTing), 0);
    EXPECT_EQ(buildings().getDeductionSum(), 0);
}

TEST_F(FamilyBuildTest, BuildingUpgradeReportsWhyItIsImpossible) {
    using enum TerrResponse;
    // With the hall at 2, a shop at 1 may rise; with the hall at 1 it is locked. Missing funds are
    // reported alone or together with the lock. The highest level wins over the lock: at 6 and 6
    // the hall isn't above the shop either, yet the answer is kFailByMaxLevel. A level beyond 6,
    // such as 99, gets the same answer.
    const struct {
        int hall, shop;
        int funds;
        TerrResponse expected;
    } kCases[] = {{2, 1, 9000000, kOK},
                  {2, 1, 100, kFailByCost},
                  {1, 1, 9000000, kFailByLocked},
                  {1, 1, 100, kFailByLockedAndCost},
                  {6, 6, 9000000, kFailByMaxLevel},
                  {6, 99, 9000000, kFailByMaxLevel}};
    for (const auto& [hall, shop, funds, expected] : kCases) {
        SCOPED_TRACE(std::to_string(hall) + " " + std::to_string(shop) + " " + std::to_string(funds));
        // Each case enters anew, so that funds and levels of the previous case don't carry over.
        enterWithBuildings(1, 1, funds);
        reply<msg::msgs12119>("building_list { type: 1 level: " + std::to_string(hall) +
                              " } building_list { type: 2 level: " + std::to_string(shop) + " }");
        EXPECT_EQ(get(Build::kShangDian).canUpgrade().response, expected);
    }
}

// The client takes the funds only when the server has confirmed the upgrade, and only once.
TEST_F(FamilyBuildTest, RefusedBuildingUpgradeCostsNoFunds) {
    // A hall at level 1 would lock the shop's upgrade, so the next reply raises it to 2.
    enterWithBuildings(1);
    reply<msg::msgs12119>("building_list { type: 1 level: 2 }");
    // The legion has paid for this upgrade, so the client asks how much is left in its funds.
    EXPECT_SENT("msgc12102", "");
    buildings().onUpgradeFamilyBuildRequest(Build::kShangDian);
    EXPECT_SENT("msgc12120", "type: 2");
    expectErrors();
    reply<msg::msgs12120>("err_code: 12205");
    EXPECT_EQ(family().getFunds(), 9000000);
    // This building was already in its normal state, so nothing has been paid.
    reply<msg::msgs12131>("building_list { type: 3 level: 1 }");
    EXPECT_EQ(family().getFunds(), 9000000);
    buildings().onUpgradeFamilyBuildRequest(Build::kShangDian);
    reply<msg::msgs12120>("building_list { type: 2 level: 2 }");
    // The shop's step from level 1 to 2 costs 1500000: 9000000 - 1500000 = 7500000.
    EXPECT_EQ(family().getFunds(), 7500000);
    EXPECT_EQ(buildings().getBuildingLevel(Build::kShangDian), 2);
    // No request precedes this copy and the shop already has level 2. Charging it again would
    // leave 6000000.
    reply<msg::msgs12120>("building_list { type: 2 level: 2 }");
    EXPECT_EQ(family().getFunds(), 7500000);
}

TEST_F(FamilyBuildTest, BuildingPageShowsMissingLevelsInRed) {
    enterWithBuildings(1);
    // Building 3 at level 0 is the one obstacle to the hall's upgrade, which needs all four
    // buildings at level 1.
    reply<msg::msgs12119>("building_list { type: 3 level: 0 }");
    Node& panel = openPage();
    // <R0> marks what is missing, here building 3 and the level it lacks, while <A1> marks the
    // buildings that meet the condition.
    EXPECT_EQ(textOf(panel, "FamilyBuildNode.condition.caption"),
              "<A1>军团议事厅、<A1>军团商店、<R0>军团商会、<A1>军机处<A0>均达到<R0>1<A0>级");
    // The button can be tapped although the hall can't be upgraded: the tap names the obstacle in
    // a tip.
    tap(panel, "FamilyBuildNode.ok");
    EXPECT_EQ(tips(), std::vector<std::string>{"军团商会需达到1级"});
    tap(panel, "FamilyBuildNode.build3");
    tap(panel, "FamilyBuildNode.ok");
    // The step from level 0 to 1 has its own message, msgc12121, while the shop's upgrade from
    // level 1 goes out as msgc12120.
    EXPECT_SENT("msgc12121", "type: 3");
    reply<msg::msgs12121>("building_list { type: 3 level: 1 }");
    wait(2);
    EXPECT_EQ(textOf(panel, "FamilyBuildNode.build3.plate.light.level"), "Lv.1");
}

// At the highest level, a building can't be upgraded, but the legion must still be able to pay its upkeep.
TEST_F(FamilyBuildTest, UpkeepButtonAppearsAtHighestBuildingLevel) {
    enterWithBuildings(6);
    Node& panel = openPage();
    EXPECT_FALSE(isShown(panel, "FamilyBuildNode.ok"));
    // Low maintenance gives the same button another purpose, so it must come back even at level 6.
    reply<msg::msgs12119>("building_list { type: 1 level: 6 state: 1 }");
    frame();
    EXPECT_TRUE(checkAllFamilyBuilding());
    tap(panel, "FamilyBuildNode.ok");
    EXPECT_SENT("msgc12131", "type: 1");
    reply<msg::msgs12131>("building_list { type: 1 level: 6 }");
    frame();
    // The reply has no state, so the hall is normal again and its upkeep is taken once: 8987500
    // remains.
    EXPECT_EQ(family().getFunds(), 9000000 - 12500);
    EXPECT_FALSE(isShown(panel, "FamilyBuildNode.ok"));
    EXPECT_FALSE(checkAllFamilyBuilding());
}

TEST_F(FamilyBuildTest, OrdinaryMemberSeesNoUpgradeButton) {
    enterWithBuildings(1, 5);
    // With the hall at 2, the shop at 1 and 9000000 in the funds, the shop could be upgraded. So
    // title 5 alone must account for the hidden button and the missing red dot.
    reply<msg::msgs12119>("building_list { type: 1 level: 2 }");
    Node& panel = openPage();
    tap(panel, "FamilyBuildNode.build2");
    EXPECT_EQ(textOf(panel, "FamilyBuildNode.name"), "军团商店");
    EXPECT_FALSE(isShown(panel, "FamilyBuildNode.ok"));
    EXPECT_FALSE(isShown(panel, "FamilyBuildNode.funds"));
    EXPECT_FALSE(hasRedDot(*findNode("FamilyPanel.FamilyBuildNode.build2.plate")));
}

TEST_F(FamilyBuildTest, LegionShopShowsNoRewardsOfOtherPages) {
    enterWithBuildings(1);
    scene().openDialog<FamilyPanel>({.tab = "shop"});
    wait(0.5f);
    // These items reach the bag while the shop page is open, but nothing was bought there. The
    // page must not take them for its own rewards.
    push<msg::msgs10601>(
        "bag_item_list { id: 1 type_id: 111 num: 5 } bag_item_list { id: 2 type_id: 112 num: 5 } "
        "bag_item_list { id: 3 type_id: 113 num: 5 }");
    EXPECT_EQ(scene().getDialog<RewardPanel>(), nullptr);
}

TEST_F(FamilyBuildTest, ActivityTabLosesRedDotAfterLastBox) {
    enterWithBuildings(1);
    RedDotManager::instance().initRedDots();
    reply<msg::msgs12128>("group_task_num: 1000");
    scene().openDialog<FamilyPanel>();
    wait(0.5f);
    EXPECT_TRUE(hasRedDot(*findNode("FamilyPanel.active")));
    // No reply for another box precedes this one: the one for box 3 alone must clear the dot.
    reply<msg::msgs12129>("box_id: 3 type: 2");
    wait(0.1f);
    EXPECT_FALSE(hasRedDot(*findNode("FamilyPanel.active")));
}

TEST_F(FamilyBuildTest, OpenActivityPageFollowsPointsOfOtherMembers) {
    enterWithBuildings(1);
    auto& panel = scene().openDialog<FamilyPanel>({.tab = "active"});
    wait(0.5f);
    // The dialog stays open between the two messages, so the box must follow the points without
    // being reopened: nothing to collect at 0, ready at 1000.
    for (const int points : {0, 1000}) {
        push<msg::msgs12128>("group_task_num: " + std::to_string(points));
        EXPECT_EQ(panel.need<CommonBox>("FamilyTaskNode.family").getState(1) == RewardState::kCanReward, points > 0);
    }
}

TEST_F(FamilyBuildTest, DividendHasNoRedDotWhileHallHasLowMaintenance) {
    enterWithBuildings(1);
    // The dividend has not been collected yet, so its tab is due a red dot.
    reply<msg::msgs12130>("is_reward: false");
    RedDotManager::instance().initRedDots();
    scene().openDialog<FamilyPanel>();
    wait(0.5f);
    EXPECT_TRUE(hasRedDot(*findNode("FamilyPanel.neiwu")));
    // The dividend is still uncollected, but a hall with low maintenance yields 0, so the dot
    // would lead to nothing.
    reply<msg::msgs12119>("building_list { type: 1 level: 1 state: 1 }");
    wait(0.1f);
    EXPECT_FALSE(hasRedDot(*findNode("FamilyPanel.neiwu")));
}

TEST_F(FamilyBuildTest, DividendIsRequestedUnlessHallHasLowMaintenance) {
    enterWithBuildings(1);
    const char* legion = "group_info { group_id: 3 member_list { id: 7 title: 5 } }";
    // Low maintenance of the shop is the counterexample: the dividend depends on the hall, so
    // msgc12130 must still be sent.
    reply<msg::msgs12119>("building_list { type: 2 level: 1 state: 1 }");
    forgetSent();
    reply<msg::msgs12102>(legion);
    EXPECT_SENT("msgc12130", "");
    reply<msg::msgs12119>("building_list { type: 1 level: 1 state: 1 }");
    forgetSent();
    reply<msg::msgs12102>(legion);
    EXPECT_SENT("msgc12154", "");
}

TEST_F(FamilyBuildTest, LegionTabHasRedDotIfAnyOfItsChecksIsTrue) {
    // Static variables can be read by the lambdas without a capture and switched after the dots
    // have been created.
    static bool isFirst = false, isSecond = false;
    const FamilyTabDot boss("boss", {family_change}, [] { return isFirst; });
    // This dot names the same tab, so it must join the row of the first one, adding its event and
    // its check, instead of creating a second row.
    const FamilyTabDot chest("boss", {family_build_change}, [] { return isSecond; });
    const auto& rows = RedDot::rows();
    const auto row = std::ranges::find(rows, "FamilyPanel.boss", &RedDotConfig::node);
    EXPECT_EQ(std::ranges::count(rows, "FamilyPanel.boss", &RedDotConfig::node), 1);
    EXPECT_EQ(row->events.size(), 2u);
    for (const auto& [first, second] : {std::pair(false, false), {true, false}, {false, true}}) {
        isFirst = first;
        isSecond = second;
        EXPECT_EQ(row->check(), first || second);
    }
    // The last case leaves isSecond true, and a static variable keeps its value after the test.
    // isFirst is already false.
    isSecond = false;
}
