/*
 * Serves several small matters of the lord that share only his role data: sending it, renaming
 * him, refilling his stamina, rewarding opened features and adding army bonuses. Stamina is worked
 * out from the time passed, not by a running timer.
 */
#include <algorithm>

#include "Tables.h"
#include "Util/ServerDate.h"
#include "account/Login.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/FunctionNoticeTables.h"
#include "shared/lord/PlayerTables.h"
#include "territory/Buildings.h"
#include "war/Wars.h"

namespace {

const Rule info([](Peer& peer, const msg::msgc10200&) {
    if (peer.hasRole()) peer.send(peer.role().info);
});

const Rule rename([](Peer& peer, const msg::msgc10210& request, msg::msgs10210&) {
    constexpr int kPrice = 200;
    // The name is checked before the payment, so a refused name costs nothing.
    checkName(request.name());
    refuseIf(spend(peer, {{Item::diamond, kPrice}}));
    peer.role().info.set_name(request.name());
    updateMaps(peer);
});

// The lord gets a point of stamina every six minutes until he has 120, also while the player is offline.
struct Rest {
    // The time up to which stamina has been credited; 0 before the first run.
    int64_t since = 0;
    SAVED_AS("Rest", since);
};
const RoleRule recovery(nullptr, [](Peer& peer) {
    constexpr int64_t kPause = 360, kMax = 120;
    Rest& rest = peer.role().state<Rest>();
    const int64_t power = attrOf(peer, PlayerAttr::power);
    // While stamina is full, the start moves along, so that this time doesn't yield points later.
    if (power >= kMax || rest.since == 0) rest.since = now();
    // With 100 points and 1000 seconds, 1000 / 360 gives 2 points. `since` then advances by 720,
    // and the other 280 seconds count towards the next point.
    const int64_t gained = std::min((now() - rest.since) / kPause, kMax - power);
    if (gained < 1) return;
    rest.since += gained * kPause;
    setAttrs(peer, {{PlayerAttr::power, power + gained}});
});

// True if the feature is open, so that the player can take its reward.
bool isOpen(Peer& peer, const FunctionNoticeConfig& notice) {
    using enum FunctionNoticeConfig::Condition;
    // A sufficient tier opens the feature by itself, whatever the other condition says.
    if (notice.open_tier > 0 && tierOf(peer).now >= notice.open_tier) return true;
    switch (notice.open_condition) {
        case kLordLevel: return peer.role().info.level() >= notice.open_level;
        case kMainHall: return buildingLevel(peer, TerrBuildType::kGuanfu) >= notice.open_level;
        case kMatchTier: return tierOf(peer).now >= notice.open_level;
        // The + 1 makes the opening day day 1, not 0.
        case kServerDay: return serverDayNow() - serverDay(World::instance().openTime) + 1 >= notice.open_level;
        case kRoleDay: return serverDayNow() - serverDay(peer.role().info.role_create_time()) + 1 >= notice.open_level;
    }
    return true;
}
const Rule opening([](Peer& peer, const msg::msgc10216& request, msg::msgs10216&) {
    auto& taken = *peer.role().info.mutable_system_open_reward();
    const auto notice = FunctionNoticeConfig::find(request.id());
    // The list holds the ids already claimed, so each reward is given once.
    if (!notice || !isOpen(peer, *notice) || std::ranges::find(taken, request.id()) != taken.end())
        refuse(kFeatureClosed);
    taken.Add(request.id());
    giveItems(peer, notice->reward);
    countMission(peer, ProgressType::kNoticeClaimed, request.id());
});

// The bonuses from fame and from the appearance of the lord's city and marches.
const ArmyBonus renown([](Peer& peer, ArmyBonusSum& all) {
    const auto add = [&](const auto& row) {
        if (row) all.add({row->attribute.begin(), row->attribute.end()});
    };
    // An unset appearance is 0 and counts as 1, the standard one.
    const auto skin = [&](PlayerAttr attr) { return std::max(1, static_cast<int>(attrOf(peer, attr))); };
    add(RolePrestigeConfig::find(attrOf(peer, PlayerAttr::mingwang_level)));
    add(CityAppearanceConfig::find(skin(PlayerAttr::cityicon)));
    add(MarchAppearanceConfig::find(skin(PlayerAttr::mounticon)));
});

}  // namespace
