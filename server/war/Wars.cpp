/*
 * Collects requests to refresh a player on the war maps and carries them out together in a rule.
 */
#include "war/Wars.h"

#include <utility>

#include "People.h"
#include "war/LegionWar.h"
#include "war/OwnRealm.h"
#include "war/RescueWar.h"

namespace {

struct MapUpdate {
    bool isDue = false;
};

const RoleRule maps(nullptr, [](Peer& peer) {
    // Clearing the flag first merges repeated requests into one update and keeps a request made
    // meanwhile.
    if (!std::exchange(peer.role().state<MapUpdate>().isDue, false)) return;
    const auto update = [lord = lordOf(peer)](const auto& wars) {
        for (const auto& war : wars.all()) war->updatePlayer(lord);
    };
    update(wars<LegionWar>());
    update(wars<RescueWar>());
    update(wars<Realm>());
    sendHeroStates(peer);
});

}  // namespace

void updateMaps(Peer& peer) { peer.role().state<MapUpdate>().isDue = true; }
