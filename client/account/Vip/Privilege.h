#pragma once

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

// Its name in VipConfig and in the texts.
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
