#pragma once

#include <cstdint>

#include "Base/Singleton.h"

enum class Privilege {
    kBuildTime,         // seconds at the end of an upgrade that cost nothing
    kTerrOfflineLimit,  // seconds of an absence in which the territory produces
    kBuildQueueUnlock
};

// What the player's memberships grant.
class PrivilegeManager : public Singleton<PrivilegeManager> {
public:
    int64_t getPrivilegeNumBy(Privilege privilege) const;
    // `warns`: a missing one is explained to the player.
    bool hasPrivilege(Privilege privilege, bool warns = false) const;
};
