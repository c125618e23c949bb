#pragma once

#include <functional>

#include "DrillGround/WarfareTeam.h"

class Button;

// The one button that takes a room into its fight: its owner begins, everybody else says that he is ready. Dialogs with
// a room, of whichever kind, have one:
//
//   RoomStart::show(need<Button>("battle"), TeamType::kWarTeam);
//   need("battle").onTap([this] { RoomStart::press(TeamType::kWarTeam, [this] { openLineUp(); }); });
namespace RoomStart {
void show(Button& button, TeamType type);
// Who has no line-up in the room yet is told so, and `embattle` leads him there. `copyId`: the floor that is next in a
// tower, which goes on from fight to fight; 0: what the room was made for.
void press(TeamType type, const std::function<void()>& embattle, int copyId = 0);
}  // namespace RoomStart
