/*
 * Answers a request for the arena's first place with the lord of the greatest power, under the
 * rank id that was asked for.
 */
#include <algorithm>

#include "People.h"
#include "proto/Competitive.pb.h"

// The arena: who holds its first place.

namespace {

const Rule holder([](Peer&, const msg::msgc12212& request, msg::msgs12212& reply) {
    // The result is dereferenced at once, so lords() mustn't be empty. On equal power the earlier
    // lord wins.
    const Lord& first = *std::ranges::max_element(lords(), {}, &Lord::power);
    auto& place = *reply.add_challenge_member_list();
    place.set_role_id(first.id);
    place.set_rank_id(request.rank_id());
    place.set_name(first.name);
    place.set_icon(first.icon);
    place.set_level(first.level);
    place.set_rank_level(first.tier);
    place.set_power(first.power);
});

}  // namespace
