#include "contests/MatchTeam.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Commands.h"
#include "RepeatedFields.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "campaigns/Rooms.h"
#include "legion/Legions.h"
#include "proto/Chat.pb.h"
#include "shared/contests/MatchTables.h"
#include "social/Chat.h"
#include "war/EmperorWar.h"
#include "war/OwnRealm.h"
#include "war/Wars.h"

// Teams for the ranked match. Players in a team share one room. Computer-controlled lords accept an invitation after a
// moment, and are soon ready.

namespace {

constexpr int kNotAlone = 11201, kNotReady = 11203, kInTeam = 11204, kOtherLevels = 11205, kInEmperorWar = 11206,
              kFull = 11209, kFights = 11210;

constexpr int kInvitationSeconds = 40;  // the client can delay the invitation for 30 seconds, and then shows it for 10

// In public invitations, computer-controlled lords look for an ally.
constexpr int kCallRelation = static_cast<int>(MatchRelationType::kAlly);

using Room = std::shared_ptr<msg::msgroominfo>;
struct Team {
    Room room = std::make_shared<msg::msgroominfo>();  // without members: the player has no team
    std::map<int64_t, Room> calls;  // invitations to the teams of others; key: id of the team's leader
    int64_t called = 0;             // the room for which the player has sent a public invitation
    int64_t keptUntil = 0;          // for his own team: until then, free seats are reserved for invited players
};
msg::msgroominfo& roomOf(Peer& peer) { return *peer.role().state<Team>().room; }
bool isIn(const msg::msgroominfo& room) { return room.role_list_size() > 0; }
bool hasTeammates(const msg::msgroominfo& room) { return room.role_list_size() > 1; }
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

Room newRoom(const Lord& owner, int relation, bool isReady) {
    static int64_t id = 0;
    const Room room = std::make_shared<msg::msgroominfo>();
    room->set_room_id(++id);
    room->set_match_type(matchTypeOf(owner.level));
    room->set_relation_type(relation);
    room->set_owner_id(owner.id);
    if (relation == static_cast<int>(MatchRelationType::kJun)) room->add_master(owner.id);
    add(*room, owner, isReady);
    return room;
}

void asEachIn(const msg::msgroominfo& room, const std::function<void(Peer&)>& work) {
    for (const msg::msgroomrole& role : room.role_list()) asPlayer(role.role_id(), work);
}
msg::msgroominfo withCurrentNames(msg::msgroominfo room) {
    for (msg::msgroomrole& role : *room.mutable_role_list())
        role.set_role_name(currentName(role.role_id(), role.role_name()));
    return room;
}
void sendRoom(const msg::msgroominfo& room) {
    msg::msgs11208 push;
    *push.mutable_room() = withCurrentNames(room);
    asEachIn(room, [&push](Peer& member) { member.send(push); });
}

msg::msgroomrole* findRole(msg::msgroominfo& room, int64_t id) {
    const auto role = std::ranges::find(*room.mutable_role_list(), id, &msg::msgroomrole::role_id);
    return role == room.mutable_role_list()->end() ? nullptr : &*role;
}

// True if the lord is in a match or in the emperor war. For some computer-controlled lords, this is only pretended.
bool fights(int64_t id) {
    if (wars<Realm>().find([id](const Realm& realm) { return realm.isFoughtBy(id); })) return true;
    return findComputerLord(id) && isOnline(id) && id % 4 == 1;
}

void describe(const Lord& lord, msg::msgrankinfo& out) {
    out.set_friend_id(lord.id);
    out.set_friend_name(lord.name);
    out.set_friend_icon(lord.icon);
    out.set_friend_level(lord.level);
    out.set_friend_rank_level(lord.tier);
    out.set_match_type(matchTypeOf(lord.level));
    out.set_in_map(fights(lord.id));
    out.set_online(out.in_map() || isOnline(lord.id));
}

// Returns the error code why the player can't start a match now, or 0.
int whyNoMatch(Peer& peer) {
    return matchOf(peer) ? kFights : realmOf(peer) || fightsInEmperorWar(peer) ? kInEmperorWar : 0;
}

const Rule found([](Peer& peer, const msg::msgc11201& request, msg::msgs11201&) {
    if (isIn(roomOf(peer))) refuse(kNotAlone);
    refuseIf(whyNoMatch(peer));
    if (request.relation_type() > 0) {
        Team& team = peer.role().state<Team>();
        team.room = newRoom(lordOf(peer), request.relation_type(), false);
        team.keptUntil = 0;
        sendRoom(roomOf(peer));
    }
});

// Starts the match, without members who have begun another fight meanwhile.
void start(msg::msgroominfo& room) {
    msg::msgroominfo team = std::exchange(room, {});
    eraseIf(*team.mutable_role_list(), [](const msg::msgroomrole& role) {
        bool isFree = true;
        asPlayer(role.role_id(), [&isFree](Peer& member) { isFree = whyNoMatch(member) == 0; });
        return !isFree;
    });
    playMatch(team);
    asEachIn(team, [](Peer& member) { member.send(msg::msgs11204()); });
}

// A computer-controlled leader starts the match soon after all members are ready.
void letCaptainStart(Peer& peer) {
    constexpr double kWaits = 2;
    after(peer, kWaits, [id = roomOf(peer).room_id()](Peer& player) {
        msg::msgroominfo& room = roomOf(player);
        const bool isHis = isIn(room) && room.room_id() == id && findComputerLord(room.owner_id());
        if (isHis && std::ranges::all_of(room.role_list(), &msg::msgroomrole::is_ready)) start(room);
    });
}

const Rule prepare([](Peer& peer, const msg::msgc11203& request) {
    msg::msgroominfo& room = roomOf(peer);
    if (msg::msgroomrole* own = findRole(room, peer.role().id)) {
        own->set_is_ready(request.is_ready());
        sendRoom(roomOf(peer));
    }
    msg::msgs11203 reply;
    reply.set_is_ready(request.is_ready());
    reply.set_relation_type(room.relation_type());
    peer.send(reply);
    letCaptainStart(peer);
});

const Rule begin([](Peer& peer, const msg::msgc11204&) {
    msg::msgroominfo& room = roomOf(peer);
    if (isIn(room) && room.owner_id() != peer.role().id) refuse(RoomError::kNotOwner);
    if (!std::ranges::all_of(room.role_list(), &msg::msgroomrole::is_ready)) refuse(kNotReady);
    refuseIf(whyNoMatch(peer));
    if (isIn(room)) return start(room);
    playMatch(roomOfOne(peer));
    peer.send(msg::msgs11204());
});

// Removes a member from the room, and sends msgs11206 to all members except `source`.
void leave(const Room& room, int64_t source, int64_t target) {
    msg::msgs11206 push;
    push.set_source_id(source);
    push.set_target_id(target);
    const msg::msgroominfo before = *room;
    asPlayer(target, [](Peer& gone) { gone.role().state<Team>().room = std::make_shared<msg::msgroominfo>(); });
    if (target == room->owner_id()) {
        room->Clear();  // the team ends when its leader leaves
    } else {
        room->mutable_role_list()->erase(std::ranges::find(room->role_list(), target, &msg::msgroomrole::role_id));
        sendRoom(*room);
    }
    asEachIn(before, [&](Peer& member) {
        if (member.role().id != source) member.send(push);
    });
}

const Rule leaving([](Peer& peer, const msg::msgc11206& request, msg::msgs11206& reply) {
    const Room room = peer.role().state<Team>().room;
    const int64_t self = peer.role().id, target = request.target_id();
    if (target != self && room->owner_id() != self) refuse(RoomError::kNotOwner);
    if (!findRole(*room, target)) refuse(kNoSuchLord);
    reply.set_source_id(self);
    reply.set_target_id(target);
    leave(room, self, target);
});
// A player who stays offline leaves his team, at the latest when he logs in again.
const RoleRule absent(
    [](Peer& peer) {
        const Room room = peer.role().state<Team>().room;
        const bool wasGone = now() - peer.role().leftAt > kInvitationSeconds;
        if (isIn(*room) && wasGone) leave(room, peer.role().id, peer.role().id);
    },
    [](Peer& peer) {
        const Room room = peer.role().state<Team>().room;
        const auto gone = std::ranges::find_if(room->role_list(), hasGone, &msg::msgroomrole::role_id);
        if (gone != room->role_list().end()) leave(room, gone->role_id(), gone->role_id());
    },
    RoleRule::kRunsFirst);

// Adds a computer-controlled lord to the team after a moment, and makes him ready a bit later.
void expect(Peer& peer, const Lord& lord) {
    constexpr double kComes = 2, kIsReady = 4;
    const auto inRoom = [id = roomOf(peer).room_id()](const std::function<void(msg::msgroominfo&)>& change) {
        return [id, change](Peer& player) {
            if (roomOf(player).room_id() != id) return;
            change(roomOf(player));
            sendRoom(roomOf(player));
            letCaptainStart(player);
        };
    };
    after(peer, kComes, inRoom([lord](msg::msgroominfo& now) {
              if (now.role_list_size() < seatsOf(now) && !findRole(now, lord.id)) add(now, lord, false);
          }));
    after(peer, kIsReady, inRoom([lord](msg::msgroominfo& now) {
              if (msg::msgroomrole* role = findRole(now, lord.id)) role->set_is_ready(true);
          }));
}

// Adds a computer-controlled lord to the team, as soon as no seat is reserved for invited players.
void letSomebodyCome(Peer& peer, int64_t roomId) {
    const Team& team = peer.role().state<Team>();
    msg::msgroominfo& room = *team.room;
    if (!isIn(room) || room.room_id() != roomId || room.role_list_size() >= seatsOf(room)) return;
    if (const int64_t left = team.keptUntil - now(); left > 0)
        return after(peer, static_cast<double>(left), [roomId](Peer& player) { letSomebodyCome(player, roomId); });
    const Lord* lord = whoAnswers(peer, false, [&](const Lord& one) {
        return matchTypeOf(one.level) == room.match_type() && !findRole(room, one.id) && !fights(one.id);
    });
    if (lord) expect(peer, *lord);
}

// Sends an invitation to a player.
void call(Peer& peer, const Room& room) {
    peer.role().state<Team>().calls[room->owner_id()] = room;
    msg::msgs11205 push;
    *push.mutable_friend_room_info() = withCurrentNames(*room);
    push.set_relation_type(room->relation_type());
    peer.send(push);
}

// Returns an invitation for the chat.
nlohmann::json callInto(int relation, const Lord& leader) {
    return {{"role",
             {{"role_id", std::to_string(leader.id)},
              {"role_name", leader.name},
              {"role_icon", leader.icon},
              {"role_level", leader.level},
              {"rank_level", leader.tier}}},
            {"relation", relation},
            {"matchType", matchTypeOf(leader.level)}};
}

const Rule invite([](Peer& peer, const msg::msgc11209& request) {
    const auto lord = request.friend_id_list().empty() ? std::nullopt : findLord(request.friend_id_list(0));
    msg::msgroominfo& room = roomOf(peer);
    if (!lord || matchTypeOf(lord->level) != room.match_type()) refuse(kCannotJoin);
    if (room.role_list_size() >= seatsOf(room)) refuse(kFull);
    bool canCome = !hasBlocked(lord->id, peer.role().id) && !fights(lord->id);
    asPlayer(lord->id, [&canCome](Peer& other) {
        canCome = canCome && other.isThere() && !hasTeammates(roomOf(other)) && whyNoMatch(other) == 0;
    });
    if (!canCome) refuse(kCannotJoin);
    msg::msgs11209 reply;
    reply.add_friend_id_list(lord->id);
    reply.set_relation_type(request.relation_type());
    peer.send(reply);
    if (findComputerLord(lord->id)) return expect(peer, *lord);
    Team& team = peer.role().state<Team>();
    team.keptUntil = now() + kInvitationSeconds;
    asPlayer(lord->id, [&team](Peer& other) { call(other, team.room); });
    // The client shows the invitation only for a moment, and only if the player isn't busy. The invitation in the chat
    // remains.
    whisper(peer, lord->id, ChatType::kApplyMatch, callInto(room.relation_type(), findLord(room.owner_id()).value()));
});

const Rule handOver([](Peer& peer, const msg::msgc11210& request, msg::msgs11210&) {
    msg::msgroominfo& room = roomOf(peer);
    if (room.owner_id() != peer.role().id) refuse(RoomError::kNotOwner);
    if (!findRole(room, request.target_id())) refuse(kNoSuchLord);
    room.set_owner_id(request.target_id());
    if (!room.master().empty()) room.set_master(0, request.target_id());
    sendRoom(roomOf(peer));
    letCaptainStart(peer);
});

// Invites the player to the team of a computer-controlled lord.
const Command invited("invite", [](Peer& peer, int relation) {
    constexpr int64_t kFriend = 58;
    call(peer, newRoom(*findComputerLord(kFriend), relation, true));
});

// Informs the leader of a team that a player has refused the invitation.
void sendRefusal(int64_t ownerId, int64_t roleId) {
    asPlayer(ownerId, [roleId](Peer& host) {
        msg::msgs11202 push;
        push.set_friend_id(roleId);
        push.set_agree(false);
        host.send(push);
    });
}

// A player who has refused an invitation or missed it can still accept it in the chat.
const Rule answer([](Peer& peer, const msg::msgc11202& request, msg::msgs11202&) {
    Team& team = peer.role().state<Team>();
    const int64_t own = peer.role().id, callerId = request.friend_id();
    Room room = valueIn(team.calls, callerId);
    if (!request.agree()) {
        if (room && isIn(*room)) sendRefusal(callerId, own);
        return;
    }
    const auto lord = findComputerLord(callerId);
    asPlayer(callerId, [&room](Peer& caller) {  // the leader's public invitation in the chat is also valid
        const Team& his = caller.role().state<Team>();
        if (isIn(*his.room) && his.called == his.room->room_id()) room = his.room;
    });
    const bool isKnown = room && isIn(*room);
    if (!isKnown && !lord) refuse(RoomError::kFullOrGone);
    refuseIf(whyNoMatch(peer));
    if (hasTeammates(*team.room) || team.room == room) refuse(kInTeam);
    if (!isKnown) room = newRoom(*lord, kCallRelation, true);
    if (room->match_type() != matchTypeOf(lordOf(peer).level)) refuse(kOtherLevels);
    if (room->role_list_size() >= seatsOf(*room)) refuse(kFull);
    // A player who is alone in his team leaves it for the new one.
    if (const Room before = team.room; isIn(*before)) leave(before, own, own);
    team.calls.erase(callerId);
    add(*room, lordOf(peer), false);
    team.room = room;
    sendRoom(roomOf(peer));
});

}  // namespace

