/*
 * Builds rankings and sends clients a section of them. boardOf collects entries from legions() or
 * lordsBy(), which fill in two keys, and sorts by these keys. The board rule then filters the
 * sorted list by server, looks up the asking player's place and cuts out the requested range.
 * Nothing is cached, so each request goes through all legions or all lords again.
 */
#include "contests/Rank.h"

#include <algorithm>
#include <set>

#include "Util/FindIn.h"
#include "account/Servers.h"
#include "battle/LineUps.h"
#include "contests/MatchTeam.h"
#include "legion/Legions.h"
#include "lord/Looks.h"

namespace {

// Returns how many matches gave the lord the title "overlord".
int64_t overlordships(const msg::msgbattleinfo& matches) {
    constexpr int kOverlord = 1;
    const auto* title = findIn(matches.title_num_list(), kOverlord, &msg::msgtitlenum::title_id);
    return title ? title->title_num() : 0;
}

// For Office, the tier outweighs the stars as long as these stay below kRankTier: tier 3 with 2
// stars gives 3 * kRankTier + 2.
int64_t keyOf(RankType type, int level, const msg::msgbattleinfo& matches) {
    switch (type) {
        case RankType::Office: return int64_t{matches.cur_rank_level()} * kRankTier + matches.cur_star();
        case RankType::Overlord: return overlordships(matches);
        default: return level;
    }
}

std::vector<msg::msgrankrank> legions() {
    std::vector<msg::msgrankrank> places;
    for (const auto& [id, legion] : allLegions()) {
        msg::msgrankrank& place = places.emplace_back();
        place.set_role_id(id);
        place.set_role_name(legion.name);
        // For a legion, the icon field carries the number of members.
        place.set_role_icon(static_cast<int>(legion.members.size()));
        place.set_rank_first_key(legion.score());
        place.set_rank_second_key(legion.level());
    }
    return places;
}

std::vector<msg::msgrankrank> lordsBy(RankType type) {
    std::vector<msg::msgrankrank> places;
    const auto add = [&](const Lord& lord, const msg::msgbattleinfo& matches) {
        const LegionState* legion = legionOf(lord.id);
        const int64_t key = keyOf(type, lord.level, matches);
        // Lords without the title are left out, so a player without it gets the self rank 0.
        if (type == RankType::Overlord && key == 0) return;
        msg::msgrankrank& place = places.emplace_back();
        place.set_role_id(lord.id);
        place.set_role_name(lord.name);
        place.set_role_level(lord.level);
        place.set_role_icon(lord.icon);
        place.set_role_effect(frameOf(lord.id));
        place.set_rank_first_key(key);
        // Decides between lords with equal first keys: by score within the same tier and stars for
        // Office, otherwise by power.
        place.set_rank_second_key(type == RankType::Office ? matches.score() : lord.power);
        if (legion) place.set_group_name(legion->name);
    };
    // A set, because a lord can be in lords() and in a legion as well, but must appear only once.
    std::set<int64_t> ids;  // of the lords in lords() and of all members of legions
    for (const Lord& lord : lords()) ids.insert(lord.id);
    for (const auto& [number, legion] : allLegions()) {
        for (const auto& [id, member] : legion.members) ids.insert(id);
    }
    for (const int64_t id : ids) {
        const auto lord = findComputerLord(id);
        if (!lord) continue;  // players are added below
        msg::msgbattleinfo matches;
        describeMatches(*lord, matches);
        add(*lord, matches);
    }
    asEachPlayer([&](Peer& player) {
        msg::msgbattleinfo matches;
        describeMatches(player, matches);
        Lord lord = lordOf(player);
        // Office compares scores instead of power, so it can do without this calculation.
        if (type != RankType::Office) lord.power = powerOf(player);
        add(lord, matches);
    });
    return places;
}

const Rule board([](Peer& peer, const msg::msgc11600& request, msg::msgs11600& reply) {
    const auto type = static_cast<RankType>(request.type());
    std::vector<msg::msgrankrank> places = boardOf(type);
    const int server = request.server_id();  // 0: all servers of the area
    // This comes before the search for the player's own place, so that places count within the
    // chosen server: the third of all can be the first here. Family entries hold ids of legions,
    // not of lords, and stay unfiltered.
    if (server != 0 && type != RankType::Family)
        std::erase_if(places, [&](const auto& place) { return serverOf(peer, place.role_id()) != server; });
    const LegionState* legion = legionOf(peer);
    const int64_t self = type != RankType::Family ? peer.role().id : legion ? legion->id : 0;
    const auto own = std::ranges::find(places, self, &msg::msgrankrank::role_id);
    reply.set_self_rank(own == places.end() ? 0 : static_cast<int>(own - places.begin()) + 1);
    // Both indexes count from 1 and are inclusive. With 30 entries, a request for 0 to 50 returns
    // places 1 to 30; a start beyond the end returns none.
    const int last = std::min(request.end_index(), static_cast<int>(places.size()));
    for (int place = std::max(1, request.start_index()); place <= last; ++place)
        *reply.add_rank_list() = places[static_cast<size_t>(place - 1)];
});

}  // namespace

std::vector<msg::msgrankrank> boardOf(RankType type) {
    std::vector<msg::msgrankrank> places = type == RankType::Family ? legions() : lordsBy(type);
    // Entries with two equal keys stay in the order of collection: computer-controlled lords by
    // id, then players.
    std::ranges::stable_sort(places, std::greater(), [](const msg::msgrankrank& place) {
        return std::pair(place.rank_first_key(), place.rank_second_key());
    });
    return places;
}
