#include "Commands.h"
#include "Tables.h"
#include "items/Items.h"
#include "shared/activities/QueueTables.h"

// The gift for players who have visited a partner's web shop for phone cards (电话卡).

namespace {

struct Shop {
    bool isVisited = false, isPaid = false;
    SAVED_AS("Shop", isVisited, isPaid);
};

const Rule phoneCard([](Peer& peer, const msg::msgc10217& request, msg::msgs10217& reply) {
    auto& shop = peer.role().state<Shop>();
    if (request.operate() == 1 && shop.isVisited && !std::exchange(shop.isPaid, true))
        giveItems(peer, AdrewardConfig::find(1)->reward);
    reply.set_is_click(shop.isVisited);
    reply.set_is_received(shop.isPaid);
});

// Developers' command that marks the shop as visited. The client learns about the visit at the next login.
const Command visit("phone_shop", [](Peer& peer) { peer.role().state<Shop>().isVisited = true; });

}  // namespace
