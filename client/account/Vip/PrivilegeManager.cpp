/*
 * Works out how much of a privilege the player has and compares it with what he has used. Cards
 * compete for the best value, while nobility is added on top. A refusal becomes a text that names
 * the lowest card granting more, if there is one.
 */
#include "Vip/PrivilegeManager.h"

#include <algorithm>

#include "Nobility/NobilityManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Vip/VipManager.h"

namespace {
double valueAt(int level, Privilege privilege) {
    // A level without a row counts as granting nothing.
    const auto row = VipConfig::find(level);
    return row ? row->getValue(privilege) : 0;
}
}  // namespace

double PrivilegeManager::getPrivilegeNumBy(Privilege privilege) const {
    double best = valueAt(0, privilege);
    // Starting from row 0 covers players without cards. If row 0 grants 2, two cards 3 and 5, and
    // nobility 1, the result is 5 + 1 = 6.
    for (const int level : VipManager::instance().getMemberState()) best = std::max(best, valueAt(level, privilege));
    return best + NobilityManager::instance().getPrivilegeNumBy(privilege);
}

int PrivilegeManager::getCardLevel(Privilege privilege, double than) {
    for (int level = 1; level <= VipManager::kCards; ++level) {
        if (valueAt(level, privilege) > than) return level;
    }
    return 0;
}

std::string PrivilegeManager::getRefusal(Privilege privilege) const {
    const double granted = getPrivilegeNumBy(privilege);
    return granted > 0 ? "" : lackText(privilege, granted);
}

bool PrivilegeManager::hasPrivilege(Privilege privilege, bool warns) const {
    return isPrivilegeNumEnough(privilege, 0, warns);
}

bool PrivilegeManager::isPrivilegeNumEnough(Privilege privilege, int64_t used, bool warns) const {
    const double granted = getPrivilegeNumBy(privilege);
    // The comparison is strict: with 3 granted, the third use passes (2 < 3) and the fourth
    // doesn't (3 < 3). hasPrivilege() passes 0, so any positive value is enough for it.
    const bool isGranted = static_cast<double>(used) < granted;
    if (!isGranted && warns) g_scene->showTips(lackText(privilege, granted));
    return isGranted;
}

std::string PrivilegeManager::lackText(Privilege privilege, double granted) {
    const int level = getCardLevel(privilege, granted);
    if (level == 0) return Serialize::text("Vip_usedUp");
    const std::string field = getPrivilegeField(privilege);
    return Serialize::format("Vip_privilege_missing", VipManager::getCardName(level),
                             Serialize::text("Vip_privilege_" + field));
}
