#include <algorithm>
#include <cmath>
#include <ranges>

#include "Tables.h"
#include "shared/war/LegionWarCosts.h"
#include "shared/war/StrategyRules.h"
#include "war/LegionWar.h"

// Stores, points, legion strategies (军策) and the war box of the legion war.

// --- stores

// --- points

void LegionWar::countFor(const Troop& troop, ProgressType progressType, int64_t amount) {
    if (const WarFighter* player = playerOf(troop)) return player->count(progressType, 0, amount);
    for (const WarFighter* player : membersOf(legionOf(troop))) player->countFromMember(progressType, amount);
}

// --- legion strategies (军策)

// --- the war box

// --- changes over time

void LegionWar::tickExtras() {
    box.tick();
    stores.tick();
    shop.tick();
    tickMembers();
    strategies.tick();
    points.tick();
    rest();
}
