/*
 * Registers the red dots of the legion's screens while the program starts, through the
 * constructors of the static objects. Each dot names its node, the events after which it is
 * checked again and the check itself. Several checks may share a node: addCheck merges them into
 * one row, which is lit if at least one check returns true.
 */
#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "Depot/DepotManager.h"
#include "Family/FamilyBuildManager.h"
#include "Family/FamilyTabDot.h"
#include "Family/FamilyTables.h"
#include "Player/GamePlayer.h"
#include "Util/Record.h"
#include "Util/TimeText.h"
#include "platform/Files.h"

// A dot is lit while one of its checks says so.
static void addCheck(const std::string& node, const std::vector<EventKey>& events, const std::function<bool()>& check) {
    // Static objects of other source files may call this during start-up, so the map is created on
    // first use. Its values keep their addresses when nodes are added, which lets the row's lambda
    // hold a reference to its list.
    static std::map<std::string, std::vector<std::function<bool()>>> checks;  // by node
    auto& all = checks[node];
    all.push_back(check);
    auto& rows = RedDot::rows();
    if (all.size() == 1)
        rows.push_back({.node = node, .check = [&all] {
                            return std::ranges::any_of(all, [](const auto& isLit) { return isLit(); });
                        }});
    // The row exists by now, because the first check of the node has added it. Later checks
    // contribute just their events.
    auto& followed = std::ranges::find(rows, node, &RedDotConfig::node)->events;
    followed.insert(followed.end(), events.begin(), events.end());
}

FamilyTabDot::FamilyTabDot(const std::string& tab, const std::vector<EventKey>& events,
                           const std::function<bool()>& check) {
    for (const std::string& node : {std::string("sceneUI.panel_btns.family"), "FamilyPanel." + tab})
        addCheck(node, events, check);
}

namespace {

bool isBonusWaiting() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    // Without a legion the pointer is null and nothing is lit.
    return family && !family->getBonusState();
}

// A donation that the player can pay for, or a box that the legion's donations have opened.
bool isDonationWaiting() {
    const FamilyManager& manager = FamilyManager::instance();
    const int times = manager.getDonateTimes();
    const auto isPayable = [](const ContributeConfig& row) {
        // Affordability is judged by the first item of the price, so each row needs at least one.
        const auto [item, count] = row.upcost.at(0);
        return DepotManager::instance().getItemOrResCount(item) >= count;
    };
    const auto isOpen = [&](const ContributeBoxConfig& row) {
        // Both conditions must hold: with a frequency of 3, a member who donated twice finds the
        // box shut however high the legion's score is. The legion is dereferenced here because the
        // return statement below tests it first.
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
    // Without a recorded visit the time is 0, as if the shop had last been seen in 1970.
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
