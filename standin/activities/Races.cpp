/*
 * Pays each row of a table once to a lord who has reached its level or tier. In the races no real
 * rivals are counted: how many came before him is derived from the number of places in the row,
 * and one row is always lost to others. The set of lost rows links the claim to the description,
 * which shows such a row as full.
 */
#include "Gifts/QueueTables.h"
#include "activities/Activities.h"
#include "contests/Tier.h"

// Rewards for levels and tiers: one for a promotion, and races in which only the first are paid.

namespace {

constexpr int kPromotion = 13, kLevelRace = 23, kTierRace = 24;

const Activity promotion({.id = kPromotion,
                          .window = always,
                          .rewards = rewardsOf<AddOfficeConfig>([](Peer& peer, const auto& row) {
                              return tierOf(peer).highest >= row.office;
                          })});
const Rule promotionState([](Peer& peer, const msg::msgc12012& request, msg::msgs12012& reply) {
    describeActivity(peer, request.activity_id(), reply);
});

bool isReached(Peer& peer, const ImpactChampionConfig& row) {
    const bool isLevel = row.type == ActivityImpactType::kLevel;
    return (isLevel ? attrOf(peer, PlayerAttr::level) : tierOf(peer).highest) >= row.num;
}
// Rows whose last place went to another player while the lord looked at them.
struct Lost {
    std::set<int> rows;
    KEPT("Lost", rows);
};

void describeRace(Peer& peer, int activityId, msg::msgs12022& reply) {
    describeActivity(peer, activityId, reply);
    const auto add = [](msg::msgnumindex& entry, int row, int number) {
        entry.set_id(row);
        entry.set_num(number);
    };
    for (const ImpactChampionConfig& row : ImpactChampionConfig::rows()) {
        if (row.activity_id != activityId) continue;
        const bool isLost = peer.role().state<Lost>().rows.contains(row.id);
        // With 10 places, 3 are gone and a lord who has reached the row is shown as fourth; once
        // it is lost, all 10 are gone and he is eleventh.
        const int others = isLost ? row.people : row.people / 3;
        add(*reply.add_reward_num(), row.id, others);
        if (isReached(peer, row)) add(*reply.add_reward_index(), row.id, others + 1);
    }
}
const Rule raceState([](Peer& peer, const msg::msgc12022& request, msg::msgs12022& reply) {
    describeRace(peer, request.activity_id(), reply);
});

const auto rewards = rewardsOf<ImpactChampionConfig>([](Peer& peer, const ImpactChampionConfig& row) {
    constexpr int kSoughtAfter = 3, kPlacesGone = 12011;
    if (row.id != kSoughtAfter) return isReached(peer, row);
    // The row is marked first, because the push reads the mark, and the push goes out before
    // refuse(), which doesn't return. Since rewardsOf() asks this before it records a claim, the
    // row doesn't count as taken.
    peer.role().state<Lost>().rows.insert(row.id);
    msg::msgs12022 push;
    describeRace(peer, row.activity_id, push);
    peer.send(push);
    refuse(kPlacesGone);
});
// Both races can share the rewards: rewardsOf() refuses a row that names the other activity.
const Activity levelRace({.id = kLevelRace, .window = byCalendar, .rewards = rewards});
const Activity tierRace({.id = kTierRace, .window = byCalendar, .rewards = rewards});

}  // namespace
