/*
 * Keeps the rooms that a player is in, fills them with comrades and fights their battles. Each
 * player's rooms and line-ups are his own state, so the other seats hold copies of lords and act
 * by timers. A room comes in through enter(), the requests find it again by kind or number, and
 * fightOf() sends its seats one by one against the foe that the matching RoomWar names. Whatever
 * happens later goes through later(), which looks the room up anew. The drill ground and the
 * towers share all this but answer with different messages.
 */
#include "campaigns/Rooms.h"

#include <algorithm>
#include <map>

#include "Commands.h"
#include "DrillGround/TeamCampaignConfig.h"
#include "Util/FindIn.h"
#include "contests/Ladder.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/DailyCopy.pb.h"
#include "proto/TeamFight.pb.h"

namespace {

using namespace RoomError;
constexpr TeamType kGround = TeamType::kWarTeam;
using Cards = google::protobuf::RepeatedField<int64_t>;

// Line-ups are kept by kind and not in the room, so they outlast it and can be saved before there
// is one.
struct Rooms {
    std::map<TeamType, Room> all;  // one of each kind at most
    std::map<TeamType, Cards> lineUps;
};
Rooms& roomsOf(Peer& peer) { return peer.role().state<Rooms>(); }
// Who has none is refused.
Room& roomOf(Peer& peer, TeamType type) {
    Room* room = findIn(roomsOf(peer).all, type);
    if (!room) refuse(kFull);
    return *room;
}
// Tower requests name a room by its number alone, so all kinds but the drill ground's are
// searched.
Room& towerRoomOf(Peer& peer, int64_t id) {
    for (auto& [type, room] : roomsOf(peer).all) {
        if (type != TeamType::kWarTeam && room.id == id) return room;
    }
    refuse(kFull);
}

// A function's static, so that RoomWar objects in other files can register during static
// initialization, whatever the order.
std::map<std::pair<TeamType, int>, RoomWar::Info>& wars() {
    static std::map<std::pair<TeamType, int>, RoomWar::Info> all;
    return all;
}
// An entry for exactly this copy goes before the general one under 0: a room with copyId 7 looks
// for {type, 7}, then for {type, 0}. The reference points into the static map and stays good after
// the room is gone.
const RoomWar::Info& warOf(const Room& room) {
    const auto* war = findIn(wars(), std::pair(room.type, room.copyId));
    if (!war) war = findIn(wars(), std::pair(room.type, 0));
    if (!war) refuse(kNotOpen);
    return *war;
}

// ---------------------------------------------------------------- what a client is told

template <class Member>
void describe(const Room::Seat& seat, Member& out) {
    out.set_role_id(seat.lord.id);
    out.set_role_name(seat.lord.name);
    out.set_role_icon(seat.lord.icon);
    out.set_role_level(seat.lord.level);
    out.set_rank_level(seat.lord.tier);
    out.set_fight_power(seat.lord.power);
    out.set_is_ready(seat.isReady);
    if (const LegionState* legion = legionOf(seat.lord.id)) {
        out.set_group_id(legion->id);
        out.set_group_name(legion->name);
    }
}
void describe(const Room& room, msg::msgteaminfo& out) {
    out.set_team_id(room.id);
    out.set_copy_id(room.copyId);
    out.set_copy_level(room.copyLevel);
    out.set_owner_id(room.ownerId);
    out.set_can_auto_join(room.isAuto);
    for (const Room::Seat& seat : room.seats) describe(seat, *out.add_role_list());
}
void describe(const Room& room, msg::msg_team& out) {
    out.set_team_id(room.id);
    out.set_team_type(static_cast<int>(room.type));
    out.set_captain_id(room.ownerId);
    out.set_is_auto_fight(room.isAuto);
    out.set_def_team_id(room.copyId);
    for (const Room::Seat& seat : room.seats) describe(seat, *out.add_member_list());
}

// The two pushes are different types that both have a team_info, so the lambda is generic and the
// type of that field picks the overload of describe().
void tell(Peer& peer, const Room& room) {
    const auto send = [&](auto push) {
        describe(room, *push.mutable_team_info());
        peer.send(push);
    };
    if (room.type == kGround)
        send(msg::msgs12505());
    else
        send(msg::msgs13709());
}

// ---------------------------------------------------------------- coming and going

Room::Seat* seatOf(Room& room, int64_t roleId) {
    // Null if he isn't there. The pointer goes into the vector: don't keep it across anything that
    // adds or removes a seat.
    const auto seat = std::ranges::find(room.seats, roleId, [](const Room::Seat& one) { return one.lord.id; });
    return seat == room.seats.end() ? nullptr : &*seat;
}

// The player takes the last seat, not ready yet. All refusals come before the room is stored, so a
// failed attempt changes nothing. Afterwards he has a seat in each room of his map, and setReady()
// and saveLineUp() use seatOf() without a check because of that. The order of the seats is the
// order of fighting: in another lord's room the owner goes first.
Room& enter(Peer& peer, Room room) {
    if (roomsOf(peer).all.contains(room.type)) refuse(kHasRoom);
    refuseIf(warOf(room).refusal(peer, room));
    if (static_cast<int>(room.seats.size()) >= warOf(room).seats(room)) refuse(kFull);
    room.seats.push_back({lordOf(peer)});
    return roomsOf(peer).all[room.type] = std::move(room);
}

// The counter is shared by all players; the first room gets 100001. The room starts without seats,
// and enter() gives its owner the first.
Room& create(Peer& peer, TeamType type, int copyId, int copyLevel) {
    static int64_t last = 100'000;  // those below belong to lords
    return enter(peer,
                 {.id = ++last, .type = type, .copyId = copyId, .copyLevel = copyLevel, .ownerId = peer.role().id});
}

// The one that a lord has opened. It has his number.
Room roomOfLord(const Lord& lord, TeamType type, int copyId) {
    return {.id = lord.id,
            .type = type,
            .copyId = copyId,
            .copyLevel = 1,
            .ownerId = lord.id,
            .seats = {{.lord = lord, .isReady = true}}};
}
// At the drill ground a lord may have one for each campaign. Its number says whose it is and what it is for.
constexpr int kLevels = 1000;
// Must be above every lord's id, and copyLevel must stay below kLevels, or the parts of the number
// run into each other.
constexpr int64_t kGoal = 1'000'000'000;
Room groundRoomOf(const Lord& lord, int copyId, int copyLevel) {
    Room room = roomOfLord(lord, kGround, copyId);
    room.copyLevel = copyLevel;
    // Lord 57 with campaign 2 at level 3: (2 * 1000 + 3) * 1'000'000'000 + 57 = 2'003'000'000'057.
    // groundJoin takes it apart again.
    room.id += (copyId * kLevels + copyLevel) * kGoal;
    return room;
}

// Does it later, if he is still in that room.
void later(Peer& peer, double seconds, const Room& room, std::function<void(Peer&, Room&)> work) {
    // Keeps the kind and the number instead of a reference, since the room may be erased before
    // the time is up. If he has left, or sits in another room of that kind with another number,
    // the work is dropped. Work must use the player and room that it is given, not those of the
    // caller.
    after(peer, seconds, [type = room.type, id = room.id, work = std::move(work)](Peer& player) {
        Room* now = findIn(roomsOf(player).all, type);
        if (now && now->id == id) work(player, *now);
    });
}

// ---------------------------------------------------------------- its fight

struct Outcome {
    bool isWin = false;
    // One for each seat that came to fight, in the order of the seats; fewer than the seats if
    // somebody won early.
    std::vector<msg::MSGReport> reports;
    RoomRewards rewards;
};

// The foe is a copy that carries its losses from one fight to the next. With three seats, if the
// first loses and the second wins, there are two reports and the third never fights. The rule's
// win() runs once, and only after a victory.
Outcome fightOf(Peer& peer, const Room& room) {
    const Cards& cards = roomsOf(peer).lineUps[room.type];
    if (cards.empty()) refuse(kNoLineUp);
    Outcome outcome;
    FightSide foe = warOf(room).foe(peer, room);
    for (const Room::Seat& seat : room.seats) {
        // The player fights with the line-up he saved for this kind of room, the others with what
        // sideOf() picks for a lord.
        const FightSide own = seat.lord.id == peer.role().id ? sideOf(peer, cards) : sideOf(seat.lord);
        const msg::MSGReport& report = outcome.reports.emplace_back(fight(own, foe));
        outcome.isWin = report.state() == 1;
        if (outcome.isWin) break;
        takeLosses(foe, report);
    }
    if (outcome.isWin) {
        outcome.rewards = warOf(room).win(peer, room);
        // The owner's extra share is dropped here for a guest, so pay() and the replies needn't
        // ask whose room it was.
        if (room.ownerId != peer.role().id) outcome.rewards.owner.clear();
    }
    return outcome;
}

void pay(Peer& peer, const RoomRewards& rewards) {
    giveItems(peer, rewards.all);
    giveItems(peer, rewards.owner);
}

template <class Reply>
void describe(const Outcome& outcome, const Room& room, Reply& reply) {
    for (const msg::MSGReport& report : outcome.reports) {
        reply.add_report_id_list(report.id());
        *reply.add_fight_player() = report.attack();
    }
    // The others would have come next.
    for (size_t i = outcome.reports.size(); i < room.seats.size(); ++i) {
        // Reports and seats run in parallel, so the seats from reports.size() on are those who
        // didn't get to fight. They have no report, and only their id and name are given.
        auto& waiting = *reply.add_fight_player();
        waiting.set_id(room.seats[i].lord.id);
        waiting.set_name(room.seats[i].lord.name);
    }
}

// The battle is decided at once, but the client is told that it lasts three seconds, and the
// rewards come only then.
msg::msgs12504 fightAtGround(Peer& peer, const Room& room) {
    constexpr int kSeconds = 3;
    const Outcome outcome = fightOf(peer, room);
    msg::msgs12504 reply;
    reply.set_iswin(outcome.isWin);
    reply.set_during_time(kSeconds);
    describe(outcome, room, reply);
    describe(outcome.rewards.all, *reply.mutable_raward_list());
    describe(outcome.rewards.owner, *reply.mutable_captain_raward_list());
    // This is after() and not later(): he has won, and is paid even if he leaves the room
    // meanwhile. The rewards are copied because the outcome ends with this function.
    after(peer, kSeconds, [rewards = outcome.rewards](Peer& player) { pay(player, rewards); });
    // What was hunted down is gone, and with it the room's purpose.
    later(peer, kSeconds, room, [](Peer& player, Room& now) {
        // The rule is asked again after the fight: 0 means that he could fight there once more,
        // and the room stays. The erase destroys `now`, so nothing may use it afterwards.
        if (warOf(now).refusal(player, now) == 0) return;
        roomsOf(player).all.erase(kGround);
        player.send(msg::msgs12511());
    });
    return reply;
}
// Unlike at the drill ground, the rewards are paid at once and the room stays open.
msg::msgs13705 fightAtTower(Peer& peer, const Room& room) {
    const Outcome outcome = fightOf(peer, room);
    msg::msgs13705 reply;
    reply.set_team_id(room.id);
    reply.set_def_team_id(room.copyId);
    reply.set_team_type(static_cast<int>(room.type));
    reply.set_is_win(outcome.isWin);
    pay(peer, outcome.rewards);
    describe(outcome, room, reply);
    return reply;
}

// The owner counts as ready without saying so, since it is he who starts.
bool areReady(const Room& room) {
    return std::ranges::all_of(room.seats,
                               [&](const Room::Seat& seat) { return seat.isReady || seat.lord.id == room.ownerId; });
}

// Only for fights that the owner asks for; begin() doesn't come through here, so its callers do
// their own checks.
Room& checkedForFight(Peer& peer, Room& room) {
    if (room.ownerId != peer.role().id) refuse(kNotOwner);
    refuseIf(warOf(room).refusal(peer, room));
    if (!areReady(room)) refuse(kNotReady);
    return room;
}

// Nobody on this side has asked for it.
void begin(Peer& player, const Room& room) {
    // What would be the reply to a request goes out as a push.
    if (room.type == kGround)
        player.send(fightAtGround(player, room));
    else
        player.send(fightAtTower(player, room));
}

// With the switch on, a room begins once everybody is there and ready.
void beginByItself(Peer& peer, const Room& room) {
    constexpr double kPause = 1;
    // Everything is checked when the second is over, not when this is called. So it may be called
    // after any change, and a switch turned off or a comrade sent away in the meantime stops the
    // fight. The line-up is checked too, because fightOf() would refuse without one.
    later(peer, kPause, room, [](Peer& player, Room& now) {
        const bool isFull = static_cast<int>(now.seats.size()) >= warOf(now).seats(now);
        const bool canFight = !roomsOf(player).lineUps[now.type].empty() && warOf(now).refusal(player, now) == 0;
        if (now.isAuto && now.ownerId == player.role().id && isFull && areReady(now) && canFight) begin(player, now);
    });
}

// The owner of a room begins once the player is ready.
void setReady(Peer& peer, Room& room, bool isReady) {
    constexpr double kOwnerWaits = 2;
    // Getting ready needs a line-up, and saveLineUp() never stores an empty one, so the fight that
    // starts two seconds later has one. Taking it back is always allowed.
    if (isReady && roomsOf(peer).lineUps[room.type].empty()) refuse(kNoLineUp);
    if (isReady) refuseIf(warOf(room).refusal(peer, room));  // another fight may be one too many
    seatOf(room, peer.role().id)->isReady = isReady;
    if (!isReady || room.ownerId == peer.role().id) return;
    later(peer, kOwnerWaits, room, [](Peer& player, Room& now) {
        // He may have changed his mind during the two seconds.
        if (!seatOf(now, player.role().id)->isReady) return;
        // Being ready counts for one fight: for the next he has to say so again. The room is still
        // there for tell(), as fightAtGround() closes it three seconds later at the earliest.
        seatOf(now, player.role().id)->isReady = false;
        begin(player, now);
        tell(player, now);
    });
}

// The lord sits down after two seconds and is ready after four. Both steps keep the pointer from
// findLord(), so the lords must stay where they are in memory for that long.
void invite(Peer& peer, Room& room, int64_t roleId) {
    constexpr double kComes = 2, kIsReady = 4;
    constexpr int kCantCome = 11202;
    const Lord* lord = findLord(roleId);
    if (!lord) refuse(kCantCome);  // each player has rooms of his own
    if (static_cast<int>(room.seats.size()) >= warOf(room).seats(room)) refuse(kFull);
    later(peer, kComes, room, [lord](Peer& player, Room& now) {
        // Checked again, because several invitations can be under way. With one free seat, two
        // lords both pass the check above; the first to come takes it, and the second stays away.
        // The same lord invited twice sits down once.
        if (static_cast<int>(now.seats.size()) >= warOf(now).seats(now) || seatOf(now, lord->id)) return;
        now.seats.push_back({*lord});
        tell(player, now);
    });
    later(peer, kIsReady, room, [lord](Peer& player, Room& now) {
        Room::Seat* seat = seatOf(now, lord->id);
        // He found no seat, or was sent away before he was ready.
        if (!seat) return;
        seat->isReady = true;
        tell(player, now);
        // He may have been the last one the room was waiting for.
        beginByItself(player, now);
    });
}

// The side is built first, to see that the cards give at least one hero and to reckon the power.
// An unusable line-up is refused and the old one stays.
int64_t saveLineUp(Peer& peer, TeamType type, const Cards& cards) {
    const FightSide side = sideOf(peer, cards);
    if (side.heroes.empty()) refuse(kNoLineUp);
    roomsOf(peer).lineUps[type] = cards;
    const int64_t power = powerOf({side});
    Room* room = findIn(roomsOf(peer).all, type);
    // His seat shows the power of this line-up from now on, instead of the one it had when he
    // entered.
    if (room) seatOf(*room, peer.role().id)->lord.power = power;
    return power;
}

// ---------------------------------------------------------------- the drill ground

const Rule groundCreate([](Peer& peer, const msg::msgc12501& request, msg::msgs12501& reply) {
    describe(create(peer, kGround, request.copy_id(), request.copy_level()), *reply.mutable_team_info());
});
const Rule groundJoin([](Peer& peer, const msg::msgc12502& request, msg::msgs12502& reply) {
    // A plain lord's id has nothing above kGoal: 57 / kGoal is 0, which is raised to 1001, and
    // that is campaign 1 at level 1. A full number such as 2'003'000'000'057 gives lord 57 and
    // goal 2003, so campaign 2 at level 3.
    constexpr int64_t kFirstCampaign = kLevels + 1;  // of who only calls in the chat
    const Lord* owner = findLord(request.team_id() % kGoal);
    if (!owner) refuse(kFull);
    const auto goal = static_cast<int>(std::max(request.team_id() / kGoal, kFirstCampaign));
    describe(enter(peer, groundRoomOf(*owner, goal / kLevels, goal % kLevels)), *reply.mutable_team_info());
});
const Rule groundReady([](Peer& peer, const msg::msgc12503& request, msg::msgs12503&) {
    setReady(peer, roomOf(peer, kGround), request.is_ready());
});
const Rule groundFight([](Peer& peer, const msg::msgc12504&, msg::msgs12504& reply) {
    reply = fightAtGround(peer, checkedForFight(peer, roomOf(peer, kGround)));
});
const Rule groundLineUp([](Peer& peer, const msg::msgc12508& request, msg::msgs12508&) {
    saveLineUp(peer, kGround, request.card_list());
    // Cards may be saved without a room; then there is nobody to tell.
    if (const Room* room = findIn(roomsOf(peer).all, kGround)) tell(peer, *room);
});
const Rule groundInvite([](Peer& peer, const msg::msgc12509& request, msg::msgs12509&) {
    invite(peer, roomOf(peer, kGround), request.friend_id());
});
// Whoever has reached the campaigns himself.
const Rule groundGuests([](Peer& peer, const msg::msgc12515&, msg::msgs12515& reply) {
    constexpr int kFirstLevel = 18;
    for (const Lord& lord : lords()) {
        if (lord.level < kFirstLevel || lord.id == peer.role().id) continue;
        auto& guest = *reply.add_friend_list();
        guest.set_friend_id(lord.id);
        guest.set_friend_name(lord.name);
        guest.set_friend_level(lord.level);
        guest.set_online(isOnline(lord.id));
    }
});
// Dissolving and leaving come to the same, because the room exists only in this player's state,
// whoever owns it.
const Rule dissolve([](Peer& peer, const msg::msgc12511&, msg::msgs12511&) { roomsOf(peer).all.erase(kGround); });
const Rule groundLeave([](Peer& peer, const msg::msgc12514&, msg::msgs12514&) { roomsOf(peer).all.erase(kGround); });

// Rooms of lords of about his level that he could join.
std::vector<Room> openRooms(Peer& peer, int copyId) {
    // These rooms aren't stored anywhere: they are made up from the lords each time, and the
    // number of each is enough for groundJoin to make it again. At most kMost are offered for each
    // level, of lords no more than kFar levels away.
    constexpr int kMost = 4, kFar = 8, kComputers = 11;
    std::vector<int> levels{1};
    if (copyId == kBeastCampaign) {
        levels.clear();
        // Here the level of a room is the id of a row, so the list offers up to four rooms for
        // each row. These ids have to stay below kLevels as well.
        for (const auto& beast : MythicalCampaignConfig::rows()) levels.push_back(beast.id);
    }
    std::vector<Room> rooms;
    const int ownLevel = lordOf(peer).level;
    for (const int copyLevel : levels) {
        int count = 0;
        for (const Lord& lord : lords()) {
            // The remainder by 3 spreads the lords over the campaigns and levels. Campaign 4 at
            // level 1 gives 5 % 3 = 2, so lord 14 can have a room there and lord 15 can't; at
            // level 2 it is the other way round.
            const bool fits = lord.id > kComputers && std::abs(lord.level - ownLevel) <= kFar &&
                              lord.id % 3 == (copyId + copyLevel) % 3;
            const Room room = groundRoomOf(lord, copyId, copyLevel);
            // `fits` comes first, so the rule is asked only about lords who could be shown.
            if (fits && count < kMost && warOf(room).refusal(peer, room) == 0) {
                rooms.push_back(room);
                ++count;
            }
        }
    }
    return rooms;
}
const Rule groundList([](Peer& peer, const msg::msgc12512& request, msg::msgs12512& reply) {
    for (const Room& room : openRooms(peer, request.copy_id())) describe(room, *reply.add_team_list());
});
const Rule quickJoin([](Peer& peer, const msg::msgc12513& request) {
    const std::vector<Room> rooms = openRooms(peer, request.copy_id());
    if (rooms.empty()) refuse(kFull);
    msg::msgs12502 joined;
    // Enters before anything is sent, since enter() may still refuse. Then the client gets the
    // answer to its request, and the same 12502 as if he had picked the room himself.
    describe(enter(peer, rooms.front()), *joined.mutable_team_info());
    peer.send(msg::msgs12513());
    peer.send(joined);
});
const Rule returned([](Peer& peer, const msg::msgc12516&, msg::msgs12516& reply) {
    // Without a room the reply stays empty.
    if (const Room* room = findIn(roomsOf(peer).all, kGround)) describe(*room, *reply.mutable_team());
});
const Rule groundAuto([](Peer& peer, const msg::msgc12518& request, msg::msgs12518&) {
    roomOf(peer, kGround).isAuto = request.can_auto_join();
    // If everybody is there and ready already, turning the switch on is enough to begin. When it
    // is turned off this does nothing, as isAuto is checked again.
    beginByItself(peer, roomOf(peer, kGround));
});

// ---------------------------------------------------------------- the towers

const Rule towerRoom([](Peer& peer, const msg::msgc13701& request, msg::msgs13701& reply) {
    constexpr int kJoin = 2;
    const auto type = static_cast<TeamType>(request.team_type());
    if (type == kGround) refuse(kNotOpen);
    const Lord* owner = findLord(request.team_id());
    if (request.op_type() == kJoin && !owner) refuse(kFull);
    // The room made here has copyId 0, so this asks the general entry for this kind of tower.
    // Without a copyOf there, whoever joins starts on floor 1.
    const auto& copyOf = warOf({.type = type}).copyOf;
    // Who joins gives the owner's id as the number of the room, and gets to the floor which that
    // lord has come to. Who opens one names the floor himself.
    const Room& room = request.op_type() == kJoin ? enter(peer, roomOfLord(*owner, type, copyOf ? copyOf(*owner) : 1))
                                                  : create(peer, type, static_cast<int>(request.def_team_id()), 0);
    describe(room, *reply.add_team_list());
});
// Rooms fight as soon as they start: nobody has missed a fight.
const Rule missedFight([](Peer&, const msg::msgc12520&, msg::msgs12520&) {});

const Rule towerReady([](Peer& peer, const msg::msgc13702& request, msg::msgs13702& reply) {
    setReady(peer, towerRoomOf(peer, request.team_id()), request.is_ready());
    reply.set_role_id(peer.role().id);
});
const Rule towerLineUp([](Peer& peer, const msg::msgc13703& request, msg::msgs13703& reply) {
    // Unlike at the drill ground he must be in the room, for only the room tells which kind of
    // tower the cards are for.
    reply.set_fight_power(saveLineUp(peer, towerRoomOf(peer, request.team_id()).type, request.card_ids()));
    reply.set_role_id(peer.role().id);
});
const Rule towerLeave([](Peer& peer, const msg::msgc13704& request, msg::msgs13704&) {
    Room& room = towerRoomOf(peer, request.team_id());
    const bool isOwn = request.role_id() == peer.role().id;
    // Anybody may leave, but only the owner may send others away. If the player goes, his whole
    // room goes; otherwise just the one seat is removed, and nothing happens if that lord isn't
    // there.
    if (!isOwn && room.ownerId != peer.role().id) refuse(kNotOwner);
    if (isOwn)
        roomsOf(peer).all.erase(room.type);
    else
        std::erase_if(room.seats, [&](const Room::Seat& seat) { return seat.lord.id == request.role_id(); });
});
const Rule towerFight([](Peer& peer, const msg::msgc13705& request, msg::msgs13705& reply) {
    reply = fightAtTower(peer, checkedForFight(peer, towerRoomOf(peer, request.team_id())));
});
const Rule towerAuto([](Peer& peer, const msg::msgc13707& request, msg::msgs13707&) {
    Room& room = towerRoomOf(peer, request.team_id());
    room.isAuto = request.is_open();
    beginByItself(peer, room);
});
const Rule towerInvite([](Peer& peer, const msg::msgc13708& request, msg::msgs13708&) {
    invite(peer, towerRoomOf(peer, request.team_id()), request.friend_id());
});

// Nobody asks for a tower's room after the login, as 12516 does for the drill ground's.
const RoleRule back([](Peer& peer) {
    for (const auto& [type, room] : roomsOf(peer).all) {
        if (type != kGround) tell(peer, room);
    }
});

// A lord looks for comrades, in the chat: "team".
const Command call("team", [](Peer& peer) {
    for (const auto& message : readMessages("rooms")) peer.send(*message);
});

}  // namespace

