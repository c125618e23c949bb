/*
 * Keeps the player's team for the ranked match, from its founding or an accepted invitation to the
 * start. Requests change the room at once, while invited lords come and get ready through timers.
 * Whatever leaves him in a team is pushed to his client by tellRoom. A start hands the room to
 * playMatch and empties it in the same step. Timers carry the id of the room for which they were
 * set, and do nothing once he has left it or is in another.
 */
#include "contests/MatchTeam.h"

#include <algorithm>

#include "Commands.h"
#include "Match/MatchRoom.h"
#include "Match/MatchTables.h"
#include "Tables.h"
#include "legion/Legions.h"
#include "proto/Chat.pb.h"

// Teams for the ranked match. Who is invited comes, and is ready a moment later.

namespace {

constexpr int kNotAlone = 11201, kNobody = 11202, kNotReady = 11203, kOtherLevels = 11205, kFull = 11209,
              kFights = 11210;

// The invitation is copied when he accepts, so changes to his room don't touch it.
struct Team {
    msg::msgroominfo room;  // without members: none
    msg::msgroominfo invited;
};
msg::msgroominfo& roomOf(Peer& peer) { return peer.role().state<Team>().room; }
bool isIn(const msg::msgroominfo& room) { return room.role_list_size() > 0; }
// Counts the owner: a master has room for two others, any other team for one.
int seatsOf(const msg::msgroominfo& room) {
    return room.relation_type() == static_cast<int>(MatchRelationType::kJun) ? 3 : 2;
}

void add(msg::msgroominfo& room, const Lord& lord, bool isReady) {
    msg::msgroomrole& role = *room.add_role_list();
    role.set_role_id(lord.id);
    role.set_role_name(lord.name);
    role.set_role_icon(lord.icon);
    role.set_role_level(lord.level);
    role.set_rank_level(lord.tier);
    role.set_is_ready(isReady);
}

msg::msgroominfo newRoom(const Lord& owner, int relation, bool isReady) {
    // The first room gets 1. A cleared room has the id 0, so no timer set for a real room can take
    // it for its own.
    static int64_t id = 0;
    msg::msgroominfo room;
    room.set_room_id(++id);
    room.set_match_type(matchTypeOf(owner.level));
    room.set_relation_type(relation);
    room.set_owner_id(owner.id);
    if (relation == static_cast<int>(MatchRelationType::kJun)) room.add_master(owner.id);
    add(room, owner, isReady);
    return room;
}

void tellRoom(Peer& peer) {
    msg::msgs11208 push;
    *push.mutable_room() = roomOf(peer);
    peer.send(push);
}

// Points into the room's own list, so it mustn't be kept beyond a change to that list. Null if he
// isn't there, as in an empty room.
msg::msgroomrole* findRole(msg::msgroominfo& room, int64_t id) {
    const auto role = std::ranges::find(*room.mutable_role_list(), id, &msg::msgroomrole::role_id);
    return role == room.mutable_role_list()->end() ? nullptr : &*role;
}

void describe(const Lord& lord, msg::msgrankinfo& out) {
    out.set_friend_id(lord.id);
    out.set_friend_name(lord.name);
    out.set_friend_icon(lord.icon);
    out.set_friend_level(lord.level);
    out.set_friend_rank_level(lord.tier);
    out.set_match_type(matchTypeOf(lord.level));
    out.set_online(isOnline(lord.id));
    out.set_in_map(isOnline(lord.id) && lord.id % 4 == 1);  // he fights just now
}

const Rule found([](Peer& peer, const msg::msgc11201& request, msg::msgs11201&) {
    if (isIn(roomOf(peer))) refuse(kNotAlone);
    if (isInMatch(peer)) refuse(kFights);
    // Without a relation no room is made; begin lets a lord without a team start alone.
    if (request.relation_type() > 0) {
        roomOf(peer) = newRoom(lordOf(peer), request.relation_type(), false);
        tellRoom(peer);
    }
});

// A captain who isn't the player starts as soon as all are ready.
void letCaptainStart(Peer& peer) {
    // May be called after any change, even with nobody ready or no team at all, since everything
    // is checked when the time is up. Who takes back his readiness meanwhile stops the start. If
    // several timers wait, the first that starts empties the room, and the others find nobody in
    // it.
    constexpr double kWaits = 2;
    after(peer, kWaits, [id = roomOf(peer).room_id()](Peer& player) {
        msg::msgroominfo& room = roomOf(player);
        const bool isHis = isIn(room) && room.room_id() == id && room.owner_id() != player.role().id;
        if (!isHis || !std::ranges::all_of(room.role_list(), &msg::msgroomrole::is_ready)) return;
        // The room is emptied before playMatch runs, which gets the old one to read from.
        playMatch(player, std::exchange(room, {}));
        player.send(msg::msgs11204());
    });
}

const Rule prepare([](Peer& peer, const msg::msgc11203& request) {
    msg::msgroominfo& room = roomOf(peer);
    if (msg::msgroomrole* own = findRole(room, peer.role().id)) {
        own->set_is_ready(request.is_ready());
        tellRoom(peer);
    }
    // Goes out even if he is in no room; the relation is 0 then.
    msg::msgs11203 reply;
    reply.set_is_ready(request.is_ready());
    reply.set_relation_type(room.relation_type());
    peer.send(reply);
    letCaptainStart(peer);
});

const Rule begin([](Peer& peer, const msg::msgc11204&) {
    msg::msgroominfo& room = roomOf(peer);
    // A lord without a team leads himself. His list of members is empty, so nobody counts as not
    // ready, and playMatch gets a team without anybody.
    const bool isLed = !isIn(room) || room.owner_id() == peer.role().id;
    if (!isLed || !std::ranges::all_of(room.role_list(), &msg::msgroomrole::is_ready)) refuse(kNotReady);
    if (isInMatch(peer)) refuse(kFights);
    playMatch(peer, std::exchange(room, {}));
    peer.send(msg::msgs11204());
});

const Rule leave([](Peer& peer, const msg::msgc11206& request, msg::msgs11206& reply) {
    msg::msgroominfo& room = roomOf(peer);
    const bool isOwn = request.target_id() == peer.role().id;
    // Anybody may take himself out, but only the owner may remove others. In an empty room nobody
    // is found, so that is refused as well.
    if (!findRole(room, request.target_id()) || (!isOwn && room.owner_id() != peer.role().id)) refuse(kNobody);
    if (isOwn) {
        // This also resets the id, by which lords who are still on their way are turned back.
        room.Clear();
    } else {
        const auto& roles = room.role_list();
        const auto gone = std::ranges::find(roles, request.target_id(), &msg::msgroomrole::role_id);
        // He is surely in the list, for findRole has found him above.
        room.mutable_role_list()->erase(gone);
        tellRoom(peer);
    }
    reply.set_source_id(peer.role().id);
});

// He comes in a moment, and soon is ready.
void expect(Peer& peer, const Lord& lord) {
    constexpr double kComes = 2, kIsReady = 4;
    // Wraps a change so that it happens only in the room for which the lord was called. Afterwards
    // the client hears of it, and a captain who isn't the player gets his chance to start.
    const auto inRoom = [id = roomOf(peer).room_id()](const std::function<void(msg::msgroominfo&)>& change) {
        return [id, change](Peer& player) {
            if (roomOf(player).room_id() != id) return;
            change(roomOf(player));
            tellRoom(player);
            letCaptainStart(player);
        };
    };
    // Seats are counted again on arrival: two lords may be on their way to the last one, or the
    // same lord may have been asked twice.
    after(peer, kComes, inRoom([lord](msg::msgroominfo& now) {
              if (now.role_list_size() < seatsOf(now) && !findRole(now, lord.id)) add(now, lord, false);
          }));
    // Both delays run from the invitation, so he is ready 4 - 2 = 2 after he came. If he found no
    // seat, nothing changes.
    after(peer, kIsReady, inRoom([lord](msg::msgroominfo& now) {
              if (msg::msgroomrole* role = findRole(now, lord.id)) role->set_is_ready(true);
          }));
}

const Rule invite([](Peer& peer, const msg::msgc11209& request) {
    const Lord* lord = request.friend_id_list().empty() ? nullptr : findLord(request.friend_id_list(0));
    msg::msgroominfo& room = roomOf(peer);
    // An empty room has match type 0, so a lord whose level has a type is refused when there is no
    // team to invite him to.
    if (!lord || matchTypeOf(lord->level) != room.match_type()) refuse(kNobody);
    if (room.role_list_size() >= seatsOf(room)) refuse(kFull);
    msg::msgs11209 reply;
    reply.add_friend_id_list(lord->id);
    reply.set_relation_type(request.relation_type());
    peer.send(reply);
    expect(peer, *lord);
});

const Rule handOver([](Peer& peer, const msg::msgc11210& request, msg::msgs11210&) {
    msg::msgroominfo& room = roomOf(peer);
    if (!findRole(room, request.target_id()) || room.owner_id() != peer.role().id) refuse(kNobody);
    room.set_owner_id(request.target_id());
    // In a team with a master the rank goes along with the lead, so owner and master stay the same
    // lord.
    if (!room.master().empty()) room.set_master(0, request.target_id());
    tellRoom(peer);
    // The new captain may find everybody ready already, and then no further request would make him
    // start.
    letCaptainStart(peer);
});

// Into a friend's team.
const Command invited("invite", [](Peer& peer, int relation) {
    constexpr int64_t kFriend = 58;
    msg::msgs11205 push;
    *push.mutable_friend_room_info() = peer.role().state<Team>().invited = newRoom(*findLord(kFriend), relation, true);
    push.set_relation_type(relation);
    peer.send(push);
});

// As the last line in the chat says in which he asked everybody: {["role"]={...},["relation"]=3,["matchType"]=2}
int relationInChat(int64_t lordId) {
    constexpr std::string_view kField = "[\"relation\"]=";
    // What remains if he has written no such line. Later lines overwrite earlier ones, so the last
    // counts. From "3,[..." stoi takes the 3 and stops at the comma.
    int relation = static_cast<int>(MatchRelationType::kJun);
    for (const auto& message : readMessages("chat")) {
        for (const msg::msgchat& line : static_cast<const msg::msgs10801&>(*message).chat_list()) {
            const size_t at = line.content().find(kField);
            if (line.from_role().id() == lordId && at != std::string::npos)
                relation = std::stoi(line.content().substr(at + kField.size()));
        }
    }
    return relation;
}

const Rule answer([](Peer& peer, const msg::msgc11202& request, msg::msgs11202&) {
    const Lord* lord = findLord(request.friend_id());
    if (!lord) refuse(kNobody);
    if (!request.agree()) return;
    if (isInMatch(peer)) refuse(kFights);
    const msg::msgroominfo& invited = peer.role().state<Team>().invited;
    const bool isKnown = invited.owner_id() == lord->id;
    // An invitation is known if it came from this very lord. Otherwise the player answers a call
    // in the chat, and the room is made up now with the relation named there.
    msg::msgroominfo room = isKnown ? invited : newRoom(*lord, relationInChat(lord->id), true);
    if (room.match_type() != matchTypeOf(lordOf(peer).level)) refuse(kOtherLevels);
    add(room, lordOf(peer), false);
    roomOf(peer) = room;
    tellRoom(peer);
});

}  // namespace

