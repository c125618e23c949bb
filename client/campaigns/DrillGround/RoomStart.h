#pragma once

#include <functional>

#include "DrillGround/WarfareTeam.h"

class Button;

// The button that starts the fight of a room. The room's owner starts the fight with this button, and all other members
// use it to report that they are ready. Every dialog that shows a room needs it:
//
//   RoomStart::show(need<Button>("battle"), TeamType::kWarTeam);
//   need("battle").onTap([this] { RoomStart::press(TeamType::kWarTeam, [this] { openLineUp(); }); });
namespace RoomStart {
void show(Button& button, TeamType type);
// If the player has no line-up for this room yet, shows a tip and calls `embattle`. `copyId` is the next floor of a
// tower; 0: the room's own goal.
void press(TeamType type, const std::function<void()>& embattle, int copyId = 0);
}  // namespace RoomStart
