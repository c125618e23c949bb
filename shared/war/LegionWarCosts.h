#pragma once

#include <cstdint>

#include "shared/war/MarchWay.h"

// Prices and times of the legion war (军团战). The client shows them, and the development server uses the same ones.
// All are rounded up. Times are in seconds.
namespace LegionWarCosts {

struct March {
    bool isOre = false;  // transports ore; the other fields don't change the costs of such a march
    // Active legion strategies (军策): kQiangXi and kHuanBing on the target, if it isn't an own city, and kQuanJunChuJi
    // and kPoFu for the legion.
    bool isOpened = false, isDelayed = false, isHurried = false, isFrugal = false;
    bool isDecisive = false;  // in the decisive phase (决战)
};
MarchCosts marchCosts(const March& march);

int64_t maxOre(int64_t maxSoldiers);  // ore that a hero can carry; rounded down
int64_t orePrice(int64_t ore);        // silver for the transport

int64_t refillPrice(int64_t soldiers, int priceOfSoldier);  // silver for the soldiers of one hero
int64_t refillRecruits(int64_t soldiers);                   // soldiers that the barracks loses for all heroes together
// `speed` is the number of soldiers per second in the barracks. A refill has a minimum time. soldiersTime() returns the
// part of some of its soldiers, without this minimum.
int64_t refillTime(int64_t soldiers, double speed, bool isDecisive);
int64_t soldiersTime(int64_t soldiers, double speed, bool isDecisive);

// Prices in diamonds for the rest of a waiting time: until the city's garrison gets its next unit, and until the player
// can use a legion strategy again.
int64_t guardPrice(int64_t seconds);
int64_t strategyPrice(int64_t seconds);

}  // namespace LegionWarCosts
