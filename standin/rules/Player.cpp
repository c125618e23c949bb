#include "Server.h"

namespace {

const Rule<msg::msgc10200> info([](Peer& peer, const msg::msgc10200&) {
    if (peer.hasRole()) peer.send(peer.role().info);
});

const Rule<msg::msgc10210> rename([](Peer& peer, const msg::msgc10210& request) {
    if (!peer.hasRole()) return;
    peer.role().info.set_name(request.name());
    msg::msgs10210 reply;
    reply.set_name(request.name());
    peer.send(reply);
});

}  // namespace
