#pragma once

#include <functional>

#include "DrillGround/WarfareTeam.h"

class Button;

// The button with which a room's owner starts the fight. The other members use it to report that they are ready. A
// dialog with a room uses it like this:
//
//   RoomStart::show(need<Button>("battle"), TeamType::kWarTeam);
//   need("battle").onTap([this] { RoomStart::press(TeamType::kWarTeam, [this] { openLineUp(); }); });
namespace RoomStart {
void show(Button& button, TeamType type);
// If the client has no line-up for this kind of room, shows a tip and calls `embattle`. `copyId` is the next floor of a
// tower; 0: the room's own goal.
void press(TeamType type, const std::function<void()>& embattle, int copyId = 0);
// Call this function before the player changes his line-up. If he has reported that he is ready, it takes this back.
// Otherwise the owner could start the fight, and the changes would be lost.
void takeBackReady(TeamType type);
}  // namespace RoomStart
