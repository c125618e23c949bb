#include "Vip/PrivilegeManager.h"

#include "Scene.h"
#include "Serialize.h"

int64_t PrivilegeManager::getPrivilegeNumBy(Privilege privilege) const {
    // Of players without a membership.
    switch (privilege) {
        case Privilege::kBuildTime: return 300;
        case Privilege::kTerrOfflineLimit: return 28800;
        default: return 0;
    }
}

bool PrivilegeManager::hasPrivilege(Privilege, bool warns) const {
    if (warns) g_scene->showTips(Serialize::text("Vip_privilege_missing"));
    return false;
}
