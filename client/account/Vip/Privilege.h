#pragma once

enum class Privilege {
    kBuildTime,             // free seconds at the end of an upgrade
    kBuildQueueUnlock,      // an additional build queue
    kTerrTechnUpdate,       // research while the academy is being upgraded
    kTerrOfflineLimit,      // for how many seconds the territory produces while the player is offline
    kAltarRefreshTimes,     // refreshes of the altar per day
    kGlodChangeTimes,       // exchanges of diamonds for gold per day
    kFiveRecruitCost,       // discount on the day's first special recruitment, 0 to 1
    kFightSkipDiamond,      // price in diamonds of skipping a fight
    kStageSweepUnlock,      // sweeping stages
    kStageFightResetTimes,  // how often per day the attempts at a stage can be reset
    kCrusadeUnlock,         // finishing the daily crusade immediately
    kArenaUnlock,
    kArenaBuyTimes  // purchases of arena challenges per day
};

// Returns the name of the privilege in VipConfig and in the keys of the texts.
inline const char* getPrivilegeField(Privilege privilege) {
    switch (privilege) {
        case Privilege::kBuildTime: return "build_time";
        case Privilege::kBuildQueueUnlock: return "build_queue";
        case Privilege::kTerrTechnUpdate: return "academy";
        case Privilege::kTerrOfflineLimit: return "offline_limit";
        case Privilege::kAltarRefreshTimes: return "altar_refresh";
        case Privilege::kGlodChangeTimes: return "gold_change";
        case Privilege::kFiveRecruitCost: return "recruit_discount";
        case Privilege::kFightSkipDiamond: return "fight_skip";
        case Privilege::kStageSweepUnlock: return "stage_sweep";
        case Privilege::kStageFightResetTimes: return "stage_reset";
        case Privilege::kCrusadeUnlock: return "crusade";
        case Privilege::kArenaUnlock: return "arena";
        case Privilege::kArenaBuyTimes: return "arena_buy";
    }
    return "";
}
