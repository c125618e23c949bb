#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

struct WarBoxConfig : Table<WarBoxConfig> {
    int id = 0;
    std::string name, desc;
    int quality = 1, need_time = 0;           // seconds until it is ready
    int cost = 0;                             // diamonds that end the wait, however long it still is
    int min_merit = 0, max_merit = 0;         // what lies in it
    int card_total = 0;                       // hero pieces in all
    std::vector<int> card_quality, card_num;  // their qualities, and how many of each
    FIELDS(id, name, desc, quality, need_time, cost, min_merit, max_merit, card_total, card_quality, card_num);
};

enum class BoxState {
    kLock = 0,
    kOpening = 1,  // counts down
    kReceive = 2   // ready to be opened
};

// A war box in its slot. Views keep the slot: MatchManager::getBox(slot) is the box that lies there now.
struct MatchBox {
    int index = 0;  // the slot, from 1
    int id = 0;     // its row in WarBoxConfig
    bool isLocked = true;
    int64_t endTime = 0;  // of its countdown, in server seconds

    BoxState getState() const;  // at this moment
    bool isOpening() const { return getState() == BoxState::kOpening; }
    int64_t getLeftTime() const;  // seconds
    float getProgress() const;    // what is left of the countdown: 1 at its beginning, 0 at its end
    const WarBoxConfig& getConfig() const;
};
