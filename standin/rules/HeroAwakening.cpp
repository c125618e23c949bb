/*
 * Raises a hero's awakening, which is stored inside his own message: star positions that level one
 * by one, and a stage with a flag and a level. Both rules write there directly and reply with the
 * new record.
 */
#include <algorithm>

#include "Heroes.h"
#include "proto/Awake.pb.h"

// Awakening: star positions and stages.

namespace {

const Rule awakening([](Peer& peer, const msg::msgc12300& request, msg::msgs12300& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    *reply.mutable_awake() = hero.awake();
});
const Rule starPosition([](Peer& peer, const msg::msgc12301& request, msg::msgs12301& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& stars = *hero.mutable_awake()->mutable_star_list();
    auto position = std::ranges::find(stars, request.star_id(), &msg::msgcardwakestar::star_id);
    if (position == stars.end()) {
        stars.Add()->set_star_id(request.star_id());
        // The end is asked for again because Add may have moved the storage.
        position = std::prev(stars.end());
    }
    position->set_star_level(position->star_level() + 1);
    *reply.mutable_star() = *position;
    reply.set_succ(true);
});
const Rule awake([](Peer& peer, const msg::msgc12302& request, msg::msgs12302& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgcardawake& stage = *hero.mutable_awake();
    // These two lines depend on their order. A hero not yet awake skips the first and gets level 1
    // from the second; the next time only the first applies and makes it 2.
    if (stage.awake()) stage.set_level(stage.level() + 1);
    if (stage.level() == 0) stage.set_level(1);
    stage.set_awake(true);
    *reply.mutable_awake() = stage;
});

}  // namespace
