#pragma once

#include "Server.h"

// What the lord does counts for his missions. Rules tell it from the start; the missions don't listen yet.
//
//   countMission(peer, Deed::kBuildingRaised, buildingId, level);

// By the codes of the mission tables (column progress_type).
enum class Deed {
    kLogin = 6,
    kBanditBeaten = 12,
    kBuildingRaised = 301,  // key: the building; count: its new level
    kPlayerBeaten = 403,
    kCityTaken = 404,
    kPlanUsed = 405,  // key: the stratagem
    kCityBuildingRaised = 410,
    kCityAttacked = 417,     // key: the city
    kLegionWarTroops = 801,  // count: the enemy's losses
    kOreBrought = 903
};

void countMission(Peer& peer, Deed deed, int64_t key = 0, int64_t count = 1);
