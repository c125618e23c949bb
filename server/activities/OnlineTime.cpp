#include "activities/Activities.h"
#include "shared/activities/QueueTables.h"

// Gifts for the time that the player is online today (在线礼包).

namespace {

constexpr int kGifts = 7, kHero = 121;  // rows of ActivityTypeConfig

struct Presence {
    int64_t seconds = 0, seen = 0;  // `seen`: the time until which `seconds` has been counted
    SAVED_AS("Presence", seconds, seen);
};

int64_t countPresence(Peer& peer) {
    auto& presence = peer.role().today<Presence>();
    if (presence.seen > 0) presence.seconds += now() - presence.seen;
    presence.seen = now();
    return presence.seconds;
}
const RoleRule presence([](Peer& peer) { peer.role().today<Presence>().seen = now(); },
                        [](Peer& peer) { countPresence(peer); });

// The server also calls this function for offline players, to mail unclaimed rewards at the end of the day. Their time
// doesn't continue then.
int64_t presenceOf(Peer& peer) {
    const bool isClient = !peer.address().empty();
    return isClient ? countPresence(peer) : peer.role().today<Presence>().seconds;
}
const auto rewards = rewardsOf<OnlineTimeConfig>(
    [](Peer& peer, const OnlineTimeConfig& row) { return presenceOf(peer) >= row.online_time; });
const Activity gifts({.id = kGifts, .window = always, .isDaily = true, .rewards = rewards});
// Newcomers get a free hero (赠将) if they are online long enough on one of their first three days.
const Activity hero({
    .id = kHero,
    .window = [](Peer& peer, int id) -> std::optional<ActivityWindow> {
        return peer.role().isNewcomer ? firstDays(3)(peer, id) : std::nullopt;
    },
    .rewards = rewards,
});

const Rule state([](Peer& peer, const msg::msgc12005& request, msg::msgs12005& reply) {
    describeActivity(peer, request.activity_id(), reply);
    reply.set_online_seconds(static_cast<int>(countPresence(peer)));
});

}  // namespace
