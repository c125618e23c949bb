#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// Types and constants of daily quests and crusades that the development server uses, too.

enum class DailyAchieveState {
    kNotStart = 1,
    kUpdating = 2,  // running
    kFinish = 3,    // done, but the reward isn't taken
    kHasReward = 4
};

inline constexpr int kQuestsAtOnce = 5;              // largest size of the list of quests, and of the list of crusades
inline constexpr int kCrusadeType = 1;               // value of `type` for crusades in requests 10502 and 10504
inline constexpr int kRefreshDailyAchieveCD = 3600;  // seconds from a refresh of the quests to the next free one

// Returns the price in diamonds for skipping this waiting time. It is 0 if there is no waiting time, otherwise at least
// 1, or at least 10 with isAll.
inline int questPrice(int64_t seconds, bool isAll = false) {
    if (seconds <= 0) return 0;
    return std::max(isAll ? 10 : 1, static_cast<int>(std::ceil(0.015 * std::pow(static_cast<double>(seconds), 0.8))));
}