void describeTeam(Peer& peer, msg::msgs11200& out) {
    const Lord own = lordOf(peer);
    out.set_match_type(matchTypeOf(own.level));
    *out.mutable_room() = roomOf(peer);
    for (const Lord* lord : friendsOf(peer)) describe(*lord, *out.add_friend_info_list());
    if (const LegionState* legion = legionOf(peer)) {
        for (const auto& [id, member] : legion->members) {
            if (id != own.id) describe(member.lord, *out.add_group_info_list());
        }
    }
}

void answerMatchCall(Peer& peer) {
    msg::msgroominfo& room = roomOf(peer);
    if (!isIn(room) || room.role_list_size() >= seatsOf(room)) return;
    // Takes the first suitable lord, one for each call. He isn't in the room until expect lets him
    // in, so a quick second call picks him again, and he is still added only once.
    const auto lord = std::ranges::find_if(lords(), [&](const Lord& one) {
        return matchTypeOf(one.level) == room.match_type() && !findRole(room, one.id);
    });
    if (lord != lords().end()) expect(peer, *lord);
}

// Both ends of a row's levels belong to it, and the first fitting row counts. 0 if there is none.
int matchTypeOf(int level) {
    constexpr int kFirst = 2;  // those before it are for beginners
    for (const MatchingRoomConfig& row : MatchingRoomConfig::rows()) {
        if (row.id >= kFirst && row.Minlevel <= level && level <= row.Maxlevel) return row.id;
    }
    return 0;
}
