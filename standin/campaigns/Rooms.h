#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <vector>

#include "DrillGround/WarfareTeam.h"
#include "battle/Fight.h"
#include "items/Items.h"

// Rooms in which lords fight side by side: the drill ground's and those of the towers. Players invite each other by a
// line in the chat; anybody else who is invited comes and is ready a moment later. They fight one after another, and
// each meets what the one before has left. Against whom and for what, features say:
//
//   const RoomWar river(TeamType::kTowerTeam, 0, {.refusal = [](Peer& peer, const Room& room) { ... },
//                                                 .foe = [](Peer& peer, const Room& room) { return foe(...); },
//                                                 .win = [](Peer& peer, const Room& room) { ... }});

namespace RoomError {
enum : int {
    kNotOpen = 12501,
    kFull = 12502,
    kNotReady = 12503,
    kNotOwner = 12504,
    kHasRoom = 12505,
    kNoLineUp = 12506
};
}  // namespace RoomError

struct Room {
    struct Seat {
        Lord lord;
        bool isReady = false;
    };
    int64_t id = 0;
    TeamType type = TeamType::kWarTeam;
    int copyId = 0, copyLevel = 0;  // as WarfareTeam has them
    int64_t ownerId = 0;
    bool isAuto = false;
    int fights = 0;         // that have begun
    int64_t keptUntil = 0;  // for players who were invited: nobody else takes a seat before
    std::vector<Seat> seats;
};

struct RoomRewards {
    ItemCounts all, owner;
};

struct RoomWar {
    struct Info {
        std::function<int(Peer&, const Room&)> refusal;  // why he can't fight there; 0: he can
        std::function<FightSide(Peer&, const Room&)> foe;
        std::function<int()> key;  // which of several foes it is now, where the room doesn't say
        // Counts the victory, for each player in the room; its rewards he gets by themselves.
        std::function<RoomRewards(Peer&, const Room&)> win;
        // In towers: the floor that a lord has come to, for those who join him.
        std::function<int(const Lord&)> copyOf;
    };
    RoomWar(TeamType type, int copyId, Info info);  // 0: whatever else such rooms fight for
};

// What a lord says in the chat whom nobody plays and whose room has a free place.
nlohmann::json callOf(const Lord& lord, TeamType type);
// Tells the player of his own room, if he has one: after a login, or when its foe has made way for another one.
void sendRoom(Peer& peer, TeamType type);
// The player's own room goes on to another floor of its tower; 0: there is none, and it closes.
void moveRoom(Peer& peer, TeamType type, int copyId);
// Starts the next fight of the player's own room in a few seconds if 自动开始 is on and everybody is ready. Called when
// the player has returned to the tower: computer-controlled comrades stay ready, so nobody else triggers the start.
void beginNextFight(Peer& peer, TeamType type);
// The player has said in the chat that his room has a free place. If no player comes, one of the computer's lords does.
void answerCall(Peer& peer, bool isTower, bool wasHeard);
