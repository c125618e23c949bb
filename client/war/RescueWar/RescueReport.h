#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "proto/RescueMap.names.h"

// The reports about fights for a city in the rescue war.

struct RescueFight {
    struct Side {
        int64_t playerId = 0;
        std::string player, legion;
        int64_t kills = 0;  // his troop's victories in a row; 0 for the loser
    };
    int64_t reportId = 0;
    Side attacker, defender;
    bool isOur = false, isBest = false;
};

// Returns the fights for a city. A fight of the player (isOur) and one from the longest series of victories (isBest)
// are moved to the beginning of the list. If the same fight is both, only isOur is set.
std::vector<RescueFight> getFights(const msg::msgs14022& report);

// The troops and soldiers that a legion has on one side of a siege, including troops that haven't fought yet.
struct RescueQueue {
    std::string legion;
    int squads = 0;
    int64_t soldiers = 0;
};
std::vector<RescueQueue> getQueues(int cityId, bool isAttack);