// A guest doesn't move the room of another lord. The number stays the same, so whatever later()
// has pending still finds the room on its new floor.
void moveRoom(Peer& peer, TeamType type, int copyId) {
    Room* room = findIn(roomsOf(peer).all, type);
    if (!room || room->ownerId != peer.role().id) return;
    room->copyId = copyId;
    tell(peer, *room);
}

void answerCall(Peer& peer, bool isTower) {
    const Lord own = lordOf(peer);
    for (auto& [type, room] : roomsOf(peer).all) {
        // Each room of the asked sort with a free seat gets one comrade, so a call for towers can
        // fill a seat in several of them.
        if ((type != kGround) != isTower || std::ssize(room.seats) >= warOf(room).seats(room)) continue;
        const auto distance = [&](const Lord& lord) {  // those who are there already stay away
            // The nearest level wins: for a player of level 30 a lord of 31 goes before one of 28.
            // If the former is seated already he counts as 1000 away, and the latter is invited.
            return seatOf(room, lord.id) ? 1000 : std::abs(lord.level - own.level);
        };
        invite(peer, room, std::ranges::min(lords(), {}, distance).id);
    }
}

// A second registration for the same kind and copy replaces the first.
RoomWar::RoomWar(TeamType type, int copyId, Info info) { wars()[{type, copyId}] = std::move(info); }
