/*
 * Works out a war box's state and progress anew at each call from the lock flag, the end time and
 * the config row.
 */
#include "WarBoxes/MatchBox.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Player/SecondsUntil.h"

REGISTER_TABLE(WarBoxConfig);

BoxState MatchBox::getState() const {
    return isLocked ? BoxState::kLock : getLeftTime() > 0 ? BoxState::kOpening : BoxState::kReceive;
}

int64_t MatchBox::getLeftTime() const { return secondsUntil(endTime); }

float MatchBox::getProgress() const {
    // The floor of 1 prevents a division by zero. With 900 seconds left of 3600 the result is
    // 0.25.
    const int whole = std::max(1, getConfig().need_time);
    return std::min(1.f, static_cast<float>(getLeftTime()) / static_cast<float>(whole));
}

const WarBoxConfig& MatchBox::getConfig() const {
    static const WarBoxConfig none;
    const auto row = WarBoxConfig::find(id);
    return row ? *row : none;
}
