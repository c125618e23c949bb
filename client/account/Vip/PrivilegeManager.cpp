#include "Vip/PrivilegeManager.h"

#include "Scene.h"
#include "Serialize.h"

namespace {
bool orWarn(bool isGranted, bool warns) {
    if (!isGranted && warns) g_scene->showTips(Serialize::text("Vip_privilege_missing"));
    return isGranted;
}
}  // namespace

double PrivilegeManager::getPrivilegeNumBy(Privilege privilege) const {
    // Of players without a membership.
    switch (privilege) {
        case Privilege::kBuildTime: return 300;
        case Privilege::kTerrOfflineLimit: return 28800;
        case Privilege::kAltarRefreshTimes: return 2;
        case Privilege::kGlodChangeTimes: return 10;
        case Privilege::kStageFightResetTimes: return 2;
        case Privilege::kArenaBuyTimes: return 5;
        case Privilege::kStageSweepUnlock:
        case Privilege::kCrusadeUnlock:
        case Privilege::kArenaUnlock: return 1;
        case Privilege::kBuildQueueUnlock:
        case Privilege::kTerrTechnUpdate:
        case Privilege::kFiveRecruitCost:
        case Privilege::kFightSkipDiamond: return 0;
    }
    return 0;
}

bool PrivilegeManager::hasPrivilege(Privilege privilege, bool warns) const {
    return orWarn(getPrivilegeNumBy(privilege) > 0, warns);
}

bool PrivilegeManager::isPrivilegeNumEnough(Privilege privilege, int64_t used, bool warns) const {
    return orWarn(static_cast<double>(used) < getPrivilegeNumBy(privilege), warns);
}
