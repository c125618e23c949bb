#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

struct WarBoxConfig : Table<WarBoxConfig> {
    int id = 0;
    std::string name, desc;
    int quality = 1, need_time = 0;           // need_time: length of the countdown in seconds
    int cost = 0;                             // diamonds to skip the countdown, independent of the remaining time
    int min_merit = 0, max_merit = 0;         // range of the merit in the box
    int card_total = 0;                       // total number of hero fragments in the box
    std::vector<int> card_quality, card_num;  // qualities of the fragments, and how many fragments of each quality
    FIELDS(id, name, desc, quality, need_time, cost, min_merit, max_merit, card_total, card_quality, card_num);
};

enum class BoxState {
    kLock = 0,
    kOpening = 1,  // the countdown is running
    kReceive = 2   // ready to be opened
};

// A war box (战箱) in its slot. Views store the number of the slot, and MatchManager::getBox(slot) returns the current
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
