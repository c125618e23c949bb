#include "Commands.h"
#include "Gifts/QueueTables.h"
#include "Tables.h"
#include "items/Items.h"

// The partner's shop, and the gift for a visit.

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

// The shop tells the server. The client hears of it when it asks.
const Command visit("phone_shop", [](Peer& peer) { peer.role().state<Shop>().isVisited = true; });

}  // namespace
