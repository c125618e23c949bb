#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <vector>

#include "battle/Fight.h"
#include "items/Items.h"
#include "shared/campaigns/TeamTypes.h"

// Rooms in which lords fight together, at the drill ground (校场) and in the towers. Players invite each other with a
// chat message. Computer-controlled lords can be invited, too. The lords fight one after another, and the enemy keeps
// his losses. Each feature registers its enemies and rewards:
//
//   const RoomWar river(TeamType::kTowerTeam, 0, {.refusal = [](Peer& peer, const Room& room) { ... },
//                                                 .foe = [](Peer& peer, const Room& room) { return foe(...); },
//                                                 .win = [](Peer& peer, const Room& room) { ... }});

namespace RoomError {
enum : int {
    kNotOpen = 12501,
    kFullOrGone = 12502,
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
    int copyId = 0, copyLevel = 0;  // the same numbers as in the client's WarfareTeam
    int64_t ownerId = 0;
    bool isAuto = false;  // 自动开始 in the river tower; the owner's client then starts the fights
    // Server time in seconds. Until then, computer-controlled lords who answer a chat message leave the free seats to
    // invited players.
    int64_t keptUntil = 0;
    std::vector<Seat> seats;
};

struct RoomRewards {
    ItemCounts all, owner;
};

struct RoomWar {
    struct Info {
        std::function<int(Peer&, const Room&)> refusal;  // why the player can't fight there; 0: he can
        std::function<FightSide(Peer&, const Room&)> foe;
        std::function<int()> key;  // identifies the enemy if copyId and copyLevel don't; otherwise empty
        // Called after a victory, for each player in the room. Returns his rewards, which the caller adds to his bag.
        std::function<RoomRewards(Peer&, const Room&)> win;
        // Returns the floor for which a computer-controlled lord's room fights. Only the river tower has this function.
        std::function<int(const Lord&)> copyOf;
    };
    // copyId 0: for all campaigns or floors that have no RoomWar of their own.
    RoomWar(TeamType type, int copyId, Info info);
};

// Returns the chat message of a computer-controlled lord who looks for others to join his room.
nlohmann::json callOf(const Lord& lord, TeamType type);
// Sends the player the state of his room, if he has one. Called after login and when the enemy of the room has changed.
void sendRoom(Peer& peer, TeamType type);
// Moves the player's own room to another floor of its tower. 0: there are no more floors, and the room closes.
void moveRoom(Peer& peer, TeamType type, int copyId);
// Called when the player has written in the chat that his room has a free place. A computer-controlled lord then joins
// the room if a place is still free. If `wasHeard` is true, other players have received the message and get some time
// to answer first.
void answerCall(Peer& peer, bool isTower, bool wasHeard);
