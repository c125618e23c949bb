#pragma once

#include <cstdint>

#include "shared/items/WarBoxConfig.h"

enum class BoxState {
    kLock = 0,
    kOpening = 1,  // the countdown is running
    kReceive = 2   // ready to be opened
};

// A war box (宝箱) in its slot. Views store the number of the slot, and MatchManager::getBox(slot) returns the current
// box.
struct MatchBox {
    int index = 0;  // the slot, from 1
    int id = 0;     // id of a row in WarBoxConfig
    bool isLocked = true;
    int64_t endTime = 0;  // end of the countdown, in server seconds

    BoxState getState() const;  // computed from the current server time
    bool isOpening() const { return getState() == BoxState::kOpening; }
    int64_t getLeftTime() const;  // seconds
    float getProgress() const;    // remaining part of the countdown, from 1 to 0
    const WarBoxConfig& getConfig() const;
};
