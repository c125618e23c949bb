/*
 * Shows three fixed leaders, each with a ranking built around him, and lets players like those of
 * their own server once a day. The likes of all players add up in one shared count on top of a
 * starting number. That sum opens reward boxes, which each player can take once. Liking and taking
 * a box go through the same check, which turns away unknown rankings and the leader from
 * elsewhere.
 */
#include <map>
#include <set>

#include "Palace/PalaceTables.h"
#include "People.h"
#include "RescueWar/RescueRankType.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Activity1.pb.h"

// The hall of the rescue war: who leads its rankings, one of them on another server, and what their likes pay.

namespace {

constexpr int kNoLikes = 12059, kNotOurs = 12060;

struct Leader {
    RescueRankType type;
    int64_t lord;
    bool isOurs;  // of the player's server
    int likes;    // before the players' own
    int64_t value;
};
constexpr Leader kLeaders[] = {{RescueRankType::kShaDi, 30, true, 149, 1284000},
                               {RescueRankType::kTuLu, 34, true, 32, 214},
                               {RescueRankType::kLianZhan, 41, false, 77, 26}};

// What all players have given, by ranking.
struct HallLikes {
    std::map<int, int> given;
    KEPT("HallLikes", given);
};
// Reached through today(), unlike the taken boxes, so the right to like comes back with a new day
// while a box stays taken.
struct OwnLikes {
    std::set<int> given;
    KEPT("OwnLikes", given);
};
struct HallBoxes {
    std::set<int> taken;
    KEPT("HallBoxes", taken);
};

// Counts on refuse() not returning, since the leader is dereferenced right after it.
const Leader& ownLeader(int type) {
    const Leader* leader = findIn(kLeaders, static_cast<RescueRankType>(type), &Leader::type);
    if (!leader || !leader->isOurs) refuse(kNotOurs);
    return *leader;
}
// The starting number is never changed: two likes for the first leader give 149 + 2 = 151.
int likesOf(const Leader& leader) {
    return leader.likes + valueIn(World::instance().states.get<HallLikes>().given, static_cast<int>(leader.type));
}

int serverOf(Peer& peer, const Leader& leader) {
    return leader.isOurs ? peer.role().serverId : otherServer(peer.role().serverId);
}
void describe(const Lord& lord, int rank, int64_t value, msg::group_war_role_rank_info& role) {
    role.set_id(lord.id);
    role.set_name(lord.name);
    role.set_icon(lord.icon);
    role.set_level(lord.level);
    role.set_rank(rank);
    role.set_value(value);
    if (const LegionState* legion = legionOf(lord.id)) role.set_group_name(legion->name);
}

// The whole area's rankings: each leader, and who comes after him.
const Rule area([](Peer& peer, const msg::msgc12057&, msg::msgs12057& reply) {
    constexpr int kPlaces = 12, kFirstServer = 1001, kServers = 3;
    for (const Leader& leader : kLeaders) {
        msg::emperor_rank_info& ranking = *reply.add_rank_list();
        ranking.set_type(static_cast<int>(leader.type));
        for (int rank = 1; rank <= kPlaces; ++rank) {
            msg::group_war_role_rank_info& role = *ranking.add_role_list();
            // The first place keeps the full value and the twelfth gets 12/23 of it, rounded down:
            // 214 becomes 111.
            const int64_t value = leader.value * (2 * kPlaces - rank) / (2 * kPlaces - 1);
            // Those who follow a leader are the lords with the next ids, so lords 30 to 52 have to
            // exist.
            describe(*findLord(leader.lord + rank - 1), rank, value, role);
            // The followers take turns on servers 1001 to 1003: rank 2 gets 1003, rank 3 gets
            // 1001, rank 4 gets 1002.
            role.set_server_id(rank == 1 ? serverOf(peer, leader) : kFirstServer + rank % kServers);
        }
    }
});

const Rule hall([](Peer& peer, const msg::msgc12058&, msg::msgs12058& reply) {
    for (const Leader& leader : kLeaders) {
        const int type = static_cast<int>(leader.type);
        const Lord& lord = *findLord(leader.lord);
        msg::emperor_top_role_info& info = *reply.add_rank_list();
        info.set_type(type);
        info.set_support_value(likesOf(leader));
        info.set_left_support_times(peer.role().today<OwnLikes>().given.contains(type) ? 0 : 1);
        describe(lord, 1, leader.value, *info.mutable_top_role());
        info.mutable_top_role()->set_server_id(serverOf(peer, leader));
    }
    // One list for all rankings, since it holds ids of boxes and not types.
    const std::set<int>& taken = peer.role().state<HallBoxes>().taken;
    reply.mutable_reward_list()->Assign(taken.begin(), taken.end());
});

const Rule like([](Peer& peer, const msg::msgc12059& request, msg::msgs12059& reply) {
    const Leader& leader = ownLeader(request.type());
    // The leader is checked first, so a refused type doesn't use up the day's like. A second like
    // finds the type in the set and is refused before the shared count grows.
    if (!peer.role().today<OwnLikes>().given.insert(request.type()).second) refuse(kNoLikes);
    ++World::instance().states.get<HallLikes>().given[request.type()];
    reply.set_support_value(likesOf(leader));
});

const Rule takeBox([](Peer& peer, const msg::msgc12060& request, msg::msgs12060&) {
    const Leader& leader = ownLeader(request.type());
    const CompetitionAreaBoxConfig* box = CompetitionAreaBoxConfig::find(request.reward_id());
    // The insert has to stand last: a box is marked as taken only when it exists, belongs to this
    // ranking and has enough likes. A repeated request fails here, before anything is paid.
    if (!box || box->type_id != request.type() || likesOf(leader) < box->count ||
        !peer.role().state<HallBoxes>().taken.insert(box->id).second)
        refuse(kNotEarned);
    giveItems(peer, box->reward);
});

}  // namespace
