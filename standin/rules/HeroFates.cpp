/*
 * Raises one of a hero's fates by a level per request and replies with it.
 */
#include <algorithm>

#include "Heroes.h"
#include "proto/Fatalism.pb.h"

// What heroes have in common with others: their fates.

namespace {

const Rule fate([](Peer& peer, const msg::msgc13101& request, msg::msgs13101& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& fates = *hero.mutable_fatalism_list();
    auto found = std::ranges::find(fates, request.fatalism_id(), &msg::msgfatalism::id);
    // Fates needn't exist beforehand. A missing one is added at level 0, and the common line below
    // lifts it to 1.
    if (found == fates.end()) {
        fates.Add()->set_id(request.fatalism_id());
        found = std::prev(fates.end());
    }
    found->set_level(found->level() + 1);
    *reply.mutable_fatalism() = *found;
});

}  // namespace
