#pragma once

#include <cstdint>

#include "Base/Singleton.h"

enum class Privilege {
    kBuildTime,             // seconds at the end of an upgrade that cost nothing
    kBuildQueueUnlock,      // the members' build queue
    kTerrTechnUpdate,       // research while the academy itself is raised
    kTerrOfflineLimit,      // seconds of an absence in which the territory produces
    kAltarRefreshTimes,     // a day
    kGlodChangeTimes,       // exchanges of diamonds for gold a day
    kFiveRecruitCost,       // the part of the price that the day's first special recruiting saves, 0 to 1
    kFightSkipDiamond,      // what it costs to skip a fight
    kStageSweepUnlock,      // sweeping stages
    kStageFightResetTimes,  // how often a stage's tries can be renewed a day
    kCrusadeUnlock,         // finishing the daily crusade at once
    kArenaUnlock,
    kArenaBuyTimes  // a day
};

// What the player's memberships grant.
//
//   if (!PrivilegeManager::instance().isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, m_refreshedToday, true))
//   return;
class PrivilegeManager : public Singleton<PrivilegeManager> {
public:
    double getPrivilegeNumBy(Privilege privilege) const;
    // `warns`: a missing one is explained to the player.
    bool hasPrivilege(Privilege privilege, bool warns = false) const;
    // Is there one left after so many?
    bool isPrivilegeNumEnough(Privilege privilege, int64_t used, bool warns = false) const;
};
