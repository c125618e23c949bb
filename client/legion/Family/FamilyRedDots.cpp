#include <algorithm>
#include <nlohmann/json.hpp>

#include "Depot/DepotManager.h"
#include "Family/FamilyBuildManager.h"
#include "Family/FamilyTabDot.h"
#include "Family/FamilyTables.h"
#include "Player/GamePlayer.h"
#include "Util/Record.h"
#include "Util/TimeText.h"
#include "platform/Files.h"

FamilyTabDot::FamilyTabDot(const std::string& tab, std::vector<EventKey> events, std::function<bool()> check) {
    static std::vector<std::function<bool()>> checks;
    static const size_t home = [] {
        RedDot::rows().push_back({.node = "sceneUI.panel_btns.family", .check = [] {
                                      return std::ranges::any_of(checks, [](const auto& isLit) { return isLit(); });
                                  }});
        return RedDot::rows().size() - 1;
    }();
    checks.push_back(check);
    auto& followed = RedDot::rows()[home].events;
    followed.insert(followed.end(), events.begin(), events.end());
    RedDot::rows().push_back({"FamilyPanel." + tab, std::move(events), std::move(check)});
}

namespace {

bool isBonusWaiting() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    return family && !family->getBonusState();
}

// A donation that the player can pay for, or a box that the legion's donations have opened.
bool isDonationWaiting() {
    const FamilyManager& manager = FamilyManager::instance();
    const int times = manager.getDonateTimes();
    const auto isPayable = [](const ContributeConfig& row) {
        const auto [item, count] = row.upcost.at(0);
        return DepotManager::instance().getItemOrResCount(item) >= count;
    };
    const auto isOpen = [&](const ContributeBoxConfig& row) {
        return times >= row.frequency && manager.getMyFamily()->getDonationScore() >= row.score &&
               !manager.donationRewardHasReceive(row.id);
    };
    return manager.getMyFamily() &&
           ((times < kFamilyDonateTimes && std::ranges::any_of(ContributeConfig::rows(), isPayable)) ||
            std::ranges::any_of(ContributeBoxConfig::rows(), isOpen));
}

// New goods come in the evening.
bool hasNewGoods() {
    constexpr int kHour = 21, kMinute = 30;
    const FamilyBuilding& shop = FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kShangDian);
    const int64_t visit = Record::valueOr(Files::loadRecord(kFamilyShopVisitFile), "time", int64_t{0});
    return shop.getLevel() > 0 && shop.isNormal() &&
           isNeedDailyUpdate(visit, GamePlayer::instance().getServerTime(), kHour, kMinute);
}

const FamilyTabDot affairs("neiwu", {family_change}, isBonusWaiting);
const RedDot bonus({.node = "FamilyPanel.FamilyAffairsNode.bonus", .events = {family_change}, .check = isBonusWaiting});
const RedDot donation({.node = "FamilyPanel.header.donate",
                       .events = {family_change, player_attr_changed},
                       .check = isDonationWaiting});
const RedDot shop({.node = "FamilyPanel.shop", .events = {family_change, family_build_change}, .check = hasNewGoods});

}  // namespace
