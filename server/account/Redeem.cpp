#include <utility>

#include "items/Items.h"

namespace {

// True when the lord has used the only valid code, which works once for each lord.
struct Redeemed {
    bool isDone = false;
    SAVED_AS("Redeemed", isDone);
};
const Rule redeem([](Peer& peer, const msg::msgc10212& request, msg::msgs10212& reply) {
    constexpr int kInvalidCode = 10012, kCount = 5;
    constexpr int kDecree = 1001;  // row of ItemConfig
    bool& isDone = peer.role().state<Redeemed>().isDone;
    if (request.code() != "TAOYUAN" || std::exchange(isDone, true)) refuse(kInvalidCode);
    giveItems(peer, {{kDecree, kCount}});
    reply.add_item_id_list(kDecree);
    reply.add_item_num_list(kCount);
});

}  // namespace
