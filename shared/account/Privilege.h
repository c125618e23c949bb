#pragma once

enum class Privilege {
    kBuildTime,             // free seconds at the end of an upgrade
    kBuildQueueUnlock,      // an additional build queue
    kTerrTechnUpdate,       // research during an upgrade of the academy, and upgrades during research
    kTerrOfflineLimit,      // seconds of production while the player is offline, without bought extensions
    kAltarRefreshTimes,     // refreshes of the altar per day
    kGlodChangeTimes,       // exchanges of diamonds for gold per day
    kFiveRecruitCost,       // discount on the day's first purchase of ten special draws, 0 to 1
    kFightSkipDiamond,      // price in diamonds of skipping a fight
    kStageSweepUnlock,      // sweeping stages
    kStageFightResetTimes,  // how often per day the attempts at a stage can be reset
    kCrusadeUnlock,         // using all crusade cards (出征令) at once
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
