#include "Server.h"
#include "proto/Match.pb.h"

namespace {
// High enough to reset heroes.
const Rule<msg::msgc11200> info([](Peer& peer, const msg::msgc11200&) {
    msg::msgs11200 reply;
    reply.set_rank_level(5);
    peer.send(reply);
});
}  // namespace
