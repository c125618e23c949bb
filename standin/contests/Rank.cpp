/*
 * Answers a client that asks for a part of a board. The whole board is built each time, of legions
 * or of lords, and sorted by its first key from the highest down. The player's own place is then
 * looked up in it, and the places asked for are copied out. Places count from 1, and 0 means that
 * he has none.
 */
#include <algorithm>

#include "Rank/RankType.h"
#include "legion/Legions.h"
#include "proto/Rank.pb.h"

// The boards: everybody on the server by what each board goes by, and the player some way down.

namespace {

constexpr int kPlace = 37, kPlaceOnServer = 12;

int64_t keyOf(const Lord& lord, RankType type) {
    switch (type) {
        case RankType::Office: return int64_t{lord.tier} * kRankTier + lord.id % 5;
        // Tier 7 at level 65 gives 21 + 6 = 27.
        case RankType::Overlord: return lord.tier * 3 + lord.level / 10;
        default: return lord.level;
    }
}

msg::msgrankrank describe(const Lord& lord, RankType type) {
    const LegionState* legion = legionOf(lord.id);
    msg::msgrankrank place;
    place.set_role_id(lord.id);
    place.set_role_name(lord.name);
    place.set_role_level(lord.level);
    place.set_role_icon(lord.icon);
    place.set_rank_first_key(keyOf(lord, type));
    if (legion) place.set_group_name(legion->name);
    return place;
}

std::vector<msg::msgrankrank> legionsOf(Peer& peer, bool isAll) {
    constexpr int kScore = 1200;
    std::vector<msg::msgrankrank> places;
    for (const auto& [id, legion] : allLegions()) {
        // The board of one server leaves out legions with even ids, but never the player's own.
        if (!isAll && id % 2 == 0 && &legion != legionOf(peer)) continue;
        msg::msgrankrank& place = places.emplace_back();
        place.set_role_id(id);
        place.set_role_name(legion.name);
        place.set_role_icon(static_cast<int>(legion.members.size()));
        // The level decides and the id settles ties, as long as ids stay below 1200: level 3 with
        // id 12 gives 3612.
        place.set_rank_first_key(int64_t{legion.level()} * kScore + id);
        place.set_rank_second_key(legion.level());
    }
    std::ranges::stable_sort(places, std::greater(), &msg::msgrankrank::rank_first_key);
    return places;
}

std::vector<msg::msgrankrank> lordsOf(Peer& peer, RankType type, bool isAll) {
    std::vector<msg::msgrankrank> places;
    for (const Lord& lord : lords()) {
        if (isAll || lord.id % 2 == 0) places.push_back(describe(lord, type));
    }
    std::ranges::stable_sort(places, std::greater(), &msg::msgrankrank::rank_first_key);
    // Comes after the sorting, as his place is fixed whatever his key. At least 36 lords must be
    // there for the full board, 11 for the server's.
    places.insert(places.begin() + (isAll ? kPlace : kPlaceOnServer) - 1, describe(lordOf(peer), type));
    return places;
}

const Rule board([](Peer& peer, const msg::msgc11600& request, msg::msgs11600& reply) {
    const auto type = static_cast<RankType>(request.type());
    const bool isAll = request.server_id() == 0, isLegions = type == RankType::Family;
    const std::vector<msg::msgrankrank> places = isLegions ? legionsOf(peer, isAll) : lordsOf(peer, type, isAll);
    const LegionState* legion = legionOf(peer);
    // Without a legion it is 0, which no legion should have as its id.
    const int64_t self = !isLegions ? peer.role().id : legion ? legion->id : 0;
    const auto own = std::ranges::find(places, self, &msg::msgrankrank::role_id);
    reply.set_self_rank(own == places.end() ? 0 : static_cast<int>(own - places.begin()) + 1);
    // The range is cut to what exists: 0 to 10 gives the places 1 to 10, and a start behind the
    // end gives none.
    const int last = std::min(request.end_index(), static_cast<int>(places.size()));
    for (int place = std::max(1, request.start_index()); place <= last; ++place)
        *reply.add_rank_list() = places[static_cast<size_t>(place - 1)];
});

}  // namespace
