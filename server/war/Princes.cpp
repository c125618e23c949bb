#include <algorithm>
#include <map>
#include <ranges>

#include "People.h"
#include "court/Offices.h"
#include "legion/Legions.h"
#include "war/LegionWarRules.h"

// After the legion war (军团战), the leaders of the two best legions become princes.

namespace {

int64_t leaderOf(int64_t legion) {
    for (const auto& [id, member] : allLegions().at(legion).members) {
        if (member.post == LegionPost::kLeader) return id;
    }
    return 0;
}

// Returns the best legions of this week's wars, beginning with the war of the strongest ones. Legions without a result
// follow by fight power.
std::vector<int64_t> firstLegions(size_t count) {
    std::vector<int64_t> best;
    for (const auto& war : legionWars().all()) {
        msg::msgs13519 standings;
        war->addStandings(standings, 0);
        auto& legions = *standings.mutable_group_list();
        std::ranges::sort(legions, {}, &msg::msgrescuermperorgroupinfo::rank);
        for (const auto& legion : legions) {
            if (legion.rank() > 0 && allLegions().contains(legion.group_id())) best.push_back(legion.group_id());
        }
    }
    std::multimap<int64_t, int64_t, std::greater<>> byPower;
    for (const auto& [id, legion] : allLegions()) byPower.emplace(legion.power(), id);
    for (const int64_t id : std::views::values(byPower)) {
        if (std::ranges::count(best, id) == 0) best.push_back(id);
    }
    best.resize(std::min(best.size(), count));
    return best;
}

const WorldRule princes(endOf(kLegionWar), [] {
    std::vector<int64_t> leaders;
    // Three leaders, because the emperor can't become a prince.
    for (const int64_t legion : firstLegions(3)) leaders.push_back(leaderOf(legion));
    appointPrinces(std::move(leaders));
});

}  // namespace
