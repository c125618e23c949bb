#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "People.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "contests/Tier.h"
#include "shared/activities/QueueTables.h"

// Rewards for levels and tiers: for the highest tier that the lord has reached (加官进爵), and races in which only the
// first lords get a reward (冲级争先, 争霸争先).

namespace {

constexpr int kPromotion = 13, kLevelRace = 23, kTierRace = 24;  // rows of ActivityTypeConfig

const Activity promotion({
    .id = kPromotion,
    .window = always,
    .rewards = rewardsOf<AddOfficeConfig>([](Peer& peer, const auto& row) {
        return tierOf(peer).highest >= row.office;
    }),
});
const Rule promotionState([](Peer& peer, const msg::msgc12012& request, msg::msgs12012& reply) {
    describeActivity(peer, request.activity_id(), reply);
});

bool isReached(Peer& peer, const ImpactChampionConfig& row) {
    const bool isLevel = row.type == ActivityImpactType::kLevel;
    return (isLevel ? attrOf(peer, PlayerAttr::level) : tierOf(peer).highest) >= row.num;
}

// Rows whose last places the developers' command has taken.
struct RacesFull {
    std::set<int> rows;
    SAVED_AS("RacesFull", rows);
};
// The lord's places in the races, by row of ImpactChampionConfig. He keeps a place once he has it.
struct Places {
    std::map<int, int> byRow;
    SAVED_AS("Places", byRow);
};
// Returns how many places of a row are taken. During the race, more and more computer-controlled lords take a place.
int placesTaken(Peer& peer, const ImpactChampionConfig& row) {
    if (World::instance().states.get<RacesFull>().rows.contains(row.id)) return row.people;
    constexpr int kRaceDays = 21;
    const int day = activityDay(peer, row.activity_id);
    int taken = static_cast<int>(std::ranges::count_if(lords(), [&](const Lord& lord) {
        const int reached = row.type == ActivityImpactType::kLevel ? lord.level : lord.tier;
        return reached >= row.num && lord.id % kRaceDays < day;
    }));
    asEachRival(peer, row.activity_id, [&](Peer& player) {
        taken += stateIn<Places>(player, row.activity_id).byRow.contains(row.id) ? 1 : 0;
    });
    return std::min(taken, row.people);
}
// Returns the lord's place, or 0 if he hasn't reached the target or all places are taken.
int placeOf(Peer& peer, const ImpactChampionConfig& row) {
    auto& places = stateIn<Places>(peer, row.activity_id).byRow;
    if (!places.contains(row.id) && isReached(peer, row)) {
        const int taken = placesTaken(peer, row);
        if (taken < row.people) places[row.id] = taken + 1;
    }
    return valueIn(places, row.id);
}

void describeRace(Peer& peer, int activityId, msg::msgs12022& reply) {
    describeActivity(peer, activityId, reply);
    const auto add = [](msg::msgnumindex& entry, int row, int number) {
        entry.set_id(row);
        entry.set_num(number);
    };
    for (const ImpactChampionConfig& row : ImpactChampionConfig::rows()) {
        if (row.activity_id != activityId) continue;
        if (const int place = placeOf(peer, row); place > 0) add(*reply.add_reward_index(), row.id, place);
        add(*reply.add_reward_num(), row.id, placesTaken(peer, row));
    }
}
const Rule raceState([](Peer& peer, const msg::msgc12022& request, msg::msgs12022& reply) {
    describeRace(peer, request.activity_id(), reply);
});

const auto rewards = rewardsOf<ImpactChampionConfig>([](Peer& peer, const ImpactChampionConfig& row) {
    constexpr int kPlacesGone = 12011;
    if (!isReached(peer, row) || claimedRowsOf(peer, row.activity_id).contains(row.id)) return false;
    if (placeOf(peer, row) > 0) return true;
    msg::msgs12022 push;
    describeRace(peer, row.activity_id, push);
    peer.send(push);
    refuse(kPlacesGone);
});
const Activity levelRace({.id = kLevelRace, .window = byCalendar, .rewards = rewards});
const Activity tierRace({.id = kTierRace, .window = byCalendar, .rewards = rewards});

// Developers' command that gives the last places of a row to other lords: "race_full 3".
const Command full("race_full", [](Peer&, int row) { World::instance().states.get<RacesFull>().rows.insert(row); });

}  // namespace
