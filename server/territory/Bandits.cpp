#include <map>

#include "Tables.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "campaigns/Rooms.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "items/WarBoxes.h"
#include "platform/Random.h"
#include "proto/Building.pb.h"
#include "shared/territory/TerrRobberConfig.h"

// Bandits (贼寇) camp in the territory. New ones come every hour. A camp disappears when the player defeats it.

namespace {

constexpr int kGone = 11516, kHour = 3600;

struct Bandits {
    int64_t hour = 0;
    std::map<int, msg::msgzeikou> camps;  // the key is the camp's place
    bool hasChief = false;
    SAVED_AS("Bandits", hour, camps, hasChief);
};
struct BanditsToday {
    int helped = 0;  // how often the player has helped others to defeat their chief
    SAVED_AS("BanditsToday", helped);
};
constexpr int kChiefPlace = 1;

// Creates the camps and the chief of this hour: one camp for each row of the table. Returns false if this has already
// been done.
bool refresh(Bandits& bandits) {
    if (bandits.hour == now() / kHour) return false;
    bandits.hour = now() / kHour;
    bandits.camps.clear();
    bandits.hasChief = true;
    for (const auto& row : TerrRobberConfig::rows()) {
        msg::msgzeikou& camp = bandits.camps[row.id];
        camp.set_pos_id(row.id);
        camp.set_id(row.id);
        camp.set_walk_start_time(bandits.hour * kHour);
        camp.set_walk_end_time(bandits.hour * kHour + 30);
    }
    return true;
}

Bandits& banditsOf(Peer& peer) {
    auto& bandits = peer.role().state<Bandits>();
    refresh(bandits);
    return bandits;
}

// Returns the chief of this hour. He is the same for all players.
const PersonalBossConfig& chiefNow() {
    const auto& chiefs = PersonalBossConfig::rows();
    return chiefs[static_cast<size_t>(now() / kHour) % chiefs.size()];
}

void tell(Peer& peer) {
    const Bandits& bandits = banditsOf(peer);
    msg::msgs11515 list;
    for (const auto& [place, camp] : bandits.camps) *list.add_zeikou() = camp;
    list.set_last_zeikou_time(bandits.hour * kHour);
    list.set_reward_times(peer.role().today<BanditsToday>().helped);
    if (bandits.hasChief) {
        msg::msgzeikou& chief = *list.add_boss_list();
        chief.set_pos_id(kChiefPlace);
        chief.set_id(chiefNow().id);
    }
    peer.send(list);
}

const RoleRule everyHour(nullptr, [](Peer& peer) {
    Bandits& bandits = peer.role().state<Bandits>();
    if (bandits.hour == 0 || !refresh(bandits)) return;
    tell(peer);
    sendRoom(peer, TeamType::kWarTeam);
});

const Rule asked([](Peer& peer, const msg::msgc11515&) { tell(peer); });

const Rule attack([](Peer& peer, const msg::msgc11516& request) {
    Bandits& bandits = banditsOf(peer);
    const auto camp = bandits.camps.find(request.pos_id());
    if (camp == bandits.camps.end()) refuse(kGone);
    const TerrRobberConfig& row = *TerrRobberConfig::find(camp->second.id());
    msg::msgs11516 reply;
    *reply.mutable_card_list() = request.card_list();
    reply.set_pos_id(request.pos_id());
    *reply.mutable_report() = fight(fightersOf(peer, request.card_list()), foe(peer, 4000 + row.hard));
    if (reply.report().state() != 1) return peer.send(reply);
    constexpr int kOrange = 5, kPercent = 10;
    ItemCounts won(row.reward.begin(), row.reward.end());
    if (randomBetween(1, 100) <= kPercent) addItems(won, drawPieces(kOrange, 1));
    giveItems(peer, won);
    describe(won, *reply.mutable_item());
    bandits.camps.erase(camp);
    countMission(peer, ProgressType::kBanditBeaten);
    peer.send(reply);
    tell(peer);
});

// Lords can fight the chief together in a room. A player who helps another lord still has his own chief, and gets a
// reward for his help only a few times a day.
const RoomWar chief(TeamType::kWarTeam, 12,
                    {.refusal =
                         [](Peer& peer, const Room& room) {
                             const bool isOwn = room.ownerId == peer.role().id;
                             const bool isThere = (!isOwn || banditsOf(peer).hasChief) && room.copyLevel == kChiefPlace;
                             return isThere ? 0 : RoomError::kNotOpen;
                         },
                     .foe =
                         [](Peer& peer, const Room&) {
                             constexpr int kFirstChief = 4010;
                             return foe(peer, kFirstChief + chiefNow().difficulty);
                         },
                     .key = [] { return chiefNow().id; },
                     .win = [](Peer& peer, const Room& room) -> RoomRewards {
                         constexpr int kHelps = 5;
                         const bool isOwn = room.ownerId == peer.role().id;
                         if (isOwn) banditsOf(peer).hasChief = false;
                         if (!isOwn && peer.role().today<BanditsToday>().helped++ >= kHelps) return {};
                         countMission(peer, ProgressType::kBanditBeaten);
                         after(peer, 4, tell);
                         return {chiefNow().reward, {}};
                     }});

}  // namespace
