#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "proto/RescueMap.names.h"

// The fights for a city of the rescue war.

struct RescueFight {
    struct Side {
        int64_t playerId = 0;
        std::string player, legion;
        int64_t kills = 0;  // his row of victories; 0 for who has lost
    };
    int64_t reportId = 0;
    Side attacker, defender;
    bool isOur = false, isBest = false;
};

// One fight of the player's own and one of the longest row of victories come first, with their marks; the others keep
// their order. A fight that is both is marked as the player's.
std::vector<RescueFight> getFights(const msg::msgs14022& report);

// How many squads and soldiers a legion has on a side. All who stand there count, whether they have fought or not.
struct RescueQueue {
    std::string legion;
    int squads = 0;
    int64_t soldiers = 0;
};
std::vector<RescueQueue> getQueues(int cityId, bool isAttack);
