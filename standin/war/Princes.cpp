/*
 * Once a legion war has ended, the callback held by the WarEnd object takes the two foremost
 * legions and passes their leaders to appointPrinces. With fewer than two legions it appoints
 * nobody.
 */
#include <algorithm>
#include <map>
#include <ranges>

#include "People.h"
#include "court/Offices.h"
#include "legion/Legions.h"
#include "war/LegionWar.h"
#include "war/WarClock.h"

// The legion war names the princes: who leads its winner, and who the second.

namespace {

int64_t leaderOf(int64_t legion) {
    for (const auto& [id, member] : allLegions().at(legion).members) {
        if (member.post == LegionPost::kLeader) return id;
    }
    return 0;
}

// As the war of a player has ended; where none fought, by the legions' power.
std::vector<int64_t> firstLegions(size_t count) {
    std::vector<int64_t> best;
    asEachPlayer([&](Peer& peer) {
        // The first player with a war that yields a known legion settles the list; later players
        // are passed over.
        if (!best.empty() || !findWar(peer)) return;
        msg::msgs13519 standings;
        findWar(peer)->addStandings(standings);
        auto& legions = *standings.mutable_group_list();
        std::ranges::sort(legions, {}, &msg::msgrescuermperorgroupinfo::rank);
        for (const auto& legion : legions) {
            if (legion.rank() > 0 && allLegions().contains(legion.group_id())) best.push_back(legion.group_id());
        }
    });
    // Too short a list is replaced, not topped up: with one ranked legion and two wanted, both
    // come from the power order, strongest first.
    if (best.size() < count) {
        std::multimap<int64_t, int64_t, std::greater<>> byPower;
        for (const auto& [id, legion] : allLegions()) byPower.emplace(legion.power(), id);
        const auto strongest = std::views::values(byPower);
        best.assign(strongest.begin(), strongest.end());
    }
    best.resize(std::min(best.size(), count));
    return best;
}

constexpr int kLegionWar = 1;
const WarEnd princes(kLegionWar, [] {
    const std::vector<int64_t> legions = firstLegions(2);
    if (legions.size() == 2) appointPrinces(leaderOf(legions[0]), leaderOf(legions[1]));
});

}  // namespace
