#include "Vip/PrivilegeManager.h"

#include <algorithm>

#include "Nobility/NobilityManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Vip/VipManager.h"

namespace {
double valueAt(int level, Privilege privilege) {
    const VipConfig* row = VipConfig::find(level);
    return row ? row->getValue(privilege) : 0;
}
}  // namespace

double PrivilegeManager::getPrivilegeNumBy(Privilege privilege) const {
    double best = valueAt(0, privilege);
    for (const int level : VipManager::instance().getMemberState()) best = std::max(best, valueAt(level, privilege));
    return best + NobilityManager::instance().getPrivilegeNumBy(privilege);
}

int PrivilegeManager::getCardLevel(Privilege privilege, double than) {
    for (int level = 1; level <= VipManager::kCards; ++level) {
        if (valueAt(level, privilege) > than) return level;
    }
    return 0;
}

bool PrivilegeManager::hasPrivilege(Privilege privilege, bool warns) const {
    const double granted = getPrivilegeNumBy(privilege);
    return orWarn(granted > 0, privilege, granted, warns);
}

bool PrivilegeManager::isPrivilegeNumEnough(Privilege privilege, int64_t used, bool warns) const {
    const double granted = getPrivilegeNumBy(privilege);
    return orWarn(static_cast<double>(used) < granted, privilege, granted, warns);
}

bool PrivilegeManager::orWarn(bool isGranted, Privilege privilege, double granted, bool warns) {
    if (isGranted || !warns) return isGranted;
    if (const int level = getCardLevel(privilege, granted))
        VipManager::showVipWarming(getPrivilegeField(privilege), VipManager::getCardName(level));
    else
        g_scene->say("Vip_usedUp");
    return false;
}
