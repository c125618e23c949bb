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
        int64_t kills = 0;  // number of his victories in a row; 0 for the loser
    };
    int64_t reportId = 0;
    Side attacker, defender;
    bool isOur = false, isBest = false;
};

// Returns the fights for a city. Two of them are moved to the beginning: one of the player (isOur), and one from the
// longest series of victories (isBest). Of these two, the one that is later in the report comes first. The others keep
// their order. If the same fight is both, only isOur is set.
std::vector<RescueFight> getFights(const msg::msgs14022& report);

// The number of formations and soldiers that a legion has on one side of a fight. It includes formations that haven't
// fought.
struct RescueQueue {
    std::string legion;
    int squads = 0;
    int64_t soldiers = 0;
};
std::vector<RescueQueue> getQueues(int cityId, bool isAttack);
