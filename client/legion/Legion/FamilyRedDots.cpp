/*
 * Decides when the red dots of the legion's pages are lit. The checks take no arguments and read
 * the current state of the managers. The constants at the end tie them to nodes and to the events
 * that can change their result. Two of the checks serve two dots each, so a change to one of them
 * shows in both places.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Legion/FamilyTabDot.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Player/GamePlayer.h"
#include "Util/Record.h"
#include "Util/TimeText.h"
#include "platform/Files.h"
#include "shared/legion/FamilyTables.h"

namespace {

bool isBonusWaiting() {
    // Null while the player has no legion, so this test must stay in front of getBonusState.
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    return family && !family->getBonusState() &&
           FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kYiShiTing).isNormal();
}

// True if the player can make another donation today or take the reward of a box.
bool isDonationWaiting() {
    const FamilyManager& manager = FamilyManager::instance();
    const int times = manager.getDonateTimes();
    const auto isPaid = [](const ContributeConfig& row) {
        // Only the first pair of a cost is compared with what the player owns, and at() needs each
        // row to have one.
        return DepotManager::instance().getItemOrResEnought({row.upcost.at(0)});
    };
    // Uses the legion without a null check, so it may run only after the test of getMyFamily in
    // the return statement.
    const auto isOpen = [&](const ContributeBoxConfig& row) {
        return times >= row.frequency && manager.getMyFamily()->getDonationScore() >= row.score &&
               !manager.donationRewardHasReceive(row.id);
    };
    // After the third donation of the day only a box can light the dot. For a box, the player's
    // own donations and the legion's score must both be high enough.
    return manager.getMyFamily() &&
           ((times < kFamilyDonateTimes && std::ranges::any_of(ContributeConfig::rows(), isPaid)) ||
            std::ranges::any_of(ContributeBoxConfig::rows(), isOpen));
}

// True if the shop has new items since the player's last visit. They change every evening.
bool hasNewGoods() {
    constexpr int kHour = 21, kMinute = 30;
    const FamilyBuilding& shop = FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kShangDian);
    // Without a saved time the last visit counts as time 0.
    const int64_t visit = Record::valueOr(Files::loadRecord(kFamilyShopVisitFile), "time", int64_t{0});
    return shop.getLevel() > 0 && shop.isNormal() && isNeedDailyUpdate(visit, serverTime(), kHour, kMinute);
}

// True if a lord asks to join the legion and the player may accept him.
bool isLordWaiting() {
    const FamilyManager& manager = FamilyManager::instance();
    return manager.getMyFamily() && !manager.getMyFamily()->getAllRequestInfo().empty() &&
           manager.checkMySelfTitlePower(FamilyPower::kAgreeApplying);
}

// Lights the tab and the button on the home screen, while bonusDot marks the bonus inside the
// page.
const FamilyTabDot affairsDot("neiwu", {family_change, family_build_change}, isBonusWaiting);
const RedDot bonusDot({.node = "FamilyPanel.FamilyAffairsNode.bonus",
                       .events = {family_change, family_build_change},
                       .check = isBonusWaiting});
const RedDot manageDot({.node = "FamilyPanel.header.manage", .events = {family_change}, .check = isLordWaiting});
const RedDot requestsDot({.node = "FamilyAdminisPanel.tep1", .events = {family_change}, .check = isLordWaiting});
// Follows the player's attributes too, because the check depends on what he can pay.
const RedDot donationDot({.node = "FamilyPanel.header.donate",
                          .events = {family_change, player_attr_changed},
                          .check = isDonationWaiting});
const RedDot shopDot({.node = "FamilyPanel.shop",
                      .events = {family_change, family_build_change},
                      .check = hasNewGoods});

}  // namespace
