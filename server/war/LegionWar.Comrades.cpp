#include <algorithm>

#include "shared/war/LegionWarCosts.h"
#include "war/LegionWar.h"

// What computer-controlled members of the legions do besides fighting.

// Once a minute, computer-controlled members carry ore, and in legions without players they also build. During the
// fighting, each legion also gets points every minute.
void LegionWar::tickMembers() {
    constexpr int kMinute = 60;
    if (now() < m_nextWork) return;
    m_nextWork = now() + kMinute;
    for (auto& [id, legion] : m_legions) {
        if (isFighting()) legion.set_group_jifen(legion.group_jifen() + LegionPoints::kEachMinute);
        const std::vector<int64_t> members = computerMembersOf(id);
        if (members.empty()) continue;
        carryOre(legion, members[m_random() % members.size()]);
        if (!hasPlayer(id)) buildings.buildWithoutPlayers(legion, members[m_random() % members.size()]);
    }
}

// Sends a march with ore from the legion's mine to its warehouse. The arrival counts for points and missions, but the
// march doesn't change the amount of ore in the two cities.
void LegionWar::carryOre(const msg::legiongroup& legion, int64_t member) {
    constexpr int64_t kLoad = 1600;
    const auto held = [&](LegionBuildType type) {
        const auto found = std::ranges::find_if(m_cities, [&](const auto& entry) {
            return entry.second.group_id() == legion.group_id() && entry.second.build_type() == static_cast<int>(type);
        });
        return found == m_cities.end() ? 0 : found->first;
    };
    const int mint = held(LegionBuildType::kMintage), store = held(LegionBuildType::kWarehouse);
    if (mint == 0 || store == 0) return;
    const MarchCosts costs = LegionWarCosts::marchCosts({.isOre = true});
    const auto way = distance(mint, store, legion.group_id(), costs.steps);
    if (!way) return;
    Troop& troop = m_troops.at(makeTroop(LegionTroopType::kRoleTroop, member, mint));
    sendMarch(troop, mint, store, LegionTransType::kMineral, kLoad, costs.timeFor(*way));
}
