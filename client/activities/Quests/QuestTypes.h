#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// What the server knows of quests and crusades too.

enum class DailyAchieveState {
    kNotStart = 1,
    kUpdating = 2,  // it runs
    kFinish = 3,    // its reward waits
    kHasReward = 4
};

inline constexpr int kQuestsAtOnce = 5;              // quests, and crusades, at once
inline constexpr int kCrusadeType = 1;               // of requests that quests and crusades share
inline constexpr int kRefreshDailyAchieveCD = 3600;  // seconds between two free refreshes

// The diamonds that so many seconds of waiting cost, for one quest or for a whole new offer.
inline int questPrice(int64_t seconds, bool isAll = false) {
    if (seconds <= 0) return 0;
    return std::max(isAll ? 10 : 1, static_cast<int>(std::ceil(0.015 * std::pow(static_cast<double>(seconds), 0.8))));
}