msg::msgroominfo roomOfOne(Peer& peer) { return *newRoom(lordOf(peer), 0, true); }

void describeTeam(Peer& peer, msg::msgs11200& out) {
    const Lord own = lordOf(peer);
    out.set_match_type(matchTypeOf(own.level));
    *out.mutable_room() = withCurrentNames(roomOf(peer));
    for (const Lord& lord : friendsOf(peer)) describe(lord, *out.add_friend_info_list());
    if (const LegionState* legion = legionOf(peer)) {
        for (const auto& [id, member] : legion->members) {
            if (id != own.id) describe(currentLord(member.lord), *out.add_group_info_list());
        }
    }
}

void answerMatchCall(Peer& peer, bool wasHeard) {
    Team& team = peer.role().state<Team>();
    team.called = team.room->room_id();
    if (wasHeard) team.keptUntil = now() + kInvitationSeconds;
    letSomebodyCome(peer, team.called);
}

nlohmann::json callForMatch(const Lord& lord) { return callInto(kCallRelation, lord); }

int matchTypeOf(int level) {
    constexpr int kFirst = 2;  // rows before this one are for beginners
    for (const MatchingRoomConfig& row : MatchingRoomConfig::rows()) {
        if (row.id >= kFirst && row.Minlevel <= level && level <= row.Maxlevel) return row.id;
    }
    return 0;
}
