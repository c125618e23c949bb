#include <algorithm>

#include "Commands.h"
#include "Tier.h"
#include "proto/Match.pb.h"

namespace {

void sendInfo(Peer& peer) {
    msg::msgs11200 info;
    info.set_rank_level(tierOf(peer).now);
    info.set_max_rank_level(tierOf(peer).highest);
    peer.send(info);
}

const Rule<msg::msgc11200> info([](Peer& peer, const msg::msgc11200&) { sendInfo(peer); });
const Command set("tier", [](Peer& peer, int to) { setTier(peer, to); });

}  // namespace

Tier tierOf(Peer& peer) { return peer.role().state<Tier>(); }

void setTier(Peer& peer, int tier) {
    Tier& own = peer.role().state<Tier>();
    own.now = std::clamp(tier, 1, kHighestTier);
    own.highest = std::max(own.highest, own.now);
    sendInfo(peer);
}
