#include "campaigns/Rooms.h"

#include <algorithm>
#include <list>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "Commands.h"
#include "Util/FindIn.h"
#include "battle/LineUps.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/DailyCopy.pb.h"
#include "proto/TeamFight.pb.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/campaigns/TowerTables.h"
#include "social/Chat.h"

namespace {

using namespace RoomError;
constexpr TeamType kGround = TeamType::kWarTeam;
using Cards = google::protobuf::RepeatedField<int64_t>;

// All rooms with players. A player can be in one room of each type.
struct Rooms {
    std::list<Room> all;
    int64_t last = 100'000;  // the last id of a player's room; the ids of computer-controlled lords are smaller
};
Rooms& rooms() { return World::instance().states.get<Rooms>(); }
struct RoomLineUps {
    std::map<TeamType, Cards> cards;
    SAVED_AS("RoomLineUps", cards);
};
std::map<TeamType, Cards>& lineUpsOf(Peer& peer) { return peer.role().state<RoomLineUps>().cards; }
// Returns the player's saved line-up, without heroes who have become deputies since.
FightSide sideIn(Peer& peer, TeamType type) { return sideOf(peer, lineUpsOf(peer)[type]); }
int64_t powerIn(Peer& peer, TeamType type) { return powerOf(peer, {sideIn(peer, type)}); }

Room::Seat* seatOf(Room& room, int64_t roleId) {
    const auto seat = std::ranges::find(room.seats, roleId, [](const Room::Seat& one) { return one.lord.id; });
    return seat == room.seats.end() ? nullptr : &*seat;
}
Room* findRoom(const std::function<bool(Room&)>& isIt) {
    const auto room = std::ranges::find_if(rooms().all, isIt);
    return room == rooms().all.end() ? nullptr : &*room;
}
Room* findRoom(TeamType type, int64_t id) {
    return findRoom([=](const Room& room) { return room.type == type && room.id == id; });
}
Room* ownRoom(Peer& peer, TeamType type) {
    return findRoom([&](Room& room) { return room.type == type && seatOf(room, peer.role().id); });
}
// Refuses the request if the player isn't in a room of this type.
Room& roomOf(Peer& peer, TeamType type) {
    Room* room = ownRoom(peer, type);
    if (!room) refuse(kFullOrGone);
    return *room;
}
Room& towerRoomOf(Peer& peer, int64_t id) {
    Room* room =
        findRoom([&](Room& one) { return one.type != kGround && one.id == id && seatOf(one, peer.role().id); });
    if (!room) refuse(kFullOrGone);
    return *room;
}
void asEachIn(const Room& room, const std::function<void(Peer&)>& work) {
    const Room before = room;
    for (const Room::Seat& seat : before.seats) asPlayer(seat.lord.id, work);
}
// Calls `work` for the owner of the room. If the computer controls the owner, calls it for the first player in the
// room.
void asFirstIn(const Room& room, const std::function<void(Peer&)>& work) {
    if (asPlayer(room.ownerId, work)) return;
    for (const Room::Seat& seat : room.seats) {
        if (asPlayer(seat.lord.id, work)) return;
    }
}

std::map<std::pair<TeamType, int>, RoomWar::Info>& wars() {
    static std::map<std::pair<TeamType, int>, RoomWar::Info> all;
    return all;
}
const RoomWar::Info& warOf(const Room& room) {
    const auto* war = findIn(wars(), std::pair(room.type, room.copyId));
    if (!war) war = findIn(wars(), std::pair(room.type, 0));
    if (!war) refuse(kNotOpen);
    return *war;
}

// ---------------------------------------------------------------- messages

template <class Member>
void describe(const Room::Seat& seat, Member& out) {
    out.set_role_id(seat.lord.id);
    out.set_role_name(currentLord(seat.lord).name);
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
    if (const auto& key = warOf(room).key) out.set_copy_key(key());
    out.set_owner_id(room.ownerId);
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

template <class Push>
Push pushOf(const Room& room) {
    Push push;
    describe(room, *push.mutable_team_info());
    return push;
}
void tell(Peer& peer, const Room& room) {
    if (room.type == kGround)
        peer.send(pushOf<msg::msgs12505>(room));
    else
        peer.send(pushOf<msg::msgs13709>(room));
}
void tell(const Room& room) {
    asEachIn(room, [&room](Peer& member) { tell(member, room); });
}

// ---------------------------------------------------------------- joining and leaving

bool hasTeammates(const Room* room) { return room && room->seats.size() > 1; }
bool isFull(const Room& room) { return std::ssize(room.seats) >= placesIn(room.type, room.copyId); }

void sendGone(Peer& peer, const Room& room) {
    if (room.type == kGround) return peer.send(msg::msgs12511());
    msg::msgs13704 push;
    push.set_team_id(room.id);
    push.set_role_id(peer.role().id);
    peer.send(push);
}

void dissolve(const Room& room) {
    asEachIn(room, [&room](Peer& member) { sendGone(member, room); });
    std::erase_if(rooms().all, [&](const Room& one) { return &one == &room; });
}

// The room closes when its owner or its last player leaves. This function notifies only the players who were left
// behind.
void leave(Room& room, int64_t roleId) {
    std::erase_if(room.seats, [roleId](const Room::Seat& seat) { return seat.lord.id == roleId; });
    const bool hasPlayers =
        std::ranges::any_of(room.seats, [](const Room::Seat& seat) { return !findComputerLord(seat.lord.id); });
    if (roleId == room.ownerId || !hasPlayers)
        dissolve(room);
    else
        tell(room);
}

// Adds the player to a room. If he is alone in another room of this type, he leaves that room.
Room& enter(Peer& peer, Room& room) {
    Room* before = ownRoom(peer, room.type);
    if (before == &room || hasTeammates(before)) refuse(kHasRoom);
    refuseIf(warOf(room).refusal(peer, room));
    if (isFull(room)) refuse(kFullOrGone);
    if (before) leave(*before, peer.role().id);
    Lord self = lordOf(peer);
    self.power = powerIn(peer, room.type);
    room.seats.push_back({std::move(self)});
    return room;
}
// Adds the player to a room that isn't in the list yet.
Room& enterNew(Peer& peer, Room room) {
    enter(peer, room);
    return rooms().all.emplace_back(std::move(room));
}

Room& create(Peer& peer, TeamType type, int copyId, int copyLevel) {
    if (ownRoom(peer, type)) refuse(kHasRoom);
    return enterNew(
        peer,
        {.id = ++rooms().last, .type = type, .copyId = copyId, .copyLevel = copyLevel, .ownerId = peer.role().id});
}

// Returns the room of a computer-controlled lord. Its id is the id of the lord.
Room roomOfLord(const Lord& lord, TeamType type, int copyId) {
    return {.id = lord.id,
            .type = type,
            .copyId = copyId,
            .copyLevel = 1,
            .ownerId = lord.id,
            .seats = {{.lord = lord, .isReady = true}}};
}
// At the drill ground, a computer-controlled lord can have a room for each campaign and difficulty. The room's id
// contains all three.
constexpr int kLevels = 1000;
constexpr int64_t kGoal = 1'000'000'000;
Room groundRoomOf(const Lord& lord, int copyId, int copyLevel) {
    Room room = roomOfLord(lord, kGround, copyId);
    room.copyLevel = copyLevel;
    room.id += (copyId * kLevels + copyLevel) * kGoal;
    return room;
}

// Joins the room of another player or of a computer-controlled lord.
Room& join(Peer& peer, TeamType type, int64_t id, const std::function<Room(const Lord&)>& roomOfOwner) {
    if (Room* room = findRoom(type, id)) {
        enter(peer, *room);
        asEachIn(*room, [&](Peer& member) {
            if (member.role().id != peer.role().id) tell(member, *room);
        });
        return *room;
    }
    const auto owner = findComputerLord(id % kGoal);
    if (!owner) refuse(kFullOrGone);
    return enterNew(peer, roomOfOwner(*owner));
}

// A player who has been offline for 30 seconds leaves his room if another player in it is online. Otherwise the room
// stays.
const WorldRule absent(eachSecond, [] {
    const auto isPlayed = [](const Room::Seat& seat) { return playerOf(seat.lord.id) != nullptr; };
    std::vector<std::pair<Room*, int64_t>> gone;
    for (Room& room : rooms().all) {
        if (std::ranges::none_of(room.seats, isPlayed)) continue;
        const auto seat = std::ranges::find_if(room.seats, [](const Room::Seat& one) { return hasGone(one.lord.id); });
        if (seat != room.seats.end()) gone.emplace_back(&room, seat->lord.id);
    }
    for (const auto& [room, roleId] : gone) leave(*room, roleId);
});

// Calls `work` after some seconds, if the player is still in this room.
void later(Peer& peer, double seconds, const Room& room, std::function<void(Room&)> work) {
    after(peer, seconds, [type = room.type, id = room.id, work = std::move(work)](Peer& player) {
        Room* now = ownRoom(player, type);
        if (now && now->id == id) work(*now);
    });
}

// ---------------------------------------------------------------- fights

struct Outcome {
    bool isWin = false;
    std::vector<msg::MSGReport> reports;
    std::vector<msg::msgfightplayer> waiting;  // lords who didn't have to fight, because the enemy was already defeated
};

Outcome fightOf(const Room& room) {
    FightSide foe;
    asFirstIn(room, [&](Peer& peer) { foe = warOf(room).foe(peer, room); });
    Outcome outcome;
    for (const Room::Seat& seat : room.seats) {
        FightSide own;
        if (const auto lord = findComputerLord(seat.lord.id)) own = sideOf(*lord);
        asPlayer(seat.lord.id, [&](Peer& player) { own = sideIn(player, room.type); });
        if (own.heroes.empty()) continue;
        if (outcome.isWin) {
            auto& waiting = outcome.waiting.emplace_back();
            waiting.set_id(seat.lord.id);
            waiting.set_name(currentLord(seat.lord).name);
            int64_t soldiers = 0;
            for (const FightHero& hero : own.heroes) soldiers += hero.maxSoldiers();
            waiting.set_force_num_init(soldiers);
            continue;
        }
        const msg::MSGReport& report = outcome.reports.emplace_back(fight(own, foe));
        outcome.isWin = report.state() == 1;
        takeLosses(foe, report);
    }
    return outcome;
}

template <class Reply>
void describe(const Outcome& outcome, Reply& reply) {
    for (const msg::MSGReport& report : outcome.reports) {
        reply.add_report_id_list(report.id());
        *reply.add_fight_player() = report.attack();
    }
    for (const msg::msgfightplayer& lord : outcome.waiting) *reply.add_fight_player() = lord;
}

constexpr int kGroundSeconds = 3;  // duration of a fight at the drill ground

void tell(Peer& peer, const Room& room, const Outcome& outcome, const RoomRewards& rewards) {
    if (room.type == kGround) {
        msg::msgs12504 reply;
        reply.set_iswin(outcome.isWin);
        reply.set_during_time(kGroundSeconds);
        describe(outcome, reply);
        describe(rewards.all, *reply.mutable_raward_list());
        describe(rewards.owner, *reply.mutable_captain_raward_list());
        return peer.send(reply);
    }
    msg::msgs13705 reply;
    reply.set_team_id(room.id);
    reply.set_def_team_id(room.copyId);
    reply.set_team_type(static_cast<int>(room.type));
    reply.set_is_win(outcome.isWin);
    describe(outcome, reply);
    peer.send(reply);
}

// Starts the fight. All players in the room get the result and their rewards at once. The clients show them after the
// replay.
void begin(Room& room) {
    const Room fought = room;  // a copy, because a victory can move the room to another floor
    for (Room::Seat& seat : room.seats) seat.isReady = findComputerLord(seat.lord.id) != nullptr;
    const Outcome outcome = fightOf(fought);
    asEachIn(fought, [&](Peer& member) {
        RoomRewards rewards;
        if (outcome.isWin) rewards = warOf(fought).win(member, fought);
        if (fought.ownerId != member.role().id) rewards.owner.clear();
        giveItems(member, rewards.all);
        giveItems(member, rewards.owner);
        tell(member, fought, outcome, rewards);
    });
    // Switches off 自动开始 after a defeat. Otherwise, the same fight could begin again when the owner returns to the
    // river tower.
    if (!outcome.isWin) room.isAuto = false;
    // In the river tower, moves the room of a computer-controlled lord to the next floor. If a player owns the room,
    // moveRoom() does this.
    if (outcome.isWin && room.type == TeamType::kTowerTeam && findComputerLord(room.ownerId) &&
        TierRewardConfig::find(room.copyId + 1))
        ++room.copyId;
    tell(room);
    if (room.type != kGround) return;
    // A room closes when its goal is gone, for example a beast that was hunted. The clients have begun the replay by
    // then.
    asFirstIn(room, [&room](Peer& first) {
        later(first, kGroundSeconds + 1, room, [](Room& now) {
            bool isOver = false;
            asFirstIn(now, [&](Peer& peer) { isOver = warOf(now).refusal(peer, now) != 0; });
            if (isOver) dissolve(now);
        });
    });
}

bool areReady(const Room& room) {
    return std::ranges::all_of(room.seats,
                               [&](const Room::Seat& seat) { return seat.isReady || seat.lord.id == room.ownerId; });
}

void beginFor(Peer& peer, Room& room) {
    if (room.ownerId != peer.role().id) refuse(kNotOwner);
    refuseIf(warOf(room).refusal(peer, room));
    if (sideIn(peer, room.type).heroes.empty()) refuse(kNoLineUp);
    if (!areReady(room)) refuse(kNotReady);
    begin(room);
}

// Sets whether the player is ready. If the computer controls the owner of the room, the fight starts when everybody is
// ready. A player who owns the room starts it himself.
void setReady(Peer& peer, Room& room, bool isReady) {
    constexpr double kOwnerWaits = 2;
    if (isReady && sideIn(peer, room.type).heroes.empty()) refuse(kNoLineUp);
    if (isReady) refuseIf(warOf(room).refusal(peer, room));  // the player may have no fights left today
    seatOf(room, peer.role().id)->isReady = isReady;
    asEachIn(room, [&](Peer& member) {
        if (member.role().id != peer.role().id) tell(member, room);
    });
    if (!isReady || !findComputerLord(room.ownerId)) return;
    later(peer, kOwnerWaits, room, [](Room& now) {
        if (areReady(now)) begin(now);
    });
}

// ---------------------------------------------------------------- invitations

constexpr int kInvitationSeconds = 30;  // how long computer-controlled lords wait for players to answer

// Lets this computer-controlled lord join the room after a moment. A little later, he is ready.
void expect(Peer& peer, const Room& room, const Lord& lord) {
    constexpr double kComes = 2, kIsReady = 4;
    later(peer, kComes, room, [&lord](Room& now) {
        if (isFull(now) || seatOf(now, lord.id)) return;
        now.seats.push_back({lord});
        tell(now);
    });
    later(peer, kIsReady, room, [&lord](Room& now) {
        Room::Seat* seat = seatOf(now, lord.id);
        if (!seat) return;
        seat->isReady = true;
        tell(now);
    });
}

// Invites a single player with a chat message.
void call(Peer& peer, Room& room, int64_t roleId) {
    const Lord own = lordOf(peer);
    room.keptUntil = now() + kInvitationSeconds;
    whisper(peer, roleId, room.type == kGround ? ChatType::kApplyTeamWarfare : ChatType::kApplyTower,
            {{"team_type", static_cast<int>(room.type)},
             {"team_id", std::to_string(room.id)},
             {"copy_id", room.copyId},
             {"copy_level", room.copyLevel},
             {"roleName", own.name},
             {"level", own.level},
             {"icon", own.icon},
             {"rank", own.tier}});
}

// Lets a computer-controlled lord join the room, but not before `earliest`, and not while a free seat is kept for an
// invited player.
void letSomebodyCome(Peer& peer, Room& room, int64_t earliest) {
    if (const int64_t left = std::max(earliest, room.keptUntil) - now(); left > 0) {
        return later(peer, static_cast<double>(left), room, [id = peer.role().id, earliest](Room& then) {
            asPlayer(id, [&then, earliest](Peer& player) { letSomebodyCome(player, then, earliest); });
        });
    }
    if (isFull(room)) return;
    const auto isFree = [&room](const Lord& lord) { return !seatOf(room, lord.id); };
    if (const Lord* lord = whoAnswers(peer, room.type != kGround, isFree)) expect(peer, room, *lord);
}

void invite(Peer& peer, Room& room, int64_t roleId) {
    if (isFull(room)) refuse(kFullOrGone);
    if (const auto lord = findComputerLord(roleId)) return expect(peer, room, *lord);
    bool canCome = isOnline(roleId) && !hasBlocked(roleId, peer.role().id);
    asPlayer(roleId, [&](Peer& other) {
        canCome = canCome && !hasTeammates(ownRoom(other, room.type)) && warOf(room).refusal(other, room) == 0;
    });
    if (!canCome) refuse(kCannotJoin);
    call(peer, room, roleId);
}

int64_t saveLineUp(Peer& peer, TeamType type, const Cards& cards) {
    checkLineUp(peer, {cards.begin(), cards.end()});
    if (sideOf(peer, cards).heroes.empty()) refuse(kNoLineUp);
    lineUpsOf(peer)[type] = cards;
    const int64_t power = powerIn(peer, type);
    Room* room = ownRoom(peer, type);
    if (!room) return power;
    seatOf(*room, peer.role().id)->lord.power = power;
    tell(*room);
    return power;
}

// ---------------------------------------------------------------- the drill ground

const Rule groundCreate([](Peer& peer, const msg::msgc12501& request, msg::msgs12501& reply) {
    describe(create(peer, kGround, request.copy_id(), request.copy_level()), *reply.mutable_team_info());
});
const Rule groundJoin([](Peer& peer, const msg::msgc12502& request, msg::msgs12502& reply) {
    // Campaign 1, difficulty 1: for chat messages that contain only the id of a lord.
    constexpr int64_t kFirstCampaign = kLevels + 1;
    const int64_t asked = request.team_id();
    const bool isCall = findComputerLord(asked) != nullptr;
    const Room& room = join(peer, kGround, isCall ? asked + kFirstCampaign * kGoal : asked, [&](const Lord& owner) {
        const auto goal = static_cast<int>(std::max(asked / kGoal, kFirstCampaign));
        return groundRoomOf(owner, goal / kLevels, goal % kLevels);
    });
    describe(room, *reply.mutable_team_info());
});
const Rule groundReady([](Peer& peer, const msg::msgc12503& request, msg::msgs12503&) {
    setReady(peer, roomOf(peer, kGround), request.is_ready());
});
const Rule groundFight([](Peer& peer, const msg::msgc12504&) { beginFor(peer, roomOf(peer, kGround)); });
const Rule groundLineUp([](Peer& peer, const msg::msgc12508& request, msg::msgs12508&) {
    saveLineUp(peer, kGround, request.card_list());
});
const Rule groundInvite([](Peer& peer, const msg::msgc12509& request, msg::msgs12509&) {
    invite(peer, roomOf(peer, kGround), request.friend_id());
});
// The list contains lords whose level is high enough for the campaigns. Players come first.
const Rule groundGuests([](Peer& peer, const msg::msgc12515&, msg::msgs12515& reply) {
    std::set<int64_t> told{peer.role().id};
    const auto first = TeamCampaignConfig::find(1);
    const int least = first ? first->open_level : 0;
    const auto add = [&](const Lord& lord) {
        if (lord.level < least || !told.insert(lord.id).second) return;
        auto& guest = *reply.add_friend_list();
        guest.set_friend_id(lord.id);
        guest.set_friend_name(lord.name);
        guest.set_friend_level(lord.level);
        guest.set_online(isOnline(lord.id));
    };
    asEachPlayer([&](Peer& player) { add(lordOf(player)); });
    std::ranges::for_each(lords(), add);
    if (const LegionState* legion = legionOf(peer)) {
        for (const auto& [id, member] : legion->members) add(currentLord(member.lord));
    }
});
void leaveGround(Peer& peer) {
    if (Room* room = ownRoom(peer, kGround)) leave(*room, peer.role().id);
}
const Rule groundClose([](Peer& peer, const msg::msgc12511&, msg::msgs12511&) { leaveGround(peer); });
const Rule groundLeave([](Peer& peer, const msg::msgc12514&, msg::msgs12514&) { leaveGround(peer); });

// Returns rooms that the player can join: first rooms with players, then rooms of computer-controlled lords of about
// his level.
std::vector<Room> openRooms(Peer& peer, int copyId) {
    constexpr int kMax = 4, kFar = 8;
    if (!TeamCampaignConfig::find(copyId) && copyId != kBeastCampaign) return {};
    std::vector<int> levels{1};
    if (copyId == kBeastCampaign) {
        levels.clear();
        for (const auto& beast : MythicalCampaignConfig::rows()) levels.push_back(beast.id);
    }
    std::vector<Room> open;
    for (const Room& room : rooms().all) {
        const bool fits = room.type == kGround && room.copyId == copyId && !isFull(room);
        if (fits && warOf(room).refusal(peer, room) == 0) open.push_back(room);
    }
    const int ownLevel = lordOf(peer).level;
    for (const int copyLevel : levels) {
        int count = 0;
        for (const Lord& lord : lords()) {
            const bool fits = std::abs(lord.level - ownLevel) <= kFar && lord.id % 3 == (copyId + copyLevel) % 3;
            const Room room = groundRoomOf(lord, copyId, copyLevel);
            if (!fits || count >= kMax || findRoom(kGround, room.id) || warOf(room).refusal(peer, room) != 0) continue;
            open.push_back(room);
            ++count;
        }
    }
    return open;
}
const Rule groundList([](Peer& peer, const msg::msgc12512& request, msg::msgs12512& reply) {
    for (const Room& room : openRooms(peer, request.copy_id())) describe(room, *reply.add_team_list());
});
const Rule quickJoin([](Peer& peer, const msg::msgc12513& request) {
    const std::vector<Room> open = openRooms(peer, request.copy_id());
    if (open.empty()) refuse(kFullOrGone);
    msg::msgs12502 joined;
    describe(join(peer, kGround, open.front().id, [&](const Lord&) { return open.front(); }),
             *joined.mutable_team_info());
    peer.send(msg::msgs12513());
    peer.send(joined);
});
// Called after login. The reply contains the room in which the player still is. His line-up comes before it.
const Rule returned([](Peer& peer, const msg::msgc12516&, msg::msgs12516& reply) {
    msg::msgs12508 lineUp;
    *lineUp.mutable_card_list() = lineUpsOf(peer)[kGround];
    if (!lineUp.card_list().empty()) peer.send(lineUp);
    if (const Room* room = ownRoom(peer, kGround)) describe(*room, *reply.mutable_team());
});

// ---------------------------------------------------------------- the towers

const Rule towerRoom([](Peer& peer, const msg::msgc13701& request, msg::msgs13701& reply) {
    constexpr int kJoin = 2;
    const auto type = static_cast<TeamType>(request.team_type());
    if (type == kGround) refuse(kNotOpen);
    const auto roomOfOwner = [type](const Lord& owner) {
        const auto& copyOf = warOf({.type = type}).copyOf;
        return roomOfLord(owner, type, copyOf ? copyOf(owner) : 1);
    };
    const Room& room = request.op_type() == kJoin ? join(peer, type, request.team_id(), roomOfOwner)
                                                  : create(peer, type, static_cast<int>(request.def_team_id()), 0);
    describe(room, *reply.add_team_list());
});
// The reply is always empty, because this server doesn't store fights that a player has missed.
const Rule missedFight([](Peer&, const msg::msgc12520&, msg::msgs12520&) {});

const Rule towerReady([](Peer& peer, const msg::msgc13702& request, msg::msgs13702& reply) {
    setReady(peer, towerRoomOf(peer, request.team_id()), request.is_ready());
    reply.set_role_id(peer.role().id);
});
const Rule towerLineUp([](Peer& peer, const msg::msgc13703& request, msg::msgs13703& reply) {
    reply.set_fight_power(saveLineUp(peer, towerRoomOf(peer, request.team_id()).type, request.card_ids()));
    reply.set_role_id(peer.role().id);
});
const Rule towerLeave([](Peer& peer, const msg::msgc13704& request, msg::msgs13704&) {
    Room& room = towerRoomOf(peer, request.team_id());
    const int64_t gone = request.role_id();
    if (gone != peer.role().id && room.ownerId != peer.role().id) refuse(kNotOwner);
    if (gone != peer.role().id && seatOf(room, gone)) asPlayer(gone, [&](Peer& other) { sendGone(other, room); });
    leave(room, gone);
});
const Rule towerFight([](Peer& peer, const msg::msgc13705& request) {
    beginFor(peer, towerRoomOf(peer, request.team_id()));
});
const Rule towerAuto([](Peer& peer, const msg::msgc13707& request, msg::msgs13707&) {
    Room& room = towerRoomOf(peer, request.team_id());
    if (room.ownerId != peer.role().id) refuse(kNotOwner);
    room.isAuto = request.is_open();
});
const Rule towerInvite([](Peer& peer, const msg::msgc13708& request, msg::msgs13708&) {
    invite(peer, towerRoomOf(peer, request.team_id()), request.friend_id());
});

// After login, the client requests only the room of the drill ground (12516). The server sends the rooms of the towers
// without a request. 自动开始 is off in the player's own rooms, so that no fight starts before he wants to continue.
const RoleRule back([](Peer& peer) {
    for (Room& room : rooms().all) {
        if (room.ownerId == peer.role().id) room.isAuto = false;
    }
    for (const TeamType type : {TeamType::kTowerTeam, TeamType::kWarTowerTeam}) sendRoom(peer, type);
});

}  // namespace

nlohmann::json callOf(const Lord& lord, TeamType type) {
    const auto& copyOf = warOf({.type = type}).copyOf;
    const std::string war =
        copyOf ? "镇河塔(第" + std::to_string(copyOf(lord)) + "层)" : TeamCampaignConfig::find(1)->name;
    return {{"war_full_name", war},
            {"team_type", static_cast<int>(type)},
            {"team_id", std::to_string(lord.id)},
            {"copy_id", copyOf ? copyOf(lord) : 1},
            {"roleName", lord.name},
            {"level", lord.level},
            {"icon", lord.icon},
            {"rank", lord.tier}};
}

void sendRoom(Peer& peer, TeamType type) {
    if (const Room* room = ownRoom(peer, type)) tell(peer, *room);
}

void moveRoom(Peer& peer, TeamType type, int copyId) {
    constexpr double kSoon = 1;  // after the player has received the result of the fight
    Room* room = ownRoom(peer, type);
    if (!room || room->ownerId != peer.role().id) return;
    if (copyId == 0) return later(peer, kSoon, *room, dissolve);
    room->copyId = copyId;
    tell(*room);
}

void answerCall(Peer& peer, bool isTower, bool wasHeard) {
    for (Room& room : rooms().all) {
        if (room.ownerId != peer.role().id || (room.type != kGround) != isTower) continue;
        // A second chat message doesn't delay the lord who answers the first one.
        letSomebodyCome(peer, room, wasHeard ? now() + kInvitationSeconds : 0);
    }
}

RoomWar::RoomWar(TeamType type, int copyId, Info info) { wars()[{type, copyId}] = std::move(info); }
